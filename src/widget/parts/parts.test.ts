import { render, screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import type { Component } from 'vue';
import { dialog } from '@/engine/dialogs';
import { closeWin, windows } from '@/engine/windows';
import { createTrackingNumber } from '../../../standin/shipments';
import { tap, tapOnScreen, waitForText } from '../../../tests/actions';
import { startApp } from '../../../tests/start-app';
import AddressCell from './AddressCell.vue';
import ChoiceCell from './ChoiceCell.vue';
import PayWays from './PayWays.vue';
import QrCode from './QrCode.vue';
import RichText from './RichText.vue';
import ShipmentTrack from './ShipmentTrack.vue';
import SmsCodeButton from './SmsCodeButton.vue';

test.each([
  ['on its way', createTrackingNumber(1), '【杭州市】快件已离开杭州转运中心，发往下一站'],
  ['just handed over', 'SF1234567890', '暂无物流信息，请稍后再查'],
  ['unknown', '', '暂无物流信息~'],
])('the tracking of a shipment that is %s shows its latest step, or that there is none', async (_, code, newest) => {
  render(ShipmentTrack, { props: { com: '顺丰速运', code, heading: true } });
  await screen.findByText(newest);
  expect(screen.queryByText('95338') !== null).toBe(code !== '');
  expect(document.querySelector('.van-step, .shipment-none')!.textContent).toContain(newest);
});

test('today can be chosen as a date, also west of Greenwich', async () => {
  vi.stubEnv('TZ', 'America/New_York');
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2027, 0, 31, 12) });
  const user = startApp('today-journey');
  await tapOnScreen(user, '2027-01-31');
  await screen.findByText('31');
  vi.unstubAllEnvs();
});

test('a guest is asked to log in by a page for users, and again when tapping its header', async () => {
  const user = startApp('Car-paint', { as: 'guest' });
  const asks = () => vi.waitFor(() => expect(windows.at(-1)!.name).toBe('login'));
  await asks();
  closeWin('login');
  await user.click(await screen.findByText('喷漆订单'));
  await asks();
});

test('the keyboard for the pay password opens on iPhones, which need a focused field before the tap ends', async () => {
  const user = startApp('shop-order-comfirm');
  await tap(user, /^钱包/);
  vi.mocked(fetch).mockReturnValue(new Promise(() => {}));
  (await waitForText(/去结算/)).click();
  // The promises that a tap resolves end with it; replies and timers come later.
  for (let i = 0; i < 100; i++) await undefined;
  expect(document.activeElement?.getAttribute('inputmode')).toBe('numeric');
});

test.each<[string, Component, createProps: (text: string) => object]>([
  ['value', ChoiceCell, value => ({ title: '颜色', value })],
  ['address', AddressCell, addr => ({ address: { person: '林知夏', tel: '13800000001', addr } })],
  ['recipient', AddressCell, person => ({ address: { person, tel: '', addr: '天府大道' } })],
])('a chosen %s also shows on a page that the browser has translated', async (_, part, createProps) => {
  const { rerender } = render(part, { props: createProps('红') });
  // Browsers replace the texts by elements of their own.
  screen.getByText('红').firstChild!.parentElement!.innerHTML = '<font>red</font>';
  await rerender(createProps('蓝'));
  screen.getByText('蓝');
  expect(screen.queryByText('red')).toBeNull();
});

test('tapping the countdown does not request another SMS code', async () => {
  const onClick = vi.fn();
  const { rerender } = render(SmsCodeButton, { props: { secondsLeft: 0, onClick } });
  screen.getByText('获取验证码').click();
  await rerender({ secondsLeft: 60 });
  screen.getByText(/重新获取/).click();
  expect(onClick).toHaveBeenCalledOnce();
});

test('a wallet that holds too little is replaced also if the page selects it later', async () => {
  const onUpdate = vi.fn();
  const { rerender } = render(PayWays, {
    props: { modelValue: 'WXPAY', walletIsShort: true, 'onUpdate:modelValue': onUpdate },
  });
  await rerender({ modelValue: 'BAGEPAY' });
  expect(onUpdate).toHaveBeenCalledExactlyOnceWith('ALIPAY');
});

test("in trials a QR code holds the host's address in the network in place of localhost", async () => {
  document.documentElement.dataset.network = '192.168.1.5';
  render(QrCode, { props: { text: 'http://localhost:8080/web' } });
  delete document.documentElement.dataset.network;
  render(QrCode, { props: { text: 'http://192.168.1.5:8080/web' } });
  await vi.waitFor(() => expect(screen.getAllByAltText('二维码')).toHaveLength(2));
  const [code, expected] = screen.getAllByAltText<HTMLImageElement>('二维码');
  expect(code!.src).toBe(expected!.src);
});

test('a QR code reports when its latest text is drawn, and when a text is too long', async () => {
  const onReady = vi.fn();
  const onFailed = vi.fn();
  const { rerender } = render(QrCode, { props: { text: '', onReady, onFailed } });
  await rerender({ text: 'first' });
  await rerender({ text: 'second' });
  const picture = await screen.findByAltText<HTMLImageElement>('二维码');
  await vi.waitFor(() => expect(onReady).toHaveBeenCalledOnce());
  const before = picture.src;
  const LONGEST = 2953;
  await rerender({ text: 'x'.repeat(LONGEST + 1) });
  await vi.waitFor(() => expect(dialog.value?.text).toBe('二维码生成失败'));
  expect(onFailed).toHaveBeenCalledOnce();
  expect(before).toMatch(/^data:image\/svg/);
});

test.each([
  ['<p><a href="https://news.example/1"><b>全文</b></a></p>', '全文', 'https://news.example/1'],
  ['<p><a href="tel:4008816968">拨打电话</a></p>', '拨打电话', undefined],
])('a link in HTML from a server, %s, opens inside the app or dials', async (html, words, url) => {
  render(RichText, { props: { html } });
  const goesOn = screen.getByText(words).dispatchEvent(new MouseEvent('click', { bubbles: true, cancelable: true }));
  expect([goesOn, windows.at(-1)?.param]).toEqual(
    url ? [false, expect.objectContaining({ title: words, url })] : [true, undefined],
  );
  windows.splice(0);
});
