import { expect, test } from 'vitest';
import { see } from '../../tests/hand';
import { startApp } from '../../tests/phone';
import { followNumbers } from './numbers';

test.each([
  ['+86 138 0000 0001', '13800000001'],
  ['0086-138-0000-0001', '13800000001'],
  // Nobody knows better what this is.
  ['028-12345678', '028-1234567'],
])('a field for a phone number that is given %s holds %s', async (given, held) => {
  followNumbers();
  const user = startApp('login');
  await see('登录');
  const field = document.querySelector<HTMLInputElement>('[type=tel]')!;
  field.focus();
  await user.paste(given);
  expect(field.value).toBe(held);
});
