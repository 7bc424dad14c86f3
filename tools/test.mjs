/** Runs all CI steps, in parallel where possible, and prints the output of failed ones. */
import { spawn } from 'node:child_process';
import { readFileSync, rmSync } from 'node:fs';
import { findOrInstallBrowser } from './browser.mjs';

const startedAt = Date.now();
const print = line => process.stdout.write(`${line}\n`);

function runStep(name, command, env = {}) {
  const stepStartedAt = Date.now();
  return new Promise(resolve => {
    const child = spawn(command, { shell: true, env: { ...process.env, FORCE_COLOR: '0', ...env } });
    let output = '';
    for (const stream of [child.stdout, child.stderr])
      stream.on('data', data => {
        output += data;
      });
    child.on('close', code => {
      print(`${code ? 'FAILED' : 'ok    '} ${name} (${Math.round((Date.now() - stepStartedAt) / 1000)} s)`);
      if (code) print(output);
      resolve(code === 0);
    });
  });
}

const reports = { pages: 'node_modules/.cache/pages.json', journeys: 'node_modules/.cache/journeys.json' };
// Deletes old reports, so that skipped tests don't count.
for (const file of Object.values(reports)) rmSync(file, { force: true });
const runTests = (project, name) =>
  runStep(
    name,
    `npx vitest run --project ${project} --reporter=dot --reporter=json --outputFile.json=${reports[project]}`,
    { CHROMIUM: browser },
  );
function countResults(project) {
  try {
    const { numPassedTests, numFailedTests } = JSON.parse(readFileSync(reports[project], 'utf8'));
    return [numPassedTests, numFailedTests];
  } catch {
    return [0, 0];
  }
}

let browser;
let browserError = '';
try {
  browser = findOrInstallBrowser();
} catch ({ message }) {
  browserError = message;
}
const checks = await Promise.all([
  runStep('format', 'npx oxfmt --check'),
  runStep('types', 'npx vue-tsc --noEmit'),
  runStep('lint', 'npx eslint --max-warnings 0 --cache --cache-location node_modules/.cache/eslint .'),
  runStep('build', 'npx vite build').then(
    async built => built && !browserError && (await runTests('journeys', 'journeys in the browser')),
  ),
  runTests('pages', 'page tests'),
]);

const [pages, journeys] = [countResults('pages'), countResults('journeys')];
const failed = Math.max(pages[1] + journeys[1], checks.filter(ok => !ok).length);
if (browserError) print(`The journeys were not run. ${browserError}`);
print(`Took ${Math.round((Date.now() - startedAt) / 1000)} s.`);
print(`${pages[0] + journeys[0]} passed, ${failed} failed`);
process.exitCode = failed ? 1 : 0;
