import { openInWin } from '@/widget/script/win';
import type { VehicleRecord } from '@/widget/vehicle';
import type { ViolationRecord } from './requests';

/** Opens the page where the user chooses which of these violations the service handles. */
export const openHandling = (car: VehicleRecord, records: ViolationRecord[]) =>
  openInWin({ name: 'carActingCapture', page: 'car-acting-capture', title: '违章代缴', data: { car, records } });
