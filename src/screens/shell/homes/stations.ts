import type { addressAt } from '@/engine/modules/map/places';
import type { Position } from '@/engine/phone';
import { _askFuel } from '@/widget/script/fuel';
import { _getGasList } from '@/widget/script/url';
import type { FuelPriceRow, FuelStation } from './requests';

export type Region = NonNullable<Awaited<ReturnType<typeof addressAt>>>;

const MOST = 99;
/** The stations around a position, as many as a map can show; nothing when no answer came. */
export async function stationsAround({ lng, lat }: Position, { province, city, district }: Region) {
  const asked = { state: province, cityName: city, district, lng, lat };
  const folders = Object.entries(asked).map(([name, value]) => `/${name}/${encodeURIComponent(value)}`).join('');
  const reply = await _getGasList('', folders, 'Jiayou/latLngGasList');
  if (!reply) return undefined;
  const list = reply.status === 200 ? reply.list ?? [] : [];
  return list.length > MOST ? list.slice(0, MOST - 1) : list;
}

interface Prices { code: number | string; result: { gasId: string | number; oilPriceList: FuelPriceRow[] }[] }

/** The stations that the fuel platform has a price for, at the prices of today. None when it does not answer. */
export async function withLivePrices(stations: FuelStation[], tel: string): Promise<FuelStation[]> {
  if (!stations.length) return [];
  const login = await _askFuel('begin/platformLoginSimpleAppV4', { platformCode: tel });
  if (login.failure) return [];
  const { reply } = await _askFuel<Prices>('gas/queryPriceByPhone', { gasIds: stations.map(({ gasId }) => `${gasId},`).join(''), phone: tel });
  if (Number(reply?.code) !== 200) return [];
  return stations.flatMap(station => (reply!.result ?? [])
    .filter(({ gasId }) => String(gasId) === String(station.gasId))
    .map(({ oilPriceList }) => ({ ...station, oilPriceList })));
}
