import { screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { startApp } from '../../../tests/start-app';
import { pressBack } from '../back';
import { sendEvent } from '../events';
import { windows } from '../windows';
import { scanCode } from './scanner';

test('without a network the scanner says that it cannot open, and it opens once there is one', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  vi.doMock('./ScannerLayer.vue', () => {
    throw new Error('No network');
  });
  startApp('user-setting');
  expect(await scanCode()).toBeUndefined();
  await screen.findByText('页面打开失败，请重试');
  vi.doUnmock('./ScannerLayer.vue');
  void scanCode();
  await screen.findByText('扫一扫');
});

test('the scanner takes a typed code or a picture, and back cancels it but leaves the page open', async () => {
  const user = startApp('user-setting');
  const code = scanCode();
  await user.type(await screen.findByLabelText('编号'), ' VT-1029 ');
  await user.click(screen.getByText('使用编号'));
  expect(await code).toBe('VT-1029');
  const seen = scanCode();
  await user.click(await screen.findByText('相册'));
  const field = document.querySelector<HTMLInputElement>('input[type=file]')!;
  await user.upload(field, new File(['VT-2048'], 'box.png', { type: 'image/png' }));
  expect(await seen).toBe('VT-2048');
  const cancelled = scanCode();
  await screen.findByText('扫一扫');
  pressBack();
  expect([await cancelled, windows.length]).toEqual([undefined, 2]);
});

test('a camera that another app takes over is opened again when the user returns', async () => {
  const cameras: EventTarget[] = [];
  const getUserMedia = vi.fn(async () => {
    const track = Object.assign(new EventTarget(), { stop() {} });
    cameras.push(track);
    return { getTracks: () => [track], getVideoTracks: () => [track] };
  });
  Object.defineProperty(navigator, 'mediaDevices', { configurable: true, value: { getUserMedia } });
  vi.spyOn(HTMLMediaElement.prototype, 'srcObject', 'set').mockImplementation(() => {});
  vi.spyOn(HTMLMediaElement.prototype, 'play').mockResolvedValue();
  startApp('user-setting');
  void scanCode();
  await screen.findByText('将二维码放入框内，即可自动扫描');
  cameras[0]!.dispatchEvent(new Event('ended'));
  await screen.findByText('相机不可用，请从相册选择或输入编号');
  sendEvent('resume');
  await screen.findByText('将二维码放入框内，即可自动扫描');
  expect(cameras).toHaveLength(2);
});
