import { fireEvent, screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { listenTo } from '@/engine/events';
import { windows } from '@/engine/windows';
import { failNow } from '../../../../standin/failure';
import { signatures } from '../../../../standin/signatures';
import { storage } from '../../../../standin/storage';
import { names } from '../../../../tests/hand';
import { quiet } from '../../../../tests/pages';
import { startApp } from '../../../../tests/phone';

const canvas = () => vi.waitUntil(() => document.querySelector('canvas'));
/** A finger draws one stroke. */
async function sign() {
  await fireEvent.pointerDown(await canvas(), { pointerId: 1, buttons: 1, clientX: 20, clientY: 20 });
  await fireEvent.pointerUp(window, { pointerId: 1, clientX: 90, clientY: 60 });
}

test('whoever wants to become a partner signs, and pays once the signature is registered', async () => {
  storage.clear();
  const user = startApp('oa-partner-signature');
  await user.click(await screen.findByText('确定'));
  await screen.findByText('请填写签名信息');
  await sign();
  failNow({ kind: 'silent', path: 'storage' });
  await user.click(screen.getByText('确定'));
  await screen.findByText('图片上传失败。');
  failNow({ kind: 'refused', path: 'upSign' });
  await user.click(await screen.findByText('确定'));
  await quiet();
  failNow();
  await user.click(await screen.findByText('确定'));
  await vi.waitFor(() => expect(names()).toBe('root oaPartnerSignature obdPartnerPay'));
  expect(storage.size).toBe(2);
  expect(signatures[0]).toEqual({ user: 'user-owner', img: [...storage.keys()].at(-1)!.replace('sign/', ''), cityName: '成都市', cityCode: '510100' });
});

test('an insurance order gets the uploaded signature; without it the board stays', async () => {
  storage.clear();
  const user = startApp('oa-partner-signature', { name: 'signname', title: '交强险签名', data: { type: 'BXSIGN', winName: 'root', frameName: '' } });
  const signed = vi.fn();
  windows[0]!.answers._signOk = signed;
  await sign();
  failNow({ kind: 'silent', path: 'storage', times: 1 });
  await user.click(screen.getByText('确定'));
  await screen.findByText('图片上传失败。');
  await user.click(await screen.findByText('确定'));
  await vi.waitFor(() => expect(names()).toBe('root'));
  expect(signed.mock.calls).toEqual([[[...storage.keys()][0]!.replace('pic/', '')]]);
});

test('the dashcam contract hears where the signature is, and a stroke can be taken back', async () => {
  const user = startApp('sign');
  const heard: object[] = [];
  const end = listenTo('Issign', extra => heard.push(extra));
  await sign();
  await sign();
  await user.click(screen.getByText('撤消'));
  expect(screen.queryByText('签名区')).toBeNull();
  await user.click(screen.getByText('撤消'));
  await user.click(screen.getByText('确定'));
  await screen.findByText('请填写签名信息');
  await sign();
  await user.click(screen.getByText('确定'));
  await vi.waitFor(() => expect(names()).toBe('root'));
  end();
  expect(heard).toEqual([{ imgurl: expect.stringMatching(/^\/picture\/pic\/[\da-f]{32}\.jpg$/) }]);
});
