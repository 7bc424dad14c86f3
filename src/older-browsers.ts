import './older-browsers.css';

/** What the app calls and browsers of 2021 don't have yet. */
function fillIn(owner: object, functions: object) {
  for (const [name, value] of Object.entries(functions)) if (!(name in owner)) Object.defineProperty(owner, name, { value, writable: true, configurable: true });
}

function at(this: ArrayLike<unknown>, place: number) { return this[place < 0 ? this.length + place : place]; }
type Test = (entry: unknown, place: number, all: unknown[]) => unknown;
function changed(list: unknown[], change: (copy: unknown[]) => void) {
  const copy = [...list];
  change(copy);
  return copy;
}

fillIn(String.prototype, { at });
fillIn(Array.prototype, {
  at,
  findLastIndex(this: unknown[], test: Test) {
    let place = this.length - 1;
    while (place >= 0 && !test(this[place], place, this)) place--;
    return place;
  },
  findLast(this: unknown[], test: Test) { return this[this.findLastIndex(test)]; },
  toReversed(this: unknown[]) { return changed(this, copy => copy.reverse()); },
  toSorted(this: unknown[], compare?: (one: unknown, other: unknown) => number) { return changed(this, copy => copy.sort(compare)); },
  toSpliced(this: unknown[], ...change: [number, number, ...unknown[]]) { return changed(this, copy => copy.splice(...change)); },
  with(this: unknown[], place: number, entry: unknown) { return changed(this, copy => copy.splice(place, 1, entry)); },
});
fillIn(Object, { hasOwn: (owner: object, name: string) => Object.prototype.hasOwnProperty.call(owner, name) });
fillIn(AbortSignal, {
  timeout(ms: number) {
    const request = new AbortController();
    setTimeout(() => request.abort(), ms);
    return request.signal;
  },
});
