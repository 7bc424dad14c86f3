import { AGAIN_AFTER, AGAIN_MS } from './host-headers';

/**
 * A line that breaks for a moment is nobody's business: the same goes out again, and the host, which knows it, gives the answer that was lost.
 * Each time `send` gets the headers that tell the host since when it may know it. `first` is when it went out before, if it has.
 */
export async function overBreaks<Result>(send: (again: Record<string, string>) => Promise<Result>, hasBroken: (result: Result) => boolean, first?: number) {
  const began = first ?? Date.now();
  const again = () => ({ [AGAIN_AFTER]: String(Date.now() - began) });
  let result = await send(first ? again() : {});
  for (const pause of AGAIN_MS) {
    if (!hasBroken(result)) break;
    await new Promise(resolve => { setTimeout(resolve, pause); });
    result = await send(again());
  }
  return result;
}
