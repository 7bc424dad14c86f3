import type { LaunchButton } from '@/widget/requests';
import type { Bare } from '@/widget/script/url';

/** The data provider's envelope, in which 0 is success. */
type Provided<Result> = Bare<{ status: number; result?: Result }>;

export interface RestrictionResult {
  time: string[]; number: string; area: string; city: string; cityname: string; date: string; week: string; summary: string; numberrule: string;
}
export interface LicencePointsResult {
  score: string; licensenumber: string; licenseid: string; type?: string; startdate?: string; initialdate?: string;
}
export interface MoreServiceGroup { title: string; count: number; list: LaunchButton[] }

declare module '@/widget/script/url' {
  interface UserService {
    /** Which plates may not drive in a city on a day. */
    'Jisu/cityQuery'(sent: { city: string; date: string }): Provided<RestrictionResult>;
    'Jisu/licenceQuery'(sent: { licensenumber: string; licenseid: string }): Provided<LicencePointsResult>;
    'App/moreServe'(sent: { userGuid: string; cityName: string }): { count: number; moreser_btn: MoreServiceGroup[] };
  }
}
