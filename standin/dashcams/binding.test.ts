import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { coupons } from '../coupons';
import { settleBill } from '../money';
import { type Account, accounts, accountUser } from '../world';
import { bindingAnswers } from './binding';
import { dashcamAnswers } from './cloud';
import { obey } from './commands';
import { feeAnswers } from './fee';
import { dashcamServices } from './service';
import { type Dashcam, dashcams } from './world';

beforeEach(() => { vi.useFakeTimers(); });
afterEach(() => { vi.useRealTimers(); });

/** The cloud hears of it a moment later. */
const heard = () => vi.advanceTimersByTimeAsync(1000);
async function bind(cam: Dashcam, account: Account, car_id: string) {
  const request = bindingAnswers['Device/getBindRequestToken']({ car_id }, { user: accountUser(account) }) as { request_token: string; expire_time_utc: number };
  expect(obey(cam, { act: 'bind', account: cam.sim.number, token: request.request_token, car_id, expire: request.expire_time_utc })).toMatchObject({ error_code: 0 });
  await heard();
}
async function unbind(cam: Dashcam) {
  const { token, car } = cam.bound!;
  obey(cam, { act: 'unbind', account: '', token, car_id: car });
  await heard();
}
const paidUntil = ({ id }: Dashcam, account: Account) => {
  const { data } = dashcamServices['Custom/vt_recharge']({ eye_device_id: id, user_guid: '' }, { user: accountUser(account) });
  return data.service_expire_time;
};

test('the years that were paid for stay with the dashcam in another car and with another owner, also those paid while it was being unbound', async () => {
  const cam = dashcams[1]!;
  const order = () => feeAnswers['Custom/vt_order']({ user_guid: '', eye_device_id: cam.id, money: '198', pay_type: 'ALI' }, { user: accountUser('owner') }) as { order_num: string };
  const yearOf = (day: string) => Number(day.slice(0, 4));
  const year = yearOf(paidUntil(cam, 'owner'));
  settleBill(order().order_num, 'ALIPAY');
  const paid = paidUntil(cam, 'owner');
  expect(yearOf(paid)).toBe(year + 2);
  const late = order();
  await unbind(cam);
  await bind(cam, 'owner', '3');
  expect(paidUntil(cam, 'owner')).toBe(paid);
  await unbind(cam);
  settleBill(late.order_num, 'ALIPAY');
  await bind(cam, 'partner', '5');
  expect(yearOf(paidUntil(cam, 'partner'))).toBe(year + 4);
});

test('a new dashcam has its first year free, once', async () => {
  const cam = dashcams[4]!;
  await bind(cam, 'owner', '3');
  const first = paidUntil(cam, 'owner');
  expect(new Date(first).getTime() - Date.now()).toBeGreaterThan(363 * 86_400_000);
  await unbind(cam);
  vi.setSystemTime(Date.now() + 40 * 86_400_000);
  await bind(cam, 'owner', '3');
  expect(paidUntil(cam, 'owner')).toBe(first);
});

test('each user has the two coupons of an ETC dashcam once', async () => {
  const cam = dashcams[3]!;
  const news: number[] = [];
  for (const [account, car] of [['owner', '3'], ['owner', '3'], ['partner', '5'], ['partner', '6'], ['owner', '3']] as const) {
    const own = () => coupons.filter(({ user }) => user === accounts[account]).length;
    const before = own();
    await bind(cam, account, car);
    news.push(own() - before);
    await unbind(cam);
  }
  expect(news).toEqual([2, 0, 2, 0, 0]);
  // The owner had those of the first one before.
  await unbind(dashcams[0]!);
  const before = coupons.length;
  await bind(dashcams[0]!, 'owner', '3');
  expect(coupons).toHaveLength(before);
});

test('whoever binds a dashcam next finds no fence', async () => {
  const cam = dashcams[0]!;
  await unbind(cam);
  await bind(cam, 'partner', '5');
  expect(dashcamAnswers['Device/setting']({ eye_device_id: cam.id }, { user: accountUser('partner') })).toMatchObject({
    electric_fence_status: 2, electric_fence_long: -200, electric_fence_lat: 0, electric_fence_radius: 0,
  });
});
