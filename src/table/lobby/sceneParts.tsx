import { createContext, type ReactNode, useContext, useId } from 'react';
import { type StyleProp, StyleSheet, type TextProps, type ViewStyle } from 'react-native';
import Svg, { Circle, Defs, Path, Pattern, RadialGradient, Rect, Stop } from 'react-native-svg';
import { Letters } from '../../ui/DrawnText';
import { nameInPlate, nameWidth } from '../match/seatNames';

/** The drawing of every voice room; what is in it is placed in these units. */
export const ROOM_W = 366;
export const ROOM_H = 330;

export interface RoomSceneProps {
  filled: number;
  n: number;
  ready: number;
  /** How far the room goes on at each side. What stands at its walls moves with them. */
  aside: number;
}

/** Where on the way out, the colour there, and its opacity when the colour's own doesn't hold. */
export type LightStop = readonly [offset: number, color: string, opacity?: number];

/** A phone forgets the opacity inside a gradient's colour, so it is handed over beside it. */
export function stopColor(color: string, opacity?: number) {
  const [, inside, alpha] = /^rgba\((.+),([^,]+)\)$/.exec(color) ?? [];
  return { stopColor: inside ? `rgb(${inside})` : color, stopOpacity: opacity ?? Number(alpha ?? 1) };
}

interface RadialProps {
  stops: readonly LightStop[];
  /** Centre and radii as parts of the box. */
  cx?: number;
  cy?: number;
  rx?: number;
  ry?: number;
  style?: StyleProp<ViewStyle>;
}

const percent = (part: number) => `${100 * part}%`;

/** Light or shade around a point, over the whole box. */
export function Radial({ stops, cx = 0.5, cy = 0.5, rx = 0.5, ry = 0.5, style }: RadialProps) {
  const id = useId();
  return (
    <Svg width="100%" height="100%" style={[styles.fill, style]}>
      <Defs>
        <RadialGradient id={id}>
          {stops.map(([offset, color, opacity]) => (
            <Stop key={offset} offset={offset} {...stopColor(color, opacity)} />
          ))}
        </RadialGradient>
      </Defs>
      {/* A gradient fits itself to what it fills: browsers know no radii of their own for width and height. */}
      <Rect
        x={percent(cx - rx)}
        y={percent(cy - ry)}
        width={percent(2 * rx)}
        height={percent(2 * ry)}
        fill={`url(#${id})`}
      />
    </Svg>
  );
}

interface PatternFillProps {
  gap: number;
  children: ReactNode;
}

function PatternFill({ gap, children }: PatternFillProps) {
  const id = useId();
  return (
    <Svg width="100%" height="100%" style={styles.fill}>
      <Defs>
        <Pattern id={id} patternUnits="userSpaceOnUse" width={gap} height={gap}>
          {children}
        </Pattern>
      </Defs>
      <Rect width="100%" height="100%" fill={`url(#${id})`} />
    </Svg>
  );
}

export const DotGrid = ({ gap, r, color }: { gap: number; r: number; color: string }) => (
  <PatternFill gap={gap}>
    <Circle cx={gap / 2} cy={gap / 2} r={r} fill={color} />
  </PatternFill>
);

export const LineGrid = ({ gap, color }: { gap: number; color: string }) => (
  <PatternFill gap={gap}>
    <Path d={`M${gap} 0H0V${gap}`} fill="none" stroke={color} />
  </PatternFill>
);

const SPARE = 180;

/** Names are larger in a small drawing, and reach nearer to the walls. */
const LARGER_NAMES = 12;

/** How far a room of this width goes on beyond its drawing at each side, as long as things are drawn there. */
export const roomAside = (width: number, k: number) =>
  Math.max(0, Math.min(150, (width / k - ROOM_W) / 2 - LARGER_NAMES));

/** Drawn beyond both sides of a voice room: on a low screen the room is wider than what stands in it. */
export const WideSvg = ({ children }: { children: ReactNode }) => (
  <Svg
    width={ROOM_W + 2 * SPARE}
    height={ROOM_H}
    viewBox={`${-SPARE} 0 ${ROOM_W + 2 * SPARE} ${ROOM_H}`}
    style={styles.wide}
  >
    {children}
  </Svg>
);

/** The scale at which a drawing is shown. */
export const SceneScale = createContext(1);

/** Below this scale a drawing keeps to what matters. */
const SMALL = 0.75;
export const isSmallScene = (k: number) => k < SMALL;
export const useIsSmallScene = () => isSmallScene(useContext(SceneScale));

/** Explains what the page says elsewhere too; a small drawing leaves it out. */
export const SceneNote = ({ children }: { children: ReactNode }) => (useIsSmallScene() ? null : children);

/** How much larger the small print gets in a drawing that is shown at scale `k`. */
export const printScale = (k: number) => Math.min(1.2, Math.max(1, 0.85 / k));

const SMALLEST_LETTERS = 8;

/** Text that is to be read: it shrinks with the drawing only as far as letters stay letters. */
export function SceneText({ style, ...props }: TextProps) {
  const { fontSize, lineHeight, grown } = useLetters(style);
  const size = grown > 1 && { fontSize, ...(lineHeight && { lineHeight: lineHeight * grown }) };
  return <Letters {...props} style={[style, size]} />;
}

function useLetters(style: TextProps['style']) {
  const scale = useContext(SceneScale);
  const { fontSize = 14, lineHeight } = StyleSheet.flatten(style) ?? {};
  const grown = Math.max(1, SMALLEST_LETTERS / (fontSize * scale));
  return { fontSize: fontSize * grown, lineHeight, grown };
}

interface SceneNameProps {
  name: string;
  /** What its plate leaves for it. */
  room: number;
  style: TextProps['style'];
}

/**
 * A player's name, or the first one where the letters, as large as they are drawn, would break off. They get smaller only where
 * that one is too long as well.
 */
export function SceneName({ name, room, style }: SceneNameProps) {
  const { fontSize } = useLetters(style);
  const shown = nameInPlate(name, room, fontSize);
  return (
    <SceneText numberOfLines={1} style={[style, { fontSize: Math.min(fontSize, room / nameWidth(shown)) }]}>
      {shown}
    </SceneText>
  );
}

const styles = StyleSheet.create({
  fill: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
  wide: { position: 'absolute', left: -SPARE, top: 0 },
});
