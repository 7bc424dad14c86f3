import { screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { photoViewer } from '@/engine/photo-viewer';
import { refreshAllPages } from '@/widget/script/auto-refresh';
import { setServerFailure } from '../../../../standin/failure';
import { waitForRequests } from '../../../../tests/actions';
import { editResponses } from '../../../../tests/requests';
import { startApp } from '../../../../tests/start-app';
import { toPriceHtml } from '../claims/price';
import { mutualAidExamples } from '../examples';

const getVisible = (text: string | RegExp) =>
  screen.getAllByText(text).filter(found => found.closest<HTMLElement>('[style*="display: none"]') === null);
const countRows = () => getVisible('查看详情').length;

test('a list of cases stays loaded when the user switches to the other list and back', async () => {
  editResponses('REPAIR/publicity', (answer, sent) =>
    Object.assign(
      answer,
      { status: 201 },
      sent.get('page') === '1'
        ? {}
        : { remain_totalmoney: undefined, onway: { list: answer.onway.list }, finish: { list: answer.finish.list } },
    ),
  );
  const user = startApp('srb-publicity');
  await user.click(await screen.findByText(/^已帮助/));
  await waitForRequests();
  await screen.findByText('已帮助(28件)');
  expect(countRows()).toBe(28);
  expect(screen.queryByText('0.00元')).toBeNull();
  expect(getVisible(/分摊:/).filter(({ textContent }) => !textContent.startsWith('全员'))).toEqual([]);
  // A cut name ends with one dot only on page 1 of 公示中, else with two.
  expect(new Set(getVisible(/^司马青\.+$/).map(({ textContent }) => textContent))).toEqual(new Set(['司马青..']));
  await user.click(screen.getByText('公示中(26件)'));
  await waitForRequests();
  expect(countRows()).toBe(26);
  expect(getVisible(/^司马青\.+$/).map(name => name.textContent)).toEqual(['司马青.', '司马青..', '司马青..']);
  const requestCount = vi.mocked(fetch).mock.calls.length;
  await user.click(screen.getByText('已帮助(28件)'));
  await waitForRequests();
  expect(countRows()).toBe(28);
  expect(vi.mocked(fetch).mock.calls).toHaveLength(requestCount);
});

test('cases stay listed when a background refresh gets no reply', async () => {
  const user = startApp('srb-publicity');
  await user.click(await screen.findByText(/^已帮助/));
  await waitForRequests();
  expect(countRows()).toBe(28);
  setServerFailure({ kind: 'silent', path: 'REPAIR/publicity' });
  refreshAllPages();
  await waitForRequests();
  expect(countRows()).toBe(28);
});

test.each([
  // State, time of assessment, stages, payment
  ['PAYED', '2019-08-19 00:00:00', '现场图片 车辆定损', '支付金额:19.90元'],
  ['COMPLETE', '2019-08-19 00:00:01', '现场图片 车辆定损 维修报告', '支付金额:19.90元(充值金额19.90元)'],
  ['END', undefined, '现场图片 车辆定损 维修报告 完成交车 互助完成', '支付金额:19.90元'],
])('a case in state %s, assessed at %s, shows its stages and its payment', async (status, loss_time, stages, paid) => {
  vi.stubEnv('TZ', 'Asia/Shanghai');
  const { data } = mutualAidExamples['srb-event-details'] as { data: object };
  // The third photo was taken in the fifth place, for the police's certificate.
  const user_image = 'member-27/17649000000001.jpg,member-27/17649000000012.jpg,member-27/17649000000025.jpg';
  const user = startApp('srb-event-details', {
    data: { ...data, status, loss_time, user_detail: '<b>刮伤</b>', user_image },
  });
  await screen.findByText(paid);
  expect(
    screen
      .getAllByRole('heading', { level: 3 })
      .map(({ textContent }) => textContent)
      .join(' '),
  ).toBe(stages);
  screen.getByText('事故说明：<b>刮伤</b>');
  await user.click(screen.getByLabelText('车辆定损，第1张'));
  expect(photoViewer.value).toMatchObject({ index: 2, urls: { length: status === 'PAYED' ? 3 : 4 } });
  vi.unstubAllEnvs();
});

test('escaped HTML in the list of repairs is decoded, and the colons are removed', () => {
  expect(toPriceHtml('&lt;b&gt;喷漆：&lt;/b&gt;:400元&amp;nbsp;&lt;br&gt;')).toBe('<b>喷漆</b>400元 <br>');
});

test('a tap on the bank receipt opens its photo', async () => {
  const user = startApp('srb-publicity-details');
  await user.click((await screen.findAllByLabelText(/银行凭证/))[0]!);
  expect(photoViewer.value!.urls[0]).toMatch(/^\/picture\/bank\//);
});
