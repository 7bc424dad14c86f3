import { nextTick, ref, shallowRef, watch } from 'vue';
import { keepAsker } from '@/engine/asker';
import { appVersion, deviceId, locate } from '@/engine/device';
import { showToast } from '@/engine/dialogs';
import { sendEvent } from '@/engine/events';
import { permissionsTold, phone } from '@/engine/phone';
import { store } from '@/engine/store';
import type { HomeIndexReply } from '../requests';
import { useReading } from '../script/reading';
import { _getApi, type LoaderMode, type UserApiReply } from '../script/url';

/** What the home shows, and the request that brings it. */
export function useHomeData() {
  const home = shallowRef<Partial<HomeIndexReply>>();
  /** The latest question brought nothing, and there is nothing older to show. */
  const failed = ref(false);
  const cityName = ref('');
  function setCity(name: string) {
    cityName.value = name;
    store.set('home_city', name);
  }
  /** Once the offer for new users is over, it stays away. */
  const hasOffer = ref(true);
  let sent = 0, shown = 0;

  let place = {};
  watch(() => phone.permissions.location, allowed => {
    if (allowed !== false) return;
    // Nobody learns where the phone was at an earlier visit either.
    store.remove('lat');
    store.remove('lng');
    place = {};
  }, { immediate: true });
  const appIndex = (mode: LoaderMode) => _getApi('', 'App/index', {
    userGuid: store.get('userGuid') ?? '', systemType: phone.systemType, version: appVersion, deviceid: deviceId(), ...place,
  }, mode);
  const { read, look } = useReading(async () => {
    const order = ++sent;
    show(order, await look(() => appIndex('NO')));
  });

  async function ask(mode: LoaderMode) {
    const order = ++sent;
    failed.value = false;
    const reply = await read(() => appIndex(mode));
    if (order === sent) failed.value = !home.value && reply?.status !== 200;
    show(order, reply);
  }

  /** An answer that comes late never takes the place of a newer one, which knows the position. */
  function show(order: number, reply?: UserApiReply<'App/index'>) {
    if (reply?.status !== 200 || order < shown) return;
    shown = order;
    home.value = reply;
    setCity(reply.city_name ?? cityName.value);
    if (!reply.time_res) hasOffer.value = false;
    void nextTick(() => sendEvent('homeStands'));
  }

  /** Asks at once, and again with the position as soon as that is known. */
  async function appInit(mode: LoaderMode) {
    if (permissionsTold) await keepAsker(permissionsTold);
    const lat = store.get<number>('lat'), lng = store.get<number>('lng');
    place = lat === undefined ? {} : { lat, lng };
    void ask(mode);
    const found = await locate();
    if (!found) return showToast('请开启定位', 'middle', 500);
    place = found;
    store.set('lat', found.lat);
    store.set('lng', found.lng);
    // The home may be covered by now, and taps don't wait for it.
    await ask('NO');
  }

  return { home, failed, cityName, setCity, hasOffer, appInit };
}
