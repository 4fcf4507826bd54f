/*
 * Fixes one green colour set and passes it to both shared felt components, so that backdrop and
 * oval match; the oval also takes its size and place from the table geometry.
 */
import { FeltBackdrop, type FeltLook, FeltOval } from '../cards/Felt';
import type { PistiGeometry } from './geometry';

const GREEN: FeltLook = {
  cloth: ['#0E6B4A', '#0C5D41', '#0A4D36'],
  light: { near: '#34D399', far: '#10B981', opacity: 0.34, cy: 43, rx: 70, ry: 34 },
  shade: { color: '#00140C', cy: 48, rx: 75, ry: 70 },
  oval: ['#10B981', '#021E14'],
  outline: { color: '#A7F3D0', opacity: 0.16 },
  seam: '#F5C542',
};

export const PistiBackdrop = () => <FeltBackdrop look={GREEN} />;

export const PistiOval = ({ g: { W, H, oval } }: { g: PistiGeometry }) => (
  <FeltOval look={GREEN} W={W} H={H} {...oval} seamGap={3} />
);
