import { drawCar } from './cars';
import { drawGlyph, glyphFor } from './glyphs';
import { at, colourOf, ground, type Size, text, tone } from './paper';

interface Poster {
  /** What a poster offers, or what a button says. */
  title: string;
  lines?: string[];
  /** A small picture to tap instead of a poster. */
  isButton?: true;
}

/** What stands on the pictures under `pic/` whose names say nothing. Each part of the app adds its own. */
export const posters: Record<string, Poster> = {
  'logo.png': { title: 'Mirelo养车' },
  'pic_fx.jpg': { title: 'Mirelo养车', lines: ['爱车的事，一个应用就够'] },
  'user-resque-all.jpg': { title: '全年道路救援', lines: ['全国非事故救援，一年内不限次数', '紧急修理 · 电瓶充电 · 更换备胎', '应急送油加水 · 50公里免费拖车', '99元/年，激活后24小时生效'] },
  'user-resque-01.jpg': { title: '车停在半路怎么办？', lines: ['打开Mirelo养车，点一下“一键救援”', '救援人员马上与您联系'] },
  'user-resque-02.jpg': { title: '救援来得有多快？', lines: ['全国网点就近出发', '市区平均45分钟到达'] },
  'user-resque-03.jpg': { title: '哪些情况可以救援？', lines: ['没电、没油、爆胎、无法启动', '11座以下非营运乘用车'] },
  'user-resque-04.jpg': { title: '怎样开通？', lines: ['购买服务，填写车牌和车主信息', '激活后24小时生效，全年有效'] },
  'introduce_01.png': { title: '6年以内，免上线检测', lines: ['非营运小型客车每两年申领一次标志', '不用排队，寄送资料就能办'] },
  'introduce_02.png': { title: '超过6年，上线检测', lines: ['第6年、第10年到检测站检测', '10年以上每年检测一次'] },
  'introduce_03.png': { title: '逾期有风险', lines: ['扣3分、罚款，出险可能不赔', '到期前三个月就可以办理'] },
  'city_01.png': { title: '四川已开通', lines: ['成都、绵阳、德阳、乐山、宜宾'] },
  'city_02.png': { title: '重庆已开通', lines: ['主城各区及周边区县'] },
  'city_03.png': { title: '更多城市陆续开通', lines: ['开通后会在应用内通知您'] },
  'data_01.png': { title: '免检需要的资料', lines: ['行驶证正副本、交强险副本', '车船税完税证明、车主身份证'] },
  'data_02.png': { title: '上线检测需要的资料', lines: ['行驶证正副本、交强险副本', '三角警告牌随车携带'] },
  'One_button_help.jpg': { title: '一键救助', lines: ['按下设备上的按钮', '紧急联络人马上收到您的位置'] },
  'kelvard-card.png': { title: 'Kelvard流量卡', lines: ['全国流量，按年付费', '设备在线，车况随时可查'] },
  'srb-share-parsh-banner.png': { title: '邀请好友 一起互助', lines: ['大事故走保险，小擦挂Sorbel'] },
  'srb-lx-tj.png': { title: '修车只要9块9', lines: ['小擦小挂，大家一起分担', '不影响来年保费', '合作门店定损、维修、交车一站完成', '每一笔互助金都向全体会员公示', '推荐好友，一起省心用车'] },
  'kanjia_06.png': { title: '分享给好友砍价', isButton: true },
  'kanjia_07.png': { title: '立即购买', isButton: true },
};

const WIDTH = 750, PADDING = 56, TITLE = 64, LINE = 34, STEP = 62;
/** Chinese letters are as wide as they are high. */
const wrapped = (words: string, high: number) => words.match(new RegExp(`.{1,${Math.floor((WIDTH - 2 * PADDING) / high)}}`, 'gu')) ?? [];
const heading = ({ title }: Poster) => wrapped(title, TITLE);
const rows = ({ lines = [] }: Poster) => lines.flatMap(line => wrapped(line, LINE));

const bare = (name: string) => name.replace(/^pic\//, '');
const posterOf = (name: string): Poster => posters[bare(name)] ?? { title: bare(name).replace(/\.\w+$/, '') };

const PICTURE = 260, BUTTON: Size = { width: 320, height: 88 };
export function posterSize(name: string): Size {
  const poster = posterOf(name);
  return poster.isButton ? BUTTON : { width: WIDTH, height: 2 * PADDING + heading(poster).length * TITLE * 1.3 + rows(poster).length * STEP + PICTURE };
}

export function drawPoster(size: Size, name: string) {
  const poster = posterOf(name);
  const { width: w, height: h } = size;
  const colour = colourOf(name);
  if (poster.isButton) return ground(size, colour, tone(colour, 0.2), h / 2) + text(poster.title, w / 2, h * 0.62, Math.min(34, w * 0.85 / poster.title.length), '#fff', 'font-weight="600" text-anchor="middle"');
  const titles = heading(poster).map((line, i) => text(line, PADDING, PADDING + TITLE * (1 + i * 1.3), TITLE, '#fff', 'font-weight="700"'));
  const from = PADDING + titles.length * TITLE * 1.3 + LINE;
  const texts = rows(poster).map((line, i) => text(line, PADDING, from + i * STEP, LINE, 'rgb(255 255 255 / 88%)'));
  return ground(size, colour) + `<circle cx="${w * 0.9}" cy="${h - 120}" r="260" fill="#fff" opacity=".12"/>`
    + titles.join('') + texts.join('') + at(PADDING, h - PICTURE + 40, 6, drawGlyph(glyphFor(poster.title + name), 'rgb(255 255 255 / 55%)', 1.3)) + at(w - 460, h - PICTURE + 40, 2, drawCar(name));
}

/** An insurer's shield with the first letter of its name, and the name below. */
export function drawInsurer(size: Size, name: string) {
  const { width: w } = size;
  const words = bare(name).replace(/\.\w+$/, '');
  const colour = colourOf(words);
  return ground(size, '#ffffff', tone(colour, 0.9)) + `<path d="M${w / 2} ${w * 0.1}l${w * 0.26} ${w * 0.09}v${w * 0.2}c0 ${w * 0.17}-${w * 0.12} ${w * 0.27}-${w * 0.26} ${w * 0.33}c-${w * 0.14}-${w * 0.06}-${w * 0.26}-${w * 0.16}-${w * 0.26}-${w * 0.33}v-${w * 0.2}z" fill="${colour}"/>`
    + text(words.slice(0, 1), w / 2, w * 0.49, w * 0.28, '#fff', 'font-weight="700" text-anchor="middle"') + text(words.slice(0, 8), w / 2, w * 0.9, Math.min(w * 0.13, w * 0.9 / words.length), tone(colour, -0.3), 'text-anchor="middle"');
}
