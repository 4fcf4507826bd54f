import type { ComponentType } from 'react';
import { Coffee, Tea } from './cafe';
import { Car, Champagne, DiamondRing, Fireworks, Yacht } from './luxury';
import { CrownGift, DiamondGift, HeartGift, type MarkProps, RoseGift, StarGift, TileGift, TrophyGift } from './marks';
import { Balloons, Bouquet, Chocolate, LoveLetter, Perfume } from './romantic';

type Drawings = Partial<Record<string, ComponentType<{ size: number }>>>;

export const CAFE_DRAWINGS: Drawings = { tea: Tea, coffee: Coffee };
export const DATE_DRAWINGS: Drawings = {
  chocolate: Chocolate,
  letter: LoveLetter,
  bouquet: Bouquet,
  balloons: Balloons,
  perfume: Perfume,
  champagne: Champagne,
  ring: DiamondRing,
  fireworks: Fireworks,
  car: Car,
  yacht: Yacht,
};
/** Drawings that take their base colour from the caller. */
export const TINTED_DRAWINGS: Partial<Record<string, ComponentType<MarkProps>>> = {
  hearts: HeartGift,
  tile: TileGift,
  rose: RoseGift,
  star: StarGift,
  trophy: TrophyGift,
  crown: CrownGift,
  diamond: DiamondGift,
};
