import { screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { windows } from '@/engine/windows';
import { startApp } from '../../../../tests/start-app';

const getFrameNames = () => windows[0]!.frames.map(({ name }) => name);

test.each([
  [['a.png'], ['微信好友', '朋友圈', '复制链接', '二维码海报']],
  [
    ['a.png', 'b.png'],
    ['微信好友', '朋友圈', '复制链接', '二维码海报', '分享素材'],
  ],
])('goods with the pictures %o show only the share options that apply to them', async (sources_img, ways) => {
  const icon = (name: string) => ({ img: 'icon/a.png', name });
  const shareIcon = {
    session: icon('微信好友'),
    timeline: icon('朋友圈'),
    link: icon('复制链接'),
    qrcode: icon('二维码海报'),
    matter: icon('分享素材'),
  };
  startApp('share-icon-page', {
    param: { data: { shareUrl: 'u', type: 'SHOP_SHARE', shareTitle: '赚12元', shareInfo: { sources_img, shareIcon } } },
  });
  await screen.findByText(/TA成功购买后/);
  expect(screen.getAllByRole('button').map(button => button.textContent)).toEqual([...ways, '取消']);
});

test('the share sheet closes after a successful share and stays open after a failed one', async () => {
  const user = startApp('share-icon-page');
  await user.click(await screen.findByText('朋友圈'));
  await user.click(await screen.findByText('分享失败'));
  await screen.findByText('建立分享失败');
  expect(getFrameNames()).toEqual(['shareIconPage']);
  await user.click(screen.getByText('微信好友'));
  await user.click(await screen.findByText('分享成功'));
  await vi.waitFor(() => expect(getFrameNames()).toEqual([]));
});

test('a dialog warns the user before WeChat opens if the text can’t be copied', async () => {
  vi.spyOn(navigator.clipboard, 'writeText').mockRejectedValue(new Error('Not allowed'));
  const user = startApp('share-menu');
  await user.click(await screen.findByText('打开微信'));
  await user.click(await screen.findByText('继续打开微信'));
  await screen.findByText('分享成功');
});

test.each([
  ['', '?'],
  ['?id=3', '&'],
])("the shared link of a web page (%s) contains the user's share code", async (query, next) => {
  const user = startApp('win-share-web', {
    param: { title: '春季养车节', url: `${location.host}/web/activity.html${query}` },
  });
  await user.click(await screen.findByLabelText('分享'));
  await user.click(await screen.findByText('微信好友'));
  await screen.findByText(text => text.includes(`activity.html${query}${next}type=WX&s=880001`));
});
