import { GAMES, type GameKey, isNewGame, seatCount, type TableOptions } from '../src/core/catalog';
import { CONTENT_DEFAULTS } from '../src/core/contentDefaults';
import type { TableMode } from '../src/core/store/records';
import { HOSTED_GAME_DEFINITIONS } from '../src/games/hosts';
import { SAVED_MATCH_MS } from './attendance';
import { newBot } from './bots';
import { charge } from './chips';
import { notifyOfInvite } from './notices';
import {
  findPlayerOrRefuse,
  hasBlockBetween,
  leagueAt,
  nameOnlyRecord,
  type PublicUser,
  shortUserRecord,
} from './players';
import { refuse } from './refusal';
import { createSeatUse, isDifferentPhone, isStaleLeave, noteEnteredMatch, PLAY_ID_WITHOUT_MATCH } from './seatUse';
import { equalSecrets, hashOf, newId } from './secrets';
import type { Service } from './service';
import { hasStakeInPlay, returnStakes, settleLeavingCost, settleLeavingPenalty, settleReportedMatch } from './stakes';
import type { Account, ReportedMatchResult, Seat, SeatUse, SettledMatchResult, Table } from './state';

/**
 * If the service runs the match, a phone may report the end of the countdown this much too early. Phones can be early,
 * because they only estimate the service's clock.
 */
const EARLY_START_MS = 1500;
const MIN_PASSWORD_LENGTH = 4;
/** Maximum number of wrong passwords per player and table. A phone could otherwise try all four-digit ones. */
const MAX_PASSWORD_TRIES = 10;

/** How long an owner who isn't ready can keep ready players waiting before the table disappears from the list. */
const OWNER_WAIT_MS = 10 * 60_000;

export interface RequestedTableSettings {
  gameType: GameKey;
  options: TableOptions;
  stake: number;
  rounds: number;
  mode: TableMode;
  name: string;
  isPrivate: boolean;
  password: string;
}

/** Callbacks that run after something has happened at a table. */
export interface TableEventCallbacks {
  started?(table: Table): void;
  /** Somebody has made a move in a match on the service, or a phase-based match there has moved on. */
  played?(table: Table): void;
  /** A player has left. If they were still playing a turn-based match, `bot` has taken over the seat. */
  left?(table: Table, playerId: string, bot: Seat | null): void;
  /** The countdown was cancelled. */
  withdrawn?(table: Table): void;
  closed?(table: Table): void;
  /** A player is choosing whom to invite to the table. */
  inviting?(table: Table): void;
  invited?(table: Table, guestId: string): void;
}

export const seatOf = (table: Table, playerId: string) => table.seats.find((seat) => seat.playerId === playerId);
const seatsOfPeople = (table: Table) => table.seats.filter((seat) => !seat.bot);
export const isStartingOrPlaying = (table: Table) => table.startsAt > 0 || table.play !== null;
/** Whether a match is running. To outsiders, it lasts until one of its players is back in the lobby. */
export const isTablePlaying = (table: Table) => table.play !== null || table.atResults === true;

/**
 * Whether the owner keeps ready players waiting for too long. Such a table isn't listed. Otherwise, quick play would
 * send more players there, because it prefers tables with many players.
 */
const isHeldUp = (table: Table) =>
  !seatOf(table, table.ownerId)?.ready &&
  table.seats.some(({ ready, readySince = Infinity }) => ready && Date.now() - readySince > OWNER_WAIT_MS);

/** Whether the game lets this player speak and write at the table now. Some games mute players who are out. */
export function mayTalkInMatch({ match, gameType }: Table, playerId: string): boolean {
  if (!match || match.settled) return true;
  return HOSTED_GAME_DEFINITIONS[gameType].mayTalkInMatch?.(match.state, match.playerIds.indexOf(playerId)) ?? true;
}

/**
 * Whether the match runs, or is about to begin, on another phone of the player. A match that a phone runs exists only
 * there. Once the service runs a match, in contrast, it can continue on any phone.
 */
export const isBegunElsewhere = (table: Table, { id }: Account, { phone }: SeatUse) =>
  isStartingOrPlaying(table) && !table.play?.hosted && isDifferentPhone(phone, seatOf(table, id)?.phone);

/** Manages who sits where and when a match begins, and refuses what a player may not do. */
export class Tables {
  private readonly all: Map<string, Table>;
  private readonly countdowns = new Map<string, ReturnType<typeof setTimeout>>();
  /** By table and player: number of wrong passwords. */
  private readonly guesses = new WeakMap<Table, Map<string, number>>();
  readonly watchers: TableEventCallbacks[] = [];

  constructor(private readonly service: Service) {
    this.all = service.state.tables;
    for (const table of this.all.values()) {
      // Delete tables without real players, because residents open new ones at each start. Also delete a table with a
      // match on the service if all its players have been away for too long. `MatchRoom` measures their absence only
      // from the start of the service, so it might wait for them forever on a service that never runs for long.
      const isForgotten = ({ seenAt }: Account) => table.play?.hosted && Date.now() - seenAt > SAVED_MATCH_MS;
      if (this.realPeople(table).every(isForgotten)) {
        returnStakes(service, table);
        this.all.delete(table.id);
      } else if (this.wasBeginning(table)) this.callOff(table);
      else if (table.startsAt > 0) this.countDown(table);
    }
  }

  stop() {
    for (const timer of this.countdowns.values()) clearTimeout(timer);
  }

  get(id: unknown): Table {
    return (typeof id === 'string' && this.all.get(id)) || refuse(404, 'not_found');
  }

  /** Returns the tables where no match is running, except for those where a new player would wait in vain. */
  open = (): Table[] =>
    [...this.all.values()].filter(
      (table) => !isTablePlaying(table) && !isHeldUp(table) && !this.areRealPeopleAway(table),
    );

  /** Whether there are real players at the table, but all of them have been offline for longer than `awayMs`. */
  private areRealPeopleAway(table: Table): boolean {
    const people = this.realPeople(table);
    return people.length > 0 && people.every(({ seenAt }) => Date.now() - seenAt > this.service.settings.awayMs);
  }

  /**
   * Returns a table if this player may see it. A player who requests the table where they sit counts as back in its
   * lobby, so others can join again.
   */
  look(player: Account, id: string): Table {
    const table = this.get(id);
    if (this.isBarred(player, table)) refuse(404, 'not_found');
    if (table.atResults && seatOf(table, player.id)) {
      table.atResults = false;
      this.service.changed();
    }
    return table;
  }

  /** Whether the player can't join because they have blocked somebody at the table, or the other way round. */
  isBarred = (player: Account, table: Table): boolean =>
    !seatOf(table, player.id) &&
    seatsOfPeople(table).some(({ playerId }) => {
      const other = this.service.state.accounts.get(playerId);
      return other !== undefined && hasBlockBetween(player, other);
    });

  /**
   * Separates players at a table if one has blocked the other, but not during a match. The player who blocked the other
   * has to leave, or anybody could send people away by blocking them. But if that player owns the table, the blocked
   * player has to leave.
   */
  partBlocked(table: Table) {
    if (table.play) return;
    for (const { playerId } of seatsOfPeople(table)) {
      const { blocked } = findPlayerOrRefuse(this.service, playerId);
      const blockedSeats = seatsOfPeople(table).filter((seat) => blocked.includes(seat.playerId));
      if (blockedSeats.length === 0 || !seatOf(table, playerId)) continue;
      const leavingIds = table.ownerId === playerId ? blockedSeats.map((seat) => seat.playerId) : [playerId];
      for (const id of leavingIds) this.freeSeat(table, id, false);
    }
  }

  of = (playerId: string): Table | undefined => [...this.all.values()].find((table) => seatOf(table, playerId));

  /** Returns the players with a phone, as opposed to bots and residents. */
  realPeople = (table: Table): Account[] =>
    seatsOfPeople(table)
      .map((seat) => this.service.state.accounts.get(seat.playerId))
      .filter((player): player is Account => player !== undefined && !player.resident);

  personAt(seat: Seat, viewer?: Account): PublicUser {
    if (!seat.bot) {
      const player = findPlayerOrRefuse(this.service, seat.playerId);
      const isHidden = viewer && hasBlockBetween(viewer, player);
      return { ...shortUserRecord(player), ...(isHidden && { ...nameOnlyRecord(player), city: '' }) };
    }
    const { skill: _, ...about } = seat.bot;
    return { ...about, rank: leagueAt(0), isVip: false, popular: false, online: true };
  }

  /** Returns the bot with this id, at whatever table it sits, or null. */
  findBot(id: string) {
    for (const table of this.all.values()) {
      const seat = seatOf(table, id);
      if (seat?.bot) return this.personAt(seat);
    }
    return null;
  }

  /**
   * Opens a table. With `bots`, it's filled and its countdown starts immediately, so no stranger can sit down in
   * between.
   */
  create(player: Account, wishes: RequestedTableSettings, bots = false, use = createSeatUse('')): Table {
    this.mustBeFree(player);
    if (bots && GAMES[wishes.gameType].voice) refuse(422, 'no_bots');
    if (player.chips < wishes.stake) refuse(409, 'insufficient_chips', 'chips');
    if (wishes.isPrivate && wishes.password.length < MIN_PASSWORD_LENGTH) refuse(422, 'password_min_4');
    const table: Table = {
      id: newId('t'),
      gameType: wishes.gameType,
      options: wishes.options,
      name: wishes.name,
      city: player.city,
      rankTier: leagueAt(player.leaguePoints),
      mode: wishes.mode,
      stake: wishes.stake,
      rounds: wishes.rounds,
      seatTotal: seatCount(wishes.gameType, wishes.options),
      ownerId: player.id,
      isPrivate: wishes.isPrivate,
      passwordHash: wishes.isPrivate ? hashOf(wishes.password) : '',
      seats: [{ seat: 0, playerId: player.id, ready: false, ...use }],
      startsAt: 0,
      chat: [],
      invited: [],
      play: null,
      match: null,
      reports: {},
      createdAt: Date.now(),
    };
    this.all.set(table.id, table);
    this.service.changed();
    if (bots) {
      table.seats[0].ready = true;
      this.seatBots(table);
      this.startWhenReady(table);
    }
    return table;
  }

  join(player: Account, id: string, password: string, games: readonly string[], use = createSeatUse('')) {
    const table = this.get(id);
    if (seatOf(table, player.id)) return this.noteUse(table, player, use);
    this.mustBeFree(player);
    const isClosed =
      isStartingOrPlaying(table) ||
      isTablePlaying(table) ||
      !games.includes(table.gameType) ||
      this.isBarred(player, table);
    if (isClosed) refuse(409, 'table_unavailable');
    if (table.seats.length >= table.seatTotal) refuse(409, 'table_full');
    if (table.isPrivate && !table.invited.includes(player.id)) this.mustKnow(player, table, password);
    if (player.chips < table.stake) refuse(409, 'insufficient_chips', 'chips');
    table.seats.push({ seat: this.placeFor(player, table), playerId: player.id, ready: false });
    delete table.leftOn?.[player.id];
    table.awaited = table.awaited?.filter((id) => id !== player.id);
    this.noteUse(table, player, use);
  }

  /** Invites a friend to the table. Neither of the two needs its password. */
  invite(table: Table, from: Account, guest: Account) {
    table.invited = [...new Set([...table.invited, from.id, guest.id])];
    notifyOfInvite(this.service, table, from, guest);
  }

  /**
   * Notes on which phone the player last used the seat, and when. Has no effect during a match on a phone or its
   * countdown, because such a match can't move to another phone.
   */
  noteUse(table: Table, player: Account, use: SeatUse) {
    if (isStartingOrPlaying(table) && !(table.play?.hosted ?? this.runsHere(table))) return;
    const seat = this.mySeat(table, player);
    if (use.usedAt >= (seat.usedAt ?? 0)) Object.assign(seat, use);
    this.service.changed();
  }

  /** `seenStake` is the stake that the player has agreed to. The owner may have changed it since. */
  setReady(player: Account, id: string, ready: boolean, use = createSeatUse(''), seenStake?: unknown) {
    const table = this.get(id);
    const seat = this.mySeat(table, player);
    if (table.play) refuse(409, 'table_locked');
    if (ready && seenStake !== undefined && seenStake !== table.stake) refuse(409, 'stake_changed');
    if (ready && player.chips < table.stake) refuse(409, 'insufficient_chips', 'chips');
    if (ready && !seat.ready) seat.readySince = Date.now();
    seat.ready = ready;
    if (!ready) this.withdrawStart(table);
    this.noteUse(table, player, use);
    // Don't send the end of the last match again. A player who is ready for the next one doesn't need it.
    if (ready) this.service.state.lastWords.delete(player.id);
    if (ready && table.seats.length === table.seatTotal) this.startWhenReady(table);
  }

  changeSeat(player: Account, id: string, to: number) {
    const table = this.get(id);
    const mine = this.mySeat(table, player);
    if (isStartingOrPlaying(table)) refuse(409, 'table_locked');
    if (mine.seat === to) return;
    if (!this.freeSeats(table).includes(to)) refuse(409, 'seat_taken');
    mine.seat = to;
    this.service.changed();
  }

  /**
   * Starts the countdown at the owner's request. Bots take the free seats; a voice game begins with the players who are
   * there.
   */
  fillWithBots(player: Account, id: string, use = createSeatUse('')): Table {
    const table = this.get(id);
    this.mustOwn(table, player);
    if (isStartingOrPlaying(table)) refuse(409, 'table_locked');
    if (!seatsOfPeople(table).every((seat) => seat.ready)) refuse(409, 'not_ready', 'not_ready');
    const { voice, minPlayers } = GAMES[table.gameType];
    if (voice && table.seats.length < minPlayers) {
      refuse(409, `Bu oyun en az ${minPlayers} kişiyle başlar.`, 'not_enough_players');
    }
    if (!voice) this.seatBots(table);
    this.noteUse(table, player, use);
    this.startWhenReady(table);
    return table;
  }

  change(player: Account, id: string, wishes: RequestedTableSettings): { table: Table; changed: boolean } {
    const table = this.get(id);
    this.mustOwn(table, player);
    if (isStartingOrPlaying(table)) refuse(409, 'table_locked');
    if (wishes.gameType !== table.gameType && table.seats.length > 1) {
      refuse(409, 'Masada başka oyuncular var, oyun türü değiştirilemez.', 'game_type_locked');
    }
    const seatTotal = seatCount(wishes.gameType, wishes.options);
    if (table.seats.length > seatTotal) {
      refuse(409, `Masada ${table.seats.length} kişi var, bu ayarda ${seatTotal} kişilik yer olur.`, 'seats_locked');
    }
    // If the stake stays the same or becomes the game's lowest, the players needn't be able to afford it. They may have
    // lost their chips at this table.
    const isOpenToAll = wishes.stake === table.stake || wishes.stake <= CONTENT_DEFAULTS.stakes[wishes.gameType].min;
    const neededChips = isOpenToAll ? 0 : wishes.stake;
    if (player.chips < neededChips) refuse(409, 'insufficient_chips', 'chips');
    const poor = seatsOfPeople(table).find(
      (seat) => findPlayerOrRefuse(this.service, seat.playerId).chips < neededChips,
    );
    if (poor)
      refuse(409, `${this.personAt(poor).name} için bu masa ücreti fazla. Daha düşük bir ücret seç.`, 'players_chips');
    const { password, ...settings } = wishes;
    const keepsPassword = table.isPrivate && password === '';
    if (wishes.isPrivate && !keepsPassword && password.length < MIN_PASSWORD_LENGTH) refuse(422, 'password_min_4');

    const rulesOf = (one: Omit<RequestedTableSettings, 'password' | 'name' | 'isPrivate'>) =>
      JSON.stringify([one.gameType, one.options, one.stake, one.rounds, one.mode]);
    const changed = rulesOf(table) !== rulesOf(settings);
    Object.assign(table, settings, { seatTotal });
    // Delete the table's last match, because it was played with other settings.
    if (changed) table.match = null;
    if (!wishes.isPrivate) table.passwordHash = '';
    else if (!keepsPassword) table.passwordHash = hashOf(password);
    // Nobody can be ready for settings that they haven't seen yet.
    if (changed) for (const seat of seatsOfPeople(table)) if (seat.playerId !== player.id) seat.ready = false;
    const usedSeats = new Set(table.seats.map((seat) => seat.seat));
    for (const seat of table.seats) {
      if (seat.seat < seatTotal) continue;
      usedSeats.delete(seat.seat);
      seat.seat = Array.from({ length: seatTotal }, (_, seatNumber) => seatNumber).find(
        (seatNumber) => !usedSeats.has(seatNumber),
      )!;
      usedSeats.add(seat.seat);
    }
    this.service.changed();
    return { table, changed };
  }

  /**
   * Handles a phone's message that its countdown is over. Several phones at the table can send this message, and each
   * may repeat it. The first one that isn't too early begins the match, unless the service's own countdown already has.
   */
  start(player: Account, id: string) {
    const table = this.get(id);
    this.mySeat(table, player);
    // If the match runs on phones, begin it even if this message seems too early, because the phone has already dealt.
    const isDue = !this.runsHere(table) || table.startsAt - Date.now() <= EARLY_START_MS;
    if (!table.play && table.startsAt > 0 && isDue) this.begin(table);
    if (table.play?.hosted === false) noteEnteredMatch(table.play, player.id);
  }

  /**
   * Takes the player out of the seat, and settles the cost if a match is running. Without `playId`, they leave the
   * current match or, if there is none, the lobby. `abandon` is undefined if the phone hasn't said yet whether the
   * player abandons the match.
   */
  leave(
    player: Account,
    id: string,
    abandon: boolean | undefined,
    playId = this.all.get(id)?.play?.startedAt ?? PLAY_ID_WITHOUT_MATCH,
    use = createSeatUse(''),
  ) {
    if (settleLeavingPenalty(this.service, player, id, playId, abandon)) return;
    const table = this.all.get(id);
    const seat = table && seatOf(table, player.id);
    if (!seat) return;
    // An offline phone deals as soon as its own countdown has ended. If the player then leaves that match, the service
    // may not know yet that it has begun. So begin it here first.
    if (playId !== PLAY_ID_WITHOUT_MATCH && playId === this.playIdOf(table)) this.start(player, id);
    if (isStaleLeave({ ...use, playId }, seat, table.play)) return;

    table.leftOn = { ...table.leftOn, [player.id]: use.phone };
    const isMatchRunning = hasStakeInPlay(table, player.id);
    if (isMatchRunning) settleLeavingCost(this.service, player, table, playId, abandon);
    this.freeSeat(table, player.id, isMatchRunning);
  }

  /**
   * Handles the result of a match that was played on a phone. It counts once per match, and pays no more than the pot
   * holds.
   */
  report(player: Account, id: string, result: ReportedMatchResult, use: SeatUse): SettledMatchResult {
    const { matchId, playId } = result;
    // If the response was lost, the phone sends the result again. Check that first, because the next match may already
    // be running at this table.
    const lastResult = this.service.state.lastResults.get(player.id);
    if (lastResult && matchId !== '' && lastResult.matchId === matchId)
      return { ...lastResult.report, chips: player.chips };
    const table = this.get(id);
    // Refuse a result that isn't from the running match. It may be from an earlier one, which has ended on another
    // phone of the player.
    if (playId && table.play && playId !== table.play.startedAt) return refuse(409, 'no_match');
    const knownReport = Object.hasOwn(table.reports, player.id) && table.reports[player.id];
    if (knownReport) return { ...knownReport, chips: player.chips };
    if (table.play?.hosted !== false || !seatOf(table, player.id)) return refuse(409, 'no_match');
    // Without a `playId`, the result may be from an earlier match, or from one that this phone has dealt on its own.
    if (!playId && isBegunElsewhere(table, player, use)) return refuse(409, 'no_match');
    const report = settleReportedMatch(this.service, table, player, result);
    this.reopenWhenPlayed(table);
    return report;
  }

  /** Cancels a match or its countdown, and returns the stakes that are still in play. */
  callOff(table: Table) {
    returnStakes(this.service, table);
    table.match = null;
    this.reopen(table);
  }

  /** Sends the players back to the lobby after a match, without the bots. */
  reopen(table: Table) {
    table.play = null;
    table.startsAt = 0;
    table.seats = seatsOfPeople(table);
    for (const seat of table.seats) seat.ready = false;
    table.atResults = this.realPeople(table).length > 0;
    this.service.changed();
    this.partBlocked(table);
    this.closeWhenDeserted(table);
  }

  /** Reopens the table once all real players have reported the end of their match. */
  private reopenWhenPlayed(table: Table) {
    const players = this.realPeople(table);
    if (players.length > 0 && players.every(({ id }) => id in table.reports)) this.reopen(table);
  }

  private freeSeats = (table: Table) =>
    Array.from({ length: table.seatTotal }, (_, seat) => seat).filter(
      (seatNumber) => !table.seats.some((seat) => seat.seat === seatNumber),
    );

  /**
   * Returns a free seat for the player. At a table for four, real players and the residents in `table.invited` sit
   * across from each other if possible, and so do the other residents. If the table is set to pairs, the players across
   * from each other are partners.
   */
  private placeFor(player: Account, table: Table): number {
    const free = this.freeSeats(table);
    if (table.seatTotal !== 4) return free[0];
    const isFriend = ({ id, resident }: Account) => !resident || table.invited.includes(id);
    const preferenceOf = (seatNumber: number) => {
      const across = table.seats.find(({ seat }) => seat === (seatNumber + 2) % 4);
      if (!across) return 0;
      return isFriend(findPlayerOrRefuse(this.service, across.playerId)) === isFriend(player) ? 1 : -1;
    };
    return free.sort((one, other) => preferenceOf(other) - preferenceOf(one))[0];
  }

  private everyoneAt = (table: Table) => table.seats.map((seat) => this.personAt(seat));

  private seatBots(table: Table) {
    for (const seat of this.freeSeats(table)) {
      const bot = newBot(this.service.rng, this.everyoneAt(table));
      table.seats.push({ seat, playerId: bot.id, ready: true, bot });
    }
  }

  private mustBeFree(player: Account) {
    const table = this.of(player.id);
    if (table) refuse(409, `already_seated:${table.id}`, 'already_seated');
  }

  private mustKnow(player: Account, table: Table, password: string) {
    const wrongByPlayer = this.guesses.get(table) ?? new Map<string, number>();
    const wrongCount = wrongByPlayer.get(player.id) ?? 0;
    if (wrongCount >= MAX_PASSWORD_TRIES) refuse(409, 'table_unavailable');
    if (equalSecrets(hashOf(password), table.passwordHash)) return;
    // A phone that tries to get its seat back may not know the password, and sends none.
    if (password !== '') this.guesses.set(table, wrongByPlayer.set(player.id, wrongCount + 1));
    refuse(403, 'wrong_password');
  }

  private mySeat = (table: Table, player: Account): Seat => seatOf(table, player.id) ?? refuse(403, 'not_seated');

  private mustOwn(table: Table, player: Account) {
    if (table.ownerId !== player.id) refuse(403, 'not_host', 'forbidden');
  }

  /**
   * Returns the id of the match that is running or about to begin, or 0 if there is none. Normally, the id is the time
   * at which the countdown ends.
   */
  playIdOf = ({ play, startsAt }: Table): number =>
    play?.startedAt ?? ((startsAt > 0 && this.service.settings.playId) || startsAt);

  private startWhenReady(table: Table) {
    if (isStartingOrPlaying(table) || !table.seats.every((seat) => seat.ready)) return;
    table.startsAt = Date.now() + this.service.settings.countdownMs;
    this.service.changed();
    this.countDown(table);
  }

  private countDown(table: Table) {
    clearTimeout(this.countdowns.get(table.id));
    this.countdowns.set(
      table.id,
      setTimeout(() => this.begin(table), Math.max(0, table.startsAt - Date.now())),
    );
  }

  private withdrawStart(table: Table) {
    clearTimeout(this.countdowns.get(table.id));
    this.countdowns.delete(table.id);
    if (table.startsAt === 0) return;
    table.startsAt = 0;
    table.seats = seatsOfPeople(table);
    this.service.changed();
    for (const watcher of this.watchers) watcher.withdrawn?.(table);
  }

  private begin(table: Table) {
    clearTimeout(this.countdowns.get(table.id));
    this.countdowns.delete(table.id);
    if (table.play || table.startsAt === 0) return;
    const players = seatsOfPeople(table).map((seat) => findPlayerOrRefuse(this.service, seat.playerId));
    const poor = players.filter((player) => player.chips < table.stake);
    if (poor.length > 0) {
      // Somebody has too few chips by now. Nobody pays for a match that can't begin.
      for (const player of poor) seatOf(table, player.id)!.ready = false;
      this.withdrawStart(table);
      return;
    }

    for (const player of players) charge(this.service, player, table.stake);
    table.reports = {};
    table.match = null;
    for (const line of table.chat) line.beforeMatch = true;
    table.play = {
      startedAt: this.playIdOf(table),
      stake: table.stake,
      seats: table.seats.length,
      pot: table.stake * table.seats.length,
      hosted: this.runsHere(table),
    };
    table.startsAt = 0;
    this.service.changed();
    for (const watcher of this.watchers) watcher.started?.(table);
  }

  /**
   * Whether the service was stopped during the countdown to a match that it runs, or while the match was still waiting
   * for its players to connect. Such a match is called off, because nobody should pay for a match that begins while
   * they can't connect. Matches on phones aren't affected, because phones can begin them without the service.
   */
  private wasBeginning = (table: Table) =>
    table.play ? table.play.hosted && !table.match : table.startsAt > 0 && this.runsHere(table);

  /**
   * Whether the service runs the match. When a match starts, the app uses the same rule to decide whether it connects
   * or deals itself.
   */
  private runsHere(table: Table): boolean {
    if (isNewGame(table.gameType)) return true;
    const { onlineEngine } = this.service.settings;
    return onlineEngine === 2 || (onlineEngine === 1 && seatsOfPeople(table).length >= 2);
  }

  private freeSeat(table: Table, playerId: string, replace: boolean) {
    const seat = seatOf(table, playerId);
    if (!seat) return;
    table.seats = table.seats.filter((other) => other !== seat);
    table.atResults &&= this.realPeople(table).length > 0;
    let replacement: Seat | null = null;
    if (replace && !GAMES[table.gameType].voice) {
      // Also pass the player who left, so that the bot gets another name and face. The others still remember that
      // player.
      const bot = newBot(this.service.rng, [...this.everyoneAt(table), this.personAt(seat)]);
      replacement = { seat: seat.seat, playerId: bot.id, ready: true, bot };
      table.seats.push(replacement);
    }
    if (!table.play) this.withdrawStart(table);
    const nextOwnerId = this.realPeople(table)[0]?.id ?? seatsOfPeople(table)[0]?.playerId;
    if (table.ownerId === playerId && nextOwnerId) table.ownerId = nextOwnerId;
    this.service.changed();
    for (const watcher of this.watchers) watcher.left?.(table, playerId, replacement);
    if (table.play) this.reopenWhenPlayed(table);
    this.closeWhenDeserted(table);
  }

  private closeWhenDeserted(table: Table) {
    if (seatsOfPeople(table).length > 0 || !this.all.has(table.id)) return;
    this.withdrawStart(table);
    this.all.delete(table.id);
    this.service.changed();
    for (const watcher of this.watchers) watcher.closed?.(table);
  }
}
