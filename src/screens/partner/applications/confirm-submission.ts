import { recoverLostReply } from '@/widget/script/reply';
import { _getApi } from '@/widget/script/url';
import { userGuid } from '@/widget/script/user';
import { type ApplicationKind, applicationKinds } from './requests';

/** Returns the server's reply. If it was lost, checks whether the list has an application with these photos. */
export const verifySubmissionIfLost = <Reply extends object>(
  kindId: ApplicationKind['id'],
  imgs: string,
  reply?: Reply,
) =>
  recoverLostReply(reply, '', async () => {
    const listResponse = await _getApi(
      applicationKinds.find(({ id }) => id === kindId)!.listPath,
      { user_guid: userGuid() },
      { loader: false, withoutReply: 'silent' },
    );
    return Boolean(listResponse?.list?.some(one => one.imgs === imgs));
  });
