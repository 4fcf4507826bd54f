import { type ComponentType, useContext } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { Path, type PathProps } from 'react-native-svg';
import { LineIcon, type LineIconProps } from '../../ui/LineIcon';
import { type Keyframes, keyframes, keyframesFromRows } from '../frame/keyframes';
import { A, FrozenLoopPercentContext, GuideLoopsPausedContext, useStill } from '../frame/Layer';
import { at, circle, rowStyle } from './sceneStyles';

/** Loop duration of most Çiz Bil and Casus scenes in milliseconds. */
export const LOOP_MS = 6000;

// ---- Animations

const pops = new Map<number, Keyframes>();

/**
 * Returns keyframes of a piece that pops in at `p` percent of the loop. All these pieces disappear together near the
 * end.
 */
export function kfPopAt(p: number): Keyframes {
  const set =
    pops.get(p) ??
    keyframesFromRows({
      [p > 0 ? `0%, ${p}%` : '0%']: [0, 0, 8, 0, 0.8],
      [`${p + 3}%`]: [1, 0, -2, 0, 1.06],
      [`${p + 6}%, 90%`]: [1],
      '96%, 100%': [0],
    });
  pops.set(p, set);
  return set;
}

const wide = (scaleX: number) => ({ transform: [{ scaleX }] });

/** Keyframes of a card that turns face up between `a` and `b` percent, and face down between `c` and `d`. */
export function flipKf(a: number, b: number, c: number, d: number): { front: Keyframes; back: Keyframes } {
  const [opens, closes] = [(a + b) / 2, (c + d) / 2];
  return {
    front: keyframes({
      [`0%, ${opens}%`]: wide(0),
      [`${b}%, ${c}%`]: wide(1),
      [`${closes}%, 100%`]: wide(0),
    }),
    back: keyframes({
      [a > 0 ? `0%, ${a}%` : '0%']: wide(1),
      [`${opens}%, ${closes}%`]: wide(0),
      [`${d}%, 100%`]: wide(1),
    }),
  };
}

const kfFalls = keyframesFromRows({
  '0%, 55%': [0],
  '58%': [1, 0, 20, 30],
  '92%': [1, 0, 300, 540],
  '96%, 100%': [0, 0, 300, 540],
});
const PIECES = [
  [30, 0],
  [62, 120],
  [95, 240],
  [128, 60],
  [160, 180],
  [196, 300],
  [230, 90],
  [262, 210],
  [296, 30],
  [326, 150],
];

/** Ten pieces of confetti that fall through the scene. */
export const Confetti = ({ colors }: { colors: readonly string[] }) =>
  PIECES.map(([x, elapsed], i) => (
    <A
      key={x}
      kf={kfFalls}
      dur={LOOP_MS}
      delay={-elapsed}
      ease="ease-in"
      still={false}
      style={[at(x, -12, 6, 10), styles.piece, { backgroundColor: colors[i % colors.length] }]}
    />
  ));

export const kfPulseRing = keyframes({
  '0%': { opacity: 0.75, transform: [{ scale: 1 }] },
  '100%': { opacity: 0, transform: [{ scale: 1.5 }] },
});

interface TalkRingProps {
  size: number;
  color?: string;
  solid?: string;
}

/** A ring around the face of the player who is speaking. */
export const TalkRing = ({ size, color = '#3DDC84', solid = '#22C55E' }: TalkRingProps) => (
  <View style={at(0, 0, size, size)}>
    {[0, -700].map((delay) => (
      <A
        key={delay}
        kf={kfPulseRing}
        dur={1400}
        delay={delay}
        ease="ease-out"
        still={false}
        style={[at(0, 0), circle(size), styles.pulse, { borderColor: color }]}
      />
    ))}
    <View style={[at(0, 0), circle(size), styles.solid, { borderColor: solid }]} />
  </View>
);

interface WaveProps {
  color?: string;
  h?: number;
  w?: number;
  n?: number;
}

const kfVoice = keyframes({ '0%, 100%': { transform: [{ scaleY: 0.3 }] }, '50%': { transform: [{ scaleY: 1 }] } });
const VOICES = [
  [800, 0],
  [700, 300],
  [900, 500],
  [750, 150],
];

export const Wave = ({ color = '#22C55E', h = 14, w = 2.6, n = 4 }: WaveProps) => (
  <View style={[styles.wave, { height: h }]}>
    {Array.from({ length: n }, (_, i) => (
      <A
        key={i}
        kf={kfVoice}
        dur={VOICES[i % 4][0]}
        delay={-VOICES[i % 4][1]}
        style={[styles.bar, { width: w, height: h, backgroundColor: color }]}
      />
    ))}
  </View>
);

// ---- Strokes that draw themselves

/** An animated path. Its `style` contains the animation, and is missing from `PathProps`. */
const Stroke = Animated.createAnimatedComponent(Path) as ComponentType<PathProps & { style: object }>;
const reveals = new Map<string, object>();

/** Percentages of the loop: hidden until `start`, complete from `drawn` to `holdEnd`, gone from `fade`. */
type Reveal = readonly [start: number, drawn: number, holdEnd: number, fade: number];

/** Returns the keyframes as a plain object, because `css.keyframes` drops stroke properties in a browser. */
function kfDraw(len: number, [start, drawn, holdEnd, fade]: Reveal): object {
  const key = [len, start, drawn, holdEnd, fade].join(' ');
  const set = reveals.get(key) ?? {
    [start > 0 ? `0%, ${start}%` : '0%']: { strokeDashoffset: len, opacity: 1 },
    [`${drawn}%, ${holdEnd}%`]: { strokeDashoffset: 0, opacity: 1 },
    [`${fade}%, 100%`]: { strokeDashoffset: 0, opacity: 0 },
  };
  reveals.set(key, set);
  return set;
}

interface DrawPathProps {
  d: string;
  /** Length of the dash that draws the stroke. It has to be at least as long as the longest part of the path. */
  len: number;
  kf: Reveal;
  dur: number;
  stroke: string;
  width: number;
}

/** A stroke that draws itself. Use it inside an `Svg`. */
export function DrawPath({ d, len, kf, dur, stroke, width }: DrawPathProps) {
  const isPaused = useContext(GuideLoopsPausedContext);
  const moment = useContext(FrozenLoopPercentContext);
  const line = {
    d,
    stroke,
    strokeWidth: width,
    strokeLinecap: 'round',
    strokeLinejoin: 'round',
    fill: 'none',
  } as const;
  if (useStill()) return <Path {...line} />;
  const loop = {
    animationName: kfDraw(len, kf),
    animationDuration: dur,
    animationDelay: moment === null ? 0 : (-moment / 100) * dur,
    animationTimingFunction: 'linear',
    animationIterationCount: 'infinite',
    animationPlayState: isPaused || moment !== null ? 'paused' : 'running',
  };
  return <Stroke {...line} strokeDasharray={[len, len]} strokeDashoffset={len} style={loop} />;
}

// ---- Icons

export const CheckIcon = (props: LineIconProps) => (
  <LineIcon d="M5 12.5L10 17.5L19 7" size={10} strokeWidth={3.6} {...props} />
);

const PEN = 'M4 20L5.2 15.2L16.4 4A2.5 2.5 0 0 1 20 7.6L8.8 18.8ZM14 6.4L17.6 10';
export const PenIcon = (props: LineIconProps) => (
  <LineIcon d={PEN} size={24} color="#0F766E" strokeWidth={2.2} {...props} />
);

const KEYBOARD =
  'M4.5 6H19.5A2 2 0 0 1 21.5 8V16A2 2 0 0 1 19.5 18H4.5A2 2 0 0 1 2.5 16V8A2 2 0 0 1 4.5 6ZM6.5 10H7.5M11.5 10H12.5M16.5 10H17.5M8 14H16';
export const KeyboardIcon = (props: LineIconProps) => (
  <LineIcon d={KEYBOARD} size={14} color="#64748B" strokeWidth={2} {...props} />
);

const CUP =
  'M7 4H17V9A5 5 0 0 1 7 9ZM7 5.5H3.5C3.5 8.5 5 10.3 7.4 10.5M17 5.5H20.5C20.5 8.5 19 10.3 16.6 10.5M12 14V20M8 20H16';
export const CupIcon = (props: LineIconProps) => (
  <LineIcon d={CUP} size={24} color="#D97706" strokeWidth={2.2} {...props} />
);

const styles = StyleSheet.create({
  piece: { borderRadius: 1.5 },
  pulse: { borderWidth: 2 },
  solid: { borderWidth: 2.5, boxShadow: '0 0 14px rgba(34, 197, 94, 0.45)' },
  wave: { ...rowStyle, gap: 2 },
  bar: { borderRadius: 2 },
});
