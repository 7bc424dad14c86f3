/** Each server has a name of its own for how it went, and partners that our servers pass on say 0 in place of 200. */
export function isRefusal(reply: unknown) {
  const { status, code, error_code, errorCode } = reply as Record<string, unknown>;
  return ![0, 200].includes(Number(status ?? code ?? error_code ?? errorCode ?? 0));
}
