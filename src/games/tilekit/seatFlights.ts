import { playGameSfx } from '../../core/sounds';
import { readOut } from '../../platform/readOut';
import type { TableSizes } from './layout';
import { measureWindowBox } from './measureWindowBox';
import { ghostBox } from './RackGhost';
import type { Tile } from './rules/tiles';
import { centerIn, type TableFlightAndNoticeActions, tileLandingEffectOf } from './tableFeedback';
import { getOtherSeatDiscardLabel } from './tileName';

type PileSizes = Pick<TableSizes, 'discardW' | 'discardH' | 'pileW' | 'pileH'>;

/** How much higher a selected tile stands on the rack. */
const SELECTED_LIFT = 7;

/** Animates the player's discard from the tile's slot on the rack. */
export function flyFromRack(
  stage: TableFlightAndNoticeActions,
  tile: Tile,
  slot: number,
  raised: boolean,
  sizes: PileSizes,
): void {
  void stage.flyToDiscard(0, { w: sizes.discardW, h: sizes.discardH }, async () => {
    const box = await stage.places.rack.current?.slotBox(slot);
    if (!box) return null;
    const from = { x: box.x, y: box.y - (raised ? SELECTED_LIFT : 0) };
    return { tile, from, w: box.w, h: box.h, duration: 300, lift: true, impact: tileLandingEffectOf(tile) };
  });
}

/** Animates the player's discard from where the finger dropped the tile. */
export function flyFromFinger(
  stage: TableFlightAndNoticeActions,
  tile: Tile,
  x: number,
  y: number,
  sizes: PileSizes,
): void {
  const size = { w: sizes.discardW, h: sizes.discardH };
  void stage.flyToDiscard(0, size, async () => {
    const { w, h } = (await stage.places.rack.current?.slotBox(0)) ?? size;
    const from = ghostBox(x, y, w, h);
    return { tile, from, fromW: w, fromH: h, w, h, duration: 190, arc: 12, tilt: 0, impact: tileLandingEffectOf(tile) };
  });
}

/**
 * Animates another seat's discard from its avatar to its slot. Calls `isLatest` before the flight starts and skips the
 * flight if it returns false, because the next player may have taken the tile by then.
 */
export function animateOthersDiscard(
  stage: TableFlightAndNoticeActions,
  seat: number,
  tile: Tile,
  sizes: PileSizes,
  isLatest: () => boolean,
): void {
  playGameSfx(tile.isOkey ? 'okey' : 'discard');
  // Only the tile of this neighbour is read out, because the player can't take those of the others.
  if (seat === 3) readOut(getOtherSeatDiscardLabel(seat, tile));
  const [w, h] = [sizes.discardW, sizes.discardH];
  void stage.flyToDiscard(seat, { w, h }, async () => {
    const avatarBox = await measureWindowBox(stage.places.seats[seat]);
    if (!avatarBox || !isLatest()) return null;
    const [fromW, fromH] = [0.7 * w, 0.7 * h];
    return {
      tile,
      from: centerIn(avatarBox, fromW, fromH),
      fromW,
      fromH,
      w,
      h,
      duration: 320,
      lift: true,
      impact: tileLandingEffectOf(tile),
    };
  });
}

/** Animates another seat's draw towards its avatar: face up from the neighbour's pile, face down from the stock. */
export async function animateOthersDraw(
  stage: TableFlightAndNoticeActions,
  seat: number,
  tile: Tile | null,
  sizes: PileSizes,
  isLatest: () => boolean,
): Promise<void> {
  playGameSfx('draw');
  const { places } = stage;
  const [from, avatarBox] = await Promise.all([
    measureWindowBox(tile ? places.discards[(seat + 3) % 4] : places.stock),
    measureWindowBox(places.seats[seat]),
  ]);
  if (!from || !avatarBox || !stage.isOpen() || !isLatest()) return;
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
      to: centerIn(avatarBox, toW, toH),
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
