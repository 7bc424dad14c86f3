/** The time of a toll, which comes in seconds: 2026-4-8  11:3 */
export function tollTime(seconds: number | string) {
  const time = new Date(Number(seconds) * 1000);
  return `${time.getFullYear()}-${time.getMonth() + 1}-${time.getDate()}  ${time.getHours()}:${time.getMinutes()}`;
}
