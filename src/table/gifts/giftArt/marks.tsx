/*
 * Draws seven small gifts as SVG marks, each tinted with a colour that the caller passes in. Apart
 * from the tile, which only takes its border and figure from that colour, a drawing fills its
 * silhouette with the tint first and then lays translucent shading, fixed colours and highlights
 * over it, so the order of the elements is what makes the shapes readable. Gradients are defined
 * in the paints of GiftCanvas and reached through the names given to usePaintIds; the star and the
 * diamond use flat colours and need none. Path constants are shared between layers, so that the
 * layers line up exactly.
 */
import { Circle, Ellipse, Path, Rect } from 'react-native-svg';
import {
  GiftCanvas,
  GoldPaint,
  glintPath,
  heartPath,
  LinearPaint,
  RadialPaint,
  ROUND_STROKE,
  usePaintIds,
} from './blocks';

export interface TintedGiftProps {
  /**
   * Only handed to GiftCanvas. No drawing uses it for its own coordinates, so one set of paths
   * serves every size.
   */
  size: number;
  /** The colour of the tinted parts of the drawing. All other colours are fixed. */
  color: string;
}

/**
 * Side of the square grid on which these drawings are laid out. The path coordinates are written
 * for 36, so changing this number alone would rescale or crop the drawings instead of refitting
 * them.
 */
const UNITS = 36;

/**
 * One outline for the tint, the shade and the light, so that no layer peeks out from under
 * another.
 */
const HEART = heartPath(18, 18.4, 38);

export function HeartGiftDrawing({ size, color }: TintedGiftProps) {
  // A name passed to use() has to match one passed to id() in the paints, or the fill points at
  // nothing. The same pair serves all the gradients of a drawing.
  const { id, use } = usePaintIds();
  // The tint goes down first, then a shade that starts at alpha 00 and ends at D9 (about 0.85),
  // then a light that starts at B3 (about 0.7) and fades to 00. Because both gradients are partly
  // transparent, the chosen colour still shows; an opaque stop would hide it there.
  return (
    <GiftCanvas
      size={size}
      units={UNITS}
      paints={
        <>
          <RadialPaint id={id('light')} at={[0.27, 0.24]} r={0.5} stops={['#FFE0CCB3', '#FFC0A84D 45%', '#FF9A8000']} />
          <LinearPaint
            id={id('shade')}
            from={[0.3, 0.1]}
            to={[0.72, 1]}
            stops={['#C8002800', '#C800284D 45%', '#8A0022D9']}
          />
        </>
      }
    >
      <Path d={HEART} fill={color} />
      <Path d={HEART} fill={use('shade')} />
      <Path d={HEART} fill={use('light')} />
      <Path
        d="M5.4 15.4 C4.2 9 8.4 4.9 13.4 5.2 C14.8 5.4 14.8 6.8 13.6 7.1 C10 8 8.1 10.6 8.2 14.8 C8.2 16.8 5.8 17 5.4 15.4 Z"
        fill="#FFFFFF"
      />
      <Circle cx={7} cy={18.9} r={1} fill="#FFFFFF" fillOpacity={0.9} />
      <Path
        {...ROUND_STROKE}
        d="M32 15.6 C30.8 21.6 25.4 26.4 20.2 31"
        stroke="#FFB0A0"
        strokeOpacity={0.55}
        strokeWidth={1.3}
      />
    </GiftCanvas>
  );
}

export function TileGiftDrawing({ size, color }: TintedGiftProps) {
  const { id, use } = usePaintIds();
  // The side is the same 22.8 by 31.2 rectangle as the face, moved 1.6 right and 2 down. Drawn
  // first, it shows only as a thick edge at the right and the bottom. Border, figure and dot take
  // the tint, while the ivory face keeps its fixed paint.
  return (
    <GiftCanvas
      size={size}
      units={UNITS}
      paints={
        <>
          <LinearPaint id={id('face')} to={[0.7, 1]} stops={['#FFFFFF', '#FFF8E6 45%', '#F1DFB9']} />
          <LinearPaint id={id('side')} stops={['#E6CF9E', '#A98349']} />
        </>
      }
    >
      <Rect x={7.6} y={3.6} width={22.8} height={31.2} rx={4} fill={use('side')} />
      <Rect x={6} y={1.6} width={22.8} height={31.2} rx={4} fill={use('face')} stroke={color} strokeWidth={1.5} />
      <Path d="M7.6 27.8 H27.2 V28.8 Q27.2 31.4 24.8 31.4 H10 Q7.6 31.4 7.6 28.8 Z" fill="#C9A566" fillOpacity={0.3} />
      <Path {...ROUND_STROKE} d="M11.8 7 H23 L16 20 M14.8 13.4 H22" stroke={color} strokeWidth={3} />
      <Circle cx={17.4} cy={24.6} r={1.8} fill={color} />
      <Path {...ROUND_STROKE} d="M8.6 13 V7 Q8.6 4.2 11.4 4.2 H15" stroke="#FFFFFF" strokeWidth={1.4} />
    </GiftCanvas>
  );
}

/**
 * Outline of the whole flower. Both petals below repeat its lower edge, so a change here has to be
 * made in them as well.
 */
const BLOOM =
  'M18 27.8 C9.4 25.8 4.6 19.6 4.8 12.6 C5 5.4 11 1.4 18 1.4 C25 1.4 31 5.4 31.2 12.6 C31.4 19.6 26.6 25.8 18 27.8 Z';
/**
 * Its last curve, from 18 27.8 back to 4.8 12.6, is the left edge of BLOOM with the same control
 * points. The inner edge reaches past the middle, to x 20.6.
 */
const LEFT_PETAL =
  'M4.8 12.6 C4.8 8.4 8 8.2 10.6 11 C13.4 14.2 17 15.8 20.6 16 C20.4 20.6 19.6 24.8 18 27.8 C9.4 25.8 4.6 19.6 4.8 12.6 Z';
/**
 * Its last curve is the right edge of BLOOM, run in the opposite direction. The inner edge reaches
 * x 12.8, so the two petals overlap around the middle and the one drawn later lies in front.
 */
const RIGHT_PETAL =
  'M31.2 12.6 C31.2 8.2 28 8 25.4 10.8 C21.8 14.6 17 17 12.8 16.8 C13.6 21.4 15.4 25.2 18 27.8 C26.6 25.8 31.4 19.6 31.2 12.6 Z';

/**
 * Fixed outline colour that keeps the petals and the spiral apart, since they are all filled with
 * the same tint.
 */
const WINE = '#6E0A2E';

export function RoseGiftDrawing({ size, color }: TintedGiftProps) {
  const { id, use } = usePaintIds();
  // Painted from back to front: stem and leaves, the bloom over the top of the stem, a dark
  // hollow, the tinted bud with its spiral, then the left petal and the right petal over it. Each
  // petal is filled twice, once with the tint and its outline and once with translucent shading,
  // and the bright edge lines come last so that nothing covers them.
  return (
    <GiftCanvas
      size={size}
      units={UNITS}
      paints={
        <>
          <LinearPaint id={id('back')} stops={['#FF9CC4B3', '#FF8FB800 24%', '#5E00148C 50%']} />
          <LinearPaint id={id('left')} to={[0.8, 1]} stops={['#FFB8D6A6', '#FF8FB830 45%', '#5E00148C']} />
          <LinearPaint id={id('right')} from={[0.2, 0]} stops={['#FFB0D08C', '#FF8FB800 40%', '#5E0014A6']} />
          <LinearPaint id={id('leaf')} to={[1, 1]} stops={['#8FE09A', '#2F9A50 50%', '#145A31']} />
        </>
      }
    >
      <Path {...ROUND_STROKE} d="M18 26 C18.6 29.4 18.2 32.4 17.4 35" stroke="#1E7040" strokeWidth={2.1} />
      <Path d="M18.2 31.6 C21 26 28 25.4 32.4 28 C29 33.4 22.4 34.6 18.2 31.6 Z" fill={use('leaf')} />
      <Path d="M17.8 32.8 C15 28.4 9.4 27.6 4.8 29.8 C8 34.4 13.8 35.6 17.8 32.8 Z" fill={use('leaf')} />
      <Path d={BLOOM} fill={color} />
      <Path d={BLOOM} fill={use('back')} />
      <Path {...ROUND_STROKE} d="M15.4 1.8 C21 2.4 27 5.4 28.4 10.6" stroke={WINE} strokeWidth={0.9} />
      <Path
        {...ROUND_STROKE}
        d="M7 8.2 C8.6 4.8 11.4 3.2 14.4 2.9"
        stroke="#FFD0E2"
        strokeOpacity={0.85}
        strokeWidth={1.1}
      />
      <Path
        d="M8 9.8 C10 4.4 25.4 4 27.6 9.8 C26 14.6 22 17 18 17 C14 17 10 14.6 8 9.8 Z"
        fill="#4A0016"
        fillOpacity={0.55}
      />
      <Path
        d="M10.8 10.8 C10 5.8 24.4 3.6 25.6 9.4 C26 13 21 16 17.4 15.6 C13.8 15.2 11.2 13.4 10.8 10.8 Z"
        fill={color}
      />
      <Path
        {...ROUND_STROKE}
        d="M12.8 11.2 C12.6 6.8 22.6 5.4 23.6 9.4 C24.2 12.8 17.8 14.2 16 11.8 C15.2 9.8 18.4 8.6 20 10"
        stroke={WINE}
        strokeWidth={1.4}
      />
      <Path d={LEFT_PETAL} fill={color} stroke={WINE} strokeWidth={0.7} />
      <Path d={LEFT_PETAL} fill={use('left')} />
      <Path d={RIGHT_PETAL} fill={color} stroke={WINE} strokeWidth={0.7} />
      <Path d={RIGHT_PETAL} fill={use('right')} />
      <Path
        {...ROUND_STROKE}
        d="M29.7 11 C28.6 9.9 27.2 10.6 26 11.8 C22.6 15.4 18.4 17.4 14.6 17.8"
        stroke="#FFD6E6"
        strokeOpacity={0.75}
        strokeWidth={0.9}
      />
      <Path
        {...ROUND_STROKE}
        d="M6.6 14.4 C6.8 17.6 8.2 20.4 10.4 22.6"
        stroke="#FFFFFF"
        strokeOpacity={0.8}
        strokeWidth={1.4}
      />
    </GiftCanvas>
  );
}

/**
 * The ten corners of the star, alternately a tip and a hollow. Each facet is a triangle between the centre and two
 * neighbouring corners. The light comes from the upper left.
 */
const STAR = Array.from({ length: 10 }, (_, i) => {
  // Corners are 36 degrees apart. Subtracting 90 puts corner 0 at the top, because y grows
  // downwards in SVG.
  const angle = ((i * 36 - 90) * Math.PI) / 180;
  // Even corners are tips and odd ones hollows, which is what the parity test for the facets
  // relies on too.
  const r = i % 2 === 0 ? 15.2 : 7;
  // The centre is at y 19.2 rather than 18 because a five-pointed star reaches further up than
  // down: the tips span y 4 to about 31.5, which leaves similar room above and below.
  return { x: 18 + r * Math.cos(angle), y: 19.2 + r * Math.sin(angle) };
});
/**
 * Gives a closed path such as M18.00 4.00L22.11 13.54 and so on to Z. Two decimals keep the string
 * short and remove rounding noise from the sine and cosine.
 */
const STAR_OUTLINE = `M${STAR.map(({ x, y }) => `${x.toFixed(2)} ${y.toFixed(2)}`).join('L')}Z`;
const STAR_FACETS = STAR.map(({ x, y }, i) => {
  // The remainder wraps the last corner round to the first, so the tenth facet closes the star.
  const next = STAR[(i + 1) % STAR.length];
  // Tilts the two facets of a tip in opposite ways. Without it they would differ only by position,
  // and the ridge from centre to tip would hardly show.
  const lean = i % 2 === 0 ? -3.6 : 3.6;
  // Brightness grows as the middle of the outer edge moves left and up from the centre. For i = 0
  // that middle is about 20.06, 8.77, so light is -3.6 - 1.03 + 8.87 = 4.24. Its neighbour across
  // the top tip, i = 9, gets 3.6 + 1.03 + 8.87 = 13.5.
  const light = lean - ((x + next.x) / 2 - 18) * 0.5 - ((y + next.y) / 2 - 19.2) * 0.85;
  // Above 7 a facet is pale, above 0 yellow, otherwise brown. Opacity grows with the distance from
  // 0 in either direction: 4.24 gives yellow at 0.50, while 13.5 gives pale at 1.16, cut to 0.9 so
  // that some tint stays visible.
  return {
    d: `M18 19.2L${x.toFixed(2)} ${y.toFixed(2)}L${next.x.toFixed(2)} ${next.y.toFixed(2)}Z`,
    fill: light > 7 ? '#FFF9C4' : light > 0 ? '#FFDF4D' : '#C25400',
    opacity: Math.min(0.9, 0.2 + Math.abs(light) / 14),
  };
});

/**
 * The outline is drawn three times. A 3.4 wide stroke in the tint is darkened by a
 * half-transparent brown one, then the tinted fill covers the inner half of both and adds a thin
 * light edge. What stays visible is a dark rim outside the star. Facet paths differ in their
 * corners, so d works as the key.
 */
export const StarGiftDrawing = ({ size, color }: TintedGiftProps) => (
  <GiftCanvas size={size} units={UNITS}>
    <Path d={STAR_OUTLINE} fill={color} stroke={color} strokeWidth={3.4} strokeLinejoin="round" />
    <Path {...ROUND_STROKE} d={STAR_OUTLINE} stroke="#8A3A00" strokeOpacity={0.5} strokeWidth={3.4} />
    <Path d={STAR_OUTLINE} fill={color} stroke="#FFE98A" strokeWidth={1.1} strokeLinejoin="round" />
    {STAR_FACETS.map(({ d, fill, opacity }) => (
      <Path key={d} d={d} fill={fill} fillOpacity={opacity} />
    ))}
    <Path d={glintPath(10.8, 12.2, 3.8)} fill="#FFFFFF" />
  </GiftCanvas>
);

const CUP = 'M9.2 3.8 H26.8 C27 13.8 24.4 20.4 18 21.2 C11.6 20.4 9 13.8 9.2 3.8 Z';
const FOOT = 'M10.6 28.6 Q10.6 26.2 13 26.2 H23 Q25.4 26.2 25.4 28.6 V30 H10.6 Z';
/**
 * Both ends of each handle lie just inside the outline of CUP, which is painted later and hides
 * them.
 */
const HANDLES = 'M9.6 6.6 C3 5.8 2.8 14.8 11.6 15.6 M26.4 6.6 C33 5.8 33.2 14.8 24.4 15.6';

export function TrophyGiftDrawing({ size, color }: TintedGiftProps) {
  const { id, use } = usePaintIds();
  // The handles are stroked three times at widths 3.8, 2.6 and 1, leaving a dark outline of 0.6 on
  // each side, a tinted band and a bright core. The parts overlap slightly, the stem running 1.2
  // under the cup and the foot 0.2 under the base, so no gap opens between them at small sizes.
  return (
    <GiftCanvas
      size={size}
      units={UNITS}
      paints={
        <>
          <LinearPaint
            id={id('round')}
            to={[1, 0]}
            stops={['#FFC93C8C', '#FFF8C8 22%', '#FFDF5AD9 40%', '#FFB80033 62%', '#8A3E00BF']}
          />
          <LinearPaint id={id('base')} to={[1, 0]} stops={['#7A3400', '#B86414 30%', '#5A2400']} />
        </>
      }
    >
      <Path {...ROUND_STROKE} d={HANDLES} stroke="#8A4A00" strokeWidth={3.8} />
      <Path {...ROUND_STROKE} d={HANDLES} stroke={color} strokeWidth={2.6} />
      <Path {...ROUND_STROKE} d={HANDLES} stroke="#FFE98A" strokeWidth={1} />
      <Path d="M16 20 H20 L21 26.6 H15 Z" fill={color} />
      <Path d="M16 20 H20 L21 26.6 H15 Z" fill={use('round')} />
      <Path d={FOOT} fill={color} />
      <Path d={FOOT} fill={use('round')} />
      <Rect x={7.8} y={29.8} width={20.4} height={5} rx={1.4} fill={use('base')} />
      <Rect x={13.4} y={31.1} width={9.2} height={2.4} rx={0.7} fill="#FFDF7A" />
      <Path d={CUP} fill={color} />
      <Path d={CUP} fill={use('round')} />
      <Ellipse cx={18} cy={3.9} rx={8.9} ry={2.1} fill="#8A4A00" stroke="#FFEFA8" strokeWidth={1} />
      <Path d={glintPath(18.6, 12, 4.4)} fill="#FFFFFF" />
      <Circle cx={12.6} cy={8.6} r={1.1} fill="#FFFFFF" />
    </GiftCanvas>
  );
}

/**
 * The tips are at x 4.4, 18 and 31.6. The three balls are placed by hand at the same x, so they
 * have to move along with the tips.
 */
const CROWN = 'M4.4 12 L11.6 18.4 L18 7 L24.4 18.4 L31.6 12 L29 29.4 C22 31.6 14 31.6 7 29.4 Z';

export function CrownGiftDrawing({ size, color }: TintedGiftProps) {
  const { id, use } = usePaintIds();
  // The velvet gradient is fully transparent at its 60% stop, where the plain tint shows. The band
  // covers the lower edge of the crown, the jewels sit on the band, and the balls come last to
  // hide the pointed tips. The red jewel is a whole rhombus with a lighter triangle over its upper
  // half.
  return (
    <GiftCanvas
      size={size}
      units={UNITS}
      paints={
        <>
          <GoldPaint id={id('gold')} />
          <RadialPaint id={id('ball')} stops={['#FFFFFF', '#FFD966 34%', '#C47B12']} />
          <LinearPaint
            id={id('velvet')}
            to={[1, 0.5]}
            stops={['#7FA6FFB3', '#5C86F04D 36%', '#00000000 60%', '#00000059']}
          />
        </>
      }
    >
      <Path d={CROWN} fill={color} />
      <Path d={CROWN} fill={use('velvet')} stroke={use('gold')} strokeWidth={1.9} strokeLinejoin="round" />
      <Path d="M5.6 23.8 C14 26.6 22 26.6 30.4 23.8 L29.4 30.4 C22 33 14 33 6.6 30.4 Z" fill={use('gold')} />
      <Path {...ROUND_STROKE} d="M6.2 24.5 C14 27.2 22 27.2 29.8 24.5" stroke="#FFF9DA" strokeWidth={0.8} />
      <Path {...ROUND_STROKE} d="M7 30 C14 32.4 22 32.4 29 30" stroke="#8A4A0A" strokeWidth={0.6} />
      <Path d="M18 25.8 L20.8 28.8 L18 31.8 L15.2 28.8 Z" fill="#E2304A" />
      <Path d="M18 25.8 L20.8 28.8 H15.2 Z" fill="#FF9AA9" />
      <Circle cx={10.8} cy={27.9} r={1.5} fill="#2F86F0" />
      <Circle cx={10.4} cy={27.4} r={0.5} fill="#FFFFFF" />
      <Circle cx={25.2} cy={27.9} r={1.5} fill="#2F86F0" />
      <Circle cx={24.8} cy={27.4} r={0.5} fill="#FFFFFF" />
      <Circle cx={4.4} cy={10.4} r={2.7} fill={use('ball')} />
      <Circle cx={18} cy={5} r={3.3} fill={use('ball')} />
      <Circle cx={31.6} cy={10.4} r={2.7} fill={use('ball')} />
    </GiftCanvas>
  );
}

const GEM = 'M18 1.8 L33.6 16.4 L18 34.4 L2.4 16.4 Z';
/**
 * Path, fill and opacity of each facet, in paint order. The first seven tile the outline of GEM;
 * the last two lie over facets already painted and brighten part of them. All are translucent, so
 * the tint shows through, by 14% at opacity 0.86. The const assertion keeps each row a tuple,
 * which gives opacity a number type when the row is unpacked.
 */
const GEM_FACETS = [
  ['M18 1.8 L2.4 16.4 L11 15 Z', '#BFD4FF', 0.62],
  ['M18 1.8 L11 15 L25 15 Z', '#F2F7FF', 0.86],
  ['M18 1.8 L25 15 L33.6 16.4 Z', '#8FB4FF', 0.55],
  ['M2.4 16.4 L11 15 L18 34.4 Z', '#7FA8FF', 0.5],
  ['M11 15 L18 15 L18 34.4 Z', '#8CF0FF', 0.62],
  ['M18 15 L25 15 L18 34.4 Z', '#3F8CFF', 0.5],
  ['M25 15 L33.6 16.4 L18 34.4 Z', '#050C5A', 0.5],
  ['M25 15 L33.6 16.4 L24.6 26.8 Z', '#5C7CFF', 0.6],
  ['M18 1.8 L14 9.4 L18 15 L22 9.4 Z', '#FFFFFF', 0.7],
] as const;

/**
 * The tinted stroke rounds the corners and reaches 0.85 beyond the outline, which still fits the
 * grid: the lowest point is at 34.4 + 0.85 = 35.25. White edge lines follow the facets, so they
 * cover the seams between them.
 */
export const DiamondGiftDrawing = ({ size, color }: TintedGiftProps) => (
  <GiftCanvas size={size} units={UNITS}>
    <Path d={GEM} fill={color} stroke={color} strokeWidth={1.7} strokeLinejoin="round" />
    {GEM_FACETS.map(([d, fill, opacity]) => (
      <Path key={d} d={d} fill={fill} fillOpacity={opacity} />
    ))}
    <Path
      {...ROUND_STROKE}
      d="M2.4 16.4 L11 15 H25 L33.6 16.4 M18 1.8 L11 15 L18 34.4 L25 15 Z"
      stroke="#FFFFFF"
      strokeWidth={0.7}
    />
    <Path d={glintPath(9.6, 10.8, 4.6)} fill="#FFFFFF" />
    <Path d={glintPath(29.4, 6.4, 3)} fill="#8FD0FF" />
  </GiftCanvas>
);
