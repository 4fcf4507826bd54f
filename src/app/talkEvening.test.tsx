/*
 * Plays random evenings on three simulated phones against the service and then checks that each
 * phone shows what the service has. `spend` starts the service, signs the players in and mixes
 * their actions with at most one trouble at a time. It then waits for the last trouble to end and
 * polls each phone until nothing differs. The seed fixes the sequence of random numbers, and
 * `story` records what happened for the error message.
 */
import type { ChatThread } from '../core/store/records';
import { seededRng } from '../games/random';
import {
  EVENING_TEST_TIMEOUT_MS,
  runEveningTest,
  simulateClockAndNetwork,
  sleepSimulatedMs,
  statusOfTestService,
  TestPhone,
} from './testPhone';

// The service is Node code, which the app's types don't cover.
const { startService } = require('../../service/app');

/** Run this with EVENINGS=200 EVENING=1000 for 200 other evenings. A failed one prints the end of its story. */
const COUNT = Number(process.env.EVENINGS ?? 3);
const FIRST = Number(process.env.EVENING ?? 1);

/**
 * These are simulated milliseconds. At 40 times the speed, an evening's play takes about 2.5 real
 * seconds, and a phone gets about 30 to agree with the service.
 */
const EVENING_MS = 100_000;
const TIMEOUT_MS = 1_200_000;
const TROUBLES = ['cut', 'silent', 'slow', 'app'] as const;

class Evening {
  readonly story: string[] = [];
  private readonly random;
  /**
   * Needs the accelerated clock, so an evening may only be created after `beforeAll`.
   */
  private readonly begun = Date.now();
  private readonly phones: TestPhone[];
  private running!: Awaited<ReturnType<typeof startService>>;
  /**
   * Numbers the messages, so that each text is unique and a lost, doubled or misplaced one shows
   * up in the comparison.
   */
  private said = 0;
  /** The phone whose app was ended or is still starting. */
  private closed: TestPhone | null = null;

  constructor(seed: number) {
    this.random = seededRng(seed);
    this.phones = ['ada', 'ben', 'cem'].map((name) => new TestPhone(name, this.tell));
  }

  private tell = (line: string) => void this.story.push(`${Math.round((Date.now() - this.begun) / 1000)} s  ${line}`);
  private between = (min: number, max: number) => min + this.random() * (max - min);
  private pick = <One,>(list: readonly One[]): One => list[Math.floor(this.random() * list.length)];

  private async begin() {
    this.running = await startService({ port: 0, welcomeChips: 10_000_000 });
    // Must come before the phones start, because their requests fail while `isUp` is false.
    Object.assign(statusOfTestService, { address: this.running.address, isUp: true });
    for (const phone of this.phones) await phone.start();
    for (const phone of this.phones) {
      // Repeat the request: on a busy machine, it may time out on the accelerated clock before the service has
      // responded.
      while (!(await phone.code.loginAsGuest().then(Boolean, () => false))) await sleepSimulatedMs(1000);
      // Guests can't send private messages to other players.
      const account = this.running.app.service.state.accounts.get(phone.app().user.id);
      // Changes the account in the service's own state. The next line makes the same change in the
      // app, so that both sides agree from the outset.
      Object.assign(account, { name: phone.name, provider: 'google', birthDate: '1990-05-10', termsVersion: '1' });
      phone.app().applyRemoteUser({ ...phone.app().user, isGuest: false, authProvider: 'google' });
    }
  }

  /** Does one random thing that a player might do. */
  private act(phone: TestPhone) {
    const { app, code, name } = phone;
    if (phone === this.closed) return;
    const { blockedUserIds, notifications, threads } = app();
    // A closed phone does nothing itself, but others may still write to it or block it.
    const peer = this.pick(this.phones.filter((one) => one !== phone));
    const peerId = peer.app().user.id;
    const thread = threads.length > 0 ? this.pick(threads) : undefined;
    const actions: Record<string, () => unknown> = {
      write: () => {
        this.said += 1;
        app().ensureThread(peerId, peer.app().user);
        app().sendMessage(peerId, `${name} ${this.said}`);
      },
      give: () => {
        app().ensureThread(peerId, peer.app().user);
        // Takes off the same amount as the gift's `cost`. `faults` later compares the chips with
        // the service's count.
        app().addChips(-250);
        app().sendMessage(peerId, 'Çay hediyesi gönderildi', 'gift', { id: 'tea', cost: 250 });
      },
      read: () => thread && app().loadThreadMessages(thread.id),
      look: () => code.refreshChats(code.useAppStore),
      remove: () => thread && code.deleteChat(code.useAppStore, thread),
      block: () => (blockedUserIds.includes(peerId) ? app().unblockUser(peerId) : app().blockUser(peerId)),
      'read a notice': () => notifications[0] && code.markNoticeRead(code.useAppStore, notifications[0].id),
      'read all notices': () => code.markAllNoticesRead(code.useAppStore),
      'clear the notices': () => code.clearNotices(code.useAppStore),
    };
    const frequentActions = ['write', 'write', 'write', 'read', 'read', 'look', 'give'];
    // The names of all nine actions follow the seven frequent entries, so `write` has a chance of
    // 4 in 16 and `block` 1 in 16.
    const action = this.pick([...frequentActions, ...Object.keys(actions)]);
    this.tell(`${name}: ${action} (${peer.name}, ${thread?.id ?? 'no chat'})`);
    // Not awaited, so that actions can overlap with each other and with a trouble.
    void actions[action]();
  }

  private async makeTrouble() {
    const phone = this.pick(this.phones);
    const trouble = this.pick(TROUBLES);
    const durationMs = this.between(500, 25_000);
    this.tell(`-- ${phone.name}: ${trouble}, ${Math.round(durationMs)} ms`);
    if (trouble === 'slow') phone.lagMs = this.between(100, 4000);
    else if (trouble === 'app') {
      // Stays set until the restart is complete, so that `act` leaves this phone alone in the
      // meantime.
      this.closed = phone;
      phone.kill();
    } else phone.changeLine(trouble);
    await sleepSimulatedMs(durationMs);
    phone.lagMs = 0;
    // Sockets that fell silent stay silent even now. The app has to notice that and open new ones.
    phone.changeLine('good');
    if (trouble === 'app') await phone.start();
    this.closed = null;
    this.tell(`-- ${phone.name}: all is well`);
  }

  /** Returns the differences between what the phone shows and what the service reports now. */
  private async faults({ app, code }: TestPhone): Promise<string[]> {
    const { api } = code;
    // Merging with an empty list brings the service's chats into the app's own form, so `lineOf`
    // can describe both sides.
    const listed = code.mergeThreads((await api.chats()).threads!, []);
    const shown = app().threads.filter(({ keepLocal }) => !keepLocal);
    const lineOf = ({ id, lastMessage, unread, lastMine, lastSeen }: ChatThread) =>
      `${id} "${lastMessage}" ${unread} new${lastMine ? `, own${lastSeen ? ', seen' : ''}` : ''}`;
    // Compares the joined lines, so a different order counts as a fault too.
    const compare = (what: string, here: unknown[], there: unknown[]) =>
      here.join('\n') === there.join('\n')
        ? []
        : [`${what} on the phone:\n${here.join('\n')}\nat the service:\n${there.join('\n')}`];
    const chatFaults = await Promise.all(
      listed.map(async ({ id }) => {
        const { messages = [] } = await api.chatMessages(id);
        const here = app().threads.find((thread) => thread.id === id)?.messages ?? [];
        const lineOfMessage = (one: { senderId: string; text: string }) =>
          `${one.senderId === 'me' ? '> ' : ''}${one.text}`;
        return compare(`the talk ${id}`, here.map(lineOfMessage), messages.map(lineOfMessage));
      }),
    );
    const noticeOf = ({ id, read }: { id?: unknown; read?: unknown }) => `${id} ${read}`;
    // Blocked ids are sorted on both sides, because only for them the order doesn't matter.
    return [
      ...compare('the chats', shown.map(lineOf), listed.map(lineOf)),
      ...chatFaults.flat(),
      ...compare('chips', [app().user.chips], [(await api.me()).user!.chips]),
      ...compare('blocked', [...app().blockedUserIds].sort(), [...(await api.blocks()).ids!].sort()),
      ...compare(
        'notices',
        app().notifications.map(noticeOf),
        (await api.notifications()).notifications!.map(noticeOf),
      ),
    ];
  }

  private async mustAgree(phone: TestPhone) {
    let faults: string[] = [];
    // Retries each simulated second, since the app may need a while to catch up after a trouble.
    for (const limit = Date.now() + TIMEOUT_MS; Date.now() < limit; await sleepSimulatedMs(1000)) {
      // Open each chat, which sends the messages that never left the phone.
      for (const { id } of phone.app().threads) await phone.app().loadThreadMessages(id);
      // A failed request counts as a difference and leads to another attempt.
      faults = await this.faults(phone).catch((error: Error) => [error.message]);
      if (faults.length === 0) return;
    }
    throw new Error(`${phone.name}: ${faults.join('; ')}`);
  }

  async spend() {
    await this.begin();
    const startedAt = Date.now();
    let trouble: Promise<void> | null = null;
    while (Date.now() - startedAt < EVENING_MS) {
      this.act(this.pick(this.phones));
      // Each step has a 15% chance of starting a trouble, but only if none is going on. It runs
      // alongside the loop, so players keep acting during it.
      if (!trouble && this.random() < 0.15) {
        trouble = this.makeTrouble().finally(() => {
          trouble = null;
        });
      }
      await sleepSimulatedMs(this.between(100, 3000));
    }
    // Without this, the comparison could begin while a phone is still cut off or closed.
    await trouble;
    this.tell('== From here on nothing happens');
    for (const phone of this.phones) await this.mustAgree(phone);
  }

  async end() {
    for (const phone of this.phones) phone.kill();
    statusOfTestService.isUp = false;
    // Makes requests that are still under way fail, as `phoneFetch` compares this number before
    // and after.
    statusOfTestService.starts += 1;
    // `running` is unset if the service failed to start.
    await this.running?.app.close();
  }
}

let endAll: () => void;
beforeAll(async () => {
  endAll = await simulateClockAndNetwork();
});
// The wrapper is needed because `endAll` has no value yet when this line runs.
afterAll(() => endAll());

// One test per seed: with EVENINGS=2 and EVENING=7, the seeds are 7 and 8.
test.each(Array.from({ length: COUNT }, (_, count) => FIRST + count))(
  'shows the same lists on each phone as the service has, after evening %i of writing, giving, reading, deleting and blocking',
  (seed) => runEveningTest(new Evening(seed)),
  EVENING_TEST_TIMEOUT_MS,
);
