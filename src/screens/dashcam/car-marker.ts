import type { Marker } from '@/engine/modules/map/MapView.vue';
import type { Position } from '@/engine/phone';

/** Marks the user's car on a map; `[]` if its position is unknown. */
export const createCarMarkers = (position?: Position, label?: string): Marker[] =>
  position ? [{ id: 'car', name: '我的车', picture: '/image/car.svg', size: [36, 36], label, ...position }] : [];
