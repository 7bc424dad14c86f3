import { screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { answerDialog, clearOverlays, dialog, progress, toast } from '@/engine/dialogs';
import { phone } from '@/engine/phone';
import { setServerFailure } from '../../../../standin/failure';
import { shares } from '../../../../standin/share-materials';
import { expectToast, waitForText, tap, getTopWindowQueries, waitForRequests } from '../../../../tests/actions';
import { waitSeconds } from '../../../../tests/fast-timers';
import { replaceInResponses } from '../../../../tests/requests';
import { startApp } from '../../../../tests/start-app';

/** Presses a button of the open dialog and returns the dialog's text. */
async function pressLabelledButton(button: string) {
  // `waitUntil` returns the first truthy value, here the dialog itself. An open dialog without
  // this button is waited out, which matters when one dialog follows another.
  const { text = '', buttons } = await vi.waitUntil(() => dialog.value?.buttons.includes(button) && dialog.value);
  answerDialog(buttons.indexOf(button));
  await waitForRequests();
  return text;
}

test.each([
  ['分享到微信朋友圈', 'timeline'],
  ['分享给微信好友', 'session'],
])('%s: the link and the report carry the same id, and a cancelled share is not reported', async (way, scene) => {
  const user = startApp('oa-share-item');
  const share = async (ending: string) => {
    await tap(user, '99元，全年道路救援');
    await pressLabelledButton(way);
    // The last line of the dialog's text is the link.
    return (await pressLabelledButton(ending)).split('\n').at(-1)!;
  };
  const cancelled = await share('取消');
  expect(shares).toEqual([]);
  // Two shares of the same second may carry the same id.
  await waitSeconds(1);
  const link = await share('分享成功');
  // The id is the 32 hexadecimal digits after `g=`. The pattern is tied to the end of the link, so
  // parameters added after `type=WX` would break the match.
  const id = /&c=880004&g=([\da-f]{32})&s=880004&type=WX$/.exec(link)?.[1];
  expect(shares).toEqual([{ user: 'user-partner', itemGuid: 'material-2', id, scene }]);
  // Each attempt needs an id of its own, even after a cancelled one.
  expect(cancelled).not.toContain(id);
});

test.each([
  ['ios', '分享到微信群'],
  ['ios', '分享到朋友圈'],
  ['android', '分享到朋友圈'],
] as const)('on %s nine pictures are shared by %s, and only a completed share is reported', async (system, way) => {
  const user = startApp('oa-share-mode', { data: { guid: 'group-2' } });
  // Set after the start but before the button is pressed, because the system is looked up when
  // sharing.
  phone.systemType = system;
  await waitForText('第二步');
  const share = async (ending: string) => {
    await user.click(getTopWindowQueries().getAllByRole('button', { name: '分享' })[0]!);
    await pressLabelledButton(way);
    return pressLabelledButton(ending);
  };
  await share('取消');
  expect(shares).toEqual([]);
  // Clears what the cancelled share left behind, so the toast check at the end concerns the second
  // share alone.
  clearOverlays();
  // The report arrives but its reply becomes `null`. The user has shared already and must not see
  // an error for that.
  replaceInResponses('insert_share_info', /^.*$/g, 'null');
  vi.spyOn(console, 'error').mockImplementation(() => {});
  expect(await share('分享成功')).toContain('9张图片');
  await waitForRequests();
  expect(shares).toMatchObject([{ itemGuid: 'group-2', scene: 'timeline' }]);
  expect(toast.value).toBeUndefined();
});

test('on Android the pictures for a group are saved, and a failed picture shows an error', async () => {
  const user = startApp('oa-share-mode', { data: { guid: 'group-2' } });
  phone.systemType = 'android';
  const save = async () => {
    await user.click((await vi.waitFor(() => getTopWindowQueries().getAllByRole('button', { name: '分享' })))[0]!);
    await pressLabelledButton('分享到微信群');
    await pressLabelledButton('确定');
  };
  setServerFailure({ kind: 'silent', path: 'picture' });
  await save();
  await expectToast('图片加载失败，请重试');
  // A failed download must also take down the progress display.
  expect(progress.shown).toBe(false);
  setServerFailure();
  await save();
  await screen.findByText('已交给浏览器下载');
});

test('the card is shared in a chat as one picture, and a failure shows an error', async () => {
  const user = startApp('oa-share-mode');
  const button = (
    await vi.waitFor(() => getTopWindowQueries().getAllByRole<HTMLButtonElement>('button', { name: '分享' }))
  )[0]!;
  // The card's button stays disabled until it is ready, and an earlier click would do nothing.
  await vi.waitFor(() => expect(button.disabled).toBe(false));
  expect(getTopWindowQueries().getByAltText('二维码')).toBeTruthy();
  setServerFailure({ kind: 'silent', path: 'picture' });
  await user.click(button);
  await expectToast('图片生成失败，请重试');
  setServerFailure();
  await user.click(button);
  // One picture, not several: the card and its QR code are drawn together.
  expect(await pressLabelledButton('分享成功')).toMatch(/^发送给朋友\n1张图片/);
  expect(shares).toMatchObject([{ itemGuid: 'group-1' }]);
});
