/**
 * Installs the packages if they are missing or differ from the lock file. Runs before every command of package.json, so
 * it needs no packages itself, and takes a few milliseconds if there is nothing to do.
 */
import { spawn } from 'node:child_process';
import { existsSync, readFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';

const root = dirname(dirname(fileURLToPath(import.meta.url)));

const [major, minor] = process.versions.node.split('.').map(Number);
if (major < 20 || (major === 20 && minor < 19)) {
  console.error(`This project needs Node 20.19 or newer, but this is ${process.versions.node}.`);
  process.exit(1);
}

if (!packagesMatchLock()) {
  console.log('Installing packages (a few minutes the first time) …');
  // Install development packages whatever NODE_ENV says, because they build and serve the app. Install everything in
  // this folder, even if it is among another project's workspaces.
  const status = await npm(['ci', '--include=dev', '--no-workspaces', '--no-audit', '--no-fund', '--loglevel=error']);
  if (status !== 0) {
    console.error('The packages could not be installed. See the errors above, then run the same command again.');
    process.exit(1);
  }
}

/**
 * Whether the installed packages match the lock file. npm writes its own list last, so an interrupted installation
 * doesn't match either.
 */
function packagesMatchLock() {
  const wanted = readPackages('package-lock.json');
  const installed = readPackages('node_modules/.package-lock.json');
  return Object.entries(wanted).every(([path, entry]) => {
    if (path === '') return true;
    const found = installed[path];
    // Packages for other systems are optional, so they may be missing.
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

/**
 * Runs npm and resolves to its exit code. If this command is interrupted, it ends npm too, which would otherwise go on
 * and delete what the next installation writes.
 */
function npm(args) {
  const options = { cwd: root, stdio: ['ignore', 'inherit', 'inherit'] };
  // The npm that runs this script passes its own path. Some systems can't spawn a bare `npm`.
  const cli = process.env.npm_execpath;
  const child = cli?.endsWith('.js')
    ? spawn(process.execPath, [cli, ...args], options)
    : spawn('npm', args, { ...options, shell: process.platform === 'win32' });
  const end = () => {
    // npm takes minutes to react to milder signals.
    child.kill('SIGKILL');
    process.exit(1);
  };
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.on(signal, end);
  // Also end when this process gets another parent. That happens when the shell that started it is killed, because a
  // killed shell doesn't pass the signal on.
  const starter = process.ppid;
  setInterval(() => process.ppid !== starter && end(), 100).unref();
  return new Promise((resolve) => child.on('error', resolve).on('close', resolve));
}
