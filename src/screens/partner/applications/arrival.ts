import { lookFirst } from '@/widget/script/answer';
import { _getApi } from '@/widget/script/url';
import { userGuid } from '@/widget/script/user';
import { type Kind, kinds } from './requests';

/** The answer to an application. When none came, its proofs tell whether it has arrived: no other has photos of these names. */
export const arrivalOf = <Reply extends object>(kind: Kind['id'], imgs: string, reply?: Reply) => lookFirst(reply, '', async () => {
  const records = await _getApi('', kinds.find(({ id }) => id === kind)!.list, { user_guid: userGuid() }, 'NO', { offline: 'YES' });
  return Boolean(records?.list?.some(one => one.imgs === imgs));
});
