import { screen } from '@testing-library/vue';
import { expect, test } from 'vitest';
import { dialog } from '@/engine/dialogs';
import { sendEvent } from '@/engine/events';
import { phone } from '@/engine/phone';
import { settings } from '@/widget/script/settings';
import { operators } from '../../../../standin/operators';
import {
  pressDialogButton,
  expectToast,
  waitForText,
  tap,
  getTopWindowQueries,
  waitForRequests,
} from '../../../../tests/actions';
import { editResponses } from '../../../../tests/requests';
import { startApp } from '../../../../tests/start-app';

test("a user pays for two districts in turn, but can't pay for the same district twice", async () => {
  const user = startApp('cityyys');
  await tap(user, '区县运营商', '支付');
  await expectToast('请选择地区');
  // 'citylist02' is the picker event of the district type in operatorTypes. `key1` is the text for
  // display, and the other fields hold the parts of the region.
  const pay = async (avl: string) => {
    sendEvent('citylist02', { key1: `四川省/成都市/${avl}`, pvl: '四川省', cvl: '成都市', avl, svl: '' });
    await user.click(getTopWindowQueries().getByRole('button', { name: '支付' }));
  };
  // A district still at 请选择 counts as not chosen and must not lead to a payment.
  await pay('请选择');
  await waitForRequests();
  for (const avl of ['武侯区', '锦江区']) {
    await pay(avl);
    await user.click(await screen.findByRole('button', { name: '确认付款' }));
    expect(await pressDialogButton()).toBe(
      `区县运营商（四川省/成都市/${avl}）支付成功，请联系客服${settings.servicePhone}`,
    );
    // Clicks again for the district just paid. The list below must still hold one entry per
    // district.
    await user.click(getTopWindowQueries().getByRole('button', { name: '支付' }));
    await waitForRequests();
  }
  expect(operators.filter(({ type }) => type === '2').map(({ region }) => region)).toEqual([
    '四川省成都市武侯区',
    '四川省成都市锦江区',
  ]);
  // Returning to a paid district asks for confirmation first, and then the server refuses.
  await pay('武侯区');
  expect(await pressDialogButton()).toContain('确定再付一笔');
  await expectToast('该地区已有运营商');
});

test('WeChat Pay is not offered for the fee of an operator, and a refusal without data shows its reason', async () => {
  editResponses('Yangc/createOperatorApplyOrder', answer => {
    // `data` stays an object but lacks order_info, as the response type permits.
    Object.assign(answer, { status: 201, msg: '该地区已有运营商', data: {} });
  });
  const user = startApp('yysqx');
  await waitForText('请选择地区');
  sendEvent('citylist02', { key1: '四川省/成都市/武侯区', pvl: '四川省', cvl: '成都市', avl: '武侯区', svl: '' });
  await tap(user, '支付');
  await expectToast('该地区已有运营商');
  expect([dialog.value, screen.queryByText('微信')]).toEqual([undefined, null]);
});

test('on iOS the page offers no operator applications', async () => {
  phone.systemType = 'ios';
  startApp('cityyys');
  await waitForText('城市运营商');
  expect(getTopWindowQueries().queryByText('区县运营商')).toBeNull();
});
