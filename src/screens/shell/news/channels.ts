export interface Channel {
  name: string;
  id: string;
}
export const channels: Channel[] = [
  { name: '汽车', id: '5572a108b3cdc86cf39001d3' },
  { name: '互联网', id: '5572a108b3cdc86cf39001d1' },
  { name: '国内', id: '5572a108b3cdc86cf39001cd' },
  { name: '国际', id: '5572a108b3cdc86cf39001ce' },
  { name: '社会', id: '5572a109b3cdc86cf39001da' },
  { name: '教育', id: '5572a108b3cdc86cf39001d7' },
];
/** Channels of the older news page, with 综合 added. */
export const olderChannels = channels.toSpliced(4, 0, { name: '综合', id: '5572a108b3cdc86cf39001d5' });
