/*
 * Gives the table backdrop and the oval one shared violet look, so that both keep the same
 * palette. The oval also takes its size and position from the table geometry.
 */
import { FeltBackdrop, type FeltLook, FeltOval } from '../cards/Felt';
import type { BatakGeometry } from './geometry';

const VIOLET: FeltLook = {
  cloth: ['#3B1D6E', '#321863', '#26124A'],
  light: { near: '#7C3AED', far: '#7C3AED', opacity: 0.42, cy: 45, rx: 72, ry: 36 },
  shade: { color: '#060210', cy: 50, rx: 72, ry: 72 },
  oval: ['#7C3AED', '#0E0620'],
  outline: { color: '#C4B5FD', opacity: 0.18 },
  seam: '#C4B5FD',
};

export const BatakBackdrop = () => <FeltBackdrop look={VIOLET} />;

export const BatakOval = ({ geo: { W, H, p, oval } }: { geo: BatakGeometry }) => (
  <FeltOval look={VIOLET} W={W} H={H} {...oval} k={p(1)} />
);
