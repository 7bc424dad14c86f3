import { reactive } from 'vue';
import { store } from '@/engine/store';
import { passwordDigest } from './password';
import { _showToast } from './tk';
import { _getApi } from './url';

const DIGITS = 6;

/** What runs once the password was right. It gets the password's digest and says whether all is done; otherwise the box stays for another try. */
export type Accepted = (pwd: string) => boolean | Promise<boolean>;

/** The box for the pay password, one for each open page. `PayPassword` shows it. */
export function usePayPassword() {
  const box = reactive({ shown: false, amount: '' as number | string, isSet: true, digits: '' });
  let accepted: Accepted | undefined;
  let checking = false;

  /** Asks for the password before this amount is paid from the wallet. */
  async function _showDom_pay(amount: number | string, then: Accepted) {
    const reply = await _getApi('', 'My/issetpwd', { user_guid: store.get('userGuid') ?? '' }, 'NO');
    if (!reply) return;
    accepted = then;
    Object.assign(box, { shown: true, amount, isSet: reply.status === 200, digits: '' });
  }
  const close_pay = () => { Object.assign(box, { shown: false, digits: '' }); };

  async function enter(typed: string) {
    const digits = typed.replace(/\D/g, '');
    box.digits = digits.slice(0, DIGITS);
    if (digits.length < DIGITS || checking) return;
    checking = true;
    try {
      const pwd = passwordDigest(box.digits);
      const reply = await _getApi('', 'My/checkpaypwd', { user_guid: store.get('userGuid') ?? '', pwd }, 'NO');
      if (reply?.status === 200 ? await accepted?.(pwd) : false) close_pay();
      else if (reply && reply.status !== 200) _showToast(reply.msg);
    } finally { checking = false; }
  }

  return { box, _showDom_pay, close_pay, enter };
}
export type PayPasswordBox = ReturnType<typeof usePayPassword>;
