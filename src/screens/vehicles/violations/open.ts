import { openInWin } from '@/widget/script/win';
import type { VehicleRecord } from '@/widget/vehicle';
import type { ViolationRecord } from './requests';

/** Has these violations of a car dealt with. */
export const handle = (car: VehicleRecord, records: ViolationRecord[]) => openInWin({ name: 'carActingCapture', page: 'car-acting-capture', title: '违章代缴', data: { car, records } });
