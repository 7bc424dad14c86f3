import http, { type IncomingMessage } from 'node:http';
import https from 'node:https';
import { pipeline, Readable } from 'node:stream';
import { createBrotliDecompress, createUnzip } from 'node:zlib';
import type { Context } from 'hono';
import { SEND_AS } from '../src/engine/host-headers';
import { callerOf } from './callers';

/** The page gets no answer at all, as when a server can't be reached. */
export class NoAnswer extends Error {}
export const giveUp = (cause?: unknown) => { throw new NoAnswer('', { cause }); };

const PASSED_ON = ['accept', 'content-type', 'http-user-token', 'if-modified-since', 'if-none-match', 'if-range', 'range', 'user-agent', 'user-token'];
const PASSED_BACK = ['cache-control', 'content-type', 'etag', 'expires', 'last-modified'];
/** Players ask for a video in parts, and a download tells how far it is. */
const OF_A_FILE = ['accept-ranges', 'content-length', 'content-range'];
export const PATIENCE_MS = 60_000;
/** Some servers pack what nobody has asked them to. */
const unpacks: Record<string, typeof createUnzip | undefined> = { gzip: createUnzip, deflate: createUnzip, br: createBrotliDecompress };

/** What is asked for, at another server. The first folder names the service, in whatever letters it is written, and stays here. */
export function addressAt(server: string, c: Context, folders = 1) {
  const { pathname, search } = new URL(c.req.url);
  return new URL(`${server.replace(/\/$/, '')}/${pathname.split('/').slice(folders + 1).join('/')}${search}`);
}

/** Where a server sends the page on to: through this host as long as it stays on that server. Nowhere when the host had added a key, which may stand there again. */
function onwards(c: Context, address: URL, location: string) {
  const { pathname, search } = new URL(c.req.url);
  if (search !== address.search) return undefined;
  const next = new URL(location, address);
  if (next.origin !== address.origin || !pathname.endsWith(address.pathname)) return next.href;
  return pathname.slice(0, -address.pathname.length) + next.pathname + next.search + next.hash;
}

/** Carries a request to a server as the page wrote it. `fetch` could not: it sends no body with a GET. */
export async function forward(c: Context, address: URL, sendOn = onwards) {
  const headers: Record<string, string> = {};
  for (const name of PASSED_ON) {
    const value = c.req.header(name);
    if (value) headers[name] = value;
  }
  const caller = callerOf(c);
  if (caller) headers['x-forwarded-for'] = caller;
  const body = Buffer.from(await c.req.arrayBuffer());
  if (body.length) headers['content-length'] = String(body.length);

  const answer = await new Promise<IncomingMessage>((resolve, reject) => {
    const { request } = address.protocol === 'https:' ? https : http;
    const sent = request(address, { method: c.req.header(SEND_AS) ?? c.req.method, headers, timeout: PATIENCE_MS }, resolve);
    sent.on('timeout', () => sent.destroy(new Error('no answer in time')));
    // A server may also hang up, or want to speak something else than HTTP.
    for (const end of ['error', 'close']) sent.on(end, (cause?: Error) => reject(new NoAnswer('', { cause })));
    sent.end(body);
  });
  const back = new Headers();
  const status = answer.statusCode ?? 502;
  const empty = c.req.method === 'HEAD' || [204, 205, 304].includes(status);
  // Until an answer is read to its end, it holds its connection.
  if (empty) answer.resume();
  const unpack = empty ? undefined : unpacks[answer.headers['content-encoding'] ?? ''];
  for (const name of empty || unpack ? PASSED_BACK : [...PASSED_BACK, ...OF_A_FILE]) if (answer.headers[name]) back.set(name, String(answer.headers[name]));
  const next = answer.headers.location && sendOn(c, address, answer.headers.location);
  if (next) back.set('location', next);
  const content = unpack ? pipeline(answer, unpack(), () => { /* Whoever reads it hears of a failure. */ }) : answer;
  return new Response(empty ? null : Readable.toWeb(content) as ReadableStream, { status, headers: back });
}
