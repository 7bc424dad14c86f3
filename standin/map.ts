/** The map service: places, addresses, routes and pictures of the map. */
import { type Context, Hono } from 'hono';
import { getRegions } from '../host/regions';
import { findNearestCityName, cityCentres, isSameCity } from './cities';
import { getStationsNear } from './fuel';
import { slicePage } from './handlers';
import { drawPicture } from './pictures';
import { calculateDistanceInKm, shops, type Position, getPositionAtDistance } from './shops';

interface City {
  province: string;
  district: string;
  adcode: string;
  township: string;
  street: string;
  number: string;
  landmarks: string[];
  /** Streets outside the centre. */
  streets?: string[];
}
const cityDetails: Record<string, City> = {
  成都市: {
    province: '四川省',
    district: '武侯区',
    adcode: '510107',
    township: '桂溪街道',
    street: '天府大道北段',
    number: '1700号',
    landmarks: ['天府广场', '环球中心', '锦里', '宽窄巷子', '成都东站'],
    streets: ['锦城大道', '交子大道', '益州大道中段', '府城大道西段', '天府二街'],
  },
  重庆市: {
    province: '重庆市',
    district: '渝中区',
    adcode: '500103',
    township: '解放碑街道',
    street: '解放碑步行街',
    number: '8号',
    landmarks: ['解放碑', '洪崖洞', '重庆北站', '观音桥'],
  },
  北京市: {
    province: '北京市',
    district: '东城区',
    adcode: '110101',
    township: '东华门街道',
    street: '长安街',
    number: '12号',
    landmarks: ['天安门', '北京南站', '国贸', '中关村'],
  },
  上海市: {
    province: '上海市',
    district: '黄浦区',
    adcode: '310101',
    township: '南京东路街道',
    street: '南京东路',
    number: '300号',
    landmarks: ['外滩', '人民广场', '虹桥火车站', '陆家嘴'],
  },
};

const METRES_PER_KM = 1000;
const respondOk = (c: Context, answer: object) => c.json({ status: '1', info: 'OK', ...answer });
const respondInvalid = (c: Context) => c.json({ status: '0', info: 'INVALID_PARAMS' });
const parseLngLat = (text = '') => text.split(',').map(Number) as [lng: number, lat: number];
/** A city's details; most have only generic ones. */
function cityOf(name: string): City {
  const { code, city } = centreOf(name);
  const province = getRegions('provinces').find(one => code.startsWith(one.code))!.name;
  const area = getRegions('areas').find(one => one.code.startsWith(code.slice(0, 4)))!;
  return (
    cityDetails[city] ?? {
      // Some cities have no districts.
      province,
      district: area.name === city ? '' : area.name,
      adcode: area.code,
      township: '',
      street: '人民路',
      number: '88号',
      landmarks: [`${city.slice(0, 2)}站`, '人民公园', '市民中心', '体育中心'],
    }
  );
}
const centreOf = (city: string) => cityCentres.find(centre => centre.city === city) ?? cityCentres[0]!;

/** Known places around the city's centre. */
function landmarksOf(city: string) {
  const { lat, lng } = centreOf(city);
  const { landmarks, district } = cityOf(city);
  return landmarks.map((name, i) => ({
    name,
    district: city + district,
    address: `${district}${name}路${i + 1}号`,
    location: `${(lng + ((i % 3) - 1) * 0.012).toFixed(6)},${(lat + (i % 2 ? 0.009 : -0.007)).toFixed(6)}`,
  }));
}
type PlaceResult = ReturnType<typeof landmarksOf>[number];

/** Places known to other servers: fuel stations nearby, and the company's shops in the city. */
function businessesNear(city: string, { lng, lat }: Position): PlaceResult[] {
  const { district } = cityOf(city);
  const stations = getStationsNear(lng, lat).map(one => ({
    name: one.gasName,
    district: city + district,
    address: one.gasAddress,
    location: `${one.lon},${one.lat}`,
  }));
  const companyShops = shops.flatMap(({ name, area, addr, position, city: where }) => {
    if (!position || where !== city) return [];
    return [
      {
        name,
        district: city + area,
        address: addr,
        location: `${position.lng.toFixed(6)},${position.lat.toFixed(6)}`,
      },
    ];
  });
  return [...stations, ...companyShops];
}
const CENTRE_KM = 1;
const BLOCK_DEGREES = 0.004;
function streetAt(city: string, position: Position) {
  const { street, number, streets } = cityOf(city);
  if (!streets || calculateDistanceInKm(centreOf(city), position) < CENTRE_KM) return { street, number };
  const block = Math.floor(position.lng / BLOCK_DEGREES) + 3 * Math.floor(position.lat / BLOCK_DEGREES);
  return { street: streets[block % streets.length]!, number: `${(block % 299) + 1}号` };
}

const SAME_PLACE_KM = 0.02;
/** Addresses of places from nearby searches, by position. */
const addressesByPosition = new Map<string, string>();
/** The address at this position, if a shop or a searched place is there. */
function findAddressAt(position: Position) {
  const address =
    addressesByPosition.get(`${position.lng},${position.lat}`) ||
    shops.find(
      ({ position: shopPosition }) => shopPosition && calculateDistanceInKm(shopPosition, position) < SAME_PLACE_KM,
    )?.addr ||
    '';
  const [, district, street, number] = /([^省市]+?[区县])(\D+)(\d+号)$/.exec(address) ?? [];
  return number ? { district, township: '', street, number } : undefined;
}

/** Places that exist everywhere, such as car parks. Some have no address. */
const placesByKeyword: Record<string, [count: number, names: string[]]> = {
  加油站: [36, ['城投能源加油站', '民生加油站', '环城高速服务区加油站', '兴盛加油站', '中油长江加油站']],
  停车场: [
    20,
    [
      '天府广场地下停车场',
      '环球中心P2停车场',
      '锦城公园停车场',
      '会展中心停车场',
      '桂溪生态公园南区停车场',
      '高新体育中心停车楼',
    ],
  ],
  美食: [
    7,
    ['巴蜀小馆', '蜀香火锅', '陈记抄手', '江湖菜馆', '轻食研究所', '老友记烧烤', '南门豆花饭庄（天府大道旗舰店）'],
  ],
};
const FIRST_KM = 1.1;
const LAST_KM = 4.8;
function generatePlaces(kind: string, city: string, near: Position): PlaceResult[] {
  const [count, names] = placesByKeyword[kind] ?? [0, []];
  const { district } = cityOf(city);
  return Array.from({ length: count }, (_, i) => {
    const km = FIRST_KM + (i / count) * (LAST_KM - FIRST_KM);
    const there = getPositionAtDistance(near, km, i * 2.1);
    const { street, number } = streetAt(city, there);
    return {
      name: names[i % names.length]!,
      district: city + district,
      address: i % 6 === 3 ? '' : district + street + number,
      location: `${there.lng},${there.lat}`,
    };
  });
}

const searchPlaces = (city: string, words = '', near: Position = centreOf(city)) =>
  [...landmarksOf(city), ...businessesNear(city, near)].filter(({ name }) => name.includes(words));

const MAX_TIPS = 10;
/** Places in all cities, those of `city` (a name or code) first; with `citylimit` only these. */
const searchPlacesByCity = ({ city = '', citylimit, keywords }: Record<string, string | undefined>) => {
  const isWanted = (centre: (typeof cityCentres)[number]) => centre.city === city || isSameCity(centre.code, city);
  return cityCentres
    .filter(centre => !city || citylimit !== 'true' || isWanted(centre))
    .toSorted((one, other) => Number(isWanted(other)) - Number(isWanted(one)))
    .flatMap(centre => searchPlaces(centre.city, keywords));
};
/** An unknown address is found only if it contains one of these characters. */
const STREET_PATTERN = /[区县镇路街道号]/;

const respondPage = (c: Context, found: PlaceResult[]) =>
  respondOk(c, { pois: slicePage(found, c.req.query('page') ?? 1, Number(c.req.query('offset') ?? 20)) });

/** Marks the requested place, in the middle. */
const MARKER =
  '<path d="M320 160c-14-20-22-30-22-42a22 22 0 0 1 44 0c0 12-8 22-22 42z" fill="#ff3b30"/><circle cx="320" cy="118" r="8" fill="#fff"/></svg>';

export const mapServer = new Hono()
  .get('/v3/staticmap', c =>
    c.body(drawPicture(`map/${c.req.query('location')}`).replace('</svg>', MARKER), 200, {
      'Content-Type': 'image/svg+xml',
    }),
  )
  .get('/v3/geocode/regeo', c => {
    const [lng, lat] = parseLngLat(c.req.query('location'));
    if (!lng || !lat) return respondInvalid(c);
    const city = findNearestCityName(lat, lng);
    const { province, district, adcode, township, street, number } = {
      ...cityOf(city),
      ...(findAddressAt({ lng, lat }) ?? streetAt(city, { lng, lat })),
    };
    const isMunicipality = province === city;
    return respondOk(c, {
      regeocode: {
        formatted_address: `${province}${isMunicipality ? '' : city}${district}${street}${number}`,
        addressComponent: {
          province,
          city: isMunicipality ? [] : city,
          district: district || [],
          adcode,
          township,
          streetNumber: { street, number },
        },
      },
    });
  })
  .get('/v3/geocode/geo', c => {
    const { address = '', city = '' } = c.req.query();
    const known = cityCentres.find(centre => address.includes(centre.city) || city === centre.city);
    const place = (known ? [known] : cityCentres)
      .flatMap(centre => searchPlaces(centre.city))
      .find(({ name }) => address.includes(name));
    const addressInCity = known && address.replace(known.city, '').replace(cityOf(known.city).province, '');
    const location =
      place?.location ??
      (known && (!addressInCity || STREET_PATTERN.test(addressInCity)) ? `${known.lng},${known.lat}` : undefined);
    return respondOk(c, { geocodes: location ? [{ location }] : [] });
  })
  .get('/v3/place/text', c => respondPage(c, searchPlacesByCity(c.req.query())))
  .get('/v3/place/around', c => {
    const [lng, lat] = parseLngLat(c.req.query('location'));
    if (!lng || !lat) return respondInvalid(c);
    const near = { lng, lat };
    const [city, words] = [findNearestCityName(lat, lng), c.req.query('keywords')];
    const found = [...searchPlaces(city, words, near), ...generatePlaces(words ?? '', city, near)].map(one => {
      const [east, north] = parseLngLat(one.location);
      addressesByPosition.set(`${east},${north}`, one.address);
      return {
        ...one,
        distance: String(Math.round(calculateDistanceInKm(near, { lng: east, lat: north }) * METRES_PER_KM)),
      };
    });
    const radius = Number(c.req.query('radius') ?? Infinity);
    return respondPage(
      c,
      found
        .filter(({ distance }) => Number(distance) <= radius)
        .toSorted((a, b) => Number(a.distance) - Number(b.distance)),
    );
  })
  .get('/v3/assistant/inputtips', c => {
    const tips = searchPlacesByCity(c.req.query()).slice(0, MAX_TIPS);
    // The district stands in a field of its own.
    return respondOk(c, { tips: tips.map(tip => ({ ...tip, address: tip.address.replace(/^.*?[区县]/, '') })) });
  })
  .get('/v3/direction/driving', c => {
    const [from, to] = [parseLngLat(c.req.query('origin')), parseLngLat(c.req.query('destination'))];
    if (!from[1] || !to[1]) return respondInvalid(c);
    const METRES_PER_DEGREE = 100_000;
    const METRES_PER_SECOND = 10;
    const metres = Math.round((Math.abs(from[0] - to[0]) + Math.abs(from[1] - to[1])) * METRES_PER_DEGREE);
    const polyline = [from, [to[0], from[1]], to].map(String).join(';');
    return respondOk(c, {
      route: {
        paths: [
          { distance: String(metres), duration: String(Math.round(metres / METRES_PER_SECOND)), steps: [{ polyline }] },
        ],
      },
    });
  });
