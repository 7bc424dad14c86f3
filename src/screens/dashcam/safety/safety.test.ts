/*
 * Tests the emergency contacts, the parking photos and the retry after a failed load by operating
 * the pages as a user would. `setServerFailure` makes chosen requests fail, and calling it without
 * arguments ends the failure. Results are checked on the screen and also in the server's
 * `contacts`, the recorded requests or the captured downloads. The contact tests count on starting
 * with three contacts.
 */
import { screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { answerDialog, dialog } from '@/engine/dialogs';
import { contacts } from '../../../../standin/dashcams/contacts';
import { setServerFailure } from '../../../../standin/failure';
import { answerDialogContaining, joinWindowNames, expectToast, tap } from '../../../../tests/actions';
import { getRequests, replaceInResponses } from '../../../../tests/requests';
import { startApp } from '../../../../tests/start-app';

test('a fourth emergency contact can be added only after one has been deleted', async () => {
  const user = startApp('vtl-emergency-contact1');
  await screen.findByText('周敏');
  await tap(user, '新增联系人');
  await answerDialogContaining('仅可绑定三个联系人', 0);
  // The list is in a fixed order: the second button belongs to 周敏, the first to 林建国.
  await user.click(screen.getAllByText('删除联系人')[1]!);
  await answerDialogContaining('确定删除该紧急联系人？', 1);
  // Button 1 cancels, so nothing may have been deleted yet.
  expect(contacts).toHaveLength(3);
  await user.click(screen.getAllByText('删除联系人')[1]!);
  await answerDialogContaining('确定删除该紧急联系人？', 0);
  await vi.waitFor(() => expect(screen.queryByText('周敏')).toBeNull());
  await tap(user, '新增联系人');
  await user.type(await screen.findByPlaceholderText('请输入姓名'), '王芳');
  await tap(user, '女');
  await user.type(screen.getByPlaceholderText('请输入联系人电话号码'), '13800010021');
  await tap(user, '保存');
  // The error shows, and the input stays.
  await answerDialogContaining('该联系人已存在', 0);
  // Only the last digit is replaced, turning 13800010021 into 13800010022. This works only if the
  // form kept its input after the error.
  await user.type(screen.getByPlaceholderText('请输入联系人电话号码'), '{Backspace}2');
  await tap(user, '保存');
  await screen.findByText('13800010022');
  // Saving has closed the form's window and returned to the list.
  expect(joinWindowNames()).toBe('root vtl-emergency-contact1');
  expect(contacts.at(-1)).toMatchObject({ name: '王芳', sex: 2 });
});

// With `silent` the contact stays and the user sees an error, so the second round can delete the
// same one. With `lost` the deletion takes effect although its reply doesn't arrive, and the
// contact has to disappear without another attempt.
test('an emergency contact is deleted although the reply is lost', async () => {
  const user = startApp('vtl-emergency-contact1');
  for (const [kind, name] of [
    ['silent', '林建国'],
    ['lost', '林建国'],
  ] as const) {
    await screen.findByText(name);
    await user.click(screen.getAllByText('删除联系人')[0]!);
    // The failure is set only once the question is open. Loading the list uses the same path and
    // could otherwise use up the single failure meant for the deletion.
    await vi.waitUntil(() => dialog.value);
    setServerFailure({ kind, path: 'eyeEmergencyContact', times: 1 });
    await answerDialogContaining('确定删除该紧急联系人？', 0);
    if (kind === 'silent') await expectToast('网络故障,请稍后再试。');
  }
  await vi.waitFor(() => expect(screen.queryByText('林建国')).toBeNull());
  expect(contacts).toHaveLength(2);
});

// The last two numbers fail for different reasons: one has 11 digits but begins with 128, the
// other has only 10 digits.
test.each([
  ['', '13800010022', '请输入联系人姓名'],
  ['王芳', '', '请输入联系人电话号码'],
  ['王芳', '12800010022', '请输入正确号码'],
  ['王芳', '1380001002', '请输入正确号码'],
])('the contact form rejects the name "%s" with the number "%s"', async (name, mobile, text) => {
  const user = startApp('vtl-emergency-contact');
  const type = async (field: string, value: string) => {
    // An empty value leaves its field untouched.
    if (value) await user.type(await screen.findByPlaceholderText(field), value);
  };
  await type('请输入姓名', name);
  await type('请输入联系人电话号码', mobile);
  await tap(user, '保存');
  await answerDialogContaining(text, 0);
  // The rejected form must not have added a contact.
  expect(contacts).toHaveLength(3);
});

test('the user downloads both parking photos, and a dialog counts failed downloads', async () => {
  const saved: string[] = [];
  // Records the file name in place of a real download. It has to be a `function`, as an arrow
  // function would not receive the clicked link as `this`.
  vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(function (this: HTMLAnchorElement) {
    saved.push(this.download);
  });
  const user = startApp('vtl-recent-parking-photos');
  await screen.findByAltText('后置摄像头照片');
  await tap(user, '下载照片');
  // Waiting for both buttons makes sure that the question is open before `answerDialog` answers
  // it.
  await vi.waitFor(() => expect(dialog.value?.buttons).toEqual(['确定', '取消']));
  answerDialog(0);
  await answerDialogContaining('已交给浏览器下载', 0);
  expect(saved).toEqual([expect.stringMatching(/^\d{13}\.jpg$/), expect.stringMatching(/\.jpg$/)]);
  setServerFailure({ kind: 'silent', path: 'photo-front', times: 1 });
  await tap(user, '下载照片');
  await vi.waitFor(() => expect(dialog.value?.buttons).toEqual(['确定', '取消']));
  answerDialog(0);
  await answerDialogContaining('1个文件下载失败', 1);
  // Two files from the first download and one from the second, whose front photo failed.
  expect(saved).toHaveLength(3);
});

test("a missing parking photo of one camera doesn't move the photo of the other", async () => {
  // The inserted null moves the front photo to the second place, which belongs to the rear camera.
  // The page must go by position and leave the front image out, not close the gap.
  replaceInResponses('Device/lastParking', '"resources_list":[', '"resources_list":[null,');
  startApp('vtl-recent-parking-photos');
  expect((await screen.findByAltText('后置摄像头照片')).getAttribute('src')).toContain('photo-front');
  expect(screen.queryByAltText('前置摄像头照片')).toBeNull();
});

test.each([
  ['vtl-recent-parking-photos', { data: { eye_device_id: '' } }, () => screen.findByAltText('后置摄像头照片')],
  ['vtl-etc', {}, () => screen.findAllByText(/高速扣费/)],
] as const)('%s offers a retry when the list of dashcams gets no response', async (page, overrides, content) => {
  // Without `times` the failure lasts until it is cleared below, so repeated requests can't
  // succeed early.
  setServerFailure({ kind: 'silent', path: 'user/device' });
  const user = startApp(page, overrides);
  await screen.findByText('加载失败，点击重试');
  setServerFailure();
  await tap(user, '加载失败，点击重试');
  await content();
});

// The first confirmed tap ends in a network error. The second has to fetch the list, download the
// photos and also fill the page, without the retry text being tapped.
test('a tap on "下载照片" also loads a missing list of dashcams', async () => {
  setServerFailure({ kind: 'silent', path: 'user/device' });
  const user = startApp('vtl-recent-parking-photos', { data: { eye_device_id: '' } });
  await screen.findByText('加载失败，点击重试');
  await tap(user, '下载照片');
  await answerDialogContaining('下载照片', 0);
  await expectToast('网络故障,请稍后再试。');
  setServerFailure();
  await tap(user, '下载照片');
  await answerDialogContaining('下载照片', 0);
  await answerDialogContaining('已交给浏览器下载', 0);
  await screen.findByAltText('后置摄像头照片');
});

test.each([
  ['a car that was never parked', 'owner', 'eye-2', 1],
  ['a user without a dashcam', 'newcomer', '', 0],
] as const)('%s has no parking photos', async (_, as, eye_device_id, requestsPerLoad) => {
  const user = startApp('vtl-recent-parking-photos', { as, data: { eye_device_id } });
  await vi.waitFor(() => expect(screen.getAllByText('暂无照片')).toHaveLength(2));
  await tap(user, '下载照片');
  await answerDialogContaining('下载照片', 0);
  await expectToast('暂无停车照片');
  // Opening the page and tapping the download each count as one load. That makes 2 requests for
  // the car that was never parked, and 0 for the user without a dashcam, where there is nothing to
  // ask about.
  expect(getRequests('lastParking')).toHaveLength(requestsPerLoad * 2);
});
