/** A server's list as an object: 0, 1, 2 … and the count. */
interface NumberedRows<Row> {
  count: number;
  [index: number]: Row;
}

export const toRows = <Row>(numbered: NumberedRows<Row> | undefined) =>
  Array.from({ length: numbered?.count ?? 0 }, (_, index) => numbered![index]!).filter(Boolean);
