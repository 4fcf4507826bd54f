/*
 * Paints the table's background: a vertical colour gradient and, unless `lite` is set, a glow
 * around the table's centre with darkened edges on top. It's memoised, so it renders again only
 * when a prop changes.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { memo, useId } from 'react';
import { StyleSheet } from 'react-native';
import Svg, { Defs, Ellipse, RadialGradient, Rect, Stop } from 'react-native-svg';
import { GAME_THEME } from '../../table/gameLooks';

const { main, bg } = GAME_THEME.renk;

interface BackdropProps {
  W: number;
  H: number;
  /** The y of the table's centre. */
  cy: number;
  lite: boolean;
}

export const RenkBackdrop = memo(function RenkBackdrop({ W, H, cy, lite }: BackdropProps) {
  // Gradient ids need a prefix of their own per instance. `useId` may return characters such as
  // colons, which could break the `url(#…)` references.
  const id = useId().replace(/\W/g, '');
  // At a width of 390 the glow's horizontal radius is 0.72 * 390 = 280.8, so it runs past both
  // sides.
  return (
    <LinearGradient colors={[bg, '#241642', '#141B3C', '#0A1024']} locations={[0, 0.16, 0.55, 1]} style={styles.fill}>
      {lite ? null : (
        <Svg width={W} height={H}>
          <Defs>
            <RadialGradient id={`${id}glow`} cx="50%" cy="50%" r="50%">
              <Stop offset={0} stopColor={main} stopOpacity={0.32} />
              <Stop offset={0.6} stopColor={main} stopOpacity={0.08} />
              <Stop offset={1} stopColor={main} stopOpacity={0} />
            </RadialGradient>
            <RadialGradient id={`${id}shade`} cx="50%" cy="50%" r="72%">
              <Stop offset={0.55} stopColor="#000000" stopOpacity={0} />
              <Stop offset={1} stopColor="#000000" stopOpacity={0.5} />
            </RadialGradient>
          </Defs>
          <Ellipse cx={W / 2} cy={cy} rx={0.72 * W} ry={0.38 * H} fill={`url(#${id}glow)`} />
          <Rect width={W} height={H} fill={`url(#${id}shade)`} />
        </Svg>
      )}
    </LinearGradient>
  );
});

/**
 * Touches must pass through to what lies behind.
 */
const styles = StyleSheet.create({ fill: { ...StyleSheet.absoluteFill, pointerEvents: 'none' } });
