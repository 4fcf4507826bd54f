import { memo, type ReactNode, startTransition, useCallback, useEffect, useRef, useState } from 'react';
import { type AccessibilityActionEvent, useWindowDimensions } from 'react-native';
import { GestureDetector } from 'react-native-gesture-handler';
import Animated, { runOnJS, useAnimatedReaction, useSharedValue } from 'react-native-reanimated';
import { whenIdle } from '../core/whenIdle';
import { useAppSafeArea } from '../ui/insets';
import { lazyOverlay } from '../ui/lazyScreen';
import { DiscoverLoading, useDiscoverPull } from '../ui/pullToRefresh';
import { useSystemReducedMotion } from '../ui/reducedMotion';
import { TabEnd } from '../ui/TabEnd';
import type { FeedNavigation } from './HomeFeed';
import type { Refreshable } from './Wheel';

/** It stands below what a player sees first, so it comes after that. */
const HomeFeed = lazyOverlay(() => import('./HomeFeed').then((file) => file.HomeFeed));

/** A refresh that is over sooner looks as if nothing had happened. */
const SHORTEST_REFRESH_MS = 700;
/** What stands between the stage and the first card that keeps moving. */
const STILL_H = 420;

interface PlayScreenProps {
  navigation: FeedNavigation;
  /** The stage; it scrolls away with the rest. */
  header: ReactNode;
  /** 0 until it is measured. */
  headerHeight?: number;
  onHeaderHidden: (hidden: boolean) => void;
}

/** The home screen: the stage, and below it what goes on this evening. */
export const PlayScreen = memo(function PlayScreen({
  navigation,
  header,
  headerHeight = 0,
  onHeaderHidden,
}: PlayScreenProps) {
  const feed = useRef<Refreshable>(null);
  const [refreshing, refresh] = useRefresh(feed);
  const pull = useDiscoverPull(refreshing, useSystemReducedMotion(), refresh);
  const near = useHeaderReport(pull.offset, headerHeight, onHeaderHidden);
  const hasFeed = useAfterStage();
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
        <TabEnd />
      </Animated.ScrollView>
    </GestureDetector>
  );
});

const LONGEST_WAIT_MS = 1500;

/**
 * True once the stage stands and answers. On a weak phone, whose stage leaves no moment free, it can't wait for one. The
 * feed is much to draw at once, so it gives way to whatever the player does meanwhile.
 */
function useAfterStage(): boolean {
  const [isTime, setTime] = useState(false);
  useEffect(() => {
    const begin = () => void HomeFeed.fetch().then(() => startTransition(() => setTime(true)));
    const cancel = whenIdle(begin, 300);
    const timer = setTimeout(begin, LONGEST_WAIT_MS);
    return () => {
      cancel();
      clearTimeout(timer);
    };
  }, []);
  return isTime;
}

const REFRESH_ACTION = [{ name: 'refresh', label: 'Sayfayı yenile' }];

function useRefresh(feed: { current: Refreshable | null }): [refreshing: boolean, refresh: () => void] {
  const [refreshing, setRefreshing] = useState(false);
  const busy = useRef(false);
  const refresh = useCallback(async () => {
    if (busy.current) return;
    busy.current = true;
    setRefreshing(true);
    const shortest = new Promise((resolve) => setTimeout(resolve, SHORTEST_REFRESH_MS));
    await feed.current?.refresh();
    await shortest;
    busy.current = false;
    setRefreshing(false);
  }, [feed]);
  return [refreshing, refresh];
}

/** Tells when the stage leaves and comes back. Gives whether the player looks at the feed below it. */
function useHeaderReport(
  offset: { value: number },
  headerHeight: number,
  onHeaderHidden: (hidden: boolean) => void,
): boolean {
  const { top } = useAppSafeArea();
  const { height } = useWindowDimensions();
  const [near, setNear] = useState(false);
  const measured = useSharedValue(0);
  const visible = useSharedValue(0);
  useEffect(() => {
    measured.value = headerHeight;
    visible.value = height;
  }, [measured, visible, headerHeight, height]);
  useAnimatedReaction(
    () => measured.value > 0 && offset.value > Math.max(1, measured.value - top),
    (hidden, before) => {
      if (hidden !== (before ?? false)) runOnJS(onHeaderHidden)(hidden);
    },
    [top, onHeaderHidden],
  );
  useAnimatedReaction(
    () => measured.value > 0 && offset.value + visible.value > measured.value + STILL_H,
    (isNear, before) => {
      if (isNear !== (before ?? false)) runOnJS(setNear)(isNear);
    },
  );
  return near;
}
