/** Line drawings on 24 × 24, found by the words that may stand in a picture's name. */
const CAR = 'M4 16v-3.5l2-5A2 2 0 0 1 7.9 6h8.2a2 2 0 0 1 1.9 1.5l2 5V16zM4 12.500h16M6 16v2M18 16v2M7 14.300h1.500M15.500 14.300H17';
const DROP = 'M12 4c3 3.600 4.500 6 4.500 8a4.500 4.500 0 0 1-9 0c0-2 1.500-4.400 4.500-8z';
const SHIELD = 'M12 3.500l7 2.500v5.500c0 4.500-3 7.500-7 9-4-1.500-7-4.500-7-9V6z';
const CARD = 'M3.500 6.500h17v11h-17zM3.500 10h17';
const PERSON = 'M12 11.500a3.500 3.500 0 1 0 0-7 3.500 3.500 0 0 0 0 7zM5 19.500c.6-3.400 3.400-5 7-5s6.400 1.600 7 5';
const PAPER = 'M6 3.500h9l3.500 3.500v13.500H6zM9 10h6M9 13.500h6M9 17h3.500';
const BAG = 'M5 8h14l1 12H4zM8.500 10.500V7a3.500 3.500 0 0 1 7 0v3.500';
const PIN = 'M12 21c4-4.600 6-8 6-10.800a6 6 0 0 0-12 0C6 13 8 16.400 12 21zM12 12.500a2.300 2.300 0 1 0 0-4.600 2.300 2.300 0 0 0 0 4.600z';
const WRENCH = 'M14.500 5a4.500 4.500 0 0 0-4 6.300L4.500 17.300l2.200 2.200 6-6A4.500 4.500 0 0 0 19 8.500l-2.800 1.200-1.900-1.900L15.500 5z';
const BOLT = 'M13 3.500L6 13.500h5l-1 7 7-10h-5z';

const glyphs: [words: string, path: string][] = [
  ['洗车 xiche wash', `${CAR}M8 3v.500M12 2.500v.500M16 3v.500`],
  ['保养 机油 baoyang oil', `${DROP}M10 14a2 2 0 0 0 2 1.500`],
  ['喷漆 漆面 钣喷 penqi paint', 'M4 5h12v5H4zM16 7.500h3.500V12H12v2.500M10.500 14.500h3V20.500h-3z'],
  ['年检 审车 nianjian check', `${PAPER}M9 6.800l1 1 2-2`],
  ['违章 weizhang', 'M12 4l9 15.500H3zM12 10v4.500M12 17v.300'],
  ['加油 油卡 jiayou fuel', 'M5 20.500V5h8.500v15.500M3.500 20.500h11.500M7 7.500h4.500v3.500H7zM13.500 12h2v5a1.500 1.500 0 0 0 3 0V9l-2.500-2.500'],
  ['充电 chongdian charge', BOLT],
  ['保险 车险 baoxian insurance', `${SHIELD}M9 12l2.200 2.200L15.200 10`],
  ['救援 拖车 jiuyuan rescue', 'M3 16V8h9v8M12 11h4l3.500 3v2H12M7 18.500a1.800 1.800 0 1 0 0-3.600 1.800 1.800 0 0 0 0 3.600zM16.500 18.500a1.800 1.800 0 1 0 0-3.600 1.800 1.800 0 0 0 0 3.600zM3 8l7-4'],
  ['查分 驾照 chafen licence', `${CARD}M6.500 13h4M6.500 15h2.500M15 14l1.200 1.200 2.300-2.400`],
  ['限行 xianxing', 'M12 20.500a8.500 8.500 0 1 0 0-17 8.500 8.500 0 0 0 0 17zM6 18L18 6'],
  ['估值 二手车 guzhi value', 'M12 20.500a8.500 8.500 0 1 0 0-17 8.500 8.500 0 0 0 0 17zM8.500 7.500L12 12l3.500-4.500M12 12v5M9 12.500h6M9 14.800h6'],
  ['代驾 司机 daijia driver', 'M12 20.500a8.500 8.500 0 1 0 0-17 8.500 8.500 0 0 0 0 17zM12 14a2 2 0 1 0 0-4 2 2 0 0 0 0 4zM4 11l6 .500M20 11l-6 .500M12 14v6'],
  ['停车 tingche park', 'M5 4h14v16H5zM10 16.500V8h3a2.500 2.500 0 0 1 0 5h-3'],
  ['轮胎 定位 luntai tyre', 'M12 20.500a8.500 8.500 0 1 0 0-17 8.500 8.500 0 0 0 0 17zM12 15.500a3.500 3.500 0 1 0 0-7 3.500 3.500 0 0 0 0 7zM12 3.500v5M12 15.500v5M3.500 12h5M15.500 12h5'],
  ['电瓶 dianping battery', 'M3.500 8h17v11h-17zM6.500 8V5.500h3V8M14.500 8V5.500h3V8M6.500 13.500h3M14.500 13.500h3M16 12v3'],
  ['美容 打蜡 meirong beauty', 'M12 4l1.800 5 5.200 1.800-5.200 1.800L12 18l-1.800-5.400L5 10.800 10.200 9zM18.500 16v4M16.500 18h4'],
  ['贴膜 tiemo film', 'M4 17l3-9h10l3 9zM9 8l-2 9M7.500 20.500h9'],
  ['维修 保修 weixiu repair', WRENCH],
  ['商城 购物 shangcheng mall', BAG],
  ['会员 huiyuan member', 'M4 8l4 3.500L12 5l4 6.500L20 8l-1.500 10h-13z'],
  ['客服 咨询 kefu service', 'M5 14v-2a7 7 0 0 1 14 0v2M5 12.500h2.500v5H5zM16.500 12.500H19v5h-2.500zM18.500 17.500c0 2-2 3-5 3'],
  ['etc 高速', 'M3.500 19.500L8 5M20.500 19.500L16 5M12 6v2M12 11v2.500M12 16.500v3'],
  ['记录仪 行车记录 jiluyi dashcam', 'M4 8h16v9H4zM12 15a2.500 2.500 0 1 0 0-5 2.500 2.500 0 0 0 0 5zM10 8V5h4v3'],
  ['导航 daohang', 'M12 3.500l6.500 16-6.500-3.500-6.500 3.500z'],
  ['附近 门店 地图 fujin near', PIN],
  ['订单 dingdan order', PAPER],
  ['优惠券 券 coupon', 'M3.500 7h17v3.500a1.800 1.800 0 0 0 0 3.500V17h-17v-3a1.800 1.800 0 0 0 0-3.500zM14.500 8.500v7'],
  ['钱包 余额 qianbao wallet', 'M4 7.500h14.500V19H4zM4 7.500L15 4v3.500M15 12h5v3.500h-5z'],
  ['红包 hongbao redpacket', 'M6 3.500h12v17H6zM6 8c3.500 3 8.500 3 12 0M12 13.500a1.700 1.700 0 1 0 0-3.400 1.700 1.700 0 0 0 0 3.400z'],
  ['积分 金竹 jifen points', 'M12 12c4.100 0 7.500-1.300 7.500-3S16.100 6 12 6 4.500 7.300 4.500 9s3.400 3 7.500 3zM4.500 9v6c0 1.700 3.400 3 7.500 3s7.500-1.300 7.500-3V9'],
  ['推广 分享 tuiguang share', 'M7 14.500a2.500 2.500 0 1 0 0-5 2.500 2.500 0 0 0 0 5zM17 9a2.500 2.500 0 1 0 0-5 2.500 2.500 0 0 0 0 5zM17 20a2.500 2.500 0 1 0 0-5 2.500 2.500 0 0 0 0 5zM9.200 10.800l5.600-3M9.200 13.200l5.600 3'],
  ['团队 互助 合伙人 tuandui team', 'M9 11a3 3 0 1 0 0-6 3 3 0 0 0 0 6zM3.500 18.500c.4-3 2.700-4.500 5.500-4.500s5.100 1.500 5.500 4.500M15.500 11a2.500 2.500 0 1 0 0-5M16.500 14c2.300.3 3.700 1.700 4 4'],
  ['签到 qiandao checkin', 'M4.500 6h15v14h-15zM8 4v3.500M16 4v3.500M4.500 10h15M9 14.500l2 2 4-3.500'],
  ['我的 个人 实名 wode me', PERSON],
  ['地址 收货 dizhi address', PIN],
  ['设置 shezhi setting', 'M12 15a3 3 0 1 0 0-6 3 3 0 0 0 0 6zM12 3.500v3M12 17.500v3M3.500 12h3M17.500 12h3M6 6l2 2M16 16l2 2M18 6l-2 2M8 16l-2 2'],
  ['收藏 shoucang favourite', 'M12 19.500C6.500 15.500 4 12.600 4 9.500A4 4 0 0 1 12 8a4 4 0 0 1 8 1.500c0 3.100-2.500 6-8 10z'],
  ['反馈 意见 消息 fankui message', 'M4 5h16v11H11l-4.500 4v-4H4zM8 9h8M8 12h5'],
  ['银行卡 yinhangka bank', CARD],
  ['礼 gift', 'M4 9h16v4H4zM5.500 13v7h13v-7M12 9v11M12 9C9 9 7.500 7.500 8 5.800S11 5 12 9c1-4 3.500-4.900 4-3.200S15 9 12 9z'],
  ['手机 话费 shouji phone', 'M7.500 3.500h9v17h-9zM10.500 17.800h3'],
  ['车辆 爱车 car', CAR],
  ['更多 gengduo more', 'M5 5h5v5H5zM14 5h5v5h-5zM5 14h5v5H5zM14 14h5v5h-5z'],
];

/** The drawing whose words the name holds, else that of a car. */
export function glyphFor(name: string) {
  const lower = name.toLowerCase();
  return glyphs.find(([words]) => words.split(' ').some(word => lower.includes(word)))?.[1] ?? CAR;
}

export const drawGlyph = (path: string, colour = '#fff', width = 1.6) =>
  `<path d="${path}" fill="none" stroke="${colour}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"/>`;
