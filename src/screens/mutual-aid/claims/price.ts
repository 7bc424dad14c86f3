/** Makes the shop's price list valid HTML: unescapes brackets and spaces, removes colons. */
export const toPriceHtml = (list: string) =>
  list.replaceAll('&lt;', '<').replaceAll('&gt;', '>').replace(/[:：]/g, '').replaceAll('&amp;nbsp;', ' ');
