/*
 * Tests the signature page in its three uses, which differ in how the result is delivered. A
 * future partner's signature is registered with the server before the payment page opens, an
 * insurance order gets the file name through a function of the waiting window, and the dashcam
 * contract gets an event. An empty signature is refused, and a failed upload can be repeated
 * without drawing again.
 */
import { screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { subscribeTo } from '@/engine/events';
import { windows } from '@/engine/windows';
import { setServerFailure } from '../../../../standin/failure';
import { signatures } from '../../../../standin/signatures';
import { uploadedFiles } from '../../../../standin/storage';
import { answerDialogContaining, drawStroke, joinWindowNames, waitForRequests } from '../../../../tests/actions';
import { startApp } from '../../../../tests/start-app';

test('a future partner can pay only after the signature has been uploaded and registered', async () => {
  uploadedFiles.clear();
  const user = startApp('oa-partner-signature');
  await user.click(await screen.findByText('确定'));
  await screen.findByText('请填写签名信息');
  await drawStroke();
  setServerFailure({ kind: 'silent', path: 'storage' });
  await user.click(screen.getByText('确定'));
  await answerDialogContaining('图片上传失败', 1);
  setServerFailure({ kind: 'refused', path: 'upSign' });
  await user.click(await screen.findByText('确定'));
  // Lets the refusal arrive before the failure is lifted; otherwise the request might still
  // succeed.
  await waitForRequests();
  setServerFailure();
  await user.click(await screen.findByText('确定'));
  await vi.waitFor(() => expect(joinWindowNames()).toBe('root oaPartnerSignature obdPartnerPay'));
  // The failed upload stored nothing. The refused registration and the last attempt stored one
  // file each, which makes two.
  expect(uploadedFiles.size).toBe(2);
  // The registered name is that of the latest file, without its folder.
  expect(signatures[0]).toEqual({
    user: 'user-owner',
    img: [...uploadedFiles.keys()].at(-1)!.replace('sign/', ''),
    cityName: '成都市',
    cityCode: '510100',
  });
});

test('an insurance order receives the uploaded signature, and a failed upload can be repeated', async () => {
  uploadedFiles.clear();
  const user = startApp('oa-partner-signature', {
    name: 'signname',
    title: '交强险签名',
    data: { type: 'BXSIGN', winName: 'root', frameName: '' },
  });
  const signed = vi.fn();
  // The page finds this function through `winName`, so it must be in place before the signature is
  // confirmed.
  windows[0]!.addedFunctions._signOk = signed;
  await drawStroke();
  setServerFailure({ kind: 'silent', path: 'storage', times: 1 });
  await user.click(screen.getByText('确定'));
  await answerDialogContaining('图片上传失败', 1);
  await user.click(await screen.findByText('确定'));
  await vi.waitFor(() => expect(joinWindowNames()).toBe('root'));
  // One call with one argument: the outer list holds the calls, the inner one the arguments.
  expect(signed.mock.calls).toEqual([[[...uploadedFiles.keys()][0]!.replace('pic/', '')]]);
});

test('the signature for the dashcam contract is sent as an event, and the user can undo strokes', async () => {
  const user = startApp('sign');
  const heard: object[] = [];
  const stopListening = subscribeTo('Issign', extra => heard.push(extra));
  await drawStroke();
  await drawStroke();
  await user.click(screen.getByText('撤消'));
  // Two strokes minus one leaves one, so the hint of the empty area must stay hidden. The next
  // undo empties it, and confirming is refused.
  expect(screen.queryByText('签名区')).toBeNull();
  await user.click(screen.getByText('撤消'));
  await user.click(screen.getByText('确定'));
  await screen.findByText('请填写签名信息');
  await drawStroke();
  await user.click(screen.getByText('确定'));
  await vi.waitFor(() => expect(joinWindowNames()).toBe('root'));
  stopListening();
  // Here the receiver gets a path to the picture, not the bare file name that the insurance order
  // gets.
  expect(heard).toEqual([{ imgurl: expect.stringMatching(/^\/picture\/pic\/[\da-f]{32}\.jpg$/) }]);
});
