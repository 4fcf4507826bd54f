import { isBot } from '../../../core/store/records';
import { storeGuards } from '../../../core/store/storeGuards';
import type { Store } from '../../../core/store/storeTypes';
import { handRng } from '../../random';
import { nextSeat } from '../../tilekit/rules/deal';
import type { Tile } from '../../tilekit/rules/tiles';
import { turnKeyOf } from '../../tilekit/rules/turn';
import { botChooseDiscard, botPlanTurn } from '../rules/bots';
import type { Meld } from '../rules/melds';
import { isMatchOver } from '../rules/results';
import { filledTiles, HAND_BASE, putTile, takeTile, toRackSlots } from '../rules/tiles';
import { dealHand } from './deal';
import { discardTile, drawFromStock } from './draws';
import { giveBack, hasDrawn, isPlaying, liftDiscard, liftStock, passTurn, settleDiscard, withSeat } from './moves';
import { recallPending } from './opening';
import { type GameRecord, game101 } from './record';

// The pauses let the player follow what the bots do.
const BOT_DRAW_MS = 1600;
const BOT_THROW_MS = 2200;
const NEXT_BOT_MS = 1800;
const AFTER_PLAYER_MS = 1600;
const AFTER_EMPTY_RACK_MS = 600;
const AFTER_DEAL_MS = 900;

/**
 * Ends every bot turn under way, and the turn's clock. A new game at the same table can begin with the turn key of the last
 * one.
 */
export function resetBotChain(): void {
  storeGuards.botChain = null;
  storeGuards.turnBegun = null;
}

export function wakeBots(store: Store, delay: number): void {
  setTimeout(() => runBotTurnIfNeeded(store), delay);
}

/** The bots begin a hand that the player doesn't start. */
export function wakeStarter(store: Store, starter: number): void {
  if (starter !== 0) wakeBots(store, AFTER_DEAL_MS);
}

/** Wakes the bots after a move of the player that passed the turn on. */
export function wakeAfterMove(store: Store, delay = AFTER_PLAYER_MS): void {
  const game = game101(store.getState());
  if (isPlaying(game) && !game.online && game.turnIndex !== 0) wakeBots(store, delay);
}

/**
 * Plays the turn of the seat that is on, in two steps with a pause before each. Leaving, resuming and dealing can all
 * happen inside a pause: a step acts only on the turn that it was set for, and only while its chain is the last one.
 */
export function runBotTurnIfNeeded(store: Store): void {
  const game = game101(store.getState());
  if (!isPlaying(game) || game.online || game.turnIndex === 0) return;
  const key = turnKeyOf(game);
  if (storeGuards.botChain?.key === key) return;
  storeGuards.botToken += 1;
  const chain = { key, token: storeGuards.botToken };
  storeGuards.botChain = chain;

  const later = (delay: number, play: (game: GameRecord) => GameRecord, then: () => void) => {
    setTimeout(() => {
      const current = game101(store.getState());
      if (storeGuards.botChain?.token !== chain.token) return;
      if (!isPlaying(current) || turnKeyOf(current) !== key) return;
      try {
        store.setState({ game: play(current) });
        then();
      } catch {
        // The next call starts the turn afresh.
        resetBotChain();
      }
    }, delay);
  };
  later(BOT_DRAW_MS, botDraws, () => later(BOT_THROW_MS, botThrows, () => wakeAfterMove(store, NEXT_BOT_MS)));
}

const planFor = (game: GameRecord, hand: Tile[], owedTileId: string | null) => {
  const { opened, openedWithPairs, botSkill = 'medium' } = game.players[game.turnIndex];
  return botPlanTurn(hand, game.okeyTile, opened, game.tableMelds, owedTileId, openedWithPairs, botSkill);
};

function botDraws(game: GameRecord): GameRecord {
  if (game.drawnThisTurn) return game;
  const seat = game.turnIndex;
  const hand = filledTiles(game.players[seat].rack);
  if (hand.length > HAND_BASE) return { ...game, drawnThisTurn: true };
  const top = game.discard.at(-1);
  const wanted = top && planFor(game, [...hand, top], top.id).owedUsed;
  const drawn = wanted ? liftDiscard(game, seat) : liftStock(game);
  return withSeat(drawn.game, seat, { rack: toRackSlots(drawn.tile ? [...hand, drawn.tile] : hand) });
}

function botThrows(before: GameRecord): GameRecord {
  const seat = before.turnIndex;
  let game = before;
  let plan = planFor(game, filledTiles(game.players[seat].rack), game.discardDrawTileId);
  if (game.discardDrawTileId && !plan.owedUsed) {
    game = swapOwed(game, seat);
    plan = planFor(game, filledTiles(game.players[seat].rack), null);
  }

  const bot = game.players[seat];
  const opensNow = !bot.opened && plan.newMelds.length > 0;
  const now = Date.now();
  const laid = plan.newMelds.map(
    (tiles, i): Meld => ({
      id: `bot-${seat}-${now}-${i}`,
      ownerIndex: seat,
      kind: plan.pairs ? 'cift' : 'seri',
      tiles,
    }),
  );
  const grown = game.tableMelds.map((meld, i) =>
    plan.tableMelds[i].length === meld.tiles.length ? meld : { ...meld, tiles: plan.tableMelds[i] },
  );
  const played = (remaining: Tile[]): GameRecord => ({
    ...withSeat(game, seat, {
      rack: toRackSlots(remaining),
      openedPoints: bot.openedPoints + plan.points,
      ...(opensNow && { opened: true, openedWithPairs: plan.pairs, openedTurn: game.turnSeq ?? 0 }),
    }),
    tableMelds: [...grown, ...laid],
  });
  if (plan.remaining.length === 0) return passTurn(played([]));

  const opened = bot.opened || opensNow;
  const thrown = botChooseDiscard(plan.remaining, game.okeyTile, { opened, skill: bot.botSkill ?? 'medium' });
  return settleDiscard(played(plan.remaining.filter((tile) => tile.id !== thrown.id)), seat, thrown);
}

/** Puts the owed tile back on the pile and draws from the stock instead. */
function swapOwed(game: GameRecord, seat: number): GameRecord {
  const { rack, tile } = takeTile(game.players[seat].rack, game.discardDrawTileId ?? '');
  if (!tile) return { ...game, discardDrawTileId: null };
  const drawn = liftStock(giveBack(game, seat, tile, rack));
  return drawn.tile ? withSeat(drawn.game, seat, { rack: putTile(rack, drawn.tile) }) : drawn.game;
}

/** The player's time is up: the turn is played without laying anything. The service times out its own turns. */
export function forceTimeoutTurn(store: Store): void {
  const game = game101(store.getState());
  if (!isPlaying(game) || game.online || game.turnIndex !== 0) return;
  let next = hasDrawn(game) ? game : (drawFromStock(game) ?? game);
  if (next.pendingMelds.length > 0) next = recallPending(next);
  if (next.discardDrawTileId) next = swapOwed(next, 0);

  const hand = filledTiles(next.players[0].rack);
  if (hand.length === 0) {
    store.setState({ game: passTurn(next) });
    wakeAfterMove(store, AFTER_EMPTY_RACK_MS);
    return;
  }
  const { id } = botChooseDiscard(hand, next.okeyTile, { opened: next.players[0].opened });
  const thrown = discardTile(next, id);
  store.setState({ game: thrown.ok ? thrown.game : next });
  wakeAfterMove(store);
}

/** Deals the next hand of a match on the phone. */
export function dealNextRound(store: Store): boolean {
  const { user } = store.getState();
  const game = game101(store.getState());
  if (game?.phase !== 'finished' || isMatchOver(game)) return false;
  const starter = nextSeat(game.starterIndex ?? 0);
  const seats = game.players.map((player, seat) => ({
    user: seat === 0 ? user : player.user,
    score: player.score,
    isBot: player.isBot,
    botSkill: player.botSkill,
  }));
  const round = (game.round || 1) + 1;
  resetBotChain();
  store.setState({ game: { ...game, ...dealHand(seats, starter, handRng(game.playId, round)), round } });
  wakeStarter(store, starter);
  return true;
}

/** A player as the service's table lists it, bots included. */
export interface TablePlayer {
  id: string;
  name?: string;
  avatarUrl?: string;
  gender?: string;
  level?: number;
}

/** Seats whose people left the service's table go on under the names of the bots that took their places there. */
export function adoptAbandonedSeats(store: Store, listed: TablePlayer[]): void {
  const game = game101(store.getState());
  if (!isPlaying(game) || game.online) return;
  const seated = new Set(game.players.map((player) => player.user.id));
  const present = new Set(listed.map((player) => player.id));
  const bots = listed.filter((player) => isBot(player) && !seated.has(player.id));
  const players = game.players.map((player, seat) => {
    if (seat === 0 || player.isBot || present.has(player.user.id)) return player;
    const bot = bots.shift();
    if (!bot) return player;
    const { user } = player;
    return {
      ...player,
      isBot: true,
      user: {
        ...user,
        id: bot.id,
        name: bot.name || bot.id,
        avatarUrl: bot.avatarUrl || user.avatarUrl,
        gender: bot.gender === 'M' ? ('M' as const) : ('F' as const),
        level: (bot.level ?? 0) > 1 ? bot.level : user.level,
      },
    };
  });
  if (players.every((player, seat) => player === game.players[seat])) return;
  store.setState({ game: { ...game, players } });
  wakeBots(store, 300);
}
