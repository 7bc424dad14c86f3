/** An offer on the company's site, with text and picture for sharing it. */
export interface Offer {
  pictures: string[];
  button: string;
  path: string;
  title: string;
  description: string;
  thumb: string;
}

export const offers: Record<string, Offer> = {
  'jy-new-people': {
    pictures: ['jyfx-img1.jpg'],
    button: 'jyfx-queding.png',
    path: '/weixin/share-jylx.php',
    thumb: 'jyfx-img1.jpg',
    title: '加油每升最高节省2.3元！推广还可以赚钱！',
    description: '不办卡不充值，不下车付款，省钱还省事～现在分享朋友加油，你还可以获得现金奖励！',
  },
  'jygm-fengxiang': {
    pictures: ['banner-ccccc.jpg', 'banner-ccccc1.jpg'],
    button: 'jygm-fengxiang.png',
    path: '/weixin/activity/share_maiyou.php',
    thumb: 'banner-ccccc.jpg',
    title: '车主必看！车子保养和加油省钱的秘诀都在这里，亲测有效！',
    description: '看完才知道，养车原来可以这样省钱，哈哈，媳妇骂我这么多年白花了那么多钱！',
  },
};
