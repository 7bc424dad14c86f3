import type { UserProfile } from './requests';

declare module '@/engine/events' {
  interface Events {
    /** The profile has changed. Carries the new values that are known already. */
    infoSetSuccess: Partial<Pick<UserProfile, 'name' | 'sex' | 'tel'>>;
  }
}
