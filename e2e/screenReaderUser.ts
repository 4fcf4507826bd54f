import type { Player } from './player';

const TIMEOUT_MS = 15_000;

/**
 * Simulates a player who can't see the screen. This player hears what the page announces and finds buttons by their
 * names. Like a screen reader, `press` activates a button without touching the screen.
 */
export class ScreenReaderUser {
  constructor(protected readonly player: Player) {}

  /** Starts recording announcements. What is already in a live region counts as heard. */
  async listen() {
    await this.player.page.evaluate(() => {
      const regions = [...document.querySelectorAll('[aria-live]')];
      const heard = regions.flatMap(({ textContent }) => textContent || []);
      Object.assign(window, { heard });
      const record = ({ target, addedNodes }: MutationRecord) => {
        const element = target instanceof Element ? target : target.parentElement;
        const changedNodes = target instanceof Text ? [target] : [...addedNodes];
        const text = changedNodes.map(({ textContent }) => textContent).join(' ');
        const region = element?.closest('[aria-live]');
        if (text.trim() && region && region.ariaLive !== 'off') heard.push(text);
      };
      const observer = new MutationObserver((changes) => changes.forEach(record));
      observer.observe(document.body, { childList: true, characterData: true, subtree: true });
    });
  }

  /** Forgets all announcements so far. */
  forget = () => this.player.page.evaluate(() => void (window as unknown as { heard: string[] }).heard.splice(0));

  heard = () => this.player.page.evaluate(() => (window as unknown as { heard: string[] }).heard);

  /** Waits until the last announcement that matches `kind` also matches `pattern`, and returns it. */
  async hear(pattern: RegExp, kind = pattern, timeout = TIMEOUT_MS): Promise<string> {
    let last = '';
    await this.until(`${pattern} wasn't announced`, timeout, async () => {
      last = (await this.heard()).findLast((words) => kind.test(words)) ?? '';
      return pattern.test(last);
    });
    return last;
  }

  /**
   * Checks that the page announces nothing for this long. Call this while nothing happens that a player should hear. It
   * finds texts, such as clocks, that would be announced again and again.
   */
  async hearNothing(ms: number) {
    const before = (await this.heard()).length;
    await this.player.page.waitForTimeout(ms);
    const announced = (await this.heard()).slice(before);
    if (announced.length > 0) throw new Error(`The page announced ${announced.join(', ')}`);
  }

  async until(problem: string, timeout: number, condition: () => Promise<boolean>) {
    const deadline = Date.now() + timeout;
    while (!(await condition())) {
      if (Date.now() > deadline)
        throw new Error(`${problem}. Last announcements: ${(await this.heard()).slice(-9).join(' | ')}`);
      await this.player.page.waitForTimeout(60);
    }
  }

  private button = (name: string | RegExp) =>
    this.player.page.getByRole('button', { name, exact: typeof name === 'string' });

  press = (name: string | RegExp) => this.button(name).first().dispatchEvent('click', {}, { timeout: TIMEOUT_MS });

  has = async (name: string | RegExp) => (await this.button(name).count()) > 0;

  buttons = (): Promise<string[]> =>
    this.player.page.getByRole('button').evaluateAll((all) => all.map(({ ariaLabel }) => ariaLabel ?? ''));

  /**
   * Finds an image by `beginning`, the first words of its label, and returns the rest of that label. Returns an empty
   * string if there is no such image.
   */
  async told(beginning: string): Promise<string> {
    const found = this.player.page.getByRole('img', { name: beginning });
    const [label] = await found.evaluateAll((all) => all.map(({ ariaLabel }) => ariaLabel));
    return label?.slice(beginning.length) ?? '';
  }
}
