import { screen } from '@testing-library/vue';
import { expect, test } from 'vitest';
import { sendEvent } from '@/engine/events';
import { phone } from '@/engine/phone';
import { operators } from '../../../../standin/operators';
import { answer, says, see, tap, top } from '../../../../tests/hand';
import { quiet } from '../../../../tests/pages';
import { startApp } from '../../../../tests/phone';

test('two districts are paid one after the other, and none twice or without a whole region', async () => {
  const user = startApp('cityyys');
  await tap(user, '区县运营商', '支付');
  await says('请选择地区');
  const pay = async (avl: string) => {
    sendEvent('citylist02', { key1: `四川省/成都市/${avl}`, pvl: '四川省', cvl: '成都市', avl, svl: '' });
    await user.click(top().getByRole('button', { name: '支付' }));
  };
  await pay('请选择');
  await quiet();
  for (const avl of ['武侯区', '锦江区']) {
    await pay(avl);
    await user.click(await screen.findByRole('button', { name: '确认付款' }));
    expect(await answer()).toBe('支付成功，请联系客服');
    await user.click(top().getByRole('button', { name: '支付' }));
    await quiet();
  }
  expect(operators.filter(({ type }) => type === '2').map(({ region }) => region)).toEqual(['四川省成都市武侯区', '四川省成都市锦江区']);
  await pay('武侯区');
  expect(await answer()).toContain('确定再付一笔');
  await says('该地区已有运营商');
});

test('on iOS nobody can apply', async () => {
  phone.systemType = 'ios';
  startApp('cityyys');
  await see('城市运营商');
  expect(top().queryByText('区县运营商')).toBeNull();
});
