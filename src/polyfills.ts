import './polyfills.css';

/** Adds functions that browsers of 2021 lack. */
function addMissing(owner: object, functions: object) {
  for (const [name, value] of Object.entries(functions))
    if (!(name in owner)) Object.defineProperty(owner, name, { value, writable: true, configurable: true });
}

function at(this: ArrayLike<unknown>, index: number) {
  return this[index < 0 ? this.length + index : index];
}
type Test = (entry: unknown, index: number, all: unknown[]) => unknown;
function copyAndChange(list: unknown[], change: (copy: unknown[]) => void) {
  const copy = [...list];
  change(copy);
  return copy;
}

addMissing(String.prototype, { at });
addMissing(Array.prototype, {
  at,
  findLastIndex(this: unknown[], test: Test) {
    let index = this.length - 1;
    while (index >= 0 && !test(this[index], index, this)) index--;
    return index;
  },
  findLast(this: unknown[], test: Test) {
    return this[this.findLastIndex(test)];
  },
  toReversed(this: unknown[]) {
    return copyAndChange(this, copy => copy.reverse());
  },
  toSorted(this: unknown[], compare?: (one: unknown, other: unknown) => number) {
    return copyAndChange(this, copy => copy.sort(compare));
  },
  toSpliced(this: unknown[], ...args: [number, number, ...unknown[]]) {
    return copyAndChange(this, copy => copy.splice(...args));
  },
  with(this: unknown[], index: number, entry: unknown) {
    return copyAndChange(this, copy => copy.splice(index, 1, entry));
  },
});
addMissing(Object, { hasOwn: (owner: object, name: string) => Object.prototype.hasOwnProperty.call(owner, name) });
addMissing(AbortSignal, {
  timeout(ms: number) {
    const controller = new AbortController();
    setTimeout(() => controller.abort(), ms);
    return controller.signal;
  },
});
