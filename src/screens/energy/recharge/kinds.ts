import type { RechargeKind } from './requests';

export interface Entry { card: string; name: string; tel: string; money: number }
interface Form {
  title: string;
  card?: { label: string; hint: string };
  holder: string;
  amounts: number[];
  /** Follows the amount of the user's cash coupon. */
  coupon: string;
  /** Says what is still missing, the first thing only. */
  check: (entry: Entry) => string | undefined;
}

const TEL_LENGTH = 11;
const checked = (card: string, name: string) => (entry: Entry) =>
  card && !entry.card ? card : !entry.name ? name : !entry.tel ? '请输入联系电话' : entry.tel.length !== TEL_LENGTH ? '请输入正确电话号码' : undefined;

/** What each kind of recharge asks for. */
export const kinds: Record<RechargeKind, Form> = {
  oil: { title: '油卡充值', card: { label: '卡号', hint: '油卡卡号' }, holder: '姓名', amounts: [500, 1000, 2000], coupon: '元加油现金券可用', check: checked('请输入卡号', '请输入姓名') },
  tel: { title: '话费充值', holder: '姓名', amounts: [100, 200, 300], coupon: '元话费现金券可用', check: checked('', '请输入姓名') },
  power: { title: '电费充值', card: { label: '户号', hint: '户号' }, holder: '户主', amounts: [500, 1000, 2000], coupon: '元话费现金券可用', check: checked('请输入户号', '请输入户名') },
};
