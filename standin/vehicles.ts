/** Users' vehicles, and the check of their licences. */
import type { UserService } from '@/widget/script/url';
import type { VehicleRecord } from '@/widget/vehicle';
import { dashcams } from './dashcams/devices';
import { registerPendingDecisions, createReviewButtons } from './decisions';
import { type Handlers, refuse } from './handlers';
import { sendToInbox } from './inbox';
import { createListeners } from './listeners';
import { uploadedFiles } from './storage';
import { getDateText } from './times';
import { demoGuids, isSmsCodeCorrect, createResettableRows, update, type User, users } from './world';

type VehicleCounts = Pick<VehicleRecord, 'route' | 'wz' | 'danger'>;
/** A vehicle with its owner (empty once deleted) and its picture. `obd` is the device in it, or NO. */
export interface Vehicle extends Omit<VehicleRecord, keyof VehicleCounts> {
  user: string;
  picture: string;
}

const EMPTY_LICENCE = {
  car_model: '',
  engine_num: '',
  frame_num: '',
  reg_time: '',
  fz_time: '',
  authimg: '',
  authimg2: '',
};
const LICENCE_PHOTOS = { authimg: 'card/licence-front.png', authimg2: 'card/licence-back.png' };

export const vehicles = createResettableRows<Vehicle>(() => [
  {
    // Its inspection is overdue, but the car is new enough to need no test at a station (六年免检).
    id: '1',
    car_guid: 'car-1',
    user: demoGuids.owner,
    car_num: '川A8Z66K',
    car_pro: '远途',
    car_pro_sub: 'M7',
    pro_logo: 'brand/远途.png',
    picture: 'car/suv-m7.png',
    car_auth: 'YES',
    obd: '860411082301',
    owner: '林知夏',
    owner_idcard: '510104199203151220',
    car_model: '远途牌YT6470',
    engine_num: 'E4T15B20883',
    frame_num: 'LYT64708XN1006621',
    reg_time: getDateText(1682),
    fz_time: getDateText(1680),
    ...LICENCE_PHOTOS,
  },
  {
    id: '2',
    car_guid: 'car-2',
    user: demoGuids.owner,
    car_num: '川AD39201',
    car_pro: '星驰',
    car_pro_sub: 'e3',
    pro_logo: 'brand/星驰.png',
    picture: 'car/hatch-e3.png',
    car_auth: 'WAIT',
    obd: 'NO',
    ...EMPTY_LICENCE,
    engine_num: 'TZ200XS',
    frame_num: 'LXC7001E5P0031187',
    reg_time: '2024-09-02',
    fz_time: '2024-09-03',
    ...LICENCE_PHOTOS,
  },
  {
    id: '3',
    car_guid: 'car-3',
    user: demoGuids.owner,
    car_num: '川B5K718',
    car_pro: '安行',
    car_pro_sub: '320',
    pro_logo: 'brand/安行.png',
    picture: 'car/sedan-320.png',
    car_auth: 'NO',
    obd: 'NO',
    ...EMPTY_LICENCE,
  },
  {
    id: '4',
    car_guid: 'car-4',
    user: demoGuids.merchant,
    car_num: '川A71C09',
    car_pro: '远途',
    car_pro_sub: 'V9',
    pro_logo: 'brand/远途.png',
    picture: 'car/mpv-v9.png',
    car_auth: 'YES',
    obd: '860403110904',
    ...EMPTY_LICENCE,
    ...LICENCE_PHOTOS,
    car_model: '远途牌YT6520',
    engine_num: 'E4T20C11021',
    frame_num: 'LYT65209XN1000345',
    reg_time: '2021-03-11',
    fz_time: '2021-03-12',
  },
  {
    id: '5',
    car_guid: 'car-5',
    user: demoGuids.partner,
    car_num: '川A5Q260',
    car_pro: '海澜',
    car_pro_sub: 'S6',
    pro_logo: 'brand/海澜.png',
    picture: 'car/sedan-s6.png',
    car_auth: 'YES',
    obd: '860407041901',
    ...EMPTY_LICENCE,
    ...LICENCE_PHOTOS,
    car_model: '海澜牌HL7150',
    engine_num: 'HL15T60711',
    frame_num: 'LHL71503XN1004418',
    reg_time: '2023-08-15',
    fz_time: '2023-08-16',
  },
  {
    id: '6',
    car_guid: 'car-6',
    user: demoGuids.partner,
    car_num: '川AF6T018',
    car_pro: '星驰',
    car_pro_sub: 'e5',
    pro_logo: 'brand/星驰.png',
    picture: 'car/hatch-e5.png',
    car_auth: 'YES',
    obd: 'NO',
    ...EMPTY_LICENCE,
    ...LICENCE_PHOTOS,
    car_model: '星驰牌XC7002',
    engine_num: 'TZ210XS',
    frame_num: 'LXC7002E7P0045521',
    reg_time: '2025-01-10',
    fz_time: '2025-01-12',
  },
  {
    id: '7',
    car_guid: 'car-7',
    user: demoGuids.partner,
    car_num: '川AK7M93',
    car_pro: '北岭',
    car_pro_sub: 'R1',
    pro_logo: 'brand/北岭.png',
    picture: 'car/suv-r1.png',
    car_auth: 'YES',
    obd: 'NO',
    ...EMPTY_LICENCE,
    ...LICENCE_PHOTOS,
    car_model: '北岭牌BL6460',
    engine_num: 'BL15T30982',
    frame_num: 'LBL64601XP1007719',
    reg_time: '2024-06-03',
    fz_time: '2024-06-04',
  },
]);

/** Make and series in one text. */
export const getModelName = ({ car_pro, car_pro_sub }: Pick<VehicleRecord, 'car_pro' | 'car_pro_sub'>) =>
  `${car_pro} ${car_pro_sub}`;
/** The plate of the vehicle with this `car_guid`; empty if there is none. */
export const getPlate = (guid: string) => vehicles.find(({ car_guid }) => car_guid === guid)?.car_num ?? '';
export const getVehicles = (userGuid: string | undefined) => vehicles.filter(vehicle => vehicle.user === userGuid);

const figureFunctions: ((vehicle: Vehicle) => Partial<VehicleCounts & Pick<VehicleRecord, 'obd'>>)[] = [];
/** Registers a function that adds figures to vehicles' records. */
export const registerVehicleFigures = (getFigures: (typeof figureFunctions)[number]) => {
  figureFunctions.push(getFigures);
};
/** The vehicle with its figures, for the app. */
export const toVehicleRecord = (vehicle: Vehicle) =>
  figureFunctions.reduce((record, getFigures) => ({ ...record, ...getFigures(vehicle) }), {
    ...vehicle,
    route: '0',
    wz: '0',
    danger: '0',
  });

const transfers = createListeners<[vehicle: Vehicle]>();
/** Calls a listener before a vehicle leaves its owner. */
export const subscribeToTransfers = transfers.subscribe;
/** Gives the vehicle to another user or to nobody, and unbinds its devices. */
export function transferVehicle(vehicle: Vehicle, userGuid = '') {
  transfers.notify(vehicle);
  vehicle.user = userGuid;
}

const brands: Record<string, string[]> = {
  安行: ['320', 'X5'],
  北岭: ['R1', 'R3 混动'],
  川驰: ['小鹿'],
  东曜: ['E50'],
  海澜: ['S6', 'S8'],
  星驰: ['e3', 'e5'],
  远途: ['M7', 'V9', '皮卡'],
};
const initials: Record<string, string> = {
  安行: 'A',
  北岭: 'B',
  川驰: 'C',
  东曜: 'D',
  海澜: 'H',
  星驰: 'X',
  远途: 'Y',
};
const brandGroups = Object.keys(brands).map(car_brand => ({
  initial: initials[car_brand]!,
  car_brand,
  cra_brandimg: `brand/${car_brand}.png`,
}));

/** Smaller photos count as unreadable. */
const READABLE_BYTES = 2000;

const drawingsByType: Record<string, string> = { SUV: 'suv', MPV: 'mpv', 面包车: 'mpv', 皮卡: 'suv' };

/** Fills in the data of a photographed licence. */
const readLicence = (vehicle: Vehicle) =>
  update(vehicle, {
    car_model: `${vehicle.car_pro}牌`,
    engine_num: 'E4T15B30021',
    frame_num: 'LYT64708XN1009999',
    reg_time: getDateText(700),
    fz_time: getDateText(699),
  });

registerPendingDecisions('车辆认证', () =>
  vehicles
    .filter(({ car_auth, user }) => user && car_auth === 'WAIT')
    .map(vehicle => ({
      id: vehicle.car_guid,
      title: vehicle.car_num,
      user: vehicle.user,
      details: [getModelName(vehicle)],
      pictures: [vehicle.authimg, vehicle.authimg2],
      buttons: createReviewButtons(
        () => {
          if (!vehicle.frame_num) readLicence(vehicle);
          vehicle.car_auth = 'YES';
          sendToInbox(vehicle.user, `您的爱车 ${vehicle.car_num} 已通过认证。`);
        },
        reason => {
          vehicle.car_auth = 'NO';
          sendToInbox(vehicle.user, `您的爱车 ${vehicle.car_num} 未通过认证：${reason}`);
        },
      ),
    })),
);

const findOwnVehicle = (guid: string, user: User | undefined) =>
  getVehicles(user?.guid).find(vehicle => vehicle.car_guid === guid);
const refuseUnknownVehicle = () => refuse('没有找到这辆车');
const getPicturePath = (address: string) => decodeURI(address).replace(/^.*\/picture\//, '');

export const vehicleHandlers = {
  'Car/carList': (_, { user }) => {
    const list = getVehicles(user?.guid);
    return {
      count: list.length,
      list: list.map(toVehicleRecord),
      shop_guid: 'goods-obd',
      msg: list.length ? '' : '您还没有添加车辆',
    };
  },
  'Car/carAttrList': () => ({
    type: ['选择车辆类型', '轿车', 'SUV', 'MPV', '面包车', '皮卡'],
    color: ['选择车身颜色', '白色', '黑色', '银色', '红色', '蓝色', '其他'],
  }),
  'Car/carAdd': ({ carNum, carType, carPro, proLogo, carProSub }, { user }) => {
    if (!user) return refuse('请先登录');
    if (vehicles.some(vehicle => vehicle.user && vehicle.car_num === carNum)) return refuse('该车牌已被添加');
    const id = String(Date.now());
    const car_guid = `car-${id}`;
    vehicles.push({
      id,
      car_guid,
      user: user.guid,
      car_num: carNum,
      car_pro: carPro,
      car_pro_sub: carProSub,
      pro_logo: getPicturePath(proLogo),
      picture: `car/${drawingsByType[carType] ?? 'sedan'}-${carPro} ${carProSub}.png`,
      car_auth: 'NO',
      obd: 'NO',
      ...EMPTY_LICENCE,
    });
    return { carGuid: car_guid };
  },
  'Car/carDel': ({ carGuid }, { user }) => {
    const vehicle = findOwnVehicle(carGuid, user);
    if (!vehicle) return refuseUnknownVehicle();
    if (dashcams.some(({ binding }) => binding?.car === vehicle.id)) return refuse('请先解除该车辆的Vantrel绑定');
    transferVehicle(vehicle);
    return { msg: '删除成功' };
  },
  'Car/proList2': () => ({
    count: brandGroups.length,
    wbrand: brandGroups.map(({ initial }) => ({ initial })),
    brands: Object.fromEntries(brandGroups.map(({ initial, ...brand }) => [initial, { count: 1, 0: brand }])),
  }),
  'Car/proList3': ({ car_brand }) => (brands[car_brand] ?? []).map(car_msg => ({ car_msg })),
  'Car/authInfo': ({ carGuid }, { user }) => {
    const vehicle = findOwnVehicle(carGuid, user);
    return vehicle ? { data: toVehicleRecord(vehicle) } : refuseUnknownVehicle();
  },
  'Car/saveCarInfo': ({ carGuid, carModel, engineNum, frameNum, regTime, fzTime }, { user }) => {
    const vehicle = findOwnVehicle(carGuid, user);
    if (!vehicle) return refuseUnknownVehicle();
    if (frameNum.length !== 17) return refuse('车辆识别代号应为17位');
    update(vehicle, {
      car_model: carModel,
      engine_num: engineNum,
      frame_num: frameNum,
      reg_time: regTime,
      fz_time: fzTime,
    });
    return { msg: '保存成功' };
  },
  'Car/autoAuth': ({ carGuid, img }, { user }) => {
    const vehicle = findOwnVehicle(carGuid, user);
    if (!vehicle) return refuseUnknownVehicle();
    if ((uploadedFiles.get(img)?.size ?? 0) < READABLE_BYTES)
      return refuse('未能识别行驶证信息，请重新拍摄或提交人工审核');
    readLicence(vehicle);
    return {};
  },
  'Car/checkAuth': ({ carGuid, worker, authImg, authImg2 }, { user }) => {
    const vehicle = findOwnVehicle(carGuid, user);
    if (!vehicle) return refuseUnknownVehicle();
    update(vehicle, { car_auth: worker === 'YES' ? 'WAIT' : 'YES', authimg: authImg, authimg2: authImg2 });
    return { msg: worker === 'YES' ? '已提交人工审核' : '车辆认证成功' };
  },
  'Car/moveCar': ({ carGuid, tel, code }, { user }) => {
    const vehicle = findOwnVehicle(carGuid, user);
    const receiver = users.find(one => one.tel === tel);
    if (!vehicle) return refuseUnknownVehicle();
    if (!receiver) return refuse('该手机号还没有注册');
    if (!isSmsCodeCorrect(tel, code)) return refuse('验证码不正确');
    if (receiver === user) return refuse('该车辆已在您的账户中');
    transferVehicle(vehicle, receiver.guid);
    // Removes the seller's data; the buyer adds a licence.
    update(vehicle, { ...EMPTY_LICENCE, car_auth: 'NO', owner: undefined, owner_idcard: undefined });
    return { msg: '转移成功' };
  },
} satisfies Partial<Handlers<UserService>>;
