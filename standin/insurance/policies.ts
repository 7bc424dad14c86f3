/** Insurance policies, and what those paid by day have cost so far. */
import type { CompulsoryPolicy, CommercialPolicy, PolicyPackageCode } from '@/screens/insurance/policies/requests';
import type { CoverageChoice } from '@/screens/insurance/quote/requests';
import type { UserService } from '@/widget/script/url';
import { registerPendingDecisions } from '../decisions';
import { type Handlers, refuse } from '../handlers';
import { addExampleBill, refundAndNotify } from '../money';
import { createTrackingNumber } from '../shipments';
import { DAY_MS, formatDate } from '../times';
import { demoGuids, createResettableRows, update, type User } from '../world';
import { type Insurer, getInsurer } from './insurers';
import { toSeconds, DEFAULT_COVERAGE } from './quotes';
import { calculateCompulsoryPrices, calculatePremiums } from './tariff';

interface AnyPolicy {
  guid: string;
  user: string;
  car: string;
  plate: string;
  owner: string;
  owner_idcard: string;
  insurer: Insurer;
  order: string;
  quotedAt: number;
  paidAt: number;
  from: number;
  until: number;
  /** Policy number; empty until issued. */
  number: string;
  sign: string;
}
export interface Commercial extends AnyPolicy {
  kind: 'commercial';
  status: CommercialPolicy['status'];
  package: PolicyPackageCode;
  choice: CoverageChoice;
  /** Yearly premium. `paidAmount` is what the user paid for the package, without its `deposit`. */
  fpj: string;
  paidAmount: string;
  deposit: string;
  pricePerDrivenDay: string;
  pricePerParkedDay: string;
  days: number;
  renewals?: { money: string; paidAt: number }[];
}
export interface Compulsory extends AnyPolicy {
  kind: 'compulsory';
  status: CompulsoryPolicy['status'];
  price: ReturnType<typeof calculateCompulsoryPrices>;
  address: string;
  trackingNumber: string;
  rejectionReason: string;
}

const YEAR_DAYS = 365;

let lastNumber = 60018800;
const createPolicyNumber = (letters: string) => `${letters}${new Date().getFullYear()}${++lastNumber}`;

/** Example policies for other cars, so that the demo owner's own can still be insured. */
function createExamplePolicies(): (Commercial | Compulsory)[] {
  const now = Date.now();
  const base = (guid: string, plate: string, id: string, daysAgo: number): Omit<AnyPolicy, 'number'> => ({
    guid,
    user: demoGuids.owner,
    car: `car-of-${guid}`,
    plate,
    owner: '林知夏',
    owner_idcard: '510104199203151220',
    insurer: getInsurer(id),
    order: `BX${guid.toUpperCase()}`,
    quotedAt: now - (daysAgo + 1) * DAY_MS,
    paidAt: now - (daysAgo + 0.9) * DAY_MS,
    from: now - daysAgo * DAY_MS,
    until: now + (YEAR_DAYS - daysAgo) * DAY_MS,
    sign: 'sign-林知夏.png',
  });
  const { sum: fpj } = calculatePremiums(DEFAULT_COVERAGE, 1);
  const commercial = {
    kind: 'commercial',
    choice: DEFAULT_COVERAGE,
    fpj,
    pricePerDrivenDay: '12.60',
    pricePerParkedDay: '3.20',
    days: YEAR_DAYS,
    paidAmount: fpj,
    deposit: '0.00',
  } as const;
  const compulsory = {
    kind: 'compulsory',
    price: calculateCompulsoryPrices('PERSON'),
    address: '林知夏|四川省成都市武侯区天府三街218号3栋1单元1201|13800000001',
    trackingNumber: '',
    rejectionReason: '',
  } as const;
  const waiting = base('p6', '川AF61288', '1', 0);
  addExampleBill(
    waiting.user,
    waiting.order,
    { amount: compulsory.price.now_pay_jqx, name: `交强险车船税 ${waiting.plate}`, goodsCode: 'JQX' },
    'WXPAY',
    0.9,
  );
  return [
    {
      ...base('p1', '川A5D22Q', '2', 40),
      ...commercial,
      status: 'OK',
      package: 'LMK',
      number: 'SY2026880101',
      paidAmount: '500.00',
      deposit: '500.00',
    },
    {
      ...base('p2', '川A9K03M', '3', 56),
      ...commercial,
      status: 'OK',
      package: 'BNT',
      number: 'SY2026880102',
      days: 90,
      until: now + 34 * DAY_MS,
      paidAmount: '882.00',
      deposit: '196.00',
      pricePerDrivenDay: '9.80',
    },
    { ...base('p3', '川AF61288', '1', 0), ...commercial, status: 'PAY', package: 'YEAR', number: '' },
    {
      ...base('p4', '川A3N77T', '6', 120),
      ...commercial,
      status: 'OK',
      package: 'CRL',
      number: 'SY2026880104',
      paidAmount: '680.00',
      deposit: '300.00',
    },
    {
      ...base('p5', '川A5D22Q', '2', 40),
      ...compulsory,
      status: 'BUY',
      number: 'JQ2026770101',
      trackingNumber: createTrackingNumber(2),
    },
    { ...waiting, ...compulsory, status: 'PAY', number: '' },
    {
      ...base('p7', '川A0H55P', '8', 3),
      ...compulsory,
      status: 'ERR',
      number: '',
      rejectionReason: '车架号与行驶证不一致，保费已退回，请重新报价',
    },
  ];
}
/** All paid policies. */
export const policies = createResettableRows(createExamplePolicies);
export const getPolicies = (user?: User) => policies.filter(policy => policy.user === user?.guid);

/** Whether a car has this kind of insurance already. */
export const isInsured = (carGuid: string, kind: (Commercial | Compulsory)['kind']) =>
  policies.some(
    policy => policy.car === carGuid && policy.kind === kind && policy.status !== 'ERR' && policy.until > Date.now(),
  );

function issuePolicy(policy: Commercial | Compulsory) {
  policy.from = Date.now() + DAY_MS;
  policy.until = policy.from + (policy.kind === 'commercial' ? policy.days : YEAR_DAYS) * DAY_MS;
  policy.number = createPolicyNumber(policy.kind === 'commercial' ? 'SY' : 'JQ');
  policy.status = policy.kind === 'commercial' ? 'OK' : 'BUY';
  if (policy.kind === 'compulsory') policy.trackingNumber = createTrackingNumber();
}
function rejectPolicy(policy: Compulsory, rejectionReason: string) {
  update(policy, { status: 'ERR', rejectionReason });
  const name = `交强险车船税 ${policy.plate}`;
  refundAndNotify(policy.order, { part: 'JQX', name, amount: policy.price.now_pay_jqx });
}
function getIssueButtons(policy: Commercial | Compulsory) {
  const issueButton = { label: '出单', act: () => issuePolicy(policy) };
  if (policy.kind === 'commercial') return [issueButton];
  return [issueButton, { label: '信息有误', ask: '原因', act: (reason: string) => rejectPolicy(policy, reason) }];
}
registerPendingDecisions('保险出单', () =>
  policies
    .filter(({ status }) => status === 'PAY')
    .map(policy => ({
      id: policy.guid,
      title: `${policy.insurer.name} ${policy.plate}`,
      user: policy.user,
      details: [policy.kind === 'commercial' ? '商业险' : '交强险和车船税', `订单号 ${policy.order}`],
      buttons: getIssueButtons(policy),
    })),
);

const toCommercialRow = (policy: Commercial): CommercialPolicy => ({
  guid: policy.guid,
  bx_com_id: policy.insurer.id,
  bx_name: policy.insurer.name,
  status: policy.status,
  bj_num: `BJ${policy.order}`,
  bx_num: policy.number,
  bx_start_date: formatDate(policy.from),
  bx_end_date: formatDate(policy.until),
  bao_type: policy.package,
  car_num: policy.plate,
  car_guid: policy.car,
  order_num: policy.order,
});
const toCompulsoryRow = (policy: Compulsory): CompulsoryPolicy => ({
  com_guid: policy.insurer.id,
  bx_name: policy.insurer.name,
  status: policy.status,
  bj_num: `BJ${policy.order}`,
  start_time: formatDate(policy.from),
  end_time: formatDate(policy.until),
  bao_date: toSeconds(policy.quotedAt),
  jqx_err: policy.rejectionReason,
  car_num: policy.plate,
  car_guid: policy.car,
  order_num: policy.order,
});
const isCommercial = (policy: Commercial | Compulsory) => policy.kind === 'commercial';
const isCompulsory = (policy: Commercial | Compulsory) => policy.kind === 'compulsory';

const countDaysLeft = ({ until }: AnyPolicy) => Math.max(0, Math.ceil((until - Date.now()) / DAY_MS));
export const findOwnCommercialPolicy = (guid: string, user?: User) =>
  getPolicies(user)
    .filter(isCommercial)
    .find(policy => policy.guid === guid);
const refuseUnknownPolicy = () => refuse('没有找到这份保单');

function toCompulsoryDetail(policy?: Compulsory) {
  if (!policy) return refuseUnknownPolicy();
  const {
    order,
    status,
    plate,
    owner,
    owner_idcard,
    insurer,
    number,
    price,
    from,
    until,
    address,
    trackingNumber,
    sign,
  } = policy;
  return {
    info: {
      order_num: order,
      status,
      car_num: plate,
      owner,
      owner_idcard,
      bx_name: insurer.name,
      jqx_num: number,
      jqx_p: price.jqx_p,
      ccs_p: price.jqx_ccs_p,
      start_time: formatDate(from),
      end_time: formatDate(until),
      addrs: address,
      send_no: trackingNumber,
      jqx_sign: sign,
    },
  };
}

const MAX_FEE_DAYS = 12;
export const policyHandlers = {
  'Bx/myBx': ({ index }, { user }) => {
    const ownPolicies = getPolicies(user);
    const list =
      index === '1'
        ? ownPolicies.filter(isCommercial).map(toCommercialRow)
        : index === '2'
          ? ownPolicies.filter(isCompulsory).map(toCompulsoryRow)
          : [];
    return { count: list.length, list };
  },
  'Bx/fdlInfo': ({ carGuid }, { user }) => {
    const policy = getPolicies(user)
      .filter(isCommercial)
      .find(({ car }) => car === carGuid);
    if (!policy) return refuseUnknownPolicy();
    return {
      info: {
        ...policy.choice,
        car_num: policy.plate,
        owner: policy.owner,
        bx_name: policy.insurer.name,
        status: policy.status,
        baoType: policy.package,
        drive_price: policy.package === 'YEAR' ? '' : policy.pricePerDrivenDay,
        nodrive_price: policy.pricePerParkedDay,
        fpj_money: policy.fpj,
        bx_start_date: formatDate(policy.from),
        bx_end_date: formatDate(policy.until),
      },
    };
  },
  'Bx/myBaoxian': ({ bxGuid }, { user }) => {
    const policy = findOwnCommercialPolicy(bxGuid, user);
    if (!policy) return refuseUnknownPolicy();
    return {
      info: {
        car_num: policy.plate,
        drive_price: policy.pricePerDrivenDay,
        nodrive_price: policy.pricePerParkedDay,
        grapDay: countDaysLeft(policy),
        tbDay: policy.days,
      },
    };
  },
  'Bx/bxMoneyLog': ({ bxGuid }, { user }) => {
    const policy = findOwnCommercialPolicy(bxGuid, user);
    if (!policy) return refuseUnknownPolicy();
    const isDaily = policy.package !== 'YEAR';
    const days = isDaily ? Math.max(0, Math.floor((Date.now() - policy.from) / DAY_MS)) : 0;
    const dailyFees = Array.from({ length: Math.min(MAX_FEE_DAYS, days) }, (_, i) => {
      const day = days - i;
      const isParked = day % 3 === 0 && policy.package !== 'BNT';
      return {
        tip: isParked ? '停驶扣费' : '开车扣费',
        money: isParked ? policy.pricePerParkedDay : policy.pricePerDrivenDay,
        ct_time: toSeconds(policy.from + day * DAY_MS),
      };
    });
    const renewals =
      policy.renewals?.map(({ money, paidAt }) => ({ tip: '续保支付', money, ct_time: toSeconds(paidAt) })) ?? [];
    const list = [
      ...renewals,
      ...dailyFees,
      { tip: '投保支付', money: policy.paidAmount, ct_time: toSeconds(policy.paidAt) },
    ].toSorted((a, b) => b.ct_time - a.ct_time);
    return { count: list.length, list };
  },
  'Bx/bxFendrel': ({ bxGuid }, { user }) => {
    const policy = findOwnCommercialPolicy(bxGuid, user);
    if (!policy) return refuseUnknownPolicy();
    return {
      info: {
        ...policy.choice,
        order_num: policy.order,
        car_num: policy.plate,
        owner: policy.owner,
        owner_idcard: policy.owner_idcard,
        bx_name: policy.insurer.name,
        bx_start_date: formatDate(policy.from),
        bx_num: policy.number,
        bao_type: policy.package,
        drive_price: policy.pricePerDrivenDay,
        nodrive_price: policy.pricePerParkedDay,
        buy_day: policy.days,
        cz_money: policy.paidAmount,
        bxDeposit: policy.deposit,
        sign_img: policy.sign,
      },
    };
  },
  'Bx/getJqx': ({ carGuid }, { user }) =>
    toCompulsoryDetail(
      getPolicies(user)
        .filter(isCompulsory)
        .find(({ car }) => car === carGuid),
    ),
  'Bx/getJqxb': ({ order_num }, { user }) =>
    toCompulsoryDetail(
      getPolicies(user)
        .filter(isCompulsory)
        .find(({ order }) => order === order_num),
    ),
} satisfies Partial<Handlers<UserService>>;
