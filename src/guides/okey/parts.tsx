import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { DecorativeText } from '../../ui/FixedSizeText';
import type { Keyframes } from '../frame/keyframes';
import { A } from '../frame/Layer';
import { Face } from '../kit/Face';
import { LOOP_MS } from '../kit/okeyBeats';
import { RackBack, RackFront, T, Tile } from '../kit/okeyTiles';
import { at, getHeavyTextStyle, rowStyle } from '../kit/sceneStyles';

/** The okey of the finished hand. Its indicator is the black 13. */
const OKEY = 'k1';

/** Left edges of the tiles in the hand: a run and a group above, a run and a group below. */
const TOP = [30, 63, 96, 141, 174, 207];
const BOTTOM = [30, 63, 96, 129, 174, 207, 240, 273];

interface HandRowProps {
  /** Top edge of the tiles. */
  y: number;
  places: readonly number[];
  tiles: string;
  children?: ReactNode;
}

const HandRow = ({ y, places, tiles, children }: HandRowProps) => (
  <>
    <RackBack x={20} y={y + 18} w={318} h={30} r={7} />
    {tiles.split(' ').map((code, i) => {
      const okey = code === OKEY ? ({ okey: true, glow: 'gold' } as const) : null;
      return (
        <Tile
          key={code}
          t={T(code)}
          w={32}
          h={44}
          shadow="0 3px 3px rgba(0, 0, 0, 0.4)"
          style={at(places[i], y)}
          {...okey}
        />
      );
    })}
    {children}
    <RackFront x={14} y={y + 37} w={330} h={23} r={10} />
  </>
);

interface HandProps {
  y: number;
  /** Whether the okey replaces one of the tiles. */
  withOkey?: boolean;
  /** The fifteenth tile. */
  children: ReactNode;
}

/** Fifteen tiles on two racks: fourteen in four groups, and a single one. */
export const Hand = ({ y, withOkey = false, children }: HandProps) => (
  <>
    <HandRow y={y} places={TOP} tiles="r3 r4 r5 k9 b9 y9">
      {children}
    </HandRow>
    <HandRow y={y + 74} places={BOTTOM} tiles={`b10 b11 ${withOkey ? OKEY : 'b12'} b13 r6 k6 y6 b6`} />
  </>
);

export const FifteenthTile = () => (
  <Tile t={T('y2')} w={32} h={44} glow="white" shadow="0 5px 5px rgba(0, 0, 0, 0.45)" />
);

/** Left edge, width, vertical offset and name of the frame around each group of the hand. */
export const TILE_GROUP_FRAMES = [
  { x: 26, w: 106, down: 0, name: 'SERİ' },
  { x: 137, w: 106, down: 0, name: 'PER' },
  { x: 26, w: 139, down: 74, name: 'SERİ' },
  { x: 170, w: 139, down: 74, name: 'PER' },
] as const;

interface GroupFrameProps {
  x: number;
  y: number;
  w: number;
  kf: Keyframes;
  /** Whether the hand is finished. */
  green?: boolean;
}

export const GroupFrame = ({ x, y, w, kf, green = false }: GroupFrameProps) => (
  <A kf={kf} dur={LOOP_MS} ease="ease-out" style={[at(x, y, w, 52), s.frame, green ? s.green : s.blue]} />
);

interface PlayerChipProps {
  name: string;
  side: 'left' | 'right';
}

export const PlayerChip = ({ name, side }: PlayerChipProps) => (
  <View style={[s.player, { [side]: 16 }]}>
    <Face name={name} size={22} />
    <DecorativeText style={getHeavyTextStyle(11, 14, '#FFFFFF')}>{name}</DecorativeText>
  </View>
);

const s = StyleSheet.create({
  frame: { borderRadius: 8, borderWidth: 2 },
  blue: {
    borderColor: '#7DB4FF',
    backgroundColor: 'rgba(125, 180, 255, 0.1)',
    boxShadow: '0 0 12px rgba(59, 130, 246, 0.6)',
  },
  green: {
    borderColor: '#34D399',
    backgroundColor: 'rgba(52, 211, 153, 0.12)',
    boxShadow: '0 0 12px rgba(52, 211, 153, 0.55)',
  },
  player: {
    position: 'absolute',
    top: 152,
    height: 28,
    ...rowStyle,
    gap: 6,
    paddingLeft: 2,
    paddingRight: 10,
    borderRadius: 14,
    borderWidth: 1,
    borderColor: 'rgba(255, 255, 255, 0.12)',
    backgroundColor: 'rgba(5, 12, 28, 0.35)',
  },
});
