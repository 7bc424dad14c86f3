import type { SrbReportData } from './requests';

interface ReportPage {
  title: string;
  lines: string[];
  picture: string;
}

/** 2026-12-08 becomes 2026年12月08日. */
const formatDay = (date = '') => date.replace(/^(\d+)-(\d+)-(\d+).*$/, '$1年$2月$3日');
const MAX_LENGTH = 40;
const shorten = (text = '') => (text.length > MAX_LENGTH ? `${text.slice(0, MAX_LENGTH)}...` : text);

const OBSERVATION_DAYS = 30;
export const countProtectedDays = ({ days }: Pick<SrbReportData, 'days'>) =>
  Math.max(0, Number(days ?? 0) - OBSERVATION_DAYS);

/** The pages of a member's report. 最值得记录的一天 is only for members with a claim. */
export function createReportPages(report: Partial<SrbReportData>): ReportPage[] {
  const first: ReportPage = {
    title: '因为信任和分享',
    picture: 'srb-car-front',
    lines: [
      `你在${formatDay(report.join_time)}加入Sorbel`,
      '开启全新的用车新生活',
      `Sorbel的第${report.rank ?? ''}位小伙伴`,
      `今天是你的爱车被Sorbel守护的第${report.days ?? ''}天`,
      'Sorbel团队正在悉心呵护你的每一次行程',
    ],
  };
  const last: ReportPage = {
    title: `在加入Sorbel的${report.days ?? ''}天里`,
    picture: 'srb-car-corner',
    lines: [
      `你帮助了${report.help_num ?? ''}台车`,
      `平均每次互助支出${report.ave_money ?? ''}元`,
      '你和其他会员的慷慨互助',
      `为他们共节省了${report.total_economize_money ?? ''}元汽车维修费用`,
      '互联网时代互助的力量展现无遗',
      `Sorbel用户的年分摊金额约为${report.year_money ?? ''}元`,
      '（该金额根据真实数据测算得出）',
    ],
  };
  const history = { title: '你的互助申请历史', picture: 'srb-car-side' };
  if (report.is_danger === 'NO')
    return [
      first,
      { ...history, lines: ['加入至今', '你从未提交过任何申请', '老司机的身手', '在马路上果然不同凡响'] },
      last,
    ];
  const parts = report.user_positon ?? '';
  return [
    first,
    {
      ...history,
      lines: [
        '加入至今',
        `你提交过${report.repair_num ?? ''}次互助申请`,
        `累计节省${report.economize_money ?? ''}元修理费`,
        '在你申请过的互助事件中',
        `${parts.split(',')[0]}是你的车辆擦挂高发部位`,
        `共${report.repair_num ?? ''}起`,
        '下次开车时要注意了哦',
      ],
    },
    {
      title: '最值得记录的一天',
      picture: 'srb-scratch',
      lines: [
        formatDay(report.danger_time),
        '这是沮丧的一天',
        shorten(report.user_detail),
        `你的爱车${parts.replaceAll(',', '、')}部位受伤了`,
        `Sorbel团队${report.business_comname ?? ''}`,
        `在${report.repair_hours ?? ''}小时内将你的爱车修复到焕然一新`,
        '在Sorbel的守护下',
        '你再次体验到开新车的快感',
      ],
    },
    last,
  ];
}
