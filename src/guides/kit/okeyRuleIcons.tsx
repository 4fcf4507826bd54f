/*
 * Draws the small line icons of the rules and points tabs from path strings. `tile` builds the
 * outline of one tile, `SHAPES` combines such outlines with hand-written paths under a name, and
 * `RuleIcon` looks up a name and draws its layers.
 */
import Svg, { Path } from 'react-native-svg';

/** Path of an upright tile with rounded corners. */
const tile = (x: number, y: number, w: number, h: number, r = 2) =>
  `M${x + r} ${y}h${w - 2 * r}a${r} ${r} 0 0 1 ${r} ${r}v${h - 2 * r}a${r} ${r} 0 0 1 ${-r} ${r}h${2 * r - w}a${r} ${r} 0 0 1 ${-r} ${-r}v${2 * r - h}a${r} ${r} 0 0 1 ${r} ${-r}Z`;

interface Shape {
  line?: string;
  /** Filled with the tint, on top of the lines. */
  tinted?: string;
  /** Zero-length strokes, drawn as dots. */
  dots?: string;
  /**
   * Stroke width in units of the 24 by 24 view box. At the icon's size of 20, 1.8 comes out as
   * 1.5.
   */
  width?: number;
}

/**
 * Each `tile` path starts with an absolute move and ends closed, so several can be joined into one
 * string. In `pairs`, the dots sit at the centres of the tiles: 3 + 8 / 2 = 7 and 13 + 8 / 2 = 17.
 * `satisfies` checks the entries but keeps their names, which `RuleIconProps` needs.
 */
const SHAPES = {
  tiles: { line: tile(3.5, 3.5, 11, 15), tinted: tile(9.5, 6, 11, 15), width: 1.8 },
  star: { line: 'M12 3L14.7 8.8L21 9.6L16.4 14L17.6 20.3L12 17.2L6.4 20.3L7.6 14L3 9.6L9.3 8.8Z' },
  run: { line: tile(2, 6, 6, 12, 1.5) + tile(9, 6, 6, 12, 1.5) + tile(16, 6, 6, 12, 1.5), width: 1.8 },
  turn: { line: 'M19.5 9.2A8 8 0 1 0 20 12M20.2 4V9.4H14.8' },
  open: { line: 'M12 14.5V3.5M7.5 8L12 3.5L16.5 8M4 13V18.5A2 2 0 0 0 6 20.5H18A2 2 0 0 0 20 18.5V13' },
  pairs: { line: tile(3, 5, 8, 14) + tile(13, 5, 8, 14), dots: 'M7 12h0M17 12h0', width: 1.8 },
  add: { line: `${tile(2, 6, 6.5, 12, 1.5)}${tile(9.5, 6, 6.5, 12, 1.5)}M20 9V15M17.8 12H22.2`, width: 1.8 },
  giveBack: { line: 'M9 5L4 10L9 15M4 10H14.5A5.5 5.5 0 0 1 14.5 21H10' },
  flag: { line: 'M5.5 21V3.5M5.5 4.5H18.5L15.5 9L18.5 13.5H5.5' },
  group: {
    line: `${tile(2, 6, 6, 12, 1.5)}${tile(16, 6, 6, 12, 1.5)}M5 10V14M19 10V14`,
    tinted: `${tile(9, 6, 6, 12, 1.5)}M12 10V14`,
    width: 1.8,
  },
  person: { line: 'M12 4A3.8 3.8 0 0 1 12 11.6A3.8 3.8 0 0 1 12 4M4.5 20.5C5 16.8 8 14.8 12 14.8S19 16.8 19.5 20.5' },
  chart: { line: 'M5.5 20V13M12 20V4.5M18.5 20V9.5M3 20H21' },
  eye: {
    line: 'M2.5 12C4.8 7.8 8.2 5.7 12 5.7S19.2 7.8 21.5 12C19.2 16.2 15.8 18.3 12 18.3S4.8 16.2 2.5 12M12 9A3 3 0 0 1 12 15A3 3 0 0 1 12 9',
  },
  hourglass: { line: 'M6.5 3.5H17.5M6.5 20.5H17.5M8 3.5V7L12 12L16 7V3.5M8 20.5V17L12 12L16 17V20.5' },
} satisfies Record<string, Shape>;

interface RuleIconProps {
  name: keyof typeof SHAPES;
  color: string;
  tint?: string;
}

/** An icon for the rules and points of either tile game. */
export function RuleIcon({ name, color, tint }: RuleIconProps) {
  // The `Shape` annotation is needed because most entries lack some of these fields. In `tiles`,
  // the tinted tile is drawn last, so its fill hides the lines of the tile behind it. The dots are
  // visible only because of the round line caps.
  const { line, tinted, dots, width = 2 }: Shape = SHAPES[name];
  return (
    <Svg
      width={20}
      height={20}
      viewBox="0 0 24 24"
      fill="none"
      stroke={color}
      strokeWidth={width}
      strokeLinecap="round"
      strokeLinejoin="round"
    >
      {line ? <Path d={line} /> : null}
      {tinted ? <Path d={tinted} fill={tint} /> : null}
      {dots ? <Path d={dots} strokeWidth={3.2} /> : null}
    </Svg>
  );
}
