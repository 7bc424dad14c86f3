/** What the ranks of the partner programme cost, in yuan. Warriors get theirs back. */
export const PARTNER_PRICE = '365';
export const DEPOSIT = '99';
