import type { GameEventBatch } from '../../table/match/tableEvents';
import { cardHeight } from '../cards/cardDesigns';
import type { BoxPose } from '../cards/layers';
import { SUIT_NAME } from '../cards/suitsAndRanks';
import { type BatakGeometry, relSeat, SELECT_LIFT } from './geometry';
import type { TrickEntry } from './rules/cards';
import type { BatakEvent } from './rules/steps';
import type { BatakView } from './rules/view';
import { FLY_MS, HOLD_MS, SWEEP_MS, SWEPT_CARD_GAP_MS } from './timing';

/** The animation of one played card. When it starts, the view already shows the match after the play. */
export interface CardPlayAnimation {
  /** `seq` of the event list that reported the play. */
  id: number;
  stage: 'fly' | 'hold' | 'sweep';
  /** The trick before the play. */
  trickBefore: readonly TrickEntry[];
  /**
   * `hops` makes the card fly in an arc. It is true for a card from the player's own hand, unless they have dragged it
   * to its place.
   */
  fly: TrickEntry & { from: BoxPose; hops: boolean };
  /** Set only if the play completed a trick: the four cards, and the seat that won them. */
  full: readonly TrickEntry[] | null;
  winner: number | null;
  /** Tricks that each seat had won before the play. */
  tricks: number[];
}

export interface StatusNoticeData {
  id: number;
  kind: 'info' | 'warn';
  text: string;
}

/** What the table shows: the view, and what is animated or announced on top of it. */
export interface TableDisplayState {
  /** `seq` of the last event list that this state takes into account. */
  seq: number;
  view: BatakView;
  /** A new value animates the deal. 0 stands for the hand that the table opened with, which isn't animated. */
  dealKey: number;
  /** A new value makes the trump badge pop. */
  trumpKey: number | null;
  notice: StatusNoticeData | null;
  scene: CardPlayAnimation | null;
}

type EventOf<Kind extends BatakEvent['kind']> = Extract<BatakEvent, { kind: Kind }>;

const firstOf = <Kind extends BatakEvent['kind']>({ list }: GameEventBatch, kind: Kind) =>
  list.find((event) => event.kind === kind) as EventOf<Kind> | undefined;

/** Returns what the table shows when it opens. Events up to `seq` aren't replayed. */
export const createTableDisplayState = (seq: number, view: BatakView): TableDisplayState => ({
  seq,
  view,
  dealKey: 0,
  trumpKey: null,
  notice: null,
  scene: null,
});

interface DisplayContext {
  nameOf(seat: number): string;
  sceneOf(events: GameEventBatch, before: BatakView): CardPlayAnimation | null;
}

/** Applies a new view. Also applies its event list, unless that has been applied before. */
export function applyViewToDisplay(
  shown: TableDisplayState,
  events: GameEventBatch,
  view: BatakView,
  { nameOf, sceneOf }: DisplayContext,
): TableDisplayState {
  const before = shown.view;
  const next = { ...shown, seq: events.seq, view };
  if (before.round !== view.round) {
    next.dealKey = events.seq + 1;
    next.scene = null;
  }
  if (events.seq === shown.seq) return next;

  if (events.list.length > 0 && next.notice?.kind === 'warn') next.notice = null;
  const text = announcementOf(events, view, nameOf);
  if (text) next.notice = { id: events.seq, kind: 'info', text };
  if (firstOf(events, 'trump')) next.trumpKey = events.seq;
  if (before.round === view.round) next.scene = sceneOf(events, before) ?? shown.scene;
  return next;
}

/**
 * Returns the text that announces a new contract or trump; empty if there is neither. If spades are always trump, the
 * text announces both at once.
 */
function announcementOf(events: GameEventBatch, view: BatakView, nameOf: DisplayContext['nameOf']): string {
  const contract = firstOf(events, 'contract');
  const trump = firstOf(events, 'trump');
  const parts: string[] = [];
  if (contract) {
    const mine = contract.seat === view.mySeat;
    parts.push(`${mine ? 'İhale sende' : `İhaleyi ${nameOf(contract.seat)} aldı`} · ${contract.bid} el`);
  }
  if (trump) parts.push(`Koz: ${SUIT_NAME[trump.suit]}`);
  return parts.join(' · ');
}

interface OwnPlay {
  /** The card that the player has dragged onto the table, so it needs no flight from the hand. */
  droppedId: string | null;
  /** The hand card that the player has played with a tap. It is still raised, so its flight begins higher up. */
  raisedId: string | null;
  /** Whether motion is reduced. No card flies then, but a full trick still stays for a while. */
  still: boolean;
}

export function buildPlayAnimation(
  events: GameEventBatch,
  before: BatakView,
  geo: BatakGeometry,
  { droppedId, raisedId, still }: OwnPlay,
): CardPlayAnimation | null {
  const play = firstOf(events, 'play');
  const trick = firstOf(events, 'trick');
  if (!play || (still && !trick)) return null;
  const { seat, card } = play;
  return {
    id: events.seq,
    stage: still ? 'hold' : 'fly',
    trickBefore: before.trick,
    fly: { seat, card, from: startPose(), hops: seat === before.mySeat && card.id !== droppedId },
    full: trick?.cards ?? null,
    winner: trick?.winner ?? null,
    tricks: before.players.map((player) => player.tricks),
  };

  function startPose(): BoxPose {
    if (seat !== before.mySeat) return geo.seatFlight(relSeat(seat, before.mySeat));
    if (card.id === droppedId) return geo.trick(0);
    const index = before.myHand.findIndex((held) => held.id === card.id);
    const lift = card.id === raisedId ? SELECT_LIFT : 0;
    return geo.handFlight(Math.max(0, index), Math.max(1, before.myHand.length), lift);
  }
}

const STAGE_MS = { fly: FLY_MS, hold: HOLD_MS, sweep: SWEEP_MS };
export const getCardPlayStageMs = ({ stage }: CardPlayAnimation) => STAGE_MS[stage];

/** Moves `scene` on to its next stage or ends it, unless another scene has replaced it. */
export function advancePlayAnimation(shown: TableDisplayState, scene: CardPlayAnimation): TableDisplayState {
  if (shown.scene !== scene) return shown;
  if (scene.stage === 'hold') return { ...shown, scene: { ...scene, stage: 'sweep' } };
  return { ...shown, scene: scene.stage === 'fly' && scene.full ? { ...scene, stage: 'hold' } : null };
}

/** Returns the cards on the table at the current stage of the scene. */
export function shownTrick({ scene, view }: TableDisplayState): readonly TrickEntry[] {
  if (!scene) return view.trick;
  if (scene.stage === 'fly') return scene.trickBefore;
  return scene.stage === 'hold' ? (scene.full ?? []) : [];
}

/** Returns how many tricks the table shows for each seat. A new trick counts only after its animation. */
export const shownTrickCounts = ({ scene, view }: TableDisplayState): number[] =>
  scene?.tricks ?? view.players.map((player) => player.tricks);

export interface SweepFlight extends TrickEntry {
  from: BoxPose;
  to: BoxPose;
  delay: number;
}

/** Returns the flights of a full trick to its winner, in playing order. */
export function sweptCardFlights(
  geo: BatakGeometry,
  full: readonly TrickEntry[],
  winner: number,
  mySeat: number,
): SweepFlight[] {
  const { x, y } = geo.seatCenter(relSeat(winner, mySeat));
  const to = {
    x: x - geo.trickW / 2,
    y: y - cardHeight('batak', geo.trickW) / 2,
    rotate: 0,
    scale: 0.35,
    opacity: 0.25,
  };
  return full.map((entry, k) => ({
    ...entry,
    from: geo.trick(relSeat(entry.seat, mySeat)),
    to,
    delay: k * SWEPT_CARD_GAP_MS,
  }));
}
