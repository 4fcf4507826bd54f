/*
 * Turns changes in the match record into sounds, flying tiles and callouts, and separately polls
 * the service for who still sits at a table. Moves don't arrive as events: the first hook compares
 * each record with a remembered snapshot and infers what happened in between. Seat 0 is the player
 * on this device, whose own moves are not replayed here. Flights need window positions that are
 * measured asynchronously, so the turn is checked again before a tile takes off.
 */
import { useEffect, useLayoutEffect, useRef } from 'react';
import { api } from '../../core/api';
import type { Loose } from '../../core/lookup';
import { buzz } from '../../core/prefs';
import { useAppStore } from '../../core/store';
import { playGameSfx } from '../../ui/sounds';
import type { TableSizes } from '../tilekit/layout';
import { windowBox } from '../tilekit/windowBox';
import { type GameRecord, isServerTable } from './play/record';
import { centerIn, impactOf, type TableStage } from './tableStage';

const SEAT_POLL_MS = 2000;

interface Remembered {
  turn: number | null;
  drawn: boolean;
  /** Tiles of each meld; nothing at the first drawing of a hand. */
  melds: Map<string, number> | null;
}

/** Shows what the other seats do: their draws and throws fly, their openings are called out. */
export function useOthersMoves(game: GameRecord | null, stage: TableStage, sizes: TableSizes): void {
  const seen = useRef<Remembered>({ turn: null, drawn: false, melds: null });
  const playing = game?.phase === 'playing';

  // Before the picture changes: a thrown tile must not flash in its slot and then fly there.
  useLayoutEffect(() => {
    const before = seen.current;
    if (!game || !playing) {
      // Forgets everything between hands. The next playing record is then only remembered, so
      // melds and turns that are already there aren't announced as new.
      seen.current = { turn: null, drawn: false, melds: null };
      return;
    }
    const melds = new Map([...game.tableMelds, ...game.pendingMelds].map((meld) => [meld.id, meld.tiles.length]));
    // Stored before anything is shown, so if the effect runs again for the same record, say after
    // a change of `sizes`, it finds no difference and replays nothing.
    seen.current = { turn: game.turnIndex, drawn: game.drawnThisTurn, melds };

    // A change of turn means that the previous seat has thrown: from 2 to 3, the last discard of
    // seat 2 flies.
    if (before.turn !== null && before.turn !== game.turnIndex) {
      if (game.turnIndex === 0) buzz(55);
      if (before.turn !== 0) showThrow(game, before.turn, stage, sizes);
    }
    // What was drawn before the player came has long been seen.
    const isNews = before.turn !== null && !before.drawn;
    if (isNews && game.drawnThisTurn && game.turnIndex !== 0) showDraw(game, stage, sizes);
    if (before.melds) callOutMelds(game, before.melds, before.turn, stage);
  }, [game, playing, stage, sizes]);
}

function showThrow(game: GameRecord, seat: number, stage: TableStage, sizes: TableSizes): void {
  const tile = game.lastDiscardBySeat[seat];
  if (!tile) return;
  playGameSfx(tile.isOkey ? 'okey' : 'discard');
  const [w, h] = [sizes.discardW, sizes.discardH];
  const turn = game.turnSeq;
  void stage.flyToDiscard(seat, { w, h }, async () => {
    const face = await windowBox(stage.places.seats[seat]);
    // The match may have moved on during the measuring, and a late flight would show a throw from
    // an earlier turn.
    if (!face || useAppStore.getState().game?.turnSeq !== turn) return null;
    const [fromW, fromH] = [0.7 * w, 0.7 * h];
    return {
      tile,
      from: centerIn(face, fromW, fromH),
      fromW,
      fromH,
      w,
      h,
      duration: 320,
      lift: true,
      impact: impactOf(tile),
    };
  });
}

async function showDraw(game: GameRecord, stage: TableStage, sizes: TableSizes): Promise<void> {
  playGameSfx('draw');
  const { places } = stage;
  const { turnIndex: seat, turnSeq, discardDrawTileId } = game;
  // A tile taken from a discard is known and flies face up from the previous seat's slot: for seat
  // 2, that is (2 + 3) % 4 = 1. Without such a tile, the flight starts at the stock, face down.
  const tile = discardDrawTileId ? game.players[seat]?.rack.find((held) => held?.id === discardDrawTileId) : null;
  const [from, face] = await Promise.all([
    windowBox(tile ? places.discards[(seat + 3) % 4] : places.stock),
    windowBox(places.seats[seat]),
  ]);
  const now = useAppStore.getState().game;
  // Both the turn and its draw must still stand after the measuring.
  if (!from || !face || !stage.isOpen() || now?.turnSeq !== turnSeq || !now.drawnThisTurn) return;
  const { discardW: w, discardH: h } = sizes;
  const [fromW, fromH] = tile ? [w, h] : [sizes.pileW, sizes.pileH];
  const [toW, toH] = [0.6 * w, 0.6 * h];
  places.flights.current?.launch([
    {
      tile,
      faceDown: !tile,
      from: centerIn(from, fromW, fromH),
      fromW,
      fromH,
      to: centerIn(face, toW, toH),
      toW,
      toH,
      w,
      h,
      duration: 380,
      lift: true,
      absorb: true,
    },
  ]);
}

function callOutMelds(game: GameRecord, before: Map<string, number>, turn: number | null, stage: TableStage): void {
  const melds = [...game.tableMelds, ...game.pendingMelds];
  const fresh = melds.filter((meld) => meld.ownerIndex !== 0 && !before.has(meld.id));
  const openers = new Set(fresh.map((meld) => meld.ownerIndex));
  if (openers.size > 0) playGameSfx('open');
  for (const seat of openers) {
    // Two tiles also count as a pair, whatever the meld's kind. One longer meld of another kind
    // makes it a series opening.
    const pairs = fresh
      .filter((meld) => meld.ownerIndex === seat)
      .every((meld) => meld.kind === 'cift' || meld.tiles.length === 2);
    void stage.announce(seat, pairs ? 'ÇİFT AÇTI' : 'SERİ AÇTI', 'gold');
  }
  // An unknown meld compares with infinity, so a new one never counts as grown. A known one that
  // goes from 3 to 4 tiles does.
  const grown = melds.some((meld) => meld.tiles.length > (before.get(meld.id) ?? Number.POSITIVE_INFINITY));
  // Credits the seat whose turn it was in the snapshot, since the turn may have passed in the same
  // update. The check of `turn` leaves out both null and seat 0.
  if (grown && turn && !openers.has(turn)) void stage.announce(turn, 'İŞLEDİ', 'green');
}

/** In a match on the phone, seats of players who left the service's table go on with its bots. */
export function useSeatPoll(game: GameRecord | null): void {
  const tableId = game?.tableId;
  // Reduced to a boolean so that the timer restarts only when this or the table changes, not with
  // each new record.
  const polls = isServerTable(tableId) && !game?.online && game?.phase === 'playing';
  useEffect(() => {
    if (!polls || !tableId) return;
    let stopped = false;
    const tick = async () => {
      const answer = await api.table(tableId).catch(() => null);
      const table = answer?.table as { status?: string; players?: Loose[] } | undefined;
      // Clearing the timer doesn't stop a request under way, so its late answer is dropped here. A
      // failed request is null and just waits for the next tick.
      if (stopped || !table?.players || table.status === 'closed') return;
      useAppStore.getState().adoptAbandonedSeats(table.players.map(toTablePlayer).filter(({ id }) => id !== ''));
    };
    void tick();
    const timer = setInterval(() => void tick(), SEAT_POLL_MS);
    return () => {
      stopped = true;
      clearInterval(timer);
    };
  }, [polls, tableId]);
}

/**
 * Accepts the user's fields nested or, for id and name, directly on the entry. Without an id the
 * result is '', which the caller filters out. A level of 0 or one that isn't a number becomes
 * undefined.
 */
function toTablePlayer(entry: Loose) {
  const user = (entry.user ?? {}) as Loose;
  return {
    id: String(user.id ?? entry.id ?? ''),
    name: String(user.name ?? entry.name ?? ''),
    avatarUrl: String(user.avatarUrl ?? ''),
    gender: user.gender === 'M' ? ('M' as const) : ('F' as const),
    level: Number(user.level) || undefined,
  };
}
