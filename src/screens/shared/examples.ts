import type { Examples } from '../example-types';
import type { shared } from './pages';

const opener = { winName: 'root', frameName: '' };
const order = {
  orderNum: '202612220001',
  orderTime: '2026-12-22 10:08:00',
  goodsName: '精致洗车套餐',
  payMoney: '39.90',
  bam: '12',
  grow: '4',
};

const clip = {
  img: '/picture/card/licence.png',
  win: 'root',
  frame: '',
  imgStyle: 'image',
  clipStyle: 'SFZ',
  id: 1,
} as const;
const shareIcons = Object.fromEntries(
  Object.entries({
    session: '微信好友',
    timeline: '朋友圈',
    link: '复制链接',
    qrcode: '二维码海报',
    matter: '分享素材',
    save: '保存',
  }).map(([key, name]) => [key, { name, img: `icon/${name}.png` }]),
);
const goods = {
  title: '全合成机油 5W-30',
  imgpath: 'goods/机油.png',
  content: '一万公里长效保护',
  pro_name: '全合成机油 5W-30 4L',
  source_info: '给爱车换上好机油，冷启动更安静。会员价限时优惠，点开看看。',
  sources_img: ['goods/机油.png', 'goods/滤清器.png', 'goods/轮胎.png', 'goods/雨刮.png'],
  shareIcon: shareIcons,
};

export const sharedExamples: Examples<typeof shared> = {
  chooseCity: { name: 'citylist', frame: true },
  chooseCity0: { name: 'citylist0', frame: true },
  chooseCity01: { name: 'citylist01', frame: true },
  chooseCity02: { name: 'citylist02', frame: true },
  chooseCity03: { name: 'citylist03', frame: true },
  'public/pay-success': {
    name: 'payok',
    title: '支付成功',
    data: {
      ...order,
      goods: 'MEM',
      pro_type: 'CARS1',
      payType: 'BAGEPAY',
      shareBam: '5',
      winName: 'root',
      status: 200,
    },
  },
  'car-paySuccess': { param: { data: { ...order, payMoney: '100' } } },
  'car-year-paySuccess': { param: { data: { ...order, payType: 'ALIPAY' } } },
  'win-clip': { name: 'clip', param: { title: '图片裁剪', data: clip } },
  clip: { param: { data: clip } },
  'share-icon-page': {
    name: 'shareIconPage',
    frame: true,
    param: {
      data: {
        shareUrl: 'mirelo.example/goods?p=1',
        shareImg: 'goods/机油.png',
        type: 'SHOP_SHARE',
        shareInfo: goods,
        shareTitle: '赚12元',
      },
    },
  },
  'share-menu': { name: 'shareMenu', title: '分享素材', data: { proInfo: goods } },
  'win-share-web': {
    name: 'web',
    param: {
      title: '春季养车节',
      url: `${location.host}/web/activity.html`,
      imgpath: 'banner/春季养车节.png',
      content: '保养满减',
      shareIcon: shareIcons,
    },
  },
  goimg: { name: '图片查看', param: { data: 'shop/1.png,shop/2.png' } },
  'photo-brower': { name: 'photoBrower', param: { data: ['1.png', '2.png'], imgIndex: 1 } },
  'public/photo-brower': {
    name: 'photoBrower',
    param: { data: ['/picture/card/licence.png'], imgIndex: 0, page: 'warrior' },
  },
  'public/pb-addcar': { name: 'addCar', title: '添加车辆', data: opener },
  'public/pb-common-status': {
    name: 'commonStatus',
    title: '添加车辆',
    data: { title: '添加车辆', status: 'SUCCESS', winName: 'root' },
  },
  'public/pb-add-carnum': { name: 'addCarNum', title: '选择车牌号', data: opener },
  'public/pb-add-carpro': { name: 'addCarPro', title: '选择品牌型号', data: opener },
  'public/pb-car-chexi': { name: 'addCarChexi', title: '选择车系', data: { ...opener, brand: '远途' } },
  'public/pb-choose': { name: 'chooseCar', title: '选择车辆', data: { ...opener, type: 'WZCAR' } },
  'public/vtl-pb-choose': {
    name: 'vtl-openCarInfo',
    title: '我的车辆',
    data: {},
    variants: { none: { as: 'newcomer' } },
  },
  'public/vtl-pb-addcar': { name: 'vtl-addCar', title: '添加车辆', data: { winName: 'vtl-openCarInfo' } },
  'public/vtl-pb-common-status': {
    name: 'commonStatus',
    title: '添加车辆',
    data: { winName: 'vtl-openCarInfo', title: '添加车辆', status: 'FAIL', reason: '该车牌已添加' },
    variants: { added: { data: { winName: 'vtl-openCarInfo', title: '添加车辆', status: 'SUCCESS' } } },
  },
  'public/bx-all-city': { title: '选择城市', data: { winName: 'root', frameName: '' } },
  'public/bx-all-coms': { name: 'bxcom', title: '选择保险公司', data: { ...opener, str: 'OLD' } },
  'public/bx-all-coms_new': { name: 'bxcom', title: '选择保险公司', data: { ...opener, str: 'OLD' } },
};
