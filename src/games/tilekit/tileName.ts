import type { Tile, TileColor } from './rules/tiles';

const COLORS: Record<TileColor, string> = { red: 'Kırmızı', yellow: 'Sarı', black: 'Siyah', blue: 'Mavi' };

/** A tile as screen readers say it. */
export const tileName = ({ color, value, isFalseOkey, isOkey }: Tile): string =>
  (isFalseOkey ? 'Sahte okey' : `${COLORS[color]} ${value}`) + (isOkey ? ', okey' : '');

const OWNERS = { 1: 'Sağındakinin', 2: 'Karşındakinin', 3: 'Solundakinin' };

/** What another seat has thrown last. */
export const thrownName = (seat: keyof typeof OWNERS, tile: Tile | null): string =>
  `${OWNERS[seat]} attığı: ${tile ? tileName(tile) : 'yok'}`;
