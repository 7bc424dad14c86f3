import { md5 as md5Bytes } from '@noble/hashes/legacy.js';
import { sha256 as sha256Bytes } from '@noble/hashes/sha2.js';
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js';

/** Digests of a text, in lower-case hexadecimal. */
export const md5 = (text: string) => bytesToHex(md5Bytes(utf8ToBytes(text)));
export const sha256 = (text: string) => bytesToHex(sha256Bytes(utf8ToBytes(text)));
