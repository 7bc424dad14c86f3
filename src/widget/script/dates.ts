/** 7 becomes 07. */
export const addZero = (number: number) => number < 10 ? `0${number}` : number;

/** Servers also write a date as 2027-8-5, which Safari reads only with other strokes. It counts where the phone is. */
export const dateOf = (time: number | string | Date) => new Date(typeof time === 'string' && !time.includes('T') ? time.slice(0, 'YYYY-MM-DD HH:mm:ss'.length).replaceAll('-', '/') : time);

function partsOf(time: number | string | Date) {
  const date = dateOf(time);
  const day = { year: date.getFullYear(), month: addZero(date.getMonth() + 1), day: addZero(date.getDate()) };
  const minutes = `${addZero(date.getHours())}:${addZero(date.getMinutes())}`;
  return { ...day, minutes, seconds: `${minutes}:${addZero(date.getSeconds())}` };
}

export type DateForm = 'DATE' | 'DATEMD' | 'DATEMDS' | 'DTIME' | 'DATENO';

/** A time as the screens show and send it, by default 2006-12-08 09:05:03. The forms with 日 at their end close with a blank. One that is not known gives no text. */
export function formatDate(time: number | string | Date, form?: DateForm) {
  if (Number.isNaN(dateOf(time).getTime())) return '';
  const { year, month, day, minutes, seconds } = partsOf(time);
  switch (form) {
    case 'DATE': return `${year}年${month}月${day}日 `;
    case 'DATEMD': return `${month}月${day}日 `;
    case 'DATEMDS': return `${month}月${day}日 ${minutes}`;
    case 'DTIME': return `${year}年${month}月${day}日 ${seconds}`;
    case 'DATENO': return `${year}-${month}-${day}`;
    default: return `${year}-${month}-${day} ${seconds}`;
  }
}

/** The same time of day that many days ago. */
export function lastNowTime(days: number) {
  const date = new Date();
  date.setDate(date.getDate() - days);
  return formatDate(date);
}

const DAY_MS = 86_400_000;

/** The day that many days ago, without leading zeros: 2006-12-8. */
export function dateNum(days: number) {
  const date = new Date(Date.now() - days * DAY_MS);
  return `${date.getFullYear()}-${date.getMonth() + 1}-${date.getDate()}`;
}

/** Whole days between two dates, in either order. */
export const datedifference = (one: string, other: string) =>
  Math.floor(Math.abs(dateOf(one).getTime() - dateOf(other).getTime()) / DAY_MS);

/** Monday is "1", Sunday "7". */
export const getWeekDate = () => String(new Date().getDay() || 7);
export const chinanum = (weekday: number) => '一二三四五六日'[weekday - 1] ?? '';
