import { store } from '@/engine/store';

/** The user's city, stored by the services list; until then Chengdu. */
export const getWashCity = () => ({
  code: store.get<string>('cityCode') ?? '510100',
  name: store.get<string>('cityName') ?? '成都市',
});
