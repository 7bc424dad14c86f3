import { expect, test } from 'vitest';
import { openedInvitations } from './account';
import { webServer } from './web';

test("a new user is offered the code of the link that a friend has opened, not of the user's own preview", async () => {
  const link = '/web/recharge.html?kind=tel&c=880002&g=';
  await webServer.request(`${link}&u=user-newcomer`);
  expect(openedInvitations.at(-1)).toBe('880001');
  await webServer.request(`${link}1&s=880002&type=WX`);
  expect(openedInvitations.at(-1)).toBe('880002');
  await webServer.request('/web/weixin/share-jylx.php?a=1&c=880001&g=1&u=user-owner');
  expect(openedInvitations.at(-1)).toBe('880001');
});

test('the link of a page that somebody has opened in the app is no invitation', async () => {
  await webServer.request('/web/help.html?user_guid=user-owner');
  expect(openedInvitations).toEqual(['880001']);
});
