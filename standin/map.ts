import { type Context, Hono } from 'hono';
import { regionTable } from '../host/regions';
import { cityAt, cityCentres } from './cities';
import { drawPicture } from './pictures';
import { stationsNear } from './fuel';
import { kilometres, shops, type Spot, spotAway } from './merchants';

interface City { province: string; district: string; adcode: string; township: string; street: string; number: string; spots: string[]; /** Farther from its middle. */ streets?: string[] }
const knownWell: Record<string, City> = {
  成都市: { province: '四川省', district: '武侯区', adcode: '510107', township: '桂溪街道', street: '天府大道北段', number: '1700号', spots: ['天府广场', '环球中心', '锦里', '宽窄巷子', '成都东站'], streets: ['锦城大道', '交子大道', '益州大道中段', '府城大道西段', '天府二街'] },
  重庆市: { province: '重庆市', district: '渝中区', adcode: '500103', township: '解放碑街道', street: '解放碑步行街', number: '8号', spots: ['解放碑', '洪崖洞', '重庆北站', '观音桥'] },
  北京市: { province: '北京市', district: '东城区', adcode: '110101', township: '东华门街道', street: '长安街', number: '12号', spots: ['天安门', '北京南站', '国贸', '中关村'] },
  上海市: { province: '上海市', district: '黄浦区', adcode: '310101', township: '南京东路街道', street: '南京东路', number: '300号', spots: ['外滩', '人民广场', '虹桥火车站', '陆家嘴'] },
};

const METRES = 1000;
const ok = (c: Context, answer: object) => c.json({ status: '1', info: 'OK', ...answer });
const wrong = (c: Context) => c.json({ status: '0', info: 'INVALID_PARAMS' });
const place = (text = '') => text.split(',').map(Number) as [lng: number, lat: number];
/** Of most cities the service knows only what every city has. */
function cityOf(name: string): City {
  const { code, city } = centreOf(name);
  const province = regionTable('provinces').find(one => code.startsWith(one.code))!.name;
  const area = regionTable('areas').find(one => one.code.startsWith(code.slice(0, 4)))!;
  return knownWell[city] ?? {
    // Some cities have no districts.
    province, district: area.name === city ? '' : area.name, adcode: area.code, township: '', street: '人民路', number: '88号', spots: [`${city.slice(0, 2)}站`, '人民公园', '市民中心', '体育中心'],
  };
}
const centreOf = (city: string) => cityCentres.find(centre => centre.city === city) ?? cityCentres[0]!;

/** A city's known spots lie around its centre. */
function spotsOf(city: string) {
  const { lat, lng } = centreOf(city);
  const { spots, district } = cityOf(city);
  return spots.map((name, i) => ({ name, district: city + district, address: `${district}${name}路${i + 1}号`, location: `${(lng + (i % 3 - 1) * 0.012).toFixed(6)},${(lat + (i % 2 ? 0.009 : -0.007)).toFixed(6)}` }));
}
type Found = ReturnType<typeof spotsOf>[number];

/** What the other servers know around a place: fuel stations, and the company's shops in the city. */
function business(city: string, { lng, lat }: Spot): Found[] {
  const { district } = cityOf(city);
  const stations = stationsNear(lng, lat).map(one => ({ name: one.gasName, district: city + district, address: one.gasAddress, location: `${one.lon},${one.lat}` }));
  const known = shops.flatMap(({ name, area, addr, spot, city: where }) => spot && where === city ? [{ name, district: city + area, address: addr, location: `${spot.lng.toFixed(6)},${spot.lat.toFixed(6)}` }] : []);
  return [...stations, ...known];
}
const MIDDLE_KM = 1, BLOCK = 0.004;
function streetAt(city: string, here: Spot) {
  const { street, number, streets } = cityOf(city);
  if (!streets || kilometres(centreOf(city), here) < MIDDLE_KM) return { street, number };
  const block = Math.floor(here.lng / BLOCK) + 3 * Math.floor(here.lat / BLOCK);
  return { street: streets[block % streets.length]!, number: `${block % 299 + 1}号` };
}

const DOOR_KM = 0.02;
/** The addresses of the places that were found nearby, by their positions. */
const addresses = new Map<string, string>();
/** What stands on the door of a shop, or of a place that was found nearby. */
function doorAt(here: Spot) {
  const address = addresses.get(`${here.lng},${here.lat}`) || shops.find(({ spot }) => spot && kilometres(spot, here) < DOOR_KM)?.addr || '';
  const [, district, street, number] = /([^省市]+?[区县])(\D+)(\d+号)$/.exec(address) ?? [];
  return number ? { district, township: '', street, number } : undefined;
}

/** What drivers look for wherever they are. The map knows no address for some. */
const wanted: Record<string, [count: number, names: string[]]> = {
  加油站: [36, ['城投能源加油站', '民生加油站', '环城高速服务区加油站', '兴盛加油站', '中油长江加油站']],
  停车场: [20, ['天府广场地下停车场', '环球中心P2停车场', '锦城公园停车场', '会展中心停车场', '桂溪生态公园南区停车场', '高新体育中心停车楼']],
  美食: [7, ['巴蜀小馆', '蜀香火锅', '陈记抄手', '江湖菜馆', '轻食研究所', '老友记烧烤', '南门豆花饭庄（天府大道旗舰店）']],
};
const FIRST_KM = 1.1, LAST_KM = 4.8;
function businessOf(kind: string, city: string, near: Spot): Found[] {
  const [count, names] = wanted[kind] ?? [0, []];
  const { district } = cityOf(city);
  return Array.from({ length: count }, (_, i) => {
    const km = FIRST_KM + i / count * (LAST_KM - FIRST_KM);
    const there = spotAway(near, km, i * 2.1);
    const { street, number } = streetAt(city, there);
    return { name: names[i % names.length]!, district: city + district, address: i % 6 === 3 ? '' : district + street + number, location: `${there.lng},${there.lat}` };
  });
}

const named = (city: string, words = '', near: Spot = centreOf(city)) => [...spotsOf(city), ...business(city, near)].filter(({ name }) => name.includes(words));

const TIPS = 10;
/** Without a city all of them are searched. */
const tipsFor = (words?: string, city?: string) => (city ? [city] : cityCentres.map(centre => centre.city)).flatMap(one => named(one, words)).slice(0, TIPS);
/** What has neither a known name nor a street in it can't be found. */
const LIKE_A_STREET = /[区县镇路街道号]/;

const onPage = (c: Context, found: Found[]) => {
  const [size, page] = [Number(c.req.query('offset') ?? 20), Number(c.req.query('page') ?? 1)];
  return ok(c, { pois: found.slice((page - 1) * size, page * size) });
};

/** The place that was asked for is in the middle. */
const MARKER = '<path d="M320 160c-14-20-22-30-22-42a22 22 0 0 1 44 0c0 12-8 22-22 42z" fill="#ff3b30"/><circle cx="320" cy="118" r="8" fill="#fff"/></svg>';

export const map = new Hono()
  .get('/v3/staticmap', c => c.body(drawPicture(`map/${c.req.query('location')}`).replace('</svg>', MARKER), 200, { 'Content-Type': 'image/svg+xml' }))
  .get('/v3/geocode/regeo', c => {
    const [lng, lat] = place(c.req.query('location'));
    if (!lng || !lat) return wrong(c);
    const city = cityAt(lat, lng);
    const { province, district, adcode, township, street, number } = { ...cityOf(city), ...doorAt({ lng, lat }) ?? streetAt(city, { lng, lat }) };
    const isMunicipality = province === city;
    return ok(c, {
      regeocode: {
        formatted_address: `${province}${isMunicipality ? '' : city}${district}${street}${number}`,
        addressComponent: { province, city: isMunicipality ? [] : city, district: district || [], adcode, township, streetNumber: { street, number } },
      },
    });
  })
  .get('/v3/geocode/geo', c => {
    const { address = '', city = '' } = c.req.query();
    const known = cityCentres.find(centre => address.includes(centre.city) || city === centre.city);
    const spot = (known ? [known] : cityCentres).flatMap(centre => named(centre.city)).find(({ name }) => address.includes(name));
    const rest = known ? address.replace(known.city, '').replace(cityOf(known.city).province, '') : '-';
    const location = spot?.location ?? (!rest || LIKE_A_STREET.test(rest) ? `${known!.lng},${known!.lat}` : undefined);
    return ok(c, { geocodes: location ? [{ location }] : [] });
  })
  .get('/v3/place/text', c => onPage(c, named(c.req.query('city') ?? '', c.req.query('keywords'))))
  .get('/v3/place/around', c => {
    const [lng, lat] = place(c.req.query('location'));
    if (!lng || !lat) return wrong(c);
    const near = { lng, lat };
    const [city, words] = [cityAt(lat, lng), c.req.query('keywords')];
    const found = [...named(city, words, near), ...businessOf(words ?? '', city, near)].map(one => {
      const [east, north] = place(one.location);
      addresses.set(`${east},${north}`, one.address);
      return { ...one, distance: String(Math.round(kilometres(near, { lng: east, lat: north }) * METRES)) };
    });
    const radius = Number(c.req.query('radius') ?? Infinity);
    return onPage(c, found.filter(({ distance }) => Number(distance) <= radius).toSorted((a, b) => Number(a.distance) - Number(b.distance)));
  })
  .get('/v3/assistant/inputtips', c => ok(c, { tips: tipsFor(c.req.query('keywords'), c.req.query('city')) }))
  .get('/v3/direction/driving', c => {
    const [from, to] = [place(c.req.query('origin')), place(c.req.query('destination'))];
    if (!from[1] || !to[1]) return wrong(c);
    const METRES_PER_DEGREE = 100_000;
    const METRES_PER_SECOND = 10;
    const metres = Math.round((Math.abs(from[0] - to[0]) + Math.abs(from[1] - to[1])) * METRES_PER_DEGREE);
    const polyline = [from, [to[0], from[1]], to].map(String).join(';');
    return ok(c, { route: { paths: [{ distance: String(metres), duration: String(Math.round(metres / METRES_PER_SECOND)), steps: [{ polyline }] }] } });
  });
