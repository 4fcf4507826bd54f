/**
 * A journey is a complete path through the app in a real browser, with a service of its own.
 *
 * To add one, create a file e2e/SUBJECT.ts. It is found automatically:
 *
 *   import type { Journeys } from './journey';
 *
 *   export const journeys: Journeys = {
 *     'a new player has no messages': async ({ newPlayer }) => {
 *       const ayse = await newPlayer();
 *       await ayse.tap('Mesajlar');
 *       await ayse.see('Henüz sohbet yok');
 *     },
 *   };
 *
 * `newPlayer` returns a guest on the first tab, `newMember` a player with a Google account, and `firstStart` one who
 * opens the app for the first time. Call them again for a second player. `player.ts` lists what a player can do, and
 * `screenReaderUser.ts` what a player who can't see the screen can do. A journey that needs other settings for the
 * service exports them from its file: `export const settings = { residents: 12 };`.
 *
 *   npx tsx e2e/run.ts gift        runs the journeys with "gift" in their title or file name
 *   PAVRA_PLAIN=1 npx tsx …        runs them without the service's extras (service/extras.ts), though some need these
 *
 * An error on the page's console fails the journey. If an error is expected, announce it first:
 * `player.expectError(/409/)`. The screens of a failed journey are saved in .cache/journeys.
 */
import type { Browser, BrowserContext } from 'playwright-core';
import { startService } from '../service/app';
import type { ServiceSettings } from '../service/settings';
import { addCssRules, PHONE_BROWSER_SETTINGS, Player, prepareBrowserContext } from './player';

export type Journeys = Record<string, (world: JourneyWorld) => Promise<void>>;

/**
 * Settings that shorten the pauses meant for people, and make the service use the same random numbers for deals and
 * residents in every run.
 */
const QUICK_SETTINGS: Partial<ServiceSettings> = { seed: 7, countdownMs: 300, botMs: 60, pauseMs: 300 };

/**
 * Preferences that turn off music and sounds, except the ringing of calls. Decoding and mixing them takes a tenth of a
 * page's CPU time. First starts keep the sound.
 */
const SILENT_PREFS = { music: false, sound: false, gameSound: false };

/** Everything that one journey has to itself: a service and the players who use it. */
export class JourneyWorld {
  address = '';
  readonly players: Player[] = [];
  private readonly contexts: BrowserContext[] = [];
  private app?: Awaited<ReturnType<typeof startService>>['app'];
  private phoneCount = 0;
  private readonly expected: RegExp[] = [];

  constructor(
    private readonly browser: Browser,
    private readonly settings: Partial<ServiceSettings>,
    private readonly decorated = false,
  ) {}

  /** Starts the service. After `stopService`, it starts at the same address and loads what it had saved. */
  startService = async () => {
    const port = this.address ? Number(new URL(this.address).port) : 0;
    const { app, address } = await startService({ ...QUICK_SETTINGS, ...this.settings, port });
    this.app = app;
    this.address = address;
  };

  /** Ignores errors that match this pattern, on every phone that starts from now on. */
  expectError(error: RegExp) {
    this.expected.push(error);
  }

  /** The service's state. A journey can change it to begin in the middle of a match. */
  get state() {
    return this.app!.service.state;
  }

  /**
   * Sets the `playId` of all matches that start from now on. On a phone that deals the tiles itself, the same `playId`
   * always deals the same tiles, unless the service is `plain` and doesn't send the id. With 0, every match gets a
   * `playId` of its own again.
   */
  setPlayId = (playId: number) => {
    this.app!.service.settings.playId = playId;
  };

  stopService = async () => {
    // The browser logs requests that fail without a response.
    for (const player of this.players)
      player.expectError(/ERR_(CONNECTION|SOCKET|CONTENT_LENGTH|EMPTY_RESPONSE)|WebSocket connection/);
    await this.app?.close();
  };

  /**
   * Opens the app on a new phone. This is a first start, unless `stored` has the data that an earlier one would have
   * left in the browser. `path` can also be the full address of a proxy from `startNetworkProxy`, which can cut off
   * this player.
   */
  firstStart = async (path = '/', stored?: Record<string, string>) => {
    const context = await this.browser.newContext(PHONE_BROWSER_SETTINGS);
    this.contexts.push(context);
    await prepareBrowserContext(context);
    const player = new Player(await context.newPage());
    this.players.push(player);
    for (const error of this.expected) player.expectError(error);
    if (stored) {
      await player.page.addInitScript((stored) => {
        if (origin !== 'null' && localStorage.length === 0) Object.assign(localStorage, stored);
      }, stored);
      if (!this.decorated) {
        // Leave the page unpainted. Most journeys only need the positions and names of elements, and without a GPU,
        // painting would take a third of the time.
        await player.page.addInitScript(addCssRules, 'html { opacity: 0 }');
        await player.page.addInitScript(haltDecoration);
      }
    }
    await player.page.goto(new URL(path, this.address).href);
    return player;
  };

  /** Opens the app as a guest who has used it before, on the first tab. */
  newPlayer = (path?: string) => this.comeBack('/v1/auth/guest', {}, path);

  /**
   * Like `newPlayer`, but signs in with the Google account of "Elif Yıldız", "Mert Kaya" or another name. Unlike
   * guests, these players can also follow other players and send them gifts and private messages.
   */
  newMember = (name: string, path?: string) => {
    const address = `${name.toLocaleLowerCase('tr').replace(' ', '.')}@ornek.test`;
    return this.comeBack('/v1/auth/google', { idToken: `local-google:${address}` }, path);
  };

  /** Signs in outside the app, then opens the app with the data that it would have stored on an earlier start. */
  private async comeBack(signInPath: string, credentials: object, path?: string) {
    // Except for the first one, phones opened here count as slow, like many real ones, and leave out decorations.
    const isSlow = this.phoneCount > 0;
    this.phoneCount += 1;
    const { guestKey, ...session } = await this.ask('POST', signInPath, credentials);
    const token = session.tokens.access_token;
    const consent = { birthDate: '1994-05-14', adult: true, terms: true, deviceId: `inst_${token}` };
    await this.ask('POST', '/v1/me/compliance', consent, token);
    session.user = (await this.ask('PATCH', '/v1/me', { gender: 'F', city: 'Ankara' }, token)).user;
    const player = await this.firstStart(path, {
      okey_app_prefs_v1: JSON.stringify({ onboardingSeen: '1', ...(!this.decorated && SILENT_PREFS) }),
      'device-verdict': JSON.stringify({ slow: isSlow }),
      '@pavra/install_id_v1': consent.deviceId,
      '@pavra/session_v1': JSON.stringify(session),
      ...(guestKey && { '@pavra/guest_key_v1': guestKey }),
    });
    await player.see('Oyna');
    return player;
  }

  // biome-ignore lint/suspicious/noExplicitAny: only fields that a phone stores are read from the response
  private async ask(method: string, path: string, body: object, token = ''): Promise<Record<string, any>> {
    const headers = { 'content-type': 'application/json', ...(token && { authorization: `Bearer ${token}` }) };
    const response = await fetch(this.address + path, { method, headers, body: JSON.stringify(body) });
    if (!response.ok) throw new Error(`${path}: ${response.status} ${await response.text()}`);
    return response.json();
  }

  async close() {
    await Promise.all(this.contexts.map((context) => context.close()));
    await this.app?.close();
  }
}

/** Pauses endless CSS animations. They are only decoration, and use CPU time even on an unpainted page. */
function haltDecoration() {
  document.addEventListener('animationstart', ({ target }) => {
    for (const animation of (target as Element).getAnimations())
      if (animation.effect?.getTiming().iterations === Number.POSITIVE_INFINITY) animation.pause();
  });
}
