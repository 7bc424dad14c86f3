import type { Examples } from '../example-types';
import type { mall } from './pages';

const poster = {
  shareUrl: '/web/weixin/mirelowx/newGoods.php?p=goods-oil&s=880001',
  shareImg: 'cover/好物推荐.png',
  proInfo: {
    pro_img_path: '/picture/goods/机油.png',
    pro_name: '全合成机油 5W-30 4L',
    productprice: '358.00',
    sell_price: '268.00',
    shareIcon: Object.fromEntries(
      Object.entries({ save: '保存到相册', session: '微信好友', timeline: '朋友圈' }).map(([key, name]) => [
        key,
        { name, img: `icon/${name}.png` },
      ]),
    ),
  },
};
const orderItem = {
  pic_path: '/picture/goods/机油.png',
  pro_name: '全合成机油 5W-30 4L',
  specs_name: '5W-30 4L',
  pay_price: '254.60',
  num: 1,
  order_ctnum: 'SC20261089-0',
  shipping_name: '顺丰速运',
  shipping_code: 'SF1234567890',
  status: 'END',
  is_refunds: 'YES',
  is_apply: 'YES',
} as const;
const returnSummary = {
  orderNum: 'SH1766460000001',
  orderTime: '2026-12-20 10:08:00',
  cause: '商品有破损',
  type: '退货',
  price: '254.60',
};

export const mallExamples: Examples<typeof mall> = {
  'index-frame2': { name: '商城', frame: 'tab' },
  'shop-search-page': { name: 'shopSearch', param: {} },
  'home-search': { name: 'homeSearch', param: {} },
  'shop-list': {
    name: 'shopList',
    title: '机油',
    data: { type_guid: 'care-1', type_name: '机油', type_img: 'fun/机油.png' },
  },
  'shop-info': {
    name: 'shopInfo',
    param: { data: { pro_guid: 'goods-oil', ac_id: '' } },
    variants: Object.fromEntries(
      Object.entries({
        points: 'goods-new-2',
        store: '659z2301i24z70i01vo58du9zura32de',
        imported: 'goods-import-oil',
      }).map(([name, pro_guid]) => [name, { param: { data: { pro_guid, ac_id: '' } } }]),
    ),
  },
  'shop-info1': { name: 'shopInfo', param: { data: { pro_guid: 'goods-cam', ac_id: '' } } },
  'shop-comment-list': { name: 'shopCommentList', title: '商品评价', data: 'goods-oil' },
  'shop-store-choose': { name: 'shopInfoChoose', title: '选择门店', data: {} },
  'win-cart': { name: 'shopCart', param: { page: 'shop-cart', title: '购物车' } },
  'shop-cart': { name: 'shopCart', param: {}, variants: { empty: { as: 'newcomer' } } },
  'shop-order-comfirm': {
    name: 'shopOrderComfirm',
    title: '订单确认',
    data: { cartRowIds: ['cart-1', 'cart-2'] },
    variants: {
      store: { data: { cartRowIds: ['cart-5'], isshowstore: true, stoeid: 'shop-1' } },
      imported: { data: { cartRowIds: ['cart-6'], isshowstore: false } },
      'without-address': { as: 'newcomer' },
    },
  },
  'life-circle': { name: '生活圈', frame: 'tab' },
  'search-life': { name: '生活搜索', frame: true, param: { searchvl: '火锅' } },
  'life-map': { name: '生活地图', param: {} },
  'life-circle-list': { name: '生活通用详情', frame: true, param: { guid: 'life-2' } },
  'Shop-for-details': {
    name: '商铺通用详情',
    frame: true,
    param: { guid: 'shop-1' },
    variants: { new: { param: { guid: 'shop-9' } } },
  },
  'life-circle-plus': { name: '详细下单', frame: true, param: { id: 'life-2_0_0' } },
  'shop-for-details-plus': { name: '详细下单', frame: true, param: { id: 'shop-1_0_0' } },
  'life-for-pay': { name: '订单购买页', frame: true, param: { id: 'life-2_0_0' } },
  'shop-for-pay': { name: '订单购买页', frame: true, param: { id: 'shop-1_0_0' } },
  'life-for-payok': { name: 'ALIPAYOK', frame: true, param: { LIFEordernum: 'FW20268803' } },
  'shop-for-payok': { name: 'ALIPAYOK', frame: true, param: { LIFEordernum: 'FW20268801' } },
  'shop-pro-share': {
    name: 'proShare',
    frame: true,
    param: { data: poster },
    variants: { plain: { param: { data: { ...poster, shareImg: '' } } } },
  },
  'user-mall-orders': { name: 'userMallOrders', title: '商城订单', data: { index: 1 } },
  'my-orders': { name: 'myOrders', title: '我的订单', data: { index: 1 } },
  'user-order-details': {
    name: 'userOrderDetails',
    title: '订单详情',
    data: { orderNum: 'SC20261120' },
    variants: { unpaid: { data: { orderNum: 'SC20261201' } } },
  },
  'user-order-detail': { name: 'userOrderDetail', title: '订单详情', data: { orderNum: 'SC20261149' } },
  'user-shop-logistics': {
    name: 'userShopLogistics',
    title: '物流详情',
    data: { logistName: '圆通速递', logistCode: 'YT8812003456' },
    variants: { unknown: { data: { logistName: '顺丰速运', logistCode: 'SF-0' } } },
  },
  'user-fill-evaluation': {
    name: 'userfillevaluation',
    title: '评价',
    data: { orderNum: 'SC20261101', item_guid: 'SC20261101-00' },
  },
  'user-more-se': {
    name: 'userMoreSe',
    title: '申请售后',
    data: {
      orderNum: 'SC20261089',
      type: 'afterSale',
      info: {
        item_info: [
          { ...orderItem, item_guid: 'SC20261089-00' },
          {
            ...orderItem,
            item_guid: 'SC20261089-01',
            pro_name: '无骨雨刮器 一对',
            pic_path: '/picture/goods/雨刮.png',
            is_apply: 'NO',
          },
        ],
      },
    },
  },
  'user-return': {
    name: 'userReturn',
    title: '申请售后',
    data: { item_guid: 'SC20261150-00' },
  },
  // The return of each item is in the state that its page shows.
  'user-success-applay': {
    name: 'userSuccessApplay',
    title: '申请售后',
    data: {
      item_guid: 'SC20261100-00',
      submittedReturn: { ...returnSummary, msg: '申请已提交', content: '商家会在24小时内处理，请留意消息' },
    },
  },
  'user-successful-applicationa': {
    name: 'userSuccessfulApplicationa',
    title: '售后申请成功',
    data: { item_guid: 'SC20261089-00' },
  },
  'user-successful-applicationb': {
    name: 'userSuccessfulApplicationb',
    title: '售后申请失败',
    data: { item_guid: 'SC20261089-01' },
  },
  'user-successful-applicationc': {
    name: 'userSuccessfulApplicationc',
    title: '填写售后物流信息',
    data: { item_guid: 'SC20261089-00' },
  },
  'user-successful-applicationd': {
    name: 'userSuccessfulApplicationd',
    title: '等待商家确认',
    data: { item_guid: 'SC20261089-02' },
  },
  'user-successful-applicatione': {
    name: 'userSuccessfulApplicatione',
    title: '退款成功',
    data: { item_guid: 'SC20261100-02' },
  },
  'user-successful-applicationf': {
    name: 'userSuccessfulApplicationf',
    title: '退款失败',
    data: { item_guid: 'SC20261089-03' },
  },
};
