import { expect, test } from 'vitest';
import { setServerFailure } from '../standin/failure';
import { apiProxy } from './app';

test('an HTML page for a frame is sandboxed and reports its URL; data stays unchanged', async () => {
  const page = await apiProxy.request('/web/activity.html', { headers: { accept: 'text/html,*/*;q=0.8' } });
  expect(page.headers.get('Content-Security-Policy')).toMatch(/^sandbox (?!.*allow-same-origin)/);
  expect(page.headers.get('content-type')).toMatch('text/html');
  expect(await page.text()).toMatch(/<\/html>\s*<script>parent.postMessage/);
  expect(await (await apiProxy.request('/web/activity.html')).text()).toMatch(/<\/html>\s*$/);
  const data = await apiProxy.request('/regions/1.json');
  expect(data.headers.get('Content-Security-Policy')).toBeNull();
  expect(((await data.json()) as object[]).length).toBeGreaterThan(30);
});

test('if a web server does not respond, a frame gets an error page and a request an empty response', async () => {
  setServerFailure({ kind: 'silent' });
  const page = await apiProxy.request('/web/activity.html', { headers: { accept: 'text/html,*/*;q=0.8' } });
  expect(page.headers.get('Content-Security-Policy')).toMatch(/^sandbox (?!.*allow-same-origin)/);
  expect(await page.text()).toContain('页面打开失败');
  const data = await apiProxy.request('/web/activity.html', { headers: { accept: '*/*' } });
  expect([data.headers.has('x-silent'), await data.text()]).toEqual([true, '']);
});
