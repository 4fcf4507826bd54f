import { memo, type ReactNode, startTransition, useCallback, useEffect, useRef, useState } from 'react';
import { type AccessibilityActionEvent, useWindowDimensions } from 'react-native';
import { GestureDetector } from 'react-native-gesture-handler';
import Animated, { useAnimatedReaction, useSharedValue } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { whenIdle } from '../core/whenIdle';
import { useAppSafeArea } from '../ui/insets';
import { lazyOverlay } from '../ui/lazyScreen';
import { DiscoverLoading, useDiscoverPull } from '../ui/pullToRefresh';
import { useSystemReducedMotion } from '../ui/reducedMotion';
import { TabBottomSpacer } from '../ui/TabBottomSpacer';
import type { FeedNavigation } from './HomeFeed';
import type { RefreshHandle } from './Wheel';

/** Loaded after the stage, which the player sees first. */
const HomeFeed = lazyOverlay(() => import('./HomeFeed').then((file) => file.HomeFeed));

/** Minimum duration of a refresh. A shorter one would look as if nothing had happened. */
const MIN_REFRESH_MS = 700;
/** The feed's continuous animations run only while the screen reaches further than this below the stage. */
const STATIC_FEED_HEIGHT = 420;

interface PlayScreenProps {
  navigation: FeedNavigation;
  /** The stage. It scrolls with the feed. */
  header: ReactNode;
  /** 0 until measured. */
  headerHeight?: number;
  onHeaderHidden: (hidden: boolean) => void;
}

/** The home screen: the stage with the feed below it. */
export const PlayScreen = memo(function PlayScreen({
  navigation,
  header,
  headerHeight = 0,
  onHeaderHidden,
}: PlayScreenProps) {
  const feed = useRef<RefreshHandle>(null);
  const [refreshing, refresh] = useRefresh(feed);
  const pull = useDiscoverPull(refreshing, useSystemReducedMotion(), refresh);
  const near = useHeaderReport(pull.offset, headerHeight, onHeaderHidden);
  const hasFeed = useIsFeedReady();
  return (
    <GestureDetector gesture={pull.gesture}>
      <Animated.ScrollView
        ref={pull.list}
        bounces={false}
        overScrollMode="never"
        showsVerticalScrollIndicator={false}
        scrollEventThrottle={16}
        onScroll={pull.onScroll}
        accessibilityActions={REFRESH_ACTION}
        onAccessibilityAction={({ nativeEvent }: AccessibilityActionEvent) => {
          if (nativeEvent.actionName === 'refresh') refresh();
        }}
      >
        <DiscoverLoading
          loading={refreshing}
          pullValue={pull.distance}
          touchX={pull.touchX}
          busyText="Ana sayfa yenileniyor…"
        />
        {header}
        {hasFeed ? <HomeFeed ref={feed} navigation={navigation} near={near} /> : null}
        <TabBottomSpacer />
      </Animated.ScrollView>
    </GestureDetector>
  );
});

const MAX_WAIT_MS = 1500;

/**
 * Returns whether the feed has loaded and may mount. Loading starts once the app is idle after rendering the stage, or
 * after `MAX_WAIT_MS`, because a weak phone may never be idle. The feed takes long to render, so it mounts in a
 * transition, which input can interrupt.
 */
function useIsFeedReady(): boolean {
  const [isReady, setReady] = useState(false);
  useEffect(() => {
    const mountFeed = () => void HomeFeed.fetch().then(() => startTransition(() => setReady(true)));
    const cancel = whenIdle(mountFeed, 300);
    const timer = setTimeout(mountFeed, MAX_WAIT_MS);
    return () => {
      cancel();
      clearTimeout(timer);
    };
  }, []);
  return isReady;
}

const REFRESH_ACTION = [{ name: 'refresh', label: 'Sayfayı yenile' }];

function useRefresh(feed: { current: RefreshHandle | null }): [refreshing: boolean, refresh: () => void] {
  const [refreshing, setRefreshing] = useState(false);
  const isBusy = useRef(false);
  const refresh = useCallback(async () => {
    if (isBusy.current) return;
    isBusy.current = true;
    setRefreshing(true);
    const minWait = new Promise((resolve) => setTimeout(resolve, MIN_REFRESH_MS));
    await feed.current?.refresh();
    await minWait;
    isBusy.current = false;
    setRefreshing(false);
  }, [feed]);
  return [refreshing, refresh];
}

/**
 * Reports when the stage scrolls out of view or back. Returns whether the screen reaches down to the animated part of
 * the feed.
 */
function useHeaderReport(
  offset: { value: number },
  headerHeight: number,
  onHeaderHidden: (hidden: boolean) => void,
): boolean {
  const { top } = useAppSafeArea();
  const { height } = useWindowDimensions();
  const [near, setNear] = useState(false);
  const stageHeight = useSharedValue(0);
  const windowHeight = useSharedValue(0);
  useEffect(() => {
    stageHeight.value = headerHeight;
    windowHeight.value = height;
  }, [stageHeight, windowHeight, headerHeight, height]);
  useAnimatedReaction(
    () => stageHeight.value > 0 && offset.value > Math.max(1, stageHeight.value - top),
    (hidden, previous) => {
      if (hidden !== (previous ?? false)) scheduleOnRN(onHeaderHidden, hidden);
    },
    [top, onHeaderHidden],
  );
  useAnimatedReaction(
    () => stageHeight.value > 0 && offset.value + windowHeight.value > stageHeight.value + STATIC_FEED_HEIGHT,
    (isNear, previous) => {
      if (isNear !== (previous ?? false)) scheduleOnRN(setNear, isNear);
    },
  );
  return near;
}
