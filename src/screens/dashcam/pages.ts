/*
 * Maps the name of each dashcam page to a function that imports its component, so the component's
 * code loads when the function is called and not when the app starts. Code that opens a window
 * gives such a name, as `openInWin` does with `page: 'vtl-info-detail'`. Where a page declares a
 * `Param` type, `Page<...>` attaches it to the entry, so that the name and the parameter it needs
 * are known together. These type imports vanish when the code is compiled and load nothing.
 */
import type { Page } from '@/engine/windows';
import { requireLogin } from '@/widget/script/require-login';

/**
 * The object has no type annotation on purpose of its use: TypeScript then keeps the exact names
 * and each entry's own parameter type, which a general `Record<string, ...>` would lose. An entry
 * with `Page<...>` names its component twice, once for the type and once for the import; both
 * paths must point to the same file, or the parameter is checked against another page. Entries
 * without it state no parameter type. `etc-services` passes its import through `requireLogin`; the
 * import has already begun by then, because arguments are evaluated before the call.
 */
export const dashcam = {
  'vtl-index-frame': () => import('./home/vtl-index-frame.vue'),
  'vtl-gnlist': () => import('./home/vtl-gnlist.vue'),
  'vtl-index-application': () => import('./home/vtl-index-application.vue'),
  'vtl-shebei-fun': (): Page<import('./hub/vtl-shebei-fun.vue').Param> => import('./hub/vtl-shebei-fun.vue'),
  'vtl-wifi-link': (): Page<import('./hub/vtl-wifi-link.vue').Param> => import('./hub/vtl-wifi-link.vue'),
  'vtl-introduce': (): Page<import('./hub/vtl-introduce.vue').Param> => import('./hub/vtl-introduce.vue'),
  'vtl-introduce-left': (): Page<import('./hub/vtl-introduce-left.vue').Param> =>
    import('./hub/vtl-introduce-left.vue'),
  'vtl-introduce-right': (): Page<import('./hub/vtl-introduce-right.vue').Param> =>
    import('./hub/vtl-introduce-right.vue'),
  'vtl-recorder': (): Page<import('./live/vtl-recorder.vue').Param> => import('./live/vtl-recorder.vue'),
  // This name works like its neighbours: the key is what callers use to open the page, and the
  // path is the file. They are independent, so after renaming the file the path must follow, and
  // after renaming the key its callers must. It needs no quotes because it has no hyphen. Calling
  // the function again doesn't run the module a second time, since an imported module is kept
  // after its first successful load. Its entry has no `Page<...>`, so no parameter type is stated
  // for it here.
  dasdasdasdasd: () => import('./live/dasdasdasdasd.vue'),
  'vtl-recorder-setting': (): Page<import('./recorder/vtl-recorder-setting.vue').Param> =>
    import('./recorder/vtl-recorder-setting.vue'),
  'vtl-change-FM': (): Page<import('./recorder/vtl-change-FM.vue').Param> => import('./recorder/vtl-change-FM.vue'),
  'vtl-collision-sensitivity': (): Page<import('./recorder/vtl-collision-sensitivity.vue').Param> =>
    import('./recorder/vtl-collision-sensitivity.vue'),
  'vtl-change-sim': (): Page<import('./recorder/vtl-change-sim.vue').Param> => import('./recorder/vtl-change-sim.vue'),
  'vtl-album': (): Page<import('./album/vtl-album.vue').Param> => import('./album/vtl-album.vue'),
  'vtl-edit-video': (): Page<import('./album/vtl-edit-video.vue').Param> => import('./album/vtl-edit-video.vue'),
  'vtl-edit-photo': (): Page<import('./album/vtl-edit-photo.vue').Param> => import('./album/vtl-edit-photo.vue'),
  'vtl-photo-detail': (): Page<import('./album/vtl-photo-detail.vue').Param> => import('./album/vtl-photo-detail.vue'),
  'vtl-video-detail': (): Page<import('./album/vtl-video-detail.vue').Param> => import('./album/vtl-video-detail.vue'),
  'vtl-photo-list': (): Page<import('./album/vtl-photo-list.vue').Param> => import('./album/vtl-photo-list.vue'),
  'vtl-binding-device': (): Page<import('./binding/vtl-binding-device.vue').Param> =>
    import('./binding/vtl-binding-device.vue'),
  'vtl-bangding-success': (): Page<import('./binding/vtl-bangding-success.vue').Param> =>
    import('./binding/vtl-bangding-success.vue'),
  'vtl-emergency-contact1': (): Page<import('./safety/vtl-emergency-contact1.vue').Param> =>
    import('./safety/vtl-emergency-contact1.vue'),
  'vtl-emergency-contact': (): Page<import('./safety/vtl-emergency-contact.vue').Param> =>
    import('./safety/vtl-emergency-contact.vue'),
  'vtl-recent-parking-photos': (): Page<import('./safety/vtl-recent-parking-photos.vue').Param> =>
    import('./safety/vtl-recent-parking-photos.vue'),
  'vtl-electronic-fence-set': (): Page<import('./fence/vtl-electronic-fence-set.vue').Param> =>
    import('./fence/vtl-electronic-fence-set.vue'),
  'vtl-electronic-fence-set-frame': (): Page<import('./fence/vtl-electronic-fence-set-frame.vue').Param> =>
    import('./fence/vtl-electronic-fence-set-frame.vue'),
  'vtl-dttd': () => import('./fence/vtl-dttd.vue'),
  'vtl-run-track-list': (): Page<import('./tracks/vtl-run-track-list.vue').Param> =>
    import('./tracks/vtl-run-track-list.vue'),
  'vtl-run-track1': () => import('./tracks/vtl-run-track1.vue'),
  'vtl-run-track-detail': (): Page<import('./tracks/vtl-run-track-detail.vue').Param> =>
    import('./tracks/vtl-run-track-detail.vue'),
  'vtl-run-track-frame': (): Page<import('./tracks/vtl-run-track-frame.vue').Param> =>
    import('./tracks/vtl-run-track-frame.vue'),
  'vtl-vt-info-list': (): Page<import('./messages/vtl-vt-info-list.vue').Param> =>
    import('./messages/vtl-vt-info-list.vue'),
  'vtl-beyond-dzwl': (): Page<import('./messages/vtl-beyond-dzwl.vue').Param> =>
    import('./messages/vtl-beyond-dzwl.vue'),
  'vtl-beyond-dzwl-frame': (): Page<import('./messages/vtl-beyond-dzwl-frame.vue').Param> =>
    import('./messages/vtl-beyond-dzwl-frame.vue'),
  'vtl-info-detail': (): Page<import('./messages/vtl-info-detail.vue').Param> =>
    import('./messages/vtl-info-detail.vue'),
  'vtl-info-detail-camerachange': () => import('./messages/vtl-info-detail-camerachange.vue'),
  'vtl-message-video-detail': (): Page<import('./messages/vtl-message-video-detail.vue').Param> =>
    import('./messages/vtl-message-video-detail.vue'),
  'vtl-Recharge-shebei': () => import('./fee/vtl-Recharge-shebei.vue'),
  'vtl2-rechange-fw': () => import('./fee/vtl2-rechange-fw.vue'),
  'vtl-Recharge-success': (): Page<import('./fee/vtl-Recharge-success.vue').Param> =>
    import('./fee/vtl-Recharge-success.vue'),
  'vtl-etc': () => import('./etc/vtl-etc.vue'),
  'vtl-etc-consume-detail': (): Page<import('./etc/vtl-etc-consume-detail.vue').Param> =>
    import('./etc/vtl-etc-consume-detail.vue'),
  'vtl-etc-consume': (): Page<import('./etc/vtl-etc-consume.vue').Param> => import('./etc/vtl-etc-consume.vue'),
  'vtl-Activate-etc': () => import('./etc/vtl-Activate-etc.vue'),
  'etc-services': () => requireLogin(import('./etc/etc-services.vue')),
  'vtl-index-mlfws': (): Page<import('./tiles/vtl-index-mlfws.vue').Param> => import('./tiles/vtl-index-mlfws.vue'),
  'vtl-index-stopcar': () => import('./tiles/vtl-index-stopcar.vue'),
  'vtl-index-openbig': () => import('./tiles/vtl-index-openbig.vue'),
  'vtl-index-jrxx': () => import('./tiles/vtl-index-jrxx.vue'),
  'vtl-index-openbigwin': () => import('./tiles/vtl-index-openbigwin.vue'),
  'vtl-learn-more': () => import('./tiles/vtl-learn-more.vue'),
  'vtl-uplode-video': (): Page<import('./claim/vtl-uplode-video.vue').Param> => import('./claim/vtl-uplode-video.vue'),
  'vtl-my-love-car': (): Page<import('./cloud/vtl-my-love-car.vue').Param> => import('./cloud/vtl-my-love-car.vue'),
  'vtl-wifi-password': (): Page<import('./cloud/vtl-wifi-password.vue').Param> =>
    import('./cloud/vtl-wifi-password.vue'),
};
