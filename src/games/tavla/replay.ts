import { useCallback, useEffect } from 'react';
import { type GameSound, playGameSfx } from '../../core/sounds';
import { type GameEventBatch, useStateFromEvents } from '../../table/match/tableEvents';
import { boardOf, type CheckerPlace, type Flight, flightsFor, lift } from './planning';
import type { TavlaMove } from './rules/match';
import type { TavlaEvent } from './rules/steps';
import type { TavlaStep, TavlaView } from './rules/view';

const MAX_CARRIED = 8;

/** State of the animation that shows new moves. */
interface Replay {
  /** `seq` of the last event list that was applied. */
  seq: number;
  view: TavlaView;
  /** Flights still to be shown. The first one is in progress. */
  flights: readonly Flight[];
  nextId: number;
  /**
   * Keys of moves that the player made by dragging and whose events haven't arrived yet. Their checkers won't fly,
   * because they are already in place.
   */
  carried: readonly string[];
  hitAt: { key: number; abs: number } | null;
  /** Sound of the latest moves if motion is reduced. It plays at once, because no checker flies. */
  sound: { key: number; name: GameSound } | null;
}

export const moveKey = ({ from, to }: { from: CheckerPlace; to: CheckerPlace }) => `${from}>${to}`;

export const createCheckerReplay = (seq: number, view: TavlaView): Replay => ({
  seq,
  view,
  flights: [],
  nextId: 1,
  carried: [],
  hitAt: null,
  sound: null,
});

/**
 * Queues the flights of new moves, unless motion is `reduced`. Events without a move cancel all earlier flights. A move
 * that the player dragged cancels them too, except for those of hit checkers.
 */
export function queueCheckerFlights(
  replay: Replay,
  { seq, list }: GameEventBatch,
  view: TavlaView,
  reduced: boolean,
): Replay {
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
  if (reduced) return { ...next, ...effectsWithoutFlights(moves, shownAlready, seq) };

  const { flights } = flightsFor(boardOf(view), moves, view.mySeat, replay.nextId);
  let move = -1;
  const newFlights = flights.filter((flight) => {
    if (!flight.hit) move += 1;
    // If the player dragged a checker and hit another one, the hit checker still has to fly to the bar.
    return flight.hit || !shownAlready[move];
  });
  // A dragged step cancels all earlier flights except those of hit checkers, which continue over the new board.
  const earlierFlights = shownAlready.some(Boolean)
    ? replay.flights.filter(({ hit }) => hit).map((flight) => ({ ...flight, base: lift(view, flight.seat, 'bar') }))
    : replay.flights;
  return startFlight({ ...next, flights: [...earlierFlights, ...newFlights], nextId: replay.nextId + flights.length });
}

function effectsWithoutFlights(moves: readonly TavlaMove[], shownAlready: boolean[], key: number): Partial<Replay> {
  const hit = moves.find((move) => move.hit);
  if (!hit && shownAlready.every(Boolean)) return {};
  const name = hit ? 'hit' : moves.some((move) => move.to === 'off') ? 'bearOff' : 'place';
  return { sound: { key, name }, ...(hit && { hitAt: { key, abs: hit.to as number } }) };
}

/** If the first flight is that of a hit checker, makes the place where it was hit flash. */
function startFlight(replay: Replay): Replay {
  const flight = replay.flights[0];
  return flight?.hit ? { ...replay, hitAt: { key: flight.id, abs: flight.from as number } } : replay;
}

export const finishCheckerFlight = (replay: Replay, id: number): Replay =>
  replay.flights[0]?.id === id ? startFlight({ ...replay, flights: replay.flights.slice(1) }) : replay;

/** Animates incoming moves one checker at a time, with their sounds. With reduced motion, no checker flies. */
export function useTavlaMotion(view: TavlaView, reduced: boolean) {
  const [replay, setReplay] = useStateFromEvents(view, createCheckerReplay, (now: Replay, events) =>
    queueCheckerFlights(now, events, view, reduced),
  );
  const flight = replay.flights[0] ?? null;
  const { sound, hitAt } = replay;

  const hitFlightId = flight?.hit ? flight.id : 0;
  useEffect(() => {
    if (hitFlightId > 0) playGameSfx('hit');
  }, [hitFlightId]);
  useEffect(() => {
    if (sound) playGameSfx(sound.name);
  }, [sound]);

  const land = useCallback(
    (landed: Flight) => {
      if (!landed.hit) playGameSfx(landed.to === 'off' ? 'bearOff' : 'place');
      setReplay((now) => finishCheckerFlight(now, landed.id));
    },
    [setReplay],
  );
  /** Skips the flights of moves that are already shown on the board. */
  const suppress = useCallback(
    (path: readonly TavlaStep[]) =>
      setReplay((now) => ({ ...now, carried: [...now.carried, ...path.map(moveKey)].slice(-MAX_CARRIED) })),
    [setReplay],
  );
  return { flight, hitAt, land, suppress };
}
