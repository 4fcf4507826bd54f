import { Image, type ImageSourcePropType } from 'react-native';

interface TilePictureProps {
  source: ImageSourcePropType;
  width: number;
  height: number;
}

export const TilePicture = ({ source, width, height }: TilePictureProps) => (
  <Image source={source} resizeMode="stretch" fadeDuration={0} style={{ width, height }} />
);

/** Does nothing on a phone, where the images are part of the app. */
export const fetchTilePictures = (): void => {};
