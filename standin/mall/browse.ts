/** The mall's home, categories and search. */
import type { ActivityBlock, GoodsListItem, MallCategory } from '@/screens/mall/browse/requests';
import type { UserService } from '@/widget/script/url';
import { type Handlers, refuse, slicePage } from '../handlers';
import { demoGuids, createResettableRows } from '../world';
import { type Goods, goods, getFlashSaleOffers, getMemberLabel, getPictureUrl } from './catalogue';

const toListItem = (row: Goods): GoodsListItem => ({
  pro_guid: row.guid,
  pro_img_path: getPictureUrl(row),
  pro_name: row.name,
  vip_dec: getMemberLabel(row),
  sell_price: row.price.toFixed(2),
  productprice: (row.formerPrice ?? 0).toFixed(2),
  is_point: row.isForPoints ? 'YES' : 'NO',
  point: String(row.points),
});

const createBanner = (title: string) => ({
  img: `banner/${title}.png`,
  url: `/web/activity/mall.html?from=${encodeURIComponent(title)}`,
  title,
  ac_share_img: `banner/${title}.png`,
  ac_content: 'Mirelo养车商城，车友价更低',
});
const createCategory = (
  type_guid: string,
  type_name: string,
  banners: string[],
  subs: string[] = [],
): MallCategory => ({
  parent_info: { type_guid, type_name, banner: banners.map(createBanner) },
  child_info: subs.map((name, i) => ({
    type_guid: `${type_guid}-${i + 1}`,
    type_name: name,
    type_img: `fun/${name}.png`,
  })),
});
const categories: MallCategory[] = [
  createCategory('all', '推荐', ['冬季用车好物节', '换机油的好时候', '会员购物95折'], ['新品']),
  createCategory('care', '保养配件', ['冬季保养备齐了吗'], ['机油', '滤清器', '雨刮', '轮胎']),
  createCategory('beauty', '洗车美容', ['在家也能洗得亮'], ['洗车液', '毛巾', '车蜡', '玻璃水', '内饰清洁']),
  createCategory('inside', '内饰用品', [], ['坐垫', '香薰', '支架']),
  createCategory('tech', '智能设备', ['行车记录仪换新季']),
  createCategory('import', '进口', []),
  createCategory('points', '积分兑换', ['积分当钱花']),
];

const createActivityPicture = (title: string, folder = 'panel') => ({
  img_path: `${folder}/${title}.png`,
  ac_url: `/web/activity/panel.html?of=${encodeURIComponent(title)}`,
  ac_title: title,
  ac_share_img: `banner/${title}.png`,
  ac_content: '限时优惠，点开看看',
});
const createPictureBlock = (page_type: number, ...titles: string[]): ActivityBlock => ({
  page_type,
  ac_id: `ac-panel-${page_type}`,
  ac_list: titles.map(title => createActivityPicture(title, titles.length > 1 ? 'panel' : 'banner')),
});
const createSaleBlock = (): ActivityBlock => ({
  page_type: 1,
  ac_id: 'ac-sale',
  ac_title: '限时抢购',
  ac_list: [{ ...createActivityPicture('限时抢购'), ac_url: '/web/activity/sale.html' }],
  acpro: {
    list: getFlashSaleOffers('ac-sale').map(({ row, price }) => ({
      ...toListItem(row),
      vip_dec: '限时特价',
      ac_money: price,
    })),
  },
});
const activities: Record<string, () => ActivityBlock[]> = {
  all: () => [
    createSaleBlock(),
    createPictureBlock(2, '雨季安全', '香薰', '收纳', '清洁'),
    createPictureBlock(4, '老车焕新计划'),
  ],
  care: () => [createPictureBlock(3, '机油专场', '轮胎节', '电瓶检测')],
};

export const shareIcons = Object.fromEntries(
  Object.entries({
    session: '微信好友',
    timeline: '朋友圈',
    link: '复制链接',
    qrcode: '二维码海报',
    matter: '分享素材',
    save: '保存到相册',
  }).map(([key, name]) => [key, { name, img: `icon/${name}.png` }]),
);

const getGoodsByType = (typeGuid: string) =>
  goods.filter(row => (typeGuid === 'all' ? !row.isForPoints : [row.type, row.sub].includes(typeGuid)));
type Compare = (a: Goods, b: Goods) => number;
const comparators: Record<string, Compare> = { sellnum: (a, b) => a.sold - b.sold, price: (a, b) => a.price - b.price };
function sortGoods(rows: Goods[], { order, orderType }: { order: string; orderType: string }) {
  const compare = comparators[order];
  return compare ? rows.toSorted((a, b) => (orderType === 'desc' ? compare(b, a) : compare(a, b))) : rows;
}
const PAGE_SIZE = 8;
const getListPage = (rows: Goods[], page: string) => ({ list: slicePage(rows, page, PAGE_SIZE).map(toListItem) });

const suppliers = ['自营仓', '品牌直供'];
const getSupplier = ({ guid }: Goods) => suppliers[guid.length % 2]!;
const getOrigin = ({ origin }: Goods) => origin?.[0] ?? '国产';
/** Filters by column, for conditions like `B.jin_city=>德国`. A price is a range: `>=10|<=50`. */
const filtersByColumn: Record<string, (row: Goods, value: string) => boolean> = {
  'B.supplier_id': (row, value) => getSupplier(row) === value,
  'B.jin_city': (row, value) => getOrigin(row) === value,
  'A.type_guid': (row, value) => row.type === value,
  'B.sell_price': ({ price }, range) =>
    range
      .split('|')
      .every(end => (end.startsWith('<=') ? price <= Number(end.slice(2)) : price >= Number(end.slice(2)))),
};
const createConditionCheck = (row: Goods) => (condition: string) => {
  const [column = '', ...value] = condition.split('=>');
  return !column || filtersByColumn[column]?.(row, value.join('=>')) === true;
};
const parseConditions = (text: string) => {
  try {
    return JSON.parse(text) as string[];
  } catch {
    return [];
  }
};

/** Users' search words, the newest first. Searching for one again doesn't move it. */
const searches = createResettableRows(() => [
  { user: demoGuids.owner, word: '机油' },
  { user: demoGuids.owner, word: '坐垫' },
]);
const MAX_SEARCHES = 10;

export const browseHandlers = {
  'Shop/typeInfo': () => ({ type_info: categories }),
  'Shop/getScreenInfo': () => {
    const toOptions = (values: string[]) => [...new Set(values)].map(value => [value, value] as [string, string]);
    return {
      scinfo: {
        'B.supplier_id': { name: '发货', list: toOptions(suppliers) },
        'B.jin_city': { name: '产地', list: toOptions(goods.map(getOrigin)) },
        'A.type_guid': {
          name: '分类',
          list: categories
            .slice(1, -1)
            .map(({ parent_info }) => [parent_info.type_guid, parent_info.type_name] as [string, string]),
        },
      },
    };
  },
  'Shop/typeProInfo': ({ typeGuid, page, ...sort }) => ({
    share: shareIcons,
    active: activities[typeGuid]?.() ?? [],
    pro_list: getListPage(sortGoods(getGoodsByType(typeGuid), sort), page),
  }),
  'Shop/proScreen': ({ typeGuid, page, para, ...sort }) => ({
    pro_list: getListPage(
      sortGoods(
        getGoodsByType(typeGuid).filter(row => parseConditions(para).every(createConditionCheck(row))),
        sort,
      ),
      page,
    ),
  }),
  'Shop/getSearchWord': (_, { user }) => ({
    hot_info: { list: ['机油', '行车记录仪', '香薰', '轮胎'].map(info => ({ info })) },
    his_info: { list: searches.filter(row => row.user === user?.guid).map(({ word }) => ({ info: word })) },
  }),
  'Shop/searchByWord': ({ keyWord, page }, { user }) => {
    const ownSearches = searches.filter(row => row.user === user?.guid);
    if (user && keyWord && !ownSearches.some(({ word }) => word === keyWord)) {
      searches.unshift({ user: user.guid, word: keyWord });
      if (ownSearches.length >= MAX_SEARCHES) searches.splice(searches.indexOf(ownSearches.at(-1)!), 1);
    }
    return {
      data: getListPage(
        goods.filter(({ name, slogan }) => `${name}${slogan}`.includes(keyWord.trim())),
        page,
      ).list,
    };
  },
  'Shop/historyDel': (_, { user }) => {
    if (!user) return refuse('请先登录');
    for (let i = searches.length - 1; i >= 0; i--) if (searches[i]!.user === user.guid) searches.splice(i, 1);
    return { msg: '搜索历史已清空' };
  },
} satisfies Partial<Handlers<UserService>>;
