import { memo, useId } from 'react';
import Svg, { Defs, Ellipse, Path, Rect, Stop, LinearGradient as SvgGradient } from 'react-native-svg';

/** Positions of the coins, in the order in which they pile up. */
const COINS = [
  [24, 22],
  [48, 22],
  [36, 23],
  [30, 17],
  [42, 17],
  [36, 12],
  [36, 7.5],
];

interface CanakPotProps {
  width: number;
  /** Number of coins in the pot. At most seven are visible. */
  coins?: number;
  /** Whether the pot stands on a surface and casts a shadow. */
  stands?: boolean;
}

/** Draws the pot of Renk Atak, a bowl for gold coins. */
export const CanakPot = memo(function CanakPot({ width, coins = COINS.length, stands = true }: CanakPotProps) {
  const id = useId().replace(/\W/g, '');
  const gold = `url(#${id}gold)`;
  return (
    <Svg width={width} height={(width * 56) / 72} viewBox="0 0 72 56">
      <Defs>
        <SvgGradient id={`${id}gold`} x1="0" y1="0" x2="0" y2="1">
          <Stop offset={0} stopColor="#FFEBA6" />
          <Stop offset={0.55} stopColor="#F5C542" />
          <Stop offset={1} stopColor="#B9831A" />
        </SvgGradient>
        <SvgGradient id={`${id}bowl`} x1="0" y1="0" x2="0" y2="1">
          <Stop offset={0} stopColor="#E879F9" />
          <Stop offset={0.5} stopColor="#A21CAF" />
          <Stop offset={1} stopColor="#5B1373" />
        </SvgGradient>
      </Defs>
      {stands ? <Ellipse cx={36} cy={52} rx={24} ry={3.5} fill="#000000" fillOpacity={0.35} /> : null}
      <Ellipse cx={36} cy={24} rx={30} ry={6} fill="#3A0849" />
      {COINS.slice(0, Math.max(0, coins)).map(([cx, cy], i) => (
        <Ellipse
          key={i}
          cx={cx}
          cy={cy}
          rx={7}
          ry={2.8}
          fill={i === 6 ? '#FFE08A' : gold}
          stroke="#9A6A10"
          strokeWidth={0.8}
        />
      ))}
      <Path d="M6 24A30 6 0 0 0 66 24C66 40 54 50 36 50S6 40 6 24Z" fill={`url(#${id}bowl)`} />
      <Ellipse cx={36} cy={24} rx={30} ry={6} fill="none" stroke={gold} strokeWidth={2.2} />
      <Path
        d="M14 31C16 38 22 43 31 45.5"
        fill="none"
        stroke="#FFFFFF"
        strokeOpacity={0.45}
        strokeWidth={2.5}
        strokeLinecap="round"
      />
      <Rect x={27} y={49} width={18} height={4.5} rx={2} fill={gold} />
    </Svg>
  );
});
