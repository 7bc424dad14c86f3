import { expect, test, vi } from 'vitest';
import { answerDialog, dialog } from '@/engine/dialogs';
import { phone } from '@/engine/phone';
import { store } from '@/engine/store';
import { answer } from '../../../tests/hand';
import { chinanum, dateNum, datedifference, dateOf, formatDate, getWeekDate, lastNowTime } from './dates';
import { filled } from './filled';
import { passwordDigest } from './password';
import { add, div, money, mul, sub } from './money';
import { isOpenjur, reqPermission } from './permissions';
import { _isLogin, checkPhone, imgUrl } from './tk';
import { maskTel } from './user';
import { pageNamed } from './win';

test('times take each form that the screens show', () => {
  const time = new Date(2006, 11, 8, 9, 5, 3);
  expect(['DATE', 'DATEMD', 'DATEMDS', 'DTIME', 'DATENO', undefined].map(form => formatDate(time, form as 'DATE'))).toEqual(
    ['2006年12月08日 ', '12月08日 ', '12月08日 09:05', '2006年12月08日 09:05:03', '2006-12-08', '2006-12-08 09:05:03']);
  expect(formatDate(NaN)).toBe('');
});

test('a date counts where the phone is, also as Safari reads it', () => {
  const Usual = Date;
  // It takes no strokes between the parts of a date unless each has all its digits, and no blank before the time.
  vi.stubGlobal('Date', class extends Usual {
    constructor(time: string) { super(/^\d+-/.test(time) && !/^\d{4}-\d\d-\d\d(T|$)/.test(time) ? NaN : time); }
  });
  const read = ['2027-8-5', '2027-08-05', '2027-08-05 09:05:03.0', '2027-08-05T09:05:03Z'].map(time => dateOf(time).getTime());
  vi.unstubAllGlobals();
  const midnight = new Date(2027, 7, 5).getTime();
  expect(read).toEqual([midnight, midnight, new Date(2027, 7, 5, 9, 5, 3).getTime(), Usual.UTC(2027, 7, 5, 9, 5, 3)]);
});

test('days are counted across the ends of months and years', () => {
  vi.useFakeTimers({ now: new Date(2027, 0, 1, 12) });
  expect(lastNowTime(2)).toBe('2026-12-30 12:00:00');
  expect(dateNum(25)).toBe('2026-12-7');
  expect(getWeekDate()).toBe('5');
  vi.setSystemTime(new Date(2027, 0, 3));
  expect(chinanum(Number(getWeekDate()))).toBe('日');
  expect(datedifference('2026-12-18', '2027-01-02')).toBe(15);
});

test('amounts are exact, whatever a server sends for them', () => {
  expect([add(0.1, '0.2'), sub('1.1', 1), mul(19.9, 3), div(1, 8)]).toEqual([0.3, 0.1, 59.7, 0.125]);
  expect([money('1234.5'), money(''), money('无'), money(1e-7)]).toEqual(['1234.50', '0.00', '0.00', '0.00']);
});

test('a text stands around what a server sent, and is not there without it', () => {
  const texts = ({ price, days }: { price?: string; days?: number }) => [filled`¥${price}元`, filled`${price}元/${days}天`];
  expect([texts({ price: '0.00', days: 0 }), texts({ days: 3 }), texts({})]).toEqual([['¥0.00元', '0.00元/0天'], [undefined, '元/3天'], [undefined, undefined]]);
});

test.each(['menberIvitation/redeem/redeem', './menberIvitation/redeem/redeem', './menberIvitation/redeem/redeem.html'])('a server may call a page %s', name => {
  expect(pageNamed(name)).toBe('menberIvitation/redeem/redeem');
});

test('of a phone number only its beginning and its end are shown', () => {
  expect(['13800000001', '1380', ''].map(maskTel)).toEqual(['138****0001', '138****', '****']);
});

test('a mobile number is eleven digits that begin as one does', () => {
  expect(['13800000001', '19012345678', '12345678901', '138000000011', '1380000 001'].map(checkPhone)).toEqual([true, true, false, false, false]);
});

test('a picture is an object name or an address of its own', () => {
  expect(imgUrl('goods/oil.png')).toBe('/picture/goods/oil.png');
  expect(imgUrl('http://shop.example/a.jpg!pro_325_325')).toBe('http://shop.example/a.jpg');
  expect(imgUrl('https://shop.example/a.jpg')).toBe('https://shop.example/a.jpg');
});

test('who never logged in is logged out, and the store says so', () => {
  expect(_isLogin()).toBe(false);
  expect(store.get('userGuid')).toBe('');
});

test('each permission is explained once, in the app\'s order, and the action runs when all are granted', async () => {
  const action = vi.fn();
  const ask = () => void reqPermission(isOpenjur(['microphone', 'location', 'camera']), 7, action);
  ask();
  expect(dialog.value?.text).toBe('请确认开启相机权限');
  answerDialog(0);
  await vi.waitFor(() => expect(dialog.value?.text).toBe('请确认开启位置权限'));
  answerDialog(1);
  await vi.waitFor(() => expect(dialog.value?.buttons).toEqual(['允许', '不允许']));
  answerDialog(1);
  await vi.waitFor(() => expect(phone.permissions.camera).toBe(false));
  ask();
  expect(dialog.value).toBeUndefined();
  expect(action).not.toHaveBeenCalled();
  phone.permissions = { camera: true, location: true };
  ask();
  await vi.waitFor(() => expect(dialog.value?.text).toBe('麦克风'));
  answerDialog(0);
  await vi.waitFor(() => expect(action).toHaveBeenCalledExactlyOnceWith(7));
});

test('what several ask for at once the system asks for once', async () => {
  const needed = ['camera', 'storage', 'location', 'photos'] as const;
  void reqPermission(isOpenjur([...needed]));
  for (const question of ['请确认开启相机权限', '请确认开启位置权限', '请确认开启本地储存权限', '请确认开启访问本地权限', '相机、存储空间、位置信息、照片']) expect(await answer()).toBe(question);
  await vi.waitFor(() => expect(isOpenjur([...needed])).toEqual([]));
  expect(dialog.value).toBeUndefined();
});

test('a password leaves the phone as eleven digests, each made of the one before', () => {
  expect(passwordDigest('123456')).toBe('9501d7758beb40c9b97f196967e66184e8e3014b7bc683617cea0255f25ad04c');
});
