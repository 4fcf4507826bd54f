import { Dimensions } from 'react-native';

/** Returns the height that the splash screen was centred on: the whole display, including system bars. */
export const getScreenHeight = (): number => Dimensions.get('screen').height;
