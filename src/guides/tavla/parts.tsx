/*
 * Supplies the shared pieces of the backgammon scenes: background, boards, checkers, dice, tags
 * and keyframes. Board shapes are SVG fragments that receive a `paint` function, so the component
 * that owns the `Svg` calls useWoodFills, puts `defs` inside it and passes `paint` down. Animated
 * parts hand their keyframes to A with the loop length LOOP_MS. The keyframe builders take
 * percentages of a loop, so a scene lines up its layers by choosing matching numbers. Full-stage
 * drawings use a canvas of 358 by 330, and their coordinates can be compared directly.
 */
import { useId } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import Svg, {
  Circle,
  Defs,
  G,
  Path,
  RadialGradient,
  Rect,
  Stop,
  LinearGradient as SvgGradient,
} from 'react-native-svg';
import { DecorativeText } from '../../ui/FixedSizeText';
import { LineIcon } from '../../ui/LineIcon';
import { type Keyframes, keyframes, keyframesFromRows } from '../frame/keyframes';
import { A } from '../frame/Layer';
import { Face } from '../kit/Face';
import { at, bg, center, circle, fill, getHeavyTextStyle, rowStyle } from '../kit/sceneStyles';

/**
 * Length of one loop in milliseconds. Keyframes are percentages of it, so 20% falls at 640 ms, and
 * a new value here slows or speeds all layers that use it together.
 */
export const LOOP_MS = 3200;
export const YELLOW = '#FCD34D';
export const GREEN_GRAD = 'linear-gradient(90deg, #34D399 0%, #059669 100%)';
export const CORAL_GRAD = 'linear-gradient(135deg, #E85D4C 0%, #F2874A 100%)';

// ---- Background of all steps

const GROUND = [
  'radial-gradient(80% 80% at 50% 45%, rgba(20, 8, 0, 0) 60%, rgba(20, 8, 0, 0.35) 100%)',
  'radial-gradient(70% 55% at 50% 0%, rgba(245, 158, 11, 0.45) 0%, rgba(245, 158, 11, 0) 100%)',
  'linear-gradient(180deg, #8B5A2B 0%, #5C3A1A 100%)',
].join(', ');
/**
 * Forty upright strips, 2 wide and 9 apart, joined into one path so that the grain is a single
 * element. The last one ends at 353, inside the width of 358.
 */
const GRAIN = Array.from({ length: 40 }, (_, k) => `M${9 * k} 0h2v330h-2Z`).join('');

export const TavlaStage = () => (
  <View style={[fill, bg(GROUND)]}>
    <Svg width={358} height={330}>
      <Path d={GRAIN} fill="#FFECCD" fillOpacity={0.035} />
    </Svg>
  </View>
);

// ---- Wood and checkers

const FILLS = {
  frame: ['v', '#5E381B', '#2F1A0B'],
  amberTop: ['v', '#DE9148', '#A84E10'],
  amberLow: ['v', '#A84E10', '#DE9148'],
  navyTop: ['v', '#5A75A3', '#2B3F68'],
  navyLow: ['v', '#2B3F68', '#5A75A3'],
  slab: ['v', '#FFFFFF', '#E2D2AE'],
  bar: ['h', '#26150A', '#4E2E16', '#26150A'],
  field: ['r', '#F1DFBD', '#E8D2A8', '#D6BA88'],
  ivory: ['stone', '#FFFFFF', '#F3E9D4', '#D2BD93'],
  navy: ['stone', '#546E9E', '#22365E', '#0E1830'],
} as const;
/**
 * The `as const` above keeps the keys and the direction letters as literal types, so a misspelt
 * fill name fails to compile.
 */
export type GradientFillName = keyof typeof FILLS;
export type GetGradientFill = (name: GradientFillName) => string;

/**
 * Start and end points of the straight gradients: `v` runs from top to bottom, `h` from left to
 * right.
 */
const AXES = { v: { x1: '0', y1: '0', x2: '0', y2: '1' }, h: { x1: '0', y1: '0', x2: '1', y2: '0' } };
/**
 * Position of the middle stop when a fill has three colours. The `v` fills have two, so their
 * entry is not used as a position; it is there so that the lookup accepts each direction.
 */
const MIDDLES = { h: 0.5, r: 0.6, stone: 0.55, v: 1 };

/**
 * Returns the gradients for one `Svg`, and a function that returns the `fill` for each of them. Ids have to be unique
 * on a whole web page, so each `Svg` has gradients with ids of their own.
 */
export function useWoodFills(used: readonly GradientFillName[]) {
  // React's ids can contain punctuation that would break a `url(#...)` reference, so everything
  // except letters, digits and underscores is removed.
  const id = useId().replace(/\W/g, '');
  const defs = (
    <Defs>
      {used.map((name) => {
        // The first element selects the kind of gradient, the others are its colours. With three
        // colours the stops fall at 0, the middle value and 1, so `field` gets 0, 0.6 and 1. With
        // two they fall at 0 and 1. A fourth colour would share position 1 with the third.
        const [direction, ...colors] = FILLS[name];
        const stops = colors.map((color, i) => (
          <Stop key={i} offset={i === 1 && colors.length > 2 ? MIDDLES[direction] : i && 1} stopColor={color} />
        ));
        // This check also narrows the type, since AXES has no entry for the radial kinds.
        if (direction === 'v' || direction === 'h') {
          return (
            <SvgGradient key={name} id={id + name} {...AXES[direction]}>
              {stops}
            </SvgGradient>
          );
        }
        // The board field is lit near its centre. Checkers are lit from the upper left, which
        // makes them look rounded.
        const light = direction === 'r' ? { cx: '50%', cy: '45%', r: '78%' } : { cx: '38%', cy: '32%', r: '75%' };
        return (
          <RadialGradient key={name} id={id + name} {...light}>
            {stops}
          </RadialGradient>
        );
      })}
    </Defs>
  );
  // Does not check the name. One that was left out of `used` yields a reference to a gradient that
  // is not in this `Svg`. The result must also be used inside the `Svg` that holds `defs`.
  const paint: GetGradientFill = (name) => `url(#${id}${name})`;
  return { defs, paint };
}

/**
 * Enough for a board with checkers of both colours. Slabs need 'slab' added.
 */
export const BOARD_FILL_NAMES: GradientFillName[] = [
  'frame',
  'field',
  'bar',
  'amberTop',
  'amberLow',
  'navyTop',
  'navyLow',
  'ivory',
  'navy',
];

interface StonesProps {
  /**
   * Centres must differ, because they become the React keys.
   */
  list: readonly (readonly [cx: number, cy: number])[];
  r: number;
  navy?: boolean;
  /**
   * Has to come from a useWoodFills call that included 'navy' or 'ivory', whichever is drawn.
   */
  paint: GetGradientFill;
}

export const Stones = ({ list, r, navy = false, paint }: StonesProps) => {
  // Thinner strokes for small checkers, so the outline and the navy ring do not crowd the disc.
  const isLarge = r > 12;
  const ring = navy
    ? { stroke: '#E85D4C', strokeWidth: isLarge ? 1.8 : 1.2 }
    : { stroke: '#A8803E', strokeOpacity: 0.55, strokeWidth: 1.4 };
  // Draws all discs first and all inner rings second, so a ring is never hidden by a neighbouring
  // disc.
  return (
    <>
      {list.map(([cx, cy]) => (
        <Circle
          key={`${cx} ${cy}`}
          cx={cx}
          cy={cy}
          r={r}
          fill={paint(navy ? 'navy' : 'ivory')}
          stroke={navy ? '#0A1222' : '#A88C5A'}
          strokeWidth={isLarge ? 1 : 0.8}
        />
      ))}
      {list.map(([cx, cy]) => (
        <Circle key={`${cx} ${cy}`} cx={cx} cy={cy} r={0.63 * r} fill="none" {...ring} />
      ))}
    </>
  );
};

/** A single checker that can be animated. */
export function Stone({ size, navy = false }: { size: number; navy?: boolean }) {
  // Requests a single gradient, since each animated checker has an `Svg` of its own. The radius is
  // reduced by 0.6 to leave room for the outline: at size 30 it is 14.4, and half of the 1 wide
  // stroke brings the edge to 14.9, inside the 15 available.
  const { defs, paint } = useWoodFills([navy ? 'navy' : 'ivory']);
  return (
    <View style={[circle(size), styles.stone]}>
      <Svg width={size} height={size}>
        {defs}
        <Stones list={[[size / 2, size / 2]]} r={size / 2 - 0.6} navy={navy} paint={paint} />
      </Svg>
    </View>
  );
}

export function Slab() {
  // The rectangle is inset by 0.4, half the stroke width, so the outline fits exactly into 44 by 7
  // and is not clipped.
  const { defs, paint } = useWoodFills(['slab']);
  return (
    <Svg width={44} height={7}>
      {defs}
      <Rect
        x={0.4}
        y={0.4}
        width={43.2}
        height={6.2}
        rx={3.1}
        fill={paint('slab')}
        stroke="#A88C5A"
        strokeWidth={0.8}
      />
    </Svg>
  );
}

// ---- Boards

interface PointsProps {
  /** Left edges of the points. */
  lefts: readonly number[];
  /**
   * Width of each point at its wide end.
   */
  base: number;
  /**
   * Height of the wide end, where the point meets the edge of the board.
   */
  y: number;
  /**
   * Height of the sharp end. A value greater than `y` makes the points hang down, a smaller one
   * makes them stand up.
   */
  tip: number;
  /** Whether the first point is amber. The colours alternate. */
  amber: boolean;
  paint: GetGradientFill;
  opacity?: number;
}

/**
 * With `amber` set, even indexes are amber and odd ones navy; without it the two swap. The
 * mirrored Top and Low gradients put the lighter colour at the wide end in both rows. For `y` 9
 * and `tip` 93 the points hang down and use Top.
 */
export const Points = ({ lefts, base, y, tip, amber, paint, opacity }: PointsProps) => {
  const row = tip > y ? 'Top' : 'Low';
  return (
    <G opacity={opacity}>
      {lefts.map((x, i) => (
        <Path
          key={x}
          d={`M${x} ${y}H${x + base}L${x + base / 2} ${tip}Z`}
          fill={paint(`${(i % 2 === 0) === amber ? 'amber' : 'navy'}${row}`)}
        />
      ))}
    </G>
  );
};

interface FrameProps {
  x: number;
  y: number;
  w: number;
  h: number;
  paint: GetGradientFill;
}

/**
 * The gold line sits 3.5 inside the edge on all sides, hence the 7 taken off the width and height.
 */
export const Frame = ({ x, y, w, h, paint }: FrameProps) => (
  <>
    <Rect x={x} y={y} width={w} height={h} rx={12} fill={paint('frame')} />
    <Rect
      x={x + 3.5}
      y={y + 3.5}
      width={w - 7}
      height={h - 7}
      rx={9}
      fill="none"
      stroke="#E9C46A"
      strokeOpacity={0.45}
    />
  </>
);

/**
 * Points are 24 apart, with an extra 18 between 130 and 172 for the bar. Adding 11, half the base
 * of 22, gives the x values that computeCheckerCentre returns.
 */
const FULL_LEFTS = [10, 34, 58, 82, 106, 130, 172, 196, 220, 244, 268, 292];

/** The whole board, 324 by 224. */
export const FullBoard = ({ paint }: { paint: GetGradientFill }) => (
  <>
    <Frame x={0} y={0} w={324} h={224} paint={paint} />
    <Rect x={9} y={9} width={144} height={206} rx={2} fill={paint('field')} />
    <Rect x={171} y={9} width={144} height={206} rx={2} fill={paint('field')} />
    <Rect x={153} y={5} width={18} height={214} fill={paint('bar')} />
    <Points lefts={FULL_LEFTS} base={22} y={9} tip={93} amber paint={paint} />
    <Points lefts={FULL_LEFTS} base={22} y={215} tip={131} amber={false} paint={paint} />
  </>
);

/**
 * Returns the centre of checker `k` on a point. `k` counts from 0, starting at the edge of the board, and `point` is
 * numbered from the player's perspective.
 */
export function computeCheckerCentre(point: number, k: number): [number, number] {
  // Points 1 to 12 run from right to left along the bottom, 13 to 24 from left to right along the
  // top. Each group of six has its own start, so the bar is skipped. For point 8, x is 141 - 24 =
  // 117. Nothing is clamped: point 0 would give 327, outside the board.
  const isTop = point > 12;
  const x =
    point <= 6
      ? 303 - 24 * (point - 1)
      : point <= 12
        ? 141 - 24 * (point - 7)
        : point <= 18
          ? 21 + 24 * (point - 13)
          : 183 + 24 * (point - 19);
  // Checkers stack 19 apart towards the middle. On point 8, `k` = 2 gives 205 - 38 = 167. From `k`
  // = 5 on, a stack crosses the centre line at 112.
  return [x, isTop ? 19 + 19 * k : 205 - 19 * k];
}

/**
 * Points are 34 apart, with twice that across the bar. Half the base, 16.5, leads to
 * HALF_BOARD_POINT_CENTRES: 128.5 + 16.5 = 145. The list is cut after six, an even number, so the
 * second part can start with the same colour.
 */
const HALF_LEFTS = [26.5, 60.5, 94.5, 128.5, 162.5, 196.5, 264.5, 298.5];

/** A close-up of the player's side of the board: points 12 to 5. */
const HalfBoard = ({ paint }: { paint: GetGradientFill }) => (
  <>
    <Frame x={16} y={110} w={326} h={194} paint={paint} />
    <Rect x={26} y={120} width={204} height={174} rx={2} fill={paint('field')} />
    <Rect x={264} y={120} width={68} height={174} rx={2} fill={paint('field')} />
    <Rect x={230} y={114} width={34} height={186} fill={paint('bar')} />
    <Path d="M247 120V294" stroke="#000000" strokeOpacity={0.45} />
    {/* The colours continue to alternate across the bar. */}
    <Points lefts={HALF_LEFTS.slice(0, 6)} base={33} y={294} tip={182} amber={false} paint={paint} />
    <Points lefts={HALF_LEFTS.slice(6)} base={33} y={294} tip={182} amber={false} paint={paint} />
    <Points lefts={HALF_LEFTS.slice(0, 6)} base={33} y={120} tip={166} amber paint={paint} opacity={0.55} />
    <Points lefts={HALF_LEFTS.slice(6)} base={33} y={120} tip={166} amber paint={paint} opacity={0.55} />
  </>
);

/**
 * A close-up of the player's side of the board. The opponent blocks point 9, and `mine` are the centres of the player's
 * checkers.
 */
export function BlockedPointCloseUp({ mine }: { mine: [number, number][] }) {
  // The opponent's stones stand at x 145, the fourth centre counted down from 12, which is point
  // 9. With radius 15, y 279 rests on the board edge at 294, and the next stone touches it at 249.
  // Entries in `mine` should follow the same grid.
  const { defs, paint } = useWoodFills(BOARD_FILL_NAMES);
  return (
    <Svg width={358} height={330}>
      {defs}
      <HalfBoard paint={paint} />
      <Stones
        navy
        r={15}
        paint={paint}
        list={[
          [145, 279],
          [145, 249],
        ]}
      />
      <Stones r={15} paint={paint} list={mine} />
    </Svg>
  );
}

/** Point numbers, shown below or above a row of points. */
export const BoardPointNumbers = ({
  xs,
  from,
  y,
  size = 7,
}: {
  xs: readonly number[];
  /**
   * Number of the leftmost point. It falls by one per entry, so `xs` has to run from high numbers
   * to low.
   */
  from: number;
  y: number;
  /**
   * Above 7 the numbers also switch to a brighter colour.
   */
  size?: number;
}) =>
  xs.map((x, i) => (
    <View key={x} style={[at(x - 15, y - size, 30), center]}>
      <DecorativeText style={getHeavyTextStyle(size, size + 3, size > 7 ? '#FDE68A' : 'rgba(255, 228, 190, 0.6)')}>
        {from - i}
      </DecorativeText>
    </View>
  ));
/**
 * Goes with `from={12}`, which labels these centres 12 to 5.
 */
export const HALF_BOARD_POINT_CENTRES = [43, 77, 111, 145, 179, 213, 281, 315];

// ---- Dice

const PIPS: Record<number, [number, number][]> = {
  1: [[0.5, 0.5]],
  2: [
    [0.29, 0.29],
    [0.71, 0.71],
  ],
  3: [
    [0.29, 0.29],
    [0.5, 0.5],
    [0.71, 0.71],
  ],
  4: [
    [0.29, 0.29],
    [0.71, 0.29],
    [0.29, 0.71],
    [0.71, 0.71],
  ],
  5: [
    [0.29, 0.29],
    [0.71, 0.29],
    [0.29, 0.71],
    [0.71, 0.71],
    [0.5, 0.5],
  ],
  6: [
    [0.29, 0.26],
    [0.29, 0.5],
    [0.29, 0.74],
    [0.71, 0.26],
    [0.71, 0.5],
    [0.71, 0.74],
  ],
};

/**
 * Pip positions are fractions of the side, so a die scales to any size. `n` must be a whole number
 * from 1 to 6, as other values have no entry and the lookup would fail. The six uses slightly
 * smaller pips because three share a column.
 */
export const Pips = ({ n, size, color = '#1B2A4A' }: { n: number; size: number; color?: string }) => (
  <Svg width={size} height={size} style={styles.pips}>
    {PIPS[n].map(([x, y]) => (
      <Circle key={`${x} ${y}`} cx={x * size} cy={y * size} r={(n === 6 ? 0.084 : 0.09) * size} fill={color} />
    ))}
  </Svg>
);

/**
 * `style` comes last, so a caller can position the die or override its look. Leave it out when an
 * animated layer already does the positioning.
 */
export const Die = ({ n, size = 38, style }: { n: number; size?: number; style?: StyleProp<ViewStyle> }) => (
  <View
    style={[
      { width: size, height: size, borderRadius: 0.26 * size },
      styles.die,
      bg('linear-gradient(145deg, #FFFFFF 0%, #EDE3CF 100%)'),
      style,
    ]}
  >
    <Pips n={n} size={size} />
  </View>
);

// ---- Icons and tags

export const Deny = ({
  size,
  border = 1.5,
  style,
}: {
  size: number;
  /**
   * Set separately from `size`, and overridden by a border width in `style`.
   */
  border?: number;
  style?: StyleProp<ViewStyle>;
}) => (
  <View style={[circle(size), center, styles.deny, { borderWidth: border }, style]}>
    <LineIcon d="M5 5L19 19M19 5L5 19" size={size / 2} strokeWidth={size > 20 ? 3.6 : 4} />
  </View>
);

/**
 * `w` is the stroke width. Small icons may need a heavier one to stay readable.
 */
export const CheckIcon = ({ size = 15, color = '#FFFFFF', w = 3 }: { size?: number; color?: string; w?: number }) => (
  <LineIcon d="M5 12.5L10 17.5L19.5 7" size={size} color={color} strokeWidth={w} />
);

export const HomeIcon = () => (
  <LineIcon d="M3 11.5L12 4L21 11.5M5.5 10V20H18.5V10M10 20V14H14V20" size={12} color="#FDE68A" strokeWidth={2.4} />
);

/**
 * The swatch is a plain view, so it repeats the ivory and navy colours of FILLS as CSS gradients
 * with the same light position and middle stop. Changes to the checker colours have to be made in
 * both places. The navy ring is imitated with two inset shadows.
 */
export const CountChip = ({ label, navy = false }: { label: string; navy?: boolean }) => (
  <View style={styles.countChip}>
    <View
      style={[
        circle(13),
        navy ? styles.navySwatch : styles.ivorySwatch,
        bg(
          navy
            ? 'radial-gradient(circle at 38% 32%, #546E9E 0%, #22365E 55%, #0E1830 100%)'
            : 'radial-gradient(circle at 38% 32%, #FFFFFF 0%, #F3E9D4 55%, #D2BD93 100%)',
        ),
      ]}
    />
    <DecorativeText style={getHeavyTextStyle(11, 14, '#FFFFFF')}>{label}</DecorativeText>
  </View>
);

const GOLD_SEAT = 'linear-gradient(141deg, #FFE9A8 0%, #F5B93E 50%, #A85E12 100%)';
const NAVY_SEAT = 'linear-gradient(141deg, #546E9E 0%, #1B2A4A 100%)';

/**
 * The face is 48 wide in a circle of 52, so 2 of the seat gradient show around it as a rim.
 */
export const SeatTag = ({ x, name, gold = false }: { x: number; name: string; gold?: boolean }) => (
  <View style={[at(x, 48, 60), styles.seatTag]}>
    <View style={[circle(52), center, gold ? styles.goldSeat : styles.navySeat, bg(gold ? GOLD_SEAT : NAVY_SEAT)]}>
      <Face name={name} size={48} />
    </View>
    <View style={styles.seatName}>
      <DecorativeText style={getHeavyTextStyle(11, 14, '#FFF7EA')}>{name}</DecorativeText>
    </View>
  </View>
);

interface PillProps {
  x: number;
  y: number;
  w?: number;
  h: number;
  size: number;
  color?: string;
  text: string;
  style: StyleProp<ViewStyle>;
}

/**
 * Half the height as radius gives round ends at any width. The text is held to one line, so `w`
 * must suit the label.
 */
export const Pill = ({ x, y, w, h, size, color = '#FFFFFF', text, style }: PillProps) => (
  <View style={[at(x, y, w, h), center, { borderRadius: h / 2 }, style]}>
    <DecorativeText numberOfLines={1} style={getHeavyTextStyle(size, size + 3, color)}>
      {text}
    </DecorativeText>
  </View>
);

// ---- Animations

export const kfPulse = keyframes({ '0%, 100%': { opacity: 0.45 }, '50%': { opacity: 1 } });
/**
 * Over by 20%, then invisible for the rest of the loop, so one tap is seen per cycle.
 */
export const kfTouch = keyframes({
  '0%': { opacity: 0, transform: [{ scale: 0.6 }] },
  '5%': { opacity: 0.95, transform: [{ scale: 0.7 }] },
  '20%, 100%': { opacity: 0, transform: [{ scale: 1.35 }] },
});
/**
 * Hidden until `s`, too large at `s + 6`, at rest from `s + 12`, and faded out between 94% and
 * 100%. `s` must stay below 82 so that the stops remain in order. For 54 they are 60% and 66%.
 */
export const kfPopFromPercent = (s: number) =>
  keyframesFromRows({
    [`0%, ${s}%`]: [0, 0, 0, 0, 0.5],
    [`${s + 6}%`]: [1, 0, 0, 0, 1.12],
    [`${s + 12}%, 94%`]: [1],
    '100%': [0],
  });
/** Dims a die that has been used. */
export const kfDimUsedDie = (s: number) =>
  keyframesFromRows({
    [`0%, ${s}%`]: [1],
    [`${s + 5}%`]: [0.6, 0, 0, 0, 0.86],
    [`${s + 10}%, 94%`]: [0.35, 0, 0, 0, 0.92],
    '100%': [1],
  });
/**
 * Holds from `b` to 94% and is hidden again at 100%, so the loop restarts without a jump. `a` has
 * to be less than `b`, and `b` less than 94.
 */
export const kfFadeInBetween = (a: number, b: number) =>
  keyframes({ [`0%, ${a}%, 100%`]: { opacity: 0 }, [`${b}%, 94%`]: { opacity: 1 } });
/**
 * Comes up from 8 below its place while growing from 0.9. It starts to leave at 92%, slightly
 * earlier than the other builders, so `b` has to be lower than that.
 */
export const kfRiseInBetween = (a: number, b: number) =>
  keyframesFromRows({ [`0%, ${a}%`]: [0, 0, 8, 0, 0.9], [`${b}%, 92%`]: [1], '100%': [0] });

/** A refusal mark that pops in and shakes. */
export const kfDeny = (p: number) =>
  keyframesFromRows({
    [`0%, ${p}%`]: [0, 0, 0, 0, 0.4],
    [`${p + 4}%`]: [1, 0, 0, 0, 1.15],
    [`${p + 7}%`]: [1, -4],
    [`${p + 10}%`]: [1, 4],
    [`${p + 13}%`]: [1],
    [`${p + 20}%, 100%`]: [0],
  });

/**
 * `x` and `y` are the top left corner of a circle 44 wide, so a target's centre minus 22 is what
 * to pass.
 */
export const Tap = ({ x, y }: { x: number; y: number }) => (
  <A kf={kfTouch} dur={LOOP_MS} ease="ease-out" still={false} style={[at(x, y), circle(44), styles.tap]} />
);

interface RingProps {
  cx: number;
  cy: number;
  r: number;
  color: string;
  glow: string;
  kf: Keyframes;
}

/**
 * Takes a centre and converts it to a corner: centre (222, 122) with radius 20 becomes a box 40
 * wide at (202, 102). That lets callers reuse checker coordinates.
 */
export const Ring = ({ cx, cy, r, color, glow, kf }: RingProps) => (
  <A
    kf={kf}
    dur={LOOP_MS}
    ease="ease-out"
    still={{ opacity: 1 }}
    style={[at(cx - r, cy - r), circle(2 * r), { borderWidth: 2.5, borderColor: color, boxShadow: `0 0 6px ${glow}` }]}
  />
);

export const DieNumberBadge = ({ x, y, n, kf }: { x: number; y: number; n: number; kf: Keyframes }) => (
  <A kf={kf} dur={LOOP_MS} ease="ease-out" still={{ opacity: 1 }} style={[at(x, y), circle(22), center, styles.number]}>
    <DecorativeText style={getHeavyTextStyle(12, 15, '#3B1D06')}>{n}</DecorativeText>
  </A>
);

interface CheckerPathLineProps {
  /**
   * Path data in stage coordinates, drawn twice: a wide, faint stroke for the glow and a narrow
   * one on top.
   */
  d: string;
  kf: Keyframes;
  color: string;
  glow: string;
}

/** The path of a checker. */
export const CheckerPathLine = ({ d, kf, color, glow }: CheckerPathLineProps) => (
  <A kf={kf} dur={LOOP_MS} still={{ opacity: 1 }} style={fill}>
    <Svg width={358} height={330} fill="none" strokeLinecap="round">
      <Path d={d} stroke={glow} strokeOpacity={0.35} strokeWidth={9} />
      <Path d={d} stroke={color} strokeWidth={3} />
    </Svg>
  </A>
);

/**
 * Read while rendering, so it can stand below the components that use it.
 */
const styles = StyleSheet.create({
  stone: { boxShadow: '0 5px 8px rgba(40, 20, 5, 0.45)' },
  pips: { position: 'absolute', left: 0, top: 0 },
  die: {
    boxShadow:
      '0 6px 10px rgba(20, 10, 2, 0.45), inset -2px -3px 0 rgba(0, 0, 0, 0.1), inset 1px 1px 0 rgba(255, 255, 255, 0.9)',
  },
  deny: { borderColor: '#FFFFFF', backgroundColor: '#EF4444' },
  countChip: {
    ...rowStyle,
    height: 22,
    gap: 5,
    paddingLeft: 5,
    paddingRight: 9,
    borderRadius: 11,
    backgroundColor: 'rgba(255, 255, 255, 0.16)',
  },
  ivorySwatch: { borderWidth: 1, borderColor: '#A88C5A' },
  navySwatch: {
    borderWidth: 1,
    borderColor: '#0A1222',
    boxShadow: 'inset 0 0 0 2px #22365E, inset 0 0 0 3.2px #E85D4C',
  },
  seatTag: { alignItems: 'center', gap: 4 },
  goldSeat: { boxShadow: '0 6px 12px rgba(20, 8, 0, 0.5), 0 0 16px rgba(245, 197, 66, 0.7)' },
  navySeat: { boxShadow: '0 6px 12px rgba(20, 8, 0, 0.5), 0 0 0 2px rgba(232, 93, 76, 0.75)' },
  seatName: {
    height: 18,
    justifyContent: 'center',
    paddingHorizontal: 8,
    borderRadius: 9,
    backgroundColor: 'rgba(8, 4, 1, 0.45)',
  },
  tap: { borderWidth: 2, borderColor: '#FFFFFF' },
  number: {
    borderWidth: 1.5,
    borderColor: '#FFF3C4',
    backgroundColor: YELLOW,
    boxShadow: '0 2px 5px rgba(20, 8, 0, 0.45)',
  },
});
