/**
 * Numbers (from 1) of the list's pages that are on the screen or beside one that is, if all rows are about equally high.
 * `rowCounts` has the number of rows of each page.
 */
export function findPagesOnScreen(
  rowCounts: number[],
  { scrollTop, clientHeight, scrollHeight }: Pick<HTMLElement, 'scrollTop' | 'clientHeight' | 'scrollHeight'>,
) {
  const countRows = (pageCount: number) =>
    rowCounts.slice(0, Math.max(pageCount, 0)).reduce((sum, count) => sum + count, 0);
  const rowCount = countRows(rowCounts.length);
  return rowCounts
    .map((_, index) => index + 1)
    .filter(pageNumber => {
      const isAbove = countRows(pageNumber + 1) / rowCount < scrollTop / scrollHeight;
      const isBelow = countRows(pageNumber - 2) / rowCount > (scrollTop + clientHeight) / scrollHeight;
      return !isAbove && !isBelow;
    });
}
