import { useCallback, useEffect } from 'react';
import { type GameSound, playGameSfx } from '../../core/sounds';
import { type EventList, useTableNews } from '../../table/match/tableNews';
import { boardOf, type Flight, flightsFor, lift, type Place } from './planning';
import type { TavlaMove } from './rules/match';
import type { TavlaEvent } from './rules/steps';
import type { TavlaStep, TavlaView } from './rules/view';

const KEYS_KEPT = 8;

/** What is left to be shown of the last moves. */
interface Replay {
  /** Up to where the session has been followed. */
  seq: number;
  view: TavlaView;
  /** The first one is on its way. */
  flights: readonly Flight[];
  nextId: number;
  /** Moves that the player has carried to their end by finger. */
  carried: readonly string[];
  hitAt: { key: number; abs: number } | null;
  /** Heard at once, when nothing may fly. */
  sound: { key: number; name: GameSound } | null;
}

export const moveKey = ({ from, to }: { from: Place; to: Place }) => `${from}>${to}`;

export const openReplay = (seq: number, view: TavlaView): Replay => ({
  seq,
  view,
  flights: [],
  nextId: 1,
  carried: [],
  hitAt: null,
  sound: null,
});

/** The steps of a turn follow one another. A new throw, or a checker that the finger lays down, ends what still flies. */
export function takeMoves(replay: Replay, { seq, list }: EventList, view: TavlaView, still: boolean): Replay {
  if (seq === replay.seq) return { ...replay, view };
  const events = list as readonly TavlaEvent[];
  const moves = events.filter((event): event is { kind: 'move' } & TavlaMove => event.kind === 'move');
  const carried = [...replay.carried];
  const shownAlready = moves.map((move) => {
    const at = move.seat === view.mySeat ? carried.indexOf(moveKey(move)) : -1;
    if (at >= 0) carried.splice(at, 1);
    return at >= 0;
  });
  const next = { ...replay, seq, view, carried, flights: [], sound: null };
  if (moves.length === 0) return next;
  if (still) return { ...next, ...stillMoves(moves, shownAlready, seq) };

  const { flights } = flightsFor(boardOf(view), moves, view.mySeat, replay.nextId);
  let move = -1;
  const toFly = flights.filter((flight) => {
    if (!flight.hit) move += 1;
    // A checker that the player's own one has hit still has to go to the bar.
    return flight.hit || !shownAlready[move];
  });
  // Whom the finger has hit on its way goes on to the bar, over the board as it is now.
  const before = shownAlready.some(Boolean)
    ? replay.flights.filter(({ hit }) => hit).map((flight) => ({ ...flight, base: lift(view, flight.seat, 'bar') }))
    : replay.flights;
  return startFlight({ ...next, flights: [...before, ...toFly], nextId: replay.nextId + flights.length });
}

function stillMoves(moves: readonly TavlaMove[], shownAlready: boolean[], key: number): Partial<Replay> {
  const hit = moves.find((move) => move.hit);
  if (!hit && shownAlready.every(Boolean)) return {};
  const name = hit ? 'hit' : moves.some((move) => move.to === 'off') ? 'bearOff' : 'place';
  return { sound: { key, name }, ...(hit && { hitAt: { key, abs: hit.to as number } }) };
}

/** Where a checker leaves for the bar, the board flashes. */
function startFlight(replay: Replay): Replay {
  const flight = replay.flights[0];
  return flight?.hit ? { ...replay, hitAt: { key: flight.id, abs: flight.from as number } } : replay;
}

export const afterFlight = (replay: Replay, id: number): Replay =>
  replay.flights[0]?.id === id ? startFlight({ ...replay, flights: replay.flights.slice(1) }) : replay;

/** Plays the moves that arrive, one checker after another, with their sounds. */
export function useTavlaMotion(view: TavlaView, still: boolean) {
  const [replay, change] = useTableNews(view, openReplay, (now: Replay, events) => takeMoves(now, events, view, still));
  const flight = replay.flights[0] ?? null;
  const { sound, hitAt } = replay;

  const hits = flight?.hit ? flight.id : 0;
  useEffect(() => {
    if (hits > 0) playGameSfx('hit');
  }, [hits]);
  useEffect(() => {
    if (sound) playGameSfx(sound.name);
  }, [sound]);

  const land = useCallback(
    (landed: Flight) => {
      if (!landed.hit) playGameSfx(landed.to === 'off' ? 'bearOff' : 'place');
      change((now) => afterFlight(now, landed.id));
    },
    [change],
  );
  /** These moves are on the board already: they don't fly once more. */
  const suppress = useCallback(
    (path: readonly TavlaStep[]) =>
      change((now) => ({ ...now, carried: [...now.carried, ...path.map(moveKey)].slice(-KEYS_KEPT) })),
    [change],
  );
  return { flight, hitAt, land, suppress };
}
