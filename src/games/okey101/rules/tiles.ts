import { type Rng, shuffleWith } from '../../random';

export type TileColor = 'red' | 'black' | 'blue' | 'yellow';

export interface Tile {
  /** Unique within one deck: every face exists twice. */
  id: string;
  color: TileColor;
  /** 1 to 13; 0 on a false okey. */
  value: number;
  isFalseOkey?: boolean;
  /** The mark that the table draws and sounds. Rules ask `isWild`, which needs no mark. */
  isOkey?: boolean;
}

/** The face that the indicator names. It describes tiles and is none itself. */
export interface OkeyRecord {
  id: 'okey-resolved';
  color: TileColor;
  value: number;
  isOkey: true;
}

export interface TileFace {
  color: TileColor;
  value: number;
}

/** Always 30 slots. Empty ones carry meaning: they separate the stretches that are read as melds. */
export type RackSlots = (Tile | null)[];

export interface Deal {
  racks: Tile[][];
  /** The last element is drawn next. */
  stock: Tile[];
  indicator: Tile;
  okey: OkeyRecord;
}

export const DECK_SIZE = 106;
export const DEALT_COUNT = 85;
export const STOCK_AFTER_DEAL = 20;
/** Tiles held between turns, and after drawing. */
export const HAND_BASE = 21;
export const HAND_MAX = 22;
export const RACK_COLS = 15;
export const RACK_ROWS = 2;
export const RACK_SLOTS = RACK_COLS * RACK_ROWS;
export const ROW_SIZES: readonly number[] = [RACK_COLS, RACK_COLS];

/** The order in which the deck is built. */
export const BUILD_COLORS: readonly TileColor[] = ['red', 'black', 'blue', 'yellow'];
/** The order of colours inside a laid group and on an arranged rack. */
export const DISPLAY_COLORS: readonly TileColor[] = ['red', 'yellow', 'black', 'blue'];

/** The 106 faces in build order, without ids. */
export function tileFaces(): Omit<Tile, 'id'>[] {
  const copy = BUILD_COLORS.flatMap((color) => Array.from({ length: 13 }, (_, i) => ({ color, value: i + 1 })));
  return [
    ...copy,
    ...copy.map((face) => ({ ...face })),
    { color: 'red', value: 0, isFalseOkey: true },
    { color: 'black', value: 0, isFalseOkey: true },
  ];
}

// Ids need only be unique within one deck; the number tells the decks of one run of the app apart.
let decksBuilt = 0;

export function createFullDeck(rng: Rng): Tile[] {
  decksBuilt++;
  const deck = tileFaces().map((face, i): Tile => ({ id: `t${decksBuilt}-${i + 1}`, ...face }));
  return shuffleWith(shuffleWith(deck, rng), rng);
}

/**
 * Deals one hand: seat 0 gets 22 tiles, the others 21. The caller turns the racks so that the starter holds the
 * longer one.
 */
export function dealGame(seatCount: number, rng: Rng): Deal {
  const { hands, stock, indicator, okey } = dealFrom(createFullDeck(rng), seatCount, 0);
  return {
    racks: hands.map((hand) => shuffleWith(hand, rng)),
    stock: shuffleWith(stock, rng),
    indicator,
    okey,
  };
}

/** Deals from the deck's end, the top. The false okeys passed over for the indicator lie last in the stock. */
export function dealFrom(shuffled: readonly Tile[], seatCount: number, starter: number) {
  const deck = [...shuffled];
  const hands: Tile[][] = Array.from({ length: seatCount }, () => []);
  for (let round = 0; round < HAND_BASE; round++) for (const hand of hands) hand.push(deck.pop()!);
  hands[starter].push(deck.pop()!);

  const passedOver: Tile[] = [];
  let turned = deck.pop()!;
  while (turned.isFalseOkey && deck.length > 0) {
    passedOver.push(turned);
    turned = deck.pop()!;
  }
  const indicator: Tile = { ...turned };
  const okey = resolveOkey(indicator);
  const mark = (tile: Tile): Tile => ({ ...tile, isOkey: isWild(tile, okey) });
  return { hands: hands.map((hand) => hand.map(mark)), stock: [...deck, ...passedOver].map(mark), indicator, okey };
}

/** The okey is the next value in the indicator's colour; after 13 comes 1. */
export function resolveOkey(indicator: Tile): OkeyRecord {
  if (indicator.isFalseOkey || !indicator.value)
    return { id: 'okey-resolved', color: 'yellow', value: 1, isOkey: true };
  const value = indicator.value === 13 ? 1 : indicator.value + 1;
  return { id: 'okey-resolved', color: indicator.color, value, isOkey: true };
}

/** A real okey tile. False okeys are not wild: they play as the face that the okey left behind. */
export function isWild(tile: Tile, okey: TileFace | null): boolean {
  return okey !== null && !tile.isFalseOkey && tile.color === okey.color && tile.value === okey.value;
}

/** The face under which a tile plays that is not wild. */
export function playedFace(tile: Tile, okey: TileFace | null): TileFace {
  return tile.isFalseOkey && okey ? okey : tile;
}

export function tileFace(tile: Tile, okey: TileFace | null): TileFace | 'wild' {
  if (isWild(tile, okey)) return 'wild';
  const { color, value } = playedFace(tile, okey);
  return { color, value };
}

/** What a tile costs when it is left in a hand. */
export function tilePoints(tile: Tile, okey: TileFace | null): number {
  return isWild(tile, okey) ? 25 : playedFace(tile, okey).value || 0;
}

export const emptyRack = (): RackSlots => Array.from({ length: RACK_SLOTS }, () => null);

const fullRack = (rack: RackSlots): RackSlots => Array.from({ length: RACK_SLOTS }, (_, slot) => rack[slot] ?? null);

export const toRackSlots = (tiles: readonly Tile[]): RackSlots => fullRack([...tiles]);

/** Puts a tile into `slot` when that is free, else into the first free one. A full rack takes no tile. */
export function putTile(rack: RackSlots, tile: Tile, slot?: number | null): RackSlots {
  const slots = fullRack(rack);
  const wanted = slot !== undefined && slot !== null && slots[slot] === null ? slot : slots.indexOf(null);
  if (wanted >= 0) slots[wanted] = tile;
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
  const wanted = new Set(ids);
  const isTaken = (held: Tile | null | undefined) => !!held && wanted.has(held.id);
  return { rack: rack.map((held) => (isTaken(held) ? null : held)), tiles: filledTiles(rack).filter(isTaken) };
}

export const filledTiles = (rack: RackSlots): Tile[] => rack.filter((held): held is Tile => !!held);

export const rackCount = (rack: RackSlots): number => filledTiles(rack).length;

/** The stretches of tiles without a gap, row by row. None runs on from one row into the next. */
export function adjacentGroups(rack: RackSlots): Tile[][] {
  const groups: Tile[][] = [];
  let stretch: Tile[] = [];
  fullRack(rack).forEach((held, slot) => {
    if (slot % RACK_COLS === 0 || !held) stretch = [];
    if (!held) return;
    if (stretch.length === 0) groups.push(stretch);
    stretch.push(held);
  });
  return groups;
}
