import { pathToFileURL } from 'node:url';
import type { Browser, CDPSession, Page } from 'playwright-core';
import { PHONE_BROWSER_SETTINGS, prepareBrowserContext } from '../../e2e/player';
import { startService } from '../../service/app';
import { launchBrowser } from '../browser';
import { exportApp } from '../exportApp';
import { measureFrameGaps, printFrameGaps } from './frames';

const CPU_SLOWDOWN = 4;
const DRAG_MS = 5000;

interface Table {
  name: string;
  address: string;
  /** Test id of the view that the finger moves across. */
  field: string;
  /** Where the finger first touches the field, as fractions of its size. */
  start: { x: number; y: number };
  /**
   * Two heights, as fractions of the field. The finger moves to the right at the first one and returns at the second
   * one.
   */
  lanes: [number, number];
  /** Starts other animations at the table. */
  bustle?(page: Page): Promise<void>;
}

const TABLES: Table[] = [
  {
    name: 'Tile table',
    address: '/',
    field: 'rack',
    start: { x: 0.05, y: 0.3 },
    lanes: [0.3, 0.75],
    // Three gifts fly one after another during the drag.
    bustle: (page) => page.getByLabel('Hediyeler').click(),
  },
  // The drag starts on the player's 6 point, which has five checkers.
  { name: 'Tavla', address: '/#tavla', field: 'tavla-drag', start: { x: 0.57, y: 0.53 }, lanes: [0.2, 0.8] },
  { name: 'Çiz Bil', address: '/#ciz', field: 'ciz-canvas', start: { x: 0.1, y: 0.3 }, lanes: [0.3, 0.7] },
];

/** Drags a finger across each table for five seconds, and prints how regular the frames were. */
export async function benchmarkTableDrag() {
  const service = await startService({ webFolder: await exportApp('webTable'), port: 0, seed: 1 });
  const browser = await launchBrowser();
  try {
    for (const table of TABLES) await benchDrag(browser, service.address, table);
  } finally {
    await browser.close();
    await service.app.close();
  }
}

async function benchDrag(browser: Browser, address: string, table: Table) {
  const context = await browser.newContext(PHONE_BROWSER_SETTINGS);
  await prepareBrowserContext(context);
  const page = await context.newPage();
  const session = await context.newCDPSession(page);
  await page.goto(address + table.address);
  await page.getByTestId(table.field).waitFor();
  await session.send('Emulation.setCPUThrottlingRate', { rate: CPU_SLOWDOWN });
  // Start the other animations and drag once before the measurement, because both are slower the first time.
  await table.bustle?.(page);
  await dragAcross(page, session, table);
  await page.waitForTimeout(4000);

  await table.bustle?.(page);
  const gaps = await measureFrameGaps(page, () => dragAcross(page, session, table));
  printFrameGaps(`${table.name}: late frames in a drag`, gaps);
  await context.close();
}

async function dragAcross(page: Page, session: CDPSession, { name, field, start, lanes }: Table) {
  const box = await page.getByTestId(field).boundingBox();
  if (!box) throw new Error(`${name}: the area to drag across is missing`);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', x = 0, y = 0) =>
    session.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: type === 'touchEnd' ? [] : [{ x: box.x + x * box.width, y: box.y + y * box.height }],
    });

  const startedAt = performance.now();
  const elapsedFraction = () => (performance.now() - startedAt) / DRAG_MS;
  await touch('touchStart', start.x, start.y);
  while (elapsedFraction() < 1) {
    const sweep = (6 * elapsedFraction()) % 2;
    const fractionAcross = sweep < 1 ? sweep : 2 - sweep;
    await touch('touchMove', 0.04 + 0.92 * fractionAcross, lanes[sweep < 1 ? 0 : 1]);
    await new Promise((next) => setTimeout(next, 8));
  }
  await touch('touchEnd');
}

if (import.meta.url === pathToFileURL(process.argv[1]).href) void benchmarkTableDrag();
