import { useState } from 'react';
import { View, type ViewProps } from 'react-native';

interface SpokenProps extends ViewProps {
  /** The player's own words, and what was there before they came, are no news. */
  isNews: boolean;
}

/** A line that a screen reader says once, as it comes. A region around the whole list would say all of it each time. */
export function Spoken({ isNews, ...view }: SpokenProps) {
  const [live] = useState<'polite' | 'none'>(isNews ? 'polite' : 'none');
  // Android folds plain views away, and nobody would hear them.
  return <View collapsable={false} accessibilityLiveRegion={live} {...view} />;
}
