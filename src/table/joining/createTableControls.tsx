/*
 * Draws the controls with which a player sets up a table: segmented choices, game cards, info
 * chips, a glowing microphone and step buttons. The choice controls keep no selection of their
 * own. The parent passes in what is selected, a press goes back through a callback, and the
 * highlight moves when the parent renders again with the new value. Selected cells and cards share
 * the same navy gradient ground, laid behind their content, with text colours switched to suit it.
 * The one piece of local state is the opacity of the glowing microphone, which an effect starts
 * and resets.
 */
import { memo, useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, {
  cancelAnimation,
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withRepeat,
  withTiming,
} from 'react-native-reanimated';
import Svg, { Path } from 'react-native-svg';
import { GAMES, type GameKey } from '../../core/catalog';
import { AppGradient } from '../../ui/AppGradient';
import { ScalePress } from '../../ui/Buttons';
import { Text } from '../../ui/boxedText';
import { FitText } from '../../ui/FitText';
import { Pressable } from '../../ui/Pressable';
import { colors, radii, shadows, spacing } from '../../ui/theme';
import { dot, GameTile, MicGlyph } from '../gameGlyphs';
import { GAME_LOOK, lookRgba, peopleText } from '../gameLooks';

/**
 * Kept at module level so that the gradient receives the same array on every render instead of a
 * new one.
 */
const NAVY = [colors.primaryDark, colors.primaryDarker] as const;

export interface SegOption<Id extends string = string> {
  /**
   * Doubles as the React key, so ids must be unique within one control. Two options with the same
   * id would also both be drawn as selected.
   */
  id: Id;
  /**
   * Serves as the visible text and as the name a screen reader speaks. A long label may shrink to
   * 0.8 of its size, from 13 down to 10.4.
   */
  label: string;
  disabled?: boolean;
  /**
   * Small extra text after the label. It is left out while the option is selected, because its
   * accent colour is meant for the pale ground.
   */
  tag?: string;
}

/**
 * `Id` is inferred from the call, so `value` and the argument of `onChange` are limited to the ids
 * that the options may have.
 */
interface SegProps<Id extends string> {
  options: readonly SegOption<Id>[];
  /**
   * If it matches no option, no cell is highlighted and nothing is reported.
   */
  value: Id;
  /**
   * Also runs when the player presses the option that is already selected, so a handler with side
   * effects must compare the ids itself.
   */
  onChange: (id: Id) => void;
}

/** A segmented control: a row of choices, one of which is selected. */
export function Seg<Id extends string>({ options, value, onChange }: SegProps<Id>) {
  return (
    <View style={styles.seg}>
      {options.map(({ id, label, disabled = false, tag }) => {
        // Derived on each render rather than stored. A disabled option can be selected too: it
        // then keeps the navy ground, but its text takes the disabled colour, since that style
        // comes last.
        const selected = id === value;
        return (
          <ScalePress
            key={id}
            activeScale={0.96}
            accessibilityLabel={label}
            accessibilityRole="radio"
            aria-checked={selected}
            disabled={disabled}
            style={[styles.segCell, disabled && styles.segOff]}
            onPress={() => onChange(id)}
          >
            {selected ? <AppGradient colors={NAVY} style={StyleSheet.absoluteFill} /> : null}
            <FitText
              minimumFontScale={0.8}
              style={[styles.segText, selected && styles.segTextOn, disabled && styles.segTextOff]}
            >
              {label}
            </FitText>
            {tag && !selected ? <Text style={styles.segTag}>{tag}</Text> : null}
          </ScalePress>
        );
      })}
    </View>
  );
}

// ---- The two classic games, when a table is edited

const CLASSIC = {
  okey101: {
    title: '101 Okey',
    line: 'Aç, işle, cezayı az al',
    tiles: [
      { sign: '1', color: '#D7262F', turn: '-6deg' },
      { sign: '0', color: '#1A2030', turn: '0deg' },
      { sign: '1', color: '#1B5FCF', turn: '6deg' },
    ],
  },
  okey: {
    title: 'Okey',
    line: '14 taşı diz, 15.’yi at',
    tiles: ['5', '6', '7', '★'].map((sign) => ({ sign, color: sign === '★' ? '#D7262F' : '#E08600', turn: '0deg' })),
  },
} as const;

/**
 * Follows the keys of `CLASSIC`, so a game added there is accepted by the cards at once. It then
 * needs a title, a line and tiles, since the card reads all three.
 */
type ClassicGame = keyof typeof CLASSIC;

interface GameCardProps {
  type: ClassicGame;
  selected: boolean;
  /**
   * Blocks presses and dims the card. It is independent of `selected`, so a card can show the
   * current game and still refuse to change it.
   */
  disabled: boolean;
  /** Whether the game isn't offered yet. */
  soon?: boolean;
  onPress: () => void;
}

/**
 * Purely a view of its props: the card doesn't report which game it stands for, so the caller
 * binds that into `onPress`.
 */
export function GameCard({ type, selected, disabled, soon = false, onPress }: GameCardProps) {
  const { title, line } = CLASSIC[type];
  // `soon` replaces the subtitle and does nothing else. A caller that wants the card to be
  // unpressable must pass `disabled` as well.
  const subtitle = soon ? 'Yakında' : line;
  return (
    <ScalePress
      activeScale={0.97}
      accessibilityLabel={title}
      accessibilityRole="radio"
      aria-checked={selected}
      disabled={disabled}
      style={[styles.gameCard, disabled && styles.dimmed]}
      onPress={onPress}
    >
      {selected ? <AppGradient colors={NAVY} style={StyleSheet.absoluteFill} /> : null}
      <GameArt type={type} on={selected} />
      <Text style={[styles.gameTitle, selected && styles.onNavy]}>{title}</Text>
      <Text numberOfLines={1} style={[styles.gameLine, selected && styles.onNavySoft]}>
        {subtitle}
      </Text>
      {selected ? <CheckBadge /> : null}
    </ScalePress>
  );
}

/**
 * Draws the tiles in a row from `CLASSIC`. For `okey` a thin bar is added below them as a rack,
 * while the `okey101` tiles stand alone, with the outer two turned by 6 degrees either way.
 */
export function GameArt({ type, on }: { type: ClassicGame; on: boolean }) {
  // One colour for the tile borders and the rack, so that both change together when the card is
  // selected.
  const edge = on ? colors.coinGold : '#E6DCC6';
  return (
    <View style={styles.art}>
      <View style={styles.artTiles}>
        {CLASSIC[type].tiles.map(({ sign, color, turn }, index) => (
          <View
            key={index}
            style={[
              styles.artTile,
              { borderColor: edge, backgroundColor: on ? '#FFF8EA' : '#FFFDF8', transform: [{ rotate: turn }] },
            ]}
          >
            <Text style={[styles.artSign, { color }]}>{sign}</Text>
          </View>
        ))}
      </View>
      {type === 'okey' ? <View style={[styles.artRack, { backgroundColor: edge }]} /> : null}
    </View>
  );
}

/**
 * Positioned absolutely in the top right corner of the card that renders it, so its appearance
 * doesn't shift the centred content.
 */
const CheckBadge = () => (
  <View style={styles.check}>
    <Text style={styles.checkText}>✓</Text>
  </View>
);

// ---- The games to choose from for a new table

interface GamePickCardProps {
  game: GameKey;
  selected: boolean;
  /**
   * Disables the press, dims the card, adds the badge, and puts the "coming soon" text in place of
   * the number of people and in the accessibility hint.
   */
  locked: boolean;
  /**
   * Receives the game, so a parent can hand one function to all its cards.
   */
  onPick: (game: GameKey) => void;
}

/**
 * `memo` skips a render when the props are unchanged. That works only if the parent passes the
 * same `onPick` function each time; an inline arrow function would make every card render again.
 */
export const GamePickCard = memo(function GamePickCard({ game, selected, locked, onPick }: GamePickCardProps) {
  const { main } = GAME_LOOK[game];
  // `voice` decides whether the small microphone badge is drawn over the corner of the game's
  // tile.
  const { name, voice } = GAMES[game];
  return (
    <ScalePress
      activeScale={0.96}
      accessibilityRole="radio"
      accessibilityLabel={name}
      accessibilityHint={locked ? 'Çok yakında' : undefined}
      aria-checked={selected}
      disabled={locked}
      style={[
        styles.pick,
        selected ? { borderColor: main, borderWidth: 2, shadowColor: main, shadowOpacity: 0.4 } : null,
        locked && styles.dimmed,
      ]}
      onPress={() => onPick(game)}
    >
      {selected ? <AppGradient colors={NAVY} style={[StyleSheet.absoluteFill, styles.pickGround]} /> : null}
      <View>
        <GameTile game={game} size={40} radius={13} glyph={28} />
        {voice ? (
          <View style={[styles.pickMic, { borderColor: main }]}>
            <MicGlyph size={9} color={main} />
          </View>
        ) : null}
      </View>
      <Text numberOfLines={1} style={[styles.pickName, selected && styles.onNavy]}>
        {name}
      </Text>
      <Text numberOfLines={1} style={[styles.pickLine, selected && styles.onNavySoft]}>
        {locked ? 'Çok yakında' : peopleText(game)}
      </Text>
      {selected ? <CheckBadge /> : null}
      {locked ? (
        <View style={styles.soon}>
          <Text style={styles.soonText}>YAKINDA</Text>
        </View>
      ) : null}
    </ScalePress>
  );
});

/** Returns pale shades of the game's colour, for the form in which a player creates or edits a table. */
export const pickTint = (game: GameKey) => ({
  stripBg: lookRgba(game, 0.08),
  stripEdge: lookRgba(game, 0.24),
  cardEdge: lookRgba(game, 0.3),
});

/**
 * Outlines in a 24 by 24 box, drawn as strokes without a fill. At the chip's icon size of 12 they
 * are halved, so a stroke of 2.4 comes out 1.2 wide.
 */
const CHIP_PATHS = {
  people: `${dot(9, 8, 3.6)}M2.6 20c.4-4 3-6 6.4-6s6 2 6.4 6M16 4.6a3.6 3.6 0 0 1 0 6.8M18 14.4c2 .8 3.2 2.6 3.4 5.6`,
  clock: `${dot(12, 13.4, 8)}M12 9v4.6l3 2M9.4 2.4h5.2`,
};

interface InfoChipProps {
  color: string;
  /**
   * `mic` has no entry in `CHIP_PATHS` because it is drawn by `MicGlyph`. Once that case is split
   * off, the type leaves exactly the keys of `CHIP_PATHS`, so a new icon without a path fails to
   * compile.
   */
  icon: 'people' | 'clock' | 'mic';
  label: string;
  filled?: boolean;
}

export function InfoChip({ color, icon, label, filled = false }: InfoChipProps) {
  // A filled chip has the colour as its ground and white ink. Otherwise the colour becomes the
  // ink, on a white ground with a soft shadow.
  const ink = filled ? '#FFFFFF' : color;
  return (
    <View style={[styles.chip, filled ? { backgroundColor: color } : shadows.soft]}>
      {icon === 'mic' ? (
        <MicGlyph size={11} color={ink} />
      ) : (
        <Svg width={12} height={12} viewBox="0 0 24 24" fill="none">
          <Path d={CHIP_PATHS[icon]} stroke={ink} strokeWidth={2.4} strokeLinecap="round" />
        </Svg>
      )}
      <Text style={[styles.chipText, { color: ink }]}>{label}</Text>
    </View>
  );
}

export function GlowMic({ color, animate }: { color: string; animate: boolean }) {
  const glow = useSharedValue(1);
  useEffect(() => {
    // With nothing started there is nothing to undo, so no cleanup is returned and the opacity
    // stays at 1.
    if (!animate) return;
    // Fades from 1 to 0.55 in 1200 ms and, because the repeat reverses, back again in another 1200
    // ms. The count of -1 repeats it without end, so it runs until the cleanup cancels it.
    glow.value = withRepeat(withTiming(0.55, { duration: 1200, easing: Easing.inOut(Easing.ease) }), -1, true);
    // Runs when `animate` turns false and when the component unmounts. The opacity goes back to 1
    // so that the microphone doesn't stay half faded at the point where the fade was stopped.
    return () => {
      cancelAnimation(glow);
      glow.value = 1;
    };
  }, [animate, glow]);
  const style = useAnimatedStyle(() => ({ opacity: glow.value }));
  return (
    <Animated.View style={[styles.glowMic, { backgroundColor: color }, style]}>
      <MicGlyph size={15} />
    </Animated.View>
  );
}

/** A square + or − button beside the slider. */
export function StepButton({
  sign,
  label,
  ...press
}: {
  /**
   * The minus is the typographic sign "−", not the hyphen on the keyboard. The type rejects a
   * hyphen.
   */
  sign: '−' | '+';
  /**
   * Spoken by a screen reader in place of the bare sign.
   */
  label: string;
  disabled: boolean;
  onPress: () => void;
}) {
  // `disabled` and `onPress` stay together in `press`. They reach the `Pressable` through the
  // spread, and the style function reads `press.disabled` to fade the button.
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      hitSlop={6}
      quick
      style={({ pressed }) => [styles.step, press.disabled && styles.segOff, pressed && styles.stepPressed]}
      {...press}
    >
      <Text style={styles.stepText}>{sign}</Text>
    </Pressable>
  );
}

/**
 * `segCell` and `gameCard` hide their overflow, which cuts the square gradient to their rounded
 * corners. `pick` casts a shadow, which hidden overflow would clip on iOS, so its gradient is
 * rounded by `pickGround` instead. That radius is 2 smaller than the card's because the gradient
 * lies inside the selected card's border, which is 2 wide.
 */
const styles = StyleSheet.create({
  seg: { flexDirection: 'row', gap: 6 },
  segCell: {
    flex: 1,
    height: 40,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 4,
    borderRadius: radii.md,
    borderWidth: 1,
    borderColor: colors.border,
    backgroundColor: '#F6F8FB',
    overflow: 'hidden',
  },
  segOff: { opacity: 0.6 },
  segText: { color: colors.text, fontSize: 13, fontWeight: '600' },
  segTextOn: { color: '#FFFFFF', fontWeight: '800' },
  segTextOff: { color: colors.textLight },
  segTag: { color: colors.accent, fontSize: 9, fontWeight: '700' },
  gameCard: {
    flex: 1,
    height: 104,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 3,
    borderRadius: radii.lg,
    borderWidth: 1,
    borderColor: colors.border,
    backgroundColor: colors.surface,
    overflow: 'hidden',
  },
  dimmed: { opacity: 0.55 },
  gameTitle: { color: colors.text, fontSize: 15, fontWeight: '800' },
  gameLine: { color: colors.textMuted, fontSize: 11 },
  onNavy: { color: '#FFFFFF' },
  onNavySoft: { color: 'rgba(255,255,255,0.7)' },
  art: { width: 66, height: 32, alignItems: 'center', justifyContent: 'center' },
  artTiles: { flexDirection: 'row', gap: 1 },
  artTile: { width: 15, height: 21, alignItems: 'center', justifyContent: 'center', borderRadius: 4, borderWidth: 1 },
  artSign: { fontSize: 12, lineHeight: 15, fontWeight: '900' },
  artRack: { width: 64, height: 3, marginTop: 2, borderRadius: 2 },
  check: {
    position: 'absolute',
    top: 6,
    right: 6,
    width: 18,
    height: 18,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 9,
    backgroundColor: colors.coinGold,
  },
  checkText: { color: colors.primaryDarker, fontSize: 11, lineHeight: 14, fontWeight: '900' },
  pick: {
    width: 100,
    height: 112,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 4,
    borderRadius: radii.lg,
    borderWidth: 1,
    borderColor: colors.border,
    backgroundColor: colors.surface,
    ...shadows.soft,
  },
  pickGround: { borderRadius: radii.lg - 2 },
  pickMic: {
    position: 'absolute',
    right: -5,
    bottom: -5,
    width: 18,
    height: 18,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 9,
    borderWidth: 1.5,
    backgroundColor: '#FFFFFF',
  },
  pickName: { marginTop: 4, paddingHorizontal: 4, color: colors.text, fontSize: 13, fontWeight: '800' },
  pickLine: { color: colors.textMuted, fontSize: 11 },
  soon: {
    position: 'absolute',
    top: 5,
    right: 5,
    paddingHorizontal: 5,
    paddingVertical: 2,
    borderRadius: 6,
    backgroundColor: colors.primaryDark,
  },
  soonText: { color: '#FFD35E', fontSize: 8, fontWeight: '900' },
  chip: {
    height: 22,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    paddingHorizontal: 8,
    borderRadius: 11,
    backgroundColor: '#FFFFFF',
  },
  chipText: { fontSize: 11, fontWeight: '800' },
  glowMic: { width: 30, height: 30, alignItems: 'center', justifyContent: 'center', borderRadius: 15 },
  step: {
    width: 36,
    height: 36,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radii.md,
    borderWidth: 1,
    borderColor: colors.border,
    backgroundColor: '#F6F8FB',
  },
  stepPressed: { backgroundColor: colors.border },
  stepText: { color: colors.text, fontSize: 20, lineHeight: 24, fontWeight: '800', marginHorizontal: spacing.xs },
});
