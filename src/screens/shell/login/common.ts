import { type Ref, watch } from 'vue';
import { deviceId } from '@/engine/device';
import { showToast } from '@/engine/dialogs';
import type { usePage } from '@/engine/page';
import { phone } from '@/engine/phone';
import { store } from '@/engine/store';
import { hashPassword } from '@/widget/script/password';
import { settings } from '@/widget/script/settings';
import { openInWin } from '@/widget/script/win';
import type { ShareCodeLoginData } from './requests';

/** Fields that identify the phone in a login request. */
export const getDeviceFields = () => ({
  deviceId: deviceId(),
  systemType: phone.systemType,
  j_push_id: store.get('registrationId') ?? '',
});

export const preparePassword = (password: string) =>
  settings.plainPassword && password === settings.plainPassword ? password : hashPassword(password);

const LONG_TOAST_MS = 4000;
const NO_PASSWORD_STATUS = 202;

/** Shows the refusal. 202: no password is set yet. */
export const showPasswordRefusal = ({ status, msg }: { status: number; msg: string }) =>
  showToast(
    status === NO_PASSWORD_STATUS ? '抱歉！您未设置密码登录，请使用验证码登录后设置登录密码！' : msg,
    'middle',
    LONG_TOAST_MS,
  );

/**
 * The inviter's code that a user has entered together with a wrong SMS code, and his phone number. The page for the
 * inviter's code has closed since, and begins with it when he comes back.
 */
export const enteredInviter = { tel: '', code: '' };

export const openInviterCodePage = (data: Partial<ShareCodeLoginData>) =>
  openInWin({
    name: 'bindSharecode',
    page: 'login-sharecode',
    title: '填写邀请码',
    data: {
      type: 'code',
      tel: '',
      code: '',
      leaderShareCode: '',
      openId: '',
      j_push_id: getDeviceFields().j_push_id,
      ...data,
    },
  });

/** Empties the field after a Chinese character or a leading blank, since codes and passwords have none. */
export function clearOnInvalidInput(input: Ref<string>) {
  watch(
    input,
    typed => {
      if (/[^\u0000-\u00ff]/.test(typed) || typed === ' ') input.value = '';
    },
    { flush: 'post' },
  );
}

const MESSAGE_DELAY_MS = 500;
/** Time to read the login's message before the page closes. The button awaits it, so that a second tap does nothing. */
export const waitUntilRead = ({ pause }: Pick<ReturnType<typeof usePage>, 'pause'>) => pause(MESSAGE_DELAY_MS);
