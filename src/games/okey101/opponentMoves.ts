/*
 * Plays back the moves of the other seats by comparing each game record with the one seen before
 * it, because a record holds a state and not the events that led to it. A ref remembers the turn,
 * the draw and the size of each meld, and differences become tile flights, sounds and
 * announcements. A second hook serves matches that run on the phone: it polls the service's table
 * and passes the players seated there to the store.
 */
import { useEffect, useLayoutEffect, useRef } from 'react';
import type { UncheckedRecord } from '../../core/lookup';
import { api } from '../../core/service/api';
import { pollAlways } from '../../core/service/polling';
import { playGameSfx } from '../../core/sounds';
import { useAppStore } from '../../core/store';
import { isServerTable } from '../../core/store/currentGame';
import { buzz } from '../../core/store/prefs';
import type { TableSizes } from '../tilekit/layout';
import { animateOthersDiscard, animateOthersDraw } from '../tilekit/seatFlights';
import type { TableFlightAndNoticeActions } from '../tilekit/tableFeedback';
import { type GameRecord, get101Game } from './play/record';

const SEAT_POLL_MS = 2000;

interface Remembered {
  turn: number | null;
  drawn: boolean;
  /** Number of tiles in each meld; null before the first render of a hand. */
  melds: Map<string, number> | null;
}

/** Shows what the other seats do: animates their draws and throws, and announces what they lay on the table. */
export function useOkey101Playback(
  game: GameRecord | null,
  stage: TableFlightAndNoticeActions,
  sizes: TableSizes,
): void {
  const lastSeen = useRef<Remembered>({ turn: null, drawn: false, melds: null });
  const playing = game?.phase === 'playing';

  // Use a layout effect, which runs before the frame is painted. Otherwise a thrown tile would appear in its slot for a
  // moment before it flies there.
  useLayoutEffect(() => {
    const before = lastSeen.current;
    // Forgetting everything between hands makes the first record of the next hand a mere starting
    // point, from which nothing is animated or announced.
    if (!game || !playing) {
      lastSeen.current = { turn: null, drawn: false, melds: null };
      return;
    }
    // Pending melds count as seen too, so a meld that later moves to the table under the same id
    // isn't announced again.
    const melds = new Map([...game.tableMelds, ...game.pendingMelds].map((meld) => [meld.id, meld.tiles.length]));
    // This is stored before the comparison, which uses the old values in before. If the effect
    // runs again for the same game, for example because sizes changed, it finds no difference.
    lastSeen.current = { turn: game.turnIndex, drawn: game.drawnThisTurn, melds };

    if (before.turn !== null && before.turn !== game.turnIndex) {
      if (game.turnIndex === 0) buzz(55);
      // The throw belongs to the seat that had the turn before: when the turn goes from 2 to 3,
      // seat 2's discard flies.
      if (before.turn !== 0) showThrow(game, before.turn, stage, sizes);
    }
    // Don't animate a draw from before the player came to the table.
    const isNew = before.turn !== null && !before.drawn;
    if (isNew && game.drawnThisTurn && game.turnIndex !== 0) showDraw(game, stage, sizes);
    if (before.melds) announceMelds(game, before.melds, before.turn, stage);
  }, [game, playing, stage, sizes]);
}

function showThrow(game: GameRecord, seat: number, stage: TableFlightAndNoticeActions, sizes: TableSizes): void {
  const tile = game.lastDiscardBySeat[seat];
  // Reads the store at the time of the call, so the answer turns false once a later turn has
  // begun.
  const isLatest = () => get101Game(useAppStore.getState())?.turnSeq === game.turnSeq;
  if (tile) animateOthersDiscard(stage, seat, tile, sizes, isLatest);
}

function showDraw(game: GameRecord, stage: TableFlightAndNoticeActions, sizes: TableSizes): void {
  const { turnIndex: seat, turnSeq, discardDrawTileId: takenId } = game;
  // Only a tile taken from the discard pile is looked up and shown. For a draw from the stock the
  // animation gets null instead of the tile.
  const tile = takenId ? game.players[seat]?.rack.find((held) => held?.id === takenId) : null;
  const isLatest = () => {
    const now = get101Game(useAppStore.getState());
    return now?.turnSeq === turnSeq && now.drawnThisTurn;
  };
  void animateOthersDraw(stage, seat, tile ?? null, sizes, isLatest);
}

function announceMelds(
  game: GameRecord,
  before: Map<string, number>,
  turn: number | null,
  stage: TableFlightAndNoticeActions,
): void {
  const melds = [...game.tableMelds, ...game.pendingMelds];
  const newMelds = melds.filter((meld) => meld.ownerIndex !== 0 && !before.has(meld.id));
  // A set gives each seat one announcement however many melds it lays, and the sound plays once
  // for all of them.
  const openers = new Set(newMelds.map((meld) => meld.ownerIndex));
  if (openers.size > 0) playGameSfx('open');
  for (const seat of openers) {
    // One meld of another kind with more than two tiles is enough to announce a series.
    const isPairs = newMelds
      .filter((meld) => meld.ownerIndex === seat)
      .every((meld) => meld.kind === 'cift' || meld.tiles.length === 2);
    void stage.announce(seat, isPairs ? 'ÇİFT AÇTI' : 'SERİ AÇTI', 'gold');
  }
  // An unknown meld compares against infinity, so a new meld never counts as grown. A known one
  // that goes from 3 to 4 tiles does.
  const hasGrown = melds.some((meld) => meld.tiles.length > (before.get(meld.id) ?? Number.POSITIVE_INFINITY));
  // The credit goes to the seat that had the turn in the previous record, since the turn may have
  // passed on by now. The check also skips seat 0, the player, and a seat that has just been
  // announced as opening.
  if (hasGrown && turn && !openers.has(turn)) void stage.announce(turn, 'İŞLEDİ', 'green');
}

/** In a match on the phone, replaces players who left the service's table with the bots that took their seats there. */
export function useReplaceLeavers(game: GameRecord | null): void {
  const tableId = game?.tableId;
  const isPolling = isServerTable(tableId) && !game?.online && game?.phase === 'playing';
  useEffect(() => {
    if (!isPolling || !tableId) return;
    const { stop } = pollAlways(async (isWanted) => {
      // A failed request becomes null, so this poll changes nothing.
      const answer = await api.table(tableId).catch(() => null);
      const table = answer?.table as { status?: string; players?: UncheckedRecord[] } | undefined;
      // Polling may have stopped while the request was under way, so its answer must be checked
      // before it touches the store.
      if (!isWanted() || !table?.players || table.status === 'closed') return;
      useAppStore.getState().adoptAbandonedSeats(table.players.map(toTablePlayer).filter(({ id }) => id !== ''));
    }, SEAT_POLL_MS);
    return stop;
  }, [isPolling, tableId]);
}

/**
 * The entry is unchecked, so id and name are looked for in the nested user first and then on the
 * entry itself. A missing id becomes an empty string, which the caller filters out. A level that
 * is 0 or not a number becomes undefined.
 */
function toTablePlayer(entry: UncheckedRecord) {
  const user = (entry.user ?? {}) as UncheckedRecord;
  return {
    id: String(user.id ?? entry.id ?? ''),
    name: String(user.name ?? entry.name ?? ''),
    avatarUrl: String(user.avatarUrl ?? ''),
    gender: user.gender === 'M' ? ('M' as const) : ('F' as const),
    level: Number(user.level) || undefined,
  };
}
