/**
 * Deep copy through JSON, so that two pages never share an object. What JSON can't hold, such as a function or a
 * `Blob`, is lost.
 */
export const cloneAsJson = <T>(value: T): T =>
  typeof value === 'object' && value !== null ? (JSON.parse(JSON.stringify(value)) as T) : value;
