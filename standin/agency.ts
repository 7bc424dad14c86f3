import type { AgentContractRecord } from '@/screens/partner/contracts/requests';
import type { UserService } from '@/widget/script/url';
import { type Answers, refuse } from './answers';
import { timeText } from './money';
import { accounts, table } from './world';

interface AgencyContract { user: string; isSigned: boolean; info: AgentContractRecord }
const dayIn = (days: number) => timeText(-days).slice(0, 10);

/** The agents of the dashcam and their contracts. */
export const agencyContracts = table<AgencyContract>(() => [{
  user: accounts.partner, isSigned: false,
  info: { id: '6', name: '苏晴', idcard: '510106199004126021', tel: '13800000004', addr: '四川省成都市武侯区科华南路36号', valid_start: dayIn(0), valid_end: dayIn(365), sign_time: dayIn(0), img_sign: '' },
}, {
  user: accounts.merchant, isSigned: true,
  info: { id: '3', name: '陈志远', idcard: '510107198506142310', tel: '13800000003', addr: '四川省成都市锦江区海椒市街54号', valid_start: dayIn(-90), valid_end: dayIn(275), sign_time: dayIn(-90), img_sign: '/picture/pic/sign-陈志远.png' },
}]);

export const agencyAnswers = {
  'Partner/vtagent_need_sign': (_, { user }) => {
    const due = agencyContracts.find(one => one.user === user?.guid && !one.isSigned);
    return due ? { need_sign: 'YES', info: { ...due.info } } : { need_sign: 'NO' };
  },
  'Partner/vtagent_sign': ({ id, img_sign }, { user }) => {
    const due = agencyContracts.find(one => one.user === user?.guid && one.info.id === id);
    if (!due) return refuse('没有需要签订的合同');
    if (due.isSigned) return refuse('合同已签订');
    if (!/^https?:\/\//.test(img_sign)) return refuse('签名图片无效，请重新签名');
    due.info.img_sign = img_sign;
    due.isSigned = true;
    return { msg: '签订成功' };
  },
  'Partner/vtagent_query': (_, { user }) => {
    const signed = agencyContracts.find(one => one.user === user?.guid && one.isSigned);
    return signed ? { info: signed.info } : refuse('没有已签订的合同');
  },
} satisfies Partial<Answers<UserService>>;
