import { type Ref, useImperativeHandle } from 'react';
import type { Tile } from '../okey101/rules/tiles';

export interface TileFlight {
  tile?: Tile | null;
  /** Top left corners, in window coordinates. */
  from: { x: number; y: number };
  to: { x: number; y: number };
  /** The size that the flying tile is drawn in. */
  w: number;
  h: number;
  /** The size that it has where it starts and where it lands, when that differs. */
  fromW?: number;
  fromH?: number;
  toW?: number;
  toH?: number;
  duration?: number;
  delay?: number;
  lift?: boolean;
  /** False flies straight; a number is the height of the arc. */
  arc?: false | number;
  tilt?: number;
  /** Turns from its back to its face. */
  flip?: boolean;
  faceDown?: boolean;
  /** Shrinks away into its target. */
  absorb?: boolean;
  impact?: 'gold' | 'dust';
  /** At most once: when the tile lands, or at once when nothing flies. */
  onComplete?: () => void;
}

export interface TileFlightHandle {
  launch(flights: readonly TileFlight[]): void;
}

export function TileFlightLayer({ ref }: { ref?: Ref<TileFlightHandle> }) {
  useImperativeHandle(ref, () => ({
    launch: (flights) => {
      for (const flight of flights) flight.onComplete?.();
    },
  }));
  return null;
}
