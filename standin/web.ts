import { Hono } from 'hono';
import { html } from 'hono/html';

/** The company's web pages. Those that nobody has written yet name themselves. */
export const web = new Hono().get('*', c => c.html(html`<!doctype html>
<html lang="zh-CN"><meta charset="utf-8"><meta name="viewport" content="width=device-width, initial-scale=1">
<title>Mirelo养车</title>
<style>body { margin: 0; padding: 24px 20px; font: 15px/1.7 system-ui, sans-serif; color: #3d4659 } h1 { font-size: 18px; color: #1d2433 }</style>
<h1>Mirelo养车</h1>
<p>这是公司网站的页面 ${c.req.path.replace(/^\/web/, '')}。</p>
<p>接入正式网站后，这里显示网站上的内容。</p>
</html>`));
