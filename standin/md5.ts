import { createHash } from 'node:crypto';

const hash = (text: string) => createHash('md5').update(text);
/** The checksum with which the app signs amounts and choices. */
export const md5 = (text: string) => hash(text).digest('hex');
/** A number from 0 to 255 for invented data: always the same for the same text. */
export const hashByte = (text: string) => hash(text).digest()[0]!;
