import { afterEach, beforeEach, expect, test, vi } from 'vitest';

beforeEach(() => {
  vi.resetModules();
  document.documentElement.dataset.users = 'real';
  vi.stubGlobal('isSecureContext', true);
});
afterEach(() => {
  delete document.documentElement.dataset.users;
});

test('real users get no simulated services, terms and links', async () => {
  const { settings } = await import('./script/settings');
  expect(Object.values(settings).filter(value => /\/web\b|demo|400-/.test(value ?? ''))).toEqual([]);
  const { userAgreementUrl } = await import('./script/agreements');
  expect(userAgreementUrl).toContain('service-agreement');
  const { getSharedPageUrl } = await import('./script/share');
  expect(getSharedPageUrl('/weixin/invite.html?share_code=880001')).toBe(`${location.origin}/?share_code=880001`);
  expect(getSharedPageUrl('/weixin/srb-share-purchase')).toBe(`${location.origin}/`);

  const { dialog, answerDialog } = await import('@/engine/dialogs');
  const { simulateMiniProgram } = await import('@/engine/modules/wechat');
  const result = simulateMiniProgram({ userName: 'gh_wash', path: '' });
  await vi.waitFor(() => expect(dialog.value?.text).toBe('请在微信中搜索“Mirelo”小程序，找不到时请联系客服'));
  answerDialog(0);
  expect(await result).toBeUndefined();
});
