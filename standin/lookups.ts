/** Small look-ups, such as driving bans and the points of a driving licence. */
import type { UserService } from '@/widget/script/url';
import type { Handlers } from './handlers';
import { getMoreServiceGroups } from './launch-buttons';
import { hashByte } from './md5';

/** Cities with driving bans by the plate's last digit (限行). */
const restrictedCities: Record<string, { code: string; area: string }> = {
  成都: { code: '510100', area: '绕城高速G4201以内所有道路（不含G4201）' },
  北京: { code: '110000', area: '五环路以内道路（不含五环路）' },
};
const restrictedDigits = ['1和6', '2和7', '3和8', '4和9', '5和0'];
const weekdays = '日一二三四五六';

/** Form of the licence numbers that exist. */
const LICENCE_PATTERN = /\d{17}[\dX]$/i;

export const lookupHandlers = {
  'Jisu/cityQuery': ({ city, date }) => {
    const rule = restrictedCities[city];
    if (!rule) return { status: 201 };
    const day = new Date(date).getDay();
    const isWeekend = day === 0 || day === 6;
    return {
      status: 0,
      result: {
        time: ['7:30-20:00'],
        number: isWeekend ? '不限行' : restrictedDigits[day - 1]!,
        area: rule.area,
        city: rule.code,
        cityname: city,
        date,
        week: `星期${weekdays[day]}`,
        summary: '本市及外地籍汽车按车牌最后一位阿拉伯数字限行，法定节假日和周末不限行。',
        numberrule: '车牌尾号为英文字母的，以最后一位阿拉伯数字为准。',
      },
    };
  },
  'Jisu/licenceQuery': ({ licensenumber, licenseid }) => {
    if (!LICENCE_PATTERN.test(licensenumber)) return { status: 202 };
    const score = (hashByte(licensenumber) % 4) * 3;
    return {
      status: 0,
      result: {
        score: String(score),
        licensenumber,
        licenseid,
        type: 'C1',
        startdate: '2014-06-18',
        initialdate: '2030-06-18',
      },
    };
  },
  'App/moreServe': ({ userGuid }) => {
    const groups = getMoreServiceGroups(userGuid);
    return { count: groups.length, moreser_btn: groups };
  },
} satisfies Partial<Handlers<UserService>>;
