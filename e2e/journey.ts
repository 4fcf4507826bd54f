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
 * `newPlayer` gives a signed-in player on the first tab, `firstStart` one who opens the app for the first time; call
 * either again for a second player. What a player can do stands in player.ts. A journey that needs other start
 * settings of the service exports them from its file: `export const settings = { residents: 12 };`.
 *
 *   npx tsx e2e/run.ts gift        runs the journeys whose file or name holds "gift"
 *
 * An error on the page's console fails a journey. One that belongs to it is named first: `player.expectError(/409/)`.
 * The screens of a failed journey are saved in .cache/journeys.
 */
import type { Browser, BrowserContext } from 'playwright-core';
import { startService } from '../service/app';
import type { Settings } from '../service/settings';
import { PHONE, Player, preparePages } from './player';
import { signIn } from './signIn';

export type Journeys = Record<string, (world: World) => Promise<void>>;

/** Waits that a person needs are short here, and every run deals the same tiles. */
const QUICK: Partial<Settings> = { seed: 7, countdownMs: 300, botMs: 60, pauseMs: 300 };

/** What a journey has to itself: a service, and the players who use it. */
export class World {
  address = '';
  readonly players: Player[] = [];
  private readonly contexts: BrowserContext[] = [];
  private app?: Awaited<ReturnType<typeof startService>>['app'];

  constructor(
    private readonly browser: Browser,
    private readonly settings: Partial<Settings>,
  ) {}

  /** Starts the service, after a stop at the same address and with what it had saved. */
  startService = async () => {
    const port = this.address ? Number(new URL(this.address).port) : 0;
    const { app, address } = await startService({ ...QUICK, ...this.settings, port });
    this.app = app;
    this.address = address;
  };

  /** What the service knows. A journey that begins in the middle of a match sets its scene here. */
  get state() {
    return this.app!.service.state;
  }

  stopService = async () => {
    // The browser itself logs each request that nobody answers.
    for (const player of this.players) player.expectError(/ERR_CONNECTION|WebSocket connection/);
    await this.app?.close();
  };

  /** Someone who opens the app for the first time, at another address when the way there is a cable of its own. */
  firstStart = async (path = '/') => {
    const context = await this.browser.newContext(PHONE);
    this.contexts.push(context);
    await preparePages(context);
    const player = new Player(await context.newPage());
    this.players.push(player);
    await player.page.goto(new URL(path, this.address).href);
    return player;
  };

  /** Someone who has just signed in as a guest and sees the first tab. */
  newPlayer = async () => {
    const player = await this.firstStart();
    await signIn(player);
    return player;
  };

  /** Someone with a Google account, who may also talk, give and follow: "Elif Yıldız" or "Mert Kaya". */
  newMember = async (account: string) => {
    const player = await this.firstStart();
    await signIn(player, account);
    return player;
  };

  async close() {
    await Promise.all(this.contexts.map((context) => context.close()));
    await this.app?.close();
  }
}
