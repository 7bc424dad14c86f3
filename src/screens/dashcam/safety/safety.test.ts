import { screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { answerDialog, dialog } from '@/engine/dialogs';
import { contacts } from '../../../../standin/dashcams/contacts';
import { failNow } from '../../../../standin/failure';
import { answerTo, changeAnswers, names, says, tap } from '../../../../tests/hand';
import { startApp } from '../../../../tests/phone';

test('there is room for a fourth contact only after one was deleted', async () => {
  const user = startApp('vtl-emergency-contact1');
  await screen.findByText('周敏');
  await tap(user, '新增联系人');
  await answerTo('仅可绑定三个联系人', 0);
  await user.click(screen.getAllByText('删除联系人')[1]!);
  await answerTo('确定删除该紧急联系人？', 1);
  expect(contacts).toHaveLength(3);
  await user.click(screen.getAllByText('删除联系人')[1]!);
  await answerTo('确定删除该紧急联系人？', 0);
  await vi.waitFor(() => expect(screen.queryByText('周敏')).toBeNull());
  await tap(user, '新增联系人');
  await user.type(await screen.findByPlaceholderText('请输入姓名'), '王芳');
  await tap(user, '女');
  await user.type(screen.getByPlaceholderText('请输入联系人电话号码'), '13800010021');
  await tap(user, '保存');
  // The cloud's reason; what was typed stays.
  await answerTo('该联系人已存在', 0);
  await user.type(screen.getByPlaceholderText('请输入联系人电话号码'), '{Backspace}2');
  await tap(user, '保存');
  await screen.findByText('13800010022');
  expect(names()).toBe('root vtl-emergency-contact1');
  expect(contacts.at(-1)).toMatchObject({ name: '王芳', sex: 2 });
});

test('a contact whose deletion got no answer is found to be gone; one that is still there is told', async () => {
  const user = startApp('vtl-emergency-contact1');
  vi.spyOn(console, 'error').mockImplementation(() => {});
  for (const [kind, name] of [['silent', '林建国'], ['lost', '林建国']] as const) {
    await screen.findByText(name);
    await user.click(screen.getAllByText('删除联系人')[0]!);
    await vi.waitUntil(() => dialog.value);
    failNow({ kind, path: 'eyeEmergencyContact', times: 1 });
    await answerTo('确定删除该紧急联系人？', 0);
    if (kind === 'silent') await says('网络故障,请稍后再试。');
  }
  await vi.waitFor(() => expect(screen.queryByText('林建国')).toBeNull());
  expect(contacts).toHaveLength(2);
});

test.each([
  ['', '13800010022', '请输入联系人姓名'],
  ['王芳', '', '请输入联系人电话号码'],
  ['王芳', '12800010022', '请输入正确号码'],
  ['王芳', '1380001002', '请输入正确号码'],
])('the contact "%s" with number "%s" isn\'t sent', async (name, mobile, text) => {
  const user = startApp('vtl-emergency-contact');
  const type = async (field: string, value: string) => { if (value) await user.type(await screen.findByPlaceholderText(field), value); };
  await type('请输入姓名', name);
  await type('请输入联系人电话号码', mobile);
  await tap(user, '保存');
  await answerTo(text, 0);
  expect(contacts).toHaveLength(3);
});

test('both parking photos are saved; one that fails is counted', async () => {
  const saved: string[] = [];
  vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(function (this: HTMLAnchorElement) { saved.push(this.download); });
  const user = startApp('vtl-recent-parking-photos');
  await screen.findByAltText('后置摄像头照片');
  await tap(user, '下载照片');
  await vi.waitFor(() => expect(dialog.value?.buttons).toEqual(['确定', '取消']));
  answerDialog(0);
  await answerTo('下载完成', 0);
  expect(saved).toEqual([expect.stringMatching(/^\d{13}\.jpg$/), expect.stringMatching(/\.jpg$/)]);
  failNow({ kind: 'silent', path: 'photo-front', times: 1 });
  await tap(user, '下载照片');
  await vi.waitFor(() => expect(dialog.value?.buttons).toEqual(['确定', '取消']));
  answerDialog(0);
  await answerTo('下载完成，1个文件下载失败', 0);
  expect(saved).toHaveLength(3);
});

test('a photo that one camera lacks leaves the other its own place', async () => {
  changeAnswers('Device/lastParking', '"resources_list":[', '"resources_list":[null,');
  startApp('vtl-recent-parking-photos');
  expect((await screen.findByAltText('后置摄像头照片')).getAttribute('src')).toContain('photo-front');
  expect(screen.queryByAltText('前置摄像头照片')).toBeNull();
});

test.each([
  ['vtl-recent-parking-photos', { data: { eye_device_id: '' } }, () => screen.findByAltText('后置摄像头照片')],
  ['vtl-etc', {}, () => screen.findAllByText(/高速扣费/)],
] as const)('%s asks again for the dashcams when they didn\'t come', async (page, given, content) => {
  failNow({ kind: 'silent', path: 'user/device' });
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const user = startApp(page, given);
  await screen.findByText('没有加载出来，点击重试');
  failNow();
  await tap(user, '没有加载出来，点击重试');
  await content();
});

test('"下载照片" asks for the dashcams too', async () => {
  failNow({ kind: 'silent', path: 'user/device' });
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const user = startApp('vtl-recent-parking-photos', { data: { eye_device_id: '' } });
  await screen.findByText('没有加载出来，点击重试');
  await tap(user, '下载照片');
  await answerTo('下载照片', 0);
  await says('网络故障,请稍后再试。');
  failNow();
  await tap(user, '下载照片');
  await answerTo('下载照片', 0);
  await answerTo('下载完成', 0);
  await screen.findByAltText('后置摄像头照片');
});

test.each([
  ['a car that never was parked', 'owner', 'eye-2', 1],
  ['somebody without a dashcam', 'newcomer', '', 0],
] as const)('%s has no photos', async (_, as, eye_device_id, asked) => {
  const user = startApp('vtl-recent-parking-photos', { as, data: { eye_device_id } });
  await vi.waitFor(() => expect(screen.getAllByText('暂无照片')).toHaveLength(2));
  await tap(user, '下载照片');
  await answerTo('下载照片', 0);
  await says('暂无停车照片');
  expect(vi.mocked(fetch).mock.calls.filter(([url]) => String(url).includes('lastParking'))).toHaveLength(asked * 2);
});
