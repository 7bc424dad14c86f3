import { expect, test, vi } from 'vitest';
import { showToast, toast } from './dialogs';

test('a toast still disappears after the clock was set back', async () => {
  showToast('网络不可用');
  vi.setSystemTime(Date.now() - 86_400_000);
  showToast('网络已恢复', 'bottom', 100);
  await vi.waitFor(() => expect(toast.value?.text).toBe('网络已恢复'), 2000);
  await vi.waitFor(() => expect(toast.value).toBeUndefined(), 2000);
});
