/*
 * Draws the tab bar with a pill that slides behind the current tab, and turns presses into tab
 * changes. `useTabPresses` joins the two directions: a press moves the pill and the scene first
 * and the navigator's state later, while a change that begins in the navigator comes back through
 * `state.index` and moves the pill. The pill and the tab items all compute their look from one
 * shared `indicator`, so they stay in step during the slide without React rendering them.
 */
import { TabActions } from '@react-navigation/native';
import { memo, useCallback, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { type LayoutChangeEvent, StyleSheet, View } from 'react-native';
import Animated, {
  interpolate,
  type SharedValue,
  useAnimatedStyle,
  useSharedValue,
  withSequence,
  withTiming,
} from 'react-native-reanimated';
import { playUiSfx } from '../core/sounds';
import { useAppStore } from '../core/store';
import { countUnread } from '../social/messages/chatFilter';
import { MAX_BOXED_TEXT_FONT_SCALE, Text } from '../ui/boxedText';
import { column, useColumnWidth } from '../ui/column';
import { labelWithNewCount } from '../ui/format';
import { useAppSafeArea } from '../ui/insets';
import { Pressable } from '../ui/Pressable';
import { useDecorReduced } from '../ui/reducedMotion';
import { withSpring } from '../ui/spring';
import { colors } from '../ui/theme';
import { TAB_ICONS, TabIconPlay } from './TabIcons';
import type { TabBarProps } from './TabNavigator';

const PILL_W = 60;
const PILL_H = 38;
/**
 * Used three times, and the three must agree: as the row's padding, in the width of an item and in
 * the position of the pill.
 */
const ROW_PAD = 4;
const ICON_SIZE = 26;
const INACTIVE = '#6B7A93';
const ACTIVE = '#D9302A';
const PILL_SPRING = { damping: 20, stiffness: 280, mass: 0.7 };
/**
 * Milliseconds until the navigator learns of a new tab. It then notifies the screens, whose work must not delay the
 * animation.
 */
const NAVIGATION_DELAY_MS = 230;
/**
 * With reduced decor there is no pill animation to protect, so about one frame at 60 Hz is enough.
 */
const REDUCED_NAVIGATION_DELAY_MS = 16;

/**
 * Falls back for an empty string and for a value that isn't a string, such as a function that
 * renders a label.
 */
const textOr = (value: unknown, standard: string) => (typeof value === 'string' && value ? value : standard);

export function AppTabBar({ state, descriptors, navigation, switchTo }: TabBarProps) {
  const { bottom } = useAppSafeArea();
  const unread = useAppStore(countUnread);
  const { press, indicator, target } = useTabPresses({ state, navigation, switchTo });
  // Starts with an estimate. If the pill waited for the row to be measured, it would appear later than the tabs.
  const [rowWidth, setRowWidth] = useState(useColumnWidth());
  // A row of 360 with five tabs gives (360 - 8) / 5 = 70.4.
  const itemWidth = (rowWidth - 2 * ROW_PAD) / state.routes.length;
  const onRowLayout = ({ nativeEvent }: LayoutChangeEvent) => setRowWidth(nativeEvent.layout.width);

  // Only announces the long press. The tab change that follows it comes from `TabItem`, through
  // `press`.
  const longPress = useCallback(
    (index: number) => navigation.emit({ type: 'tabLongPress', target: state.routes[index].key }),
    [navigation, state.routes],
  );
  return (
    <View style={[styles.bar, { paddingBottom: Math.max(bottom, 8) }]}>
      <View accessibilityRole="tablist" style={styles.row} onLayout={onRowLayout}>
        <Pill indicator={indicator} target={target} itemWidth={itemWidth} />
        {state.routes.map((route, index) => {
          const { tabBarLabel, title } = descriptors[route.key].options;
          return (
            <TabItem
              key={route.key}
              label={textOr(tabBarLabel, textOr(title, route.name))}
              index={index}
              focused={index === state.index}
              indicator={indicator}
              badge={route.name === 'Mesajlar' ? unread : 0}
              onPress={press}
              onLongPress={longPress}
            />
          );
        })}
      </View>
    </View>
  );
}

/**
 * Starts to move the pill and to switch the scene at once, and tells the navigator a moment later. If the player
 * presses several tabs quickly, the navigator switches only to the last one.
 */
function useTabPresses({ state, navigation, switchTo }: Omit<TabBarProps, 'descriptors'>) {
  const reduced = useDecorReduced();
  // The pill's present position, counted in tabs: 1.5 is halfway between the second and the third.
  // `target` is the tab it is heading for, and the distance between the two gives the stretch.
  const indicator = useSharedValue(state.index);
  const target = useSharedValue(state.index);
  // The tab chosen last. After a press it is ahead of `state.index` until the navigator has been
  // told, which is how a second press on the same tab is recognised in the meantime.
  const selectedIndex = useRef(state.index);
  // Holds the same number as `target`, for the layout effect, which runs on the JavaScript thread,
  // where reading a shared value may mean waiting for the UI thread.
  const targetIndex = useRef(state.index);
  // Undefined means that no press is waiting to be passed to the navigator. The layout effect
  // relies on this.
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  // Renewed at each render, so that `press` and its timer see current values while `press` itself
  // stays the same function. A new `press` at each render would defeat the `memo` of the tab
  // items.
  const latest = useRef({ state, navigation, switchTo, reduced });
  latest.current = { state, navigation, switchTo, reduced };

  // With reduced decor, `indicator` takes the new index at once, so it equals `target` and the
  // pill neither slides nor stretches.
  const movePill = useCallback(
    (index: number) => {
      targetIndex.current = index;
      target.value = index;
      indicator.value = latest.current.reduced ? index : withSpring(index, PILL_SPRING);
    },
    [indicator, target],
  );

  const press = useCallback(
    (index: number): boolean => {
      const now = latest.current;
      const route = now.state.routes[index];
      // Emitted before the check for the current tab, so that listeners also hear of a press on
      // the tab that is already open. A listener can stop the change by preventing the default.
      const event = now.navigation.emit({ type: 'tabPress', target: route.key, canPreventDefault: true });
      if (index === selectedIndex.current || event.defaultPrevented) return false;
      selectedIndex.current = index;
      // Start the pill's animation before React renders the scenes, which it does in the same task. Otherwise the phone
      // would start the animation only afterwards.
      movePill(index);
      now.switchTo(index);
      playUiSfx('pop', { volume: 0.1, vary: true });
      // If tabs are pressed at 0 and at 60 ms, the first timer is dropped here and the navigator
      // hears of the second tab alone, at 290 ms.
      clearTimeout(timer.current);
      timer.current = setTimeout(
        () => {
          // Cleared before the dispatch, because the state change it causes runs the layout
          // effect, which takes over the navigator's index only if no press is waiting.
          timer.current = undefined;
          // Unlike `navigate`, `jumpTo` doesn't close a screen that has opened above the tabs by now.
          const { navigation: tabs, state: now } = latest.current;
          // The key addresses the action to this tab navigator, whichever navigator has the focus
          // by now.
          tabs.dispatch({ ...TabActions.jumpTo(route.name, route.params), target: now.key });
        },
        now.reduced ? REDUCED_NAVIGATION_DELAY_MS : NAVIGATION_DELAY_MS,
      );
      return true;
    },
    [movePill],
  );

  // Moves the pill to a tab that was opened from outside the tab bar. This is a layout effect, because a normal one
  // might run after the player has tapped another tab, and move the pill back.
  useLayoutEffect(() => {
    // While a press is waiting, the player's choice stands and isn't replaced by the navigator's
    // older one.
    if (timer.current === undefined) selectedIndex.current = state.index;
    // After a press, the pill is already on its way to this tab by the time the navigator reports
    // it, and its animation must not start again.
    if (targetIndex.current !== state.index) movePill(state.index);
  }, [state.index, movePill]);

  // A timer that outlived the bar, for example when a gate replaces the app, would dispatch to a
  // navigator that is gone.
  useEffect(() => () => clearTimeout(timer.current), []);
  return { press, indicator, target };
}

interface PillProps {
  indicator: SharedValue<number>;
  target: SharedValue<number>;
  itemWidth: number;
}

/** The marker behind the current tab. It stretches while it moves. */
function Pill({ indicator, target, itemWidth }: PillProps) {
  // Moves the pill's centre to the middle of the tab. With items 70.4 wide, the first tab gives 4
  // + 35.2 - 30 = 9.2. The shift stands before the scaling, so the stretch doesn't enlarge it. As
  // long as the items have no width, the pill stays invisible.
  const pillStyle = useAnimatedStyle(() => {
    // One tab away from the target, 1.3 is capped at 1.1, so the pill is 2.1 times as wide and has
    // 0.78 of its height. Half a tab away the factor is 1.65, and at the target it is 1.
    const stretch = 1 + Math.min(1.1, 1.3 * Math.abs(indicator.value - target.value));
    return {
      opacity: itemWidth > 0 ? 1 : 0,
      transform: [
        { translateX: ROW_PAD + itemWidth * (indicator.value + 0.5) - PILL_W / 2 },
        { scaleX: stretch },
        { scaleY: interpolate(stretch, [1, 2.1], [1, 0.78]) },
      ],
    };
  });
  return <Animated.View style={[styles.pill, pillStyle]} />;
}

interface TabItemProps {
  label: string;
  index: number;
  focused: boolean;
  indicator: SharedValue<number>;
  /**
   * Zero hides the badge.
   */
  badge: number;
  /** Returns whether the press changed the tab. */
  onPress: (index: number) => boolean;
  onLongPress: (index: number) => void;
}

export const TabItem = memo(function TabItem({
  label,
  index,
  focused,
  indicator,
  badge,
  onPress,
  onLongPress,
}: TabItemProps) {
  const reduced = useDecorReduced();
  // Is 1 while the finger is down and 0 at rest. `hopProgress` is likewise 1 at the top of the
  // hop.
  const pressDepth = useSharedValue(0);
  const hopProgress = useSharedValue(0);
  const wasPressed = useRef(false);
  // Looked up by the visible label and not by the route name, so a changed label also needs an
  // entry in `TAB_ICONS`. An unknown label gets the play icon.
  const Icon = TAB_ICONS[label] ?? TabIconPlay;

  const hop = useCallback(() => {
    if (reduced) return;
    hopProgress.value = withSequence(
      withTiming(1, { duration: 90 }),
      withSpring(0, { damping: 6, stiffness: 260, mass: 0.6 }),
    );
  }, [hopProgress, reduced]);

  // A press that doesn't change the tab causes no hop. Otherwise the icon hops right away, and
  // `wasPressed` tells the effect below, which runs only when the navigator reports the new focus.
  const selectTab = () => {
    if (!onPress(index)) return;
    wasPressed.current = true;
    hop();
  };

  // biome-ignore lint/correctness/useExhaustiveDependencies: runs only when the tab gains focus
  useEffect(() => {
    // This effect also runs at mounting, so the tab that is focused at the start hops once.
    if (!focused) return;
    // If the player has pressed this tab, its icon has already hopped.
    if (wasPressed.current) wasPressed.current = false;
    else hop();
  }, [focused]);

  const iconStyle = useAnimatedStyle(() => {
    // Is 1 with the pill on this tab and 0 from one tab away. The icon's scale is then 1.05 at
    // rest, 1.05 * 0.9 = 0.945 under the finger, and 1.25 at the top of a hop.
    const closeness = Math.max(0, 1 - Math.abs(indicator.value - index));
    return {
      transform: [
        { translateY: -4 * hopProgress.value },
        { scale: (1 + 0.05 * closeness + 0.2 * hopProgress.value) * (1 - 0.1 * pressDepth.value) },
        { rotate: `${-10 * hopProgress.value}deg` },
      ],
    };
  });
  const labelStyle = useAnimatedStyle(() => {
    const closeness = Math.max(0, 1 - Math.abs(indicator.value - index));
    return { transform: [{ translateY: 1.5 * (1 - closeness) }, { scale: 1 + 0.04 * closeness }] };
  });
  // Fades between the grey and the red version, which are both mounted. With the pill a quarter of
  // a tab away, grey has an opacity of 0.25 and red 0.75.
  const inactiveStyle = useAnimatedStyle(() => ({ opacity: Math.min(1, Math.abs(indicator.value - index)) }));
  const activeStyle = useAnimatedStyle(() => ({ opacity: Math.max(0, 1 - Math.abs(indicator.value - index)) }));

  return (
    <Pressable
      accessibilityRole="tab"
      accessibilityLabel={labelWithNewCount(label, badge)}
      aria-selected={focused}
      hitSlop={6}
      style={styles.item}
      onPressIn={() => {
        pressDepth.value = withSpring(1, { damping: 20, stiffness: 500, mass: 1 });
      }}
      onPressOut={() => {
        pressDepth.value = withSpring(0, { damping: 9, stiffness: 260, mass: 1 });
      }}
      onPress={selectTab}
      onLongPress={() => {
        onLongPress(index);
        // On a busy phone, a quick tap may count as a long press.
        selectTab();
      }}
    >
      <Animated.View style={[styles.icon, iconStyle]}>
        <Animated.View style={inactiveStyle}>
          <Icon color={INACTIVE} size={ICON_SIZE} />
        </Animated.View>
        <Animated.View style={[styles.over, activeStyle]}>
          <Icon color={ACTIVE} size={ICON_SIZE} active />
        </Animated.View>
        {badge > 0 ? <Badge count={badge} /> : null}
      </Animated.View>
      <Animated.View style={[styles.label, labelStyle]}>
        <Animated.Text
          maxFontSizeMultiplier={MAX_BOXED_TEXT_FONT_SCALE}
          numberOfLines={1}
          style={[styles.labelText, { color: INACTIVE }, inactiveStyle]}
        >
          {label}
        </Animated.Text>
        <Animated.Text
          maxFontSizeMultiplier={MAX_BOXED_TEXT_FONT_SCALE}
          numberOfLines={1}
          aria-hidden
          style={[styles.labelText, styles.over, { color: ACTIVE }, activeStyle]}
        >
          {label}
        </Animated.Text>
      </Animated.View>
    </Pressable>
  );
});

/**
 * Tab items mount the badge only for counts above zero, so the first unread message makes it hop
 * as well. A count of 99 is shown in full, 100 as "99+".
 */
export function Badge({ count }: { count: number }) {
  const reduced = useDecorReduced();
  const hopProgress = useSharedValue(0);
  // biome-ignore lint/correctness/useExhaustiveDependencies: hops with each new count
  useEffect(() => {
    if (reduced) return;
    hopProgress.value = withSequence(
      withTiming(1, { duration: 90 }),
      withSpring(0, { damping: 5, stiffness: 260, mass: 1 }),
    );
  }, [count, reduced, hopProgress]);
  const badgeStyle = useAnimatedStyle(() => ({ transform: [{ scale: 1 + 0.45 * hopProgress.value }] }));

  return (
    <Animated.View style={[styles.badge, badgeStyle]}>
      <Text style={styles.badgeText}>{count > 99 ? '99+' : String(count)}</Text>
    </Animated.View>
  );
}

/**
 * `over` sets no offsets, so the parent's alignment puts the red version exactly over the grey
 * one. The pill starts at the row's left edge because its shift already includes the padding, and
 * it takes no touches.
 */
const styles = StyleSheet.create({
  bar: {
    backgroundColor: colors.surface,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: 'rgba(27, 42, 74, 0.14)',
    paddingTop: 6,
  },
  row: { ...column, flexDirection: 'row', paddingHorizontal: ROW_PAD },
  pill: {
    position: 'absolute',
    top: 0,
    left: 0,
    width: PILL_W,
    height: PILL_H,
    borderRadius: PILL_H / 2,
    backgroundColor: colors.primarySoft,
    pointerEvents: 'none',
  },
  item: { flex: 1, alignItems: 'center' },
  icon: { width: PILL_W, height: PILL_H, alignItems: 'center', justifyContent: 'center' },
  over: { position: 'absolute' },
  label: { marginTop: 2, alignSelf: 'stretch', alignItems: 'center' },
  labelText: { fontSize: 10, lineHeight: 14, fontWeight: '700', letterSpacing: 0.1 },
  badge: {
    position: 'absolute',
    top: 0,
    right: 6,
    minWidth: 17,
    height: 17,
    paddingHorizontal: 3,
    borderRadius: 9,
    borderWidth: 2,
    borderColor: '#FFFFFF',
    backgroundColor: '#FF4A47',
    alignItems: 'center',
    justifyContent: 'center',
  },
  badgeText: { color: '#FFFFFF', fontSize: 9, lineHeight: 12, fontWeight: '700' },
});
