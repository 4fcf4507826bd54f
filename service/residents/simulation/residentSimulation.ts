import { GAME_KEYS, GAMES, type GameKey, normalizeOptions, type TableOptions } from '../../../src/core/catalog';
import { CONTENT_DEFAULTS } from '../../../src/core/contentDefaults';
import { winnersPayout } from '../../../src/games/engine';
import { splitPot } from '../../../src/games/hosts';
import { type Rng, seededRng } from '../../../src/games/random';
import type { PrivateCalls } from '../../calls';
import type { PrivateChats } from '../../chats';
import { credit } from '../../chips';
import type { LastClickContest } from '../../economy';
import { avatarUrlOf } from '../../faces';
import { findAllPlayers, isOnline, isProfileIncomplete } from '../../players';
import { tryResidentAction } from '../../refusal';
import { newSecret } from '../../secrets';
import type { Service } from '../../service';
import type { Account, Table } from '../../state';
import { deferredWriteScope } from '../../stateFile';
import type { TableChats } from '../../tableChat';
import { isStartingOrPlaying, isTablePlaying, type Tables } from '../../tables';
import { RecentLines } from '../recentLines';
import { GREETINGS, INVITED_ARRIVAL_LINES, PARTINGS } from './lines';
import { ResidentInteractions } from './residentInteractions';
import { catchUpResidentMatches, newResidents } from './residents';

/** Probability that a resident without a seat is online at the start. */
const ONLINE_FRACTION = 0.75;
const RESIDENTS_PER_TABLE = 4;
const MIN_IDLE = 3;
const MIN_CHIPS = 30_000;
/**
 * For games that can begin with free seats: once a table has this many players, residents join it only if they are
 * invited. The other seats are for people.
 */
const ENOUGH_PLAYERS: Partial<Record<GameKey, number>> = { ciz: 4, casus: 6, gece: 6 };
const PRESENCE_MS = 30_000;
/**
 * How often the simulation saves changes among residents. Such changes don't cause a write themselves, but every write
 * includes them.
 */
const WRITE_MS = 60_000;

/** Names for the residents' tables. None mentions a number of hands, because that is chosen at random. */
const TABLE_NAMES =
  'Çay molası,Keyifli masa,Hızlı el,Acele yok,Yeni başlayanlar,Ustalar masası,Ege rüzgârı,Akşam keyfi,Hadi bakalım,Şansına küsme,Mahalle kahvesi,Boğaz esintisi,Dostlar arasında,Gece kuşları,Sohbet bol,Bir çay daha,Muhabbet koyu,Herkese selam,Yağmurlu akşam,Kazanan çay ısmarlar'.split(
    ',',
  );

const enoughPlayersAt = ({ gameType, seatTotal }: Table) => Math.min(seatTotal, ENOUGH_PLAYERS[gameType] ?? seatTotal);

/**
 * Simulates the residents. They use tables through the same operations as people's phones and have chips of their own,
 * so most of the service treats them like people.
 */
export class ResidentSimulation {
  readonly rng: Rng;
  readonly recentLines = new RecentLines();
  private readonly timers = new Set<ReturnType<typeof setTimeout>>();
  private readonly beats: ReturnType<typeof setInterval>[] = [];
  readonly out: Set<string>;
  private readonly company: ResidentInteractions;
  private readonly tablesWanted: number = 0;

  constructor(
    private readonly service: Service,
    private readonly tables: Tables,
    tableChat: TableChats,
    chats: PrivateChats,
    private readonly click: LastClickContest,
    calls: PrivateCalls,
  ) {
    const { settings, state } = service;
    this.rng = settings.seed > 0 ? seededRng(settings.seed) : Math.random;
    const missing = settings.residents - findAllPlayers(service).filter((one) => one.resident).length;
    if (missing > 0) {
      for (const resident of newResidents(settings.residents, this.rng)) {
        if (!state.accounts.has(resident.id)) state.accounts.set(resident.id, resident);
      }
      service.changed();
    }
    catchUpResidentMatches(service, this.residents(), this.rng);
    this.out = new Set(
      this.residents()
        // After a restart, all residents who still have a seat are online.
        .filter((one) => this.rng() < ONLINE_FRACTION || tables.of(one.id))
        .map((one) => one.id),
    );
    this.company = new ResidentInteractions(service, tables, tableChat, chats, this);
    if (settings.residents === 0) return;

    this.keepPresent();
    this.beats.push(
      setInterval(() => {
        this.keepPresent();
        deferredWriteScope.run(true, () => catchUpResidentMatches(service, this.residents(), this.rng));
      }, PRESENCE_MS),
    );
    this.tablesWanted = Math.floor(settings.residents / RESIDENTS_PER_TABLE);
    for (let i = 0; i < this.tablesWanted; i++) this.openTable();
    for (let i = 0; i < 10; i++) for (const table of this.tables.open()) this.sitDown(table, 0.12);
    if (settings.pace === 0) return;

    this.beats.push(setInterval(() => this.pass(), 1000 / settings.pace));
    this.beats.push(setInterval(() => service.changed(), WRITE_MS));
    tables.watchers.push({
      inviting: (table) => this.company.makeRoom(table),
      invited: (table, guestId) => {
        this.company.makeRoom(table);
        this.consider(table, guestId);
      },
    });
    chats.onMessage = (thread, from, message) => this.company.answer(thread, from, message);
    for (const resident of this.residents()) this.company.readMail(resident);
    calls.onRing = (callee, decline) => callee.resident && this.later(6 + this.rng() * 8, decline);
  }

  stop() {
    for (const beat of this.beats) clearInterval(beat);
    for (const timer of this.timers) clearTimeout(timer);
  }

  private residents = () => findAllPlayers(this.service).filter((one) => one.resident);
  private chance = (probability: number) => this.rng() < probability;
  private pick = <Value>(list: readonly Value[]): Value | undefined => list[Math.floor(this.rng() * list.length)];

  private idle = () => this.residents().filter((one) => this.out.has(one.id) && !this.tables.of(one.id));

  /**
   * Returns the online residents who could join another table. Those at a table with people, in a match or in its
   * countdown can't.
   */
  free = () =>
    this.residents().filter((one) => {
      const table = this.tables.of(one.id);
      return (
        this.out.has(one.id) && (!table || (!isStartingOrPlaying(table) && this.tables.realPeople(table).length === 0))
      );
    });

  private keepPresent() {
    for (const resident of this.residents()) resident.seenAt = this.out.has(resident.id) ? Date.now() : 0;
  }

  later(seconds: number, act: () => void) {
    if (this.service.settings.pace === 0) return;
    const timer = setTimeout(
      () => {
        this.timers.delete(timer);
        tryResidentAction(act);
      },
      (seconds * 1000) / this.service.settings.pace,
    );
    this.timers.add(timer);
  }

  /** Simulates one second. */
  private pass() {
    this.comeAndGo();
    for (const table of [...this.service.state.tables.values()]) {
      deferredWriteScope.run(this.tables.realPeople(table).length === 0, () =>
        tryResidentAction(() => this.attend(table)),
      );
    }
    if (this.residentTables() < this.tablesWanted && this.chance(0.25))
      deferredWriteScope.run(true, () => this.openTable());
    if (this.chance(0.01)) {
      const tapper = this.pick(this.idle());
      if (tapper) tryResidentAction(() => this.click.tap(tapper));
    }
    for (const guest of findAllPlayers(this.service)) {
      if (guest.resident || !isOnline(guest) || isProfileIncomplete(guest)) continue;
      tryResidentAction(() => this.company.notice(guest));
      tryResidentAction(() => this.company.invite(guest));
    }
  }

  private comeAndGo() {
    if (!this.chance(0.05)) return;
    const resident = this.pick(this.residents());
    if (!resident || this.tables.of(resident.id)) return;
    if (!this.out.delete(resident.id)) this.out.add(resident.id);
    this.keepPresent();
  }

  private residentTables = () =>
    this.tables.open().filter((table) => this.tables.realPeople(table).length === 0).length;

  openTable(owner = this.pick(this.idle()), guest?: Account): Table | undefined {
    if (!owner) return;
    if (owner.chips < MIN_CHIPS) credit(this.service, owner, MIN_CHIPS * 10);
    const open = this.tables.open();
    const games = GAME_KEYS.filter((key) => !guest || !GAMES[key].voice);
    // Players should find a table of whichever game they came for.
    const missing = games.filter((key) => !open.some(({ gameType }) => gameType === key));
    const gameType = this.chance(0.3) ? 'okey101' : this.pick(missing.length > 0 ? missing : games)!;
    const maxChips = Math.min(owner.chips, guest?.chips ?? owner.chips);
    const stakes = CONTENT_DEFAULTS.stakes[gameType].stakes.filter((stake) => stake * 5 <= maxChips);
    if (stakes.length === 0) return;
    const usedNames = open.map((table) => table.name);
    const options: TableOptions = {};
    for (const { key, choices } of GAMES[gameType].options)
      if (this.chance(0.4)) options[key] = this.pick(choices)!.value;
    // Residents can't take part in a voice chat. So their tables of voice games are private, as if only friends played
    // there. The drawing game needs no voice.
    const isPrivate = (GAMES[gameType].voice && gameType !== 'ciz') || this.chance(0.08);
    return tryResidentAction(() =>
      this.tables.create(owner, {
        gameType,
        options: normalizeOptions(gameType, options),
        // Newcomers have few chips. So if no other table of the game is open, the new one gets one of the three lowest
        // stakes. Otherwise it often does, too.
        stake: this.pick(missing.includes(gameType) || this.chance(0.5) ? stakes.slice(0, 3) : stakes)!,
        rounds: { okey101: this.pick([1, 1, 3])!, okey: this.pick([1, 10, 20])! }[gameType as string] ?? 1,
        mode: gameType === 'okey101' && this.chance(0.25) ? 'ESLI' : 'TEK',
        name: this.pick([...TABLE_NAMES, `${owner.city} akşamı`].filter((name) => !usedNames.includes(name)))!,
        isPrivate,
        password: isPrivate ? newSecret() : '',
      }),
    );
  }

  private sitDown(table: Table, probability: number) {
    const isFull =
      table.seats.length >= Math.min(enoughPlayersAt(table), table.seatTotal - this.company.keptSeats(table));
    if (isStartingOrPlaying(table) || isTablePlaying(table) || isFull || !this.chance(probability)) return;
    const isAmongFriends = table.isPrivate && this.tables.realPeople(table).length === 0;
    if (table.isPrivate && !isAmongFriends) return;
    // Keeps some residents free to open the next tables, unless a guest is waiting for company.
    const isAwaited = this.tables.realPeople(table).length > 0;
    // Residents who took part in `table.match` and then left are chosen only if no other idle resident can join.
    const idle = this.idle().filter(({ id }) => !table.match?.playerIds.includes(id));
    if (!isAwaited && idle.length <= MIN_IDLE) return;
    // Players with the same face would be mistaken for each other.
    const seated = table.seats
      .flatMap(({ playerId }) => this.service.state.accounts.get(playerId) ?? [])
      .map(avatarUrlOf);
    const isSuitable = (resident: Account) =>
      resident.chips >= table.stake * 2 && !seated.includes(avatarUrlOf(resident));
    const resident = this.pick(idle.filter(isSuitable)) ?? this.pick(this.free().filter(isSuitable));
    if (!resident) return;
    const previous = this.tables.of(resident.id);
    if (previous) this.tables.leave(resident, previous.id, false);
    if (isAmongFriends) table.invited.push(resident.id);
    tryResidentAction(() => this.tables.join(resident, table.id, '', [table.gameType]));
    if (this.chance(0.5)) this.company.greet(table, resident, GREETINGS);
  }

  private attend(table: Table) {
    const guests = this.tables.realPeople(table).length;
    if (guests > 0) this.company.listen(table);
    if (table.play) {
      if (guests === 0) this.endUnwatched(table);
      return;
    }
    this.sitDown(table, guests > 0 ? 0.3 : 0.05);
    // No resident leaves during the countdown, or before the first guest is back from the results.
    if (table.startsAt > 0 || table.atResults) return;
    for (const seat of [...table.seats]) {
      const player = this.service.state.accounts.get(seat.playerId);
      // Guests count on the residents who are ready, so these stay for the match.
      if (!player?.resident || (guests > 0 && seat.ready)) continue;
      const hasPlayed = table.match?.settled && table.match.playerIds.includes(player.id);
      if (this.chance(hasPlayed && !seat.ready ? 0.06 : 0.004)) {
        if (hasPlayed && this.chance(0.5)) this.company.say(table, player, PARTINGS);
        this.tables.leave(player, table.id, false);
      } else if (!seat.ready && this.chance(0.3)) {
        if (player.chips < table.stake) this.tables.leave(player, table.id, false);
        else this.tables.setReady(player, table.id, true);
      }
    }
    const owner = this.service.state.accounts.get(table.ownerId);
    if (!owner || !table.seats.every((seat) => seat.ready) || !this.chance(this.haste(table, guests))) return;
    if (owner.resident) this.tables.fillWithBots(owner, table.id);
    // Urges the owner only once no more residents will join uninvited. A resident who has just joined isn't ready yet,
    // so the owner couldn't start the match.
    else if (GAMES[table.gameType].voice && table.seats.length >= enoughPlayersAt(table)) this.company.urge(table);
  }

  /**
   * Returns the probability that a resident who owns the table starts the match now. If a person owns it, they may be
   * urged to start instead.
   */
  private haste(table: Table, guests: number): number {
    const { voice, minPlayers } = GAMES[table.gameType];
    // Doesn't start while seats are kept for other players, because they couldn't join a running match.
    if (this.company.keptSeats(table) > 0) return 0;
    // In games without voice, guests don't have to wait for more players, because bots take the free seats.
    if (!voice) return guests > 0 ? 0.1 : 0;
    if (table.seats.length < minPlayers) return 0;
    // While more residents may still join, a table without guests doesn't start, and one with guests seldom does.
    if (table.seats.length < enoughPlayersAt(table)) return guests > 0 ? 0.02 : 0;
    // Without guests, the match starts later, so that people can still join if the table is public.
    return guests > 0 ? 0.1 : 0.01;
  }

  /**
   * Ends a match among residents, which isn't really played: some time after the first minute, a random player wins.
   */
  private endUnwatched(table: Table) {
    const play = table.play!;
    const seconds = ((Date.now() - play.startedAt) / 1000) * this.service.settings.pace;
    if (seconds < 60 || !this.chance(0.01)) return;
    const outcome = winnersPayout(table.seats.length, [Math.floor(this.rng() * table.seats.length)]);
    const shares = splitPot(outcome, play.stake);
    table.seats.forEach((seat, index) => {
      const player = this.service.state.accounts.get(seat.playerId);
      if (player) credit(this.service, player, shares[index]);
    });
    this.tables.reopen(table);
  }

  private consider(table: Table, guestId: string) {
    const guest = this.service.state.accounts.get(guestId);
    if (!guest || (guest.resident && !(this.free().includes(guest) && this.chance(0.9)))) return;
    this.company.expect(guest, table);
    if (!guest.resident) return;
    this.later(3 + this.rng() * 5, () => {
      const previous = this.tables.of(guest.id);
      if (previous && isStartingOrPlaying(previous)) return;
      if (previous) this.tables.leave(guest, previous.id, false);
      if (guest.chips < table.stake * 2) credit(this.service, guest, table.stake * 2);
      this.tables.join(guest, table.id, '', [table.gameType]);
      this.company.greet(table, guest, INVITED_ARRIVAL_LINES);
    });
  }
}
