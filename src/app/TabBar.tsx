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
import { countNew } from '../social/messages/chatFilter';
import { MAX_FONT_SCALE, Text } from '../ui/boxedText';
import { column, useColumnWidth } from '../ui/column';
import { labelWithCount } from '../ui/format';
import { useAppSafeArea } from '../ui/insets';
import { Pressable } from '../ui/Pressable';
import { useDecorReduced } from '../ui/reducedMotion';
import { withSpring } from '../ui/spring';
import { colors } from '../ui/theme';
import { TAB_ICONS, TabIconPlay } from './TabIcons';
import type { TabBarProps } from './TabNavigator';

const PILL_W = 60;
const PILL_H = 38;
const ROW_PAD = 4;
const ICON_SIZE = 26;
const INACTIVE = '#6B7A93';
const ACTIVE = '#D9302A';
const TRAVEL = { damping: 20, stiffness: 280, mass: 0.7 };
/**
 * Milliseconds until the navigator, and with it the screens, is notified of a new tab. Their work must not delay the
 * animation.
 */
const NAVIGATE_MS = 230;
const NAVIGATE_STILL_MS = 16;

const textOr = (value: unknown, standard: string) => (typeof value === 'string' && value ? value : standard);

export function AppTabBar({ state, descriptors, navigation, switchTo }: TabBarProps) {
  const { bottom } = useAppSafeArea();
  const unread = useAppStore(countNew);
  const { press, indicator, target } = useTabPresses({ state, navigation, switchTo });
  // Starts with an estimate. If the pill waited for the row to be measured, it would appear later than the tabs.
  const [rowWidth, setRowWidth] = useState(useColumnWidth());
  const itemWidth = (rowWidth - 2 * ROW_PAD) / state.routes.length;
  const onRowLayout = ({ nativeEvent }: LayoutChangeEvent) => setRowWidth(nativeEvent.layout.width);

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
 * Moves the pill and the scene at once, and the navigator a moment later. Of several quick presses, only the last one
 * reaches it.
 */
function useTabPresses({ state, navigation, switchTo }: Omit<TabBarProps, 'descriptors'>) {
  const reduced = useDecorReduced();
  const indicator = useSharedValue(state.index);
  const target = useSharedValue(state.index);
  const chosen = useRef(state.index);
  const aim = useRef(state.index);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const latest = useRef({ state, navigation, switchTo, reduced });
  latest.current = { state, navigation, switchTo, reduced };

  const travel = useCallback(
    (index: number) => {
      aim.current = index;
      target.value = index;
      indicator.value = latest.current.reduced ? index : withSpring(index, TRAVEL);
    },
    [indicator, target],
  );

  const press = useCallback(
    (index: number): boolean => {
      const now = latest.current;
      const route = now.state.routes[index];
      const event = now.navigation.emit({ type: 'tabPress', target: route.key, canPreventDefault: true });
      if (index === chosen.current || event.defaultPrevented) return false;
      chosen.current = index;
      // Start the pill's animation first. React renders the scenes in the same task, and the phone would start it only
      // afterwards.
      travel(index);
      now.switchTo(index);
      playUiSfx('pop', { volume: 0.1, vary: true });
      clearTimeout(timer.current);
      timer.current = setTimeout(
        () => {
          timer.current = undefined;
          // Targets the tabs, so a screen that has opened above them by now stays open.
          const { navigation: tabs, state: now } = latest.current;
          tabs.dispatch({ ...TabActions.jumpTo(route.name, route.params), target: now.key });
        },
        now.reduced ? NAVIGATE_STILL_MS : NAVIGATE_MS,
      );
      return true;
    },
    [travel],
  );

  // A layout effect runs before any tap on the new tabs. A later one would undo a tap made while they were being built.
  useLayoutEffect(() => {
    if (timer.current === undefined) chosen.current = state.index;
    if (aim.current !== state.index) travel(state.index);
  }, [state.index, travel]);

  useEffect(() => () => clearTimeout(timer.current), []);
  return { press, indicator, target };
}

interface PillProps {
  indicator: SharedValue<number>;
  target: SharedValue<number>;
  itemWidth: number;
}

/** The marker behind the current tab, which stretches while it moves. */
function Pill({ indicator, target, itemWidth }: PillProps) {
  const placed = useAnimatedStyle(() => {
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
  return <Animated.View style={[styles.pill, placed]} />;
}

interface TabItemProps {
  label: string;
  index: number;
  focused: boolean;
  indicator: SharedValue<number>;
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
  const press = useSharedValue(0);
  const pop = useSharedValue(0);
  const pressed = useRef(false);
  const Icon = TAB_ICONS[label] ?? TabIconPlay;

  const hop = useCallback(() => {
    if (reduced) return;
    pop.value = withSequence(withTiming(1, { duration: 90 }), withSpring(0, { damping: 6, stiffness: 260, mass: 0.6 }));
  }, [pop, reduced]);

  const choose = () => {
    if (!onPress(index)) return;
    pressed.current = true;
    hop();
  };

  // biome-ignore lint/correctness/useExhaustiveDependencies: hops when the tab gains focus, not when motion is allowed again
  useEffect(() => {
    if (!focused) return;
    // After a press, the icon has already hopped before the focus changes.
    if (pressed.current) pressed.current = false;
    else hop();
  }, [focused]);

  const iconMove = useAnimatedStyle(() => {
    const near = Math.max(0, 1 - Math.abs(indicator.value - index));
    return {
      transform: [
        { translateY: -4 * pop.value },
        { scale: (1 + 0.05 * near + 0.2 * pop.value) * (1 - 0.1 * press.value) },
        { rotate: `${-10 * pop.value}deg` },
      ],
    };
  });
  const labelMove = useAnimatedStyle(() => {
    const near = Math.max(0, 1 - Math.abs(indicator.value - index));
    return { transform: [{ translateY: 1.5 * (1 - near) }, { scale: 1 + 0.04 * near }] };
  });
  const grey = useAnimatedStyle(() => ({ opacity: Math.min(1, Math.abs(indicator.value - index)) }));
  const red = useAnimatedStyle(() => ({ opacity: Math.max(0, 1 - Math.abs(indicator.value - index)) }));

  return (
    <Pressable
      accessibilityRole="tab"
      accessibilityLabel={labelWithCount(label, badge)}
      aria-selected={focused}
      hitSlop={6}
      style={styles.item}
      onPressIn={() => {
        press.value = withSpring(1, { damping: 20, stiffness: 500, mass: 1 });
      }}
      onPressOut={() => {
        press.value = withSpring(0, { damping: 9, stiffness: 260, mass: 1 });
      }}
      onPress={choose}
      onLongPress={() => {
        onLongPress(index);
        // On a busy phone, a quick tap may count as a long press.
        choose();
      }}
    >
      <Animated.View style={[styles.icon, iconMove]}>
        <Animated.View style={grey}>
          <Icon color={INACTIVE} size={ICON_SIZE} />
        </Animated.View>
        <Animated.View style={[styles.over, red]}>
          <Icon color={ACTIVE} size={ICON_SIZE} active />
        </Animated.View>
        {badge > 0 ? <Badge count={badge} /> : null}
      </Animated.View>
      <Animated.View style={[styles.label, labelMove]}>
        <Animated.Text
          maxFontSizeMultiplier={MAX_FONT_SCALE}
          numberOfLines={1}
          style={[styles.labelText, { color: INACTIVE }, grey]}
        >
          {label}
        </Animated.Text>
        <Animated.Text
          maxFontSizeMultiplier={MAX_FONT_SCALE}
          numberOfLines={1}
          aria-hidden
          style={[styles.labelText, styles.over, { color: ACTIVE }, red]}
        >
          {label}
        </Animated.Text>
      </Animated.View>
    </Pressable>
  );
});

export function Badge({ count }: { count: number }) {
  const reduced = useDecorReduced();
  const hop = useSharedValue(0);
  // biome-ignore lint/correctness/useExhaustiveDependencies: hops with each new count
  useEffect(() => {
    if (reduced) return;
    hop.value = withSequence(withTiming(1, { duration: 90 }), withSpring(0, { damping: 5, stiffness: 260, mass: 1 }));
  }, [count, reduced, hop]);
  const hopping = useAnimatedStyle(() => ({ transform: [{ scale: 1 + 0.45 * hop.value }] }));

  return (
    <Animated.View style={[styles.badge, hopping]}>
      <Text style={styles.badgeText}>{count > 99 ? '99+' : String(count)}</Text>
    </Animated.View>
  );
}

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
