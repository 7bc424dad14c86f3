import { render, screen } from '@testing-library/vue';
import { beforeEach, expect, test, vi } from 'vitest';
import { defineComponent, h, ref, watch } from 'vue';
import AppScreen from '@/engine/AppScreen.vue';
import { answerDialog, chooseButton, clearOverlays, dialog, progress, showToast, toast } from '@/engine/dialogs';
import { sendEvent } from '@/engine/events';
import { usePage } from '@/engine/page';
import { resumeTaps, tapsPaused } from '@/engine/tap-pause';
import { closeWin, openFrame, openWin, resetWindows, windows } from '@/engine/windows';
import PagedList from '@/widget/parts/PagedList.vue';
import { beginServerChange, forgetLostChanges, refreshAllPages } from './auto-refresh';
import { reloadOnReturn } from './come-back';
import { requireOkReply, recoverLostReply, useReply, useOkReply } from './reply';
import { trackPaying } from './running-payments';
import { _showLoader } from './tk';
import { _getApi } from './url';
import { toPageName } from './win';

reloadOnReturn();

/** `_getApi` without type checks of its paths. */
const ask = _getApi as unknown as (
  path: string,
  data: object,
  more?: object,
) => Promise<{ status: 200; msg: string; list: string[] } | { status: 500; msg: string } | undefined>;

/** Items on the fake server. Each can be taken only once. */
let list: string[];
let connection: 'up' | 'down' | 'loses' = 'up';
const sent: { path: string; id: string | null }[] = [];
const countRequests = (path: string) => sent.filter(one => one.path === path).length;
type Handler = (fields: URLSearchParams) => object;
const server: Record<string, Handler> = {
  list: fields => ({
    status: 200,
    list: list.slice((Number(fields.get('page') ?? 1) - 1) * 2).slice(0, fields.has('page') ? 2 : undefined),
  }),
  take: fields => {
    if (!list.includes(fields.get('what')!)) return { status: 500, msg: '没有了' };
    list = list.filter(one => one !== fields.get('what'));
    return { status: 200, msg: '好' };
  },
};
let handlers: Record<string, Handler>;
beforeEach(() => {
  handlers = { ...server };
  list = ['甲', '乙', '丙', '丁', '戊'];
  connection = 'up';
  sent.splice(0);
  vi.spyOn(globalThis, 'fetch').mockImplementation(async (address, init) => {
    const path = String(address).split('/').at(-1)!;
    sent.push({ path, id: new Headers(init?.headers).get('x-mirelo-request') });
    if (connection === 'down') throw new TypeError('The line is down');
    const answer = handlers[path]!(new URLSearchParams(String(init?.body)));
    if (connection === 'loses' && path === 'take') throw new TypeError('The answer is lost');
    return Response.json(await answer);
  });
});

const take = (what: string, loader = false) => ask('Test/take', { what }, { loader, changes: ['Test/list'] });
function open(...pages: (() => () => unknown)[]) {
  resetWindows(
    Object.fromEntries(pages.map((setup, i) => [`page${i}`, async () => ({ default: defineComponent({ setup }) })])),
  );
  for (const i of pages.keys()) openWin({ name: `page${i}`, page: toPageName(`page${i}`), enter: 'none' });
  render(AppScreen);
}
const expectText = (text: string) => vi.waitFor(() => expect(document.querySelector('p')!.textContent).toBe(text));
/** Waits until no more requests are sent, retries included. */
async function waitUntilIdle() {
  for (let seen = -1; seen !== sent.length;) {
    seen = sent.length;
    await new Promise(resolve => setTimeout(resolve, 20));
  }
}

const REQUESTS_PER_LOAD = 2;
/** Test page that shows a loader and a toast at every load. */
const ListPage = () => {
  const { reply } = useReply(async () => {
    requireOkReply(await ask('Test/list', {}));
    _showLoader();
    showToast('已更新');
    return requireOkReply(await ask('Test/list', {}));
  });
  return () => h('p', reply.value?.list?.join(''));
};
const button = (what: string) => () => () => h('button', { onClick: () => take(what) }, what);
const tap = async (what: string) => (await screen.findByText(what)).click();

test('after a lost reply the pages below reload without a loader or another toast', async () => {
  open(ListPage, button('乙'));
  await expectText('甲乙丙丁戊');
  clearOverlays();
  const loader = vi.spyOn(progress, 'shown', 'set');
  connection = 'loses';
  await tap('乙');
  await expectText('甲丙丁戊');
  expect([toast.value?.text, dialog.value]).toEqual(['网络故障,请稍后再试。', undefined]);
  expect(loader).not.toHaveBeenCalledWith(true);
});

test('a successful change reloads every other page once, but not the page that made it', async () => {
  const reads: number[] = [0, 0, 0];
  const createCountingPage =
    (place: number, more: (load: () => unknown) => void = () => {}) =>
    () => {
      const { load } = useReply(async () => {
        reads[place]!++;
        return ask('Test/list', {}, { loader: false });
      });
      more(load);
      return () => h('p', h('button', { onClick: () => take('乙') }, `取${place}`));
    };
  open(
    createCountingPage(0),
    createCountingPage(1, load => usePage().listen('taken', load)),
    createCountingPage(2),
  );
  await vi.waitFor(() => expect(reads).toEqual([1, 1, 1]));
  const answer = handlers.take!;
  handlers.take = fields => {
    setTimeout(() => sendEvent('taken'));
    return answer(fields);
  };
  await tap('取2');
  await vi.waitFor(() => expect(reads).toEqual([2, 2, 1]));
  await waitUntilIdle();
  expect(reads).toEqual([2, 2, 1]);
});

test('load hands its argument on to the request, a reload in the background hands on none', async () => {
  const received: unknown[] = [];
  open(() => {
    const { load } = useReply((tab?: string) => {
      received.push(tab);
      return ask('Test/list', {}, { loader: false });
    });
    return () => h('button', { onClick: () => load('乙') }, '刷新');
  }, button('乙'));
  await tap('刷新');
  await waitUntilIdle();
  await tap('乙');
  await vi.waitFor(() => expect(received).toEqual([undefined, '乙', undefined]));
});

test('a reply that was requested before a change does not overwrite the new data', async () => {
  let late: () => void = () => {};
  open(() => {
    const { reply } = useReply(() => ask('Test/list', {}, { loader: false }));
    return () =>
      h(
        'p',
        {
          onClick: () => {
            reply.value = { status: 200, msg: '', list: ['换'] };
          },
        },
        reply.value?.status === 200 ? reply.value.list.join('') : '',
      );
  }, button('乙'));
  await expectText('甲乙丙丁戊');
  const before = handlers.list!(new URLSearchParams());
  handlers.list = () =>
    new Promise(resolve => {
      late = () => resolve(before);
    });
  await tap('乙');
  await waitUntilIdle();
  handlers.list = () => ({ status: 200, list: ['换'] });
  document.querySelector('p')!.click();
  const endChange = beginServerChange(['Test/list']);
  late();
  await waitUntilIdle();
  expect(document.querySelector('p')!.textContent).toBe('换');
  endChange();
  await waitUntilIdle();
  expect([document.querySelector('p')!.textContent, countRequests('list')]).toEqual(['换', 3]);
});

test('a page reloads once the network is back, but not during a payment', async () => {
  const pays = ref(false);
  open(ListPage, () => {
    trackPaying(() => pays.value);
    return button('乙')();
  });
  await expectText('甲乙丙丁戊');
  connection = 'down';
  await tap('乙');
  await waitUntilIdle();
  list = ['丙'];
  connection = 'up';
  await ask('Test/list', {}, { loader: false });
  await expectText('丙');

  pays.value = true;
  const before = countRequests('list');
  await tap('乙');
  await waitUntilIdle();
  expect(countRequests('list')).toBe(before);
  list = ['丁'];
  pays.value = false;
  await expectText('丁');
});

test('a tab never shows the rows that were still loading for another tab', async () => {
  const pendingReplies: (() => void)[] = [];
  const delayReplies = () => {
    handlers.list = fields => new Promise(resolve => pendingReplies.push(() => resolve(server.list!(fields))));
  };
  open(() => {
    let tab = '一';
    const { reply, loadOrClear } = useReply(async () => {
      const requestedTab = tab;
      return { tab: requestedTab, ...(await ask('Test/list', {}, { loader: false })) };
    });
    return () => [
      h('p', reply.value?.tab),
      ...['二', '三'].map(name => h('button', { onClick: () => ((tab = name), loadOrClear()) }, name)),
    ];
  }, button('乙'));
  await expectText('一');
  delayReplies();
  await tap('二');
  await tap('乙');
  await waitUntilIdle();
  await tap('三');
  handlers.list = () => ({ status: 500, msg: '不行' });
  for (const answer of pendingReplies) {
    answer();
    await waitUntilIdle();
  }
  await expectText('三');
});

test('taps during loading share one request, and only the last tap gets the reply', async () => {
  const shown: unknown[] = [];
  let arrive: () => void = () => {};
  handlers.list = fields =>
    new Promise(resolve => {
      arrive = () => resolve(server.list!(fields));
    });
  open(() => {
    const { requireReply } = useReply(() => ask('Test/list', {}, { loader: false }));
    return () => h('button', { onClick: async () => shown.push((await requireReply())?.status) }, '看');
  });
  for (let taps = 0; taps < 3; taps++) await tap('看');
  await waitUntilIdle();
  expect([shown, countRequests('list')]).toEqual([[], 1]);
  arrive();
  await vi.waitFor(() => expect(shown).toEqual([undefined, undefined, 200]));
  expect(countRequests('list')).toBe(1);
});

test('a reload that is refused or brings the same data does not redraw the page', async () => {
  const seen: unknown[] = [];
  const onFirstReply = vi.fn();
  open(() => {
    const { okReply } = useOkReply(() => ask('Test/list', {}, { loader: false }), { onFirstReply });
    return () => {
      seen.push(okReply.value?.list);
      return h('p', okReply.value?.list?.join(''));
    };
  }, button('乙'));
  await expectText('甲乙丙丁戊');
  connection = 'loses';
  const drawn = seen.length;
  for (const status of [500, 201, 200]) {
    handlers.take = () => ({ status: 200 });
    handlers.list = () => (status === 200 ? { status, list } : { status, msg: '不行' });
    await tap('乙');
    await waitUntilIdle();
  }
  expect([seen.length, onFirstReply.mock.calls.length]).toEqual([drawn, 1]);
});

test.each([
  // Fate of the request, then the page's toast and list
  ['loses', '删除成功', '甲丙丁戊'],
  ['down', '网络故障,请稍后再试。', '甲乙丙丁戊'],
] as const)('a deletion without a reply (%s) is checked on the server first: %s', async (how, says, shows) => {
  open(() => {
    const { reply, load } = useReply(() => ask('Test/list', {}, { loader: false }));
    const rows = () => (reply.value?.status === 200 ? reply.value.list : []);
    const remove = async () => {
      const answer = await recoverLostReply(
        await ask('Test/take', { what: '乙' }, { loader: false, withoutReply: 'silent', changes: ['Test/list'] }),
        '删除成功',
        async () => {
          await load();
          return !rows().includes('乙');
        },
      );
      if (answer) showToast(answer.msg);
    };
    return () => [h('p', rows().join('')), h('button', { onClick: remove }, '删除')];
  });
  await expectText('甲乙丙丁戊');
  connection = how;
  await tap('删除');
  await vi.waitFor(() => expect(toast.value?.text).toBe(says));
  await expectText(shows);
});

test('a refusal is no lost reply, whatever number the server gives it', async () => {
  const refusal = { code: 1, msg: '不行' };
  expect(await recoverLostReply(refusal, '删除成功', async () => false)).toBe(refusal);
});

test('a refused reload shows its reason once, after the toast of the action before it', async () => {
  const said: string[] = [];
  open(() => {
    const { load } = useReply(async () => requireOkReply(await ask('Test/list', {})));
    const again = async () => {
      showToast('转出成功');
      await load();
    };
    return () => h('button', { onClick: again }, '转出');
  });
  await waitUntilIdle();
  const end = watch(
    toast,
    shown => {
      if (shown) said.push(shown.text);
    },
    { flush: 'sync' },
  );
  handlers.list = () => ({ status: 500, msg: '不行' });
  await tap('转出');
  await new Promise(resolve => setTimeout(resolve, 1200));
  expect(said).toEqual(['转出成功']);
  await vi.waitFor(() => expect(said).toEqual(['转出成功', '不行']));
  await new Promise(resolve => setTimeout(resolve, 1000));
  expect(said).toHaveLength(2);
  end();
});

test('onFirstReply does not run if the page was closed before the reply came', async () => {
  const onFirstReply = vi.fn();
  const arrive: ((answer: string) => void)[] = [];
  open(
    () => () => h('i'),
    () => {
      useReply(
        () =>
          new Promise<string>(resolve => {
            arrive.push(resolve);
          }),
        { onFirstReply },
      );
      return () => h('p');
    },
  );
  await vi.waitUntil(() => arrive.length);
  closeWin('page1');
  await vi.waitUntil(() => !document.querySelector('p'));
  arrive[0]!('好');
  await waitUntilIdle();
  expect(onFirstReply).not.toHaveBeenCalled();
});

test('what others have changed shows when the user comes back, without a loader or a message', async () => {
  open(ListPage, button('乙'));
  await expectText('甲乙丙丁戊');
  await waitUntilIdle();
  clearOverlays();
  const before = countRequests('list');
  vi.useFakeTimers({ toFake: ['Date'] });
  const wait = (seconds: number) => vi.setSystemTime(Date.now() + seconds * 1000);
  list = ['甲'];
  wait(10);
  closeWin('page1');
  await waitUntilIdle();
  expect(countRequests('list')).toBe(before);
  wait(10);
  sendEvent('resume');
  await expectText('甲');
  await waitUntilIdle();
  expect([progress.shown, toast.value]).toEqual([false, undefined]);
});

test('the data behind a question stay as they are until it is answered, those of other windows load again', async () => {
  const before = () => countRequests('list');
  open(ListPage, ListPage);
  await waitUntilIdle();
  clearOverlays();
  const answer = chooseButton('支付5元？');
  const count = before();
  list = ['甲'];
  refreshAllPages();
  await waitUntilIdle();
  expect(before()).toBe(count + REQUESTS_PER_LOAD);
  answerDialog(0);
  await answer;
  await waitUntilIdle();
  expect(before()).toBe(count + 2 * REQUESTS_PER_LOAD);
});

test('taps pause as other data come under the finger, but not for a window below', async () => {
  open(ListPage, button('乙'));
  await waitUntilIdle();
  resumeTaps();
  list = ['甲'];
  refreshAllPages();
  await expectText('甲');
  expect(tapsPaused.value).toBe(false);
  closeWin('page1');
  await waitUntilIdle();
  resumeTaps();
  list = ['乙'];
  refreshAllPages();
  await expectText('乙');
  expect(tapsPaused.value).toBe(true);
});

test('in the start window, only the tab that the user sees loads again when he comes back', async () => {
  open(ListPage);
  openFrame('page0', { name: 'tab', page: toPageName('page0') });
  await waitUntilIdle();
  const before = countRequests('list');
  vi.useFakeTimers({ toFake: ['Date'] });
  vi.setSystemTime(Date.now() + 20_000);
  sendEvent('resume');
  await waitUntilIdle();
  expect(countRequests('list')).toBe(before + REQUESTS_PER_LOAD);
});

test('a valuation, which the company may pay for, is not asked for again when the user comes back', async () => {
  handlers.estimate = handlers.list!;
  open(() => {
    const { reply } = useReply(() => ask('Jzgu/estimate', {}));
    return () => h('p', reply.value?.msg);
  }, button('乙'));
  await waitUntilIdle();
  vi.useFakeTimers({ toFake: ['Date'] });
  vi.setSystemTime(Date.now() + 20_000);
  closeWin('page1');
  await waitUntilIdle();
  expect(countRequests('estimate')).toBe(1);
});

test('a refused reload keeps the old data, unless it says that they are gone', async () => {
  open(() => {
    const { reply } = useReply(() => ask('Test/list', {}, { loader: false }));
    return () => h('p', reply.value?.status === 200 ? reply.value.list.join('') : reply.value?.msg);
  }, button('乙'));
  await expectText('甲乙丙丁戊');
  for (const [msg, shown] of [
    ['请稍后再试', '甲乙丙丁戊'],
    ['订单不存在', '订单不存在'],
  ] as const) {
    handlers.list = () => ({ status: 500, msg });
    list = ['乙'];
    await tap('乙');
    await waitUntilIdle();
    await expectText(shown);
  }
});

test('a change that is tapped again after a lost reply keeps its request ID', async () => {
  open(
    () => () =>
      h(
        'p',
        ['甲', '乙', '忘'].map(what =>
          h('button', { onClick: () => (what === '忘' ? forgetLostChanges() : take(what)) }, what),
        ),
      ),
  );
  const tapAll = async (...whats: string[]) => {
    const ids: unknown[] = [];
    for (const what of whats) {
      await tap(what);
      await waitUntilIdle();
      if (what !== '忘') ids.push(sent.findLast(({ path }) => path === 'take')!.id);
    }
    return ids.map(id => ids.indexOf(id));
  };
  connection = 'loses';
  expect(await tapAll('甲', '甲', '乙', '甲')).toEqual([0, 0, 2, 3]);
  expect(await tapAll('甲', '忘', '甲')).toEqual([0, 1]);
  connection = 'up';
  expect(await tapAll('甲', '甲')).toEqual([0, 1]);
  list = ['甲', '乙'];
  connection = 'loses';
  const before = sent.length;
  await Promise.all([tap('甲'), tap('乙')]);
  await waitUntilIdle();
  const lost = new Set(sent.slice(before).map(({ id }) => id));
  const countBefore = sent.length;
  connection = 'up';
  await tapAll('乙', '甲');
  expect([lost.size, new Set(sent.slice(countBefore).map(({ id }) => id))]).toEqual([2, lost]);
});

test('a long list reloads its pages one after the other', async () => {
  let cursor = 0;
  open(() => {
    const load = async (page: number) => {
      cursor = page === 1 ? 1 : cursor + 1;
      return requireOkReply(await ask('Test/list', { page: cursor }))?.list;
    };
    return () => h('p', h(PagedList<string>, { load }, { default: ({ row }: { row: string }) => row }));
  }, button('甲'));
  await expectText('甲乙丙丁戊没有更多了');
  connection = 'loses';
  await tap('甲');
  await expectText('乙丙丁戊没有更多了');
});

test('a long list reloads its first page and what is on the screen, the rest when the user scrolls there', async () => {
  const scrollMetrics = { scrollHeight: 2000, clientHeight: 100, scrollTop: 0 };
  for (const name of Object.keys(scrollMetrics) as (keyof typeof scrollMetrics)[])
    vi.spyOn(HTMLElement.prototype, name, 'get').mockImplementation(() => scrollMetrics[name]);
  const scrollTo = (top: number) => {
    scrollMetrics.scrollTop = top;
    document.querySelector('.page-scroll')!.dispatchEvent(new Event('scroll'));
  };
  const requestedPages: number[] = [];
  list = [...'甲乙丙丁戊己庚辛壬癸子丑寅卯辰巳午未申酉'];
  open(() => {
    const load = async (page: number) => {
      requestedPages.push(page);
      return requireOkReply(await ask('Test/list', { page }, { loader: false }))?.list;
    };
    return () => h('p', h(PagedList<string>, { load }, { default: ({ row }: { row: string }) => row }));
  }, button('甲'));
  for (const length of [4, 6, 8, 10, 12, 14, 16, 18, 20]) {
    await expectText(list.slice(0, length - 2).join(''));
    for (const top of [0, 1900]) scrollTo(top);
  }
  await expectText(list.join(''));
  scrollTo(1050);
  requestedPages.splice(0);

  await tap('甲');
  await expectText('乙丙丙丁戊己庚辛癸子丑寅卯辰辰巳午未申酉');
  expect(requestedPages).toEqual([1, 5, 6, 7]);
  for (const top of [0, 600, 1400, 1900]) {
    scrollTo(top);
    await waitUntilIdle();
  }
  await expectText('乙丙丁戊己庚辛壬癸子丑寅卯辰巳午未申酉没有更多了');
  expect(requestedPages.toSorted((one, other) => one - other)).toEqual([1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11]);
});

test('a page can say that a row is deleted after it has updated its list', async () => {
  const pagedList = ref<{ update: () => Promise<unknown> }>();
  open(() => {
    const load = async (page: number) => requireOkReply(await ask('Test/list', { page }, { loader: false }))?.list;
    async function remove() {
      await take('甲');
      await pagedList.value!.update();
      showToast('删除成功');
    }
    return () => [
      h('p', h(PagedList<string>, { load, ref: pagedList }, { default: ({ row }: { row: string }) => row })),
      h('button', { onClick: remove }, '删除'),
    ];
  });
  await expectText('甲乙丙丁戊没有更多了');
  await tap('删除');
  await expectText('乙丙丁戊没有更多了');
  await vi.waitFor(() => expect(toast.value?.text).toBe('删除成功'));
});

test('a hidden list reloads when it is shown again, even if it has loaded a page meanwhile', async () => {
  const scrollMetrics = { scrollHeight: 900, clientHeight: 400, scrollTop: 0 };
  for (const name of Object.keys(scrollMetrics) as (keyof typeof scrollMetrics)[])
    vi.spyOn(HTMLElement.prototype, name, 'get').mockImplementation(() => scrollMetrics[name]);
  list = ['甲', '乙', '丙', '丁', '戊', '己'];
  open(() => {
    const load = async (page: number) => requireOkReply(await ask('Test/list', { page }, { loader: false }))?.list;
    return () => h('p', h(PagedList<string>, { load }, { default: ({ row }: { row: string }) => row }));
  }, button('甲'));
  await expectText('甲乙');
  windows[0]!.shown = false;
  await tap('甲');
  await waitUntilIdle();
  expect(countRequests('list')).toBe(1);
  scrollMetrics.scrollTop = 500;
  document.querySelector('.page-scroll')!.dispatchEvent(new Event('scroll'));
  await expectText('甲乙丁戊');
  windows[0]!.shown = true;
  await expectText('乙丙丁戊');
});

test('scrolling to the end of a list while it reloads shows no page twice', async () => {
  const scrollMetrics = { scrollHeight: 900, clientHeight: 400, scrollTop: 0 };
  for (const name of Object.keys(scrollMetrics) as (keyof typeof scrollMetrics)[])
    vi.spyOn(HTMLElement.prototype, name, 'get').mockImplementation(() => scrollMetrics[name]);
  list = ['甲', '乙', '丙', '丁', '戊', '己'];
  handlers.take = () => ({ status: 200 });
  open(() => {
    const load = async (page: number) => requireOkReply(await ask('Test/list', { page }, { loader: false }))?.list;
    return () => h('p', h(PagedList<string>, { load }, { default: ({ row }: { row: string }) => row }));
  }, button('空'));
  await expectText('甲乙');
  const pendingReplies: (() => void)[] = [];
  handlers.list = fields => new Promise(resolve => pendingReplies.push(() => resolve(server.list!(fields))));
  const release = async () => {
    await vi.waitUntil(() => pendingReplies.length);
    for (const answer of pendingReplies.splice(0)) answer();
    await waitUntilIdle();
  };
  const scrollToEnd = () => {
    for (scrollMetrics.scrollTop of [0, 500])
      document.querySelector('.page-scroll')!.dispatchEvent(new Event('scroll'));
  };
  await tap('空');
  await vi.waitUntil(() => pendingReplies.length);
  scrollToEnd();
  await release();
  scrollToEnd();
  await release();
  await expectText('甲乙丙丁');
  scrollToEnd();
  await release();
  await expectText('甲乙丙丁戊己');
});

test.each<[answer: object, shown: RegExp]>([
  [{}, /没有数据/],
  [{ list: null }, /没有数据/],
  [{ list: '' }, /没有数据/],
  [{ status: 201, msg: '暂无订单' }, /没有数据/],
  [{ status: 201, msg: '不行' }, /点击重试/],
  [{ status: 201, msg: '暂无法查询' }, /点击重试/],
  [{ status: 400, msg: '暂无权限' }, /点击重试/],
])('a list shows "no data" or a retry button for the reply %o', async (answer, shown) => {
  handlers.list = () => answer;
  open(() => {
    const load = async (page: number) => requireOkReply(await ask('Test/list', { page }, { loader: false }))?.list;
    return () => h('main', h(PagedList<string>, { load }));
  });
  await screen.findByText(shown);
});
