import type { Settings } from './settings';
import type { Account } from './state';

/** A player's open connection. */
export interface Phone {
  send(message: object): void;
  close(): void;
}

/** Where nobody waits but bots, a player has so many times longer to come back. */
export const PATIENT_BOTS = 10;
/** Whose line is back within this part of the time that a seat is kept has not stopped waiting. */
export const BLINK = 0.1;
/** A match that was put off to the next evening waits for its player, however early it was cut off and late they come. */
export const SAVED_MATCH_MS = 48 * 3_600_000;
/** A phone that leaves the match leaves the table too, by another request. The seat waits for that no longer than this. */
const LEAVE_MS = 10_000;

/** One player at a match: here with a phone, or away. */
interface Presence {
  phone?: Phone;
  /** When the line last broke. */
  brokeAt: number;
  /** The phone has left the match, and is about to leave the table. */
  isLeaving: boolean;
  /** Whoever is away is waited for until then. */
  until: number;
  timer?: ReturnType<typeof setTimeout>;
}

/** Which of a table's people are at its match. The evening's other players need no phone: they have no part in this. */
export class Attendance {
  private readonly people: Map<string, Presence>;

  constructor(
    private readonly settings: Settings,
    people: readonly Account[],
    /** Nobody waits for this player any longer. */
    private readonly timeIsUp: (playerId: string, isLeaving: boolean) => void,
  ) {
    const away = { brokeAt: 0, isLeaving: false, until: 0 };
    this.people = new Map(people.map(({ id }) => [id, { ...away }]));
    for (const id of this.people.keys()) this.waitFor(id);
  }

  stop() {
    for (const { timer } of this.people.values()) clearTimeout(timer);
  }

  /** False when the player goes on with another phone. */
  enter(playerId: string, phone: Phone, aside: boolean): boolean {
    const one = this.people.get(playerId)!;
    const isFirst = ![...this.people.values()].some(this.isThere);
    if (!takesPlace(phone, one.phone, aside)) return false;
    clearTimeout(one.timer);
    one.phone = phone;
    one.isLeaving = false;
    // Nobody has waited for the others so far: they have their full time to come.
    if (isFirst) for (const id of this.people.keys()) if (this.isAwaited(id)) this.waitFor(id);
    return true;
  }

  /** The line has broken. False when it was no longer the player's. */
  exit(playerId: string, phone: Phone): boolean {
    const one = this.people.get(playerId);
    if (one?.phone !== phone) return false;
    one.phone = undefined;
    one.brokeAt = Date.now();
    this.waitFor(playerId);
    return true;
  }

  leave(playerId: string) {
    const one = this.people.get(playerId)!;
    one.phone = undefined;
    one.isLeaving = true;
    this.wait(playerId, LEAVE_MS, () => this.timeIsUp(playerId, true));
  }

  /** The player has no seat any more. Gives the phone that still shows it. */
  remove(playerId: string): Phone | undefined {
    const one = this.people.get(playerId);
    clearTimeout(one?.timer);
    this.people.delete(playerId);
    return one?.phone;
  }

  phoneOf = (playerId: string) => this.people.get(playerId)?.phone;

  here = (): [playerId: string, phone: Phone][] =>
    [...this.people].flatMap(([id, { phone }]) => (phone ? [[id, phone]] : []));

  /** Whether a person decides what this seat does. The evening's other players are moved by the service. */
  isPerson = (playerId: string) => this.people.get(playerId)?.isLeaving === false;

  isAwaited = (playerId: string) => this.isPerson(playerId) && !this.phoneOf(playerId);

  /** Who will lose the seat if nobody comes back, one after the other. */
  losing = (): string[] =>
    [...this.people]
      .filter(([, one]) => !this.isThere(one))
      .sort(([, one], [, other]) => one.until - other.until)
      .map(([id]) => id);

  /** Whoever has just lost the line may be back at once. */
  private isThere = ({ phone, brokeAt }: Presence) =>
    phone !== undefined || Date.now() - brokeAt <= BLINK * this.settings.awayMs;

  /** Bots are patient; people are not, as long as they are there themselves. */
  private waitFor(playerId: string, looks = PATIENT_BOTS) {
    this.wait(playerId, this.settings.awayMs, () => {
      if (looks > 1 && this.here().length === 0) this.waitFor(playerId, looks - 1);
      else this.timeIsUp(playerId, false);
    });
  }

  private wait(playerId: string, ms: number, then: () => void) {
    const one = this.people.get(playerId)!;
    clearTimeout(one.timer);
    one.until = Date.now() + ms;
    one.timer = setTimeout(then, ms);
  }
}

/**
 * Of a player's phones the newer one plays, unless it comes `aside`: nobody looks at it. The other one shall stay away, or the
 * two would throw each other out for ever.
 */
export function takesPlace(phone: Phone, former: Phone | undefined, aside: boolean): boolean {
  if (former === phone) return true;
  const loser = former && aside ? phone : former;
  loser?.send({ type: 'og_removed', why: 'elsewhere' });
  loser?.close();
  return loser !== phone;
}
