import { beforeEach, expect, test, vi } from 'vitest';
import { effectScope } from 'vue';
import { dialog, progress, showToast, toast } from '@/engine/dialogs';
import { listenTo } from '@/engine/events';
import { NO_ANSWER, request } from '@/engine/http';
import { workFor } from '@/engine/late';
import { phone } from '@/engine/phone';
import { pullRuns } from '@/engine/pull';
import { store } from '@/engine/store';
import { closeFrame, closeWin, openFrame, openWin, startWindows, type Win, windows } from '@/engine/windows';
import { useAnswer } from './answer';
import { _showLoader } from './tk';
import * as url from './url';
import { pageNamed } from './win';

/** The request functions without the check of their paths: these tests are about the way there. */
type Ask = (fun: ((reply: unknown) => unknown) | '', path: string, data: object, text?: string, more?: object) => Promise<unknown>;
const [user, userJson, cloud, wash, start] = [url._getApi, url._getVtlApis, url._getVtlApi, url._getWashApi, url._getApi_index] as unknown as Ask[] as [Ask, Ask, Ask, Ask, Ask];

const sent: { url: string; method?: string; headers: Headers; body: string }[] = [];
let answer: () => Response;
beforeEach(() => {
  sent.splice(0);
  answer = () => Response.json({ status: 200, code: 200, list: [] });
  vi.spyOn(globalThis, 'fetch').mockImplementation(async (address, init) => {
    sent.push({ url: String(address), method: init?.method, headers: new Headers(init?.headers), body: String(init?.body ?? '') });
    return answer();
  });
  store.set('user_token', 'secret');
});

test('each field goes out as a form field of its own, and in the address of a GET', async () => {
  const data = { name: '川A·12345', text: JSON.stringify([1]), list: [{ id: 1 }], record: { a: '二' }, none: undefined };
  await user('', 'Test/send', data, 'NO');
  expect(sent[0]).toMatchObject({ url: '/user/razo51/Test/send', method: 'POST' });
  expect(sent[0]!.headers.get('USER-TOKEN')).toBe('secret');
  expect(Object.fromEntries(new URLSearchParams(sent[0]!.body))).toEqual({ name: '川A·12345', text: '[1]', list: '[{"id":1}]', record: '{"a":"二"}', none: '' });
  await wash('', 'Test/wash', { a: 1 }, 'NO', { cache: true });
  expect(sent[1]).toMatchObject({ url: '/carwash/wash/Test/wash?a=1', method: 'GET', body: '' });
  expect(sent[1]!.headers.get('USER-TOKEN')).toBe('secret');
  expect(vi.mocked(fetch).mock.calls[1]![1]).toMatchObject({ cache: 'no-store' });
});

test('the dashcam cloud gets its fields as JSON, by a GET too, and those of a delete in the address as well', async () => {
  await cloud('', 'test/send', { a: 1 }, 'NO');
  expect(sent[0]).toMatchObject({ url: '/cloud/test/send', method: 'POST', body: '{"a":1}' });
  expect(sent[0]!.headers.get('x-send-as')).toBe('GET');
  expect(sent[0]!.headers.get('HTTP-USER-TOKEN')).toBe('secret');
  await cloud('', 'DELETE test/send', { a: 1, b: 2 }, 'NO');
  expect(sent[1]).toMatchObject({ url: '/cloud/test/send?a=1&b=2', method: 'DELETE', body: '{"a":1,"b":2}' });
});

test.each([
  // Request, loader text, title while it runs, then: is a loader that the page showed itself still there, does a pull run on
  [user, 'NO', false, false, false],
  [user, 'YES', '数据加载中', false, false],
  [user, '', '数据加载中', false, true],
  [user, '提交中', '提交中', false, true],
  [userJson, 'NO', false, true, false],
  [userJson, '设置中', '设置中', false, true],
])('the loader and the pull-to-refresh of %o with the text "%s"', async (ask, text, title, loaderStays, pullStays) => {
  let pulling = true;
  pullRuns(() => { pulling = false; });
  const asked = ask('', 'Test/send', {}, text);
  expect(progress.shown && progress.title).toBe(title);
  if (!title) _showLoader('自己的');
  await asked;
  expect(progress.shown).toBe(loaderStays);
  expect(pulling).toBe(pullStays);
});

test('without an answer the page hears nothing from the user service, but its request settles', async () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  phone.online = false;
  const heard = vi.fn();
  expect(await user(heard, 'Test/send', {}, 'YES')).toBeUndefined();
  expect(heard).not.toHaveBeenCalled();
  expect(progress.shown).toBe(false);
  expect(log).toHaveBeenCalledOnce();
  await user(heard, 'Test/send', {}, 'YES', { offline: 'NO' });
  expect(dialog.value?.text).toBe('网络故障,请稍后再试。');
});

test.each([
  ['a request with a loader', () => user('', 'Test/send', {}, 'YES'), '网络故障,请稍后再试。'],
  ['what a tap has sent without a loader', () => user('', 'Test/send', {}, 'NO'), '网络故障,请稍后再试。'],
  ['a background request', () => workFor(windows[0]!, windows[0]!, () => user('', 'Test/send', {}, 'NO')), undefined],
  ['a request of which the page says more', async () => { await user('', 'Test/send', {}, 'YES'); showToast('可能已经成功'); }, '可能已经成功'],
  ['a request whose page tells it better', () => user('', 'Test/send', {}, 'YES', { offline: 'YES' }), undefined],
  ['what a page can ask for again', () => effectScope().run(() => useAnswer(() => user('', 'Test/send', {}, 'YES')))!.load(), undefined],
])('%s that gets no reply says "%s"', async (_, ask, said) => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  phone.online = false;
  await ask();
  await new Promise(resolve => setTimeout(resolve, 5));
  expect(toast.value?.text).toBe(said);
});

test('who asks too often is told so', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  answer = () => Response.json({ code: 429, msg: '操作过于频繁，请稍后再试' }, { status: 429 });
  await user('', 'Test/send', {}, 'YES');
  await vi.waitFor(() => expect(toast.value?.text).toBe('操作过于频繁，请稍后再试'));
});

test('a second tap without an answer keeps the same words on screen for as long again', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  vi.useFakeTimers();
  document.body.innerHTML = '<main>网络故障,请稍后再试。</main>';
  phone.online = false;
  showToast('网络故障,请稍后再试。');
  vi.advanceTimersByTime(1500);
  await user('', 'Test/send', {}, 'NO');
  vi.advanceTimersByTime(1500);
  expect(toast.value?.text).toBe('网络故障,请稍后再试。');
  vi.advanceTimersByTime(600);
  expect(toast.value).toBeUndefined();
  document.body.innerHTML = '';
});

test('a loader goes with the page that has shown it, whose late answer leaves the next page\'s loader alone', async () => {
  startWindows({});
  openWin({ name: 'root', page: pageNamed('index') });
  openWin({ name: 'waits', page: pageNamed('index') });
  const asked = user('', 'Test/send', {}, 'YES');
  expect(progress.shown).toBe(true);
  closeWin('waits');
  expect(progress.shown).toBe(false);
  _showLoader();
  await asked;
  expect(progress.shown).toBe(true);
});

test('the loader of a tap stays until the tap has its answer, whatever else its window was told', async () => {
  startWindows({});
  openWin({ name: 'root', page: pageNamed('index') });
  const [root] = windows as [Win];
  let arrive = () => {};
  const held = new Promise<void>(resolve => { arrive = resolve; });
  vi.mocked(fetch).mockImplementationOnce(async () => { await held; return answer(); });
  const tapped = user('', 'Test/send', {}, 'YES');
  for (const text of ['YES', 'NO']) await workFor(root, root, () => user('', 'Test/other', {}, text));
  expect(progress.shown).toBe(true);
  arrive();
  await tapped;
  expect(progress.shown).toBe(false);
});

test('a tap on a tab that was left keeps no loader on the next one', async () => {
  startWindows({});
  openWin({ name: 'root', page: pageNamed('index') });
  const [root] = windows as [Win];
  const tab = (name: string) => {
    openFrame('root', { name, page: pageNamed('index') });
    return root.frames.at(-1)!;
  };
  let arrive = () => {};
  const held = new Promise<void>(resolve => { arrive = resolve; });
  vi.mocked(fetch).mockImplementationOnce(async () => { await held; return answer(); });
  const tapped = workFor(root, tab('left'), () => user('', 'Test/send', {}, 'YES'), true);
  closeFrame('root', 'left');
  await workFor(root, tab('next'), () => user('', 'Test/other', {}, 'YES'));
  expect(progress.shown).toBe(false);
  arrive();
  await tapped;
});

test('a quiet question leaves the loader of another window alone', async () => {
  startWindows({});
  for (const name of ['root', 'waits']) openWin({ name, page: pageNamed('index') });
  _showLoader();
  const [root, waits] = windows as [Win, Win];
  await workFor(root, root, () => user('', 'Test/send', {}, 'NO'));
  expect(progress.shown).toBe(true);
  await workFor(waits, waits, () => user('', 'Test/send', {}, 'NO'));
  expect(progress.shown).toBe(false);
});

const breaks = () => { throw new TypeError('The line has broken'); };
test.each([
  // How each of its tries ends, and how often it goes out
  ['breaks once', [breaks], 2],
  ['breaks for longer', [breaks, breaks, breaks], 3],
  ['breaks on a phone that is offline by then', [() => { phone.online = false; return breaks(); }], 1],
  ['takes too long', [() => { throw new DOMException('', 'TimeoutError'); }], 1],
  ['reaches a server that gives no answer', [() => new Response('', { status: 504, headers: { 'x-silent': 'yes' } })], 1],
] as const)('a request that %s', async (_, endings, times) => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const left: (() => Response)[] = [...endings];
  answer = () => left.shift()?.() ?? Response.json({ status: 200 });
  const reply = await user('', 'Test/send', {}, 'NO');
  expect([sent.length, new Set(sent.map(({ headers }) => headers.get('x-mirelo-request'))).size]).toEqual([times, 1]);
  expect(sent.map(({ headers }) => headers.has('x-again-after'))).toEqual(sent.map((_, i) => i > 0));
  expect(Boolean(reply)).toBe(times > endings.length);
});

test('a payment is open, and not refused, when a proxy has lost its server', async () => {
  answer = () => new Response('<h1>502 Bad Gateway</h1>', { status: 502 });
  expect((await request({ url: '/alipay/pay' })).failure).toMatchObject({ code: NO_ANSWER });
});

test('what a page begins with waits for an answer that is no refusal, unless the page ends with one', async () => {
  const begun: unknown[] = [];
  const begin = (reply: unknown) => begun.push(reply);
  const ask = () => user('', 'Test/send', {}, 'NO');
  answer = () => Response.json({ status: 400, msg: '不行' });
  const shown = effectScope().run(() => [useAnswer(ask, { begin }), useAnswer(ask, { begin, endsRefused: true })])!;
  await vi.waitFor(() => expect(begun).toEqual([{ status: 400, msg: '不行' }]));
  answer = () => Response.json({ status: 200 });
  for (const { load } of [...shown, ...shown]) await load();
  expect(begun.slice(1)).toEqual([{ status: 200 }]);
});

test('a code that begins with 0 stays as it was sent', async () => {
  answer = () => Response.json({ status: '200', code: '0831' });
  expect(await user('', 'Test/send', {}, 'NO')).toEqual({ status: 200, code: '0831' });
});

test.each([
  // What the server says of how it went, and the status that the pages go by
  [{ list: [] }, 200], [{ error_code: 0 }, 200], [{ code: '0' }, 200], [{ status: null }, 200], [{ status: 0 }, 0],
  [{ error_code: 1 }, undefined], [{ code: 400 }, undefined], [{ status: 201 }, 201],
])('%o has the status %s', async (reply, status) => {
  answer = () => Response.json(reply);
  expect((await user('', 'Test/send', {}, 'NO') as { status?: number }).status).toBe(status);
});

test('what a server leaves empty is not there', async () => {
  answer = () => Response.json({ status: 200, name: null, remark: '', list: [null, { id: 1, logo: null, car_list: '' }] });
  expect(await user('', 'Test/send', {}, 'NO')).toEqual({ status: 200, remark: '', list: [{ id: 1, car_list: [] }] });
});

test('where places count, what is not there leaves an empty one', async () => {
  answer = () => Response.json({ hours: [[1], null, [null, 2]], btn: [null, { id: 1 }], before: ['a.jpg', null, 'b.jpg'] });
  expect(await user('', 'Test/send', {}, 'NO')).toEqual({ status: 200, hours: [[1], [], [2]], btn: [{}, { id: 1 }], before: ['a.jpg', '', 'b.jpg'] });
});

test('nothing at all is an empty list to who asks for one, but no success of a change', async () => {
  answer = () => Response.json(null);
  const list = await user('', 'Test/send', {}, 'NO') as { status: number };
  expect([Array.isArray(list), list.status]).toEqual([true, 200]);
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  expect(await user('', 'Test/send', {}, 'NO', { changes: [] })).toBeUndefined();
  expect(log).toHaveBeenCalled();
});

test('nobody hears why there is no answer to what pages ask for by themselves', async () => {
  answer = () => Response.json({ status: 201, msg: '您还不是商家用户' });
  await user('', 'Custom/leader_is_bus', {}, 'NO');
  await new Promise(resolve => setTimeout(resolve, 10));
  expect(toast.value).toBeUndefined();
  await user('', 'Test/send', {}, 'NO');
  await vi.waitFor(() => expect(toast.value?.text).toBe('您还不是商家用户'));
});

test.each<[answer: object, offers: boolean, path?: string, more?: object]>([
  // The answer, whether the page has nothing to show and offers another try, and where that goes by the path
  [{ status: 200 }, false],
  [{ code: 0 }, false],
  [{ status: 0 }, false],
  [{ status: '200' }, false],
  [{ status: 201, msg: '还没有' }, false, 'My/listBank'],
  [{ status: 201, msg: '系统繁忙，请稍后再试' }, true, 'My/listBank'],
  [{ status: 201, msg: '暂无物流信息，请稍后再查' }, false, 'My/listBank'],
  [{ status: 400, msg: '不行' }, true, 'My/listBank'],
  [{ error_code: 1 }, false, 'News/checkCollection'],
  [{ status: 201, msg: '不行' }, true],
  [{ status: 201, msg: '不行', list: [], name: '' }, true],
  [{ status: 201, msg: '不行', is_join: 'NO' }, false],
  [{ status: 201, msg: { img: 'a.jpg' } }, false],
  [{ status: 201, msg: '系统繁忙', is_join: 'NO' }, true],
  [{ status: 201, msg: '不行', is_join: 'NO' }, true, undefined, { changes: [] }],
  [{ status: 201, msg: '购物车是空的' }, false, 'Shop/shopCart'],
  [{ status: 201, msg: '您没有权限' }, true, 'Shop/shopCart'],
  [{ status: 201, msg: '没有获取到购物车' }, true, 'Shop/shopCart'],
  [{ errorCode: 1, errorMessage: '不行' }, true],
])('%o offers another try: %s', async (reply, offers, path = 'Test/send', more) => {
  answer = () => Response.json(reply);
  const shown = effectScope().run(() => useAnswer(() => user('', path, {}, 'YES', more)))!;
  await shown.load();
  expect(shown.failed.value).toBe(offers);
  answer = () => Response.json({ status: 200, list: [1] });
  await shown.load();
  answer = () => Response.json({ status: 400, msg: '现在不行' });
  await shown.load();
  expect([shown.failed.value, shown.reply.value]).toEqual([false, { status: 200, list: [1] }]);
  await shown.renew();
  expect(shown.failed.value).toBe(true);
  // The reason is told a moment later.
  await vi.waitFor(() => expect(toast.value).toBeDefined());
});

test('an answer for a login that has ended is dropped, and ends no other login', async () => {
  store.set('userGuid', 'first');
  const heard = vi.fn();
  const stop = listenTo('loginOut', heard);
  answer = () => Response.json({ code: 401 }, { status: 401 });
  const asked = [user(heard, 'Test/send', {}, 'YES'), cloud(heard, 'test/send', {}, 'NO')];
  store.set('userGuid', 'second');
  expect(await Promise.all(asked)).toEqual([undefined, undefined]);
  expect(heard).not.toHaveBeenCalled();
  expect([progress.shown, toast.value]).toEqual([false, undefined]);
  stop();
});

test.each([['owner', 1], ['', 0]])('a login that is no longer valid ends once for user "%s"', async (userGuid, times) => {
  store.set('userGuid', userGuid);
  const ended = vi.fn();
  const stop = listenTo('loginOut', ended);
  answer = () => Response.json({ code: 401, msg: '请重新登录' }, { status: 401 });
  const heard = vi.fn();
  await cloud(heard, 'test/send', {}, 'NO');
  expect(heard).toHaveBeenCalledWith(expect.objectContaining({ body: { code: 401, msg: '请重新登录' } }));
  expect(ended).toHaveBeenCalledTimes(times);
  if (times) expect(ended).toHaveBeenCalledWith({ content: '请重新登录' });
  stop();
});

test('the services home says when it can\'t start, but not when the server has answered', async () => {
  answer = () => Response.json({}, { status: 500 });
  await start('', 'Test/send', {}, 'NO');
  expect(dialog.value).toBeUndefined();
  answer = () => new Response('<html>');
  void start('', 'Test/send', {}, 'NO');
  await vi.waitFor(() => expect(dialog.value?.buttons).toEqual(['重试', '退出', '联系客服']));
});
