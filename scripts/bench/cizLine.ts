import { pathToFileURL } from 'node:url';
import { sitDownAtCiz, startCizMatch } from '../../e2e/cizTable';
import { JourneyWorld } from '../../e2e/journey';
import type { Player } from '../../e2e/player';
import { signIn } from '../../e2e/signIn';
import { launchBrowser } from '../browser';
import { exportApp } from '../exportApp';
import { measureFrameGaps, printFrameGaps } from './frames';

const CPU_SLOWDOWN = 4;
const DRAWING_MS = 20_000;
/** Corners of a house, as fractions of the canvas. */
const HOUSE = [
  [0.2, 0.5],
  [0.5, 0.2],
  [0.8, 0.5],
  [0.8, 0.85],
  [0.2, 0.85],
  [0.2, 0.5],
  [0.8, 0.5],
];

/**
 * Draws a house again and again on a slow phone, for some 20 seconds. Prints the late frames on that phone. Also prints
 * the longest time that another phone took to show a piece of the drawing after receiving it.
 */
export async function benchmarkCizDrawing() {
  const webFolder = await exportApp('web');
  const browser = await launchBrowser();
  const world = new JourneyWorld(browser, { webFolder, residents: 24 });
  try {
    await world.startService();
    const [drawer, other] = [await world.firstStart(), await world.firstStart()];
    await other.page.addInitScript(measureArrivals);
    await other.page.reload();
    await Promise.all([signIn(drawer, 'Elif Yıldız'), signIn(other, 'Mert Kaya')]);
    await sitDownAtCiz(drawer, other);
    await startCizMatch(world, [drawer, other]);
    await drawer.tap('kardan adam kelimesini seç, 10 harf');
    const canvas = (await drawer.find('Çizim alanı: parmağınla çiz').boundingBox())!;
    const session = await drawer.page.context().newCDPSession(drawer.page);
    await session.send('Emulation.setCPUThrottlingRate', { rate: CPU_SLOWDOWN });

    const gaps = await measureFrameGaps(drawer.page, () => drawHouse(drawer, canvas));
    printFrameGaps('Çiz Bil: late frames in a drawing', gaps);
    const waits = await other.page.evaluate(() => (window as unknown as Measured).waits);
    console.log(
      `${'Çiz Bil: on the other phone'.padEnd(34)} ${waits.length} pieces, each shown at most ${Math.round(Math.max(...waits))} ms after it arrived`,
    );
  } finally {
    await world.close();
    await browser.close();
  }
}

interface Measured {
  waits: number[];
}

/**
 * Runs in the page. Records when each piece of a drawing arrives through the socket, and measures the time until the
 * next frame in which the drawing has changed.
 */
function measureArrivals() {
  const measured = window as unknown as Measured;
  measured.waits = [];
  let arrivalTimes: number[] = [];
  const OriginalWebSocket = window.WebSocket;
  window.WebSocket = class extends OriginalWebSocket {
    constructor(address: string | URL, protocols?: string | string[]) {
      super(address, protocols);
      this.addEventListener('message', ({ data }) => {
        if (typeof data === 'string' && data.includes('"og_events"') && data.includes('"stroke"')) {
          arrivalTimes.push(performance.now());
        }
      });
    }
  };
  new MutationObserver((changes) => {
    if (
      arrivalTimes.length === 0 ||
      !changes.some(({ target }) => (target as Element).closest?.('svg[viewBox="0 0 1000 1000"]'))
    ) {
      return;
    }
    const shownArrivals = arrivalTimes;
    arrivalTimes = [];
    // The lines are in the DOM now, and on the display with the next frame.
    requestAnimationFrame(() => measured.waits.push(...shownArrivals.map((time) => performance.now() - time)));
  }).observe(document, { subtree: true, childList: true, attributes: true, attributeFilter: ['d'] });
}

async function drawHouse({ page }: Player, canvas: { x: number; y: number; width: number; height: number }) {
  const touch = await page.context().newCDPSession(page);
  const send = (type: 'touchStart' | 'touchMove' | 'touchEnd', [x, y]: number[] = [0, 0]) =>
    touch.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: type === 'touchEnd' ? [] : [{ x: canvas.x + x * canvas.width, y: canvas.y + y * canvas.height }],
    });
  const startedAt = performance.now();
  while (performance.now() - startedAt < DRAWING_MS) {
    await send('touchStart', HOUSE[0]);
    for (const [i, [x, y]] of HOUSE.slice(1).entries()) {
      const [fromX, fromY] = HOUSE[i];
      for (let fraction = 0.05; fraction <= 1; fraction += 0.05) {
        await send('touchMove', [fromX + (x - fromX) * fraction, fromY + (y - fromY) * fraction]);
        await new Promise((next) => setTimeout(next, 16));
      }
    }
    await send('touchEnd');
  }
}

if (import.meta.url === pathToFileURL(process.argv[1]).href) void benchmarkCizDrawing();
