/** For each region picker: title, number of levels, frame to close, event with the answer. */
export const regionPages = {
  chooseCity: { title: '选择地区', levels: 4, frame: 'citylist', event: 'cityname', sendsCode: true },
  chooseCity0: { title: '选择地区', levels: 4, frame: 'citylist0', event: 'cityname0', sendsCode: true },
  chooseCity01: { title: '申请城市运营商', levels: 2, frame: 'citylist01', event: 'citylist01', sendsCode: false },
  chooseCity02: { title: '申请区县运行商', levels: 3, frame: 'citylist02', event: 'citylist02', sendsCode: false },
  chooseCity03: { title: '申请社区运营商', levels: 4, frame: 'citylist03', event: 'citylist03', sendsCode: false },
} as const;

/** The chosen region: province, city, district, street, and all joined in `key1`. `key2`: the city's code. */
export interface RegionPickEvent {
  key1: string;
  key2?: string;
  pvl: string;
  cvl: string;
  avl: string;
  svl: string;
}
