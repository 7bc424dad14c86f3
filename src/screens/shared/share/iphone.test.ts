import { screen, within } from '@testing-library/vue';
import { beforeEach, expect, test, vi } from 'vitest';
import { pressBack } from '@/engine/back';
import { dialog } from '@/engine/dialogs';
import { sendEvent } from '@/engine/events';
import { createAlbumSaver } from '@/engine/files';
import type * as Phone from '@/engine/phone';
import { phone } from '@/engine/phone';
import { setServerFailure } from '../../../../standin/failure';
import { findPlanVehicle } from '../../../../standin/plan';
import { shares } from '../../../../standin/share-materials';
import {
  answerDialogContaining,
  pressDialogButton,
  uploadPhoto,
  expectToast,
  tap,
  getTopWindowQueries,
  waitForRequests,
} from '../../../../tests/actions';
import { getRequests } from '../../../../tests/requests';
import { startApp } from '../../../../tests/start-app';

const browser = vi.hoisted(() => ({ isWeChat: false }));
vi.mock('@/engine/phone', async original => ({
  ...(await original<typeof Phone>()),
  usesRealDevice: true,
  isIos: true,
  get inWeChat() {
    return browser.isWeChat;
  },
}));

const share = vi.fn<Navigator['share']>();
const downloaded = vi.fn();
const notAllowedError = new DOMException('', 'NotAllowedError');
beforeEach(() => {
  browser.isWeChat = false;
  share.mockReset().mockResolvedValue();
  downloaded.mockReset();
  Object.assign(navigator, { share, canShare: () => true });
  vi.stubGlobal('isSecureContext', true);
  vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(downloaded);
  phone.systemType = 'ios';
});
const pressInDialog = async (button: string) =>
  (await vi.waitFor(() => within(screen.getByRole('dialog')).getByRole('button', { name: button }))).click();
/** Simulates WeChat's browser. */
function simulateWeChat() {
  browser.isWeChat = true;
  for (const name of ['share', 'canShare'] as const) delete (navigator as Partial<Navigator>)[name];
}

test('slowly prepared pictures need a second tap, and only a completed share is reported', async () => {
  const user = startApp('oa-share-mode', { data: { guid: 'group-2' } });
  const startSharing = async () => {
    await user.click((await vi.waitFor(() => getTopWindowQueries().getAllByRole('button', { name: '分享' })))[0]!);
    await pressInDialog('分享到朋友圈');
  };
  share.mockRejectedValueOnce(notAllowedError).mockRejectedValueOnce(new DOMException('', 'AbortError'));
  const shareReady = async () => {
    await screen.findByText('图片已准备好');
    await pressInDialog('分享');
  };
  await startSharing();
  await shareReady();
  await vi.waitFor(() => expect(share).toHaveBeenCalledTimes(2));
  expect(shares).toEqual([]);
  share.mockRejectedValueOnce(notAllowedError);
  await startSharing();
  await shareReady();
  await vi.waitFor(() => expect(shares).toMatchObject([{ itemGuid: 'group-2' }]));
  expect(share.mock.lastCall![0]!.files).toHaveLength(9);
});

test('the card opens as an image that the user saves with a long press', async () => {
  const user = startApp('share-srb');
  const save = await screen.findByRole<HTMLButtonElement>('button', { name: '保存二维码' });
  await vi.waitFor(() => expect(save.disabled).toBe(false));
  await user.click(save);
  const header = await screen.findByText('长按图片保存');
  expect(header.parentElement!.querySelector('img')!.src).toMatch(/^data:image\/png;base64,/);
  expect(screen.queryByText(/已保存/)).toBeNull();
  expect(downloaded).not.toHaveBeenCalled();
  // A long press saves nothing in an app on the home screen of iOS 15.
  await user.click(screen.getByRole('button', { name: '分享' }));
  expect(share.mock.lastCall![0]!.files).toMatchObject([{ type: 'image/png' }]);
  pressBack();
  await vi.waitFor(() => expect(screen.queryByText('长按图片保存')).toBeNull());
});

test('a photo taken with the camera is uploaded without offering to save a copy', async () => {
  const user = startApp('etc-services');
  await tap(user, '点击上传');
  await pressInDialog('相机');
  await uploadPhoto(user);
  await expectToast('上传成功');
  expect(downloaded).not.toHaveBeenCalled();
  expect(screen.queryByText('长按图片保存')).toBeNull();
});

test('a photo that was taken but not uploaded can still be saved', async () => {
  const user = startApp('etc-services');
  await tap(user, '点击上传');
  await pressInDialog('相机');
  setServerFailure({ kind: 'silent', path: 'storage' });
  await uploadPhoto(user);
  await answerDialogContaining('图片上传失败', 1);
  await screen.findByText('长按图片保存');
  pressBack();
});

test('the user is told how to allow the camera if the browser does not open it', async () => {
  const user = startApp('etc-services');
  await tap(user, '点击上传');
  await pressInDialog('相机');
  (await vi.waitUntil(() => document.querySelector('input[type=file]'))).dispatchEvent(new Event('cancel'));
  await answerDialogContaining('允许浏览器使用相机', 0);
});

test('in WeChat, a link is copied, and the user says whether it was shared', async () => {
  simulateWeChat();
  const user = startApp('oa-share-item');
  for (const [answer, count] of [
    [1, 0],
    [0, 1],
  ] as const) {
    await tap(user, '99元，全年道路救援');
    await pressInDialog('分享给微信好友');
    await answerDialogContaining('链接已复制，粘贴给好友即可分享', answer);
    expect(await navigator.clipboard.readText()).toMatch(/^http.*&type=WX$/);
    await waitForRequests();
    expect(shares).toHaveLength(count);
  }
});

test('a video refers users of WeChat to another browser', async () => {
  simulateWeChat();

  const album = createAlbumSaver();
  album.add(new Blob(['film']), 'a.mp4');
  const closing = album.finish();
  expect(await pressDialogButton()).toContain('在浏览器中打开');
  expect(await closing).toBe(false);
});

test('downloaded videos are kept until they are saved, also if the phone does not tell the end of a share', async () => {
  const album = createAlbumSaver();
  album.add(new Blob(['film']), 'a.mp4');
  share.mockRejectedValueOnce(new DOMException('', 'AbortError')).mockReturnValueOnce(new Promise(() => {}));
  const finished = album.finish();
  await answerDialogContaining('还没有保存', 0);
  await vi.waitFor(() => expect(share).toHaveBeenCalledTimes(2));
  expect(share.mock.calls[1]).toEqual(share.mock.calls[0]);
  await new Promise(resolve => setTimeout(resolve, 1100));
  dispatchEvent(new Event('pointerdown'));
  await finished;

  album.add(new Blob(['film']), 'b.mp4');
  share.mockRejectedValueOnce(new DOMException('', 'InvalidStateError'));
  void album.finish();
  await answerDialogContaining('重新打开', 0);
});

test('many videos are saved in portions, before they fill the memory', async () => {
  const user = startApp('vtl-edit-video');
  await tap(user, '编辑视频');
  for (const tile of (await screen.findAllByRole('button', { name: /^视频/ })).slice(0, 3)) await user.click(tile);
  vi.spyOn(Blob.prototype, 'size', 'get').mockReturnValue(60 * 1024 * 1024);
  await tap(user, '下载');
  await answerDialogContaining('确认下载', 0);
  await vi.waitFor(() => expect(share.mock.calls.map(([data]) => data!.files!.length)).toEqual([2, 1]));
});

test('an invitation link contains the share code of the user', async () => {
  const user = startApp('member-month');
  await user.click(await screen.findByRole('button', { name: '分享' }));
  await pressInDialog('分享到微信好友');
  await vi.waitFor(() => expect(share.mock.lastCall![0]!.url).toMatch(/^http.*\?share_code=880001$/));
});

test.each([
  ['微信里', true, true],
  ['https', false, false],
  ['https', true, false],
])('a video that can’t be saved isn’t downloaded first: %s', async (reason, isWeChat, isSecure) => {
  browser.isWeChat = isWeChat;
  vi.stubGlobal('isSecureContext', isSecure);
  const user = startApp('vtl-video-detail');
  await tap(user, '下载');
  expect(await pressDialogButton()).toContain(reason);
  await waitForRequests();
  expect([dialog.value, getRequests('/file/video')]).toEqual([undefined, []]);
});

test('a text is copied instead of shared, even if the browser has no clipboard access', async () => {
  const user = startApp('oa-share-mode', { data: { guid: 'group-2' } });
  const copied = vi.spyOn(navigator.clipboard, 'writeText');
  const shareText = async () =>
    user.click((await vi.waitFor(() => getTopWindowQueries().getAllByRole('button', { name: '分享' }))).at(-1)!);
  await shareText();
  await answerDialogContaining('文案已复制，粘贴给好友即可分享', 1);
  copied.mockRejectedValue(new Error('Not allowed'));
  vi.spyOn(document, 'execCommand').mockReturnValue(true);
  await shareText();
  await answerDialogContaining('文案已复制，粘贴给好友即可分享', 1);
  expect([share.mock.calls, shares]).toEqual([[], []]);
});

test('a tap on “导航” opens the map service, or shows a button for it if the browser blocks it', async () => {
  const open = vi
    .spyOn(globalThis, 'open')
    .mockReturnValueOnce(null)
    .mockReturnValue({} as Window);
  const user = startApp('business-detail');
  await tap(user, '导航');
  await screen.findByText('路线已准备好');
  await pressInDialog('打开');
  const route =
    /^https:\/\/uri\.amap\.com\/navigation\?to=104\.\d{6},30\.\d{6},(%\w\w)+&mode=car&coordinate=gaode&callnative=1$/;
  await vi.waitFor(() =>
    expect(open.mock.calls).toEqual([[expect.stringMatching(route)], [expect.stringMatching(route)]]),
  );
});

test("a user who returns after signing the auto-renewal isn't asked to sign again", async () => {
  startApp('sign-zhifubao', { data: { car_guid: 'car-2' } });
  await screen.findByText('去签约');
  sendEvent('resume');
  await waitForRequests();
  screen.getByText('去签约');
  findPlanVehicle('car-2')!.isSigned = true;
  sendEvent('resume');
  await screen.findByText('自动续费服务已开通');
  expect(screen.queryByText('去签约')).toBeNull();
});
