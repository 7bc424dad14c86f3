import { createHash } from 'node:crypto';
import type { UserEvent } from '@testing-library/user-event';
import { cleanup } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { pressBack } from '@/engine/back';
import { answerDialog, dialog, toast } from '@/engine/dialogs';
import { listenTo } from '@/engine/events';
import { phone } from '@/engine/phone';
import { closeWin, run, windows } from '@/engine/windows';
import { openExample } from '@/screens/examples';
import { decide } from '../../../../standin/decisions';
import { failNow } from '../../../../standin/failure';
import { identities, identityOf, quotes } from '../../../../standin/insurance/quotes';
import { storage } from '../../../../standin/storage';
import { accounts } from '../../../../standin/world';
import { quiet } from '../../../../tests/pages';
import { answerTo, names, says, see, tap, top } from '../../../../tests/hand';
import { startApp } from '../../../../tests/phone';
import { pickLimit } from '../insurers';
import { changeCoverage, checkOf, type Coverage, noCoverage } from './coverages';

test('from the home to the quotes of five insurers, one of which is made by hand', async () => {
  const user = startApp('index');
  await tap(user, '车险', '在线报价');
  await vi.waitFor(() => expect(names()).toBe('root bxIndex'));
  await tap(user, '车险报价一经生成立即生效');
  await answerTo('24小时', 1);
  await tap(user, '川A8Z66K', '修改');
  const engine = await vi.waitFor(() => top().getByPlaceholderText('请输入发动机号'));
  await user.clear(engine);
  await user.type(engine, 'E4T15B29999');
  await tap(user, '确定并保存');
  await see('E4T15B29999');

  await tap(user, '确定', '下一步');
  await says('请选择投保城市');
  await tap(user, '请选择投保城市', '成都市', '下一步');
  await says('您还未选择上年度投保的保险公司');
  await tap(user, '请选择', '忘记了', '下一步');

  await tap(user, '川盾财险', '安途财险', '恒舟车险', '江宁保险', '明渡车险', '青禾财险');
  await answerTo('最多只能选择5家保险公司', 0);
  // Taken away and chosen again, an insurer comes last.
  await tap(user, '川盾财险', '川盾财险', '下一步(5/5)');

  await tap(user, '节假日翻倍险');
  await says('选择该险种前，必须选择车损险。');
  await tap(user, /^车损险/, '节假日翻倍险', '50万');
  await vi.waitUntil(() => dialog.value?.title === '第三方责任险');
  answerDialog(4);
  await tap(user, '第三方责任险', '同时购买交强险和车船税');
  const next = await see('下一步(5/5)');
  next.click();
  next.click();
  await tap(user, '开始报价');
  expect(quotes.slice(-5).map(({ insurer }) => insurer.name).join()).toBe('安途财险,恒舟车险,江宁保险,明渡车险,川盾财险');
  expect(new Set(quotes.slice(-6).map(({ group }) => group)).size).toBe(2);
  expect(quotes.at(-1)).toMatchObject({ jqx: 'YES', fdl: 'YES', choice: { csx: 'YES', szx: 'YES', szx_m: '100万', jjrfb: 'YES', sjx: 'NO' } });

  await see('49');
  await quiet();
  const now = Date.now.bind(Date);
  vi.spyOn(Date, 'now').mockImplementation(() => now() + 50_000);
  await tap(user, /^5家:安途财险,恒舟车险,江宁保险/);
  await see('报价中');
  expect(['报价成功', '报价失败'].map(state => top().getAllByText(state).length)).toEqual([3, 2]);
  await tap(user, '江宁保险');
  await says('报价中...');
  expect(decide({ kind: '人工报价', id: quotes.at(-3)!.guid, label: '报价', typed: '3200' })).toBe('');
  pressBack();
  await tap(user, /^5家:安途财险,恒舟车险,江宁保险/);
  await vi.waitFor(() => expect(top().getAllByText('报价成功')).toHaveLength(4));
  pressBack();
  pressBack();
  await vi.waitFor(() => expect(names()).toMatch(/bxBjComplete$/));
  pressBack();
  expect(names()).toBe('root bxIndex');
});

test('automatic quotes that nobody could begin are begun as soon as the server hears of them, also after the user has left, and once', async () => {
  const [quote] = quotes;
  quote!.arrives = undefined;
  vi.spyOn(console, 'error').mockImplementation(() => {});
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  async function open(page: 'bx-bj-complete' | 'bx-bj-list', shows: string | RegExp) {
    cleanup();
    startApp(page);
    await see(shows);
    await quiet();
    vi.advanceTimersByTime(5000);
    await quiet();
  }
  const begin = () => open('bx-bj-complete', '正在报价，请稍等...'), comeBack = () => open('bx-bj-list', /^报价有限时间/);
  failNow({ kind: 'silent', path: 'autoQuotes', times: 2 });
  await begin();
  expect(quote!.arrives).toBeUndefined();
  pressBack();
  await comeBack();
  expect(quote!.arrives).toBeGreaterThan(Date.now());

  // Whatever came back, the server has heard of it.
  for (const kind of ['refused', 'garbled'] as const) {
    quote!.arrives = undefined;
    failNow({ kind, path: 'autoQuotes', times: 1 });
    await begin();
    await comeBack();
    expect(quote!.arrives, kind).toBeUndefined();
  }
  vi.useRealTimers();
});

/** The person picks a photo, and cuts it to the shape of a card. */
async function photograph(user: UserEvent, label: string, content: string) {
  await tap(user, label);
  await vi.waitUntil(() => dialog.value?.kind === 'sheet');
  answerDialog(1);
  await user.upload(await vi.waitUntil(() => document.querySelector<HTMLInputElement>('input[type=file]')), new File([content], 'a.jpg', { type: 'image/jpeg' }));
  const clip = await vi.waitUntil(() => windows.find(({ name }) => name === 'clip'));
  const { data: { img, win, frame, id } } = clip.param as { data: { img: string; win: string; frame: string; id: number } };
  run(win, frame, '_callbackClip', img, id);
  closeWin('clip');
}

test('an identity that is missing takes one photo, which goes up once however often the rest fails', async () => {
  storage.clear();
  phone.permissions.camera = true;
  const user = startApp('car-owner', { as: 'merchant', data: { carGuid: 'car-4', groupNum: '1' } });
  await tap(user, '完善信息');
  await says('请完善个人身份信息');
  await photograph(user, '身份证反面', 'back');
  const number = top().getByPlaceholderText('请输入身份证号');
  for (const wrong of ['51010419920315122', '010104199203151220', '510104199213151220']) {
    await user.clear(number);
    await user.type(number, wrong);
    await tap(user, '完善信息');
    await says('请输入正确的身份证号');
    await vi.waitUntil(() => !toast.value);
  }
  await user.clear(number);
  await user.type(number, '51010419920315122x');
  failNow({ kind: 'silent', path: 'storage' });
  await tap(user, '完善信息');
  await says('图片上传失败。');
  failNow({ kind: 'refused', path: 'saveOwnerInfo' });
  await quiet();
  await tap(user, '完善信息');
  await answerTo('确定完善信息？', 0);
  await says('服务器繁忙，请稍后再试');
  identities.unshift({ car: 'car-4', user: accounts.merchant, owner_idcard: '51010419920315122x', idcard: '', idcard2: '' });
  vi.spyOn(console, 'error').mockImplementation(() => {});
  failNow({ kind: 'silent', path: 'saveOwnerInfo' });
  await quiet();
  await tap(user, '完善信息');
  await answerTo('确定完善信息？', 0);
  await says('网络故障,请稍后再试。');
  failNow();
  await quiet();
  await tap(user, '完善信息');
  await answerTo('确定完善信息？', 0);
  await see('开始报价');
  expect(top().queryByRole('button', { name: '身份证正面' })).toBeNull();
  const [photo] = storage.keys();
  expect(storage.size).toBe(1);
  expect(identityOf({ car: 'car-4', user: accounts.merchant })).toMatchObject({ owner_idcard: '51010419920315122x', idcard: '', idcard2: photo });
  expect(names()).toBe('root carOwner');
});

test('as many insurers may be asked as quote, but five where the server allows fewer than there are', () => {
  expect([[3, 5], [8, 5], [8, 2], [8, 10], [3, 2], ['12', '5']].map(([count, num]) => pickLimit({ count: count!, num: num! }))).toEqual([3, 5, 5, 8, 5, 5]);
});

test('a city without insurers says so', async () => {
  startApp('bx-company-list', { data: { cityCode: '540100' } });
  await see('该城市暂未开通车险报价');
  expect(top().queryByText(/下一步/)).toBeNull();
});

test('the check holds the choice as the server reads it', () => {
  const text = `PRV001${'NO'.repeat(11)}50万1万1万国产0.2万NOYESNO`;
  expect(checkOf('PRV001', { ...noCoverage, ckx: 'NO' }, 'YES')).toBe(createHash('md5').update(text).digest('hex'));
});

test.each<[Coverage[], Coverage, string]>([
  // Chosen before, tapped, what is chosen then or why nothing changes
  [[], 'blx', '选择该险种前，必须选择车损险。'],
  [['hhx'], 'bjmp', '选择该险种前，必须选择一项主险种。'],
  [['csx', 'jjrfb'], 'bjmp', 'csx bjmp jjrfb'],
  [['csx', 'szx', 'bjmp'], 'szx', 'csx'],
  [['csx', 'szx', 'jjrfb', 'zrx', 'hhx'], 'csx', 'szx hhx'],
])('with %j a tap on %s gives: %s', (before, tapped, after) => {
  const choice = { ...noCoverage, ...Object.fromEntries(before.map(flag => [flag, 'YES'])) };
  const changed = changeCoverage(choice, tapped, choice[tapped] === 'YES' ? 'NO' : 'YES');
  expect(typeof changed === 'string' ? changed : Object.entries(changed).filter(([, value]) => value === 'YES').map(([flag]) => flag).join(' ')).toBe(after);
});

test('each choice of coverages starts with the usual amounts', async () => {
  const user = startApp('bx-type-list');
  await tap(user, '50万');
  await vi.waitUntil(() => dialog.value?.title === '第三方责任险');
  answerDialog(4);
  await see('100万');
  pressBack();
  openExample('bx-type-list');
  await see('50万');
});

test('a policy is edited without rules, and comes back whole', async () => {
  const heard: object[] = [];
  const end = listenTo('bx_type', policy => heard.push(policy));
  const user = startApp('bx-type-list_new', { data: { ...noCoverage, jqx_ccs: 'YES', csx: 'YES', szx: 'YES', szx_m: '100万', blx: 'YES', blx_m: '进口' } });
  await tap(user, '同时购买交强险和车船税', '车损险', '第三方责任险', '确定');
  await says('至少选择一项险种');
  await tap(user, '座位险-司机', '确定');
  end();
  expect(heard).toEqual([{ ...noCoverage, jqx_ccs: 'NO', szx_m: '100万', sjx: 'YES', blx: 'YES', blx_m: '进口' }]);
  expect(names()).toBe('root');
});

test.each([['public/bx-all-coms', ['忘记了', 'OLD']], ['public/bx-all-coms_new', ['忘记了', 'OLD', '']]] as const)('%s answers with %j', async (name, expected) => {
  const user = startApp(name);
  const chosen = vi.fn();
  windows[0]!.answers._callbackChooseBxcom = chosen;
  await tap(user, '忘记了', '青禾财险');
  expect(chosen.mock.calls).toEqual([expected, name.endsWith('new') ? ['青禾财险', 'OLD', '6'] : ['青禾财险', 'OLD']]);
});

test('a group of quotes that has expired says so, and the rest of the log stands', async () => {
  const user = startApp('bx-log-list');
  await tap(user, '2家:川盾财险,恒舟车险');
  await see('您的报价单已经失效');
  await quiet();
  expect(toast.value).toBeUndefined();
  pressBack();
  await see('5家:安途财险,川盾财险,青禾财险,明渡车险,同桥保险');
});
