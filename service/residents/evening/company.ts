import { GAMES } from '../../../src/core/catalog';
import { foldSearch } from '../../../src/core/turkish';
import { HOSTED_GAMES } from '../../../src/games/hosts';
import type { Rng } from '../../../src/games/random';
import { type Chats, peerOf } from '../../chats';
import { follow } from '../../people';
import { blockBetween, everybody, followersOf, isOnline } from '../../players';
import type { Service } from '../../service';
import type { Account, HostedMatch, Message, Table, Thread } from '../../state';
import { linesSince, type TableChat, tellsOfGift } from '../../tableChat';
import { isHeard, isLocked, seatOf, type Tables } from '../../tables';
import { visit } from '../../visits';
import { Heard } from '../heard';
import { answersTo, asksToPlay, callsFor, greets, isGrave, ownLines, typedBy } from '../smallTalk';
import {
  AFTER_A_MATCH,
  CONFESSIONS,
  CONGRATULATIONS,
  READY_TO_BEGIN,
  THANKS,
  TO_PHOTO,
  WELCOMES,
  WITHOUT_VOICE,
} from './lines';

const DAY = 24 * 3_600_000;
/** In seconds of the evening. */
const INVITED_AGAIN = 900;
const URGED_AFTER = 5;
/** A seat waits for people, who take their time however hurried the evening is. */
const FOR_FRIENDS_MS = 60_000;
const FOR_CALLED_MS = 60_000;
/** How much sooner company comes to a new table if no friend could come. */
const WITHOUT_FRIENDS_MS = 40_000;
/** Whoever taps "Hazırım" at once may still have friends on their way. */
const FOR_READY_MS = 30_000;
const MOST_FOLLOWERS = 12;

type Written = Pick<Message, 'from' | 'text'>;

/**
 * What weighs more than the line that was just written. Whoever mourns or cries for help goes on with a short one, before the
 * answer or after it: their "sağ ol" or "yok" is no small talk. To greet or to ask for a match is.
 */
function graveLately(lines: readonly Written[], { from, text }: Written): string | undefined {
  if (greets(text) || asksToPlay(text)) return;
  const answers = lines.filter((other) => other.from !== from);
  const lately = answers.length > 1 ? lines.slice(lines.indexOf(answers.at(-2)!)) : lines;
  return lately.findLast((other) => other.from === from && isGrave(other.text))?.text;
}

/** What the evening lends those who are out. */
interface Town {
  rng: Rng;
  /** What was said at the tables tonight. */
  heard: Heard;
  /** Who is here now. */
  out: Set<string>;
  /** Who could get up and play elsewhere. */
  free(): Account[];
  later(seconds: number, act: () => void): void;
  /** A table of this owner's, which the guest can pay. */
  openTable(owner: Account, guest: Account): Table | undefined;
}

/** How the evening's players treat the people they meet: they talk, look, follow and invite. */
export class Company {
  /** What has been heard at each table, who has been welcomed there, and the last match that was talked about. */
  private readonly known = new WeakMap<
    Table,
    { line?: string; guests: Set<string>; match?: HostedMatch; isSilent?: boolean }
  >();
  /** To which table each one was called last, and when. */
  private readonly calls = new Map<string, { tableId: string; at: number }>();
  /** When somebody at a table last opened the list of followers to invite, or invited one. */
  private readonly looks = new WeakMap<Table, number>();
  private readonly lately = new Set<string>();
  /** When the owner of a table was last told that everybody is ready. */
  private readonly urged = new WeakMap<Table, number>();

  constructor(
    private readonly service: Service,
    private readonly tables: Tables,
    private readonly tableChat: TableChat,
    private readonly chats: Chats,
    private readonly town: Town,
  ) {
    // What was said before a stop of the service is no news, and nobody is welcomed twice.
    for (const table of service.state.tables.values()) {
      const guests = new Set(table.seats.map(({ playerId }) => playerId));
      this.known.set(table, { line: table.chat.at(-1)?.id, guests, isSilent: true });
    }
  }

  private chance = (share: number) => this.town.rng() < share;
  private pick = <Value>(list: readonly Value[]): Value | undefined => list[Math.floor(this.town.rng() * list.length)];
  private between = (least: number, most: number) => least + this.town.rng() * (most - least);
  private accountOf = (id: string) => this.service.state.accounts.get(id);
  private present = () => [...this.town.out].flatMap((id) => this.accountOf(id) ?? []);
  private residentsAt = (table: Table) =>
    table.seats.flatMap(({ playerId }) => this.accountOf(playerId) ?? []).filter((one) => one.resident);

  /** Says one of these lines at the table now. */
  say(table: Table, one: Account, lines: readonly string[]) {
    if (!seatOf(table, one.id) || !isHeard(table, one.id)) return;
    const line = this.town.heard.next(ownLines(one, lines), this.town.rng);
    if (!line) return;
    this.town.heard.add(line);
    this.tableChat.write(table, one, typedBy(one, line));
  }

  /** Whoever has just sat down is shown to the others first. */
  greet(table: Table, one: Account, lines: readonly string[]) {
    if (this.tables.realPeople(table).length > 0)
      this.town.later(this.between(3, 7), () => this.say(table, one, lines));
  }

  /**
   * Everybody is ready, and the owner may think that the free seats have to be taken first. Whoever has heard it and waits on
   * will know why: nobody says it again before they have waited three times as long.
   */
  urge(table: Table) {
    const now = Date.now();
    const readyAt = Math.max(...table.seats.map(({ readySince = 0 }) => readySince));
    const waitedUntil = (at: number) => ((at - readyAt) / 1000) * this.service.settings.pace;
    if (waitedUntil(now) < Math.max(URGED_AFTER, 3 * waitedUntil(this.urged.get(table) ?? 0))) return;
    this.urged.set(table, now);
    const one = this.pick(this.residentsAt(table));
    if (one) this.say(table, one, READY_TO_BEGIN);
  }

  /** Welcomes people who have sat down, talks of the match that has ended, and answers what is said. */
  listen(table: Table) {
    const known = this.known.get(table) ?? { guests: new Set([table.ownerId]) };
    this.known.set(table, known);
    const others = this.residentsAt(table);
    for (const { id } of this.tables.realPeople(table)) {
      const host = !known.guests.has(id) && this.pick(others);
      known.guests.add(id);
      if (host) this.greet(table, host, WELCOMES);
    }
    const talker = this.pick(others);
    // Where people play by talking, the chat of a match is closed at first. Somebody has to say that it is worth opening.
    if (talker && GAMES[table.gameType].voice && !known.isSilent) {
      known.isSilent = true;
      this.greet(table, talker, WITHOUT_VOICE);
    }
    if (talker && !table.play && table.match?.settled && known.match !== table.match) {
      known.match = table.match;
      const confessor = this.confess(table, table.match);
      const keen = this.pick(others.filter((one) => one !== confessor)) ?? talker;
      // Whoever asks for another match doesn't get up before it.
      this.tables.setReady(keen, table.id, true);
      const outcomes = this.outcomesOf(table, table.match);
      const hasLost = outcomes.get(keen.id) === 'lose';
      const isWon = this.tables.realPeople(table).some(({ id }) => outcomes.get(id) === 'win');
      this.greet(table, keen, hasLost && isWon ? CONGRATULATIONS : AFTER_A_MATCH);
    }

    const fresh = linesSince(table, known.line);
    known.line = table.chat.at(-1)?.id;
    const line = fresh.findLast(({ userId }) => this.accountOf(userId)?.resident === false);
    if (!line) return;
    // "Tuğçe, neden Şükrü?" asks the one who is named first.
    const placeOf = ({ name }: Account) => foldSearch(line.text).indexOf(foldSearch(name.split(' ')[0]));
    const [asked] = others
      .filter((other) => line.text.includes(other.name) || callsFor(line.text, other))
      .sort((a, b) => placeOf(a) - placeOf(b));
    const isGift = tellsOfGift(line.text);
    // Where people play by talking, what is said in a match belongs to it.
    if (table.play && GAMES[table.gameType].voice && !isGift) return;
    // Who has spoken last is meant, as long as nobody is called by name.
    const speaker = table.chat.findLast(({ userId }) => others.some(({ id }) => id === userId))?.userId ?? '';
    // Who has said hello already leaves it to somebody else.
    const isQuiet = ({ id }: Account) => table.chat.every(({ userId }) => userId !== id);
    const greeter = greets(line.text) ? this.pick(others.filter(isQuiet)) : undefined;
    const one = asked ?? (isGift ? undefined : (greeter ?? this.accountOf(speaker) ?? talker));
    const written = table.chat.map(({ userId: from, text }) => ({ from, text }));
    const grave = graveLately(written, { from: line.userId, text: line.text });
    const lines = isGift ? THANKS : answersTo(grave ?? line.text, 'here');
    if (one) this.town.later(this.between(2, 6), () => this.say(table, one, lines));
  }

  /** By player id. */
  private outcomesOf({ gameType }: Table, { state, playerIds }: HostedMatch) {
    const outcomes = HOSTED_GAMES[gameType].engine.matchOutcome(state) ?? [];
    return new Map(outcomes.map(({ outcome }, seat) => [playerIds[seat], outcome]));
  }

  /** One of those who had something to hide in the match talks of it. */
  private confess(table: Table, match: HostedMatch) {
    const { players } = match.state as { players?: { role?: string }[] };
    const outcomes = this.outcomesOf(table, match);
    const confessions = this.residentsAt(table).flatMap((one) => {
      const role = players?.[match.playerIds.indexOf(one.id)]?.role ?? '';
      const lines = CONFESSIONS[role]?.[outcomes.get(one.id) ?? ''];
      return lines ? [{ one, lines }] : [];
    });
    const confession = this.pick(confessions);
    if (confession) this.greet(table, confession.one, confession.lines);
    return confession?.one;
  }

  /** Answers a private message. Who is not here reads it later, and is here then. */
  answer(thread: Thread, from: Account, message: Message) {
    const one = this.accountOf(peerOf(thread, from));
    if (!one?.resident || from.resident) return;
    if (!this.town.out.has(one.id)) {
      this.town.later(this.between(60, 300), () => {
        this.town.out.add(one.id);
        one.seenAt = Date.now();
        this.readMail(one);
      });
      return;
    }
    const table = this.tables.of(one.id);
    const isTogether = table !== undefined && seatOf(table, from.id) !== undefined;
    this.town.later(this.between(2, 6), () => this.chats.markRead(thread, one.id));
    // The table has seen the gift, and hears the thanks.
    if (message.type === 'gift' && isTogether) return;
    this.town.later(this.between(7, 15), () => {
      const isLast = thread.messages.findLast((other) => other.from === from.id) === message;
      if (!isLast || blockBetween(from, one)) return;
      // Only followers can be called to a table, and whoever is asked to play wants to be.
      if (asksToPlay(message.text)) follow(this.service, one, from);
      const grave = graveLately(thread.messages, message);
      const thanks = grave ? undefined : { gift: THANKS, image: TO_PHOTO }[message.type as string];
      const lines = thanks ?? answersTo(grave ?? message.text, isTogether ? 'here' : 'away');
      const said = new Heard();
      for (const other of thread.messages) if (other.from === one.id) said.add(other.text);
      const text = said.next(
        ownLines(one, lines).map((line) => typedBy(one, line)),
        this.town.rng,
      );
      if (text) this.chats.add(thread, one.id, { text, type: 'text' });
    });
  }

  /** What was written to somebody who was away. */
  readMail(one: Account) {
    for (const thread of this.service.state.threads.values()) {
      const last = thread.members.includes(one.id) && thread.messages.at(-1);
      const from = last && last.from !== one.id && this.accountOf(last.from);
      if (from && last.at > (thread.readAt[one.id] ?? 0)) this.answer(thread, from, last);
    }
  }

  /**
   * Looks at a profile, and perhaps a follower: soon for a newcomer, and the rarer the more have come today. Whoever is in a
   * match, or about to be, has no eye for the news of it.
   */
  notice(guest: Account) {
    const table = this.tables.of(guest.id);
    if (table && isLocked(table)) return;
    const today = guest.viewers.filter(({ at }) => Date.now() - at < DAY).length;
    if (!this.chance(0.015 / (1 + 2 * today))) return;
    const strangers = this.present().filter(
      (one) => !blockBetween(one, guest) && !guest.viewers.some(({ id }) => id === one.id),
    );
    // Who plays together is curious first.
    const one = this.pick(strangers.filter(({ id }) => table && seatOf(table, id))) ?? this.pick(strangers);
    if (!one) return;
    visit(this.service, one, guest);
    if (followersOf(this.service, guest.id).length >= MOST_FOLLOWERS || this.chance(0.6)) return;
    this.town.later(this.between(8, 25), () => {
      if (!blockBetween(one, guest)) follow(this.service, one, guest);
    });
  }

  /** Somebody who knows the player calls them over to a free seat. */
  invite(guest: Account) {
    if (this.lately.has(guest.id) || this.tables.of(guest.id) || !this.chance(0.01)) return;
    const knows = (one: Account) => one.following.includes(guest.id) || guest.following.includes(one.id);
    const friend = this.pick(this.town.free().filter((one) => knows(one) && !blockBetween(one, guest)));
    if (!friend) return;
    const former = this.tables.of(friend.id);
    if (former) this.tables.leave(friend, former.id, false);
    const table = this.town.openTable(friend, guest);
    if (!table) return;
    this.tables.invite(table, friend, guest);
    this.expect(guest, table);
    this.lately.add(guest.id);
    this.town.later(INVITED_AGAIN, () => this.lately.delete(guest.id));
  }

  expect({ id }: Account, table: Table) {
    this.calls.set(id, { tableId: table.id, at: Date.now() });
  }

  /** Only followers can be invited, so anybody else needs time to become one. */
  makeRoom(table: Table) {
    this.looks.set(table, Date.now());
  }

  /** Players who could come over, also from another waiting room. A push notification reaches followers who are offline. */
  private freeFriends = (table: Table, isFollower: (one: Account) => boolean) =>
    everybody(this.service).filter((one) => {
      if (one.resident || !(isOnline(one) || isFollower(one))) return false;
      const other = this.tables.of(one.id);
      return other !== table && !other?.play;
    });

  /**
   * Returns how many seats to keep free: one for each invited player, one for each player who is online without a seat while
   * the table is new, and one for each follower of anybody at the table after a look at the list or an invitation. Until
   * the owner is ready, at least one is kept in both cases, because players can still become followers.
   */
  keptSeats(table: Table): number {
    const now = Date.now();
    const called = [...this.calls].filter(
      ([id, { tableId, at }]) => tableId === table.id && now - at < FOR_CALLED_MS && !seatOf(table, id),
    ).length;
    const people = this.tables.realPeople(table);
    const lookedAt = this.looks.get(table) ?? 0;
    if (people.length === 0 || (!lookedAt && this.accountOf(table.ownerId)?.resident)) return called;

    // The owner is the first of them, unless a resident owns the table.
    const isReady = seatOf(table, people[0].id)?.ready;
    const isRecent = (at: number) => now < at + (isReady ? FOR_READY_MS : FOR_FRIENDS_MS);
    const isFollower = (one: Account) => people.some(({ id }) => one.following.includes(id));
    const isAwaited = (one: Account) =>
      (isRecent(lookedAt) && isFollower(one)) ||
      (isRecent(table.createdAt) && isOnline(one) && !this.tables.of(one.id));
    const friends = this.freeFriends(table, isFollower);
    const newSince = table.createdAt - (friends.length > 0 ? 0 : WITHOUT_FRIENDS_MS);
    const isLastKept = !isReady && (isRecent(lookedAt) || isRecent(newSince));
    return Math.max(called, friends.filter(isAwaited).length, Number(isLastKept));
  }
}
