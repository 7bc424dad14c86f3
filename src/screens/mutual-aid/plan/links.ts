import { showAlert } from '@/engine/dialogs';
import { askPermissionOrAlert } from '@/widget/script/permission-alerts';
import { whenLoggedIn } from '@/widget/script/tk';
import { userGuid } from '@/widget/script/user';
import { openInWin } from '@/widget/script/win';
import type { SrbVehicle } from './requests';

export const openJoining = (title: string) =>
  whenLoggedIn(() => openInWin({ name: 'srb-join-we', page: 'srb-join-we', title, data: { userguid: userGuid() } }));

export const createCarData = ({ car_num, car_guid, money }: SrbVehicle) => ({
  car_num,
  car_guid,
  car_menoy: money,
  userguid: userGuid(),
});
/** Opens the page where the user joins the plan with this car. */
export const openJoinPage = (car: SrbVehicle) =>
  openInWin({ name: 'srb-join-we', page: 'srb-join-we', title: '立即加入', data: createCarData(car) });

/** Opens the page where the user uploads the car's photos. */
export const openUpload = (car_guid: string, { hasDoneButton = false } = {}) =>
  openInWin({
    name: 'srb-uplode-img',
    page: 'srb-uplode-img',
    title: '上传照片',
    data: { car_guid },
    ...(hasDoneButton && { showright: true, showrighttext: '完成', showrighttype: 'srb-uplode-img' }),
  });
export const openPhotos = (car_guid: string) =>
  openInWin({
    name: 'srb-uplode-img-exhibition',
    page: 'srb-uplode-img-exhibition',
    title: '查看车辆照片',
    data: { car_guid },
  });

/** Opens the agreement by which Alipay tops up the balance. */
export const openAlipayAgreement = (car_guid: string) =>
  openInWin({ name: 'sign-zhifubao', page: 'sign-zhifubao', title: '支付宝签约', data: { car_guid } });

export const openMyCoverage = () =>
  openInWin({ name: 'srb-my-guarantee', page: 'srb-my-guarantee', title: '我的保障', data: {} });
export const openQuestions = () =>
  openInWin({ name: 'srb-common-problem', page: 'srb-common-problem', title: '常见问题' });

/**
 * Opens the application for aid if the position may be used. With `isvtlindex`, Back leads to the plan once the claim
 * is sent, else to the start page. `imgsrc`, `addr` and `name`: photos, place and contact with which it begins.
 */
export async function openClaimForm(
  title: string,
  data: { isvtlindex?: boolean; imgsrc?: string; addr?: string; name?: string } = {},
) {
  if (await askPermissionOrAlert('location'))
    openInWin({ name: 'srb-mutual-aid-application', page: 'srb-mutual-aid-application', title, data });
}

/** `openClaimForm` for the owner of these cars. If the plan protects none of them, he is told instead. */
export async function applyForAid(cars: SrbVehicle[], ...form: Parameters<typeof openClaimForm>) {
  if (cars.some(({ status }) => status === 'ensure')) await openClaimForm(...form);
  else await showAlert('没有保障中的车辆，当前无法进行互助申请', '提示');
}
