import { type ReactNode, useCallback, useMemo, useState } from 'react';
import { type LayoutChangeEvent, StyleSheet, useWindowDimensions, View } from 'react-native';
import Svg, { Ellipse } from 'react-native-svg';
import { useEarlyTapCheck } from '../../ui/doubleTap';
import { type RingGeometry, ringLayout } from './ringLayout';
import { EXTRA_CAPTION_WIDTH, SEAT_BADGE_SPACE, SocialSeat, type SocialSeatData } from './SocialSeat';
import type { SocialTone } from './tones';

interface PlayerRingProps {
  seats: readonly SocialSeatData[];
  mySeat: number;
  tone: SocialTone;
  /** Diameter of a picture if there is enough space */
  avatar: number;
  scale?: number;
  maxRx?: number;
  maxRy?: number;
  /** Space for the content in the middle */
  middleH?: number;
  middleW?: number;
  /** Draws the line on which the players sit. */
  guide?: boolean;
  /** Taps right after a change of this value are ignored. */
  phase?: string;
  /** Must be stable, because the seats are memoized. */
  onPressSeat?: (seat: number) => void;
  renderBehind?: (ring: RingGeometry) => ReactNode;
  renderFront?: (ring: RingGeometry) => ReactNode;
}

/** The players around the middle of the table. Fills its parent. */
export function PlayerRing(props: PlayerRingProps) {
  const { seats, mySeat, tone, avatar, scale = 1, maxRx, maxRy, middleH, middleW, guide = true } = props;
  const { phase, onPressSeat, renderBehind, renderFront } = props;
  // Ignore a tap right after the phase has changed. A player who was about to ask somebody when the vote began doesn't
  // mean to vote for them.
  const isEarlyTap = useEarlyTapCheck(phase);
  const press = useCallback((seat: number) => void (isEarlyTap() || onPressSeat?.(seat)), [isEarlyTap, onPressSeat]);
  const window = useWindowDimensions();
  const [area, setArea] = useState<{ w: number; h: number }>();
  const { w, h } = area ?? { w: window.width, h: Math.round(0.42 * window.height) };
  const measure = ({ nativeEvent: { layout } }: LayoutChangeEvent) =>
    setArea((before) =>
      before && Math.abs(before.w - layout.width) <= 1 && Math.abs(before.h - layout.height) <= 1
        ? before
        : { w: layout.width, h: layout.height },
    );

  const ring = useMemo(
    () => ringLayout(seats.length, mySeat, w, h, { avatar, scale, maxRx, maxRy, middleH, middleW }),
    [seats.length, mySeat, w, h, avatar, scale, maxRx, maxRy, middleH, middleW],
  );
  return (
    <View onLayout={measure} style={styles.area}>
      {guide ? <Guide ring={ring} tone={tone} /> : null}
      {renderBehind?.(ring)}
      {seats.map((data) => {
        const point = ring.points[data.seat];
        if (!point) return null;
        const position = {
          left: point.x - ring.seatW / 2,
          top: point.y - ring.avatar / 2 - SEAT_BADGE_SPACE * scale,
          width: ring.seatW,
        };
        const reach = (ring.seatW + EXTRA_CAPTION_WIDTH * scale) / 2;
        const over = Math.max(0, point.x + reach - ring.w) - Math.max(0, reach - point.x);
        return (
          <View key={data.id || data.seat} style={[styles.seat, position]}>
            <SocialSeat
              data={data}
              tone={tone}
              avatar={ring.avatar}
              width={ring.seatW}
              nameW={ring.nameW[data.seat]}
              nameOver={ring.nameOver[data.seat]}
              scale={scale}
              tight={ring.tight}
              covered={ring.covered[data.seat]}
              over={over}
              onPress={onPressSeat && press}
            />
          </View>
        );
      })}
      {renderFront?.(ring)}
    </View>
  );
}

const Guide = ({ ring: { w, h, cx, cy, rx, ry }, tone }: { ring: RingGeometry; tone: SocialTone }) => (
  <Svg width={w} height={h} style={styles.guide}>
    <Ellipse
      {...{ cx, cy, rx, ry }}
      fill={tone.guideFill}
      stroke={tone.guideStroke}
      strokeWidth={1.5}
      strokeDasharray={[3, 7]}
    />
  </Svg>
);

const styles = StyleSheet.create({
  area: { flex: 1 },
  guide: { position: 'absolute', left: 0, top: 0, pointerEvents: 'none' },
  seat: { position: 'absolute', pointerEvents: 'box-none' },
});
