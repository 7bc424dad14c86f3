import type { UserEvent } from '@testing-library/user-event';
import { fireEvent, screen, within } from '@testing-library/vue';
import { expect, vi } from 'vitest';
import { answerDialog, type Dialog, dialog, toast } from '@/engine/dialogs';
import { windows } from '@/engine/windows';

/** Names of the open windows, lowest first, with blanks between them. */
export const joinWindowNames = () => windows.map(({ name }) => name).join(' ');
/** Queries in the top window alone. */
export const getTopWindowQueries = () => within(document.getElementById(`window-${windows.at(-1)!.id}`)!);
/** Waits for a text in the top window; returns its last element. */
export const waitForText = (text: string | RegExp) =>
  vi.waitFor(() => getTopWindowQueries().getAllByText(text).at(-1)!);
/** Taps these texts in turn. */
export const tap = async (user: UserEvent, ...texts: (string | RegExp)[]) => {
  for (const text of texts) await user.click(await waitForText(text));
};
/** Taps these texts in turn, also in dialogs and pickers above the windows. */
export const tapOnScreen = async (user: UserEvent, ...texts: (string | RegExp)[]) => {
  for (const text of texts) await user.click((await screen.findAllByText(text)).at(-1)!);
};

/** Waits until all requests are answered, also those that follow. */
export async function waitForRequests() {
  const fetchMock = vi.mocked(fetch);
  let seenCount = -1;
  while (seenCount !== fetchMock.mock.calls.length) {
    seenCount = fetchMock.mock.calls.length;
    await Promise.allSettled(fetchMock.mock.results.map(({ value }) => value as Promise<unknown>));
    await new Promise(resolve => setTimeout(resolve, 5));
  }
}

/** Presses the last button with this name, once it is enabled. */
export async function pressButton(user: UserEvent, name: string | RegExp) {
  const button = (await screen.findAllByRole('button', { name })).at(-1)!;
  await vi.waitFor(() => expect(button).not.toHaveProperty('disabled', true));
  await user.click(button);
}

export const expectToast = (text: string) => vi.waitFor(() => expect(toast.value?.text).toBe(text));
/** Presses a button of the open dialog, by default the first, and returns the dialog's text. */
export async function pressDialogButton(button = 0) {
  const { text } = await vi.waitUntil(() => dialog.value);
  answerDialog(button);
  return text;
}
/** Waits for the dialog with this text, and presses a button. */
export async function answerDialogContaining(text: string, button = 0) {
  await vi.waitFor(() => expect(dialog.value?.text ?? dialog.value?.title).toContain(text));
  answerDialog(button);
}

/** Waits for a dialog of this kind, and presses a button, given by its number or label. Returns the dialog's text. */
export async function answerDialogOfKind(kind: Dialog['kind'], button: number | string) {
  const { text = '', buttons } = await vi.waitUntil(() => dialog.value?.kind === kind && dialog.value);
  const index = typeof button === 'number' ? button : buttons.indexOf(button);
  expect(index, `${String(button)} isn't one of ${buttons.join()}`).not.toBe(-1);
  answerDialog(index);
  return text;
}

/** Enters a payment password, by default that of the demo users. */
export const enterPassword = async (digits = '123456') =>
  fireEvent.update(await screen.findByLabelText('支付密码'), digits);

/** Replaces the text of the field with this placeholder. */
export async function fillIn(user: UserEvent, placeholder: string, text: string) {
  const field = await screen.findByPlaceholderText(placeholder);
  await user.clear(field);
  if (text) await user.type(field, text);
}

/** Logs in as the demo owner in the login window that is open. */
export async function logIn(user: UserEvent) {
  await user.type(await screen.findByPlaceholderText('手机号'), '13800000001');
  await tap(user, '密码登录');
  await user.type(await screen.findByPlaceholderText('密码'), '123456');
  await user.click(getTopWindowQueries().getByRole('button', { name: '登录' }));
}

/** Uploads a photo in the open file field. */
export async function uploadPhoto(user: UserEvent) {
  const field = await vi.waitUntil(() => document.querySelector<HTMLInputElement>('input[type=file]'));
  await user.upload(field, new File(['car'], 'a.jpg', { type: 'image/jpeg' }));
}

/** Draws one stroke of a signature. */
export async function drawStroke() {
  const board = await vi.waitUntil(() => document.querySelector('canvas'));
  await fireEvent.pointerDown(board, { pointerId: 1, buttons: 1, clientX: 20, clientY: 20 });
  await fireEvent.pointerUp(window, { pointerId: 1, clientX: 90, clientY: 60 });
}
