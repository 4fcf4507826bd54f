/*
 * Draws the icons of the app's tabs as SVG, on a 24 by 24 grid that scales to the requested size.
 * A caller finds an icon in `TAB_ICONS` by the tab's name and renders it with `TabIconProps`. The
 * components keep no state, so colour, size and the active flag come in as props on each render.
 * Only the Play icon has a filled version; the other four ignore `active` and show it through
 * `color` alone.
 */
import type { ComponentType } from 'react';
import Svg, { Circle, G, Path, Rect } from 'react-native-svg';
import type { TabName } from '../core/routes';

export interface TabIconProps {
  color?: string;
  size?: number;
  /** Draws the icon filled instead of outlined, if it has such a version. */
  active?: boolean;
}

const GREY = '#9CA3AF';
/**
 * Spread this before an element's own props, so that those can override it. The seats in
 * `TabIconTables`, for example, end up with strokes 2.2 wide instead of 1.9.
 */
const line = { fill: 'none', strokeWidth: 1.9, strokeLinecap: 'round', strokeLinejoin: 'round' } as const;

/** Two tiles, with a 1 on the front one. */
export function TabIconPlay({ color = GREY, size = 22, active = false }: TabIconProps) {
  // The front tile of an active icon is filled with `color`, so the 1 and the ring on it must turn
  // white to stay visible.
  const sign = active ? '#FFFFFF' : color;
  return (
    <Svg width={size} height={size} viewBox="0 0 24 24">
      <G transform="rotate(-14 8.6 12.4)">
        <Rect
          x={3.3}
          y={5}
          width={10.6}
          height={14.8}
          rx={2.6}
          fill={active ? color : '#FFFFFF'}
          fillOpacity={active ? 0.55 : 1}
          stroke={active ? 'none' : color}
          strokeWidth={1.8}
        />
      </G>
      <G transform="rotate(7 14.6 12.2)">
        <Rect
          x={9}
          y={4.4}
          width={11.2}
          height={15.6}
          rx={2.7}
          fill={active ? color : '#FFFFFF'}
          stroke={active ? '#FFFFFF' : color}
          strokeWidth={active ? 1.2 : 1.8}
        />
        <Path {...line} d="M12.2 10.2 L15 7.5 V13" stroke={sign} strokeWidth={1.7} />
        <Circle cx={14.6} cy={16.4} r={1.6} fill="none" stroke={sign} strokeWidth={1.2} />
      </G>
    </Svg>
  );
}

/** A table with four seats. */
export const TabIconTables = ({ color = GREY, size = 22 }: TabIconProps) => (
  <Svg width={size} height={size} viewBox="0 0 24 24">
    <Rect {...line} x={6.4} y={6.4} width={11.2} height={11.2} rx={3.2} stroke={color} />
    <Path
      {...line}
      d="M9.6 2.8 H14.4 M9.6 21.2 H14.4 M2.8 9.6 V14.4 M21.2 9.6 V14.4"
      stroke={color}
      strokeWidth={2.2}
    />
  </Svg>
);

export const TabIconDiscover = ({ color = GREY, size = 22 }: TabIconProps) => (
  <Svg width={size} height={size} viewBox="0 0 24 24">
    <Circle {...line} cx={12} cy={12} r={9} stroke={color} />
    <Path
      d="M16.4 7.6 L13.7 13.7 L7.6 16.4 L10.3 10.3 Z"
      fill={color}
      stroke={color}
      strokeWidth={1}
      strokeLinejoin="round"
    />
  </Svg>
);

export const TabIconMessages = ({ color = GREY, size = 22 }: TabIconProps) => (
  <Svg width={size} height={size} viewBox="0 0 24 24">
    <Path
      {...line}
      d="M7 4.2 H17 A4 4 0 0 1 21 8.2 V13 A4 4 0 0 1 17 17 H11.2 L6.6 20.4 A0.7 0.7 0 0 1 5.5 19.8 V16.7 A4 4 0 0 1 3 13 V8.2 A4 4 0 0 1 7 4.2 Z"
      stroke={color}
    />
    <Circle cx={8.2} cy={10.7} r={1.25} fill={color} />
    <Circle cx={12} cy={10.7} r={1.25} fill={color} />
    <Circle cx={15.8} cy={10.7} r={1.25} fill={color} />
  </Svg>
);

export const TabIconProfile = ({ color = GREY, size = 22 }: TabIconProps) => (
  <Svg width={size} height={size} viewBox="0 0 24 24">
    <Circle {...line} cx={12} cy={8} r={4.3} stroke={color} />
    <Path {...line} d="M4.2 20.4 C4.9 16.4 8 14.6 12 14.6 C16 14.6 19.1 16.4 19.8 20.4" stroke={color} />
  </Svg>
);

/**
 * `satisfies` makes the compiler reject a missing or misspelt tab. The wider declared type lets a
 * caller look up any string, and reminds them that the result may be undefined.
 */
export const TAB_ICONS: Partial<Record<string, ComponentType<TabIconProps>>> = {
  Oyna: TabIconPlay,
  Masalar: TabIconTables,
  Keşfet: TabIconDiscover,
  Mesajlar: TabIconMessages,
  Profil: TabIconProfile,
} satisfies Record<TabName, ComponentType<TabIconProps>>;
