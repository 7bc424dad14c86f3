/** Car washes with a free coupon (免单洗车): shops nearby, and users' reviews. */
import type { UserService } from '@/widget/script/url';
import { coupons } from './coupons';
import { type Handlers, refuse, slicePage } from './handlers';
import { findShop, getShopsNear } from './shops';
import { getTimeText } from './times';
import { demoGuids, createResettableRows, type User, users } from './world';

interface Review {
  id: string;
  shop: string;
  header: string;
  name: string;
  score: number;
  text: string;
  time: string;
  /** Guid of the used coupon that this reviews. */
  coupon?: string;
  user?: string;
}
const people = ['晓峰', '一路向北', '小满', '老周', '川A车友', '安安'];
const texts = [
  '师傅很仔细，边角都洗到了。',
  '周末人多，等了半个小时，洗得干净。',
  '价格实在，下次还来。',
  '态度很好，还帮忙检查了胎压。',
  '环境一般，技术不错。',
];
const phrases = {
  good: ['洗车仔细，', '服务热情，', '环境整洁。'],
  normal: ['速度一般，', '服务一般，', '等候较久。'],
  bad: ['清洗不干净，', '态度较差，', '不会再来。'],
};

/** Number of reviews per shop. Some shops have none. */
const reviewCounts: Record<string, number> = { 'shop-1': 23, 'shop-2': 4, 'shop-3': 7, 'shop-5': 1, 'shop-7': 3 };
const REVIEWED_SHOP = 'shop-3';
const REVIEWED_COUPON = 'coupon-YU20268816';
const reviews = createResettableRows<Review>(() => [
  {
    id: 'review-0',
    shop: REVIEWED_SHOP,
    header: 'head/linzhixia.png',
    name: '林知夏',
    score: 5,
    text: phrases.good.join(''),
    time: getTimeText(3),
    coupon: REVIEWED_COUPON,
    user: demoGuids.owner,
  },
  ...Object.entries(reviewCounts).flatMap(([shop, count]) =>
    Array.from({ length: count }, (_, i) => ({
      id: `${shop}-${i}`,
      shop,
      header: `head/comment-${i % people.length}.png`,
      name: people[i % people.length]!,
      score: 5 - (i % 3),
      text: texts[i % texts.length]!,
      time: getTimeText(4 + i * 3),
    })),
  ),
]);

const WASH = '洗车';
const PAGE_SIZE = 10;
const findUsedCoupon = (guid: string, user?: User) =>
  coupons.find(
    one => one.guid === guid && one.user === user?.guid && one.ev_type === 'YUWASH' && one.ev_status === 'YES',
  );

export const freeWashHandlers = {
  'Yuwash/bus_list': ({ lng1, lat1 }) => ({
    list: getShopsNear({ lng: Number(lng1), lat: Number(lat1) })
      .filter(({ services }) => services.includes(WASH))
      .map(({ id, guid, name, addr, logo, weekdayHours, weekendHours, km, services, tel, photos, position }) => {
        const [start_time = '', end_time = ''] = weekdayHours.split('-');
        const [start_day = '', end_day = ''] = weekendHours.split('-');
        return {
          id,
          guid,
          storename: name,
          addr,
          logo,
          start_time,
          end_time,
          start_day,
          end_day,
          distance: km === undefined ? '' : `${km.toFixed(1)}km`,
          project: services.join(),
          phone: tel,
          image: photos.join(),
          lon: String(position?.lng ?? ''),
          lat: String(position?.lat ?? ''),
        };
      }),
  }),
  'Yuwash/comment_list': ({ guid, page }) => {
    const shop = findShop(guid);
    const all = reviews.filter(one => one.shop === guid);
    return {
      total_count: all.length,
      average: shop?.score ?? 0,
      is_free_wash: shop?.services.includes(WASH) ? 'YES' : 'NO',
      list: slicePage(all, page, PAGE_SIZE).map(({ header, name, score, time, text }) => ({
        header,
        name,
        score,
        c_time_str: time,
        str: text,
      })),
    };
  },
  'Yuwash/comments': () => ({ list: phrases }),
  'Yuwash/add_comment': ({ str, score, guid }, { user }) => {
    const coupon = findUsedCoupon(guid, user);
    if (!user || !coupon) return refuse('优惠券不存在');
    if (coupon.is_comment === 'YES') return refuse('您已经评价过了');
    coupon.is_comment = 'YES';
    reviews.unshift({
      id: `review-${Date.now()}`,
      shop: REVIEWED_SHOP,
      header: user.header,
      name: user.name,
      score: Number(score),
      text: str,
      time: getTimeText(),
      coupon: guid,
      user: user.guid,
    });
    return { msg: '评价成功' };
  },
  'Yuwash/sel_comment': ({ guid }, { user }) => {
    const review = reviews.find(one => one.coupon === guid && one.user === user?.guid);
    const coupon = findUsedCoupon(guid, user);
    if (!review || !coupon) return refuse('评论不存在');
    return {
      coupon_name: coupon.coupon_name,
      user_name: users.find(({ guid: one }) => one === review.user)!.name,
      comment_str: review.text,
      time: review.time,
      header: review.header,
      score: review.score,
      comment_id: review.id,
    };
  },
  'Yuwash/del_comment': ({ id }, { user }) => {
    const review = reviews.find(one => one.id === id && one.user === user?.guid);
    if (!review) return refuse('评论不存在');
    reviews.splice(reviews.indexOf(review), 1);
    const coupon = coupons.find(({ guid }) => guid === review.coupon);
    if (coupon) coupon.is_comment = 'NO';
    return { msg: '删除成功' };
  },
} satisfies Partial<Handlers<UserService>>;
