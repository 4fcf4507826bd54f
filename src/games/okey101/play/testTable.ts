import { useAppStore } from '../../../core/store';
import { internalStoreState } from '../../../core/store/internalStoreState';
import { mapTable, mapUser, type User } from '../../../core/store/records';
import { seededRng } from '../../random';
import { resolveOkey, type Tile, type TileColor } from '../../tilekit/rules/tiles';
import { newMatch, type Okey101Match } from '../rules/match';
import { RACK_SLOTS, type RackSlots, toRackSlots } from '../rules/tiles';
import type { GameRecord } from './record';

const COLORS: Record<string, TileColor> = { r: 'red', k: 'black', b: 'blue', y: 'yellow' };

/** Parses rack slots: "r5 b13' -" is the red 5, the second blue 13 and an empty slot. "f" is a false okey. */
export const parseNamedTileSlots = (text: string): RackSlots =>
  text
    .split(' ')
    .filter(Boolean)
    .map((name) => {
      if (name === '-') return null;
      if (name[0] === 'f') return { id: name, color: 'red', value: 0, isFalseOkey: true };
      return { id: name, color: COLORS[name[0]], value: Number.parseInt(name.slice(1), 10) };
    });

export const parseNamedTiles = (text: string): Tile[] => parseNamedTileSlots(text).filter((tile) => tile !== null);

export const parseNamedRack = (text: string): RackSlots => {
  const rack = toRackSlots([]);
  parseNamedTileSlots(text).forEach((tile, slot) => {
    rack[slot] = tile;
  });
  return rack.slice(0, RACK_SLOTS);
};

export const formatTileIds = (list: (Tile | null)[]) => list.map((tile) => tile?.id ?? '-').join(' ');

export const createTestUser = (id: string): User => mapUser({ id, name: id, gender: 'M', chips: 5000 });

/** Returns a game in the middle of a hand on the player's turn, with the red 1 as okey. */
export function testGameOnMyTurn(rack: string, changes: Partial<GameRecord> = {}, me: object = {}): GameRecord {
  const seat = (id: string, held: string) => ({
    user: createTestUser(id),
    rack: parseNamedRack(held),
    score: 0,
    isBot: id.startsWith('bot'),
    opened: false,
    openedPoints: 0,
    openedWithPairs: false,
  });
  const indicator = parseNamedTiles('r13')[0];
  const stock = parseNamedTiles('k1 k2 k3');
  return {
    tableId: 't-new-1',
    players: [{ ...seat('ben', rack), ...me }, seat('bot-1', 'r2'), seat('bot-2', 'r2'), seat('bot-3', 'r2')],
    stock,
    stockCount: stock.length,
    discard: [],
    lastDiscardBySeat: [null, null, null, null],
    indicator,
    okeyTile: resolveOkey(indicator),
    tableMelds: [],
    pendingMelds: [],
    phase: 'playing',
    turnIndex: 0,
    turnSeq: 8,
    starterIndex: 0,
    drawnThisTurn: true,
    discardDrawTileId: null,
    round: 1,
    maxRounds: 3,
    stake: 100,
    mode: 'TEK',
    winnerId: null,
    finishKind: null,
    ...changes,
  };
}

export const newTestMeld = (id: string, held: string, kind: 'seri' | 'cift' = 'seri') => ({
  id,
  ownerIndex: 1,
  kind,
  tiles: parseNamedTiles(held),
});

/** Returns a match as the game server deals it, with the player at seat 2. */
export function newHostedTestMatch(seed: number): Okey101Match {
  const seats = ['ada', 'bot-1', 'ben', 'can'].map((id) => ({
    id,
    name: id,
    avatarUrl: null,
    isBot: id.startsWith('bot'),
    level: 3,
    isVip: false,
  }));
  return newMatch({ seats, starter: 3, tableId: '12', maxRounds: 3 }, seededRng(seed));
}

/** Puts the player into the lobby of a test table. */
export function sitInTestLobby(
  options: { id?: string; players?: string[]; rounds?: number; engine?: number; playId?: number } = {},
): void {
  const { id = 't-new-1', players = ['ben', 'bot-1', 'bot-2', 'bot-3'], rounds = 1, engine = 0, playId } = options;
  useAppStore.setState({
    user: createTestUser('ben'),
    tables: [],
    game: null,
    lobbyTable: null,
    online: null,
    appSettings: { online_engine: engine, bot_level: 'mixed' },
  });
  const seats = players.map((player, seat) => ({ seat, user: { id: player, name: player } }));
  useAppStore.getState().restoreLobby(mapTable({ id, name: 'Deneme', stake: 100, rounds, playId, players: seats }));
}

/** Simulates that the phone kills the app: stops all timers, and removes the match and the lobby from the store. */
export function killApp(): void {
  const now = Date.now();
  // `clearAllTimers` also resets the clock, so set it again.
  jest.clearAllTimers();
  jest.setSystemTime(now);
  internalStoreState.botChain = null;
  useAppStore.setState({ game: null, lobbyTable: null, online: null });
}
