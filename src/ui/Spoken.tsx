import { useEffect, useState } from 'react';
import { View, type ViewProps } from 'react-native';

interface SpokenProps extends ViewProps {
  /** The player's own words, and what was there before they came, are no news. */
  isNews: boolean;
}

/** A screen reader has noticed it by then. */
const NOTICED_MS = 2000;

/** A line that a screen reader says once, as it comes. A region around the whole list would say all of it each time. */
export function Spoken({ isNews, ...view }: SpokenProps) {
  const [live, setLive] = useState<'polite' | 'none'>(isNews ? 'polite' : 'none');
  // A turned phone lays it out anew, and a browser copies what fades out: neither is news.
  useEffect(() => {
    if (live === 'none') return;
    const timer = setTimeout(setLive, NOTICED_MS, 'none');
    return () => clearTimeout(timer);
  }, [live]);
  // Android folds plain views away, and nobody would hear them.
  return <View collapsable={false} accessibilityLiveRegion={live} {...view} />;
}
