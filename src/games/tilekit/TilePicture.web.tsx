import { Asset } from 'expo-asset';
import { type ImageSourcePropType, View, type ViewStyle } from 'react-native';
import { tilePictures } from '../../assets/tiles';

interface TilePictureProps {
  source: ImageSourcePropType;
  width: number;
  height: number;
}

const addresses = new Map<ImageSourcePropType, string>();

function addressOf(source: ImageSourcePropType): string {
  let address = addresses.get(source);
  if (address === undefined) {
    address = Asset.fromModule(source as number).uri;
    addresses.set(source, address);
  }
  return address;
}

/** A single element per tile. `Image` needs four and observes its size, and a table shows a hundred tiles. */
export const TilePicture = ({ source, width, height }: TilePictureProps) => {
  const picture = { width, height, backgroundImage: `url("${addressOf(source)}")`, backgroundSize: '100% 100%' };
  return <View style={picture as ViewStyle} />;
};

/** Keeps references to the images, because a browser may drop one that nothing refers to. */
const fetched: HTMLImageElement[] = [];

/** Loads all tile images before a table shows the first. */
export function fetchTilePictures(): void {
  if (fetched.length > 0) return;
  for (const source of tilePictures) {
    const picture = new window.Image();
    picture.src = addressOf(source);
    fetched.push(picture);
  }
}
