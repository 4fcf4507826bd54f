import { type ReactNode, useId } from 'react';
import Svg, { Circle, Defs, Ellipse, G, LinearGradient, Path, RadialGradient, Stop } from 'react-native-svg';

/**
 * The ids of a drawing's paints and clip paths. They are unique, because a screen may contain the same drawing several
 * times.
 */
export interface PaintIds {
  /** Returns the id of a paint or clip path. */
  id: (name: string) => string;
  /** Returns the value of `fill`, `stroke` or `clipPath` that refers to the paint or clip path. */
  use: (name: string) => string;
}

export function usePaintIds(): PaintIds {
  const prefix = useId().replace(/[^A-Za-z0-9]/g, '');
  return { id: (name) => prefix + name, use: (name) => `url(#${prefix}${name})` };
}

/** Parses a stop such as "#RRGGBBAA 40%". The opacity and the offset are optional. */
const toStop = (stop: string, index: number, { length }: readonly string[]) => {
  const [color, offset = `${(100 * index) / Math.max(1, length - 1)}%`] = stop.split(' ');
  const opacity = color.length > 7 ? Number.parseInt(color.slice(7), 16) / 255 : 1;
  return <Stop key={offset} offset={offset} stopColor={color.slice(0, 7)} stopOpacity={opacity} />;
};

interface LinearPaintProps {
  id: string;
  stops: readonly string[];
  /** Start and end of the gradient, as fractions of the painted shape. By default it runs from top to bottom. */
  from?: readonly [number, number];
  to?: readonly [number, number];
}

export const LinearPaint = ({ id, stops, from = [0, 0], to = [0, 1] }: LinearPaintProps) => (
  <LinearGradient id={id} x1={from[0]} y1={from[1]} x2={to[0]} y2={to[1]}>
    {stops.map(toStop)}
  </LinearGradient>
);

interface RadialPaintProps {
  id: string;
  stops: readonly string[];
  at?: readonly [number, number];
  r?: number;
}

/** A radial gradient around `at`: by default the upper left, where the light falls on the shape. */
export const RadialPaint = ({ id, stops, at = [0.36, 0.28], r = 0.8 }: RadialPaintProps) => (
  <RadialGradient id={id} cx={at[0]} cy={at[1]} fx={at[0]} fy={at[1]} r={r}>
    {stops.map(toStop)}
  </RadialGradient>
);

export const GOLD_STOPS = ['#FFF3BF', '#F7BE45 46%', '#A9640F'];
/** The paint for ribbons, bows, rims, rings and other golden parts. */
export const GoldPaint = ({ id }: { id: string }) => <LinearPaint id={id} stops={GOLD_STOPS} to={[1, 1]} />;

interface GiftCanvasProps {
  size: number;
  /** Width of the drawing in its own units. */
  units?: number;
  paints?: ReactNode;
  children: ReactNode;
}

export const GiftCanvas = ({ size, units = 64, paints, children }: GiftCanvasProps) => (
  <Svg width={size} height={size} viewBox={`0 0 ${units} ${units}`}>
    {paints ? <Defs>{paints}</Defs> : null}
    {children}
  </Svg>
);

export const ROUND_STROKE = { fill: 'none', strokeLinecap: 'round', strokeLinejoin: 'round' } as const;

/** Returns the outline of a heart around a point, with the tip at the bottom. */
export function heartPath(x: number, y: number, s: number): string {
  const at = (dx: number, dy: number) => `${+(x + dx * s).toFixed(2)} ${+(y + dy * s).toFixed(2)}`;
  return [
    `M${at(0, -0.2)}`,
    `C${at(0.1, -0.46)} ${at(0.43, -0.47)} ${at(0.43, -0.14)}`,
    `C${at(0.43, 0.09)} ${at(0.17, 0.25)} ${at(0, 0.44)}`,
    `C${at(-0.17, 0.25)} ${at(-0.43, 0.09)} ${at(-0.43, -0.14)}`,
    `C${at(-0.43, -0.47)} ${at(-0.1, -0.46)} ${at(0, -0.2)}Z`,
  ].join('');
}

const PETALS = '#8E0B2C';

/** The head of a rose, seen from above. */
export const Rose = ({ x, y, r, fill }: { x: number; y: number; r: number; fill: string }) => (
  <G transform={`translate(${x} ${y}) scale(${r})`}>
    <Circle r={1} fill={fill} stroke="#7A0722" strokeWidth={0.12} />
    <Path
      d="M-0.78 0.1 C-0.8 -0.62 0.1 -0.98 0.62 -0.46 M0.8 -0.12 C0.82 0.5 0.2 0.86 -0.34 0.7"
      fill="none"
      stroke="#FFC2CC"
      strokeOpacity={0.75}
      strokeWidth={0.11}
      strokeLinecap="round"
    />
    <Path
      d="M-0.58 0.26 C-0.72 -0.42 0.02 -0.78 0.42 -0.36 C0.7 0 0.34 0.44 0 0.3 C-0.3 0.16 -0.2 -0.22 0.08 -0.16"
      fill="none"
      stroke={PETALS}
      strokeWidth={0.17}
      strokeLinecap="round"
    />
    <Path
      d="M-0.6 0.3 C-0.36 0.78 0.44 0.76 0.66 0.14"
      fill="none"
      stroke={PETALS}
      strokeWidth={0.15}
      strokeLinecap="round"
    />
  </G>
);

/** The shadow under an object on the ground. */
export const Shadow = ({ rx, cy = 58 }: { rx: number; cy?: number }) => (
  <Ellipse cx={32} cy={cy} rx={rx} ry={2.4} fill="#000000" fillOpacity={0.22} />
);

/** Returns the outline of a four-pointed glint. */
export const glintPath = (x: number, y: number, r: number) => {
  const k = 0.16 * r;
  return `M${x} ${y - r}L${x + k} ${y - k}L${x + r} ${y}L${x + k} ${y + k}L${x} ${y + r}L${x - k} ${y + k}L${x - r} ${y}L${x - k} ${y - k}Z`;
};
