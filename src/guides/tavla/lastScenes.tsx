/*
 * Draws three looping animated scenes of a backgammon guide: a refused move followed by a hit, a
 * checker coming back in from the bar, and the last checkers being taken off. Each scene stacks
 * animated layers on a static board, and drawing order decides what covers what. The layers do not
 * signal one another. They look connected because their percentages refer to the same loop length
 * and their pixel offsets to the same board coordinates. Moving a board, a start position or a
 * percentage therefore means adjusting its partners as well.
 */
import { StyleSheet, View } from 'react-native';
import Svg, { Path, Rect } from 'react-native-svg';
import { DecorativeText } from '../../ui/FixedSizeText';
import { type Keyframes, keyframes, keyframesFromRows } from '../frame/keyframes';
import { A } from '../frame/Layer';
import { at, bg, center, fill, getHeavyTextStyle, rowStyle, tiltStyle } from '../kit/sceneStyles';
import {
  BlockedPointCloseUp,
  BOARD_FILL_NAMES,
  BoardPointNumbers,
  CheckerPathLine,
  CheckIcon,
  CORAL_GRAD,
  Deny,
  Die,
  Frame,
  GREEN_GRAD,
  HALF_BOARD_POINT_CENTRES,
  HomeIcon,
  kfDeny,
  kfDimUsedDie,
  kfFadeInBetween,
  kfPopFromPercent,
  kfPulse,
  LOOP_MS,
  Pill,
  Points,
  Ring,
  Slab,
  Stone,
  Stones,
  Tap,
  useWoodFills,
  YELLOW,
} from './parts';

/**
 * Has the opacity at which kfDimUsedDie, kfSixUsed and kfThree leave a spent die, so the `still`
 * look agrees with the late part of the loop.
 */
const USED = { opacity: 0.35 };

// ---- 4: a blocked point, and a hit

const kfGate = kfDeny(20);
/**
 * Rows read as opacity, x, y, rotation and scale, and trailing values may be left out. The checker
 * starts centred on (77, 279). An offset of 68 takes it to x 145, the blocked point, where it
 * hovers above the two stones and shakes between 62 and 73. By 41% it is back, and then it travels
 * 136 to x 213. The 100% row keeps the 136 while the opacity drops, so the jump back to the start
 * is not seen.
 */
const kfTries = keyframesFromRows({
  '0%': [0],
  '5%': [1, 0, -3],
  '9%': [1, 0, -6],
  '17%': [1, 34, -74],
  '23%, 32%': [1, 68, -60],
  '26%': [1, 62, -60],
  '29%': [1, 73, -60],
  '41%': [1],
  '50%': [1, 68, -78],
  '60%, 94%': [1, 136],
  '100%': [0, 136],
});
/**
 * Stays put until 59%, because kfTries lands on this point at 60%. From its centre (213, 279) the
 * final offset of 34 and -65 leads to (247, 214), the middle of the bar and the centre of the ring
 * in Scene4.
 */
const kfIsHit = keyframesFromRows({
  '0%': [0],
  '5%, 59%': [1],
  '63%': [1, 4, -12, 0, 1.08],
  '71%': [1, 26, -96, 0, 1.12],
  '79%, 94%': [1, 34, -65],
  '100%': [0, 34, -65],
});
/**
 * Fades around the landing at 60%, so the tag is gone once the point is taken.
 */
const kfOpen = keyframes({ '0%, 56%': { opacity: 1 }, '62%, 100%': { opacity: 0 } });
/**
 * The die shrinks to 0.86 at 63% and rests dimmed from 68%, just after its move has been played.
 */
const kfFourUsed = kfDimUsedDie(58);
/**
 * Shared by the ring and the label, so both pop together, largest at 68% and settled at 74%.
 */
const kfHit = kfPopFromPercent(62);

/**
 * Centres of the player's resting checkers: x 43 is point 12 and x 281 is point 6. The two on
 * point 6 are 30 apart, one diameter. The checker that moves is a separate layer and must stay out
 * of this list, or a copy would remain on the board.
 */
const GATE_STONES: [number, number][] = [
  [43, 279],
  [281, 279],
  [281, 249],
];

/**
 * A scene shows this twice with the same keyframes, small on the corner of the die and large on
 * the point, so both marks shake in step. With kfDeny(20) they appear after 20%, swing at 27% and
 * 30%, and are gone at 40%. At size 18 the style is `false`, which React Native ignores, so the
 * small mark has no glow.
 */
const Refused = ({ x, y, size, kf }: { x: number; y: number; size: 18 | 30; kf: Keyframes }) => (
  <A kf={kf} dur={LOOP_MS} ease="ease-out" still={false} style={at(x, y, size, size)}>
    <Deny size={size} border={size > 20 ? 2 : 1.5} style={size > 20 && styles.refused} />
  </A>
);

/**
 * The struck checker is rendered before the moving one, so the newcomer lands on top of it. The
 * red triangle repeats the outline of the fourth point in the close-up (left edge 128.5, width 33,
 * tip at 182) and has to follow any change there. Its pulse takes 1600 ms, which fits exactly
 * twice into LOOP_MS.
 */
export const Scene4 = () => (
  <>
    <Die n={2} style={at(250, 56)} />
    <Refused x={276} y={49} size={18} kf={kfGate} />
    <A kf={kfFourUsed} dur={LOOP_MS} ease="ease-out" still={USED} style={at(296, 56, 38, 38)}>
      <Die n={4} />
    </A>
    <View style={fill}>
      <BlockedPointCloseUp mine={GATE_STONES} />
    </View>
    <BoardPointNumbers xs={HALF_BOARD_POINT_CENTRES} from={12} y={301.5} />
    <A kf={kfPulse} dur={1600} still={{ opacity: 1 }} style={fill}>
      <Svg width={358} height={330}>
        <Path d="M128.5 294H161.5L145 182Z" fill="rgba(239, 68, 68, 0.3)" stroke="#FCA5A5" strokeWidth={1.2} />
      </Svg>
    </A>
    <Ring cx={247} cy={214} r={19} color="#FF8A7A" glow="rgba(232, 93, 76, 0.9)" kf={kfHit} />
    <Pill x={124} y={138} w={42} h={20} size={10} text="KAPI" style={styles.gate} />
    <A kf={kfOpen} dur={LOOP_MS} ease="ease-out" still={false} style={fill}>
      <Pill x={192} y={138} w={42} h={20} size={10} color="#3B1D06" text="AÇIK" style={styles.open} />
    </A>
    <A
      kf={kfIsHit}
      dur={LOOP_MS}
      still={{ transform: [{ translateX: 34 }, { translateY: -65 }] }}
      style={at(198, 264, 30, 30)}
    >
      <Stone size={30} navy />
    </A>
    <A kf={kfTries} dur={LOOP_MS} still={{ transform: [{ translateX: 136 }] }} style={at(62, 264, 30, 30)}>
      <Stone size={30} />
    </A>
    <Refused x={130} y={204} size={30} kf={kfGate} />
    <A kf={kfHit} dur={LOOP_MS} ease="ease-out" still={{ opacity: 1 }} style={at(205, 170, 84, 24)}>
      <Pill x={0} y={0} w={84} h={24} size={12} text="KIRDIN!" style={[styles.hit, bg(CORAL_GRAD)]} />
    </A>
  </>
);

// ---- 5: back in from the bar

const kfNoEntry = kfDeny(8);
/**
 * Dims while the refusal mark from kfDeny(8) is vanishing, which is complete at 28%. The 100% stop
 * restores full opacity for the next loop.
 */
const kfSixUsed = keyframes({ '0%, 24%, 100%': { opacity: 1 }, '30%, 94%': { opacity: 0.35 } });
/**
 * The die swells at 33%, stays large for most of the checker's flight, and dims at 58%, after the
 * landing at 56%.
 */
const kfThree = keyframesFromRows({
  '0%, 28%, 100%': [1],
  '33%, 52%': [1, 0, 0, 0, 1.12],
  '58%, 94%': [0.35, 0, 0, 0, 0.92],
});
/**
 * Follows the curve drawn in Scene5 from (47, 254) to (222, 122). Halfway along, that curve passes
 * about (137, 104), which is the start plus the 46% offset of 90 and -150. If the curve changes,
 * this row has to change with it, or the checker leaves its line.
 */
const kfEnters = keyframesFromRows({
  '0%': [0],
  '5%, 30%': [1],
  '35%': [1, 0, -8],
  '46%': [1, 90, -150],
  '56%, 94%': [1, 175, -132],
  '100%': [0, 175, -132],
});
/**
 * Disappears as the checker lifts off the bar, which starts after 30%.
 */
const kfBroken = keyframes({ '0%, 32%': { opacity: 1 }, '38%, 100%': { opacity: 0 } });
/**
 * Brightens during the flight and is fully visible when the checker lands at 56%.
 */
const kfEntryArc = kfFadeInBetween(32, 56);
/**
 * Starts just before the landing, so the ring and label reach their largest size at 60%, after the
 * checker has arrived.
 */
const kfEntered = kfPopFromPercent(54);

/**
 * Left edges of points 42 wide. The centres below are these values plus 21, for example 69 + 21 =
 * 90, so both lists must change together.
 */
const ENTRY_LEFTS = [69, 113, 157, 201, 245, 289];
const ENTRY_CENTRES = [90, 134, 178, 222, 266, 310];

/**
 * Numbered down from 6, the stones at x 90, 178 and 266 stand on 6, 4 and 2. That is why the six
 * is refused, while x 222, number 3, is left empty for the arriving checker. The lower row is
 * drawn at half opacity because nothing is played there.
 */
function EntryBoard() {
  const { defs, paint } = useWoodFills(BOARD_FILL_NAMES);
  return (
    <Svg width={358} height={330}>
      {defs}
      <Frame x={16} y={96} w={326} h={204} paint={paint} />
      <Rect x={68} y={106} width={264} height={184} rx={2} fill={paint('field')} />
      <Rect x={26} y={100} width={42} height={196} fill={paint('bar')} />
      <Path d="M47 106V290" stroke="#000000" strokeOpacity={0.45} />
      <Points lefts={ENTRY_LEFTS} base={42} y={106} tip={230} amber paint={paint} />
      <Points lefts={ENTRY_LEFTS} base={42} y={290} tip={250} amber={false} paint={paint} opacity={0.5} />
      <Stones
        navy
        r={16}
        paint={paint}
        list={[
          [90, 122],
          [90, 154],
          [178, 122],
          [178, 154],
          [178, 186],
          [266, 122],
          [266, 154],
        ]}
      />
    </Svg>
  );
}

/**
 * The tap circle, 44 wide at (25, 232), the checker, 32 wide at (31, 238), and the start of the
 * path share the centre (47, 254). The large refusal mark is centred on (90, 138), between the two
 * stones that block the six.
 */
export const Scene5 = () => (
  <>
    <View style={[at(70, 58, null, 22), styles.theirHome]}>
      <HomeIcon />
      <DecorativeText style={getHeavyTextStyle(11, 14, '#FDE68A')}>RAKİBİN EVİ</DecorativeText>
    </View>
    <A kf={kfSixUsed} dur={LOOP_MS} ease="ease-out" still={USED} style={at(254, 41, 38, 38)}>
      <Die n={6} />
    </A>
    <Refused x={280} y={34} size={18} kf={kfNoEntry} />
    <A kf={kfThree} dur={LOOP_MS} ease="ease-out" still={USED} style={at(300, 41, 38, 38)}>
      <Die n={3} />
    </A>
    <View style={fill}>
      <EntryBoard />
    </View>
    <BoardPointNumbers xs={ENTRY_CENTRES} from={6} y={91} size={9} />
    <CheckerPathLine d="M47 254Q140 20 222 122" kf={kfEntryArc} color="#6EE7B7" glow="#34D399" />
    <Ring cx={222} cy={122} r={20} color="#34D399" glow="rgba(52, 211, 153, 0.9)" kf={kfEntered} />
    <A kf={kfBroken} dur={LOOP_MS} ease="ease-out" still={false} style={fill}>
      <Pill x={28} y={274} w={38} h={16} size={8.5} text="KIRIK" style={styles.broken} />
    </A>
    <Refused x={75} y={123} size={30} kf={kfNoEntry} />
    <Tap x={25} y={232} />
    <A
      kf={kfEnters}
      dur={LOOP_MS}
      still={{ transform: [{ translateX: 175 }, { translateY: -132 }] }}
      style={at(31, 238, 32, 32)}
    >
      <Stone size={32} />
    </A>
    <A kf={kfEntered} dur={LOOP_MS} ease="ease-out" still={{ opacity: 1 }} style={at(189, 148, 66, 22)}>
      <Pill x={0} y={0} w={66} h={22} size={11} text="GİRDİN" style={[styles.entered, bg(GREEN_GRAD)]} />
    </A>
  </>
);

// ---- 6: bearing off, and mars

const OFF_LOOP = 3600;

/** Keyframes of a checker that moves into the tray and lies down flat. */
const bearOff = ([a, b, c, d]: readonly [number, number, number, number], x: number, y: number) => {
  // Translation comes before scaling, so the offsets stay in unscaled pixels. Each stop lists the
  // same four transforms in the same order, which lets them be interpolated one by one.
  const transformed = (scaleX: number, scaleY = scaleX, tx = 0, ty = 0) => ({
    transform: [{ translateX: tx }, { translateY: ty }, { scaleX }, { scaleY }],
  });
  // The four percentages must ascend: wait until `a`, lifted at `b`, over the tray at `c`,
  // flattened and gone at `d`. When `a` is 4, the first key is shortened so that 4% is not listed
  // twice.
  return keyframes({
    '0%': { opacity: 0, ...transformed(1) },
    [a > 4 ? `4%, ${a}%` : '4%']: { opacity: 1, ...transformed(1) },
    [`${b}%`]: { opacity: 1, ...transformed(1, 1, 0, -8) },
    [`${c}%`]: { opacity: 1, ...transformed(0.85, 0.85, x, y) },
    [`${d}%, 100%`]: { opacity: 0, ...transformed(1.25, 0.2, x, y) },
  });
};

/**
 * Each checker sets off 1% after the previous one has vanished, and its slab fades in while it
 * flattens. Offsets aim at the slab's centre: the second checker starts at (206, 277), and adding
 * 97 and -101 gives (303, 176), the middle of a slab 44 by 7 placed at (281, 172.5).
 */
const LAST_STONES = [
  { x: 229, kf: bearOff([4, 8, 20, 23], 57, -92), slabY: 181, kfSlab: kfFadeInBetween(20, 23) },
  { x: 189, kf: bearOff([24, 28, 38, 41], 97, -101), slabY: 172.5, kfSlab: kfFadeInBetween(38, 41) },
  { x: 149, kf: bearOff([42, 46, 56, 59], 137, -109.5), slabY: 164, kfSlab: kfFadeInBetween(56, 59) },
];
const kfAll = kfPopFromPercent(58);
const kfTrays = kfFadeInBetween(60, 66);
/**
 * Runs once the third slab is in place at 59%. The stamp falls from 1.9 times its size to 0.94,
 * rebounds to 1.05 and settles at 80%, when the note has also finished rising.
 */
const kfStamp = keyframesFromRows({
  '0%, 64%': [0, 0, 0, 0, 1.9],
  '70%': [1, 0, 0, 0, 0.94],
  '75%': [1, 0, 0, 0, 1.05],
  '80%, 94%': [1],
  '100%': [0],
});
const kfNote = keyframesFromRows({ '0%, 72%': [0, 0, 6], '80%, 94%': [1], '100%': [0] });
/**
 * The star has four equal points, so after the quarter turn at 94% it looks as it did unrotated.
 */
const kfSpark = keyframesFromRows({
  '0%, 66%': [0, 0, 0, 0, 0.3],
  '74%': [1, 0, 0, 45, 1.2],
  '86%': [0.7, 0, 0, 70, 0.9],
  '94%': [1, 0, 0, 90],
  '100%': [0, 0, 0, 90, 0.6],
});
/**
 * `x` also serves as the React key, so no two sparks may share it.
 */
const SPARKS = [
  { x: 52, y: 164, size: 14, color: YELLOW },
  { x: 232, y: 160, size: 18, color: '#FFFFFF' },
  { x: 40, y: 236, size: 12, color: '#FFFFFF' },
  { x: 240, y: 236, size: 16, color: YELLOW },
];

const HOME_LEFTS = [27, 67, 107, 147, 187, 227];
const HOME_CENTRES = [46, 86, 126, 166, 206, 246];
/**
 * Twelve slabs stacked upwards from 283 to 189.5. The animated ones continue at 181, 172.5 and 164
 * with the same step of 8.5, which makes the 15 shown on the counter.
 */
const SLABS = Array.from({ length: 12 }, (_, i) => 283 - 8.5 * i);

/**
 * The slab gradient has to be requested here because BOARD_FILL_NAMES does not contain it. Scene6
 * outlines both trays with overlays that repeat their positions and sizes.
 */
function HomeBoard() {
  const { defs, paint } = useWoodFills([...BOARD_FILL_NAMES, 'slab']);
  const tray = { x: 274, width: 58, rx: 6, fill: '#20110A', stroke: '#0C0502', strokeWidth: 2 };
  return (
    <Svg width={358} height={330}>
      {defs}
      <Frame x={16} y={84} w={326} h={220} paint={paint} />
      <Rect x={26} y={94} width={240} height={200} rx={2} fill={paint('field')} />
      <Points lefts={HOME_LEFTS} base={38} y={94} tip={160} amber paint={paint} />
      <Points lefts={HOME_LEFTS} base={38} y={294} tip={190} amber={false} paint={paint} />
      <Rect {...tray} y={94} height={56} />
      <Rect {...tray} y={158} height={136} />
      {SLABS.map((y) => (
        <Rect
          key={y}
          x={281}
          y={y}
          width={44}
          height={7}
          rx={3.5}
          fill={paint('slab')}
          stroke="#A88C5A"
          strokeWidth={0.8}
        />
      ))}
      <Stones
        navy
        r={17}
        paint={paint}
        list={[
          [46, 111],
          [46, 145],
          [126, 111],
          [126, 145],
          [206, 111],
          [246, 111],
        ]}
      />
    </Svg>
  );
}

const STAR = 'M12 0Q13.5 10.5 24 12Q13.5 13.5 12 24Q10.5 13.5 0 12Q10.5 10.5 12 0Z';

/**
 * All layers must use OFF_LOOP. Tap, Ring and CheckerPathLine have LOOP_MS built in and would
 * drift out of step here. The checkers come after the tray outlines, so they pass over them.
 */
export const Scene6 = () => (
  <>
    <HomeBoard />
    <BoardPointNumbers xs={HOME_CENTRES} from={6} y={301.5} />
    <View style={[at(274, 108, 58), center]}>
      <DecorativeText style={getHeavyTextStyle(16, 20, 'rgba(255, 247, 234, 0.8)')}>0</DecorativeText>
      <DecorativeText style={getHeavyTextStyle(7, 9, 'rgba(255, 247, 234, 0.5)', 1)}>RAKİP</DecorativeText>
    </View>
    {LAST_STONES.map(({ slabY, kfSlab }) => (
      <A key={slabY} kf={kfSlab} dur={OFF_LOOP} ease="ease-out" still={{ opacity: 1 }} style={at(281, slabY, 44, 7)}>
        <Slab />
      </A>
    ))}
    <A kf={kfTrays} dur={OFF_LOOP} ease="ease-out" still={false} style={[at(274, 94, 58, 56), styles.theirTray]} />
    <A
      kf={kfTrays}
      dur={OFF_LOOP}
      ease="ease-out"
      still={{ opacity: 1 }}
      style={[at(274, 158, 58, 136), styles.myTray]}
    />
    <A kf={kfAll} dur={OFF_LOOP} ease="ease-out" still={{ opacity: 1 }} style={[at(270, 56, 66, 22), styles.all]}>
      <CheckIcon size={11} color="#3B1D06" w={3.4} />
      <DecorativeText style={getHeavyTextStyle(11, 14, '#3B1D06')}>15/15</DecorativeText>
    </A>
    {LAST_STONES.map(({ x, kf }) => (
      <A key={x} kf={kf} dur={OFF_LOOP} still={false} style={at(x, 260, 34, 34)}>
        <Stone size={34} />
      </A>
    ))}
    {SPARKS.map(({ x, y, size, color }) => (
      <A key={x} kf={kfSpark} dur={OFF_LOOP} ease="ease-out" still={false} style={at(x, y, size, size)}>
        <Svg width={size} height={size} viewBox="0 0 24 24">
          <Path d={STAR} fill={color} />
        </Svg>
      </A>
    ))}
    <A kf={kfStamp} dur={OFF_LOOP} ease="ease-out" still={{ opacity: 1 }} style={at(54, 176, 184, 64)}>
      <View style={[fill, styles.stamp, tiltStyle(-8), bg(CORAL_GRAD)]}>
        <DecorativeText style={[getHeavyTextStyle(30, 36, '#FFFFFF', 2), styles.carved]}>MARS</DecorativeText>
        <View style={[styles.times, center]}>
          <DecorativeText style={getHeavyTextStyle(22, 26, '#3B1D06')}>×2</DecorativeText>
        </View>
      </View>
    </A>
    <A kf={kfNote} dur={OFF_LOOP} ease="ease-out" still={{ opacity: 1 }} style={fill}>
      <Pill x={60} y={252} w={172} h={24} size={11.5} text="Rakip hiç toplamadı: 2 puan" style={styles.note} />
    </A>
  </>
);

/**
 * Defined last but read only while rendering, when the module has finished loading. The constants
 * above are computed during loading and could not use it.
 */
const styles = StyleSheet.create({
  refused: { boxShadow: '0 0 14px rgba(239, 68, 68, 0.9)' },
  gate: { borderWidth: 1, borderColor: '#FCA5A5', backgroundColor: '#EF4444' },
  open: { borderWidth: 1, borderColor: '#FFF3C4', backgroundColor: YELLOW },
  hit: {
    borderWidth: 1,
    borderColor: 'rgba(255, 255, 255, 0.55)',
    boxShadow: '0 5px 12px rgba(232, 93, 76, 0.6)',
  },
  theirHome: {
    ...rowStyle,
    gap: 4,
    paddingHorizontal: 9,
    borderRadius: 11,
    borderWidth: 1,
    borderColor: 'rgba(252, 211, 77, 0.45)',
    backgroundColor: 'rgba(8, 4, 1, 0.5)',
  },
  broken: { backgroundColor: '#E85D4C' },
  entered: { borderWidth: 1, borderColor: 'rgba(255, 255, 255, 0.55)' },
  theirTray: { borderRadius: 6, borderWidth: 2, borderColor: '#EF4444', backgroundColor: 'rgba(239, 68, 68, 0.18)' },
  myTray: { borderRadius: 6, borderWidth: 2, borderColor: YELLOW, boxShadow: '0 0 6px rgba(252, 211, 77, 0.9)' },
  all: {
    ...rowStyle,
    justifyContent: 'center',
    gap: 4,
    borderRadius: 11,
    borderWidth: 1,
    borderColor: '#FFF3C4',
    backgroundColor: YELLOW,
  },
  stamp: {
    ...rowStyle,
    justifyContent: 'center',
    gap: 10,
    borderRadius: 18,
    borderWidth: 3,
    borderColor: '#FFF7EA',
    boxShadow: '0 12px 22px rgba(20, 8, 0, 0.55), 0 0 24px rgba(245, 158, 11, 0.7)',
  },
  carved: { textShadowColor: 'rgba(127, 29, 29, 0.7)', textShadowOffset: { width: 0, height: 2 }, textShadowRadius: 2 },
  times: { height: 34, paddingHorizontal: 10, borderRadius: 17, backgroundColor: YELLOW },
  note: { backgroundColor: 'rgba(8, 4, 1, 0.66)' },
});
