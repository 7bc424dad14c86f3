/** What each region page lets choose, the frame that it closes and the event that it answers with. */
export const regionPages = {
  'chooseCity': { levels: 4, frame: 'citylist', event: 'cityname', tellsCode: true },
  'chooseCity0': { levels: 4, frame: 'citylist0', event: 'cityname0', tellsCode: true },
  'chooseCity01': { levels: 2, frame: 'citylist01', event: 'citylist01', tellsCode: false },
  'chooseCity02': { levels: 3, frame: 'citylist02', event: 'citylist02', tellsCode: false },
  'chooseCity03': { levels: 4, frame: 'citylist03', event: 'citylist03', tellsCode: false },
} as const;

/** The answer: the names of province, city, district and street, and together in `key1`. `key2` is the city's code. */
export interface RegionPickEvent { key1: string; key2?: string; pvl: string; cvl: string; avl: string; svl: string }
