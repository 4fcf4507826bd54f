/*
 * Offers two ways to narrow the table list: a sheet with several filters and a strip of game
 * chips. The sheet edits a draft of the filters, asks `countFor` how many tables that draft would
 * leave, and hands the draft to `onApply` when the bottom button is pressed. The strip keeps no
 * state of its own: a press reports the game at once, and the parent sends the selected one back
 * as `value`.
 */
import { memo, useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { GAMES, type GameKey } from '../../core/catalog';
import { sameData } from '../../core/store/sameData';
import { upperTr } from '../../core/turkish';
import { AppGradient } from '../../ui/AppGradient';
import { BottomSheet } from '../../ui/BottomSheet';
import { ScalePress } from '../../ui/Buttons';
import { FitText } from '../../ui/FitText';
import { Pressable } from '../../ui/Pressable';
import { colors, shadows, spacing } from '../../ui/theme';
import { GameTile } from '../gameGlyphs';
import { activeFilterCount, DEFAULT_TABLE_FILTERS, STAKE_BANDS, type TableFilters } from './tableFilters';

const DARK = ['#142C53', '#071D3E'] as const;
const ACCENT = '#FF5D5C';

/**
 * `as const` keeps the ids as literal types. With plain strings, the chosen id wouldn't fit the
 * `mode` field of `TableFilters`.
 */
const MODES = [
  { id: 'ALL', label: 'Tümü' },
  { id: 'TEK', label: 'Tekli' },
  { id: 'ESLI', label: 'Eşli' },
] as const;

interface FilterSheetProps {
  /**
   * While this is false, the sheet isn't mounted at all, so hiding it drops an unapplied draft and
   * showing it again starts from `value`.
   */
  visible: boolean;
  /**
   * The filters in force. Pass the same object for as long as they don't change, because a new
   * object resets the player's draft even if its contents are equal.
   */
  value: TableFilters;
  /** Returns how many tables the filters would leave. */
  countFor: (filters: TableFilters) => number;
  /**
   * The games to offer, in this order, after the choice for all games.
   */
  games?: readonly GameKey[];
  /**
   * Receives the whole draft, not just the changed fields. The button doesn't call `onClose`, so
   * the parent also has to set `visible` to false if the sheet should go away.
   */
  onApply: (filters: TableFilters) => void;
  onClose: () => void;
}

/** Lets the player filter the table list. The filters apply only when the player presses the button at the bottom. */
export const TableFilterSheet = ({ visible, ...props }: FilterSheetProps) => (visible ? <Sheet {...props} /> : null);

function Sheet({ value, countFor, games = ['okey101', 'okey'], onApply, onClose }: Omit<FilterSheetProps, 'visible'>) {
  const [draft, setDraft] = useState(value);
  // The `value` that the draft was started from. It is compared with the prop to notice that the
  // parent has sent other filters.
  const [source, setSource] = useState(value);
  // Setting state during rendering makes React render again before it shows anything, so the old
  // draft never appears with the new filters. `source` must be updated too, or this condition
  // would stay true and the rendering would loop.
  if (value !== source) {
    setSource(value);
    setDraft(value);
  }
  // Merges into the latest draft instead of the one from this render, so two changes in quick
  // succession both survive.
  const change = (fields: Partial<TableFilters>) => setDraft((held) => ({ ...held, ...fields }));
  // Counted for the draft on each render, so the button previews the result before anything is
  // applied. At 0 it shows a plain label but still works.
  const count = countFor(draft);
  // Looks at the draft, not at how it differs from `value`. Clearing resets only the draft, so the
  // player still has to press the bottom button.
  const isChanged = activeFilterCount(draft) > 0;
  // `'ALL'` needs `as const` to stay a literal. Otherwise the ids would widen to `string` and
  // wouldn't fit the `game` filter.
  const gameChoices = [
    { id: 'ALL' as const, label: 'Tümü' },
    ...games.map((key) => ({ id: key, label: GAMES[key].name })),
  ];
  return (
    <BottomSheet onClose={onClose}>
      <View style={styles.head}>
        <Text accessibilityRole="header" style={styles.title}>
          Masa filtresi
        </Text>
        <Pressable
          accessibilityRole="button"
          disabled={!isChanged}
          hitSlop={10}
          onPress={() => setDraft(DEFAULT_TABLE_FILTERS)}
        >
          <Text style={[styles.clear, !isChanged && styles.clearOff]}>Temizle</Text>
        </Pressable>
      </View>
      <ScrollView style={styles.body} showsVerticalScrollIndicator={false}>
        <Choices
          heading="Oyun"
          choices={gameChoices}
          chosen={draft.game ?? 'ALL'}
          onChoose={(game) => change({ game })}
        />
        <Choices
          heading="Masa ücreti"
          choices={STAKE_BANDS}
          chosen={draft.stake}
          onChoose={(stake) => change({ stake })}
        />
        <Choices heading="Mod" choices={MODES} chosen={draft.mode} row onChoose={(mode) => change({ mode })} />
        <Text style={styles.heading}>{upperTr('Masa')}</Text>
        <View style={styles.card}>
          <ToggleRow
            title="Boş koltuğu olanlar"
            line="Dolu masaları gösterme"
            on={draft.seatsOnly}
            onChange={(seatsOnly) => change({ seatsOnly })}
          />
          <View style={styles.hairline} />
          <ToggleRow
            title="Şifreli masaları gizle"
            line="Özel ve şifreli odalar listelenmez"
            on={draft.hideLocked}
            onChange={(hideLocked) => change({ hideLocked })}
          />
        </View>
      </ScrollView>
      <ScalePress activeScale={0.97} onPress={() => onApply(draft)}>
        <AppGradient colors={DARK} style={styles.apply}>
          <Text style={styles.applyText}>{count > 0 ? `${count} masayı göster` : 'Uygula'}</Text>
        </AppGradient>
      </ScalePress>
    </BottomSheet>
  );
}

/**
 * `Id` ties the choices, the chosen one and the callback together, so a group can't report an id
 * that its filter doesn't know.
 */
interface ChoicesProps<Id extends string> {
  heading: string;
  choices: readonly { id: Id; label: string }[];
  chosen: Id;
  /** Puts all choices in one row at equal widths. */
  row?: boolean;
  onChoose: (id: Id) => void;
}

/**
 * Holds no selection itself. Pressing the chip that is already chosen reports its id again instead
 * of clearing it.
 */
const Choices = <Id extends string>({ heading, choices, chosen, row = false, onChoose }: ChoicesProps<Id>) => (
  <>
    <Text style={styles.heading}>{upperTr(heading)}</Text>
    <View style={[styles.choices, !row && styles.wrapped]}>
      {choices.map(({ id, label }) => (
        <Chip key={id} label={label} selected={id === chosen} wide={row} onPress={() => onChoose(id)} />
      ))}
    </View>
  </>
);

interface ChipProps {
  label: string;
  selected: boolean;
  wide: boolean;
  onPress: () => void;
}

const Chip = ({ label, selected, wide, onPress }: ChipProps) => (
  <ScalePress accessibilityRole="radio" aria-checked={selected} onPress={onPress} style={wide && styles.wide}>
    <AppGradient colors={selected ? DARK : WHITE} style={[styles.chip, !selected && styles.chipOff]}>
      <FitText minimumFontScale={0.8} style={[styles.chipText, selected && styles.onDark]}>
        {label}
      </FitText>
    </AppGradient>
  </ScalePress>
);

/**
 * Two equal colors make a flat fill, so a chip keeps the same `AppGradient` element whether it is
 * selected or not. `Chip` can use this constant above its declaration because it reads it only
 * when it renders.
 */
const WHITE = ['#FFFFFF', '#FFFFFF'] as const;

interface ToggleRowProps {
  title: string;
  line: string;
  on: boolean;
  onChange: (on: boolean) => void;
}

/**
 * The whole row is the switch, and the caller holds its state. The knob moves through alignment
 * alone: in a track 46 wide with a padding of 3, a knob of 22 shifts by 46 - 6 - 22 = 18 when on.
 */
const ToggleRow = ({ title, line, on, onChange }: ToggleRowProps) => (
  <Pressable
    accessibilityRole="switch"
    accessibilityLabel={title}
    aria-checked={on}
    onPress={() => onChange(!on)}
    style={styles.toggleRow}
  >
    <View style={styles.flexible}>
      <Text style={styles.toggleTitle}>{title}</Text>
      <Text style={styles.toggleLine}>{line}</Text>
    </View>
    <View style={[styles.track, on && styles.trackOn]}>
      <View style={styles.knob} />
    </View>
  </Pressable>
);

export interface GameChipItem {
  key: 'ALL' | GameKey;
  /**
   * Neither shown nor read out while the game is locked.
   */
  count: number;
  /** Announced, but not open yet. */
  locked?: boolean;
}

interface GameChipsProps {
  items: readonly GameChipItem[];
  /**
   * If no item has this key, no chip is selected.
   */
  value: 'ALL' | GameKey;
  onChange: (key: 'ALL' | GameKey) => void;
}

/** A scrollable row of games. Those that are open show their number of tables. */
export const GameChips = memo(function GameChips({ items, value, onChange }: GameChipsProps) {
  return (
    <ScrollView
      horizontal
      accessibilityLabel="Oyun"
      showsHorizontalScrollIndicator={false}
      style={styles.strip}
      contentContainerStyle={styles.stripContent}
    >
      {items.map((item) => (
        <GameChip key={item.key} item={item} selected={item.key === value} onChange={onChange} />
      ))}
    </ScrollView>
  );
});

/**
 * Takes the strip's `onChange` as it is. A new closure for each chip would be a different prop on
 * every render of the strip, so the chip adds its own key when it is pressed.
 */
interface GameChipProps extends Pick<GameChipsProps, 'onChange'> {
  item: GameChipItem;
  selected: boolean;
}

/** Memoised, because a table that opens or closes changes the counts of only a few chips. */
const GameChip = memo(function GameChip({ item, selected, onChange }: GameChipProps) {
  const { key, count, locked = false } = item;
  const isAll = key === 'ALL';
  // `GAMES` has no entry for all games. TypeScript follows the check through `isAll` because both
  // it and `key` are constants.
  const name = isAll ? 'Tümü' : GAMES[key].name;
  return (
    <ScalePress
      accessibilityLabel={locked ? `${name}, çok yakında` : `${name}, ${count} masa`}
      accessibilityRole="radio"
      aria-checked={selected}
      disabled={locked}
      onPress={() => onChange(key)}
      style={[selected && styles.raised, locked && styles.locked]}
    >
      <AppGradient colors={selected ? DARK : WHITE} style={[styles.gameChip, !selected && styles.chipOff]}>
        <GameTile
          game={isAll ? 'all' : key}
          size={28}
          radius={14}
          glyph={isAll ? 16 : 20}
          compact
          style={styles.gameTile}
        />
        <Text numberOfLines={1} style={[styles.gameName, selected && styles.onDark]}>
          {name}
        </Text>
        {locked ? (
          <Text style={styles.soon}>YAKINDA</Text>
        ) : (
          <Text style={[styles.count, selected && styles.countOn]}>{count}</Text>
        )}
      </AppGradient>
    </ScalePress>
  );
}, sameData);

/**
 * The strip's negative margins work against its content's padding. Sideways, -16 and 16 cancel
 * out, so the first chip lines up with the rest of the page while the row scrolls up to 16 further
 * out. Vertically, a chip of 40 plus 2 * 16 makes the strip 72 tall, but with margins of -12 it
 * takes up only 48 in the layout. Change these values together. In `raised`, `shadowOpacity` must
 * follow the spread to override the card's value.
 */
const styles = StyleSheet.create({
  flexible: { flex: 1 },
  head: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  title: { color: colors.text, fontSize: 19, fontWeight: '800' },
  clear: { color: ACCENT, fontSize: 14, fontWeight: '700' },
  clearOff: { color: '#B6C0CF' },
  body: { flexShrink: 1, flexGrow: 0, marginBottom: spacing.lg },
  heading: { marginTop: 18, marginBottom: 9, color: '#7B8BA5', fontSize: 11.5, fontWeight: '800', letterSpacing: 0.8 },
  choices: { flexDirection: 'row', gap: 8 },
  wrapped: { flexWrap: 'wrap' },
  wide: { flex: 1 },
  chip: { minHeight: 40, justifyContent: 'center', paddingHorizontal: 15, borderRadius: 20 },
  chipOff: { borderWidth: 1, borderColor: '#DCE3ED' },
  chipText: { color: '#1D2E4C', fontSize: 13.5, fontWeight: '700', textAlign: 'center' },
  onDark: { color: '#FFFFFF' },
  card: { borderRadius: 18, borderWidth: 1, borderColor: '#E3E9F2', backgroundColor: '#F8FAFD' },
  hairline: { height: 1, marginHorizontal: 14, backgroundColor: '#E3E9F2' },
  toggleRow: { flexDirection: 'row', alignItems: 'center', gap: 12, padding: 14 },
  toggleTitle: { color: colors.text, fontSize: 14.5, fontWeight: '700' },
  toggleLine: { marginTop: 1, color: colors.textMuted, fontSize: 12, lineHeight: 16 },
  track: { width: 46, height: 28, padding: 3, borderRadius: 14, backgroundColor: '#CBD5E1' },
  trackOn: { alignItems: 'flex-end', backgroundColor: ACCENT },
  knob: { width: 22, height: 22, borderRadius: 11, backgroundColor: '#FFFFFF' },
  apply: { height: 52, alignItems: 'center', justifyContent: 'center', borderRadius: 18 },
  applyText: { color: '#FFFFFF', fontSize: 16, fontWeight: '800' },
  // The strip clips whatever is outside it. It is taller than its chips, so that the selected chip's shadow shows.
  strip: { marginHorizontal: -16, marginVertical: -12, flexGrow: 0 },
  stripContent: { gap: 8, paddingHorizontal: 16, paddingVertical: 16 },
  gameChip: { flexDirection: 'row', alignItems: 'center', gap: 7, height: 40, paddingHorizontal: 6, borderRadius: 20 },
  raised: { borderRadius: 20, ...shadows.card, shadowOpacity: 0.28 },
  gameTile: { overflow: 'hidden' },
  gameName: { color: '#1D2E4C', fontSize: 13, fontWeight: '700' },
  count: {
    minWidth: 22,
    paddingHorizontal: 6,
    paddingVertical: 2,
    borderRadius: 10,
    overflow: 'hidden',
    color: '#5B6B84',
    fontSize: 11,
    fontWeight: '800',
    textAlign: 'center',
    backgroundColor: '#EDF1F7',
    fontVariant: ['tabular-nums'],
  },
  countOn: { color: '#FFFFFF', backgroundColor: 'rgba(255,255,255,0.18)' },
  soon: {
    paddingHorizontal: 7,
    paddingVertical: 3,
    borderRadius: 9,
    overflow: 'hidden',
    color: '#FFD35E',
    fontSize: 9,
    fontWeight: '800',
    backgroundColor: '#14223F',
  },
  locked: { opacity: 0.6 },
});
