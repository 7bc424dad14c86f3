import type { NewsArticle } from '@/widget/requests';

/** 0 says that it went well, or that the article is not collected. */
interface Collected { error_code: number }

declare module '@/widget/script/url' {
  interface UserService {
    'News/getNews'(sent: { channelid: string; page: number }): { page: number; showapi_res_body: { pagebean: { contentlist: NewsArticle[] } } };
    'News/checkCollection'(sent: { userguid: string; pro_guid: string }): Collected;
    'News/collectionNews'(sent: { userguid: string; data: string }): Collected;
    'News/delateCollection'(sent: { userguid: string; pro_guid: string }): Collected;
  }
}
