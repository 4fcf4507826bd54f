/*
 * Draws champagne, a diamond ring, fireworks, a sports car and a yacht as SVG pictures of 64 by 64
 * units, scaled to `size`. Each component takes its paint ids, declares its gradients in `paints`
 * and then paints its shapes from back to front, so later shapes hide the ends and seams of
 * earlier ones. Most outlines are fixed paths. The rays and the heart of the fireworks are
 * calculated once, when the module loads, and shared by all instances; the constants they use must
 * therefore stand above them.
 */
import { Circle, Ellipse, G, Path, RadialGradient, Rect, Stop } from 'react-native-svg';
import {
  GiftCanvas,
  GoldPaint,
  glintPath,
  heartPath,
  LinearPaint,
  RadialPaint,
  ROUND_STROKE,
  Shadow,
  usePaintIds,
} from './blocks';

/**
 * Symmetrical about x = 24. The sides are vertical from y 36 to 55, 18 units apart, and the label,
 * a plain rectangle of that width from y 38 to 51.4, fits only there. The flat top at y 9 is
 * hidden by the foil.
 */
const BOTTLE = 'M20.4 9 H27.6 V22 C27.6 27 33 29 33 36 V55 Q33 59 29 59 H19 Q15 59 15 55 V36 C15 29 20.4 27 20.4 22 Z';

/** A bottle of champagne and a filled glass. */
export function ChampagneGiftDrawing({ size }: { size: number }) {
  const { id, use } = usePaintIds();
  // Transforms apply from right to left: the bottle is widened by 1.15 about its axis, moved to x
  // = 23 and then tilted by 14 degrees to the left around (26, 58). The body becomes 18 * 1.15 =
  // 20.7 units wide while its height stays. The glass is outside the group, so it stands upright.
  // Its wine starts at y 27.4 between 41.4 and 53.8, which is the width of the ellipse with rx 6.2
  // on top of it.
  return (
    <GiftCanvas
      size={size}
      paints={
        <>
          <GoldPaint id={id('gold')} />
          <LinearPaint
            id={id('green')}
            to={[1, 0]}
            stops={['#0C3B22', '#3F9A66 22%', '#1C6B40 48%', '#0A3A20 82%', '#062816']}
          />
          <LinearPaint id={id('foil')} to={[1, 0]} stops={['#B8740F', '#FFF0B0 28%', '#F2B53A 56%', '#9A5A0C']} />
          <LinearPaint id={id('wine')} stops={['#FFF0A8', '#F9C23C 50%', '#D98A12']} />
          <LinearPaint id={id('label')} to={[1, 0]} stops={['#E7D3A2', '#FFFCEF 30%', '#F6E7C2 70%', '#CDB27A']} />
        </>
      }
    >
      <Shadow rx={22} cy={59} />
      <G transform="rotate(-14 26 58) translate(23 0) scale(1.15 1) translate(-24 0)">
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
        <Path d={glintPath(24, 44.6, 2.9)} fill="#B06C0D" />
        <Path
          d="M18 35.6 C18.2 32.6 19.4 30.8 20.8 29.6 M18 53 V56"
          {...ROUND_STROKE}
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
      <Path d="M47.6 45 V56.6" {...ROUND_STROKE} stroke="#9DB3D0" strokeWidth={2} />
      <Path d="M47.2 45 V56.6" {...ROUND_STROKE} stroke="#FFFFFF" strokeWidth={0.9} />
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
      <Path
        d="M43 23.4 C42.6 30 43 35.6 44.8 39.4"
        {...ROUND_STROKE}
        stroke="#FFFFFF"
        strokeWidth={1.4}
        strokeOpacity={0.9}
      />
      <Path d={glintPath(46.6, 11.6, 5)} fill={use('gold')} />
      <Path d={glintPath(56.4, 14.6, 3.2)} fill={use('gold')} />
      <Path d={glintPath(37.4, 16.4, 2.8)} fill={use('gold')} />
    </GiftCanvas>
  );
}

/** A diamond ring in its open box. */
export function DiamondRingGiftDrawing({ size }: { size: number }) {
  const { id, use } = usePaintIds();
  // The order makes the ring stick in its cushion: the dark slot, the band, then a red strip from
  // about y 40 that covers the ends of the band at y 40.4. The band is an arc of radius 11.2 whose
  // top lies at about y 22, behind the stone, which reaches down to y 25. `strokeLinecap="butt"`
  // has to follow the spread to replace the round caps, which would lengthen the wider stroke by
  // 2.5 units at each end. That stroke is 5 wide under a golden one of 3.8, so a brown edge of 0.6
  // remains on both sides.
  return (
    <GiftCanvas
      size={size}
      paints={
        <>
          <GoldPaint id={id('gold')} />
          <LinearPaint id={id('lid')} to={[0.8, 1]} stops={['#F0566A', '#C01A38 45%', '#7A0B22']} />
          <LinearPaint id={id('satin')} stops={['#5A0818', '#A3182F 60%', '#D33A50']} />
          <LinearPaint id={id('box')} stops={['#B3152F', '#7E0C20 50%', '#4C0512']} />
          <LinearPaint id={id('ice')} to={[1, 1]} stops={['#FFFFFF', '#BFE8FF 40%', '#58A9E6']} />
        </>
      }
    >
      <Shadow rx={22} cy={59} />
      <Path d="M12.4 36 L10 12 Q9.6 5.6 16 5.6 H48 Q54.4 5.6 54 12 L51.6 36 Z" fill={use('lid')} />
      <Path d="M15.8 35 L13.8 13.4 Q13.6 9.4 17.6 9.4 H46.4 Q50.4 9.4 50.2 13.4 L48.2 35 Z" fill={use('satin')} />
      <Path
        d="M12.6 14 Q12.4 8 17.6 7.4 H34"
        {...ROUND_STROKE}
        stroke="#FFB3BE"
        strokeWidth={1.2}
        strokeOpacity={0.8}
      />

      <Path d="M11 35 H53 L56.6 41.6 H7.4 Z" fill="#8E1027" />
      <Path d="M13.6 36.4 H50.4 L52.6 40.4 H11.4 Z" fill="#D33A50" />
      <Ellipse cx={32} cy={38.8} rx={10.4} ry={1.5} fill="#3A040D" />

      <Path
        d="M23.4 40.4 A11.2 11.2 0 1 1 40.6 40.4"
        {...ROUND_STROKE}
        stroke="#7A430A"
        strokeWidth={5}
        strokeLinecap="butt"
      />
      <Path
        d="M23.4 40.4 A11.2 11.2 0 1 1 40.6 40.4"
        {...ROUND_STROKE}
        stroke={use('gold')}
        strokeWidth={3.8}
        strokeLinecap="butt"
      />
      <Path d="M21.6 34.4 A11.2 11.2 0 0 1 25.4 24.4" {...ROUND_STROKE} stroke="#FFFBE4" strokeWidth={1.1} />

      <Path d="M11.9 39.5 Q32 41 52.1 39.5 L52.9 41.8 H11.1 Z" fill="#C22740" />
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
      <Path d="M22.6 13.4 H41.4 M29 13.4 L32 25 L35 13.4" {...ROUND_STROKE} stroke="#FFFFFF" strokeWidth={0.6} />

      <Path d="M7.4 41.6 H56.6 V53.4 Q56.6 58.4 51.6 58.4 H12.4 Q7.4 58.4 7.4 53.4 Z" fill={use('box')} />
      <Path d="M7.4 41.6 H56.6 V43.8 H7.4 Z" fill={use('gold')} />
      <Rect x={28.6} y={42.4} width={6.8} height={5.6} rx={1.4} fill={use('gold')} stroke="#7A430A" strokeWidth={0.5} />
      <Path
        d="M11 47.6 V52.4 Q11 55 13.6 55"
        {...ROUND_STROKE}
        stroke="#FF9AA8"
        strokeWidth={1.4}
        strokeOpacity={0.6}
      />
      <Path d={glintPath(45.6, 8.6, 6)} fill="#FFFFFF" />
      <Path d={glintPath(19.6, 19.4, 3.8)} fill="#FFFFFF" />
    </GiftCanvas>
  );
}

/**
 * Given in the coordinates inside the group of the drawing. The rays, the glow and the `ray`
 * gradient all start from this point, so moving it moves the whole burst.
 */
const BURST_CENTRE = { x: 26, y: 26 };
/**
 * An even number of rays is needed for long and short ones to alternate all the way round: the
 * last, number 13, is short and lies beside the long number 0.
 */
const RAYS = Array.from({ length: 14 }, (_, i) => {
  // Ray 0 points to the right. As y grows downwards, the following rays go clockwise, about 25.7
  // degrees apart.
  const angle = (i * 2 * Math.PI) / 14;
  const reach = i % 2 === 0 ? 24 : 19;
  /** Returns the point at the distance `r` along the ray and `aside` to its side. */
  const at = (r: number, aside = 0) => ({
    x: +(BURST_CENTRE.x + r * Math.cos(angle) - aside * Math.sin(angle)).toFixed(2),
    y: +(BURST_CENTRE.y + r * Math.sin(angle) + aside * Math.cos(angle)).toFixed(2),
  });
  // Each ray starts as a point and gets wider towards its spark.
  const [start, left, right] = [at(5), at(reach, -1.4), at(reach, 1.4)];
  // For ray 0 the path is "M31 26L50 24.6A1.4 1.4 0 0 1 50 27.4Z": a wedge that is 2.8 wide at its
  // end and closed by a half circle bulging outwards to x 51.4. Its spark has its centre at x 52.6
  // and a radius of 1.3, so it begins at 51.3 and just touches the ray.
  return { d: `M${start.x} ${start.y}L${left.x} ${left.y}A1.4 1.4 0 0 1 ${right.x} ${right.y}Z`, tip: at(reach + 2.6) };
});
/**
 * One path for all rays, so that they share one element and one gradient. Joining without a
 * separator works because each part begins with M and ends with Z.
 */
const ALL_RAYS = RAYS.map(({ d }) => d).join('');
/**
 * The origin of the heart curve, not the middle of its height: the curve reaches down to y 52.54,
 * and the dotted trail starts just below that, at y 53.
 */
const HEART_CENTRE = { x: 46, y: 42 };
/**
 * A well-known parametric heart curve, traced once while `t` goes from 0 to 2π. At 0 it is in the
 * notch at the top, (46, 38.9), and at π at the tip, (46, 52.54).
 */
const heartPoint = (t: number) => {
  const x = 16 * Math.sin(t) ** 3;
  // The formula assumes that y grows upwards. The minus sign turns the heart over for SVG, where y
  // grows downwards.
  const y = -(13 * Math.cos(t) - 5 * Math.cos(2 * t) - 2 * Math.cos(3 * t) - Math.cos(4 * t));
  // The factor 0.62 brings the half width from 16 to 9.92 units. Rounding keeps the path text
  // short, and the `+` turns the text from `toFixed` back into a number.
  return { x: +(HEART_CENTRE.x + 0.62 * x).toFixed(2), y: +(HEART_CENTRE.y + 0.62 * y).toFixed(2) };
};
/**
 * The points are evenly spaced in `t`, not in distance along the curve. The start isn't repeated
 * at the end, so a closed line needs its own Z.
 */
const heartPoints = (count: number) => Array.from({ length: count }, (_, k) => heartPoint((k * 2 * Math.PI) / count));
/**
 * 48 is a multiple of 12, so every fourth point of the thread has the same `t` as a dot and the
 * line runs through the dots. Keep that ratio whole when changing either count.
 */
const HEART_DOTS = heartPoints(12);
/** A line through the dots. The twelve dots alone wouldn't look like a heart. */
const HEART_THREAD = `M${heartPoints(48)
  .map(({ x, y }) => `${x} ${y}`)
  .join('L')}Z`;

/** A golden burst and a heart of sparks. */
export function FireworksGiftDrawing({ size }: { size: number }) {
  const { id, use } = usePaintIds();
  // `RadialPaint` takes fractions of the painted shape, so the gradient of the rays is written out
  // with `userSpaceOnUse`. That ties its colours to the distance from the burst's centre: the
  // first stop, 20% of 24, is 4.8 units, close to where the rays begin at 5. The parity of `i`
  // that colours a spark is the one that sets the length of its ray. The heart follows the burst
  // and therefore covers it where they overlap.
  return (
    <GiftCanvas
      size={size}
      paints={
        <>
          <RadialPaint id={id('glow')} at={[0.5, 0.5]} r={0.5} stops={['#FFE98AF2', '#FFC84A80 42%', '#FFC84A00']} />
          <RadialGradient id={id('ray')} cx={BURST_CENTRE.x} cy={BURST_CENTRE.y} r={24} gradientUnits="userSpaceOnUse">
            <Stop offset="20%" stopColor="#FFF3B0" />
            <Stop offset="55%" stopColor="#FFC22E" />
            <Stop offset="100%" stopColor="#FF7414" />
          </RadialGradient>
          <RadialPaint id={id('pink')} at={[0.5, 0.5]} r={0.5} stops={['#FF7BB080', '#FF7BB000']} />
        </>
      }
    >
      <G transform="translate(1.6 1.6) scale(0.96)">
        <Circle cx={BURST_CENTRE.x} cy={BURST_CENTRE.y} r={26} fill={use('glow')} />
        <Circle cx={HEART_CENTRE.x} cy={HEART_CENTRE.y} r={16} fill={use('pink')} />
        <Path d={ALL_RAYS} fill={use('ray')} stroke={use('ray')} strokeWidth={0.8} strokeLinejoin="round" />
        {RAYS.map(({ d, tip }, i) => (
          <Circle key={d} cx={tip.x} cy={tip.y} r={1.3} fill={i % 2 === 0 ? '#FFE08A' : '#FFC94A'} />
        ))}
        <Circle cx={BURST_CENTRE.x} cy={BURST_CENTRE.y} r={5} fill="#FFF0A6" />
        <Circle cx={BURST_CENTRE.x} cy={BURST_CENTRE.y} r={3} fill="#FFFFFF" />

        <Path
          {...ROUND_STROKE}
          d="M46 53 C45.4 56.4 47 59 45.6 63"
          stroke="#FF6FA5"
          strokeWidth={1.6}
          strokeDasharray="1.6 2.6"
        />
        <Path {...ROUND_STROKE} d={HEART_THREAD} stroke="#FF8FBC" strokeWidth={1.3} />
        {HEART_DOTS.map(({ x, y }) => (
          <Circle key={`${x} ${y}`} cx={x} cy={y} r={1.5} fill="#FF4F90" />
        ))}
        <Path d={heartPath(HEART_CENTRE.x, HEART_CENTRE.y, 7)} fill="#FF1F6B" />
        <Path d={glintPath(55, 11, 5)} fill="#5FB4FF" />
        <Path d={glintPath(10, 55, 4.6)} fill="#5FB4FF" />
        <Path d={glintPath(23, 59, 2.6)} fill="#FFFFFF" />
        <Path d={glintPath(60, 24, 2.8)} fill="#FFFFFF" />
      </G>
    </GiftCanvas>
  );
}

/**
 * The car faces right. The lower edge is a straight line at y 45.8 without arches for the wheels;
 * the outer dark circle of `Wheel` paints them over the body.
 */
const BODY =
  'M2.4 42.6 C1.8 38.8 2.2 35.4 3.8 32.6 L2.6 30 L9.4 29.6 C13.4 28.4 17 26 20.8 23.8 C24.8 21.4 28.6 20.4 32.8 20.6 C38 20.8 42.4 24.4 46.8 28.8 C53 29.4 58.6 31.6 61.2 35.6 C62.6 38 62.9 41 62.2 44 L58.6 45.8 H6.4 C4 45.6 2.8 44.6 2.4 42.6 Z';

/**
 * Drawn around its own origin and moved to the axle at y 43.2. The circle of radius 9 is the dark
 * arch and the one of 7.9 the tyre, whose lowest point, 51.1, meets the ground shadow around y 51.
 * The five spokes are 5.4 long and 72 degrees apart: the second ends at 5.4 * sin 72° = 5.14 and
 * -5.4 * cos 72° = -1.67. They come after the yellow arc so that they pass in front of it.
 */
const Wheel = ({ x, rim }: { x: number; rim: string }) => (
  <G transform={`translate(${x} 43.2)`}>
    <Circle r={9} fill="#24040A" />
    <Circle r={7.9} fill="#12141B" />
    <Circle r={5.9} fill="#3A4152" />
    <Path d="M3.6 -3.6 A5.1 5.1 0 0 1 3.6 3.6" {...ROUND_STROKE} stroke="#FFC93C" strokeWidth={1.7} />
    <Path
      d="M0 0 V-5.4 M0 0 L5.14 -1.67 M0 0 L3.17 4.37 M0 0 L-3.17 4.37 M0 0 L-5.14 -1.67"
      stroke={rim}
      strokeWidth={1.9}
      strokeLinecap="round"
    />
    <Circle r={5.8} fill="none" stroke={rim} strokeWidth={1} />
    <Circle r={1.5} fill="#20242F" />
    <Path d="M-6 -3.6 A7 7 0 0 1 -1 -6.9" {...ROUND_STROKE} stroke="#8D95A8" strokeWidth={0.8} />
  </G>
);

/** A red sports car. */
export function CarGiftDrawing({ size }: { size: number }) {
  const { id, use } = usePaintIds();
  // The ground shadow is an ellipse of its own, since `Shadow` fixes the height and opacity and
  // this one is flatter against its width of 61.2 and darker. The spoiler and its support come
  // before the body, which covers the foot of the support. The wheels come last because their
  // arches have to hide the body and the sill.
  return (
    <GiftCanvas
      size={size}
      paints={
        <>
          <LinearPaint id={id('red')} stops={['#FF9A80', '#FF4444 26%', '#D9152A 56%', '#8A0818 84%', '#5A030E']} />
          <LinearPaint id={id('window')} to={[0.6, 1]} stops={['#9DBBDB', '#34496B 38%', '#0E1728']} />
        </>
      }
    >
      <Ellipse cx={32} cy={51} rx={30.6} ry={3} fill="#000000" fillOpacity={0.28} />
      <Path d="M6 30.6 L5 26.4 H8 L9.6 30 Z" fill="#5A030E" />
      <Path d="M0.8 26.6 Q0.6 24.2 3 24 L12 23.4 L13 25.8 L2.6 27.6 Z" fill="#B30E22" />
      <Path d="M2 24.9 L11.6 24.1" {...ROUND_STROKE} stroke="#FF8E7C" strokeWidth={0.8} />
      <Path d={BODY} fill={use('red')} />
      <Path d="M17.6 29.4 C21.8 25.2 26.4 22.9 31.4 22.7 L30.8 29.9 Z" fill={use('window')} />
      <Path d="M33.4 22.7 C38 23 41.2 25.8 44.6 29.6 L33 30 Z" fill={use('window')} />
      <Path
        d="M22.4 28.6 L27 24.2 M36.8 28.8 L35.8 23.8"
        {...ROUND_STROKE}
        stroke="#FFFFFF"
        strokeOpacity={0.6}
        strokeWidth={1.4}
      />
      <Path
        d="M22 23.6 C25.6 21.8 29 21.2 32.8 21.4 C36.6 21.6 39.8 23.4 42.8 25.8"
        {...ROUND_STROKE}
        stroke="#FFD0C4"
        strokeOpacity={0.9}
        strokeWidth={0.9}
      />
      <Path
        d="M5 32.4 C18 30.8 38 31.4 58.4 34"
        {...ROUND_STROKE}
        stroke="#FFFFFF"
        strokeOpacity={0.92}
        strokeWidth={1.2}
      />
      <Path d="M33 31 C32 34.6 32.2 39 33.4 43" {...ROUND_STROKE} stroke="#5A030E" strokeWidth={0.8} />
      <Path
        d="M21.4 34.6 C25 33 28.6 32.8 31 33 C29.4 35.4 28 38.6 27.4 41.6 C25.8 38.4 23.8 36 21.4 34.6 Z"
        fill="#2A0308"
      />
      <Path d="M24.4 34.4 C26.6 33.6 28.6 33.4 30.2 33.5" {...ROUND_STROKE} stroke="#FF7A6C" strokeWidth={0.6} />
      <Path
        d="M50 31.6 C54.4 32.2 58 33.6 60 36 L55.4 36 C53.6 34.8 51.8 33.4 50 31.6 Z"
        fill="#FFF6B8"
        stroke="#FFFFFF"
        strokeWidth={0.6}
      />
      <Path d="M3.2 34.6 L8.4 34 L7 37.2 H2.5 Z" fill="#3A020A" />
      <Path d="M57.8 39.4 L62.7 38.8 C62.8 40.6 62.6 42.4 62.2 44 L58 44.4 Z" fill="#24040A" />
      <Path d="M22 43 L42 42.4 V45.8 H22 Z" fill="#24040A" />
      <Path d="M23 43.2 L41.4 42.7" {...ROUND_STROKE} stroke="#FF5A55" strokeOpacity={0.7} strokeWidth={0.6} />
      <Wheel x={14} rim="#E3E8F0" />
      <Wheel x={50} rim="#E3E8F0" />
    </GiftCanvas>
  );
}

/** A white yacht at sea. */
export function YachtGiftDrawing({ size }: { size: number }) {
  // The tea drawing also names a paint `glass`, with other colours; the ids differ through the
  // prefix.
  const { id, use } = usePaintIds();
  // Painted from the mast down to the water, each part covering the lower edge of the one before.
  // The hull reaches y 55, while the surface of the sea lies between about 48 and 53, so no gap
  // shows under the waves. The white crest repeats the upper edge of the sea: change both paths
  // together. It runs from x 0.9 to 63.1, so that its round caps, 0.85 in radius, stay inside the
  // canvas.
  return (
    <GiftCanvas
      size={size}
      paints={
        <>
          <LinearPaint id={id('hull')} stops={['#FFFFFF', '#F0F4FB 40%', '#9FB0CB']} />
          <LinearPaint id={id('cabin')} stops={['#FFFFFF', '#D3DCEB']} />
          <LinearPaint id={id('glass')} to={[1, 0.3]} stops={['#8FD0FA', '#27588F 34%', '#0A1E3D']} />
          <LinearPaint id={id('sea')} stops={['#63CCF8', '#1C84D6 42%', '#0A3B80']} />
        </>
      }
    >
      <Path d="M26.4 21 L28.6 4" {...ROUND_STROKE} stroke="#C5D0E0" strokeWidth={1.5} />
      <Path d="M28 4.2 L13.4 7.4 L27.2 12.2 Z" fill="#EE2A3A" />
      <Path d="M27.6 8 L13.4 7.4 L27.2 12.2 Z" fill="#8E0B1A" fillOpacity={0.45} />

      <Path d="M15.6 28.6 L18.6 21.8 Q19.2 20.6 20.6 20.6 H34.6 C39 20.8 42.6 24.2 45.4 28.6 Z" fill={use('cabin')} />
      <Path d="M20.4 26.8 L22 22.8 H34.6 C37.6 23 39.8 24.6 41.6 26.8 Z" fill={use('glass')} />
      <Path d="M7.6 37.6 L11.4 29.4 Q12 28 13.6 28 H41.4 C47 28.2 51.6 32 55.4 36 Z" fill={use('cabin')} />
      <Path d="M13.2 35 L15.4 30.4 H41.2 C45.4 30.6 48.4 32.6 51 35 Z" fill={use('glass')} />
      <Path
        d="M22.6 30.4 L21.6 35 M31 30.4 L30.8 35 M39.6 30.4 L40.6 35 M30.4 22.8 V26.8"
        stroke="#FFFFFF"
        strokeWidth={0.9}
      />

      <Path
        d="M1.4 37.2 H38 C47 37 55.6 34.4 63.2 30 C60.6 41.4 55 50 47.4 55 H9.6 C5 51.6 2 44.6 1.4 37.2 Z"
        fill={use('hull')}
      />
      <Path
        d="M2 40.8 H39 C47.4 40.6 54.4 38.8 61.2 35.6 C60.6 37.2 60 38.8 59.2 40.4 C53 43.4 46.4 44.8 39 44.8 H2.9 Z"
        fill="#143F86"
      />
      <Path d="M2.6 38.9 H38.6 C47 38.6 54.6 36.6 61.6 33" {...ROUND_STROKE} stroke="#FFFFFF" strokeWidth={1.2} />
      <Path d="M2.6 45.8 H39 C46 45.8 52.4 44.6 58.2 42" {...ROUND_STROKE} stroke="#E9B23F" strokeWidth={0.8} />

      <Path
        d="M0.6 51.6 C5.2 48 10 48 14.6 50.8 C19.6 53.6 24.6 53.6 29.6 50.8 C34.6 48 39.8 48 44.8 50.8 C50 53.6 56.4 52.8 63.4 48.8 V54.6 Q63.4 62.8 55 62.8 H9 Q0.6 62.8 0.6 54.6 Z"
        fill={use('sea')}
      />
      <Path
        d="M0.9 51.4 C5.4 48 10 48 14.6 50.8 C19.6 53.6 24.6 53.6 29.6 50.8 C34.6 48 39.8 48 44.8 50.8 C50 53.6 56.4 52.8 63.1 49"
        {...ROUND_STROKE}
        stroke="#F2FBFF"
        strokeWidth={1.7}
      />
      <Path
        d="M8 57 C11 55.2 14 55.2 17 57 M26.4 58.4 C29.6 56.6 32.6 56.6 35.8 58.4 M45 57 C48 55.2 51 55.2 54 57"
        {...ROUND_STROKE}
        stroke="#BDEBFF"
        strokeOpacity={0.85}
        strokeWidth={1.3}
      />
    </GiftCanvas>
  );
}
