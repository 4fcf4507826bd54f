import { Image, type ImageSourcePropType } from 'react-native';

interface TilePictureProps {
  source: ImageSourcePropType;
  width: number;
  height: number;
}

export const TilePicture = ({ source, width, height }: TilePictureProps) => (
  <Image source={source} resizeMode="stretch" fadeDuration={0} style={{ width, height }} />
);

/** A phone has them in the app already. */
export const fetchTilePictures = (): void => {};
