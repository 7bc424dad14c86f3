/** Rows by their group, in the order in which the groups first occur. */
export function grouped<Row extends { groupName: string }>(rows: Row[]) {
  const groups = new Map<string, Row[]>();
  for (const row of rows) groups.set(row.groupName, [...groups.get(row.groupName) ?? [], row]);
  return [...groups];
}
