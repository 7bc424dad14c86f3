import { chooseButton, showAlert } from '@/engine/dialogs';
import type { VehicleRecord } from '../vehicle';
import { openInWin } from './win';

export const openVehicleAuth = (data: VehicleRecord) =>
  openInWin({ name: 'carAuth', page: 'car-auth', title: '车辆认证', data });

/** Calls `action` if the vehicle is authenticated; else offers to authenticate it, or says that this is under way. */
export async function runIfAuthenticated(car: VehicleRecord, action: () => unknown) {
  if (car.car_auth === 'YES') return action();
  if (car.car_auth === 'WAIT') return showAlert('车辆认证中', '提示');
  const answer = await chooseButton('您的车辆未认证,无法办理此项业务,是否认证车辆?', {
    title: '车辆认证',
    buttons: ['确认', '取消'],
  });
  if (answer === 0) openVehicleAuth(car);
}
