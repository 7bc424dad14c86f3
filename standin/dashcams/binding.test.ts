import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { coupons } from '../coupons';
import { settleBill } from '../money';
import { type DemoAccountName, demoGuids, getDemoUser } from '../world';
import { bindingHandlers } from './binding';
import { dashcamCloudHandlers } from './cloud';
import { runCommand } from './commands';
import { type Dashcam, dashcams } from './devices';
import { feeHandlers } from './fee';
import { dashcamUserHandlers } from './user-service';

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

/** Waits until the cloud has the dashcam's report. */
const waitForReport = () => vi.advanceTimersByTimeAsync(1000);
async function bind(cam: Dashcam, account: DemoAccountName, car_id: string) {
  const request = bindingHandlers['Device/getBindRequestToken']({ car_id }, { user: getDemoUser(account) }) as {
    request_token: string;
    expire_time_utc: number;
  };
  expect(
    runCommand(cam, {
      act: 'bind',
      account: cam.sim.number,
      token: request.request_token,
      car_id,
      expire: request.expire_time_utc,
    }),
  ).toMatchObject({ error_code: 0 });
  await waitForReport();
}
async function unbind(cam: Dashcam) {
  const { token, car } = cam.binding!;
  runCommand(cam, { act: 'unbind', account: '', token, car_id: car });
  await waitForReport();
}
const paidUntil = ({ id }: Dashcam, account: DemoAccountName) => {
  const { data } = dashcamUserHandlers['Custom/vt_recharge'](
    { eye_device_id: id, user_guid: '' },
    { user: getDemoUser(account) },
  );
  return data.service_expire_time;
};

test('paid years of service stay with a dashcam when it changes its car or owner', async () => {
  const cam = dashcams[1]!;
  const createOrder = () =>
    feeHandlers['Custom/vt_order'](
      { user_guid: '', eye_device_id: cam.id, money: '198', pay_type: 'ALI' },
      { user: getDemoUser('owner') },
    ) as { order_num: string };
  const yearOf = (day: string) => Number(day.slice(0, 4));
  const year = yearOf(paidUntil(cam, 'owner'));
  settleBill(createOrder().order_num, 'ALIPAY');
  const paid = paidUntil(cam, 'owner');
  expect(yearOf(paid)).toBe(year + 2);
  const lateOrder = createOrder();
  await unbind(cam);
  await bind(cam, 'owner', '3');
  expect(paidUntil(cam, 'owner')).toBe(paid);
  await unbind(cam);
  settleBill(lateOrder.order_num, 'ALIPAY');
  await bind(cam, 'partner', '5');
  expect(yearOf(paidUntil(cam, 'partner'))).toBe(year + 4);
});

test('a new dashcam has one free year, and binding it again adds none', async () => {
  const cam = dashcams[4]!;
  await bind(cam, 'owner', '3');
  const first = paidUntil(cam, 'owner');
  expect(new Date(first).getTime() - Date.now()).toBeGreaterThan(363 * 86_400_000);
  expect(new Date(first).getTime() - Date.now()).toBeLessThan(366 * 86_400_000);
  await unbind(cam);
  vi.setSystemTime(Date.now() + 40 * 86_400_000);
  await bind(cam, 'owner', '3');
  expect(paidUntil(cam, 'owner')).toBe(first);
});

test('an ETC dashcam gives each user two coupons, but only once', async () => {
  const cam = dashcams[3]!;
  const couponCounts: number[] = [];
  for (const [account, car] of [
    ['owner', '3'],
    ['owner', '3'],
    ['partner', '5'],
    ['partner', '6'],
    ['owner', '3'],
  ] as const) {
    const countCoupons = () => coupons.filter(({ user }) => user === demoGuids[account]).length;
    const before = countCoupons();
    await bind(cam, account, car);
    couponCounts.push(countCoupons() - before);
    await unbind(cam);
  }
  expect(couponCounts).toEqual([2, 0, 2, 0, 0]);
  // The owner already has the first dashcam's coupons.
  await unbind(dashcams[0]!);
  const before = coupons.length;
  await bind(dashcams[0]!, 'owner', '3');
  expect(coupons).toHaveLength(before);
});

test('a dashcam has no geofence after another user has bound it', async () => {
  const cam = dashcams[0]!;
  await unbind(cam);
  await bind(cam, 'partner', '5');
  expect(
    dashcamCloudHandlers['Device/setting']({ eye_device_id: cam.id }, { user: getDemoUser('partner') }),
  ).toMatchObject({
    electric_fence_status: 2,
    electric_fence_long: -200,
    electric_fence_lat: 0,
    electric_fence_radius: 0,
  });
});
