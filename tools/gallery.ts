import { existsSync, mkdirSync, readFileSync, rmSync } from 'node:fs';
import { dirname } from 'node:path';
import { parseArgs } from 'node:util';
import { type Browser, chromium, type Page } from 'playwright-core';
import { build } from 'vite';
import { browserArgs, findOrInstallBrowser } from './browser.mjs';
import { startHost } from './serve';

/**
 * Takes a screenshot of every page, opened with its example, and puts them on sheets by part. `npm run gallery --
 * vehicles login --size 320x568`: only this part and this page, in another size.
 */
const {
  values: { size },
  positionals: wanted,
} = parseArgs({ allowPositionals: true, options: { size: { type: 'string', default: '390x844' } } });
const [width, height] = size.split('x').map(Number) as [number, number];
const PARALLEL_PAGES = 8;
/** How often a page that still moves is looked at again for weak texts. */
const CONTRAST_ATTEMPTS = 20;
const BUILT = 'node_modules/.cache/gallery';

/** Globals of `page.ts`. */
interface InPage {
  pagesByPart: Record<string, string[]>;
  findWeakTexts: (withTexts: string, withoutTexts: string) => Promise<string[]>;
}
interface Shot {
  part: string;
  page: string;
  file: string;
}
const complaints: string[] = [];

async function takeScreenshot(page: Page, { page: name, file }: Shot, address: string) {
  const addComplaint = (words: string) => complaints.push(`${name}: ${words}`);
  page.on('pageerror', error => addComplaint(error.message));
  page.on('console', message => {
    if (message.type() === 'error') addComplaint(message.text());
  });
  await page.goto(`${address}/tools/page.html#${encodeURIComponent(name)}`);
  // On a busy machine, `networkidle` may come before the page.
  await page.waitForFunction(() => [...document.querySelectorAll('.page-scroll')].at(-1)?.firstElementChild);
  await page.waitForLoadState('networkidle');
  await page.waitForFunction(
    () =>
      !document.querySelector('.dialog-progress, .come-enter-active, .screen-rests') &&
      [...document.querySelectorAll('.page-scroll')].at(-1)?.firstElementChild,
  );
  await page.waitForFunction(() =>
    [...document.images].every(({ complete, x, y }) => complete || x > innerWidth || y > innerHeight),
  );
  if (
    await page.evaluate(() =>
      [...document.querySelectorAll('.page-scroll')].some(scroller => scroller.scrollWidth > scroller.clientWidth + 1),
    )
  )
    addComplaint('wider than the screen');
  mkdirSync(dirname(file), { recursive: true });
  const takePicture = () => page.screenshot({ path: file, animations: 'disabled' });
  let weakTexts: string[] = [];
  for (let attempt = 0; attempt < CONTRAST_ATTEMPTS; attempt++) {
    const picture = await takePicture();
    const withoutTexts = await page.screenshot({
      style:
        '*, ::placeholder { -webkit-text-fill-color: transparent !important; transition: none !important; } svg text { fill: transparent !important; }',
      animations: 'disabled',
    });
    weakTexts = await page.evaluate(
      pictures => (globalThis as unknown as InPage).findWeakTexts(...pictures),
      [picture, withoutTexts].map(shot => shot.toString('base64')) as [string, string],
    );
    // Where the page has changed between its pictures, their difference isn't text.
    if (!weakTexts.length || picture.equals(await takePicture())) break;
  }
  for (const text of weakTexts) addComplaint(`too little contrast: ${text}`);
  await page.context().close();
}

/** Pages on a sheet, so that texts stay readable. */
const PAGES_PER_SHEET = 15;
const COLUMNS = 5;

async function putOnSheets(browser: Browser, part: string, shots: Shot[]) {
  const page = await browser.newPage({ viewport: { width: COLUMNS * 300, height: 900 } });
  for (let sheet = 0; sheet * PAGES_PER_SHEET < shots.length; sheet++) {
    const cells = shots
      .slice(sheet * PAGES_PER_SHEET, (sheet + 1) * PAGES_PER_SHEET)
      .map(
        ({ page: name, file }) =>
          `<figure><img src="data:image/png;base64,${readFileSync(file).toString('base64')}"><figcaption>${name}</figcaption></figure>`,
      );
    await page.setContent(`<style>body { margin: 8px; display: grid; grid-template-columns: repeat(${COLUMNS}, 1fr); gap: 10px; background: #cfd6e2; font: 14px sans-serif }
      figure { margin: 0 } img { width: 100% } figcaption { text-align: center }</style>${cells.join('')}`);
    await page.screenshot({ path: `gallery/${part}${sheet ? `-${sheet + 1}` : ''}.png`, fullPage: true });
  }
  await page.close();
}

await build({
  logLevel: 'warn',
  build: { outDir: BUILT, emptyOutDir: true, rollupOptions: { input: 'tools/page.html' } },
});
const { address, close } = await startHost(BUILT);
const browser = await chromium.launch({ executablePath: findOrInstallBrowser(), args: browserArgs });
/** A new browser context for each page, so that they share no storage. */
const newPhone = () =>
  browser.newContext({ viewport: { width, height }, deviceScaleFactor: 2, hasTouch: true, isMobile: true });

const first = await (await newPhone()).newPage();
await first.goto(`${address}/tools/page.html#index`);
await first.waitForFunction(() => 'pagesByPart' in globalThis);
const allPages = await first.evaluate(() => (globalThis as unknown as InPage).pagesByPart);
const shots = Object.entries(allPages).flatMap(([part, pages]) =>
  pages
    .filter(
      page => !wanted.length || wanted.includes(part) || wanted.includes(page) || wanted.includes(page.split(':')[0]!),
    )
    .map(page => ({ part, page, file: `gallery/${part}/${page.replaceAll(/[/:]/g, '-')}.png` })),
);
if (!wanted.length) rmSync('gallery', { recursive: true, force: true });

const remaining = [...shots];
await Promise.all(
  Array.from({ length: PARALLEL_PAGES }, async () => {
    for (let shot = remaining.shift(); shot; shot = remaining.shift()) {
      const { page } = shot;
      await takeScreenshot(await (await newPhone()).newPage(), shot, address).catch((error: Error) =>
        complaints.push(`${page}: ${error.message}`),
      );
    }
  }),
);
for (const part of new Set(shots.map(shot => shot.part)))
  await putOnSheets(
    browser,
    part,
    shots.filter(shot => shot.part === part && existsSync(shot.file)),
  );
await browser.close();
close();
process.stdout.write(`${shots.length} pages in gallery/\n${complaints.join('\n')}\n`);
process.exit(complaints.length ? 1 : 0);
