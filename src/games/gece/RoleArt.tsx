/*
 * Draws the role icons and the round badge around them. The vampire is a filled bat with its own
 * shape, and the other roles are line drawings that share `LineIcon`. `RoleBadge` puts `RoleIcon`
 * on a gradient in the role's two colours.
 */
import { StyleSheet, View } from 'react-native';
import Svg, { Circle, Path } from 'react-native-svg';
import { AppGradient } from '../../ui/AppGradient';
import { LineIcon, type LineIconProps } from '../../ui/LineIcon';
import { GECE_ROLE_COLORS, type GeceRole } from './rules/roles';

const BAT =
  'M12 10.8C11.2 8.4 9.6 7.9 8.3 9 7.4 6.9 5.6 6.7 4.4 8 3.6 5.3 2 3.6 0 2.6 3.4 1.2 7 1.6 9.4 4.2L10.1 1l1.2 1.5h1.4L13.9 1l.7 3.2C17 1.6 20.6 1.2 24 2.6c-2 1-3.6 2.7-4.4 5.4-1.2-1.3-3-1.1-3.9 1-1.3-1.1-2.9-.6-3.7 1.8Z';

/**
 * The height follows from the 24 by 11 view box, so a width of 24 gives 11 and the bat is not
 * distorted.
 */
export const BatIcon = ({ width = 16, color = '#FFE4E6' }: { width?: number; color?: string }) => (
  <Svg width={width} height={(width * 11) / 24} viewBox="0 0 24 11">
    <Path d={BAT} fill={color} />
  </Svg>
);

/**
 * The record type demands a drawing for each role except the vampire, so a new role without one
 * does not compile.
 */
const DRAWINGS: Record<Exclude<GeceRole, 'vampire'>, string> = {
  doctor: 'M12 2.8l7.5 2.8v5.6c0 4.8-3 8.2-7.5 10-4.5-1.8-7.5-5.2-7.5-10V5.6ZM12 8v7M8.5 11.5h7',
  seer: 'M2 12s3.8-6.8 10-6.8S22 12 22 12s-3.8 6.8-10 6.8S2 12 2 12ZM12 9a3 3 0 1 0 0 6 3 3 0 0 0 0-6Z',
  villager: 'M3 11.5L12 3.5l9 8M5.5 9.5v11h13v-11M10 20.5v-6h4v6',
  hunter: 'M12 5.5a6.5 6.5 0 1 0 0 13 6.5 6.5 0 0 0 0-13ZM12 2v3.5M12 18.5V22M2 12h3.5M18.5 12H22',
};

interface RoleIconProps extends LineIconProps {
  role: GeceRole;
}

export function RoleIcon({ role, size = 14, color = '#FFFFFF', strokeWidth = 2.4 }: RoleIconProps) {
  // Returning here also narrows `role` for the lookup in `DRAWINGS`. The flat bat gets 1.15 times
  // the size as its width, and `strokeWidth` has no effect on it.
  if (role === 'vampire') return <BatIcon width={1.15 * size} color={color} />;
  return (
    <LineIcon d={DRAWINGS[role]} size={size} color={color} strokeWidth={strokeWidth}>
      {role === 'hunter' ? <Circle cx={12} cy={12} r={1.6} fill={color} stroke="none" /> : null}
    </LineIcon>
  );
}

const SLANT = { start: { x: 0, y: 0 }, end: { x: 1, y: 1 } };

/**
 * Half the size as radius makes a circle, and the icon fills 0.56 of it: 13.44 in a badge of 24.
 */
export function RoleBadge({ role, size = 24 }: { role: GeceRole; size?: number }) {
  const { main, dark } = GECE_ROLE_COLORS[role];
  return (
    <View>
      <AppGradient
        colors={[main, dark]}
        {...SLANT}
        style={[styles.badge, { width: size, height: size, borderRadius: size / 2 }]}
      >
        <RoleIcon role={role} size={0.56 * size} />
      </AppGradient>
    </View>
  );
}

const styles = StyleSheet.create({ badge: { alignItems: 'center', justifyContent: 'center' } });
