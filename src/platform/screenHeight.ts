import { Dimensions } from 'react-native';

/** The height that the launch screen was centred on: the whole display, bars included. */
export const screenHeight = (): number => Dimensions.get('screen').height;
