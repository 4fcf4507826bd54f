/*
 * Draws the games' icons as vector shapes, alone or on a coloured gradient tile, together with a
 * microphone icon. `GLYPHS` holds one drawing function per game, in the coordinates of a 32×32
 * box; `GameGlyph` calls it and lets the SVG view box scale the result to the wanted size.
 * `GameTile` takes its colours from `GAME_LOOK` and puts a glyph in the middle. Within a drawing,
 * later shapes cover earlier ones, so their order matters.
 */
import type { ReactElement } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import Svg, { G, Path, Rect, Text as SvgText } from 'react-native-svg';
import type { GameKey } from '../core/catalog';
import { AppGradient } from '../ui/AppGradient';
import { GAME_LOOK } from './gameLooks';

const CREAM = '#FFF8EA';
const ALL_GAMES_COLORS = ['#3B4F7A', '#1B2A4A'] as const;

/** SVG path of a full circle. */
export const dot = (cx: number, cy: number, r: number): string =>
  `M${cx - r} ${cy}a${r} ${r} 0 1 0 ${2 * r} 0a${r} ${r} 0 1 0 ${-2 * r} 0Z`;

interface CreamTileProps {
  x: number;
  sign: string;
  color: string;
  turn?: number;
}

/**
 * Draws an 8.4×13 tile with its sign centred at half the width. `turn` is in degrees, clockwise if
 * positive, around a point near the tile's middle, so a tilted tile keeps its place.
 */
function CreamTile({ x, sign, color, turn = 0 }: CreamTileProps) {
  return (
    <G transform={`rotate(${turn} ${x + 4} 15)`}>
      <Rect x={x} y={8} width={8.4} height={13} rx={1.8} fill={CREAM} stroke="#00000022" strokeWidth={0.5} />
      <SvgText
        x={x + 4.2}
        y={17.8}
        fontSize={8.6}
        fontFamily="sans-serif"
        fontWeight="900"
        fill={color}
        textAnchor="middle"
      >
        {sign}
      </SvgText>
    </G>
  );
}

/**
 * A 12×12 square with rounded corners that starts at the origin, so its centre is at 6,6. A
 * transform has to move it into place.
 */
const DIE = 'M2 0h8a2 2 0 0 1 2 2v8a2 2 0 0 1-2 2H2a2 2 0 0 1-2-2V2a2 2 0 0 1 2-2Z';
const SPADE =
  'M16 4c3.6 4.4 9.6 7.6 9.6 13.2 0 5-5.6 6.6-8.2 3.2.2 3 1.2 5.4 3.2 7.6h-9.2c2-2.2 3-4.6 3.2-7.6-2.6 3.4-8.2 1.8-8.2-3.2C6.4 11.6 12.4 8.4 16 4Z';
/**
 * A five-pointed star around the origin. It must be translated, or its left and upper parts would
 * fall outside the view box.
 */
const STAR = 'M0-3.6L1-1.1 3.6-1 1.6.7 2.3 3.3 0 1.8-2.3 3.3-1.6.7-3.6-1-1-1.1Z';

/** Glyphs drawn in a 32×32 box. `compact` leaves out details that are too fine for small sizes. */
const GLYPHS: Record<GameKey, (compact: boolean) => ReactElement> = {
  // The tiles stand 8.4 apart, exactly their width: 3.4, 11.8, 20.2. The middle one comes last so
  // that it covers the lower corners of its tilted neighbours.
  okey101: () => (
    <>
      <CreamTile x={3.4} sign="1" color="#D7262F" turn={-9} />
      <CreamTile x={20.2} sign="1" color="#1B5FCF" turn={9} />
      <CreamTile x={11.8} sign="0" color="#1A2030" />
      <Rect x={6} y={23.6} width={20} height={2.6} rx={1.3} fill={CREAM} />
    </>
  ),
  // Tiles repeat every 6.9 units: 2.6, 9.5 and 16.4 in the loop, then 23.3 for the star tile. The
  // colours serve as keys, so they must differ.
  okey: () => (
    <>
      {['#D7262F', '#1A2030', '#E08600'].map((color, index) => (
        <G key={color}>
          <Rect x={2.6 + index * 6.9} y={8} width={6} height={12.4} rx={1.5} fill={CREAM} />
          <Path d={dot(5.6 + index * 6.9, 14.2, 1.7)} fill={color} />
        </G>
      ))}
      <Rect x={23.3} y={8} width={6} height={12.4} rx={1.5} fill={CREAM} />
      <Path d={STAR} transform="translate(26.3 14.3) scale(0.75)" fill="#D7262F" />
      <Rect x={2.2} y={22.4} width={27.6} height={3} rx={1.5} fill={CREAM} opacity={0.85} />
    </>
  ),
  // The two rear cards turn by 24 degrees each way around 16,27, a point below them, which spreads
  // them like a hand of cards.
  renk: () => (
    <>
      <Rect x={11} y={7} width={10.4} height={16} rx={2.2} fill="#FFC93C" transform="rotate(-24 16 27)" />
      <Rect x={11} y={7} width={10.4} height={16} rx={2.2} fill="#EF4444" transform="rotate(24 16 27)" />
      <Rect x={10.6} y={6} width={10.8} height={17} rx={2.2} fill="#2563EB" stroke="#FFFFFF" strokeWidth={1} />
      <Path d={dot(16, 14.5, 4)} fill="#FFFFFF" />
      <SvgText
        x={16}
        y={17.3}
        fontSize={7.6}
        fontFamily="sans-serif"
        fontWeight="900"
        fill="#2563EB"
        textAnchor="middle"
      >
        7
      </SvgText>
    </>
  ),
  pisti: (compact) => (
    <>
      <Rect x={7} y={7} width={12} height={17} rx={2.4} fill="#FFFFFF" opacity={0.55} transform="rotate(-14 13 16)" />
      <Rect x={12} y={7} width={12.6} height={18} rx={2.4} fill="#FFFFFF" transform="rotate(6 18 16)" />
      <SvgText
        x={18.2}
        y={19.4}
        fontSize={11}
        fontFamily="sans-serif"
        fontWeight="900"
        fill="#047857"
        textAnchor="middle"
      >
        J
      </SvgText>
      {compact ? null : <Path d="M21.4 9.6l1.5 2-1.5 2-1.5-2Z" fill="#10B981" />}
    </>
  ),
  batak: () => <Path d={SPADE} fill="#FFFFFF" />,
  // The transforms apply from right to left: each die turns around its own centre, then moves. In
  // compact form the second die loses its middle pip and shows two.
  tavla: (compact) => (
    <>
      <G transform="translate(4.6 6) rotate(-10 6 6)">
        <Path d={DIE} fill="#FFFFFF" />
        <Path d={`${dot(3.4, 3.4, 1.3)}${dot(8.6, 8.6, 1.3)}`} fill="#7C4A12" />
      </G>
      <G transform="translate(15.4 13.4) rotate(14 6 6)">
        <Path d={DIE} fill="#FFFFFF" />
        <Path d={`${dot(3, 3, 1.3)}${dot(9, 9, 1.3)}${compact ? '' : dot(6, 6, 1.3)}`} fill="#7C4A12" />
      </G>
    </>
  ),
  gece: (compact) => (
    <>
      <Path d="M20.6 6.4A10.6 10.6 0 1 0 25.6 20 9 9 0 0 1 20.6 6.4Z" fill="#FFE9C7" />
      <Path d={`${dot(24.6, 9.4, 1.4)}${compact ? '' : dot(21.4, 14, 0.9)}`} fill="#FFE9C7" />
    </>
  ),
  // The pencil is drawn upright with its tip at 16,25.4; the 45-degree turn brings the tip to the
  // lower left, near the start of the squiggle.
  ciz: (compact) => (
    <>
      <G transform="rotate(45 16 14)">
        <Path d="M13.2 5.6a2 2 0 0 1 2-2h1.6a2 2 0 0 1 2 2v13.6h-5.6Z" fill="#FFFFFF" />
        <Path d="M13.2 19.2h5.6L16 25.4Z" fill="#FFD35E" />
        <Path d="M13.2 8h5.6" stroke="#0D9488" strokeWidth={1.2} />
      </G>
      {compact ? null : (
        <Path
          d="M6 27c2.4-2.4 4 1.6 6.6-.4s4 1.4 7 0"
          stroke="#FFFFFF"
          strokeWidth={1.8}
          strokeLinecap="round"
          fill="none"
        />
      )}
    </>
  ),
  // The handle starts inside the ring's stroke, which reaches from 6.7 to 9.3 around the centre,
  // so no gap shows between them.
  casus: () => (
    <>
      <Path d={dot(14, 13.6, 8)} fill="#FFFFFF33" stroke="#FFFFFF" strokeWidth={2.6} />
      <Path d="M20 19.8l6.2 6.2" stroke="#FFFFFF" strokeWidth={3.6} strokeLinecap="round" />
      <SvgText
        x={14}
        y={17.8}
        fontSize={11.5}
        fontFamily="sans-serif"
        fontWeight="900"
        fill="#FFFFFF"
        textAnchor="middle"
      >
        ?
      </SvgText>
    </>
  ),
};

interface GameGlyphProps {
  game: GameKey;
  size?: number;
  /**
   * Not derived from `size`; the caller decides.
   */
  compact?: boolean;
}

export function GameGlyph({ game, size = 28, compact = false }: GameGlyphProps) {
  return (
    <Svg width={size} height={size} viewBox="0 0 32 32">
      {GLYPHS[game](compact)}
    </Svg>
  );
}

/** The icon for all games together. */
export function AllGlyph({ size = 16 }: { size?: number }) {
  // Three squares share one path; the fourth is separate because it is fainter.
  return (
    <Svg width={size} height={size} viewBox="0 0 24 24" fill="#FFFFFF">
      <Path d="M5 3h4a2 2 0 0 1 2 2v4a2 2 0 0 1-2 2H5a2 2 0 0 1-2-2V5a2 2 0 0 1 2-2ZM15 3h4a2 2 0 0 1 2 2v4a2 2 0 0 1-2 2h-4a2 2 0 0 1-2-2V5a2 2 0 0 1 2-2ZM5 13h4a2 2 0 0 1 2 2v4a2 2 0 0 1-2 2H5a2 2 0 0 1-2-2v-4a2 2 0 0 1 2-2Z" />
      <Path d="M15 13h4a2 2 0 0 1 2 2v4a2 2 0 0 1-2 2h-4a2 2 0 0 1-2-2v-4a2 2 0 0 1 2-2Z" opacity={0.6} />
    </Svg>
  );
}

interface GameTileProps extends Omit<GameGlyphProps, 'game'> {
  game: GameKey | 'all';
  size: number;
  radius: number;
  /**
   * Width and height of the glyph inside the tile, independent of `size`.
   */
  glyph: number;
  style?: StyleProp<ViewStyle>;
}

/** The glyph of a game, or of all games together, on a coloured tile. */
export function GameTile({ game, size, radius, glyph, compact, style }: GameTileProps) {
  // `all` has no entry in `GAME_LOOK`, so it is tested first. The caller's `style` comes last and
  // can override size and radius.
  return (
    <AppGradient
      colors={game === 'all' ? ALL_GAMES_COLORS : GAME_LOOK[game].tile}
      end={{ x: 1, y: 1 }}
      style={[styles.tile, { width: size, height: size, borderRadius: radius }, style]}
    >
      <View style={styles.shine} />
      {game === 'all' ? <AllGlyph size={glyph} /> : <GameGlyph game={game} size={glyph} compact={compact} />}
    </AppGradient>
  );
}

interface MicGlyphProps {
  size: number;
  color?: string;
  /**
   * Line width in units of the 24×24 box: 2.4 at a `size` of 48 is drawn 4.8 wide.
   */
  stroke?: number;
}

export function MicGlyph({ size, color = '#FFFFFF', stroke = 2.4 }: MicGlyphProps) {
  return (
    <Svg width={size} height={size} viewBox="0 0 24 24" fill="none">
      <Path d="M12 2.5a3.6 3.6 0 0 1 3.6 3.6v5.4a3.6 3.6 0 0 1-7.2 0V6.1A3.6 3.6 0 0 1 12 2.5Z" fill={color} />
      <Path
        d="M5.4 11.2a6.6 6.6 0 0 0 13.2 0M12 17.8v3.4M8.6 21.2h6.8"
        stroke={color}
        strokeWidth={stroke}
        strokeLinecap="round"
      />
    </Svg>
  );
}

const styles = StyleSheet.create({
  tile: { alignItems: 'center', justifyContent: 'center' },
  shine: { position: 'absolute', top: 0, left: 0, right: 0, height: 1, backgroundColor: 'rgba(255,255,255,0.35)' },
});
