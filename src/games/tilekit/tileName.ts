import type { Tile, TileColor } from './rules/tiles';

const COLORS: Record<TileColor, string> = { red: 'Kırmızı', yellow: 'Sarı', black: 'Siyah', blue: 'Mavi' };

/** A tile as screen readers say it. */
export const tileName = ({ color, value, isFalseOkey, isOkey }: Tile): string =>
  (isFalseOkey ? 'Sahte okey' : `${COLORS[color]} ${value}`) + (isOkey ? ', okey' : '');

const OWNERS = ['Senin', 'Sağındakinin', 'Karşındakinin', 'Solundakinin'];

/** What a seat has thrown last; seats count from the player on. */
export const thrownName = (seat: number, tile: Tile | null): string =>
  `${OWNERS[seat]} attığı: ${tile ? tileName(tile) : 'yok'}`;
