import { Image, type ImageSourcePropType, type ImageStyle, type StyleProp } from 'react-native';

export interface TintedImageProps {
  /** A white image. Only its opacity matters. */
  source: ImageSourcePropType;
  color: string;
  /** Must set the size. */
  style: StyleProp<ImageStyle>;
}

/** An image in the given colour, stretched to fill its frame. */
export const TintedImage = ({ source, color, style }: TintedImageProps) => (
  <Image source={source} resizeMode="stretch" tintColor={color} style={style} />
);
