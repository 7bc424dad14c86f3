/*
 * Keeps applications of three kinds in one shared table, from submission to decision. The answers
 * at the end add rows or list the caller's own, and the function given to `decidable` turns
 * waiting rows into entries with buttons that pass or refuse them. Both sides work on the same row
 * objects, so a decision shows in the applicant's next list. A row starts as WAIT and becomes PASS
 * or FAIL, and that state also decides whether a phone number may apply again.
 */
import type { ApplicationRecord, ApplicationState, Kind } from '@/screens/partner/applications/requests';
import type { UserService } from '@/widget/script/url';
import { type Answers, refuse } from './answers';
import { decidable, passOrRefuse } from './decisions';
import { tell } from './inbox';
import { timeText } from './money';
import { trackingNumber } from './shipments';
import { accounts, table, type User } from './world';

interface Application extends ApplicationRecord { user: string; kind: Kind['id'] }
/**
 * One text with commas between the addresses, the form that `add` and the pictures of a decision
 * split again.
 */
const imgs = ['转账凭证1', '转账凭证2'].map(name => `/picture/card/${name}.png`).join(',');
/**
 * `more` is spread last, so a sample row can replace any of the defaults.
 */
const first = (id: number, kind: Kind['id'], status: ApplicationState, daysAgo: number, more: Partial<Application> = {}): Application =>
  ({ id, user: accounts.partner, kind, status, c_time: timeText(daysAgo), name: '苏晴', tel: '13800000004', imgs, remark: '', ...more });
const person = { idcard: '510106199004126021', addr: '四川省成都市武侯区科华南路36号' };
const region = { province: '四川省', city: '成都市', area: '武侯区' };

export const applications = table<Application>(() => [
  first(1, 'dls', 'FAIL', 40, { ...person, reason: '转款凭证看不清订单号，请重新拍摄后提交。' }),
  first(2, 'dls', 'PASS', 32, { ...person, remark: '请工作日送货', post_name: '顺丰速运', post_code: trackingNumber(3) }),
  first(3, 'jxs', 'WAIT', 1, { ...person, ...region }),
  first(4, 'yh', 'PASS', 6, { money: '11040.00', total_num: '30', receive_name: '赵一鸣', receive_tel: '13811112222', receive_num: '30', receive_addr: '四川省德阳市旌阳区泰山南路72号' }),
]);

const titles: Record<Kind['id'], string> = { dls: '代理商申请', jxs: '经销商申请', yh: '要货申请' };
// The filter runs on each call of this function, so a row drops out once a button has changed its
// status.
decidable('合伙人申请', () => applications.filter(({ status }) => status === 'WAIT').map(one => ({
  id: String(one.id), title: `${titles[one.kind]} ${one.name}`, details: [one.tel, one.receive_addr ?? one.addr ?? ''], pictures: one.imgs?.split(','),
  buttons: passOrRefuse(() => {
    Object.assign(one, { status: 'PASS', post_name: '顺丰速运', post_code: trackingNumber(0) });
    tell(one.user, `您的${titles[one.kind]}已通过。`);
  }, reason => {
    Object.assign(one, { status: 'FAIL', reason });
    tell(one.user, `您的${titles[one.kind]}未通过：${reason}`);
  }),
})));

/** Somebody who is one already, or whose application waits, can't apply again. */
function canApply(kind: Kind['id'], tel: string) {
  // Looks at the phone number and not at the account. Rows with FAIL are skipped, so a refused
  // applicant may try again.
  const before = applications.find(one => one.kind === kind && one.tel === tel && one.status !== 'FAIL');
  return before && refuse(before.status === 'PASS' ? '该手机号已通过申请，请勿重复提交' : '该手机号的申请正在审核中');
}
function add(kind: Kind['id'], { user_guid: _, ...fields }: Partial<ApplicationRecord> & { user_guid: string; name: string; tel: string; imgs: string }, user?: User) {
  // The owner comes from the caller's token; the `user_guid` that was sent is dropped above.
  if (!user) return refuse('请先登录');
  // A `yh` request may be repeated, so only the other two kinds are checked for an earlier
  // application.
  const refused = kind === 'yh' ? undefined : canApply(kind, fields.tel);
  if (refused) return refused;
  // An empty `imgs` splits into one empty address, which fails the test, so at least one picture
  // is required.
  if (fields.imgs.split(',').some(address => !/^https?:\/\//.test(address))) return refuse('转款凭证无效，请重新上传');
  // The set values come after `fields`, so a sent id or status can't replace them. The id is one
  // more than the row count: four rows give 5. That stays unique only while no row is removed.
  applications.unshift({ ...fields, id: applications.length + 1, user: user.guid, kind, status: 'WAIT', c_time: timeText() });
  return { msg: '提交成功' };
}
function listOf(kind: Kind['id'], user?: User) {
  // Without a user the guid is undefined and matches no row, so the list is empty and the count 0.
  const list = applications.filter(one => one.user === user?.guid && one.kind === kind);
  return { count: list.length, list };
}

/**
 * `canApply` gives undefined when nothing stands in the way, and the empty object then reports
 * success.
 */
export const applicationAnswers = {
  'My/vt_apply_can': ({ tel }) => canApply('dls', tel) ?? {},
  'Distributor/vt_apply_can': ({ tel }) => canApply('jxs', tel) ?? {},
  'My/vt_apply_add': (sent, { user }) => add('dls', sent, user),
  'Distributor/vt_apply_add': (sent, { user }) => add('jxs', sent, user),
  'Distributor/vt_get_add': (sent, { user }) => add('yh', sent, user),
  'My/vt_apply_list': (_, { user }) => listOf('dls', user),
  'Distributor/vt_apply_list': (_, { user }) => listOf('jxs', user),
  'Distributor/vt_get_list': (_, { user }) => listOf('yh', user),
} satisfies Partial<Answers<UserService>>;
