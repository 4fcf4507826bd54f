/*
 * Picks the drawing for a gift id and renders it at a given size. Date and café gifts have
 * drawings that take only a size; the remaining ids become a mark in one colour, with a heart for
 * an id that no table knows. `GiftIcon` finds the colour and hands over to `GiftMark`, which tries
 * the tables in turn.
 */
import { type ComponentType, memo } from 'react';
import { Coffee, Tea } from './giftArt/cafe';
import { Car, Champagne, Fireworks, Ring, Yacht } from './giftArt/luxury';
import {
  CrownMark,
  DiamondMark,
  HeartMark,
  type MarkProps,
  RoseMark,
  StarMark,
  TileMark,
  TrophyMark,
} from './giftArt/marks';
import { Balloons, Bouquet, Chocolate, Letter, Perfume } from './giftArt/romantic';
import { findGift } from './gifts';

export { heart, Rose, Shadow } from './giftArt/blocks';

/**
 * These drawings take no colour, so a colour given to `GiftMark` is dropped for them.
 */
type Drawings = Partial<Record<string, ComponentType<{ size: number }>>>;

const CAFE: Drawings = { tea: Tea, coffee: Coffee };
const DATE: Drawings = {
  chocolate: Chocolate,
  letter: Letter,
  bouquet: Bouquet,
  balloons: Balloons,
  perfume: Perfume,
  champagne: Champagne,
  ring: Ring,
  fireworks: Fireworks,
  car: Car,
  yacht: Yacht,
};
const MARKS: Partial<Record<string, ComponentType<MarkProps>>> = {
  tile: TileMark,
  trophy: TrophyMark,
  rose: RoseMark,
  star: StarMark,
  crown: CrownMark,
  diamond: DiamondMark,
};

export const isDateGift = (id: string): boolean => Object.hasOwn(DATE, id);
export const isCafeGift = (id: string): boolean => Object.hasOwn(CAFE, id);

interface ArtProps {
  id: string;
  size?: number;
}

/**
 * `Object.hasOwn` keeps an id such as "toString" from finding what plain objects inherit. An
 * unknown id draws nothing.
 */
const drawn = (drawings: Drawings, id: string, size: number) => {
  const Art = Object.hasOwn(drawings, id) ? drawings[id] : undefined;
  return Art ? <Art size={size} /> : null;
};

export const DateGiftArt = memo(({ id, size = 48 }: ArtProps) => drawn(DATE, id, size));
export const CafeGiftArt = memo(({ id, size = 48 }: ArtProps) => drawn(CAFE, id, size));

/** A gift where the place around it chooses the colour of the plain ones. */
export const GiftMark = memo(({ id, color, size = 36 }: ArtProps & { color: string }) => {
  if (isDateGift(id)) return <DateGiftArt id={id} size={size} />;
  if (isCafeGift(id)) return <CafeGiftArt id={id} size={size} />;
  // There is no `heart` key in `MARKS`: that id, too, would arrive at the fallback.
  const Mark = (Object.hasOwn(MARKS, id) && MARKS[id]) || HeartMark;
  return <Mark size={size} color={color} />;
});

const HEART_TONE = '#E85D4C';

/** A gift in its own colours. */
export const GiftIcon = memo(({ id, size = 40 }: ArtProps) => (
  <GiftMark id={id} color={findGift(id)?.tone ?? HEART_TONE} size={size} />
));
