import { useMemo } from 'react';
import { type SharedValue, useSharedValue } from 'react-native-reanimated';
import { withSpring } from '../../ui/spring';
import { type DropZoneBounds, type Point, TOP_CARD_TILT } from './layout';
import { IGNORE_REDUCED_MOTION } from './motion';

/**
 * The state of a drag. The ghost, a copy of the dragged card, floats under the finger. During a drag, gestures move the
 * ghost through these values without waiting for the JS thread.
 */
export interface RenkDrag {
  /** Id of the dragged card, until it has been played or is back in the hand. */
  id: SharedValue<string>;
  /** Id of the card whose face the ghost has rendered. */
  ready: SharedValue<string>;
  /** Whether the ghost is in use: under the finger, on the pile or on its way back to the hand. */
  on: SharedValue<0 | 1>;
  /** Whether a dropped card waits on the pile until it is played or returns to the hand. */
  rests: SharedValue<0 | 1>;
  /** The ghost's centre, before `lift` is applied. */
  x: SharedValue<number>;
  y: SharedValue<number>;
  /** The centre and rotation at which the ghost returns to the hand. */
  ox: SharedValue<number>;
  oy: SharedValue<number>;
  orot: SharedValue<number>;
  rot: SharedValue<number>;
  scale: SharedValue<number>;
  lift: SharedValue<number>;
  /** 0 if nothing is dragged, 1 for a card that can be played, 2 for one that can't. */
  kind: SharedValue<0 | 1 | 2>;
  /** Whether the dragged card is over the drop zone. */
  over: SharedValue<0 | 1>;
}

const SNAP = { damping: 18, stiffness: 280, mass: 0.6, reduceMotion: IGNORE_REDUCED_MOTION };
// Moves a card back to its place. In the hand, the card covers its neighbours until the spring ends. The threshold ends
// the spring a little early, when hardly any movement is left.
export const BACK = {
  damping: 14,
  stiffness: 190,
  mass: 0.7,
  energyThreshold: 1e-5,
  reduceMotion: IGNORE_REDUCED_MOTION,
};
const DRAG_SCALE = 1.18;
const MAX_TILT = 15;

export function useRenkDrag(): RenkDrag {
  const id = useSharedValue('');
  const ready = useSharedValue('');
  const on = useSharedValue<0 | 1>(0);
  const rests = useSharedValue<0 | 1>(0);
  const x = useSharedValue(0);
  const y = useSharedValue(0);
  const ox = useSharedValue(0);
  const oy = useSharedValue(0);
  const orot = useSharedValue(0);
  const rot = useSharedValue(0);
  const scale = useSharedValue(1);
  const lift = useSharedValue(0);
  const kind = useSharedValue<0 | 1 | 2>(0);
  const over = useSharedValue<0 | 1>(0);
  return useMemo(
    () => ({ id, ready, on, rests, x, y, ox, oy, orot, rot, scale, lift, kind, over }),
    [id, ready, on, rests, x, y, ox, oy, orot, rot, scale, lift, kind, over],
  );
}

interface CardPose extends Point {
  rot: number;
}

export function startDrag(d: RenkDrag, id: string, home: CardPose, playable: boolean, lift: number) {
  'worklet';
  d.id.value = id;
  d.ox.value = home.x;
  d.oy.value = home.y;
  d.orot.value = home.rot;
  d.x.value = home.x;
  d.y.value = home.y;
  d.rot.value = home.rot;
  d.kind.value = playable ? 1 : 2;
  d.over.value = 0;
  d.on.value = 1;
  d.scale.value = withSpring(DRAG_SCALE, SNAP);
  d.lift.value = withSpring(lift, SNAP);
}

export function moveDrag(d: RenkDrag, dx: number, dy: number, speed: number, { x0, y0, x1, y1 }: DropZoneBounds) {
  'worklet';
  const x = d.ox.value + dx;
  const y = d.oy.value + dy;
  const liftedY = y - d.lift.value;
  const tilt = Math.max(-MAX_TILT, Math.min(MAX_TILT, speed / 70));
  d.x.value = x;
  d.y.value = y;
  d.rot.value += (tilt - d.rot.value) * 0.25;
  d.over.value = x >= x0 && x <= x1 && liftedY >= y0 && liftedY <= y1 ? 1 : 0;
}

/** Moves the ghost to exactly where the played card will appear on the pile. */
export function settleOnPile(d: RenkDrag, point: Point, scale: number) {
  'worklet';
  d.kind.value = 0;
  d.over.value = 0;
  d.rests.value = 1;
  d.lift.value = withSpring(0, SNAP);
  d.x.value = withSpring(point.x, SNAP);
  d.y.value = withSpring(point.y, SNAP);
  d.rot.value = withSpring(TOP_CARD_TILT, SNAP);
  d.scale.value = withSpring(scale, SNAP);
}

export function returnGhost(d: RenkDrag) {
  'worklet';
  d.over.value = 0;
  d.kind.value = 0;
  d.rests.value = 0;
  d.scale.value = withSpring(1, BACK);
  d.lift.value = withSpring(0, BACK);
  d.rot.value = withSpring(d.orot.value, BACK);
  d.x.value = withSpring(d.ox.value, BACK);
  d.y.value = withSpring(d.oy.value, BACK, (finished) => {
    'worklet';
    if (!finished) return;
    d.on.value = 0;
    d.id.value = '';
  });
}

export function clearGhost(d: RenkDrag) {
  'worklet';
  d.on.value = 0;
  d.id.value = '';
  d.kind.value = 0;
  d.over.value = 0;
  d.rests.value = 0;
  d.scale.value = 1;
  d.lift.value = 0;
}
