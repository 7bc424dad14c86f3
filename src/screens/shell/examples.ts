import type { Examples } from '../example-types';
import type { shell } from './pages';

const cityPickerParam = {
  name: 'city',
  page: 'public/bx-all-city',
  title: '选择城市',
  data: { winName: 'root', frameName: '' },
} as const;
const webPageParam = { title: '用户协议', url: `${location.host}/web/html/Common/userContract.html` };

const article = {
  id: '1',
  title: '冬季用车指南：气温骤降，这些保养项目别忽略',
  source: '车友日报',
  pubDate: '2026-12-20 09:00:00',
  havePic: true,
  imageurls: [{ url: '/picture/photo/news.png' }],
  allList: [
    '气温骤降，电瓶、轮胎和玻璃水最容易出问题。出门前多看一眼，路上就少一次麻烦。',
    { url: '/picture/photo/news.png' },
    '更多服务可以在就近的合作门店咨询。',
  ],
  link: 'https://news.mirelo.example/1',
};

export const shellExamples: Examples<typeof shell> = {
  win: { param: cityPickerParam },
  'win-blue': { param: cityPickerParam },
  'win-car-center': {
    param: { ...cityPickerParam, subtitle: '车辆中心', subname: 'carCentra', subpage: 'car-centra' },
  },
  'win-bye-shenhe': { param: cityPickerParam },
  'win-grown-center': { param: cityPickerParam },
  'win-help': {
    param: {
      ...webPageParam,
      url: `//${webPageParam.url}`,
      data: {},
      subtitle: '更多',
      subname: 'city',
      subpage: 'public/bx-all-city',
    },
  },
  'win-loader': { param: cityPickerParam },
  'win-noheader': { param: cityPickerParam },
  'win-oa': { param: cityPickerParam },
  'win-user': { param: { ...cityPickerParam, subtitle: '联系客服', data: { orderNum: '1' } } },
  'win-order': { param: cityPickerParam },
  'win-private': { param: webPageParam },
  'win-web': { param: webPageParam },
  login: { as: 'guest', param: {} },
  'login-bind': {
    as: 'guest',
    title: '绑定手机号',
    data: { openId: 'wechat-new', wxHeader: '/picture/head/wechat-new.png' },
  },
  'login-sharecode': {
    as: 'guest',
    name: 'bindSharecode',
    title: '填写邀请码',
    data: { type: 'code', tel: '13900000009', code: '', leaderShareCode: '880001', openId: '', j_push_id: '' },
  },
  'login-leaders': { as: 'guest', title: '选择推荐人' },
  privacypolicy: { name: 'privacy', param: {} },
  userpolicy: { name: 'privacy', param: {} },
  index2: { param: {} },
  首页参考: { param: {} },
  'index-map': { name: 'olderindex', param: {} },
  'new-index-frame0': { name: 'indexFrame0', param: { headerH: 0 } },
  'index-frame0': { name: 'indexFrame5', frame: 'tab', as: 'merchant' },
  'index-frame3': { title: '发现' },
  'artical-list': { title: '发现' },
  'win-group': {
    name: 'aticalDetail',
    param: { name: 'aticalDetail', page: 'group-detail', title: article.title, data: { obj: article } },
  },
  'group-detail': { title: '资讯', data: { obj: article } },
  'win-news': { name: 'Srbindex', param: { name: 'news', title: '充值说明', content: webPageParam.url } },
  'agent-aptiude': { param: webPageParam },
  search: { name: '图标跳转', frame: true, param: { searchvl: '保养' } },
  offline: { param: {} },
  gonew: { name: '介绍页面', param: {} },
};
