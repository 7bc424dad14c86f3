/** Result code fields, named differently by each server. */
export const RESULT_FIELDS = ['status', 'code', 'error_code', 'errorCode'] as const;

/** Success is 200, 0 from some servers, or no result code at all. */
export function hasErrorStatus(reply: unknown) {
  const { status, code, error_code, errorCode } = reply as Record<string, unknown>;
  return ![0, 200].includes(Number(status ?? code ?? error_code ?? errorCode ?? 0));
}
