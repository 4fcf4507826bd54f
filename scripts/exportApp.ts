import { createHash } from 'node:crypto';
import { cpSync, existsSync, readdirSync, readFileSync, renameSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { join, relative } from 'node:path';
import { parseEnv } from 'node:util';
import { gzipSync } from 'node:zlib';
import { getEarlierBuildsFolder } from '../service/settings';
import { PROJECT_ROOT, runProgram } from './runProgram';

const cache = join(PROJECT_ROOT, '.cache');

interface Build {
  platform: 'web' | 'android';
  dev?: boolean;
  /** Folder of the project to build, if it isn't the app itself. */
  project?: string;
  /** Files of the app that this project uses. */
  shares?: string[];
}

const EMPTY_APP = 'scripts/bench/emptyApp';

const BUILDS = {
  web: { platform: 'web' },
  // Only development builds report missing React keys and text outside a text element.
  webDev: { platform: 'web', dev: true },
  android: { platform: 'android' },
  webEmpty: { platform: 'web', project: EMPTY_APP },
  androidEmpty: { platform: 'android', project: EMPTY_APP },
  webTable: { platform: 'web', project: 'scripts/bench/tileTable', shares: ['src'] },
} satisfies Record<string, Build>;
export type BuildKind = keyof typeof BUILDS;

/** The app's own files on which its bundles depend. */
const INPUTS = ['index.ts', 'src', 'public', 'app.config.ts', 'babel.config.js', 'metro.config.js', '.env'];

/**
 * File with the service's address for phones. Web builds ignore it, because a page should use the service that it came
 * from.
 */
const PHONE_SETTINGS = '.env.local';

/** Returns the folder of the bundled app. Builds it only if something that goes into it has changed. */
export async function exportApp(kind: BuildKind, { onStart }: { onStart?: () => void } = {}): Promise<string> {
  const { platform, dev, project, shares = [] }: Build = BUILDS[kind];
  const folder = join(cache, kind);
  const hashFile = join(folder, 'inputs.hash');
  const appInputs = platform === 'web' ? INPUTS : [...INPUTS, PHONE_SETTINGS];
  const hash = hashOf(['package-lock.json', 'scripts/exportApp.ts', ...(project ? [project, ...shares] : appInputs)]);
  if (existsSync(hashFile) && readFileSync(hashFile, 'utf8') === hash) return folder;

  onStart?.();
  // An interrupted build mustn't look complete, so build in a separate folder and swap it in at the end.
  const buildFolder = `${folder}-${process.pid}`;
  try {
    await runProgram(
      'expo',
      ['export', '--platform', platform, ...(dev ? ['--dev'] : []), '--output-dir', buildFolder],
      {
        folder: join(PROJECT_ROOT, project ?? ''),
        env: {
          CI: '1',
          EXPO_NO_TELEMETRY: '1',
          EXPO_OFFLINE: '1',
          NODE_ENV: dev ? 'development' : 'production',
          // Load only `.env`, because Expo itself would also load `.env.local`.
          ...(platform === 'web' && {
            EXPO_NO_DOTENV: '1',
            ...parseEnv(readFileSync(join(PROJECT_ROOT, '.env'), 'utf8')),
          }),
        },
      },
    );
    if (platform === 'web') {
      deferSharedCode(join(buildFolder, 'index.html'));
      // Only the app's own production build is compiled ahead, not the empty app with which it is compared.
      if (!project && !dev) compileAhead(buildFolder);
      compress(buildFolder);
    }
    writeFileSync(join(buildFolder, 'inputs.hash'), hash);
    if (kind === 'web') keepForOpenPages(folder);
    rmSync(folder, { recursive: true, force: true });
    renameSync(buildFolder, folder);
  } finally {
    rmSync(buildFolder, { recursive: true, force: true });
  }
  return folder;
}

const DAY_MS = 24 * 3_600_000;

/**
 * Keeps the files of earlier builds for at least a day after they are replaced, because pages that are still open
 * request the files of their own build.
 */
function keepForOpenPages(folder: string) {
  if (!existsSync(folder)) return;
  const earlierFolder = getEarlierBuildsFolder(folder);
  cpSync(folder, earlierFolder, { recursive: true });
  for (const name of readdirSync(earlierFolder, { recursive: true, encoding: 'utf8' })) {
    const stats = statSync(join(earlierFolder, name));
    if (stats.isFile() && Date.now() - stats.ctimeMs > DAY_MS) rmSync(join(earlierFolder, name));
  }
}

/**
 * Shortens the first download by leaving out code that the first screen doesn't need. `src/platform/asyncRequire.js`
 * loads this code with the first `import()`.
 */
function deferSharedCode(page: string) {
  const html = readFileSync(page, 'utf8');
  writeFileSync(
    page,
    html.replace(/<script src="([^"]+\/__common-[^"]+)" defer><\/script>/, '<meta name="shared-code" content="$1">'),
  );
}

/**
 * Makes Chromium compile the functions of the app's main script in the background. Otherwise it would compile each one
 * only when startup calls it.
 */
function compileAhead(folder: string) {
  const scripts = join(folder, '_expo/static/js/web');
  for (const name of readdirSync(scripts)) {
    if (!name.startsWith('index-')) continue;
    const script = join(scripts, name);
    writeFileSync(script, `//# allFunctionsCalledOnLoad\n${readFileSync(script, 'utf8')}`);
  }
}

/** Writes a compressed copy next to each script, page and SVG image. The service sends it to shorten the download. */
function compress(folder: string) {
  for (const file of readdirSync(folder, { recursive: true, encoding: 'utf8' })) {
    if (!/\.(js|html|svg)$/.test(file)) continue;
    const path = join(folder, file);
    writeFileSync(`${path}.gz`, gzipSync(readFileSync(path), { level: 9 }));
  }
}

function hashOf(inputs: string[]) {
  const hash = createHash('sha256');
  for (const name of inputs) addToHash(join(PROJECT_ROOT, name));
  for (const [name, value] of Object.entries(process.env).sort()) {
    if (name.startsWith('EXPO_PUBLIC_')) hash.update(`${name}=${value}\0`);
  }
  return hash.digest('hex');

  function addToHash(path: string) {
    if (!existsSync(path)) return;
    const entries = readFolder(path);
    if (entries) {
      for (const entry of entries.sort()) if (!/\.test\.tsx?$/.test(entry)) addToHash(join(path, entry));
      return;
    }
    hash
      .update(`${relative(PROJECT_ROOT, path)}\0`)
      .update(readFileSync(path))
      .update('\0');
  }
}

function readFolder(path: string) {
  try {
    return readdirSync(path);
  } catch {
    return undefined;
  }
}
