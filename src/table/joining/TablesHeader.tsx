/*
 * Provides the controls above the list of open tables and the message that replaces the list when
 * nothing matches. The selected filters and the table counts come in as props and changes go out
 * through callbacks, so the caller owns the filter state; only the online count, the ranks and the
 * window size are read here. The bars and the banner are memoised, which pays off as long as the
 * caller passes stable callbacks. On short phones, the controls shrink, move or disappear to leave
 * more rows visible.
 */
import { memo } from 'react';
import { Image, StyleSheet, useWindowDimensions, View } from 'react-native';
import Svg, { Circle, Path } from 'react-native-svg';
import { GAMES, type GameKey } from '../../core/catalog';
import { useAppStore } from '../../core/store';
import { sameData } from '../../core/store/sameData';
import { groupDigits, upperTr } from '../../core/turkish';
import { AppGradient } from '../../ui/AppGradient';
import { ScalePress } from '../../ui/Buttons';
import { Text } from '../../ui/boxedText';
import { FitText } from '../../ui/FitText';
import { type HeaderNavigationProp, HeaderRoundButton, ScreenHeaderRight } from '../../ui/HeaderActions';
import { RankEmblem } from '../../ui/Rank';
import { useRankList } from '../../ui/rankList';
import { colors, shadows } from '../../ui/theme';

const DARK = ['#142C53', '#071D3E'] as const;
/**
 * Two equal stops make a plain white surface. An unselected option can therefore use the same
 * gradient component as the selected one, and only the colours change when the selection moves.
 */
const WHITE = ['#FFFFFF', '#FFFFFF'] as const;
const BANNER = require('../../assets/table/banner-table.webp');

/**
 * `share` is the flex weight of an option, chosen by the length of its label. The weights add up
 * to 4.55, so "Yakınımdakiler" gets 1.5 / 4.55, about a third of the bar. The order here is the
 * order on the screen.
 */
const QUICK_FILTERS = [
  { id: 'ALL', label: 'Tümü', share: 0.8 },
  { id: 'OPEN', label: 'Açık', share: 1 },
  { id: 'NEAR', label: 'Yakınımdakiler', share: 1.5 },
  { id: 'FRIENDS', label: 'Arkadaşlar', share: 1.25 },
] as const;

/**
 * Derived from the array, which needs its `as const` to keep the ids as literal types.
 * `applyQuickFilter` has a record with one test per id, so the compiler asks for a test when an
 * option is added here.
 */
export type QuickFilter = (typeof QUICK_FILTERS)[number]['id'];

interface TablesTopBarProps {
  /** Number of tables that are waiting for players, before filtering; null until the tables have loaded. */
  openTableCount: number | null;
  /**
   * Number of filters that are switched on. At 0, the button has no badge and its label mentions
   * no count.
   */
  filterCount: number;
  onFilter: () => void;
  navigation: HeaderNavigationProp;
}

export const TablesTopBar = memo(function TablesTopBar({
  openTableCount,
  filterCount,
  onFilter,
  navigation,
}: TablesTopBarProps) {
  // An online count of 0 means that the number isn't known yet, so it's left out. The table count
  // is different: 0 is a real result and appears as "0 masa açık", and only null hides it.
  const onlineCount = useAppStore((state) => state.onlineCount);
  const low = useIsLowPhone();
  // On a slow connection the numbers load after the screen. Showing 0 until then would be wrong.
  const facts = [
    onlineCount > 0 && `${groupDigits(onlineCount)} çevrimiçi`,
    openTableCount !== null && `${openTableCount} masa açık`,
  ].filter(Boolean);
  // Built once and placed in one of two rows: beside the title on short phones, otherwise beside
  // the line with the numbers. The two conditions exclude each other, so the button never appears
  // twice.
  const filterButton = (
    <HeaderRoundButton
      accessibilityLabel={filterCount > 0 ? `Filtreler, ${filterCount} filtre açık` : 'Filtreler'}
      badge={filterCount > 0 ? filterCount : null}
      onPress={onFilter}
    >
      <IconSliders active={filterCount > 0} />
    </HeaderRoundButton>
  );
  return (
    <View style={styles.top}>
      <View style={styles.topRow}>
        <FitText accessibilityRole="header" style={styles.title}>
          Masalar
        </FitText>
        {low && filterButton}
        <ScreenHeaderRight navigation={navigation} />
      </View>
      <View style={styles.topRow}>
        <View style={styles.line}>
          <View style={styles.online} />
          <FitText minimumFontScale={0.8} style={styles.lineText}>
            {facts.join(' • ')}
          </FitText>
        </View>
        {!low && filterButton}
      </View>
    </View>
  );
});

/**
 * The knobs change colour while a filter is on, and the lines stay the same. Each knob sits on its
 * own line, so its y coordinate is a unique key.
 */
const IconSliders = ({ active }: { active: boolean }) => (
  <Svg width={18} height={18} viewBox="0 0 24 24">
    <Path d="M3 6h18M3 12h18M3 18h18" stroke="#10254B" strokeWidth={2.2} strokeLinecap="round" />
    {[
      [15, 6],
      [8, 12],
      [17, 18],
    ].map(([x, y]) => (
      <Circle key={y} cx={x} cy={y} r={3} fill={active ? '#FF5D5C' : '#10254B'} stroke="#FFFFFF" strokeWidth={1.4} />
    ))}
  </Svg>
);

interface CreateProps {
  /** The game that the list is filtered by. */
  game?: GameKey;
  /**
   * Called without the game. The caller already knows which game the list is filtered by and
   * passes it on itself.
   */
  onCreate: () => void;
}

/** Whether the phone is so short that the controls have to leave more space for the tables. */
const useIsLowPhone = () => useWindowDimensions().height < 700;

/**
 * The spoken label names the filtered game, while the visible title stays the same for all games.
 * The banner and the empty state share it, so both buttons are announced alike.
 */
const createLabel = (game?: GameKey) => (game ? `Yeni ${GAMES[game].name} masası aç` : 'Yeni Masa Aç');

export const CreateBanner = memo(function CreateBanner({ game, onCreate }: CreateProps) {
  // The low banner is 60 instead of 88 high. To fit, it drops the small line above the title and
  // limits the description to one line.
  const low = useIsLowPhone();
  return (
    <ScalePress activeScale={0.98} accessibilityLabel={createLabel(game)} onPress={onCreate}>
      <AppGradient
        colors={['#FF6F61', '#D8362F']}
        end={{ x: 1, y: 1 }}
        style={[styles.banner, low && styles.bannerLow]}
      >
        <Image source={BANNER} resizeMode="cover" style={styles.bannerPicture} />
        <View style={[styles.plus, low && styles.plusLow]}>
          <Text style={styles.plusText}>+</Text>
        </View>
        <View style={styles.flexible}>
          {low ? null : <Text style={styles.eyebrow}>{upperTr('Kendi masan')}</Text>}
          <Text style={styles.bannerTitle}>Yeni Masa Aç</Text>
          <FitText numberOfLines={low ? 1 : 2} minimumFontScale={0.8} style={styles.bannerLine}>
            {game ? `${GAMES[game].name} masası kur · davet et` : 'Oyununu seç · ücreti belirle · davet et'}
          </FitText>
        </View>
        <View style={styles.open}>
          <Text style={styles.openText}>Kur</Text>
          <Svg width={12} height={12} viewBox="0 0 24 24" fill="none">
            <Path d="M9 5l7 7-7 7" stroke="#D8362F" strokeWidth={3.4} strokeLinecap="round" strokeLinejoin="round" />
          </Svg>
        </View>
      </AppGradient>
    </ScalePress>
  );
});

interface QuickFilterBarProps {
  /**
   * One option is selected at a time, and "ALL" stands for no restriction, so there is no empty
   * value.
   */
  value: QuickFilter;
  onChange: (filter: QuickFilter) => void;
}

/**
 * The options act as radio buttons: pressing the selected one reports the same id again and
 * doesn't clear it. The rank bar below behaves differently.
 */
export const QuickFilterBar = memo(function QuickFilterBar({ value, onChange }: QuickFilterBarProps) {
  return (
    <View style={styles.bar}>
      {QUICK_FILTERS.map(({ id, label, share }) => (
        <ScalePress
          key={id}
          accessibilityLabel={label}
          accessibilityRole="radio"
          aria-checked={id === value}
          onPress={() => onChange(id)}
          style={{ flex: share }}
        >
          <AppGradient colors={id === value ? DARK : WHITE} style={styles.quick}>
            <FitText minimumFontScale={0.82} style={[styles.quickText, id === value && styles.onDark]}>
              {label}
            </FitText>
          </AppGradient>
        </ScalePress>
      ))}
    </View>
  );
});

interface TableRankFilterBarProps {
  /**
   * Number of tables by rank code. A rank without tables may be missing, and it's then shown as 0.
   */
  counts: Readonly<Record<string, number>>;
  /**
   * Code of the selected rank, or null if tables of all ranks are shown.
   */
  value: string | null;
  onChange: (rank: string | null) => void;
}

/**
 * Selecting a rank works as a toggle: pressing the selected one reports null and removes the
 * restriction. The caller builds a new `counts` object whenever the tables change, and the default
 * comparison of `memo` would treat that as a change even with equal numbers. That's why `sameData`
 * is passed instead.
 */
export const TableRankFilterBar = memo(function TableRankFilterBar({
  counts,
  value,
  onChange,
}: TableRankFilterBarProps) {
  // The row has space for four ranks, so only the first four of the list are offered, in the
  // list's order.
  const ranks = useRankList();
  return (
    <View style={styles.tiers}>
      {ranks.slice(0, 4).map(({ code, label, color }) => (
        <ScalePress
          key={code}
          accessibilityLabel={`${label}, ${counts[code] ?? 0} masa`}
          accessibilityRole="checkbox"
          aria-checked={code === value}
          onPress={() => onChange(code === value ? null : code)}
          style={[styles.tier, code === value && styles.tierOn]}
        >
          <RankEmblem rank={code} size={22} />
          <FitText minimumFontScale={0.8} style={[styles.tierName, { color }]}>
            {label}
          </FitText>
          <Text style={styles.tierCount}>{counts[code] ?? 0}</Text>
        </ScalePress>
      ))}
    </View>
  );
}, sameData);

/**
 * The count is the number of tables left after filtering, so it can be lower than the number in
 * the top bar, which is taken before filtering.
 */
export function LiveTablesHeading({ count }: { count: number }) {
  if (useIsLowPhone()) return null;
  return (
    <View style={styles.section}>
      <Text accessibilityRole="header" style={styles.sectionTitle}>
        Canlı masalar
      </Text>
      <Text style={styles.sectionCount}>{count} masa</Text>
    </View>
  );
}

/**
 * Meant for a list that has loaded but has no match. While the tables are still loading, the
 * screen shows a spinner instead, so this text doesn't appear too early.
 */
export const NoMatchingTables = ({ game, onCreate }: CreateProps) => (
  <View style={styles.empty}>
    <Svg width={46} height={46} viewBox="0 0 24 24" fill="none">
      <Circle cx={12} cy={12} r={5.5} stroke="#9AA9C0" strokeWidth={1.6} />
      <Path d="M12 2.5v1.5M12 20v1.5M2.5 12H4M20 12h1.5" stroke="#9AA9C0" strokeWidth={3} strokeLinecap="round" />
    </Svg>
    <Text style={styles.emptyTitle}>Bu seçime uygun masa yok</Text>
    <Text style={styles.emptyText}>Başka bir seçim dene ya da kendi masanı aç, arkadaşlarını davet et.</Text>
    <ScalePress accessibilityLabel={createLabel(game)} onPress={onCreate} style={styles.emptyButton}>
      <Text style={styles.emptyButtonText}>Yeni Masa Aç</Text>
    </ScalePress>
  </View>
);

/**
 * The variants for short phones contain only what differs and must follow their base style in the
 * array, as in `[styles.banner, low && styles.bannerLow]`. An unselected rank has a white border
 * on a white surface: selecting it then changes the colour but not the size, so nothing shifts.
 * Digits of equal width keep the labels still while the counts change.
 */
const styles = StyleSheet.create({
  flexible: { flex: 1 },
  onDark: { color: '#FFFFFF' },
  top: { gap: 8, marginBottom: 12 },
  topRow: { flexDirection: 'row', alignItems: 'flex-start', gap: 8 },
  title: { flex: 1, color: colors.text, fontSize: 27, lineHeight: 34, fontWeight: '900' },
  // Moves the text up, closer to the title. A smaller `gap` in `top` would also move the filter button up, too close to
  // the buttons above it.
  line: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 6, minHeight: 17, marginTop: -4 },
  online: { width: 8, height: 8, borderRadius: 4, backgroundColor: '#22C55E' },
  lineText: { flexShrink: 1, color: colors.textMuted, fontSize: 12.5, lineHeight: 17, fontWeight: '600' },
  banner: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    height: 88,
    paddingHorizontal: 14,
    borderRadius: 22,
  },
  bannerLow: { height: 60, borderRadius: 18 },
  plusLow: { width: 38, height: 38, borderRadius: 12 },
  bannerPicture: { position: 'absolute', right: 0, top: 0, width: 190, height: 88, opacity: 0.28 },
  plus: {
    width: 46,
    height: 46,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 15,
    backgroundColor: '#FFFFFF',
  },
  plusText: { color: '#E4483F', fontSize: 32, lineHeight: 36, fontWeight: '600' },
  eyebrow: { color: '#FFE1DD', fontSize: 9.5, fontWeight: '800', letterSpacing: 1.2 },
  bannerTitle: { color: '#FFFFFF', fontSize: 19, lineHeight: 24, fontWeight: '900' },
  bannerLine: { color: '#FFF0EE', fontSize: 11, lineHeight: 14, fontWeight: '600' },
  open: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 3,
    height: 34,
    paddingLeft: 14,
    paddingRight: 9,
    borderRadius: 17,
    backgroundColor: '#FFFFFF',
  },
  openText: { color: '#D8362F', fontSize: 14, fontWeight: '900' },
  bar: {
    flexDirection: 'row',
    gap: 3,
    padding: 4,
    borderRadius: 20,
    backgroundColor: '#FFFFFF',
    ...shadows.soft,
  },
  quick: { height: 34, alignItems: 'center', justifyContent: 'center', paddingHorizontal: 4, borderRadius: 16 },
  quickText: { color: '#33435F', fontSize: 11.5, fontWeight: '700' },
  tiers: { flexDirection: 'row', gap: 5 },
  tier: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 2,
    height: 36,
    paddingLeft: 2,
    paddingRight: 5,
    borderRadius: 13,
    borderWidth: 1.5,
    borderColor: '#FFFFFF',
    backgroundColor: '#FFFFFF',
  },
  tierOn: { borderColor: '#142C53', backgroundColor: '#EEF3FB' },
  tierName: { flex: 1, fontSize: 10.5, letterSpacing: -0.2, fontWeight: '800' },
  tierCount: { color: colors.textMuted, fontSize: 9.5, fontWeight: '700', fontVariant: ['tabular-nums'] },
  section: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  sectionTitle: { color: colors.text, fontSize: 17, fontWeight: '800' },
  sectionCount: {
    paddingHorizontal: 9,
    paddingVertical: 3,
    borderRadius: 10,
    overflow: 'hidden',
    color: '#47597A',
    fontSize: 11.5,
    fontWeight: '700',
    backgroundColor: '#E3E9F3',
    fontVariant: ['tabular-nums'],
  },
  empty: {
    alignItems: 'center',
    padding: 24,
    borderRadius: 22,
    borderWidth: 1.5,
    borderStyle: 'dashed',
    borderColor: '#C3CEDE',
  },
  emptyTitle: { marginTop: 10, color: colors.text, fontSize: 16, fontWeight: '800', textAlign: 'center' },
  emptyText: { marginTop: 6, color: colors.textMuted, fontSize: 13.5, lineHeight: 19, textAlign: 'center' },
  emptyButton: {
    minHeight: 44,
    justifyContent: 'center',
    marginTop: 16,
    paddingHorizontal: 24,
    borderRadius: 22,
    backgroundColor: '#E4483F',
  },
  emptyButtonText: { color: '#FFFFFF', fontSize: 15, fontWeight: '800' },
});
