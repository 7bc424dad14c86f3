import { closeWinsAbove } from '@/engine/windows';

/**
 * The tabs of a browser share the login. If the user of this one has logged out in another, the app starts again without
 * his pages, as it would still show that account while it acts for the next one.
 */
export function restartAfterLogoutInOtherTab() {
  addEventListener('storage', ({ key, oldValue }) => {
    if (key !== 'store/userGuid' || !oldValue || oldValue === '""') return;
    closeWinsAbove('root');
    location.reload();
  });
}
