/** Membership packages, and the benefits that members have. */
import type { MemberBenefit, MemberItem, MemberPackage } from '@/screens/promotions/membership/requests';
import type { UserService } from '@/widget/script/url';
import { type Coupon, coupons, type CouponType, giveCoupon, getCouponState } from './coupons';
import { addGrowth } from './growth';
import { type Handlers, refuse } from './handlers';
import { notifyInviteeListeners } from './invitee-events';
import { md5 } from './md5';
import { prepareBill } from './money';
import { giveYearOfRescue } from './rescue';
import { createTrackingNumber } from './shipments';
import { DAY_MS, formatDate, getDateText } from './times';
import { MEMBER_DISCOUNT_YUAN, services } from './wash/services';
import { demoGuids, isIdNumber, MEMBER_LEVEL, createResettableRows, update, type User } from './world';

const WASH_PACKAGE_GUID = process.env.VITE_WASH_PACKAGE || '7e06dec4ff0a179c5ed535d9e980dce2';

interface Package extends MemberPackage {
  /** Goods to ship. */
  items: string[];
  hasRescue?: boolean;
  /** How many washes at the user's door are included. */
  washCount?: number;
}
const createPictureNames = (name: string, count: number) =>
  Array.from({ length: count }, (_, i) => `pic/meal-${name}-${i + 1}.jpg`);
const packages: Package[] = [
  {
    meal_guid: 'meal-car',
    meal_name: '美车服务会员礼包',
    meal_price: '399',
    meal_imgpaths: 'goods/保养礼包.png',
    vip_meal_info: '机油和车载香薰到家，全年道路救援',
    is_trial: 'NO',
    is_addr: 'YES',
    vip_meal: createPictureNames('car', 3),
    items: ['全合成机油 4L', '车载香薰'],
    hasRescue: true,
  },
  {
    meal_guid: 'meal-service',
    meal_name: '车服务大礼包',
    meal_price: '298',
    meal_imgpaths: 'goods/服务礼包.png',
    vip_meal_info: '全年道路救援，代办年审一次',
    is_trial: 'NO',
    is_addr: 'NO',
    vip_meal: createPictureNames('service', 2),
    items: [],
    hasRescue: true,
  },
  {
    meal_guid: 'meal-safe',
    meal_name: '安心出行礼包',
    meal_price: '199',
    meal_imgpaths: 'goods/出行礼包.png',
    vip_meal_info: '代办年审一次，代缴违章免一次手续费，需实名认证',
    is_trial: 'YES',
    is_addr: 'NO',
    vip_meal: createPictureNames('safe', 2),
    items: [],
  },
  {
    meal_guid: WASH_PACKAGE_GUID,
    meal_name: '美车服务',
    meal_price: '298',
    meal_imgpaths: 'goods/洗车礼包.png',
    vip_meal_info: '12次上门洗车，车在哪里就洗到哪里',
    is_trial: 'NO',
    is_addr: 'NO',
    is_car: 'YES',
    vip_meal: createPictureNames('wash', 6),
    items: [],
    washCount: 12,
  },
  {
    meal_guid: 'meal-light',
    meal_name: '轻享会员',
    meal_price: '99',
    meal_imgpaths: 'goods/轻享礼包.png',
    vip_meal_info: '上门洗车和商城购物享会员价',
    vip_meal: createPictureNames('light', 1),
    items: ['会员车贴'],
  },
];
const toMemberPackage = ({
  items: _items,
  hasRescue: _hasRescue,
  washCount: _washCount,
  ...memberPackage
}: Package): MemberPackage => memberPackage;
export const findMemberPackage = (guid: string) => packages.find(({ meal_guid }) => meal_guid === guid);

/** Members of the car-wash service by city. A city needs `MEMBERS_NEEDED` to start. */
const washCities = [
  { code: '510100', count: 1268 },
  { code: '500100', count: 356 },
];
const MEMBERS_NEEDED = 500;

/** A member's benefit. Once claimed it has the coupon's state; `isExpired`: it ran out before. */
interface Benefit extends Omit<MemberBenefit, 'ev_status'> {
  isOther?: true;
  coupon?: string;
  isExpired?: true;
}
interface Membership {
  user: string;
  packageGuid: string;
  end: string;
  items: MemberItem[];
  benefits: Benefit[];
}

const benefitKinds: Record<string, { name: string; desc: string; coupon: [free: string, type: CouponType] }> = {
  XC: { name: '上门洗车券', desc: '在洗车小程序中使用', coupon: ['¥30', 'WASH'] },
  WZ: { name: '违章代缴立减', desc: '代缴一次免手续费', coupon: ['1次', 'WZ'] },
  NS: { name: '年审代办优惠', desc: '免费代办一次年审', coupon: ['1次', 'NS'] },
};
const createBenefit = (guid: string, type: string, more: Partial<Benefit> = {}): Benefit => ({
  guid,
  type,
  img: `fun/${benefitKinds[type]!.name}.png`,
  name: benefitKinds[type]!.name,
  desc: benefitKinds[type]!.desc,
  ...more,
});
const createBenefits = () => [
  ...Object.keys(benefitKinds).map(type => createBenefit(`gift-${type}`, type)),
  createBenefit('more-NS', 'NS', { name: '新车年审礼遇', isOther: true }),
];

const findOwnerCoupon = (type: CouponType, state: 'NO' | 'YES') =>
  coupons.find(({ user, ev_type, ev_status }) => user === demoGuids.owner && ev_type === type && ev_status === state)
    ?.guid;
const memberships = createResettableRows<Membership>(() => [
  {
    user: demoGuids.owner,
    packageGuid: 'meal-car',
    end: getDateText(-214),
    items: [
      {
        pic_path: 'goods/机油.png',
        name: '全合成机油 4L',
        desc: '5W-30，适合各种天气',
        status: 'NO',
        shipping_name: '顺丰速运',
        shipping_code: createTrackingNumber(1),
      },
      {
        pic_path: 'goods/香薰.png',
        name: '车载香薰',
        desc: '木质香，可用60天',
        status: 'YES',
        shipping_name: '中通快递',
        shipping_code: createTrackingNumber(30),
      },
    ],
    benefits: [
      createBenefit('gift-XC', 'XC', { coupon: findOwnerCoupon('WASH', 'NO') }),
      createBenefit('gift-WZ', 'WZ', { coupon: findOwnerCoupon('WZ', 'NO') }),
      createBenefit('gift-NS', 'NS'),
      createBenefit('gift-used', 'XC', { name: '精致洗车券', coupon: findOwnerCoupon('SRBWASH', 'YES') }),
      createBenefit('gift-old', 'WZ', { name: '首次代缴免费', isExpired: true }),
      createBenefit('more-NS', 'NS', {
        name: '年审代办',
        desc: '免费代办一次',
        coupon: findOwnerCoupon('NS', 'NO'),
        isOther: true,
      }),
      createBenefit('more-WZ', 'WZ', { name: '节日代缴礼遇', desc: '节假日期间可领', isOther: true }),
    ],
  },
  {
    user: demoGuids.partner,
    packageGuid: WASH_PACKAGE_GUID,
    end: getDateText(-90),
    items: [],
    benefits: createBenefits(),
  },
]);
const findMembership = (user?: User) => memberships.find(one => one.user === user?.guid);

const getBenefitState = ({ coupon, isExpired }: Benefit) =>
  isExpired
    ? 'GUOQI'
    : coupon
      ? getCouponState(coupons.find(({ guid }) => guid === coupon) ?? ({ ev_status: 'GUOQI' } as Coupon))
      : 'WAIT';
const memberRights = [
  ['道路救援', '全年不限次数，激活后24小时生效'],
  ['会员价', `上门洗车每次减${MEMBER_DISCOUNT_YUAN}元，商城购物95折`],
  ['代办年审', '资料寄送到家，不用排队'],
  ['专属客服', '7×24小时优先接听'],
  ['签到红包', '按积分的万分之五发放'],
] as const;

const YEAR_DAYS = 365;
const YEAR_MS = YEAR_DAYS * DAY_MS;
/** Pays for the cheapest wash, also of a large car. */
const createWashCoupon = () => ({
  coupon_name: '上门洗车券',
  desc: '可抵一次外观标准洗车',
  free: `¥${services[0]!.suvPrice - MEMBER_DISCOUNT_YUAN}`,
  ev_type: 'WASH' as const,
  valid_time: getDateText(-YEAR_DAYS),
});
/** Adds a year of membership, with gifts. */
export function addMembership(user: User, memberPackage: Package, order: string, city: string) {
  if (user.level < MEMBER_LEVEL) {
    update(user, { level: MEMBER_LEVEL, city });
    notifyInviteeListeners(user, 'member');
  }
  const old = findMembership(user);
  const from = Math.max(Date.now(), old ? Date.parse(old.end) : 0);
  const items = memberPackage.items.map(name => ({
    pic_path: `goods/${name}.png`,
    name,
    desc: '已为您发货',
    status: 'NO',
    shipping_name: '顺丰速运',
    shipping_code: createTrackingNumber(),
  }));
  if (old) memberships.splice(memberships.indexOf(old), 1);
  memberships.push({
    user: user.guid,
    packageGuid: memberPackage.meal_guid,
    end: formatDate(from + YEAR_MS),
    items: [...items, ...(old?.items ?? [])],
    benefits: createBenefits(),
  });
  if (memberPackage.hasRescue) giveYearOfRescue(user, order);
  for (let i = 0; i < (memberPackage.washCount ?? 0); i++) giveCoupon(user, createWashCoupon());
  addGrowth(user, Number(memberPackage.meal_price));
}

export const membershipHandlers = {
  'Member/getEquityPic': () => [1, 2, 3].map(i => `/picture/pic/member-${i}.jpg`),
  'Member/mealList': ({ cityCode }) => {
    if (!cityCode || cityCode === '0') return refuse('请选择您的常驻城市');
    const list = packages.map(memberPackage => ({ ...toMemberPackage(memberPackage), vip_meal: undefined }));
    return { banner: { count: list.length, list } };
  },
  'member/mealInfo': ({ meal_guid }) => {
    const memberPackage = findMemberPackage(meal_guid);
    if (!memberPackage) return refuse('礼包不存在');
    return {
      data: {
        meal_info: toMemberPackage(memberPackage),
        share: {
          title: `${memberPackage.meal_name}，一年只要${memberPackage.meal_price}元`,
          desc: memberPackage.vip_meal_info,
          icon: `/picture/${memberPackage.meal_imgpaths}`,
        },
      },
    };
  },
  'member/washService': ({ city_code }) => ({
    data: { count: washCities.find(({ code }) => code === city_code)?.count ?? 0, member_num: MEMBERS_NEEDED },
  }),
  'Member/createOrder': (fields, { user }) => {
    if (!user) return refuse('请先登录');
    const memberPackage = findMemberPackage(fields.mealGuid);
    if (!memberPackage) return refuse('礼包不存在');
    if (fields.encryptData !== md5(user.guid + memberPackage.meal_price)) return refuse('订单信息有误，请重新选择套餐');
    if (!fields.cityCode || !fields['vipCity ']) return refuse('请选择您的常驻城市');
    if (memberPackage.is_addr === 'YES' && !fields.addr) return refuse('请选择收货地址');
    if (memberPackage.is_trial === 'YES' && !(fields.name && fields.idCard))
      return refuse('升级会员需要填写真实身份信息');
    if (memberPackage.is_trial === 'YES' && !isIdNumber(fields.idCard)) return refuse('身份证号不正确');
    const order = prepareBill(
      user,
      {
        amount: memberPackage.meal_price,
        name: memberPackage.meal_name,
        goodsCode: 'MEM',
        onPaid: () => {
          if ('orderNum' in order) addMembership(user, memberPackage, order.orderNum, fields.cityCode);
        },
      },
      fields.payType,
    );
    if (!('orderNum' in order)) return order;
    const { orderNum, payMoney, goodsName, orderTime, order_info, goods, bam } = order;
    return {
      order_num: orderNum,
      pay_money: payMoney,
      goods_name: goodsName,
      order_time: orderTime,
      order_info,
      goods,
      bam,
      grow: memberPackage.meal_price,
      pro_type: memberPackage.hasRescue ? 'CARS1' : '',
    };
  },
  'Member/memCenter': (_, { user }) => {
    const membership = findMembership(user);
    const wash = findMemberPackage(WASH_PACKAGE_GUID)!;
    if (!user || !membership) return refuse('您还不是会员');
    const ownPackage = findMemberPackage(membership.packageGuid);
    const list = (isOther: boolean) =>
      membership.benefits
        .filter(one => Boolean(one.isOther) === isOther)
        .map(one => ({
          guid: one.guid,
          type: one.type,
          img: one.img,
          name: one.name,
          desc: one.desc,
          ev_status: getBenefitState(one),
        }));
    return {
      name: user.name,
      header: user.header,
      mem_endtime: membership.end,
      meal_name: ownPackage?.meal_name ?? '',
      mem_repeat: {
        show: 1,
        pic_path: `/picture/${wash.meal_imgpaths}`,
        name: '洗车服务礼包',
        re_meal: membership.packageGuid === WASH_PACKAGE_GUID ? 0 : 1,
        meal_guid: WASH_PACKAGE_GUID,
      },
      mem_item: { list: membership.items },
      mem_coupon: { list: list(false) },
      other_ser: { list: list(true) },
      mem_equity: {
        list: memberRights
          .filter(([name]) => name !== '道路救援' || ownPackage?.hasRescue)
          .map(([name, desc]) => ({ icon: `fun/${name}.png`, name, desc })),
      },
    };
  },
  'Member/getCoupon': ({ guid }, { user }) => {
    const ownBenefit = findMembership(user)?.benefits.find(one => one.guid === guid);
    if (!user || !ownBenefit || getBenefitState(ownBenefit) !== 'WAIT') return refuse('该优惠已领取或已失效');
    const {
      desc,
      coupon: [free, ev_type],
    } = benefitKinds[ownBenefit.type]!;
    ownBenefit.coupon = giveCoupon(user, { coupon_name: ownBenefit.name, desc, free, ev_type }).guid;
    return { msg: '领取成功' };
  },
} satisfies Partial<Handlers<UserService>>;
