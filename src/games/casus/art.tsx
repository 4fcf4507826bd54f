/*
 * Draws two line icons as SVG, each in the fixed coordinates of its `viewBox`, so that one size
 * prop scales the shapes and their strokes together.
 */
import Svg, { Circle, Path } from 'react-native-svg';

interface SpyIconProps {
  size: number;
  color?: string;
  /**
   * In units of the 40 × 40 drawing, not pixels: at size 20, the default of 2.6 is drawn 1.3 wide.
   */
  strokeWidth?: number;
}

/** A hat over a pair of glasses. */
export const SpyIcon = ({ size, color = '#FFFFFF', strokeWidth = 2.6 }: SpyIconProps) => (
  <Svg width={size} height={size} viewBox="0 0 40 40" fill="none" stroke={color} strokeWidth={strokeWidth}>
    <Path d="M10 17 13.5 6.5Q20 10 26.5 6.5L30 17Z" fill={color} strokeLinejoin="round" />
    <Path d="M3 19.5Q20 15.5 37 19.5" strokeLinecap="round" />
    <Circle cx={12.5} cy={29.5} r={5.6} />
    <Circle cx={27.5} cy={29.5} r={5.6} />
    <Path d="M18 28.6Q20 27 22 28.6" />
  </Svg>
);

interface BazaarIconProps {
  /**
   * The height follows from the width at 44 to 60, so a width of 30 gives a height of 22.
   */
  width: number;
  color?: string;
  strokeWidth?: number;
}

/** The front of a landmark: domes over three gates. */
export const BazaarIcon = ({ width, color = '#FFFFFF', strokeWidth = 2 }: BazaarIconProps) => (
  <Svg
    width={width}
    height={(44 / 60) * width}
    viewBox="0 0 60 44"
    fill="none"
    stroke={color}
    strokeWidth={strokeWidth}
    strokeLinecap="round"
    strokeLinejoin="round"
  >
    <Path d="M7 15Q18 1 30 13Q42 1 53 15M4 16.5H56" />
    <Path d="M7 17V41M53 17V41M3 41H57" />
    <Path d="M12 41V30a4.5 4.5 0 0 1 9 0V41M24.5 41V27a5.5 5.5 0 0 1 11 0V41M39 41V30a4.5 4.5 0 0 1 9 0V41" />
    <Circle cx={33} cy={33.5} r={1.5} fill="#FCD34D" stroke="none" />
  </Svg>
);
