/*
 * Describes the three kinds of partner application and the server calls that send, check and list
 * them. Each entry of `applicationKinds` ties an id to a tab title and the path of its list. The
 * lookup after a lost reply finds the entry by id and requests its `listPath`. All three lists
 * answer in the same shape, so the same code can search any of them.
 */
import type { UserPath } from '@/widget/script/url';

/** Waiting, accepted or rejected. */
export type ApplicationState = 'WAIT' | 'PASS' | 'FAIL';

/** A submitted application. Its fields depend on its kind. */
export interface ApplicationRecord {
  id: number;
  status: ApplicationState;
  c_time: string;
  name: string;
  tel: string;
  /**
   * Optional from here on, because one record type serves all kinds: an applicant sends `idcard`
   * and `addr`, a stock request sends neither.
   */
  idcard?: string;
  addr?: string;
  /**
   * Only the distributor application sends a province, city and area.
   */
  province?: string;
  city?: string;
  area?: string;
  /**
   * These six fields, down to `receive_addr`, match what a `StockRequest` sends.
   */
  money?: string;
  total_num?: string;
  receive_name?: string;
  receive_tel?: string;
  receive_num?: string;
  receive_addr?: string;
  /** URLs of the two photos of the payment receipt, separated by a comma. */
  imgs?: string;
  remark?: string;
  reason?: string;
  post_name?: string;
  post_code?: string;
}

interface Applicant {
  user_guid: string;
  name: string;
  tel: string;
  addr: string;
  idcard: string;
  remark: string;
  imgs: string;
}
/**
 * Amounts and numbers travel as strings here too, so convert them before calculating.
 */
interface StockRequest {
  user_guid: string;
  name: string;
  tel: string;
  money: string;
  total_num: string;
  receive_name: string;
  receive_tel: string;
  receive_num: string;
  receive_addr: string;
  remark: string;
  imgs: string;
}
interface Applications {
  count: number;
  list: ApplicationRecord[];
}

declare module '@/widget/script/server-types' {
  interface UserService {
    'My/vt_apply_can'(sent: { user_guid: string; tel: string }): object;
    'Distributor/vt_apply_can'(sent: { user_guid: string; tel: string }): object;
    'My/vt_apply_add'(sent: Applicant): object;
    'Distributor/vt_apply_add'(sent: Applicant & { province: string; city: string; area: string }): object;
    'Distributor/vt_get_add'(sent: StockRequest): object;
    'My/vt_apply_list'(sent: { user_guid: string }): Applications;
    'Distributor/vt_apply_list'(sent: { user_guid: string }): Applications;
    'Distributor/vt_get_list'(sent: { user_guid: string }): Applications;
  }
}

/**
 * `listPath` must be one of the three list paths and also a known `UserPath`.
 */
export interface ApplicationKind {
  id: 'dls' | 'jxs' | 'yh';
  title: string;
  listPath: UserPath & ('My/vt_apply_list' | 'Distributor/vt_apply_list' | 'Distributor/vt_get_list');
}
/** Kinds of application in tab order: agent, distributor, stock. */
export const applicationKinds: ApplicationKind[] = [
  { id: 'dls', title: '代理商申请', listPath: 'My/vt_apply_list' },
  { id: 'jxs', title: '经销商申请', listPath: 'Distributor/vt_apply_list' },
  { id: 'yh', title: '要货申请', listPath: 'Distributor/vt_get_list' },
];

/** `type` is "1" right after an application was sent. */
export interface RecordParam {
  id: ApplicationKind['id'];
  type: '1' | '2';
}
