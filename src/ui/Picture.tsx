import { Image, type ImageSourcePropType, type ImageStyle, type StyleProp } from 'react-native';

export interface PictureProps {
  source: ImageSourcePropType;
  /** Gives the picture its size. */
  style: StyleProp<ImageStyle>;
  /** Shows all of the picture; otherwise it fills its place and loses what reaches over. */
  whole?: boolean;
}

/** A picture in a list row, where a browser needs something lighter than an `Image`. */
export const Picture = ({ source, style, whole = false }: PictureProps) => (
  <Image source={source} resizeMode={whole ? 'contain' : 'cover'} resizeMethod="resize" style={style} />
);

/** Fetches pictures that will be needed soon. On a phone they are part of the app. */
export const fetchPictures = (_sources: readonly ImageSourcePropType[]): void => {};
