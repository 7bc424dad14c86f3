import type { NewsArticle } from '@/widget/requests';
import type { Favourite } from '../requests';

/** The news articles among a user's favourites. */
export const parseArticles = (favourites: Favourite[] = []) =>
  favourites.flatMap(({ collec_comment: articleJson }) =>
    articleJson ? [JSON.parse(articleJson) as NewsArticle] : [],
  );
