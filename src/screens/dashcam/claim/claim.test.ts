/*
 * Drives the mutual-aid claim as a user would, with videos picked on the phone or taken from the
 * dashcam. The tests steer the surroundings through shared state: `phone.wifi` decides which
 * dashcam is reachable, `setServerFailure` breaks requests, and a replaced `fetch` spoils or
 * delays transfers. Results are read from dialogs, the window stack and `uploadedFiles`. Dialogs
 * have to be answered in the order in which they appear, since the upload waits for each answer.
 */
import type { UserEvent } from '@testing-library/user-event';
import { screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { pressBack } from '@/engine/back';
import { dialog, progress, toast } from '@/engine/dialogs';
import { phone } from '@/engine/phone';
import { refreshPaths } from '@/widget/script/auto-refresh';
import { dashcams } from '../../../../standin/dashcams/devices';
import { setServerFailure } from '../../../../standin/failure';
import { findPlanVehicle } from '../../../../standin/plan';
import { uploadedFiles } from '../../../../standin/storage';
import { vehicles } from '../../../../standin/vehicles';
import {
  answerDialogContaining,
  joinWindowNames,
  expectToast,
  waitForText,
  tap,
  waitForRequests,
} from '../../../../tests/actions';
import { replaceInResponses } from '../../../../tests/requests';
import { startApp } from '../../../../tests/start-app';

const [CLAIM_DASHCAM, OTHER_DASHCAM] = [0, 1];
const getWifi = (index: number) => dashcams[index]!.wifi;
/**
 * Gives names relative to the folder: `PIC/a.mp4` becomes `a.mp4` for `PIC`. A Map keeps insertion
 * order, so an index here tells which upload arrived first.
 */
const getUploads = (folder: string) =>
  [...uploadedFiles.keys()]
    .filter(key => key.startsWith(`${folder}/`) && key.endsWith('.mp4'))
    .map(key => key.slice(folder.length + 1));
async function addVideo(user: UserEvent, caption: string) {
  await tap(user, caption);
  await user.upload(
    await vi.waitUntil(() => document.querySelector<HTMLInputElement>('input[type=file]')),
    new File(['video'], 'a.mp4', { type: 'video/mp4' }),
  );
}
/**
 * Clears earlier uploads first, so that counts and indexes start from zero in each test that opens
 * the form.
 */
const openForm = async () => {
  uploadedFiles.clear();
  const user = startApp('srb-mutual-aid-application');
  await tap(user, '请选择车辆', '川A8Z66K', '上传视频');
  return user;
};

test("the user adds accident videos from the phone's album to a claim, each in its own slot", async () => {
  const user = await openForm();
  await answerDialogContaining('请连接设备WiFi下载相关紧急视频', 0);
  await expectToast('请连接设备wifi');
  // The other dashcam has no car.
  replaceInResponses('Device/car', /\{"car_num":"(?!川A8Z66K).*?\}/g, 'null');
  // The replacement above spares only the plate 川A8Z66K. This dashcam therefore reports no car,
  // and the page must refuse it although the phone is on a dashcam's Wi-Fi.
  phone.wifi = getWifi(OTHER_DASHCAM);
  await tap(user, '去下载紧急视频');
  await expectToast('请连接该车辆的Vantrel设备wifi');
  phone.wifi = getWifi(CLAIM_DASHCAM);
  await tap(user, '去下载紧急视频', '紧急视频');
  await screen.findAllByRole('button', { name: /^视频/ });
  expect(joinWindowNames()).toMatch(/vtl-uplode-video vtl-album vtl-edit-video$/);
  // Closes the editor and the album, which leaves the upload page on top.
  for (let back = 0; back < 2; back++) pressBack();

  await addVideo(user, '事故车内一分钟');
  await expectToast('上传成功');
  pressBack();
  // Button 1 stays on the page, so the one video already added is kept for the next step.
  await answerDialogContaining('视频未提交', 1);
  await tap(user, '确认上传');
  await answerDialogContaining('请上传车外录像', 0);
  // Only one storage request is affected, so that repeating the same video succeeds.
  setServerFailure({ kind: 'silent', path: '/storage/', times: 1 });
  await addVideo(user, '事故车外1分钟');
  await answerDialogContaining('视频上传失败', 0);
  // The file of the failed attempt is stored as well. It takes index 1, which is why the repeated
  // video is found at index 2 and the destructuring below skips one name.
  await vi.waitFor(() => expect(getUploads('PIC')).toHaveLength(2));
  await addVideo(user, '事故车外1分钟');
  await vi.waitFor(() =>
    expect(screen.getByAltText('事故车外1分钟').getAttribute('src')).toContain(getUploads('PIC')[2]),
  );
  const [inside, , outside] = getUploads('PIC');
  await tap(user, '确认上传');
  await tap(user, '已传视频');
  // Splitting `/storage/PIC/a.mp4?x` at slashes and the question mark puts `a.mp4` at index 3, the
  // form that `getUploads` returns.
  const stills = [...document.querySelectorAll('.clip img')].map(image => image.getAttribute('src')!.split(/[/?]/)[3]);
  expect(stills).toEqual([outside, inside]);
});

test('the user uploads two videos from the dashcam to the claim that opened the album', async () => {
  const user = await openForm();
  phone.wifi = getWifi(CLAIM_DASHCAM);
  await answerDialogContaining('请连接设备WiFi下载相关紧急视频', 0);
  // Spoils the check that `useClaimClipUpload` requests as soon as the album opens. The refusal is
  // kept until the first upload with a selected clip reports it; then it is dropped, and the next
  // tap asks again.
  setServerFailure({ kind: 'refused', path: 'is_careye', times: 1 });
  await tap(user, '紧急视频');
  const tiles = await screen.findAllByRole('button', { name: /^视频/ });
  await tap(user, '上传');
  await answerDialogContaining('请点选中视频进行操作', 0);
  await user.click(tiles[1]!);
  await tap(user, '上传');
  await answerDialogContaining('服务器繁忙', 0);
  await tap(user, '上传');
  await answerDialogContaining('请上传碰撞前后30s，共2个视频', 0);
  await user.click(tiles[0]!);
  // The dashcam overwrites the third clip.
  await user.click(tiles[2]!);
  // The id is recognised by the end of the picture's address. Once the clip is gone, its selection
  // must go too: otherwise three clips would count as selected and the upload would be refused.
  dashcams[CLAIM_DASHCAM]!.emergency = dashcams[CLAIM_DASHCAM]!.emergency.filter(
    ({ id }) => !tiles[2]!.querySelector('img')!.src.endsWith(`=${id}`),
  );
  refreshPaths(['glmedia']);
  await vi.waitFor(() => expect(tiles[2]!.isConnected).toBe(false));
  // Kept so that the replacement can pass other requests on.
  const originalFetch = vi.mocked(fetch).getMockImplementation()!;
  let downloads = 0;
  // The counter rises only for video downloads, because `&&` stops at other addresses. Download 1
  // succeeds and its clip is uploaded; download 2, the second clip, gets status 500. Later
  // downloads pass again.
  vi.mocked(fetch).mockImplementation(async (url, init) =>
    String(url).includes('/file/video') && ++downloads === 2
      ? new Response('', { status: 500 })
      : originalFetch(url, init),
  );
  await tap(user, '上传');
  await answerDialogContaining('是否确定将视频上传', 0);
  await answerDialogContaining('上传失败请重新上传', 0);
  // A short outage isn't reported.
  setServerFailure({ kind: 'cut', path: '/file/video' });
  await tap(user, '上传');
  await answerDialogContaining('是否确定将视频上传', 0);
  await answerDialogContaining('上传完成', 0);
  await waitForText('已传视频');
  // The claim that led to the album is uncovered, not opened a second time, so it appears once.
  expect(joinWindowNames()).toBe('root srb-mutual-aid-application');
  // The clip that arrived before the failure isn't sent again.
  expect(getUploads('REPAIR/user-owner')).toHaveLength(2);
});

/** Holds new uploads until `end` is called. */
function holdUploads() {
  const originalFetch = vi.mocked(fetch).getMockImplementation()!;
  const held: { signal: AbortSignal; end: () => void }[] = [];
  vi.mocked(fetch).mockImplementation(async (url, init) => {
    // The promise's resolver becomes `end`, so the real request starts only after the test calls
    // it. The signal is kept to show whether the app has cancelled the upload.
    if (String(url).startsWith('/storage')) await new Promise<void>(end => held.push({ signal: init!.signal!, end }));
    return originalFetch(url, init);
  });
  return held;
}

test.each([
  [
    'the album',
    async (user: UserEvent) => {
      await answerDialogContaining('请连接设备WiFi下载相关紧急视频', 1);
      await addVideo(user, '事故车外1分钟');
    },
  ],
  [
    'the dashcam',
    async (user: UserEvent) => {
      phone.wifi = getWifi(CLAIM_DASHCAM);
      await answerDialogContaining('请连接设备WiFi下载相关紧急视频', 0);
      await tap(user, '紧急视频', '编辑视频');
      for (const tile of (await screen.findAllByRole('button', { name: /^视频/ })).slice(0, 2)) await user.click(tile);
      await tap(user, '上传');
      await answerDialogContaining('是否确定将视频上传', 0);
    },
  ],
])('leaving the page cancels an upload from %s, and no other claim receives it', async (_, startUpload) => {
  // The test switches the claim to this car later, so it needs protection and authentication
  // beforehand.
  findPlanVehicle('car-2')!.protectedSince = Date.now();
  vehicles.find(({ id }) => id === '2')!.car_auth = 'YES';
  const user = await openForm();
  const heldUploads = holdUploads();
  await startUpload(user);
  await vi.waitFor(() => expect(heldUploads).toHaveLength(1));
  expect(progress.shown).toBe(true);
  while (joinWindowNames() !== 'root srb-mutual-aid-application') pressBack();
  await vi.waitFor(() => expect(heldUploads[0]!.signal.aborted).toBe(true));
  expect(progress.shown).toBe(false);
  // Lets the cancelled upload go on after the user has left. Its late end must not show a message
  // or open a window.
  heldUploads[0]!.end();
  await tap(user, '川A8Z66K', '川AD39201');
  await waitForText('川AD39201');
  await waitForRequests();
  expect([progress.shown, toast.value, dialog.value, joinWindowNames()]).toEqual([
    false,
    undefined,
    undefined,
    'root srb-mutual-aid-application',
  ]);
  // The label would read 已传视频 if the claim had received the videos.
  await waitForText('上传视频');
});

test('a claim started from the album uploads nothing without protection or location permission', async () => {
  phone.permissions.location = false;
  const user = startApp('vtl-edit-video', {
    data: {
      token: dashcams[CLAIM_DASHCAM]!.binding!.token,
      type: 1,
      car_id: '1',
      carNum: '川A8Z66K',
      car_guid: 'car-1',
      car_pro: '',
    },
  });
  // Includes the confirmation, which comes only after the claim check. The unprotected attempt
  // below therefore taps the button directly.
  const upload = async () => {
    await tap(user, '上传');
    await answerDialogContaining('是否确定将视频上传', 0);
  };
  const tiles = await screen.findAllByRole('button', { name: /^视频/ });
  await tap(user, '编辑视频');
  for (const tile of tiles.slice(0, 2)) await user.click(tile);
  uploadedFiles.clear();
  const { protectedSince } = findPlanVehicle('car-1')!;
  findPlanVehicle('car-1')!.protectedSince = undefined;
  await tap(user, '上传');
  await answerDialogContaining('该车辆不在保障期内', 0);
  findPlanVehicle('car-1')!.protectedSince = protectedSince;
  await upload();
  // The permission is asked for here because no claim window is open yet; an open one would skip
  // the question.
  await answerDialogContaining('请在手机的“设置”里允许', 0);
  expect([getUploads('REPAIR/user-owner'), joinWindowNames()]).toEqual([[], 'root vtl-edit-video']);
  phone.permissions.location = true;
  await upload();
  await answerDialogContaining('上传完成', 0);
  await waitForText('已传视频');
  expect(getUploads('REPAIR/user-owner')).toHaveLength(2);
});

test("uploading videos of a car that isn't authenticated opens the car authentication", async () => {
  vehicles.find(({ id }) => id === '1')!.car_auth = 'NO';
  // The status may arrive as a string. The claim check converts it with `Number` before comparing
  // it with 300.
  replaceInResponses('is_careye', '"status2":300', '"status2":"300"');
  const user = startApp('vtl-edit-video', {
    data: {
      token: dashcams[CLAIM_DASHCAM]!.binding!.token,
      type: 1,
      car_id: '1',
      carNum: '川A8Z66K',
      car_guid: 'car-1',
      car_pro: '',
    },
  });
  await screen.findAllByRole('button', { name: /^视频/ });
  // No clip is selected. The claim check runs before the clips are counted, so authentication is
  // still asked for first.
  await tap(user, '编辑视频', '上传');
  await answerDialogContaining('认证后才能上传', 0);
  await waitForText('车辆认证');
});
