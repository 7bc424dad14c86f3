import { onScopeDispose, reactive } from 'vue';
import { listenTo } from '@/engine/events';
import { store } from '@/engine/store';
import { passwordDigest } from './password';
import { noteAsPaying } from './paying';
import { _showToast } from './tk';
import { _getApi, isRefused } from './url';

const DIGITS = 6;

/** What runs once the password was right. It gets the password's digest and says whether all is done; otherwise the box stays for another try. */
export type Accepted = (pwd: string) => boolean | Promise<boolean>;

/** The box for the pay password, one for each open page. `PayPassword` shows it. */
export function usePayPassword() {
  const box = reactive({ shown: false, amount: '' as number | string, isSet: true, digits: '' });
  noteAsPaying(() => box.shown);
  // While the box is open, this can only be the pay password.
  onScopeDispose(listenTo('setSuccess', () => { box.isSet = true; }));
  let accepted: Accepted | undefined;
  let settle = () => {};
  let asking = false;
  let checking = false;

  /** Asks for the password before this amount is paid from the wallet. Settles once the box has closed and nothing runs any more. */
  async function _showDom_pay(amount: number | string, then: Accepted) {
    if (asking || box.shown || checking) return;
    asking = true;
    const reply = await _getApi('', 'My/issetpwd', { user_guid: store.get('userGuid') ?? '' }, 'NO', { offline: 'NO' });
    asking = false;
    if (!reply) return;
    accepted = then;
    // A server in trouble hasn't said that there is none.
    Object.assign(box, { shown: true, amount, isSet: reply.status === 200 || isRefused(reply), digits: '' });
    await new Promise<void>(closed => { settle = closed; });
  }
  function close_pay() {
    Object.assign(box, { shown: false, digits: '' });
    if (!checking) settle();
  }
  onScopeDispose(close_pay);

  async function enter(typed: string) {
    if (checking) return;
    box.digits = typed.replace(/\D/g, '').slice(0, DIGITS);
    if (box.digits.length < DIGITS) return;
    checking = true;
    let done = false;
    try {
      const pwd = passwordDigest(box.digits);
      const reply = await _getApi('', 'My/checkpaypwd', { user_guid: store.get('userGuid') ?? '', pwd }, 'NO', { offline: 'NO' });
      // Whoever has closed the box meanwhile doesn't want to pay.
      if (reply?.status === 200) done = box.shown && await accepted?.(pwd) === true;
      else if (reply) _showToast(reply.msg);
    } finally {
      checking = false;
      box.digits = '';
      if (done || !box.shown) close_pay();
    }
  }

  return { box, _showDom_pay, close_pay, enter };
}
export type PayPasswordBox = ReturnType<typeof usePayPassword>;
