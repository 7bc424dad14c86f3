import { expect, test } from 'vitest';
import './focus';

test.each([
  ['types in a field', 'input', '6', false],
  ['leaves a field by Tab', 'input', 'Tab', true],
  ['presses a button by Enter', 'button', 'Enter', true],
])('when a user %s (%s, key %s), what the app focuses may have a frame: %s', (_, tag, key, hasFrame) => {
  document.body.innerHTML = `<${tag}></${tag}><h1 tabindex="-1"></h1>`;
  const [field, title] = document.body.children as unknown as HTMLElement[];
  field!.dispatchEvent(new MouseEvent('pointerdown', { bubbles: true }));
  field!.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }));
  title!.focus();
  expect(title!.style.outline === '').toBe(hasFrame);
});
