import type { VehicleRecord } from '@/widget/vehicle';

/** Brands with the same initial, keys 0, 1 … */
interface BrandGroup {
  count: number;
  [position: number]: { car_brand: string; cra_brandimg: string };
}

declare module '@/widget/script/server-types' {
  interface UserService {
    'Car/carList'(sent: { userGuid: string }): { count: number; list: VehicleRecord[]; shop_guid: string };
    /** The first entry of each list is its title. */
    'Car/carAttrList'(): { type: string[]; color: string[] };
    'Car/carAdd'(sent: {
      userGuid: string;
      carNum: string;
      carType: string;
      carPro: string;
      carColor: string;
      proLogo: string;
      carProSub: string;
    }): { carGuid: string };
    'Car/carDel'(sent: { carGuid: string }): object;
    'Car/proList2'(): { count: number; wbrand: { initial: string }[]; brands: Record<string, BrandGroup> };
    'Car/proList3'(sent: { car_brand: string }): RawReply<{ car_msg: string }[]>;
    'Car/authInfo'(sent: { carGuid: string; type: 'AUTH' }): { data: VehicleRecord };
    'Car/saveCarInfo'(sent: {
      carGuid: string;
      carNum: string;
      carModel: string;
      engineNum: string;
      frameNum: string;
      regTime: string;
      fzTime: string;
      authImg: string;
      authImg2: string;
    }): object;
    /** OCR of the vehicle licence. */
    'Car/autoAuth'(sent: { carNum: string; img: string; carGuid: string }): object;
    /** Requests authentication; `worker` YES: a person checks the photos. */
    'Car/checkAuth'(sent: { carGuid: string; worker: YesNo; authImg: string; authImg2: string }): object;
    /** Transfers the vehicle to this phone number's account; `code` was sent there by SMS. */
    'Car/moveCar'(sent: { carGuid: string; tel: string; code: string }): object;
  }
}
