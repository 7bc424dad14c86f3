import { sendEvent } from '@/engine/events';
import { usePage } from '@/engine/page';
import { getPageContext } from '@/engine/page-context';
import { store } from '@/engine/store';
import { setFrameRect } from '@/engine/windows';
import { HOME_FRAME } from '@/widget/script/dashcam';

/** Names of all dashcam frames that a home may hold. */
export const dashcamFrames = [
  HOME_FRAME,
  'vtl-index-jrxx',
  'vtl-index-mlfws',
  'vtl-index-application',
  'vtl-index-stopcar',
  'vtl-index-openbig',
];

const TILE = { width: 75, height: 30 };
/** Distance between the tiles: three of them and the small one at the right fit on the narrowest phone. */
const TILE_STEP_PX = 86;
const MERCHANT_DELAY_MS = 1500;
const SCROLL_DELAY_MS = 500;

/**
 * Opens the tiles on the map and the dashcam panel below it, again on `loadingvtl`. The panel can be pulled over the
 * map.
 */
export function openDashcamFrames({
  headerH,
  footerH,
  mapHeight,
  onMerchantFrames,
}: {
  headerH: number;
  footerH: number;
  mapHeight: number;
  /** Called once a merchant's frames should have loaded. */
  onMerchantFrames: () => void;
}) {
  const page = usePage();
  const { page: pane } = getPageContext();
  const rectBelowMap = { top: headerH + mapHeight, bottom: footerH };

  function openFrames() {
    const hasMerchant = Boolean(store.get('bus_guid'));
    for (const name of ['vtl-index-mlfws', 'vtl-index-stopcar', 'vtl-index-application', HOME_FRAME])
      page.closeFrame(name);
    const tiles = hasMerchant
      ? (['vtl-index-stopcar', 'vtl-index-application'] as const)
      : (['vtl-index-mlfws', 'vtl-index-stopcar', 'vtl-index-application'] as const);
    tiles.forEach((name, i) =>
      page.openFrame({
        name,
        page: name,
        isContent: true,
        background: 'transparent',
        rect: { left: 20 + i * TILE_STEP_PX, top: headerH + (hasMerchant ? 350 : 50), ...TILE },
        param: name === 'vtl-index-application' ? undefined : { status: '0' },
      }),
    );
    if (hasMerchant) page.after(MERCHANT_DELAY_MS, onMerchantFrames);
    page.openFrame({
      name: 'vtl-index-openbig',
      page: 'vtl-index-openbig',
      isContent: true,
      background: 'transparent',
      rect: { right: 10, top: headerH + 50, width: 30, height: 30 },
    });
    page.openFrame({ name: HOME_FRAME, page: HOME_FRAME, isContent: true, rect: rectBelowMap });
  }
  openFrames();
  page.listen('loadingvtl', () => {
    // The frames would cover another tab. The map's own tab restarts this page when it opens.
    if (pane?.shown) openFrames();
  });

  page.listen('changevtlindex', ({ status }) => {
    const coversMap = Number(status) === 0;
    setFrameRect(page.winName, HOME_FRAME, coversMap ? { top: headerH, bottom: footerH } : rectBelowMap);
    if (!coversMap) page.after(SCROLL_DELAY_MS, () => sendEvent('scrolltype'));
  });
}
