import { within } from '@testing-library/vue';
import type { UserEvent } from '@testing-library/user-event';
import { expect, vi } from 'vitest';
import { answerDialog, dialog, toast } from '@/engine/dialogs';
import { windows } from '@/engine/windows';

/** For long walks through many windows, in which the same words stand again and again: only what the topmost window shows counts. */
export const names = () => windows.map(({ name }) => name).join(' ');
export const top = () => within(document.getElementById(`window-${windows.at(-1)!.id}`)!);
export const shows = (text: string | RegExp) => vi.waitFor(() => top().getByText(text));

/** Taps these, one after the other. */
export async function tap(user: UserEvent, ...labels: (string | RegExp)[]) {
  for (const label of labels) await user.click(await shows(label));
}
/** A toast says so. */
export const says = (text: string) => vi.waitFor(() => expect(toast.value?.text).toBe(text));
/** Takes a button of the dialog that says so. */
export async function answer(text: string, button: number) {
  await vi.waitFor(() => expect(dialog.value?.text ?? dialog.value?.title).toContain(text));
  answerDialog(button);
}
