import { GAMES } from '../../../src/core/catalog';
import { foldSearch } from '../../../src/core/turkish';
import { HOSTED_GAME_DEFINITIONS } from '../../../src/games/hosts';
import type { Rng } from '../../../src/games/random';
import { type PrivateChats, peerIdOf } from '../../chats';
import { findAllPlayers, followersOf, hasBlockBetween, isOnline } from '../../players';
import { follow } from '../../profiles';
import type { Service } from '../../service';
import type { Account, HostedMatch, Message, Table, Thread } from '../../state';
import { linesSince, type TableChats, tellsOfGift } from '../../tableChat';
import { isStartingOrPlaying, mayTalkInMatch, seatOf, type Tables } from '../../tables';
import { recordProfileView } from '../../visits';
import { RecentLines } from '../recentLines';
import {
  asksToPlay,
  fillPlaceholdersInLines,
  greets,
  inTypingStyle,
  isDistress,
  mentionsFirstName,
  smallTalkAnswersTo,
} from '../smallTalk';
import {
  ASK_TO_START_LINES,
  CONFESSIONS,
  CONGRATULATIONS,
  GIFT_THANKS,
  NO_VOICE_EXCUSES,
  PHOTO_THANKS,
  REMATCH_OFFER_LINES,
  WELCOMES,
} from './lines';

const DAY = 24 * 3_600_000;
/** Simulated seconds before residents invite the same player again. */
const REINVITE_AFTER_S = 900;
/** How many simulated seconds everybody has to be ready before residents first urge the owner to start. */
const URGE_AFTER_S = 5;
/**
 * How long a seat is kept for people who may come over. This is real time, because people don't hurry when the
 * simulation does.
 */
const FRIEND_SEAT_MS = 60_000;
/** How long a seat is kept for an invited player. This is real time, not simulated time. */
const INVITED_SEAT_MS = 60_000;
/** How much sooner residents take the last seat at a new table if no other person could come. */
const NO_FRIENDS_HEAD_START_MS = 40_000;
/**
 * Replaces `FRIEND_SEAT_MS` once the first person at the table is ready. Isn't 0, because friends may still be on their
 * way.
 */
const READY_OWNER_SEAT_MS = 30_000;
const MAX_FOLLOWERS = 12;

type WrittenLine = Pick<Message, 'from' | 'text'>;

/**
 * Returns the latest cry for help or sad news from the author of this message, if it's recent. The resident should
 * answer that, even if the message itself is only a short addition such as "sağ ol" or "yok". A greeting or a request
 * to play changes the subject, so nothing is returned then.
 */
function recentGraveText(lines: readonly WrittenLine[], { from, text }: WrittenLine): string | undefined {
  if (greets(text) || asksToPlay(text)) return;
  const answers = lines.filter((other) => other.from !== from);
  const recentLines = answers.length > 1 ? lines.slice(lines.indexOf(answers.at(-2)!)) : lines;
  return recentLines.findLast((other) => other.from === from && isDistress(other.text))?.text;
}

/** What `ResidentInteractions` needs from the simulation. */
interface Town {
  rng: Rng;
  /** What residents have said at the tables since the service started. */
  recentLines: RecentLines;
  /** The ids of the residents who are online. */
  out: Set<string>;
  /** Returns the online residents who could join another table. */
  free(): Account[];
  later(seconds: number, act: () => void): void;
  /** Opens a table for this owner, with a stake that the guest can pay. */
  openTable(owner: Account, guest: Account): Table | undefined;
}

/** How residents treat the people they meet: they talk, view profiles, follow and invite. */
export class ResidentInteractions {
  /**
   * Per table: the last line that residents have read, the people whom they no longer have to welcome, the last match
   * they have talked about, and whether they no longer have to say that they write instead of speaking.
   */
  private readonly known = new WeakMap<
    Table,
    { line?: string; guests: Set<string>; match?: HostedMatch; isSilent?: boolean }
  >();
  /** Per player who may accept: the table they were last invited to, and when. */
  private readonly invitations = new Map<string, { tableId: string; at: number }>();
  /** Per table: when a person there last opened the list of followers to invite, or invited one. */
  private readonly inviteListUsedAt = new WeakMap<Table, number>();
  private readonly recentlyInvited = new Set<string>();
  /** Per table: when the owner was last due for a reminder that everybody is ready. */
  private readonly urged = new WeakMap<Table, number>();

  constructor(
    private readonly service: Service,
    private readonly tables: Tables,
    private readonly tableChat: TableChats,
    private readonly chats: PrivateChats,
    private readonly town: Town,
  ) {
    // Treat all older lines as read and all players at the tables as welcomed. Otherwise residents would react to them
    // again after a restart.
    for (const table of service.state.tables.values()) {
      const guests = new Set(table.seats.map(({ playerId }) => playerId));
      this.known.set(table, { line: table.chat.at(-1)?.id, guests, isSilent: true });
    }
  }

  private chance = (probability: number) => this.town.rng() < probability;
  private pick = <Value>(list: readonly Value[]): Value | undefined => list[Math.floor(this.town.rng() * list.length)];
  private between = (min: number, max: number) => min + this.town.rng() * (max - min);
  private accountOf = (id: string) => this.service.state.accounts.get(id);
  private present = () => [...this.town.out].flatMap((id) => this.accountOf(id) ?? []);
  private residentsAt = (table: Table) =>
    table.seats.flatMap(({ playerId }) => this.accountOf(playerId) ?? []).filter((one) => one.resident);

  /** Says one of these lines at the table now. */
  say(table: Table, resident: Account, lines: readonly string[]) {
    if (!seatOf(table, resident.id) || !mayTalkInMatch(table, resident.id)) return;
    const line = this.town.recentLines.next(fillPlaceholdersInLines(resident, lines), this.town.rng);
    if (!line) return;
    this.town.recentLines.add(line);
    this.tableChat.write(table, resident, inTypingStyle(resident, line));
  }

  /**
   * Says one of these lines if there are people at the table. Waits a few seconds first, because a person would also
   * need time to react and type.
   */
  greet(table: Table, resident: Account, lines: readonly string[]) {
    if (this.tables.realPeople(table).length > 0)
      this.town.later(this.between(3, 7), () => this.say(table, resident, lines));
  }

  /**
   * Reminds the owner that everybody is ready, in case the owner thinks that the free seats have to be taken first. If
   * nothing changes, each reminder comes only when the owner has waited three times as long as at the previous one.
   */
  urge(table: Table) {
    const now = Date.now();
    const readyAt = Math.max(...table.seats.map(({ readySince = 0 }) => readySince));
    const waitedUntil = (at: number) => ((at - readyAt) / 1000) * this.service.settings.pace;
    if (waitedUntil(now) < Math.max(URGE_AFTER_S, 3 * waitedUntil(this.urged.get(table) ?? 0))) return;
    this.urged.set(table, now);
    const resident = this.pick(this.residentsAt(table));
    if (resident) this.say(table, resident, ASK_TO_START_LINES);
  }

  /**
   * Lets residents welcome people who have sat down, say that they only write, talk about a match that has ended, and
   * answer messages.
   */
  listen(table: Table) {
    const notes = this.known.get(table) ?? { guests: new Set([table.ownerId]) };
    this.known.set(table, notes);
    const others = this.residentsAt(table);
    for (const { id } of this.tables.realPeople(table)) {
      const welcomer = !notes.guests.has(id) && this.pick(others);
      notes.guests.add(id);
      if (welcomer) this.greet(table, welcomer, WELCOMES);
    }
    const talker = this.pick(others);
    // Residents can't speak. In voice games, one of them tells people to look at the chat, because the chat panel may
    // be closed at the beginning of a match.
    if (talker && GAMES[table.gameType].voice && !notes.isSilent) {
      notes.isSilent = true;
      this.greet(table, talker, NO_VOICE_EXCUSES);
    }
    if (talker && !table.play && table.match?.settled && notes.match !== table.match) {
      notes.match = table.match;
      const confessor = this.confess(table, table.match);
      const partner = this.pick(others.filter((one) => one !== confessor)) ?? talker;
      // This resident will probably suggest another match, so they have to stay. Being ready keeps them here as long as
      // there are guests.
      this.tables.setReady(partner, table.id, true);
      const outcomes = this.outcomesOf(table, table.match);
      const hasLost = outcomes.get(partner.id) === 'lose';
      const isWon = this.tables.realPeople(table).some(({ id }) => outcomes.get(id) === 'win');
      this.greet(table, partner, hasLost && isWon ? CONGRATULATIONS : REMATCH_OFFER_LINES);
    }

    const newLines = linesSince(table, notes.line);
    notes.line = table.chat.at(-1)?.id;
    const line = newLines.findLast(({ userId }) => this.accountOf(userId)?.resident === false);
    if (!line) return;
    // "Tuğçe, neden Şükrü?" is addressed to the player named first.
    const indexOf = ({ name }: Account) => foldSearch(line.text).indexOf(foldSearch(name.split(' ')[0]));
    const [addressee] = others
      .filter((other) => line.text.includes(other.name) || mentionsFirstName(line.text, other))
      .sort((a, b) => indexOf(a) - indexOf(b));
    const isGift = tellsOfGift(line.text);
    // In voice games, chat during a match belongs to the game.
    if (table.play && GAMES[table.gameType].voice && !isGift) return;
    // By default, the resident who spoke last answers a line that names no resident.
    const speaker = table.chat.findLast(({ userId }) => others.some(({ id }) => id === userId))?.userId ?? '';
    // A greeting that names no resident is returned by one who hasn't said anything yet, if there is one.
    const isQuiet = ({ id }: Account) => table.chat.every(({ userId }) => userId !== id);
    const greeter = greets(line.text) ? this.pick(others.filter(isQuiet)) : undefined;
    const responder = addressee ?? (isGift ? undefined : (greeter ?? this.accountOf(speaker) ?? talker));
    const messages = table.chat.map(({ userId: from, text }) => ({ from, text }));
    const graveText = recentGraveText(messages, { from: line.userId, text: line.text });
    const lines = isGift ? GIFT_THANKS : smallTalkAnswersTo(graveText ?? line.text, 'here');
    if (responder) this.town.later(this.between(2, 6), () => this.say(table, responder, lines));
  }

  /** Returns each player's outcome by id. */
  private outcomesOf({ gameType }: Table, { state, playerIds }: HostedMatch) {
    const outcomes = HOSTED_GAME_DEFINITIONS[gameType].engine.matchOutcome(state) ?? [];
    return new Map(outcomes.map(({ outcome }, seat) => [playerIds[seat], outcome]));
  }

  /** Lets a resident who was a vampire or a spy talk about the match, and returns that resident, if there is one. */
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

  /** Answers a private message. A resident who is offline comes online later to read it. */
  answer(thread: Thread, from: Account, message: Message) {
    const peer = this.accountOf(peerIdOf(thread, from));
    if (!peer?.resident || from.resident) return;
    if (!this.town.out.has(peer.id)) {
      this.town.later(this.between(60, 300), () => {
        this.town.out.add(peer.id);
        peer.seenAt = Date.now();
        this.readMail(peer);
      });
      return;
    }
    const table = this.tables.of(peer.id);
    const isTogether = table !== undefined && seatOf(table, from.id) !== undefined;
    // A resident who has gone offline by then doesn't count as having read the message.
    this.town.later(this.between(2, 6), () => {
      if (this.town.out.has(peer.id)) this.chats.markRead(thread, peer.id);
    });
    // The gift was probably given at the table, so the thanks are said there.
    if (message.type === 'gift' && isTogether) return;
    this.town.later(this.between(7, 15), () => {
      const isLast = thread.messages.findLast((other) => other.from === from.id) === message;
      if (!isLast || hasBlockBetween(from, peer)) return;
      // A resident who is asked to play wants to be invited, and people can invite only their followers to a table.
      if (asksToPlay(message.text)) follow(this.service, peer, from);
      const graveText = recentGraveText(thread.messages, message);
      const thanks = graveText ? undefined : { gift: GIFT_THANKS, image: PHOTO_THANKS }[message.type as string];
      const lines = thanks ?? smallTalkAnswersTo(graveText ?? message.text, isTogether ? 'here' : 'away');
      const ownLines = new RecentLines();
      for (const other of thread.messages) if (other.from === peer.id) ownLines.add(other.text);
      const text = ownLines.next(
        fillPlaceholdersInLines(peer, lines).map((line) => inTypingStyle(peer, line)),
        this.town.rng,
      );
      if (text) this.chats.add(thread, peer.id, { text, type: 'text' });
    });
  }

  /** Answers messages that the resident hasn't read yet. */
  readMail(resident: Account) {
    for (const thread of this.service.state.threads.values()) {
      const last = thread.members.includes(resident.id) && thread.messages.at(-1);
      const from = last && last.from !== resident.id && this.accountOf(last.from);
      if (from && last.at > (thread.readAt[resident.id] ?? 0)) this.answer(thread, from, last);
    }
  }

  /**
   * Now and then lets a resident view the player's profile, and perhaps follow the player. The more visitors the player
   * has had in the last 24 hours, the less often this happens. No resident views the profile during a match or its
   * countdown, because the notice would distract the player.
   */
  notice(guest: Account) {
    const table = this.tables.of(guest.id);
    if (table && isStartingOrPlaying(table)) return;
    const today = guest.viewers.filter(({ at }) => Date.now() - at < DAY).length;
    if (!this.chance(0.015 / (1 + 2 * today))) return;
    const strangers = this.present().filter(
      (resident) => !hasBlockBetween(resident, guest) && !guest.viewers.some(({ id }) => id === resident.id),
    );
    // Residents at the same table come first.
    const resident = this.pick(strangers.filter(({ id }) => table && seatOf(table, id))) ?? this.pick(strangers);
    if (!resident) return;
    recordProfileView(this.service, resident, guest);
    if (followersOf(this.service, guest.id).length >= MAX_FOLLOWERS || this.chance(0.6)) return;
    this.town.later(this.between(8, 25), () => {
      if (!hasBlockBetween(resident, guest)) follow(this.service, resident, guest);
    });
  }

  /** Now and then lets a resident invite the player to a new table. One of the two has to follow the other. */
  invite(guest: Account) {
    if (this.recentlyInvited.has(guest.id) || this.tables.of(guest.id) || !this.chance(0.01)) return;
    const knows = (one: Account) => one.following.includes(guest.id) || guest.following.includes(one.id);
    const friend = this.pick(this.town.free().filter((one) => knows(one) && !hasBlockBetween(one, guest)));
    if (!friend) return;
    const previous = this.tables.of(friend.id);
    if (previous) this.tables.leave(friend, previous.id, false);
    const table = this.town.openTable(friend, guest);
    if (!table) return;
    this.tables.invite(table, friend, guest);
    this.expect(guest, table);
    this.recentlyInvited.add(guest.id);
    this.town.later(REINVITE_AFTER_S, () => this.recentlyInvited.delete(guest.id));
  }

  expect({ id }: Account, table: Table) {
    this.invitations.set(id, { tableId: table.id, at: Date.now() });
  }

  /** Notes that somebody at the table wants to invite others. `keptSeats` takes this into account. */
  makeRoom(table: Table) {
    this.inviteListUsedAt.set(table, Date.now());
  }

  /**
   * Returns the people who are neither at this table nor in a match elsewhere. Those who are offline count only if they
   * are followers, because followers can be invited.
   */
  private freeFriends = (table: Table, isFollower: (one: Account) => boolean) =>
    findAllPlayers(this.service).filter((one) => {
      if (one.resident || !(isOnline(one) || isFollower(one))) return false;
      const other = this.tables.of(one.id);
      return other !== table && !other?.play;
    });

  /**
   * Returns how many seats to keep free: one for each invited player who may still accept, or one for each person who
   * may come over, whichever is more. These people may come over:
   * - while the table is new: everybody who is online without a seat
   * - for a while after somebody has used the invite list: followers of the people at the table
   *
   * Until the first person at the table is ready, at least one seat is kept for a while, because players can still
   * become followers. At a resident's table, only invited players count until somebody uses the invite list.
   */
  keptSeats(table: Table): number {
    const now = Date.now();
    const invitedCount = [...this.invitations].filter(
      ([id, { tableId, at }]) => tableId === table.id && now - at < INVITED_SEAT_MS && !seatOf(table, id),
    ).length;
    const people = this.tables.realPeople(table);
    const lookedAt = this.inviteListUsedAt.get(table) ?? 0;
    if (people.length === 0 || (!lookedAt && this.accountOf(table.ownerId)?.resident)) return invitedCount;

    // The first person is the owner, unless a resident owns the table.
    const isReady = seatOf(table, people[0].id)?.ready;
    const isRecent = (at: number) => now < at + (isReady ? READY_OWNER_SEAT_MS : FRIEND_SEAT_MS);
    const isFollower = (one: Account) => people.some(({ id }) => one.following.includes(id));
    const isAwaited = (one: Account) =>
      (isRecent(lookedAt) && isFollower(one)) ||
      (isRecent(table.createdAt) && isOnline(one) && !this.tables.of(one.id));
    const friends = this.freeFriends(table, isFollower);
    const newSince = table.createdAt - (friends.length > 0 ? 0 : NO_FRIENDS_HEAD_START_MS);
    const isLastKept = !isReady && (isRecent(lookedAt) || isRecent(newSince));
    return Math.max(invitedCount, friends.filter(isAwaited).length, Number(isLastKept));
  }
}
