import { openInWin } from '@/widget/script/win';
import type { VehicleRecord } from '@/widget/vehicle';
import type { ViolationRecord } from './requests';

/** Opens the payment service (违章代缴). */
export const openHandling = (car: VehicleRecord, records: ViolationRecord[]) => openInWin({ name: 'carActingCapture', page: 'car-acting-capture', title: '违章代缴', data: { car, records } });
