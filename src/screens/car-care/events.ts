import type { YesNo } from '@/widget/script/url';
import type { CoverageChoice } from '../insurance/quote/requests';
import type { WashPlaceInput, WashPlaceCandidate } from './wash/place';
import type { WashPlaceChoice } from './wash/requests';

declare module '@/engine/events' {
  interface Events {
    /** Coverages chosen for a merchant's customer record. */
    bx_type: CoverageChoice & { jqx_ccs: YesNo };
    /** Merchant or customer record changed. `lu` 2: the first, with a coupon. */
    customer: { lu?: 1 | 2 };
    /** Places found for the typed text; `makeSureAddr`: the tapped one. */
    getAddrList: { list: WashPlaceCandidate[] };
    makeSureAddr: Partial<WashPlaceCandidate>;
    /** Input on the map page; `getAddr`: the confirmed place. */
    detailAddr: WashPlaceInput;
    getAddr: WashPlaceChoice;
  }
}
