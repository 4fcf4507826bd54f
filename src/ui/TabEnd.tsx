import { View } from 'react-native';
import { TAB_BAR_CONTENT_INSET } from './insets';
import { usePillRoom } from './pillRoom';

/**
 * The last row of a tab's scrolling content: free space, so that what stands above it can be pushed clear of the pill. When
 * the pill comes and goes, only this row is drawn.
 */
export const TabEnd = () => <View style={{ height: TAB_BAR_CONTENT_INSET + usePillRoom() }} />;
