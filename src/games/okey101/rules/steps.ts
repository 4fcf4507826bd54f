/*
 * Turns one action of a seat into either a new match state with its events or a refusal with a
 * text. `applyAction` checks phase, seat and turn once, then passes the action to `draw`,
 * `returnOwed`, `meld` or `discard`. A turn runs from a draw, through any number of melds, to one
 * throw, which passes the turn on or ends the hand. A tile taken from the discard pile is
 * remembered in `owedTileId` until it is melded or returned, and no tile can be thrown while it is
 * still in the hand.
 */
import { accept, refuse, replaceAt, type StepResult } from '../../engine';
import { nextSeat, prevSeat } from '../../tilekit/rules/deal';
import { extractIdenticalPairs } from '../../tilekit/rules/pairs';
import { isWild, type Tile } from '../../tilekit/rules/tiles';
import { hasDrawn, type Okey101Match, type Okey101Player } from './match';
import {
  attachTilesToSet,
  evaluateOpening,
  type Meld,
  type MeldKind,
  normalizeSetTilesOrder,
  validatePairs,
  validateSet,
} from './melds';
import { drawPenalties, type FinishKind, isKafaFinish, resolveFinishKind, roundPenalties } from './penalties';
import { HAND_BASE, HAND_MAX } from './tiles';

/**
 * A group of kind `cift` may hold several pairs at once; `meld` splits it into one table meld per
 * pair.
 */
export interface NewMeld {
  kind: MeldKind;
  tileIds: string[];
}

/**
 * `meldId` must name a meld that was on the table before the action. Melds laid by the same action
 * get their ids at the end, so they can't be a target.
 */
export interface AddedTiles {
  meldId: string;
  tileIds: string[];
}

/** The actions of a seat. In an online game, the phone sends them to the service. */
export type Okey101Action =
  | { type: 'draw'; from: 'stock' | 'discard' }
  | { type: 'return' }
  | { type: 'meld'; groups?: NewMeld[]; attach?: AddedTiles[] }
  | { type: 'discard'; tileId: string };

export type Okey101Event =
  | { kind: 'draw'; seat: number; from: 'stock' | 'discard'; tileId: string }
  | { kind: 'return'; seat: number; tileId: string }
  | {
      kind: 'meld';
      seat: number;
      newMeldIds: string[];
      attached: AddedTiles[];
      firstOpen: boolean;
      /**
       * Counts the newly laid groups only, so it is 0 for an action that just attaches tiles.
       */
      points: number;
    }
  | { kind: 'discard'; seat: number; tileId: string }
  | { kind: 'turn'; seat: number; turnSeq: number }
  | {
      kind: 'hand_end';
      /**
       * Null, like `finishKind`, when the hand ends because the stock ran out.
       */
      winnerSeat: number | null;
      finishKind: FinishKind | null;
      deltas: number[];
      matchOver: boolean;
    };

/** Whether an untrusted value has the shape of an action. */
export function isOkey101Action(value: unknown): value is Okey101Action {
  // Null and primitives become an empty object, so they reach the default case instead of
  // throwing.
  const action = fieldsOf(value);
  switch (action.type) {
    case 'draw':
      return action.from === 'stock' || action.from === 'discard';
    case 'return':
      return true;
    case 'discard':
      return typeof action.tileId === 'string';
    case 'meld':
      // Both lists may be absent or empty here; `meld` then refuses the action because it has
      // nothing to lay.
      return (
        isListOf(
          action.groups,
          (group) => (group.kind === 'seri' || group.kind === 'cift') && isIdList(group.tileIds),
        ) &&
        isListOf(action.attach, (attachment) => typeof attachment.meldId === 'string' && isIdList(attachment.tileIds))
      );
    default:
      return false;
  }
}

const fieldsOf = (value: unknown): Record<string, unknown> =>
  typeof value === 'object' && value !== null ? (value as Record<string, unknown>) : {};

/**
 * Checks neither for duplicates nor for an empty list. `meld` handles those when it takes the
 * tiles out of the hand.
 */
const isIdList = (value: unknown): boolean =>
  Array.isArray(value) && value.length <= HAND_MAX && value.every((id) => typeof id === 'string');

/**
 * Whether a value is absent or a list of valid elements. A move uses at least one tile for each element, so the list
 * can't be longer than a full hand.
 */
const isListOf = (value: unknown, isValid: (element: Record<string, unknown>) => boolean): boolean =>
  value === undefined ||
  (Array.isArray(value) && value.length <= HAND_MAX && value.every((element) => isValid(fieldsOf(element))));

type Step = StepResult<Okey101Match, Okey101Event>;

/** Applies an action of a seat. If it is refused, `reason` is a text for the player. */
export function applyAction(match: Okey101Match, seat: number, action: Okey101Action): Step {
  if (match.phase !== 'playing') return refuse('El bitti');
  // The functions called below read `match.players[seat]` without a check, so an unknown seat has
  // to stop here.
  if (!match.players[seat]) return refuse('Geçersiz koltuk');
  if (match.turn !== seat) return refuse('Sıra sende değil');
  switch (action?.type) {
    case 'draw':
      return draw(match, seat, action.from);
    case 'return':
      return returnOwed(match, seat);
    case 'meld':
      return meld(match, seat, action.groups ?? [], action.attach ?? []);
    case 'discard':
      return discard(match, seat, action.tileId);
    default:
      return refuse('Bilinmeyen hamle');
  }
}

/**
 * Lays the changes over one seat's player; fields that aren't named keep their values.
 */
const withPlayer = (match: Okey101Match, seat: number, changes: Partial<Okey101Player>): Okey101Player[] =>
  replaceAt(match.players, seat, { ...match.players[seat], ...changes });

/**
 * Both piles have their top at the end of the array. A tile from the stock carries no duty, but
 * one from the discard pile becomes the owed tile.
 */
function draw(match: Okey101Match, seat: number, from: 'stock' | 'discard'): Step {
  if (hasDrawn(match, seat)) return refuse('Bu tur zaten çektin.');
  const { hand } = match.players[seat];

  if (from === 'stock') {
    const tile = match.stock.at(-1);
    if (!tile) return refuse('İstif boş');
    return accept(
      match,
      { players: withPlayer(match, seat, { hand: [...hand, tile] }), stock: match.stock.slice(0, -1), drawn: true },
      [{ kind: 'draw', seat, from, tileId: tile.id }],
    );
  }

  // The top of the pile is what the previous seat threw, so that seat's entry in
  // `lastDiscardBySeat` has to be cleared along with it.
  const tile = match.discard.at(-1);
  if (!tile) return refuse('Yerde taş yok.');
  return accept(
    match,
    {
      players: withPlayer(match, seat, { hand: [...hand, tile] }),
      discard: match.discard.slice(0, -1),
      lastDiscardBySeat: replaceAt(match.lastDiscardBySeat, prevSeat(seat), null),
      drawn: true,
      owedTileId: tile.id,
    },
    [{ kind: 'draw', seat, from, tileId: tile.id }],
  );
}

/**
 * Undoes a draw from the discard pile: the tile, the previous seat's last discard and `drawn` go
 * back, so the seat can draw again. It also works after a meld that left the owed tile in the
 * hand, and that meld stays on the table.
 */
function returnOwed(match: Okey101Match, seat: number): Step {
  if (!match.owedTileId) return refuse('İade edilecek taş yok.');
  const { hand } = match.players[seat];
  const tile = hand.find((held) => held.id === match.owedTileId);
  if (!tile) return refuse('Taş takozda değil, iade edilemez.');
  return accept(
    match,
    {
      players: withPlayer(match, seat, { hand: hand.filter((held) => held !== tile) }),
      discard: [...match.discard, tile],
      lastDiscardBySeat: replaceAt(match.lastDiscardBySeat, prevSeat(seat), tile),
      drawn: false,
      owedTileId: null,
    },
    [{ kind: 'return', seat, tileId: tile.id }],
  );
}

const NOT_IN_HAND = 'Seçilen taş takozda bulunamadı';

/** Lays new melds and adds tiles to melds on the table, or refuses all of it. */
export function meld(match: Okey101Match, seat: number, groups: NewMeld[], attach: AddedTiles[]): Step {
  // Results are collected in local variables and reach the match only through `accept` at the end,
  // so a refusal at any step leaves nothing half done.
  if (!hasDrawn(match, seat)) return refuse('Önce taş çekmelisin');
  if (groups.length === 0 && attach.length === 0) return refuse('İşlenecek taş yok');

  const { okey } = match;
  const player = match.players[seat];
  // The tiles that are still in the hand. `takeTiles` removes them, so an action can't use a tile twice.
  const tilesById = new Map(player.hand.map((tile) => [tile.id, tile]));
  // Returns null for an id that isn't in the hand or was already used. Tiles removed before that
  // aren't put back, because each caller then refuses the whole action.
  const takeTiles = (tileIds: string[] = []): Tile[] | null => {
    const tiles: Tile[] = [];
    for (const id of tileIds) {
      const tile = tilesById.get(id);
      if (!tile) return null;
      tilesById.delete(id);
      tiles.push(tile);
    }
    return tiles;
  };

  const laid: { kind: MeldKind; tiles: Tile[] }[] = [];
  for (const group of groups) {
    const tiles = takeTiles(group.tileIds);
    if (!tiles) return refuse(NOT_IN_HAND);
    // A group with three pairs adds three entries to `laid`, so each pair gets its own meld id.
    if (group.kind === 'cift') {
      if (!validatePairs(tiles, okey, 1)) return refuse('Seçilen taşlar çift değil (aynı renk + aynı sayı).');
      laid.push(...extractIdenticalPairs(tiles, okey).pairs.map((pair) => ({ kind: 'cift' as const, tiles: pair })));
    } else {
      if (!validateSet(tiles, okey)) return refuse('Geçersiz seri/per');
      laid.push({ kind: 'seri', tiles: normalizeSetTilesOrder(tiles, okey) });
    }
  }

  const firstOpen = laid.length > 0 && !player.opened;
  let points = 0;
  let opening: Partial<Okey101Player> = {};
  if (laid.length > 0) {
    // All melds of the action are evaluated together, not one by one. This also runs for a seat
    // that has already opened, with the way it opened as the last argument.
    const check = evaluateOpening(
      laid.map((added) => added.tiles),
      okey,
      player.opened,
      player.opened && player.openedWithPairs,
    );
    if (!check.ok) return refuse(check.reason ?? 'Açılış geçersiz');
    points = check.points;
    // Points add up over the hand: 105 from the opening and 12 laid later give 117.
    opening = { openedPoints: player.openedPoints + points };
    if (firstOpen) {
      // Set once per hand. `discard` compares `openedTurn` with the current turn to tell whether
      // the seat finishes in the turn in which it opened.
      opening = { ...opening, opened: true, openedWithPairs: check.pairs, openedTurn: match.turnSeq };
    }
  }

  // The new groups are evaluated first, so a seat may open and attach tiles in the same action.
  if (attach.length > 0 && !player.opened && !firstOpen) {
    return refuse('Elini açmadan başkasının perine işleme yapamazsın');
  }
  // Each attachment builds on the result of the one before, so two entries can extend the same
  // meld.
  let tableMelds = match.melds;
  for (const { meldId, tileIds } of attach) {
    const at = tableMelds.findIndex((tableMeld) => tableMeld.id === meldId);
    if (at < 0) return refuse('Per bulunamadı');
    if (tableMelds[at].kind === 'cift') return refuse('Çift grubuna seri taşı eklenemez');
    const added = takeTiles(tileIds);
    // Covers both a failed take (null) and an empty id list.
    if (!added?.length) return refuse(NOT_IN_HAND);
    const tiles = attachTilesToSet(tableMelds[at].tiles, added, okey);
    if (!tiles) return refuse('Bu taş o pere eklenemez (soluna veya sağına uymuyor)');
    tableMelds = replaceAt(tableMelds, at, { ...tableMelds[at], tiles });
  }

  // A turn ends with a throw, so melding must leave a tile for it.
  if (tilesById.size === 0) return refuse('Elde atmak için en az bir taş kalmalı');

  // With `meldSeq` 5, three new melds get the ids m5, m6 and m7, and the next number is 8.
  const newMelds = laid.map((added, i): Meld => ({ id: `m${match.meldSeq + i}`, ownerIndex: seat, ...added }));
  return accept(
    match,
    {
      players: withPlayer(match, seat, { hand: [...tilesById.values()], ...opening }),
      melds: [...tableMelds, ...newMelds],
      meldSeq: match.meldSeq + newMelds.length,
      owedTileId: match.owedTileId !== null && tilesById.has(match.owedTileId) ? match.owedTileId : null,
    },
    [
      {
        kind: 'meld',
        seat,
        newMeldIds: newMelds.map((added) => added.id),
        attached: attach.map(({ meldId, tileIds }) => ({ meldId, tileIds: [...tileIds] })),
        firstOpen,
        points,
      },
    ],
  );
}

/**
 * Throws a tile. If it was the seat's last one, or if the stock is empty, this ends the hand. Otherwise it is the next
 * seat's turn.
 */
function discard(match: Okey101Match, seat: number, tileId: string): Step {
  if (!hasDrawn(match, seat)) return refuse('Önce istiften veya atıktan çek.');
  const player = match.players[seat];
  const tile = player.hand.find((held) => held.id === tileId);
  if (!tile) return refuse('Taş bulunamadı');
  if (match.owedTileId === tileId) {
    return refuse('Yerden aldığın taşı atamazsın. Masaya işle ya da İADE ile yerine koy.');
  }
  // Throwing another tile is refused too while the owed one is in the hand. Once `meld` has laid
  // it, `owedTileId` is null and matches no tile.
  if (player.hand.some((held) => held.id === match.owedTileId)) {
    return refuse(
      'Yerden aldığın taşı bu tur masaya işlemek zorundasın (per aç veya mevcut pere ekle). İşleyemiyorsan İADE ile yerine koyabilirsin.',
    );
  }
  const hand = player.hand.filter((held) => held !== tile);
  // Counted after the throw: 22 tiles leave 21, which passes.
  if (hand.length > HAND_BASE) return refuse('El 22 taş, birini atmalısın');

  const players = withPlayer(match, seat, { hand });
  // Shared by both outcomes below, the next turn and the end of the hand.
  const changes = {
    players,
    discard: [...match.discard, tile],
    lastDiscardBySeat: replaceAt(match.lastDiscardBySeat, seat, tile),
    owedTileId: null,
  };
  const discardEvent = { kind: 'discard', seat, tileId } as const;
  // `meld` leaves at least one tile, so a hand can only become empty through this throw.
  const hasFinished = player.opened && hand.length === 0;

  // An empty stock ends the hand even though the next seat could still take the thrown tile.
  if (!hasFinished && match.stock.length > 0) {
    const turn = nextSeat(seat);
    const turnSeq = match.turnSeq + 1;
    return accept(match, { ...changes, turn, turnSeq, drawn: false }, [
      discardEvent,
      { kind: 'turn', seat: turn, turnSeq },
    ]);
  }

  // Uses the hands after the throw, so the thrown tile costs no penalty points.
  const scoredPlayers = players.map(({ opened, openedWithPairs, hand: rack }) => ({ opened, openedWithPairs, rack }));
  // The first argument of `isKafaFinish` is true if the seat opened in an earlier turn: opened in
  // turn 5 and finished in turn 9 gives true, opened and finished in turn 9 gives false.
  const finishKind = hasFinished
    ? resolveFinishKind({
        discardedOkey: isWild(tile, match.okey),
        kafa: isKafaFinish(player.openedTurn !== match.turnSeq, hasFinished),
        pairs: player.openedWithPairs,
      })
    : null;
  // Without a finish there is no winner to score against, so `drawPenalties` handles all seats.
  const deltas = finishKind
    ? roundPenalties(scoredPlayers, seat, finishKind, match.okey)
    : drawPenalties(scoredPlayers, match.okey);
  // Goes into both the match and the event, so the two can't disagree. With `maxRounds` 3, round 3
  // is the last.
  const end = {
    winnerSeat: hasFinished ? seat : null,
    finishKind,
    matchOver: match.round >= match.maxRounds,
  };
  return accept(
    match,
    {
      ...changes,
      ...end,
      phase: 'finished',
      players: players.map((scoredPlayer, i) => ({ ...scoredPlayer, score: scoredPlayer.score + deltas[i] })),
      roundDeltas: deltas,
    },
    [discardEvent, { kind: 'hand_end', ...end, deltas }],
  );
}
