/**
 * Installs the packages when they are missing or differ from the lock file. It runs before every command of
 * package.json, so it uses nothing but Node itself and is done in a few milliseconds when there is nothing to do.
 */
import { spawn } from 'node:child_process';
import { existsSync, readFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';

const root = dirname(dirname(fileURLToPath(import.meta.url)));

const [major, minor] = process.versions.node.split('.').map(Number);
if (major < 20 || (major === 20 && minor < 19)) {
  console.error(`Node 20.19 or newer is needed; this is ${process.versions.node}.`);
  process.exit(1);
}

if (!packagesMatchLock()) {
  console.log('Installing packages (a few minutes the first time) …');
  // Development packages build and serve the app, so they are needed whatever NODE_ENV says. And they are needed here, also
  // when this folder lies among another project's workspaces.
  const status = await npm(['ci', '--include=dev', '--no-workspaces', '--no-audit', '--no-fund', '--loglevel=error']);
  if (status !== 0) {
    console.error('The packages could not be installed. Look at the lines above, then run the same command again.');
    process.exit(1);
  }
}

/** npm writes down what it installed as its last step, so a broken-off installation does not match either. */
function packagesMatchLock() {
  const wanted = readPackages('package-lock.json');
  const installed = readPackages('node_modules/.package-lock.json');
  return Object.entries(wanted).every(([path, entry]) => {
    if (path === '') return true;
    const found = installed[path];
    // Packages for other systems are optional and rightly absent.
    if (!found) return entry.optional === true || entry.devOptional === true;
    return found.version === entry.version && existsSync(join(root, path));
  });
}

function readPackages(file) {
  try {
    return JSON.parse(readFileSync(join(root, file), 'utf8')).packages;
  } catch {
    return file === 'package-lock.json' ? { missing: {} } : {};
  }
}

/** Resolves to npm's exit code. By itself npm would outlive this command, and take away what the next one installs. */
function npm(args) {
  const options = { cwd: root, stdio: ['ignore', 'inherit', 'inherit'] };
  // The npm that runs this script names its own file; a bare `npm` can't be spawned on every system.
  const cli = process.env.npm_execpath;
  const child = cli?.endsWith('.js')
    ? spawn(process.execPath, [cli, ...args], options)
    : spawn('npm', args, { ...options, shell: process.platform === 'win32' });
  const end = () => {
    // A milder signal npm answers after minutes.
    child.kill('SIGKILL');
    process.exit(1);
  };
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.on(signal, end);
  // A shell that is ended passes nothing on.
  const starter = process.ppid;
  setInterval(() => process.ppid !== starter && end(), 100).unref();
  return new Promise((resolve) => child.on('error', resolve).on('close', resolve));
}
