import { memo } from 'react';
import { Image } from 'react-native';
import { giftPictures } from '../../assets/gifts';
import { ownPropertyOf } from '../../core/lookup';
import { CAFE_GIFT_DRAWINGS, DATE_GIFT_DRAWINGS, TINTED_GIFT_DRAWINGS } from './giftArt/drawings';
import { HeartGiftDrawing } from './giftArt/marks';
import { findGift } from './gifts';

export const isDateGift = (id: string): boolean => Object.hasOwn(DATE_GIFT_DRAWINGS, id);
export const isCafeGift = (id: string): boolean => Object.hasOwn(CAFE_GIFT_DRAWINGS, id);

interface ArtProps {
  id: string;
  size?: number;
}

export const DateGiftArt = memo(({ id, size = 48 }: ArtProps) => {
  const Art = ownPropertyOf(DATE_GIFT_DRAWINGS, id);
  return Art ? <Art size={size} /> : null;
});

export const CafeGiftArt = memo(({ id, size = 48 }: ArtProps) => {
  const Art = ownPropertyOf(CAFE_GIFT_DRAWINGS, id);
  return Art ? <Art size={size} /> : null;
});

/** Renders a gift as a drawing. `color` tints the `TINTED_GIFT_DRAWINGS`. The other drawings ignore it. */
export const GiftMark = memo(({ id, color, size = 36 }: ArtProps & { color: string }) => {
  if (isDateGift(id)) return <DateGiftArt id={id} size={size} />;
  if (isCafeGift(id)) return <CafeGiftArt id={id} size={size} />;
  const Mark = ownPropertyOf(TINTED_GIFT_DRAWINGS, id) ?? HeartGiftDrawing;
  return <Mark size={size} color={color} />;
});

/**
 * Largest size, in points, at which the ready-made images are used. Any larger, they would look blurred on a sharp
 * screen.
 */
const MAX_PICTURE_SIZE = 96;
const HEART_TONE = '#E85D4C';

/**
 * Renders a gift in its own colours. Up to `MAX_PICTURE_SIZE`, this is a ready-made image. A table may show many gifts
 * at once, some of them in flight, and a drawing can consist of some forty views, which is too much for a slow phone.
 */
export const GiftIcon = memo(({ id, size = 40 }: ArtProps) => {
  if (size > MAX_PICTURE_SIZE) return <GiftMark id={id} color={findGift(id)?.tone ?? HEART_TONE} size={size} />;
  const source = ownPropertyOf(giftPictures, id) ?? giftPictures.hearts;
  return <Image source={source} fadeDuration={0} style={{ width: size, height: size }} />;
});
