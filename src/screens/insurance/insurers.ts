import { imgPath } from '@/widget/script/url';

/** Insurers are known by their names, and so are their logos. */
export const insurerLogo = (name: string) => `${imgPath}${name}.jpg`;

const USUAL_LIMIT = 5;
/** How many insurers may be asked at once. What the server allows only counts where fewer quote. */
export const pickLimit = ({ count, num }: { count: number | string; num: number | string }) => Number(count) < Number(num) ? Number(count) : USUAL_LIMIT;
