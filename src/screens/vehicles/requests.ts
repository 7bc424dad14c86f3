import type { VehicleRecord } from '@/widget/vehicle';

/** Brands under one initial, numbered from 0. */
export interface BrandGroup { count: number; [position: number]: { car_brand: string; cra_brandimg: string } }

declare module '@/widget/script/url' {
  interface UserService {
    'Car/carList'(sent: { userGuid: string }): { count: number; list: VehicleRecord[]; shop_guid: string };
    /** Each list begins with the title under which it is shown. */
    'Car/carAttrList'(): { type: string[]; color: string[] };
    'Car/carAdd'(sent: { userGuid: string; carNum: string; carType: string; carPro: string; carColor: string; proLogo: string; carProSub: string }): { carGuid: string };
    'Car/carDel'(sent: { carGuid: string }): object;
    'Car/proList2'(): { count: number; wbrand: { initial: string }[]; brands: Record<string, BrandGroup> };
    'Car/proList3'(sent: { car_brand: string }): Bare<{ car_msg: string }[]>;
    'Car/authInfo'(sent: { carGuid: string; type: 'AUTH' }): { data: VehicleRecord };
    'Car/saveCarInfo'(sent: {
      carGuid: string; carNum: string; carModel: string; engineNum: string; frameNum: string; regTime: string; fzTime: string; authImg: string; authImg2: string;
    }): object;
    /** Reads the licence's front page. */
    'Car/autoAuth'(sent: { carNum: string; img: string; carGuid: string }): object;
    /** Asks for the authentication; `worker` has a person look at the pictures. */
    'Car/checkAuth'(sent: { carGuid: string; worker: 'YES' | 'NO'; authImg: string; authImg2: string }): object;
    /** Moves the vehicle to the account with this number, if the code is the one that was sent there. */
    'Car/moveCar'(sent: { carGuid: string; tel: string; code: string }): object;
  }
}
