import { readFileSync } from 'node:fs';
import { render, screen } from '@testing-library/vue';
import { beforeEach, expect, test, vi } from 'vitest';
import { defineComponent, h } from 'vue';
import { answerDialog, dialog } from '@/engine/dialogs';
import { keepFile } from '@/engine/files';
import { phone } from '@/engine/phone';
import { store } from '@/engine/store';
import { openWin, run, startWindows, windows } from '@/engine/windows';
import WindowStack from '@/engine/WindowStack.vue';
import { pages } from '@/screens/pages';
import { usePictures, useUploads } from '@/widget/script/module';
import { photonums, photonumstr } from '@/widget/script/slots';
import { pageNamed } from '@/widget/script/win';
import { failNow } from '../../../standin/failure';
import { storage } from '../../../standin/storage';

let form: ReturnType<typeof usePictures> & ReturnType<typeof useUploads>;
const formPage = defineComponent({ setup() { form = { ...usePictures(), ...useUploads() }; return () => h('p', '表单'); } });

beforeEach(async () => {
  storage.clear();
  phone.permissions.camera = true;
  store.set('user_token', 'token-owner');
  startWindows({ ...pages, form: async () => ({ default: formPage }) });
  openWin({ name: 'root', page: pageNamed('form') });
  render(WindowStack);
  await screen.findByText('表单');
});

/** The person picks this file, or gives up. */
async function pick(content?: string) {
  const field = await vi.waitUntil(() => document.querySelector<HTMLInputElement>('input[type=file]'));
  if (content) Object.defineProperty(field, 'files', { value: [new File([content], 'a.jpg', { type: 'image/jpeg' })] });
  field.dispatchEvent(new Event(content ? 'change' : 'cancel'));
}
const choose = async (button: number) => { await vi.waitUntil(() => dialog.value); answerDialog(button); };
const contents = () => [...storage].map(([key, { file }]) => [key.split('/')[0], readFileSync(file, 'utf8')]);

test('pictures go up one after the other, each batch anew, under names of their own', async () => {
  const files: string[] = [];
  for (const content of ['front', 'back']) {
    const taken = form.uploadImg();
    await choose(1);
    await pick(content);
    files.push((await taken)!);
  }
  const first = await form.ossUpload(files, 'card');
  const second = await form.ossUpload(files, 'card');
  expect(contents()).toEqual([['card', 'front'], ['card', 'back'], ['card', 'front'], ['card', 'back']]);
  expect(new Set([...first!, ...second!]).size).toBe(4);
  expect(first![0]).toMatch(/^[\da-f]{32}\.jpg$/);
});

test('a failed upload says so, frees the page, and only what is missing is sent again', async () => {
  const taken = form.uploadImg();
  await choose(0);
  await pick('licence');
  const file = (await taken)!;
  failNow({ kind: 'silent', path: 'storage' });
  expect(await form.ossUpload([file], 'card')).toBeUndefined();
  await screen.findByText('图片上传失败。');
  failNow();
  const sent = new Map([[file, 'known.jpg']]);
  expect(await form.newOssUpload({ imgUrl: file }, 'card', sent)).toEqual({ imgUrl: 'known.jpg' });
  expect(contents()).toEqual([]);
});

test('a picture whose line breaks for a moment arrives once all the same', async () => {
  failNow({ kind: 'cut', path: 'storage' });
  const [name] = (await form.ossUpload([keepFile(new Blob(['front'], { type: 'image/jpeg' }))], 'card'))!;
  expect([...storage.keys()]).toEqual([`card/${name}`]);
});

test('two pictures that are cut at the same time each come back to their own place', async () => {
  const places: (string | undefined)[] = [], seen: object[] = [];
  const take = async (place: number, content: string) => {
    const taken = form.uploadImg({ clip: 'SFZ' }).then(path => { places[place] = path; });
    await choose(0);
    await pick(content);
    const clip = await vi.waitUntil(() => windows.find(win => win.name === 'clip' && !seen.includes(win)));
    seen.push(clip);
    return { taken, id: (clip.param as { data: { id: number } }).data.id };
  };
  const one = await take(0, 'one');
  const other = await take(1, 'other');
  run('root', '', '_callbackClip', 'cut-other', other.id);
  run('root', '', '_callbackClip', 'cut-one', one.id);
  await Promise.all([one.taken, other.taken]);
  expect(places).toEqual(['cut-one', 'cut-other']);
});

test('"确定" before the picture is on screen cuts it as soon as it is', async () => {
  const taken = form.uploadImg({ clip: 'SFZ' });
  await choose(0);
  await pick('licence');
  (await screen.findByText('确定')).click();
  const picture = await vi.waitUntil(() => document.querySelector('.clip img'));
  picture.dispatchEvent(new Event('load'));
  expect(await taken).toBeTruthy();
});

test('giving up at any point leaves everything as it was', async () => {
  const taken = form.uploadImg();
  await choose(-1);
  expect(await taken).toBeUndefined();
  const picked = form.uploadImg();
  await choose(1);
  await pick();
  expect(await picked).toBeUndefined();
});

test('who refused the camera hears where to allow it, and still has the album', async () => {
  phone.permissions.camera = false;
  const refused = form.uploadImg();
  await choose(1);
  await choose(0);
  expect(await refused).toBeUndefined();
  await screen.findByText('请在手机的“设置”里允许“Mirelo养车”使用相机。');
  await choose(0);
  const picked = form.uploadImg();
  await choose(1);
  await pick('from the album');
  expect(await picked).toBeDefined();
});

test('a photo whose place is unknown is kept for another try, once the phone may tell it', async () => {
  phone.permissions.location = false;
  const uploaded = form.albumorcamera({ from: 'album', folder: 'REPAIR/car-1', slot: 3, watermark: true });
  await pick('scene');
  expect(await vi.waitUntil(() => dialog.value)).toMatchObject({ text: expect.stringContaining('请在手机的“设置”里允许') as string, buttons: ['重试', '取消'] });
  phone.permissions.location = true;
  answerDialog(0);
  const { name } = (await uploaded)!;
  expect(name).toMatch(/^\d{13}3\.jpg$/);
  expect([...storage.keys()]).toEqual([`REPAIR/car-1/${name}`]);
  await screen.findByText('上传成功');
});

test('the places that hold a picture are counted and named in order', () => {
  const slots = [undefined, 'b.jpg', '', undefined, 'e.jpg'];
  expect([photonums(slots), photonums(slots, 4), photonumstr(slots, 'user-1'), photonumstr([], 'user-1')]).toEqual([2, 1, 'user-1/b.jpg,user-1/e.jpg', '']);
});
