import { settings } from '@/widget/script/settings';

/** Differences between activities. */
interface Activity {
  /** Set in `.env`; can be empty. */
  banner: string;
  info: '298activity/info/info' | 'menberIvitation/info/info';
  /** The shared link. */
  share: { title: string; description: string; path: string };
  /** Payout of the red packets. */
  settlement?: string;
  /** Friends who buy this package count. */
  package: string;
  time: string;
  regions: string;
}

/** Month and day when the wash activity ends; empty if its dates have another form. */
const [, endMonth, endDay] = settings.washActivityDates.match(/至 *\d+-(\d+)-(\d+)/) ?? [];
const washActivityEnd = endMonth && endDay ? `${Number(endMonth)}月${Number(endDay)}日` : '';

const washText = '想到洗车就原地爆炸？！不存在的';
const activity298: Activity = {
  banner: settings.washActivity,
  info: '298activity/info/info',
  share: { title: washText, description: washText, path: '/weixin/mb-index-298.php' },
  settlement: `红包将在${washActivityEnd}活动结束后进行结算，预计1-2天`,
  package: '298美车套餐会员',
  time: settings.washActivityDates,
  regions: '成都、重庆、昆明、贵阳、西安、武汉',
};
const activity399: Activity = {
  banner: settings.memberActivity,
  info: 'menberIvitation/info/info',
  share: {
    title: 'Mirelo养车美车套餐会员',
    description: '用专属福利填满您的钱包，以超值美车服务守护您的精致车生活！',
    path: '/weixin/share_activity_399.php',
  },
  package: '399美车套餐会员',
  time: settings.memberActivityDates,
  regions: '成都、重庆、昆明等部分地区',
};
/** Chosen by the page name's first folder. */
export const getActivity = (pageName: string) => (pageName.startsWith('298activity/') ? activity298 : activity399);

/** Factor of the basic reward by number of members. */
export const rewardTiers: [members: string, times: string][] = [
  ['2-4名', '10倍'],
  ['5-10名', '11倍'],
  ['11-20名', '13倍'],
  ['21-30名', '15倍'],
  ['31-50名', '18倍'],
  ['51名以上', '20倍'],
];
