/*
 * Shows the list of places in a bottom sheet and turns a player's choice into a guess. A tap on a
 * tile only stores its id in the sheet's state, and the button at the bottom passes that id to
 * `onGuess`, so a guess takes two taps. The sheet never hides itself: the parent owns `visible`
 * and reacts to `onGuess` and `onClose`. The places that the player has ruled out come last and
 * look faded, but they can still be chosen. Landscape gets a wider sheet, lower tiles and a list
 * that fits the height of the window.
 */
import { useState } from 'react';
import { ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native';
import { TableText } from '../../table/match/tableText';
import { AppGradient } from '../../ui/AppGradient';
import { toggleButtonProps } from '../../ui/aria';
import { BottomSheet } from '../../ui/BottomSheet';
import { formatSpokenTimeLeft } from '../../ui/format';
import { useAppSafeArea } from '../../ui/insets';
import { MultiTouchButton } from '../../ui/MultiTouchButton';
import { PinIcon } from '../social/icons';
import { clockText } from '../social/PhaseHeader';
import type { CasusPlace } from './rules/places';

interface GuessSheetProps {
  visible: boolean;
  places: readonly CasusPlace[];
  /** Ids of the places that the player has ruled out */
  crossed: readonly string[];
  /** The spy was caught and has only this guess left. */
  lastChance: boolean;
  /**
   * Null leaves out the clock.
   */
  leftMs: number | null;
  /**
   * Called with the id of the selected place, and only from the confirm button. Selecting a tile
   * doesn't call it.
   */
  onGuess: (id: string) => void;
  onClose: () => void;
}

const LEFT_TO_RIGHT = { start: { x: 0, y: 0 }, end: { x: 1, y: 0 } };

/** Mounts a new sheet whenever it opens, so that no place is selected at first. */
export const GuessSheet = ({ visible, ...props }: GuessSheetProps) => (visible ? <Sheet {...props} /> : null);

function Sheet({ places, crossed, lastChance, leftMs, onGuess, onClose }: Omit<GuessSheetProps, 'visible'>) {
  const { width, height } = useWindowDimensions();
  const insets = useAppSafeArea();
  // Holds the id and not the place, so it is still valid if `places` arrives as a new array. Null
  // keeps the confirm button disabled.
  const [chosen, setChosen] = useState<string | null>(null);
  const landscape = width > height;
  // Keeps the sheet inside the side insets. A window 667 wide with insets of 44 on both sides
  // gives 667 - 88 - 16 = 563.
  const landscapeWidth = { maxWidth: Math.min(680, width - insets.left - insets.right - 16) };
  // The 196 is the height kept for everything except the list. A window 375 high with a bottom
  // inset of 21 leaves 375 - 21 - 196 = 158 for the list, and below 96 it stops shrinking. This is
  // a maximum, so a short list takes less.
  const listHeight = landscape ? Math.max(96, height - insets.top - insets.bottom - 196) : 360;
  // Both filters keep the order of `places`, and each place passes exactly one of them, so no tile
  // is lost or doubled when the lists are joined.
  const likely = places.filter(({ id }) => !crossed.includes(id));
  const unlikely = places.filter(({ id }) => crossed.includes(id));
  // Undefined until a tile is selected, because no id equals null. The button then asks for a
  // place, both on screen and in its spoken label.
  const name = places.find(({ id }) => id === chosen)?.name;
  const confirmText = name ? `Tahmin et: ${name}` : 'Önce bir yer seç';
  return (
    <BottomSheet onClose={onClose} style={landscape && [styles.low, landscapeWidth]}>
      <View style={styles.head}>
        <TableText size={18} numberOfLines={1} adjustsFontSizeToFit style={styles.title}>
          {lastChance ? 'Son şansın: yeri tahmin et' : 'Yeri tahmin et'}
        </TableText>
        {leftMs === null ? null : (
          <TableText size={18} accessibilityLabel={formatSpokenTimeLeft(leftMs)} style={styles.time}>
            {clockText(leftMs)}
          </TableText>
        )}
      </View>
      <TableText size={12.5} numberOfLines={landscape ? 1 : 2} style={styles.note}>
        {lastChance
          ? 'Bilirsen casuslar kazanır. Bilemezsen oyundan çıkarsın.'
          : 'Tek hakkın var: doğruysa kazanırsın, yanlışsa oyuncular kazanır.'}
      </TableText>
      <ScrollView style={[styles.list, { maxHeight: listHeight }]} contentContainerStyle={styles.grid}>
        {[...likely, ...unlikely].map((place) => (
          <Tile
            key={place.id}
            name={place.name}
            landscape={landscape}
            chosen={place.id === chosen}
            crossed={crossed.includes(place.id)}
            onPress={() => setChosen(place.id)}
          />
        ))}
      </ScrollView>
      <MultiTouchButton
        accessibilityRole="button"
        accessibilityLabel={confirmText}
        aria-disabled={!chosen}
        disabled={!chosen}
        onPress={() => chosen && onGuess(chosen)}
        style={({ pressed }) => ({ opacity: chosen ? (pressed ? 0.8 : 1) : 0.45 })}
      >
        <AppGradient colors={['#DB2777', '#7C3AED']} {...LEFT_TO_RIGHT} style={styles.confirm}>
          <PinIcon size={17} color="#FFFFFF" />
          <TableText size={15.5} numberOfLines={1} adjustsFontSizeToFit style={styles.confirmText}>
            {confirmText}
          </TableText>
        </AppGradient>
      </MultiTouchButton>
    </BottomSheet>
  );
}

interface TileProps {
  name: string;
  landscape: boolean;
  chosen: boolean;
  crossed: boolean;
  onPress: () => void;
}

/**
 * The order of the styles matters: `chosen` follows `crossed`, so a ruled-out place that is
 * selected looks selected, and `chosenText` removes the line through its name.
 */
const Tile = ({ name, landscape, chosen, crossed, onPress }: TileProps) => (
  <MultiTouchButton
    touchAction="manipulation"
    accessibilityRole="button"
    accessibilityLabel={name}
    {...toggleButtonProps(chosen)}
    onPress={onPress}
    style={({ pressed }) => [
      styles.tile,
      landscape ? styles.wideTile : styles.tallTile,
      crossed && styles.crossed,
      chosen && styles.chosen,
      pressed && styles.pressed,
    ]}
  >
    <TableText
      size={13}
      numberOfLines={2}
      style={[styles.tileText, crossed && styles.crossedText, chosen && styles.chosenText]}
    >
      {name}
    </TableText>
  </MultiTouchButton>
);

/**
 * The tile widths decide the number of columns. In portrait, three tiles and two gaps take 3 ×
 * 31.5 + 2 × 1.8 = 98.1% of a row. In landscape, four tiles and three gaps take 4 × 23.6 + 3 × 1.8
 * = 99.8%. A wider tile or gap could push the last tile of a row onto the next one.
 */
const styles = StyleSheet.create({
  low: { maxHeight: '96%' },
  head: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  title: { flex: 1, color: '#1B2A4A', fontWeight: '900' },
  time: { color: '#DB2777', fontWeight: '900', fontVariant: ['tabular-nums'] },
  note: { marginTop: 2, marginBottom: 10, color: '#64748B', fontWeight: '700' },
  list: { flexShrink: 1, marginBottom: 12 },
  grid: { flexDirection: 'row', flexWrap: 'wrap', columnGap: '1.8%', rowGap: 7 },
  tile: {
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 4,
    borderWidth: 1.5,
    borderColor: '#E2E8F0',
    borderRadius: 13,
    backgroundColor: '#F8FAFC',
  },
  tallTile: { width: '31.5%', minHeight: 46 },
  wideTile: { width: '23.6%', minHeight: 40 },
  crossed: { borderColor: '#F1F5F9', backgroundColor: '#FFFFFF' },
  chosen: { borderColor: '#DB2777', backgroundColor: '#FCE7F3' },
  tileText: { color: '#1B2A4A', fontWeight: '800', textAlign: 'center' },
  crossedText: { color: '#94A3B8', textDecorationLine: 'line-through' },
  chosenText: { color: '#9D174D', textDecorationLine: 'none' },
  confirm: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    height: 52,
    paddingHorizontal: 20,
    borderRadius: 26,
  },
  confirmText: { flexShrink: 1, fontWeight: '900' },
  pressed: { opacity: 0.7 },
});
