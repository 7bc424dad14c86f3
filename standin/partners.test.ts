import { createHash } from 'node:crypto';
import { expect, test } from 'vitest';
import type { Answer, UserService } from '@/widget/script/url';
import { balance, settleBill } from './money';
import { user as service } from './services';
import { accountUser } from './world';

async function ask<Path extends keyof UserService>(token: string, path: Path, sent: Record<string, string> = {}) {
  const reply = await service.request(`/user/razo51/${path}`, { method: 'POST', headers: { 'user-token': token }, body: new URLSearchParams(sent) });
  return await reply.json() as Answer<UserService[Path]>;
}

test('who registers with a partner\'s code is a customer of the shop, and the partner hears of each step', async () => {
  const partner = accountUser('merchant');
  const told = async () => {
    const { invite } = await ask(partner.token, 'My/getInviteList');
    const { yh, hy, hhr } = await ask(partner.token, 'Partner/shejiao');
    const { income } = await ask(partner.token, 'Partner/index');
    const { warrior_num } = await ask(partner.token, 'Partner/warStatus');
    return [invite.list.length, yh, hy, hhr, balance(partner, 'red').toFixed(2), income.wait, warrior_num];
  };
  expect(await told()).toEqual([0, 0, 0, 0, '0.00', '0.00', 1]);

  const { token, guid } = await ask('', 'My/sms_login', { tel: '13900000009', shareCode: partner.share_code });
  expect(await ask(token, 'Custom/leader_is_bus')).toMatchObject({ leader_is_bus: 'YES', bus_logo: { guid: partner.merchant } });
  expect(await told()).toEqual([1, 1, 0, 0, '5.00', '0.00', 1]);

  const member = { mealGuid: 'meal-light', encryptData: createHash('md5').update(`${guid}99`).digest('hex'), cityCode: '510100', 'vipCity ': '成都市', payType: 'ALIPAY' };
  settleBill((await ask(token, 'Member/createOrder', member)).order_num!, 'ALIPAY');
  expect(await told()).toEqual([1, 0, 1, 0, '5.00', '60.00', 1]);

  await ask(token, 'Partner/upSign', { img: 'sign.png', cityName: '成都市', cityCode: '510100' });
  settleBill((await ask(token, 'Partner/addPartner', { payType: 'ALIPAY' })).order_num!, 'ALIPAY');
  expect(await told()).toEqual([1, 0, 0, 1, '5.00', '60.00', 2]);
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
