/** The start page and its search, SMS codes, and the list of customer service. */
import type { UserService } from '@/widget/script/url';
import { findNearestCityName, cityList } from './cities';
import { type Handlers, refuse } from './handlers';
import { getPictureUrl, goods } from './mall/catalogue';
import { toMerchantItem, getShopsNear } from './shops';
import { getModelName, getVehicles } from './vehicles';
import { smsCodes, type User } from './world';

const topButtons = [
  { fun_name: 'Sorbel互助', win_name: 'Srbindex', win_page: 'minor-repair-vehicle', fun_img: 'fun/互助.png' },
  { fun_name: '车险', win_name: 'bxIndex', win_page: 'bx-index', fun_img: 'fun/保险.png' },
  { fun_name: '加油', win_name: 'addOil', win_page: '', fun_img: 'fun/加油.png' },
  { fun_name: '维保预约', win_name: 'wbIndex', win_page: '', fun_img: 'fun/保养.png' },
];
const services = ['洗车', '保养', '喷漆', '轮胎', '美容', '贴膜', '电瓶', '维修'];

const getNewUserGoods = () =>
  goods
    .filter(({ isForPoints }) => isForPoints)
    .map(row => ({ pro_guid: row.guid, pro_img_path: getPictureUrl(row), point: String(row.points) }));

/** Whether the user is a guest or has no car. The start page then shows the offer for new users. */
const isNewUser = (user?: User) => !getVehicles(user?.guid).length;

const cityAround = (lat?: string, lng?: string) =>
  lat && lng ? findNearestCityName(Number(lat), Number(lng)) : '成都市';
/** The shops of the city where the user is, the nearest first. */
const shopsAround = (lat?: string, lng?: string) =>
  getShopsNear({ lat: Number(lat), lng: Number(lng) }).filter(({ city }) => city === cityAround(lat, lng));

export const homeHandlers = {
  'App/city': () => cityList,

  'App/index': ({ lat, lng }, { user }) => ({
    city_name: cityAround(lat, lng),
    banner: {
      list: ['夏日清凉洗车节', '车险比价省心省钱', '机油保养就近选店'].map(title => ({
        banner: `banner/${title}.png`,
      })),
    },
    top_btn: topButtons,
    ser_btn: services.map(fun_name => ({ fun_name, fun_img: `fun/${fun_name}.png` })),
    project_list: shopsAround(lat, lng).slice(0, 5).map(toMerchantItem),
    car_info: getVehicles(user?.guid).map(car => ({
      car_guid: car.car_guid,
      car_pro_sub: getModelName(car),
      car_num: car.car_num,
      car_modelimg: car.picture,
    })),
    weather: { img: 'weather/sunny.png', temp: '26' },
    ...(isNewUser(user) ? { pro_info: getNewUserGoods(), time_res: '2天23小时' } : { pro_info: [], time_res: '' }),
  }),

  'App/index_search': ({ lat, lng, str }) =>
    shopsAround(lat, lng)
      .filter(({ name, services: offered }) => [name, ...offered].some(text => text.includes(str)))
      .map(toMerchantItem),

  'My/sendMsg': ({ tel }) => {
    if (!/^1\d{10}$/.test(tel)) return refuse('手机号不正确');
    const code = String(Math.floor(1000 + Math.random() * 9000));
    smsCodes.unshift({ tel, code });
    return { status: 200, code, msg: '验证码已发送' };
  },

  'App/kfList': () => ({ agentGroup: '养车顾问' }),
} satisfies Partial<Handlers<UserService>>;
