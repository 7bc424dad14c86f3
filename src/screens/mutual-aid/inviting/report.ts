import type { SrbReportData } from './requests';

interface ReportPage { title: string; lines: string[]; picture: string }

/** 2026-12-08 becomes 2026年12月08日. */
const dayText = (date = '') => date.replace(/^(\d+)-(\d+)-(\d+).*$/, '$1年$2月$3日');
const LONGEST = 40;
const shorten = (text = '') => text.length > LONGEST ? `${text.slice(0, LONGEST)}...` : text;

/** The days behind the observation. */
const OBSERVED = 30;
export const protectedDays = ({ days }: Pick<SrbReportData, 'days'>) => Math.max(0, Number(days ?? 0) - OBSERVED);

/** What each page of the report says. Who never asked for aid has no worst day. */
export function reportPages(told: Partial<SrbReportData>): ReportPage[] {
  const first: ReportPage = {
    title: '因为信任和分享', picture: 'srb-car-front',
    lines: [`你在${dayText(told.join_time)}加入Sorbel`, '开启全新的用车新生活', `Sorbel的第${told.rank ?? ''}位小伙伴`, `今天是你的爱车被Sorbel守护的第${told.days ?? ''}天`, 'Sorbel团队正在悉心呵护你的每一次行程'],
  };
  const last: ReportPage = {
    title: `在加入Sorbel的${told.days ?? ''}天里`, picture: 'srb-car-corner',
    lines: [
      `你帮助了${told.help_num ?? ''}台车`, `平均每次互助支出${told.ave_money ?? ''}元`, '你和其他会员的慷慨互助', `为他们共节省了${told.total_economize_money ?? ''}元汽车维修费用`, '互联网时代互助的力量展现无遗',
      `Sorbel用户的年分摊金额约为${told.year_money ?? ''}元`, '（该金额根据真实数据测算得出）',
    ],
  };
  const history = { title: '你的互助申请历史', picture: 'srb-car-side' };
  if (told.is_danger === 'NO') return [first, { ...history, lines: ['加入至今', '你从未提交过任何申请', '老司机的身手', '在马路上果然不同凡响'] }, last];
  const parts = told.user_positon ?? '';
  return [
    first,
    {
      ...history,
      lines: [
        '加入至今', `你提交过${told.repair_num ?? ''}次互助申请`, `累计节省${told.economize_money ?? ''}元修理费`, '在你申请过的互助事件中', `${parts.split(',')[0]}是你的车辆擦挂高发部位`, `共${told.repair_num ?? ''}起`, '下次开车时要注意了哦',
      ],
    },
    {
      title: '最值得记录的一天', picture: 'srb-scratch',
      lines: [
        dayText(told.danger_time), '这是沮丧的一天', shorten(told.user_detail), `你的爱车${parts.replaceAll(',', '、')}部位受伤了`, `Sorbel团队${told.business_comname ?? ''}`, `在${told.repair_hours ?? ''}小时内将你的爱车修复到焕然一新`, '在Sorbel的守护下', '你再次体验到开新车的快感',
      ],
    },
    last,
  ];
}
