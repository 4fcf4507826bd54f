/*
 * Draws light wedges around a centre as a single SVG path with a gradient that fades to nothing at
 * the edge.
 */
import { memo } from 'react';
import Svg, { Defs, Path, RadialGradient, Stop } from 'react-native-svg';

interface RaysSvgProps {
  /** Id of the gradient. It must be unique on the screen. */
  id: string;
  size: number;
  rays?: number;
  color?: string;
  /** Opacity at the centre. */
  opacity?: number;
}

/** Rays of light in all directions. */
export const RaysSvg = memo(function RaysSvg(props: RaysSvgProps) {
  const { id, size, rays = 14, color = '#FFE08A', opacity = 0.55 } = props;
  // A point on the circle of radius 50, which touches the edges of the view box.
  const at = (angle: number) => `${(50 * Math.cos(angle)).toFixed(2)} ${(50 * Math.sin(angle)).toFixed(2)}`;
  const wedges = Array.from({ length: rays }, (_, ray) => {
    const angle = (2 * Math.PI * ray) / rays;
    // The wedge is narrower than its step, which leaves dark gaps. With 14 rays the step is 360° /
    // 14 ≈ 25.7° and the wedge 180° / 22 ≈ 8.2°.
    return `M0 0L${at(angle)}L${at(angle + Math.PI / (rays + 8))}Z`;
  });
  return (
    <Svg width={size} height={size} viewBox="-50 -50 100 100">
      <Defs>
        <RadialGradient id={id} cx="0" cy="0" r="50" gradientUnits="userSpaceOnUse">
          <Stop offset={0} stopColor={color} stopOpacity={opacity} />
          <Stop offset={1} stopColor={color} stopOpacity={0} />
        </RadialGradient>
      </Defs>
      <Path d={wedges.join('')} fill={`url(#${id})`} />
    </Svg>
  );
});
