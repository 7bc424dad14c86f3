import { beforeEach, expect, test, vi } from 'vitest';
import { effectScope } from 'vue';
import { dialog, progress, showToast, toast } from '@/engine/dialogs';
import { subscribeTo } from '@/engine/events';
import { NO_REPLY, request } from '@/engine/http';
import { runForPage } from '@/engine/page-context';
import { phone } from '@/engine/phone';
import { store } from '@/engine/store';
import { closeFrame, closeWin, openFrame, openWin, resetWindows, type Win, windows } from '@/engine/windows';
import { useReply } from './reply';
import { _showLoader } from './tk';
import * as url from './url';
import { toPageName } from './win';

/** The request functions without type checks of their paths. */
type Ask = (path: string, data: object, options?: object) => Promise<unknown>;
const [askUserService, userJson, cloud, wash, start] = [
  url._getApi,
  url._getVtlApis,
  url._getVtlApi,
  url._getWashApi,
  url._getApi_index,
] as unknown as Ask[] as [Ask, Ask, Ask, Ask, Ask];

const sent: { url: string; method?: string; headers: Headers; body: string }[] = [];
let answer: () => Response;
beforeEach(() => {
  sent.splice(0);
  answer = () => Response.json({ status: 200, code: 200, list: [] });
  vi.spyOn(globalThis, 'fetch').mockImplementation(async (address, init) => {
    sent.push({
      url: String(address),
      method: init?.method,
      headers: new Headers(init?.headers),
      body: String(init?.body ?? ''),
    });
    return answer();
  });
  store.set('user_token', 'secret');
});

test('fields are sent as form data by a POST and in the query string by a GET', async () => {
  const data = {
    name: '川A·12345',
    text: JSON.stringify([1]),
    list: [{ id: 1 }],
    record: { a: '二' },
    none: undefined,
  };
  await askUserService('Test/send', data, { loader: false });
  expect(sent[0]).toMatchObject({ url: '/user/razo51/Test/send', method: 'POST' });
  expect(sent[0]!.headers.get('USER-TOKEN')).toBe('secret');
  expect(Object.fromEntries(new URLSearchParams(sent[0]!.body))).toEqual({
    name: '川A·12345',
    text: '[1]',
    list: '[{"id":1}]',
    record: '{"a":"二"}',
    none: '',
  });
  await wash('Test/wash', { a: 1 }, { loader: false, method: 'GET' });
  expect(sent[1]).toMatchObject({ url: '/carwash/wash/Test/wash?a=1', method: 'GET', body: '' });
  expect(sent[1]!.headers.get('USER-TOKEN')).toBe('secret');
  expect(vi.mocked(fetch).mock.calls[1]![1]).toMatchObject({ cache: 'no-store' });
});

test('the dashcam cloud gets fields as JSON, even by GET, and those of a DELETE also in the URL', async () => {
  await cloud('test/send', { a: 1 }, { loader: false });
  expect(sent[0]).toMatchObject({ url: '/cloud/test/send', method: 'POST', body: '{"a":1}' });
  expect(sent[0]!.headers.get('x-send-as')).toBe('GET');
  expect(sent[0]!.headers.get('HTTP-USER-TOKEN')).toBe('secret');
  await cloud('DELETE test/send', { a: 1, b: 2 }, { loader: false });
  expect(sent[1]).toMatchObject({ url: '/cloud/test/send?a=1&b=2', method: 'DELETE', body: '{"a":1,"b":2}' });
});

test.each([
  // Request function, option, title while running, and whether the page's own loader stays afterwards
  [askUserService, false, false, true],
  [askUserService, true, '数据加载中', false],
  [askUserService, '提交中', '提交中', false],
  [userJson, false, false, true],
  [userJson, '设置中', '设置中', false],
])('%o with the loader %s shows and hides the right loader', async (ask, loader, title, loaderStays) => {
  const asked = ask('Test/send', {}, { loader });
  expect(progress.shown && progress.title).toBe(title);
  if (!title) _showLoader('自己的');
  await asked;
  expect(progress.shown).toBe(loaderStays);
});

test('without a reply the promise resolves with undefined, and an alert shows if the page wants one', async () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  phone.online = false;
  expect(await askUserService('Test/send', {})).toBeUndefined();
  expect(progress.shown).toBe(false);
  expect(log).toHaveBeenCalledOnce();
  await askUserService('Test/send', {}, { withoutReply: 'alert' });
  expect(dialog.value?.text).toBe('网络故障,请稍后再试。');
});

test.each([
  ['a request with a loader', () => askUserService('Test/send', {}), '网络故障,请稍后再试。'],
  ['a tap without a loader', () => askUserService('Test/send', {}, { loader: false }), '网络故障,请稍后再试。'],
  [
    'a background request',
    () => runForPage(windows[0]!, windows[0]!, () => askUserService('Test/send', {}, { loader: false })),
    undefined,
  ],
  [
    'a request whose page shows its own toast',
    async () => {
      await askUserService('Test/send', {});
      showToast('可能已经成功');
    },
    '可能已经成功',
  ],
  [
    'a request whose page reports the failure itself',
    () => askUserService('Test/send', {}, { withoutReply: 'silent' }),
    undefined,
  ],
  [
    'a request that its page offers to retry',
    () =>
      effectScope()
        .run(() => useReply(() => askUserService('Test/send', {})))!
        .load(),
    undefined,
  ],
])('without a reply %s shows the toast "%s"', async (_, ask, said) => {
  phone.online = false;
  await ask();
  await new Promise(resolve => setTimeout(resolve, 5));
  expect(toast.value?.text).toBe(said);
});

test('a user who sends too many requests sees the message of the server', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  answer = () => Response.json({ code: 429, msg: '操作过于频繁，请稍后再试' }, { status: 429 });
  await askUserService('Test/send', {});
  await vi.waitFor(() => expect(toast.value?.text).toBe('操作过于频繁，请稍后再试'));
});

test('a second tap without a reply restarts the time of the same toast', async () => {
  vi.useFakeTimers();
  document.body.innerHTML = '<main>网络故障,请稍后再试。</main>';
  phone.online = false;
  showToast('网络故障,请稍后再试。');
  vi.advanceTimersByTime(1500);
  await askUserService('Test/send', {}, { loader: false });
  vi.advanceTimersByTime(1500);
  expect(toast.value?.text).toBe('网络故障,请稍后再试。');
  vi.advanceTimersByTime(800);
  expect(toast.value).toBeUndefined();
  document.body.innerHTML = '';
});

test('a closed page takes its loader along, and its late reply hides no other loader', async () => {
  resetWindows({});
  openWin({ name: 'root', page: toPageName('index') });
  openWin({ name: 'waits', page: toPageName('index') });
  const asked = askUserService('Test/send', {});
  expect(progress.shown).toBe(true);
  closeWin('waits');
  expect(progress.shown).toBe(false);
  _showLoader();
  await asked;
  expect(progress.shown).toBe(true);
});

test('the loader of a tap stays until its own reply, whatever else arrives before', async () => {
  resetWindows({});
  openWin({ name: 'root', page: toPageName('index') });
  const [root] = windows as [Win];
  let arrive = () => {};
  const held = new Promise<void>(resolve => {
    arrive = resolve;
  });
  vi.mocked(fetch).mockImplementationOnce(async () => {
    await held;
    return answer();
  });
  const tapped = askUserService('Test/send', {});
  for (const loader of [true, false]) await runForPage(root, root, () => askUserService('Test/other', {}, { loader }));
  expect(progress.shown).toBe(true);
  arrive();
  await tapped;
  expect(progress.shown).toBe(false);
});

test('a pending request of a closed tab does not keep the loader on the next tab', async () => {
  resetWindows({});
  openWin({ name: 'root', page: toPageName('index') });
  const [root] = windows as [Win];
  const tab = (name: string) => {
    openFrame('root', { name, page: toPageName('index') });
    return root.frames.at(-1)!;
  };
  let arrive = () => {};
  const held = new Promise<void>(resolve => {
    arrive = resolve;
  });
  vi.mocked(fetch).mockImplementationOnce(async () => {
    await held;
    return answer();
  });
  const tapped = runForPage(root, tab('left'), () => askUserService('Test/send', {}), true);
  closeFrame('root', 'left');
  await runForPage(root, tab('next'), () => askUserService('Test/other', {}));
  expect(progress.shown).toBe(false);
  arrive();
  await tapped;
});

const breakConnection = () => {
  throw new TypeError('The line has broken');
};
test.each([
  // Result of each try, number of requests
  ['one break', [breakConnection], 2],
  ['several breaks', [breakConnection, breakConnection, breakConnection], 3],
  [
    'a break on a phone that is offline by then',
    [
      () => {
        phone.online = false;
        return breakConnection();
      },
    ],
    1,
  ],
  [
    'a timeout',
    [
      () => {
        throw new DOMException('', 'TimeoutError');
      },
    ],
    1,
  ],
  ['a server that gives no answer', [() => new Response('', { status: 504, headers: { 'x-silent': 'yes' } })], 1],
] as const)(
  'a request is retried at most twice, and only if the connection broke while online: %s',
  async (_, endings, times) => {
    const left: (() => Response)[] = [...endings];
    answer = () => left.shift()?.() ?? Response.json({ status: 200 });
    const reply = await askUserService('Test/send', {}, { loader: false });
    expect([sent.length, new Set(sent.map(({ headers }) => headers.get('x-mirelo-request'))).size]).toEqual([times, 1]);
    expect(sent.map(({ headers }) => headers.has('x-again-after'))).toEqual(sent.map((_, i) => i > 0));
    expect(Boolean(reply)).toBe(times > endings.length);
  },
);

test('a status 502 from a proxy counts as no reply, not as a refusal', async () => {
  answer = () => new Response('<h1>502 Bad Gateway</h1>', { status: 502 });
  expect((await request({ url: '/alipay/pay' })).failure).toMatchObject({ code: NO_REPLY });
});

test('onFirstReply runs on the first reply that is not refused, or on any with alsoWhenRefused', async () => {
  const begun: unknown[] = [];
  const onFirstReply = (reply: unknown) => begun.push(reply);
  const ask = () => askUserService('Test/send', {}, { loader: false });
  answer = () => Response.json({ status: 400, msg: '不行' });
  const shown = effectScope().run(() => [
    useReply(ask, { onFirstReply }),
    useReply(ask, { onFirstReply, alsoWhenRefused: true }),
  ])!;
  await vi.waitFor(() => expect(begun).toEqual([{ status: 400, msg: '不行' }]));
  answer = () => Response.json({ status: 200 });
  for (const { load } of [...shown, ...shown]) await load();
  expect(begun.slice(1)).toEqual([{ status: 200 }]);
});

test('a code with a leading zero stays a string', async () => {
  answer = () => Response.json({ status: '200', code: '0831' });
  expect(await askUserService('Test/send', {}, { loader: false })).toEqual({ status: 200, code: '0831' });
});

test.each([
  // Server's reply, and the `status` that pages get
  [{ list: [] }, 200],
  [{ error_code: 0 }, 200],
  [{ code: '0' }, 200],
  [{ status: null }, 200],
  [{ status: 0 }, 0],
  [{ error_code: 1 }, undefined],
  [{ code: 400 }, undefined],
  [{ status: 201 }, 201],
])('the reply %o counts as status %s', async (reply, status) => {
  answer = () => Response.json(reply);
  expect(((await askUserService('Test/send', {}, { loader: false })) as { status?: number }).status).toBe(status);
});

test('in a reply, null values are removed, an empty text for a list becomes [], and an order number a text', async () => {
  answer = () =>
    Response.json({
      status: 200,
      name: null,
      remark: '',
      list: [null, { id: 1, logo: null, car_list: '', order_num: 20260042 }],
    });
  expect(await askUserService('Test/send', {}, { loader: false })).toEqual({
    status: 200,
    remark: '',
    list: [{ id: 1, car_list: [], order_num: '20260042' }],
  });
});

test('in lists whose positions matter, null becomes an empty value', async () => {
  answer = () =>
    Response.json({ hours: [[1], null, [null, 2]], btn: [null, { id: 1 }], before: ['a.jpg', null, 'b.jpg'] });
  expect(await askUserService('Test/send', {}, { loader: false })).toEqual({
    status: 200,
    hours: [[1], [], [2]],
    btn: [{}, { id: 1 }],
    before: ['a.jpg', '', 'b.jpg'],
  });
});

test('a null reply is an empty list for a read, but a failure for a change', async () => {
  answer = () => Response.json(null);
  const list = (await askUserService('Test/send', {}, { loader: false })) as { status: number };
  expect([Array.isArray(list), list.status]).toEqual([true, 200]);
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  expect(await askUserService('Test/send', {}, { loader: false, changes: [] })).toBeUndefined();
  expect(log).toHaveBeenCalled();
});

test('a refusal shows no toast if the path is one that pages request by themselves', async () => {
  answer = () => Response.json({ status: 201, msg: '您还不是商家用户' });
  await askUserService('Custom/leader_is_bus', {}, { loader: false });
  await new Promise(resolve => setTimeout(resolve, 10));
  expect(toast.value).toBeUndefined();
  await askUserService('Test/send', {}, { loader: false });
  await vi.waitFor(() => expect(toast.value?.text).toBe('您还不是商家用户'));
});

test.each<[answer: object, offers: boolean, path?: string, more?: object]>([
  // Reply, whether the page offers a retry, and the path if it matters
  [{ status: 200 }, false],
  [{ code: 0 }, false],
  [{ status: 0 }, false],
  [{ status: '200' }, false],
  [{ status: 201, msg: '还没有' }, false, 'My/listBank'],
  [{ status: 201, msg: '系统繁忙，请稍后再试' }, true, 'My/listBank'],
  [{ status: 201, msg: '暂无物流信息，请稍后再查' }, false, 'My/listBank'],
  [{ status: 201, msg: '请先登陆' }, true, 'My/listBank'],
  [{ status: 202, msg: '获取失败' }, false, 'My/listBank'],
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
])('after the reply %o the page offers a retry: %s', async (reply, offers, path = 'Test/send', more) => {
  answer = () => Response.json(reply);
  const shown = effectScope().run(() => useReply(() => askUserService(path, {}, more)))!;
  await shown.load();
  expect(shown.failed.value).toBe(offers);
  answer = () => Response.json({ status: 200, list: [1] });
  await shown.load();
  answer = () => Response.json({ status: 400, msg: '现在不行' });
  await shown.load();
  expect([shown.failed.value, shown.reply.value]).toEqual([false, { status: 200, list: [1] }]);
  await shown.loadOrClear();
  expect(shown.failed.value).toBe(true);
  // The toast comes a moment later.
  await vi.waitFor(() => expect(toast.value).toBeDefined());
});

test('a reply for an earlier login is dropped and does not log out the new user', async () => {
  store.set('userGuid', 'first');
  const heard = vi.fn();
  const stop = subscribeTo('loginOut', heard);
  answer = () => Response.json({ code: 401 }, { status: 401 });
  const asked = [askUserService('Test/send', {}), cloud('test/send', {}, { loader: false })];
  store.set('userGuid', 'second');
  expect(await Promise.all(asked)).toEqual([undefined, undefined]);
  expect(heard).not.toHaveBeenCalled();
  expect([progress.shown, toast.value]).toEqual([false, undefined]);
  stop();
});

test.each([
  ['owner', 1],
  ['', 0],
])('a 401 reply logs the user out only if there is one: "%s"', async (userGuid, times) => {
  store.set('userGuid', userGuid);
  const ended = vi.fn();
  const stop = subscribeTo('loginOut', ended);
  answer = () => Response.json({ code: 401, msg: '请重新登录' }, { status: 401 });
  expect(await cloud('test/send', {}, { loader: false })).toMatchObject({ body: { code: 401, msg: '请重新登录' } });
  expect(ended).toHaveBeenCalledTimes(times);
  if (times) expect(ended).toHaveBeenCalledWith({ content: '请重新登录' });
  stop();
});

test('the services home offers a retry after an unreadable reply, not after an error status', async () => {
  answer = () => Response.json({}, { status: 500 });
  await start('Test/send', {}, { loader: false });
  expect(dialog.value).toBeUndefined();
  answer = () => new Response('<html>');
  void start('Test/send', {}, { loader: false });
  await vi.waitFor(() => expect(dialog.value?.buttons).toEqual(['重试', '退出', '联系客服']));
});
