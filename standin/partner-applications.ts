/** Applications of agents, dealers and others who want to sell the dashcam. */
import type { ApplicationRecord, ApplicationState, ApplicationKind } from '@/screens/partner/applications/requests';
import type { UserService } from '@/widget/script/url';
import { registerPendingDecisions, createReviewButtons } from './decisions';
import { type Handlers, refuse } from './handlers';
import { sendToInbox } from './inbox';
import { createTrackingNumber } from './shipments';
import { getTimeText } from './times';
import { demoGuids, createResettableRows, update, type User } from './world';

interface Application extends ApplicationRecord {
  user: string;
  kind: ApplicationKind['id'];
}
const imgs = ['转账凭证1', '转账凭证2'].map(name => `/picture/card/${name}.png`).join(',');
const createExample = (
  id: number,
  kind: ApplicationKind['id'],
  status: ApplicationState,
  daysAgo: number,
  more: Partial<Application> = {},
): Application => ({
  id,
  user: demoGuids.partner,
  kind,
  status,
  c_time: getTimeText(daysAgo),
  name: '苏晴',
  tel: '13800000004',
  imgs,
  remark: '',
  ...more,
});
const person = { idcard: '510106199004126021', addr: '四川省成都市武侯区科华南路36号' };
const region = { province: '四川省', city: '成都市', area: '武侯区' };

export const applications = createResettableRows<Application>(() => [
  createExample(1, 'dls', 'FAIL', 40, { ...person, reason: '转款凭证看不清订单号，请重新拍摄后提交。' }),
  createExample(2, 'dls', 'PASS', 32, {
    ...person,
    remark: '请工作日送货',
    post_name: '顺丰速运',
    post_code: createTrackingNumber(3),
  }),
  createExample(3, 'jxs', 'WAIT', 1, { ...person, ...region }),
  createExample(4, 'yh', 'PASS', 6, {
    money: '11040.00',
    total_num: '30',
    receive_name: '赵一鸣',
    receive_tel: '13811112222',
    receive_num: '30',
    receive_addr: '四川省德阳市旌阳区泰山南路72号',
  }),
]);

const titles: Record<ApplicationKind['id'], string> = { dls: '代理商申请', jxs: '经销商申请', yh: '要货申请' };
registerPendingDecisions('合伙人申请', () =>
  applications
    .filter(({ status }) => status === 'WAIT')
    .map(one => ({
      id: String(one.id),
      title: `${titles[one.kind]} ${one.name}`,
      details: [one.tel, one.receive_addr ?? one.addr ?? ''],
      pictures: one.imgs?.split(','),
      buttons: createReviewButtons(
        () => {
          update(one, { status: 'PASS', post_name: '顺丰速运', post_code: createTrackingNumber(0) });
          sendToInbox(one.user, `您的${titles[one.kind]}已通过。`);
        },
        reason => {
          update(one, { status: 'FAIL', reason });
          sendToInbox(one.user, `您的${titles[one.kind]}未通过：${reason}`);
        },
      ),
    })),
);

/** Refuses a phone number that was accepted or whose application is still open. */
function refuseDuplicate(kind: ApplicationKind['id'], tel: string) {
  const existing = applications.find(one => one.kind === kind && one.tel === tel && one.status !== 'FAIL');
  return (
    existing && refuse(existing.status === 'PASS' ? '该手机号已通过申请，请勿重复提交' : '该手机号的申请正在审核中')
  );
}
function addApplication(
  kind: ApplicationKind['id'],
  {
    user_guid: _,
    ...fields
  }: Partial<ApplicationRecord> & { user_guid: string; name: string; tel: string; imgs: string },
  user?: User,
) {
  if (!user) return refuse('请先登录');
  const refusal = kind === 'yh' ? undefined : refuseDuplicate(kind, fields.tel);
  if (refusal) return refusal;
  if (fields.imgs.split(',').some(address => !/^https?:\/\//.test(address))) return refuse('转款凭证无效，请重新上传');
  applications.unshift({
    ...fields,
    id: applications.length + 1,
    user: user.guid,
    kind,
    status: 'WAIT',
    c_time: getTimeText(),
  });
  return { msg: '提交成功' };
}
function applicationsOf(kind: ApplicationKind['id'], user?: User) {
  const list = applications
    .filter(one => one.user === user?.guid && one.kind === kind)
    .sort((one, other) => (one.c_time < other.c_time ? 1 : -1));
  return { count: list.length, list };
}

export const agentApplicationHandlers = {
  'My/vt_apply_can': ({ tel }) => refuseDuplicate('dls', tel) ?? {},
  'Distributor/vt_apply_can': ({ tel }) => refuseDuplicate('jxs', tel) ?? {},
  'My/vt_apply_add': (requestFields, { user }) => addApplication('dls', requestFields, user),
  'Distributor/vt_apply_add': (requestFields, { user }) => addApplication('jxs', requestFields, user),
  'Distributor/vt_get_add': (requestFields, { user }) => addApplication('yh', requestFields, user),
  'My/vt_apply_list': (_, { user }) => applicationsOf('dls', user),
  'Distributor/vt_apply_list': (_, { user }) => applicationsOf('jxs', user),
  'Distributor/vt_get_list': (_, { user }) => applicationsOf('yh', user),
} satisfies Partial<Handlers<UserService>>;
