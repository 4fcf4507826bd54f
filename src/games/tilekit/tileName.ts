import type { Tile, TileColor } from './rules/tiles';

const COLORS: Record<TileColor, string> = { red: 'Kırmızı', yellow: 'Sarı', black: 'Siyah', blue: 'Mavi' };

/** Returns a tile's name for screen readers. */
export const tileName = ({ color, value, isFalseOkey, isOkey }: Tile): string =>
  (isFalseOkey ? 'Sahte okey' : `${COLORS[color]} ${value}`) + (isOkey ? ', okey' : '');

/** Names of the other seats from the player's point of view: to the right, across and to the left. */
const OTHER_SEATS = ['', 'Sağındaki', 'Karşındaki', 'Solundaki'];

/** Returns the screen reader text for the tile in another seat's discard slot. */
export const getOtherSeatDiscardLabel = (seat: number, tile: Tile | null): string =>
  `${OTHER_SEATS[seat]}nin attığı: ${tile ? tileName(tile) : 'yok'}`;

/**
 * Returns the screen reader text of a banner. For another player's banner, the text names the seat, because the next
 * turn may have begun by the time it is read out.
 */
export const spokenBannerText = (seat: number, text: string): string =>
  seat > 0 ? `${OTHER_SEATS[seat]}: ${text}` : text;
