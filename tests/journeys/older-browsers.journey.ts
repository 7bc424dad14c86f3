/*
 * Runs the app in a browser from which newer functions have been deleted, and checks that it still
 * starts and works. `openApp` loads the page first; the deletions are then registered as init
 * scripts, which run before the page's own scripts, so they take effect with the reload. The
 * polyfill check runs one function both in Node and in the page and compares the two results.
 */
import { expect, test } from 'vitest';
import { openApp } from './browser';

/** Mimics a 2021 browser. */
function removeNewFunctions() {
  for (const name of ['at', 'findLast', 'findLastIndex', 'toReversed', 'toSorted', 'toSpliced', 'with'])
    Reflect.deleteProperty(Array.prototype, name);
  Reflect.deleteProperty(String.prototype, 'at');
  Reflect.deleteProperty(Object, 'hasOwn');
  Reflect.deleteProperty(AbortSignal, 'timeout');
}

/**
 * `evaluate` sends this function to the page as source text, so it may use nothing from outside
 * its body. For the list, the last odd number is 1 at index 1, and no number is above 3, so the
 * other search gives -1. The list itself comes last to show that the copying methods have left it
 * unchanged.
 */
function callPolyfills() {
  const list = [3, 1, 2];
  const isOdd = (number: number) => number % 2 === 1;
  const isLarge = (number: number) => number > 3;
  return [
    list.at(0),
    list.at(-1),
    'abc'.at(-1),
    list.findLast(isOdd),
    list.findLast(isLarge) === undefined,
    list.findLastIndex(isOdd),
    list.findLastIndex(isLarge),
    list.toReversed(),
    list.toSorted(),
    list.toSorted((one, other) => other - one),
    list.toSpliced(1, 1, 7, 8),
    list.toSpliced(1),
    list.with(0, 9),
    list.with(-1, 9),
    Object.hasOwn({ a: 1 }, 'a'),
    Object.hasOwn({}, 'toString'),
    list,
  ];
}

test('the app starts in a browser of 2021, with polyfills for missing functions', async () => {
  const page = await openApp({ as: 'owner' });
  await page.addInitScript(removeNewFunctions);
  await page.reload();
  await page.getByText('附近加油站').tap();
  await page
    .getByTitle(/加油站$/)
    .first()
    .waitFor();
  expect(await page.evaluate(callPolyfills)).toEqual(callPolyfills());
  // Without a working `timeout` the promise would never resolve, and the test would fail by
  // running out of time.
  expect(
    await page.evaluate(
      () => new Promise(resolve => AbortSignal.timeout(1).addEventListener('abort', () => resolve('ended'))),
    ),
  ).toBe('ended');
});

test('in a browser of 2021 the photo picker opens again if no photo was picked', async () => {
  const page = await openApp({ as: 'owner' });
  await page.addInitScript(() => {
    Reflect.deleteProperty(HTMLElement.prototype, 'popover');
  });
  await page.reload();
  await page.getByRole('button', { name: '我的' }).tap();
  await page.locator('.mine-head').tap();
  // The first round leaves the chooser without a file; the second proves that the picker opens
  // again after that.
  for (let time = 0; time < 2; time++) {
    await page.getByText('头像').tap();
    // Starts to listen before the tap, as the event could otherwise pass unnoticed.
    const chooser = page.waitForEvent('filechooser');
    await page.getByRole('button', { name: '照片' }).tap();
    await chooser;
    // Longer than a double tap.
    await page.waitForTimeout(1200);
  }
});
