/*
 * Draws a card with a prize wheel, a button to spin it and texts for each stage of the day's spin.
 * The card neither picks the prize nor moves the wheel: it calls `onSpin` and follows the shared
 * `rotation` that its owner changes. `wheelStopAngle` and the drawing must agree that slices run
 * clockwise from the top in the order of `prizes`. With 8 prizes, the middle of slice 2 is at
 * 112.5 degrees, so the stop is 2407.5, which is 247.5 past full turns and brings that middle to
 * the top.
 */
import { memo, useState } from 'react';
import { ActivityIndicator, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import Animated, { type SharedValue, useAnimatedStyle } from 'react-native-reanimated';
import Svg, { Circle, G, Path, Text as SvgText } from 'react-native-svg';
import type { WheelSliceContent } from '../core/contentDefaults';
import { AppGradient } from '../ui/AppGradient';
import { animationDelayStyle } from '../ui/bakedAnimation';
import { FitText } from '../ui/FitText';
import { MotionPressable } from '../ui/motion';
import { Sheen, sheenAnimation } from '../ui/Sheen';
import { shadows } from '../ui/theme';

/**
 * Returns the rotation that puts the middle of a slice under the pointer: seven full turns minus the angle to the
 * slice.
 */
export const wheelStopAngle = (index: number, count: number): number => 2520 - ((index + 0.5) * 360) / count;

/**
 * The flags may overlap. `loading` decides what the button shows, and `spinning` goes before
 * `used` in the texts; each of the three disables the button.
 */
export interface LuckyWheelCardProps {
  /** Whether the card may be visible. If it can't be, no light passes over it. */
  inSight?: boolean;
  /** The wheel's rotation in degrees. */
  rotation: SharedValue<number>;
  spinning: boolean;
  /** Whether today's free spin is used up. */
  used: boolean;
  /** Whether `used` is still unknown. */
  loading: boolean;
  /** The prize of the last spin as text. Empty if unknown. */
  lastPrize: string;
  /**
   * The position in this list is the slice index, so `wheelStopAngle` needs an index and a count
   * from this same list.
   */
  prizes: readonly WheelSliceContent[];
  onSpin: () => void;
}

/**
 * `memo` skips a render only if the parent passes the same `prizes` and `onSpin` again. Changes
 * inside `rotation` don't count as new props.
 */
export const LuckyWheelCard = memo(function LuckyWheelCard(props: LuckyWheelCardProps) {
  const { inSight = true, rotation, spinning, used, loading, prizes, onSpin } = props;
  const window = useWindowDimensions();
  // A first guess from the window, so that the wheel has a sensible size before the layout is
  // measured. Later changes of width arrive through `onLayout`, since an initial state is read
  // only once.
  const [width, setWidth] = useState(window.width - 40);
  const shines = inSight && !spinning && !used;
  // The 34 is the card's padding of 16 and border of 1 on both sides. The wheel takes just under
  // half of the rest, up to 190: a width of 350 gives 316 × 0.49, rounded down to 154. A width
  // below 34 gives 0 and not a negative size.
  const size = Math.min(190, Math.max(0, Math.floor((width - 34) * 0.49)));
  const texts = textsOf(props);
  return (
    <View onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)} style={styles.shadow}>
      <AppGradient colors={GROUND} start={CORNER} end={FAR_CORNER} style={styles.card}>
        {shines ? <Sheen pace={SHEEN} style={styles.shine} /> : null}
        <View style={styles.head}>
          <Text style={styles.eyebrow}>GÜNLÜK ŞANSIN</Text>
          <View style={[styles.badge, loading && styles.invisible]}>
            <Text style={styles.badgeText}>{texts.badge}</Text>
          </View>
        </View>
        <View style={styles.body}>
          <View style={styles.words}>
            <FitText minimumFontScale={0.8} style={styles.title}>
              Şanslı Çark
            </FitText>
            <Text style={styles.subtitle}>{texts.subtitle}</Text>
            <MotionPressable
              accessibilityLabel="Şanslı çarkı çevir"
              disabled={loading || spinning || used}
              aria-disabled={loading || spinning || used}
              onPress={onSpin}
              activeOpacity={0.85}
              style={[styles.button, (spinning || used) && styles.faded]}
            >
              {loading ? (
                <ActivityIndicator size="small" color="#FFFFFF" />
              ) : (
                <FitText style={styles.buttonText}>{texts.button}</FitText>
              )}
            </MotionPressable>
          </View>
          <Wheel size={size} rotation={rotation} prizes={prizes} />
        </View>
        <Text style={styles.foot}>{texts.foot}</Text>
      </AppGradient>
    </View>
  );
});

function textsOf({ spinning, used, loading, lastPrize }: LuckyWheelCardProps) {
  // `spinning` is tested first, so the prize isn't named while the wheel is still turning, even if
  // `used` is already true.
  const texts = spinning
    ? {
        badge: 'DÖNÜYOR',
        subtitle: 'Ödülüne yaklaşıyorsun…',
        button: 'Dönüyor…',
        foot: 'Okun gösterdiği dilim ödülün olacak.',
      }
    : used
      ? {
          badge: 'TAMAMLANDI',
          subtitle: lastPrize ? `Bugünün ödülü: ${lastPrize}` : 'Bugünün ödülü alındı',
          button: 'Yarın tekrar',
          foot: 'Yeni şansın yarın seni bekliyor.',
        }
      : {
          badge: '1 ÜCRETSİZ HAK',
          subtitle: 'Şansını çevir, çiplerini çoğalt.',
          button: 'Çarkı çevir  ›',
          foot: 'Her gün yeni bir şans.',
        };
  // Until `used` is known, the subtitle must suit both cases. The badge is transparent meanwhile,
  // which keeps its space in the row, and the button shows an indicator in place of its text.
  return loading ? { ...texts, subtitle: 'Her gün bir ücretsiz çevirme hakkın var.' } : texts;
}

interface WheelProps {
  size: number;
  rotation: SharedValue<number>;
  prizes: readonly WheelSliceContent[];
}

/**
 * The order of the children is the order of the layers: shadow, wheel, pointer. Only the middle
 * one turns. The extra 10 in height leaves room for the pointer above the rim and matches `top` in
 * `styles.wheel`. It is all hidden from screen readers, and the card's texts give the result.
 */
function Wheel({ size, rotation, prizes }: WheelProps) {
  // Reanimated updates this style when the shared value changes, without a React render for each
  // frame.
  const wheelStyle = useAnimatedStyle(() => ({ transform: [{ rotate: `${rotation.value}deg` }] }));
  return (
    <View aria-hidden style={{ width: size, height: size + 10 }}>
      <View style={[styles.wheelShadow, { width: size - 12, height: size - 12, borderRadius: size / 2 }]} />
      <Animated.View style={[styles.wheel, wheelStyle]}>
        <WheelDrawing size={size} prizes={prizes} />
      </Animated.View>
      <View style={styles.pointer}>
        <Svg width={26} height={34} viewBox="0 0 26 34">
          <Path d="M3 3h20L13 30Z" fill="#FFF6DC" stroke="#8A5A12" strokeWidth={3} strokeLinejoin="round" />
        </Svg>
      </View>
    </View>
  );
}

/** The drawing of the wheel. Turning the view around this drawing doesn't re-render it. */
const WheelDrawing = memo(function WheelDrawing({ size, prizes }: Omit<WheelProps, 'rotation'>) {
  // An empty list makes this Infinity, but then no slice uses it and only the rim, the lamps and
  // the hub are drawn.
  const angle = 360 / prizes.length;
  return (
    <Svg width={size} height={size} viewBox="-100 -100 200 200">
      <Circle r={98} fill="#0B1A36" />
      <Circle r={91} fill="#E2A93B" />
      {prizes.map(({ label }, index) => {
        // Neighbouring slices differ in colour all round if the number of prizes is even. Each
        // label is placed above the centre and then turned to the middle of its slice, so it reads
        // upright when that slice is under the pointer.
        const dark = index % 2 === 0;
        return (
          <G key={index}>
            <Path
              d={sector(index * angle, (index + 1) * angle, 84)}
              fill={dark ? '#14264A' : '#E85D4C'}
              stroke="#F8DFA0"
              strokeWidth={1}
            />
            <SvgText
              transform={`rotate(${(index + 0.5) * angle})`}
              y={-56}
              textAnchor="middle"
              fontFamily="sans-serif"
              fontSize={14}
              fontWeight="bold"
              fill={dark ? '#FBE6B0' : '#FFFFFF'}
            >
              {label}
            </SvgText>
          </G>
        );
      })}
      {LAMPS.map(([x, y]) => (
        <Circle key={`${x} ${y}`} cx={x} cy={y} r={1.8} fill="#FFF1C9" />
      ))}
      <Circle r={25} fill="#E2A93B" />
      <Circle r={20} fill="#FFF6DC" />
      <Path d={HUB_STAR} fill="#B47A1C" />
    </Svg>
  );
});

/** Returns a point on the wheel. Degrees run clockwise from the top. */
function onWheel(degrees: number, radius: number): [x: string, y: string] {
  // SVG's y axis points down, so the cosine is negated to put 0 degrees at the top. For 180
  // degrees and radius 84, the result is 0.00 and 84.00, the lowest point.
  const radians = (degrees * Math.PI) / 180;
  return [(radius * Math.sin(radians)).toFixed(2), (-radius * Math.cos(radians)).toFixed(2)];
}

/**
 * The path goes from the centre to the rim, along the arc and back. The sweep flag of 1 draws the
 * arc clockwise, matching the direction of `onWheel`.
 */
function sector(from: number, to: number, radius: number): string {
  // SVG needs this flag to choose the longer of two possible arcs. Eight prizes give 45 degrees
  // and 0, while a sector of 270 degrees would need 1.
  const large = to - from > 180 ? 1 : 0;
  return `M0 0L${onWheel(from, radius).join(' ')}A${radius} ${radius} 0 ${large} 1 ${onWheel(to, radius).join(' ')}Z`;
}

/**
 * 24 steps of 15 degrees close the circle. At radius 94, the lamps sit inside the dark ring
 * between 91 and 98.
 */
const LAMPS = Array.from({ length: 24 }, (_, lamp) => onWheel(lamp * 15, 94));
/**
 * Ten corners, 36 degrees apart, alternate between radius 12 and 5, which makes a star with five
 * points, the first one straight up. It fits inside the pale hub of radius 20.
 */
const HUB_STAR = `M${Array.from({ length: 10 }, (_, corner) => onWheel(corner * 36, corner % 2 ? 5 : 12).join(' ')).join('L')}Z`;

const GROUND = ['#FFF8E6', '#FDEBC0', '#F9D88E'];
const CORNER = { x: 0, y: 0 };
const FAR_CORNER = { x: 1, y: 1 };

/**
 * Built once, so that each render of the card passes the same object to `Sheen`.
 */
const SHEEN = { ...sheenAnimation(1100, 2800), ...animationDelayStyle(2800) };

/**
 * The subtitle reserves two lines of 18, and the button has a fixed height, so changing texts or
 * showing the indicator doesn't shift the card's content.
 */
const styles = StyleSheet.create({
  shadow: { borderRadius: 22, ...shadows.soft },
  card: { padding: 16, paddingBottom: 0, borderRadius: 22, borderWidth: 1, borderColor: '#F3D38C' },
  shine: { width: 32, opacity: 0.32, transform: [{ rotate: '-20deg' }] },
  head: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  eyebrow: { color: '#8A5A12', fontSize: 11, fontWeight: '800', letterSpacing: 1.2 },
  badge: { paddingVertical: 4, paddingHorizontal: 10, borderRadius: 999, backgroundColor: '#14264A' },
  badgeText: { color: '#FBE6B0', fontSize: 10, fontWeight: '800', letterSpacing: 0.4 },
  invisible: { opacity: 0 },
  body: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: 12, marginTop: 6 },
  words: { flex: 1, gap: 8 },
  title: { color: '#3B2A06', fontSize: 22, fontWeight: '900' },
  subtitle: { minHeight: 36, color: '#6B4E16', fontSize: 13, lineHeight: 18 },
  button: {
    height: 44,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 12,
    borderRadius: 14,
    backgroundColor: '#E0483A',
  },
  faded: { opacity: 0.65 },
  buttonText: { color: '#FFFFFF', fontSize: 14, fontWeight: '800' },
  wheel: { position: 'absolute', left: 0, top: 10 },
  wheelShadow: { position: 'absolute', left: 6, top: 18, backgroundColor: 'rgba(90, 54, 4, 0.28)' },
  pointer: { position: 'absolute', top: -2, left: 0, right: 0, alignItems: 'center', pointerEvents: 'none' },
  foot: {
    marginTop: 10,
    paddingVertical: 10,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: 'rgba(138, 90, 18, 0.35)',
    color: '#7A5A1C',
    fontSize: 12,
    textAlign: 'center',
  },
});
