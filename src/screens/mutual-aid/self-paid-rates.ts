/** The member's part of the costs, by number of damages in a year. */
export const SELF_PAID_RATES = '首次0%，第二次30%，第三次50%，第四次及以上100%';
