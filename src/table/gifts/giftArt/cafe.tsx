/*
 * Draws a glass of tea and a cup of coffee as SVG pictures on the default canvas of 64 by 64
 * units, which `GiftCanvas` scales to `size` pixels. Each component first takes its paint ids,
 * then hands the gradients to the canvas as `paints` and refers to them from the shapes. The
 * shapes are painted in document order, so the sequence is the depth: shadow and steam, then the
 * saucer, the vessel with its drink, and the sweet in front. The outlines are constants, because
 * several layers reuse the same path. All coordinates are fixed numbers, so moving one part means
 * moving the parts that touch it.
 */
import { Circle, Ellipse, G, Path, Rect } from 'react-native-svg';
import { GiftCanvas, GoldPaint, LinearPaint, RadialPaint, Shadow, usePaintIds } from './blocks';

/**
 * Used for the steam and also for the white reflections on the glass and the cup. Without `fill:
 * 'none'` an open curve would be filled with black, the default of SVG. Width and opacity differ
 * from line to line, so each path sets its own width and opacity after the spread.
 */
const STEAM = { fill: 'none', stroke: '#FFFFFF', strokeLinecap: 'round' } as const;
/**
 * Only the gradient of the saucer, so it belongs in `paints`; the ellipses that use it draw the
 * saucer itself. The outer stops have no offset and get theirs from their position: index 0 of 3
 * gives 0% and index 2 gives 100%.
 */
const Saucer = ({ id }: { id: string }) => <LinearPaint id={id} stops={['#FFFFFF', '#F4F6FA 55%', '#C3CBDA']} />;

/**
 * Symmetrical about x = 31: the rim runs from 20 to 42 at y 16.5, the waist from 25.2 to 36.8, and
 * the foot ends at y 51. It is painted three times: as a pale body behind the tea, as a faint
 * sheen over it and as a thin outline.
 */
const GLASS =
  'M20 16.5 C20.4 24 25.6 27.6 25.2 33 C24.9 37.4 20.4 38.6 20.8 44 C21.2 48.8 25.6 51 31 51 C36.4 51 40.8 48.8 41.2 44 C41.6 38.6 37.1 37.4 36.8 33 C36.4 27.6 41.6 24 42 16.5 Z';
/**
 * Follows `GLASS` a little further in, 26.3 against 25.2 at the waist, so that a wall of glass
 * stays visible. Its flat top runs from 21.3 to 40.7 at y 21.6, exactly the width of the ellipse
 * with rx 9.7 that forms the surface. Change both together.
 */
const TEA =
  'M21.3 21.6 C22.7 26.2 26.6 28.6 26.3 33.2 C26 38 21.9 39.4 22.3 44 C22.6 47.8 26.4 49.6 31 49.6 C35.6 49.6 39.4 47.8 39.7 44 C40.1 39.4 36 38 35.7 33.2 C35.4 28.6 39.3 26.2 40.7 21.6 Z';

/** A glass of tea with its sugar. */
export function TeaGiftDrawing({ size }: { size: number }) {
  // A paint is found by name: the string given to `id` in `paints` and the one given to `use` on a
  // shape must be the same.
  const { id, use } = usePaintIds();
  // The glass is enlarged by 1.1 about (31, 51), the middle of its foot, so it grows upwards and
  // stays on the saucer: the rim moves from y 16.5 to 51 - 34.5 * 1.1 = 13.05. The middle wisp of
  // steam ends at y 1.2 and is 2.1 wide, which leaves 0.15 units to the upper edge of the canvas.
  return (
    <GiftCanvas
      size={size}
      paints={
        <>
          <GoldPaint id={id('gold')} />
          <Saucer id={id('saucer')} />
          <LinearPaint
            id={id('tea')}
            stops={['#5E0F06', '#B8280C 26%', '#E4561A 50%', '#A8220B 76%', '#4E0A05']}
            to={[1, 0]}
          />
          <RadialPaint id={id('light')} at={[0.5, 0.86]} r={0.42} stops={['#FFC24FF2', '#FF8A2A00']} />
          <LinearPaint id={id('glass')} stops={['#FFFFFFB0', '#FFFFFF30 40%', '#DCEBFF60']} to={[1, 0]} />
        </>
      }
    >
      <Shadow rx={23} cy={58.6} />
      <Path d="M20.4 9 C18.6 6.6 21.8 5.4 20.4 2.8" {...STEAM} strokeOpacity={0.55} strokeWidth={1.8} />
      <Path d="M31 8.8 C28.6 6 33.2 4.4 31 1.2" {...STEAM} strokeOpacity={0.8} strokeWidth={2.1} />
      <Path d="M41.6 9 C39.8 6.6 43 5.4 41.6 2.8" {...STEAM} strokeOpacity={0.55} strokeWidth={1.8} />

      <Ellipse cx={31} cy={53} rx={25} ry={6} fill="#9AA5BA" />
      <Ellipse cx={31} cy={51.8} rx={25} ry={6} fill={use('saucer')} />
      <Ellipse cx={31} cy={51.6} rx={22.4} ry={4.9} fill="none" stroke={use('gold')} strokeWidth={0.9} />
      <Ellipse cx={31} cy={51.4} rx={18.8} ry={3.9} fill="none" stroke="#D3263A" strokeWidth={1.5} />
      <Ellipse cx={31} cy={51} rx={11} ry={2.2} fill="#5A2A12" fillOpacity={0.3} />

      <G transform="translate(31 51) scale(1.1) translate(-31 -51)">
        <Path d={GLASS} fill="#F3F8FF" fillOpacity={0.72} />
        <Path d={TEA} fill={use('tea')} />
        <Path d={TEA} fill={use('light')} />
        <Ellipse cx={31} cy={21.6} rx={9.7} ry={2.1} fill="#FFC38A" />
        <Ellipse cx={31} cy={21.9} rx={8.3} ry={1.5} fill="#E4672A" />
        <Path d={GLASS} fill={use('glass')} fillOpacity={0.3} />
        <Path
          d="M23.2 19.6 C24 25 28.2 28 27.6 33.4 C27.2 37.6 23.6 39.6 24 43.6"
          {...STEAM}
          strokeWidth={1.7}
          strokeOpacity={0.92}
        />
        <Path d="M38.4 40.6 C39 43.4 38.2 45.6 36.4 47" {...STEAM} strokeWidth={1.2} strokeOpacity={0.65} />
        <Path d={GLASS} fill="none" stroke="#7A2A10" strokeOpacity={0.35} strokeWidth={0.6} />
        <Ellipse
          cx={31}
          cy={16.5}
          rx={11}
          ry={2.5}
          fill="#FFFFFF"
          fillOpacity={0.35}
          stroke={use('gold')}
          strokeWidth={1.5}
        />
      </G>
      <G transform="rotate(-16 51 50) translate(1.4 0)">
        <Path d="M46 46.6 L51.4 44.4 L56.6 46.6 L51.2 49 Z" fill="#FFFFFF" />
        <Path d="M46 46.6 L51.2 49 V55 L46 52.4 Z" fill="#E3E8F1" />
        <Path d="M56.6 46.6 L51.2 49 V55 L56.6 52.4 Z" fill="#BAC4D4" />
      </G>
    </GiftCanvas>
  );
}

/**
 * Symmetrical about x = 31. The open top runs from 15.6 to 46.4 at y 24, the same width as the rim
 * ellipse with rx 15.4 that closes it. The blue band and the gold line repeat points near these
 * sides, so a new shape needs new numbers there too.
 */
const CUP = 'M15.6 24 C15.8 34.6 19.6 44.4 25.4 47.6 H36.6 C42.4 44.4 46.2 34.6 46.4 24 Z';

/** A small cup of coffee with a cube of Turkish delight. */
export function CoffeeGiftDrawing({ size }: { size: number }) {
  // The tea drawing also has paints named `gold` and `saucer`; the prefix of this instance keeps
  // them apart on one screen.
  const { id, use } = usePaintIds();
  // The handle is one curve stroked three times, 4.6, 3.4 and 1.1 wide, which gives a grey edge of
  // 0.6 on both sides and a golden line in the middle. It comes before the cup, whose body hides
  // its two ends. The group puts the point (31, 49) at (31, 49.6) and enlarges by 1.14 around it,
  // so the rim lands at 49.6 - 25 * 1.14 = 21.1.
  return (
    <GiftCanvas
      size={size}
      paints={
        <>
          <GoldPaint id={id('gold')} />
          <Saucer id={id('saucer')} />
          <LinearPaint
            id={id('cup')}
            stops={['#D5DCE8', '#FFFFFF 26%', '#FFFFFF 52%', '#C9D2E1 84%', '#9FABBF']}
            to={[1, 0]}
          />
          <LinearPaint id={id('cobalt')} stops={['#14307E', '#3D6BE0 30%', '#2450C4 60%', '#122A70']} to={[1, 0]} />
          <RadialPaint id={id('foam')} at={[0.4, 0.4]} r={0.7} stops={['#C98B52', '#8A4F24 60%', '#5A2E12']} />
        </>
      }
    >
      <Shadow rx={24} cy={58.6} />
      <Path d="M21 13 C19.2 10.2 22.8 8.8 21.2 5.6" {...STEAM} strokeOpacity={0.55} strokeWidth={1.9} />
      <Path d="M31 12.4 C28.6 9 33.4 6.8 31.2 2.8" {...STEAM} strokeOpacity={0.8} strokeWidth={2.2} />
      <Path d="M41 13 C39.2 10.2 42.8 8.8 41.2 5.6" {...STEAM} strokeOpacity={0.55} strokeWidth={1.9} />

      <Ellipse cx={31} cy={52.4} rx={27} ry={6.4} fill="#9AA5BA" />
      <Ellipse cx={31} cy={51} rx={27} ry={6.4} fill={use('saucer')} />
      <Ellipse cx={31} cy={50.8} rx={24} ry={5.2} fill="none" stroke={use('gold')} strokeWidth={1.1} />
      <Ellipse cx={31} cy={49.8} rx={12.6} ry={2.8} fill="#22304F" fillOpacity={0.28} />

      <G transform="translate(31 49.6) scale(1.14) translate(-31 -49)">
        <Path
          d="M45 28 C54.4 25.4 56.4 37 42.6 39.8"
          fill="none"
          stroke="#AEB9CC"
          strokeWidth={4.6}
          strokeLinecap="round"
        />
        <Path
          d="M45 28 C54.4 25.4 56.4 37 42.6 39.8"
          fill="none"
          stroke="#FFFFFF"
          strokeWidth={3.4}
          strokeLinecap="round"
        />
        <Path
          d="M45 28 C54.4 25.4 56.4 37 42.6 39.8"
          fill="none"
          stroke="#E9A93A"
          strokeWidth={1.1}
          strokeLinecap="round"
        />

        <Path d="M24.6 46 H37.4 L38.6 49.6 Q31 51.4 23.4 49.6 Z" fill="#8E9BB3" />
        <Path d={CUP} fill={use('cup')} />
        <Path
          d="M16.5 31.4 C17 34.4 17.8 37.2 18.9 39.7 C26 41.9 36 41.9 43.1 39.7 C44.2 37.2 45 34.4 45.5 31.4 C36.4 34 25.6 34 16.5 31.4 Z"
          fill={use('cobalt')}
        />
        <Path
          d="M18 35.4 L21 38 L24 35.9 L27.4 38.7 L31 36.3 L34.6 38.7 L38 35.9 L41 38 L44 35.4"
          fill="none"
          stroke="#FFFFFF"
          strokeWidth={1.1}
          strokeLinejoin="round"
        />
        <Path d="M16.1 29.4 C25.4 32 36.6 32 45.9 29.4" fill="none" stroke="#E9A93A" strokeWidth={1} />
        <Path d="M19.8 28 C20.4 35.4 22.8 41.6 26 45" {...STEAM} strokeWidth={1.8} strokeOpacity={0.85} />
        <Ellipse cx={31} cy={24} rx={15.4} ry={4.4} fill="#FFFFFF" stroke={use('gold')} strokeWidth={0.9} />
        <Ellipse cx={31} cy={24.4} rx={13.2} ry={3.3} fill={use('foam')} />
        <Circle cx={26.4} cy={24} r={0.9} fill="#F3DDB8" />
        <Circle cx={31.6} cy={25.4} r={1.1} fill="#F3DDB8" />
        <Circle cx={36} cy={23.6} r={0.8} fill="#F3DDB8" />
      </G>
      <G transform="rotate(8 12 49) translate(-1.4 1)">
        <Path d="M5.4 45.6 L12 43 L18.4 45.6 L11.8 48.6 Z" fill="#FFD3E2" />
        <Path d="M5.4 45.6 L11.8 48.6 V55.4 L5.4 52.2 Z" fill="#F48DB4" />
        <Path d="M18.4 45.6 L11.8 48.6 V55.4 L18.4 52.2 Z" fill="#D45C8E" />
        <Rect x={8.4} y={45} width={1.2} height={0.9} fill="#FFFFFF" />
        <Rect x={12.2} y={46} width={1.3} height={0.9} fill="#FFFFFF" />
        <Rect x={13.4} y={44.4} width={1.1} height={0.8} fill="#FFFFFF" />
        <Rect x={7.6} y={49.8} width={1.1} height={1.1} fill="#FFFFFF" fillOpacity={0.8} />
        <Rect x={14.4} y={50.4} width={1.1} height={1.1} fill="#FFFFFF" fillOpacity={0.7} />
      </G>
    </GiftCanvas>
  );
}
