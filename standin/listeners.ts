/** Creates a list of functions that `notify` calls. */
export function createListeners<Args extends unknown[]>() {
  const listeners: ((...args: Args) => void)[] = [];
  return {
    subscribe: (listener: (...args: Args) => void) => {
      listeners.push(listener);
    },
    notify: (...args: Args) => {
      for (const listener of listeners) listener(...args);
    },
  };
}
