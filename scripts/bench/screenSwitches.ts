import { pathToFileURL } from 'node:url';
import type { Browser, Page } from 'playwright-core';
import { JourneyWorld } from '../../e2e/journey';
import { launchBrowser } from '../browser';
import { exportApp } from '../exportApp';

const CPU_SLOWDOWN = 4;
const RUN_COUNT = 5;
/** Time to wait until the next screen is complete. */
const SETTLE_MS = 1500;

interface Cost {
  /** Number of components that React rendered. */
  drawn: number;
  /** Duration of the longest task that blocked the page for at least 50 ms, or 0 if there was none. */
  longestMs: number;
}

/** Prints how many components each step from one screen to the next renders, and how long its longest task takes. */
export async function benchmarkScreenSwitches() {
  const webFolder = await exportApp('web');
  const browser = await launchBrowser();
  try {
    const costs = new Map<string, Cost[]>();
    for (let run = 0; run < RUN_COUNT; run += 1) {
      await visitScreens(browser, webFolder, (step, cost) => costs.set(step, [...(costs.get(step) ?? []), cost]));
    }
    for (const [step, runs] of costs) {
      const [drawn, longestMs] = [median(runs.map((cost) => cost.drawn)), median(runs.map((cost) => cost.longestMs))];
      console.log(`${step.padEnd(34)} ${drawn} components, longest task ${longestMs} ms`);
    }
  } finally {
    await browser.close();
  }
}

const median = (values: number[]) => [...values].sort((a, b) => a - b)[Math.floor(values.length / 2)];

/** Opens and closes the shop, then starts a match, minimises its table and opens it again. */
async function visitScreens(browser: Browser, webFolder: string, addCost: (step: string, cost: Cost) => void) {
  const world = new JourneyWorld(browser, { webFolder, residents: 60, pace: 0, turnMs: 600_000, pauseMs: 500 }, true);
  try {
    await world.startService();
    const player = await world.newPlayer();
    const { page } = player;
    await page.addInitScript(countDrawn);
    await page.reload();
    await player.see('Oyna');
    const session = await page.context().newCDPSession(page);
    const measure = async (step: string, act: () => Promise<unknown>) => {
      // Collect garbage now, so that the browser is less likely to do so during the measurement.
      await session.send('HeapProfiler.collectGarbage');
      await session.send('Emulation.setCPUThrottlingRate', { rate: CPU_SLOWDOWN });
      addCost(step, await costOf(page, act));
      await session.send('Emulation.setCPUThrottlingRate', { rate: 1 });
      await page.waitForTimeout(1000);
    };
    const back = () => page.goBack();

    // Wait until the other tabs have rendered in the background. All of them stay mounted below the screens that open.
    await page.waitForTimeout(9000);
    await measure('The shop opens', () => player.find(/ çip, çip al$/).click());
    await measure('The shop closes', back);
    for (const label of ['Masalar', 'Yeni Masa Aç', 'Pişti']) await player.tap(label);
    await page.waitForTimeout(1000);
    await measure('The lobby opens', async () => {
      await player.tap('Masa Aç');
      await player.see('Hazırım');
    });
    await player.tap('Hazırım');
    await measure('The match opens', async () => {
      await player.tap('Botlarla başla');
      await player.see('Masadan ayrıl');
    });
    await page.waitForTimeout(3000);
    await measure('The table is minimised', back);
    // Playwright waits until a button stands still, but this one swells again and again while it is the player's turn.
    // `force` skips the wait.
    await measure('The table opens again', () => player.find(/Dön/).click({ force: true }));
    await measure('The table is minimised again', back);
  } finally {
    await world.close();
  }
}

interface Counted {
  drawn: number;
  longestMs: number;
  tasks: PerformanceObserver;
}

async function costOf(page: Page, act: () => Promise<unknown>): Promise<Cost> {
  await page.evaluate(() => {
    const counted = window as unknown as Counted;
    counted.drawn = 0;
    counted.longestMs = 0;
    counted.tasks = new PerformanceObserver((list) => {
      for (const { duration } of list.getEntries())
        counted.longestMs = Math.max(counted.longestMs, Math.round(duration));
    });
    counted.tasks.observe({ entryTypes: ['longtask'] });
  });
  await act();
  await page.waitForTimeout(SETTLE_MS);
  return page.evaluate(() => {
    const { drawn, longestMs, tasks } = window as unknown as Counted;
    tasks.disconnect();
    return { drawn, longestMs };
  });
}

/** React's internal record of a component or element on the screen. */
interface Fiber {
  tag: number;
  flags: number;
  child: Fiber | null;
  sibling: Fiber | null;
  /** The record of the same component before the last update. */
  alternate: Fiber | null;
}

/**
 * Counts the components that React renders. Runs in the page before the app and takes the place of React's developer
 * tools, because React reports each update to them.
 */
function countDrawn() {
  const PERFORMED_WORK = 1;
  /**
   * React's tags for function, class, `forwardRef` and `memo` components, and for `memo` without its own comparison.
   */
  const COMPONENTS = [0, 1, 11, 14, 15];
  const counted = window as unknown as Counted;
  const count = (fiber: Fiber | null) => {
    for (let each = fiber; each; each = each.sibling) {
      if (COMPONENTS.includes(each.tag) && each.flags & PERFORMED_WORK) counted.drawn += 1;
      // If the children are the same objects as before, nothing in them was rendered.
      if (each.child !== each.alternate?.child) count(each.child);
    }
  };
  const onCommitFiberRoot = (_renderer: number, root: { current: Fiber }) => count(root.current);
  Object.assign(window, {
    __REACT_DEVTOOLS_GLOBAL_HOOK__: {
      supportsFiber: true,
      inject: () => 1,
      onCommitFiberRoot,
      onCommitFiberUnmount() {},
      onPostCommitFiberRoot() {},
    },
  });
}

if (import.meta.url === pathToFileURL(process.argv[1]).href) void benchmarkScreenSwitches();
