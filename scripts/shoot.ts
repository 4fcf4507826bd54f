/**
 * Takes screenshots: opens the app that `npm run dev` or `npm start` has started, and performs the given steps.
 *
 *   npx tsx scripts/shoot.ts [--player ayse] [--base http://localhost:5000] [--size 360x640,390x844] [--out folder]
 *                        [--bars 24,48] step …
 *
 * The steps run in order:
 *   open:/?x=1         open an address (by default, the app starts at /)
 *   tap:Text           tap the text or label          tap:120,300   tap a point
 *   type:Label=words   fill a field                   press:Enter   press a key
 *   drag:A>B           drag a finger; A and B are texts or points
 *   see:Text           wait for a text                wait:500      wait milliseconds
 *   shot:name          save name-360x640.png for each size (without this step, that happens at the end)
 *
 * `--bars` reserves that much space at the top and bottom, as for the system bars of a phone.
 * `--player` saves the browser's storage under that name, so the next run is still signed in.
 * Errors that the page logs are printed. If a step fails, the screen is saved as failed-….png.
 */
import { mkdirSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { parseArgs } from 'node:util';
import { PHONE_BROWSER_SETTINGS, Player, prepareBrowserContext, type TextLocatorOrPoint } from '../e2e/player';
import { readServiceSettings } from '../service/settings';
import { openBrowserProfile } from './browser';

const { values, positionals } = parseArgs({
  allowPositionals: true,
  options: {
    player: { type: 'string' },
    base: { type: 'string' },
    size: { type: 'string', default: '360x640,390x844' },
    bars: { type: 'string' },
    out: { type: 'string', default: join(tmpdir(), 'pavra-shots') },
  },
});
const sizes = values.size.split(',').map((size) => {
  const [width, height] = size.split('x').map(Number);
  return { width, height };
});

function findApp() {
  const devServer = 'http://localhost:8081';
  return fetch(devServer).then(
    () => devServer,
    () => `http://localhost:${readServiceSettings([], process.env).port}`,
  );
}

async function main() {
  values.base ??= await findApp();
  mkdirSync(values.out, { recursive: true });
  const profile = values.player ? join(tmpdir(), 'pavra-players', values.player) : '';
  const context = await openBrowserProfile(profile, { ...PHONE_BROWSER_SETTINGS, viewport: sizes[0] });
  await prepareBrowserContext(context);
  const steps = positionals.some((step) => step.startsWith('shot:')) ? positionals : [...positionals, 'shot:screen'];
  const startPath = steps[0].startsWith('open:') ? steps.shift()!.slice('open:'.length) : '/';
  const player = new Player(await context.newPage());
  player.page.setDefaultTimeout(15_000);
  if (values.bars) {
    const [top, bottom] = values.bars.split(',').map(Number);
    const devTools = await context.newCDPSession(player.page);
    await devTools.send('Emulation.setSafeAreaInsetsOverride', { insets: { top, bottom, left: 0, right: 0 } });
  }
  try {
    await player.page.goto(new URL(startPath, values.base).href);
    await player.page.waitForLoadState('networkidle').catch(() => {});
    for (const step of steps) await doStep(player, step);
  } catch (error) {
    console.error(String(error));
    await shoot(player, 'failed');
    process.exitCode = 1;
  } finally {
    for (const error of player.errors) console.log(`console error: ${error}`);
    await context.close();
  }
}

async function doStep(player: Player, step: string) {
  const [, name, value] = /^(\w+):(.*)$/s.exec(step) ?? [];
  switch (name) {
    case 'open':
      return player.page.goto(new URL(value, values.base).href);
    case 'tap':
      return player.tap(placeOf(value));
    case 'type': {
      const [field, ...rest] = value.split('=');
      return player.type(field, rest.join('='));
    }
    case 'press':
      return player.page.keyboard.press(value);
    case 'drag': {
      const [from, to] = value.split('>');
      return player.drag(placeOf(from), placeOf(to));
    }
    case 'see':
      return player.see(value);
    case 'wait':
      return player.page.waitForTimeout(Number(value));
    case 'shot':
      return shoot(player, value);
    default:
      throw new Error(`There is no step "${step}"`);
  }
}

function placeOf(text: string): TextLocatorOrPoint {
  const point = /^(\d+),(\d+)$/.exec(text);
  return point ? { x: Number(point[1]), y: Number(point[2]) } : text;
}

async function shoot(player: Player, name: string) {
  for (const size of sizes) {
    await player.page.setViewportSize(size);
    // Layouts that measure themselves need a moment after the size changes.
    await player.page.waitForTimeout(sizes.length > 1 ? 400 : 100);
    const path = join(values.out, `${name}-${size.width}x${size.height}.png`);
    await player.page.screenshot({ path });
    console.log(path);
  }
  if (sizes.length > 1) await player.page.setViewportSize(sizes[0]);
}

void main();
