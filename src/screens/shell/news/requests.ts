import type { NewsArticle } from '@/widget/requests';

/** 0: success. For `checkCollection`: not a favourite. */
interface FavouriteResult {
  error_code: number;
}

declare module '@/widget/script/server-types' {
  interface UserService {
    'News/getNews'(sent: { channelid: string; page: number }): {
      page: number;
      showapi_res_body: { pagebean: { contentlist: NewsArticle[] } };
    };
    'News/checkCollection'(sent: { userguid: string; pro_guid: string }): FavouriteResult;
    'News/collectionNews'(sent: { userguid: string; data: string }): FavouriteResult;
    'News/delateCollection'(sent: { userguid: string; pro_guid: string }): FavouriteResult;
  }
}
