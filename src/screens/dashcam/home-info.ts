import { appVersion } from '@/engine/device';
import { phone } from '@/engine/phone';
import { _getApi } from '@/widget/script/url';
import { userGuid } from '@/widget/script/user';

/**
 * Loads the dashcam banners, and driving restrictions and weather in a city. With a `token` also whether the login is
 * still valid.
 */
export const fetchDashcamHomeInfo = (cityName: string, token?: string) =>
  _getApi(
    'App/getIni',
    {
      cityName,
      version: appVersion,
      systemType: phone.systemType,
      userGuid: userGuid(),
      ...(token !== undefined && { token }),
    },
    { loader: false },
  );
