/** Groups rows by `groupName`, in order of first occurrence. */
export function groupByName<Row extends { groupName: string }>(rows: Row[]) {
  const groups = new Map<string, Row[]>();
  for (const row of rows) groups.set(row.groupName, [...(groups.get(row.groupName) ?? []), row]);
  return [...groups];
}
