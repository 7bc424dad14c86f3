import { execFileSync } from 'node:child_process';
import { accessSync, constants, existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';

const names = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'chrome', 'microsoft-edge'];
const possiblePaths = [
  ...(process.env.PATH ?? '').split(delimiter).flatMap(folder => names.map(name => join(folder, name))),
  '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
  '/Applications/Chromium.app/Contents/MacOS/Chromium',
  '/Applications/Microsoft Edge.app/Contents/MacOS/Microsoft Edge',
  'C:\\Program Files\\Google\\Chrome\\Application\\chrome.exe',
  'C:\\Program Files (x86)\\Microsoft\\Edge\\Application\\msedge.exe',
];
const isExecutable = file => {
  try {
    accessSync(file, constants.X_OK);
    return true;
  } catch {
    return false;
  }
};

/** Path of a browser, if there is one: from the variable CHROMIUM, on PATH or in the usual places. */
const findBrowser = () => process.env.CHROMIUM || possiblePaths.find(isExecutable);

/** Path of a browser, which is installed if there is none and no password is needed. Throws if that fails. */
export function findOrInstallBrowser() {
  const existing = findBrowser();
  if (existing) return existing;
  if (existsSync('/etc/debian_version')) {
    const sudo = process.getuid?.() === 0 ? [] : ['sudo', '-n'];
    const runApt = (...words) => {
      const [program, ...args] = [...sudo, 'apt-get', ...words];
      execFileSync(program, args, { stdio: 'ignore', env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' } });
    };
    try {
      runApt('update');
      runApt('install', '-y', 'chromium', 'fonts-noto-cjk');
    } catch {
      /* See below. */
    }
  }
  const installed = findBrowser();
  if (!installed)
    throw new Error('No browser found. Install Chrome, Chromium or Edge, or set CHROMIUM to the path of its program.');
  return installed;
}

/** Stops background requests, which fail again and again in a closed network. */
export const browserArgs = [
  '--disable-background-networking',
  '--disable-component-update',
  '--disable-sync',
  '--no-first-run',
];
