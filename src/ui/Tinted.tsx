import { Image, type ImageSourcePropType, type ImageStyle, type StyleProp } from 'react-native';

export interface TintedProps {
  /** Drawn in white; its opacity counts. */
  source: ImageSourcePropType;
  color: string;
  /** With its size. */
  style: StyleProp<ImageStyle>;
}

/** A picture that gets its colour here, stretched over its place. */
export const Tinted = ({ source, color, style }: TintedProps) => (
  <Image source={source} resizeMode="stretch" tintColor={color} style={style} />
);
