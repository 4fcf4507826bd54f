/*
 * Draws the face and the back of a card as SVG in a space 100 units wide, scaled to the requested
 * width. A face is painted from the bottom up: ivory body, coloured panel or four quarters,
 * texture and light, the round medal, then the centre and corner signs. The back shares the body,
 * the sheen, the lettering and the colour dots. Paths for hatching, rays and stars are computed
 * once at module load, whereas gradients are defined per drawing under ids that begin with that
 * drawing's own prefix. CentreSign and CornerMark choose the picture by the card's kind.
 */
import { memo, type ReactElement, useId } from 'react';
import { StyleSheet } from 'react-native';
import Svg, {
  Circle,
  Defs,
  G,
  Path,
  type PathProps,
  RadialGradient,
  Rect,
  Stop,
  LinearGradient as SvgGradient,
  Text as SvgText,
  type TextProps,
} from 'react-native-svg';
import { ownPropertyOf } from '../../core/lookup';
import { CREAM, NAVY, RENK_ORDER, RENK_PALETTE } from './palette';
import type { RenkCardData } from './rules/cards';
import {
  CardSignOutline,
  PositionedRenkSign,
  PotCardCornerSign,
  PotCardMainSign,
  ReverseSign,
  SkipSign,
} from './signs';

/** Cards are drawn 100 wide and 144 high. Their visible thickness extends a little further down. */
const DRAWING_H = 149;
/** The coloured area inside the ivory border. */
const PANEL = { x: 5, y: 5, width: 90, height: 134, rx: 10 };

/**
 * The fields that decide how a face looks. They are passed as separate props, so memo compares
 * them by value and equal cards need no redraw when their card object is replaced.
 */
export type CardFaceFields = Pick<RenkCardData, 'kind' | 'color' | 'value'>;

const MAGENTA = { body: ['#F07CFF', '#C026D3', '#6B1585'], mid: 0.46, ring: ['#6A1580', '#3A0849'] } as const;
/**
 * Defaults for a card without a colour. The null `shape` leaves out the small shape under the
 * corner mark.
 */
const UNCOLORED = {
  body: ['#2A3F6B', NAVY, '#0B1326'],
  mid: 0.5,
  ring: [NAVY, '#0B1326'],
  ink: NAVY,
  shade: 'rgba(0,0,0,0.55)',
  shape: null,
} as const;

interface RenkCardFaceDrawingProps extends CardFaceFields {
  width: number;
  /**
   * Adds the second corner mark, upside down at the lower right.
   */
  full: boolean;
  /**
   * Leaves out the hatching and the pot card's stars.
   */
  lite: boolean;
}

export const RenkCardFaceDrawing = memo(function RenkCardFaceDrawing({
  kind,
  color,
  value,
  width,
  full,
  lite,
}: RenkCardFaceDrawingProps) {
  // useId may return punctuation such as colons, which can break a `url(#...)` reference, so
  // everything but word characters is removed. The prefix keeps cards on the same page from
  // picking up each other's gradients.
  const id = useId().replace(/\W/g, '');
  // The palette entry overrides the defaults key by key. Spreading a missing colour adds nothing,
  // so the defaults stay.
  const inks = { ...UNCOLORED, ...(color && ownPropertyOf(RENK_PALETTE, color)) };
  const isPot = kind === 'canak';
  const isWild = kind === 'wild' || kind === 'wild4';
  // The pot card takes its panel and ring from MAGENTA, but its `ink` and `shade` still come from
  // `inks`.
  const { body, mid, ring } = isPot ? MAGENTA : inks;
  // `value` is read for number cards alone, so the fallback 0 has no effect on other kinds.
  const sign = { kind, value: value ?? 0, ink: inks.ink, shade: inks.shade, id };
  const corner = (
    <>
      <CornerMark {...sign} />
      {inks.shape ? <CornerShape shape={inks.shape} shade={inks.shade} /> : null}
    </>
  );
  // Later shapes cover earlier ones, so the order matters: the disc, for example, must follow the
  // rays to hide their inner part. The second corner turns around (50, 72), the middle of the
  // 144-high card and not of the 149-high drawing. That moves a mark at (22, 27.8) to (78, 116.2).
  return (
    <Svg width={width} height={(width * DRAWING_H) / 100} viewBox={`0 0 100 ${DRAWING_H}`} style={styles.drawing}>
      <Defs>
        <StockShade id={`${id}stock`} />
        <SvgGradient id={`${id}panel`} gradientUnits="userSpaceOnUse" x1={34.7} y1={9} x2={65.3} y2={135}>
          <Stop offset={0} stopColor={body[0]} />
          <Stop offset={mid} stopColor={body[1]} />
          <Stop offset={1} stopColor={body[2]} />
        </SvgGradient>
        <Sheen id={`${id}sheen`} opacity={isWild ? 0.32 : 0.42} />
        <SvgGradient id={`${id}foot`} gradientUnits="userSpaceOnUse" x1={0} y1={109} x2={0} y2={139}>
          <Stop offset={0} stopColor="#000000" stopOpacity={0} />
          <Stop offset={1} stopColor="#000000" stopOpacity={0.2} />
        </SvgGradient>
        <RadialGradient id={`${id}ring`} cx="50%" cy="50%" r="50%">
          <Stop offset={0} stopColor={ring[0]} />
          <Stop offset={1} stopColor={ring[1]} />
        </RadialGradient>
        <RadialGradient id={`${id}disc`} cx="36%" cy="28%" r="96%">
          <Stop offset={0} stopColor="#FFFFFF" />
          <Stop offset={0.46} stopColor="#FBF4E4" />
          <Stop offset={1} stopColor="#E9DBBE" />
        </RadialGradient>
      </Defs>
      <CardBody shade={`${id}stock`} />
      {isWild ? <Quadrants id={id} /> : <Rect {...PANEL} fill={`url(#${id}panel)`} />}
      {isPot ? <PotGlow id={id} /> : null}
      {lite ? null : <Path d={HATCH} stroke="#FFFFFF" strokeOpacity={isWild ? 0.05 : 0.07} strokeWidth={2} />}
      <Rect {...PANEL} fill={`url(#${id}sheen)`} />
      <Rect {...PANEL} fill={`url(#${id}foot)`} />
      <Rect
        x={9}
        y={9}
        width={82}
        height={126}
        rx={7}
        fill="none"
        stroke={isPot ? '#FFE08A' : CREAM}
        strokeOpacity={isPot ? 0.55 : 0.3}
      />
      {isPot && !lite ? <Path d={STARS} fill="#FFE08A" /> : null}
      {isPot ? <Circle cx={50} cy={72} r={36} fill="#FFD666" fillOpacity={0.2} /> : null}
      <Circle cx={50} cy={75} r={32} fill="#000000" fillOpacity={0.22} />
      <Circle cx={50} cy={72} r={31} fill={`url(#${id}ring)`} />
      <Path d={RAYS} fill={isPot ? '#F5C542' : '#FFF4DF'} />
      <Circle
        cx={50}
        cy={72}
        r={isPot ? 24 : 24.25}
        fill={`url(#${id}disc)`}
        stroke={isPot ? '#E8B932' : '#E2BE62'}
        strokeWidth={isPot ? 2 : 1.5}
      />
      <CentreSign {...sign} />
      {corner}
      {full ? <G transform="rotate(180 50 72)">{corner}</G> : null}
    </Svg>
  );
});

/**
 * Yields just a gradient definition, so it belongs inside Defs, and its `id` must equal the
 * `shade` given to CardBody.
 */
const StockShade = ({ id }: { id: string }) => (
  <SvgGradient id={id} x1="0" y1="0" x2="0" y2="1">
    <Stop offset={0} stopColor="#FFFDF7" />
    <Stop offset={0.62} stopColor="#F7EFDD" />
    <Stop offset={1} stopColor="#E6D5B3" />
  </SvgGradient>
);

/** The ivory card itself, with its thickness visible along the lower edge. */
const CardBody = ({ shade }: { shade: string }) => (
  <>
    <Rect y={5} width={100} height={144} rx={14} fill="#A3845A" />
    <Rect y={3} width={100} height={144} rx={14} fill="#CDB186" />
    <Rect width={100} height={144} rx={14} fill={`url(#${shade})`} />
  </>
);

/**
 * Light from above. It fills the panel with an elliptical gradient, because an ellipse drawn on top would have to be
 * clipped to the panel.
 */
const Sheen = ({ id, opacity }: { id: string; opacity: number }) => (
  <RadialGradient
    id={id}
    gradientUnits="userSpaceOnUse"
    cx={0}
    cy={0}
    r={1}
    gradientTransform="translate(41 3) scale(70 55)"
  >
    <Stop offset={0} stopColor="#FFFFFF" stopOpacity={opacity} />
    <Stop offset={1} stopColor="#FFFFFF" stopOpacity={0} />
  </RadialGradient>
);

/** The panel's quarters, clockwise from the top right. */
const QUARTERS = [
  'M50 5H85A10 10 0 0 1 95 15V72H50Z',
  'M50 72H95V129A10 10 0 0 1 85 139H50Z',
  'M50 72V139H15A10 10 0 0 1 5 129V72Z',
  'M50 72H5V15A10 10 0 0 1 15 5H50Z',
];

/**
 * RENK_ORDER and QUARTERS are matched by index, so a fifth colour would have no path. The radius
 * 80.7 is the distance from the centre to a corner of the panel's box, √(45² + 67²), so the
 * darkening peaks at the corners.
 */
const Quadrants = ({ id }: { id: string }) => (
  <>
    <Defs>
      <RadialGradient id={`${id}dark`} gradientUnits="userSpaceOnUse" cx={50} cy={72} r={80.7}>
        <Stop offset={0} stopColor="#0A1020" stopOpacity={0} />
        <Stop offset={0.4} stopColor="#0A1020" stopOpacity={0.12} />
        <Stop offset={1} stopColor="#0A1020" stopOpacity={0.55} />
      </RadialGradient>
    </Defs>
    {RENK_ORDER.map((color, i) => (
      <Path key={color} d={QUARTERS[i]} fill={RENK_PALETTE[color].dot} />
    ))}
    <Rect {...PANEL} fill={`url(#${id}dark)`} />
    <Path d="M50 5V139M5 72H95" stroke={CREAM} strokeOpacity={0.3} strokeWidth={2} />
  </>
);

/**
 * The scaled unit circle makes an elliptical glow. It has faded out at 0.55 of the radius, which
 * is 33 units sideways and 44 up and down, so it reaches just past the medal's radius of 31.
 */
const PotGlow = ({ id }: { id: string }) => (
  <>
    <Defs>
      <RadialGradient
        id={`${id}gold`}
        gradientUnits="userSpaceOnUse"
        cx={0}
        cy={0}
        r={1}
        gradientTransform="translate(50 72) scale(60 80)"
      >
        <Stop offset={0} stopColor="#FFD666" stopOpacity={0.3} />
        <Stop offset={0.55} stopColor="#FFD666" stopOpacity={0} />
      </RadialGradient>
    </Defs>
    <Rect {...PANEL} fill={`url(#${id}gold)`} />
  </>
);

/**
 * Converting back to a number drops trailing zeros, which keeps the path strings short: 50.00
 * becomes 50.
 */
const round = (value: number, digits: number) => Number(value.toFixed(digits));

/** Returns the path of diagonals across the panel, `step` apart horizontally and clipped to its edges. */
function diagonals(count: number, step: number, rising: boolean): string {
  // Lines run at 45 degrees, so each spans as much width as the panel has height. `from` is the x
  // at which a rising line leaves the bottom edge, or a falling one the top edge. For the
  // hatching, n = 11 gives -134 + 140.03 = 6.03, and the line runs from (6, 139) to (95, 50),
  // where the right edge cuts it off.
  const { x: left, y: top, width, height } = PANEL;
  const lines = Array.from({ length: count }, (_, n) => {
    const from = -height + step * n;
    const start = Math.max(left, from);
    const end = Math.min(left + width, from + height);
    // Lines wholly outside the panel add nothing. In the hatching these are the first, which ends
    // at x = 0, and the last, which would start at 95.14.
    if (start >= end) return '';
    const yAt = (x: number) => round(rising ? top + height - (x - from) : top + (x - from), 1);
    return `M${round(start, 1)} ${yAt(start)}L${round(end, 1)} ${yAt(end)}`;
  });
  return lines.join('');
}

/**
 * `count` must be large enough for the last lines to reach the right edge. At 45 degrees the true
 * gap is the step divided by √2, about 9 here and 7 in the lattice.
 */
const HATCH = diagonals(19, 12.73, true);
const LATTICE = diagonals(24, 9.9, true) + diagonals(24, 9.9, false);

/** Eight sectors of 12 degrees around the card's centre. */
const RAYS = Array.from({ length: 8 }, (_, n) => {
  // Angles run clockwise from the top: 0 degrees gives (50, 41) and 90 gives (81, 72).
  const pointAt = (degrees: number) => {
    const turn = (degrees * Math.PI) / 180;
    return `${round(50 + 31 * Math.sin(turn), 2)} ${round(72 - 31 * Math.cos(turn), 2)}`;
  };
  // Each ray goes from the centre to 6 degrees before its direction, along the rim to 6 degrees
  // after it, and back. The radius 31 equals that of the ring, so the rays end at its edge.
  return `M50 72L${pointAt(45 * n - 6)}A31 31 0 0 1 ${pointAt(45 * n + 6)}Z`;
}).join('');

const STARS = [
  [73, 21, 0.9],
  [15, 111, 0.8],
  [84, 63, 0.6],
]
  .map(([x, y, scale]) => {
    // Maps a star drawn in a 10 by 10 box to its place, with x and y as the box's top left corner.
    // For the first star, (5, 0) becomes (77.5, 21).
    const point = (px: number, py: number) => `${round(x + px * scale, 2)} ${round(y + py * scale, 2)}`;
    return (
      `M${point(5, 0)}Q${point(5.4, 4.6)} ${point(10, 5)}Q${point(5.4, 5.4)} ${point(5, 10)}` +
      `Q${point(4.6, 5.4)} ${point(0, 5)}Q${point(4.6, 4.6)} ${point(5, 0)}Z`
    );
  })
  .join('');

/**
 * Shared by the centre and corner signs, which each read a part of it: `ink` colours the centre,
 * `shade` outlines the corner, and `id` is needed for the gradients of the wild tiles.
 */
interface SignProps {
  kind: RenkCardData['kind'];
  value: number;
  ink: string;
  shade: string;
  id: string;
}

/** Excludes undefined, so that the compiler demands a drawing for each new kind of card. */
type SignElement = ReactElement | ReactElement[];

interface LetteringProps extends TextProps {
  size: number;
  spacing: number;
  text: string;
}

/**
 * `x` is the middle of the text and `y` its baseline. The remaining props are spread last, so a
 * caller can override the defaults and supplies its own fill or stroke.
 */
const Lettering = ({ size, spacing, text, ...more }: LetteringProps) => (
  <SvgText
    fontSize={size}
    fontFamily="sans-serif"
    fontWeight="900"
    letterSpacing={spacing}
    textAnchor="middle"
    {...more}
  >
    {text}
  </SvgText>
);

function CentreSign({ kind, value, ink, id }: SignProps): SignElement {
  switch (kind) {
    case 'num':
      return (
        <>
          <Lettering x={50} y={77.75} size={30} fill={ink} spacing={-1} text={String(value)} />
          <Circle cx={50} cy={87} r={3} fill={ink} />
        </>
      );
    case 'plus2':
      return (
        <>
          <Lettering x={50} y={76} size={25} fill={ink} spacing={-1} text="+2" />
          <Circle cx={50} cy={86} r={3} fill={ink} />
        </>
      );
    // Uses NAVY instead of `ink`, so the sign looks the same even if the card carries a colour.
    case 'wild4':
      return (
        <>
          <Lettering x={50} y={75.7} size={24} fill={NAVY} spacing={-1} text="+4" />
          <ColorDots x={39.5} step={7} y={86} />
        </>
      );
    // For this and the other positioned centre signs, x and y are 50 and 72 minus half the size:
    // 50 - 16 = 34 and 72 - 16 = 56. Adjust them whenever the size changes.
    case 'skip':
      return (
        <PositionedRenkSign x={34} y={56} size={32}>
          <SkipSign color={ink} thin />
        </PositionedRenkSign>
      );
    case 'rev':
      return (
        <PositionedRenkSign x={35} y={57} size={30}>
          <ReverseSign color={ink} />
        </PositionedRenkSign>
      );
    case 'canak':
      return (
        <PositionedRenkSign x={33} y={55} size={34}>
          <PotCardMainSign />
        </PositionedRenkSign>
      );
    case 'wild':
      return <ColorTiles id={id} />;
  }
}

/**
 * With four colours, x = 39.5 and a step of 7 put the dots at 39.5, 46.5, 53.5 and 60.5, evenly
 * around 50.
 */
const ColorDots = ({ x, step, y }: { x: number; step: number; y: number }) =>
  RENK_ORDER.map((color, i) => <Circle key={color} cx={x + step * i} cy={y} r={2.5} fill={RENK_PALETTE[color].dot} />);

/** Four raised tiles, two by two. */
const ColorTiles = ({ id }: { id: string }) =>
  RENK_ORDER.map((color, i) => {
    // Colours fill the tiles row by row from the top left, unlike the clockwise quarters behind
    // them. The block spans 36.5 to 63.5 and 55.5 to 88.5, centred on (50, 72). The gradient id
    // ends in the colour's key, which must therefore differ from suffixes such as `dark` or
    // `ring`.
    const { body, edge } = RENK_PALETTE[color];
    const tile = { x: i % 2 === 0 ? 36.5 : 51.5, width: 12, height: 15, rx: 3 };
    const y = i < 2 ? 55.5 : 73.5;
    return (
      <G key={color}>
        <Defs>
          <SvgGradient id={id + color} x1="0" y1="0" x2="0" y2="1">
            <Stop offset={0} stopColor={body[0]} />
            <Stop offset={1} stopColor={body[1]} />
          </SvgGradient>
        </Defs>
        <Rect {...tile} y={y + 1.5} fill={edge} />
        <Rect {...tile} y={y} fill={`url(#${id}${color})`} />
      </G>
    );
  });

/**
 * Its horizontal middle, 13 + 9 = 22, is the x at which the corner texts and shapes are placed
 * too.
 */
const CORNER_SIGN = { x: 13, y: 12, size: 18 };

function CornerMark({ kind, value, shade }: SignProps): SignElement {
  switch (kind) {
    case 'num':
      return <CornerText y={27.8} size={20} shade={shade} text={String(value)} />;
    case 'plus2':
      return <CornerText y={26.8} size={17} shade={shade} text="+2" />;
    case 'wild4':
      return <CornerText y={26.8} size={17} shade={shade} text="+4" />;
    // The outline lies under the cream sign. Its width is tied to the sign's size, (24 / 18) * 1.2
    // = 1.6, so a smaller sign gets a wider stroke.
    case 'skip':
    case 'rev':
      return (
        <PositionedRenkSign {...CORNER_SIGN}>
          <CardSignOutline of={kind} color={shade} width={(24 / CORNER_SIGN.size) * RIM_WIDTH} />
          {kind === 'skip' ? <SkipSign color={CREAM} /> : <ReverseSign color={CREAM} />}
        </PositionedRenkSign>
      );
    case 'canak':
      return (
        <PositionedRenkSign {...CORNER_SIGN}>
          <PotCardCornerSign />
        </PositionedRenkSign>
      );
    case 'wild':
      return RENK_ORDER.map((color, i) => (
        <Rect
          key={color}
          x={i % 2 === 0 ? 13 : 22}
          y={i < 2 ? 13 : 23}
          width={7}
          height={8}
          rx={2}
          fill={RENK_PALETTE[color].dot}
          stroke={CREAM}
          strokeOpacity={0.85}
        />
      ));
  }
}

/** Width of the dark outline that makes cream corner marks readable on yellow. */
const RIM_WIDTH = 1.2;
/**
 * A stroke is centred on the edge and the cream fill painted afterwards hides its inner half, so
 * the width is doubled to leave RIM_WIDTH visible. Dividing by `scale` cancels the shrinking of a
 * transformed path: 2.4 / 0.14 is about 17.1 in the shape's own units.
 */
const rimStyle = (shade: string, scale = 1) =>
  ({ fill: 'none', stroke: shade, strokeWidth: (2 * RIM_WIDTH) / scale, strokeLinejoin: 'round' }) as const;

/**
 * Both texts need the same position, size and spacing, and the outline must come first, or it
 * would cover the cream letters.
 */
const CornerText = ({ y, size, shade, text }: { y: number; size: number; shade: string; text: string }) => (
  <>
    <Lettering x={22} y={y} size={size} {...rimStyle(shade)} spacing={-0.5} text={text} />
    <Lettering x={22} y={y} size={size} fill={CREAM} spacing={-0.5} text={text} />
  </>
);

const SHAPE_SCALE = 0.14;
/**
 * A matrix that shrinks the shape and puts its own origin at (22, 39.8), below the corner mark.
 * SHAPE_SCALE must also go to rimStyle, or the rim would be far too thin.
 */
const shapePosition: PathProps = { transform: [SHAPE_SCALE, 0, 0, SHAPE_SCALE, 22, 39.8] };

const CornerShape = ({ shape, shade }: { shape: string; shade: string }) => (
  <>
    <Path d={shape} {...shapePosition} {...rimStyle(shade, SHAPE_SCALE)} />
    <Path d={shape} {...shapePosition} fill={CREAM} fillRule="evenodd" />
  </>
);

/**
 * Takes no card data, so nothing about a hidden card reaches this drawing. `lite` leaves out the
 * lattice.
 */
export const RenkCardBackDrawing = memo(function RenkCardBackDrawing({
  width,
  lite,
}: {
  width: number;
  lite: boolean;
}) {
  const id = useId().replace(/\W/g, '');
  return (
    <Svg width={width} height={(width * DRAWING_H) / 100} viewBox={`0 0 100 ${DRAWING_H}`} style={styles.drawing}>
      <Defs>
        <StockShade id={`${id}stock`} />
        <SvgGradient id={`${id}panel`} gradientUnits="userSpaceOnUse" x1={38.3} y1={7.7} x2={61.7} y2={136.3}>
          <Stop offset={0} stopColor="#2A4170" />
          <Stop offset={0.46} stopColor={NAVY} />
          <Stop offset={1} stopColor="#0D162B" />
        </SvgGradient>
        <RadialGradient id={`${id}glow`} cx="50%" cy="40%" r="62%">
          <Stop offset={0} stopColor="#C026D3" stopOpacity={0.42} />
          <Stop offset={1} stopColor="#C026D3" stopOpacity={0} />
        </RadialGradient>
        <Sheen id={`${id}sheen`} opacity={0.22} />
      </Defs>
      <CardBody shade={`${id}stock`} />
      <Rect {...PANEL} fill={`url(#${id}panel)`} />
      <Rect {...PANEL} fill={`url(#${id}glow)`} />
      {lite ? null : <Path d={LATTICE} stroke="#FFFFFF" strokeOpacity={0.04} />}
      <Rect {...PANEL} fill={`url(#${id}sheen)`} />
      <Rect x={10} y={10} width={80} height={124} rx={6} {...GOLD_FRAME} strokeOpacity={0.62} strokeWidth={1.5} />
      <Rect x={13} y={13} width={74} height={118} rx={4} {...GOLD_FRAME} strokeOpacity={0.22} />
      <Lettering x={50} y={105.3} size={9.5} fill="#F5C542" spacing={1.8} text="RENK ATAK" />
      <ColorDots x={37.5} step={8} y={115.5} />
    </Svg>
  );
});

/**
 * Common to both frames on the back, which differ in opacity: 0.62 for the outer and 0.22 for the
 * inner one.
 */
const GOLD_FRAME = { fill: 'none', stroke: '#F5C542' };

/**
 * Out of the layout flow, so the parent doesn't grow with the drawing and has to reserve the space
 * itself: 1.49 times the width in height, thickness included.
 */
const styles = StyleSheet.create({ drawing: { position: 'absolute', left: 0, top: 0 } });
