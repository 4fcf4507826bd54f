/*
 * Draws the floating button that brings the player back to a running match or a lobby.
 * `ActiveGamePill` decides from the store and the route whether to show one and which. `GamePill`
 * and `LobbyPill` turn the state into texts and a `hot` flag, and `Pill` draws them with the
 * motion from `usePillMotion`. The selectors in both pills pick plain values, so a store change
 * that leaves these values alone doesn't re-render them.
 */
import { useEffect } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import Animated, {
  cancelAnimation,
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withRepeat,
  withTiming,
} from 'react-native-reanimated';
import { GAMES, isNewGame, normalizeGameKey } from '../../core/catalog';
import { ownPropertyOf } from '../../core/lookup';
import { showTable } from '../../core/navigation';
import { TAB_NAMES } from '../../core/routes';
import { useGameSession } from '../../core/service/gameSession';
import { useAppStore } from '../../core/store';
import type { StoreState } from '../../core/store/storeTypes';
import type { TurnBasedSeatView } from '../../games/engine';
import { AppGradient } from '../../ui/AppGradient';
import { ScalePress } from '../../ui/Buttons';
import { useAppSafeArea } from '../../ui/insets';
import { gamePillTarget } from '../../ui/pillInset';
import { useDecorReduced } from '../../ui/reducedMotion';
import { withSpring } from '../../ui/spring';
import { useLobbySession } from '../lobbySession';
import { tableModeShort } from './tableMode';

/**
 * Routes that don't show the pill, because it would lead back to the same screen, or cover the screen's own buttons.
 */
const ROUTES_WITHOUT_PILL = [
  'Game',
  'Lobby',
  'CreateTable',
  'LoginSheet',
  'DailyReward',
  'DailyTasks',
  'GameIntro',
  'GameHowTo',
];
const ROUTES_WITH_TAB_BAR = ['Main', 'Ana Menü', 'AnaMenu', ...TAB_NAMES];

/** Heights of the bars at the bottom of some screens, which the pill must not cover. */
const BAR_HEIGHTS: Record<string, number> = { Chat: 64, League: 90, ProfileViewers: 78, Support: 67 };

/**
 * `Chat` gives 18 + 64 = 82, the same as a screen with the tab bar, and `League` gives 108. A
 * route without a bar gets 18. `Pill` adds the safe area's inset to this.
 */
const bottomOffset = (route: string) =>
  ROUTES_WITH_TAB_BAR.includes(route) ? 82 : 18 + (ownPropertyOf(BAR_HEIGHTS, route) ?? 0);

/** A button that leads from other screens back to the player's match or lobby. */
export function ActiveGamePill({ route }: { route?: string }) {
  // Read the store before the early return, because React needs the same hooks on each render. An
  // unknown route hides the pill too.
  const kind = useAppStore(gamePillTarget);
  if (!kind || !route || ROUTES_WITHOUT_PILL.includes(route)) return null;
  // If one of the two pills replaces the other, the new one animates in.
  return kind === 'game' ? <GamePill key="game" route={route} /> : <LobbyPill key="lobby" route={route} />;
}

function GamePill({ route }: { route: string }) {
  const isMyTurn = useMyTurn();
  // The game can be gone from the store before this pill unmounts, so each selector here has to
  // cope with null.
  const summary = useAppStore(({ game }) => (game ? activeGameText(game) : ''));
  const isOver = useAppStore(({ game }) => game?.matchOver === true);
  return (
    <Pill
      route={route}
      target="Game"
      hot={isMyTurn}
      title={isMyTurn ? 'Sıra sende!' : isOver ? 'Oyun bitti' : 'Oyun sürüyor'}
      subtitle={summary}
    />
  );
}

/**
 * Classic games keep the turn in the app store, where index 0 is the player. New games have it in
 * the session's view, which also tells the player's seat. Both sources are read on each render,
 * since hooks can't be called conditionally, and the game type picks the result afterwards.
 */
function useMyTurn(): boolean {
  const isMyLocalTurn = useAppStore(
    ({ game }) => game?.phase === 'playing' && !isNewGame(game.gameType) && game.turnIndex === 0,
  );
  const isNew = useAppStore(({ game }) => isNewGame(game?.gameType));
  const isMyHostedTurn = useGameSession(({ view, end }) => {
    // There may be no view yet, so read from an empty object then. `turn` must be checked for
    // being a number: if it and `mySeat` were both missing, they would count as equal.
    const { turn, phase, mySeat } = (view ?? {}) as Partial<TurnBasedSeatView>;
    return !end && typeof turn === 'number' && phase === 'playing' && turn === mySeat;
  });
  return isNew ? isMyHostedTurn : isMyLocalTurn;
}

/**
 * A missing hand or total counts as 1. At table `Masa`, hand 3 of 5 gives `Masa · El 3/5` for 101,
 * but `Masa · Okey · El 3` for Okey, which leaves out the total. Okey with at most one hand gives
 * `Masa · Okey · Tek el`.
 */
export function activeGameText({ gameType, tableName, round, maxRounds }: NonNullable<StoreState['game']>): string {
  const table = tableName || 'Masa';
  const hand = round || 1;
  const hands = maxRounds || 1;
  if (isNewGame(gameType)) return `${table} · ${GAMES[normalizeGameKey(gameType)].name}`;
  if (gameType === 'okey') return hands <= 1 ? `${table} · Okey · Tek el` : `${table} · Okey · El ${hand}`;
  return `${table} · El ${hand}/${hands}`;
}

function LobbyPill({ route }: { route: string }) {
  const countdown = useLobbySession((state) => state.countdown);
  const name = useAppStore(({ lobbyTable }) => lobbyTable?.name || 'Masa');
  const isReady = useAppStore(({ lobbyReady, user }) => ownPropertyOf(lobbyReady, user.id) === true);
  const mode = useAppStore(lobbyMode);
  const seats = useAppStore(lobbySeats);
  // Compare with null, because a countdown at 0 is still running. At 3 the title ends in ` 3`, and
  // at 0 it has no number. While counting, the pill is hot and no longer says that the player
  // isn't ready.
  const counting = countdown !== null;
  return (
    <Pill
      route={route}
      target="Lobby"
      hot={counting}
      waits={!counting && !isReady}
      title={counting ? 'Oyun başlıyor!' : mode}
      count={counting ? countdown > 0 && ` ${countdown}` : ` · ${seats}`}
      subtitle={`${counting || isReady ? 'Lobi' : 'Hazır değilsin'} · ${name}`}
    />
  );
}

/**
 * If the lobby table has no `rounds`, take the number from the game in the store.
 */
const lobbyMode = ({ lobbyTable, game }: StoreState): string =>
  lobbyTable ? tableModeShort({ ...lobbyTable, rounds: lobbyTable.rounds ?? game?.maxRounds }) : '';

/**
 * A table without `maxPlayers` counts as one with 4 seats. The number of players is capped, so 5
 * players at 4 seats show as `4/4`, and a missing table as `0/4`.
 */
function lobbySeats({ lobbyTable }: StoreState): string {
  const seats = Math.max(1, lobbyTable?.maxPlayers || 4);
  return `${Math.min(seats, lobbyTable?.players.length ?? 0)}/${seats}`;
}

interface PillProps {
  route: string;
  target: 'Game' | 'Lobby';
  title: string;
  /** The end of the title, which stays visible when the rest is too long. */
  count?: string | false;
  subtitle: string;
  /** Highlights the pill because the player is needed now. */
  hot: boolean;
  /** Whether the player isn't ready yet. */
  waits?: boolean;
}

/**
 * Defined outside the component, so that each render passes the same `start` and `end` objects to
 * the gradient.
 */
const DIAGONAL = { start: { x: 0, y: 0 }, end: { x: 1, y: 1 } };

/**
 * Spreads the motion over nested views, because each has its own transform. The outer one slides
 * in with everything inside it. The ring lies next to the button, not within it, so the two grow
 * by different amounts.
 */
function Pill({ route, target, title, count, subtitle, hot, waits = false }: PillProps) {
  const { bottom } = useAppSafeArea();
  const { place, swell, ring } = usePillMotion(hot);
  return (
    <Animated.View style={[styles.place, { bottom: bottom + bottomOffset(route) }, place]}>
      {hot ? <Animated.View style={[styles.ring, ring]} /> : null}
      <Animated.View style={swell}>
        <ScalePress
          activeScale={0.94}
          accessibilityLabel={target === 'Lobby' ? 'Lobiye dön' : 'Oyuna dön'}
          onPress={() => showTable(target)}
          style={styles.shadow}
        >
          <AppGradient colors={hot ? ['#FF6A5C', '#E8453A'] : ['#1F3460', '#14223F']} {...DIAGONAL} style={styles.pill}>
            <View style={[styles.dot, waits && styles.waits]} />
            <View style={styles.texts}>
              <View style={styles.row}>
                <Text numberOfLines={1} style={[styles.title, styles.shrinks]}>
                  {title}
                </Text>
                {count ? <Text style={[styles.title, styles.stays]}>{count}</Text> : null}
              </View>
              <Text numberOfLines={1} style={styles.subtitle}>
                {subtitle}
              </Text>
            </View>
            <View style={styles.button}>
              <Text style={styles.buttonText}>Dön ›</Text>
            </View>
          </AppGradient>
        </ScalePress>
      </Animated.View>
    </Animated.View>
  );
}

function usePillMotion(hot: boolean) {
  const reduced = useDecorReduced();
  // The pill starts 90 below its place and springs up when it mounts. A mere change of route keeps
  // it mounted, so it doesn't slide in again. With reduced motion, it is in place from the start.
  const drop = useSharedValue(reduced ? 0 : 90);
  const pulse = useSharedValue(0);

  useEffect(() => {
    drop.value = reduced ? 0 : withSpring(0, { damping: 13, stiffness: 160 });
  }, [reduced, drop]);
  useEffect(() => {
    if (!hot || reduced) return;
    // Runs from 0 to 1 in 700 ms and back again, without end, so one full beat takes 1.4 seconds.
    pulse.value = withRepeat(withTiming(1, { duration: 700, easing: Easing.inOut(Easing.sin) }), -1, true);
    // The button stays mounted when the pill is no longer hot. Without the reset to 0, it would
    // keep the size that it had at that moment.
    return () => {
      cancelAnimation(pulse);
      pulse.value = 0;
    };
  }, [hot, reduced, pulse]);

  // At a pulse of 0, the ring is invisible and the button has its normal size. At 1, the ring has
  // opacity 0.7 and scale 1.18, and the button has scale 1.05.
  return {
    place: useAnimatedStyle(() => ({ transform: [{ translateY: drop.value }] })),
    swell: useAnimatedStyle(() => ({ transform: [{ scale: 1 + 0.05 * pulse.value }] })),
    ring: useAnimatedStyle(() => ({
      opacity: 0.7 * pulse.value,
      transform: [{ scale: 1 + 0.18 * pulse.value }],
    })),
  };
}

/**
 * The ring extends 4 beyond the button on each side, so its radius is 26 + 4 = 30. `box-none` lets
 * touches beside the button reach the screen below. `waits` must come after `dot` in the style
 * list to replace its color. In the title row, `shrinks` gives way so that `stays` keeps the count
 * readable.
 */
const styles = StyleSheet.create({
  place: { position: 'absolute', right: 14, zIndex: 50, maxWidth: 280, pointerEvents: 'box-none' },
  ring: {
    position: 'absolute',
    top: -4,
    right: -4,
    bottom: -4,
    left: -4,
    borderRadius: 30,
    borderWidth: 2,
    borderColor: '#FF8A7A',
    pointerEvents: 'none',
  },
  shadow: { borderRadius: 26, boxShadow: '0 6px 14px rgba(18,28,51,0.35)' },
  pill: {
    minHeight: 52,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    paddingVertical: 8,
    paddingLeft: 14,
    paddingRight: 8,
    borderRadius: 26,
  },
  dot: { width: 9, height: 9, borderRadius: 5, backgroundColor: '#4ADE80' },
  waits: { backgroundColor: '#FFC542' },
  texts: { flexShrink: 1 },
  row: { flexDirection: 'row' },
  shrinks: { flexShrink: 1 },
  stays: { flexShrink: 0 },
  title: { color: '#FFFFFF', fontSize: 14, fontWeight: '900', fontVariant: ['tabular-nums'] },
  subtitle: { maxWidth: 150, color: '#D6DEEE', fontSize: 11 },
  button: { paddingVertical: 8, paddingHorizontal: 11, borderRadius: 18, backgroundColor: 'rgba(255,255,255,0.18)' },
  buttonText: { color: '#FFFFFF', fontSize: 12, fontWeight: '800' },
});
