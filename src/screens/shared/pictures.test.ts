import { readFileSync } from 'node:fs';
import { render, screen } from '@testing-library/vue';
import { beforeEach, expect, test, vi } from 'vitest';
import { defineComponent, h } from 'vue';
import AppScreen from '@/engine/AppScreen.vue';
import { answerDialog, dialog } from '@/engine/dialogs';
import { createFileUrl } from '@/engine/files';
import { phone } from '@/engine/phone';
import { store } from '@/engine/store';
import { openWin, callPage, closeWin, resetWindows, windows } from '@/engine/windows';
import { pages } from '@/screens/pages';
import { usePicturePicker, useUploader } from '@/widget/script/uploads';
import { countPhotos, joinPhotoPaths } from '@/widget/script/photo-slots';
import { toPageName } from '@/widget/script/win';
import { setServerFailure } from '../../../standin/failure';
import { uploadedFiles } from '../../../standin/storage';
import { answerDialogContaining, pressDialogButton } from '../../../tests/actions';
import { getRequests } from '../../../tests/requests';

let form: ReturnType<typeof usePicturePicker> & ReturnType<typeof useUploader>;
const formPage = defineComponent({
  setup() {
    form = { ...usePicturePicker(), ...useUploader() };
    return () => h('p', '表单');
  },
});

beforeEach(async () => {
  uploadedFiles.clear();
  phone.permissions.camera = true;
  store.set('user_token', 'token-owner');
  resetWindows({ ...pages, form: async () => ({ default: formPage }) });
  openWin({ name: 'root', page: toPageName('form') });
  render(AppScreen);
  await screen.findByText('表单');
});

/** Picks a file, or cancels the dialog. */
async function pickFile(content?: string) {
  const field = await vi.waitUntil(() => document.querySelector<HTMLInputElement>('input[type=file]'));
  if (content) Object.defineProperty(field, 'files', { value: [new File([content], 'a.jpg', { type: 'image/jpeg' })] });
  field.dispatchEvent(new Event(content ? 'change' : 'cancel'));
}
const getUploads = () =>
  [...uploadedFiles].map(([key, { fileDescriptor }]) => [key.split('/')[0], readFileSync(fileDescriptor, 'utf8')]);

test('a picked picture gets a new name at each upload', async () => {
  const taken = form.pickPicture();
  await pressDialogButton(1);
  await pickFile('front');
  const picture = (await taken)!;
  const names = [await form.uploadPicture(picture, 'card'), await form.uploadPicture(picture, 'card')];
  expect(getUploads()).toEqual([
    ['card', 'front'],
    ['card', 'front'],
  ]);
  expect(new Set(names).size).toBe(2);
  expect(names[0]).toMatch(/^[\da-f]{32}\.jpg$/);
});

test("a failed upload shows an error, and pictures already sent aren't uploaded again", async () => {
  const taken = form.pickPicture();
  await pressDialogButton(0);
  await pickFile('licence');
  const file = (await taken)!;
  setServerFailure({ kind: 'silent', path: 'storage' });
  const failed = form.uploadPicture(file, 'card');
  await answerDialogContaining('图片上传失败', 1);
  expect(await failed).toBeUndefined();
  setServerFailure();
  const names = await form.newOssUpload({ imgUrl: file }, 'card');
  uploadedFiles.clear();
  expect(names?.imgUrl).toMatch(/\.jpg$/);
  expect(await form.newOssUpload({ imgUrl: file }, 'card')).toEqual(names);
  expect(getUploads()).toEqual([]);
});

test('a form whose photos are refused, as the login has lapsed, offers a new login', async () => {
  store.set('userGuid', 'user-owner');
  store.set('user_token', 'lapsed');
  const photo = createFileUrl(new Blob(['front']));
  expect(await form.newOssUpload({ front: photo, back: photo }, 'card')).toBeUndefined();
  expect(await pressDialogButton(1)).toBe('登录已过期，请重新登录');
  expect(dialog.value).toBeUndefined();
});

test('an upload is repeated under the same name when the connection breaks for a moment', async () => {
  setServerFailure({ kind: 'cut', path: 'storage' });
  const name = await form.uploadPicture(new Blob(['front'], { type: 'image/jpeg' }), 'card');
  expect([...uploadedFiles.keys()]).toEqual([`card/${name}`]);
});

test('two pictures that are cropped at the same time return to their own places', async () => {
  const results: (string | undefined)[] = [];
  const seen: object[] = [];
  const take = async (index: number, content: string) => {
    const taken = form.pickPicture({ clip: 'SFZ' }).then(path => {
      results[index] = path;
    });
    await pressDialogButton(0);
    await pickFile(content);
    const clip = await vi.waitUntil(() => windows.find(win => win.name === 'clip' && !seen.includes(win)));
    seen.push(clip);
    return { taken, id: (clip.param as { data: { id: number } }).data.id };
  };
  const one = await take(0, 'one');
  const other = await take(1, 'other');
  callPage('root', '', '_callbackClip', 'cut-other', other.id);
  callPage('root', '', '_callbackClip', 'cut-one', one.id);
  await Promise.all([one.taken, other.taken]);
  expect(results).toEqual(['cut-one', 'cut-other']);
});

test('a tap on "确定" before the picture has loaded crops it once it has loaded', async () => {
  const taken = form.pickPicture({ clip: 'SFZ' });
  await pressDialogButton(0);
  await pickFile('licence');
  (await screen.findByText('确定')).click();
  const picture = await vi.waitUntil(() => document.querySelector('.clip img'));
  picture.dispatchEvent(new Event('load'));
  expect(await taken).toBeTruthy();
});

test("a picture that can't be shown is reported once, also if the app loads it again", async () => {
  const taken = form.pickPicture({ clip: 'SFZ' });
  await pressDialogButton(0);
  await pickFile('licence');
  const picture = await vi.waitUntil(() => document.querySelector('.clip img'));
  for (let i = 0; i < 2; i++) picture.dispatchEvent(new Event('error'));
  await answerDialogContaining('读取图片失败');
  expect(await taken).toBeUndefined();
  expect(dialog.value).toBeUndefined();
});

test('no picture is returned when the user cancels the choice', async () => {
  const taken = form.pickPicture();
  await pressDialogButton(-1);
  expect(await taken).toBeUndefined();
  const picked = form.pickPicture();
  await pressDialogButton(1);
  await pickFile();
  expect(await picked).toBeUndefined();
});

test('a user who refused the camera is told how to allow it, and can still use the album', async () => {
  phone.permissions.camera = false;
  const refused = form.pickPicture();
  await pressDialogButton(1);
  await pressDialogButton(0);
  expect(await refused).toBeUndefined();
  await screen.findByText('请在手机的“设置”里允许“Mirelo养车”使用相机。');
  await pressDialogButton(0);
  const picked = form.pickPicture();
  await pressDialogButton(1);
  await pickFile('from the album');
  expect(await picked).toBeDefined();
});

test('a photo that needs a position can be sent again once the location is allowed', async () => {
  // iPhones don't tell that the user has refused it.
  phone.permissions.location = true;
  const { position } = phone;
  phone.position = 'none';
  const uploaded = form.albumorcamera({ from: 'album', folder: 'REPAIR/car-1', slot: 3, watermark: true });
  await pickFile('scene');
  expect(await vi.waitUntil(() => dialog.value)).toMatchObject({
    text: expect.stringContaining('请在手机的“设置”里允许') as string,
    buttons: ['重试', '取消'],
  });
  phone.position = position;
  answerDialog(0);
  const name = await uploaded;
  expect(name).toMatch(/^\d{25}3\.jpg$/);
  expect([...uploadedFiles.keys()]).toEqual([`REPAIR/car-1/${name}`]);
  await screen.findByText('上传成功');
});

test.each(['silent', 'lost'] as const)('a photo whose upload seems to have failed is sent again (%s)', async kind => {
  setServerFailure({ kind, path: 'storage', times: 1 });
  const uploaded = form.albumorcamera({ from: 'album', folder: 'REPAIR/car-1', slot: 3 });
  await pickFile('scene');
  await answerDialogContaining('图片上传失败', 0);
  expect(await uploaded).toMatch(/3\.jpg$/);
  expect(getUploads()).toEqual([['REPAIR', 'scene']]);
});

test('a photo of an accident is saved once, with its place', async () => {
  const saved = vi.spyOn(HTMLAnchorElement.prototype, 'click');
  const uploaded = form.albumorcamera({ from: 'camera', folder: 'REPAIR/car-1', slot: 3, watermark: true });
  await pickFile('scene');
  await uploaded;
  expect(saved).toHaveBeenCalledTimes(1);
});

test('a photo of an accident is saved if the user leaves while its place is looked up', async () => {
  const firstForm = form;
  openWin({ name: 'claim', page: toPageName('form') });
  await vi.waitUntil(() => form !== firstForm);
  const saved = vi.spyOn(HTMLAnchorElement.prototype, 'click');
  setServerFailure({ kind: 'slow', path: 'regeo' });
  void form.albumorcamera({ from: 'camera', folder: 'REPAIR/car-1', slot: 3, watermark: true });
  await pickFile('scene');
  await vi.waitUntil(() => getRequests('regeo').length > 0);
  expect(saved).not.toHaveBeenCalled();
  closeWin('claim');
  await vi.waitFor(() => expect(saved).toHaveBeenCalledTimes(1));
});

test('a photo of an accident is sent although the map service gives no address', async () => {
  setServerFailure({ kind: 'silent', path: 'regeo' });
  const uploaded = form.albumorcamera({ from: 'album', folder: 'REPAIR/car-1', slot: 3, watermark: true });
  await pickFile('scene');
  expect(await uploaded).toBeDefined();
});

test.each([
  ['that is too large for the host', 301 * 1024 * 1024, '300MB'],
  ['without content', 0, '无法读取这个视频'],
])('a video %s is refused before its upload', async (_, size, reason) => {
  const uploaded = form.uploadVideo('PIC');
  const field = await vi.waitUntil(() => document.querySelector<HTMLInputElement>('input[type=file]'));
  const video = new File(['film'], 'a.mp4', { type: 'video/mp4' });
  Object.defineProperty(video, 'size', { value: size });
  Object.defineProperty(field, 'files', { value: [video] });
  field.dispatchEvent(new Event('change'));
  expect(await pressDialogButton()).toContain(reason);
  expect(await uploaded).toBeUndefined();
  expect(getUploads()).toEqual([]);
});

test('the filled places for pictures are counted and listed in order', () => {
  const slots = [undefined, 'b.jpg', '', undefined, 'e.jpg'];
  expect([countPhotos(slots), joinPhotoPaths(slots, 'user-1'), joinPhotoPaths([], 'user-1')]).toEqual([
    2,
    'user-1/b.jpg,user-1/e.jpg',
    '',
  ]);
});
