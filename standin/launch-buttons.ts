/** The buttons on the services home and in its grid. Each opens a page by its name. */
import type { Banner } from '@/screens/shell/homes/requests';
import type { LaunchButton } from '@/widget/requests';
import { MEMBER_LEVEL, users } from './world';

/**
 * A launch button before it gets its id, plus fields that decide who sees it and where. Those
 * fields are for this module only: a new one must also be taken out in `toLaunchButton`, or it is
 * sent along with the button.
 */
interface ButtonRow extends Omit<LaunchButton, 'id'> {
  /** Set if the button stands only on the services home or only in the grid "更多服务". */
  only?: 'home' | 'grid';
  /**
   * Can only be true or missing; missing means that everybody sees the button. If several of these
   * fields are set, the user has to meet them all.
   */
  partnersOnly?: true;
  /**
   * Needs at least `MEMBER_LEVEL`, so higher levels see the button too.
   */
  membersOnly?: true;
  /** Only for users with a `shopGuid`: a shop's customers and its owner. */
  customersOnly?: true;
}
/**
 * One section of the grid. The services home uses the same groups but drops the titles and shows
 * the buttons in one row after another.
 */
interface Group {
  title: string;
  /** How many buttons the grid shows, if not all. */
  gridCount?: number;
  /**
   * The order counts: it is the order on screen, and the place of a button gives its id.
   */
  buttons: ButtonRow[];
}

/** A button that opens a page in a window with the usual header (`win.html`), after login. */
export const createPageButton = (
  fun_name: string,
  win_name: string,
  win_page: string,
  more: Partial<ButtonRow> = {},
): ButtonRow => ({
  fun_name,
  fun_img: `fun/${fun_name}.png`,
  btn_type: 'PAGE',
  win_name,
  win_url: 'win.html',
  win_page,
  web_url: '-',
  is_login: 'YES',
  ...more,
});
/** A button that opens a company web page, without login. */
const createWebButton = (fun_name: string, win_name: string, web_url: string, more: Partial<ButtonRow> = {}) =>
  createPageButton(fun_name, win_name, '-', { btn_type: 'URL', web_url, is_login: 'NO', ...more });
/**
 * Works as `more` or spread into it, because `createPageButton` applies `more` last and so
 * replaces its 'YES'. `as const` keeps the type at 'NO' instead of any string.
 */
const WITHOUT_LOGIN = { is_login: 'NO' } as const;

/** All launch buttons by group. A group without buttons for the user is hidden. */
const groups: Group[] = [
  {
    title: '出行',
    buttons: [
      createPageButton('违章查询', 'carChoose', 'car-choose'),
      createPageButton('违章代缴', 'carIllegalIndex', 'car-illegal-index'),
      createPageButton('道路救援', 'userResque', 'user-resque', { win_url: 'win-resque.html' }),
      createPageButton('加油', 'addOil', 'addOil'),
      createPageButton('充电', 'cardian', 'cardian', WITHOUT_LOGIN),
      createPageButton('生活充值', 'indexFrame5', 'index-frame5', { fun_img: 'fun/充值.png' }),
      createPageButton('加油卡充值', 'carOil', 'car-oil', WITHOUT_LOGIN),
      createPageButton('车辆限行', 'carLimitedDrive', 'car-limited-drive', WITHOUT_LOGIN),
      createPageButton('驾照查分', 'carCheckGrade', 'car-check-grade', { ...WITHOUT_LOGIN, only: 'grid' }),
    ],
  },
  {
    title: '爱车',
    buttons: [
      createPageButton('年审代办', 'carCheckYear', 'car-check-year'),
      createPageButton('我的订单', 'userMyOrder', 'user-my-order'),
      createPageButton('出行', 'travel', 'index-frame1', { win_url: 'index-frame1.html' }),
      createPageButton('Kelvard设备', 'carObdCenter', 'car-obd-center', { only: 'grid' }),
      createPageButton('车辆中心', 'carCentra', 'car-centra'),
      createPageButton('我的车库', 'openCarInfo', 'public/pb-choose', { only: 'grid' }),
      createPageButton('车辆估值', 'carValue', 'car-value-computed', WITHOUT_LOGIN),
    ],
  },
  {
    title: '养护',
    buttons: [
      createPageButton('上门洗车', 'carWashServer', 'car-wash-server-list', {
        ...WITHOUT_LOGIN,
        win_url: 'win-car-wash.html',
      }),
      createPageButton('车漆服务', 'car-paint', 'Car-paint', { fun_img: 'fun/喷漆.png' }),
      createPageButton('预约保养', 'Appointment-add', 'Appointment-add', {
        fun_img: 'fun/保养.png',
        only: 'grid',
        customersOnly: true,
      }),
      createPageButton('维修门店', 'wbIndex', 'wb-details', { fun_img: 'fun/门店.png', only: 'grid' }),
      createPageButton('门店招募', 'wb-sign-up', 'wb-sign-up', {
        ...WITHOUT_LOGIN,
        fun_img: 'fun/招募.png',
        only: 'grid',
      }),
      // The services home can't open mini programs.
      createPageButton('洗车小程序', 'carWash', '-', { ...WITHOUT_LOGIN, only: 'grid' }),
    ],
  },
  {
    title: '保险与互助',
    buttons: [
      createPageButton('推荐Sorbel', 'srb-la-tj', 'srb-la-tj', { fun_img: 'fun/分享.png', only: 'grid' }),
      createPageButton('在线报价', 'bxIndex', 'bx-index', { ...WITHOUT_LOGIN, fun_img: 'fun/车险.png', only: 'grid' }),
    ],
  },
  {
    title: '行车记录仪',
    buttons: [createPageButton('Vantrel', 'olderindex', 'index-map', { ...WITHOUT_LOGIN, win_url: 'index-map.html' })],
  },
  {
    title: '钱包与会员',
    buttons: [
      createPageButton('我的红包', 'userGoldBamboo', 'user-gold-bamboo'),
      createPageButton('会员中心', 'userMbCenter', '-', { win_url: 'user-mb-center.html', membersOnly: true }),
      createPageButton('成长中心', 'userGrownCenter', 'user-grown-center'),
    ],
  },
  {
    title: '优惠活动',
    buttons: [
      createPageButton('推荐有礼', 'userRecomCourteous', 'user-recommend-courteous'),
      createPageButton('加油省钱', 'jy-new-people', 'jy-new-people', { ...WITHOUT_LOGIN, only: 'grid' }),
      createPageButton('养车攻略', 'jygm-fengxiang', 'jygm-fengxiang', { ...WITHOUT_LOGIN, only: 'grid' }),
      createPageButton('本月推荐', 'member-month', 'member-month', { ...WITHOUT_LOGIN, only: 'grid' }),
      createPageButton('实验室介绍', 'tlIndex', 'tl-index', { only: 'grid' }),
      createPageButton('Tolvane实验室', 'tlCenter', 'tl-center', { only: 'grid', membersOnly: true }),
    ],
  },
  {
    title: '合伙人',
    buttons: [
      createPageButton('申请代理', 'user-apply-agent', 'user-apply-agent', { partnersOnly: true }),
      createPageButton('我的社群', 'myCommunity', 'oa-my-community', { only: 'grid', partnersOnly: true }),
      createPageButton('推广积分', 'user_integral', 'user_integral', { partnersOnly: true }),
    ],
  },
  {
    title: '帮助',
    // Leaves out the last button: the services home has it.
    gridCount: 3,
    buttons: [
      createWebButton('帮助中心', 'userHelpCenter', '/web/help.html'),
      createWebButton('联系客服', 'callservice', '-'),
      createPageButton('意见反馈', 'userFeedBack', 'user-feed-back', { only: 'grid' }),
      createWebButton('车主课堂', 'class', '/web/class.html'),
      createPageButton('更多服务', 'carMore', 'car-more', { ...WITHOUT_LOGIN, only: 'home' }),
    ],
  },
];

/**
 * Banners know only this one restriction; the member rules for them are up to the page.
 */
interface BannerRow extends Banner {
  partnersOnly?: true;
}
/**
 * The title also names the picture, so a new title needs a picture file of that name.
 */
const createBanner = (
  title: string,
  banner_type: Banner['banner_type'],
  url: string,
  more: Partial<BannerRow> = {},
): BannerRow => ({ title, banner: `banner/${title}.png`, banner_type, url, ...more });
/** Banners of the services home. The page filters some by title, for members or for others. */
const banners: BannerRow[] = [
  createBanner('冬季安心养车', 'URL', '/web/activity/winter.html'),
  createBanner('美车会员', 'PAGE', 'user-activity'),
  createBanner('成为城市运营商', 'PAGE', 'City-sponsor-index', { partnersOnly: true }),
  createBanner('298美车会员', 'PAGE', '298activity/index/index'),
  createBanner('推新福利月', 'PAGE', 'menberIvitation/index/index'),
  createBanner('好友砍价', 'PAGE', 'hd-kanJia'),
  createBanner('邀请好友有礼', 'SHARE', '/web/activity/invite.html'),
];

/**
 * Looks the user up on each call, so a new level counts from the next request. Without a guid no
 * user matches, and a visitor is no member.
 */
const isMember = (userGuid?: string) => users.some(user => user.guid === userGuid && user.level >= MEMBER_LEVEL);
const isPartner = (userGuid?: string) => users.some(user => user.guid === userGuid && user.isPartner);
/**
 * `some` takes any non-empty `shopGuid` as a yes.
 */
const isCustomer = (userGuid?: string) => users.some(user => user.guid === userGuid && user.shopGuid);
/**
 * Takes the user first and returns the test for `filter`. A restriction that isn't set passes, so
 * the same test fits banners, which have no `membersOnly` or `customersOnly`. A visitor gets only
 * the rows without any restriction.
 */
const createAudienceFilter =
  (userGuid: string | undefined) =>
  ({ partnersOnly, membersOnly, customersOnly }: Pick<ButtonRow, 'partnersOnly' | 'membersOnly' | 'customersOnly'>) =>
    (!partnersOnly || isPartner(userGuid)) &&
    (!membersOnly || isMember(userGuid)) &&
    (!customersOnly || isCustomer(userGuid));
/**
 * Numbers the buttons before any filtering, so a button has the same id for every user and in both
 * places. The first button of the second group gets 2 * 100 + 0 = 200. Ids stay unique while a
 * group has at most 100 buttons; a button put in the middle shifts the ids after it.
 */
const groupsWithIds = groups.map((group, groupIndex) => ({
  ...group,
  buttons: group.buttons.map((button, i) => ({ ...button, id: (groupIndex + 1) * 100 + i })),
}));
/**
 * Names the internal fields only to leave them out of the rest, which is what the client gets. The
 * id stays in.
 */
const toLaunchButton = ({
  only: _only,
  partnersOnly: _partners,
  membersOnly: _members,
  customersOnly: _customers,
  ...button
}: ButtonRow & { id: number }): LaunchButton => button;

/**
 * Shows buttons marked 'home' and those without a mark, in the order of the groups. An empty group
 * needs no care here, as it adds nothing to the flat list.
 */
export const getServicesHomeButtons = (userGuid?: string) =>
  groupsWithIds.flatMap(({ buttons }) =>
    buttons
      .filter(createAudienceFilter(userGuid))
      .filter(({ only }) => only !== 'grid')
      .map(toLaunchButton),
  );

/** The groups of the grid "更多服务". `count` says how many buttons of a group it shows. */
export const getMoreServiceGroups = (userGuid?: string) =>
  groupsWithIds.flatMap(({ title, gridCount, buttons }) => {
    // Filters before counting, so the number below refers to what this user can see.
    const list = buttons
      .filter(createAudienceFilter(userGuid))
      .filter(({ only }) => only !== 'home')
      .map(toLaunchButton);
    // An empty array makes `flatMap` drop the group, as happens to '合伙人' for a user who is no
    // partner. The list itself is not cut: '帮助' sends four buttons with a count of 3. The minimum
    // keeps the count from exceeding a list that filtering has made shorter than `gridCount`.
    return list.length ? [{ title, count: Math.min(gridCount ?? list.length, list.length), list }] : [];
  });

/**
 * Takes `partnersOnly` out after the filter has used it, so the client gets plain banners.
 */
export const getServicesHomeBanners = (userGuid?: string) =>
  banners.filter(createAudienceFilter(userGuid)).map(({ partnersOnly: _partners, ...row }): Banner => row);
