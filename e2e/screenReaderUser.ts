import type { Player } from './player';

const SOON_MS = 15_000;

/**
 * A player who can't see the screen: hears what the page announces, finds buttons by their names, and presses them as a
 * screen reader does, without a position.
 */
export class ScreenReaderUser {
  constructor(private readonly player: Player) {}

  /** Starts recording announcements. What is already in a live region counts as heard. */
  async listen() {
    await this.player.page.evaluate(() => {
      const regions = [...document.querySelectorAll('[aria-live]')];
      const heard = regions.flatMap(({ textContent }) => textContent || []);
      Object.assign(window, { heard });
      const hear = ({ target, addedNodes }: MutationRecord) => {
        const place = target instanceof Element ? target : target.parentElement;
        const news = target instanceof Text ? [target] : [...addedNodes];
        const words = news.map(({ textContent }) => textContent).join(' ');
        const region = place?.closest('[aria-live]');
        if (words.trim() && region && region.ariaLive !== 'off') heard.push(words);
      };
      const watch = new MutationObserver((changes) => changes.forEach(hear));
      watch.observe(document.body, { childList: true, characterData: true, subtree: true });
    });
  }

  /** Forgets all announcements so far. */
  forget = () => this.player.page.evaluate(() => void (window as unknown as { heard: string[] }).heard.splice(0));

  heard = () => this.player.page.evaluate(() => (window as unknown as { heard: string[] }).heard);

  /** Waits until the last announcement of this kind is the wanted one, and returns it. */
  async hear(wanted: RegExp, kind = wanted, timeout = SOON_MS): Promise<string> {
    let last = '';
    await this.until(`${wanted} wasn't announced`, timeout, async () => {
      last = (await this.heard()).findLast((words) => kind.test(words)) ?? '';
      return wanted.test(last);
    });
    return last;
  }

  /**
   * Checks that nothing is announced for this long while nothing happens. Anything announced now would be repeated
   * forever.
   */
  async hearNothing(ms: number) {
    const before = (await this.heard()).length;
    await this.player.page.waitForTimeout(ms);
    const news = (await this.heard()).slice(before);
    if (news.length > 0) throw new Error(`The page announced ${news.join(', ')}`);
  }

  async until(missing: string, timeout: number, condition: () => Promise<boolean>) {
    const latest = Date.now() + timeout;
    while (!(await condition())) {
      if (Date.now() > latest)
        throw new Error(`${missing}. Last announcements: ${(await this.heard()).slice(-9).join(' | ')}`);
      await this.player.page.waitForTimeout(60);
    }
  }

  private button = (name: string | RegExp) =>
    this.player.page.getByRole('button', { name, exact: typeof name === 'string' });

  press = (name: string | RegExp) => this.button(name).first().dispatchEvent('click', {}, { timeout: SOON_MS });

  has = async (name: string | RegExp) => (await this.button(name).count()) > 0;

  buttons = (): Promise<string[]> =>
    this.player.page.getByRole('button').evaluateAll((all) => all.map(({ ariaLabel }) => ariaLabel ?? ''));

  /** Returns the rest of the label of an image that starts with `beginning`, or an empty string if there is none. */
  async told(beginning: string): Promise<string> {
    const found = this.player.page.getByRole('img', { name: beginning });
    const [label] = await found.evaluateAll((all) => all.map(({ ariaLabel }) => ariaLabel));
    return label?.slice(beginning.length) ?? '';
  }
}
