/** Photos of the cars in the mutual-aid plan, and their waiting period. The company checks both. */
import type { UserService } from '@/widget/script/url';
import { registerPendingDecisions, createReviewButtons } from './decisions';
import { type Handlers, refuse } from './handlers';
import { sendToInbox } from './inbox';
import { getVehicleOwnerGuid, findPlanVehicle, planVehicles } from './plan';
import { getPlate, getVehicles } from './vehicles';
import { update } from './world';

const MIN_PHOTOS = 6;
const splitNames = (list: string) => list.split(',').filter(Boolean);

registerPendingDecisions('互助车辆照片', () =>
  planVehicles
    .filter(({ photoState }) => photoState === 'WAIT')
    .map(car => ({
      id: car.car_guid,
      title: getPlate(car.car_guid),
      user: getVehicleOwnerGuid(car.car_guid),
      details: [`${splitNames(car.photos).length}张照片`],
      pictures: splitNames(car.photos).map(name => `REPAIR/${name}`),
      buttons: createReviewButtons(
        () => {
          car.photoState = 'YES';
          sendToInbox(getVehicleOwnerGuid(car.car_guid), `${getPlate(car.car_guid)} 的车辆照片已通过审核。`);
        },
        reason => {
          update(car, { photoState: 'FAIL', photoRejectionReason: reason });
          sendToInbox(getVehicleOwnerGuid(car.car_guid), `${getPlate(car.car_guid)} 的车辆照片未通过审核：${reason}`);
        },
      ),
    })),
);

registerPendingDecisions('互助观察期', () =>
  planVehicles
    .filter(({ protectedSince }) => !protectedSince)
    .map(car => ({
      id: car.car_guid,
      title: getPlate(car.car_guid),
      user: getVehicleOwnerGuid(car.car_guid),
      details: ['观察期30天，照片通过后才能进入保障'],
      buttons: [
        {
          label: '结束观察期',
          act() {
            if (car.photoState !== 'YES') return '车辆照片还没有通过审核';
            car.protectedSince = Date.now();
            sendToInbox(getVehicleOwnerGuid(car.car_guid), `${getPlate(car.car_guid)} 的观察期已结束，保障开始。`);
            return undefined;
          },
        },
      ],
    })),
);

export const planPhotoHandlers = {
  'REPAIR/is_tip': ({ car_guid }, { user }) => {
    const car = getVehicles(user?.guid).find(one => one.car_guid === car_guid);
    return car
      ? { is_tip: 'NO', car_auth: car.car_auth, car: { car_guid, car_num: car.car_num, car_pro: car.car_pro } }
      : refuse('没有找到这辆车');
  },
  'REPAIR/reloadImg': ({ car_guid }, { user }) => {
    const car = getVehicleOwnerGuid(car_guid) === user?.guid ? findPlanVehicle(car_guid) : undefined;
    return car
      ? { status: 200, msg: { img: car.photos, img_info: car.photoRejectionReason, img_status: car.photoState } }
      : refuse('该车辆还没有加入Sorbel');
  },
  'REPAIR/addimg': ({ car_guid, img }, { user }) => {
    const car = getVehicleOwnerGuid(car_guid) === user?.guid ? findPlanVehicle(car_guid) : undefined;
    if (!car) return refuse('该车辆还没有加入Sorbel');
    if (car.photoState === 'WAIT') return refuse('照片正在审核中');
    if (splitNames(img).length < MIN_PHOTOS) return refuse(`至少上传${MIN_PHOTOS}张照片`);
    update(car, { photos: img, photoState: 'WAIT', photoRejectionReason: '' });
    return {};
  },
} satisfies Partial<Handlers<UserService>>;
