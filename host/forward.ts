import http from 'node:http';
import https from 'node:https';
import { Readable } from 'node:stream';
import type { Context } from 'hono';
import { SEND_AS } from '../src/engine/host-headers';

/** The page gets no answer at all, as when a server can't be reached. */
export class NoAnswer extends Error {}

const PASSED_ON = ['accept', 'content-type', 'http-user-token', 'range', 'user-token'];
const PASSED_BACK = ['cache-control', 'content-type'];
/** Players ask for a video in parts, and a download tells how far it is. */
const OF_A_FILE = ['accept-ranges', 'content-length', 'content-range'];
const SECONDS = 60;

/** Carries a request to a server as the page wrote it. `fetch` could not: it sends no body with a GET. */
export async function forward(c: Context, address: URL) {
  const headers: Record<string, string> = {};
  for (const name of PASSED_ON) {
    const value = c.req.header(name);
    if (value) headers[name] = value;
  }
  const body = Buffer.from(await c.req.arrayBuffer());
  if (body.length) headers['content-length'] = String(body.length);

  return new Promise<Response>((resolve, reject) => {
    const { request } = address.protocol === 'https:' ? https : http;
    const sent = request(address, { method: c.req.header(SEND_AS) ?? c.req.method, headers, timeout: SECONDS * 1000 }, answer => {
      const back = new Headers();
      const status = answer.statusCode ?? 502;
      const empty = [204, 205, 304].includes(status);
      for (const name of empty ? PASSED_BACK : [...PASSED_BACK, ...OF_A_FILE]) if (answer.headers[name]) back.set(name, String(answer.headers[name]));
      resolve(new Response(empty ? null : Readable.toWeb(answer) as ReadableStream, { status, headers: back }));
    });
    sent.on('timeout', () => sent.destroy());
    sent.on('error', () => reject(new NoAnswer()));
    sent.end(body);
  });
}
