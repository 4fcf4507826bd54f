/*
 * Shows the possible places as a scrolling grid under a title row with a hint and a count. For a
 * spy, the cells are buttons that report their id through `onCross`; for others they are plain
 * labels. The list doesn't store what is ruled out: the caller changes `crossed`, and the new
 * array comes back as a prop and strikes the cell. `CasusPlaces` turns the id lists into flags for
 * each cell, and `Place` picks the look from them.
 */
import { memo } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { TableText } from '../../table/match/tableText';
import { AppGradient } from '../../ui/AppGradient';
import { toggleButtonProps } from '../../ui/aria';
import { IGNORE_LONG_PRESS_PROPS, MultiTouchButton } from '../../ui/MultiTouchButton';
import { PinIcon } from '../social/icons';
import { LineText } from '../social/LineText';
import type { CasusPlace } from './rules/places';

/**
 * Widths of a cell by number of columns. Each row adds up to less than 100%, and `space-between`
 * turns the rest into gaps: four cells take 93.6%, which leaves 6.4% for three gaps. With a sum
 * above 100%, the last cell would wrap to the next row.
 */
const CELL_WIDTHS = { 2: '48%', 3: '31%', 4: '23.4%' } as const;
const DIAGONAL = { start: { x: 0, y: 0 }, end: { x: 1, y: 1 } };

/** If the list has less height than this, its title gives way to a row of places. */
const MIN_HEIGHT_WITH_TITLE = 60;

interface CasusPlacesProps {
  places: readonly CasusPlace[];
  /** Id of the place to mark */
  mine?: string | null;
  /** The player may rule places out. */
  spy: boolean;
  /** Ids of the places that a spy has ruled out. Only this phone knows them. */
  crossed: readonly string[];
  /** Must be stable, because the cells are memoized. */
  onCross: (id: string) => void;
  /** Ids of the places that a spy guessed wrongly */
  wrong?: readonly string[];
  scale: number;
  /**
   * Height of the whole box, padding included. Places that don't fit are reached by scrolling.
   */
  height: number;
  /**
   * With fewer than 4 columns, the hint in the title row gets smaller text on two lines. The
   * number also decides how many empty cells end the grid: 10 places in 4 columns need 2, and 12
   * need none, because the outer remainder turns 4 into 0.
   */
  columns?: 2 | 3 | 4;
}

export function CasusPlaces(props: CasusPlacesProps) {
  const { places, mine, spy, crossed, onCross, wrong = [], scale: s, height, columns = 4 } = props;
  // Filters the places instead of subtracting lengths, so an id in `crossed` that is repeated or
  // not in the list can't distort the count. Only a spy sees this number.
  const leftCount = places.filter(({ id }) => !crossed.includes(id)).length;
  return (
    <View style={[styles.box, { height, padding: 8 * s, gap: 6 * s, borderRadius: 16 * s }]}>
      <View style={[styles.row, { gap: 5 * s }, height < MIN_HEIGHT_WITH_TITLE * s && styles.leftOut]}>
        <PinIcon size={13 * s} />
        <LineText size={12 * s} style={styles.title}>
          Olası yerler
        </LineText>
        <TableText
          size={(columns === 4 ? 10 : 8.5) * s}
          numberOfLines={columns === 4 ? 1 : 2}
          style={[styles.hint, { lineHeight: (columns === 4 ? 13 : 10) * s }]}
        >
          {spy ? 'Olmayanların üstünü çiz' : 'Casus bunlardan birini tahmin edecek'}
        </TableText>
        <View style={[styles.count, { paddingHorizontal: 7 * s, borderRadius: 8 * s }]}>
          <LineText size={10 * s} style={styles.countText}>
            {spy ? `${leftCount} kaldı` : `${places.length} yer`}
          </LineText>
        </View>
      </View>
      <ScrollView
        nestedScrollEnabled
        keyboardShouldPersistTaps="handled"
        showsVerticalScrollIndicator={false}
        style={styles.list}
      >
        <View style={[styles.grid, { rowGap: 6 * s }]}>
          {places.map(({ id, name }) => (
            <Place
              key={id}
              id={id}
              name={name}
              width={CELL_WIDTHS[columns]}
              scale={s}
              marked={id === mine}
              missed={wrong.includes(id)}
              struck={crossed.includes(id) || wrong.includes(id)}
              onCross={spy ? onCross : undefined}
            />
          ))}
          {/* Empty cells keep the last row aligned with the columns above. */}
          {Array.from({ length: (columns - (places.length % columns)) % columns }, (_, i) => (
            <View key={i} style={{ width: CELL_WIDTHS[columns] }} />
          ))}
        </View>
      </ScrollView>
    </View>
  );
}

interface PlaceProps extends CasusPlace {
  width: (typeof CELL_WIDTHS)[2 | 3 | 4];
  scale: number;
  marked: boolean;
  missed: boolean;
  /**
   * True for a place that is ruled out or was guessed wrongly, so a `missed` place is `struck` as
   * well.
   */
  struck: boolean;
  /**
   * Its presence makes the cell a button.
   */
  onCross?: (id: string) => void;
}

/**
 * `memo` compares props one by one. The cell therefore gets flags instead of the id arrays: a new
 * `crossed` array would render every cell again, while a flag changes only for the place that was
 * tapped.
 */
const Place = memo(function Place({ id, name, width, scale: s, marked, missed, struck, onCross }: PlaceProps) {
  const cell = { height: 30 * s, borderRadius: 9 * s, paddingHorizontal: 4 * s };
  // A long name shrinks to 0.72 of its size at most, which is 7.56 at scale 1.
  const text = { size: 10.5 * s, adjustsFontSizeToFit: true, minimumFontScale: 0.72 };
  // Checked first, so a marked place looks the same even if it is struck or missed, and it can't
  // be pressed.
  if (marked) {
    return (
      <View accessible accessibilityLabel={`${name}, gizli yer`} style={{ width }}>
        <AppGradient colors={['#818CF8', '#4338CA']} {...DIAGONAL} style={[styles.cell, cell, { gap: 2 * s }]}>
          <PinIcon size={10 * s} color="#4338CA" fill="#FFFFFF" />
          <LineText {...text} style={[styles.name, styles.markedName]}>
            {name}
          </LineText>
        </AppGradient>
      </View>
    );
  }
  // The order of the styles matters: `missedName` comes last and replaces the grey of `struckName`
  // with red, but the line through the name stays.
  const content = (
    <TableText
      {...text}
      numberOfLines={1}
      style={[styles.name, { lineHeight: 14 * s }, struck && styles.struckName, missed && styles.missedName]}
    >
      {name}
    </TableText>
  );
  const style = [styles.cell, styles.plain, cell, { width }, struck && styles.struck];
  // Without a handler, the label is just the name, so a screen reader doesn't announce an action
  // that isn't there.
  if (!onCross) {
    return (
      <View accessible accessibilityLabel={name} style={style}>
        {content}
      </View>
    );
  }
  // The grid lies in a scroll view, so `pan-y` leaves vertical drags to the browser for scrolling.
  // The slop of 3 is half the gap between rows at scale 1, so the touch areas of two rows meet
  // there without overlapping.
  return (
    <MultiTouchButton
      {...IGNORE_LONG_PRESS_PROPS}
      touchAction="pan-y"
      accessibilityRole="button"
      accessibilityLabel={struck ? `${name}, elendi; geri al` : `${name}, üstünü çiz`}
      {...toggleButtonProps(struck)}
      hitSlop={3}
      onPress={() => onCross(id)}
      style={({ pressed }) => [style, pressed && styles.pressed]}
    >
      {content}
    </MultiTouchButton>
  );
});

/**
 * `name` may shrink, which keeps the pin beside a long marked name inside the cell.
 */
const styles = StyleSheet.create({
  box: { borderWidth: 1, borderColor: '#E2E8F0', backgroundColor: '#FFFFFF' },
  row: { flexDirection: 'row', alignItems: 'center' },
  leftOut: { display: 'none' },
  title: { color: '#1B2A4A', fontWeight: '900' },
  hint: { flex: 1, minWidth: 0, color: '#64748B', fontWeight: '700' },
  count: { paddingVertical: 1, backgroundColor: '#EEF2FF' },
  countText: { color: '#4338CA', fontWeight: '900' },
  list: { flex: 1 },
  grid: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-between' },
  cell: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center' },
  plain: { borderWidth: 1, borderColor: '#E2E8F0', backgroundColor: '#F8FAFC' },
  struck: { borderColor: '#F1F5F9', backgroundColor: '#FFFFFF' },
  name: { flexShrink: 1, color: '#1B2A4A', fontWeight: '700', textAlign: 'center' },
  markedName: { color: '#FFFFFF', fontWeight: '900' },
  struckName: { color: '#94A3B8', textDecorationLine: 'line-through' },
  missedName: { color: '#F87171' },
  pressed: { opacity: 0.6 },
});
