import { type Rng, shuffleWith } from '../../random';
import { dealFrom } from '../../tilekit/rules/deal';
import { emptySlots } from '../../tilekit/rules/placeBlocksOnRack';
import { RACK_COLS, RACK_ROWS } from '../../tilekit/rules/rackSize';
import {
  type ColorAndValue,
  isWild,
  type OkeyOfHand,
  resolveFalseOkeyTile,
  type Tile,
  tileDeckWithoutIds,
} from '../../tilekit/rules/tiles';

/** The 30 slots of a rack. Adjacent tiles are read as melds, and empty slots separate them. */
export type RackSlots = (Tile | null)[];

export interface DealtTiles {
  racks: Tile[][];
  /** The last element is drawn next. */
  stock: Tile[];
  indicator: Tile;
  okey: OkeyOfHand;
}

/** Number of tiles that a player has between turns, until they lay some. */
export const HAND_BASE = 21;
/** The most tiles that a player can have, including the one to throw in this turn. */
export const HAND_MAX = 22;
export const RACK_SLOTS = RACK_COLS * RACK_ROWS;

// Number of decks built since the app started. It is part of the tile ids, so that tiles of different decks can be told
// apart. After a restart the ids may repeat, but they stay unique within one deck, which is all that the rules need.
let decksBuilt = 0;

export function createFullDeck(rng: Rng): Tile[] {
  decksBuilt++;
  const deck = tileDeckWithoutIds().map((face, i): Tile => ({ id: `t${decksBuilt}-${i + 1}`, ...face }));
  return shuffleWith(shuffleWith(deck, rng), rng);
}

/**
 * Deals one hand: 22 tiles to the first rack and 21 to the others. `dealHand` rotates the racks so that the starter
 * gets the 22 tiles.
 */
export function dealGame(seatCount: number, rng: Rng): DealtTiles {
  const { hands, stock, indicator, okey } = dealFrom(createFullDeck(rng), seatCount, HAND_BASE, 0);
  return {
    racks: hands.map((hand) => shuffleWith(hand, rng)),
    stock: shuffleWith(stock, rng),
    indicator,
    okey,
  };
}

/** Returns the penalty points for a tile that is left in a hand. */
export function tilePoints(tile: Tile, okey: ColorAndValue | null): number {
  return isWild(tile, okey) ? 25 : resolveFalseOkeyTile(tile, okey).value || 0;
}

export const emptyRack = (): RackSlots => emptySlots(RACK_SLOTS);

const padRack = (rack: RackSlots): RackSlots => Array.from({ length: RACK_SLOTS }, (_, slot) => rack[slot] ?? null);

export const toRackSlots = (tiles: readonly Tile[]): RackSlots => padRack([...tiles]);

/** Puts a tile into `slot` if that is free, otherwise into the first free one. A full rack stays as it is. */
export function putTile(rack: RackSlots, tile: Tile, slot?: number | null): RackSlots {
  const slots = padRack(rack);
  const freeSlot = slot !== undefined && slot !== null && slots[slot] === null ? slot : slots.indexOf(null);
  if (freeSlot >= 0) slots[freeSlot] = tile;
  return slots;
}

export const putTiles = (rack: RackSlots, tiles: readonly Tile[]): RackSlots =>
  tiles.reduce<RackSlots>((slots, tile) => putTile(slots, tile), rack);

export function takeTile(rack: RackSlots, id: string): { rack: RackSlots; tile: Tile | null } {
  const slots = [...rack];
  const slot = slots.findIndex((held) => held?.id === id);
  if (slot < 0) return { rack: slots, tile: null };
  const tile = slots[slot] ?? null;
  slots[slot] = null;
  return { rack: slots, tile };
}

export function takeTiles(rack: RackSlots, ids: readonly string[]): { rack: RackSlots; tiles: Tile[] } {
  const takenIds = new Set(ids);
  const isTaken = (held: Tile | null | undefined) => !!held && takenIds.has(held.id);
  return { rack: rack.map((held) => (isTaken(held) ? null : held)), tiles: filledTiles(rack).filter(isTaken) };
}

export const filledTiles = (rack: RackSlots): Tile[] => rack.filter((held): held is Tile => !!held);

export const rackCount = (rack: RackSlots): number => filledTiles(rack).length;

/** Returns the groups of adjacent tiles, row by row. No group continues from one row into the next. */
export function adjacentGroups(rack: RackSlots): Tile[][] {
  const groups: Tile[][] = [];
  let group: Tile[] = [];
  padRack(rack).forEach((held, slot) => {
    if (slot % RACK_COLS === 0 || !held) group = [];
    if (!held) return;
    if (group.length === 0) groups.push(group);
    group.push(held);
  });
  return groups;
}
