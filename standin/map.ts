import { Hono } from 'hono';
import { cityAt } from './cities';

const places: Record<string, { province: string; district: string; street: string }> = {
  成都市: { province: '四川省', district: '武侯区', street: '天府大道北段1700号' },
  重庆市: { province: '重庆市', district: '渝中区', street: '解放碑步行街8号' },
  北京市: { province: '北京市', district: '东城区', street: '长安街12号' },
  上海市: { province: '上海市', district: '黄浦区', street: '南京东路300号' },
};

/** The map web service for a few cities. */
export const map = new Hono().get('/v3/geocode/regeo', c => {
  const [lng, lat] = (c.req.query('location') ?? '').split(',').map(Number);
  if (!lng || !lat) return c.json({ status: '0', info: 'INVALID_PARAMS' });
  const city = cityAt(lat, lng);
  const { province, district, street } = places[city]!;
  const isMunicipality = province === city;
  return c.json({
    status: '1', info: 'OK',
    regeocode: {
      formatted_address: `${province}${isMunicipality ? '' : city}${district}${street}`,
      addressComponent: { province, city: isMunicipality ? [] : city, district },
    },
  });
});
