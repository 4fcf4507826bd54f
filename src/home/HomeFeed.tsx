/*
 * Builds the scrolling part of the home screen from independent cards, and mounts them one after
 * another to keep the app responsive. The wheel and the last-click game report wins through
 * `onWin` into one queue, whose first entry is shown as a celebration until it is closed. The
 * parent can refresh the tables and both games through the ref. Cards with changing data are
 * memoized or read the stores themselves, so an update in one doesn't re-render the others.
 */
import {
  Children,
  memo,
  type ReactNode,
  type Ref,
  startTransition,
  useCallback,
  useEffect,
  useImperativeHandle,
  useMemo,
  useRef,
  useState,
} from 'react';
import { StyleSheet, View } from 'react-native';
import { useAppStore } from '../core/store';
import type { User } from '../core/store/records';
import { DailyRewardCard } from '../economy/DailyRewardCard';
import { type Reward, RewardCelebration } from '../economy/RewardCelebration';
import { useDailyStatus } from '../economy/useDailyStatus';
import { DailyQuestionCard } from '../social/DailyQuestionCard';
import { LeagueCard } from '../social/league/LeagueCard';
import { PopularUserCard } from '../social/PopularUserCard';
import { useAutoPlayerListRefresh, usePlayersToMeet } from '../social/playersToMeet';
import { refreshOpenTables } from '../table/joining/refreshOpenTables';
import { nameThatFits } from '../table/match/seatNames';
import { Avatar } from '../ui/Avatar';
import { ScalePress } from '../ui/Buttons';
import { column } from '../ui/column';
import { FadeIn } from '../ui/FadeIn';
import { FitText } from '../ui/FitText';
import { SectionHead } from '../ui/SectionHead';
import { useIsScreenFocused } from '../ui/screenFocus';
import { colors, spacing } from '../ui/theme';
import { isCallFullScreen, useCallStore } from '../voice/callStore';
import { LastClickGameCard } from './LastClickGameCard';
import { OpenTableList, type OpenTableListNavigation } from './OpenTableList';
import { ScrollableCardRow } from './ScrollableCardRow';
import { type RefreshHandle, Wheel } from './Wheel';

/**
 * The overloads tie a route to the parameters it needs, so a call such as opening 'UserProfile'
 * without a userId doesn't compile. Extending the table list's type lets the same object be passed
 * on to OpenTableList.
 */
export interface FeedNavigation extends OpenTableListNavigation {
  navigate(route: 'Keşfet' | 'Profil' | 'League' | 'DailyReward' | 'Masalar' | 'CreateTable' | 'LoginSheet'): void;
  navigate(route: 'UserProfile', params: { userId: string }): void;
  navigate(route: 'Shop', params: { section: 'subs' }): void;
  navigate(route: 'Chat', params: { threadId: string; userId: string; draft: string }): void;
}

interface HomeFeedProps {
  navigation: FeedNavigation;
  /** Whether the screen reaches down to the animated part of the feed. */
  near: boolean;
  ref?: Ref<RefreshHandle>;
}

const MAX_ACTIVE_PLAYERS = 15;
const MAX_POPULAR_PLAYERS = 10;
const PERSON_WIDTH = 64;
/**
 * Used for both the style and nameThatFits, as is PERSON_WIDTH. A name is shortened for exactly
 * the size at which it is drawn, so change these values here and not in the style.
 */
const NAME_FONT_SIZE = 11.5;

/** The feed below the stage. */
export function HomeFeed({ navigation, near, ref }: HomeFeedProps) {
  // Serves as the key of the wheel and the last-click card. When another player signs in, both are
  // mounted anew, and no state of the previous player remains in them.
  const playerId = useAppStore((state) => state.user.id);
  const hasDaily = useAppStore((state) => state.isFeatureEnabled('home_daily_banner', true));
  const hasWheel = useAppStore((state) => state.isFeatureEnabled('home_wheel', true));
  const rewards = useRewards();
  useAutoPlayerListRefresh();
  // Either handle can be null: the card may not be mounted yet, or the wheel may be switched off.
  // The optional calls below then give undefined, which counts as settled.
  const wheel = useRef<RefreshHandle>(null);
  const click = useRef<RefreshHandle>(null);
  // The refs are read when refresh() is called, not when the handle is created, so cards mounted
  // later are included. With allSettled, the promise waits for the three refreshes and a rejected
  // one neither stops the others nor reaches the caller.
  useImperativeHandle(ref, () => ({
    async refresh() {
      await Promise.allSettled([refreshOpenTables(), wheel.current?.refresh(), click.current?.refresh()]);
    },
  }));
  const shared = { navigation, onWin: rewards.add };
  return (
    <View style={styles.feed}>
      <MountInSteps>
        <ActivePlayers navigation={navigation} />
        {hasDaily ? <DailyReward navigation={navigation} near={near} /> : null}
        <DailyQuestionCard navigation={navigation} />
        {hasWheel ? (
          <FadeIn delay={100}>
            <Wheel {...shared} key={playerId} near={near} ref={wheel} />
          </FadeIn>
        ) : null}
        <FadeIn delay={140}>
          <LastClickGameCard {...shared} key={playerId} near={near} ref={click} />
        </FadeIn>
        <PopularPlayers navigation={navigation} />
        <FadeIn delay={220}>
          <OpenTableList navigation={navigation} />
        </FadeIn>
        <FadeIn delay={260}>
          <LeagueCard navigation={navigation} />
        </FadeIn>
      </MountInSteps>
      {rewards.first ? <Celebration key={rewards.shown} reward={rewards.first} onClose={rewards.next} /> : null}
    </View>
  );
}

/**
 * Pause before each further card, in milliseconds.
 */
const STEP_MS = 40;

/**
 * Mounts the children one at a time, so that the app can respond to touches in between. The order is from top to
 * bottom, because a child that appears above others pushes them down.
 */
function MountInSteps({ children }: { children: ReactNode }) {
  // toArray drops null, so a card that is switched off doesn't use up a step. It also derives keys
  // from the original positions, so a card that is enabled later doesn't cause its neighbours to
  // mount again.
  const cards = Children.toArray(children);
  const [mountedCount, setMountedCount] = useState(1);
  // Mounting the last card lifts the limit, so a card that the service enables later appears immediately.
  const nextCount = mountedCount + 1 < cards.length ? mountedCount + 1 : Number.POSITIVE_INFINITY;
  // With eight cards the count goes 1, 2 and so on up to 7, and then to infinity, which adds the
  // eighth. After that `nextCount` stays the same, so the effect sets no further timer. The
  // transition lets React interrupt the rendering of a new card for more urgent updates.
  useEffect(() => {
    const timer = setTimeout(() => startTransition(() => setMountedCount(nextCount)), STEP_MS);
    return () => clearTimeout(timer);
  }, [nextCount]);
  return cards.slice(0, mountedCount);
}

/** Queues the player's rewards, to celebrate them one at a time. */
function useRewards() {
  // `shown` counts the closed celebrations and is the key of the current one. After adding A and B
  // the state is [A, B] with 0; closing A gives [B] with 1, so B starts in a fresh component even
  // if it is the same reward object.
  const [{ queue, shown }, setRewards] = useState<{ queue: Reward[]; shown: number }>({ queue: [], shown: 0 });
  // The update builds on the latest state, so two wins before the next render are both kept, and
  // the callback never changes.
  const add = useCallback((reward: Reward) => {
    setRewards((now) => ({ ...now, queue: [...now.queue, reward] }));
  }, []);
  const next = useCallback(() => {
    setRewards((now) => ({ queue: now.queue.slice(1), shown: now.shown + 1 }));
  }, []);
  return { first: queue[0], shown, add, next };
}

function Celebration({ reward, onClose }: { reward: Reward; onClose: () => void }) {
  const chips = useAppStore((state) => state.user.chips);
  // While the celebration is hidden, `onClose` isn't called, so the reward stays first in the
  // queue and appears once the screen is free again. The hook call in the condition below must
  // stay left of ||, or it would be skipped in some renders.
  const isFocused = useIsScreenFocused(true);
  // A call may ring while the wheel turns. Hide the celebration then, because it would cover the buttons for answering.
  if (useCallStore(isCallFullScreen) || !isFocused) return null;
  return <RewardCelebration reward={reward} balance={chips} onClose={onClose} />;
}

interface PartProps {
  navigation: FeedNavigation;
}

const DailyReward = memo(function DailyReward({ navigation, near }: PartProps & { near: boolean }) {
  // The status is read here and not in HomeFeed, so its changes re-render only this card.
  const status = useDailyStatus();
  const open = useCallback(() => navigation.navigate('DailyReward'), [navigation]);
  return <DailyRewardCard status={status} onPress={open} paused={!near} />;
});

/**
 * `matches` must be a stable function such as the two below, because an inline one would run the
 * filter again in each render. Filtering comes before the cut, so `max` counts matching players.
 */
function usePlayers(matches: (user: User) => boolean | undefined, max: number): User[] {
  const users = usePlayersToMeet();
  return useMemo(() => users.filter(matches).slice(0, max), [users, matches, max]);
}

const isOnline = (user: User) => user.online;
const isPopular = (user: User) => user.popular;

const ActivePlayers = memo(function ActivePlayers({ navigation }: PartProps) {
  const players = usePlayers(isOnline, MAX_ACTIVE_PLAYERS);
  if (players.length === 0) return null;
  return (
    <View>
      <SectionHead title="Kimler aktif?" link="Keşfet" onLink={() => navigation.navigate('Keşfet')} />
      <ScrollableCardRow>
        {players.map(({ id, name, avatarUrl, gender }) => (
          <ScalePress
            key={id}
            accessibilityLabel={`${name}, çevrim içi`}
            onPress={() => navigation.navigate('UserProfile', { userId: id })}
            style={styles.person}
          >
            <View style={styles.ring}>
              <Avatar uri={avatarUrl} gender={gender} size={48} />
              <View style={styles.online} />
            </View>
            <FitText style={styles.personName}>{nameThatFits(name, PERSON_WIDTH, NAME_FONT_SIZE)}</FitText>
          </ScalePress>
        ))}
      </ScrollableCardRow>
    </View>
  );
});

const PopularPlayers = memo(function PopularPlayers({ navigation }: PartProps) {
  // The check for an empty list comes before FadeIn, so the fade starts when the first players
  // arrive and not while there is nothing to show.
  const players = usePlayers(isPopular, MAX_POPULAR_PLAYERS);
  if (players.length === 0) return null;
  return (
    <FadeIn delay={180}>
      <SectionHead title="Popüler kullanıcılar" link="Tümü" onLink={() => navigation.navigate('Keşfet')} />
      <ScrollableCardRow>
        {players.map((user) => (
          <PopularUserCard
            key={user.id}
            user={user}
            onPress={() => navigation.navigate('UserProfile', { userId: user.id })}
          />
        ))}
      </ScrollableCardRow>
    </FadeIn>
  );
});

/**
 * The ring around an avatar measures 48 + 2 × 2 padding + 2 × 2 border = 56, which fits into
 * PERSON_WIDTH.
 */
const styles = StyleSheet.create({
  feed: { ...column, gap: spacing.xl, paddingHorizontal: spacing.lg, paddingTop: 10 },
  person: { width: PERSON_WIDTH, alignItems: 'center', gap: 5 },
  ring: { padding: 2, borderRadius: 999, borderWidth: 2, borderColor: '#F3A79C' },
  online: {
    position: 'absolute',
    right: 1,
    bottom: 1,
    width: 13,
    height: 13,
    borderRadius: 7,
    borderWidth: 2,
    borderColor: '#FFFFFF',
    backgroundColor: '#22A565',
  },
  personName: { color: colors.text, fontSize: NAME_FONT_SIZE, fontWeight: '600' },
});
