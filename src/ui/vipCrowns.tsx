/*
 * Draws a crown as vector graphics in two versions: a detailed one, and a simpler one with thicker
 * outlines and fewer, larger pearls. Each defines its gradients first, under ids that begin with
 * the caller's prefix, and its shapes refer to them by the same ids. Shapes are painted in the
 * order in which they are written, so later ones cover earlier ones. All coordinates are in units
 * of the view box, not of the screen.
 */
import Svg, { Circle, Defs, Ellipse, LinearGradient, Path, RadialGradient, Rect, Stop } from 'react-native-svg';

interface CrownProps {
  /** Prefix for the ids of the gradients. In a browser, these have to be unique on the page. */
  id: string;
  /**
   * The drawing keeps its proportions: if width and height don't match those of the view box, it
   * is scaled to fit and centered.
   */
  width: number;
  height: number;
}

/**
 * Offsets go from 0 to 1. They also serve as React keys, so an offset may appear only once in a
 * list.
 */
type Stops = [offset: number, color: string, opacity?: number][];

const EDGE = '#7A4A0C';

const stops = (list: Stops) =>
  list.map(([offset, color, opacity = 1]) => (
    <Stop key={offset} offset={offset} stopColor={color} stopOpacity={opacity} />
  ));

/**
 * The coordinates are fractions of the box of the shape that is filled, so the first color is at
 * its top and the last at its bottom, whatever its height.
 */
const Vertical = ({ id, list }: { id: string; list: Stops }) => (
  <LinearGradient id={id} x1="0" y1="0" x2="0" y2="1">
    {stops(list)}
  </LinearGradient>
);

/** Every stone is lit from the upper left. */
const Stone = ({ id, list }: { id: string; list: Stops }) => (
  <RadialGradient id={id} cx="0.36" cy="0.3" r="0.75" fx="0.36" fy="0.3">
    {stops(list)}
  </RadialGradient>
);

/**
 * Runs from the lower left over five tips, at x = 6, 19, 32, 45 and 58, to the lower right.
 * `PEARLS` has a pearl for each tip, so move both together.
 */
const BODY =
  'M10 34 L6 15 Q10 21.6 13.5 22 Q17.4 21 19 10 Q21.4 19 25.4 19.6 Q30 18.6 32 4 Q34 18.6 38.6 19.6 Q42.6 19 45 10 Q46.6 21 50.5 22 Q54 21.6 58 15 L54 34 Z';
/**
 * Center x, center y and radius. The x is also the React key.
 */
const PEARLS = [
  [6, 14, 2.7],
  [19, 9, 2.9],
  [32, 3.6, 3.2],
  [45, 9, 2.9],
  [58, 14, 2.7],
];
/**
 * These fill the gaps between the stones of the band, which are at x = 20, 32 and 44.
 */
const BEADS = [13.5, 26, 38, 50.5];

/**
 * The body is painted twice, first with metal and then with a translucent sheen. The band starts
 * at y = 31 and hides the body's lower edge at 34, and the pearls come last to cover the tips.
 */
export const FullCrown = ({ id, width, height }: CrownProps) => (
  // The middle pearl almost touches the top of the view box.
  <Svg width={width} height={height} viewBox="0 0 64 46" style={{ overflow: 'visible' }}>
    <Defs>
      <Vertical
        id={`${id}metal`}
        list={[
          [0, '#FFF6D2'],
          [0.35, '#F6CF66'],
          [0.7, '#D49A2E'],
          [1, '#9A6216'],
        ]}
      />
      <Vertical
        id={`${id}band`}
        list={[
          [0, '#FFE9A6'],
          [0.45, '#E2A93A'],
          [1, '#8E5812'],
        ]}
      />
      <LinearGradient id={`${id}sheen`} x1="0" y1="0" x2="1" y2="0">
        {stops([
          [0, '#5A3606', 0.35],
          [0.3, '#FFFFFF', 0],
          [0.46, '#FFFFFF', 0.45],
          [0.56, '#FFFFFF', 0],
          [1, '#5A3606', 0.35],
        ])}
      </LinearGradient>
      <Stone
        id={`${id}ruby`}
        list={[
          [0, '#FFB3B3'],
          [0.35, '#E5323F'],
          [1, '#6E0B16'],
        ]}
      />
      <Stone
        id={`${id}sapphire`}
        list={[
          [0, '#C9E4FF'],
          [0.4, '#3D7BEA'],
          [1, '#14306E'],
        ]}
      />
      <Stone
        id={`${id}pearl`}
        list={[
          [0, '#FFFFFF'],
          [0.45, '#FFF4D6'],
          [1, '#C79A4A'],
        ]}
      />
    </Defs>
    <Path d={BODY} fill={`url(#${id}metal)`} stroke={EDGE} strokeWidth={0.9} strokeLinejoin="round" />
    <Path d={BODY} fill={`url(#${id}sheen)`} />
    <Path
      d="M32 19.5 L35.2 24.1 L32 28.7 L28.8 24.1 Z"
      fill={`url(#${id}sapphire)`}
      stroke="#0E2452"
      strokeWidth={0.5}
    />
    <Rect x={8.5} y={31} width={47} height={8.5} rx={2.6} fill={`url(#${id}band)`} stroke={EDGE} strokeWidth={0.9} />
    <Path d="M11 32.6 H53" stroke="#FFF8E0" strokeWidth={0.8} strokeLinecap="round" strokeOpacity={0.75} />
    <Ellipse cx={32} cy={35.3} rx={4} ry={2.7} fill={`url(#${id}ruby)`} stroke="#5A0810" strokeWidth={0.5} />
    {[20, 44].map((x) => (
      <Circle key={x} cx={x} cy={35.3} r={1.9} fill={`url(#${id}sapphire)`} stroke="#0E2452" strokeWidth={0.4} />
    ))}
    {BEADS.map((x) => (
      <Circle key={x} cx={x} cy={35.3} r={1} fill="#FFF3C4" />
    ))}
    {PEARLS.map(([x, y, r]) => (
      <Circle key={x} cx={x} cy={y} r={r} fill={`url(#${id}pearl)`} stroke="#8A5A12" strokeWidth={0.6} />
    ))}
  </Svg>
);

/**
 * Only three tips, at x = 5, 32 and 59, each under a pearl of `MINI_PEARLS`.
 */
const MINI_BODY = 'M10 36 L5 13 Q11.5 21 16.6 21.4 Q25 20 32 4.2 Q39 20 47.4 21.4 Q52.5 21 59 13 L54 36 Z';
const MINI_PEARLS = [
  [5, 12.5, 4.2],
  [32, 5, 4.6],
  [59, 12.5, 4.2],
];

/**
 * Its view box has the same proportions as that of `FullCrown` (66 / 47.44 and 64 / 46 are both
 * about 1.39), so both fit the same width and height. They also share the id endings `metal` and
 * `ruby`, so two crowns on a page need different prefixes.
 */
export const MiniCrown = ({ id, width, height }: CrownProps) => (
  // The view box leaves space for the thick outlines.
  <Svg width={width} height={height} viewBox="-1 -1 66 47.44" style={{ overflow: 'visible' }}>
    <Defs>
      <Vertical
        id={`${id}metal`}
        list={[
          [0, '#FFF3C0'],
          [0.45, '#F3C24E'],
          [1, '#A86A14'],
        ]}
      />
      <Stone
        id={`${id}ruby`}
        list={[
          [0, '#FF9C9C'],
          [0.4, '#E22E3B'],
          [1, '#7A0E19'],
        ]}
      />
    </Defs>
    <Path d={MINI_BODY} fill={`url(#${id}metal)`} stroke={EDGE} strokeWidth={2.2} strokeLinejoin="round" />
    <Rect x={8} y={32} width={48} height={10} rx={3.5} fill={`url(#${id}metal)`} stroke={EDGE} strokeWidth={2.2} />
    <Ellipse cx={32} cy={37} rx={5.2} ry={3.4} fill={`url(#${id}ruby)`} />
    {MINI_PEARLS.map(([x, y, r]) => (
      <Circle key={x} cx={x} cy={y} r={r} fill="#FFF4D2" stroke={EDGE} strokeWidth={2} />
    ))}
  </Svg>
);
