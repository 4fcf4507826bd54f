import type { GameEventBatch } from '../../table/match/tableEvents';
import { cardHeight } from '../cards/cardDesigns';
import type { BoxPose } from '../cards/layers';
import { HAND_W, handFlightPose, oppHandPose, PILE_W, type PistiGeometry, pileTopPose } from './geometry';
import { type PistiCard, sortCards } from './rules/cards';
import type { PistiEvent } from './rules/steps';
import type { PistiView } from './rules/view';
import { FLY_MS, HOLD_MS, PISTI_HOLD_MS, SWEEP_FLIGHT_MS } from './timing';

export interface FloorPileData {
  /** Face up, bottom first. */
  cards: readonly PistiCard[];
  hidden: number;
  count: number;
}

/** One play as the table shows it. The match has already moved on when a scene starts. */
export interface PlayScene {
  /** `seq` of the event list that contained the play. */
  id: number;
  stage: 'fly' | 'hold' | 'sweep';
  seat: number;
  card: PistiCard;
  from: BoxPose;
  /** How far the card rises above a straight path, in points. */
  lift: number;
  /** The floor before the play. */
  pile: FloorPileData;
  /** Seat that gets the pile afterwards. */
  sweepTo: number | null;
  sweepCount: number;
  pisti: number;
  /** Number of cards that each seat had taken before the play. */
  taken: number[];
}

export interface CelebratedPisti {
  id: number;
  points: number;
  mine: boolean;
}

/** The latest view, and what the table shows in addition to it. */
export interface TableDisplayState {
  /** `seq` of the latest event list. Its events aren't applied again. */
  seq: number;
  view: PistiView;
  /** React key of the hands. Set at each new round and at each `deal` event, so that the new cards fly in. */
  dealKey: number;
  /** For each seat, the card of the latest pişti whose event arrived while this table was open. Emptied each round. */
  pistiCards: Partial<Record<number, PistiCard>>;
  scene: PlayScene | null;
  celebration: CelebratedPisti | null;
}

type EventOf<Kind extends PistiEvent['kind']> = Extract<PistiEvent, { kind: Kind }>;

const firstOf = <Kind extends PistiEvent['kind']>({ list }: GameEventBatch, kind: Kind) =>
  list.find((event) => event.kind === kind) as EventOf<Kind> | undefined;

/** Returns the initial state of a table. Earlier events aren't shown again. */
export const createTableDisplayState = (seq: number, view: PistiView): TableDisplayState => ({
  seq,
  view,
  dealKey: 0,
  pistiCards: {},
  scene: null,
  celebration: null,
});

/**
 * Applies a new view. Also applies its event list if that is new. `sceneOf` returns null if nothing should be animated,
 * as with reduced motion.
 */
export function applyViewToDisplay(
  shown: TableDisplayState,
  events: GameEventBatch,
  view: PistiView,
  sceneOf: (events: GameEventBatch, before: PistiView, view: PistiView) => PlayScene | null,
): TableDisplayState {
  const before = shown.view;
  const next = { ...shown, seq: events.seq, view };
  if (before.round !== view.round) {
    next.pistiCards = {};
    next.dealKey = events.seq + 1;
  }
  if (events.seq === shown.seq) return next;

  const play = firstOf(events, 'play');
  if (play && play.pisti > 0) next.pistiCards = { ...next.pistiCards, [play.seat]: play.card };
  if (firstOf(events, 'deal')) next.dealKey = events.seq + 1;
  next.scene = sceneOf(events, before, view) ?? shown.scene;
  return next;
}

/**
 * Returns the scene of a play, or null if there is none to show. `droppedId` is the card that the player has already
 * dropped on the pile.
 */
export function buildPlayAnimation(
  events: GameEventBatch,
  before: PistiView,
  view: PistiView,
  g: PistiGeometry,
  droppedId: string | null,
): PlayScene | null {
  const play = firstOf(events, 'play');
  if (!play || before.round !== view.round) return null;
  const end = firstOf(events, 'round_end');
  const leftover = end && end.leftoverTo !== null && end.leftoverCount > 0 ? end : null;
  const mine = play.seat === view.mySeat;
  const isDropped = mine && play.card.id === droppedId;
  return {
    id: events.seq,
    stage: 'fly',
    seat: play.seat,
    card: play.card,
    from: isDropped ? pileTopPose(g.mid) : mine ? handPose(g, before, play.card) : oppHandPose(g),
    // A dropped card already lies on the pile, so it must not hop.
    lift: mine && !isDropped ? g.hand.px(18) : 0,
    pile: { cards: before.pileCards, hidden: before.pileHidden, count: before.pileCount },
    sweepTo: play.captured ? play.seat : (leftover?.leftoverTo ?? null),
    sweepCount: play.captured ? play.count : (leftover?.leftoverCount ?? 0),
    pisti: play.pisti,
    taken: before.players.map((player) => player.taken),
  };
}

/**
 * Returns where the played card starts its flight. The flying card has the size of the cards on the pile, so it's
 * scaled and centred on the card's place in the hand.
 */
function handPose(g: PistiGeometry, before: PistiView, card: PistiCard): BoxPose {
  const hand = sortCards(before.myHand);
  const index = Math.max(
    0,
    hand.findIndex((held) => held.id === card.id),
  );
  const pose = handFlightPose(g.hand, index, Math.max(1, hand.length));
  const pileW = g.mid.px(PILE_W);
  return {
    x: pose.x + (pose.w - pileW) / 2,
    y: pose.y + (pose.h - cardHeight('pisti', pileW)) / 2,
    rotate: pose.rotate,
    scale: HAND_W / PILE_W,
  };
}

const SWEPT_CARD_GAP_MS = 40;
/** Maximum number of cards that are shown flying to the taker. */
const SWEPT_CARDS = 3;
const SWEEP_MS = SWEEP_FLIGHT_MS + (SWEPT_CARDS - 1) * SWEPT_CARD_GAP_MS;

export function getCardPlayStageMs({ stage, pisti }: PlayScene): number {
  if (stage === 'fly') return FLY_MS;
  if (stage === 'sweep') return SWEEP_MS;
  return pisti > 0 ? PISTI_HOLD_MS : HOLD_MS;
}

/** Returns the table after the current stage of `scene`, unless another scene has replaced it. */
export function advancePlayAnimation(shown: TableDisplayState, scene: PlayScene): TableDisplayState {
  if (shown.scene !== scene) return shown;
  const { id, stage, pisti, seat, sweepTo } = scene;
  if (stage === 'hold') return { ...shown, scene: { ...scene, stage: 'sweep' } };
  if (stage === 'sweep') return { ...shown, scene: null };
  return {
    ...shown,
    celebration: pisti > 0 ? { id, points: pisti, mine: seat === shown.view.mySeat } : shown.celebration,
    scene: sweepTo === null ? null : { ...scene, stage: 'hold' },
  };
}

/**
 * Returns the cards that the table shows on the floor. While a scene runs, they depend on its stage, not on the view.
 */
export function shownPile({ scene, view }: TableDisplayState): FloorPileData {
  if (!scene) return { cards: view.pileCards, hidden: view.pileHidden, count: view.pileCount };
  const { pile, card } = scene;
  if (scene.stage === 'fly') return pile;
  if (scene.stage === 'sweep') return { cards: [], hidden: 0, count: 0 };
  return { ...pile, cards: [...pile.cards, card], count: pile.count + 1 };
}

export interface SweepFlight {
  from: BoxPose;
  to: BoxPose;
  delay: number;
}

/**
 * Returns the flights of up to three cards from the pile to `to`, the middle of the taker's stack. The played card is
 * the first in the list, but the last to fly.
 */
export function sweptCardFlights({ mid }: PistiGeometry, count: number, to: { x: number; y: number }): SweepFlight[] {
  const n = Math.min(SWEPT_CARDS, Math.max(1, count));
  const w = mid.px(PILE_W);
  const top = pileTopPose(mid);
  return Array.from({ length: n }, (_, i) => ({
    from: { x: top.x + mid.px(3 * i), y: top.y + mid.px(2 * i), rotate: top.rotate - 6 * i },
    to: { x: to.x - w / 2, y: to.y - cardHeight('pisti', w) / 2, rotate: 90, scale: 0.42, opacity: 0.35 },
    delay: (n - 1 - i) * SWEPT_CARD_GAP_MS,
  }));
}
