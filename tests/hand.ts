import type { UserEvent } from '@testing-library/user-event';
import { fireEvent, screen, within } from '@testing-library/vue';
import { expect, vi } from 'vitest';
import { answerDialog, dialog, toast } from '@/engine/dialogs';
import { windows } from '@/engine/windows';

/** The windows on screen, the lowest first. */
export const names = () => windows.map(({ name }) => name).join(' ');
/** The window on top; those below it keep their texts. */
export const top = () => within(document.getElementById(`window-${windows.at(-1)!.id}`)!);
/** The last place on the window on top that says this, as soon as it does. */
export const see = (text: string | RegExp) => vi.waitFor(() => top().getAllByText(text).at(-1)!);
/** Taps these, one after the other. */
export const tap = async (user: UserEvent, ...labels: (string | RegExp)[]) => { for (const label of labels) await user.click(await see(label)); };

/** A toast says so. */
export const says = (text: string) => vi.waitFor(() => expect(toast.value?.text).toBe(text));
/** Presses a button of the dialog that shows, the first unless told otherwise, and gives its text. */
export async function answer(button = 0) {
  const { text } = await vi.waitUntil(() => dialog.value);
  answerDialog(button);
  return text;
}
/** Presses a button of the dialog that says so, as soon as that one shows. */
export async function answerTo(text: string, button = 0) {
  await vi.waitFor(() => expect(dialog.value?.text ?? dialog.value?.title).toContain(text));
  answerDialog(button);
}

/** From now on the answers of this path say one thing in place of another. */
export function changeAnswers(path: string, was: string | RegExp, now: string) {
  const answered = vi.mocked(fetch).getMockImplementation()!;
  vi.mocked(fetch).mockImplementation(async (url, sent) => {
    const answer = await answered(url, sent);
    return String(url).includes(path) ? new Response((await answer.text()).replaceAll(was, now), answer) : answer;
  });
}

/** The pay password of the demo accounts. */
export const enterPassword = async () => fireEvent.update(await screen.findByLabelText('支付密码'), '123456');

/** A guest whom the login window asks turns out to be the owner of the dashcams. */
export async function logIn(user: UserEvent) {
  await user.type(await screen.findByPlaceholderText('手机号'), '13800000001');
  await tap(user, '密码登录');
  await user.type(await screen.findByPlaceholderText('密码'), '123456');
  await user.click(top().getByRole('button', { name: '登录' }));
}

/** The person takes or picks a photo in the field that has opened. */
export async function givePhoto(user: UserEvent) {
  const field = await vi.waitUntil(() => document.querySelector<HTMLInputElement>('input[type=file]'));
  await user.upload(field, new File(['car'], 'a.jpg', { type: 'image/jpeg' }));
}
