import { createHash } from 'node:crypto';
import type { UserEvent } from '@testing-library/user-event';
import { cleanup } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { pressBack } from '@/engine/back';
import { answerDialog, dialog, DISMISSED, toast } from '@/engine/dialogs';
import { subscribeTo } from '@/engine/events';
import { createFileUrl, readFile } from '@/engine/files';
import { phone } from '@/engine/phone';
import { closeWin, callPage, windows } from '@/engine/windows';
import { openExample } from '@/screens/examples';
import { refreshAllPages } from '@/widget/script/auto-refresh';
import { pressCaseButton } from '../../../../standin/decisions';
import { setServerFailure } from '../../../../standin/failure';
import { inbox } from '../../../../standin/inbox';
import { ownerIdCards, findOwnerIdCard, quotes } from '../../../../standin/insurance/quotes';
import { uploadedFiles } from '../../../../standin/storage';
import { demoGuids } from '../../../../standin/world';
import {
  answerDialogContaining,
  joinWindowNames,
  expectToast,
  waitForText,
  tap,
  getTopWindowQueries,
  waitForRequests,
} from '../../../../tests/actions';
import { replaceInResponses } from '../../../../tests/requests';
import { startApp } from '../../../../tests/start-app';
import { getInsurerLimit } from '../insurers';
import { type Coverage, createChecksum, getCoverageError, noCoverage, toggleCoverage } from './coverages';

test('the user requests quotes from five insurers, one of which quotes manually', async () => {
  const user = startApp('index');
  await tap(user, '车险', '在线报价');
  await vi.waitFor(() => expect(joinWindowNames()).toBe('root bxIndex'));
  await tap(user, '车险报价一经生成立即生效');
  await answerDialogContaining('24小时', 1);
  await tap(user, '川A8Z66K', '修改');
  const engine = await vi.waitFor(() => getTopWindowQueries().getByPlaceholderText('请输入发动机号'));
  await user.clear(engine);
  await user.type(engine, 'E4T15B29999');
  await tap(user, '确定并保存');
  await waitForText('E4T15B29999');

  await tap(user, '确定', '下一步');
  await expectToast('请选择投保城市');
  await tap(user, '请选择投保城市', '成都市', '下一步');
  await expectToast('您还未选择上年度投保的保险公司');
  await tap(user, '请选择', '忘记了', '下一步');

  await tap(user, '川盾财险', '安途财险', '恒舟车险', '江宁保险', '明渡车险', '青禾财险');
  await answerDialogContaining('最多只能选择5家保险公司', 0);
  // Taken away and chosen again, an insurer comes last.
  await tap(user, '川盾财险', '川盾财险', '下一步(5/5)');

  await tap(user, '节假日翻倍险');
  await expectToast('选择该险种前，必须选择车损险。');
  await tap(user, /^车损险/, '节假日翻倍险', '50万');
  await vi.waitUntil(() => dialog.value?.title === '第三方责任险');
  answerDialog(4);
  await tap(user, '第三方责任险', '同时购买交强险和车船税');
  const next = await waitForText('下一步(5/5)');
  next.click();
  next.click();
  await tap(user, '开始报价');
  expect(
    quotes
      .slice(-5)
      .map(({ insurer }) => insurer.name)
      .join(),
  ).toBe('安途财险,恒舟车险,江宁保险,明渡车险,川盾财险');
  expect(new Set(quotes.slice(-6).map(({ group }) => group)).size).toBe(2);
  expect(quotes.at(-1)).toMatchObject({
    jqx: 'YES',
    fdl: 'YES',
    choice: { csx: 'YES', szx: 'YES', szx_m: '100万', jjrfb: 'YES', sjx: 'NO' },
  });

  await waitForText('正在报价，请稍等...');
  await waitForRequests();
  const now = Date.now.bind(Date);
  vi.spyOn(Date, 'now').mockImplementation(() => now() + 50_000);
  await tap(user, /^5家:安途财险,恒舟车险,江宁保险/);
  await waitForText('报价中');
  expect(['报价成功', '报价失败'].map(state => getTopWindowQueries().getAllByText(state).length)).toEqual([3, 2]);
  await tap(user, '江宁保险');
  await expectToast('报价中...');
  expect(pressCaseButton({ kind: '人工报价', id: quotes.at(-3)!.guid, label: '报价', typed: '3200' })).toBe('');
  pressBack();
  await tap(user, /^5家:安途财险,恒舟车险,江宁保险/);
  await vi.waitFor(() => expect(getTopWindowQueries().getAllByText('报价成功')).toHaveLength(4));
  pressBack();
  pressBack();
  await vi.waitFor(() => expect(joinWindowNames()).toBe('root bxIndex'));
});

test('the quotes open after the countdown, but over no other page that the user has opened', async () => {
  startApp('bx-bj-complete');
  await waitForText('正在报价，请稍等...');
  openExample('bx-log-list', { name: 'other' });
  const now = Date.now.bind(Date);
  vi.spyOn(Date, 'now').mockImplementation(() => now() + 50_000);
  await new Promise(resolve => setTimeout(resolve, 400));
  expect(joinWindowNames()).toBe('root bxBjComplete other');
  pressBack();
  await vi.waitFor(() => expect(joinWindowNames()).toBe('root bxBjComplete bxLogList'));
});

test('automatic quotes that failed to start are started once when the user returns', async () => {
  const [quote] = quotes;
  quote!.arrivesAt = undefined;
  vi.spyOn(console, 'error').mockImplementation(() => {});
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  async function open(page: 'bx-bj-complete' | 'bx-bj-list', shows: string | RegExp) {
    cleanup();
    startApp(page);
    await waitForText(shows);
    await waitForRequests();
    vi.advanceTimersByTime(5000);
    await waitForRequests();
  }
  const openCountdown = () => open('bx-bj-complete', '正在报价，请稍等...');
  const openQuoteList = () => open('bx-bj-list', /^报价有效时间/);
  setServerFailure({ kind: 'silent', path: 'autoQuotes', times: 2 });
  await openCountdown();
  expect(quote!.arrivesAt).toBeUndefined();
  pressBack();
  await openQuoteList();
  expect(quote!.arrivesAt).toBeGreaterThan(Date.now());

  // Any reply ends the retries.
  for (const kind of ['refused', 'garbled'] as const) {
    quote!.arrivesAt = undefined;
    setServerFailure({ kind, path: 'autoQuotes', times: 1 });
    await openCountdown();
    await openQuoteList();
    expect(quote!.arrivesAt, kind).toBeUndefined();
  }
  vi.useRealTimers();
});

test("quotes that weren't started on this phone lead to the car's owner, until the user has started them", async () => {
  const user = startApp('bx-type-list');
  await tap(user, '第三方责任险', '下一步(1/5)');
  await waitForText('开始报价');
  pressBack();
  pressBack();
  openExample('bx-log-list');
  await tap(user, /^1家:安途财险/, '确认车辆所有人', '开始报价');
  await waitForText('正在报价，请稍等...');
  await waitForRequests();
  openExample('bx-bj-list', { data: { carGuid: 'car-1', groupNum: quotes.at(-1)!.group } });
  await waitForText('报价中');
  expect(getTopWindowQueries().queryByText('确认车辆所有人')).toBeNull();
});

test('automatic quotes that the user starts two days after the request are valid', async () => {
  for (const one of quotes) Object.assign(one, { askedAt: one.askedAt - 2 * 86_400_000, arrivesAt: undefined });
  const user = startApp('bx-log-list');
  await tap(user, /^5家:/, '确认车辆所有人', '开始报价');
  await waitForText('49');
  await waitForRequests();
  openExample('bx-bj-list');
  await vi.waitFor(() => expect(getTopWindowQueries().getAllByText('报价中')).toHaveLength(5));
});

test('a quote made by hand two days after the request is announced, and valid for a day from then on', async () => {
  const quote = quotes.find(({ insurer }) => insurer.isManual)!;
  for (const one of quotes) {
    one.askedAt -= 2 * 86_400_000;
    one.arrivesAt! -= 2 * 86_400_000;
  }
  const user = startApp('bx-log-list');
  await tap(user, /^5家:/);
  await waitForText('报价中');
  expect(pressCaseButton({ kind: '人工报价', id: quote.guid, label: '报价', typed: '3200' })).toBe('');
  expect(inbox[0]).toMatchObject({ user: demoGuids.owner, msg: '同桥保险对 川A8Z66K 已完成报价，24小时内有效。' });
  refreshAllPages();
  await tap(user, '报价成功');
  await waitForText('商业险全年购');
  pressBack();
  quote.manualDecision!.time -= 86_400_001;
  refreshAllPages();
  await waitForText('您的报价单已经失效');
});

/** Picks a photo and crops it. */
async function addPhoto(user: UserEvent, label: string, content: string) {
  await tap(user, label);
  await vi.waitUntil(() => dialog.value?.kind === 'sheet');
  answerDialog(1);
  await user.upload(
    await vi.waitUntil(() => document.querySelector<HTMLInputElement>('input[type=file]')),
    new File([content], 'a.jpg', { type: 'image/jpeg' }),
  );
  const clip = await vi.waitUntil(() => windows.find(({ name }) => name === 'clip'));
  const {
    data: { img, win, frame, id },
  } = clip.param as { data: { img: string; win: string; frame: string; id: number } };
  callPage(win, frame, '_callbackClip', createFileUrl(await readFile(img)), id);
  closeWin('clip');
}

test("an ID photo is uploaded only once although saving the owner's details fails repeatedly", async () => {
  uploadedFiles.clear();
  phone.permissions.camera = true;
  const user = startApp('car-owner', { as: 'merchant', data: { carGuid: 'car-4', groupNum: '1' } });
  await tap(user, '完善信息');
  await expectToast('请完善个人身份信息');
  const number = getTopWindowQueries().getByPlaceholderText('身份证号或信用代码');
  await user.type(number, '1');
  await tap(user, '完善信息');
  await expectToast('请上传身份证正面照片，公司车辆请上传营业执照');
  await addPhoto(user, '身份证正面', 'front');
  await tap(user, '身份证反面');
  await vi.waitUntil(() => dialog.value?.kind === 'sheet');
  answerDialog(DISMISSED);
  for (const wrong of ['51010419920315122', '010104199203151220', '510104199213151220']) {
    await user.clear(number);
    await user.type(number, wrong);
    await tap(user, '完善信息');
    await expectToast('请输入正确的身份证号或统一社会信用代码');
    await vi.waitUntil(() => !toast.value);
  }
  await user.clear(number);
  await user.type(number, '51010419920315122x');
  setServerFailure({ kind: 'silent', path: 'storage' });
  await tap(user, '完善信息');
  await expectToast('图片上传失败。');
  setServerFailure({ kind: 'refused', path: 'saveOwnerInfo' });
  await waitForRequests();
  await tap(user, '完善信息');
  await answerDialogContaining('确定完善信息？', 0);
  await expectToast('服务器繁忙，请稍后再试');
  ownerIdCards.unshift({
    car: 'car-4',
    user: demoGuids.merchant,
    owner_idcard: '51010419920315122x',
    idcard: '',
    idcard2: '',
  });
  setServerFailure({ kind: 'silent', path: 'saveOwnerInfo' });
  await waitForRequests();
  await tap(user, '完善信息');
  await answerDialogContaining('确定完善信息？', 0);
  await expectToast('网络故障,请稍后再试。');
  setServerFailure();
  await waitForRequests();
  await tap(user, '完善信息');
  await answerDialogContaining('确定完善信息？', 0);
  await waitForText('开始报价');
  expect(getTopWindowQueries().queryByRole('button', { name: '身份证反面' })).toBeNull();
  const [photo] = uploadedFiles.keys();
  expect(uploadedFiles.size).toBe(1);
  expect(findOwnerIdCard({ car: 'car-4', user: demoGuids.merchant })).toMatchObject({
    owner_idcard: '51010419920315122x',
    idcard: photo,
    idcard2: '',
  });
  expect(joinWindowNames()).toBe('root carOwner');
});

test("a mistyped identity number is corrected, also to a company's credit code, and the photos stay", async () => {
  const user = startApp('car-owner');
  const correct = async (text: string) => {
    const number = getTopWindowQueries().getByDisplayValue('510104199203151220');
    await user.clear(number);
    await user.type(number, text);
    await tap(user, '完善信息');
  };
  await tap(user, '修改');
  await correct('91350100M000100Y34');
  await expectToast('请输入正确的身份证号或统一社会信用代码');
  pressBack();
  openExample('car-owner');
  await tap(user, '修改');
  await correct('91350100M000100Y43');
  await answerDialogContaining('确定完善信息？', 0);
  await waitForText('开始报价');
  await waitForText('91350100M000100Y43');
  expect(findOwnerIdCard({ car: 'car-1', user: demoGuids.owner })).toMatchObject({
    owner_idcard: '91350100M000100Y43',
    idcard: 'card/id-front.png',
    idcard2: 'card/id-back.png',
  });
});

test('the user can choose all insurers if the server allows it, and otherwise up to five', () => {
  expect(
    [
      [3, 5],
      [8, 5],
      [8, 2],
      [8, 10],
      [3, 2],
      ['12', '5'],
    ].map(([count, num]) => getInsurerLimit({ count: count!, num: num! })),
  ).toEqual([3, 5, 5, 8, 5, 5]);
});

test('chosen insurers stay chosen when the list of insurers changes', async () => {
  const user = startApp('bx-company-list');
  await tap(user, '安途财险', '川盾财险');
  replaceInResponses('chooseCityBx', '恒舟车险', '恒舟保险');
  refreshAllPages();
  await waitForText('恒舟保险');
  await tap(user, '川盾财险');
  await waitForText('下一步(1/5)');
});

test('a city without insurers shows that no quotes are available', async () => {
  startApp('bx-company-list', { data: { cityCode: '540100' } });
  await waitForText('该城市暂未开通车险报价');
  expect(getTopWindowQueries().queryByText(/下一步/)).toBeNull();
});

test('the checksum has the format of the server', () => {
  const text = `PRV001${'NO'.repeat(11)}50万1万1万国产0.2万NOYESYES`;
  expect(createChecksum('PRV001', { ...noCoverage, ckx: 'YES' }, 'YES')).toBe(
    createHash('md5').update(text).digest('hex'),
  );
});

test.each<[Coverage[], Coverage, string]>([
  // Choice before, tapped coverage, new choice or refusal
  [[], 'blx', '选择该险种前，必须选择车损险。'],
  [['hhx'], 'bjmp', '选择该险种前，必须选择一项主险种。'],
  [['csx', 'jjrfb'], 'bjmp', 'csx bjmp jjrfb'],
  [['csx', 'szx', 'bjmp'], 'szx', 'csx'],
  [['csx', 'szx', 'jjrfb', 'zrx', 'hhx'], 'csx', 'szx hhx'],
])('with the coverages %j, a tap on %s results in: %s', (before, tapped, after) => {
  const choice = { ...noCoverage, ...Object.fromEntries(before.map(flag => [flag, 'YES'])) };
  const toggled = toggleCoverage(choice, tapped);
  expect(
    getCoverageError(choice, tapped) ??
      Object.entries(toggled)
        .filter(([, value]) => value === 'YES')
        .map(([flag]) => flag)
        .join(' '),
  ).toBe(after);
});

test('the coverage page always opens with the default amounts', async () => {
  const user = startApp('bx-type-list');
  await tap(user, '50万');
  await vi.waitUntil(() => dialog.value?.title === '第三方责任险');
  answerDialog(4);
  await waitForText('100万');
  pressBack();
  openExample('bx-type-list');
  await waitForText('50万');
});

test('the policy editor allows any combination of coverages and returns the whole policy', async () => {
  const events: object[] = [];
  const stopListening = subscribeTo('bx_type', policy => events.push(policy));
  const user = startApp('bx-type-list_new', {
    data: { ...noCoverage, jqx_ccs: 'YES', csx: 'YES', szx: 'YES', szx_m: '100万', blx: 'YES', blx_m: '进口' },
  });
  await tap(user, '同时购买交强险和车船税', '车损险', '第三方责任险', '确定');
  await expectToast('至少选择一项险种');
  await tap(user, '座位险-司机', '确定');
  stopListening();
  expect(events).toEqual([{ ...noCoverage, jqx_ccs: 'NO', szx_m: '100万', sjx: 'YES', blx: 'YES', blx_m: '进口' }]);
  expect(joinWindowNames()).toBe('root');
});

test.each([
  ['public/bx-all-coms', ['忘记了', 'OLD']],
  ['public/bx-all-coms_new', ['忘记了', 'OLD', '']],
] as const)('%s returns the chosen insurer as %j', async (name, expected) => {
  const user = startApp(name);
  const chosen = vi.fn();
  windows[0]!.addedFunctions._callbackChooseBxcom = chosen;
  await tap(user, '忘记了', '青禾财险');
  expect(chosen.mock.calls).toEqual([expected, name.endsWith('new') ? ['青禾财险', 'OLD', '6'] : ['青禾财险', 'OLD']]);
});

test('an expired group of quotes shows a message, and the other groups stay listed', async () => {
  const user = startApp('bx-log-list');
  await tap(user, '2家:川盾财险,恒舟车险');
  await waitForText('您的报价单已经失效');
  await waitForRequests();
  expect(toast.value).toBeUndefined();
  pressBack();
  await waitForText('5家:安途财险,川盾财险,青禾财险,明渡车险,同桥保险');
});
