import { spawn } from 'node:child_process';
import { readFileSync, rmSync } from 'node:fs';
import { needBrowser } from './browser.mjs';

/** Runs all CI steps, in parallel where possible, and prints the output of failed ones. */
const started = Date.now();
const say = line => process.stdout.write(`${line}\n`);

function step(name, command, env = {}) {
  const from = Date.now();
  return new Promise(resolve => {
    const child = spawn(command, { shell: true, env: { ...process.env, FORCE_COLOR: '0', ...env } });
    let printed = '';
    for (const stream of [child.stdout, child.stderr]) stream.on('data', data => { printed += data; });
    child.on('close', code => {
      say(`${code ? 'FAILED' : 'ok    '} ${name} (${Math.round((Date.now() - from) / 1000)} s)`);
      if (code) say(printed);
      resolve(code === 0);
    });
  });
}

const reports = { pages: 'node_modules/.cache/pages.json', journeys: 'node_modules/.cache/journeys.json' };
// Deletes old reports, so that skipped tests don't count.
for (const file of Object.values(reports)) rmSync(file, { force: true });
const run = (project, name) => step(name, `npx vitest run --project ${project} --reporter=dot --reporter=json --outputFile.json=${reports[project]}`, { CHROMIUM: browser });
function count(project) {
  try {
    const { numPassedTests, numFailedTests } = JSON.parse(readFileSync(reports[project], 'utf8'));
    return [numPassedTests, numFailedTests];
  } catch { return [0, 0]; }
}

let browser, lack = '';
try { browser = needBrowser(); } catch ({ message }) { lack = message; }
const checks = await Promise.all([
  step('types', 'npx vue-tsc --noEmit'),
  step('lint', 'npx eslint --max-warnings 0 --cache --cache-location node_modules/.cache/eslint .'),
  step('build', 'npx vite build').then(async built => built && !lack && await run('journeys', 'journeys in the browser')),
  run('pages', 'page tests'),
]);

const [pages, journeys] = [count('pages'), count('journeys')];
const failed = Math.max(pages[1] + journeys[1], checks.filter(ok => !ok).length);
if (lack) say(`The journeys were not run. ${lack}`);
say(`Took ${Math.round((Date.now() - started) / 1000)} s.`);
say(`${pages[0] + journeys[0]} passed, ${failed} failed`);
process.exitCode = failed ? 1 : 0;
