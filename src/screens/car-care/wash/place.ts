import type { Position } from '@/engine/phone';

/** Sent by the map page to its window after each change. */
export interface WashPlaceInput {
  detailAddr: string;
  chosenAddr: string;
  lon?: number;
  lat?: number;
}
/** A place that the search found. */
export interface WashPlaceCandidate extends Position {
  name: string;
  address: string;
}
