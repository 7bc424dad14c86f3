import { mkdirSync, mkdtempSync, readdirSync, rmSync, utimesSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { build } from 'vite';
import { afterAll, expect, test } from 'vitest';
import { keepOldFiles, isOfThisBuild } from './old-files';

const root = mkdtempSync(join(tmpdir(), 'old-files-'));
afterAll(() => rmSync(root, { recursive: true }));

test('old built files stay for a month after a new build, but are not cached for offline use', async () => {
  const assets = join(root, 'dist/assets');
  async function buildWith(text: string) {
    const before = new Set(text === 'first' ? [] : readdirSync(assets));
    writeFileSync(join(root, 'index.html'), '<script type="module" src="./main.js"></script>');
    writeFileSync(join(root, 'main.js'), `document.title = '${text}';`);
    await build({
      root,
      configFile: false,
      logLevel: 'silent',
      plugins: [keepOldFiles],
      build: { emptyOutDir: false },
    });
    const [name] = readdirSync(assets).filter(file => !before.has(file));
    rmSync(join(root, 'public/former.svg'), { force: true });
    writeFileSync(join(root, 'dist/service-worker.js'), `["assets/${name}"]`);
    return name!;
  }
  const grow40Days = (name: string) => utimesSync(join(assets, name), new Date(), Date.now() / 1000 - 40 * 24 * 3600);

  mkdirSync(join(root, 'public'));
  for (const name of ['logo.svg', 'former.svg']) writeFileSync(join(root, 'public', name), '<svg/>');
  const first = await buildWith('first');
  grow40Days(first);
  const second = await buildWith('second');
  expect(readdirSync(assets).sort()).toEqual([first, second].sort());
  grow40Days(first);
  const third = await buildWith('third');
  expect(readdirSync(assets).sort()).toEqual([second, third].sort());
  expect(
    ['index.html', 'logo.svg', `assets/${third}`, 'former.svg', 'assets/of-an-earlier-build.js'].map(url =>
      isOfThisBuild({ url }),
    ),
  ).toEqual([true, true, true, false, false]);
});
