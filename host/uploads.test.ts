import { afterEach, expect, test } from 'vitest';
import { storage } from '../standin/storage';
import { app } from './app';

afterEach(() => storage.clear());

test.each([
  ['a user\'s picture', { 'user-token': 'token-owner', 'content-type': 'image/jpeg' }, 200],
  ['a user\'s video', { 'user-token': 'token-owner', 'content-type': 'video/mp4' }, 200],
  ['a picture of nobody', { 'content-type': 'image/jpeg' }, 401],
  ['a picture with an invented token', { 'user-token': 'token-x', 'content-type': 'image/jpeg' }, 401],
  ['a web page', { 'user-token': 'token-owner', 'content-type': 'text/html' }, 415],
  ['a drawing that may hold a script', { 'user-token': 'token-owner', 'content-type': 'image/svg+xml' }, 415],
  ['a picture that is far too large', { 'user-token': 'token-owner', 'content-type': 'image/png' }, 413, 31 * 1024 * 1024],
])('%s', async (_, headers, status, size = 7) => {
  const answer = await app.request('/storage/card/a.jpg', { method: 'PUT', headers, body: new Uint8Array(size) });
  expect([answer.status, storage.size]).toEqual([status, status === 200 ? 1 : 0]);
});
