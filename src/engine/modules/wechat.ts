import { newId, request } from '../http';
import { inWeChat, phone, usersAreReal } from '../phone';
import { visitPartner } from './partner';

export const isWeChatInstalled = () => phone.wechat;

/** Settles with whether it could be opened. */
export const openWeChat = async () => isWeChatInstalled() && visitPartner('微信', '微信已打开', { 返回Mirelo养车: true });

/** Settles with 0, or with WeChat's error code. */
export async function launchMiniProgram({ path }: { userName: string; path: string }) {
  const NOT_INSTALLED = -3, CANCELLED = -2, FAILED = -1;
  return isWeChatInstalled() ? visitPartner('微信小程序', path, { 使用完毕: 0, 打开失败: FAILED, 取消: CANCELLED }) : NOT_INSTALLED;
}

/** The company's account at WeChat. The host writes it on the app's page. */
const account = document.documentElement.dataset.wechat;
/** Only its own browser tells who somebody is. At a desk the person says so. */
export const canLogIn = () => usersAreReal ? inWeChat && account !== undefined : isWeChatInstalled();

/** What was asked, kept while WeChat has the place of the app. */
const ASKED = 'wechat-login';
type Asker = 'login' | 'user-personal-info';
let told = '';
/** WeChat has just led back here, and `logIn` needs nobody's word any more. */
export const hasAllowed = () => told !== '';

/** Which page had asked, when this start is WeChat's way back. Others could make up an answer, but not the one to our question. */
export function wayBack() {
  const answer = new URLSearchParams(location.search);
  const { state, by } = JSON.parse(localStorage.getItem(ASKED) ?? '{}') as { state?: string; by?: Asker };
  if (!state || state !== answer.get('state')) return undefined;
  localStorage.removeItem(ASKED);
  history.replaceState(history.state, '', location.pathname);
  told = answer.get('code') ?? '';
  return by;
}

function askWeChat(by: Asker) {
  const state = newId().replaceAll('-', '');
  localStorage.setItem(ASKED, JSON.stringify({ state, by }));
  const asked = new URLSearchParams({ appid: account!, redirect_uri: `${location.origin}/`, response_type: 'code', scope: 'snsapi_userinfo', state });
  location.href = `https://open.weixin.qq.com/connect/oauth2/authorize?${asked}#wechat_redirect`;
}

export interface WeChatUser { openid: string; headimgurl: string }

/**
 * Who has allowed the login; nothing when it was refused, and `failed` when WeChat could not say who.
 * Real users leave the app for that: nothing comes now, and the page opens again once they are back.
 */
export async function logIn(by: Asker): Promise<WeChatUser | 'failed' | undefined> {
  if (usersAreReal && !told) return void askWeChat(by);
  const code = told || await visitPartner('微信', 'Mirelo养车申请使用您的头像和昵称', { 允许: 'known', 换一个新帐号并允许: 'new', 拒绝: '' });
  told = '';
  if (!code) return undefined;
  const { reply: pass } = await request<{ access_token: string; openid: string }>({
    url: '/wechat/sns/oauth2/access_token', method: 'GET', fields: { code, grant_type: 'authorization_code' },
  });
  if (!pass?.openid) return 'failed';
  const { access_token, openid } = pass;
  const { reply: user } = await request<WeChatUser>({ url: '/wechat/sns/userinfo', method: 'GET', fields: { access_token, openid } });
  return user?.openid ? user : 'failed';
}
