/** The services home, which the buttons of `launch-buttons.ts` fill. */
import type { UserService } from '@/widget/script/url';
import { type Handlers, refuse } from './handlers';
import { getServicesHomeBanners, getServicesHomeButtons } from './launch-buttons';
import { getVehicles } from './vehicles';
import { demoGuids, users } from './world';

/**
 * `App/init` finds the user by the guid in the request, and an unknown guid counts as level 0. The
 * other two rely on the logged-in user: `is_tip` is YES only for a user without vehicles who isn't
 * the merchant, and `Repair/is_tip_srb` refuses just the newcomer, while everyone else gets an
 * empty reply.
 */
export const servicesHomeHandlers = {
  // The first request has no token, only `userGuid`.
  'App/init': ({ cityName, userGuid }) => ({
    daoqi: 'NO',
    server_tel: '400-8816-968',
    city_name: cityName || '成都市',
    pro_name: '四川省',
    city_code: 510100,
    banner: { count: getServicesHomeBanners(userGuid).length, list: getServicesHomeBanners(userGuid) },
    member: { user_type: users.find(user => user.guid === userGuid)?.level ?? 0 },
    ser_btn: getServicesHomeButtons(userGuid),
  }),
  'App/jiyou_tip': (_, { user }) => ({
    is_tip: user && !getVehicles(user.guid).length && user.guid !== demoGuids.merchant ? 'YES' : 'NO',
  }),
  'Repair/is_tip_srb': (_, { user }) => (user?.guid === demoGuids.newcomer ? refuse('加入互助') : {}),
} satisfies Partial<Handlers<UserService>>;
