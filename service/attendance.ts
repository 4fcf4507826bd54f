import type { ServiceSettings } from './settings';
import type { Account } from './state';

/** A player's open connection. */
export interface PhoneConnection {
  send(message: object): void;
  close(): void;
}

/** Factor for the time that a player can be away if no other real player is waiting. */
export const BOTS_ONLY_AWAY_FACTOR = 10;
/** Fraction of `awayMs` for which a player who has lost the connection is expected back at any moment. */
export const RECONNECT_GRACE_FRACTION = 0.1;
/**
 * Maximum time for which a match waits for players who are away. They can stop a match on their own phone early in the
 * morning and still finish it late in the evening of the next day.
 */
export const SAVED_MATCH_MS = 48 * 3_600_000;
/**
 * A phone that leaves the match then sends a separate request to leave the table. If this request doesn't arrive within
 * this time, the player loses the seat anyway.
 */
const LEAVE_TIMEOUT_MS = 10_000;

/** A player's presence at a match: connected with a phone, or away. */
interface Presence {
  phone?: PhoneConnection;
  /** When the connection last dropped. */
  brokeAt: number;
  /** Whether the phone has left the match and is about to leave the table. */
  isLeaving: boolean;
  /** The earliest time at which the match stops waiting for the absent player. */
  until: number;
  timer?: ReturnType<typeof setTimeout>;
}

/** Tracks which real players are at their table's match. Residents need no phone and aren't included. */
export class MatchAttendance {
  private readonly people: Map<string, Presence>;

  constructor(
    private readonly settings: ServiceSettings,
    people: readonly Account[],
    /** Called when the match stops waiting for this player. */
    private readonly timeIsUp: (playerId: string, isLeaving: boolean) => void,
  ) {
    const away = { brokeAt: 0, isLeaving: false, until: 0 };
    this.people = new Map(people.map(({ id }) => [id, { ...away }]));
    for (const id of this.people.keys()) this.waitFor(id);
  }

  stop() {
    for (const { timer } of this.people.values()) clearTimeout(timer);
  }

  /** Connects a player's phone. Returns false if the player stays on another phone. */
  enter(playerId: string, phone: PhoneConnection, aside: boolean): boolean {
    const presence = this.people.get(playerId)!;
    const isFirst = ![...this.people.values()].some(this.isThere);
    if (!claimConnection(phone, presence.phone, aside)) return false;
    clearTimeout(presence.timer);
    presence.phone = phone;
    presence.isLeaving = false;
    // If nobody was there when this player connected, the others get their full time to connect from now on.
    if (isFirst) for (const id of this.people.keys()) if (this.isAwaited(id)) this.waitFor(id);
    return true;
  }

  /** Notes that a phone is no longer connected to the match. Returns false if the player no longer used it. */
  exit(playerId: string, phone: PhoneConnection): boolean {
    const presence = this.people.get(playerId);
    if (presence?.phone !== phone) return false;
    presence.phone = undefined;
    presence.brokeAt = Date.now();
    this.waitFor(playerId);
    return true;
  }

  leave(playerId: string) {
    const presence = this.people.get(playerId)!;
    presence.phone = undefined;
    presence.isLeaving = true;
    this.wait(playerId, LEAVE_TIMEOUT_MS, () => this.timeIsUp(playerId, true));
  }

  /** Removes a player who no longer has a seat. Returns their phone if it's still connected to the match. */
  remove(playerId: string): PhoneConnection | undefined {
    const presence = this.people.get(playerId);
    clearTimeout(presence?.timer);
    this.people.delete(playerId);
    return presence?.phone;
  }

  phoneOf = (playerId: string) => this.people.get(playerId)?.phone;

  connectedPhones = (): [playerId: string, phone: PhoneConnection][] =>
    [...this.people].flatMap(([id, { phone }]) => (phone ? [[id, phone]] : []));

  /** Whether this is a real player who isn't about to leave. */
  isPerson = (playerId: string) => this.people.get(playerId)?.isLeaving === false;

  isAwaited = (playerId: string) => this.isPerson(playerId) && !this.phoneOf(playerId);

  /**
   * Returns the absent players in the order in which they are due to lose their seats. Leaves out those whose
   * connection dropped only a moment ago.
   */
  losing = (): string[] =>
    [...this.people]
      .filter(([, one]) => !this.isThere(one))
      .sort(([, one], [, other]) => one.until - other.until)
      .map(([id]) => id);

  /** Whether the player is connected, or lost the connection only a moment ago and may soon be back. */
  private isThere = ({ phone, brokeAt }: Presence) =>
    phone !== undefined || Date.now() - brokeAt <= RECONNECT_GRACE_FRACTION * this.settings.awayMs;

  /** Waits for an absent player, up to `BOTS_ONLY_AWAY_FACTOR` times as long if no other real player is there. */
  private waitFor(playerId: string, periodsLeft = BOTS_ONLY_AWAY_FACTOR) {
    this.wait(playerId, this.settings.awayMs, () => {
      if (periodsLeft > 1 && this.connectedPhones().length === 0) this.waitFor(playerId, periodsLeft - 1);
      else this.timeIsUp(playerId, false);
    });
  }

  private wait(playerId: string, ms: number, then: () => void) {
    const presence = this.people.get(playerId)!;
    clearTimeout(presence.timer);
    presence.until = Date.now() + ms;
    presence.timer = setTimeout(then, ms);
  }
}

/**
 * Returns whether the player uses the new `phone` from now on. If it's `aside`, for example because nobody is looking
 * at it, they keep the `previous` one, if any. Disconnects the other phone and tells it to stay away. Otherwise the two
 * phones would disconnect each other forever.
 */
export function claimConnection(
  phone: PhoneConnection,
  previous: PhoneConnection | undefined,
  aside: boolean,
): boolean {
  if (previous === phone) return true;
  const loser = previous && aside ? phone : previous;
  loser?.send({ type: 'og_removed', why: 'elsewhere' });
  loser?.close();
  return loser !== phone;
}
