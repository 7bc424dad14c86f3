import { screen } from '@testing-library/vue';
import { beforeEach, expect, test, vi } from 'vitest';
import { defineComponent, h } from 'vue';
import { pressBack } from '@/engine/back';
import { turned } from '@/engine/device';
import { listenTo } from '@/engine/events';
import { openWin, startWindows, windows } from '@/engine/windows';
import WindowStack from '@/engine/WindowStack.vue';
import { openInWin, pageNamed, type WinPageParam } from '@/widget/script/win';
import { render } from '@testing-library/vue';
import win from './win.vue';
import { names } from '../../../tests/hand';

const called: string[] = [];
/** Every page that the rules name, noting which of its functions run. */
const content = defineComponent({
  setup(_, { expose }) {
    const names = ['submit', 'user_integral', 'user_edit', 'openchoose', 'cancleedit', 'allchoose', 'trackswitch', 'close_Amap', 'outuplode', 'Caching', 'Maplode', 'closemap', 'openpaintwin'];
    expose(Object.fromEntries(names.map(name => [name, (...values: unknown[]) => called.push([name, ...values].join(' '))])));
    return () => h('p', '内容');
  },
});
const open = (page: string, param: Partial<WinPageParam> = {}) => openInWin({ name: page, ...param, page: pageNamed(page) });

beforeEach(async () => {
  called.splice(0);
  const pages = new Proxy({ win: async () => ({ default: win }) }, { get: (known, name) => name === 'win' ? known.win : async () => ({ default: content }) });
  startWindows(pages);
  openWin({ name: 'root', page: 'index' });
  render(WindowStack);
});

/** Opens the page and waits until it can be called. */
async function opened(page: string, param?: Partial<WinPageParam>) {
  open(page, param);
  await vi.waitFor(() => expect(Object.keys(windows.at(-1)!.frames[0]?.functions ?? {})).not.toHaveLength(0));
}

test('without data the way back only tells the others and closes', async () => {
  const heard: string[] = [];
  const stops = ['openMap', 'HUITUI'].map(name => listenTo(name, () => heard.push(name)));
  await opened('vtl-index-openbigwin');
  pressBack();
  expect(heard).toEqual(['openMap', 'HUITUI']);
  expect(called).toEqual([]);
  expect(names()).toBe('root');
  stops.forEach(stop => stop());
});

test.each<[string, Partial<WinPageParam>, string, string]>([
  // Page, what it was opened with, the windows that stay, what ran in the page
  ['user-my-coupon', { data: {} }, 'root bxIndex shop', ''],
  ['vtl-index-openbigwin', { data: {} }, 'root bxIndex shop vtl-index-openbigwin', 'close_Amap'],
  ['public/pay-success', { name: 'payok', data: { status: 200, winName: 'bxIndex' } }, 'root bxIndex', ''],
  ['public/pay-success', { name: 'payok', data: { status: 200, winName: 'gone' } }, 'root', ''],
  ['public/pay-success', { name: 'payok', data: { srbmutual: 'shop', status: 200, winName: 'root' } }, 'root bxIndex shop', ''],
  ['public/pay-success', { name: 'payok', data: { srbcomback: 'srb', status: 200, winName: 'shop' } }, 'root Srbindex', ''],
  ['public/pay-success', { name: 'payok', data: { goods: 'CQ', status: 200, winName: 'root' } }, 'root bxIndex shop payok car-paint-order', ''],
  ['srb-uplode-img', { data: {} }, 'root bxIndex shop srb-uplode-img', 'outuplode'],
  ['srb-my-guarantee', { data: { isvtlindex: true }, backoperation: 'true', backoperationpage: 'bxIndex' }, 'root bxIndex', ''],
  ['srb-my-guarantee', { data: {}, backoperation: 'true', backoperationpage: 'bxIndex' }, 'root', ''],
  ['car-auth', { data: {}, car_auth: true }, 'root Srbindex', ''],
  ['public/vtl-pb-common-status', { name: 'commonStatus', data: {} }, 'root bxIndex shop', ''],
])('back from %s with %o leaves %s', async (page, param, left, ran) => {
  openWin({ name: 'bxIndex', page: 'index' });
  openWin({ name: 'shop', page: 'index' });
  await opened(page, param);
  pressBack();
  expect(names()).toBe(left);
  expect(called.join()).toBe(ran);
});

test.each(['vtl-album', 'srb-uplode-img', 'srb-mutual-aid-application'])('back from %s leads back while the page is on its way, and when it doesn\'t open', async name => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  let miss = () => {};
  startWindows({ index: async () => ({ default: content }), win: async () => ({ default: win }), [name]: () => new Promise((_, fail) => { miss = () => fail(new Error('No network')); }) });
  openWin({ name: 'root', page: 'index' });
  for (const leave of [pressBack, async () => {
    miss();
    (await screen.findByText('返回')).click();
  }]) {
    open(name, { data: {} });
    await vi.waitFor(() => expect(windows.at(-1)!.frames).toHaveLength(1));
    await leave();
    expect(names()).toBe('root');
  }
  log.mockRestore();
});

test('the shop map is drawn anew once its list has gone', async () => {
  await opened('wb-details', { name: 'wbIndex', data: {} });
  await opened('business-lists', { data: {} });
  pressBack();
  expect(names()).toBe('root wbIndex');
  await vi.waitFor(() => expect(called).toEqual(['Caching', 'Maplode']));
});

test('a screen on its side is turned upright before anything closes', async () => {
  await opened('vtl-recorder', { data: {} });
  turned.value = true;
  pressBack();
  expect([turned.value, names()]).toEqual([false, 'root vtl-recorder']);
});

test.each<[string, Partial<WinPageParam>, string, string]>([
  ['user_integral', {}, '积分规则', 'user_integral'],
  ['user_info', { showrightpage: 'user_info', showrighttext: '编辑' }, '编辑', 'user_edit'],
  ['srb-uplode-img', { showright: true, showrighttype: 'srb-uplode-img' }, '完成', 'submit'],
])('the button at the right of %s', async (page, param, label, ran) => {
  await opened(page, param);
  screen.getByText(label).click();
  expect(called).toEqual([ran]);
});

test('a list of clips switches between looking and choosing', async () => {
  await opened('vtl-edit-video', { data: {} });
  const tap = async (label: string) => {
    const button = await screen.findByText(label);
    // Vue leaves out what was drawn in the very millisecond of the tap.
    await new Promise(done => setTimeout(done, 5));
    button.click();
  };
  await tap('编辑视频');
  await tap('全选');
  await tap('取消');
  await screen.findByText('编辑视频');
  expect(called).toEqual(['openchoose', 'allchoose', 'cancleedit']);
  expect(screen.queryByText('全选')).toBeNull();
});
