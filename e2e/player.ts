import type { BrowserContext, Locator, Page } from 'playwright-core';
import { simulateBackgroundPause } from '../scripts/test/simulateBackgroundPause';

/** A place on the screen: a text or label that the player sees, a found element, or a point in pixels. */
export type TextLocatorOrPoint = string | Locator | { x: number; y: number };

interface DragOptions {
  steps?: number;
  /** Where a thumb rests from half a second before the drag until after it. */
  thumb?: TextLocatorOrPoint;
  hold?: (tapBeside: (place: TextLocatorOrPoint) => Promise<void>) => Promise<unknown>;
}

/** A player at one window, who can do what a person can: look, tap, type and drag. */
export class Player {
  /** Unexpected errors that the page has logged. */
  readonly errors: string[] = [];
  private readonly expected: RegExp[] = [];

  constructor(readonly page: Page) {
    page.on('console', (message) => {
      if (message.type() === 'error') this.noteError(`${message.text()} ${message.location().url}`.trim());
    });
    page.on('pageerror', (error) => this.noteError(error.stack ?? error.message));
  }

  /** Ignores errors that match this pattern from now on. */
  expectError(error: RegExp) {
    this.expected.push(error);
  }

  private noteError(text: string) {
    if (!this.expected.some((expected) => expected.test(text))) this.errors.push(text);
  }

  /**
   * Returns the last visible element with this text, label or placeholder. Covered screens stay in the page, and the
   * topmost one comes last.
   */
  find(text: string | RegExp): Locator {
    const { page } = this;
    const exact = typeof text === 'string';
    return page
      .getByText(text, { exact })
      .or(page.getByLabel(text, { exact }))
      .or(page.getByPlaceholder(text, { exact }))
      .filter({ visible: true })
      .last();
  }

  /** Waits until the text or label is visible. */
  async see(text: string | RegExp, timeout?: number) {
    await this.find(text).waitFor({ timeout });
  }

  /** Waits until the first tab is visible, recognised by its main button. */
  seeFirstTab = () => this.see('Hemen Oyna');

  /**
   * Waits until the text or label is visible and a person has had time to react. Some buttons ignore earlier taps,
   * because the player may have meant what was there before.
   */
  async read(text: string | RegExp, timeout?: number) {
    await this.see(text, timeout);
    await this.page.waitForTimeout(500);
  }

  /** Waits until the text or label is gone. */
  async seeNo(text: string | RegExp, timeout?: number) {
    await this.find(text).waitFor({ state: 'hidden', timeout });
  }

  /**
   * Waits until the browser hasn't gone back or forward for half a second. A dialog goes back one step in the history
   * shortly after it closes, and the browser drops a page load or reload that coincides with such a step. The timer
   * runs in the page, so a busy page gets more time.
   */
  async waitForHistory() {
    await this.page.evaluate(
      () =>
        new Promise<void>((resolve) => {
          const startTimer = () => setTimeout(resolve, 500);
          let timer = startTimer();
          window.addEventListener('popstate', () => {
            clearTimeout(timer);
            timer = startTimer();
          });
        }),
    );
  }

  async reload() {
    await this.waitForHistory();
    await this.page.reload();
  }

  /**
   * Simulates another app in the foreground, or a screen that is off. No timer, frame or response arrives until
   * `comeBack`.
   */
  lookAway = () => this.page.evaluate(() => putAppAway(true));

  comeBack = () => this.page.evaluate(() => putAppAway(false));

  /**
   * Waits until the app has polled for notices. It waits for two responses, because the first one may already have been
   * on its way.
   */
  async waitForNoticePoll() {
    for (let time = 0; time < 2; time += 1) await this.page.waitForResponse(/\/v1\/notifications$/);
  }

  async tap(place: TextLocatorOrPoint) {
    if (typeof place === 'string') await this.find(place).click();
    else if ('x' in place) await this.page.mouse.click(place.x, place.y);
    else await place.click();
  }

  /**
   * Simulates an accidental double tap. The second tap follows after `gap` ms, even if the page is still busy with the
   * first one.
   */
  async tapTwice(place: TextLocatorOrPoint, gap = 150) {
    const point = await this.pointOf(place);
    const devTools = await this.page.context().newCDPSession(this.page);
    const send = (type: 'touchStart' | 'touchEnd') =>
      devTools.send('Input.dispatchTouchEvent', { type, touchPoints: type === 'touchStart' ? [point] : [] });
    const firstTap = [send('touchStart'), send('touchEnd')];
    await this.page.waitForTimeout(gap);
    await Promise.all([...firstTap, send('touchStart'), send('touchEnd')]);
    await devTools.detach();
  }

  /**
   * Taps `place` four times in quick succession as soon as `text` appears. The player can't have seen `text` yet, so
   * these taps are meant for what was there before.
   */
  async tapTooEarly(text: string, place: TextLocatorOrPoint = text) {
    // `see` could notice the text half a second too late.
    await this.page.waitForFunction((text) => document.body.textContent?.includes(text), text);
    for (let pair = 0; pair < 2; pair += 1) await this.tapTwice(place, 250);
    // After an ignored tap, the app also ignores the next one if it comes soon.
    await this.page.waitForTimeout(700);
  }

  /**
   * Taps a row of a list that other players change too. Waits until the row has stayed in its place for a moment,
   * because the app ignores taps on a row that has just appeared or moved: they may have been meant for the row that
   * was there before.
   */
  async choose(row: string | RegExp | Locator) {
    const found = typeof row === 'string' || row instanceof RegExp ? this.find(row) : row;
    await found.waitFor();
    const readTop = async () => (await found.boundingBox())?.y;
    for (let top = await readTop(), previous: typeof top; top !== previous; top = await readTop()) {
      previous = top;
      await this.page.waitForTimeout(700);
    }
    await found.click();
  }

  /** Replaces the text in a field. If `field` is a string, it is the field's label or placeholder. */
  async type(field: string | Locator, text: string) {
    await (typeof field === 'string' ? this.find(field) : field).fill(text);
  }

  /**
   * Drags a finger from one place to another. Before the finger lifts, `hold` runs, which can tap other places with
   * another finger.
   */
  async drag(from: TextLocatorOrPoint, to: TextLocatorOrPoint, { steps = 12, thumb, hold }: DragOptions = {}) {
    const start = { ...(await this.pointOf(from)), id: 0 };
    const end = { ...(await this.pointOf(to)), id: 0 };
    // Use real touches. The browser may treat them as scrolling, which it never does with a mouse.
    const devTools = await this.page.context().newCDPSession(this.page);
    const restingTouches = thumb ? [{ ...(await this.pointOf(thumb)), id: 2 }] : [];
    const send = (type: 'touchStart' | 'touchMove', ...movingTouches: { x: number; y: number; id: number }[]) =>
      devTools.send('Input.dispatchTouchEvent', { type, touchPoints: [...restingTouches, ...movingTouches] });
    // For `touchEnd`, the browser expects the touches that end, not those that remain.
    const lift = (...endedTouches: { x: number; y: number; id: number }[]) =>
      devTools.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: endedTouches });
    if (thumb) {
      await send('touchStart');
      await this.page.waitForTimeout(500);
    }
    await send('touchStart', start);
    for (let step = 1; step <= steps; step += 1) {
      const fraction = step / steps;
      const [x, y] = [start.x + (end.x - start.x) * fraction, start.y + (end.y - start.y) * fraction];
      await send('touchMove', { x, y, id: 0 });
      await this.page.waitForTimeout(16);
    }
    await hold?.(async (place) => {
      const otherTouch = { ...(await this.pointOf(place)), id: 1 };
      await send('touchStart', end, otherTouch);
      await lift(otherTouch);
    });
    await lift(end);
    if (thumb) await lift(...restingTouches);
    await devTools.detach();
  }

  /** Drags the mouse from one place to another. */
  async dragMouse(from: TextLocatorOrPoint, to: TextLocatorOrPoint) {
    const { mouse } = this.page;
    const [start, end] = [await this.pointOf(from), await this.pointOf(to)];
    await mouse.move(start.x, start.y);
    await mouse.down();
    await mouse.move(end.x, end.y, { steps: 5 });
    await mouse.up();
  }

  /** Returns the element's position and size once it can be tapped. Before that, it may still be moving. */
  async boxOf(place: string | Locator) {
    const found = typeof place === 'string' ? this.find(place) : place;
    await found.click({ trial: true });
    return (await found.boundingBox())!;
  }

  private async pointOf(place: TextLocatorOrPoint) {
    if (typeof place !== 'string' && 'x' in place) return place;
    const box = await (typeof place === 'string' ? this.find(place) : place).boundingBox();
    if (!box) throw new Error(`${place} isn't on the screen`);
    return { x: box.x + box.width / 2, y: box.y + box.height / 2 };
  }
}

/** Browser settings that simulate a phone. */
export const PHONE_BROWSER_SETTINGS = {
  viewport: { width: 360, height: 640 },
  hasTouch: true,
  locale: 'tr-TR',
  timezoneId: 'Europe/Istanbul',
} as const;

/** Adds CSS rules after the page's own. Runs in the page. */
export function addCssRules(rules: string) {
  const sheet = new CSSStyleSheet();
  sheet.replaceSync(rules);
  document.adoptedStyleSheets.push(sheet);
}

/** Prepares a browser context for pages of the app. */
export async function prepareBrowserContext(context: BrowserContext) {
  // Default fonts differ between systems. These two have the same widths, and most systems have one of them.
  await context.addInitScript(addCssRules, '* { font-family: "Liberation Sans", Arial !important }');
  // Development builds open two sockets to the development server. Without that server, the page would reload when it
  // next loads code. Here the sockets stay open and silent.
  await context.routeWebSocket(/\/(hot|message)\b/, () => {});
  // tsx adds calls of this helper to functions, even to those that are sent to the page, which doesn't have the helper.
  await context.addInitScript('globalThis.__name = (named) => named');
  await context.addInitScript(simulateBackgroundPause);
  // Development builds report rendered components to the browser's profiler. That takes time, and nobody reads the
  // reports. React sends none if this function is missing.
  await context.addInitScript('console.timeStamp = undefined');
  // React creates errors to record where elements were created, and every animated style creates one too. Nobody reads
  // these errors, but creating them takes a fifth of the CPU time of a match. So always return the same one.
  await context.addInitScript(() => {
    const sharedError = Error('react-stack-top-frame');
    const { apply, construct } = Reflect;
    window.Error = new Proxy(Error, {
      apply: (target, self, args) => (args[0] === sharedError.message ? sharedError : apply(target, self, args)),
      construct: (target, args, newTarget) =>
        args.length === 0 && newTarget === window.Error ? sharedError : construct(target, args, newTarget),
    });
  });
}
