import { type User, users } from './world';

/** The new status of an invited user. */
type InviteeStatus = 'user' | 'member' | 'partner';
const listeners: ((inviter: User, newStatus: InviteeStatus, invitee: User) => void)[] = [];
/** Calls the listener when an invited user gets a new status. */
export const subscribeToInvitees = (listener: typeof listeners[number]) => { listeners.push(listener); };
export function announceInviteeStatus(invitee: User, newStatus: InviteeStatus) {
  const inviter = users.find(({ guid }) => guid === invitee.leader);
  if (inviter) listeners.forEach(listener => listener(inviter, newStatus, invitee));
}
