import { spawnSync } from 'node:child_process';
import { accessSync, constants, existsSync } from 'node:fs';
import { delimiter, dirname, join } from 'node:path';
import { type Browser, type BrowserContext, type BrowserContextOptions, chromium } from 'playwright-core';

/** Chromium without browser windows. The tests run faster with it, and nobody would see the windows anyway. */
const HEADLESS_SHELL = 'chromium-headless-shell';
const BROWSER_COMMANDS = [
  HEADLESS_SHELL,
  'chromium',
  'chromium-browser',
  'google-chrome',
  'google-chrome-stable',
  'chrome',
  'msedge',
];
const BROWSER_FILES = [
  '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
  '/Applications/Chromium.app/Contents/MacOS/Chromium',
  'C:\\Program Files\\Google\\Chrome\\Application\\chrome.exe',
  'C:\\Program Files (x86)\\Microsoft\\Edge\\Application\\msedge.exe',
];

/**
 * Returns the path of a browser based on Chromium: from the `CHROMIUM` variable, the PATH, the usual folders or
 * Playwright's own folder. Returns undefined if there is none.
 */
function findBrowser(): string | undefined {
  const chosen = process.env.CHROMIUM;
  if (chosen) {
    if (!existsSync(chosen)) throw new Error(`CHROMIUM is set to a file that doesn't exist: ${chosen}`);
    return chosen;
  }
  const ending = process.platform === 'win32' ? '.exe' : '';
  const onPath = (process.env.PATH ?? '')
    .split(delimiter)
    .flatMap((folder) => BROWSER_COMMANDS.map((name) => join(folder, name + ending)));
  return [...onPath, ...BROWSER_FILES, chromium.executablePath()].find(isProgram);
}

function isProgram(file: string) {
  try {
    accessSync(file, constants.X_OK);
    return true;
  } catch {
    return false;
  }
}

/**
 * The fonts that the pages need, and the packages to install for them. Without these, Linux may draw empty boxes for
 * letters and emoji, and texts may have other widths.
 */
const FONTS: Record<string, string[]> = {
  'Liberation Sans': ['fontconfig', 'fonts-liberation'],
  'Noto Color Emoji': ['fonts-noto-color-emoji'],
};

/** Returns the path of a browser. If it or the fonts that the pages need are missing, tries to install them first. */
export function ensureBrowser(): string {
  const fonts = Object.keys(FONTS).filter((family) => !hasFont(family));
  const packages = [...(findBrowser() ? [] : [HEADLESS_SHELL]), ...fonts.flatMap((family) => FONTS[family])];
  const canInstall = packages.length > 0 && aptInstall(packages);
  if (!findBrowser() && canInstall) aptInstall(['chromium']);
  if (!findBrowser()) {
    console.log('Downloading a browser for the tests …');
    playwright('install', 'chromium');
    // Playwright's browser comes without the system libraries that it needs.
    if (canInstall) playwright('install-deps', 'chromium');
  }
  for (const family of fonts.filter((family) => !hasFont(family))) {
    console.warn(`The font ${family} is missing. Journeys that measure text may fail.`);
  }
  const browser = findBrowser();
  if (!browser) throw new Error('The tests need Chromium or Chrome. Install one, or set CHROMIUM to its path.');
  return browser;
}

function playwright(...args: string[]) {
  const cli = join(dirname(require.resolve('playwright-core')), 'cli.js');
  spawnSync(process.execPath, [cli, ...args], { stdio: ['ignore', 'inherit', 'inherit'] });
}

function hasFont(family: string) {
  if (process.platform !== 'linux') return true;
  const found = spawnSync('fc-list', [family, 'family'], { encoding: 'utf8' });
  return found.status === 0 && found.stdout.trim() !== '';
}

/** Installs packages with apt-get. Returns false if apt-get is missing or this user may not install packages. */
function aptInstall(packages: string[]): boolean {
  if (spawnSync('apt-get', ['--version']).status !== 0) return false;
  console.log(`Installing ${packages.join(', ')} …`);
  // Let sudo ask for a password only in a terminal.
  const sudo = process.stdin.isTTY ? ['sudo'] : ['sudo', '-n'];
  const asRoot = process.getuid?.() === 0 ? [] : sudo;
  // A new machine may still be installing its own packages, so wait up to five minutes until it has finished.
  const waitForLock = ['-o', 'DPkg::Lock::Timeout=300'];
  const apt = (...args: string[]) => {
    const env = ['env', 'DEBIAN_FRONTEND=noninteractive'];
    const [command, ...rest] = [...asRoot, ...env, 'apt-get', '-q', ...waitForLock, ...args];
    return spawnSync(command, rest, { stdio: ['ignore', 'pipe', 'pipe'], encoding: 'utf8' });
  };
  if (apt('--version').status !== 0) {
    console.warn(`Installing packages needs root. Run this yourself: sudo apt-get install ${packages.join(' ')}`);
    return false;
  }
  apt('update');
  // Install them one by one. Some systems don't have a browser package with this name, and apt-get would then install
  // no fonts either.
  for (const name of packages) {
    const done = apt('install', '-y', '--no-install-recommends', name);
    if (done.status !== 0) console.warn(`apt-get could not install ${name}: ${done.stderr.trim()}`);
  }
  return true;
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

/** Opens a browser whose storage persists in `folder`. If that is an empty string, the storage is deleted on close. */
export function openBrowserProfile(folder: string, options: BrowserContextOptions): Promise<BrowserContext> {
  return chromium.launchPersistentContext(folder, { ...options, executablePath: findBrowser(), args: LAUNCH_ARGS });
}
