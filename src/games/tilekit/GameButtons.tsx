/*
 * Draws raised push buttons, small pictures of tiles, and the pair of buttons that sort a player's
 * tiles. GameButton derives the sizes of its parts from the given height, estimates a font size
 * that fits the width, and then layers an optional halo, a base and a face that slides down while
 * pressed. SortButtons splits its area between two such buttons and leaves out their tile pictures
 * where there is too little height.
 */
import { memo } from 'react';
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import Animated from 'react-native-reanimated';
import { AppGradient } from '../../ui/AppGradient';
import { backAndForthAnimation } from '../../ui/bakedAnimation';
import { GameIcon, type GameIconName } from '../../ui/GameIcon';
import { MultiTouchButton } from '../../ui/MultiTouchButton';
import { memoWithStableCallbacks } from '../../ui/memoWithStableCallbacks';
import { T } from '../../ui/tableTokens';
import type { ArrangeMode, Tile } from './rules/tiles';
import { TileView } from './TileView';

/**
 * The face is a gradient of three colors over a darker base. The ink colors the label and icon,
 * and the well lies behind a tile glyph.
 */
const TONES = {
  coral: { face: ['#FF9A86', '#F2634F', '#D8432F'], base: '#962A1C', ink: '#FFFFFF', well: 'rgba(90, 18, 8, 0.28)' },
  gold: { face: ['#FFE9A0', '#F8C64A', '#E3A11B'], base: '#946108', ink: '#3A2300', well: 'rgba(110, 70, 0, 0.22)' },
  navy: { face: ['#3C5C92', '#26406E', '#182B4E'], base: '#0B1630', ink: '#FFE7A6', well: 'rgba(0, 0, 0, 0.28)' },
} as const;

/** How much of the base shows below the face, and how far a press pushes the face down. */
const BASE_DEPTH = 4;
/**
 * Less than the depth of the base, so a strip of 4 − 3 = 1 stays visible under a pressed face.
 */
const PRESS_DEPTH = 3;

export interface GameButtonProps {
  /** A newline starts a second line. */
  label: string;
  a11yLabel?: string;
  onPress: () => void;
  tone: keyof typeof TONES;
  /**
   * Takes precedence over the icon if both are given.
   */
  glyph?: ArrangeMode;
  icon?: GameIconName;
  /** Highlights the player's next useful move. */
  glow?: boolean;
  /** Dims the button without disabling it, because pressing it explains why the action isn't possible. */
  dim?: boolean;
  layout?: 'row' | 'stack';
  /** Size of the whole button, including its base. */
  width: number;
  height: number;
  /**
   * Applied last, so it can override the size and the dimming.
   */
  style?: StyleProp<ViewStyle>;
}

/** Returns the sizes of the parts of a button with the given height. */
function buttonSizes(height: number, layout: 'row' | 'stack', picture: boolean, lines: number) {
  // With a height of 48 the face is 44. In a row, the picture is then capped at 24 and the label
  // at 15; in a stack with a picture, they are about 18.5 and 10.6.
  const face = height - BASE_DEPTH;
  const clamp = (min: number, value: number, max: number) => Math.max(min, Math.min(max, value));
  // Without a picture, the lines share the face less 6, each taking 1.15 times the font size, as
  // in the label's line height. A height of 30 with two lines gives 20 / 2.3 ≈ 8.7, which is
  // raised to 9.
  const stacked = picture ? 0.24 * face : (face - 6) / (lines * 1.15);
  return {
    face,
    radius: Math.min(16, Math.round(0.36 * face)),
    picture: clamp(12, (layout === 'stack' ? 0.42 : 0.56) * face, 24),
    label: layout === 'stack' ? clamp(9, stacked, 12) : clamp(11, 0.36 * face, 15),
  };
}

/**
 * Returns the font size at which a label fits, from 75% to 100% of `size`. Browsers don't shrink text that is too wide,
 * so the width is estimated from the number of letters, for bold capitals.
 */
function labelSize(size: number, label: string, maxWidth: number): number {
  const letters = Math.max(...label.split('\n').map((line) => line.length));
  // The 0.5 is the letter spacing of the label style. Six letters at size 12 need 6 × 7.7 = 46.2,
  // so a width of 40 gives about 10.4. An empty label needs 0, and the division by zero yields
  // Infinity, which leaves the size unchanged.
  const needed = letters * (0.6 * size + 0.5);
  return size * Math.max(0.75, Math.min(1, maxWidth / needed));
}

export const GameButton = memoWithStableCallbacks(function GameButton(props: GameButtonProps) {
  const { label, a11yLabel = label, onPress, tone, glyph, icon, glow = false, dim = false, layout = 'row' } = props;
  const { width, height, style } = props;
  const { face, base, ink, well } = TONES[tone];
  const lines = label.split('\n').length;
  const sizes = buttonSizes(height, layout, Boolean(glyph ?? icon), lines);
  const { radius } = sizes;
  // Shared by the base and the face. The base starts BASE_DEPTH lower, so together they fill
  // exactly the button's height.
  const surface = { height: sizes.face, borderRadius: radius };
  const glyphH = Math.round(sizes.picture);
  // Approximates the width that TileGlyph will take. At height 20 its tiles are 15 wide: a pair
  // takes 15 + 2 + 15 = 32, which is 1.6 × 20, and a run takes 45 − 4 = 41, close to 2.1 × 20.
  const pictureW = glyph ? (glyph === 'series' ? 2.1 : 1.6) * glyphH : icon ? 0.85 * sizes.picture : 0;
  // Subtracts the paddings of the content style, 2 × 6 in a row or 2 × 3 in a stack. In a row, the
  // picture and the gap of 7 also go, but without a picture there is no gap.
  const maxWidth = layout === 'row' ? width - 12 - (pictureW && pictureW + 7) : width - 6;
  const fontSize = labelSize(sizes.label, label, maxWidth);
  return (
    <MultiTouchButton
      accessibilityRole="button"
      accessibilityLabel={a11yLabel}
      hitSlop={4}
      onPress={onPress}
      style={[{ width, height }, dim && styles.dim, style]}
    >
      {({ pressed }) => (
        <>
          {glow ? <Animated.View style={[styles.halo, { borderRadius: radius + 4 }, HALO_BREATH]} /> : null}
          <View style={[styles.base, surface, { backgroundColor: base }]} />
          <AppGradient colors={face} style={[styles.face, surface, pressed && styles.pressed]}>
            <AppGradient colors={GLOSS} style={styles.gloss} />
            <View style={[styles.content, layout === 'row' ? styles.row : styles.stack]}>
              {glyph ? (
                <View style={{ borderRadius: Math.round(0.28 * glyphH), backgroundColor: well }}>
                  <TileGlyph kind={glyph} height={glyphH} />
                </View>
              ) : icon ? (
                <GameIcon name={icon} size={Math.round(0.85 * sizes.picture)} color={ink} strokeWidth={2.6} />
              ) : null}
              {label ? (
                <Text
                  allowFontScaling={false}
                  numberOfLines={lines}
                  adjustsFontSizeToFit
                  minimumFontScale={0.75}
                  style={[
                    styles.label,
                    { color: ink, fontSize, lineHeight: Math.round(1.15 * sizes.label) },
                    tone !== 'gold' && styles.engraved,
                  ]}
                >
                  {label}
                </Text>
              ) : null}
            </View>
            <View style={[styles.rim, { borderRadius: radius }]} />
          </AppGradient>
        </>
      )}
    </MultiTouchButton>
  );
});

/**
 * Read only when a button renders, so it can be declared below the component.
 */
const GLOSS = ['rgba(255, 255, 255, 0.42)', 'rgba(255, 255, 255, 0.06)'];

const HALO_BREATH = backAndForthAnimation(
  { opacity: 0.4, transform: [{ scale: 1 }] },
  { opacity: 1, transform: [{ scale: 1.04 }] },
  700,
);

/**
 * The ids serve as React keys, so they must differ within a glyph, even for the two equal tiles of
 * a pair.
 */
const GLYPHS: Record<ArrangeMode, Tile[]> = {
  series: [1, 2, 3].map((value) => ({ id: `glyph-s${value}`, color: 'red', value })),
  pairs: [1, 2].map((copy) => ({ id: `glyph-p${copy}`, color: 'blue', value: 7 })),
};

interface TileGlyphProps {
  kind: keyof typeof GLYPHS;
  height: number;
  arrow?: 'up' | 'down';
}

/** A run or a pair of tiles, small enough for a button. */
export const TileGlyph = memo(function TileGlyph({ kind, height, arrow }: TileGlyphProps) {
  const width = Math.round(0.74 * height);
  // A negative margin makes the tiles of a run overlap, while a pair stays 2 apart. It applies
  // from the second tile on.
  const spacing = kind === 'series' ? -Math.round(0.1 * width) : 2;
  return (
    <View style={styles.glyph}>
      {(GLYPHS[kind] ?? GLYPHS.pairs).map((tile, i) => (
        <View key={tile.id} style={[styles.glyphTile, i > 0 && { marginLeft: spacing }]}>
          <TileView tile={tile} width={width} height={height} />
        </View>
      ))}
      {arrow ? (
        <View style={styles.arrow}>
          <GameIcon
            name={arrow === 'up' ? 'arrowUp' : 'arrowDown'}
            size={Math.max(10, Math.round(0.55 * height))}
            color={T.gold}
            strokeWidth={3}
          />
        </View>
      ) : null}
    </View>
  );
});

export interface SortButtonsProps {
  onSort: (kind: ArrangeMode) => void;
  /** Size of the area for both buttons. */
  width: number;
  height: number;
  vertical?: boolean;
}

/**
 * Used both in the size calculation and in the style. If the two differed, the buttons would no
 * longer fit the area.
 */
const GAP = 6;
const SORTS = [
  { kind: 'series', label: 'SIRALI DİZ', a11yLabel: 'Sıralı diz' },
  { kind: 'pairs', label: 'ÇİFT DİZ', a11yLabel: 'Çift diz' },
] as const;

export const SortButtons = memoWithStableCallbacks(function SortButtons({
  onSort,
  width,
  height,
  vertical = false,
}: SortButtonsProps) {
  // Rounded down so that both buttons and the gap never exceed the width: 201 gives 97 each, 200
  // in total.
  const w = vertical ? width : Math.floor((width - GAP) / 2);
  const h = vertical ? Math.min(48, Math.floor((height - GAP) / 2)) : height;
  // Side by side, the label always breaks at its space and no glyph is drawn. One above the other,
  // the area must be at least 2 × 40 + 6 = 86 high for the glyph and a label on one line.
  const isRoomy = vertical && h >= 40;
  return (
    <View style={[styles.sorts, vertical ? null : styles.sideBySide]}>
      {SORTS.map(({ kind, label, a11yLabel }) => (
        <GameButton
          key={kind}
          label={isRoomy ? label : label.replace(' ', '\n')}
          a11yLabel={a11yLabel}
          tone="navy"
          layout="stack"
          glyph={isRoomy ? kind : undefined}
          width={w}
          height={h}
          onPress={() => onSort(kind)}
        />
      ))}
    </View>
  );
});

/**
 * The paddings and gap of the row and stack styles and the label's letter spacing are repeated as
 * numbers in the width estimates above, so they have to change together.
 */
const styles = StyleSheet.create({
  dim: { opacity: 0.5 },
  halo: {
    position: 'absolute',
    left: -4,
    top: -4,
    right: -4,
    bottom: -2,
    borderWidth: 2.5,
    borderColor: '#FFD35E',
    backgroundColor: 'rgba(255, 211, 94, 0.16)',
    pointerEvents: 'none',
  },
  base: { position: 'absolute', left: 0, right: 0, top: BASE_DEPTH },
  face: { position: 'absolute', left: 0, right: 0, top: 0 },
  pressed: { transform: [{ translateY: PRESS_DEPTH }] },
  gloss: { position: 'absolute', left: 0, right: 0, top: 0, height: '50%' },
  rim: {
    ...StyleSheet.absoluteFill,
    borderWidth: 1,
    borderColor: 'rgba(255, 255, 255, 0.30)',
    pointerEvents: 'none',
  },
  content: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  row: { flexDirection: 'row', gap: 7, paddingHorizontal: 6 },
  stack: { gap: 2, paddingHorizontal: 3 },
  label: { flexShrink: 1, fontWeight: '900', letterSpacing: 0.5, textAlign: 'center' },
  engraved: { textShadowColor: 'rgba(0, 0, 0, 0.35)', textShadowOffset: { width: 0, height: 1 }, textShadowRadius: 2 },
  glyph: { flexDirection: 'row', alignItems: 'center' },
  glyphTile: { boxShadow: '0px 1px 2px rgba(0, 0, 0, 0.35)', borderRadius: 2 },
  arrow: { marginLeft: 2 },
  sorts: { gap: GAP },
  sideBySide: { flexDirection: 'row' },
});
