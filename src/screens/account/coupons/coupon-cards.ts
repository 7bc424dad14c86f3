import { settings } from '@/widget/script/settings';
import type { CouponRecord } from './requests';

/** Content of the card that the shop sees. */
interface Card {
  title: string;
  /** Text lines. Default: the coupon's name. */
  lines?: string[];
  /** false: no QR code. */
  hasCode?: false;
  /** Also shows the code as text. */
  showsText?: true;
  /** The server has to be told before the scan. It answers with the car's plate. */
  preparesScan?: true;
  button?: '查看使用门店';
}

export const couponCards: Partial<Record<CouponRecord['ev_type'], Card>> = {
  JIYOU: {
    title: '机油保养抵扣券使用规则',
    showsText: true,
    lines: [
      '1. 到合作门店保养时，请店员扫描下方二维码。',
      '2. 一次保养限用一张，不兑换现金，不找零。',
      '3. 请在有效期内使用，过期作废。',
    ],
  },
  YUWASH: {
    title: 'Sorbel免单30元外观洗车券',
    showsText: true,
    preparesScan: true,
    button: '查看使用门店',
    lines: ['1. 每张券可免费清洗一次车辆外观，价值30元。', '2. 仅限绑定的车辆使用，请到店后出示二维码。'],
  },
  SRBWASH: { title: '免费洗车券', preparesScan: true },
  BUSQUAN: { title: '商家现金券', preparesScan: true },
  NEWJIYOU: {
    title: '机油券',
    lines: [`使用前请检查机油包装是否完好，如有破损请勿使用，并联系客服 ${settings.servicePhone}。`],
  },
  JIYOUWB: {
    title: '100元维修保养抵扣券',
    lines: [`在选定的商家维修或保养一次，可抵扣100元。客服热线 ${settings.servicePhone}`],
  },
  GUFEN_RENGOU: { title: '100股认购券', hasCode: false, lines: ['持券人有权在公司首次公开发行股票时认购100股。'] },
};

export const getCardLines = ({ ev_type, coupon_name }: CouponRecord) => couponCards[ev_type]?.lines ?? [coupon_name];
