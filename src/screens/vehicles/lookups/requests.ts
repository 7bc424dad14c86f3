/*
 * Adds the driving restriction, licence points and extra service requests to the shared
 * `UserService` interface. The first two pass on a data provider's reply, which has a `status` of
 * its own.
 */
import type { LaunchButton } from '@/widget/requests';
import type { RawReply } from '@/widget/script/url';

/** The data provider's reply; `status` 0 is success. */
type ProviderReply<Result> = RawReply<{ status: number; result?: Result }>;

interface RestrictionResult {
  time: string[];
  number: string;
  area: string;
  city: string;
  cityname: string;
  date: string;
  week: string;
  summary: string;
  numberrule: string;
}
interface LicencePointsResult {
  score: string;
  licensenumber: string;
  licenseid: string;
  type?: string;
  startdate?: string;
  initialdate?: string;
}
interface MoreServiceGroup {
  title: string;
  count: number;
  list: LaunchButton[];
}

declare module '@/widget/script/server-types' {
  interface UserService {
    /** Plates banned in a city on a day (限行). */
    'Jisu/cityQuery'(sent: { city: string; date: string }): ProviderReply<RestrictionResult>;
    'Jisu/licenceQuery'(sent: { licensenumber: string; licenseid: string }): ProviderReply<LicencePointsResult>;
    'App/moreServe'(sent: { userGuid: string; cityName: string }): { count: number; moreser_btn: MoreServiceGroup[] };
  }
}
