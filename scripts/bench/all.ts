/** Prints figures that show whether the app stays fast on a cheap phone. No test depends on them. */
import { readdirSync, readFileSync, statSync } from 'node:fs';
import { join } from 'node:path';
import { ensureBrowser } from '../browser';
import { exportApp } from '../exportApp';
import { benchmarkAgainstEmptyApp } from './againstEmptyApp';
import { benchmarkCizDrawing } from './cizLine';
import { benchmarkEndCard } from './endCard';
import { benchmarkGameEngines } from './engines';
import { benchmarkLongChat } from './longChat';
import { benchmarkScreenOpenings } from './screenOpenings';
import { benchmarkScreenSwitches } from './screenSwitches';
import { benchHomeStage } from './stage';
import { benchmarkTableDrag } from './tableDrag';
import { benchmarkTableList } from './tableList';

async function main() {
  ensureBrowser();
  // Measure the bots first, while no build or browser uses the processor.
  console.log('\nBots');
  benchmarkGameEngines();

  const [app, empty] = [await exportApp('web'), await exportApp('webEmpty')];
  const [appAndroid, emptyAndroid] = [await exportApp('android'), await exportApp('androidEmpty')];
  console.log('\nSizes, compared with an empty app of the same stack');
  compare('First web download (gzip)', firstDownload(app), firstDownload(empty));
  compare('Android bytecode', bytecode(appAndroid), bytecode(emptyAndroid));

  console.log('\nTime until preloaded screens open for the first time');
  await benchmarkScreenOpenings(app);

  console.log('\nWith the processor slowed down four times');
  await benchmarkAgainstEmptyApp(app, empty);
  await benchmarkScreenSwitches();
  await benchHomeStage();
  await benchmarkTableDrag();
  await benchmarkCizDrawing();
  await benchmarkEndCard();
  await benchmarkTableList();
  await benchmarkLongChat();
}

function compare(name: string, appSize: number, emptySize: number) {
  const kilobytes = (bytes: number) => `${Math.round(bytes / 1000)} KB`;
  console.log(
    `${name.padEnd(34)} ${kilobytes(appSize)}, empty ${kilobytes(emptySize)}: ${(appSize / emptySize).toFixed(2)} times`,
  );
}

/** Returns the compressed size of the scripts that the page itself loads. All others load later. */
function firstDownload(folder: string) {
  const page = readFileSync(join(folder, 'index.html'), 'utf8');
  const scripts = [...page.matchAll(/<script src="([^"]+)"/g)].map((found) => join(folder, `${found[1]}.gz`));
  return scripts.reduce((sum, script) => sum + statSync(script).size, 0);
}

function bytecode(folder: string) {
  const scripts = join(folder, '_expo/static/js/android');
  return readdirSync(scripts).reduce((sum, file) => sum + statSync(join(scripts, file)).size, 0);
}

main().catch((error: Error) => {
  console.error(error);
  // A browser that is still running would keep this process alive.
  process.exit(1);
});
