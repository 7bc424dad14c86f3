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
