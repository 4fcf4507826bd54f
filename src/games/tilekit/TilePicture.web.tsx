import { Asset } from 'expo-asset';
import { type ImageSourcePropType, View, type ViewStyle } from 'react-native';
import { tilePictures } from '../../assets/tiles';

interface TilePictureProps {
  source: ImageSourcePropType;
  width: number;
  height: number;
}

const urls = new Map<ImageSourcePropType, string>();

function urlOf(source: ImageSourcePropType): string {
  let url = urls.get(source);
  if (url === undefined) {
    url = Asset.fromModule(source as number).uri;
    urls.set(source, url);
  }
  return url;
}

/** Draws a tile with a single element. `Image` needs three and observes its size, and a table can show many tiles. */
export const TilePicture = ({ source, width, height }: TilePictureProps) => {
  const style = { width, height, backgroundImage: `url("${urlOf(source)}")`, backgroundSize: '100% 100%' };
  return <View style={style as ViewStyle} />;
};

/** Keeps references to the images, because a browser may drop one that nothing refers to. */
const fetchedImages: HTMLImageElement[] = [];

/** Starts loading all tile images, so that a table can show them at once. */
export function fetchTilePictures(): void {
  if (fetchedImages.length > 0) return;
  for (const source of tilePictures) {
    const picture = new window.Image();
    picture.src = urlOf(source);
    fetchedImages.push(picture);
  }
}
