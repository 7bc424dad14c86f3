import { sha256 } from '@/engine/digest';

const HALF = 32, TIMES = 5;

/** The form in which login and pay passwords leave the phone. Setting, checking and paying all use this one. */
export function passwordDigest(password: string) {
  let digest = sha256(password);
  for (let i = 0; i < TIMES; i++) digest = sha256(digest.slice(0, HALF));
  for (let i = 0; i < TIMES; i++) digest = sha256(digest.slice(HALF));
  return digest;
}
