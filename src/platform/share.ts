import { Share } from 'react-native';

/** Opens the system's share dialog for a text. Resolves whether or not the player shares it. */
export const shareText = (title: string, message: string): Promise<void> =>
  Share.share({ title, message }, { dialogTitle: title }).then(
    () => undefined,
    () => undefined,
  );
