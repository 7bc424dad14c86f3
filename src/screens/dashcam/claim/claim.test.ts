import { screen } from '@testing-library/vue';
import type { UserEvent } from '@testing-library/user-event';
import { expect, test, vi } from 'vitest';
import { pressBack } from '@/engine/back';
import { dialog, progress, toast } from '@/engine/dialogs';
import { phone } from '@/engine/phone';
import { readAgain } from '@/widget/script/reading';
import { dashcams } from '../../../../standin/dashcams/world';
import { failNow } from '../../../../standin/failure';
import { planCar } from '../../../../standin/plan';
import { storage } from '../../../../standin/storage';
import { vehicles } from '../../../../standin/vehicles';
import { answerTo, changeAnswers, names, says, see, tap } from '../../../../tests/hand';
import { quiet } from '../../../../tests/pages';
import { startApp } from '../../../../tests/phone';

const [OWN, OTHER] = [0, 1];
const wifi = (place: number) => dashcams[place]!.wifi;
const uploads = (folder: string) => [...storage.keys()].filter(key => key.startsWith(`${folder}/`) && key.endsWith('.mp4')).map(key => key.slice(folder.length + 1));
async function give(user: UserEvent, caption: string) {
  await tap(user, caption);
  await user.upload(await vi.waitUntil(() => document.querySelector<HTMLInputElement>('input[type=file]')), new File(['video'], 'a.mp4', { type: 'video/mp4' }));
}
const openForm = async () => {
  storage.clear();
  const user = startApp('srb-mutual-aid-application');
  await tap(user, '请选择车辆', '川A8Z66K', '上传视频');
  return user;
};

test('a claim gets the clips that were picked from the phone\'s album, each in its place', async () => {
  const user = await openForm();
  await answerTo('请连接设备WiFi下载相关紧急视频', 0);
  await says('请连接设备wifi');
  // The cloud knows no car of this one.
  changeAnswers('Device/car', /\{"car_num":"(?!川A8Z66K).*?\}/g, 'null');
  phone.wifi = wifi(OTHER);
  await tap(user, '去下载紧急视频');
  await says('请连接该车辆的Vantrel设备wifi');
  phone.wifi = wifi(OWN);
  await tap(user, '去下载紧急视频', '紧急视频');
  await screen.findAllByRole('button', { name: /^视频/ });
  expect(names()).toMatch(/vtl-uplode-video vtl-album vtl-edit-video$/);
  for (let back = 0; back < 2; back++) pressBack();

  await give(user, '事故车内一分钟');
  await says('上传成功');
  await tap(user, '确认上传');
  await answerTo('请上传车外录像', 0);
  failNow({ kind: 'silent', path: '/storage/', times: 1 });
  await give(user, '事故车外1分钟');
  await says('上传失败');
  await give(user, '事故车外1分钟');
  await vi.waitFor(() => expect(uploads('PIC')).toHaveLength(2));
  await give(user, '事故车外1分钟');
  await vi.waitFor(() => expect(screen.getByAltText('事故车外1分钟').getAttribute('src')).toContain(uploads('PIC')[2]));
  const [inside, , outside] = uploads('PIC');
  await tap(user, '确认上传');
  await tap(user, '已传视频');
  const stills = [...document.querySelectorAll('.clip img')].map(image => image.getAttribute('src')!.split(/[/?]/)[3]);
  expect(stills).toEqual([outside, inside]);
});

test('two clips go straight from the dashcam to the claim that has led there', async () => {
  const user = await openForm();
  phone.wifi = wifi(OWN);
  await answerTo('请连接设备WiFi下载相关紧急视频', 0);
  failNow({ kind: 'refused', path: 'is_careye', times: 1 });
  await tap(user, '紧急视频');
  const tiles = await screen.findAllByRole('button', { name: /^视频/ });
  await tap(user, '上传');
  await answerTo('请点选中视频进行操作', 0);
  await tap(user, '编辑视频');
  await user.click(tiles[1]!);
  await tap(user, '上传');
  await answerTo('服务器繁忙', 0);
  await tap(user, '上传');
  await answerTo('请上传碰撞前后30s，共2个视频', 0);
  await user.click(tiles[0]!);
  // The dashcam has recorded over a third one.
  await user.click(tiles[2]!);
  dashcams[OWN]!.emergency = dashcams[OWN]!.emergency.filter(({ id }) => !tiles[2]!.querySelector('img')!.src.endsWith(`=${id}`));
  readAgain(['glmedia']);
  await vi.waitFor(() => expect(tiles[2]!.isConnected).toBe(false));
  failNow({ kind: 'silent', path: '/file/video', times: 1 });
  await tap(user, '上传');
  await answerTo('是否确定将视频上传', 0);
  await answerTo('上传失败请重新上传', 0);
  // A short break is nobody's business.
  failNow({ kind: 'cut', path: '/file/video' });
  await tap(user, '上传');
  await answerTo('是否确定将视频上传', 0);
  await answerTo('上传完成', 0);
  await see('已传视频');
  expect(names()).toBe('root srb-mutual-aid-application');
  expect(new Set(uploads('REPAIR/user-owner')).size).toBe(2);
});

/** Uploads that begin from now on end when they are told to. */
function holdUploads() {
  const usual = vi.mocked(fetch).getMockImplementation()!;
  const held: { signal: AbortSignal; end: () => void }[] = [];
  vi.mocked(fetch).mockImplementation(async (url, init) => {
    if (String(url).startsWith('/storage')) await new Promise<void>(end => held.push({ signal: init!.signal!, end }));
    return usual(url, init);
  });
  return held;
}

test.each([
  ['the album', async (user: UserEvent) => {
    await answerTo('请连接设备WiFi下载相关紧急视频', 1);
    await give(user, '事故车外1分钟');
  }],
  ['the dashcam', async (user: UserEvent) => {
    phone.wifi = wifi(OWN);
    await answerTo('请连接设备WiFi下载相关紧急视频', 0);
    await tap(user, '紧急视频', '编辑视频');
    for (const tile of (await screen.findAllByRole('button', { name: /^视频/ })).slice(0, 2)) await user.click(tile);
    await tap(user, '上传');
    await answerTo('是否确定将视频上传', 0);
  }],
])('a clip from %s is given up with its page, and no other claim gets it', async (_, begin) => {
  planCar('car-2')!.protectedSince = Date.now();
  vehicles.find(({ id }) => id === '2')!.car_auth = 'YES';
  const user = await openForm();
  const uploading = holdUploads();
  await begin(user);
  await vi.waitFor(() => expect(uploading).toHaveLength(1));
  expect(progress.shown).toBe(true);
  while (names() !== 'root srb-mutual-aid-application') pressBack();
  await vi.waitFor(() => expect(uploading[0]!.signal.aborted).toBe(true));
  expect(progress.shown).toBe(false);
  uploading[0]!.end();
  await tap(user, '川A8Z66K', '川AD39201');
  await see('川AD39201');
  await quiet();
  expect([progress.shown, toast.value, dialog.value, names()]).toEqual([false, undefined, undefined, 'root srb-mutual-aid-application']);
  await see('上传视频');
});

test('a claim that begins in the album asks for the position before anything is sent', async () => {
  phone.permissions.location = false;
  const user = startApp('vtl-edit-video', { data: { token: dashcams[OWN]!.bound!.token, type: 1, car_id: '1', carNum: '川A8Z66K', car_guid: 'car-1', car_pro: '' } });
  const upload = async () => {
    await tap(user, '上传');
    await answerTo('是否确定将视频上传', 0);
  };
  const tiles = await screen.findAllByRole('button', { name: /^视频/ });
  await tap(user, '编辑视频');
  for (const tile of tiles.slice(0, 2)) await user.click(tile);
  storage.clear();
  await upload();
  await answerTo('请在手机的“设置”里允许', 0);
  expect([uploads('REPAIR/user-owner'), names()]).toEqual([[], 'root vtl-edit-video']);
  phone.permissions.location = true;
  await upload();
  await answerTo('上传完成', 0);
  await see('已传视频');
  expect(uploads('REPAIR/user-owner')).toHaveLength(2);
});

test('a car that isn\'t authenticated yet is led there first', async () => {
  vehicles.find(({ id }) => id === '1')!.car_auth = 'NO';
  changeAnswers('is_careye', '"status2":300', '"status2":"300"');
  const user = startApp('vtl-edit-video', { data: { token: dashcams[OWN]!.bound!.token, type: 1, car_id: '1', carNum: '川A8Z66K', car_guid: 'car-1', car_pro: '' } });
  await screen.findAllByRole('button', { name: /^视频/ });
  await tap(user, '编辑视频', '上传');
  await answerTo('认证后才能上传', 0);
  await see('车辆认证');
});
