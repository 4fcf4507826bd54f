import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { DecorativeText } from '../../ui/FixedSizeText';
import { A } from '../frame/Layer';
import { kfGlow } from './okeyBeats';
import { RackBack, RackFront, T, Tile } from './okeyTiles';
import { at, center, circle, getHeavyTextStyle } from './sceneStyles';

/** The stock, in the same position in every scene. */
export const Pile = ({ count }: { count: number }) => (
  <>
    <Tile t="back" shadow={null} style={[at(165, 80), styles.lowest]} />
    <Tile t="back" shadow={null} style={[at(163, 77), styles.lower]} />
    <Tile t="back" style={at(161, 74)} />
    <View style={[at(192, 66), s.count]}>
      <DecorativeText style={getHeavyTextStyle(11, 14, '#FFFFFF')}>{count}</DecorativeText>
    </View>
  </>
);

export const TurnBadge = () => (
  <View style={s.turn}>
    <A kf={kfGlow} dur={1400} style={s.turnDot} />
    <DecorativeText style={s.turnText}>SIRA SENDE</DecorativeText>
  </View>
);

/** Left edges of a rack's eight slots. */
const SLOT_LEFTS = [28, 66, 104, 142, 180, 218, 256, 294];

interface RackProps {
  /** Top edge of the tiles. */
  y: number;
  /** Tile codes from left to right. A dot leaves the slot empty. */
  tiles?: string;
  /** Tiles that move, and the outline of an empty slot. */
  children?: ReactNode;
}

/** A rack with tiles. Its ledge covers the bottom of all tiles on it, including those that move. */
export const Rack = ({ y, tiles = '', children }: RackProps) => (
  <>
    <RackBack x={22} y={y + 20} w={314} h={34} />
    {tiles
      .split(' ')
      .map((code, i) => (code.length > 1 ? <Tile key={i} t={T(code)} style={at(SLOT_LEFTS[i], y)} /> : null))}
    {children}
    <RackFront x={14} y={y + 42} w={330} h={26} />
  </>
);

const NIGHT = 'rgba(5, 12, 28, 0.3)';

/** Styles of the table in the scenes. */
export const s = StyleSheet.create({
  /** An area on the table for tiles. */
  slot: {
    borderRadius: 14,
    borderWidth: 1,
    borderStyle: 'dashed',
    borderColor: 'rgba(255, 255, 255, 0.18)',
    backgroundColor: 'rgba(5, 12, 28, 0.18)',
  },
  discard: { borderRadius: 10, borderWidth: 1.5, borderColor: 'rgba(220, 232, 255, 0.12)', backgroundColor: NIGHT },
  /** Combined with `discard` for the place where the player's own tile will land. */
  own: { borderStyle: 'dashed', borderColor: 'rgba(255, 255, 255, 0.26)' },
  /** An empty slot on the rack. */
  emptySlot: {
    borderRadius: 7,
    borderWidth: 1.5,
    borderStyle: 'dashed',
    borderColor: 'rgba(255, 255, 255, 0.35)',
    backgroundColor: 'rgba(5, 12, 28, 0.2)',
  },
  count: {
    minWidth: 24,
    height: 22,
    ...center,
    paddingHorizontal: 5,
    borderRadius: 11,
    borderWidth: 1,
    borderColor: 'rgba(255, 255, 255, 0.28)',
    backgroundColor: '#121C33',
  },
  turn: {
    position: 'absolute',
    right: 14,
    top: 14,
    height: 24,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    paddingHorizontal: 10,
    borderRadius: 12,
    borderWidth: 1,
    borderColor: 'rgba(52, 211, 153, 0.45)',
    backgroundColor: 'rgba(52, 211, 153, 0.16)',
  },
  turnDot: { ...circle(7), backgroundColor: '#34D399', boxShadow: '0 0 8px #34D399' },
  turnText: getHeavyTextStyle(10, 13, '#A7F3D0', 1.1),
});

const styles = StyleSheet.create({
  lowest: { opacity: 0.85 },
  lower: { opacity: 0.92 },
});
