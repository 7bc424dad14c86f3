import { store } from '@/engine/store';

/** Where the user is, as the services list found out; before that the company's home city. */
export const washCity = () => ({ code: store.get<string>('cityCode') ?? '510100', name: store.get<string>('cityName') ?? '成都市' });
