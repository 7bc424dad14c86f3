/*
 * Builds the contract as plain data: a heading, a preamble and titled sections of clauses. The
 * role picks between two wordings, one for the initiator and one for a shareholder, and the
 * remaining clauses are common to both. City, tier and number of shares go in as given, while the
 * percentage is worked out here and formatYuanInChinese writes out the amount.
 */
import Big from 'big.js';
import { parseDate } from '@/widget/script/dates';
import type { CityContractParam, CityRole } from '../city-shares/requests';
import { formatYuanInChinese } from './chinese-amount';
import type { ContractText } from './requests';

/**
 * getMonth counts from 0, hence the + 1. `years` is added to the printed year alone; month and day
 * stay those of `day`.
 */
const formatChineseDate = (day: Date, years = 0) =>
  `${day.getFullYear() + years}年${day.getMonth() + 1}月${day.getDate()}日`;

/** Text of the contract on city shares, valid for one year from `today`. */
export function createCityContract(
  role: CityRole,
  { num, city, citytype, zong_num, total }: CityContractParam,
  today: string,
): ContractText {
  const firstDay = parseDate(today);
  // A role other than 'initiator' gets the shareholder's wording throughout.
  const isInitiator = role === 'initiator';
  const roleTitle = isInitiator ? '城市发起人' : '城市股东';
  // The user's part of the city in percent: 3 of 60 shares give 5, and 1 of 60 gives 1.67. Without
  // a total the result is '0', because Big throws on a division by zero.
  const ratio = zong_num ? new Big(num).div(zong_num).times(100).round(2).toString() : '0';
  return {
    heading: isInitiator ? '城市发起人合作协议' : '城市经销商合作协议',
    preamble: `甲方是“Mirelo养车”应用的运营方。乙方自愿成为${city}的${roleTitle}，双方经平等协商，订立本协议。`,
    sections: [
      {
        title: `${roleTitle}的权益`,
        clauses: [
          `乙方出资人民币${formatYuanInChinese(total)}，认购${city}（${citytype}线城市）经销业务份额${num}份。`,
          `乙方按所持${num}份份额，享有${city}经销业务净收入的${ratio}%，每月结算一次，收益在应用内查询和提取。`,
          isInitiator
            ? '乙方是该城市唯一的发起人，负责组建本地经营团队，对城市股东的加入有建议权。'
            : '乙方有权查询本城市经销业务的收支，并可参加每季度的股东会议。',
        ],
      },
      { title: '经销权', clauses: [`乙方有权在${city}范围内销售甲方产品和服务，不得跨区域低价销售。`] },
      {
        title: '产品',
        clauses: [
          '包括智能行车记录仪、汽车养护用品、会员服务和甲方在应用内公布的其他产品。',
          '产品的规格和经销价以下单当日应用内公布的为准。',
        ],
      },
      {
        title: '双方的责任',
        clauses: [
          '甲方负责产品供应、平台运行、收益结算和培训；乙方负责本地推广和客户服务。',
          isInitiator
            ? '乙方应在协议生效后六十日内确定固定的服务场所，并指定专人与甲方对接。'
            : '乙方应配合城市发起人的工作，不得擅自以甲方名义签订合同。',
        ],
      },
      {
        title: '考核',
        clauses: [
          isInitiator
            ? '甲方每季度考核该城市的新增用户、服务质量和投诉处理。连续两个季度未达标的，双方应共同制定改进计划。'
            : '甲方每半年考核乙方的推广和服务情况，考核结果不影响乙方已取得的收益。',
        ],
      },
      {
        title: '发货与售后',
        clauses: [
          '甲方收到订单货款后三个工作日内发货，运费由甲方承担。',
          '产品自激活之日起保修一年；签收后七日内有质量问题的，包退包换。',
        ],
      },
      {
        title: '特别约定',
        clauses: [
          '份额不得质押；转让份额应提前三十日书面通知甲方，受让人应符合本协议的条件。',
          '甲方不承诺固定收益。乙方已了解经营风险，并以自有资金出资。',
        ],
      },
      {
        title: '违约责任',
        clauses: ['任何一方违约，应在收到通知后十日内改正；未改正的，对方可解除协议并要求赔偿实际损失。'],
      },
      {
        title: '合作期限',
        clauses: [
          `自${formatChineseDate(firstDay)}起至${formatChineseDate(firstDay, 1)}止。期满前三十日双方协商续约，同等条件下乙方优先。`,
        ],
      },
      { title: '争议的解决', clauses: ['双方发生争议应先协商；协商不成的，可向甲方所在地人民法院起诉。'] },
      {
        title: '其他',
        clauses: ['本协议以电子形式签订，自乙方签名并付款成功之日起生效。', '未尽事宜由双方另行书面约定。'],
      },
    ],
  };
}
