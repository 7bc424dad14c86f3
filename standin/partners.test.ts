import { createHash } from 'node:crypto';
import { expect, test } from 'vitest';
import type { Answer, UserService } from '@/widget/script/url';
import { decide } from './decisions';
import { balance, settleBill } from './money';
import { user as service } from './services';
import { accountUser } from './world';

async function ask<Path extends keyof UserService>(token: string, path: Path, sent: Record<string, string> = {}) {
  const reply = await service.request(`/user/razo51/${path}`, { method: 'POST', headers: { 'user-token': token }, body: new URLSearchParams(sent) });
  return await reply.json() as Answer<UserService[Path]>;
}

/** Somebody new registers with the inviter's code. */
async function register(tel: string, { share_code }: { share_code?: string }) {
  const { code } = await ask('', 'My/sendMsg', { tel });
  return ask('', 'My/sms_login', { tel, code: code!, shareCode: share_code! });
}
async function becomeMember({ token, guid }: { token?: string; guid?: string }) {
  const order = { mealGuid: 'meal-light', encryptData: createHash('md5').update(`${guid}99`).digest('hex'), cityCode: '510100', 'vipCity ': '成都市', payType: 'ALIPAY' };
  settleBill((await ask(token!, 'Member/createOrder', order)).order_num!, 'ALIPAY');
}

test('who registers with a partner\'s code is a customer of the shop, both are rewarded, and the partner hears of each step', async () => {
  const partner = accountUser('merchant');
  const told = async () => {
    const { invite } = await ask(partner.token, 'My/getInviteList');
    const { yh, hy, hhr } = await ask(partner.token, 'Partner/shejiao');
    const { income } = await ask(partner.token, 'Partner/index');
    const { warrior_num } = await ask(partner.token, 'Partner/warStatus');
    return [invite.list.length, yh, hy, hhr, balance(partner, 'red').toFixed(2), income.wait, warrior_num];
  };
  expect(await told()).toEqual([12, 0, 10, 2, '60.00', '0.00', 1]);

  const friend = await register('13900000009', partner);
  const token = friend.token!;
  expect(await ask(token, 'Custom/leader_is_bus')).toMatchObject({ leader_is_bus: 'YES', bus_logo: { guid: partner.merchant } });
  expect((await ask(token, 'My/myIndex')).money).toMatchObject({ new_redPaper: '5.00', growth: '50' });
  expect(await told()).toEqual([13, 1, 10, 2, '65.00', '0.00', 1]);

  await becomeMember(friend);
  expect(await told()).toEqual([13, 0, 11, 2, '65.00', '60.00', 1]);

  await ask(token, 'Partner/upSign', { img: 'sign.png', cityName: '成都市', cityCode: '510100' });
  settleBill((await ask(token, 'Partner/addPartner', { payType: 'ALIPAY' })).order_num!, 'ALIPAY');
  expect(await told()).toEqual([13, 0, 10, 3, '65.00', '60.00', 2]);
});

test('the campaign counts the people of the partner\'s own team, also when the rest come at once', async () => {
  const partner = accountUser('merchant');
  const counts = async () => {
    const { vip_num, partner_num } = await ask(partner.token, 'partner/partner_progress');
    const { hy, hhr } = await ask(partner.token, 'Partner/shejiao');
    return [[vip_num, partner_num], [hy, hhr]];
  };
  expect(await counts()).toEqual([[10, 2], [10, 2]]);
  for (const label of ['活动延期', '邀请达标']) decide({ kind: '合伙人奖励活动', id: partner.guid, label });
  expect(await counts()).toEqual([[10, 5], [10, 5]]);
});

test('a new member counts in the bonus pool of those above alone, and goes to the next of them when the inviter\'s account closes', async () => {
  const [partner, other] = [accountUser('merchant'), accountUser('partner')];
  const reached = async ({ token }: typeof partner) => {
    const [chengdu] = (await ask(token, 'Bonus/bonusNum')).ret;
    return [Number(chengdu?.direct_num), Number(chengdu?.team_num)];
  };
  const earned = async () => [(await ask(partner.token, 'Partner/index')).income.wait, balance(partner, 'red').toFixed(2), (await ask(partner.token, 'My/getInviteList')).invite.list.length];
  const [[direct = 0, team = 0], others] = [await reached(partner), await reached(other)];

  const inviter = await register('13900000009', partner);
  const [first, second] = [await register('13900000010', inviter), await register('13900000011', inviter)];
  await becomeMember(first);
  expect([await reached(partner), await reached(other)]).toEqual([[direct, team + 1], others]);

  await ask(inviter.token!, 'User/logOffUser');
  expect(await reached(partner)).toEqual([direct + 1, team + 1]);
  expect((await ask(partner.token, 'Yangc/socialTree')).social_data.map(({ guid }) => guid)).toContain(first.guid);
  expect(await earned()).toEqual(['0.00', '65.00', 13]);
  await becomeMember(second);
  expect(await earned()).toEqual(['60.00', '65.00', 13]);
});

test('whoever buys shares of a city, it has earned the same for all its holders', async () => {
  const [partner, other] = [accountUser('partner'), accountUser('merchant')];
  const earned = async ({ token }: typeof partner) => (await ask(token, 'my/cityHolderFixed')).info;
  const buy = async ({ token }: typeof partner, num: number) => {
    const order = { type: 'holder', num: String(num), city_code: '5101', name: '苏晴', idcard: '510106199004126021', img: 'sign.png', area: '锦江区', pay_type: 'ALIPAY' };
    settleBill((await ask(token, 'Declaration/create_order', order)).order_num!, 'ALIPAY');
  };
  const before = { sum_income: '119130.00', my_fix: '1191.30', one_fix: '397.10' };
  expect(await earned(partner)).toEqual({ ...before, num: 3 });
  await buy(partner, 2);
  await buy(other, 1);
  expect([await earned(partner), await earned(other)]).toEqual([{ ...before, num: 5 }, { ...before, my_fix: '0.00', num: 1 }]);
});
