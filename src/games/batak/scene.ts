import type { EventList } from '../../table/match/tableEvents';
import { cardHeight } from '../cards/cardDesigns';
import type { Pose } from '../cards/layers';
import { SUIT_NAME } from '../cards/suitsAndRanks';
import { type BatakGeometry, relSeat, SELECT_LIFT } from './geometry';
import type { TrickEntry } from './rules/cards';
import type { BatakEvent } from './rules/steps';
import type { BatakView } from './rules/view';
import { FLY_MS, HOLD_MS, SWEEP_GAP_MS, SWEEP_MS } from './timing';

/** The animation of one played card. The match has already moved on when it starts. */
export interface TrickScene {
  /** `seq` of the event list that reported the play. */
  id: number;
  stage: 'fly' | 'hold' | 'sweep';
  /** The trick before the play. */
  base: readonly TrickEntry[];
  /** `hops` is set for a card tapped in the player's own hand. A dragged card is already in place. */
  fly: TrickEntry & { from: Pose; hops: boolean };
  /** The four cards of a trick that this play completed, and the seat that won it. */
  full: readonly TrickEntry[] | null;
  winner: number | null;
  /** Tricks that each seat had won before the play. */
  tricks: number[];
}

export interface Notice {
  id: number;
  kind: 'info' | 'warn';
  text: string;
}

/** What the table shows besides the view itself. */
export interface TableDisplay {
  /** The last event list and view that were applied. */
  seq: number;
  view: BatakView;
  /** A new value animates the deal. 0 is a hand that was dealt before the table opened. */
  dealKey: number;
  /** A new value makes the trump badge pop. */
  trumpKey: number | null;
  notice: Notice | null;
  scene: TrickScene | null;
}

type EventOf<Kind extends BatakEvent['kind']> = Extract<BatakEvent, { kind: Kind }>;

const firstOf = <Kind extends BatakEvent['kind']>({ list }: EventList, kind: Kind) =>
  list.find((event) => event.kind === kind) as EventOf<Kind> | undefined;

/** Returns the initial state. Earlier events aren't replayed. */
export const initialDisplay = (seq: number, view: BatakView): TableDisplay => ({
  seq,
  view,
  dealKey: 0,
  trumpKey: null,
  notice: null,
  scene: null,
});

interface DisplayContext {
  nameOf(seat: number): string;
  sceneOf(events: EventList, before: BatakView): TrickScene | null;
}

/** Applies a new view, and each event list only once. */
export function updateDisplay(
  shown: TableDisplay,
  events: EventList,
  view: BatakView,
  { nameOf, sceneOf }: DisplayContext,
): TableDisplay {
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

/** Announces a new contract or trump; both at once if spades are always trump. */
function announcementOf(events: EventList, view: BatakView, nameOf: DisplayContext['nameOf']): string {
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
  /** The card that the player has already dragged onto the table. */
  droppedId: string | null;
  /** The hand card that stays raised until its play is shown. */
  raisedId: string | null;
  /** Reduced motion: no card flies, but a full trick still stays for a while. */
  still: boolean;
}

export function buildScene(
  events: EventList,
  before: BatakView,
  geo: BatakGeometry,
  { droppedId, raisedId, still }: OwnPlay,
): TrickScene | null {
  const play = firstOf(events, 'play');
  const trick = firstOf(events, 'trick');
  if (!play || (still && !trick)) return null;
  const { seat, card } = play;
  return {
    id: events.seq,
    stage: still ? 'hold' : 'fly',
    base: before.trick,
    fly: { seat, card, from: startPose(), hops: seat === before.mySeat && card.id !== droppedId },
    full: trick?.cards ?? null,
    winner: trick?.winner ?? null,
    tricks: before.players.map((player) => player.tricks),
  };

  function startPose(): Pose {
    if (seat !== before.mySeat) return geo.seatFlight(relSeat(seat, before.mySeat));
    if (card.id === droppedId) return geo.trick(0);
    const index = before.myHand.findIndex((held) => held.id === card.id);
    const lift = card.id === raisedId ? SELECT_LIFT : 0;
    return geo.handFlight(Math.max(0, index), Math.max(1, before.myHand.length), lift);
  }
}

const STAGE_MS = { fly: FLY_MS, hold: HOLD_MS, sweep: SWEEP_MS };
export const stageMs = ({ stage }: TrickScene) => STAGE_MS[stage];

/** Moves `scene` on to its next stage, unless another scene has replaced it. */
export function afterStage(shown: TableDisplay, scene: TrickScene): TableDisplay {
  if (shown.scene !== scene) return shown;
  if (scene.stage === 'hold') return { ...shown, scene: { ...scene, stage: 'sweep' } };
  return { ...shown, scene: scene.stage === 'fly' && scene.full ? { ...scene, stage: 'hold' } : null };
}

/** Returns the cards on the table at the current stage of the scene. */
export function shownTrick({ scene, view }: TableDisplay): readonly TrickEntry[] {
  if (!scene) return view.trick;
  if (scene.stage === 'fly') return scene.base;
  return scene.stage === 'hold' ? (scene.full ?? []) : [];
}

/** Returns the tricks of each seat. A new trick counts only after its animation. */
export const shownTrickCounts = ({ scene, view }: TableDisplay): number[] =>
  scene?.tricks ?? view.players.map((player) => player.tricks);

export interface SweptCard extends TrickEntry {
  from: Pose;
  to: Pose;
  delay: number;
}

/** Returns the flights of a full trick to its winner, in playing order. */
export function sweepFlights(
  geo: BatakGeometry,
  full: readonly TrickEntry[],
  winner: number,
  mySeat: number,
): SweptCard[] {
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
    delay: k * SWEEP_GAP_MS,
  }));
}
