import type { Player } from './player';

const SOON_MS = 15_000;

/**
 * Somebody who sees nothing: hears what the page reads out, goes by the names of its buttons and presses them as a screen
 * reader does, without a place on the screen.
 */
export class Listener {
  constructor(private readonly player: Player) {}

  /** From now on; what stands there already counts as heard. */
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

  /** From now on only what comes next counts. */
  forget = () => this.player.page.evaluate(() => void (window as unknown as { heard: string[] }).heard.splice(0));

  heard = () => this.player.page.evaluate(() => (window as unknown as { heard: string[] }).heard);

  /** Waits until the last words of this kind are the wanted ones. */
  async hear(wanted: RegExp, kind = wanted, timeout = SOON_MS): Promise<string> {
    let last = '';
    await this.until(`${wanted} is not heard`, timeout, async () => {
      last = (await this.heard()).findLast((words) => kind.test(words)) ?? '';
      return wanted.test(last);
    });
    return last;
  }

  /** Nothing happens for so long: whatever is read out now would be read out for ever. */
  async hearNothing(ms: number) {
    const before = (await this.heard()).length;
    await this.player.page.waitForTimeout(ms);
    const news = (await this.heard()).slice(before);
    if (news.length > 0) throw new Error(`It reads out ${news.join(', ')}`);
  }

  async until(missing: string, timeout: number, isSo: () => Promise<boolean>) {
    const latest = Date.now() + timeout;
    while (!(await isSo())) {
      if (Date.now() > latest) throw new Error(`${missing}. Heard last: ${(await this.heard()).slice(-9).join(' | ')}`);
      await this.player.page.waitForTimeout(60);
    }
  }

  private button = (name: string | RegExp) =>
    this.player.page.getByRole('button', { name, exact: typeof name === 'string' });

  press = (name: string | RegExp) => this.button(name).first().dispatchEvent('click', {}, { timeout: SOON_MS });

  has = async (name: string | RegExp) => (await this.button(name).count()) > 0;

  buttons = (): Promise<string[]> =>
    this.player.page.getByRole('button').evaluateAll((all) => all.map(({ ariaLabel }) => ariaLabel ?? ''));

  /** What follows on the beginning of a picture's name; nothing when there is none like it. */
  async told(beginning: string): Promise<string> {
    const found = this.player.page.getByRole('img', { name: beginning });
    const [label] = await found.evaluateAll((all) => all.map(({ ariaLabel }) => ariaLabel));
    return label?.slice(beginning.length) ?? '';
  }
}
