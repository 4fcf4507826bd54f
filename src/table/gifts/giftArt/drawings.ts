import type { ComponentType } from 'react';
import { Coffee, Tea } from './cafe';
import { Car, Champagne, DiamondRing, Fireworks, Yacht } from './luxury';
import {
  CrownGiftDrawing,
  DiamondGiftDrawing,
  HeartGiftDrawing,
  type MarkProps,
  RoseGiftDrawing,
  StarGiftDrawing,
  TileGiftDrawing,
  TrophyGiftDrawing,
} from './marks';
import { Balloons, Bouquet, Chocolate, LoveLetter, Perfume } from './romantic';

type Drawings = Partial<Record<string, ComponentType<{ size: number }>>>;

export const CAFE_GIFT_DRAWINGS: Drawings = { tea: Tea, coffee: Coffee };
export const DATE_GIFT_DRAWINGS: Drawings = {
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
export const TINTED_GIFT_DRAWINGS: Partial<Record<string, ComponentType<MarkProps>>> = {
  hearts: HeartGiftDrawing,
  tile: TileGiftDrawing,
  rose: RoseGiftDrawing,
  star: StarGiftDrawing,
  trophy: TrophyGiftDrawing,
  crown: CrownGiftDrawing,
  diamond: DiamondGiftDrawing,
};
