/** 7 becomes 07. */
export const addZero = (number: number) => (number < 10 ? `0${number}` : number);

/** Reads a time. Text without a `T` is local time; its `-` become `/`, since Safari can't parse 2027-8-5. */
export const parseDate = (time: number | string | Date) =>
  new Date(
    typeof time === 'string' && !time.includes('T')
      ? time.slice(0, 'YYYY-MM-DD HH:mm:ss'.length).replaceAll('-', '/')
      : time,
  );

function getDateParts(time: number | string | Date) {
  const date = parseDate(time);
  const day = { year: date.getFullYear(), month: addZero(date.getMonth() + 1), day: addZero(date.getDate()) };
  const shortTime = `${addZero(date.getHours())}:${addZero(date.getMinutes())}`;
  return { ...day, shortTime, longTime: `${shortTime}:${addZero(date.getSeconds())}` };
}

type DateFormat = 'DATE' | 'DATEMD' | 'DATEMDS' | 'DTIME' | 'DATENO';

/** Formats a time, by default as 2006-12-08 09:05:03. Forms ending in 日 add a space; an invalid time gives ''. */
export function formatDate(time: number | string | Date, format?: DateFormat) {
  if (Number.isNaN(parseDate(time).getTime())) return '';
  const { year, month, day, shortTime, longTime } = getDateParts(time);
  switch (format) {
    case 'DATE':
      return `${year}年${month}月${day}日 `;
    case 'DATEMD':
      return `${month}月${day}日 `;
    case 'DATEMDS':
      return `${month}月${day}日 ${shortTime}`;
    case 'DTIME':
      return `${year}年${month}月${day}日 ${longTime}`;
    case 'DATENO':
      return `${year}-${month}-${day}`;
    default:
      return `${year}-${month}-${day} ${longTime}`;
  }
}

/** Says when something runs out. `daysLeft` is the server's count, which may stay 0 after the end. */
export function describeExpiry(daysLeft: number | string, end: string) {
  if (Number(daysLeft) > 0) return `还有${daysLeft}天到期`;
  return end && formatDate(end, 'DATENO') < formatDate(Date.now(), 'DATENO') ? '已到期' : '今天到期';
}

/** The date and time that many days ago, as text: 2006-12-08 09:05:03. */
export function formatTimeDaysAgo(days: number) {
  const date = new Date();
  date.setDate(date.getDate() - days);
  return formatDate(date);
}

/** Today's weekday as text: Monday is "1", Sunday "7". */
export const getIsoWeekday = () => String(new Date().getDay() || 7);
export const getWeekdayCharacter = (isoWeekday: number) => '一二三四五六日'[isoWeekday - 1] ?? '';
