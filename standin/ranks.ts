/** What the ranks of the partner programme cost, in yuan. Warriors get theirs back. */
export const PARTNER_PRICE = '365';
export const DEPOSIT = '99';
/** What they add to the Mirelo体重, in g. */
export const PARTNER_GROWTH = 100;
export const WARRIOR_GROWTH = 50;
