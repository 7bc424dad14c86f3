/** The user's account: personal data, addresses, identity check, passwords and messages. */
import type { IdentityRecord } from '@/screens/account/requests';
import { type AddressRecord, type LaunchButton } from '@/widget/requests';
import type { UserService } from '@/widget/script/url';
import { getRegionCode } from './cities';
import { countUnusedCoupons } from './coupons';
import { registerPendingDecisions, createReviewButtons } from './decisions';
import { getGrowth } from './growth';
import { type Handlers, refuse } from './handlers';
import { inbox, sendToInbox } from './inbox';
import { createPageButton } from './launch-buttons';
import { calculateBalance } from './money';
import { giveRewardIfDue } from './rewards';
import { formatTime } from './times';
import { transferVehicle, getVehicles } from './vehicles';
import { hasCard } from './wallet';
import { demoGuids, isSmsCodeCorrect, getRoleName, createResettableRows, update, type User, users } from './world';

/** The page uses only indexes 0, 2, 4, 6 and 8. */
const buttons: LaunchButton[] = [
  createPageButton('OA中心', 'oaCenterIndex', 'oa-index', { win_url: 'oa-index.html', is_login: 'NO' }),
  createPageButton('会员中心', 'userActivity', 'user-activity'),
  createPageButton('推广有礼', 'goToPromote', 'user-mission-center', { win_url: 'user-mission-center.html' }),
  createPageButton('成长中心', 'userGrownCenter', 'user-grown-center'),
  createPageButton('我的车库', 'openCarInfo', 'public/pb-choose'),
  createPageButton('帮助中心', 'userHelpCenter', 'help', {
    btn_type: 'URL',
    win_url: 'win-help.html',
    web_url: '/web/help.html',
    is_login: 'NO',
  }),
  createPageButton('地址管理', 'userMyAddr', 'user-my-addr'),
  createPageButton('我的订单', 'userMyOrder', 'user-my-order'),
  createPageButton('设置', 'userSet', 'user-setting'),
].map((button, i) => ({ ...button, id: i + 1 }));

const addresses = createResettableRows<AddressRecord & { user: string }>(() => [
  {
    id: '1',
    user: demoGuids.owner,
    person: '林知夏',
    tel: '13800000001',
    addr: '四川省成都市武侯区天府三街218号3栋1单元1201',
    cityCode: '5101',
    prov: '四川省',
    city: '成都市',
    county: '武侯区',
    street: '天府三街218号3栋1单元1201',
    is_default: 1,
  },
  {
    id: '2',
    user: demoGuids.owner,
    person: '林先生',
    tel: '13800000009',
    addr: '重庆市渝中区解放碑步行街8号',
    cityCode: '5001',
    prov: '重庆市',
    city: '市辖区',
    county: '渝中区',
    street: '解放碑步行街8号',
    is_default: 2,
  },
  {
    id: '3',
    user: demoGuids.partner,
    person: '苏晴',
    tel: '13800000004',
    addr: '四川省成都市武侯区科华南路36号',
    cityCode: '5101',
    prov: '四川省',
    city: '成都市',
    county: '武侯区',
    street: '科华南路36号',
    is_default: 1,
  },
]);
export const getAddresses = (user?: User) => addresses.filter(address => address.user === user?.guid);
type AddressFields = Partial<
  Record<'person' | 'tel' | 'provice' | 'city' | 'county' | 'street' | 'is_default', string>
>;
function writeAddress(
  address: AddressRecord & { user: string },
  { provice = '', city = '', county = '', street = '', person = '', tel = '', is_default }: AddressFields,
) {
  if (is_default === '1') for (const other of addresses) if (other.user === address.user) other.is_default = 2;
  update(address, {
    person,
    tel,
    cityCode: getRegionCode(provice, city),
    prov: provice,
    city,
    county,
    street,
    addr: `${provice}${city === '市辖区' ? '' : city}${county}${street}`,
    is_default: Number(is_default),
  });
}

/** Profile data that `users` doesn't have. */
const profiles = createResettableRows<{ user: string; sex: string; identity?: IdentityRecord }>(() => [
  {
    user: demoGuids.owner,
    sex: '女',
    identity: {
      auth_status: 'YES',
      name: '林知夏',
      card: '510104199203151220',
      img1: 'id-front.png',
      img2: 'id-back.png',
    },
  },
]);
/** The user's profile; adds an empty one if there is none. */
export function getOrCreateProfile(user: User) {
  let profile = profiles.find(one => one.user === user.guid);
  if (!profile) profiles.push((profile = { user: user.guid, sex: '' }));
  return profile;
}

registerPendingDecisions('实名认证', () =>
  profiles.flatMap(({ user, identity }) => {
    if (identity?.auth_status !== 'WAIT') return [];
    return [
      {
        id: user,
        title: identity.name,
        details: [identity.card],
        pictures: [identity.img1, identity.img2].map(name => `card/${name}`),
        buttons: createReviewButtons(
          () => {
            identity.auth_status = 'YES';
            sendToInbox(user, '您的实名认证已通过。');
          },
          reason => {
            identity.auth_status = 'ERR';
            sendToInbox(user, `您的实名认证未通过：${reason}`);
          },
        ),
      },
    ];
  }),
);

const refuseGuest = () => refuse('请先登录');
type UserHandler = (user: User) => object;
const withUser = (user: User | undefined, handler: UserHandler) =>
  user ? (handler(user) as { msg: string }) : refuseGuest();

export const profileHandlers = {
  'My/myIndex': (_, { user }) => ({
    user: { name: user?.name ?? '', header: user?.header ?? '', img1: '', img2: '', user_type: user?.level ?? 0 },
    money: {
      mJin: calculateBalance(user, 'wallet').toFixed(2),
      new_point: calculateBalance(user, 'points').toString(),
      new_redPaper: calculateBalance(user, 'red').toFixed(2),
      coupon: String(countUnusedCoupons(user)),
      growth: String(getGrowth(user)),
      bamboo: calculateBalance(user, 'bamboo').toString(),
    },
    shop: { wait_fahuo: 0, wait_receive: 0, count: 0 },
    btn: buttons,
  }),
  'My/msgNum': (_, { user }) => {
    const countUnread = (type: string) =>
      inbox.filter(message => message.user === user?.guid && message.type === type && !message.read).length;
    return { noread_xitong: countUnread('1'), noread_tujian: countUnread('2') };
  },
  'My/msgList': ({ type }, { user }) => {
    const list = inbox.filter(message => message.user === user?.guid && message.type === type);
    for (const message of list) message.read = true;
    return list.length ? { list } : refuse('暂无消息');
  },
  'My/feedBack': () => ({ msg: '感谢您的反馈，我们会尽快处理' }),

  'My/userInfo': (_, { user }) => {
    if (!user) return refuseGuest();
    const { sex, identity } = getOrCreateProfile(user);
    return {
      tel: user.tel,
      name: user.name,
      sex,
      header: user.header,
      user_type: getRoleName(user),
      last_login_time: formatTime(user.lastLogin),
      reg_time: formatTime(user.registeredAt),
      birthday: '1992-03-15',
      open_gid: user.openid ?? '',
      card_auth: (identity?.auth_status ?? 'NO') as 'YES',
      agent_name: identity?.name ?? '',
    };
  },
  'My/updateHeader': ({ header }, { user }) =>
    withUser(user, currentUser => {
      currentUser.header = header;
      return {};
    }),
  'My/updateName': ({ name }, { user }) =>
    withUser(user, currentUser => {
      currentUser.name = name;
      return {};
    }),
  'My/updateSex': ({ sex }, { user }) =>
    withUser(user, currentUser => {
      getOrCreateProfile(currentUser).sex = sex;
      giveRewardIfDue(currentUser, '完善个人信息');
      return {};
    }),
  'My/bindWx': ({ openid }, { user }) => {
    if (users.some(other => other.openid === openid)) return refuse('该微信已绑定其他账号');
    return withUser(user, currentUser => {
      currentUser.openid = openid;
      return { msg: '绑定成功' };
    });
  },
  'My/telUpdate': ({ tel, code, oldCode }, { user }) => {
    if (!user) return refuseGuest();
    if (user.tel && !isSmsCodeCorrect(user.tel, oldCode ?? '')) return refuse('原手机号的验证码错误');
    if (!isSmsCodeCorrect(tel, code)) return refuse('新手机号的验证码错误');
    if (users.some(other => other.tel === tel)) return refuse('该手机号已被使用');
    user.tel = tel;
    return { msg: '更换成功' };
  },
  'My/userCardQuery': (_, { user }) => (user && getOrCreateProfile(user).identity) ?? refuse('没有提交过资料'),
  'My/userCardSave': ({ name, card, img1, img2 }, { user }) =>
    withUser(user, currentUser => {
      getOrCreateProfile(currentUser).identity = { auth_status: 'WAIT', name, card, img1, img2 };
      giveRewardIfDue(currentUser, '实名认证');
      return {};
    }),

  'My/addrList': (_, { user }) => ({ count: getAddresses(user).length, list: getAddresses(user) }),
  'My/addrAdd': (fields, { user }) =>
    withUser(user, currentUser => {
      const address = { id: String(Date.now()), user: currentUser.guid } as (typeof addresses)[number];
      addresses.push(address);
      writeAddress(address, fields);
      return { msg: '添加成功' };
    }),
  'My/addrEdit': (fields, { user }) => {
    const address = getAddresses(user).find(one => one.id === fields.id);
    if (!address) return refuse('地址不存在');
    writeAddress(address, fields);
    return { msg: '修改成功' };
  },
  'My/addrDel': ({ id }, { user }) => {
    const address = getAddresses(user).find(one => one.id === id);
    if (!address) return refuse('地址不存在');
    addresses.splice(addresses.indexOf(address), 1);
    return { msg: '删除成功' };
  },
  'My/setDefaultAddr': ({ id }, { user }) => {
    for (const address of getAddresses(user)) address.is_default = address.id === id ? 1 : 2;
    return { msg: '设置成功' };
  },

  'My/mySet': (_, { user }) => ({
    is_bank: hasCard(user) ? 'YES' : 'NO',
    tel: user?.tel ?? '',
    is_pas: user?.password ? 'YES' : 'NO',
    is_paypass: user?.payPassword ? 'YES' : 'NO',
  }),
  'My/login_out': () => ({}),
  'User/logOffUser': (_, { user }) =>
    withUser(user, currentUser => {
      for (const vehicle of getVehicles(currentUser.guid)) transferVehicle(vehicle);
      for (const invitee of users)
        if (invitee.inviterGuid === currentUser.guid) invitee.inviterGuid = currentUser.inviterGuid;
      users.splice(users.indexOf(currentUser), 1);
      return { msg: '账号已注销' };
    }),
  'My/psUpdateb': ({ ps, tel, code }, { user }) => {
    if (user?.tel !== tel || !isSmsCodeCorrect(tel, code)) return refuse('验证码错误');
    user.password = ps;
    return { msg: '设置成功' };
  },
  'My/psSet': ({ ps, rePs }, { user }) => {
    if (!user) return refuseGuest();
    if (user.password) return refuse('您已设置过登录密码');
    if (!ps || ps !== rePs) return refuse('密码不一致');
    user.password = ps;
    return { msg: '设置成功' };
  },
  'My/setpaypwd': ({ code, pwdstr }, { user }) => {
    if (!user || !isSmsCodeCorrect(user.tel, code)) return refuse('验证码错误');
    user.payPassword = pwdstr;
    return { msg: '设置成功' };
  },
} satisfies Partial<Handlers<UserService>>;
