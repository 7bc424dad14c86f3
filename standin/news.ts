import type { NewsArticle } from '@/widget/requests';
import type { UserService } from '@/widget/script/url';
import { type Handlers, refuse } from './handlers';
import { getTimeText } from './times';
import { createResettableRows } from './world';

const headlines = [
  '冬季用车指南：气温骤降，这些保养项目别忽略',
  '新能源汽车下乡，充电桩覆盖更多县城',
  '成都新增三条智慧停车示范路段',
  '轮胎多久该换一次？看这三个地方就够了',
  '高速服务区推出免费热水和车辆安检',
  '电子驾照全国通用，违法处理线上就能办',
  '雨刮器异响怎么办？老师傅教你三招',
  '城市快速路限速调整，导航已同步更新',
  '二手车交易再提速，异地过户一天办结',
  '儿童安全座椅选购：看懂标签再下单',
  '长途自驾前，先检查这八个地方',
  '机油标号怎么选，说明书里都写着',
];
const PAGE_SIZE = 8;
const PAGE_COUNT = 3;
const publishedTimes = Array.from({ length: PAGE_COUNT * PAGE_SIZE }, (_, index) => getTimeText(index / 4));

function createArticle(channel: string, index: number): NewsArticle {
  const title = headlines[(index + Number.parseInt(channel.slice(-2), 16)) % headlines.length]!;
  const picture = { url: `/picture/photo/news-${channel.slice(-2)}-${index}.png` };
  return {
    id: `${channel}-${index}`,
    title,
    source: ['车友日报', '城市交通报', '米洛资讯'][index % 3]!,
    pubDate: publishedTimes[index]!,
    havePic: index % 7 !== 5,
    imageurls: [picture],
    allList: [
      `${title}。记者从有关部门了解到，相关安排已经陆续落地，车主可以在线上查询办理进度。`,
      picture,
      '业内人士提醒，出行前请检查胎压、灯光和刹车，保持安全车距，遇到恶劣天气减速慢行。',
      '更多服务可以在就近的合作门店咨询。',
    ],
    link: `https://news.mirelo.example/${channel}/${index}`,
  };
}

const collectedArticles = createResettableRows<{ user: string; id: string; data: string }>(() => []);
export const getFavouriteArticles = (userGuid?: string) =>
  collectedArticles.filter(row => row.user === userGuid).map(({ data }) => ({ collec_comment: data, sell_price: '' }));
const findIndex = (userGuid: string | undefined, id: string) =>
  collectedArticles.findIndex(row => row.user === userGuid && row.id === id);

export const newsHandlers = {
  'News/getNews': ({ channelid, page }) => {
    const number = Number(page);
    const contentlist =
      number > PAGE_COUNT
        ? []
        : Array.from({ length: PAGE_SIZE }, (_, i) => createArticle(channelid, (number - 1) * PAGE_SIZE + i));
    return { page: number, showapi_res_body: { pagebean: { contentlist } } };
  },
  'News/checkCollection': ({ pro_guid }, { user }) => ({ error_code: findIndex(user?.guid, pro_guid) < 0 ? 0 : 1 }),
  'News/collectionNews': ({ data }, { user }) => {
    if (!user) return refuse('请先登录');
    collectedArticles.push({ user: user.guid, id: (JSON.parse(data) as NewsArticle).id, data });
    return { error_code: 0, msg: '收藏成功' };
  },
  'News/delateCollection': ({ pro_guid }, { user }) => {
    const foundIndex = findIndex(user?.guid, pro_guid);
    if (foundIndex < 0) return refuse('没有收藏过');
    collectedArticles.splice(foundIndex, 1);
    return { error_code: 0, msg: '已取消收藏' };
  },
} satisfies Partial<Handlers<UserService>>;
