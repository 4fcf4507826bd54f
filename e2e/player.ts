import type { BrowserContext, Locator, Page } from 'playwright-core';
import { holdWhileAway } from '../scripts/test/phoneAway';

/** A place on the screen: a text or label that the player sees, a found element, or a point in pixels. */
export type Place = string | Locator | { x: number; y: number };

interface DragOptions {
  steps?: number;
  /** Where a thumb has lain for a while, and stays. */
  thumb?: Place;
  hold?: (tapBeside: (place: Place) => Promise<void>) => Promise<unknown>;
}

/** One player at one window, who does what a person does: look, tap, type, drag. */
export class Player {
  /** What the page logged as an error and nobody expected. */
  readonly errors: string[] = [];
  private readonly expected: RegExp[] = [];

  constructor(readonly page: Page) {
    page.on('console', (message) => {
      if (message.type() === 'error') this.noteError(`${message.text()} ${message.location().url}`.trim());
    });
    page.on('pageerror', (error) => this.noteError(error.stack ?? error.message));
  }

  /** Errors like this one belong to the journey, from now on. */
  expectError(error: RegExp) {
    this.expected.push(error);
  }

  private noteError(text: string) {
    if (!this.expected.some((expected) => expected.test(text))) this.errors.push(text);
  }

  /** The element with this text or label that lies on top, since covered screens stay in the page. */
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

  /** Waits until the text or label can be seen. */
  async see(text: string | RegExp, timeout?: number) {
    await this.find(text).waitFor({ timeout });
  }

  /** The same, and as long as a person looks before choosing. A tap that comes sooner was meant for what lay there before. */
  async read(text: string | RegExp, timeout?: number) {
    await this.see(text, timeout);
    await this.page.waitForTimeout(500);
  }

  /** Waits until the text or label is gone. */
  async seeNo(text: string | RegExp, timeout?: number) {
    await this.find(text).waitFor({ state: 'hidden', timeout });
  }

  /**
   * The browser drops a new page or a reload that meets a step of its history, and a window that has just closed takes one back
   * a moment later. The page's own clock tells when that is over, however busy it is.
   */
  async rest() {
    await this.page.evaluate(
      () =>
        new Promise<void>((rested) => {
          const wait = () => setTimeout(rested, 500);
          let timer = wait();
          window.addEventListener('popstate', () => {
            clearTimeout(timer);
            timer = wait();
          });
        }),
    );
  }

  async reload() {
    await this.rest();
    await this.page.reload();
  }

  /** Another app comes to the front, or the screen goes dark: no timer, frame or answer until the player comes back. */
  lookAway = () => this.page.evaluate(() => putAppAway(true));

  comeBack = () => this.page.evaluate(() => putAppAway(false));

  /** Waits for the next look at what is new. Twice, since the first answer may have been on its way already. */
  async hearNews() {
    for (let time = 0; time < 2; time += 1) await this.page.waitForResponse(/\/v1\/notifications$/);
  }

  async tap(place: Place) {
    if (typeof place === 'string') await this.find(place).click();
    else if ('x' in place) await this.page.mouse.click(place.x, place.y);
    else await place.click();
  }

  /** One tap of a player who taps everything twice, `gap` ms apart, however long the page takes over the first one. */
  async tapTwice(place: Place, gap = 150) {
    const point = await this.pointOf(place);
    const touch = await this.page.context().newCDPSession(this.page);
    const send = (type: 'touchStart' | 'touchEnd') =>
      touch.send('Input.dispatchTouchEvent', { type, touchPoints: type === 'touchStart' ? [point] : [] });
    const first = [send('touchStart'), send('touchEnd')];
    await this.page.waitForTimeout(gap);
    await Promise.all([...first, send('touchStart'), send('touchEnd')]);
    await touch.detach();
  }

  /** Taps on a row of a list that others change too. When it has just come there, the tap is taken for its neighbour's. */
  async choose(row: string | RegExp | Locator) {
    const found = typeof row === 'string' || row instanceof RegExp ? this.find(row) : row;
    await found.waitFor();
    await this.page.waitForTimeout(500);
    await found.click();
  }

  /** Puts `text` into the field with this label or placeholder in place of what stood there. */
  async type(field: string | Locator, text: string) {
    await (typeof field === 'string' ? this.find(field) : field).fill(text);
  }

  /**
   * Draws a finger from one place to another; `hold` keeps it down at the end for a look at what is under it, and may tap
   * with another finger meanwhile.
   */
  async drag(from: Place, to: Place, { steps = 12, thumb, hold }: DragOptions = {}) {
    const start = { ...(await this.pointOf(from)), id: 0 };
    const end = { ...(await this.pointOf(to)), id: 0 };
    // Real touches: the browser may take them for scrolling, which a mouse would never show.
    const touch = await this.page.context().newCDPSession(this.page);
    const resting = thumb ? [{ ...(await this.pointOf(thumb)), id: 2 }] : [];
    const send = (type: 'touchStart' | 'touchMove', ...moving: { x: number; y: number; id: number }[]) =>
      touch.send('Input.dispatchTouchEvent', { type, touchPoints: [...resting, ...moving] });
    // Here the browser wants the fingers that leave, not those that stay.
    const lift = (...leaving: { x: number; y: number; id: number }[]) =>
      touch.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: leaving });
    if (thumb) {
      await send('touchStart');
      await this.page.waitForTimeout(500);
    }
    await send('touchStart', start);
    for (let step = 1; step <= steps; step += 1) {
      const part = step / steps;
      const [x, y] = [start.x + (end.x - start.x) * part, start.y + (end.y - start.y) * part];
      await send('touchMove', { x, y, id: 0 });
      await this.page.waitForTimeout(16);
    }
    await hold?.(async (place) => {
      const other = { ...(await this.pointOf(place)), id: 1 };
      await send('touchStart', end, other);
      await lift(other);
    });
    await lift(end);
    if (thumb) await lift(...resting);
    await touch.detach();
  }

  /** Draws a mouse from one place to another with its button held down. */
  async dragMouse(from: Place, to: Place) {
    const { mouse } = this.page;
    const [start, end] = [await this.pointOf(from), await this.pointOf(to)];
    await mouse.move(start.x, start.y);
    await mouse.down();
    await mouse.move(end.x, end.y, { steps: 5 });
    await mouse.up();
  }

  /** Where something lies once it takes a finger. Until then it may still be on its way there. */
  async boxOf(place: string | Locator) {
    const found = typeof place === 'string' ? this.find(place) : place;
    await found.click({ trial: true });
    return (await found.boundingBox())!;
  }

  private async pointOf(place: Place) {
    if (typeof place !== 'string' && 'x' in place) return place;
    const box = await (typeof place === 'string' ? this.find(place) : place).boundingBox();
    if (!box) throw new Error(`${place} has no place on the screen`);
    return { x: box.x + box.width / 2, y: box.y + box.height / 2 };
  }
}

/** How a phone's browser presents itself. */
export const PHONE = {
  viewport: { width: 360, height: 640 },
  hasTouch: true,
  locale: 'tr-TR',
  timezoneId: 'Europe/Istanbul',
} as const;

/** Runs in the page, whose own rules stay behind these. */
export function dress(rules: string) {
  const sheet = new CSSStyleSheet();
  sheet.replaceSync(rules);
  document.adoptedStyleSheets.push(sheet);
}

/** Gets a window ready for pages of the app. */
export async function preparePages(context: BrowserContext) {
  // Each system has letters of its own. These two are equally wide, and one of them is everywhere.
  await context.addInitScript(dress, '* { font-family: "Liberation Sans", Arial !important }');
  // Development builds talk to the development server over two sockets, and load the page anew when these close or when
  // somebody saves a file. Here they stay open and silent.
  await context.routeWebSocket(/\/(hot|message)\b/, () => {});
  // The TypeScript runner marks functions with this helper, also those that are sent into the page.
  await context.addInitScript('globalThis.__name = (named) => named');
  await context.addInitScript(holdWhileAway);
  // They also tell the browser's profiler of every view they draw, and each word of it would travel to the journey.
  await context.addInitScript('console.timeStamp = undefined');
  // With each element React keeps an error that tells where it was made, and so does each animated style. That is a fifth of
  // a match's work, and is read by nobody.
  await context.addInitScript(() => {
    const nowhere = Error('react-stack-top-frame');
    const { apply, construct } = Reflect;
    window.Error = new Proxy(Error, {
      apply: (make, self, words) => (words[0] === nowhere.message ? nowhere : apply(make, self, words)),
      construct: (make, words, kind) =>
        words.length === 0 && kind === window.Error ? nowhere : construct(make, words, kind),
    });
  });
}
