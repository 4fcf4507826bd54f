/**
 * A journey is a whole way through the app in a real browser, against a service of its own.
 *
 * To add one, make a file e2e/SUBJECT.ts; it is found by itself:
 *
 *   import type { Journeys } from './journey';
 *
 *   export const journeys: Journeys = {
 *     'a player sends a gift and sees the chips go': async ({ newPlayer }) => {
 *       const ayse = await newPlayer();
 *       await ayse.tap('Sohbet');
 *       await ayse.see('Henüz mesaj yok');
 *     },
 *   };
 *
 * `newPlayer` gives a guest on the first tab, `newMember` somebody with an account, `firstStart` one who opens the app for
 * the first time; call them again for a second player. What a player can do stands in player.ts, and in listener.ts what one
 * does who only hears the page. A journey that needs other start settings of the service exports them from its file:
 * `export const settings = { residents: 12 };`.
 *
 *   npx tsx e2e/run.ts gift        runs the journeys whose file or name holds "gift"
 *   PAVRA_PLAIN=1 npx tsx …        runs them behind a service that gives no extras (service/extras.ts); a few rest on one
 *
 * An error on the page's console fails a journey. One that belongs to it is named first: `player.expectError(/409/)`.
 * The screens of a failed journey are saved in .cache/journeys.
 */
import type { Browser, BrowserContext } from 'playwright-core';
import { startService } from '../service/app';
import type { Settings } from '../service/settings';
import { dress, PHONE, Player, preparePages } from './player';

export type Journeys = Record<string, (world: World) => Promise<void>>;

/** Waits that a person needs are short here, and every run deals the same tiles. */
const QUICK: Partial<Settings> = { seed: 7, countdownMs: 300, botMs: 60, pauseMs: 300 };

/** Unpacking the sounds and mixing them takes a page a tenth of its work. First starts have them too. */
const SILENT = { music: false, sound: false, gameSound: false };

/** What a journey has to itself: a service, and the players who use it. */
export class World {
  address = '';
  readonly players: Player[] = [];
  private readonly contexts: BrowserContext[] = [];
  private app?: Awaited<ReturnType<typeof startService>>['app'];
  private phones = 0;
  private readonly expected: RegExp[] = [];

  constructor(
    private readonly browser: Browser,
    private readonly settings: Partial<Settings>,
    private readonly decorated = false,
  ) {}

  /** Starts the service, after a stop at the same address and with what it had saved. */
  startService = async () => {
    const port = this.address ? Number(new URL(this.address).port) : 0;
    const { app, address } = await startService({ ...QUICK, ...this.settings, port });
    this.app = app;
    this.address = address;
  };

  /** Errors like this one belong to the journey on each phone that starts from now on. */
  expectError(error: RegExp) {
    this.expected.push(error);
  }

  /** What the service knows. A journey that begins in the middle of a match sets its scene here. */
  get state() {
    return this.app!.service.state;
  }

  /** A phone deals a match by its name: what begins from now on is called so, or again by its time with 0. */
  nameMatches = (playId: number) => {
    this.app!.service.settings.playId = playId;
  };

  stopService = async () => {
    // The browser itself logs each request that nobody answers.
    for (const player of this.players)
      player.expectError(/ERR_(CONNECTION|SOCKET|CONTENT_LENGTH|EMPTY_RESPONSE)|WebSocket connection/);
    await this.app?.close();
  };

  /** Someone who opens the app for the first time, at another address when the way there is a cable of its own. */
  firstStart = async (path = '/', stored?: Record<string, string>) => {
    const context = await this.browser.newContext(PHONE);
    this.contexts.push(context);
    await preparePages(context);
    const player = new Player(await context.newPage());
    this.players.push(player);
    for (const error of this.expected) player.expectError(error);
    if (stored) {
      await player.page.addInitScript((stored) => {
        if (origin !== 'null' && localStorage.length === 0) Object.assign(localStorage, stored);
      }, stored);
      if (!this.decorated) {
        // A journey goes by places and names. Without a graphics card, painting what nobody looks at would take a third of
        // its time.
        await player.page.addInitScript(dress, 'html { opacity: 0 }');
        await player.page.addInitScript(haltDecoration);
      }
    }
    await player.page.goto(new URL(path, this.address).href);
    return player;
  };

  /** A guest who has been here before and sees the first tab. */
  newPlayer = (path?: string) => this.comeBack('/v1/auth/guest', {}, path);

  /** The same with a Google account, who may also talk, give and follow: "Elif Yıldız" or "Mert Kaya". */
  newMember = (name: string, path?: string) => {
    const address = `${name.toLocaleLowerCase('tr').replace(' ', '.')}@ornek.test`;
    return this.comeBack('/v1/auth/google', { idToken: `local-google:${address}` }, path);
  };

  /** Signs in beside the app, which then finds what it keeps of a player between two starts. */
  private async comeBack(signIn: string, proof: object, path?: string) {
    // The first phone draws all there is. The others have turned out to be slow, as many are, and leave out what decorates.
    const isSlow = this.phones > 0;
    this.phones += 1;
    const { guestKey, ...session } = await this.ask('POST', signIn, proof);
    const token = session.tokens.access_token;
    const consent = { birthDate: '1994-05-14', adult: true, terms: true, deviceId: `inst_${token}` };
    await this.ask('POST', '/v1/me/compliance', consent, token);
    session.user = (await this.ask('PATCH', '/v1/me', { gender: 'F', city: 'Ankara' }, token)).user;
    const player = await this.firstStart(path, {
      okey_app_prefs_v1: JSON.stringify({ onboardingSeen: '1', ...(!this.decorated && SILENT) }),
      'device-verdict': JSON.stringify({ slow: isSlow }),
      '@pavra/install_id_v1': consent.deviceId,
      '@pavra/session_v1': JSON.stringify(session),
      ...(guestKey && { '@pavra/guest_key_v1': guestKey }),
    });
    await player.see('Oyna');
    return player;
  }

  // biome-ignore lint/suspicious/noExplicitAny: only what a phone stores is taken from the answer
  private async ask(method: string, path: string, body: object, token = ''): Promise<Record<string, any>> {
    const headers = { 'content-type': 'application/json', ...(token && { authorization: `Bearer ${token}` }) };
    const answer = await fetch(this.address + path, { method, headers, body: JSON.stringify(body) });
    if (!answer.ok) throw new Error(`${path}: ${answer.status} ${await answer.text()}`);
    return answer.json();
  }

  async close() {
    await Promise.all(this.contexts.map((context) => context.close()));
    await this.app?.close();
  }
}

/** What moves for ever only decorates, and keeps even an unpainted page at work. */
function haltDecoration() {
  document.addEventListener('animationstart', ({ target }) => {
    for (const movement of (target as Element).getAnimations())
      if (movement.effect?.getTiming().iterations === Number.POSITIVE_INFINITY) movement.pause();
  });
}
