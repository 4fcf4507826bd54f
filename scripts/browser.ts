import { spawnSync } from 'node:child_process';
import { accessSync, constants, existsSync } from 'node:fs';
import { delimiter, dirname, join } from 'node:path';
import { type Browser, type BrowserContext, type BrowserContextOptions, chromium } from 'playwright-core';

/** Chromium without a window around its pages. Drawing that window costs a quarter of the tests' time, and nobody sees it. */
const WINDOWLESS = 'chromium-headless-shell';
const NAMES = [WINDOWLESS, 'chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'chrome', 'msedge'];
const APPLICATIONS = [
  '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
  '/Applications/Chromium.app/Contents/MacOS/Chromium',
  'C:\\Program Files\\Google\\Chrome\\Application\\chrome.exe',
  'C:\\Program Files (x86)\\Microsoft\\Edge\\Application\\msedge.exe',
];

/** A Chromium from the setting CHROMIUM, from the PATH or from Playwright's own folder; undefined when there is none. */
function findBrowser(): string | undefined {
  const chosen = process.env.CHROMIUM;
  if (chosen) {
    if (!existsSync(chosen)) throw new Error(`CHROMIUM names a file that does not exist: ${chosen}`);
    return chosen;
  }
  const ending = process.platform === 'win32' ? '.exe' : '';
  const onPath = (process.env.PATH ?? '')
    .split(delimiter)
    .flatMap((folder) => NAMES.map((name) => join(folder, name + ending)));
  return [...onPath, ...APPLICATIONS, chromium.executablePath()].find(isProgram);
}

function isProgram(file: string) {
  try {
    accessSync(file, constants.X_OK);
    return true;
  } catch {
    return false;
  }
}

/** Installs a browser and the fonts that the pages need, where they are missing. */
export function ensureBrowser(): string {
  const packages = [
    ...(findBrowser() ? [] : [WINDOWLESS]),
    // Without these a Linux machine draws empty boxes for letters and emoji, and texts get other widths.
    ...(hasFont('Liberation Sans') ? [] : ['fontconfig', 'fonts-liberation']),
    ...(hasFont('Noto Color Emoji') ? [] : ['fonts-noto-color-emoji']),
  ];
  if (packages.length > 0) aptInstall(packages);
  if (!findBrowser()) aptInstall(['chromium']);
  if (!findBrowser()) {
    console.log('Downloading a browser for the tests …');
    const cli = join(dirname(require.resolve('playwright-core')), 'cli.js');
    spawnSync(process.execPath, [cli, 'install', 'chromium'], { stdio: ['ignore', 'inherit', 'inherit'] });
  }
  const browser = findBrowser();
  if (!browser) throw new Error('The tests need Chromium or Chrome: install one, or name its file in CHROMIUM.');
  return browser;
}

function hasFont(family: string) {
  if (process.platform !== 'linux') return true;
  const found = spawnSync('fc-list', [family, 'family'], { encoding: 'utf8' });
  return found.status === 0 && found.stdout.trim() !== '';
}

function aptInstall(packages: string[]) {
  const asRoot = process.getuid?.() === 0 ? [] : ['sudo', '-n'];
  // A new machine may still be installing things of its own.
  const patience = ['-o', 'DPkg::Lock::Timeout=300'];
  const apt = (...args: string[]) => {
    const env = ['env', 'DEBIAN_FRONTEND=noninteractive'];
    const [command, ...rest] = [...asRoot, ...env, 'apt-get', '-q', ...patience, ...args];
    return spawnSync(command, rest, { stdio: ['ignore', 'pipe', 'pipe'], encoding: 'utf8' });
  };
  if (apt('--version').status !== 0) return;
  console.log(`Installing ${packages.join(', ')} …`);
  apt('update');
  // One by one: not every system has the browser under this name, and the fonts should come all the same.
  for (const name of packages) {
    const done = apt('install', '-y', '--no-install-recommends', name);
    if (done.status !== 0) console.warn(`apt-get could not install ${name}: ${done.stderr.trim()}`);
  }
}

const LAUNCH_ARGS = [
  '--disable-gpu',
  '--disable-quic',
  '--disable-background-networking',
  '--disable-component-update',
  '--disable-sync',
  '--autoplay-policy=no-user-gesture-required',
];

export function launchBrowser(): Promise<Browser> {
  return chromium.launch({ executablePath: findBrowser(), args: LAUNCH_ARGS });
}

/** A window whose stores live on in `folder`; with an empty name they are gone when it closes. */
export function openProfile(folder: string, options: BrowserContextOptions): Promise<BrowserContext> {
  return chromium.launchPersistentContext(folder, { ...options, executablePath: findBrowser(), args: LAUNCH_ARGS });
}
