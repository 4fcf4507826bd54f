import { Image, type ImageSourcePropType, type ImageStyle, type StyleProp } from 'react-native';

export interface PictureProps {
  source: ImageSourcePropType;
  /** Must set the size. */
  style: StyleProp<ImageStyle>;
  /** Shows the whole picture. Otherwise it fills its frame, and what doesn't fit is cropped. */
  whole?: boolean;
}

/** A picture for lists and other places where a browser needs something lighter than an `Image`. */
export const Picture = ({ source, style, whole = false }: PictureProps) => (
  <Image source={source} resizeMode={whole ? 'contain' : 'cover'} resizeMethod="resize" style={style} />
);

/** Preloads pictures that will be needed soon. Android has nothing to do, since they are part of the app. */
export const fetchPictures = (_sources: readonly ImageSourcePropType[]): void => {};
