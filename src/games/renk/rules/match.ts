import { normalizeOptions } from '../../../core/catalog';
import type { MatchSetup, SetupSeat, TurnBasedMatchState } from '../../engine';
import { type Rng, shuffleWith } from '../../random';
import { buildDeck, canakUnitOf, HAND_SIZE, type RenkCardData, type RenkCardKind, type RenkColor } from './cards';

export interface RenkOptions {
  /** Whether the four pot cards are in the deck. */
  canak: boolean;
  /** Whether a draw two can be answered with another one. */
  stack2: boolean;
  /** Seconds per turn. */
  turn: number;
}

export type RenkMove =
  | {
      kind: 'play';
      seat: number;
      card: RenkCardData;
      /** The colour in force after the play. */
      color: RenkColor;
      /** Whether the seat called its last card with this play. */
      sonKart: boolean;
      /** Whether the seat forgot to call its last card. */
      forgot: boolean;
      /** The seat that had to draw because of this card, and how many cards it drew. */
      target: number | null;
      drew: number;
      /** The seat that lost its turn. */
      skipped: number | null;
    }
  | { kind: 'draw'; seat: number; count: number; penalty: boolean }
  | { kind: 'pass'; seat: number };

export interface RenkPlayer extends SetupSeat {
  score: number;
  /** In the order received. */
  hand: RenkCardData[];
}

export interface RenkState extends TurnBasedMatchState {
  gameType: 'renk';
  phase: 'playing' | 'finished';
  tableId: string;
  tableName: string;
  stake: number;
  opts: RenkOptions;
  dir: 1 | -1;
  /** Number of cards that the seat to act must draw, unless it plays another draw two. */
  pending: number;
  /** The card that the seat to act has just drawn and may still play. */
  drawnId: string | null;
  /** For each seat, whether it called its last card and still holds only that one. */
  sonKart: boolean[];
  /** For each seat, the colour that it is known to lack, or null. For bots. */
  voids: (RenkColor | null)[];
  canakUnit: number;
  canakCount: number;
  last: RenkMove | null;
  winner: number | null;
  /** Seed of the next reshuffle. */
  seed: number;
  players: RenkPlayer[];
  /** The last card is drawn next. */
  deck: RenkCardData[];
  /** The last card is on top. */
  pile: RenkCardData[];
  color: RenkColor;
  matchKind: RenkCardKind;
  matchValue: number | null;
}

const { turn: DEFAULT_TURN_SEC } = normalizeOptions('renk', null);

type TableOptions = Record<string, unknown> | null;

export function renkOptions(options?: TableOptions): RenkOptions {
  const isOn = (value: unknown) => value === undefined || Number(value) !== 0;
  const turn = Number(options?.turn);
  return { canak: isOn(options?.canak), stack2: isOn(options?.stack2), turn: turn > 0 ? turn : DEFAULT_TURN_SEC };
}

export const renkTurnMs = (options?: TableOptions) => renkOptions(options).turn * 1000;

export function newRenkMatch(setup: MatchSetup, rng: Rng): RenkState {
  const seatCount = setup.seats.length;
  if (seatCount < 2 || seatCount > 4) throw new Error('Renk Atak 2–4 kişiyle oynanır');
  const opts = renkOptions(setup.options);
  const requestedStarter = setup.starter;
  const starter =
    requestedStarter !== undefined &&
    Number.isInteger(requestedStarter) &&
    requestedStarter >= 0 &&
    requestedStarter < seatCount
      ? requestedStarter
      : Math.floor(rng() * seatCount);
  const seed = Math.floor(rng() * 4294967296);
  const stake = Math.max(0, Number(setup.stake) || 0);
  return {
    gameType: 'renk',
    seq: 1,
    phase: 'playing',
    round: 1,
    starter,
    turn: starter,
    turnSeq: 0,
    matchOver: false,
    tableId: setup.tableId,
    tableName: setup.tableName || 'Masa',
    stake,
    opts,
    dir: 1,
    pending: 0,
    drawnId: null,
    sonKart: setup.seats.map(() => false),
    voids: setup.seats.map(() => null),
    canakUnit: canakUnitOf(stake),
    canakCount: 0,
    last: null,
    winner: null,
    seed,
    ...deal(setup.seats, opts, rng),
  };
}

/** Returns the same state, because a match is a single hand. */
export const nextRenkRound = (state: RenkState) => state;

function deal(seats: readonly SetupSeat[], opts: RenkOptions, rng: Rng) {
  const deck = shuffleWith(buildDeck(opts.canak), rng);
  const players = seats.map((seat): RenkPlayer => ({ ...seat, score: 0, hand: [] }));
  for (let round = 0; round < HAND_SIZE; round++) {
    for (const player of players) player.hand.push(deck.pop()!);
  }
  // The first card on the pile has to be a number card. Other cards go to the bottom of the deck.
  while (deck.at(-1)!.kind !== 'num') deck.unshift(deck.pop()!);
  const start = deck.pop()!;
  return {
    players,
    deck,
    pile: [start],
    color: start.color!,
    matchKind: start.kind,
    matchValue: start.value!,
  };
}
