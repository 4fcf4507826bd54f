import type { EventList } from '../../table/match/tableNews';
import { cardHeight } from '../cards/cardDesigns';
import type { Pose } from '../cards/layers';
import { SUIT_NAME } from '../cards/names';
import { type BatakGeometry, relSeat, SELECT_LIFT } from './geometry';
import type { TrickEntry } from './rules/cards';
import type { BatakEvent } from './rules/steps';
import type { BatakView } from './rules/view';
import { FLY_MS, HOLD_MS, SWEEP_GAP_MS, SWEEP_MS } from './timing';

/** One play as the table shows it. The match has already moved on when a scene starts. */
export interface TrickScene {
  /** The number of the event list that brought the play. */
  id: number;
  stage: 'fly' | 'hold' | 'sweep';
  /** The trick before the play. */
  base: readonly TrickEntry[];
  /** A card from the player's own hand hops; one that the finger has laid down lies there already. */
  fly: TrickEntry & { from: Pose; hops: boolean };
  /** The four cards that the play has completed, and who takes them. */
  full: readonly TrickEntry[] | null;
  winner: number | null;
  /** What each seat had taken before the play. */
  tricks: number[];
}

export interface Notice {
  id: number;
  kind: 'info' | 'warn';
  text: string;
}

/** What the table draws besides the view itself. */
export interface Shown {
  /** The last event list and view that were taken in. */
  seq: number;
  view: BatakView;
  /** A new value deals the hand in; 0 is a hand that was there when the table opened. */
  dealKey: number;
  /** A new value lets the trump badge jump. */
  trumpKey: number | null;
  notice: Notice | null;
  scene: TrickScene | null;
}

type EventOf<Kind extends BatakEvent['kind']> = Extract<BatakEvent, { kind: Kind }>;

const firstOf = <Kind extends BatakEvent['kind']>({ list }: EventList, kind: Kind) =>
  list.find((event) => event.kind === kind) as EventOf<Kind> | undefined;

/** What happened before the table was opened is not shown again. */
export const openTable = (seq: number, view: BatakView): Shown => ({
  seq,
  view,
  dealKey: 0,
  trumpKey: null,
  notice: null,
  scene: null,
});

interface Teller {
  nameOf(seat: number): string;
  sceneOf(events: EventList, before: BatakView): TrickScene | null;
}

/** Takes in a new view, and a list of events at most once. */
export function takeNews(shown: Shown, events: EventList, view: BatakView, { nameOf, sceneOf }: Teller): Shown {
  const before = shown.view;
  const next = { ...shown, seq: events.seq, view };
  if (before.round !== view.round) {
    next.dealKey = events.seq + 1;
    next.scene = null;
  }
  if (events.seq === shown.seq) return next;

  if (events.list.length > 0 && next.notice?.kind === 'warn') next.notice = null;
  const text = announced(events, view, nameOf);
  if (text) next.notice = { id: events.seq, kind: 'info', text };
  if (firstOf(events, 'trump')) next.trumpKey = events.seq;
  if (before.round === view.round) next.scene = sceneOf(events, before) ?? shown.scene;
  return next;
}

/** Where spades are always trump, the contract and the trump are told together. */
function announced(events: EventList, view: BatakView, nameOf: Teller['nameOf']): string {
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
  /** The card that the player's finger has already laid on the table. */
  droppedId: string | null;
  /** The card that stands out of the hand while it is on its way. */
  raisedId: string | null;
  /** No card flies, but a full trick is left lying for a while. */
  still: boolean;
}

export function buildScene(
  events: EventList,
  before: BatakView,
  g: BatakGeometry,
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
    fly: { seat, card, from: startOf(), hops: seat === before.mySeat && card.id !== droppedId },
    full: trick?.cards ?? null,
    winner: trick?.winner ?? null,
    tricks: before.players.map((player) => player.tricks),
  };

  function startOf(): Pose {
    if (seat !== before.mySeat) return g.seatFlight(relSeat(seat, before.mySeat));
    if (card.id === droppedId) return g.trick(0);
    const index = before.myHand.findIndex((held) => held.id === card.id);
    const lift = card.id === raisedId ? SELECT_LIFT : 0;
    return g.handFlight(Math.max(0, index), Math.max(1, before.myHand.length), lift);
  }
}

const STAGE_MS = { fly: FLY_MS, hold: HOLD_MS, sweep: SWEEP_MS };
export const stageMs = ({ stage }: TrickScene) => STAGE_MS[stage];

/** The table after the current stage of `scene`, unless another scene has taken its place. */
export function afterStage(shown: Shown, scene: TrickScene): Shown {
  if (shown.scene !== scene) return shown;
  if (scene.stage === 'hold') return { ...shown, scene: { ...scene, stage: 'sweep' } };
  return { ...shown, scene: scene.stage === 'fly' && scene.full ? { ...scene, stage: 'hold' } : null };
}

/** The cards on the table now, which the running scene may still be changing. */
export function shownTrick({ scene, view }: Shown): readonly TrickEntry[] {
  if (!scene) return view.trick;
  if (scene.stage === 'fly') return scene.base;
  return scene.stage === 'hold' ? (scene.full ?? []) : [];
}

/** A trick counts when it has arrived. */
export const shownTricks = ({ scene, view }: Shown): number[] =>
  scene?.tricks ?? view.players.map((player) => player.tricks);

export interface SweptCard extends TrickEntry {
  from: Pose;
  to: Pose;
  delay: number;
}

/** The flights of a full trick to its taker, in the order in which the cards were played. */
export function sweepFlights(
  g: BatakGeometry,
  full: readonly TrickEntry[],
  winner: number,
  mySeat: number,
): SweptCard[] {
  const { x, y } = g.seatCenter(relSeat(winner, mySeat));
  const to = {
    x: x - g.trickW / 2,
    y: y - cardHeight('batak', g.trickW) / 2,
    rotate: 0,
    scale: 0.35,
    opacity: 0.25,
  };
  return full.map((entry, k) => ({
    ...entry,
    from: g.trick(relSeat(entry.seat, mySeat)),
    to,
    delay: k * SWEEP_GAP_MS,
  }));
}
