/*
 * Puts a modal layer over its parent and reports one choice: a press on a colour button passes
 * that colour to `onPick`, and every way out calls `onCancel`. The buttons come from `RENK_ORDER`,
 * and each takes its colours and shape from `RENK_PALETTE`. The picker keeps no record of the
 * choice and doesn't close itself, so the parent has to stop rendering it after either callback.
 * Nearly all sizes are design units multiplied by `k`.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { StyleSheet, View } from 'react-native';
import Animated, { Easing, interpolate, useAnimatedStyle } from 'react-native-reanimated';
import { TableText } from '../../table/match/tableText';
import { MultiTouchButton, SheetBackdrop } from '../../ui/MultiTouchButton';
import { ScreenReaderFocusedHeading } from '../../ui/ScreenReaderFocusedHeading';
import { useBackButton } from '../../ui/useBackButton';
import { useEntrance } from './motion';
import { NAVY, RENK_ORDER, RENK_PALETTE } from './palette';
import { COLOR_NAMES, type RenkColor } from './rules/cards';
import { ColorShapeIcon } from './signs';

interface ColorPickerProps {
  /** Shown below the heading. */
  title: string;
  /**
   * Points per design unit. With `k` = 1.2, the portrait panel is 300 * 1.2 = 360 points wide.
   */
  k: number;
  /** Places all four colours in one row, for landscape. */
  wide?: boolean;
  /**
   * Called on each press of a colour button. Nothing here blocks a second press while the picker
   * is still mounted.
   */
  onPick(color: RenkColor): void;
  /**
   * Shared by the back button, the backdrop and the button below the colours, so it can't tell
   * which of them was used.
   */
  onCancel(): void;
}

/** Asks for the colour of a wild card. Covers the whole table. */
export function ColorPicker({ title, k, wide = false, onPick, onCancel }: ColorPickerProps) {
  useBackButton(true, onCancel);
  const progress = useEntrance(180, { easing: Easing.out(Easing.cubic) });
  // Fades and grows the panel together. Halfway through, at 0.5, the opacity is 0.5 and the scale
  // 0.95. Only the panel gets this style, so the backdrop is there at full strength from the first
  // frame.
  const openingStyle = useAnimatedStyle(() => ({
    opacity: progress.value,
    transform: [{ scale: interpolate(progress.value, [0, 1], [0.9, 1]) }],
  }));
  // The backdrop has to come before the panel, because later siblings lie on top and take the
  // touches first. The widths decide how the colours wrap. In portrait, 300 - 2 * 18 = 264 units
  // hold two buttons and a gap, 2 * 127 + 10 = 264. In landscape, 516 - 36 = 480 units hold all
  // four, 4 * 112 + 3 * 10 = 478. A change to the padding, the gap or a button's width has to keep
  // these sums.
  return (
    <View style={styles.layer} accessibilityViewIsModal aria-modal>
      <SheetBackdrop
        accessibilityRole="button"
        accessibilityLabel="Vazgeç"
        onPress={onCancel}
        style={styles.backdrop}
      />
      <Animated.View
        style={[styles.panel, { width: (wide ? 516 : 300) * k, borderRadius: 24 * k, padding: 18 * k }, openingStyle]}
      >
        <ScreenReaderFocusedHeading>
          <TableText size={18 * k} style={styles.heading}>
            Renk seç
          </TableText>
          <TableText size={12.5 * k} style={[styles.title, { marginBottom: 14 * k }]}>
            {title}
          </TableText>
        </ScreenReaderFocusedHeading>
        <View style={[styles.colors, { gap: 10 * k }]}>
          {RENK_ORDER.map((color) => (
            <ColorButton key={color} color={color} k={k} width={(wide ? 112 : 127) * k} onPick={onPick} />
          ))}
        </View>
        <MultiTouchButton
          accessibilityRole="button"
          accessibilityLabel="Vazgeç"
          onPress={onCancel}
          style={({ pressed }) => [
            styles.cancel,
            { height: 46 * k, borderRadius: 23 * k, marginTop: 14 * k },
            pressed && styles.pressed,
          ]}
        >
          <TableText size={14.5 * k} style={styles.cancelText}>
            Vazgeç
          </TableText>
        </MultiTouchButton>
      </Animated.View>
    </View>
  );
}

interface ColorButtonProps {
  color: RenkColor;
  k: number;
  /**
   * Already multiplied by `k`, unlike the heights, which are scaled in the button itself.
   */
  width: number;
  onPick(color: RenkColor): void;
}

function ColorButton({ color, k, width, onPick }: ColorButtonProps) {
  // `mid` is the position of the middle stop of the gradient, so `body` needs exactly three
  // colours and `mid` has to lie between 0 and 1.
  const { body, mid, edge, shape } = RENK_PALETTE[color];
  // Shared by the coloured face and the darker slab behind it. The slab sits 4 units lower, so a
  // strip of it shows below the face as the button's thickness. 60 + 4 gives the button's height
  // of 64.
  const slabSize = { height: 60 * k, borderRadius: 16 * k };
  return (
    <MultiTouchButton
      accessibilityRole="button"
      accessibilityLabel={`Rengi ${COLOR_NAMES[color]} yap`}
      onPress={() => onPick(color)}
      style={({ pressed }) => [{ width, height: 64 * k }, pressed && styles.pressed]}
    >
      <View style={[styles.slab, slabSize, { top: 4 * k, backgroundColor: edge }]} />
      <LinearGradient
        colors={body}
        locations={[0, mid, 1]}
        start={{ x: 0.33, y: 0 }}
        end={{ x: 0.67, y: 1 }}
        style={[styles.slab, styles.face, slabSize, { gap: 7 * k }]}
      >
        <ColorShapeIcon shape={shape} size={18 * k} fill="#FFFFFF" />
        <TableText size={16 * k} style={styles.name}>
          {COLOR_NAMES[color]}
        </TableText>
      </LinearGradient>
    </MultiTouchButton>
  );
}

const styles = StyleSheet.create({
  layer: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center' },
  backdrop: { ...StyleSheet.absoluteFill, backgroundColor: 'rgba(8, 12, 28, 0.62)' },
  panel: { backgroundColor: '#FFFFFF' },
  heading: { color: NAVY, fontWeight: '900', textAlign: 'center' },
  title: { marginTop: 2, color: '#64748B', fontWeight: '700', textAlign: 'center' },
  // In portrait, the buttons fill their row exactly. The negative margin leaves space for rounding. Without it, some
  // phones would put each colour on a row of its own.
  colors: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', marginHorizontal: -1 },
  slab: { position: 'absolute', left: 0, right: 0 },
  face: { top: 0, flexDirection: 'row', alignItems: 'center', justifyContent: 'center' },
  name: {
    fontWeight: '900',
    textShadowColor: 'rgba(0, 0, 0, 0.3)',
    textShadowOffset: { width: 0, height: 1 },
    textShadowRadius: 2,
  },
  cancel: { alignItems: 'center', justifyContent: 'center', backgroundColor: '#F3F5F9' },
  cancelText: { color: NAVY, fontWeight: '900' },
  pressed: { opacity: 0.85 },
});
