import { expect, test, vi } from 'vitest';
import { answerDialog, dialog, showAlert } from '@/engine/dialogs';
import { useSubmit } from './submit';

test('a button turns while it sends, not while the user reads the answer, and takes no second tap', async () => {
  let reply = () => {};
  const action = vi.fn(async () => {
    await new Promise<void>(resolve => {
      reply = resolve;
    });
    await showAlert('已提交');
  });
  const { isSubmitting, submit } = useSubmit(action);
  const submission = submit();
  expect(isSubmitting.value).toBe(true);
  reply();
  await vi.waitUntil(() => dialog.value);
  expect(isSubmitting.value).toBe(false);
  await submit();
  expect(action).toHaveBeenCalledOnce();
  answerDialog(0);
  await submission;
  void submit();
  expect(action).toHaveBeenCalledTimes(2);
});
