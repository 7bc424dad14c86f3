import type { Banner } from '@/screens/shell/homes/requests';
import type { LaunchButton } from '@/widget/requests';
import { MEMBER, users } from './world';

interface Row extends Omit<LaunchButton, 'id'> {
  /** Where the button stands, if not in both places. The services home has room for what drivers often need; the grid "更多服务" takes all. */
  only?: 'home' | 'grid';
  /** Only for partners. */
  partners?: true;
  /** Only for members. */
  members?: true;
  /** Only for the customers of a shop. */
  customers?: true;
}
interface Group {
  title: string;
  /** How many buttons the grid shows, if not all. */
  shown?: number;
  buttons: Row[];
}

/** A button that opens a page in the generic window, for users. */
const page = (fun_name: string, win_name: string, win_page: string, more: Partial<Row> = {}): Row =>
  ({ fun_name, fun_img: `fun/${fun_name}.png`, btn_type: 'PAGE', win_name, win_url: 'win.html', win_page, web_url: '-', is_login: 'YES', ...more });
/** A button that opens one of the company's web pages, for everybody. */
const web = (fun_name: string, win_name: string, web_url: string, more: Partial<Row> = {}) =>
  page(fun_name, win_name, '-', { btn_type: 'URL', web_url, is_login: 'NO', ...more });
const everybody = { is_login: 'NO' } as const;

/** Every launch button, as the grid groups them. A group without any button for the user is not shown. */
const groups: Group[] = [
  {
    title: '出行',
    buttons: [
      page('违章查询', 'carChoose', 'car-choose'),
      page('违章代缴', 'carIllegalIndex', 'car-illegal-index'),
      page('道路救援', 'userResque', 'user-resque', { win_url: 'win-resque.html' }),
      page('加油', 'addOil', 'addOil'),
      page('充电', 'cardian', 'cardian', everybody),
      page('生活充值', 'indexFrame5', 'index-frame5', { fun_img: 'fun/充值.png' }),
      page('加油卡充值', 'carOil', 'car-oil', everybody),
      page('车辆限行', 'carLimitedDrive', 'car-limited-drive', everybody),
      page('驾照查分', 'carCheckGrade', 'car-check-grade', { ...everybody, only: 'grid' }),
    ],
  },
  {
    title: '爱车',
    buttons: [
      page('年审代办', 'carCheckYear', 'car-check-year'),
      page('我的订单', 'userMyOrder', 'user-my-order'),
      page('出行', 'travel', 'index-frame1', { win_url: 'index-frame1.html' }),
      page('Kelvard设备', 'carObdCenter', 'car-obd-center', { only: 'grid' }),
      page('车辆中心', 'carCentra', 'car-centra'),
      page('我的车库', 'openCarInfo', 'public/pb-choose', { only: 'grid' }),
      page('车辆估值', 'carValue', 'car-value-computed', everybody),
    ],
  },
  {
    title: '养护',
    buttons: [
      page('上门洗车', 'carWashServer', 'car-wash-server-list', { ...everybody, win_url: 'win-car-wash.html' }),
      page('车漆服务', 'car-paint', 'Car-paint', { fun_img: 'fun/喷漆.png' }),
      page('预约保养', 'Appointment-add', 'Appointment-add', { fun_img: 'fun/保养.png', only: 'grid', customers: true }),
      page('维修门店', 'wbIndex', 'wb-details', { fun_img: 'fun/门店.png', only: 'grid' }),
      page('门店招募', 'wb-sign-up', 'wb-sign-up', { ...everybody, fun_img: 'fun/招募.png', only: 'grid' }),
      // The home would look for a page of this name.
      page('洗车小程序', 'carWash', '-', { ...everybody, only: 'grid' }),
    ],
  },
  {
    title: '保险与互助',
    buttons: [
      page('推荐Sorbel', 'srb-la-tj', 'srb-la-tj', { fun_img: 'fun/分享.png', only: 'grid' }),
      page('在线报价', 'bxIndex', 'bx-index', { ...everybody, fun_img: 'fun/车险.png', only: 'grid' }),
    ],
  },
  {
    title: '行车记录仪',
    buttons: [
      page('Vantrel', 'olderindex', 'index-map', { ...everybody, win_url: 'index-map.html' }),
    ],
  },
  {
    title: '商城与生活',
    buttons: [],
  },
  {
    title: '钱包与会员',
    buttons: [
      page('我的红包', 'userGoldBamboo', 'user-gold-bamboo'),
      page('会员中心', 'userMbCenter', '-', { win_url: 'user-mb-center.html', members: true }),
      page('成长中心', 'userGrownCenter', 'user-grown-center'),
    ],
  },
  {
    title: '优惠活动',
    buttons: [
      page('推荐有礼', 'userRecomCourteous', 'user-recommend-courteous'),
      page('加油省钱', 'jy-new-people', 'jy-new-people', { ...everybody, only: 'grid' }),
      page('养车攻略', 'jygm-fengxiang', 'jygm-fengxiang', { ...everybody, only: 'grid' }),
      page('本月推荐', 'member-month', 'member-month', { ...everybody, only: 'grid' }),
      page('实验室介绍', 'tlIndex', 'tl-index', { only: 'grid' }),
      page('Tolvane实验室', 'tlCenter', 'tl-center', { only: 'grid', members: true }),
    ],
  },
  {
    title: '合伙人',
    buttons: [
      page('申请代理', 'user-apply-agent', 'user-apply-agent', { partners: true }),
      page('推广积分', 'user_integral', 'user_integral', { partners: true }),
    ],
  },
  {
    title: '帮助',
    // The last one stands on the services home already.
    shown: 3,
    buttons: [
      web('帮助中心', 'userHelpCenter', '/web/help.html'),
      web('联系客服', 'callservice', '-'),
      page('意见反馈', 'userFeedBack', 'user-feed-back', { only: 'grid' }),
      web('车主课堂', 'class', '/web/class.html'),
      page('更多服务', 'carMore', 'car-more', { ...everybody, only: 'home' }),
    ],
  },
];

interface BannerRow extends Banner { partners?: true }
const banner = (title: string, banner_type: Banner['banner_type'], url: string, more: Partial<BannerRow> = {}): BannerRow =>
  ({ title, banner: `banner/${title}.png`, banner_type, url, ...more });
/** The banners of the services home. The page itself keeps some titles for members, and some for those who are none yet. */
const banners: BannerRow[] = [
  banner('冬季安心养车', 'URL', '/web/activity/winter.html'),
  banner('美车会员', 'PAGE', 'user-activity'),
  banner('成为城市运营商', 'PAGE', 'City-sponsor-index', { partners: true }),
  banner('298美车会员', 'PAGE', '298activity/index/index'),
  banner('推新福利月', 'PAGE', 'menberIvitation/index/index'),
  banner('好友砍价', 'PAGE', 'hd-kanJia'),
  banner('邀请好友有礼', 'SHARE', '/web/activity/invite.html'),
];

const isMember = (guid?: string) => users.some(user => user.guid === guid && user.level >= MEMBER);
const isPartner = (guid?: string) => users.some(user => user.guid === guid && user.isPartner);
const isCustomer = (guid?: string) => users.some(user => user.guid === guid && user.merchant);
const isFor = (guid: string | undefined) => ({ partners, members, customers }: Pick<Row, 'partners' | 'members' | 'customers'>) =>
  (!partners || isPartner(guid)) && (!members || isMember(guid)) && (!customers || isCustomer(guid));
const numbered = groups.map((group, place) => ({ ...group, buttons: group.buttons.map((button, i) => ({ ...button, id: (place + 1) * 100 + i })) }));
const sent = ({ only: _only, partners: _partners, members: _members, customers: _customers, ...button }: Row & { id: number }): LaunchButton => button;

/** The buttons of the services home, for the user with this guid. */
export const homeButtons = (guid?: string) =>
  numbered.flatMap(({ buttons }) => buttons.filter(isFor(guid)).filter(({ only }) => only !== 'grid').map(sent));

/** The groups of the grid "更多服务". `count` says how many buttons of a group it shows. */
export const gridGroups = (guid?: string) => numbered.flatMap(({ title, shown, buttons }) => {
  const list = buttons.filter(isFor(guid)).filter(({ only }) => only !== 'home').map(sent);
  return list.length ? [{ title, count: Math.min(shown ?? list.length, list.length), list }] : [];
});

export const homeBanners = (guid?: string) => banners.filter(isFor(guid)).map(({ partners: _partners, ...row }): Banner => row);
