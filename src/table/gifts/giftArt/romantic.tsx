/*
 * Draws five romantic gifts in fixed colours, with only their size left to the caller. Each
 * component defines its gradients, and in one case a clip path, in the paints of GiftCanvas under
 * names from usePaintIds, then paints its parts from back to front, since SVG has no other notion
 * of depth. The drawings pass no units and rely on the canvas's default grid; their coordinates
 * are arranged around x = 32 and run a little past 60. Thickness and shadows are made by repeating
 * a shape a few units lower in a darker colour.
 */
import { Circle, ClipPath, Ellipse, G, Path, Rect } from 'react-native-svg';
import {
  GiftCanvas,
  GoldPaint,
  heartPath,
  LinearPaint,
  RadialPaint,
  ROUND_STROKE,
  Rose,
  Shadow,
  usePaintIds,
} from './blocks';

/**
 * Colour stops from the lit spot to the dark rim. A percentage fixes where a colour sits; the
 * first and the last stop carry none.
 */
const RED = ['#FF8B8F', '#E32B4C 38%', '#A40F33 78%', '#7C0826'];

/**
 * Used for the lid and for the clip path that trims the ribbon, so the ribbon follows the lid when
 * this changes.
 */
const BOX = heartPath(32, 31, 58);
/**
 * The same heart 4.4 units lower. Only the strip that sticks out below the lid stays visible,
 * which reads as the side of the box.
 */
const BOX_SIDE = heartPath(32, 35.4, 58);

/** A heart-shaped box of chocolates under a gold ribbon. */
export function ChocolateGiftDrawing({ size }: { size: number }) {
  // The names cover the clip path as well as the gradients: use('lid') is given to clipPath just
  // as use('gold') is given to fill.
  const { id, use } = usePaintIds();
  // Three hearts at y 35.4, 33.4 and 31, from dark to bright, build up the depth of the box. The
  // ribbon strips are drawn longer than the lid and trimmed by the clip path, with a dark copy
  // about 3 units lower as the shadow of the first strip. The bow stays outside the clipped group
  // so that nothing cuts it off. Its tails come first, then the loops and their dark insides, and
  // the round knot hides the point near 33.4, 28 where they all meet.
  return (
    <GiftCanvas
      size={size}
      paints={
        <>
          <GoldPaint id={id('gold')} />
          <RadialPaint id={id('red')} at={[0.32, 0.22]} r={0.85} stops={RED} />
          <ClipPath id={id('lid')}>
            <Path d={BOX} />
          </ClipPath>
        </>
      }
    >
      <Shadow rx={20} cy={60.6} />
      <Path d={BOX_SIDE} fill="#5E0620" />
      <Path d={heartPath(32, 33.4, 58)} fill="#8A0E30" />
      <Path d={BOX} fill={use('red')} stroke="#6B0722" strokeWidth={0.9} />
      <Path d={heartPath(32, 30.8, 48)} {...ROUND_STROKE} stroke="#FFB9C6" strokeWidth={1.1} strokeOpacity={0.85} />
      <G clipPath={use('lid')}>
        <Path d="M10 46 L54 14 L58 20.6 L14 52.6 Z" fill="#5E0620" fillOpacity={0.35} />
        <Path d="M8.6 43 L53 11 L57 17.4 L12.6 49.4 Z" fill={use('gold')} />
        <Path d="M9.6 44.4 L54 12.4" {...ROUND_STROKE} stroke="#FFF8D8" strokeWidth={0.9} />
        <Path d="M22 5 L29.6 3 L46 56 L39 58 Z" fill={use('gold')} />
        <Path d="M23.6 5 L40.4 57.6" {...ROUND_STROKE} stroke="#FFF8D8" strokeWidth={0.9} />
      </G>
      <Path
        d="M33 29 C30 35 27 37.6 22.4 39.6 L27 41.4 L28.2 46 C32 42 34.6 36.6 35.6 30 Z"
        fill={use('gold')}
        stroke="#8A4E0A"
        strokeWidth={0.5}
      />
      <Path
        d="M34 29 C36.6 34.6 40 37.4 45 38.8 L41 41.4 L40.8 46 C36.6 42.4 33.6 36.8 32.4 30 Z"
        fill={use('gold')}
        stroke="#8A4E0A"
        strokeWidth={0.5}
      />
      <Path
        d="M33.4 28 C27 16.6 14.6 18.4 17 26 C19 31.6 27.6 31.4 33.4 28 Z"
        fill={use('gold')}
        stroke="#8A4E0A"
        strokeWidth={0.6}
      />
      <Path
        d="M33.4 28 C38.4 16 51 16.4 49.6 24.2 C48.2 30.2 39.6 31.2 33.4 28 Z"
        fill={use('gold')}
        stroke="#8A4E0A"
        strokeWidth={0.6}
      />
      <Path
        d="M30 26.4 C26.6 22.4 21.6 21.8 20.8 24.8 C20.6 27.6 25.6 28.6 30 26.4 Z"
        fill="#9A5A0E"
        fillOpacity={0.75}
      />
      <Path
        d="M37 25.8 C39.6 21.6 45.2 20.2 46 23.2 C46.2 26.2 41.4 27.8 37 25.8 Z"
        fill="#9A5A0E"
        fillOpacity={0.75}
      />
      <Circle cx={33.6} cy={27.8} r={3.5} fill={use('gold')} stroke="#8A4E0A" strokeWidth={0.6} />
      <Path
        d="M11.6 25 C11 17.4 14.6 12.4 20.6 11.2"
        {...ROUND_STROKE}
        stroke="#FFFFFF"
        strokeOpacity={0.8}
        strokeWidth={2.2}
      />
    </GiftCanvas>
  );
}

/** A sealed love letter. */
export function LoveLetterGiftDrawing({ size }: { size: number }) {
  // The gradients for paper and flap are separate because the flap has to look lighter than the
  // sheet it lies on.
  const { id, use } = usePaintIds();
  // Everything on the envelope sits in one group turned by -5 degrees about 32, 38, so its
  // coordinates are those of an upright envelope. The ground shadow and the two floating hearts
  // stay outside and don't tilt with it. Each heart turns about its own centre, so the last two
  // numbers in rotate have to match the first two of heartPath. The flap ends at about y 42, and
  // the wax seal is painted afterwards to cover that tip. The seal's shadow is the same blob
  // written 0.6 lower and then moved by 0.6 and 1.4, so it ends up 0.6 right and 2 down; both
  // paths have to be edited together.
  return (
    <GiftCanvas
      size={size}
      paints={
        <>
          <LinearPaint id={id('paper')} to={[0.6, 1]} stops={['#FFFDF6', '#FBEBCB 60%', '#EBCF9C']} />
          <LinearPaint id={id('flap')} stops={['#FFFFFF', '#FFF1D3 70%', '#F3D8A4']} />
          <RadialPaint id={id('wax')} stops={['#FF7F86', '#D3263A 45%', '#8E0F24']} />
          <RadialPaint id={id('pink')} stops={['#FFD0DC', '#FF6E93 55%', '#E23A69']} />
        </>
      }
    >
      <Shadow rx={22} cy={57} />
      <G transform="rotate(-5 32 38)">
        <Rect x={5.4} y={21.6} width={53.2} height={34} rx={4} fill="#B98F4E" />
        <Rect x={5.4} y={20} width={53.2} height={34} rx={4} fill={use('paper')} stroke="#D9B679" strokeWidth={0.7} />
        <Path d="M7 52.6 L25.4 36.4 M57 52.6 L38.6 36.4" {...ROUND_STROKE} stroke="#C79F5E" strokeWidth={1.1} />
        <Path d="M6.6 22.4 L29 42.4 Q32 45 35 42.4 L57.4 22.4 Z" fill="#8A6328" fillOpacity={0.28} />
        <Path
          d="M6.2 21.4 Q7 20 9.4 20 H54.6 Q57 20 57.8 21.4 L35 40.8 Q32 43.2 29 40.8 Z"
          fill={use('flap')}
          stroke="#D2AC6A"
          strokeWidth={0.8}
          strokeLinejoin="round"
        />
        <Path d="M10 22 H40" {...ROUND_STROKE} stroke="#FFFFFF" strokeWidth={1.4} />
        <Path
          d="M32 30.2 C36 29 38 31.6 40 34 C42.4 36.6 41.6 39.6 40.4 42.4 C39 45.6 35.6 46 32.4 46.4 C28.6 46.8 25.6 45.4 24 42.2 C22.6 39.4 23 36 25.2 33.6 C27 31.6 29 30.6 32 30.2 Z"
          fill="#6F0A1C"
          fillOpacity={0.4}
          transform="translate(0.6 1.4)"
        />
        <Path
          d="M32 29.6 C36 28.4 38 31 40 33.4 C42.4 36 41.6 39 40.4 41.8 C39 45 35.6 45.4 32.4 45.8 C28.6 46.2 25.6 44.8 24 41.6 C22.6 38.8 23 35.4 25.2 33 C27 31 29 30 32 29.6 Z"
          fill={use('wax')}
        />
        <Circle cx={32.2} cy={37.8} r={6.3} fill="none" stroke="#8E0F24" strokeOpacity={0.7} strokeWidth={0.8} />
        <Path d={heartPath(32.2, 38.2, 8.6)} fill="#FFC9D2" />
        <Path
          d="M26.4 36 C26.8 33.6 28.4 32.2 30.4 31.8"
          {...ROUND_STROKE}
          stroke="#FFFFFF"
          strokeOpacity={0.75}
          strokeWidth={1.2}
        />
      </G>
      <Path d={heartPath(45, 12, 13)} fill={use('pink')} transform="rotate(14 45 12)" />
      <Path d={heartPath(24, 9, 9.4)} fill={use('pink')} transform="rotate(-14 24 9)" />
    </GiftCanvas>
  );
}

/**
 * Stops for the two leaves, running from the lit corner to the dark one.
 */
const LEAF = ['#8ADB8E', '#2F9A50 48%', '#11572E'];

/** Five roses in pink paper. */
export function BouquetGiftDrawing({ size }: { size: number }) {
  // All five roses share the rose gradient, and the front sheet of the wrapping has a gradient of
  // its own, while the sheet behind it is a flat, darker pink.
  const { id, use } = usePaintIds();
  // The dark back sheet is painted before the roses and the pale front sheet after them, so the
  // flowers seem to stand inside the wrapping. Among the roses the outer pair comes first, then
  // the upper pair, then the larger one in the middle, which therefore overlaps its neighbours.
  // The pairs mirror each other about x = 32, as in 16.8 + 47.2 = 64. A translucent layer darkens
  // only the right half of the front sheet to suggest a fold. The ribbon ends come before the
  // loops, and the gold knot covers the place where they join.
  return (
    <GiftCanvas
      size={size}
      paints={
        <>
          <GoldPaint id={id('gold')} />
          <RadialPaint id={id('rose')} at={[0.36, 0.28]} r={0.75} stops={['#FF8D9C', '#E3274F 45%', '#A80D36']} />
          <LinearPaint id={id('leaf')} to={[1, 1]} stops={LEAF} />
          <LinearPaint id={id('paper')} to={[1, 0.2]} stops={['#FFE3EC', '#FFB2C8 40%', '#EE7DA2 74%', '#C94F7C']} />
        </>
      }
    >
      <Ellipse cx={32} cy={61} rx={9} ry={1.9} fill="#000000" fillOpacity={0.22} />
      <Path d="M17 27 C8 27.6 4 21.4 3.4 15 C10.6 14.6 17.6 18.4 19.6 25.4 Z" fill={use('leaf')} />
      <Path d="M47 27 C56 27.6 60 21.4 60.6 15 C53.4 14.6 46.4 18.4 44.4 25.4 Z" fill={use('leaf')} />
      <Path
        d="M5.6 16.6 C10.6 18.6 14.4 21.6 17.6 25.6 M58.4 16.6 C53.4 18.6 49.6 21.6 46.4 25.6"
        {...ROUND_STROKE}
        stroke="#C6F2C4"
        strokeWidth={0.8}
      />
      <Path d="M8 27 L32 61 L56 27 C46 19.6 18 19.6 8 27 Z" fill="#B83E6C" />
      <Rose x={16.8} y={24.4} r={8.4} fill={use('rose')} />
      <Rose x={47.2} y={24.4} r={8.4} fill={use('rose')} />
      <Rose x={23.4} y={13.4} r={8} fill={use('rose')} />
      <Rose x={40.6} y={13.4} r={8} fill={use('rose')} />
      <Rose x={32} y={20.6} r={10.6} fill={use('rose')} />
      <Path
        d="M6.6 28.6 C16 37.6 25.4 32.6 32 37.4 C38.6 32.6 48 37.6 57.4 28.6 L35.4 59.6 Q32 62.8 28.6 59.6 Z"
        fill={use('paper')}
      />
      <Path d="M32 37.4 C38.6 32.6 48 37.6 57.4 28.6 L35.4 59.6 Q34 61 32 61 Z" fill="#B83E6C" fillOpacity={0.28} />
      <Path
        d="M8.4 30.8 C17 37.6 25.4 33.6 32 38.4 L30.4 58"
        {...ROUND_STROKE}
        stroke="#FFFFFF"
        strokeOpacity={0.9}
        strokeWidth={1.2}
      />
      <Path
        d="M31 48.6 C29 53 26.4 55.6 23 57.4 M33 48.6 C35 53 37.6 55.6 41 57.4"
        {...ROUND_STROKE}
        stroke="#D58E1F"
        strokeWidth={2.4}
      />
      <Path
        d="M32 47.6 C26 39.6 18.6 41.4 19.6 46.4 C20.6 50.6 27 50.8 32 47.6 Z"
        fill="#FFF6DF"
        stroke="#D9A548"
        strokeWidth={0.7}
      />
      <Path
        d="M32 47.6 C38 39.6 45.4 41.4 44.4 46.4 C43.4 50.6 37 50.8 32 47.6 Z"
        fill="#FFF6DF"
        stroke="#D9A548"
        strokeWidth={0.7}
      />
      <Circle cx={32} cy={47.4} r={2.9} fill={use('gold')} />
    </GiftCanvas>
  );
}

/** Three heart-shaped balloons on their strings. */
export function BalloonsGiftDrawing({ size }: { size: number }) {
  // Each balloon has its own gradient, while the gold is kept for the weight that holds the
  // strings.
  const { id, use } = usePaintIds();
  // Shared by the three strings, so that they keep the same colour and width. Only the path
  // differs between them.
  const string = { ...ROUND_STROKE, stroke: '#F6E3BC', strokeWidth: 1 };
  // The strings come first, so balloons and knots hide their upper ends and the gold circle at 32,
  // 57.6 hides the lower ends, which all stop at y 57.4. The side balloons are painted before the
  // red one, which overlaps them. They lean 12 degrees outwards about their own centres, but their
  // strings, knots and highlights are not part of that rotation and are placed by hand. Moving a
  // balloon therefore means moving those as well.
  return (
    <GiftCanvas
      size={size}
      paints={
        <>
          <GoldPaint id={id('gold')} />
          <RadialPaint id={id('red')} stops={['#FF9A9A', '#EE2C48 40%', '#A90A2B']} />
          <RadialPaint id={id('pink')} stops={['#FFE0EA', '#FF7FA6 44%', '#D93A72']} />
          <RadialPaint id={id('amber')} stops={['#FFF4C4', '#FBBF3F 46%', '#C77A10']} />
        </>
      }
    >
      <Path d="M14.6 38 C16 47 27 50 31.4 57.4" {...string} />
      <Path d="M49.4 38 C48 47 37 50 32.6 57.4" {...string} />
      <Path d="M32 39 C30.4 45 33.6 51 32 57.4" {...string} />
      <Path d="M12.6 39.8 L16.6 39.8 L14.6 36.6 Z" fill="#C42E63" />
      <Path d="M47.4 39.8 L51.4 39.8 L49.4 36.6 Z" fill="#B06C0D" />
      <Path d={heartPath(14.8, 26, 27)} fill={use('pink')} transform="rotate(-12 14.8 26)" />
      <Path d={heartPath(49.2, 26, 27)} fill={use('amber')} transform="rotate(12 49.2 26)" />
      <Path
        d="M5.8 24.4 C5.6 21 7.6 18.8 10.2 18.4"
        {...ROUND_STROKE}
        stroke="#FFFFFF"
        strokeWidth={1.8}
        strokeOpacity={0.9}
      />
      <Path
        d="M43.2 19.4 C44.6 17.8 46.6 17.6 48 18.4"
        {...ROUND_STROKE}
        stroke="#FFFFFF"
        strokeWidth={1.8}
        strokeOpacity={0.9}
      />
      <Path d="M29.4 41.8 L34.6 41.8 L32 37.6 Z" fill="#8E0822" />
      <Path d={heartPath(32, 20.8, 40)} fill={use('red')} />
      <Path
        d="M18.8 17.6 C18.4 11.6 21.6 8 26 7.6"
        {...ROUND_STROKE}
        stroke="#FFFFFF"
        strokeWidth={2.6}
        strokeOpacity={0.92}
      />
      <Circle cx={19} cy={21.4} r={1.2} fill="#FFFFFF" fillOpacity={0.9} />
      <Path
        d="M46 17.6 C45.4 23.4 40.6 28.6 35.6 33"
        {...ROUND_STROKE}
        stroke="#FFB3B3"
        strokeOpacity={0.55}
        strokeWidth={1.4}
      />
      <Path d="M27.4 60.6 L32 57.4 L36.6 60.6 L35 62.4 L32 59.6 L29 62.4 Z" fill={use('gold')} />
      <Circle cx={32} cy={57.6} r={2} fill={use('gold')} />
    </GiftCanvas>
  );
}

/** A flask of perfume with a cut stopper. */
export function PerfumeGiftDrawing({ size }: { size: number }) {
  // The glass and the liquid have separate gradients, because the liquid is painted over the flask
  // and has to stand out from it.
  const { id, use } = usePaintIds();
  // The gold collar, from y 17.4 to 23.4, overlaps the stopper above and the flask below by 0.6,
  // which closes the joints. The liquid is inset about 3.5 units from the flask, and the rim left
  // free reads as thick glass. The bright line on its surface repeats the two upper curves of the
  // liquid's path, so both need the same change when the level moves. The label's inner frame is
  // its outer one inset by 1.6 on each side. The long reflections come last, so that they run over
  // glass and liquid alike.
  return (
    <GiftCanvas
      size={size}
      paints={
        <>
          <GoldPaint id={id('gold')} />
          <LinearPaint id={id('glass')} to={[0.7, 1]} stops={['#FFE3F4', '#F49CCB 36%', '#C4509F 70%', '#7E2A78']} />
          <LinearPaint id={id('liquid')} stops={['#E067AE', '#A83590 50%', '#6A1F6C']} />
          <LinearPaint id={id('cap')} to={[1, 1]} stops={['#FFFFFF', '#D9C8FF 36%', '#9C7FE0 74%', '#6A4CB4']} />
        </>
      }
    >
      <Shadow rx={18} cy={59} />
      <Path d="M32 1.6 L42.6 7 L40.4 18 H23.6 L21.4 7 Z" fill={use('cap')} />
      <Path
        d="M32 1.6 L27.6 8 L21.4 7 M32 1.6 L36.4 8 L42.6 7 M27.6 8 H36.4 M27.6 8 L26.6 18 M36.4 8 L37.4 18"
        {...ROUND_STROKE}
        stroke="#FFFFFF"
        strokeWidth={0.8}
      />
      <Path d="M32 1.6 L27.6 8 H36.4 Z" fill="#FFFFFF" fillOpacity={0.6} />
      <Rect x={25} y={17.4} width={14} height={6} rx={1.2} fill={use('gold')} />
      <Path
        d="M25.6 19.4 H38.4 M25.6 21.4 H38.4"
        {...ROUND_STROKE}
        stroke="#9A5A0E"
        strokeOpacity={0.6}
        strokeWidth={0.6}
      />
      <Rect
        x={11}
        y={22.8}
        width={42}
        height={35.4}
        rx={9}
        fill={use('glass')}
        stroke="#7E2A78"
        strokeOpacity={0.6}
        strokeWidth={0.8}
      />
      <Path
        d="M14.6 36 C22 33.4 27 38.4 34 36.4 C40 34.6 45 34.6 49.4 36.6 V48.6 Q49.4 54.8 43.2 54.8 H20.8 Q14.6 54.8 14.6 48.6 Z"
        fill={use('liquid')}
      />
      <Path
        d="M14.6 36 C22 33.4 27 38.4 34 36.4 C40 34.6 45 34.6 49.4 36.6"
        {...ROUND_STROKE}
        stroke="#FFD6EE"
        strokeWidth={1}
      />
      <Rect x={22} y={34.6} width={20} height={14.6} rx={2.4} fill={use('gold')} stroke="#8A4E0A" strokeWidth={0.5} />
      <Rect
        x={23.6}
        y={36.2}
        width={16.8}
        height={11.4}
        rx={1.4}
        fill="none"
        stroke="#8A4E0A"
        strokeOpacity={0.5}
        strokeWidth={0.5}
      />
      <Path d={heartPath(32, 42, 8.6)} fill="#8E2470" />
      <Path
        d="M15.4 44 V32 Q15.4 27 20.6 26.6"
        {...ROUND_STROKE}
        stroke="#FFFFFF"
        strokeWidth={2.4}
        strokeOpacity={0.92}
      />
      <Path d="M48.8 31 V47" {...ROUND_STROKE} stroke="#FFFFFF" strokeWidth={1.2} strokeOpacity={0.5} />
      <Path d="M25 26.6 H39" {...ROUND_STROKE} stroke="#FFFFFF" strokeWidth={1.2} strokeOpacity={0.6} />
    </GiftCanvas>
  );
}
