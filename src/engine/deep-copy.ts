/** Deep copy as plain JSON data, so that two pages never share an object. */
export const deepCopy = <T>(value: T): T =>
  typeof value === 'object' && value !== null ? JSON.parse(JSON.stringify(value)) as T : value;
