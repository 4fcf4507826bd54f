/*
 * Draws the button for calling the last card in one of three states. `ready` gives a pressable
 * button with a halo and a hint above it, `off` a dimmed face without a press handler, and `said`
 * a static confirmation with a tick. The state comes from the parent; nothing here decides when
 * the call is allowed. Face and Said both build on Raised, which stacks a gradient face on a
 * darker slab, and the three states occupy the same box so that the layout doesn't jump.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { memo, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import Svg, { Path } from 'react-native-svg';
import { TableText } from '../../table/match/tableText';
import { backAndForthAnimation } from '../../ui/bakedAnimation';
import { MultiTouchButton } from '../../ui/MultiTouchButton';

/** `ready` if the last card can be called now, `said` if it has been called, otherwise `off`. */
export type SonKartButtonState = 'off' | 'ready' | 'said';

interface SonKartButtonProps {
  state: SonKartButtonState;
  /**
   * Keep this function's identity stable between renders, or memo can't skip any work.
   */
  onPress(): void;
  k: number;
  /**
   * Replaces the pulsing with a still picture: the halo stays at opacity 0.55, the lower end of
   * GLOW, and the face doesn't grow.
   */
  lite: boolean;
}

/**
 * `as const` keeps each `face` as a tuple of three colours, which Raised's type needs and which
 * matches the three `locations` in Face. `said` has no entry because Said sets its own colours.
 */
const FACE_COLORS = {
  ready: { face: ['#FF8A6E', '#F2634F', '#E0452F'], slab: '#8F2418' },
  off: { face: ['#C98A80', '#B56A5E', '#A0574B'], slab: '#5E3A36' },
} as const;

/**
 * Created once at module level, so renders reuse the same objects. GROW and GLOW get the same 520;
 * change both together to keep face and halo in step.
 */
const GROW = backAndForthAnimation({ transform: [{ scale: 1 }] }, { transform: [{ scale: 1.05 }] }, 520);
const GLOW = backAndForthAnimation({ opacity: 0.55 }, { opacity: 1 }, 520);

export const SonKartButton = memo(function SonKartButton({ state, onPress, k, lite }: SonKartButtonProps) {
  // The height is the 40 of the face plus the 4 by which the slab sticks out below. Said repeats
  // these numbers, so change them together.
  const box = { width: 142 * k, height: 44 * k };
  if (state === 'said') return <Said k={k} />;
  if (state === 'ready') {
    // The halo comes first and therefore lies behind the face, reaching 6 * k beyond the box. The
    // hint sits outside the growing view, so it doesn't scale with the face. Its top of -24 and
    // height of 18 end it at -6, on the halo's outer edge.
    return (
      <MultiTouchButton
        accessibilityRole="button"
        accessibilityLabel="SON KART! de"
        hitSlop={6}
        onPress={onPress}
        style={box}
      >
        <Animated.View
          style={[styles.halo, { margin: -6 * k, borderRadius: 19 * k }, lite ? styles.faintHalo : GLOW]}
        />
        <Animated.View style={[StyleSheet.absoluteFill, lite ? null : GROW]}>
          <Face state="ready" k={k} />
        </Animated.View>
        <View
          style={[
            styles.tag,
            { right: -2 * k, top: -24 * k, height: 18 * k, borderRadius: 9 * k },
            { padding: 0, paddingHorizontal: 8 * k },
          ]}
        >
          <TableText size={10 * k} style={styles.tagText}>
            Şimdi bas!
          </TableText>
        </View>
      </MultiTouchButton>
    );
  }
  // Being one accessible element, it is announced with a label that says when the button opens,
  // instead of its separate texts.
  return (
    <View
      accessible
      accessibilityRole="button"
      aria-disabled
      accessibilityLabel="SON KART! Elinde 2 kart kalınca açılır"
      style={[box, styles.off]}
    >
      <Face state="off" k={k} />
    </View>
  );
});

/**
 * The gloss is positioned absolutely, which keeps it out of the row holding the mini card and the
 * words. It comes first so that both are painted over it.
 */
function Face({ state, k }: { state: 'ready' | 'off'; k: number }) {
  const { face, slab } = FACE_COLORS[state];
  return (
    <Raised k={k} slab={slab} colors={face} locations={[0, 0.45, 1]} gap={8} style={styles.face}>
      <LinearGradient
        colors={['rgba(255, 255, 255, 0.4)', 'rgba(255, 255, 255, 0.05)']}
        style={[styles.gloss, { height: 20 * k, borderTopLeftRadius: 13 * k, borderTopRightRadius: 13 * k }]}
      />
      <LinearGradient
        colors={['#FFFDF7', '#EADCBF']}
        style={[styles.miniCard, { width: 16 * k, height: 21 * k, borderRadius: 4 * k }]}
      >
        <TableText size={12 * k} style={styles.one}>
          1
        </TableText>
      </LinearGradient>
      <TableText size={15 * k} style={styles.words}>
        SON KART!
      </TableText>
    </Raised>
  );
}

const Said = ({ k }: { k: number }) => (
  <View
    accessible
    accessibilityRole="text"
    accessibilityLabel="SON KART! söylendi"
    style={{ width: 142 * k, height: 44 * k }}
  >
    <Raised k={k} slab="#0B1630" colors={['#2A3F6B', '#1B2A4A']} gap={7} style={styles.said}>
      <Svg width={16 * k} height={16 * k} viewBox="0 0 24 24">
        <Path
          d="M4.5 12.5L9.5 17.5L19.5 6.5"
          fill="none"
          stroke="#FF8A6E"
          strokeWidth={3}
          strokeLinecap="round"
          strokeLinejoin="round"
        />
      </Svg>
      <TableText size={13 * k} style={styles.saidText}>
        SÖYLENDİ
      </TableText>
    </Raised>
  </View>
);

interface RaisedProps {
  k: number;
  slab: string;
  colors: readonly [string, string, ...string[]];
  locations?: readonly [number, number, ...number[]];
  /**
   * Given before scaling; Raised multiplies it by `k`.
   */
  gap: number;
  /**
   * Applied last, so it can override the shared slab style. Both callers use it to set `top: 0`
   * and the border.
   */
  style: object;
  children: ReactNode;
}

/** A button face on a darker slab, so that it looks raised. */
const Raised = ({ k, slab, colors, locations, gap, style, children }: RaisedProps) => {
  // Slab and face have the same size, and the slab is moved 4 * k down, so just a strip of that
  // height shows below the face.
  const size = { height: 40 * k, borderRadius: 14 * k };
  // Both layers are absolute and there is no wrapper, so the parent must supply the width and
  // height.
  return (
    <>
      <View style={[styles.slab, size, { top: 4 * k, backgroundColor: slab }]} />
      <LinearGradient colors={colors} locations={locations} style={[styles.slab, size, { gap: gap * k }, style]}>
        {children}
      </LinearGradient>
    </>
  );
};

const styles = StyleSheet.create({
  off: { opacity: 0.5 },
  slab: {
    position: 'absolute',
    left: 0,
    right: 0,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
  },
  face: { top: 0, borderWidth: 1, borderColor: 'rgba(255, 255, 255, 0.35)' },
  gloss: { position: 'absolute', top: 0, left: 0, right: 0 },
  miniCard: {
    alignItems: 'center',
    justifyContent: 'center',
    borderBottomWidth: 1.5,
    borderColor: '#B9975F',
    transform: [{ rotate: '-8deg' }],
  },
  one: { color: '#E0452F', fontWeight: '900' },
  words: {
    fontWeight: '900',
    letterSpacing: 0.6,
    textShadowColor: 'rgba(90, 16, 8, 0.6)',
    textShadowOffset: { width: 0, height: 1 },
    textShadowRadius: 2,
  },
  halo: {
    ...StyleSheet.absoluteFill,
    borderWidth: 2,
    borderColor: 'rgba(255, 138, 110, 0.55)',
    boxShadow: '0px 0px 14px #FF6A5C',
  },
  faintHalo: { opacity: 0.55 },
  tag: { position: 'absolute', justifyContent: 'center', backgroundColor: '#FFE08A' },
  tagText: { color: '#3A2300', fontWeight: '900' },
  said: { top: 0, borderWidth: 1.5, borderColor: '#FF8A6E' },
  saidText: { color: '#FFD4CC', fontWeight: '900', letterSpacing: 0.4 },
});
