import { drawCar } from './cars';
import { drawGlyph, findGlyphPath } from './glyphs';
import { placeAt, pickCalmColour, pickColour, drawBackground, INK, type Size, drawText, lighten } from './svg';

interface Poster {
  /** A poster's headline or a button's label. */
  title: string;
  lines?: string[];
  /** Set if it is a small button, not a poster. */
  button?: 'primary' | 'plain';
  /** A button's width, if it isn't one of two side by side. */
  width?: number;
  /** The page shows a video on the lower two thirds. */
  hasVideo?: true;
}

/** Texts for pictures under `pic/`. Others show their file name. */
export const posters: Record<string, Poster> = {
  'logo.png': { title: 'Mirelo养车' },
  'pic_fx.jpg': { title: 'Mirelo养车', lines: ['爱车的事，一个应用就够'] },
  'Car-paint-js.png': {
    title: '划痕小伤，当天修好',
    lines: [
      '选择部位，价格马上知道',
      '在线支付，到附近门店出示二维码',
      '电脑调漆，与原车颜色一致',
      '质保期内返修不收费',
    ],
  },
  'business-banner.png': { title: '免费洗车', lines: ['出示洗车券，附近门店都能洗'] },
  'user-resque-all.jpg': {
    title: '全年道路救援',
    lines: [
      '99元/年，全国非事故救援，不限次数',
      '紧急修理：小故障现场修好',
      '电瓶充电：打不着火上门搭电',
      '更换备胎：爆胎不用自己动手',
      '应急送油加水：送到车旁',
      '拖车：单程50公里以内免费',
      '购买后填写车牌和车主信息',
      '激活后24小时生效，全年有效',
      '车坏在路上，点一下“一键救援”',
    ],
  },
  'user-resque-01.jpg': {
    title: '车坏在半路怎么办？',
    lines: ['打开Mirelo养车，点一下“一键救援”', '救援人员马上与您联系'],
  },
  'user-resque-02.jpg': { title: '救援来得有多快？', lines: ['全国网点就近出发', '市区平均45分钟到达'] },
  'user-resque-03.jpg': { title: '哪些情况可以救援？', lines: ['没电、没油、爆胎、无法启动', '11座以下非营运乘用车'] },
  'user-resque-04.jpg': { title: '怎样开通？', lines: ['购买服务，填写车牌和车主信息', '激活后24小时生效，全年有效'] },
  'Road_rescue.jpg': { title: '车坏在路上？', lines: ['全国24小时快速救援', '拖车 · 搭电 · 换胎 · 送油'] },
  'recharge-oil.png': { title: '加油卡充值95折', lines: ['新用户首次充值再减'] },
  'recharge-tel.png': { title: '话费充值95折', lines: ['新用户首次充值再减'] },
  'recharge-power.png': { title: '电费充值95折', lines: ['新用户首次充值再减'] },
  'introduce_01.png': {
    title: '6年以内，免上线检测',
    lines: ['非营运小型客车每两年申领一次标志', '不用排队，寄送资料就能办'],
  },
  'introduce_02.png': { title: '超过6年，上线检测', lines: ['第6年、第10年到检测站检测', '10年以上每年检测一次'] },
  'introduce_03.png': { title: '逾期有风险', lines: ['记分、罚款，出险可能不赔', '到期前三个月就可以办理'] },
  'city_01.png': { title: '四川已开通', lines: ['成都、绵阳'] },
  'city_02.png': { title: '重庆已开通', lines: ['渝中区、江北区'] },
  'city_03.png': { title: '更多城市陆续开通', lines: ['办理时可以选择城市'] },
  'data_01.png': { title: '免检需要的资料', lines: ['行驶证正副本、交强险副本', '车船税完税证明、车主身份证'] },
  'data_02.png': { title: '上线检测需要的资料', lines: ['行驶证正副本、交强险副本', '三角警告牌随车携带'] },
  'One_button_help.jpg': { title: '一键救助', lines: ['按下设备上的按钮', '紧急联络人马上收到您的位置'] },
  'city-declaration.jpg': { title: '成为城市运营商', lines: ['和Mirelo养车一起经营您的城市'] },
  'city-initiator.jpg': { title: '城市发起人', lines: ['每个城市一位，三份起购'] },
  'city-holder.jpg': { title: '城市股东', lines: ['一份起购，每月分润'] },
  'partner_01.png': { title: '成为合伙人', lines: ['和Mirelo养车一起，用手机经营'] },
  'partner_02.png': { title: '推广什么？', lines: ['会员套餐、车险、保养和救援', 'Kelvard和行车记录仪'] },
  'partner_03.png': { title: '收入从哪里来？', lines: ['直接推广有奖励', '团队每月有分成', '收入可随时转入钱包'] },
  'partner_04.png': { title: '公司给您支持', lines: ['推广素材一键分享', '专属培训和客服'] },
  'partner_05.png': { title: '三步成为合伙人', lines: ['选择常驻城市，手写签名', '支付技术服务费，当天开通'] },
  'kelvard-card.png': { title: 'Kelvard流量卡', lines: ['全国流量，按年付费', '设备在线，车况随时可查'] },
  'srb-share-parsh-banner.png': { title: '邀请好友 一起互助', lines: ['大事故走保险，小擦挂Sorbel'] },
  'srb-lx-tj.png': {
    title: '修车只要9块9',
    lines: [
      '小擦小挂，大家一起分担',
      '不影响来年保费',
      '选择车辆并充值，最低9.9元',
      '观察期30天，期间上传车辆照片',
      '出险后拍照申请，30分钟内审核',
      '合作门店定损、维修、交车一站完成',
      '每一笔互助金都向全体会员公示',
      '推荐好友，一起省心用车',
    ],
  },
  'member-1.jpg': { title: '全年都有会员价', lines: ['上门洗车每次减6元', '商城购物95折'] },
  'member-2.jpg': { title: '礼包直接送到家', lines: ['机油、香薰、车贴随套餐赠送', '物流随时可查'] },
  'member-3.jpg': { title: '每天都有回报', lines: ['签到红包按万分之五发放', '积分可在商城兑换商品'] },
  'meal-car-1.jpg': { title: '美车服务会员礼包', lines: ['399元/年，机油与救援一次到位'] },
  'meal-car-2.jpg': { title: '全合成机油 4L', lines: ['5W-30，一万公里长效保护', '支付后24小时内发货'] },
  'meal-car-3.jpg': { title: '全年道路救援', lines: ['不限次数，激活后24小时生效'] },
  'meal-service-1.jpg': { title: '车服务大礼包', lines: ['298元/年，救援和年审都有人管'] },
  'meal-service-2.jpg': { title: '代办年审一次', lines: ['资料寄送到家，不用排队'] },
  'meal-safe-1.jpg': { title: '安心出行礼包', lines: ['199元/年，年审和违章有人代办'] },
  'meal-safe-2.jpg': { title: '怎样生效？', lines: ['填写真实姓名和身份证号', '支付成功当天生效，在会员中心领取'] },
  'meal-wash-1.jpg': { title: '12次上门洗车', lines: ['298元/年，每次不到25元'] },
  'meal-wash-2.jpg': { title: '车停哪里，洗到哪里', lines: ['小区、公司、商场停车位都可以'] },
  'meal-wash-3.jpg': { title: '不用钥匙，不用等', lines: ['洗完拍照发给您'] },
  'meal-wash-4.jpg': { title: '一年有效', lines: ['您名下的每辆车都能洗'] },
  'meal-wash-5.jpg': { title: '看看怎样洗车', hasVideo: true },
  'meal-wash-6.jpg': { title: '服务范围', lines: ['成都、重庆已开通', '更多城市陆续开通'] },
  'meal-light-1.jpg': { title: '轻享会员', lines: ['99元/年，享全部会员价', '附赠会员车贴'] },
  'level_01.jpg': { title: '成长值是什么？', lines: ['成长值也叫Mirelo体重，以克计算', '体重越重，等级越高'] },
  'level_02.jpg': { title: '每日签到', lines: ['每天 +5 成长值'] },
  'level_03.jpg': { title: '完善资料', lines: ['填写个人信息 +10', '实名认证 +20'] },
  'level_04.jpg': { title: '商城购物', lines: ['每天第一单 +15'] },
  'level_05.jpg': { title: '评价订单', lines: ['每天第一次评价 +5'] },
  'level_06.jpg': { title: '加入会员', lines: ['套餐每1元 +1'] },
  'level_07.jpg': { title: '等级怎样划分？', lines: ['青铜1000 · 白银3000', '黄金8000 · 钻石15000'] },
  'level_08.jpg': { title: '等级有什么用？', lines: ['等级越高，服务越好', '优先客服、专属顾问'] },
  'bamboo_01.jpg': { title: '红包从哪里来？', lines: ['签到、做任务都能得红包', '也可以直接购买'] },
  'bamboo_02.jpg': { title: '每日签到', lines: ['每天 +10 个红包'] },
  'bamboo_03.jpg': { title: '完成任务', lines: ['每项任务 10 到 50 个红包'] },
  'bamboo_04.jpg': { title: '红包怎样用？', lines: ['赠送给好友，或者发红包分享到微信'] },
  'bamboo_05.jpg': { title: '红包可以送人', lines: ['在“我的红包”中赠送好友'] },
  'vantrel-info.jpg': {
    title: '停车也有人看着',
    lines: [
      '停车被撞，手机马上收到提醒',
      '随时随地查看车内外实时画面',
      '前后双录，事故现场有据可查',
      '车道偏离、前车碰撞提前提醒',
      '电子围栏，爱车不离视线',
      '行驶轨迹保存30天',
      '1080P广角镜头，夜间也清晰',
      '内置4G网络，不占手机流量',
      '手机连接热点，随时下载录像',
      '互助理赔，一键上传事故视频',
      '高速通行费，每一笔都能查',
      '三位紧急联系人，遇险马上通知',
      '首年免服务费，接通电源就能用',
    ],
  },
  'invite.png': { title: '邀请好友得红包', lines: ['好友扫码注册，双方都有奖励'] },
  'jyfx-img1.jpg': { title: '加油更省钱', lines: ['附近油站比价', '不办卡，不充值，不下车付款'] },
  'banner-ccccc.jpg': { title: '车主省钱攻略', lines: ['保养和加油，这样做更省'] },
  'banner-ccccc1.jpg': {
    title: '三步就能省',
    lines: ['附近油站比价，直接手机付款', '保养套餐明码标价', '年审和违章在线代办'],
  },
  'activity-298.jpg': { title: '邀请好友洗车', lines: ['好友购买298礼包，红包翻倍'] },
  'activity-399.jpg': { title: '推新福利月', lines: ['邀请越多，红包倍数越高'] },
  'lab-1.jpg': { title: '一起分享奖金', lines: ['Tolvane实验室，会员和商家都能参加'] },
  'lab-pool.jpg': { title: '奖金池已开启', lines: ['人数越多，奖金越高'] },
  'month-1.jpg': { title: '本月推荐：冬季养护', lines: ['电瓶、防冻液、轮胎都要检查'] },
  'month-2.jpg': { title: '点这里邀请好友', lines: ['好友注册后，您和好友都得红包'] },
  'kanjia_01.png': { title: '砍价得行车记录仪', lines: ['原价399元，最低199元'] },
  'kanjia_02.png': { title: '怎样砍价？', lines: ['分享给好友，好友点一下就能砍'] },
  'kanjia_03.png': { title: '谁都能砍', lines: ['新老用户都可以帮忙', '砍得越多，价格越低'] },
  'kanjia_04.png': { title: '随时购买', lines: ['满意了就按现价下单，包邮到家'] },
  'kanjia_05.png': { title: '红包再抵扣', lines: ['100个红包抵1元，最多3000个'] },
  'jyfx-queding.png': { title: '分享给好友', button: 'primary', width: 468 },
  'jygm-fengxiang.png': { title: '分享省钱攻略', button: 'primary', width: 468 },
  'kanjia_06.png': { title: '分享给好友砍价', button: 'plain' },
  'kanjia_07.png': { title: '立即购买', button: 'primary' },
};

const WIDTH = 750;
const PADDING = 56;
const GAP = 24;
const CARD_PADDING = 36;
const VIDEO_CARD_HEIGHT = 480;
/** The app's own colours, from `theme.css`. */
const GROUND = '#f4f6fa';
const TEXT = '#626d83';
const PRIMARY = '#0b66ea';
/** Pages show buttons at half this size. */
const getButtonSize = ({ width = 354 }: Poster): Size => ({ width, height: 92 });

/** Width of a character relative to its height. */
const getRelativeWidth = (character: string) => (/[ -~]/.test(character) ? 0.62 : 1);
function wrapText(words: string, fontSize: number, width: number) {
  const lines = [''];
  let room = width / fontSize;
  for (const character of words) {
    if (room < getRelativeWidth(character)) {
      lines.push('');
      room = width / fontSize;
    }
    lines[lines.length - 1] += character;
    room -= getRelativeWidth(character);
  }
  return lines;
}
interface TextStyle {
  size: number;
  lineHeight: number;
  colour: string;
  weight?: number;
}
/** Draws texts below each other from `top`; `bottom` is where they end. */
function drawLines(
  texts: string[],
  x: number,
  top: number,
  width: number,
  { size, lineHeight, colour, weight = 400 }: TextStyle,
) {
  const lines = texts.flatMap(text => wrapText(text, size, width));
  return {
    svg: lines
      .map((line, i) =>
        drawText(line, x, top + (i + 0.5) * lineHeight + size * 0.36, size, colour, `font-weight="${weight}"`),
      )
      .join(''),
    bottom: top + lines.length * lineHeight,
  };
}

const removeFolder = (name: string) => name.replace(/^pic\//, '');
const getPoster = (name: string): Poster =>
  posters[removeFolder(name)] ?? { title: removeFolder(name).replace(/\.\w+$/, '') };
/** Pictures that pages put below each other differ only in a number: level_01.jpg, level_02.jpg. */
const getSeriesName = (name: string) => removeFolder(name).replace(/[-_]?(?<!\d)\d{1,2}\.\w+$|\.\w+$/, '');
const isFirstOfSeries = (name: string) =>
  Object.keys(posters).find(other => getSeriesName(other) === getSeriesName(name)) === removeFolder(name);

const drawCard = (top: number, bottom: number) =>
  `<rect x="${GAP}" y="${top}" width="${WIDTH - 2 * GAP}" height="${bottom - top}" rx="24" fill="#fff"/>`;
const drawIconTile = (x: number, y: number, size: number, poster: Poster, ground: string, colour: string) =>
  `<rect x="${x}" y="${y}" width="${size}" height="${size}" rx="${size * 0.26}" fill="${ground}"/>` +
  placeAt(x + size * 0.2, y + size * 0.2, size * 0.025, drawGlyph(findGlyphPath(poster.title), colour));

/**
 * The first picture of a series: a headline, and a car on a hill. With more than three lines, all but the first follow
 * as a list.
 */
function drawFirstPoster(poster: Poster, colour: string, hasMore: boolean) {
  const [lead, rest] =
    (poster.lines?.length ?? 0) > 3 ? [poster.lines!.slice(0, 1), poster.lines!.slice(1)] : [poster.lines ?? [], []];
  const title = drawLines([poster.title], PADDING, PADDING, WIDTH - 2 * PADDING, {
    size: 60,
    lineHeight: 80,
    colour: '#fff',
    weight: 700,
  });
  const texts = drawLines(lead, PADDING, title.bottom + 8, WIDTH - 2 * PADDING, {
    size: 32,
    lineHeight: 52,
    colour: '#fff',
  });
  const ground = texts.bottom + 216;
  const svg =
    drawBackground({ width: WIDTH, height: ground }, lighten(colour, -0.08), lighten(colour, 0.14)) +
    `<circle cx="${WIDTH - 120}" cy="${ground - 150}" r="230" fill="#fff" opacity=".08"/>` +
    `<path d="M0 ${ground - 26}Q${WIDTH * 0.62} ${ground - 92} ${WIDTH} ${ground - 40}V${ground}H0z" fill="#fff" opacity=".18"/>` +
    title.svg +
    texts.svg +
    drawIconTile(PADDING, ground - 168, 92, poster, 'rgb(255 255 255 / 18%)', '#fff') +
    placeAt(WIDTH - 440, ground - 196, 1.9, drawCar('sedan', '#f4f6fa'));
  // The next picture brings the other half of the gap.
  if (!rest.length)
    return hasMore
      ? { svg: `${svg}<path d="M0 ${ground}h${WIDTH}v${GAP / 2}H0z" fill="${GROUND}"/>`, height: ground + GAP / 2 }
      : { svg, height: ground };
  let y = ground + GAP + CARD_PADDING - 10;
  const rows = rest.map(line => {
    const row = drawLines([line], GAP + CARD_PADDING + 60, y + 24, WIDTH - 2 * GAP - 2 * CARD_PADDING - 60, {
      size: 30,
      lineHeight: 44,
      colour: INK,
    });
    const check =
      `<circle cx="${GAP + CARD_PADDING + 18}" cy="${y + 46}" r="18" fill="${lighten(colour, 0.86)}"/>` +
      placeAt(GAP + CARD_PADDING + 4, y + 32, 1.17, drawGlyph('M7.5 12.500l3 3 6-6.500', colour, 2));
    y = row.bottom + 24;
    return check + row.svg;
  });
  const bottom = y + CARD_PADDING - 10;
  return {
    svg:
      svg +
      `<path d="M0 ${ground}h${WIDTH}v${bottom + GAP - ground}H0z" fill="${GROUND}"/>` +
      drawCard(ground + GAP, bottom) +
      rows.join(''),
    height: bottom + GAP,
  };
}

/** A later picture of a series: a white card on a pale ground. */
function drawLaterPoster(poster: Poster, colour: string) {
  const top = GAP / 2;
  const ICON = 92;
  const x = GAP + CARD_PADDING + ICON + 28;
  const width = WIDTH - x - GAP - CARD_PADDING;
  const title = drawLines([poster.title], x, top + CARD_PADDING - 6, width, {
    size: 36,
    lineHeight: 52,
    colour: INK,
    weight: 600,
  });
  const texts = drawLines(poster.lines ?? [], x, title.bottom, width, { size: 28, lineHeight: 44, colour: TEXT });
  const bottom = poster.hasVideo
    ? VIDEO_CARD_HEIGHT
    : Math.max(texts.bottom, top + CARD_PADDING + ICON) + CARD_PADDING - 6;
  return {
    svg:
      `<path d="M0 0h${WIDTH}v${bottom + GAP / 2}H0z" fill="${GROUND}"/>` +
      drawCard(top, bottom) +
      drawIconTile(GAP + CARD_PADDING, top + CARD_PADDING, ICON, poster, lighten(colour, 0.88), colour) +
      title.svg +
      texts.svg,
    height: bottom + GAP / 2,
  };
}
/** A button like the app's own. */
function drawButton(poster: Poster) {
  const { width, height } = getButtonSize(poster);
  const isPlain = poster.button === 'plain';
  return (
    `<rect x="1" y="1" width="${width - 2}" height="${height - 2}" rx="${height / 2 - 1}" fill="${isPlain ? '#fff' : PRIMARY}" stroke="${PRIMARY}" stroke-width="2"/>` +
    drawText(poster.title, width / 2, height / 2 + 11, 32, isPlain ? PRIMARY : '#fff', 'text-anchor="middle"')
  );
}

function layOutPoster(name: string) {
  const poster = getPoster(name);
  const colour = pickCalmColour(getSeriesName(name));
  if (poster.button) return { svg: drawButton(poster), height: getButtonSize(poster).height };
  const hasMore = Object.keys(posters).some(
    other => other !== removeFolder(name) && getSeriesName(other) === getSeriesName(name),
  );
  return isFirstOfSeries(name) ? drawFirstPoster(poster, colour, hasMore) : drawLaterPoster(poster, colour);
}
export const getPosterSize = (name: string): Size =>
  getPoster(name).button ? getButtonSize(getPoster(name)) : { width: WIDTH, height: layOutPoster(name).height };
/** Draws the poster or button for this file name, in the size from `getPosterSize`. */
export const drawPoster = (_size: Size, name: string) => layOutPoster(name).svg;

/** An insurer's shield with the first letter of its name, and the name below. */
export function drawInsurer(size: Size, name: string) {
  const { width: w } = size;
  const words = removeFolder(name).replace(/\.\w+$/, '');
  const colour = pickColour(words);
  return (
    drawBackground(size, '#ffffff', lighten(colour, 0.9)) +
    placeAt(
      w * -0.15,
      w * -0.033,
      1.3,
      `<path d="M${w / 2} ${w * 0.1}l${w * 0.26} ${w * 0.09}v${w * 0.2}c0 ${w * 0.17}-${w * 0.12} ${w * 0.27}-${w * 0.26} ${w * 0.33}c-${w * 0.14}-${w * 0.06}-${w * 0.26}-${w * 0.16}-${w * 0.26}-${w * 0.33}v-${w * 0.2}z" fill="${colour}"/>` +
        drawText(words.slice(0, 1), w / 2, w * 0.49, w * 0.28, '#fff', 'font-weight="700" text-anchor="middle"'),
    )
  );
}
