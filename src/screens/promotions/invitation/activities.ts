import { settings } from '@/widget/script/settings';

/** All that tells one activity from the next. */
export interface Activity {
  /** None until the company names one. */
  banner: string;
  info: '298activity/info/info' | 'menberIvitation/info/info';
  /** What goes out to friends. */
  share: { title: string; description: string; path: string };
  /** When the red packets come. */
  settlement?: string;
  /** Friends who buy this package count. */
  package: string;
  time: string;
  regions: string;
}

const washing = '想到洗车就原地爆炸？！不存在的';
const activity298: Activity = {
  banner: settings.washActivity, info: '298activity/info/info', share: { title: washing, description: washing, path: '/weixin/mb-index-298.php' },
  settlement: '红包将在10月26日活动结束后进行结算，预计1-2天',
  package: '298美车套餐会员', time: '2018-09-25 至 2018-10-26 00:00', regions: '成都、重庆、昆明、贵阳、西安、武汉',
};
const activity399: Activity = {
  banner: settings.memberActivity, info: 'menberIvitation/info/info',
  share: { title: 'Mirelo养车美车套餐会员', description: '用专属福利填满您的钱包，以超值美车服务守护您的精致车生活！', path: '/weixin/share_activity_399.php' },
  package: '399美车套餐会员', time: '2018-09-25 至 2018-10-25 24:00', regions: '成都、重庆、昆明等部分地区',
};
/** By the first folder of the page's name. */
export const activityOf = (pageName: string) => pageName.startsWith('298activity/') ? activity298 : activity399;

export const EXCHANGE_TIME = '10-21 0:00 至 10-31 24:00';
/** How many times the basic reward each member brings. */
export const tiers: [members: string, times: string][] = [['2-5名', '10倍'], ['5-10名', '11倍'], ['11-20名', '13倍'], ['21-30名', '15倍'], ['31-50名', '18倍'], ['50名以上', '20倍']];
