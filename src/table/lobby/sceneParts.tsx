import { createContext, type ReactNode, useContext, useId } from 'react';
import { type StyleProp, StyleSheet, type TextProps, type ViewStyle } from 'react-native';
import Svg, { Circle, Defs, Path, Pattern, RadialGradient, Rect, Stop } from 'react-native-svg';
import { FixedSizeText } from '../../ui/FixedSizeText';
import { nameThatFits, nameWidthInEms } from '../match/seatNames';

/** Width and height of a voice room's drawing. Positions in the drawing use the same units. */
export const ROOM_SCENE_W = 366;
export const ROOM_SCENE_H = 330;

export interface RoomSceneProps {
  filled: number;
  n: number;
  ready: number;
  /** How far things at the walls move outwards, because the room extends beyond the drawing. */
  overhang: number;
}

/** Offset from the centre, colour, and an opacity that overrides the colour's own. */
export type GradientStop = readonly [offset: number, color: string, opacity?: number];

/**
 * Splits a colour into its opaque colour and its opacity, because phones ignore the opacity inside a gradient's colour.
 */
export function gradientStopProps(color: string, opacity?: number) {
  const [, inside, alpha] = /^rgba\((.+),([^,]+)\)$/.exec(color) ?? [];
  return { stopColor: inside ? `rgb(${inside})` : color, stopOpacity: opacity ?? Number(alpha ?? 1) };
}

interface RadialProps {
  stops: readonly GradientStop[];
  /** Centre and radii as fractions of the box. */
  cx?: number;
  cy?: number;
  rx?: number;
  ry?: number;
  style?: StyleProp<ViewStyle>;
}

const percent = (fraction: number) => `${100 * fraction}%`;

/** A radial gradient, such as a pool of light or the shade near the edges. */
export function Radial({ stops, cx = 0.5, cy = 0.5, rx = 0.5, ry = 0.5, style }: RadialProps) {
  const id = useId();
  return (
    <Svg width="100%" height="100%" style={[styles.fill, style]}>
      <Defs>
        <RadialGradient id={id}>
          {stops.map(([offset, color, opacity]) => (
            <Stop key={offset} offset={offset} {...gradientStopProps(color, opacity)} />
          ))}
        </RadialGradient>
      </Defs>
      {/* The gradient takes its proportions from the rectangle, as browsers don't support separate horizontal and
          vertical radii. */}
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

const EXTRA_WIDTH = 180;

/** Margin for names, which are larger in a small drawing and reach closer to the walls. */
const NAMES_MARGIN = 12;

/**
 * Returns how far a room of this width extends beyond its drawing on each side, minus `NAMES_MARGIN`. The result is
 * limited, so that nothing leaves the `WideRoomSceneSvg`.
 */
export const voiceRoomOverhang = (width: number, k: number) =>
  Math.max(0, Math.min(150, (width / k - ROOM_SCENE_W) / 2 - NAMES_MARGIN));

/**
 * An `Svg` that extends beyond both sides of a voice room's drawing. On a short screen the room is wider than its
 * drawing.
 */
export const WideRoomSceneSvg = ({ children }: { children: ReactNode }) => (
  <Svg
    width={ROOM_SCENE_W + 2 * EXTRA_WIDTH}
    height={ROOM_SCENE_H}
    viewBox={`${-EXTRA_WIDTH} 0 ${ROOM_SCENE_W + 2 * EXTRA_WIDTH} ${ROOM_SCENE_H}`}
    style={styles.wide}
  >
    {children}
  </Svg>
);

/**
 * The scale at which the surrounding part of a drawing is shown. In a small drawing, the labels of seats have a larger
 * scale than the rest.
 */
export const LobbySceneScaleContext = createContext(1);

/** Below this scale, a part of a drawing shows only what matters. */
const SMALL_SCALE = 0.75;
export const isSmallLobbyScene = (k: number) => k < SMALL_SCALE;
export const useIsSmallLobbyScene = () => isSmallLobbyScene(useContext(LobbySceneScaleContext));

/** Leaves out its children where the scale is below `SMALL_SCALE`, because there is space only for what matters. */
export const HideInSmallLobbyScene = ({ children }: { children: ReactNode }) =>
  useIsSmallLobbyScene() ? null : children;

/** Returns how much to enlarge small text in a drawing shown at scale `k`. */
export const smallTextScale = (k: number) => Math.min(1.2, Math.max(1, 0.85 / k));

const MIN_FONT_SIZE = 8;

/** Text that shrinks with the drawing only as far as it stays legible. */
export function SceneText({ style, ...props }: TextProps) {
  const { fontSize, lineHeight, grown } = useLegibleSize(style);
  const size = grown > 1 && { fontSize, ...(lineHeight && { lineHeight: lineHeight * grown }) };
  return <FixedSizeText {...props} style={[style, size]} />;
}

function useLegibleSize(style: TextProps['style']) {
  const scale = useContext(LobbySceneScaleContext);
  const { fontSize = 14, lineHeight } = StyleSheet.flatten(style) ?? {};
  const grown = Math.max(1, MIN_FONT_SIZE / (fontSize * scale));
  return { fontSize: fontSize * grown, lineHeight, grown };
}

interface ScenePlayerNameProps {
  name: string;
  /** Width available on the name's plate. */
  maxWidth: number;
  style: TextProps['style'];
}

/**
 * Shows a player's name. If it doesn't fit at the current font size, shows only the first name or, for a guest, the
 * number. The text shrinks only if that is too long as well.
 */
export function ScenePlayerName({ name, maxWidth, style }: ScenePlayerNameProps) {
  const { fontSize } = useLegibleSize(style);
  const shown = nameThatFits(name, maxWidth, fontSize);
  return (
    <SceneText numberOfLines={1} style={[style, { fontSize: Math.min(fontSize, maxWidth / nameWidthInEms(shown)) }]}>
      {shown}
    </SceneText>
  );
}

const styles = StyleSheet.create({
  fill: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
  wide: { position: 'absolute', left: -EXTRA_WIDTH, top: 0 },
});
