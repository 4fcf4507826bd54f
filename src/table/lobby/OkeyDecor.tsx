/*
 * Draws the decoration on the felt: a glowing ring, two small tile stacks, the match badge, and
 * three tiles above the seat count and status. It has no state and takes everything that changes
 * from its props. Later elements are painted over earlier ones, so the ring has to come first.
 * During the countdown the middle block is left out and the rest stays.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import Svg, { Rect } from 'react-native-svg';
import { AppGradient } from '../../ui/AppGradient';
import { FELT_H, FELT_W, GlowOval, MatchGoalBadge, PlayerCountBox } from './feltParts';
import { abs, type LobbyFelt, round } from './lobbyLooks';
import { FlowRect, Pulse } from './lobbyMotion';
import { SceneText } from './sceneParts';

const TILE_COLORS = ['#FFFDF6', '#EFE4CC'] as const;
/**
 * The outer tiles lean 9 degrees outwards and sit 4 lower, which makes a fan. The colours also
 * serve as React keys, so they must differ, and the spoken label names them in this order.
 */
const MELD = [
  { color: '#D32F2F', turn: -9, drop: 4 },
  { color: '#1D4ED8', turn: 0, drop: 0 },
  { color: '#1F2937', turn: 9, drop: 4 },
];

/**
 * The offset of 9 leaves room for the band's stroke, which is 13 wide and so reaches 6.5 beyond
 * this outline. With less room the drawing's edge would cut it off.
 */
const RING_BOX = { x: 9, y: 9, width: 198, height: 186, r: 34 };

interface OkeyDecorProps {
  felt: LobbyFelt;
  /** The format of the match. */
  badge: string;
  filled: number;
  n: number;
  ready: number;
  status: string;
  /** Whether the countdown covers the middle. */
  counting: boolean;
}

/**
 * `memo` compares props shallowly, so `felt` must remain the same object between renders for a
 * redraw to be skipped.
 */
export const OkeyDecor = memo(function OkeyDecor({ felt, badge, filled, n, ready, status, counting }: OkeyDecorProps) {
  // The radius is split off because the SVG `Rect` calls it `rx`, while `FlowRect` takes the whole
  // box.
  const { r, ...box } = RING_BOX;
  // Adds the margin of 9 on both sides: 198 by 186 becomes 216 by 204.
  const size = { width: box.width + 18, height: box.height + 18 };
  const position = abs((FELT_W - size.width) / 2, (FELT_H - size.height) / 2);
  // The inner outline is the ring moved in by 8 on all sides: it starts at 17, is 182 by 170 and
  // has a radius of 26, so its corners stay parallel to the ring's.
  return (
    <>
      <Svg {...size} style={position}>
        <Rect {...box} rx={r} fill="none" stroke="rgba(255,197,66,0.08)" strokeWidth={13} />
        <Rect
          x={17}
          y={17}
          width={box.width - 16}
          height={box.height - 16}
          rx={r - 8}
          fill="rgba(0,26,15,0.22)"
          stroke={felt.line}
        />
      </Svg>
      <Svg {...size} style={position}>
        <FlowRect {...RING_BOX} stroke="rgba(255,197,66,0.55)" />
      </Svg>
      <TileStack x={26} y={76} turn={-12} />
      <TileStack x={308} y={238} turn={10} />
      <MatchGoalBadge felt={felt} text={badge} label={`Masa: ${badge}`} />
      {counting ? null : (
        <View style={styles.middle}>
          <Pulse duration={2600} from={0.5} scaleFrom={1} scaleTo={1} style={abs(-5, -16)}>
            <GlowOval w={190} h={120} color="rgba(255,255,255,0.30)" mid="rgba(255,255,255,0.10)" />
          </Pulse>
          <View accessible accessibilityLabel="Bir per: kırmızı, mavi ve siyah 7" style={styles.meld}>
            {MELD.map(({ color, turn, drop }) => (
              <AppGradient
                key={color}
                colors={TILE_COLORS}
                style={[styles.tile, { top: drop, transform: [{ rotate: `${turn}deg` }] }]}
              >
                <SceneText style={[styles.seven, { color }]}>7</SceneText>
                <View style={[round(6), { backgroundColor: color }]} />
              </AppGradient>
            ))}
          </View>
          <SceneText style={styles.filled}>
            {filled}
            <SceneText style={styles.of}>/{n}</SceneText>
          </SceneText>
          <SceneText numberOfLines={2} style={styles.status}>
            {status}
          </SceneText>
        </View>
      )}
      <PlayerCountBox
        felt={felt}
        filled={filled}
        n={n}
        ready={ready}
        background="rgba(3,20,13,0.82)"
        edge="rgba(255,255,255,0.12)"
      />
    </>
  );
});

/**
 * The rear tile is drawn first so that it lies underneath. The rotation is on the wrapper, which
 * turns both tiles as one.
 */
const TileStack = ({ x, y, turn }: { x: number; y: number; turn: number }) => (
  <View style={[abs(x, y, 34, 44), { transform: [{ rotate: `${turn}deg` }] }]}>
    <AppGradient colors={TILE_COLORS} style={[styles.plain, styles.rear]} />
    <AppGradient colors={TILE_COLORS} style={styles.plain} />
  </View>
);

/**
 * `rear` must follow `plain` in the style array, because it replaces the position set there. The
 * meld's height of 60 holds a tile of 52 plus its drop of 4.
 */
const styles = StyleSheet.create({
  middle: { ...abs(93, 90, 180), alignItems: 'center' },
  meld: { height: 60, flexDirection: 'row', gap: 3 },
  tile: {
    width: 38,
    height: 52,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 2,
    borderRadius: 7,
    borderBottomWidth: 2.5,
    borderColor: '#CDBE9C',
    boxShadow: '0 4px 7px rgba(0,0,0,0.35)',
  },
  seven: { fontSize: 24, lineHeight: 27, fontWeight: '900' },
  filled: { marginTop: 4, color: '#FFFFFF', fontSize: 38, lineHeight: 42, fontWeight: '900' },
  of: { color: 'rgba(255,255,255,0.6)', fontSize: 20, fontWeight: '800' },
  status: { width: 142, color: '#FDF0DC', fontSize: 11, lineHeight: 14, fontWeight: '700', textAlign: 'center' },
  plain: {
    ...abs(0, 0, 26, 36),
    borderRadius: 5,
    borderBottomWidth: 2,
    borderColor: '#CDBE9C',
    boxShadow: '0 3px 5px rgba(0,0,0,0.3)',
  },
  rear: { left: 8, top: 6, opacity: 0.6 },
});
