import Svg, { Ellipse, G, Path } from 'react-native-svg';
import { CREAM } from './palette';

/** The signs of skip, reverse and pot cards. Each is drawn in a 24 × 24 box. */

interface PositionedRenkSignProps {
  x: number;
  y: number;
  size: number;
  children: React.ReactNode;
}

/** Places a sign within a larger drawing. */
export const PositionedRenkSign = ({ x, y, size, children }: PositionedRenkSignProps) => (
  <G transform={`translate(${x} ${y}) scale(${size / 24})`}>{children}</G>
);

const line = { fill: 'none', strokeLinecap: 'round', strokeLinejoin: 'round' } as const;

const LEAP = 'M2 18.5C2.4 11.6 5.9 7.5 11 7.5S19.6 11.6 20 18.5M16.3 15.4L20 18.7L23 14.8';
const PAWN =
  'M9.1 13.8A1.9 1.9 0 1 1 12.9 13.8A1.9 1.9 0 1 1 9.1 13.8ZM10.2 16.2L8.9 21.2M11.8 16.2L13.1 21.2M7.8 21.2H14.2';
const ARROWS = 'M4 8.5H19M15.2 4.7L19 8.5L15.2 12.3M20 15.5H5M8.8 11.7L5 15.5L8.8 19.3';

/** An arrow that leaps over a pawn. */
export const SkipSign = ({ color, thin = false }: { color: string; thin?: boolean }) => (
  <>
    <Path {...line} stroke={color} strokeWidth={thin ? 2.4 : 2.6} d={LEAP} />
    <Path {...line} stroke={color} strokeWidth={thin ? 2 : 2.2} d={PAWN} />
  </>
);

export const ReverseSign = ({ color }: { color: string }) => (
  <Path {...line} stroke={color} strokeWidth={2.6} d={ARROWS} />
);

/**
 * Draws the outline of a skip or reverse sign. Draw the sign itself on top. `width` is about how far the outline
 * extends beyond the lines of the sign.
 */
export const CardSignOutline = ({ of, color, width }: { of: 'skip' | 'rev'; color: string; width: number }) => (
  <Path {...line} stroke={color} strokeWidth={2.6 + 2 * width} d={of === 'rev' ? ARROWS : LEAP + PAWN} />
);

const BOWL = 'M3 12H21C21 16.6 17.4 19.4 12 19.4S3 16.6 3 12ZM9.4 22.2H14.6M12 19.6V22';

export const PotCardCornerSign = () => (
  <>
    <Path {...line} stroke={CREAM} strokeWidth={2.4} d={BOWL} />
    <Ellipse cx={12} cy={7.4} rx={3.4} ry={1.5} fill="#FFE08A" />
    <Ellipse cx={12} cy={4.6} rx={3.4} ry={1.5} fill="#FFE08A" />
  </>
);

const POT_COINS = [
  { cx: 8.6, cy: 9.6, fill: '#F5C542' },
  { cx: 14.8, cy: 9.8, fill: '#F5C542' },
  { cx: 11.7, cy: 7.6, fill: '#F5C542' },
  { cx: 11.7, cy: 5.4, fill: '#FFD866' },
];

export const PotCardMainSign = () => (
  <>
    {POT_COINS.map((coin, i) => (
      <Ellipse key={i} {...coin} rx={2.7} ry={1.2} stroke="#A8700E" strokeWidth={0.9} />
    ))}
    <Path {...line} stroke="#8E1BA8" strokeWidth={2.2} d={BOWL} />
  </>
);

interface ColorShapeIconProps {
  shape: string;
  size: number;
  fill: string;
}

/** The shape that stands for a colour, as in the corners of its cards and beside its name. */
export const ColorShapeIcon = ({ shape, size, fill }: ColorShapeIconProps) => (
  <Svg width={size} height={size} viewBox="-54 -54 108 108">
    <Path d={shape} fillRule="evenodd" fill={fill} />
  </Svg>
);
