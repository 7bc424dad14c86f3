import { sha256 } from '@/engine/digest';

const HALF = 32;
const TIMES = 5;

/** Hash in which login and payment passwords are sent. */
export function hashPassword(password: string) {
  let digest = sha256(password);
  for (let i = 0; i < TIMES; i++) digest = sha256(digest.slice(0, HALF));
  for (let i = 0; i < TIMES; i++) digest = sha256(digest.slice(HALF));
  return digest;
}

/** Why this can't be a login password, if so: the login's field empties itself after such a character. */
export const getPasswordError = (password: string) =>
  /^ |[^\u0000-\u00ff]/.test(password) ? '密码请用字母、数字或英文符号，不能以空格开头' : '';
