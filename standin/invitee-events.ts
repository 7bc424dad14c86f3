/** Tells the inviter's tasks, rewards and campaigns what an invited user has become. */
import { createListeners } from './listeners';
import { type User, users } from './world';

/** The new status of an invited user. */
type InviteeStatus = 'user' | 'member' | 'partner';
const statusChanges = createListeners<[inviter: User, newStatus: InviteeStatus, invitee: User]>();
/** Calls a listener when an invited user gets a new status. */
export const subscribeToInvitees = statusChanges.subscribe;
export function notifyInviteeListeners(invitee: User, newStatus: InviteeStatus) {
  const inviter = users.find(({ guid }) => guid === invitee.inviterGuid);
  if (inviter) statusChanges.notify(inviter, newStatus, invitee);
}
