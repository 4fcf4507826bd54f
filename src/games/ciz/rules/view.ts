import type { HostClockTimes, SeatView } from '../../engine';
import { letterCount, maskWord } from './guess';
import {
  CIZ_MAX_STROKES,
  type CizChatEntry,
  type CizMatch,
  type CizPhase,
  type CizStroke,
  guesserSeats,
  openFor,
} from './match';
import { type CizRankRow, rankPlayers } from './ranking';
import type { CizEvent } from './steps';

export interface CizViewPlayer {
  seat: number;
  id: string;
  name: string;
  avatarUrl?: string;
  level?: number;
  isVip?: boolean;
  score: number;
  rank: number;
  left: boolean;
  guessed: boolean;
  drawing: boolean;
  /** Points that the seat won in this drawing */
  gain: number;
}

/** The match as far as one seat may know it */
export interface CizView extends SeatView {
  gameType: 'ciz';
  tableId: string;
  tableName: string;
  phase: CizPhase;
  /** When the phase ends at the latest. `deadline` is earlier if a letter opens before then. */
  phaseEnd: number | null;
  drawMs: number;
  round: number;
  totalRounds: number;
  drawNo: number;
  drawer: number;
  /** The viewer's seat, or -1 for an onlooker. */
  me: number;
  isDrawer: boolean;
  /** The words on offer. Null except for the drawer who is picking one. */
  choices: string[] | null;
  /** Null while there is no word, or while the viewer may not know it */
  word: string | null;
  /** The word as far as the viewer may read it, one character per position; empty if there is no word */
  mask: string[];
  letters: number;
  strokes: CizStroke[];
  chat: CizChatEntry[];
  guessed: number[];
  /** Number of players who guess: all who stayed, except the drawer */
  guessers: number;
  players: CizViewPlayer[];
  upcoming: number[];
  hintUsed: boolean;
  /** Number of letters that are open to everybody */
  publicHints: number;
  nextHintAt: number | null;
  myFeedback: { kind: 'near'; text: string } | null;
  ranking: CizRankRow[] | null;
  winners: number[] | null;
}

export function viewFor(match: CizMatch, seat: number, clock?: HostClockTimes): CizView {
  const { phase, players, drawer, word, guessed, gains, near } = match;
  const me = players[seat] ? seat : -1;
  const isOver = phase === 'over';
  const isDrawPhase = phase === 'draw';
  const ranking = rankPlayers(players);
  const knowsWord = !isDrawPhase || me === drawer || guessed.includes(me);
  const mask = word === null ? [] : knowsWord ? [...word] : maskWord(word, openFor(match, me));
  const nearText = isDrawPhase ? (near[me] ?? null) : null;
  return {
    gameType: 'ciz',
    seq: match.seq,
    tableId: match.tableId,
    tableName: match.tableName,
    phase,
    deadline: clock?.deadline ?? match.deadline,
    serverNow: clock?.serverNow,
    phaseEnd: isDrawPhase ? match.drawEnd : match.deadline,
    drawMs: match.drawMs,
    round: match.round,
    totalRounds: match.totalRounds,
    drawNo: match.drawNo,
    drawer,
    me,
    isDrawer: me === drawer && !isOver,
    choices: phase === 'choose' && me === drawer ? [...match.choices] : null,
    word: knowsWord ? word : null,
    mask,
    letters: letterCount(word ?? ''),
    strokes: match.strokes.map((stroke) => ({ ...stroke, p: [...stroke.p] })),
    chat: match.chat.map(({ near: wasNear, ...line }) =>
      wasNear && line.seat === me ? { ...line, near: true } : line,
    ),
    guessed: [...guessed],
    guessers: guesserSeats(match).length,
    players: players.map((player, index) => ({
      seat: index,
      id: player.id,
      name: player.name,
      avatarUrl: player.avatarUrl ?? undefined,
      level: player.level,
      isVip: player.isVip,
      score: player.score,
      rank: ranking.find((row) => row.seat === index)!.rank,
      left: player.left,
      guessed: guessed.includes(index),
      drawing: index === drawer && !isOver,
      gain: gains[index] ?? 0,
    })),
    upcoming: [...match.queue],
    hintUsed: (match.selfHints[me] ?? -1) >= 0,
    publicHints: match.publicHints.length,
    nextHintAt: isDrawPhase ? (match.hintTimes[0] ?? null) : null,
    myFeedback: nearText === null ? null : { kind: 'near', text: nearText },
    ranking: isOver ? ranking : null,
    winners: isOver ? [...match.winners] : null,
    matchOver: match.matchOver,
  };
}

export interface CizLegal {
  pick: boolean;
  stroke: boolean;
  undo: boolean;
  clear: boolean;
  /** Whether the player may write anything: a guess or, as the drawer, a message */
  write: boolean;
  guess: boolean;
  hint: boolean;
}

/**
 * Returns what the viewer may do now. Doesn't check whether time is left; `applyAction` checks that for everything but
 * `pick`.
 */
export function legalFromView(view: CizView): CizLegal {
  const { phase, isDrawer, strokes, mask } = view;
  const me = view.players[view.me];
  const canAct = me !== undefined && !me.left && !view.matchOver;
  const canDraw = canAct && phase === 'draw' && isDrawer;
  const guess = canAct && phase === 'draw' && !isDrawer && !me.guessed;
  const openCount = mask.filter((char) => char !== '_' && char !== ' ').length;
  return {
    pick: canAct && phase === 'choose' && isDrawer && (view.choices ?? []).length > 0,
    stroke: canDraw && strokes.length < CIZ_MAX_STROKES,
    undo: canDraw && strokes.length > 0,
    clear: canDraw && strokes.length > 0,
    write: canDraw || guess,
    guess,
    hint: guess && !view.hintUsed && view.letters - openCount >= 2,
  };
}

/** Applies a drawing event, which arrives without a new view. Returns the same view for any other event. */
export function applyDrawEvent(view: CizView, event: CizEvent): CizView {
  switch (event.kind) {
    case 'stroke':
      return { ...view, strokes: [...view.strokes, event.s] };
    case 'undo':
      return { ...view, strokes: view.strokes.slice(0, -1) };
    case 'clear':
      return { ...view, strokes: [] };
    default:
      return view;
  }
}

/** Returns the text that a chat line shows after the writer's name, or after “Sen”. */
export const chatLabel = ({ kind, text }: Pick<CizChatEntry, 'kind' | 'text'>, isMine: boolean): string =>
  kind !== 'correct' ? text : isMine ? 'bildin!' : 'bildi!';

/**
 * Whether a chat line is shown. Hides what blocked players write, but not that they found the word, because that is
 * part of the match.
 */
export const isChatLineShown = (
  { kind, seat }: Pick<CizChatEntry, 'kind' | 'seat'>,
  players: readonly CizViewPlayer[],
  blocked: readonly string[],
): boolean => kind === 'correct' || !blocked.includes(players[seat]?.id);
