import { _showToast } from '@/widget/script/tk';

/** Some answers are a list and nothing besides. A refusal comes in its place, with a reason. */
export function listOrReason<Row>(reply: Row[] | undefined) {
  if (!reply || Array.isArray(reply)) return reply;
  const { msg } = reply as { msg?: string };
  if (msg) _showToast(msg);
  return [];
}
