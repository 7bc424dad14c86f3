import type { Position } from '@/engine/phone';

/** What the map page tells its window whenever marker, place or detail change. */
export interface PlaceEntry { detailAddr: string; chosenAddr: string; lon?: number; lat?: number }
/** A place that the search found. */
export interface WashPlaceCandidate extends Position { name: string; address: string }
