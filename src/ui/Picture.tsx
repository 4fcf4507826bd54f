import { Image, type ImageSourcePropType, type ImageStyle, type StyleProp } from 'react-native';

export interface PictureProps {
  source: ImageSourcePropType;
  /** With its size. */
  style: StyleProp<ImageStyle>;
  /** Shows the whole picture; otherwise it fills its place. */
  whole?: boolean;
}

/** A picture in a list row, where a browser needs something lighter than an `Image`. */
export const Picture = ({ source, style, whole = false }: PictureProps) => (
  <Image source={source} resizeMode={whole ? 'contain' : 'cover'} resizeMethod="resize" style={style} />
);

/** Brings pictures that will be needed soon. A phone has them all. */
export const fetchPictures = (_sources: readonly ImageSourcePropType[]): void => {};
