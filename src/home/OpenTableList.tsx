/*
 * Turns the store's open tables into a row of cards, or into a prompt to open a table when a
 * loaded list leaves nothing to show, or into a spinner until the first load. A tap on a card goes
 * through its early-tap check to `join`, which checks the game before entering the table. The id
 * of the table being entered comes back down as `busy`, so only that card shows a spinner. Opening
 * a new table takes a separate path, through sign-in and then a check that can stop it.
 */
import { memo, useCallback, useMemo } from 'react';
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import { gameStateOf, normalizeGameKey } from '../core/catalog';
import { useAppStore } from '../core/store';
import type { Table } from '../core/store/records';
import { ensureGameAvailable } from '../table/joining/quickPlay';
import { refreshOpenTables } from '../table/joining/refreshOpenTables';
import { blockNewTable } from '../table/joining/seatAttempt';
import { isLockedTable, isWaitingWithFreeSeat } from '../table/joining/tableFilters';
import { useEnterTable } from '../table/joining/useEnterTable';
import { useHasLoadedTables, useOpenTables } from '../table/joining/useOpenTables';
import { ScalePress } from '../ui/Buttons';
import { useEarlyTapCheck } from '../ui/doubleTap';
import { LoadingSpinnerWithRetry } from '../ui/EmptyList';
import { FitText } from '../ui/FitText';
import { RankBadge } from '../ui/Rank';
import { useRequireAuth } from '../ui/requireAuth';
import { SectionHead } from '../ui/SectionHead';
import { IconLock } from '../ui/stageKit';
import { colors, radii, shadows, spacing } from '../ui/theme';
import { ScrollableCardRow } from './ScrollableCardRow';
import { tableLabel } from './tableLabel';

export interface OpenTableListNavigation {
  navigate(route: 'Masalar' | 'CreateTable' | 'LoginSheet'): void;
}

const MAX_SHOWN_TABLES = 8;

/** Shows up to `MAX_SHOWN_TABLES` tables that are waiting for players or have the same `city` as the player. */
export const OpenTableList = memo(function OpenTableList({ navigation }: { navigation: OpenTableListNavigation }) {
  const tables = useOpenTables();
  // Tells an empty answer from no answer yet. It matters only while `shownTables` is empty: tables
  // that are all filtered out lead to the prompt, not to the spinner.
  const hasTables = useHasLoadedTables();
  const city = useAppStore((state) => state.user.city);
  // The limit applies after the filter and keeps the incoming order: of 12 tables with 10 matches,
  // the first 8 matches are shown. A table in the player's city passes even if it isn't waiting,
  // so a card can't assume a free seat.
  const shownTables = useMemo(
    () => tables.filter((table) => table.city === city || table.status === 'waiting').slice(0, MAX_SHOWN_TABLES),
    [tables, city],
  );
  const { enter, entering } = useEnterTable();
  const requireAuth = useRequireAuth(navigation);
  // Kept stable between renders, because a new function would re-render every memoized card
  // whenever the list changes.
  const join = useCallback(
    (table: Table) => {
      // A card stays pressable when its game is closed, so this check is what keeps such a tap
      // from entering the table.
      if (ensureGameAvailable(normalizeGameKey(table.gameType))) enter(table);
    },
    [enter],
  );
  // Sign-in comes first. The block check runs inside the callback, so it sees the state at that
  // moment and not the one at the tap.
  const create = () =>
    requireAuth(() => {
      if (!blockNewTable()) navigation.navigate('CreateTable');
    });
  return (
    <View>
      <SectionHead title="Açık masalar" link="Hepsi" onLink={() => navigation.navigate('Masalar')} />
      {shownTables.length > 0 ? (
        <ScrollableCardRow>
          {shownTables.map((table, index) => (
            <TableCard key={table.id} table={table} place={index} busy={entering === table.id} onJoin={join} />
          ))}
        </ScrollableCardRow>
      ) : hasTables ? (
        <ScalePress activeScale={0.98} accessibilityLabel="Masa aç" onPress={create} style={styles.empty}>
          <Text style={styles.emptyText}>Şu an bekleyen masa yok</Text>
          <Text style={styles.emptyLink}>Masa Aç</Text>
        </ScalePress>
      ) : (
        <LoadingSpinnerWithRetry onRetry={refreshOpenTables} style={styles.toCome} />
      )}
    </View>
  );
});

interface TableCardProps {
  table: Table;
  /**
   * Index in the row. Cards are keyed by table id, so a card follows its table when the order
   * changes, and this number tells it that it has moved.
   */
  place: number;
  /** Whether the player is joining this table. */
  busy: boolean;
  onJoin: (table: Table) => void;
}

const TableCard = memo(function TableCard({ table, place, busy, onJoin }: TableCardProps) {
  // The list changes often. Ignore a tap right after this card has appeared or moved, because it was probably meant for
  // the table that was in this place before.
  const isEarlyTap = useEarlyTapCheck(String(place));
  // The selector returns a boolean, so a change to the settings re-renders the card only if this
  // game opens or closes.
  const isOpen = useAppStore((state) => gameStateOf(state.appSettings, normalizeGameKey(table.gameType)) === 'on');
  const label = tableLabel(table);
  const isLocked = isLockedTable(table);
  // Ranks below `isOpen` in the card: a full table of a closed game reads "Yakında", not "Dolu".
  // The styles agree, since `soon` comes after `full` in the array and its background wins.
  const isFree = isWaitingWithFreeSeat(table);
  return (
    <ScalePress
      accessibilityLabel={`${table.name}: ${label}${isLocked ? ', şifreli' : ''}`}
      onPress={() => isEarlyTap() || onJoin(table)}
      style={styles.card}
    >
      <View style={styles.badge}>
        <RankBadge rank={table.rankTier} />
        {isLocked ? <IconLock size={16} color="#7A879B" /> : null}
      </View>
      <Text numberOfLines={1} style={styles.name}>
        {table.name}
      </Text>
      <FitText minimumFontScale={0.75} style={styles.line}>
        {label}
      </FitText>
      <View style={[styles.sit, !isFree && styles.full, !isOpen && styles.soon]}>
        {busy ? (
          <ActivityIndicator size="small" color="#FFFFFF" />
        ) : (
          <Text style={styles.sitText}>{isOpen ? (isFree ? 'Otur' : 'Dolu') : 'Yakında'}</Text>
        )}
      </View>
    </ScalePress>
  );
});

const styles = StyleSheet.create({
  card: {
    width: 148,
    gap: 6,
    marginBottom: 6,
    padding: 12,
    borderRadius: radii.lg,
    backgroundColor: colors.surface,
    ...shadows.soft,
  },
  badge: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  name: { color: colors.text, fontSize: 14, fontWeight: '700' },
  line: { color: colors.textMuted, fontSize: 12 },
  sit: {
    height: 32,
    alignItems: 'center',
    justifyContent: 'center',
    marginTop: 2,
    borderRadius: 10,
    backgroundColor: colors.primary,
  },
  full: { backgroundColor: '#A3AFC2' },
  soon: { backgroundColor: '#B45309' },
  sitText: { color: '#FFFFFF', fontSize: 13, fontWeight: '800' },
  // About as tall as the cards, so hardly anything shifts when they appear.
  toCome: { minHeight: 140, justifyContent: 'center', paddingVertical: 0, paddingHorizontal: 0 },
  empty: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: spacing.md,
    padding: spacing.lg,
    borderRadius: radii.lg,
    backgroundColor: colors.surface,
    ...shadows.soft,
  },
  emptyText: { flexShrink: 1, color: colors.textMuted, fontSize: 14 },
  emptyLink: { color: colors.primary, fontSize: 14, fontWeight: '800' },
});
