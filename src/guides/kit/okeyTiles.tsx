/*
 * Adapts the games' own `TileView` to the guides and draws the wooden rack. A short code goes
 * through `T` to become tile data, which `Tile` converts with `ruleTile` and shows with optional
 * glow, shadow and dimming. `TileRow` lays out several tiles, and the two rack parts share
 * `Plank`.
 */
import { useMemo } from 'react';
import { Image, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { ruleTile } from '../../games/tilekit/RulesSheet';
import type { TileColor } from '../../games/tilekit/rules/tiles';
import { TileView } from '../../games/tilekit/TileView';
import { at, bg } from './sceneStyles';

/**
 * Black is `k` because `b` is blue. A tile code must begin with one of these four letters.
 */
const COLORS: Record<string, TileColor> = { r: 'red', k: 'black', b: 'blue', y: 'yellow' };

export interface GuideTileData {
  c: TileColor;
  n: number;
}

/** Parses a tile code, the letter of its colour and its number: "r5", "k13" (black), "b1", "y6". */
export const T = (code: string): GuideTileData => ({ c: COLORS[code[0]], n: Number(code.slice(1)) });

/** A tile, a face-down tile, or a false okey. */
export type GuideTileKind = GuideTileData | 'back' | 'joker';

const GLOWS = {
  gold: '0 0 2px #F5C542, 0 0 10px rgba(245, 197, 66, 0.85)',
  white: '0 0 6px rgba(255, 255, 255, 0.55)',
  coral: '0 0 6px rgba(255, 138, 122, 0.6)',
};

/** Shadow of a tile that rests on something. */
export const RESTING_SHADOW = '0 4px 4px rgba(0, 0, 0, 0.4)';

export interface TileProps {
  t: GuideTileKind;
  w?: number;
  h?: number;
  /** Whether this is the hand's okey. */
  okey?: boolean;
  glow?: keyof typeof GLOWS;
  dim?: boolean;
  /**
   * Pass null for no shadow. Undefined brings back the default `RESTING_SHADOW`.
   */
  shadow?: string | null;
  style?: StyleProp<ViewStyle>;
}

export function Tile({
  t,
  w = 36,
  h = 50,
  okey = false,
  glow,
  dim = false,
  shadow = RESTING_SHADOW,
  style,
}: TileProps) {
  // Grows with the width but never drops below 3: a width of 36 gives 6, 22 gives 4 and 16 gives
  // 3.
  const borderRadius = Math.max(3, Math.round(0.16 * w));
  // Glow and shadow share one `boxShadow`, so they are joined with a comma. If both are missing,
  // the result is empty and the style is left out.
  const light = [glow && GLOWS[glow], shadow].filter(Boolean).join(', ');
  // Null stands for a face-down tile. `okey` has no effect on `back` or `joker`. The memo compares
  // `t` by identity, so a new object from `T` is converted again.
  const tile = useMemo(() => {
    if (t === 'back') return null;
    return t === 'joker' ? ruleTile('red', 0, { isFalseOkey: true }) : ruleTile(t.c, t.n, { isOkey: okey });
  }, [t, okey]);
  return (
    <View style={[{ width: w, height: h }, light ? { borderRadius, boxShadow: light } : null, style]}>
      <TileView tile={tile} faceDown={!tile} width={w} height={h} />
      {dim ? <View style={[styles.dim, { borderRadius }]} /> : null}
    </View>
  );
}

interface TileRowProps {
  tiles: readonly GuideTileKind[];
  w?: number;
  h?: number;
  gap?: number;
  /** Indexes of the hand's okeys. */
  okeyAt?: readonly number[];
  shadow?: string | null;
}

/**
 * `okeyAt` counts from 0. The index is the key because the same tile may occur twice.
 */
export const TileRow = ({ tiles, w = 22, h = 30, gap = 1, okeyAt = [], shadow = null }: TileRowProps) => (
  <View style={[styles.row, { gap }]}>
    {tiles.map((t, i) => {
      const okey = okeyAt.includes(i);
      return <Tile key={i} t={t} w={w} h={h} okey={okey} glow={okey ? 'gold' : undefined} shadow={shadow} />;
    })}
  </View>
);

// ---- A rack: `RackBack` belongs behind the tiles, and `RackFront` in front of them

const WOOD = require('../../assets/table/rack_wood.webp');

interface WoodProps {
  x: number;
  y: number;
  w: number;
  h: number;
  r?: number;
}

interface PlankProps extends WoodProps {
  radii: ViewStyle;
  wash: string;
  edge: string;
  shadow: string;
}

/**
 * The plank clips the image to its rounded corners. The wash repeats the radii so that its inset
 * edge follows the same curve.
 */
const Plank = ({ x, y, w, h, radii, wash, edge, shadow }: PlankProps) => (
  <View style={[at(x, y, w, h), styles.plank, radii, { boxShadow: shadow }]}>
    <Image source={WOOD} resizeMode="cover" fadeDuration={0} style={styles.wood} />
    <View style={[styles.wash, radii, bg(wash), { boxShadow: edge }]} />
  </View>
);

const rounded = (top: number, bottom: number): ViewStyle => ({
  borderTopLeftRadius: top,
  borderTopRightRadius: top,
  borderBottomLeftRadius: bottom,
  borderBottomRightRadius: bottom,
});

export const RackBack = ({ r = 8, ...box }: WoodProps) => (
  <Plank
    {...box}
    radii={rounded(r, r / 2)}
    wash="linear-gradient(180deg, rgba(255, 214, 160, 0.2) 0%, rgba(60, 26, 8, 0.4) 100%)"
    edge="inset 0 1px 0 rgba(255, 255, 255, 0.3)"
    shadow="0 6px 10px rgba(0, 0, 0, 0.35)"
  />
);

/**
 * In `Rack` it starts 42 below the top of the tiles, which are 50 high, so it covers their lowest
 * 8. Its larger radius is at the bottom, while `RackBack` has it at the top.
 */
export const RackFront = ({ r = 12, ...box }: WoodProps) => (
  <Plank
    {...box}
    radii={rounded(r / 2, r)}
    wash="linear-gradient(180deg, rgba(255, 220, 170, 0.18) 0%, rgba(40, 16, 4, 0.55) 100%)"
    edge="inset 0 1.5px 0 rgba(255, 255, 255, 0.35), inset 0 -2px 0 rgba(0, 0, 0, 0.3)"
    shadow="0 12px 16px rgba(0, 0, 0, 0.4)"
  />
);

const styles = StyleSheet.create({
  dim: { ...StyleSheet.absoluteFill, backgroundColor: 'rgba(5, 12, 28, 0.35)' },
  row: { flexDirection: 'row' },
  plank: { overflow: 'hidden' },
  wood: { position: 'absolute', width: '100%', height: '100%' },
  wash: StyleSheet.absoluteFill,
});
