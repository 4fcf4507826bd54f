/*
 * Shows a game's how-to in three tabs: steps with a scene, rules, and points. The screen holds the
 * chosen tab and step and hands the step to the progress bar, the scene card and the text, so
 * these move together. The bar at the bottom leads through the steps and then offers the play
 * button, whose presses pass through a short time guard. On a low screen the scene gives up height
 * first; text that still does not fit scrolls under a fading edge.
 */
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { type GameKey, isNewGame } from '../core/catalog';
import { StageButton } from '../home/StageButton';
import { useAppSafeArea } from '../ui/insets';
import { Canvas, centredColumn, SCENE_H, useCanvas } from './frame/Canvas';
import { BackIcon, NextIcon, PlayIcon } from './frame/icons';
import { QuickPlayButton, useIsGamePlayable, useQuickPlay } from './frame/QuickPlayButton';
import { SceneCard } from './frame/SceneCard';
import { PointsTab, ProgressBar, RulesTab, StepText } from './frame/tabs';
import type { HowToData } from './guide';
import { bg } from './kit/sceneStyles';

/**
 * `as const` keeps the keys as literal types, from which `TabKey` is made. The list draws only the
 * tab buttons: a new key also needs its own branch in the body of `HowToScreen`, or its tab opens
 * empty.
 */
const TABS = [
  { key: 'adim', label: 'Adım adım' },
  { key: 'kural', label: 'Kurallar' },
  { key: 'puan', label: 'Puanlar' },
] as const;
type TabKey = (typeof TABS)[number]['key'];

export interface HowToNavigationProp {
  canGoBack(): boolean;
  goBack(): void;
  navigate(route: 'Main'): void;
}

interface HowToScreenProps {
  navigation: HowToNavigationProp;
  gameKey: GameKey;
  game: HowToData;
}

/**
 * This height and `TABS_H` are used by both `styles` and `sceneScale`, so the space drawn and the
 * space reserved stay equal.
 */
const HEADER_H = 56;
const TABS_H = 44;
/**
 * Padding of 12 plus a button of 56. The bottom inset is not included, because `sceneScale` adds
 * it separately.
 */
const BAR_H = 68;
/** Height to leave for the text below the scene. */
const TEXT_H = 166;

/** Returns the scale of the scene. It shrinks on a short screen to leave space for a step's text. */
export function sceneScale(height: number, top: number, bottom: number): number {
  // The loose numbers include margins from `styles`: 8 above the tabs, 12 above the body, 12 above
  // the card and 16 above the text. The fixed parts add up to 220, so a `top` and `bottom` of 24
  // each give 268. A margin changed there must be changed here too.
  const chrome = top + HEADER_H + 8 + TABS_H + 12 + 4 + 12 + 16 + BAR_H + bottom;
  // With a `chrome` of 268, the scene gets what is left above 434 units. It never grows beyond
  // full size. At 0.66 it stops shrinking, and from there on the text gets less than `TEXT_H` and
  // has to scroll.
  return Math.min(1, Math.max(0.66, (height - chrome - TEXT_H) / SCENE_H));
}

/** Explains how a game is played: its steps, rules and points. */
export function HowToScreen({ navigation, gameKey, game }: HowToScreenProps) {
  const { s, h } = useCanvas();
  const insets = useAppSafeArea();
  // Dividing by `s` turns an inset into canvas units. An inset of 44 at a scale of 1.1 becomes 40,
  // so `top` is 48; with no inset the minimum of 16 applies and `top` is 24.
  const top = Math.max(insets.top / s, 16) + 8;
  const bottom = Math.max(insets.bottom / s, 12) + 12;
  const [tab, setTab] = useState<TabKey>('adim');
  // Kept here and not inside the steps tab, so a player who looks at the rules comes back to the
  // same step.
  const [index, setIndex] = useState(0);
  const last = game.steps.length - 1;

  const hasNext = tab === 'adim' && index < last;
  const unlessHasty = useHasteGuard(index === last);

  // If there is no earlier screen to return to, the player lands on the main screen instead of
  // being stuck here.
  const back = () => (navigation.canGoBack() ? navigation.goBack() : navigation.navigate('Main'));
  const playable = useIsGamePlayable(gameKey);
  const { busy, play } = useQuickPlay(gameKey);
  const isNew = isNewGame(gameKey);
  // `isNew` chooses the label and the action together: a new game starts quick play, any other
  // game goes back, as the label says. Change them only as a pair.
  const playControl = (
    <QuickPlayButton
      name={game.name}
      playable={playable}
      busy={busy}
      label={isNew ? undefined : 'Hemen Oyna, oyuna dön'}
      onPlay={unlessHasty(isNew ? play : back)}
      before={<PlayIcon />}
      style={styles.play}
    />
  );

  // The `key` on `ScrollingText` mounts it afresh for each step. Without it, a step would open at
  // the scroll offset where the previous one was left, with that step's measurements. Both step
  // buttons also clamp the index, so it stays between 0 and `last`.
  return (
    <View style={styles.screen}>
      <Canvas style={{ paddingTop: top }}>
        <Header game={game} onBack={back} />
        <View accessibilityRole="tablist" style={styles.tabs}>
          {TABS.map(({ key: tabKey, label }) => (
            <StageButton
              key={tabKey}
              accessibilityRole="tab"
              aria-selected={tab === tabKey}
              heldScale={1}
              onPress={() => setTab(tabKey)}
              style={[styles.tab, tab === tabKey && styles.selected]}
            >
              <Text maxFontSizeMultiplier={1.2} style={[styles.tabText, tab === tabKey && styles.selectedText]}>
                {label}
              </Text>
            </StageButton>
          ))}
        </View>
        <View style={styles.body}>
          {tab === 'adim' ? (
            <>
              <ProgressBar count={game.steps.length} index={index} color={game.theme.accent} />
              <View style={styles.card}>
                <SceneCard game={game} index={index} onChange={setIndex} scale={sceneScale(h, top, bottom)} />
              </View>
              <ScrollingText key={index}>
                <StepText game={game} index={index} />
              </ScrollingText>
            </>
          ) : null}
          {tab === 'kural' ? <RulesTab game={game} bottomPad={20} /> : null}
          {tab === 'puan' ? <PointsTab game={game} bottomPad={20} /> : null}
        </View>
        <View style={[styles.bar, { paddingBottom: bottom }]}>
          <View style={styles.buttons}>
            {tab === 'adim' ? (
              <StageButton
                accessibilityLabel="Önceki adım"
                aria-disabled={index === 0}
                disabled={index === 0}
                quick
                onPress={() => setIndex(Math.max(0, index - 1))}
                style={[styles.previous, index === 0 && styles.off]}
              >
                <BackIcon />
              </StageButton>
            ) : null}
            {hasNext ? (
              <StageButton
                accessibilityLabel="Devam, sonraki adım"
                heldOpacity={0.9}
                heldScale={1}
                quick
                onPress={() => setIndex(Math.min(last, index + 1))}
                style={styles.next}
              >
                <Text style={styles.nextText}>Devam</Text>
                <NextIcon />
              </StageButton>
            ) : (
              playControl
            )}
          </View>
        </View>
      </Canvas>
    </View>
  );
}

/** If two taps are less than this apart, the player is skipping through the steps. */
const QUICK_TAP_MS = 700;

/**
 * Ignores presses right after the last step appears. The play button then replaces "Devam", and a player who skips
 * through the steps could press it by accident.
 */
function useHasteGuard(isLast: boolean) {
  // Minus infinity means that the last step has not appeared yet, so a press on the rules tab, for
  // example, passes at once. A ref is enough, since the time is only read on a press and never
  // drawn.
  const appearedAt = useRef(Number.NEGATIVE_INFINITY);
  useEffect(() => {
    // Runs only when `isLast` changes, so other renders on the last step do not restart the wait.
    // Leaving the step and returning does.
    if (isLast) appearedAt.current = performance.now();
  }, [isLast]);
  return (press: () => void) => () => {
    // If the step appeared at 10,000 ms, a press at 10,400 is dropped and one at 10,700 goes
    // through. Dropped presses do not lengthen the wait.
    if (performance.now() - appearedAt.current >= QUICK_TAP_MS) press();
  };
}

/** A step's text ends with about this much empty space. If only that is cut off, there is nothing left to read. */
const EMPTY_END_HEIGHT = 20;

/** Scrolls the text of a step. While there is more text below, the bottom edge fades out. */
function ScrollingText({ children }: { children: ReactNode }) {
  const [hasMore, setHasMore] = useState(false);
  // The three sizes arrive from separate events in no fixed order, so each event updates its own
  // field and the others keep their last value.
  const sizes = useRef({ words: 0, room: 0, offset: 0 });
  const updateSizes = (change: Partial<typeof sizes.current>) => {
    const { words, room, offset } = Object.assign(sizes.current, change);
    // Text of 260 in a room of 166 leaves 94 hidden, so the edge fades; scrolled by 80, only 14
    // remain and the fade goes. Until the room is measured it is 0, and no fade is shown.
    setHasMore(room > 0 && words - room - offset > EMPTY_END_HEIGHT);
  };
  return (
    <View style={styles.words}>
      <ScrollView
        showsVerticalScrollIndicator={false}
        contentContainerStyle={centredColumn}
        scrollEventThrottle={50}
        onLayout={({ nativeEvent }) => updateSizes({ room: nativeEvent.layout.height })}
        onContentSizeChange={(_width, height) => updateSizes({ words: height })}
        onScroll={({ nativeEvent }) => updateSizes({ offset: nativeEvent.contentOffset.y })}
      >
        {children}
      </ScrollView>
      {hasMore ? (
        <View
          style={[
            styles.edge,
            bg('linear-gradient(180deg, rgba(243, 245, 249, 0) 0%, rgba(243, 245, 249, 0.85) 100%)'),
          ]}
        />
      ) : null}
    </View>
  );
}

/**
 * The back button and the badge are both 44 wide, which keeps the name centred between them. The
 * badge is decoration and hidden from screen readers.
 */
function Header({ game: { name, theme, Badge }, onBack }: { game: HowToData; onBack: () => void }) {
  return (
    <View style={styles.header}>
      <StageButton accessibilityLabel="Geri" hitSlop={6} onPress={onBack} style={styles.back}>
        <BackIcon />
      </StageButton>
      <View style={styles.names}>
        <Text style={[styles.kicker, { color: theme.dark }]}>NASIL OYNANIR</Text>
        <Text accessibilityRole="header" numberOfLines={1} maxFontSizeMultiplier={1.3} style={styles.name}>
          {name}
        </Text>
      </View>
      <View
        aria-hidden
        importantForAccessibility="no-hide-descendants"
        style={[
          styles.badge,
          bg(theme.badge),
          { boxShadow: `${theme.badgeShadow}, inset 0 1px 0 rgba(255, 255, 255, 0.35)` },
          theme.badgeBorder && styles.badgeBorder,
        ]}
      >
        <Badge />
      </View>
    </View>
  );
}

const WHITE = { backgroundColor: '#FFFFFF', borderWidth: 1, borderColor: '#E2E8F0' };

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: '#F3F5F9' },
  header: {
    ...centredColumn,
    height: HEADER_H,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: 16,
  },
  back: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center', borderRadius: 22, ...WHITE },
  names: { flex: 1, alignItems: 'center' },
  kicker: { fontSize: 10.5, lineHeight: 14, fontWeight: '900', letterSpacing: 1.4 },
  name: { color: '#121826', fontSize: 18, lineHeight: 24, fontWeight: '900' },
  badge: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center', borderRadius: 14 },
  badgeBorder: { borderWidth: 1.5, borderColor: 'rgba(255, 255, 255, 0.9)' },
  tabs: {
    alignSelf: 'center',
    width: centredColumn.width - 32,
    height: TABS_H,
    flexDirection: 'row',
    marginTop: 8,
    padding: 4,
    borderRadius: 14,
    backgroundColor: '#E6EBF3',
  },
  tab: { flex: 1, height: 36, alignItems: 'center', justifyContent: 'center', borderRadius: 11 },
  selected: { backgroundColor: '#FFFFFF', boxShadow: '0 2px 6px rgba(27, 42, 74, 0.12)' },
  tabText: { color: '#64748B', fontSize: 13.5, fontWeight: '700' },
  selectedText: { color: '#121826', fontWeight: '900' },
  body: { flex: 1, minHeight: 0, marginTop: 12 },
  card: { marginTop: 12 },
  words: { flex: 1, marginTop: 16 },
  edge: { position: 'absolute', left: 0, right: 0, bottom: 0, height: 28, pointerEvents: 'none' },
  bar: { paddingTop: 12, borderTopWidth: 1, borderTopColor: '#E2E8F0' },
  buttons: { ...centredColumn, flexDirection: 'row', gap: 12, paddingHorizontal: 16 },
  previous: { width: 56, height: 56, alignItems: 'center', justifyContent: 'center', borderRadius: 28, ...WHITE },
  off: { opacity: 0.45 },
  next: {
    flex: 1,
    height: 56,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    borderRadius: 18,
    backgroundColor: '#1B2A4A',
  },
  nextText: { color: '#FFFFFF', fontSize: 17, fontWeight: '900' },
  play: { height: 56, borderRadius: 18 },
});
