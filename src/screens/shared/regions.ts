/** What each region page lets choose and how it calls that, the frame that it closes and the event that it answers with. */
export const regionPages = {
  'chooseCity': { title: '选择地区', levels: 4, frame: 'citylist', event: 'cityname', tellsCode: true },
  'chooseCity0': { title: '选择地区', levels: 4, frame: 'citylist0', event: 'cityname0', tellsCode: true },
  'chooseCity01': { title: '申请城市运营商', levels: 2, frame: 'citylist01', event: 'citylist01', tellsCode: false },
  'chooseCity02': { title: '申请区县运行商', levels: 3, frame: 'citylist02', event: 'citylist02', tellsCode: false },
  'chooseCity03': { title: '申请社区运营商', levels: 4, frame: 'citylist03', event: 'citylist03', tellsCode: false },
} as const;

/** The answer: the names of province, city, district and street, and together in `key1`. `key2` is the city's code. */
export interface RegionPickEvent { key1: string; key2?: string; pvl: string; cvl: string; avl: string; svl: string }
