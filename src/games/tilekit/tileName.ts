import type { Tile, TileColor } from './rules/tiles';

const COLORS: Record<TileColor, string> = { red: 'Kırmızı', yellow: 'Sarı', black: 'Siyah', blue: 'Mavi' };

/** A tile as screen readers say it. */
export const tileName = ({ color, value, isFalseOkey, isOkey }: Tile): string =>
  (isFalseOkey ? 'Sahte okey' : `${COLORS[color]} ${value}`) + (isOkey ? ', okey' : '');

/** The other seats, as seen from the player's own. */
const OTHERS = ['', 'Sağındaki', 'Karşındaki', 'Solundaki'];

/** What another seat has thrown last. */
export const thrownName = (seat: number, tile: Tile | null): string =>
  `${OTHERS[seat]}nin attığı: ${tile ? tileName(tile) : 'yok'}`;

/** Words at a seat. The next turn may have begun by then, so another player's say whose they are. */
export const saidAt = (seat: number, words: string): string => (seat > 0 ? `${OTHERS[seat]}: ${words}` : words);
