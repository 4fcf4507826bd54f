import { View } from 'react-native';
import { TAB_BAR_CONTENT_INSET } from './insets';
import { useGamePillInset } from './pillInset';

/**
 * Empty space at the end of a tab's scrolling content. It lets the player scroll the last row out from under the pill
 * that leads back to the table. It is a component of its own, so the content doesn't have to re-render when the pill
 * appears or disappears.
 */
export const TabBottomSpacer = () => <View style={{ height: TAB_BAR_CONTENT_INSET + useGamePillInset() }} />;
