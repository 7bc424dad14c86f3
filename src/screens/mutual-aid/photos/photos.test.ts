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

test.each([
  ['FAIL', '审核失败：光线过暗'],
  ['WAIT', '审核中'],
] as const)("a car's photos in the state %s say so", async (photoState, text) => {
  Object.assign(findPlanVehicle('car-1')!, { photoState, photoRejectionReason: '光线过暗' });
  startApp('srb-uplode-img-exhibition');
  await waitForText(text);
});
