/*
 * Draws six small emblems on a common grid of 36 units, tinted with a colour that the caller
 * chooses. Most lay the full silhouette down in that colour and put translucent white and dark
 * layers over it, so one drawing works for many colours; the tile keeps a cream face and takes the
 * colour for its outline and figure. The outlines and facets are module constants, built once and
 * reused for the layers that must match exactly. The star and the diamond use flat facets and need
 * no gradients, while the others name theirs through usePaints.
 */
import { Circle, Ellipse, Path, Rect } from 'react-native-svg';
import { Drawing, Glow, Gold, glint, heart, Shade, usePaints } from './blocks';

/**
 * Shared by all the marks, so that they can be swapped for one another.
 */
export interface MarkProps {
  /**
   * Handed on to Drawing. The shapes themselves stay in grid units whatever the size is.
   */
  size: number;
  /** The one colour of the mark. Light and shade are laid over it. */
  color: string;
}

/**
 * The side of the grid, with its middle at 18. The paths are written for this number and do not
 * scale with it, so changing it alone would make the marks sit wrongly in their frame.
 */
const UNITS = 36;
/**
 * White throughout, with only the opacity falling: 0.6, then about 0.18 at 38%, then nothing from
 * 70% on. The mark's own colour shows through unchanged outside the highlight.
 */
const LIGHT = ['#FFFFFF99', '#FFFFFF2E 38%', '#FFFFFF00 70%'];
/**
 * The counterpart to the light: a dark red that starts invisible, is at 0.1 by 55% and ends at
 * about 0.48. Being translucent, it deepens the mark's colour without replacing it.
 */
const SHADE = ['#3A001000', '#3A00101A 55%', '#3A00107A'];

/**
 * One string for the three layers of the heart, so that no layer can stick out beyond another.
 */
const HEART = heart(18, 18.4, 38);

/**
 * The shade goes on before the light, so the highlight at the upper left stays bright. The fainter
 * stroke on the right edge suggests light coming back from the far side.
 */
export function HeartMark({ size, color }: MarkProps) {
  const { id, use } = usePaints();
  return (
    <Drawing
      size={size}
      units={UNITS}
      paints={
        <>
          <Glow id={id('light')} at={[0.28, 0.2]} r={0.62} stops={LIGHT} />
          <Shade id={id('shade')} from={[0.3, 0.2]} to={[0.75, 1]} stops={SHADE} />
        </>
      }
    >
      <Path d={HEART} fill={color} />
      <Path d={HEART} fill={use('shade')} />
      <Path d={HEART} fill={use('light')} />
      <Path d="M5.6 14.6 C5 9.6 8.2 6.4 12 6.2" fill="none" stroke="#FFFFFF" strokeWidth={2.3} strokeLinecap="round" />
      <Circle cx={15.8} cy={7.6} r={1.1} fill="#FFFFFF" />
      <Path
        d="M31.6 15.6 C30.6 21.4 25.4 26 20.4 30.6"
        fill="none"
        stroke="#FFFFFF"
        strokeOpacity={0.35}
        strokeWidth={1.3}
        strokeLinecap="round"
      />
    </Drawing>
  );
}

/**
 * Two rectangles of the same size make the thickness: the side is moved 1.6 to the right and 2
 * down, and must come first so that only a strip of it shows.
 */
export function TileMark({ size, color }: MarkProps) {
  const { id, use } = usePaints();
  return (
    <Drawing
      size={size}
      units={UNITS}
      paints={
        <>
          <Shade id={id('face')} to={[0.7, 1]} stops={['#FFFFFF', '#FFF8E6 45%', '#F1DFB9']} />
          <Shade id={id('side')} stops={['#E6CF9E', '#A98349']} />
        </>
      }
    >
      <Rect x={7.6} y={3.6} width={22.8} height={31.2} rx={4} fill={use('side')} />
      <Rect x={6} y={1.6} width={22.8} height={31.2} rx={4} fill={use('face')} stroke={color} strokeWidth={1.5} />
      <Path d="M7.6 27.6 H27.2 V28.8 Q27.2 31.4 24.8 31.4 H10 Q7.6 31.4 7.6 28.8 Z" fill="#C9A566" fillOpacity={0.3} />
      <Path
        d="M11.6 8.4 H22.8 L16 20.4"
        fill="none"
        stroke={color}
        strokeWidth={4}
        strokeLinecap="round"
        strokeLinejoin="round"
      />
      <Circle cx={17.2} cy={25.6} r={2.5} fill={color} />
      <Circle cx={16.5} cy={24.8} r={0.8} fill="#FFFFFF" fillOpacity={0.7} />
      <Path d="M8.6 13 V7 Q8.6 4.2 11.4 4.2 H15" fill="none" stroke="#FFFFFF" strokeWidth={1.4} strokeLinecap="round" />
    </Drawing>
  );
}

/**
 * Mirrored about x = 18, with its lowest point at (18, 28.6). Both outer petals end in that point,
 * so it has to be moved in all three paths.
 */
const BLOOM =
  'M18 28.6 C10.6 25.6 5.8 20.4 6 13.4 C6.2 6 11.4 1.6 18 1.6 C24.6 1.6 29.8 6 30 13.4 C30.2 20.4 25.4 25.6 18 28.6 Z';

/**
 * The stem starts at y = 26, above the bottom of the bloom, and is painted before it; the overlap
 * leaves no gap between them. Stem and leaves keep their greens whatever colour is passed.
 */
export function RoseMark({ size, color }: MarkProps) {
  const { id, use } = usePaints();
  const curl = { fill: 'none', strokeLinecap: 'round' } as const;
  return (
    <Drawing
      size={size}
      units={UNITS}
      paints={
        <>
          <Glow id={id('light')} at={[0.34, 0.2]} r={0.7} stops={LIGHT} />
          <Shade id={id('shade')} stops={SHADE} />
          <Shade id={id('leaf')} to={[1, 1]} stops={['#7BD08A', '#2F8F4E 50%', '#145A31']} />
        </>
      }
    >
      <Path d="M18 26 C18.6 29.4 18.2 32.4 17.4 35.2" {...curl} stroke="#1E7040" strokeWidth={2} />
      <Path d="M18.2 31.6 C21.4 26.6 27 26.6 30.4 28.8 C27.4 33 22 34.4 18.2 31.6 Z" fill={use('leaf')} />
      <Path d="M17.8 32.6 C15 28.6 10 28.4 6.6 30.4 C9.4 34 14.2 35.2 17.8 32.6 Z" fill={use('leaf')} />
      <Path d={BLOOM} fill={color} />
      <Path d={BLOOM} fill={use('shade')} />
      <Path d={BLOOM} fill={use('light')} />
      <Path d="M6.2 12 C9 19.4 13 23 18 28.6 C10.6 25.6 5.4 19.6 6.2 12 Z" fill="#FFFFFF" fillOpacity={0.24} />
      <Path
        d="M29.9 12 C27.6 19.4 23.4 23.4 18 28.6 C25.4 25.6 30.8 19.6 29.9 12 Z"
        fill="#4A0420"
        fillOpacity={0.36}
      />
      <Path
        d="M11 11.4 C11.4 5.8 23 4.2 25 10 C26.8 16 17.6 19.8 14.4 15.6 C12.6 12.6 17.2 9.6 19.6 12"
        {...curl}
        stroke="#6E0A2E"
        strokeWidth={1.7}
      />
      <Path
        d="M9.4 15.4 C12.6 22.4 22.4 22 26.6 14.6"
        {...curl}
        stroke="#6E0A2E"
        strokeWidth={1.5}
        strokeOpacity={0.8}
      />
      <Path d="M9.2 9.2 C10.2 6.4 12.2 4.6 14.6 4" {...curl} stroke="#FFFFFF" strokeWidth={1.6} strokeOpacity={0.85} />
    </Drawing>
  );
}

/** Ten facets between the middle, the tips and the hollows; the light comes from the upper left. */
const STAR = Array.from({ length: 10 }, (_, i) => {
  // Steps of 36 degrees, turned back by 90 so that point 0 stands straight up at (18, 4).
  const angle = ((i * 36 - 90) * Math.PI) / 180;
  // Even points are the five tips and odd ones the five hollows; point 1, for instance, is a
  // hollow at about (22.11, 13.54).
  const r = i % 2 === 0 ? 15.2 : 7;
  // The middle lies at 19.2 and not 18 because a star on two legs reaches less far down than up:
  // 15.2 above but only about 12.3 below.
  return { x: 18 + r * Math.cos(angle), y: 19.2 + r * Math.sin(angle) };
});
const STAR_OUTLINE = `M${STAR.map(({ x, y }) => `${x.toFixed(2)} ${y.toFixed(2)}`).join('L')}Z`;
const STAR_FACETS = STAR.map(({ x, y }, i) => {
  // The remainder wraps around, so the last facet joins point 9 to point 0 and closes the star.
  const next = STAR[(i + 1) % STAR.length];
  // Facets whose midpoint lies up and to the left get a higher value. The 3.6 then splits each arm
  // along its ridge: the half after the tip, going clockwise, gets darker and the half before it
  // lighter. For the top arm this gives about 4.2 on the right and 13.5 on the left.
  const light = -((x + next.x) / 2 - 18) * 0.5 - ((y + next.y) / 2 - 19.2) * 0.85 + (i % 2 === 0 ? -3.6 : 3.6);
  // The sign picks white or brown and the distance from zero sets the strength. The top arm's
  // right half gets 4.2 / 16, about 0.26; its left half would get 0.84 and is held at 0.62, so the
  // mark's colour still shows.
  return {
    d: `M18 19.2L${x.toFixed(2)} ${y.toFixed(2)}L${next.x.toFixed(2)} ${next.y.toFixed(2)}Z`,
    fill: light > 0 ? '#FFFFFF' : '#7A2A00',
    opacity: Math.min(0.62, Math.abs(light) / 16),
  };
});

/**
 * The three outlines build a rim: 3.4 wide in the colour, the same width in faint brown, then 1.2
 * wide in the colour again. What remains visible of the darkened stroke is a band of 1.1 around
 * the star.
 */
export const StarMark = ({ size, color }: MarkProps) => (
  <Drawing size={size} units={UNITS}>
    <Path d={STAR_OUTLINE} fill={color} stroke={color} strokeWidth={3.4} strokeLinejoin="round" />
    <Path d={STAR_OUTLINE} fill="none" stroke="#7A2A00" strokeOpacity={0.25} strokeWidth={3.4} strokeLinejoin="round" />
    <Path d={STAR_OUTLINE} fill={color} stroke={color} strokeWidth={1.2} strokeLinejoin="round" />
    {STAR_FACETS.map(({ d, fill, opacity }) => (
      <Path key={d} d={d} fill={fill} fillOpacity={opacity} />
    ))}
    <Path d={glint(11.4, 12.4, 3.4)} fill="#FFFFFF" />
  </Drawing>
);

const CUP = 'M9.4 3.4 H26.6 C26.8 13.4 24.2 20 18 20.8 C11.8 20 9.2 13.4 9.4 3.4 Z';

/**
 * The handles come first so that the cup covers their ends. One sideways gradient, bright on the
 * left and dark on the right, rounds both the cup and the upper foot. The rim's ellipse spans 9.3
 * to 26.7, just over the cup's upper edge, and its brown tint makes it look like an opening.
 */
export function TrophyMark({ size, color }: MarkProps) {
  const { id, use } = usePaints();
  const handle = { fill: 'none', strokeLinecap: 'round' } as const;
  // Two open curves mirrored about x = 18, kept in one string because three strokes of falling
  // width follow them: dark edge, colour, shine.
  const handles = 'M9.6 6.2 C3 5.4 2.8 14.4 11.6 15.2 M26.4 6.2 C33 5.4 33.2 14.4 24.4 15.2';
  return (
    <Drawing
      size={size}
      units={UNITS}
      paints={
        <Shade
          id={id('round')}
          to={[1, 0]}
          stops={['#FFFFFF4D', '#FFFFFFD9 24%', '#FFFFFF33 46%', '#5A280000 62%', '#5A280099']}
        />
      }
    >
      <Path d={handles} {...handle} stroke="#5A2800" strokeOpacity={0.55} strokeWidth={3.8} />
      <Path d={handles} {...handle} stroke={color} strokeWidth={2.7} />
      <Path d={handles} {...handle} stroke="#FFFFFF" strokeOpacity={0.55} strokeWidth={0.9} />
      <Path d="M16 20 H20 L21 26.6 H15 Z" fill={color} />
      <Path d="M16 20 H20 L21 26.6 H15 Z" fill="#5A2800" fillOpacity={0.3} />
      <Path d="M10.6 28.4 Q10.6 26.2 12.8 26.2 H23.2 Q25.4 26.2 25.4 28.4 V29.6 H10.6 Z" fill={color} />
      <Path d="M10.6 28.4 Q10.6 26.2 12.8 26.2 H23.2 Q25.4 26.2 25.4 28.4 V29.6 H10.6 Z" fill={use('round')} />
      <Rect x={8} y={29.6} width={20} height={4.8} rx={1.4} fill={color} />
      <Rect x={8} y={29.6} width={20} height={4.8} rx={1.4} fill="#5A2800" fillOpacity={0.5} />
      <Path d={CUP} fill={color} />
      <Path d={CUP} fill={use('round')} />
      <Ellipse cx={18} cy={3.8} rx={8.7} ry={2} fill={color} />
      <Ellipse
        cx={18}
        cy={3.8}
        rx={8.7}
        ry={2}
        fill="#5A2800"
        fillOpacity={0.45}
        stroke="#FFFFFF"
        strokeOpacity={0.75}
        strokeWidth={0.9}
      />
      <Path d={glint(18, 11.6, 4)} fill="#FFFFFF" />
      <Circle cx={12.6} cy={7.8} r={1.1} fill="#FFFFFF" />
    </Drawing>
  );
}

/**
 * Its three peaks are covered by the balls, which are painted last; moving a peak means moving its
 * ball.
 */
const CROWN = 'M4.4 12 L11.6 18.4 L18 7 L24.4 18.4 L31.6 12 L29 29.4 C22 31.6 14 31.6 7 29.4 Z';

/**
 * Only the body takes the colour. The outline, band, balls and stones are fixed, so the crown
 * stays golden in any colour.
 */
export function CrownMark({ size, color }: MarkProps) {
  const { id, use } = usePaints();
  return (
    <Drawing
      size={size}
      units={UNITS}
      paints={
        <>
          <Gold id={id('gold')} />
          <Glow id={id('ball')} stops={['#FFFFFF', '#FFD966 34%', '#C47B12']} />
          <Shade id={id('velvet')} to={[1, 0.4]} stops={['#8FB0FF8C', '#8FB0FF26 40%', '#00000000 60%', '#0000004D']} />
        </>
      }
    >
      <Path d={CROWN} fill={color} stroke={use('gold')} strokeWidth={1.7} strokeLinejoin="round" />
      <Path d={CROWN} fill={use('velvet')} />
      <Path d="M6.2 24 C14 26.6 22 26.6 29.8 24 L29 30.2 C22 32.6 14 32.6 7 30.2 Z" fill={use('gold')} />
      <Path d="M6.4 24.6 C14 27.2 22 27.2 29.6 24.6" fill="none" stroke="#FFF6D2" strokeWidth={0.7} />
      <Path d="M18 25.8 L20.6 28.6 L18 31.4 L15.4 28.6 Z" fill="#E2304A" />
      <Path d="M18 25.8 L20.6 28.6 H15.4 Z" fill="#FF8A9B" />
      <Circle cx={11} cy={27.7} r={1.3} fill="#4FA3FF" />
      <Circle cx={25} cy={27.7} r={1.3} fill="#4FA3FF" />
      <Circle cx={4.4} cy={10.4} r={2.7} fill={use('ball')} />
      <Circle cx={18} cy={5} r={3.3} fill={use('ball')} />
      <Circle cx={31.6} cy={10.4} r={2.7} fill={use('ball')} />
    </Drawing>
  );
}

const GEM = 'M18 1.8 L33.6 16.4 L18 34.4 L2.4 16.4 Z';
/**
 * Six triangles that share corners and together fill the outline without gaps, from bright at the
 * upper left to dark at the lower right. The const assertion keeps the rows as tuples; otherwise
 * path and opacity would both be typed as text or number.
 */
const GEM_FACETS = [
  ['M18 1.8 L2.4 16.4 L11 15 Z', '#FFFFFF', 0.5],
  ['M18 1.8 L11 15 L25 15 Z', '#FFFFFF', 0.72],
  ['M18 1.8 L25 15 L33.6 16.4 Z', '#FFFFFF', 0.26],
  ['M2.4 16.4 L11 15 L18 34.4 Z', '#FFFFFF', 0.2],
  ['M11 15 L25 15 L18 34.4 Z', '#9CF0FF', 0.34],
  ['M25 15 L33.6 16.4 L18 34.4 Z', '#06104A', 0.42],
] as const;

/**
 * The white edges follow the facets to cover their seams. The second glint can take the mark's
 * colour because it lies outside the stone, where it does not sink into the same colour.
 */
export const DiamondMark = ({ size, color }: MarkProps) => (
  <Drawing size={size} units={UNITS}>
    <Path d={GEM} fill={color} stroke={color} strokeWidth={1.6} strokeLinejoin="round" />
    {GEM_FACETS.map(([d, fill, opacity]) => (
      <Path key={d} d={d} fill={fill} fillOpacity={opacity} />
    ))}
    <Path
      d="M2.4 16.4 L11 15 H25 L33.6 16.4 M18 1.8 L11 15 L18 34.4 L25 15 Z"
      fill="none"
      stroke="#FFFFFF"
      strokeOpacity={0.85}
      strokeWidth={0.8}
      strokeLinejoin="round"
    />
    <Path d={glint(12.4, 10.2, 4.2)} fill="#FFFFFF" />
    <Path d={glint(28.6, 7, 2.6)} fill={color} />
  </Drawing>
);
