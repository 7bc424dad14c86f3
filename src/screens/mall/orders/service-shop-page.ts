import { locate } from '@/engine/device';
import { lookUpAddress, calculateDistance } from '@/engine/modules/map/places';
import type { usePage } from '@/engine/page';
import type { RepairShopRecord } from '@/widget/requests';
import { withLoader } from '@/widget/script/tk';
import { _getApi } from '@/widget/script/url';
import { openInWin } from '@/widget/script/win';

const METRES_PER_KM = 1000;

/** Opens the page of the shop that installs an order's goods, with the distance if the user's position is known. */
export async function openServiceShop({ runTask }: Pick<ReturnType<typeof usePage>, 'runTask'>, business_id: string) {
  const info = (await _getApi('My/wbInfo', { business_id }))?.info;
  if (!info) return;
  const { parentcode: area, ...shop } = info;
  const shopPosition = { lat: Number(info.lat), lng: Number(info.lon) };
  const [userPosition, address] = await withLoader(() =>
    runTask(() => Promise.all([locate(), lookUpAddress(shopPosition)])),
  );
  const record: RepairShopRecord & { tel: string } = {
    ...shop,
    area,
    province: address?.province ?? '',
    is_holder: 'NO',
    startlon: userPosition?.lng,
    startlat: userPosition?.lat,
    distance: userPosition
      ? `${(Math.floor((calculateDistance(userPosition, shopPosition) / METRES_PER_KM) * 100) / 100).toFixed(2)}km`
      : '',
  };
  openInWin({ name: 'business-detail', page: 'business-detail', title: '门店详情', data: record });
}
