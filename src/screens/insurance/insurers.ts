import { imgPath } from '@/widget/script/url';

/** Logo URL. The file is named after the insurer. */
export const getInsurerLogoUrl = (name: string) => `${imgPath}${name}.jpg`;

const DEFAULT_LIMIT = 5;
/** How many insurers may be asked at once: 5, or all of them if fewer than the server allows. */
export const getInsurerLimit = ({ count, num }: { count: number | string; num: number | string }) =>
  Number(count) < Number(num) ? Number(count) : DEFAULT_LIMIT;
