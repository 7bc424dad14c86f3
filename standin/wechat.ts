import { Hono } from 'hono';

const openids: Record<string, string> = { known: 'wechat-owner', new: 'wechat-new' };

/** WeChat's API for logins. */
export const wechatServer = new Hono()
  .get('/sns/oauth2/access_token', c => {
    const openid = openids[c.req.query('code') ?? ''];
    return c.json(openid ? { access_token: `pass-${openid}`, openid } : { errcode: 40029, errmsg: 'invalid code' });
  })
  .get('/sns/userinfo', c => {
    const openid = c.req.query('openid');
    return c.json(
      c.req.query('access_token') === `pass-${openid}`
        ? { openid, headimgurl: `/picture/head/${openid}.png` }
        : { errcode: 40001, errmsg: 'invalid credential' },
    );
  });
