/*
 * Maps the name of a gift to the component that draws it. The tables are separated by props: two
 * hold drawings that need only `size`, the third those with `TintedGiftProps`, so a caller has to
 * know which table it reads.
 */
import type { ComponentType } from 'react';
import { CoffeeGiftDrawing, TeaGiftDrawing } from './cafe';
import {
  CarGiftDrawing,
  ChampagneGiftDrawing,
  DiamondRingGiftDrawing,
  FireworksGiftDrawing,
  YachtGiftDrawing,
} from './luxury';
import {
  CrownGiftDrawing,
  DiamondGiftDrawing,
  HeartGiftDrawing,
  RoseGiftDrawing,
  StarGiftDrawing,
  TileGiftDrawing,
  type TintedGiftProps,
  TrophyGiftDrawing,
} from './marks';
import {
  BalloonsGiftDrawing,
  BouquetGiftDrawing,
  ChocolateGiftDrawing,
  LoveLetterGiftDrawing,
  PerfumeGiftDrawing,
} from './romantic';

/**
 * `Partial` makes a lookup possibly undefined, so callers must deal with a name that has no
 * drawing.
 */
type Drawings = Partial<Record<string, ComponentType<{ size: number }>>>;

export const CAFE_GIFT_DRAWINGS: Drawings = { tea: TeaGiftDrawing, coffee: CoffeeGiftDrawing };
/**
 * Has the same ten keys as `DATE_GIFT_LOOKS`; a new gift needs an entry in both.
 */
export const DATE_GIFT_DRAWINGS: Drawings = {
  chocolate: ChocolateGiftDrawing,
  letter: LoveLetterGiftDrawing,
  bouquet: BouquetGiftDrawing,
  balloons: BalloonsGiftDrawing,
  perfume: PerfumeGiftDrawing,
  champagne: ChampagneGiftDrawing,
  ring: DiamondRingGiftDrawing,
  fireworks: FireworksGiftDrawing,
  car: CarGiftDrawing,
  yacht: YachtGiftDrawing,
};
/** Drawings that take one of their colours from the caller. */
export const TINTED_GIFT_DRAWINGS: Partial<Record<string, ComponentType<TintedGiftProps>>> = {
  hearts: HeartGiftDrawing,
  tile: TileGiftDrawing,
  rose: RoseGiftDrawing,
  star: StarGiftDrawing,
  trophy: TrophyGiftDrawing,
  crown: CrownGiftDrawing,
  diamond: DiamondGiftDrawing,
};
