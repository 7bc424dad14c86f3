import { cleanup } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { pressBack } from '@/engine/back';
import { answerDialog, dialog } from '@/engine/dialogs';
import { findPlanVehicle } from '../../../../standin/plan';
import { uploadedFiles } from '../../../../standin/storage';
import {
  expectToast,
  getTopWindowQueries,
  joinWindowNames,
  pressDialogButton,
  tap,
  uploadPhoto,
  waitForRequests,
  waitForText,
} from '../../../../tests/actions';
import { startApp } from '../../../../tests/start-app';

test.each([
  ['srb-uplode-img', '从相册选择第9张'],
  ['srb-mutual-aid-img', '第5张'],
] as const)('%s still has its photos if the phone ended the app meanwhile', async (page, slot) => {
  uploadedFiles.clear();
  const user = startApp(page);
  await user.click(await vi.waitFor(() => getTopWindowQueries().getByLabelText(slot)));
  if (page === 'srb-mutual-aid-img') await pressDialogButton(1);
  await uploadPhoto(user);
  await expectToast('上传成功');
  const [photo] = [...uploadedFiles.keys()];
  const findPhoto = () => document.querySelector(`img[src*="${photo}"]`);
  await vi.waitFor(() => expect(findPhoto()).toBeTruthy());

  // No page closes when a phone ends the app.
  const stored = Object.entries(localStorage);
  cleanup();
  for (const [key, value] of stored) localStorage.setItem(key, value as string);
  startApp(page);
  await vi.waitFor(() => expect(findPhoto()).toBeTruthy());

  pressBack();
  await waitForRequests();
  if (dialog.value) answerDialog(0);
  await vi.waitFor(() => expect(joinWindowNames()).toBe('root'));
  startApp(page);
  await waitForRequests();
  expect(findPhoto()).toBeNull();
});

test('who leaves retaken photos unsent is asked first, but not who has taken none', async () => {
  startApp('srb-uplode-imgs');
  await waitForRequests();
  pressBack();
  expect([dialog.value, joinWindowNames()]).toEqual([undefined, 'root']);
  cleanup();
  const user = startApp('srb-uplode-imgs');
  await waitForRequests();
  await tap(user, '拍照');
  await uploadPhoto(user);
  await expectToast('上传成功');
  pressBack();
  expect(await pressDialogButton(0)).toBe('图片未上传，是否确定退出');
  await vi.waitFor(() => expect(joinWindowNames()).toBe('root'));
});

test.each([
  ['FAIL', '审核失败：光线过暗'],
  ['WAIT', '审核中'],
] as const)("a car's photos in the state %s say so", async (photoState, text) => {
  Object.assign(findPlanVehicle('car-1')!, { photoState, photoRejectionReason: '光线过暗' });
  startApp('srb-uplode-img-exhibition');
  await waitForText(text);
});
