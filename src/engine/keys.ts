/** Whether a key is for the app's screen. What stands beside it at a desk has keys of its own. */
export const isForScreen = ({ target }: KeyboardEvent) => !(target instanceof Element) || target === document.body || Boolean(target.closest('.screen'));

/** The key belongs to a word that is still being written, as Chinese is. Safari ends the word before it tells of the key, which then has no more than this number. */
const WRITING = 229;
export const isWriting = ({ isComposing, keyCode }: KeyboardEvent) => isComposing || keyCode === WRITING;
