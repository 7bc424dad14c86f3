import { nextTick, ref, shallowRef, watch } from 'vue';
import { appVersion, deviceId, locate } from '@/engine/device';
import { showToast } from '@/engine/dialogs';
import { sendEvent } from '@/engine/events';
import { phone, type Position } from '@/engine/phone';
import { store } from '@/engine/store';
import type { HomeIndexReply } from '../requests';
import { hasAcceptedTerms } from '../script/agreements';
import { useAutoRefresh } from '../script/auto-refresh';
import { chosenCity, forgetChosenCity, forgetCityAfterJourney } from '../script/chosen-city';
import { forgetPosition, getLastPosition, rememberPosition } from '../script/last-position';
import { _getApi, type RequestOptions, type UserApiReply } from '../script/url';
import { userGuid } from '../script/user';

/** Data of the start page; `loadHome` requests it. */
export function useHomeData() {
  const home = shallowRef<Partial<HomeIndexReply>>();
  /** The latest request failed and there is no older data. */
  const failed = ref(false);
  const cityName = ref(store.get('home_city') ?? '');
  function setCity(name: string) {
    cityName.value = name;
    store.set('home_city', name);
  }
  /** False once the offer for new users has ended. */
  const hasOffer = ref(true);
  let lastRequestId = 0;
  let shownRequestId = 0;

  let position: Position | undefined;
  watch(
    () => phone.permissions.location,
    allowed => {
      if (allowed !== false) return;
      // Also forget the position from earlier visits.
      forgetPosition();
      position = undefined;
    },
    { immediate: true },
  );
  const requestHome = (options: RequestOptions) =>
    _getApi(
      'App/index',
      {
        userGuid: userGuid(),
        systemType: phone.systemType,
        version: appVersion,
        deviceid: deviceId(),
        ...(chosenCity.value?.centre ?? position),
      },
      options,
    );
  const { loadVisibly, loadSilently } = useAutoRefresh(async () => {
    const requestId = ++lastRequestId;
    showReply(requestId, await loadSilently(() => requestHome({ loader: false })));
  });

  async function loadOnce(options: RequestOptions) {
    const requestId = ++lastRequestId;
    failed.value = false;
    const reply = await loadVisibly(() => requestHome(options));
    if (requestId === lastRequestId) failed.value = !home.value && reply?.status !== 200;
    showReply(requestId, reply);
  }

  /** Shows a reply, unless a newer one (with the position) is already there. */
  function showReply(requestId: number, reply?: UserApiReply<'App/index'>) {
    if (reply?.status !== 200 || requestId < shownRequestId) return;
    shownRequestId = requestId;
    home.value = reply;
    if (!chosenCity.value) {
      setCity(reply.city_name ?? cityName.value);
      // The mall lists the goods of the city where the map last found the user. A journey changes it.
      if (store.get('shop_city') && reply.city_name && position) store.set('shop_city', reply.city_name);
    }
    if (!reply.time_res) hasOffer.value = false;
    void nextTick(() => sendEvent('homeStands'));
  }

  /**
   * Loads the home at once, and again when the position is known. Without a position, the user is told to allow it if he
   * has pulled or `asksForPosition` is set.
   */
  async function loadHome({
    isPulled = false,
    asksForPosition = isPulled,
  }: { isPulled?: boolean; asksForPosition?: boolean } = {}) {
    if (isPulled) forgetChosenCity();
    const mayLocate = hasAcceptedTerms();
    position = mayLocate ? getLastPosition() : undefined;
    void loadOnce({ loader: isPulled });
    if (!mayLocate) return;
    const found = await locate();
    if (!found) return asksForPosition && showToast('请开启定位', 'middle', 500);
    position = found;
    rememberPosition(found);
    if (chosenCity.value) await forgetCityAfterJourney(found);
    // No loader: another page may be open by now.
    await loadOnce({ loader: false });
  }

  return { home, failed, cityName, setCity, hasOffer, loadHome };
}
