/*
 * Shows the open tables as a live list with filters, and lets the player create or join a table.
 * The tables pass through several stages: waiting tables of playable games, then the quick filter
 * and the rank, then the settings of the filter sheet. The result goes to a windowed list that
 * renders only a range of rows and fills the rest with spacers, which works only if each row is
 * exactly `ROW_H` high. Polling runs while the tab is focused, and a press on a card leads to the
 * lobby, an alert, the password dialog or straight to the table.
 */
import { memo, type RefObject, useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { type AccessibilityActionEvent, type LayoutChangeEvent, StyleSheet, View } from 'react-native';
import { GestureDetector } from 'react-native-gesture-handler';
import Animated from 'react-native-reanimated';
import { AppAlert } from '../../core/alert';
import { type GameKey, gameStateOf, normalizeGameKey, playableGames, visibleGames } from '../../core/catalog';
import { poll } from '../../core/service/polling';
import { useAppStore } from '../../core/store';
import type { Table } from '../../core/store/records';
import type { StoreState } from '../../core/store/storeTypes';
import { column } from '../../ui/column';
import { LoadingSpinnerWithRetry } from '../../ui/EmptyList';
import type { HeaderNavigationProp } from '../../ui/HeaderActions';
import { useAppSafeArea } from '../../ui/insets';
import { DiscoverLoading, useDiscoverPull } from '../../ui/pullToRefresh';
import { useDecorReduced } from '../../ui/reducedMotion';
import { useRequireAuth } from '../../ui/requireAuth';
import { useWhileFocused } from '../../ui/screenFocus';
import { TabBottomSpacer } from '../../ui/TabBottomSpacer';
import { type GameChipItem, GameChips, TableFilterSheet } from './FilterSheet';
import { PasswordDialog } from './PasswordDialog';
import { ROOM_CARD_H, RoomCard, type RoomCardProps } from './RoomCard';
import { refreshOpenTables, refreshOpenTablesIfStale } from './refreshOpenTables';
import { rowPlaceholderStyle } from './rowPlaceholderStyle';
import { blockNewTable } from './seatAttempt';
import {
  CreateBanner,
  LiveTablesHeading,
  NoMatchingTables,
  type QuickFilter,
  QuickFilterBar,
  TableRankFilterBar,
  TablesTopBar,
} from './TablesHeader';
import {
  activeFilterCount,
  applyTableFilters,
  isFullTable,
  isLockedTable,
  isWaitingWithFreeSeat,
  type TableFilters,
  useTableFilters,
} from './tableFilters';
import { AnimatedRowsContext, useAnimatedRow, useAnimatedRows } from './useAnimatedRows';
import { useEnterTable } from './useEnterTable';
import { useHasLoadedTables, useOpenTables } from './useOpenTables';
import { type ListRowLayout, useRowWindow } from './useRowWindow';

const POLL_MS = 3000;
/** Minimum duration of a refresh. A shorter one looks as if nothing had happened. */
const MIN_REFRESH_MS = 700;
const GAP = 11;
/**
 * A row is the card plus the gap below it, 118 + 11 = 129. The gap belongs to the row, so a
 * position in the list is simply the index times this height.
 */
const ROW_H = ROOM_CARD_H + GAP;
const PLACEHOLDER = rowPlaceholderStyle(ROOM_CARD_H, GAP);

interface TablesScreenProps {
  navigation: HeaderNavigationProp & {
    navigate(route: 'Lobby' | 'LoginSheet'): void;
    navigate(route: 'CreateTable', params?: { game: GameKey }): void;
  };
  /**
   * A `game` in the parameters selects that game in the filter. Each new parameter object is
   * applied once, even if it names the same game as before.
   */
  route?: { params?: { game?: GameKey } };
}

/** The list of open tables, updated live. */
export function TablesScreen({ navigation, route }: TablesScreenProps) {
  const reduced = useDecorReduced();
  const insets = useAppSafeArea();
  const { filters, quick, setQuick, tier, setTier, setGame, lists } = useTableLists(route?.params);
  const { playable, base, tierCounts, chips, shown, countFor } = lists;
  const { join, joining, password: lockedTable, closePassword, joinWithPassword } = useJoin(navigation);
  const [filterOpen, setFilterOpen] = useState(false);
  // "ALL" and an unset filter both become undefined, so the banner and the screen for a new table
  // start without a preselected game.
  const game = filters.game && filters.game !== 'ALL' ? filters.game : undefined;

  const requireAuth = useRequireAuth(navigation);
  const create = useCallback(() => {
    requireAuth(() => {
      // `blockNewTable` is asked only when the action really runs, and a true result keeps the
      // player here.
      if (!blockNewTable()) navigation.navigate('CreateTable', game && { game });
    });
  }, [requireAuth, navigation, game]);

  const hasTables = useHasLoadedTables();
  const [refreshing, refresh] = useRefresh();
  const pull = useDiscoverPull(refreshing, reduced, refresh);
  const list = pull.list as RefObject<Animated.ScrollView | null>;
  // Keeps the parameter object rather than the game. Opening the tab again for the same game
  // brings a new object, so the effect runs again and scrolls to the top.
  const linkParams = route?.params?.game && route.params;
  useEffect(() => {
    if (!linkParams) return;
    // The tab was opened for one game, so scroll the list to the top. Wait a frame first, because the tab may still be
    // hidden, and a hidden tab can't scroll.
    const frame = requestAnimationFrame(() => list.current?.scrollTo({ y: 0, animated: false }));
    return () => cancelAnimationFrame(frame);
  }, [linkParams, list]);

  // Kept in a ref, because a change in the header's height shouldn't render the whole screen
  // again. The height is read when `headerHeight` is called.
  const measuredHeight = useRef(0);
  const measureHeader = useCallback(({ nativeEvent }: LayoutChangeEvent) => {
    measuredHeight.current = nativeEvent.layout.height;
  }, []);
  // Distance from the top of the content to the first row. The `insets.top + 8` must match the
  // `paddingTop` of the list. With an inset of 47 and a header of 420, the rows start at 475.
  const headerHeight = useCallback(() => insets.top + 8 + measuredHeight.current, [insets.top]);
  // The identity of this object is the signal. It's replaced when a filter changes but survives a
  // poll that only brings other tables, so the rows can tell the two cases apart.
  const view = useMemo(() => ({ filters, quick, tier }), [filters, quick, tier]);
  // Memoised so that `Rows` isn't rendered again just because the screen was.
  const places = useMemo(
    () => ({ rowHeight: ROW_H, headerHeight, scrolled: pull.offset }),
    [headerHeight, pull.offset],
  );
  const openFilters = useCallback(() => setFilterOpen(true), []);

  return (
    <>
      <GestureDetector gesture={pull.gesture}>
        <Animated.ScrollView
          ref={pull.list}
          // Keeps the visible rows in place when rows above them come or go.
          maintainVisibleContentPosition={KEEP_VISIBLE_ROWS}
          bounces={false}
          overScrollMode="never"
          scrollEventThrottle={16}
          onScroll={pull.onScroll}
          showsVerticalScrollIndicator={false}
          contentContainerStyle={[styles.content, { paddingTop: insets.top + 8 }]}
          accessibilityActions={REFRESH_ACTION}
          onAccessibilityAction={({ nativeEvent }: AccessibilityActionEvent) => {
            // Offers the refresh to users of a screen reader, who can't easily make the pull
            // gesture.
            if (nativeEvent.actionName === 'refresh') refresh();
          }}
        >
          <View onLayout={measureHeader}>
            <TablesTopBar
              openTableCount={hasTables ? base.length : null}
              filterCount={activeFilterCount(filters)}
              onFilter={openFilters}
              navigation={navigation}
            />
            <DiscoverLoading
              loading={refreshing}
              pullValue={pull.distance}
              touchX={pull.touchX}
              busyText="Masalar yenileniyor…"
            />
            <View style={styles.controls}>
              <CreateBanner game={game} onCreate={create} />
              <GameChips items={chips} value={filters.game ?? 'ALL'} onChange={setGame} />
              <QuickFilterBar value={quick} onChange={setQuick} />
              <TableRankFilterBar counts={tierCounts} value={tier} onChange={setTier} />
              <LiveTablesHeading count={shown.length} />
            </View>
          </View>
          {shown.length > 0 ? (
            <Rows tables={shown} view={view} places={places} onJoin={join} joining={joining} animate={!reduced} />
          ) : hasTables ? (
            <NoMatchingTables game={game} onCreate={create} />
          ) : (
            <LoadingSpinnerWithRetry onRetry={refresh} />
          )}
          <TabBottomSpacer />
        </Animated.ScrollView>
      </GestureDetector>
      <TableFilterSheet
        visible={filterOpen}
        value={filters}
        countFor={countFor}
        games={playable}
        onApply={(edited) => {
          useTableFilters.getState().setFilters(edited);
          setFilterOpen(false);
        }}
        onClose={() => setFilterOpen(false)}
      />
      {lockedTable ? <PasswordDialog onCancel={closePassword} onJoin={joinWithPassword} /> : null}
    </>
  );
}

/**
 * Defined outside the component so that the list receives the same object at each render.
 */
const KEEP_VISIBLE_ROWS = { minIndexForVisible: 0 };
const REFRESH_ACTION = [{ name: 'refresh', label: 'Sayfayı yenile' }];

interface RowsProps extends Pick<RoomCardProps, 'onJoin' | 'animate'> {
  tables: Table[];
  /** Changes whenever the filters change. */
  view: unknown;
  places: ListRowLayout;
  /** Id of the table that the player is joining. */
  joining: string | null;
}

const Rows = memo(function Rows({ tables, view, places, joining, onJoin, animate }: RowsProps) {
  // The window includes `first` and excludes `last`. With 50 tables and a window from 10 to 20,
  // the spacers are 10 * 129 = 1290 and 30 * 129 = 3870 high. Together with the ten rows, that
  // makes 6450, the same as 50 full rows, so the scroll range doesn't depend on the window.
  const [first, last] = useRowWindow(tables.length, places);
  const ids = useMemo(() => tables.map((table) => table.id), [tables]);
  const { rows, hasJustCome } = useAnimatedRows(ids, view, places);
  // Ignores a press on a row that has only just appeared. The list moves by itself, so the player
  // may have aimed at the row that was there a moment before.
  const join = useCallback((table: Table) => hasJustCome(table.id) || onJoin(table), [hasJustCome, onJoin]);
  return (
    <AnimatedRowsContext value={rows}>
      <View style={[PLACEHOLDER, { height: first * ROW_H }]} />
      {tables.slice(first, last).map((table) => (
        <LiveRow key={table.id} item={table} onJoin={join} animate={animate} busy={table.id === joining} />
      ))}
      {/* Without a new key, Android would hold this spacer in place while rows are added above it, and a hard flick
          would scroll to the end of the list. */}
      <View key={last} style={[PLACEHOLDER, { height: (tables.length - last) * ROW_H }]} />
    </AnimatedRowsContext>
  );
});

/** Memoised, so each step of a swipe renders only the new rows. */
const LiveRow = memo(function LiveRow(props: RoomCardProps) {
  // Must be rendered inside `AnimatedRowsContext`. The row gets `busy` as a boolean instead of the
  // id being joined, so starting to join renders only the row whose value changes.
  const { style, ref } = useAnimatedRow(props.item.id);
  return (
    <Animated.View ref={ref} style={[styles.row, style]}>
      <RoomCard {...props} />
    </Animated.View>
  );
});

/** Returns the filters of the list, the tables that match them, and the counts shown on the filter controls. */
function useTableLists(params: { game?: GameKey } | undefined) {
  const tables = useOpenTables();
  const settings = useAppStore((state) => state.appSettings);
  const city = useAppStore((state) => state.user.city);
  const filters = useTableFilters((state) => state.filters);
  // The quick filter and the rank belong to this screen and start afresh when it's mounted again.
  // The filters of the sheet are in a shared store and outlive it.
  const [quick, setQuick] = useState<QuickFilter>('ALL');
  const [tier, setTier] = useState<string | null>(null);

  const playable = useMemo(() => playableGames(settings), [settings]);
  const setGame = useCallback((game: 'ALL' | GameKey) => {
    // Reads the filters at the time of the call. That gives the callback a stable identity and
    // keeps it from overwriting a newer change with filters from an earlier render.
    const { filters: latest, setFilters } = useTableFilters.getState();
    setFilters({ ...latest, game });
  }, []);

  useEffect(() => {
    // Falls back to all games when the selected one stops being playable. Its tables are no longer
    // in `base`, so the list would otherwise stay empty.
    if (filters.game && filters.game !== 'ALL' && !playable.includes(filters.game)) setGame('ALL');
  }, [filters.game, playable, setGame]);
  // Remembers the parameters that were already applied. The effect also runs when `playable`
  // changes, and without this check it would then replace the game that the player has picked
  // since.
  const appliedParams = useRef<object>(undefined);
  useEffect(() => {
    if (!params || params === appliedParams.current) return;
    appliedParams.current = params;
    const game = params.game && normalizeGameKey(params.game);
    if (game && playable.includes(game)) setGame(game);
  }, [params, playable, setGame]);

  // Full tables that are still waiting remain in here; the quick filter "OPEN" is what removes
  // them. The number in the top bar and the counts of the ranks are both taken from this stage.
  const base = useMemo(
    () => tables.filter((table) => table.status === 'waiting' && playable.includes(normalizeGameKey(table.gameType))),
    [tables, playable],
  );
  const narrowed = useMemo(() => applyQuickFilter(base, quick, tier, city), [base, quick, tier, city]);
  const shown = useMemo(() => applyTableFilters(narrowed, filters), [narrowed, filters]);
  // Counted from `narrowed`, so the chips follow the quick filter and the rank.
  const chips = useMemo(() => gameFilterChips(narrowed, filters, settings), [narrowed, filters, settings]);
  // Counted from `base`, so selecting one rank doesn't turn the counts of the others into 0.
  const tierCounts = useMemo(() => countBy(base, (table) => table.rankTier), [base]);
  // Lets the filter sheet show how many tables an edited set of filters would leave before it's
  // applied.
  const countFor = useCallback((edited: TableFilters) => applyTableFilters(narrowed, edited).length, [narrowed]);
  return {
    filters,
    quick,
    setQuick,
    tier,
    setTier,
    setGame,
    lists: { playable, base, tierCounts, chips, shown, countFor },
  };
}

/**
 * A table has to pass both the quick filter and the rank, and a null rank lets every table
 * through. "FRIENDS" keeps a table if at least one of its players has `popular` set.
 */
export function applyQuickFilter(base: Table[], quick: QuickFilter, tier: string | null, city: string): Table[] {
  const passes: Record<QuickFilter, (table: Table) => boolean> = {
    ALL: () => true,
    OPEN: (table) => !isFullTable(table),
    NEAR: (table) => table.city === city,
    FRIENDS: (table) => table.players.some((player) => player.popular),
  };
  return base.filter((table) => passes[quick](table) && (!tier || table.rankTier === tier));
}

/**
 * Counts in a single pass: the keys a, b, a give { a: 2, b: 1 }. A key without tables is absent
 * from the result, so callers read it with `?? 0`.
 */
function countBy<Key extends string>(tables: readonly Table[], keyOfTable: (table: Table) => Key) {
  const counts: Partial<Record<Key, number>> = {};
  for (const table of tables) {
    const key = keyOfTable(table);
    counts[key] = (counts[key] ?? 0) + 1;
  }
  return counts as Record<Key, number>;
}

/**
 * Returns a chip for all games together and one for each game that isn't hidden. Each contains the number of tables
 * that match the other filters. Games that aren't open yet come last.
 */
export function gameFilterChips(tables: readonly Table[], filters: TableFilters, settings: StoreState['appSettings']) {
  // Ignores the selected game, so each chip shows how many tables the player would get by choosing
  // it. With the selection applied, all other games would show 0.
  const anyGame = applyTableFilters(tables, { ...filters, game: 'ALL' });
  const counts = countBy(anyGame, (table) => normalizeGameKey(table.gameType));
  const games = visibleGames(settings).map((key): GameChipItem => {
    return { key, count: counts[key] ?? 0, locked: gameStateOf(settings, key) !== 'on' };
  });
  const all: GameChipItem = { key: 'ALL', count: anyGame.length };
  // Filtering twice keeps the order of `visibleGames` within the open games and within the locked
  // ones.
  return [all, ...games.filter((chip) => !chip.locked), ...games.filter((chip) => chip.locked)];
}

/** Refreshes the list while the tab is focused, and on request. */
function useRefresh(): [refreshing: boolean, refresh: () => void] {
  const [refreshing, setRefreshing] = useState(false);
  // A ref changes at once, while the state changes only with the next render. A second request in
  // between would still see the old state and start another refresh.
  const busy = useRef(false);
  // The `stop` function is returned as the cleanup, so polling ends when the tab loses focus.
  useWhileFocused(() => poll(refreshOpenTablesIfStale, POLL_MS).stop, []);

  const refresh = useCallback(async () => {
    if (busy.current) return;
    busy.current = true;
    setRefreshing(true);
    // The timer starts before the request, so the two run side by side. A request of 200 ms shows
    // the indicator for 700 ms, and one of 1500 ms isn't prolonged.
    const minDuration = new Promise((resolve) => setTimeout(resolve, MIN_REFRESH_MS));
    await refreshOpenTables();
    await minDuration;
    busy.current = false;
    setRefreshing(false);
  }, []);
  return [refreshing, refresh];
}

function useJoin(navigation: TablesScreenProps['navigation']) {
  const requireAuth = useRequireAuth(navigation);
  const { enter, entering } = useEnterTable();
  const [lockedTable, setLockedTable] = useState<Table | null>(null);
  const join = useCallback(
    (table: Table) => {
      requireAuth(() => {
        // This check comes first because the player's own table may be full or locked by now.
        // Going back to its lobby must still work, without an alert or a password.
        if (useAppStore.getState().lobbyTable?.id === table.id) navigation.navigate('Lobby');
        else if (!isWaitingWithFreeSeat(table)) {
          // The card of such a table can still be pressed, so the reason is given here.
          AppAlert.alert('Katılamadın', 'Masa dolu veya oyun başlamış. Başka bir masa seç.');
        } else if (isLockedTable(table)) setLockedTable(table);
        else enter(table);
      });
    },
    [requireAuth, navigation, enter],
  );
  return {
    join,
    joining: entering,
    password: lockedTable,
    closePassword: () => setLockedTable(null),
    joinWithPassword: (typedPassword: string) => {
      // Closing the dialog doesn't clear `lockedTable` in this function, which still holds the
      // value of the render it was created in. The next line can therefore enter that table with
      // the typed password.
      setLockedTable(null);
      if (lockedTable) enter(lockedTable, typedPassword);
    },
  };
}

const styles = StyleSheet.create({
  content: { ...column, flexGrow: 1, paddingHorizontal: 16, paddingBottom: 12 },
  controls: { gap: 11, paddingBottom: 11 },
  row: { height: ROW_H },
});
