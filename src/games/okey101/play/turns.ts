import { internalStoreState } from '../../../core/store/internalStoreState';
import { isBot } from '../../../core/store/records';
import type { Store } from '../../../core/store/storeTypes';
import { handRng } from '../../random';
import { nextSeat } from '../../tilekit/rules/deal';
import { turnKeyOf } from '../../tilekit/rules/turn';
import { botStep, timeoutStep } from '../rules/autoplay';
import { hasDrawn } from '../rules/match';
import { isMatchOver } from '../rules/results';
import { rackCount } from '../rules/tiles';
import { dealHand } from './deal';
import { isHandRunning, playAction, toRulesMatch } from './moves';
import { recallPending } from './opening';
import { type GameRecord, get101Game } from './record';

// These pauses let the player follow what the bots do.
const BOT_DRAW_MS = 1600;
const BOT_THROW_MS = 2200;
const NEXT_BOT_MS = 1800;
const AFTER_PLAYER_MS = 1600;
const AFTER_EMPTY_RACK_MS = 600;
const AFTER_DEAL_MS = 900;

/**
 * Cancels the current bot turn and resets the turn's clock. Otherwise, the first turn of a new game at the same table
 * could be taken for the old game's turn, because both can have the same `turnKeyOf`.
 */
export function resetBotChain(): void {
  internalStoreState.botChain = null;
  internalStoreState.lastTurn = null;
}

export function scheduleBotTurn(store: Store, delay: number): void {
  setTimeout(() => runBotTurnIfNeeded(store), delay);
}

/** Wakes the bots if the player doesn't start the hand. */
export function wakeStartingBot(store: Store, starter: number): void {
  if (starter !== 0) scheduleBotTurn(store, AFTER_DEAL_MS);
}

/** Wakes the bots after a move, unless it is the player's turn now or the hand is over. */
export function wakeBotsAfterMove(store: Store, delay = AFTER_PLAYER_MS): void {
  const game = get101Game(store.getState());
  if (isHandRunning(game) && !game.online && game.turnIndex !== 0) scheduleBotTurn(store, delay);
}

/**
 * Plays the current turn in two steps, with a pause before each, unless it is the player's turn or the service hosts
 * the match. During a pause, the match can be closed and resumed, or another match can start. So a step runs only if
 * its turn is still current and no newer chain has started.
 */
export function runBotTurnIfNeeded(store: Store): void {
  const game = get101Game(store.getState());
  if (!isHandRunning(game) || game.online || game.turnIndex === 0) return;
  const key = turnKeyOf(game);
  if (internalStoreState.botChain?.key === key) return;
  internalStoreState.botToken += 1;
  const chain = { key, token: internalStoreState.botToken };
  internalStoreState.botChain = chain;

  const schedule = (delay: number, play: (game: GameRecord) => GameRecord, runNext: () => void) => {
    setTimeout(() => {
      const current = get101Game(store.getState());
      if (internalStoreState.botChain?.token !== chain.token) return;
      if (!isHandRunning(current) || turnKeyOf(current) !== key) return;
      try {
        store.setState({ game: play(current) });
        runNext();
      } catch {
        // Forget this turn, so that the next call starts it again.
        resetBotChain();
      }
    }, delay);
  };
  schedule(BOT_DRAW_MS, drawForBot, () =>
    schedule(BOT_THROW_MS, finishBotTurn, () => wakeBotsAfterMove(store, NEXT_BOT_MS)),
  );
}

/** Applies the action that `choose` picks for the current seat. Returns null if it picks none or an invalid one. */
function applyChosenAction(game: GameRecord, choose: typeof timeoutStep): GameRecord | null {
  const seat = game.turnIndex;
  const action = choose(toRulesMatch(game), seat);
  const move = action && playAction(game, seat, action);
  return move?.ok ? move.game : null;
}

function drawForBot(game: GameRecord): GameRecord {
  const afterDraw = hasDrawn(toRulesMatch(game), game.turnIndex) ? null : applyChosenAction(game, botStep);
  // In matches saved by older versions, a bot that starts a hand isn't marked as having drawn. Without the mark, it
  // would draw a tile after laying some.
  return afterDraw ?? { ...game, drawnThisTurn: true };
}

function finishBotTurn(game: GameRecord): GameRecord {
  // The bot lays everything in one move, then throws.
  let hasLaid = false;
  return finishTurn(game, (match, seat) => {
    const action = botStep(match, seat, hasLaid);
    hasLaid ||= action?.type === 'meld';
    return action;
  });
}

function finishTurn(game: GameRecord, choose: typeof timeoutStep): GameRecord {
  let current = game;
  while (isHandRunning(current) && current.turnIndex === game.turnIndex) {
    // If the rules refuse the chosen action, play as on a timeout, and as a last resort pass the turn.
    current = applyChosenAction(current, choose) ?? applyChosenAction(current, timeoutStep) ?? passTurn(current);
  }
  return current;
}

const passTurn = (game: GameRecord): GameRecord => ({
  ...game,
  turnIndex: nextSeat(game.turnIndex),
  turnSeq: game.turnSeq + 1,
  drawnThisTurn: false,
  discardDrawTileId: null,
});

/** Ends the player's turn without laying anything, because their time is up. In online games the service does this. */
export function forceTimeoutTurn(store: Store): void {
  const game = get101Game(store.getState());
  if (!isHandRunning(game) || game.online || game.turnIndex !== 0) return;
  const recalled = recallPending(game);
  const played: GameRecord = { ...finishTurn(recalled, timeoutStep), isLate: true };
  store.setState({ game: played });
  wakeBotsAfterMove(store, rackCount(recalled.players[0].rack) > 0 ? AFTER_PLAYER_MS : AFTER_EMPTY_RACK_MS);
}

/** Deals the next hand of a match on the phone. Returns false if the current hand isn't over or was the last one. */
export function dealNextRound(store: Store): boolean {
  const { user } = store.getState();
  const game = get101Game(store.getState());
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
  wakeStartingBot(store, starter);
  return true;
}

/** A player or bot as listed by the service's table. */
export interface ServiceTablePlayer {
  id: string;
  name?: string;
  avatarUrl?: string;
  gender?: string;
  level?: number;
}

/** Replaces players who have left the service's table with the bots that took their seats there. */
export function adoptAbandonedSeats(store: Store, listedPlayers: ServiceTablePlayer[]): void {
  const game = get101Game(store.getState());
  if (!isHandRunning(game) || game.online) return;
  const seatedIds = new Set(game.players.map((player) => player.user.id));
  const listedIds = new Set(listedPlayers.map((player) => player.id));
  const bots = listedPlayers.filter((player) => isBot(player) && !seatedIds.has(player.id));
  const players = game.players.map((player, seat) => {
    if (seat === 0 || player.isBot || listedIds.has(player.user.id)) return player;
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
  scheduleBotTurn(store, 300);
}
