/** The contracts that agents of the dashcam (代理商) sign in the app. */
import type { AgentContractRecord } from '@/screens/partner/contracts/requests';
import type { UserService } from '@/widget/script/url';
import { type Handlers, refuse } from './handlers';
import { getDateText } from './times';
import { demoGuids, createResettableRows } from './world';

interface AgencyContract {
  user: string;
  isSigned: boolean;
  info: AgentContractRecord;
}

/** Contracts of the dashcam's agents (代理商). */
export const agencyContracts = createResettableRows<AgencyContract>(() => [
  {
    user: demoGuids.partner,
    isSigned: false,
    info: {
      id: '6',
      name: '苏晴',
      idcard: '510106199004126021',
      tel: '13800000004',
      addr: '四川省成都市武侯区科华南路36号',
      valid_start: getDateText(),
      valid_end: getDateText(-365),
      sign_time: getDateText(),
      img_sign: '',
    },
  },
  {
    user: demoGuids.merchant,
    isSigned: true,
    info: {
      id: '3',
      name: '陈志远',
      idcard: '510107198506142310',
      tel: '13800000003',
      addr: '四川省成都市锦江区海椒市街54号',
      valid_start: getDateText(90),
      valid_end: getDateText(-275),
      sign_time: getDateText(90),
      img_sign: '/picture/pic/sign-陈志远.png',
    },
  },
]);

export const agencyHandlers = {
  'Partner/vtagent_need_sign': (_, { user }) => {
    const contract = agencyContracts.find(one => one.user === user?.guid && !one.isSigned);
    return contract ? { need_sign: 'YES', info: { ...contract.info } } : { need_sign: 'NO' };
  },
  'Partner/vtagent_sign': ({ id, img_sign }, { user }) => {
    const contract = agencyContracts.find(one => one.user === user?.guid && one.info.id === id);
    if (!contract) return refuse('没有需要签订的合同');
    if (contract.isSigned) return refuse('合同已签订');
    if (!/^https?:\/\//.test(img_sign)) return refuse('签名图片无效，请重新签名');
    contract.info.img_sign = img_sign;
    contract.isSigned = true;
    return { msg: '签订成功' };
  },
  'Partner/vtagent_query': (_, { user }) => {
    const signed = agencyContracts.find(one => one.user === user?.guid && one.isSigned);
    return signed ? { info: signed.info } : refuse('没有已签订的合同');
  },
} satisfies Partial<Handlers<UserService>>;
