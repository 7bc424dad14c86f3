import type { NewsArticle } from '@/widget/requests';
import type { Collection } from '../requests';

/** The articles among what a user has collected. */
export const articlesIn = (collected: Collection[] = []) => collected.flatMap(({ collec_comment: kept }) => kept ? [JSON.parse(kept) as NewsArticle] : []);
