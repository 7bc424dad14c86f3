import { screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { answerDialog, dialog, progress } from '@/engine/dialogs';
import { phone } from '@/engine/phone';
import { failNow } from '../../../../standin/failure';
import { shares } from '../../../../standin/share-materials';
import { says, see, tap, top } from '../../../../tests/hand';
import { seconds } from '../../../../tests/hurry';
import { quiet } from '../../../../tests/pages';
import { startApp } from '../../../../tests/phone';

/** Presses a button of the dialog or partner's app that shows, and gives its text. */
async function press(button: string) {
  const { text = '', buttons } = await vi.waitUntil(() => dialog.value?.buttons.includes(button) && dialog.value);
  answerDialog(buttons.indexOf(button));
  await quiet();
  return text;
}

test.each([['分享到微信朋友圈', 'timeline'], ['分享给微信好友', 'session']])('%s: the link and the report carry the same id, and a cancelled share is not reported', async (way, scene) => {
  const user = startApp('oa-share-item');
  const share = async (ending: string) => {
    await tap(user, '99元，全年道路救援');
    await press(way);
    return (await press(ending)).split('\n').at(-1)!;
  };
  const cancelled = await share('取消');
  expect(shares).toEqual([]);
  // Two shares of the same second may carry the same id.
  await seconds(1);
  const link = await share('分享成功');
  const id = /&c=880004&g=([\da-f]{32})&s=880004&type=WX$/.exec(link)?.[1];
  expect(shares).toEqual([{ user: 'user-partner', what: 'material-2', id, scene }]);
  expect(cancelled).not.toContain(id);
});

test.each([['ios', '分享到微信群'], ['ios', '分享到朋友圈'], ['android', '分享到朋友圈']] as const)('on %s nine pictures go out by %s, and only then the company hears of it', async (system, way) => {
  const user = startApp('oa-share-mode', { data: { guid: 'group-2' } });
  phone.systemType = system;
  await see('第二步');
  const share = async (ending: string) => {
    await user.click(top().getAllByRole('button', { name: '分享' })[0]!);
    await press(way);
    return press(ending);
  };
  await share('取消');
  expect(shares).toEqual([]);
  expect(await share('分享成功')).toContain('9张图片');
  expect(shares).toMatchObject([{ what: 'group-2', scene: 'timeline' }]);
});

test('on Android the pictures for a group are saved; one that fails ends that with a word', async () => {
  const user = startApp('oa-share-mode', { data: { guid: 'group-2' } });
  phone.systemType = 'android';
  const save = async () => {
    await user.click((await vi.waitFor(() => top().getAllByRole('button', { name: '分享' })))[0]!);
    await press('分享到微信群');
    await press('确定');
  };
  failNow({ kind: 'silent', path: 'picture' });
  await save();
  await says('图片没有加载出来，请重试');
  expect(progress.shown).toBe(false);
  failNow();
  await save();
  await screen.findByText('名片已保存到相册！');
});

test('the card goes to a chat as a picture, with its photo and its code', async () => {
  const user = startApp('oa-share-mode');
  const button = (await vi.waitFor(() => top().getAllByRole<HTMLButtonElement>('button', { name: '分享' })))[0]!;
  await vi.waitFor(() => expect(button.disabled).toBe(false));
  expect(top().getByAltText('二维码')).toBeTruthy();
  failNow({ kind: 'silent', path: 'picture' });
  await user.click(button);
  await says('图片没有生成，请重试');
  failNow();
  await user.click(button);
  expect(await press('分享成功')).toMatch(/^发送给朋友\n1张图片/);
  expect(shares).toMatchObject([{ what: 'group-1' }]);
});
