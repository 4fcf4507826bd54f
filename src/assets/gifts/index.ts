import type { ImageSourcePropType } from 'react-native';

// Written by scripts/art/make.ts: the bundler finds a file only by its literal name.

/** By gift id. */
export const giftPictures: Record<string, ImageSourcePropType> = {
  tea: require('./tea.webp'),
  coffee: require('./coffee.webp'),
  hearts: require('./hearts.webp'),
  tile: require('./tile.webp'),
  rose: require('./rose.webp'),
  star: require('./star.webp'),
  trophy: require('./trophy.webp'),
  crown: require('./crown.webp'),
  diamond: require('./diamond.webp'),
  chocolate: require('./chocolate.webp'),
  letter: require('./letter.webp'),
  bouquet: require('./bouquet.webp'),
  balloons: require('./balloons.webp'),
  perfume: require('./perfume.webp'),
  champagne: require('./champagne.webp'),
  ring: require('./ring.webp'),
  fireworks: require('./fireworks.webp'),
  car: require('./car.webp'),
  yacht: require('./yacht.webp'),
};
