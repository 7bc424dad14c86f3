import { getCurrentScope, onScopeDispose, reactive } from 'vue';
import { subscribeTo } from '@/engine/events';
import { pauseSpinnersUntil } from '@/engine/wait-for-user';
import { hashPassword } from './password';
import { trackPaying } from './running-payments';
import { _showToast } from './tk';
import { _getApi, isRefused } from './url';
import { userGuid } from './user';

const DIGITS = 6;

/** Called with the password's hash once it is right. Return true to close the box, false for another try. */
type OnPassword = (pwd: string) => boolean | Promise<boolean>;

/** State of the payment password box, one per page; `PayPassword` shows it. */
export function usePayPassword() {
  const scope = getCurrentScope()!;
  const box = reactive({ isOpening: false, shown: false, amount: '' as number | string, isSet: true, digits: '' });
  trackPaying(() => box.shown);
  // Other passwords send this event too, but from the open box only the pay password can be set.
  onScopeDispose(
    subscribeTo('setSuccess', () => {
      box.isSet = true;
    }),
  );
  let onPassword: OnPassword | undefined;
  let resolveClosed = () => {};
  let isChecking = false;

  /**
   * Asks for the password before paying this amount from the wallet. Resolves once the box is closed and `handler` has
   * ended. `mayOpen` runs first, and `false` keeps the box closed. Requests that decide this belong there, not before the
   * call, as iPhones open the keyboard only right after the tap.
   */
  async function _showDom_pay(
    amount: number | string,
    handler: OnPassword,
    mayOpen: () => boolean | Promise<boolean> = () => true,
  ) {
    if (box.isOpening || box.shown || isChecking) return;
    box.isOpening = true;
    const reply =
      (await mayOpen()) &&
      (await _getApi('My/issetpwd', { user_guid: userGuid() }, { loader: false, withoutReply: 'alert' }));
    box.isOpening = false;
    if (!reply || !scope.active) return;
    onPassword = handler;
    // An error doesn't mean that no password is set.
    Object.assign(box, { shown: true, amount, isSet: reply.status === 200 || isRefused(reply), digits: '' });
    await pauseSpinnersUntil(
      new Promise<void>(resolve => {
        resolveClosed = resolve;
      }),
    );
  }
  function close_pay() {
    Object.assign(box, { shown: false, digits: '' });
    if (!isChecking) resolveClosed();
  }
  onScopeDispose(close_pay);

  async function enter(typed: string) {
    if (isChecking) return;
    box.digits = typed.replace(/\D/g, '').slice(0, DIGITS);
    if (box.digits.length < DIGITS) return;
    isChecking = true;
    let isFinished = false;
    try {
      const pwd = hashPassword(box.digits);
      const reply = await _getApi(
        'My/checkpaypwd',
        { user_guid: userGuid(), pwd },
        { loader: false, withoutReply: 'alert', changes: [] },
      );
      // If the user has closed the box, don't pay.
      if (reply?.status === 200) isFinished = box.shown && (await onPassword?.(pwd)) === true;
      else if (reply) _showToast(reply.msg);
    } finally {
      isChecking = false;
      box.digits = '';
      if (isFinished || !box.shown) close_pay();
    }
  }

  return { box, _showDom_pay, close_pay, enter };
}
export type PayPasswordBox = ReturnType<typeof usePayPassword>;
