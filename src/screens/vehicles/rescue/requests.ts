import type { PayOrderInfo } from '@/widget/script/pay';
import type { YesNo } from '@/widget/script/url';

/** A bought year of road rescue; it must first be activated for a car. */
interface RescueRight {
  rights_guid: string;
  is_used: YesNo;
  order_name: string;
  description: string;
  car_info?: { car_num: string; user_name: string };
}
/** A car with road rescue. A call sends back all fields but `car_num`. */
export interface RescueCar {
  car_num: string;
  rights_guid: string;
  mobile: string;
  card_code: string;
}
export interface RescueType {
  id: string;
  name: string;
}

declare module '@/widget/script/server-types' {
  interface UserService {
    /** 201 if the user has no rights. */
    'Nsas/getServiceList'(sent: { user_guid: string }): { data: RescueRight[] };
    'Nsas/getNsasInfo'(sent: { user_guid: string }): {
      mjin: string;
      order_money: string;
      pay_ment: string;
      nsas_info: string;
      service: { name: string }[];
    };
    'Nsas/getOrder'(sent: { user_guid: string; pay_type: string }): PayOrderInfo;
    'Nsas/joinList'(sent: {
      user_guid: string;
      car_num: string;
      mobile: string;
      user_name: string;
      id_card: string;
      rights_guid: string;
    }): { data?: { msg?: string } };
    'Nsas/getCarList'(sent: { user_guid: string }): { data: RescueCar[] };
    'Nsas/getType'(): { data: RescueType[] };
    'Nsas/sendInfo'(sent: {
      rights_guid: string;
      mobile: string;
      card_code: string;
      user_guid: string;
      service_id: string;
      address: string;
      lng: number | '';
      lat: number | '';
    }): object;
  }
}
