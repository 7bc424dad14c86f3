import { askPartnerApp } from '../dialogs';

/** How a visit to a partner's app can end, and what the caller gets for each. */
export type Endings<Result> = Record<string, Result>;

/**
 * A browser can't open a partner's app. A screen in its place tells what the app was asked for,
 * and the person chooses how it ends. Going back is the last ending.
 */
export async function visitPartner<Result>(app: string, asked: string, endings: Endings<Result>) {
  const results = Object.values(endings);
  const chosen = await askPartnerApp(app, asked, Object.keys(endings));
  return results.at(chosen)!;
}
