import { regionTable } from '../host/regions';

/** The cities that the service knows, by their letters, with their national codes. */
const cities: Record<string, Record<string, string>> = {
  B: { 北京市: '110100', 包头市: '150200', 保定市: '130600', 宝鸡市: '610300', 北海市: '450500' },
  C: { 成都市: '510100', 重庆市: '500100', 长沙市: '430100', 长春市: '220100', 常州市: '320400', 沧州市: '130900' },
  D: { 大连市: '210200', 东莞市: '441900', 德阳市: '510600', 达州市: '511700', 大理白族自治州: '532900' },
  F: { 福州市: '350100', 佛山市: '440600', 抚州市: '361000' },
  G: { 广州市: '440100', 贵阳市: '520100', 桂林市: '450300', 赣州市: '360700', 广元市: '510800' },
  H: { 杭州市: '330100', 合肥市: '340100', 哈尔滨市: '230100', 海口市: '460100', 惠州市: '441300', 呼和浩特市: '150100' },
  J: { 济南市: '370100', 嘉兴市: '330400', 金华市: '330700', 九江市: '360400', 吉林市: '220200' },
  K: { 昆明市: '530100', 开封市: '410200' },
  L: { 兰州市: '620100', 乐山市: '511100', 洛阳市: '410300', 泸州市: '510500', 拉萨市: '540100', 凉山彝族自治州: '513400' },
  M: { 绵阳市: '510700', 眉山市: '511400' },
  N: { 南京市: '320100', 宁波市: '330200', 南昌市: '360100', 南宁市: '450100', 南充市: '511300', 内江市: '511000' },
  P: { 攀枝花市: '510400', 莆田市: '350300' },
  Q: { 青岛市: '370200', 泉州市: '350500' },
  S: { 上海市: '310100', 深圳市: '440300', 苏州市: '320500', 沈阳市: '210100', 石家庄市: '130100', 三亚市: '460200', 遂宁市: '510900' },
  T: { 天津市: '120100', 太原市: '140100', 唐山市: '130200' },
  W: { 武汉市: '420100', 无锡市: '320200', 温州市: '330300', 乌鲁木齐市: '650100' },
  X: { 西安市: '610100', 厦门市: '350200', 徐州市: '320300', 西宁市: '630100' },
  Y: { 宜宾市: '511500', 雅安市: '511800', 银川市: '640100', 烟台市: '370600', 扬州市: '321000' },
  Z: { 郑州市: '410100', 珠海市: '440400', 自贡市: '510300', 资阳市: '512000', 遵义市: '520300' },
};

/** The form in which "App/city" lists them. */
export const cityList = {
  count: Object.keys(cities).length,
  wCity: Object.keys(cities).map(word => ({ word })),
  citys: Object.fromEntries(Object.entries(cities).map(([word, names]) => {
    const list = Object.entries(names).map(([city_name, city_code]) => ({ city_name, city_code }));
    return [word, { count: list.length, ...list }];
  })),
};

/** The code of a city that the list has, in six digits. */
export const cityCode = (name: string) => Object.values(cities).flatMap(Object.entries<string>).find(([city]) => city === name)?.[1] ?? '';
/** Region columns say 5101 for a city, the city picker says 510100. */
export const isSameCity = (one: string, other: string) => one.slice(0, 4) === other.slice(0, 4);
/** The code of a city as the region columns name it, where a municipality's city is "市辖区". */
export const regionCode = (province: string, city: string) => {
  const above = regionTable('provinces').find(({ name }) => name === province)?.code;
  return regionTable('cities').find(({ code, name }) => name === city && code.startsWith(above ?? '-'))?.code ?? '';
};

export const cityCentres: { city: string; lat: number; lng: number }[] = [
  { city: '成都市', lat: 30.57, lng: 104.07 },
  { city: '重庆市', lat: 29.56, lng: 106.55 },
  { city: '北京市', lat: 39.9, lng: 116.41 },
  { city: '上海市', lat: 31.23, lng: 121.47 },
];
/** The nearest of the cities where the company has shops. */
export const cityAt = (lat: number, lng: number) =>
  cityCentres.toSorted((a, b) => Math.hypot(a.lat - lat, a.lng - lng) - Math.hypot(b.lat - lat, b.lng - lng))[0]!.city;
