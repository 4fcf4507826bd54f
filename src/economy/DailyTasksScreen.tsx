/*
 * Shows the day's tasks in a sheet that springs up from the bottom edge, and lets the player
 * collect the reward of a finished one. A tap on a row goes to `claim` in `useClaims`, which
 * checks the session, waits for the reward to be confirmed, and only then raises the balance and
 * shows a short message. The balance is changed locally first and then reloaded from the service.
 * The rows are memoized, so `claim` has to keep its identity between renders.
 */
import { memo, useCallback, useEffect, useState } from 'react';
import { type GestureResponderEvent, ScrollView, StatusBar, StyleSheet, Text, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { useAppStore } from '../core/store';
import { buzz } from '../core/store/prefs';
import { refreshOwnUser } from '../core/store/staleResponses';
import { AppGradient } from '../ui/AppGradient';
import { notTabbable } from '../ui/aria';
import { bakedAnimation, FILL_BACKWARDS_STYLE } from '../ui/bakedAnimation';
import { coinFx } from '../ui/coinFx';
import { formatChips } from '../ui/format';
import { useAppSafeArea } from '../ui/insets';
import { Pressable } from '../ui/Pressable';
import { useDecorReduced } from '../ui/reducedMotion';
import { colors } from '../ui/theme';
import { useGoBackAfterExitAnimation } from '../ui/useGoBackAfterExitAnimation';
import { useLatest } from '../ui/useLatest';
import { useReadOut } from '../ui/useReadOut';
import { type DailyTask, taskProgress } from './dailyTasks';
import { useTaskRewards } from './taskRewards';

interface DailyTasksScreenProps {
  /**
   * Names just the two calls in use, so a plain object with both is enough, as in the tests.
   */
  navigation: { goBack(): void; replace(route: 'LoginSheet'): void };
}

/**
 * Serves as the height limit and as the distance of the slide. As the sheet can't be taller than
 * this, moving it down by the same amount takes it fully off the screen.
 */
const MAX_SHEET_HEIGHT = 620;
/**
 * Shared by the sinking animation and the wait before going back. If they differed, the screen
 * would close in mid-slide or linger empty.
 */
const LEAVE_MS = 220;

/** Today's tasks and their rewards. */
export function DailyTasksScreen({ navigation }: DailyTasksScreenProps) {
  const { bottom } = useAppSafeArea();
  const reduced = useDecorReduced();
  // With reduced motion no exit animation plays, so there is nothing to wait for.
  const { leaving, leave } = useGoBackAfterExitAnimation(navigation, reduced ? 0 : LEAVE_MS);
  const { tasks, isCollected, toast, claim } = useClaims(navigation);
  // Without a message this passes `undefined`. The message on screen is brief, so it is spoken as
  // well.
  useReadOut(toast?.text);
  const progress = taskProgress(tasks);
  return (
    <View style={styles.screen}>
      <StatusBar barStyle="light-content" />
      <Animated.View style={[styles.backdrop, !reduced && (leaving ? FADE_OUT : [FADE_IN, FILL_BACKWARDS_STYLE])]}>
        <Pressable accessibilityLabel="Kapat" {...notTabbable} onPress={leave} style={StyleSheet.absoluteFill} />
      </Animated.View>
      <Animated.View
        accessibilityViewIsModal
        style={[styles.sheet, !reduced && (leaving ? SINK : [RISE, FILL_BACKWARDS_STYLE])]}
      >
        <View style={styles.below} />
        <Head progress={progress} onClose={leave} />
        <ScrollView
          contentContainerStyle={[styles.list, { paddingBottom: bottom + 12 }]}
          showsVerticalScrollIndicator={false}
        >
          {tasks.map((task) => (
            <TaskRow key={task.id} task={task} claimed={isCollected(task)} onClaim={claim} />
          ))}
          {progress.done === progress.total ? (
            <View style={styles.allDone}>
              <Text style={styles.allDoneTitle}>Tüm görevler tamam! 🎉</Text>
              <Text style={styles.hint}>Yarın yeni görevler açılacak</Text>
            </View>
          ) : null}
        </ScrollView>
      </Animated.View>
      {toast ? (
        <Animated.View key={toast.id} style={[styles.toast, TOAST]}>
          <Text style={styles.toastText}>{toast.text}</Text>
        </Animated.View>
      ) : null}
    </View>
  );
}

interface Toast {
  /**
   * Used as the key of the message, so a second one with the same text mounts a new view and plays
   * its fade from the start.
   */
  id: number;
  text: string;
}

/**
 * Connects the rewards with the session, the balance and the message. It pays only after `collect`
 * has resolved to a truthy value.
 */
function useClaims(navigation: DailyTasksScreenProps['navigation']) {
  const { tasks, isCollected, collect } = useTaskRewards();
  // `claim` reads the newest `collect` through this ref. With `collect` as a dependency, `claim`
  // would change along with it, and each memoized row would render again.
  const latestCollect = useLatest(collect);
  const [toast, setToast] = useState<Toast | null>(null);
  const claim = useCallback(
    async (task: DailyTask, { nativeEvent: { pageX, pageY } }: GestureResponderEvent) => {
      // Read at the moment of the tap, so the session is current and the hook needs no
      // subscription to it.
      const { isAuthenticated, addChips } = useAppStore.getState();
      // Comes before `collect`, so a signed-out player uses up no reward on the way to the sign-in
      // sheet.
      if (!isAuthenticated) {
        navigation.replace('LoginSheet');
        return;
      }
      // A falsy result ends the claim without chips or message, for instance if the notice
      // couldn't be marked as read or a double tap has already collected the reward.
      if (!(await latestCollect.current(task))) return;
      // Keep this ahead of `addChips`, so that whatever reacts to the new balance finds the
      // position of the tap already set.
      coinFx.prime({ x: pageX, y: pageY });
      addChips(task.reward);
      // Reload the balance. The service pays as soon as the notice about the tasks is read, so the balance may have
      // included the reward even before `addChips`.
      void refreshOwnUser(useAppStore);
      buzz(14);
      setToast({ id: Date.now(), text: `+${formatChips(task.reward)} çip kazandın!` });
    },
    [navigation, latestCollect],
  );
  useEffect(() => {
    if (!toast) return;
    // Removes the message when its fade has ended. If a second message arrives after 1000 ms, the
    // cleanup drops the first timer, and the new one gets its full 1280 ms.
    const timer = setTimeout(setToast, TOAST_MS, null);
    return () => clearTimeout(timer);
  }, [toast]);
  return { tasks, isCollected, toast, claim };
}

interface HeadProps {
  progress: ReturnType<typeof taskProgress>;
  onClose: () => void;
}

function Head({ progress: { done, total, pct }, onClose }: HeadProps) {
  // `pct` is a fraction: 0.4 becomes "40%", which serves as both text and bar width. `as const`
  // keeps the template type that `width` requires, where a plain string would be rejected.
  const percent = `${Math.round(100 * pct)}%` as const;
  return (
    <AppGradient colors={['#1C3566', '#0F1F42']} style={styles.head}>
      <View style={styles.handle} />
      <Text style={styles.kicker}>BUGÜN</Text>
      <Text accessibilityRole="header" style={styles.title}>
        Günlük Görevler
      </Text>
      <Text style={styles.subtitle}>Görevleri tamamla, çip kazan — her gece sıfırlanır</Text>
      <View style={styles.progressRow}>
        <Text style={styles.progress}>{`${done}/${total} tamamlandı`}</Text>
        <Text style={styles.progress}>{percent}</Text>
      </View>
      <View style={styles.track}>
        <View style={[styles.fill, { width: percent }]} />
      </View>
      {/* Rendered last, because the texts are as wide as the sheet and would otherwise cover this button. */}
      <Pressable
        accessibilityRole="button"
        accessibilityLabel="Kapat"
        hitSlop={12}
        onPress={onClose}
        style={styles.close}
      >
        <Text style={styles.closeText}>✕</Text>
      </Pressable>
    </AppGradient>
  );
}

interface TaskRowProps {
  task: DailyTask;
  claimed: boolean;
  onClaim: (task: DailyTask, event: GestureResponderEvent) => void;
}

/**
 * `claimed` takes precedence over `done`. A row can be collected without being finished, and it
 * then shows the reward as taken instead of asking the player to go on. Only a finished,
 * uncollected row has a button; the others show the amount in a pill.
 */
const TaskRow = memo(function TaskRow({ task, claimed, onClaim }: TaskRowProps) {
  const { title, reward, done, icon } = task;
  return (
    <View style={styles.row}>
      <AppGradient colors={done ? ['#F4647C', '#D93A55'] : ['#FFF0EE', '#FFDCD6']} style={styles.icon}>
        {done ? (
          <Text allowFontScaling={false} style={styles.check}>
            ✓
          </Text>
        ) : (
          <Text allowFontScaling={false} style={styles.emoji}>
            {icon}
          </Text>
        )}
      </AppGradient>
      <View style={styles.words}>
        <Text style={[styles.task, done && styles.taskDone]}>{title}</Text>
        <Text style={styles.hint}>{claimed ? 'Ödül alındı' : done ? 'Ödülü al!' : 'Devam et'}</Text>
      </View>
      {done && !claimed ? (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={`${title}: ${formatChips(reward)} çip al`}
          hitSlop={8}
          onPress={(event) => onClaim(task, event)}
          style={({ pressed }) => pressed && styles.held}
        >
          <AppGradient colors={['#F5A04A', '#E0483A']} style={styles.take}>
            <Text style={styles.takeText}>Al</Text>
          </AppGradient>
        </Pressable>
      ) : (
        <View style={[styles.pill, (done || claimed) && styles.pillDone]}>
          <Text style={[styles.pillText, claimed && styles.pillTaken]}>{`+${formatChips(reward)}`}</Text>
        </View>
      )}
    </View>
  );
});

const FADE_IN = bakedAnimation(220, (t) => ({ opacity: t }));
/**
 * Shorter than LEAVE_MS, so the backdrop has cleared before the sheet is gone.
 */
const FADE_OUT = bakedAnimation(180, (t) => ({ opacity: 1 - t }));
/**
 * The cube makes the sheet start slowly and speed up: halfway through the time it has moved 620 ×
 * 0.125 = 77.5.
 */
const SINK = bakedAnimation(LEAVE_MS, (t) => ({ transform: [{ translateY: MAX_SHEET_HEIGHT * t ** 3 }] }));
const RISE_MS = 520;
const RISE = bakedAnimation(RISE_MS, (t) => {
  // The sheet springs up, slightly too far, and back.
  const seconds = (t * RISE_MS) / 1000;
  // The share of the distance still to go, as a damped swing. It is 1 at the start, and 1.31 is
  // about 14 / 10.7, which makes the sheet set off from rest. At about 0.29 s it reaches -0.016,
  // some 10 above its place, well within the strip of 40 drawn below it. At 0.52 s less than 0.1
  // is left, so the end shows no jump.
  const remaining = Math.exp(-14 * seconds) * (Math.cos(10.7 * seconds) + 1.31 * Math.sin(10.7 * seconds));
  return { transform: [{ translateY: MAX_SHEET_HEIGHT * remaining }] };
});

/**
 * Also the delay after which `useClaims` removes the message, so fade and removal end together.
 */
const TOAST_MS = 1280;
/**
 * The smallest term wins: fading in over the first 180 ms, full in the middle, fading out over the
 * last 200 ms. At t = 0.05, 64 ms have passed and the opacity is 64 / 180, about 0.36.
 */
const TOAST = bakedAnimation(TOAST_MS, (t) => ({
  opacity: Math.min(1, (t * TOAST_MS) / 180, ((1 - t) * TOAST_MS) / 200),
}));

/**
 * The sheet takes 78% of the height up to its limit: 546 on a screen of 700, but 620 instead of
 * 624 on one of 800. It must not clip its content, as the strip in `below` lies outside its box.
 * For that reason the head repeats the corner radius of 26; its gradient would otherwise fill the
 * rounded corners.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, justifyContent: 'flex-end' },
  backdrop: { ...StyleSheet.absoluteFill, backgroundColor: colors.overlay },
  sheet: {
    alignSelf: 'center',
    width: '100%',
    // A phone in landscape is too wide for readable lines of text.
    maxWidth: 560,
    height: '78%',
    maxHeight: MAX_SHEET_HEIGHT,
    borderTopLeftRadius: 26,
    borderTopRightRadius: 26,
    backgroundColor: '#FFFFFF',
  },
  // Covers the gap that appears below the sheet while it springs too far up.
  below: { position: 'absolute', top: '100%', left: 0, right: 0, height: 40, backgroundColor: '#FFFFFF' },
  head: { padding: 20, paddingTop: 10, borderTopLeftRadius: 26, borderTopRightRadius: 26 },
  handle: {
    alignSelf: 'center',
    width: 40,
    height: 5,
    marginBottom: 10,
    borderRadius: 3,
    backgroundColor: 'rgba(255, 255, 255, 0.3)',
  },
  close: {
    position: 'absolute',
    top: 18,
    right: 16,
    width: 34,
    height: 34,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 17,
    backgroundColor: 'rgba(255, 255, 255, 0.14)',
  },
  closeText: { color: '#FFFFFF', fontSize: 14, fontWeight: '700' },
  kicker: { color: '#FFD978', fontSize: 11, fontWeight: '800', letterSpacing: 1.4 },
  title: { marginTop: 2, color: '#FFFFFF', fontSize: 22, fontWeight: '900' },
  subtitle: { marginTop: 4, color: '#B8C4DC', fontSize: 13, lineHeight: 18 },
  progressRow: { flexDirection: 'row', justifyContent: 'space-between', marginTop: 12, marginBottom: 6 },
  progress: { color: '#FFFFFF', fontSize: 12, fontWeight: '800' },
  track: { height: 8, overflow: 'hidden', borderRadius: 4, backgroundColor: 'rgba(255, 255, 255, 0.16)' },
  fill: { height: 8, borderRadius: 4, backgroundColor: '#F5C542' },

  list: { gap: 10, padding: 16 },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    padding: 12,
    borderRadius: 16,
    borderWidth: 1,
    borderColor: '#EEF1F8',
    backgroundColor: '#FBFCFE',
  },
  icon: { width: 40, height: 40, alignItems: 'center', justifyContent: 'center', borderRadius: 12 },
  emoji: { fontSize: 20 },
  check: { color: '#FFFFFF', fontSize: 19, fontWeight: '900' },
  words: { flex: 1, gap: 2 },
  task: { color: colors.text, fontSize: 14, fontWeight: '700' },
  taskDone: { color: colors.textMuted, textDecorationLine: 'line-through' },
  hint: { color: colors.textMuted, fontSize: 12 },
  take: { paddingVertical: 9, paddingHorizontal: 18, borderRadius: 999 },
  takeText: { color: '#FFFFFF', fontSize: 14, fontWeight: '900' },
  held: { opacity: 0.88 },
  pill: { paddingVertical: 6, paddingHorizontal: 11, borderRadius: 999, backgroundColor: '#F1F4FA' },
  pillDone: { backgroundColor: '#FFE6EA' },
  pillText: { color: colors.text, fontSize: 13, fontWeight: '800' },
  pillTaken: { color: colors.textMuted },
  allDone: { alignItems: 'center', gap: 4, padding: 16, borderRadius: 16, backgroundColor: '#FFF4DA' },
  allDoneTitle: { color: colors.text, fontSize: 15, fontWeight: '800' },

  toast: {
    position: 'absolute',
    bottom: 120,
    alignSelf: 'center',
    paddingVertical: 11,
    paddingHorizontal: 18,
    borderRadius: 999,
    backgroundColor: '#14264A',
    pointerEvents: 'none',
  },
  toastText: { color: '#FFFFFF', fontSize: 14, fontWeight: '800' },
});
