/*
 * Serves the product page: details, reviews, options, the price of a chosen version and the shops
 * of a district. It also creates the example reviews and holds the purchase limits and the free
 * postage threshold that checkout uses too. `reviews` is shared state: the handlers here read it,
 * and reviewing an order adds to it. A client first reads the option groups, then sends the chosen
 * codes back to get a version's price and whether it can be bought.
 */
import type { Review } from '@/screens/mall/goods/requests';
import type { UserService } from '@/widget/script/url';
import { registerItems, isCollected } from '../collections';
import { type Handlers, refuse, slicePage } from '../handlers';
import { shops } from '../shops';
import { getTimeText } from '../times';
import { createResettableRows } from '../world';
import { shareIcons } from './browse';
import {
  type Goods,
  goods,
  findGoods,
  isMember,
  getMemberLabel,
  getOptionName,
  getPictureUrl,
  getPriceRange,
  findVersion,
  NOT_RETURNABLE,
} from './catalogue';

/**
 * The order matters, as the rows are taken apart by position below.
 */
type ReviewText = [picture: string, name: string, score: number, text: string];
/**
 * Given to each product that has reviews. One has no text, and one has a low score.
 */
const usualReviews: ReviewText[] = [
  ['head/xiaofeng.png', '晓峰', 5, '物流很快，装上就能用，和描述一致。'],
  ['head/yilu.png', '一路向北', 4, '质量不错，就是包装有点压痕。'],
  ['head/anan.png', '安安', 5, ''],
  ['head/laozhou.png', '老周', 2, '等了一个星期才到。'],
];
const oilTexts = ['第二次买了，发动机声音小了很多。', '价格比店里便宜，正品可以扫码查。', '加了以后油耗降了一点。'];
/**
 * Scores alternate between 4 and 5, and the three texts repeat. The names count up in steps of 37:
 * 1000, 1037, 1074.
 */
const oilReviews = Array.from({ length: 18 }, (_, i): ReviewText => [
  `head/driver${i}.png`,
  `车友${1000 + i * 37}`,
  4 + (i % 2),
  oilTexts[i % oilTexts.length]!,
]);
/**
 * Goods that are sold out or sold for points start without reviews. Age in days grows with the
 * position of both review and product: the second review (n = 1) of the third product left (i = 2)
 * is 3 + 2 + 2 = 7 days old.
 */
export const reviews = createResettableRows<Review & { goods: string }>(() =>
  goods
    .filter(({ stock, isForPoints }) => stock && !isForPoints)
    .flatMap(({ guid }, i) =>
      [...usualReviews, ...(guid === 'goods-oil' ? oilReviews : [])].map(
        ([user_header, user_name, sorce, content], n) => ({
          goods: guid,
          user_header,
          user_name,
          sorce,
          content,
          create_time: getTimeText(n * 3 + i + 2),
        }),
      ),
    ),
);
/**
 * Newest first, which relies on time texts sorting in the order of time. Sorting matters because
 * new reviews are added at the end of `reviews`.
 */
const getReviews = (guid: string) =>
  reviews.filter(review => review.goods === guid).toSorted((a, b) => b.create_time.localeCompare(a.create_time));
const PAGE_SIZE = 10;

// Describes collected goods by guid; an unknown guid gives no item. The product page asks
// `isCollected` with the same number 1.
registerItems(1, guid => {
  const row = findGoods(guid);
  return (
    row && {
      pro_guid: guid,
      pro_name: row.name,
      pro_img_path: getPictureUrl(row),
      sell_price: row.isForPoints ? `${row.points}积分` : row.price.toFixed(2),
    }
  );
});

/** Why this quantity can't be bought, or an empty text. */
export function findRefusalReason({ stock, maxPerOrder }: Goods, num = 1) {
  // The order decides the message. With 5 in stock and a limit of 2, asking for 6 names the stock
  // and asking for 3 names the limit. Without `maxPerOrder` only the stock counts.
  if (!stock) return '商品已售罄';
  if (num > stock) return `库存仅剩${stock}件`;
  return maxPerOrder && num > maxPerOrder ? `每单限购${maxPerOrder}件` : '';
}
/** The most of these goods in one order; -1 if there is no limit. */
export const getMaxQuantity = ({ maxPerOrder }: Goods) => maxPerOrder ?? -1;
/**
 * In yuan. Checkout compares it with the sum of all ordered rows, the product page with the price
 * of one piece.
 */
export const FREE_POSTAGE_YUAN = 199;

export const goodsHandlers = {
  'Shop/proDetail': ({ proGuid, acid }, { user }) => {
    const row = findGoods(proGuid);
    if (!row) return refuse('商品已下架');
    // `acid` is the activity that prices and member label depend on.
    const range = getPriceRange(row, acid);
    const memberLabel = getMemberLabel(row, acid);
    // Read once for both the two newest reviews and the full count.
    const goodsReviews = getReviews(proGuid);
    // Goods without a policy count as returnable. This decides the service text and one of the
    // pictures.
    const isReturnable = row.returnPolicy !== NOT_RETURNABLE;
    // Only a hint for a single piece: at 120 yuan it shows postage, yet two of them come to 240
    // and ship free at checkout.
    const hasFreePostage = row.isForPoints || row.price >= FREE_POSTAGE_YUAN;
    return {
      shop_tips: row.tips ?? '',
      vip_auth: isMember(user) && memberLabel ? `${memberLabel}，下单立减` : '',
      is_collection: isCollected(user?.guid, 1, proGuid) ? 'YES' : 'NO',
      comment_info: goodsReviews.slice(0, 2),
      service_info: `<h2>正品保证</h2><p>由Mirelo养车或品牌方直接发货，支持官方验真。</p>${isReturnable ? '<h2>售后</h2><p>收到商品七天内可以申请退换货，退回的商品请保持完好。</p>' : ''}`,
      pro_info: {
        pro_guid: row.guid,
        pro_num: `SP${row.guid.length}${row.sold}`,
        pro_name: row.name,
        thumb_url: [getPictureUrl(row), getPictureUrl(row, '-2'), getPictureUrl(row, '-3')],
        content: [row.slogan, '正品保障 假一赔十', isReturnable ? '极速发货 七天退换' : '极速发货'].map(
          title => `/picture/pic/${title}.png`,
        ),
        ...range,
        point: String(row.points),
        is_point: row.isForPoints ? 'YES' : 'NO',
        sell_price: range.min_price,
        productprice: (row.formerPrice ?? 0).toFixed(2),
        vip_dec: memberLabel,
        post_price: hasFreePostage ? '0' : '6',
        post_price_type_str: hasFreePostage ? '全国包邮' : `运费6元起，满${FREE_POSTAGE_YUAN}元包邮`,
        jin_price: String(row.origin?.[1] ?? 0),
        jin_city: row.origin?.[0] ?? '',
        jin_city_img: '',
        pro_sellnum: String(row.sold),
        is_ret: row.returnPolicy ?? 1,
        comment_num: goodsReviews.length,
        pro_share_img: 'cover/好物推荐.png',
        share_img: '',
        is_kai: 'YES',
        user_type: user?.level ?? 0,
        fen_pv: (row.price / 20).toFixed(2),
        pro_small_img: getPictureUrl(row),
        sell_point: row.slogan,
        pro_img_path: getPictureUrl(row),
        shareIcon: shareIcons,
        sources_img: [getPictureUrl(row), getPictureUrl(row, '-2'), getPictureUrl(row, '-3')],
        source_info: `${row.name}，${row.slogan}。`,
      },
    };
  },
  'Shop/getCommentInfo': ({ pro_guid, page }) => ({ comment_info: slicePage(getReviews(pro_guid), page, PAGE_SIZE) }),
  'shop/getAttrInfo': ({ proGuid }) => ({
    data: {
      attr_info: Object.entries(findGoods(proGuid)?.options ?? {}).map(([attr_name, options], group) => ({
        attr_name,
        spec_info: options.map((option, i) => ({ spec_name: getOptionName(option), attr_str: `${group}-${i}` })),
      })),
    },
  }),
  'shop/getSpecInfo': ({ attrStr, proGuid, num, acid }, { user }) => {
    const row = findGoods(proGuid);
    // `attrStr` takes codes in the form that `shop/getAttrInfo` gives: `1-0` is the first option
    // of the second group. Unknown goods and a choice without a version get the same refusal.
    const chosen = row && findVersion(row, attrStr, { user, activity: acid });
    if (!row || !chosen) return refuse('请选择规格');
    // An empty text means it can be bought. The price is sent in either case.
    const buy_msg = findRefusalReason(row, Number(num));
    return {
      buy_info: { is_buy: buy_msg ? 'NO' : 'YES', buy_msg },
      data: {
        pro_spec_guid: chosen.id,
        specs_name: chosen.name,
        specs_path: getPictureUrl(row),
        specs_price: chosen.price,
        vip_price: chosen.memberPrice,
        vip_dec: getMemberLabel(row, acid),
        user_type: isMember(user) ? 1 : 0,
        is_point: row.isForPoints ? 'YES' : 'NO',
        point: String(row.points),
        max_num: getMaxQuantity(row),
      },
    };
  },
  'Shop/chooseBusiness': ({ provice, city, area }) => {
    // Only shops of the kind `care` count. The general name 市辖区 is accepted in place of the shop's
    // own city, while province and area must match exactly.
    const stores = shops.filter(
      shop =>
        shop.kind === 'care' && shop.province === provice && [shop.city, '市辖区'].includes(city) && shop.area === area,
    );
    return stores.length
      ? { list: stores.map(({ guid: id, name: storename }) => ({ id, storename })) }
      : refuse('该区域暂无门店');
  },
} satisfies Partial<Handlers<UserService>>;
