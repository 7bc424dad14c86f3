import type { UserProfile } from './requests';

declare module '@/engine/events' {
  interface Events {
    /** The user's data have changed. What is already known of the new ones shows at once. */
    infoSetSuccess: Partial<Pick<UserProfile, 'name' | 'sex' | 'tel'>>;
  }
}
