import { screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { photos } from '@/engine/photos';
import { quiet } from '../../../../tests/pages';
import { changeAnswers, startApp } from '../../../../tests/phone';
import { priceMarkup } from '../claims/price';
import { mutualAidExamples } from '../examples';

const shown = (text: string | RegExp) => screen.getAllByText(text).filter(found => found.closest<HTMLElement>('[style*="display: none"]') === null);
const rows = () => shown('查看详情').length;

test('each list goes on where it was left, and neither shows the other; the sums are those of the first page', async () => {
  changeAnswers('REPAIR/publicity', (answer, sent) => Object.assign(answer, { status: 201 }, sent.get('page') === '1' ? {} : { remain_totalmoney: undefined, onway: { list: answer.onway.list }, finish: { list: answer.finish.list } }));
  const user = startApp('srb-publicity');
  await user.click(await screen.findByText(/^已帮助/));
  await quiet();
  await screen.findByText('已帮助(28件)');
  expect(rows()).toBe(28);
  expect(screen.queryByText('0.00元')).toBeNull();
  expect(shown(/分摊:/).filter(({ textContent }) => !textContent.startsWith('全员'))).toEqual([]);
  // Only the first page of the open cases marks a cut name with a single dot.
  expect(new Set(shown(/^司马青\.+$/).map(({ textContent }) => textContent))).toEqual(new Set(['司马青..']));
  await user.click(screen.getByText('公示中(26件)'));
  await quiet();
  expect(rows()).toBe(26);
  expect(shown(/^司马青\.+$/).map(name => name.textContent)).toEqual(['司马青.', '司马青..', '司马青..']);
  const sent = vi.mocked(fetch).mock.calls.length;
  await user.click(screen.getByText('已帮助(28件)'));
  await quiet();
  expect(rows()).toBe(28);
  expect(vi.mocked(fetch).mock.calls).toHaveLength(sent);
});

test.each([
  // State, assessed at, the stages, what was paid
  ['PAYED', '2019-08-19 00:00:00', '现场图片 车辆定损', '支付金额:19.90元'],
  ['COMPLETE', '2019-08-19 00:00:01', '现场图片 车辆定损 维修报告', '支付金额:19.90元(充值金额19.90元)'],
  ['END', undefined, '现场图片 车辆定损 维修报告 完成交车 互助完成', '支付金额:19.90元'],
])('a case that is %s and was assessed at %s', async (status, loss_time, stages, paid) => {
  vi.stubEnv('TZ', 'Asia/Shanghai');
  const { data } = mutualAidExamples['srb-event-details'] as { data: object };
  const user = startApp('srb-event-details', { data: { ...data, status, loss_time, user_detail: '<b>刮伤</b>' } });
  await screen.findByText(paid);
  expect(screen.getAllByRole('heading', { level: 3 }).map(({ textContent }) => textContent).join(' ')).toBe(stages);
  screen.getByText('事故说明：<b>刮伤</b>');
  await user.click(screen.getByLabelText('车辆定损，第1张'));
  expect(photos.value).toMatchObject({ index: 2, addresses: { length: status === 'PAYED' ? 3 : 4 } });
  vi.unstubAllEnvs();
});

test('the list of work comes with escaped markup and goes without its colons', () => {
  expect(priceMarkup('&lt;b&gt;喷漆：&lt;/b&gt;:400元&amp;nbsp;&lt;br&gt;')).toBe('<b>喷漆</b>400元 <br>');
});

test("the bank's paper opens over the page", async () => {
  const user = startApp('srb-publicity-details');
  await user.click((await screen.findAllByLabelText(/银行凭证/))[0]!);
  expect(photos.value!.addresses[0]).toMatch(/^\/picture\/bank\//);
});
