import { locate } from '@/engine/device';
import type { Position } from '@/engine/phone';
import { cityPlace } from '@/widget/script/around';

const FIRST_PLACE: Position = { lng: 104.072886, lat: 30.5768944 };
/** What a map shows that has nothing better: where the phone is, or the chosen city. */
export const somewhere = async () => await locate() ?? await cityPlace() ?? FIRST_PLACE;
