/*
 * Turns tiles from the player's rack into melds in two stages. The opening moves check the tiles,
 * then `layOut` takes them off the rack and holds them in `pendingMelds`; `processPending` later
 * plays those through the rules, while `recallPending` puts them back. Once the player has opened,
 * tiles can also go straight onto melds on the table. Nothing here changes the store: a move takes
 * a record and gives back a new one or a refusal, so a refused move leaves the caller's record as
 * it was.
 */
import { refuse } from '../../engine';
import { extractIdenticalPairs } from '../../tilekit/rules/pairs';
import { isWild, type Tile } from '../../tilekit/rules/tiles';
import { hasDrawn } from '../rules/match';
import {
  canAttachToMeld,
  laidValidGroups,
  type Meld,
  normalizeSetTilesOrder,
  OPEN_POINTS,
  PAIR_OPEN_COUNT,
  setPoints,
  validatePairs,
  validateSet,
} from '../rules/melds';
import { filledTiles, putTiles, rackCount, takeTiles } from '../rules/tiles';
import { accept, ifMyTurn, type MoveResult, playAction, tilesInMelds, toRulesMatch, withSeatChanges } from './moves';
import type { GameRecord, Okey101SeatState } from './record';

const KEEP_ONE = 'Açıştan sonra elde atmak için en az bir taş kalmalı';
const SERIES_OPENED = 'Seriden açtın; çift indiremezsin';

/** Runs `lay` if it is the player's turn and they don't have to draw first. */
const afterDraw = (
  current: GameRecord | null,
  lay: (game: GameRecord, me: Okey101SeatState) => MoveResult,
): MoveResult =>
  ifMyTurn(current, (game, me) => (hasDrawn(toRulesMatch(game), 0) ? lay(game, me) : refuse('Önce taş çekmelisin')));

const hasOpenedWithSeries = (me: Okey101SeatState) => me.opened && !me.openedWithPairs;

/**
 * Pending pairs count towards the opening: if PAIR_OPEN_COUNT were 5, two pending pairs would
 * leave 3 to find. The result never drops below 1, so even when enough pairs are pending, another
 * move must bring at least one.
 */
const pairsNeeded = (game: GameRecord) =>
  game.players[0].opened
    ? 1
    : Math.max(1, PAIR_OPEN_COUNT - game.pendingMelds.filter((meld) => meld.kind === 'cift').length);

/** Moves tiles from the rack into pending melds, which only this phone shows until they are played or taken back. */
function layOut(game: GameRecord, kind: Meld['kind'], groups: Tile[][]): MoveResult {
  const { rack } = takeTiles(
    game.players[0].rack,
    groups.flat().map((tile) => tile.id),
  );
  // Tiles of earlier pending melds have already left the rack, so this counts what would really
  // remain to throw.
  if (rackCount(rack) === 0) return refuse(KEEP_ONE);
  const now = Date.now();
  // Groups laid in one call share the timestamp, so the index keeps their ids apart.
  const melds = groups.map((tiles, i): Meld => ({ id: `meld-${now}-${i}`, ownerIndex: 0, kind, tiles }));
  return accept({ ...withSeatChanges(game, 0, { rack }), pendingMelds: [...game.pendingMelds, ...melds] });
}

export const openLaidSeries = (current: GameRecord | null): MoveResult =>
  afterDraw(current, (game, me) => {
    const groups = laidValidGroups(me.rack, game.okeyTile);
    if (groups.length === 0) return refuse('Takozda yan yana geçerli per/seri yok. Taşları boşlukla ayırarak diz.');
    // Pending melds count towards the opening, because `openSelected` can lay a set that is worth
    // too little alone. With 40 points pending and 65 on the rack, 105 is compared with the
    // minimum.
    const total = [...groups, ...game.pendingMelds.map((meld) => meld.tiles)]
      .map((tiles) => setPoints(tiles, game.okeyTile))
      .reduce((sum, points) => sum + points, 0);
    if (!me.opened && total < OPEN_POINTS) return refuse(`Açılış için en az ${OPEN_POINTS} gerekir (dizili ${total})`);
    return layOut(
      game,
      'seri',
      groups.map((tiles) => normalizeSetTilesOrder(tiles, game.okeyTile)),
    );
  });

export const openLaidPairs = (current: GameRecord | null): MoveResult =>
  afterDraw(current, (game, me) => {
    if (hasOpenedWithSeries(me)) return refuse(SERIES_OPENED);
    const needed = pairsNeeded(game);
    const found = extractIdenticalPairs(filledTiles(me.rack), game.okeyTile).pairs;
    const usesOkey = (pair: Tile[]) => pair.some((tile) => isWild(tile, game.okeyTile));
    const withoutOkey = found.filter((pair) => !usesOkey(pair));
    // Pairs with okeys come last and are used only if there are too few others, because okeys are more useful in the
    // hand.
    const chosenPairs = [...withoutOkey, ...found.filter(usesOkey)].slice(0, Math.max(needed, withoutOkey.length));
    // At least one tile must stay on the rack. With 11 tiles, (11 - 1) / 2 allows 5 pairs; with 10
    // it allows 4 and leaves two tiles. The cut is made at the end of the list, so pairs with
    // okeys are dropped first.
    const pairs = chosenPairs.slice(0, Math.floor((rackCount(me.rack) - 1) / 2));
    if (pairs.length < needed) {
      // There were enough pairs, but the limit above cut them. A rack of just one pair gives
      // floor(1 / 2) = 0 pairs, for example.
      if (found.length >= needed) return refuse(KEEP_ONE);
      return refuse(needed === 1 ? 'Takozda çift yok.' : `Takozda ${PAIR_OPEN_COUNT} çift yok.`);
    }
    if (!validatePairs(pairs.flat(), game.okeyTile, needed)) return refuse('Çift açılış: geçersiz eşleştirme.');
    return layOut(game, 'cift', pairs);
  });

export function openSelected(current: GameRecord | null, kind: Meld['kind'], tileIds: string[]): MoveResult {
  return afterDraw(current, (game, me) => {
    // Fewer than three tiles can't form a set, so the selection is ignored and the whole rack is
    // searched instead.
    if (kind === 'seri' && tileIds.length < 3) return openLaidSeries(game);
    const { rack, tiles } = takeTiles(me.rack, tileIds);
    if (tiles.length < tileIds.length) return refuse('Taş bulunamadı');
    if (rackCount(rack) === 0) return refuse(KEEP_ONE);

    if (kind === 'seri') {
      if (!validateSet(tiles, game.okeyTile))
        return refuse('Seçilen taşlar tek per değil. SERİ AÇ, takozda yan yana dizili tüm geçerli grupları açar.');
      // The points aren't checked here, so a set below the opening minimum can wait as pending
      // while more are laid beside it.
      return layOut(game, 'seri', [normalizeSetTilesOrder(tiles, game.okeyTile)]);
    }
    if (hasOpenedWithSeries(me)) return refuse(SERIES_OPENED);
    if (!validatePairs(tiles, game.okeyTile, pairsNeeded(game)))
      return refuse(
        me.opened
          ? 'Seçilen taşlar çift değil (aynı renk + aynı sayı).'
          : `Çift açılış: aynı renk+sayıdan en az ${PAIR_OPEN_COUNT} çift`,
      );
    return layOut(game, 'cift', extractIdenticalPairs(tiles, game.okeyTile).pairs);
  });
}

/**
 * Doesn't check whose turn it is, so `resumeSavedGame` can also use it on a match saved during
 * another seat's turn.
 */
export function recallPending(game: GameRecord): GameRecord {
  const rack = putTiles(game.players[0].rack, tilesInMelds(game.pendingMelds));
  return { ...withSeatChanges(game, 0, { rack }), pendingMelds: [] };
}

export const asNewMeld = ({ kind, tiles }: Meld) => ({ kind, tileIds: tiles.map((tile) => tile.id) });

/** Plays the pending melds. The first time, this opens the hand. */
export const playPendingMelds = (game: GameRecord): MoveResult =>
  playAction(game, 0, { type: 'meld', groups: game.pendingMelds.map(asNewMeld) });

/**
 * Plays the pending melds. If there are none, adds tiles from the rack to melds on the table, or lays new melds from
 * the rack.
 */
export const processPending = (current: GameRecord | null, tileIds: string[] = []): MoveResult =>
  afterDraw(current, (game, me) => {
    if (game.pendingMelds.length === 0 && me.opened) {
      // A refusal also ends the move here. Only null, which means that nothing was selected and
      // nothing fitted, goes on to laying new melds.
      const attached = attachWhereFits(game, me, tileIds);
      if (attached) return attached;
    }
    const laid = game.pendingMelds.length > 0 ? accept(game) : layFromRack(game, me);
    if (!laid.ok) return laid;
    if (rackCount(laid.game.players[0].rack) === 0)
      return refuse('Elde atmak için en az bir taş kalmalı. Taşları geri topla.');
    return playPendingMelds(laid.game);
  });

/**
 * Tries series before pairs. If both fail, the player sees the reason for the series.
 */
function layFromRack(game: GameRecord, me: Okey101SeatState): MoveResult {
  const series = openLaidSeries(game);
  if (series.ok || hasOpenedWithSeries(me)) return series;
  const pairs = openLaidPairs(game);
  return pairs.ok ? pairs : series;
}

/**
 * Adds the selected tiles to melds on the table. If none are selected, adds whatever fits, but keeps a tile to throw.
 * Returns null if none are selected and none could be added, so that the caller can try to lay new melds.
 */
function attachWhereFits(game: GameRecord, me: Okey101SeatState, tileIds: string[]): MoveResult | null {
  const selected = new Set(tileIds);
  let remaining = filledTiles(me.rack).filter((tile) => selected.size === 0 || selected.has(tile.id));
  if (remaining.length < selected.size) return refuse('Seçtiğin taşlar artık takozda değil');

  let played = game;
  // Stops at the first meld that accepts the tile and carries the new record on in `played`, so
  // the next tile is tried against the updated melds and rack. The rules can still refuse a tile
  // that fits, and then the next meld is tried.
  const attach = (tile: Tile) =>
    played.tableMelds.some(({ id, tiles }) => {
      if (!canAttachToMeld(tiles, [tile], game.okeyTile)) return false;
      const move = addToMeld(played, id, [tile]);
      if (move.ok) played = move.game;
      return move.ok;
    });
  // A tile that fits nowhere yet may fit next to one that has just been added.
  for (let before: GameRecord | null = null; before !== played; ) {
    before = played;
    // With 5-6-7 on the table and 9 and 8 of its colour on the rack, in that order, the first pass
    // adds only the 8, the second adds the 9, and the third changes nothing and ends the loop.
    remaining = remaining.filter((tile) => !attach(tile));
  }

  if (played === game) return selected.size > 0 ? refuse('Seçilen taşlar masadaki perlere uymuyor') : null;
  // A selection is added completely or not at all: refusing here drops `played` with the tiles
  // that did fit.
  if (selected.size > 0 && remaining.length > 0)
    return refuse('Seçilen taşların tamamı işlenemiyor; el bitirmek için bir atış taşı kalmalı');
  return accept(played);
}

const addToMeld = (game: GameRecord, meldId: string, tiles: Tile[]): MoveResult =>
  playAction(game, 0, { type: 'meld', attach: [{ meldId, tileIds: tiles.map((tile) => tile.id) }] });

export const attachToMeld = (current: GameRecord | null, meldId: string, tileIds: string[]): MoveResult =>
  ifMyTurn(current, (game, me) => {
    if (!me.opened) return refuse('Elini açmadan başkasının perine işleme yapamazsın');
    if (!hasDrawn(toRulesMatch(game), 0)) return refuse('Önce taş çekmelisin');
    const { rack, tiles } = takeTiles(me.rack, tileIds);
    if (tiles.length === 0) return refuse('Taş seç');
    // Compares with the number of distinct ids, so an id that is passed twice doesn't count as a
    // missing tile.
    if (tiles.length < new Set(tileIds).size) return refuse('Seçilen taş takozda bulunamadı');
    if (rackCount(rack) === 0) return refuse('El bitirmek için bir atış taşı kalmalı');
    return addToMeld(game, meldId, tiles);
  });
