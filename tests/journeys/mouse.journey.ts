import type { Locator, Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { waitUntilStill, openApp } from './browser';

const DESKTOP = { viewport: { width: 1280, height: 900 }, hasTouch: false, isMobile: false };

/** Drags the element with the mouse. */
async function drag(page: Page, element: Locator, byX: number, byY = 0) {
  const { x, y, width, height } = (await element.boundingBox())!;
  const from = [x + width / 2, y + height / 2] as const;
  await page.mouse.move(...from);
  await page.mouse.down();
  await page.mouse.move(from[0] + byX, from[1] + byY, { steps: 8 });
  await page.mouse.up();
}
/** Classes of the elements in which a scrollbar takes space. */
const findScrollbars = (page: Page) =>
  page
    .locator('.screen')
    .evaluate(screen =>
      [...screen.querySelectorAll<HTMLElement>('*')]
        .filter(
          ({ offsetWidth, clientWidth, clientLeft }) => clientWidth && offsetWidth - clientWidth - 2 * clientLeft > 9,
        )
        .map(({ className }) => className),
    );

test('with a mouse the first start shows permissions and intro and ends on the home page', async () => {
  const page = await openApp({ isFirstStart: true, contextOptions: DESKTOP });
  const agreement = page.frameLocator('.dialog-box iframe').locator('html');
  await agreement.getByText('Mirelo养车用户服务协议').first().waitFor();
  expect(await agreement.evaluate(({ clientWidth }) => innerWidth - clientWidth)).toBe(0);
  await page.getByRole('button', { name: '同意', exact: true }).click();
  for (const answer of ['确定', '确定', '确定', '确定', '允许'])
    await page.getByRole('button', { name: answer, exact: true }).click();
  await page.locator('.dialog-box').waitFor({ state: 'detached' });
  await waitUntilStill(page);
  const intro = page.locator('.intro');
  const slide = (place: number) => page.locator(`.intro .van-swipe__indicator--active:nth-child(${place})`);
  await drag(page, intro, -200);
  await slide(2).waitFor();
  for (const next of [3, 4]) {
    await intro.click();
    await slide(next).waitFor();
  }
  await page.getByAltText('立即体验').click();
  await page.getByText('附近好店').waitFor();
  expect(await findScrollbars(page)).toEqual([]);
});

test('the mouse wheel moves the dashcam list up over the map and back down', async () => {
  const page = await openApp({ as: 'owner', contextOptions: DESKTOP });
  await page.getByLabel('名称').fill('index-map');
  await page.getByRole('button', { name: '打开', exact: true }).click();
  await page.getByRole('button', { name: '允许', exact: true }).click();
  const dashcam = page.getByText('连接设备').first();
  await dashcam.waitFor();
  await waitUntilStill(page);
  const place = async () => (await dashcam.boundingBox())!.y;
  const under = await place();
  await page.mouse.move(500, under);
  await page.mouse.wheel(0, 100);
  await expect.poll(place).toBeLessThan(under - 300);
  await expect
    .poll(async () => {
      await page.mouse.wheel(0, -100);
      return place();
    })
    .toBe(under);
});

test('a mouse can swipe cars, close photos, turn a picker and scroll a page over its map', async () => {
  const page = await openApp({ as: 'owner', contextOptions: DESKTOP });
  const cars = page.locator('.home-cars');
  await drag(page, cars, -200);
  await cars.locator('.van-swipe__indicator--active:nth-child(2)').waitFor();
  expect(await page.locator('.window').count()).toBe(1);

  const open = async (name: string) => {
    await page.getByLabel('名称').fill(name);
    await page.getByRole('button', { name: '打开', exact: true }).click();
  };
  const photos = page.locator('.van-image-preview');
  for (const close of [
    () => drag(page, photos, 0, 200),
    () => page.locator('.van-image-preview__close-icon').click(),
  ]) {
    await open('photo-brower');
    await photos.waitFor();
    await waitUntilStill(page);
    await close();
    await photos.waitFor({ state: 'detached' });
  }

  await open('chooseCity');
  const provinces = page.locator('.van-picker-column').first();
  await provinces.getByText('北京市').hover();
  await page.mouse.wheel(0, 100);
  await provinces.locator('.van-picker-column__item--selected', { hasText: '天津市' }).waitFor();

  await open('srb-mutual-aid-application');
  const map = page.locator('.map-ground');
  await map.waitFor();
  await waitUntilStill(page);
  const scrolled = () => map.evaluate(ground => ground.closest('.page-scroll')!.scrollTop);
  expect(await scrolled()).toBe(0);
  await map.hover();
  await page.mouse.wheel(0, 100);
  await expect.poll(scrolled).toBeGreaterThan(0);
});

test('the keyboard selects a visible picker row, and focus does not scroll a row of icons', async () => {
  const page = await openApp({ as: 'owner', contextOptions: DESKTOP });
  const open = async (name: string) => {
    await page.getByLabel('名称').fill(name);
    await page.getByRole('button', { name: '打开', exact: true }).click();
  };
  await open('chooseCity');
  await waitUntilStill(page);
  const provinces = page.locator('.van-picker-column').first();
  await provinces.locator('li', { hasText: '北京市' }).focus();
  for (let rows = 0; rows < 7; rows++) await page.keyboard.press('Tab');
  await page.keyboard.press('Enter');
  await provinces.locator('.van-picker-column__item--selected', { hasText: '黑龙江省' }).waitFor();
  await expect
    .poll(() =>
      provinces.evaluate(column => {
        const { x, y, width, height } = column.getBoundingClientRect();
        return document
          .elementsFromPoint(x + width / 2, y + height / 2)
          .map(element => element.closest('li')?.textContent)
          .find(Boolean);
      }),
    )
    .toBe('黑龙江省');

  await open('life-circle');
  const kinds = page.locator('.life .icons');
  await kinds.locator('button').last().focus();
  expect(await kinds.evaluate(row => row.scrollLeft)).toBe(0);
});
