import { expect, test } from 'vitest';
import { app } from './app';

test('a web page of another server has no part in the origin of the app and tells its address, and data stays as it is', async () => {
  const page = await app.request('/web/activity.html');
  expect(page.headers.get('Content-Security-Policy')).toMatch(/^sandbox (?!.*allow-same-origin)/);
  expect(page.headers.get('content-type')).toMatch('text/html');
  expect(await page.text()).toMatch(/<\/html>\s*<script>parent.postMessage/);
  const data = await app.request('/regions/1.json');
  expect(data.headers.get('Content-Security-Policy')).toBeNull();
  expect((await data.json() as object[]).length).toBeGreaterThan(30);
});
