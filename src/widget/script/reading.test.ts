import { render, screen } from '@testing-library/vue';
import { beforeEach, expect, test, vi } from 'vitest';
import { defineComponent, h, ref, watch } from 'vue';
import { clearDialogs, dialog, progress, showToast, toast } from '@/engine/dialogs';
import { sendEvent } from '@/engine/events';
import { usePage } from '@/engine/page';
import { closeWin, openWin, startWindows, windows } from '@/engine/windows';
import WindowStack from '@/engine/WindowStack.vue';
import PagedList from '@/widget/parts/PagedList.vue';
import { given, lookFirst, useAnswer, useGranted } from './answer';
import { noteAsPaying } from './paying';
import { changing, forgetWishes } from './reading';
import { _showLoader } from './tk';
import { _getApi } from './url';
import { pageNamed } from './win';

/** The request function without the check of its paths. */
const ask = _getApi as unknown as (fun: '', path: string, data: object, text?: string, more?: object) => Promise<{ status: 200; msg: string; list: string[] } | { status: 500; msg: string } | undefined>;

/** A server with a list, from which things can be taken. What is done twice is refused. */
let list: string[];
let line: 'up' | 'down' | 'loses' = 'up';
const sent: { path: string; id: string | null }[] = [];
const asked = (path: string) => sent.filter(one => one.path === path).length;
type Answer = (fields: URLSearchParams) => object;
const server: Record<string, Answer> = {
  list: fields => ({ status: 200, list: list.slice((Number(fields.get('page') ?? 1) - 1) * 2).slice(0, fields.has('page') ? 2 : undefined) }),
  take: fields => {
    if (!list.includes(fields.get('what')!)) return { status: 500, msg: '没有了' };
    list = list.filter(one => one !== fields.get('what'));
    return { status: 200, msg: '好' };
  },
};
let answers: Record<string, Answer>;
beforeEach(() => {
  answers = { ...server };
  list = ['甲', '乙', '丙', '丁', '戊'];
  line = 'up';
  sent.splice(0);
  vi.spyOn(console, 'error').mockImplementation(() => {});
  vi.spyOn(globalThis, 'fetch').mockImplementation(async (address, init) => {
    const path = String(address).split('/').at(-1)!;
    sent.push({ path, id: new Headers(init?.headers).get('x-mirelo-request') });
    if (line === 'down') throw new TypeError('The line is down');
    const answer = answers[path]!(new URLSearchParams(String(init?.body)));
    if (line === 'loses' && path === 'take') throw new TypeError('The answer is lost');
    return Response.json(await answer);
  });
});

const take = (what: string, text = 'NO') => ask('', 'Test/take', { what }, text, { changes: ['Test/list'] });
function open(...pages: (() => () => unknown)[]) {
  startWindows(Object.fromEntries(pages.map((setup, i) => [`page${i}`, async () => ({ default: defineComponent({ setup }) })])));
  for (const i of pages.keys()) openWin({ name: `page${i}`, page: pageNamed(`page${i}`), enter: 'none' });
  render(WindowStack);
}
const sees = (text: string) => vi.waitFor(() => expect(document.querySelector('p')!.textContent).toBe(text));
/** Nothing more is sent, not even once more over a broken line. */
async function settled() {
  for (let seen = -1; seen !== sent.length;) {
    seen = sent.length;
    await new Promise(resolve => setTimeout(resolve, 20));
  }
}

/** It shows a loader and says something whenever it reads by itself. */
const whole = () => {
  const { reply } = useAnswer(async () => {
    given(await ask('', 'Test/list', {}, 'YES'));
    _showLoader();
    showToast('已更新');
    return given(await ask('', 'Test/list', {}, 'YES'));
  });
  return () => h('p', reply.value?.list?.join(''));
};
const button = (what: string) => () => () => h('button', { onClick: () => take(what) }, what);
const tap = async (what: string) => (await screen.findByText(what)).click();

test('after a lost answer the pages beneath show what the server has, and nobody notices how', async () => {
  open(whole, button('乙'));
  await sees('甲乙丙丁戊');
  clearDialogs();
  const loader = vi.spyOn(progress, 'shown', 'set');
  line = 'loses';
  await tap('乙');
  await sees('甲丙丁戊');
  expect([toast.value?.text, dialog.value]).toEqual(['网络故障,请稍后再试。', undefined]);
  expect(loader).not.toHaveBeenCalledWith(true);
});

test('after a success the pages beneath read again, but for the one that has asked and those that have read since', async () => {
  const reads: number[] = [0, 0, 0];
  const shows = (place: number, more: (load: () => unknown) => void = () => {}) => () => {
    const { load } = useAnswer(async () => {
      reads[place]!++;
      return ask('', 'Test/list', {}, 'NO');
    });
    more(load);
    return () => h('p', h('button', { onClick: () => take('乙') }, `取${place}`));
  };
  open(shows(0), shows(1, load => usePage().listen('taken', load)), shows(2));
  await vi.waitFor(() => expect(reads).toEqual([1, 1, 1]));
  const answer = answers.take!;
  answers.take = fields => {
    setTimeout(() => sendEvent('taken'));
    return answer(fields);
  };
  await tap('取2');
  await vi.waitFor(() => expect(reads).toEqual([2, 2, 1]));
  await settled();
  expect(reads).toEqual([2, 2, 1]);
});

test('an answer from before a change doesn’t put back what the change has set', async () => {
  let late: () => void = () => {};
  open(() => {
    const { reply } = useAnswer(() => ask('', 'Test/list', {}, 'NO'));
    return () => h('p', { onClick: () => { reply.value = { status: 200, msg: '', list: ['换'] }; } }, reply.value?.status === 200 ? reply.value.list.join('') : '');
  }, button('乙'));
  await sees('甲乙丙丁戊');
  const before = answers.list!(new URLSearchParams());
  answers.list = () => new Promise(resolve => { late = () => resolve(before); });
  await tap('乙');
  await settled();
  answers.list = () => ({ status: 200, list: ['换'] });
  document.querySelector('p')!.click();
  const ended = changing(['Test/list']);
  late();
  await settled();
  expect(document.querySelector('p')!.textContent).toBe('换');
  ended();
  await settled();
  expect([document.querySelector('p')!.textContent, asked('list')]).toEqual(['换', 3]);
});

test('a page reads again once the line is up, and not while somebody pays', async () => {
  const pays = ref(false);
  open(whole, () => {
    noteAsPaying(() => pays.value);
    return button('乙')();
  });
  await sees('甲乙丙丁戊');
  line = 'down';
  await tap('乙');
  await settled();
  list = ['丙'];
  line = 'up';
  await ask('', 'Test/list', {}, 'NO');
  await sees('丙');

  pays.value = true;
  const before = asked('list');
  await tap('乙');
  await settled();
  expect(asked('list')).toBe(before);
  list = ['丁'];
  pays.value = false;
  await sees('丁');
});

test('a tab shows its own rows, whatever was being read when it was tapped', async () => {
  const held: (() => void)[] = [];
  const hold = () => { answers.list = fields => new Promise(resolve => held.push(() => resolve(server.list!(fields)))); };
  open(() => {
    let tab = '一';
    const { reply, renew } = useAnswer(async () => {
      const asked = tab;
      return { tab: asked, ...await ask('', 'Test/list', {}, 'NO') };
    });
    return () => [h('p', reply.value?.tab), ...['二', '三'].map(name => h('button', { onClick: () => (tab = name, renew()) }, name))];
  }, button('乙'));
  await sees('一');
  hold();
  await tap('二');
  await tap('乙');
  await settled();
  await tap('三');
  answers.list = () => ({ status: 500, msg: '不行' });
  for (const answer of held) {
    answer();
    await settled();
  }
  await sees('三');
});

test('taps that need an answer wait for the one on its way', async () => {
  const shown: unknown[] = [];
  let arrive: () => void = () => {};
  answers.list = fields => new Promise(resolve => { arrive = () => resolve(server.list!(fields)); });
  open(() => {
    const { need } = useAnswer(() => ask('', 'Test/list', {}, 'NO'));
    return () => h('button', { onClick: async () => shown.push((await need())?.status) }, '看');
  });
  for (let taps = 0; taps < 3; taps++) await tap('看');
  await settled();
  expect([shown, asked('list')]).toEqual([[], 1]);
  arrive();
  await vi.waitFor(() => expect(shown).toEqual([undefined, undefined, 200]));
  expect(asked('list')).toBe(1);
});

test('what was refused, and what says the same, changes nothing on the page', async () => {
  const seen: unknown[] = [];
  const begin = vi.fn();
  open(() => {
    const { granted } = useGranted(() => ask('', 'Test/list', {}, 'NO'), { begin });
    return () => {
      seen.push(granted.value?.list);
      return h('p', granted.value?.list?.join(''));
    };
  }, button('乙'));
  await sees('甲乙丙丁戊');
  line = 'loses';
  const drawn = seen.length;
  for (const status of [500, 201, 200]) {
    answers.take = () => ({ status: 200 });
    answers.list = () => status === 200 ? { status, list } : { status, msg: '不行' };
    await tap('乙');
    await settled();
  }
  expect([seen.length, begin.mock.calls.length]).toEqual([drawn, 1]);
});

test.each([
  // What becomes of the removal, what the page says and shows
  ['loses', '删除成功', '甲丙丁戊'],
  ['down', '网络故障,请稍后再试。', '甲乙丙丁戊'],
] as const)('a removal whose line %s is looked up first: %s', async (how, says, shows) => {
  open(() => {
    const { reply, load } = useAnswer(() => ask('', 'Test/list', {}, 'NO'));
    const rows = () => reply.value?.status === 200 ? reply.value.list : [];
    const remove = async () => {
      const answer = await lookFirst(await ask('', 'Test/take', { what: '乙' }, 'NO', { offline: 'YES', changes: ['Test/list'] }), '删除成功', async () => {
        await load();
        return !rows().includes('乙');
      });
      if (answer) showToast(answer.msg);
    };
    return () => [h('p', rows().join('')), h('button', { onClick: remove }, '删除')];
  });
  await sees('甲乙丙丁戊');
  line = how;
  await tap('删除');
  await vi.waitFor(() => expect(toast.value?.text).toBe(says));
  await sees(shows);
});

test('a page that stands and is refused what it asks for again tells why, once, and after what was done', async () => {
  const said: string[] = [];
  open(() => {
    const { load } = useAnswer(async () => given(await ask('', 'Test/list', {}, 'YES')));
    const again = async () => {
      showToast('转出成功');
      await load();
    };
    return () => h('button', { onClick: again }, '转出');
  });
  await settled();
  const end = watch(toast, shown => { if (shown) said.push(shown.text); }, { flush: 'sync' });
  answers.list = () => ({ status: 500, msg: '不行' });
  await tap('转出');
  await new Promise(resolve => setTimeout(resolve, 1200));
  expect(said).toEqual(['转出成功']);
  await vi.waitFor(() => expect(said).toEqual(['转出成功', '不行']));
  await new Promise(resolve => setTimeout(resolve, 1000));
  expect(said).toHaveLength(2);
  end();
});

test('nothing begins on a page that was left before its answer came', async () => {
  const begin = vi.fn();
  const arrive: ((answer: string) => void)[] = [];
  open(() => () => h('i'), () => {
    useAnswer(() => new Promise<string>(resolve => { arrive.push(resolve); }), { begin });
    return () => h('p');
  });
  await vi.waitUntil(() => arrive.length);
  closeWin('page1');
  await vi.waitUntil(() => !document.querySelector('p'));
  arrive[0]!('好');
  await settled();
  expect(begin).not.toHaveBeenCalled();
});

test('a change that is tapped again is the same request until the page knows better', async () => {
  open(() => () => h('p', ['甲', '乙', '忘'].map(what => h('button', { onClick: () => what === '忘' ? forgetWishes() : take(what) }, what))));
  const tapAll = async (...whats: string[]) => {
    const ids: unknown[] = [];
    for (const what of whats) {
      await tap(what);
      await settled();
      if (what !== '忘') ids.push(sent.findLast(({ path }) => path === 'take')!.id);
    }
    return ids.map(id => ids.indexOf(id));
  };
  line = 'loses';
  expect(await tapAll('甲', '甲', '乙', '甲')).toEqual([0, 0, 2, 3]);
  expect(await tapAll('甲', '忘', '甲')).toEqual([0, 1]);
  line = 'up';
  expect(await tapAll('甲', '甲')).toEqual([0, 1]);
  list = ['甲', '乙'];
  line = 'loses';
  const before = sent.length;
  await Promise.all([tap('甲'), tap('乙')]);
  await settled();
  const lost = new Set(sent.slice(before).map(({ id }) => id)), again = sent.length;
  line = 'up';
  await tapAll('乙', '甲');
  expect([lost.size, new Set(sent.slice(again).map(({ id }) => id))]).toEqual([2, lost]);
});

test('a long list reads its pages again one after the other, and goes on from there', async () => {
  let cursor = 0;
  open(() => {
    const load = async (page: number) => {
      cursor = page === 1 ? 1 : cursor + 1;
      return given(await ask('', 'Test/list', { page: cursor }, 'YES'))?.list;
    };
    return () => h('p', h(PagedList<string>, { load }, { default: ({ row }: { row: string }) => row }));
  }, button('甲'));
  await sees('甲乙丙丁戊没有更多了');
  line = 'loses';
  await tap('甲');
  await sees('乙丙丁戊没有更多了');
});

test('a list that nobody sees reads again once it is shown, also when its next page has come meanwhile', async () => {
  const at = { scrollHeight: 900, clientHeight: 400, scrollTop: 0 };
  for (const name of Object.keys(at) as (keyof typeof at)[]) vi.spyOn(HTMLElement.prototype, name, 'get').mockImplementation(() => at[name]);
  list = ['甲', '乙', '丙', '丁', '戊', '己'];
  open(() => {
    const load = async (page: number) => given(await ask('', 'Test/list', { page }, 'NO'))?.list;
    return () => h('p', h(PagedList<string>, { load }, { default: ({ row }: { row: string }) => row }));
  }, button('甲'));
  await sees('甲乙');
  windows[0]!.shown = false;
  await tap('甲');
  await settled();
  expect(asked('list')).toBe(1);
  at.scrollTop = 500;
  document.querySelector('.page-scroll')!.dispatchEvent(new Event('scroll'));
  await sees('甲乙丁戊');
  windows[0]!.shown = true;
  await sees('乙丙丁戊');
});

test('a list that is read again while its end comes into view shows each page once', async () => {
  const at = { scrollHeight: 900, clientHeight: 400, scrollTop: 0 };
  for (const name of Object.keys(at) as (keyof typeof at)[]) vi.spyOn(HTMLElement.prototype, name, 'get').mockImplementation(() => at[name]);
  list = ['甲', '乙', '丙', '丁', '戊', '己'];
  answers.take = () => ({ status: 200 });
  open(() => {
    const load = async (page: number) => given(await ask('', 'Test/list', { page }, 'NO'))?.list;
    return () => h('p', h(PagedList<string>, { load }, { default: ({ row }: { row: string }) => row }));
  }, button('空'));
  await sees('甲乙');
  const held: (() => void)[] = [];
  answers.list = fields => new Promise(resolve => held.push(() => resolve(server.list!(fields))));
  const release = async () => {
    await vi.waitUntil(() => held.length);
    for (const answer of held.splice(0)) answer();
    await settled();
  };
  const scrollToEnd = () => {
    for (at.scrollTop of [0, 500]) document.querySelector('.page-scroll')!.dispatchEvent(new Event('scroll'));
  };
  await tap('空');
  await vi.waitUntil(() => held.length);
  scrollToEnd();
  await release();
  scrollToEnd();
  await release();
  await sees('甲乙丙丁');
  scrollToEnd();
  await release();
  await sees('甲乙丙丁戊己');
});

test.each<[answer: object, shown: RegExp]>([
  [{}, /没有数据/], [{ list: null }, /没有数据/], [{ list: '' }, /没有数据/], [{ status: 201, msg: '暂无订单' }, /没有数据/],
  [{ status: 201, msg: '不行' }, /点击重试/], [{ status: 201, msg: '暂无法查询' }, /点击重试/], [{ status: 400, msg: '暂无权限' }, /点击重试/],
])('a list that the server answers with %o', async (answer, shown) => {
  answers.list = () => answer;
  open(() => {
    const load = async (page: number) => given(await ask('', 'Test/list', { page }, 'NO'))?.list;
    return () => h('main', h(PagedList<string>, { load }));
  });
  await screen.findByText(shown);
});
