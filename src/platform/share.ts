import { Share } from 'react-native';

/** Offers a text to the phone's other apps. Whether it goes out is the player's affair. */
export const shareText = (title: string, message: string): Promise<void> =>
  Share.share({ title, message }, { dialogTitle: title }).then(
    () => undefined,
    () => undefined,
  );
