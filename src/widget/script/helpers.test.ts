/*
 * Calls small helpers with fixed inputs and compares exact results, then plays through permission
 * requests by answering the dialogs they open. Tests that depend on the current time or on date
 * parsing first set the clock or replace the global `Date`. The permission tests start a request,
 * answer it through the shared `dialog` state, and read the outcome from the promise or from
 * `phone`.
 */
import { expect, test, vi } from 'vitest';
import { getMissingPermissions } from '@/engine/device';
import { answerDialog, dialog } from '@/engine/dialogs';
import { phone } from '@/engine/phone';
import { store } from '@/engine/store';
import { pressDialogButton } from '../../../tests/actions';
import { describeExpiry, getWeekdayCharacter, parseDate, formatDate, getIsoWeekday, formatTimeDaysAgo } from './dates';
import { add, div, formatMoney, mul, sub } from './money';
import { hashPassword } from './password';
import { askPermission } from './permissions';
import { findPagesOnScreen } from './pages-on-screen';
import { textIfAny } from './text-if-any';
import { _isLogin, checkPhone, imgUrl } from './tk';
import { maskTel } from './user';
import { toPageName } from './win';

test('formatDate knows every format that the pages use', () => {
  const time = new Date(2006, 11, 8, 9, 5, 3);
  expect(
    ['DATE', 'DATEMD', 'DATEMDS', 'DTIME', 'DATENO', undefined].map(form => formatDate(time, form as 'DATE')),
  ).toEqual([
    '2006年12月08日 ',
    '12月08日 ',
    '12月08日 09:05',
    '2006年12月08日 09:05:03',
    '2006-12-08',
    '2006-12-08 09:05:03',
  ]);
  expect(formatDate(NaN)).toBe('');
});

test('an expiry is named by the days left, and after its last day as past', () => {
  // At noon, 09:00 on the same day has already passed but still gives 今天到期, because only the dates
  // are compared.
  vi.setSystemTime(new Date(2027, 7, 5, 12));
  expect([
    describeExpiry(3, '2027-08-08'),
    describeExpiry('0', '2027-08-05'),
    describeExpiry(0, '2027-08-05 09:00:00'),
    describeExpiry(0, '2027-08-04'),
    describeExpiry(-2, '2027-08-03 09:00:00'),
  ]).toEqual(['还有3天到期', '今天到期', '今天到期', '已到期', '已到期']);
});

test('a date without a time zone is read as local time, also in Safari', () => {
  const Usual = Date;
  // Safari accepts `-` only in dates with all digits, and no space before the time.
  vi.stubGlobal(
    'Date',
    class extends Usual {
      constructor(time: string) {
        // Gives NaN for 2027-8-5 and for a padded date followed by a space. Text with `/` passes,
        // which is the form `parseDate` produces.
        super(/^\d+-/.test(time) && !/^\d{4}-\d\d-\d\d(T|$)/.test(time) ? NaN : time);
      }
    },
  );
  // The third text is cut to 19 characters, which drops `.0`. The last one has a `T`, so it is
  // passed on unchanged and its `Z` makes it UTC.
  const read = ['2027-8-5', '2027-08-05', '2027-08-05 09:05:03.0', '2027-08-05T09:05:03Z'].map(time =>
    parseDate(time).getTime(),
  );
  // Must come before the expected values: the stub hands on only its first argument, so `new
  // Date(2027, 7, 5)` would mean 2027 milliseconds after 1970.
  vi.unstubAllGlobals();
  const midnight = new Date(2027, 7, 5).getTime();
  expect(read).toEqual([midnight, midnight, new Date(2027, 7, 5, 9, 5, 3).getTime(), Usual.UTC(2027, 7, 5, 9, 5, 3)]);
});

test('days are counted across the ends of months and years', () => {
  vi.useFakeTimers({ now: new Date(2027, 0, 1, 12) });
  // `setDate` receives 1 - 2 = -1, which rolls back past 31 December (day 0) to the 30th.
  expect(formatTimeDaysAgo(2)).toBe('2026-12-30 12:00:00');
  expect(getIsoWeekday()).toBe('5');
  // A Sunday: `getDay()` is 0, which becomes 7 and picks the last of the seven characters.
  vi.setSystemTime(new Date(2027, 0, 3));
  expect(getWeekdayCharacter(Number(getIsoWeekday()))).toBe('日');
});

test('amounts are calculated exactly, and an invalid amount counts as 0.00', () => {
  // Plain floating point would give 0.30000000000000004 for the first sum.
  expect([add(0.1, '0.2'), sub('1.1', 1), mul(19.9, 3), div(1, 8)]).toEqual([0.3, 0.1, 59.7, 0.125]);
  expect([formatMoney('1234.5'), formatMoney(''), formatMoney('无'), formatMoney(1e-7)]).toEqual([
    '1234.50',
    '0.00',
    '0.00',
    '0.00',
  ]);
});

test.each([
  // What is seen, rows of each page, scroll position, pages on the screen or beside it
  ['the start', [10, 10, 10, 10, 10], 0, [1, 2]],
  ['the middle', [10, 10, 10, 10, 10], 450, [2, 3, 4]],
  ['the end, after which an empty page ends the list', [10, 10, 10, 10, 0], 900, [3, 4, 5]],
  ['a long page', [2, 46, 2], 500, [1, 2, 3]],
  ['a list without rows', [0], 0, [1]],
])('findPagesOnScreen: %s', (_, rowCounts, scrollTop, expected) => {
  // With the height shared evenly, 50 rows in 1000 pixels make each page of ten 200 high. At 450
  // the view covers 450 to 550, inside page 3, so its neighbours 2 and 4 are included.
  expect(findPagesOnScreen(rowCounts, { scrollTop, clientHeight: 100, scrollHeight: 1000 })).toEqual(expected);
});

test('textIfAny puts server values into a text, and returns undefined if all are missing or empty', () => {
  const texts = ({ price, days }: { price?: string; days?: number }) => [
    textIfAny`¥${price}元`,
    textIfAny`${price}元/${days}天`,
  ];
  // Zero counts as a value, while an empty text does not. One remaining value is enough to keep
  // the text, as in 元/3天.
  expect([texts({ price: '0.00', days: 0 }), texts({ price: '', days: 3 }), texts({})]).toEqual([
    ['¥0.00元', '0.00元/0天'],
    [undefined, '元/3天'],
    [undefined, undefined],
  ]);
});

test.each(['menberIvitation/redeem/redeem', './menberIvitation/redeem/redeem', './menberIvitation/redeem/redeem.html'])(
  'toPageName understands the page name %s from a server',
  name => {
    expect(toPageName(name)).toBe('menberIvitation/redeem/redeem');
  },
);

test('maskTel hides the middle of a phone number', () => {
  // `map` also passes the index, so a second parameter added to `maskTel` would receive it here.
  expect(['13800000001', '1380', ''].map(maskTel)).toEqual(['138****0001', '138****', '****']);
});

test('checkPhone accepts only 11 digits that begin like a mobile number', () => {
  // The last sample has 11 characters, but one is a space.
  expect(['13800000001', '19012345678', '12345678901', '138000000011', '1380000 001'].map(checkPhone)).toEqual([
    true,
    true,
    false,
    false,
    false,
  ]);
});

test('imgUrl accepts the name of a stored picture or a full URL', () => {
  expect(imgUrl('goods/oil.png')).toBe('/picture/goods/oil.png');
  expect(imgUrl('http://shop.example/a.jpg!pro_325_325')).toBe('http://shop.example/a.jpg');
  expect(imgUrl('https://shop.example/a.jpg')).toBe('https://shop.example/a.jpg');
});

test('without a login _isLogin returns false and stores an empty userGuid', () => {
  expect(_isLogin()).toBe(false);
  expect(store.get('userGuid')).toBe('');
});

test('each permission is explained once, and the answer is true only when all are granted', async () => {
  const answers: boolean[] = [];
  const ask = async () => {
    answers.push(await askPermission('microphone', 'location', 'camera'));
  };
  // Not awaited, since the promise settles only after the dialogs below are answered. The first
  // dialog must open synchronously for the next line to see it.
  void ask();
  expect(dialog.value?.text).toBe('请确认开启相机权限');
  // Button 0 agrees to the explanation. Location is then declined with 1, yet the system dialog
  // still follows for the rest.
  answerDialog(0);
  await vi.waitFor(() => expect(dialog.value?.text).toBe('请确认开启位置权限'));
  answerDialog(1);
  await vi.waitFor(() => expect(dialog.value?.buttons).toEqual(['允许', '不允许']));
  answerDialog(1);
  await vi.waitFor(() => expect(phone.permissions.camera).toBe(false));
  // Can be awaited because no dialog opens this time; the earlier answers already decide the
  // result.
  await ask();
  expect(dialog.value).toBeUndefined();
  expect(answers).toEqual([false, false]);
  // Replaces the whole record, leaving the microphone as the only permission without an answer, so
  // the next dialog names it alone.
  phone.permissions = { camera: true, location: true };
  void ask();
  await vi.waitFor(() => expect(dialog.value?.text).toBe('麦克风'));
  answerDialog(0);
  await vi.waitFor(() => expect(answers).toEqual([false, false, true]));
});

test('several permissions requested together take only one system dialog', async () => {
  const needed = ['camera', 'storage', 'location', 'photos'] as const;
  void askPermission(...needed);
  // Explanations follow a fixed order, with location before storage, whatever order the caller
  // lists. The single system dialog comes last.
  for (const question of [
    '请确认开启相机权限',
    '请确认开启位置权限',
    '请确认开启本地储存权限',
    '请确认开启访问本地权限',
    '相机、存储空间、位置信息、照片',
  ])
    expect(await pressDialogButton()).toBe(question);
  await vi.waitFor(() => expect(getMissingPermissions([...needed])).toEqual([]));
  expect(dialog.value).toBeUndefined();
});

test('a password is hashed eleven times before it is sent', () => {
  expect(hashPassword('123456')).toBe('9501d7758beb40c9b97f196967e66184e8e3014b7bc683617cea0255f25ad04c');
});
