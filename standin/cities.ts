import { getRegions } from '../host/regions';

/** Supported cities by initial letter, with national code, latitude and longitude. */
const cities: Record<string, Record<string, [code: string, lat: number, lng: number]>> = {
  B: {
    北京市: ['110100', 39.9, 116.41],
    包头市: ['150200', 40.66, 109.84],
    保定市: ['130600', 38.87, 115.46],
    宝鸡市: ['610300', 34.36, 107.24],
    北海市: ['450500', 21.48, 109.12],
  },
  C: {
    成都市: ['510100', 30.57, 104.07],
    重庆市: ['500100', 29.56, 106.55],
    长沙市: ['430100', 28.23, 112.94],
    长春市: ['220100', 43.82, 125.32],
    常州市: ['320400', 31.81, 119.97],
    沧州市: ['130900', 38.3, 116.84],
  },
  D: {
    大连市: ['210200', 38.91, 121.61],
    东莞市: ['441900', 23.02, 113.75],
    德阳市: ['510600', 31.13, 104.4],
    达州市: ['511700', 31.21, 107.47],
    大理白族自治州: ['532900', 25.61, 100.27],
  },
  F: { 福州市: ['350100', 26.07, 119.3], 佛山市: ['440600', 23.02, 113.12], 抚州市: ['361000', 27.95, 116.36] },
  G: {
    广州市: ['440100', 23.13, 113.26],
    贵阳市: ['520100', 26.65, 106.63],
    桂林市: ['450300', 25.27, 110.29],
    赣州市: ['360700', 25.83, 114.93],
    广元市: ['510800', 32.44, 105.84],
  },
  H: {
    杭州市: ['330100', 30.27, 120.16],
    合肥市: ['340100', 31.82, 117.23],
    哈尔滨市: ['230100', 45.8, 126.54],
    海口市: ['460100', 20.04, 110.2],
    惠州市: ['441300', 23.11, 114.42],
    呼和浩特市: ['150100', 40.84, 111.75],
  },
  J: {
    济南市: ['370100', 36.65, 117.12],
    嘉兴市: ['330400', 30.75, 120.76],
    金华市: ['330700', 29.08, 119.65],
    九江市: ['360400', 29.71, 116],
    吉林市: ['220200', 43.84, 126.55],
  },
  K: { 昆明市: ['530100', 25.04, 102.72], 开封市: ['410200', 34.8, 114.31] },
  L: {
    兰州市: ['620100', 36.06, 103.83],
    乐山市: ['511100', 29.55, 103.77],
    洛阳市: ['410300', 34.62, 112.45],
    泸州市: ['510500', 28.87, 105.44],
    拉萨市: ['540100', 29.65, 91.14],
    凉山彝族自治州: ['513400', 27.88, 102.27],
  },
  M: { 绵阳市: ['510700', 31.47, 104.68], 眉山市: ['511400', 30.08, 103.85] },
  N: {
    南京市: ['320100', 32.06, 118.8],
    宁波市: ['330200', 29.87, 121.54],
    南昌市: ['360100', 28.68, 115.86],
    南宁市: ['450100', 22.82, 108.37],
    南充市: ['511300', 30.84, 106.11],
    内江市: ['511000', 29.58, 105.06],
  },
  P: { 攀枝花市: ['510400', 26.58, 101.72], 莆田市: ['350300', 25.45, 119.01] },
  Q: { 青岛市: ['370200', 36.07, 120.38], 泉州市: ['350500', 24.87, 118.68] },
  S: {
    上海市: ['310100', 31.23, 121.47],
    深圳市: ['440300', 22.54, 114.06],
    苏州市: ['320500', 31.3, 120.58],
    沈阳市: ['210100', 41.8, 123.43],
    石家庄市: ['130100', 38.04, 114.51],
    三亚市: ['460200', 18.25, 109.51],
    遂宁市: ['510900', 30.53, 105.59],
  },
  T: { 天津市: ['120100', 39.08, 117.2], 太原市: ['140100', 37.87, 112.55], 唐山市: ['130200', 39.63, 118.18] },
  W: {
    武汉市: ['420100', 30.59, 114.3],
    无锡市: ['320200', 31.49, 120.31],
    温州市: ['330300', 27.99, 120.7],
    乌鲁木齐市: ['650100', 43.83, 87.62],
  },
  X: {
    西安市: ['610100', 34.34, 108.94],
    厦门市: ['350200', 24.48, 118.09],
    徐州市: ['320300', 34.2, 117.28],
    西宁市: ['630100', 36.62, 101.78],
  },
  Y: {
    宜宾市: ['511500', 28.75, 104.64],
    雅安市: ['511800', 29.98, 103.01],
    银川市: ['640100', 38.49, 106.23],
    烟台市: ['370600', 37.46, 121.45],
    扬州市: ['321000', 32.39, 119.41],
  },
  Z: {
    郑州市: ['410100', 34.75, 113.63],
    珠海市: ['440400', 22.27, 113.58],
    自贡市: ['510300', 29.34, 104.78],
    资阳市: ['512000', 30.13, 104.63],
    遵义市: ['520300', 27.73, 106.93],
  },
};

/** The city list as "App/city" returns it. */
export const cityList = {
  count: Object.keys(cities).length,
  wCity: Object.keys(cities).map(word => ({ word })),
  citys: Object.fromEntries(
    Object.entries(cities).map(([word, names]) => {
      const list = Object.entries(names).map(([city_name, [city_code]]) => ({ city_name, city_code }));
      return [word, { count: list.length, ...list }];
    }),
  ),
};

const citiesWithShops = ['北京市', '重庆市', '成都市'];
/** Each city's centre and six-digit code, cities with shops first. */
export const cityCentres = Object.values(cities)
  .flatMap(names => Object.entries(names).map(([city, [code, lat, lng]]) => ({ city, code, lat, lng })))
  .toSorted((a, b) => citiesWithShops.indexOf(b.city) - citiesWithShops.indexOf(a.city));
/** Six-digit code of a city, as the city picker has it; '' if unknown. */
export const getCityCode = (name: string) => cityCentres.find(({ city }) => city === name)?.code ?? '';
/** Whether two codes mean the same city: region columns use 5101, the city picker 510100. */
export const isSameCity = (code: string, otherCode: string) => code.slice(0, 4) === otherCode.slice(0, 4);
/** Four-digit code of a city by its name in the region columns, where a municipality's city is "市辖区". */
export const getRegionCode = (province: string, city: string) => {
  const provinceCode = getRegions('provinces').find(({ name }) => name === province)?.code;
  const found =
    provinceCode && getRegions('cities').find(({ code, name }) => name === city && code.startsWith(provinceCode));
  return found ? found.code : '';
};

export const findNearestCityName = (lat: number, lng: number) =>
  cityCentres.toSorted((a, b) => Math.hypot(a.lat - lat, a.lng - lng) - Math.hypot(b.lat - lat, b.lng - lng))[0]!.city;
