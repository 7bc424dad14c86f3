import { type User, users } from './world';

/** What somebody has just become, who has registered with a leader's code. */
type Step = 'user' | 'member' | 'partner';
const followers: ((leader: User, step: Step, recruit: User) => void)[] = [];
/** Hears of every step that somebody's recruits take. */
export const followRecruits = (follow: typeof followers[number]) => { followers.push(follow); };
export function tellLeader(recruit: User, step: Step) {
  const leader = users.find(({ guid }) => guid === recruit.leader);
  if (leader) followers.forEach(follow => follow(leader, step, recruit));
}
