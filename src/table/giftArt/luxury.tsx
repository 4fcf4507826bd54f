/*
 * Draws five gifts as vector pictures, with nothing but a size coming in from outside. Each
 * picture names its gradients through usePaints, defines them in the paints of its Drawing and
 * then fills shapes with them by the same names. Shapes are painted in the order they stand, so
 * later ones cover earlier ones, and the layering of dark edge, colour and highlight depends on
 * that order. Most coordinates are set by hand; the rays and the heart of dots are calculated once
 * when the module loads and then shared by all renders.
 */
import { Circle, Ellipse, G, Path, Rect } from 'react-native-svg';
import { Drawing, Glow, Gold, glint, heart, Shade, Shadow, usePaints } from './blocks';

/**
 * For open strokes. Without fill "none" SVG would close each curve and fill it black. Spread it
 * before a shape's own props, so that a later strokeLinecap, as on the ring's band, can still
 * replace the round one. The const assertion keeps 'round' a literal type that the stroke props
 * accept.
 */
const LINE = { fill: 'none', strokeLinecap: 'round', strokeLinejoin: 'round' } as const;

/**
 * Upright and symmetrical about x = 24: the neck runs from 20.4 to 27.6 and the body from 15 to
 * 33. The label and its two stripes start at 15 and are 18 wide, and the foil follows the neck's
 * edges, so a change of width here has to be made there too.
 */
const BOTTLE = 'M20.4 9 H27.6 V22 C27.6 27 33 29 33 36 V55 Q33 59 29 59 H19 Q15 59 15 55 V36 C15 29 20.4 27 20.4 22 Z';

/** A bottle of champagne and a filled glass. */
export function Champagne({ size }: { size: number }) {
  // The bottle's parts share one group, which leans 14 degrees to the left around (26, 58), near
  // the base; the shadow stays outside it and so lies level. In the glass, the surface of the wine
  // is an ellipse at 47.6 with a radius of 6.2, which gives 41.4 to 53.8, exactly the upper edge
  // of the wine below it. The bubbles and the shine come after the wine, or it would hide them.
  const { id, use } = usePaints();
  return (
    <Drawing
      size={size}
      paints={
        <>
          <Gold id={id('gold')} />
          <Shade
            id={id('green')}
            to={[1, 0]}
            stops={['#0C3B22', '#3F9A66 22%', '#1C6B40 48%', '#0A3A20 82%', '#062816']}
          />
          <Shade id={id('foil')} to={[1, 0]} stops={['#B8740F', '#FFF0B0 28%', '#F2B53A 56%', '#9A5A0C']} />
          <Shade id={id('wine')} stops={['#FFF0A8', '#F9C23C 50%', '#D98A12']} />
          <Shade id={id('label')} to={[1, 0]} stops={['#E7D3A2', '#FFFCEF 30%', '#F6E7C2 70%', '#CDB27A']} />
        </>
      }
    >
      <Shadow rx={22} cy={59} />
      <G transform="rotate(-14 26 58)">
        <Path d={BOTTLE} fill={use('green')} />
        <Path d="M20 8.6 Q20 4.4 24 4.4 Q28 4.4 28 8.6 V11 H20 Z" fill={use('foil')} />
        <Path
          d="M19.4 10.4 H28.6 V13 H19.4 Z"
          fill={use('foil')}
          stroke="#8A4E0A"
          strokeOpacity={0.5}
          strokeWidth={0.4}
        />
        <Path
          d="M20.4 13 H27.6 V22 C27.6 24.6 29 26.4 30.4 28.2 C27 26.6 24.6 30.4 22.4 28.6 C20.8 27.4 19.4 27.6 17.6 28.2 C19 26.4 20.4 24.6 20.4 22 Z"
          fill={use('foil')}
        />
        <Rect x={15} y={38} width={18} height={13.4} fill={use('label')} />
        <Rect x={15} y={39.6} width={18} height={1.2} fill="#D9962A" />
        <Rect x={15} y={48.6} width={18} height={1.2} fill="#D9962A" />
        <Path d={glint(24, 44.6, 2.9)} fill="#B06C0D" />
        <Path
          d="M18 35.6 C18.2 32.6 19.4 30.8 20.8 29.6 M18 53 V56"
          {...LINE}
          stroke="#C8F5D8"
          strokeOpacity={0.9}
          strokeWidth={1.6}
        />
      </G>

      <Ellipse
        cx={47.6}
        cy={57.4}
        rx={8}
        ry={2.2}
        fill="#E8F1FF"
        fillOpacity={0.85}
        stroke="#8FA6C6"
        strokeWidth={0.6}
      />
      <Path d="M47.6 45 V56.6" {...LINE} stroke="#9DB3D0" strokeWidth={2} />
      <Path d="M47.2 45 V56.6" {...LINE} stroke="#FFFFFF" strokeWidth={0.9} />
      <Path
        d="M40.8 21 C39.6 33 41 42.6 47.6 46 C54.2 42.6 55.6 33 54.4 21 Z"
        fill="#EAF3FF"
        fillOpacity={0.6}
        stroke="#9DB3D0"
        strokeWidth={0.8}
      />
      <Path d="M41.4 27.4 C41.2 35.4 42.8 42 47.6 44.8 C52.4 42 54 35.4 53.8 27.4 Z" fill={use('wine')} />
      <Ellipse cx={47.6} cy={27.4} rx={6.2} ry={1.4} fill="#FFF9DC" />
      <Circle cx={46} cy={39.6} r={0.9} fill="#FFFFFF" />
      <Circle cx={49.4} cy={36} r={1} fill="#FFFFFF" />
      <Circle cx={46.4} cy={33} r={0.8} fill="#FFFFFF" />
      <Circle cx={50.2} cy={31} r={0.7} fill="#FFFFFF" />
      <Path d="M43 23.4 C42.6 30 43 35.6 44.8 39.4" {...LINE} stroke="#FFFFFF" strokeWidth={1.4} strokeOpacity={0.9} />
      <Path d={glint(46.6, 11.6, 5)} fill={use('gold')} />
      <Path d={glint(56.4, 14.6, 3.2)} fill={use('gold')} />
      <Path d={glint(37.4, 16.4, 2.8)} fill={use('gold')} />
    </Drawing>
  );
}

/** A diamond ring in its open box. */
export function Ring({ size }: { size: number }) {
  // The band is one arc drawn twice: 5 wide in brown, then 3.8 wide in gold, which leaves a dark
  // edge of 0.6 on both sides. Its flat ends stand on the dark slot of the cushion. The stone's
  // facets repeat the corners of its outline and meet at (32, 25), so moving a corner means moving
  // it in the facets and white lines as well. The front of the box begins at 41.6, where the
  // cushion's rim ends, with the same width of 7.4 to 56.6.
  const { id, use } = usePaints();
  return (
    <Drawing
      size={size}
      paints={
        <>
          <Gold id={id('gold')} />
          <Shade id={id('lid')} to={[0.8, 1]} stops={['#F0566A', '#C01A38 45%', '#7A0B22']} />
          <Shade id={id('satin')} stops={['#5A0818', '#A3182F 60%', '#D33A50']} />
          <Shade id={id('box')} stops={['#B3152F', '#7E0C20 50%', '#4C0512']} />
          <Shade id={id('ice')} to={[1, 1]} stops={['#FFFFFF', '#BFE8FF 40%', '#58A9E6']} />
        </>
      }
    >
      <Shadow rx={22} cy={59} />
      <Path d="M12.4 36 L10 12 Q9.6 5.6 16 5.6 H48 Q54.4 5.6 54 12 L51.6 36 Z" fill={use('lid')} />
      <Path d="M15.8 35 L13.8 13.4 Q13.6 9.4 17.6 9.4 H46.4 Q50.4 9.4 50.2 13.4 L48.2 35 Z" fill={use('satin')} />
      <Path d="M12.6 14 Q12.4 8 17.6 7.4 H34" {...LINE} stroke="#FFB3BE" strokeWidth={1.2} strokeOpacity={0.8} />

      <Path d="M11 35 H53 L56.6 41.6 H7.4 Z" fill="#8E1027" />
      <Path d="M13.6 36.4 H50.4 L52.6 40.4 H11.4 Z" fill="#D33A50" />
      <Ellipse cx={32} cy={38.8} rx={10.4} ry={1.5} fill="#3A040D" />

      <Path d="M22.4 38.8 A11.2 11.2 0 1 1 41.6 38.8" {...LINE} stroke="#7A430A" strokeWidth={5} strokeLinecap="butt" />
      <Path
        d="M22.4 38.8 A11.2 11.2 0 1 1 41.6 38.8"
        {...LINE}
        stroke={use('gold')}
        strokeWidth={3.8}
        strokeLinecap="butt"
      />
      <Path d="M21.6 34.4 A11.2 11.2 0 0 1 25.4 24.4" {...LINE} stroke="#FFFBE4" strokeWidth={1.1} />

      <Path d="M25.4 20.6 L32 27.6 L38.6 20.6 L36 23.8 H28 Z" fill="#C98A1B" />
      <Path
        d="M22.6 13.4 L26.8 8.4 H37.2 L41.4 13.4 L32 25 Z"
        fill={use('ice')}
        stroke="#2F7FBF"
        strokeWidth={0.7}
        strokeLinejoin="round"
      />
      <Path d="M26.8 8.4 L29 13.4 L32 8.4 Z M32 8.4 L35 13.4 L37.2 8.4 Z" fill="#FFFFFF" fillOpacity={0.85} />
      <Path d="M29 13.4 H35 L32 25 Z" fill="#FFFFFF" fillOpacity={0.55} />
      <Path d="M35 13.4 H41.4 L32 25 Z" fill="#2F86CF" fillOpacity={0.45} />
      <Path d="M22.6 13.4 H41.4 M29 13.4 L32 25 L35 13.4" {...LINE} stroke="#FFFFFF" strokeWidth={0.6} />

      <Path d="M7.4 41.6 H56.6 V53.4 Q56.6 58.4 51.6 58.4 H12.4 Q7.4 58.4 7.4 53.4 Z" fill={use('box')} />
      <Path d="M7.4 41.6 H56.6 V43.8 H7.4 Z" fill={use('gold')} />
      <Rect x={28.6} y={42.4} width={6.8} height={5.6} rx={1.4} fill={use('gold')} stroke="#7A430A" strokeWidth={0.5} />
      <Path d="M11 47.6 V52.4 Q11 55 13.6 55" {...LINE} stroke="#FF9AA8" strokeWidth={1.4} strokeOpacity={0.6} />
      <Path d={glint(45.6, 8.6, 6)} fill="#FFFFFF" />
      <Path d={glint(19.6, 19.4, 3.8)} fill="#FFFFFF" />
    </Drawing>
  );
}

/**
 * Middle of the golden burst. The rays, the glow and the bright core all take it from here, so the
 * burst moves as one.
 */
const BURST = { x: 26, y: 26 };
/**
 * The count is even so that long and short rays still alternate where the circle closes: ray 13 is
 * short and ray 0 beside it is long. The rays depend on no props, so they are worked out once.
 */
const RAYS = Array.from({ length: 14 }, (_, i) => {
  // Equal steps of about 25.7 degrees, starting to the right and going clockwise, because y grows
  // downwards.
  const angle = (i * 2 * Math.PI) / 14;
  // The point at distance r from the middle along this ray. toFixed returns text, and the plus
  // sign turns it back into a number with at most two decimals, which keeps the paths short and
  // lets the tips serve as circle coordinates.
  const at = (r: number) => ({
    x: +(BURST.x + r * Math.cos(angle)).toFixed(2),
    y: +(BURST.y + r * Math.sin(angle)).toFixed(2),
  });
  // Ray 0 ends at x = 26 + 24 = 50, while ray 1 stops 19 away from the middle, at about (43.12,
  // 34.24).
  const reach = i % 2 === 0 ? 24 : 19;
  // Starting 5 away from the middle leaves room for the core. The round ends of the widest strokes
  // reach in to 3.4, and the core's disc of radius 4.6, painted later, covers them.
  const [start, end] = [at(5), at(reach)];
  // The spark sits 2.6 beyond the ray. For a short ray the round end of its 2.6 wide stroke
  // reaches 20.3, and a spark of radius 1.3 around 21.6 begins right there, so the two touch.
  return { line: `M${start.x} ${start.y}L${end.x} ${end.y}`, tip: at(reach + 2.6) };
});
/**
 * Middle of the pink firework, used for its glow, its dots and the solid heart inside them. The
 * dashed trail has its own fixed coordinates and does not follow when this moves.
 */
const DOTTED = { x: 46, y: 42 };
/**
 * Twelve points on the well-known parametric heart curve. Dot 0 is the dip at the top and dot 6
 * the point at the bottom; the others form mirrored pairs left and right.
 */
const HEART_DOTS = Array.from({ length: 12 }, (_, k) => {
  // The curve's parameter, not the direction of the dot as seen from the middle, so the gaps
  // between neighbouring dots are not all equal.
  const t = (k * 2 * Math.PI) / 12;
  // Runs from -16 to 16. At k = 3 the sine is 1, which gives the widest dot on the right.
  const x = 16 * Math.sin(t) ** 3;
  // The formula has y growing upwards, so the leading minus turns the heart the right way up for
  // SVG. At k = 0 it gives -(13 - 5 - 2 - 1) = -5, above the middle, and at k = 6 it gives 17,
  // below it.
  const y = -(13 * Math.cos(t) - 5 * Math.cos(2 * t) - 2 * Math.cos(3 * t) - Math.cos(4 * t));
  // Scaling by 0.62 puts dot 0 at (46, 38.9) and dot 6 at (46, 52.54), just above the start of the
  // trail at y = 53. No two rounded points are equal, which matters because their coordinates are
  // also the React keys.
  return { x: +(DOTTED.x + 0.62 * x).toFixed(2), y: +(DOTTED.y + 0.62 * y).toFixed(2) };
});
/**
 * Each line begins with its own M, so the pieces can be joined without a separator into one path.
 * That way a whole set of rays takes one element per stroke.
 */
const LONG_RAYS = RAYS.filter((_, i) => i % 2 === 0)
  .map(({ line }) => line)
  .join('');
/**
 * Kept apart from the long rays because these get thinner strokes and paler colours.
 */
const SHORT_RAYS = RAYS.filter((_, i) => i % 2 === 1)
  .map(({ line }) => line)
  .join('');

/** A golden burst and a heart of sparks. */
export function Fireworks({ size }: { size: number }) {
  // The last two digits of the glow colours are opacity: the golden one falls from E6, about 0.9,
  // to 00, so its circle shows no edge. Both sets of rays get their wide orange strokes first and
  // the narrow light ones on top, which makes the rays look hot inside. The index used for the
  // sparks' colour follows the same even and odd split as the lengths.
  const { id, use } = usePaints();
  return (
    <Drawing
      size={size}
      paints={
        <>
          <Glow id={id('glow')} at={[0.5, 0.5]} r={0.5} stops={['#FFE27AE6', '#FFB52E80 45%', '#FF8A1E00']} />
          <Glow id={id('pink')} at={[0.5, 0.5]} r={0.5} stops={['#FF7BB08C', '#FF4E9200']} />
        </>
      }
    >
      <Circle cx={BURST.x} cy={BURST.y} r={25} fill={use('glow')} />
      <Circle cx={DOTTED.x} cy={DOTTED.y} r={16} fill={use('pink')} />
      <Path d={LONG_RAYS} {...LINE} stroke="#F08A12" strokeWidth={3.2} />
      <Path d={SHORT_RAYS} {...LINE} stroke="#F9A826" strokeWidth={2.6} />
      <Path d={LONG_RAYS} {...LINE} stroke="#FFE27A" strokeWidth={1.5} />
      <Path d={SHORT_RAYS} {...LINE} stroke="#FFF0AE" strokeWidth={1.1} />
      {RAYS.map(({ line, tip }, i) => (
        <Circle key={line} cx={tip.x} cy={tip.y} r={1.3} fill={i % 2 === 0 ? '#FFE9A0' : '#FFD05A'} />
      ))}
      <Circle cx={BURST.x} cy={BURST.y} r={4.6} fill="#FFF3B8" />
      <Circle cx={BURST.x} cy={BURST.y} r={2.6} fill="#FFFFFF" />

      <Path
        d="M46 53 C45.4 56.4 47 59 45.6 63"
        {...LINE}
        stroke="#FF6FA5"
        strokeWidth={1.6}
        strokeDasharray="1.6 2.6"
      />
      {HEART_DOTS.map(({ x, y }) => (
        <Circle key={`${x} ${y}`} cx={x} cy={y} r={1.5} fill="#FF5C97" />
      ))}
      <Path d={heart(DOTTED.x, DOTTED.y, 7)} fill="#FF2F77" />
      <Path d={glint(55, 11, 4)} fill="#7CC4FF" />
      <Path d={glint(10, 55, 3.6)} fill="#7CC4FF" />
      <Path d={glint(22, 59, 2.2)} fill="#FFFFFF" />
      <Path d={glint(59, 23, 2.4)} fill="#FFFFFF" />
    </Drawing>
  );
}

/**
 * The silhouette of the car, with its nose to the right and a flat underside at y = 44.8. It has
 * no openings for wheels or windows; those are painted over it.
 */
const BODY =
  'M3 39.4 C2.4 35 3.6 31.6 6 30.4 C11 28.6 15.4 27.6 19.4 24.6 C23.6 21 28 19.8 33 19.8 C38.4 19.8 42.6 22.6 47 27.4 C53 28.4 58.4 30.4 60.6 34 C61.8 36.4 62 40 61.2 42.6 Q60.6 44.6 58 44.8 L6.4 44.8 C4 44.4 3.4 42.4 3 39.4 Z';

/**
 * Drawn around its own origin and moved into place, so only x differs between the two wheels. The
 * outermost circle is the dark arch, which stands 1.1 beyond the tyre and takes the place of a
 * cut-out in the body. The rim arrives as a finished fill, because the gradient is defined in the
 * car's Drawing and not here.
 */
const Wheel = ({ x, rim }: { x: number; rim: string }) => (
  <G transform={`translate(${x} 43.6)`}>
    <Circle r={8.3} fill="#1A0508" />
    <Circle r={7.2} fill="#15171F" />
    <Circle r={5.2} fill={rim} />
    <Path
      d="M0 0 L0 -4.6 M0 0 L4.4 -1.4 M0 0 L2.7 3.7 M0 0 L-2.7 3.7 M0 0 L-4.4 -1.4"
      stroke="#59637A"
      strokeWidth={1.1}
      strokeLinecap="round"
    />
    <Circle r={1.5} fill="#20242F" />
    <Path d="M-5.6 -3.4 A6.6 6.6 0 0 1 -1 -6.4" {...LINE} stroke="#8D95A8" strokeWidth={0.8} />
  </G>
);

/** A red sports car. */
export function Car({ size }: { size: number }) {
  // The wheels come last, since their arches must cover the body and the sill. At y = 43.6 with a
  // tyre radius of 7.2 they reach down to 50.8, into the shadow around 51.4. The windows, seams
  // and lamps are laid on the red body and have to come after it.
  const { id, use } = usePaints();
  return (
    <Drawing
      size={size}
      paints={
        <>
          <Shade id={id('red')} stops={['#FF8A72', '#F2353B 34%', '#C10E22 68%', '#6E0512']} />
          <Shade id={id('window')} to={[0.5, 1]} stops={['#7FA0C4', '#2B3E5C 42%', '#101A2C']} />
          <Shade id={id('rim')} to={[1, 1]} stops={['#FFFFFF', '#C3CBD8 50%', '#7D879B']} />
        </>
      }
    >
      <Ellipse cx={32} cy={51.4} rx={30} ry={3} fill="#000000" fillOpacity={0.25} />
      <Path d="M3.4 30.6 L2.6 25.6 L10.6 24.8 L12 28.4 Z" fill="#8E0A1C" />
      <Path d={BODY} fill={use('red')} />
      <Path d="M18.4 29 C22.4 24.4 27 22.4 32 22.4 V29.4 Z" fill={use('window')} />
      <Path d="M34.4 22.4 C38.4 22.8 41.4 25 44.6 28.8 L34.4 29.4 Z" fill={use('window')} />
      <Path
        d="M24 27.6 L27.6 23.4 M37 27.8 L36 23.4"
        {...LINE}
        stroke="#FFFFFF"
        strokeOpacity={0.55}
        strokeWidth={1.3}
      />
      <Path d="M5.4 33 C18 30.6 40 30.6 57.6 33.2" {...LINE} stroke="#FFFFFF" strokeOpacity={0.9} strokeWidth={1.3} />
      <Path
        d="M33.4 30.6 C32.6 35 32.8 39 33.6 43.4 M21 31 C23.4 35 24.6 39 24.8 43.4"
        {...LINE}
        stroke="#7A0615"
        strokeWidth={0.7}
      />
      <Path d="M25.4 35.6 L31 34.4 L30.6 38 L26.4 38.6 Z" fill="#5A0410" />
      <Path
        d="M51.6 32.6 L59.8 34.6 C60.4 35.6 60.6 36.4 60.6 37 L53.4 35.6 Z"
        fill="#FFF6C2"
        stroke="#FFFFFF"
        strokeWidth={0.5}
      />
      <Path d="M2.9 34 H7.4 L6.6 37 H2.8 Z" fill="#4A0310" />
      <Path d="M55.6 41 H61.5 Q61.2 44.8 58 44.8 H54.6 Z" fill="#2A0308" />
      <Path d="M24 42.6 H41 V44.8 H24 Z" fill="#3A040C" />
      <Wheel x={15.6} rim={use('rim')} />
      <Wheel x={48.4} rim={use('rim')} />
    </Drawing>
  );
}

/** A white yacht at sea. */
export function Yacht({ size }: { size: number }) {
  // Painted from back to front: mast and flag, upper deck, lower deck, hull, sea. The hull reaches
  // down to 54, and the waves, whose crests lie higher, hide its lower part so that it seems to
  // float. The foam repeats the upper edge of the sea as an open curve; change both together, or
  // the white line leaves the water. The window posts are straight lines that enclose no area, so
  // they need no fill setting.
  const { id, use } = usePaints();
  return (
    <Drawing
      size={size}
      paints={
        <>
          <Shade id={id('hull')} stops={['#FFFFFF', '#EDF2FA 46%', '#A9B8D0']} />
          <Shade id={id('cabin')} stops={['#FFFFFF', '#D5DEEC']} />
          <Shade id={id('glass')} to={[1, 0]} stops={['#7FC1F2', '#1E4B86 40%', '#0B2344']} />
          <Shade id={id('sea')} stops={['#5CC3F5', '#1B7FD0 45%', '#0B3F86']} />
        </>
      }
    >
      <Path d="M34 17 V4.6" {...LINE} stroke="#C5D0E0" strokeWidth={1.5} />
      <Path d="M33.6 4.4 L20.4 7.8 L33.6 11.4 Z" fill="#E3202E" />
      <Path d="M33.6 8 L20.4 7.8 L33.6 11.4 Z" fill="#A30F1E" fillOpacity={0.6} />
      <Path d="M20 25.4 L22.4 18.6 Q23 17 25 17 H38 C42 17.4 44.6 21 46.6 25.4 Z" fill={use('cabin')} />
      <Path d="M23.4 23.8 L24.8 19.6 H37.6 C39.8 20 41.6 21.6 42.8 23.8 Z" fill={use('glass')} />
      <Path d="M11 35.6 L13.8 27 Q14.4 25.2 16.4 25.2 H44 C48.4 25.8 51 30 53.4 35.6 Z" fill={use('cabin')} />
      <Path d="M15 33 L16.8 28 H43.6 C46 28.4 47.6 30.4 48.8 33 Z" fill={use('glass')} />
      <Path d="M24 28 V33 M32 28 V33 M40 28 V33 M31 19.6 V23.8" stroke="#FFFFFF" strokeWidth={1} />
      <Path
        d="M2.6 35.4 H40 C48 35.4 55 33.8 62 30.6 C59.6 41 53.6 50.6 45 54 H12 C6.6 50.6 3.6 43.4 2.6 35.4 Z"
        fill={use('hull')}
      />
      <Path
        d="M3.8 41 H41 C48.4 41 54.4 39.8 59.4 37.6 C58.6 39.6 57.8 41.4 56.8 43.2 C52 44.8 47 45.4 41 45.4 H5 Z"
        fill="#163A75"
      />
      <Path d="M4.6 37.4 H40 C46.6 37.4 52.4 36.4 57.4 34.6" {...LINE} stroke="#FFFFFF" strokeWidth={1.3} />
      <Path
        d="M0.8 51.4 C5.6 47.6 10.4 47.6 15 50.4 C20 53.4 25 53.4 30 50.4 C35 47.4 40 47.4 45 50.4 C50 53.4 56 52.6 63.2 48.6 V55 Q63.2 62.6 55 62.6 H9 Q0.8 62.6 0.8 55 Z"
        fill={use('sea')}
      />
      <Path
        d="M0.8 51.4 C5.6 47.6 10.4 47.6 15 50.4 C20 53.4 25 53.4 30 50.4 C35 47.4 40 47.4 45 50.4 C50 53.4 56 52.6 63.2 48.6"
        {...LINE}
        stroke="#E6F8FF"
        strokeWidth={1.5}
      />
      <Path
        d="M8 56.6 C11 54.8 14 54.8 17 56.6 M26 58 C29.4 56 32.6 56 36 58 M44 56.4 C47 54.6 50 54.6 53 56.4"
        {...LINE}
        stroke="#BDEBFF"
        strokeOpacity={0.85}
        strokeWidth={1.3}
      />
    </Drawing>
  );
}
