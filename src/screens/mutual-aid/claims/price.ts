/** The shop's list of work as markup: it comes with escaped brackets and blanks, and with colons that nobody shall see. */
export const priceMarkup = (list: string) => list.replaceAll('&lt;', '<').replaceAll('&gt;', '>').replace(/[:：]/g, '').replaceAll('&amp;nbsp;', ' ');
