import { createHash } from 'node:crypto';
import { expect, test } from 'vitest';
import type { ReplyFields, UserService } from '@/widget/script/url';
import { pressCaseButton } from './decisions';
import { calculateBalance, settleBill } from './money';
import { userServer } from './servers';
import { getDemoUser } from './world';

async function requestService<Path extends keyof UserService>(
  token: string,
  path: Path,
  sent: Record<string, string> = {},
) {
  const reply = await userServer.request(`/user/razo51/${path}`, {
    method: 'POST',
    headers: { 'user-token': token },
    body: new URLSearchParams(sent),
  });
  return (await reply.json()) as ReplyFields<UserService[Path]>;
}

/** Registers a new user with the inviter's code. */
async function register(tel: string, { share_code }: { share_code?: string }) {
  const { code } = await requestService('', 'My/sendMsg', { tel });
  return requestService('', 'My/sms_login', { tel, code: code!, shareCode: share_code! });
}
async function becomeMember({ token, guid }: { token?: string; guid?: string }) {
  const order = {
    mealGuid: 'meal-light',
    encryptData: createHash('md5').update(`${guid}99`).digest('hex'),
    cityCode: '510100',
    'vipCity ': '成都市',
    payType: 'ALIPAY',
  };
  settleBill((await requestService(token!, 'Member/createOrder', order)).order_num!, 'ALIPAY');
}

test('an invitee becomes a customer of the shop, both get red packets, and the figures follow', async () => {
  const partner = getDemoUser('merchant');
  const readFigures = async () => {
    const { invite } = await requestService(partner.token, 'My/getInviteList');
    const { yh, hy, hhr } = await requestService(partner.token, 'Partner/shejiao');
    const { income } = await requestService(partner.token, 'Partner/index');
    const { warrior_num } = await requestService(partner.token, 'Partner/warStatus');
    return [invite.list.length, yh, hy, hhr, calculateBalance(partner, 'red').toFixed(2), income.wait, warrior_num];
  };
  expect(await readFigures()).toEqual([12, 0, 10, 2, '60.00', '0.00', 1]);

  const friend = await register('13900000009', partner);
  const token = friend.token!;
  expect(await requestService(token, 'Custom/leader_is_bus')).toMatchObject({
    leader_is_bus: 'YES',
    bus_logo: { guid: partner.shopGuid },
  });
  expect((await requestService(token, 'My/myIndex')).money).toMatchObject({ new_redPaper: '5.00', growth: '50' });
  expect(await readFigures()).toEqual([13, 1, 10, 2, '65.00', '0.00', 1]);

  await becomeMember(friend);
  expect(await readFigures()).toEqual([13, 0, 11, 2, '65.00', '60.00', 1]);

  await requestService(token, 'Partner/upSign', { img: 'sign.png', cityName: '成都市', cityCode: '510100' });
  settleBill((await requestService(token, 'Partner/addPartner', { payType: 'ALIPAY' })).order_num!, 'ALIPAY');
  expect(await readFigures()).toEqual([13, 0, 10, 3, '65.00', '60.00', 2]);
});

test('the campaign and the team page count the same people, also after the goals are reached', async () => {
  const partner = getDemoUser('merchant');
  const readCounts = async () => {
    const { vip_num, partner_num } = await requestService(partner.token, 'partner/partner_progress');
    const { hy, hhr } = await requestService(partner.token, 'Partner/shejiao');
    return [
      [vip_num, partner_num],
      [hy, hhr],
    ];
  };
  expect(await readCounts()).toEqual([
    [10, 2],
    [10, 2],
  ]);
  for (const label of ['活动延期', '邀请达标']) pressCaseButton({ kind: '合伙人奖励活动', id: partner.guid, label });
  expect(await readCounts()).toEqual([
    [10, 5],
    [10, 5],
  ]);
});

test('a partner who reaches the goal of the campaign gets the reward once', () => {
  const partner = getDemoUser('partner');
  const readWallet = () => Number(calculateBalance(partner, 'wallet'));
  const before = readWallet();
  const press = (label: string) => pressCaseButton({ kind: '合伙人奖励活动', id: partner.guid, label });
  expect(['发放奖励', '邀请达标', '活动结束', '发放奖励', '发放奖励'].map(press)).toEqual([
    '已经处理过了',
    '',
    '',
    '',
    '已经处理过了',
  ]);
  expect(readWallet() - before).toBe(2000);
});

test('a member counts in the bonus pools of the inviters above, and moves up if one leaves', async () => {
  const [partner, other] = [getDemoUser('merchant'), getDemoUser('partner')];
  const readPoolNumbers = async ({ token }: typeof partner) => {
    const [chengdu] = (await requestService(token, 'Bonus/bonusNum')).ret;
    return [Number(chengdu?.direct_num), Number(chengdu?.team_num)];
  };
  const readRewards = async () => [
    (await requestService(partner.token, 'Partner/index')).income.wait,
    calculateBalance(partner, 'red').toFixed(2),
    (await requestService(partner.token, 'My/getInviteList')).invite.list.length,
  ];
  const [[direct = 0, team = 0], others] = [await readPoolNumbers(partner), await readPoolNumbers(other)];

  const inviter = await register('13900000009', partner);
  const [first, second] = [await register('13900000010', inviter), await register('13900000011', inviter)];
  await becomeMember(first);
  expect([await readPoolNumbers(partner), await readPoolNumbers(other)]).toEqual([[direct, team + 1], others]);

  await requestService(inviter.token!, 'User/logOffUser');
  expect(await readPoolNumbers(partner)).toEqual([direct + 1, team + 1]);
  expect((await requestService(partner.token, 'Yangc/socialTree')).social_data.map(({ guid }) => guid)).toContain(
    first.guid,
  );
  expect(await readRewards()).toEqual(['0.00', '65.00', 13]);
  await becomeMember(second);
  expect(await readRewards()).toEqual(['60.00', '65.00', 13]);
});

test('buying shares of a city changes neither its income nor what a shareholder has earned', async () => {
  const [partner, other] = [getDemoUser('partner'), getDemoUser('merchant')];
  const readShareIncome = async ({ token }: typeof partner) => (await requestService(token, 'my/cityHolderFixed')).info;
  const buy = async ({ token }: typeof partner, num: number) => {
    const order = {
      type: 'holder',
      num: String(num),
      city_code: '5101',
      name: '苏晴',
      idcard: '510106199004126021',
      img: 'sign.png',
      area: '锦江区',
      pay_type: 'ALIPAY',
    };
    settleBill((await requestService(token, 'Declaration/create_order', order)).order_num!, 'ALIPAY');
  };
  const before = { sum_income: '119130.00', my_fix: '1191.30', one_fix: '397.10' };
  expect(await readShareIncome(partner)).toEqual({ ...before, num: 3 });
  await buy(partner, 2);
  await buy(other, 1);
  expect([await readShareIncome(partner), await readShareIncome(other)]).toEqual([
    { ...before, num: 5 },
    { ...before, my_fix: '0.00', num: 1 },
  ]);
});
