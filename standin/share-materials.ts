/** Pictures and texts that partners share to invite users. */
import { html } from 'hono/html';
import type { ShareGroupItem, ShareMaterial, ShareModeEntry } from '@/screens/partner/sharing/requests';
import type { UserService } from '@/widget/script/url';
import { type Handlers, refuse } from './handlers';
import { createResettableRows } from './world';

/**
 * The guid is also the `id` in the link, by which `createSharedItemPage` finds the material again.
 * Guids must therefore be unique within `materials`.
 */
const createMaterial = (guid: string, title: string, content: string, img: string): ShareMaterial => ({
  guid,
  title,
  content,
  img,
  url: `/web/weixin/share.php?id=${guid}`,
});
const materials: ShareMaterial[] = [
  createMaterial('material-1', '加油省钱，一步到位', '附近油站比价，手机直接付款，不办卡、不充值。', 'jyfx-img1.jpg'),
  createMaterial(
    'material-2',
    '99元，全年道路救援',
    '车坏在半路也不怕：拖车、搭电、换胎、送油，全国24小时。',
    'Road_rescue.jpg',
  ),
  createMaterial(
    'material-3',
    '加入Mirelo养车会员，上门洗车和商城购物全年都有会员价',
    '每个套餐都有礼包，一年有效。',
    'member-1.jpg',
  ),
  createMaterial('material-4', '小擦小挂，修车只要9块9', '大家一起分担，不影响来年保费。', 'srb-lx-tj.png'),
];

/**
 * The order matters: `goods` takes its cover pictures by index (0, 1 and 7), so a name inserted in
 * front of 道路救援 would give group-3 another cover. All nine are sent together for the mode PICS.
 */
const pictures = [
  '全合成机油',
  '洗车两次',
  '轮胎检测',
  '电瓶检测',
  '空调滤芯',
  '玻璃水',
  '底盘检查',
  '道路救援',
  '到店有礼',
].map(name => `promo/${name}.png`);
/**
 * `modes` and `text` are for this module's own use. `Partner/shareGroup` strips them from the
 * list, and `Partner/shareSelect` turns them into `img_list`.
 */
type Goods = ShareGroupItem & { modes: ShareModeEntry['shared_type'][]; text: string };
const goods: Goods[] = [
  {
    guid: 'group-1',
    share_img: pictures[0]!,
    share_title: '冬季保养套餐：机油机滤、空调滤芯和全车检测，一次到位',
    pro_price: '268.00',
    exponent: 5,
    sugest_type: 'YES',
    sugest: '建议按顺序分享：先发带二维码的名片，再发九宫格图片和文字。',
    modes: ['PIC', 'PICS', 'TEXT'],
    text: '降温了，车也要过冬！\n冬季保养套餐268元：全合成机油、机滤、空调滤芯，加全车检测。\n扫码就能下单，附近门店当天安装。',
  },
  {
    guid: 'group-2',
    share_img: pictures[1]!,
    share_title: '上门洗车两次',
    pro_price: '39.90',
    exponent: 3,
    sugest_type: 'NO',
    sugest: '',
    modes: ['PICS', 'TEXT'],
    text: '车停哪里，洗到哪里。两次只要39.9元。',
  },
  {
    guid: 'group-3',
    share_img: pictures[7]!,
    share_title: '全年道路救援',
    pro_price: '99.00',
    exponent: 4,
    sugest_type: 'YES',
    sugest: '适合发到小区群和车友群。',
    modes: ['TEXT'],
    text: '半路抛锚不用慌，99元管一年：拖车、搭电、换胎、送油，全国24小时。',
  },
];
/**
 * Needs an entry for each mode that `goods` uses, as `Partner/shareSelect` looks the pattern up by
 * mode.
 */
const patterns = { PIC: 'm1', PICS: 'm2', TEXT: 'm3' };

/** The web page behind a shared link or a card's QR code; `undefined` for other paths. */
export function createSharedItemPage(path: string, itemGuid = '') {
  // The end of the path decides which list is searched, so a guid from `goods` finds nothing under
  // `/share.php`. The `html` tag escapes the inserted texts.
  const page = path.endsWith('/share.php') ? materials.find(one => one.guid === itemGuid) : undefined;
  if (page)
    return html`<img src="/picture/pic/${page.img}" alt="" style="width: 100%" />
      <h1>${page.title}</h1>
      <p>${page.content}</p>
      <p>打开Mirelo养车，马上使用。</p>`;
  const item = path.endsWith('/goods.php') ? goods.find(one => one.guid === itemGuid) : undefined;
  // An unknown guid gives `undefined` as well, not an empty page.
  return (
    item &&
    html`<img src="/picture/shop/${item.share_img}" alt="" style="width: 100%" />
      <h1>${item.share_title}</h1>
      <p><strong>¥${item.pro_price}</strong></p>
      <p>${item.text}</p>`
  );
}

/**
 * `Agentapp/sharedData` stores the link's id as `id`; `Operate/insert_share_info` has none to
 * store. Neither checks that `itemGuid` exists in the lists above.
 */
interface Share {
  user: string;
  /** Guid of the shared item. */
  itemGuid: string;
  /** Id in the shared link, if any. */
  id?: string;
  scene: string;
}
/** Shares that the app reported, the oldest first. */
export const shares = createResettableRows<Share>(() => []);

export const shareMaterialHandlers = {
  'Partner/shareList': (_, { user }) => (user ? { list: materials } : refuse('请先登录')),
  'Partner/shareGroup': () => ({
    banner: 'banner/分享有礼.png',
    list: goods.map(({ modes: _modes, text: _text, ...item }) => item),
  }),
  'Partner/shareSelect': ({ guid }, { user }) => {
    // An unknown guid and a missing login get the same refusal.
    const chosen = goods.find(one => one.guid === guid);
    if (!user || !chosen) return refuse('该商品已下架');
    // Content for all three modes is prepared, but only the item's own `modes` are sent: group-2
    // gets PICS and TEXT. The pictures travel as one string with `|` between the paths, so a file
    // name must not contain that character.
    const info = { PIC: chosen.share_img, PICS: pictures.join('|'), TEXT: chosen.text };
    return {
      header: user.header,
      name: user.name,
      tip: '分享给好友后，对方通过您的二维码或链接购买，收益会记在您的名下。',
      url: `/web/weixin/goods.php?id=${guid}&c=${user.share_code}`,
      img_list: chosen.modes.map(shared_type => ({
        shared_type,
        Pattern: patterns[shared_type],
        status: 'YES',
        shared_info: info[shared_type],
        share_title: chosen.share_title,
        pro_price: chosen.pro_price,
        pro_guid: guid,
      })),
    };
  },
  'Agentapp/sharedData': ({ shareInfoGuid: itemGuid, guid: id, shareType: scene }, { user }) => {
    if (!user) return refuse('请先登录');
    shares.push({ user: user.guid, itemGuid, id, scene });
    return {};
  },
  'Operate/insert_share_info': ({ share_guid: itemGuid, share_type: scene }, { user }) => {
    if (!user) return refuse('请先登录');
    shares.push({ user: user.guid, itemGuid, scene });
    return {};
  },
  'Base2/uploadQrcode': ({ email }) =>
    /^\S+@\S+\.\S+$/.test(email) ? { msg: '素材包已发送，请查收邮件' } : refuse('邮件地址不正确'),
} satisfies Partial<Handlers<UserService>>;
