import type { CoverageChoice } from '../insurance/quote/requests';
import type { PlaceEntry, WashPlaceCandidate } from './wash/place';
import type { WashPlaceChoice } from './wash/requests';

declare module '@/engine/events' {
  interface Events {
    /** The coverages that were chosen, also for the records of a merchant's customer. */
    bx_type: CoverageChoice & { jqx_ccs: 'YES' | 'NO' };
    /** A customer record was entered. `lu` tells the home which gift to offer. */
    customer: { lu?: 1 | 2 };
    /** The places that fit what is being typed, and the one that was tapped. */
    getAddrList: { list: WashPlaceCandidate[] };
    makeSureAddr: Partial<WashPlaceCandidate>;
    /** What stands in the fields for the car's place, and what was confirmed. */
    detailAddr: PlaceEntry;
    getAddr: WashPlaceChoice;
  }
}
