import { accept, refuse, replaceAt, type StepResult } from '../../engine';
import { nextSeat, prevSeat } from '../../tilekit/rules/deal';
import type { Tile } from '../../tilekit/rules/tiles';
import { checkFinish, type FinishKind, indicatorTwin, OKEY_HAND_MAX, OKEY_POINTS } from './finish';
import type { OkeyMatch, OkeyPlayer } from './match';

/** The actions of a seat. If the service hosts the match, the phone sends these to the service. */
export type OkeyAction =
  | { type: 'draw'; from: 'stock' | 'discard' }
  | { type: 'discard'; tileId: string }
  | { type: 'finish'; tileId: string }
  | { type: 'show' };

export type OkeyEvent =
  | { kind: 'draw'; seat: number; from: 'stock' | 'discard'; tileId: string }
  | { kind: 'discard'; seat: number; tileId: string }
  | { kind: 'turn'; seat: number; turnSeq: number }
  | { kind: 'show'; seat: number; tileId: string; deltas: number[] }
  | {
      kind: 'hand_end';
      winnerSeat: number | null;
      finishKind: FinishKind | null;
      deltas: number[];
      matchOver: boolean;
    };

/**
 * Points that every other player loses when the indicator's twin is shown. If you change this number, also change the
 * texts for players in rulesText.ts, in tableLife.ts and in the guide (src/guides/okey).
 */
export const SHOW_POINTS = 1;

const TILE_ID_MAX = 64;

/** Whether an untrusted value has the shape of an action. */
export function isOkeyAction(value: unknown): value is OkeyAction {
  if (typeof value !== 'object' || value === null) return false;
  const { type, from, tileId } = value as Record<string, unknown>;
  switch (type) {
    case 'draw':
      return from === 'stock' || from === 'discard';
    case 'discard':
    case 'finish':
      return typeof tileId === 'string' && tileId.length <= TILE_ID_MAX;
    default:
      return type === 'show';
  }
}

type Step = StepResult<OkeyMatch, OkeyEvent>;

export const okeyHasDrawn = (match: OkeyMatch, seat: number): boolean =>
  match.drawn || match.players[seat].hand.length >= OKEY_HAND_MAX;

/** Returns the top tile of the left neighbour's discard pile, or null if the pile is empty. */
export const takeableDiscard = (match: OkeyMatch, seat: number): Tile | null =>
  match.players[prevSeat(seat)]?.discards.at(-1) ?? null;

export const canShowIndicator = (match: OkeyMatch, seat: number): boolean =>
  match.phase === 'playing' && match.turn === seat && 'tile' in tileToShow(match, seat);

/** Applies one action of a seat. If the rules refuse it, `reason` is a text for the player. */
export function applyOkeyAction(match: OkeyMatch, seat: number, action: OkeyAction): Step {
  if (match.phase !== 'playing') return refuse('El bitti');
  if (!match.players[seat]) return refuse('Geçersiz koltuk');
  if (match.turn !== seat) return refuse('Sıra sende değil');
  switch (action?.type) {
    case 'draw':
      return draw(match, seat, action.from);
    case 'discard':
      return discard(match, seat, action.tileId);
    case 'finish':
      return finish(match, seat, action.tileId);
    case 'show':
      return showIndicator(match, seat);
    default:
      return refuse('Bilinmeyen hamle');
  }
}

const withPlayer = (match: OkeyMatch, seat: number, changes: Partial<OkeyPlayer>): OkeyPlayer[] =>
  replaceAt(match.players, seat, { ...match.players[seat], ...changes });

function draw(match: OkeyMatch, seat: number, from: 'stock' | 'discard'): Step {
  if (okeyHasDrawn(match, seat)) return refuse('Bu tur zaten çektin.');
  const pile = from === 'stock' ? match.stock : match.players[prevSeat(seat)].discards;
  const tile = pile.at(-1);
  if (!tile) return refuse(from === 'stock' ? 'İstif boş' : 'Solundaki oyuncunun attığı taş yok.');

  const remaining = pile.slice(0, -1);
  const players = withPlayer(match, seat, { hand: [...match.players[seat].hand, tile] });
  const changes =
    from === 'stock'
      ? { players, stock: remaining }
      : { players: replaceAt(players, prevSeat(seat), { ...players[prevSeat(seat)], discards: remaining }) };
  return accept(match, { ...changes, drawn: true }, [{ kind: 'draw', seat, from, tileId: tile.id }]);
}

/** Discards a tile. This passes the turn, or ends the hand without a winner if the stock is empty. */
function discard(match: OkeyMatch, seat: number, tileId: string): Step {
  if (!okeyHasDrawn(match, seat)) return refuse('Önce istiften ya da solundaki oyuncunun attığından çek.');
  const { hand, discards } = match.players[seat];
  const tile = hand.find((held) => held.id === tileId);
  if (!tile) return refuse('Taş bulunamadı');
  if (hand.length !== OKEY_HAND_MAX) return refuse('Elde 15 taş varken bir taş atılır.');

  const players = withPlayer(match, seat, {
    hand: hand.filter((held) => held !== tile),
    discards: [...discards, tile],
  });
  const changes = { players, firstTurnDone: replaceAt(match.firstTurnDone, seat, true) };
  const discardEvent = { kind: 'discard', seat, tileId } as const;
  if (match.stock.length === 0) return endHand({ ...match, ...changes }, null, null, [discardEvent]);

  const turn = nextSeat(seat);
  const turnSeq = match.turnSeq + 1;
  return accept(match, { ...changes, turn, turnSeq, drawn: false }, [
    discardEvent,
    { kind: 'turn', seat: turn, turnSeq },
  ]);
}

function finish(match: OkeyMatch, seat: number, tileId: string): Step {
  if (!okeyHasDrawn(match, seat)) return refuse('Önce taş çekmelisin.');
  const { hand } = match.players[seat];
  const check = checkFinish(hand, tileId, match.okey);
  if (!check.ok) return refuse(check.reason);

  const finishTile = hand.find((held) => held.id === tileId)!;
  const players = withPlayer(match, seat, { hand: hand.filter((held) => held !== finishTile) });
  const { changes } = takePoints({ ...match, players }, seat, OKEY_POINTS[check.kind]);
  const handResult = {
    finishTile,
    winningGroups: check.groups,
    firstTurnDone: replaceAt(match.firstTurnDone, seat, true),
  };
  return endHand({ ...match, ...changes, ...handResult }, seat, check.kind, []);
}

function showIndicator(match: OkeyMatch, seat: number): Step {
  const result = tileToShow(match, seat);
  if ('reason' in result) return refuse(result.reason);
  const { id } = result.tile;
  const { deltas, changes } = takePoints(match, seat, SHOW_POINTS);
  return accept(match, { ...changes, shownBy: seat, shownTileId: id }, [{ kind: 'show', seat, tileId: id, deltas }]);
}

/** Returns the indicator's twin if this seat may show it on its turn, otherwise the reason why it may not. */
function tileToShow(match: OkeyMatch, seat: number): { tile: Tile } | { reason: string } {
  if (match.format === 'tek') return { reason: 'Tek el masasında gösterge puanı yok.' };
  if (match.firstTurnDone[seat]) return { reason: 'Gösterge yalnız ilk sıranda gösterilir.' };
  if (match.shownBy !== null) return { reason: 'Gösterge bu elde zaten gösterildi.' };
  const tile = indicatorTwin(match.players[seat].hand, match.indicator);
  return tile ? { tile } : { reason: 'Elinde göstergenin aynısı yok.' };
}

/** Takes points from all players except the one in this seat. Nobody ever gains points. */
function takePoints({ players, handDeltas }: OkeyMatch, seat: number, points: number) {
  const deltas = players.map((_, other) => (other === seat ? 0 : -points));
  const changes = {
    players: players.map((player, i) => ({ ...player, score: player.score + deltas[i] })),
    handDeltas: handDeltas.map((delta, i) => delta + deltas[i]),
  };
  return { deltas, changes };
}

function endHand(
  match: OkeyMatch,
  winnerSeat: number | null,
  finishKind: FinishKind | null,
  earlierEvents: OkeyEvent[],
): Step {
  const deltas = [...match.handDeltas];
  const matchOver = match.format === 'tek' || match.players.some((player) => player.score <= 0);
  const end = { winnerSeat, finishKind, matchOver };
  return accept(match, { ...end, phase: 'finished', roundDeltas: deltas }, [
    ...earlierEvents,
    { kind: 'hand_end', ...end, deltas },
  ]);
}
