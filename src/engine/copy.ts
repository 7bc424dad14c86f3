/** What crosses from one page to another is plain data, and each side has its own. */
export const copy = <T>(value: T): T =>
  typeof value === 'object' && value !== null ? JSON.parse(JSON.stringify(value)) as T : value;
