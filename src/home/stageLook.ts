import { GAMES, type GameKey, type GameState, normalizeGameKey } from '../core/catalog';
import type { Table } from '../core/store/records';
import { groupDigits } from '../core/turkish';
import { formatChips } from '../ui/format';

export interface StageLook {
  kategori: string;
  aciklama: string;
  renk: string;
  /** Accent colour, lighter than `renk`. */
  vurgu: string;
  /** Colour of the game's light: red, green, blue. */
  isik: readonly [number, number, number];
}

const TILE_GAME = 'TAŞ OYUNU';
const CARD_GAME = 'KART OYUNU';
const VOICE_GAME = 'SESLİ OYUN';

export const STAGE_LOOK: Record<GameKey, StageLook> = {
  okey101: {
    kategori: TILE_GAME,
    aciklama: 'Klasik 101 · tekli ya da eşli',
    renk: '#E85D4C',
    vurgu: '#FF8A7A',
    isik: [232, 93, 76],
  },
  okey: {
    kategori: TILE_GAME,
    aciklama: 'Normal okey · tekli ya da puanlı',
    renk: '#3B82F6',
    vurgu: '#7DB4FF',
    isik: [59, 130, 246],
  },
  renk: {
    kategori: CARD_GAME,
    aciklama: 'Rengi eşleştir, kartlarını ilk sen bitir',
    renk: '#C026D3',
    vurgu: '#F0ABFC',
    isik: [192, 38, 211],
  },
  pisti: {
    kategori: CARD_GAME,
    aciklama: 'Kartı al, piştiyi yap',
    renk: '#10B981',
    vurgu: '#6EE7B7',
    isik: [16, 185, 129],
  },
  batak: {
    kategori: CARD_GAME,
    aciklama: 'Koz sende, eli al',
    renk: '#7C3AED',
    vurgu: '#C4B5FD',
    isik: [124, 58, 237],
  },
  tavla: {
    kategori: 'TAHTA OYUNU',
    aciklama: 'Klasik tavla, zar senin',
    renk: '#D97706',
    vurgu: '#FCD34D',
    isik: [217, 119, 6],
  },
  gece: {
    kategori: VOICE_GAME,
    aciklama: 'Gizli roller · gündüz sesli tartış, oyla',
    renk: '#9F1239',
    vurgu: '#FDA4AF',
    isik: [225, 29, 72],
  },
  ciz: {
    kategori: VOICE_GAME,
    aciklama: 'Gizli kelimeyi çiz, diğerleri yazarak bilsin',
    renk: '#0F766E',
    vurgu: '#5EEAD4',
    isik: [20, 184, 166],
  },
  casus: {
    kategori: VOICE_GAME,
    aciklama: 'Herkes yeri bilir, casus bilmez · sorularla bul',
    renk: '#4338CA',
    vurgu: '#A5B4FC',
    isik: [99, 102, 241],
  },
};

/** Returns the colour of a game's light with the given opacity. */
export const tint = ({ isik: [r, g, b] }: StageLook, alpha: number): string => `rgba(${r}, ${g}, ${b}, ${alpha})`;

export type GameBadgeKind = 'YAKINDA' | 'SESLİ' | 'POPÜLER' | 'YENİ';

export function rozetOf(game: GameKey, state: GameState): GameBadgeKind {
  if (state !== 'on') return 'YAKINDA';
  if (GAMES[game].voice) return 'SESLİ';
  return game === 'okey101' || game === 'okey' ? 'POPÜLER' : 'YENİ';
}

export interface TableAndPlayerCounts {
  /** Number of public tables that are waiting for players and have a free seat. */
  open: number;
  /** Number of players at tables whose match hasn't begun. */
  seated: number;
}

export function gameStats(tables: readonly Table[], game: GameKey): TableAndPlayerCounts {
  const stats = { open: 0, seated: 0 };
  for (const { gameType, status, players, maxPlayers, isPrivate, hasPassword } of tables) {
    if (normalizeGameKey(gameType) !== game || status === 'finished') continue;
    stats.seated += players.length;
    if (status === 'waiting' && players.length < (maxPlayers || 4) && !isPrivate && !hasPassword) stats.open += 1;
  }
  return stats;
}

/** Describes how busy a game is. `stats` is null until the tables are loaded. */
export function seatedText(stats: TableAndPlayerCounts | null, state: GameState): string {
  if (state !== 'on') return 'Çok yakında';
  if (!stats) return 'Açık masalar';
  return stats.seated > 0 ? `${groupDigits(stats.seated)} kişi masada` : 'İlk masayı sen aç';
}

interface StakeEntry {
  stakes: readonly number[];
  min?: number;
  max?: number;
}

/** Formats the lowest and highest fee of a game: "Min. 1K · Maks. 1M". */
export function stakeMeta(entry: StakeEntry | undefined): string {
  if (!entry) return '';
  const stakes = [...entry.stakes].sort((a, b) => a - b);
  const low = Number.isFinite(entry.min) ? entry.min : stakes[0];
  const high = Number.isFinite(entry.max) ? entry.max : stakes.at(-1);
  return low === undefined || high === undefined ? '' : `Min. ${formatChips(low)} · Maks. ${formatChips(high)}`;
}

/** Formats how many players fit into a voice game's room: "4–8 kişi". Undefined for other games. */
export function roomRange(game: GameKey): string | undefined {
  const { voice, options, seats } = GAMES[game];
  if (!voice) return undefined;
  const counts = options.find((option) => option.seats)?.choices.map(({ value }) => value) ?? [seats];
  return `${Math.min(...counts)}–${Math.max(...counts)} kişi`;
}

// ---- The ring of games

/** Converts a counter to an index on a ring of `n`, even if the counter is negative. */
export function mod(a: number, n: number): number {
  'worklet';
  return n > 0 ? ((a % n) + n) % n : 0;
}

/**
 * Returns by how many places to turn a ring of `n` from one index to another. It takes the shorter way, or turns
 * forwards if both ways are equally long.
 */
export function ringDelta(from: number, to: number, n: number): number {
  'worklet';
  const d = mod(to - from, n);
  return d > n / 2 ? d - n : d;
}
