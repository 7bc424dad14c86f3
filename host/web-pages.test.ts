import { expect, test } from 'vitest';
import { failNow } from '../standin/failure';
import { app } from './app';

test('a web page of another server has no part in the origin of the app and tells its address, and data stays as it is, also where a server calls it a page', async () => {
  const page = await app.request('/web/activity.html', { headers: { accept: 'text/html,*/*;q=0.8' } });
  expect(page.headers.get('Content-Security-Policy')).toMatch(/^sandbox (?!.*allow-same-origin)/);
  expect(page.headers.get('content-type')).toMatch('text/html');
  expect(await page.text()).toMatch(/<\/html>\s*<script>parent.postMessage/);
  expect(await (await app.request('/web/activity.html')).text()).toMatch(/<\/html>\s*$/);
  const data = await app.request('/regions/1.json');
  expect(data.headers.get('Content-Security-Policy')).toBeNull();
  expect((await data.json() as object[]).length).toBeGreaterThan(30);
});

test('a web page whose server gives no answer says so and can be loaded again, and a request still hears of none', async () => {
  failNow({ kind: 'silent' });
  const page = await app.request('/web/activity.html', { headers: { accept: 'text/html,*/*;q=0.8' } });
  expect(page.headers.get('Content-Security-Policy')).toMatch(/^sandbox (?!.*allow-same-origin)/);
  expect(await page.text()).toContain('页面没有打开');
  const data = await app.request('/web/activity.html', { headers: { accept: '*/*' } });
  expect([data.headers.has('x-silent'), await data.text()]).toEqual([true, '']);
});
