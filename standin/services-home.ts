import type { UserService } from '@/widget/script/url';
import { type Handlers, refuse } from './answers';
import { homeBanners, homeButtons } from './launch-buttons';
import { vehiclesOf } from './vehicles';
import { demoGuids, users } from './world';

export const servicesHomeHandlers = {
  // The first request has no token, only `userGuid`.
  'App/init': ({ cityName, userGuid }) => ({
    daoqi: 'NO', server_tel: '400-8816-968', city_name: cityName || '成都市', pro_name: '四川省', city_code: 510100,
    banner: { count: homeBanners(userGuid).length, list: homeBanners(userGuid) }, member: { user_type: users.find(user => user.guid === userGuid)?.level ?? 0 }, ser_btn: homeButtons(userGuid),
  }),
  'App/jiyou_tip': (_, { user }) => ({ is_tip: user && !vehiclesOf(user.guid).length && user.guid !== demoGuids.merchant ? 'YES' : 'NO' }),
  'Repair/is_tip_srb': (_, { user }) => user?.guid === demoGuids.newcomer ? refuse('加入互助') : {},
} satisfies Partial<Handlers<UserService>>;
