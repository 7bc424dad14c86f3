import { type Ref, watch } from 'vue';
import { deviceId } from '@/engine/device';
import type { usePage } from '@/engine/page';
import { phone } from '@/engine/phone';
import { store } from '@/engine/store';
import { showToast } from '@/engine/dialogs';
import { passwordDigest } from '@/widget/script/password';
import { settings } from '@/widget/script/settings';
import { openInWin } from '@/widget/script/win';
import type { ShareCodeLoginData } from './requests';

/** How every login names the phone that it comes from. */
export const thisPhone = () => ({ deviceId: deviceId(), systemType: phone.systemType, j_push_id: store.get('registrationId') ?? '' });

export const passwordToSend = (password: string) => settings.plainPassword && password === settings.plainPassword ? password : passwordDigest(password);

const LONG_MS = 4000;
const NO_PASSWORD = 202;

/** A refused password may mean that there is none yet. */
export const tellPasswordRefused = ({ status, msg }: { status: number; msg: string }) =>
  showToast(status === NO_PASSWORD ? '抱歉！您未设置密码登录，请使用验证码登录后设置登录密码！' : msg, 'middle', LONG_MS);

export const openShareCode = (data: Partial<ShareCodeLoginData>) => openInWin({
  name: 'bindSharecode', page: 'login-sharecode', title: '填写邀请码',
  data: { type: 'code', tel: '', code: '', leaderShareCode: '', openId: '', j_push_id: thisPhone().j_push_id, ...data },
});

/** Codes and passwords have no Chinese characters, and don't begin with a blank: a field that gets some is emptied. */
export function checkWord(word: Ref<string>) {
  watch(word, typed => { if (/[^\u0000-\u00ff]/.test(typed) || typed === ' ') word.value = ''; }, { flush: 'post' });
}

const READ_MS = 500;
/** The login's message stays a moment before its window goes. Its button waits as long: a second tap would log in once more. */
export const untilRead = ({ pause }: Pick<ReturnType<typeof usePage>, 'pause'>) => pause(READ_MS);
