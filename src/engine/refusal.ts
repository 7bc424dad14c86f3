/** How it went. Each server has a name of its own for it. */
export const OUTCOMES = ['status', 'code', 'error_code', 'errorCode'] as const;

/** Partners that our servers pass on say 0 in place of 200. Where nothing says how it went, it went well. */
export function isRefusal(reply: unknown) {
  const { status, code, error_code, errorCode } = reply as Record<string, unknown>;
  return ![0, 200].includes(Number(status ?? code ?? error_code ?? errorCode ?? 0));
}
