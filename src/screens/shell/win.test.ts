/*
 * Mounts the real window shell over stub content pages and checks where going back leads and which
 * page functions the shell calls. A test opens a page through `openInWin`, usually waits until the
 * stub has exposed its functions, then presses back or taps a header button and compares the open
 * window names and the log in `called`. `beforeEach` provides an empty log, fresh windows and an
 * open `root`; the test of failed loading then swaps in its own pages.
 */
import { render, screen } from '@testing-library/vue';
import { beforeEach, expect, test, vi } from 'vitest';
import { defineComponent, h } from 'vue';
import AppScreen from '@/engine/AppScreen.vue';
import { pressBack } from '@/engine/back';
import { isLandscape } from '@/engine/device';
import { subscribeTo } from '@/engine/events';
import { usePage } from '@/engine/page';
import { openWin, resetWindows, windows } from '@/engine/windows';
import { openInWin, toPageName, type WinPageParam } from '@/widget/script/win';
import { joinWindowNames } from '../../../tests/actions';
import win from './win.vue';

/**
 * Shared by the stubs of all windows, so an entry tells the function and its arguments but not the
 * page. It is emptied in place because the stubs push to this very array.
 */
const called: string[] = [];
/** Replaces every content page, and notes which functions are called. Only one page asks before it closes. */
const content = defineComponent({
  // Runs for each mounted page, so `outuplode` exists only where the page is `srb-uplode-img`;
  // back then calls it and the window stays open.
  setup(_, { expose }) {
    const names = [
      'submit',
      'user_integral',
      'user_edit',
      'openchoose',
      'cancleedit',
      'allchoose',
      'trackswitch',
      'close_Amap',
      'Caching',
      'Maplode',
      'closemap',
      'openpaintwin',
      ...(usePage().pageName === 'srb-uplode-img' ? ['outuplode'] : []),
    ];
    // Exposed functions are what `openAndLoad` waits for. A call without arguments logs the bare
    // name, such as `submit`; with the argument 1 it would log `submit 1` and fail the comparison.
    expose(
      Object.fromEntries(names.map(name => [name, (...values: unknown[]) => called.push([name, ...values].join(' '))])),
    );
    return () => h('p', '内容');
  },
});
/**
 * `page` comes after the spread, so parameters can't replace it, while `name` can be overridden:
 * `public/pay-success` with the name `payok` opens a window called `payok`.
 */
const open = (page: string, param: Partial<WinPageParam> = {}) =>
  openInWin({ name: page, ...param, page: toPageName(page) });

beforeEach(async () => {
  called.splice(0);
  const pages = new Proxy(
    { win: async () => ({ default: win }) },
    { get: (known, name) => (name === 'win' ? known.win : async () => ({ default: content })) },
  );
  resetWindows(pages);
  openWin({ name: 'root', page: 'index' });
  render(AppScreen);
});

/** Opens the page and waits until it is loaded. */
async function openAndLoad(page: string, param?: Partial<WinPageParam>) {
  open(page, param);
  // A missing frame or missing functions count as zero keys, so the check is repeated until the
  // stub is mounted. Going back earlier would test the loading state instead.
  await vi.waitFor(() => expect(Object.keys(windows.at(-1)!.frames[0]?.functions ?? {})).not.toHaveLength(0));
}

test('going back from a page without data sends its events and closes the window', async () => {
  const events: string[] = [];
  const stopListeners = ['openMap', 'HUITUI'].map(name => subscribeTo(name, () => events.push(name)));
  await openAndLoad('vtl-index-openbigwin');
  pressBack();
  expect(events).toEqual(['openMap', 'HUITUI']);
  expect(called).toEqual([]);
  expect(joinWindowNames()).toBe('root');
  stopListeners.forEach(stop => stop());
});

// Back starts from root, bxIndex, shop and the page. With status 200, `winName: 'bxIndex'` closes
// everything above bxIndex, while the unknown `gone` leaves only root. `srbmutual`, `srbcomback`
// and `goods` win over `winName`: with `goods: 'CQ'` even `payok` stays and `car-paint-order`
// opens on top.
test.each<[string, Partial<WinPageParam>, string, string]>([
  // Page, its parameters, windows that stay open, functions called in the page
  ['user-my-coupon', { data: {} }, 'root bxIndex shop', ''],
  ['vtl-index-openbigwin', { data: {} }, 'root bxIndex shop vtl-index-openbigwin', 'close_Amap'],
  ['public/pay-success', { name: 'payok', data: { status: 200, winName: 'bxIndex' } }, 'root bxIndex', ''],
  ['public/pay-success', { name: 'payok', data: { status: 200, winName: 'gone' } }, 'root', ''],
  [
    'public/pay-success',
    { name: 'payok', data: { srbmutual: 'shop', status: 200, winName: 'root' } },
    'root bxIndex shop',
    '',
  ],
  [
    'public/pay-success',
    { name: 'payok', data: { srbcomback: 'srb', status: 200, winName: 'shop' } },
    'root Srbindex',
    '',
  ],
  [
    'public/pay-success',
    { name: 'payok', data: { goods: 'CQ', status: 200, winName: 'root' } },
    'root bxIndex shop payok car-paint-order',
    '',
  ],
  ['srb-uplode-img', { data: {} }, 'root bxIndex shop srb-uplode-img', 'outuplode'],
  [
    'srb-my-guarantee',
    { data: { isvtlindex: true }, backoperation: 'true', backoperationpage: 'bxIndex' },
    'root bxIndex',
    '',
  ],
  ['srb-my-guarantee', { data: {}, backoperation: 'true', backoperationpage: 'bxIndex' }, 'root', ''],
  ['car-auth', { data: {}, car_auth: true }, 'root Srbindex', ''],
  ['public/vtl-pb-common-status', { name: 'commonStatus', data: {} }, 'root bxIndex shop', ''],
])('going back from %s with %o leaves the windows "%s" open', async (page, param, openWindows, calledFunctions) => {
  openWin({ name: 'bxIndex', page: 'index' });
  openWin({ name: 'shop', page: 'index' });
  await openAndLoad(page, param);
  pressBack();
  expect(joinWindowNames()).toBe(openWindows);
  expect(called.join()).toBe(calledFunctions);
});

test.each(['vtl-album', 'srb-uplode-img', 'srb-mutual-aid-application'])(
  'going back from %s works while the page is loading and after loading has failed',
  async name => {
    const log = vi.spyOn(console, 'error').mockImplementation(() => {});
    let failLoading = () => {};
    resetWindows({
      index: async () => ({ default: content }),
      win: async () => ({ default: win }),
      [name]: () =>
        new Promise((_, fail) => {
          // Keeps the rejection for later: the page is still pending when the first round goes
          // back, and the second round fails it on purpose.
          failLoading = () => fail(new Error('No network'));
        }),
    });
    openWin({ name: 'root', page: 'index' });
    for (const leave of [
      pressBack,
      async () => {
        failLoading();
        (await screen.findByText('返回')).click();
      },
    ]) {
      open(name, { data: {} });
      // `openAndLoad` can't be used here: the page never mounts, so its functions would never
      // appear.
      await vi.waitFor(() => expect(windows.at(-1)!.frames).toHaveLength(1));
      await leave();
      expect(joinWindowNames()).toBe('root');
    }
    log.mockRestore();
  },
);

test('the shop map reloads when the shop list above it closes', async () => {
  await openAndLoad('wb-details', { name: 'wbIndex', data: {} });
  await openAndLoad('business-lists', { data: {} });
  pressBack();
  expect(joinWindowNames()).toBe('root wbIndex');
  // The order counts: `Caching` comes before `Maplode`. The wait allows for calls that arrive
  // after the window has closed.
  await vi.waitFor(() => expect(called).toEqual(['Caching', 'Maplode']));
});

test('the back key turns a rotated screen upright before it closes the page', async () => {
  await openAndLoad('vtl-recorder', { data: {} });
  isLandscape.value = true;
  pressBack();
  expect([isLandscape.value, joinWindowNames()]).toEqual([false, 'root vtl-recorder']);
});

test.each<[string, Partial<WinPageParam>, string, string]>([
  ['user_integral', {}, '积分规则', 'user_integral'],
  ['user_info', { showrightpage: 'user_info', showrighttext: '编辑' }, '编辑', 'user_edit'],
  ['srb-uplode-img', { showright: true, showrighttype: 'srb-uplode-img' }, '完成', 'submit'],
])(
  'the button at the right of the header of %s calls the function of the page',
  async (page, param, label, calledFunctions) => {
    await openAndLoad(page, param);
    screen.getByText(label).click();
    expect(called).toEqual([calledFunctions]);
  },
);

test('the header of the video list switches between viewing and selecting', async () => {
  await openAndLoad('vtl-edit-video', { data: {} });
  const tap = async (label: string) => {
    const button = await screen.findByText(label);
    // Without this pause Vue may skip the `@click.stop` that `WinHeader` has just rendered, and the tap would also
    // close the window.
    await new Promise(done => setTimeout(done, 5));
    button.click();
  };
  await tap('编辑视频');
  await tap('全选');
  await tap('取消');
  // Waits until the header is back in viewing mode before checking that `全选` is gone;
  // `queryByText` returns null where `getByText` would throw.
  await screen.findByText('编辑视频');
  expect(called).toEqual(['openchoose', 'allchoose', 'cancleedit']);
  expect(screen.queryByText('全选')).toBeNull();
});
