import type { GameKey } from '../../core/catalog';

/** Position of an avatar in the lobby's drawing of a table, and the side where its name is. */
export interface CardSeatPosition {
  /** Top left corner of the avatar. */
  ax: number;
  ay: number;
  size: number;
  label: 'right' | 'left' | 'below' | 'above';
}

const slot = (ax: number, ay: number, size: number, label: CardSeatPosition['label']): CardSeatPosition => ({
  ax,
  ay,
  size,
  label,
});

const BOTTOM = slot(158, 247, 50, 'below');
const RIGHT = slot(297, 144, 50, 'below');
const TOP = slot(158, 41, 50, 'above');
const LEFT = slot(19, 144, 50, 'below');

const DUEL = [slot(155, 268, 56, 'right'), slot(155, 14, 56, 'left')];
const FOUR = [
  slot(159, 276, 48, 'right'),
  slot(296, 145, 48, 'below'),
  slot(159, 14, 48, 'left'),
  slot(22, 145, 48, 'below'),
];

/** Positions of a game's seats, chosen to fit its drawing. Null if the default positions fit. */
const FULL_TABLES: Record<GameKey, CardSeatPosition[] | null> = {
  okey101: FOUR,
  okey: FOUR,
  renk: null,
  pisti: DUEL,
  batak: FOUR,
  tavla: DUEL,
  // These games have a voice room.
  gece: null,
  ciz: null,
  casus: null,
};

/** Returns the positions of the seats, counter-clockwise from the bottom. */
export function cardSlots(game: GameKey, total: number): CardSeatPosition[] {
  const full = FULL_TABLES[game];
  if (full?.length === Math.max(2, total)) return full;
  if (total <= 2) return [BOTTOM, TOP];
  if (total === 3) return [BOTTOM, RIGHT, LEFT];
  return [BOTTOM, RIGHT, TOP, LEFT];
}

type Spot = readonly [x: number, y: number];

const spots = (text: string): Spot[] =>
  text.split(' ').map((spot) => {
    const [x, y] = spot.split(',').map(Number);
    return [x, y];
  });

/** Positions of the seats in voice rooms, by game and number of seats. They are chosen to fit the drawings. */
const ROOM_SPOTS: Partial<Record<GameKey, Record<number, readonly Spot[]>>> = {
  gece: {
    10: spots('183,270 266,258 326,206 326,120 266,64 183,46 100,64 40,120 40,206 100,258'),
    8: spots('183,270 278,252 326,165 278,72 183,46 88,72 40,165 88,252'),
    6: spots('183,270 306,235 306,95 183,46 60,95 60,235'),
  },
  ciz: {
    8: spots('183,270 278,262 326,167 278,44 183,40 88,44 40,167 88,262'),
    6: spots('183,270 296,250 296,60 183,40 70,60 70,250'),
    4: spots('183,270 326,167 183,40 40,167'),
  },
  casus: {
    8: spots('183,270 278,244 326,160 280,78 183,48 86,78 40,160 88,244'),
    6: spots('183,270 296,230 296,90 183,48 70,90 70,230'),
    4: spots('183,270 326,160 183,48 40,160'),
  },
};

const CENTER_X = 183;
/** Largest horizontal distance of a seat in a voice room from the middle. */
const REACH = 143;

/**
 * Returns the centre of each avatar in a voice room, in the same order as around a table. If the room extends beyond
 * its drawing, the avatars move outwards by up to `overhang`.
 */
export function roomSpots(game: GameKey, n: number, overhang = 0): readonly Spot[] {
  const baseSpots = ROOM_SPOTS[game]?.[n] ?? evenSpots(n);
  return baseSpots.map(([x, y]) => [CENTER_X + (x - CENTER_X) * (1 + overhang / REACH), y]);
}

const evenSpots = (n: number) =>
  Array.from({ length: n }, (_, i): Spot => {
    const radians = (2 * Math.PI * i) / n;
    return [Math.round(CENTER_X + REACH * Math.sin(radians)), Math.round(158 + 112 * Math.cos(radians))];
  });
