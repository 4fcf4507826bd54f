/*
 * Draws three looping pictures that teach tavla: the route around the board to the home, the roll
 * that decides who starts, and one checker played with a 4 and then a 2. The scenes are built from
 * layers at fixed coordinates, and later siblings paint over earlier ones, so the order of the
 * elements is part of the picture. Motion comes from keyframe tables that are built once when the
 * module loads and then handed to `A` with a duration. Scenes 2 and 3 hold no state or timers:
 * their steps follow each other because their `A` layers share LOOP_MS and their percentages are
 * matched by hand.
 */
import { StyleSheet, View } from 'react-native';
import Svg, { Circle, G, Path } from 'react-native-svg';
import { DecorativeText } from '../../ui/FixedSizeText';
import { LineIcon } from '../../ui/LineIcon';
import { keyframes, keyframesFromRows } from '../frame/keyframes';
import { A } from '../frame/Layer';
import { SAMPLE_PLAYER_NAMES } from '../kit/Face';
import { at, bg, center, circle, fill, getHeavyTextStyle, rowStyle } from '../kit/sceneStyles';
import {
  BlockedPointCloseUp,
  BOARD_FILL_NAMES,
  BoardPointNumbers,
  CheckerPathLine,
  CheckIcon,
  CountChip,
  computeCheckerCentre,
  Die,
  DieNumberBadge,
  FullBoard,
  GREEN_GRAD,
  HALF_BOARD_POINT_CENTRES,
  HomeIcon,
  kfDimUsedDie,
  kfFadeInBetween,
  kfPopFromPercent,
  kfPulse,
  kfRiseInBetween,
  LOOP_MS,
  Pips,
  Ring,
  SeatTag,
  Stone,
  Stones,
  Tap,
  useWoodFills,
  YELLOW,
} from './parts';

// ---- 1: the way home

const COMET_LOOP = 2600;
/**
 * Moves the comet along WAY_HOME as UPRIGHT places it on the screen. The path start (303, 100)
 * becomes x = 0.84 * 100 + 88 = 172 and y = 0.84 * 303 + 46 = 300.5, which is the centre of the
 * 10-wide dot at (167, 295). The turn at 50.5% and the shift of 20 follow the arc, whose lanes lie
 * 24 * 0.84 = 20 apart. The long legs take 47% and 46% of the loop, so with linear easing the
 * speed stays nearly even. A change to the path or the matrix needs new offsets here.
 */
const kfComet = keyframesFromRows({
  '0%': [1],
  '47%': [1, 0, -221],
  '50.5%': [1, 10, -231],
  '54%': [1, 20, -221],
  '100%': [1, 20, -4],
});

/**
 * Checkers on a point are counted from 0, so `stack(24, 2)` asks for the centres of checkers 0 and
 * 1 on point 24.
 */
const stack = (point: number, count: number) => Array.from({ length: count }, (_, k) => computeCheckerCentre(point, k));
/**
 * The counts add up to 2 + 5 + 3 + 5 = 15, the number written on both chips in Scene1. THEIRS
 * mirrors this list with point 25 - p: 24 becomes 1, 13 becomes 12, 8 becomes 17 and 6 becomes 19.
 */
const MINE = [...stack(24, 2), ...stack(13, 5), ...stack(8, 3), ...stack(6, 5)];
const THEIRS = [...stack(1, 2), ...stack(12, 5), ...stack(17, 3), ...stack(19, 5)];

/**
 * Drawn in board coordinates, before UPRIGHT applies. The arc of radius 12 joins the two lanes at
 * y 100 and y 124.
 */
const WAY_HOME = 'M303 100H40A12 12 0 0 0 40 124H298';

/** Turns the board upright, with its long side down the screen, as on a table in portrait. */
const UPRIGHT = 'matrix(0 0.84 0.84 0 88 46)';

/**
 * Everything inside the group is laid out for a board lying on its side, and the matrix swaps x
 * and y and scales by 0.84. The route and its arrowhead are each stroked twice: the wide brown
 * stroke must come first, so that it shows as an edge around the narrower yellow one.
 */
function StartBoard() {
  const { defs, paint } = useWoodFills(BOARD_FILL_NAMES);
  return (
    <Svg width={358} height={330} fill="none">
      {defs}
      <G transform={UPRIGHT}>
        <FullBoard paint={paint} />
        <Stones list={MINE} r={10} paint={paint} />
        <Stones list={THEIRS} r={10} navy paint={paint} />
        <Path d={WAY_HOME} stroke="#4A2A0E" strokeOpacity={0.5} strokeWidth={7} strokeLinecap="round" />
        <Path d={WAY_HOME} stroke={YELLOW} strokeWidth={3} strokeDasharray="2 5" strokeLinecap="round" />
        <Circle cx={303} cy={100} r={3.5} fill={YELLOW} />
        <Path
          d="M293 118L300 124L293 130"
          stroke="#4A2A0E"
          strokeOpacity={0.5}
          strokeWidth={6.5}
          strokeLinecap="round"
          strokeLinejoin="round"
        />
        <Path
          d="M293 118L300 124L293 130"
          stroke={YELLOW}
          strokeWidth={2.6}
          strokeLinecap="round"
          strokeLinejoin="round"
        />
      </G>
    </Svg>
  );
}

/**
 * The layers over the board use screen coordinates, not those of the board, so they don't move
 * along when UPRIGHT changes.
 */
export const Scene1 = () => (
  <>
    <View style={[at(0, 16, 342), styles.counts]}>
      <CountChip label="Sen · 15" />
      <CountChip label="Rakip · 15" navy />
    </View>
    <StartBoard />
    <A kf={kfPulse} dur={2000} still={{ opacity: 1 }} style={[at(182, 190, 87, 121), styles.home]} />
    <A kf={kfComet} dur={COMET_LOOP} ease="linear" still={false} style={[at(167, 295), circle(10), styles.comet]} />
    <A kf={kfPulse} dur={2000} still={{ opacity: 1 }} style={[at(283, 240, null, 22), styles.homeTag]}>
      <HomeIcon />
      <DecorativeText style={getHeavyTextStyle(11, 14, '#FDE68A')}>EVİN</DecorativeText>
    </A>
    <View style={[at(10, 236, 72), center]}>
      <DecorativeText style={[getHeavyTextStyle(10, 14, 'rgba(255, 247, 234, 0.75)'), styles.theirHome]}>
        {'RAKİBİN\nEVİ'}
      </DecorativeText>
    </View>
  </>
);

// ---- 2: who starts

/** Keyframes of a die that is thrown in from the upper left (`direction` 1) or the upper right (-1). */
const roll = (direction: 1 | -1, rest: number) =>
  keyframesFromRows({
    '0%': [0, -76 * direction, -114, -340 * direction, 0.5],
    '6%': [1, -66 * direction, -98, -290 * direction, 0.58],
    '34%': [1, 8 * direction, 4, 16 * direction, 1.04],
    '42%': [1, -3 * direction, 0, -7 * direction],
    '48%, 94%': [1, 0, 0, rest],
    '100%': [0, 0, 0, rest],
  });
/**
 * The two dice fly in from opposite sides because the direction flips x and the rotation, but not
 * y: theirs starts at x -76, mine at x 76, both at y -114. Each comes to rest at 48% with its own
 * tilt, and the `still` rotation in Scene2 repeats that tilt.
 */
const kfTheirRoll = roll(1, -4);
const kfMyRoll = roll(-1, 5);
/**
 * The faces swap between 30% and 36%, while the die is still moving, so the change looks like part
 * of the roll.
 */
const kfFirstFace = keyframes({ '0%, 30%': { opacity: 1 }, '36%, 100%': { opacity: 0 } });
const kfLastFace = keyframes({ '0%, 30%': { opacity: 0 }, '36%, 100%': { opacity: 1 } });
/**
 * Sits on a layer around the rolling one, since both animate opacity and nested opacities
 * multiply. The jump from 0.45 back to 1 at the loop's restart goes unseen, because the roll
 * inside is at opacity 0 then.
 */
const kfLoserDims = keyframes({ '0%, 52%': { opacity: 1 }, '60%, 100%': { opacity: 0.45 } });
const kfWinner = keyframesFromRows({
  '0%, 50%': [0, 0, 0, 0, 0.7],
  '58%': [1, 0, 0, 0, 1.12],
  '64%, 92%': [1],
  '100%': [0],
});
/**
 * The explanation starts only after the dice rest at 48%: the comparison at 54, then the result at
 * 60, when the losing die has finished dimming.
 */
const kfCompare = kfRiseInBetween(54, 62);
const kfStarts = kfRiseInBetween(60, 68);

const TRAY = 'radial-gradient(closest-side, rgba(245, 158, 11, 0.22) 0%, rgba(30, 14, 4, 0.3) 100%)';
const IVORY_DIE = 'linear-gradient(145deg, #FFFFFF 0%, #EDE3CF 100%)';
const NAVY_DIE = 'linear-gradient(145deg, #3A5283 0%, #1B2A4A 100%)';

/**
 * Lays two sets of pips over each other and crossfades them, ending on `last`. The size must match
 * the inner box of the die: the navy die passes 54, as its border of 1 on both sides takes 2 from
 * the 56.
 */
const Faces = ({ first, last, size, color }: { first: number; last: number; size: number; color?: string }) => (
  <>
    <A kf={kfFirstFace} dur={LOOP_MS} ease="linear" still={false} style={fill}>
      <Pips n={first} size={size} color={color} />
    </A>
    <A kf={kfLastFace} dur={LOOP_MS} ease="linear" still={{ opacity: 1 }} style={fill}>
      <Pips n={last} size={size} color={color} />
    </A>
  </>
);

/**
 * The result is written out by hand in several places. The last faces 2 and 5, the text "2 < 5",
 * the line about the first move and the choice of the dimmed die must change together. The green
 * frame starts 6 before my die on both axes and is 12 larger, so it surrounds the die evenly.
 */
export const Scene2 = () => (
  <>
    <View style={[at(24, 126, 310, 128), styles.tray, bg(TRAY)]} />
    <SeatTag x={28} name={SAMPLE_PLAYER_NAMES[1]} />
    <SeatTag x={270} name="Sen" gold />
    <View style={[at(114, 66, 130, 24), styles.rollTag]}>
      <LineIcon
        d="M6 4H18A2 2 0 0 1 20 6V18A2 2 0 0 1 18 20H6A2 2 0 0 1 4 18V6A2 2 0 0 1 6 4ZM12 12V12.1"
        size={13}
        strokeWidth={3}
      />
      <DecorativeText style={getHeavyTextStyle(12, 15, '#FFFFFF')}>Birer zar atılır</DecorativeText>
    </View>
    <A kf={kfLoserDims} dur={LOOP_MS} still={{ opacity: 0.45 }} style={at(104, 162, 56, 56)}>
      <A kf={kfTheirRoll} dur={LOOP_MS} ease="ease-out" still={{ transform: [{ rotate: '-4deg' }] }} style={fill}>
        <View style={[fill, styles.bigDie, styles.navyDie, bg(NAVY_DIE)]}>
          <Faces first={6} last={2} size={54} color="#FFFFFF" />
        </View>
      </A>
    </A>
    <A
      kf={kfWinner}
      dur={LOOP_MS}
      ease="ease-out"
      still={{ opacity: 1 }}
      style={[at(192, 156, 68, 68), styles.winner]}
    />
    <A
      kf={kfMyRoll}
      dur={LOOP_MS}
      ease="ease-out"
      still={{ transform: [{ rotate: '5deg' }] }}
      style={at(198, 162, 56, 56)}
    >
      <View style={[fill, styles.bigDie, bg(IVORY_DIE)]}>
        <Faces first={3} last={5} size={56} />
      </View>
    </A>
    <A kf={kfCompare} dur={LOOP_MS} ease="ease-out" still={{ opacity: 1 }} style={fill}>
      <View style={[at(139, 228, 80, 24), center, styles.compare]}>
        <DecorativeText style={getHeavyTextStyle(13, 16, '#FFFFFF', 1)}>{'2 < 5'}</DecorativeText>
      </View>
    </A>
    <A kf={kfStarts} dur={LOOP_MS} ease="ease-out" still={{ opacity: 1 }} style={fill}>
      <View style={[at(74, 264, 210, 30), styles.starts, bg(GREEN_GRAD)]}>
        <CheckIcon />
        <DecorativeText style={getHeavyTextStyle(13, 16, '#FFFFFF')}>SEN BAŞLIYORSUN</DecorativeText>
      </View>
      <View style={[at(0, 300, 358), center]}>
        <DecorativeText style={[getHeavyTextStyle(12, 15, 'rgba(255, 247, 234, 0.85)'), styles.lighter]}>
          İlk hamlen: 5 ve 2
        </DecorativeText>
      </View>
    </A>
  </>
);

// ---- 3: two dice, one checker

const kfWalk = keyframesFromRows({
  '0%': [0],
  '4%': [1, 0, -2],
  '10%': [1, 0, -6],
  '24%': [1, 68, -58],
  '38%, 48%': [1, 136],
  '59%': [1, 187, -56],
  '70%, 94%': [1, 238, -30],
  '100%': [0, 238, -30],
});
/**
 * Each die dims and its stop pops up just before the checker lands: 36 against an arrival at 38%,
 * and 68 against 70%. The arcs start with the hops, at 10 and 48.
 */
const kfFour = kfDimUsedDie(36);
const kfTwo = kfDimUsedDie(68);
const kfArc1 = kfFadeInBetween(10, 38);
const kfArc2 = kfFadeInBetween(48, 70);
const kfStop1 = kfPopFromPercent(36);
const kfStop2 = kfPopFromPercent(68);
const GLOW = 'rgba(252, 211, 77, 0.9)';

/**
 * The walking checker ends at (281, 249), exactly 30 above the first stone here, so it lands on
 * top of that stone.
 */
const WALK_STONES: [number, number][] = [
  [281, 279],
  [315, 279],
  [315, 249],
];

const USED = { opacity: 0.35 };
const SMALL_DIE = { borderRadius: 4, boxShadow: '' };

/**
 * The checker's box starts at (28, 264) and is 30 wide, so its centre is (43, 279), where the
 * first arc begins. Adding kfWalk's offset of 136 gives (179, 279), the first ring, and adding
 * (238, -30) gives (281, 249), the second. Halfway, the first curve passes (111, 221), which is
 * the offset (68, -58) at 24%.
 */
export const Scene3 = () => (
  <>
    <View style={[at(16, 61, null, 28), styles.double]}>
      <Die n={3} size={18} style={SMALL_DIE} />
      <Die n={3} size={18} style={SMALL_DIE} />
      <DecorativeText style={getHeavyTextStyle(12, 15, '#FFFFFF')}>
        {'Çift = '}
        <DecorativeText style={styles.yellow}>4 kez</DecorativeText>
      </DecorativeText>
    </View>
    <A kf={kfFour} dur={LOOP_MS} ease="ease-out" still={USED} style={at(250, 56, 38, 38)}>
      <Die n={4} />
    </A>
    <A kf={kfTwo} dur={LOOP_MS} ease="ease-out" still={USED} style={at(296, 56, 38, 38)}>
      <Die n={2} />
    </A>
    <View style={fill}>
      <BlockedPointCloseUp mine={WALK_STONES} />
    </View>
    <BoardPointNumbers xs={HALF_BOARD_POINT_CENTRES} from={12} y={301.5} />
    <CheckerPathLine d="M43 279Q111 163 179 279" kf={kfArc1} color={YELLOW} glow={YELLOW} />
    <CheckerPathLine d="M179 279Q230 181 281 249" kf={kfArc2} color={YELLOW} glow={YELLOW} />
    <Ring cx={179} cy={279} r={19} color={YELLOW} glow={GLOW} kf={kfStop1} />
    <Ring cx={281} cy={249} r={19} color={YELLOW} glow={GLOW} kf={kfStop2} />
    <Tap x={21} y={257} />
    <A
      kf={kfWalk}
      dur={LOOP_MS}
      still={{ transform: [{ translateX: 238 }, { translateY: -30 }] }}
      style={at(28, 264, 30, 30)}
    >
      <Stone size={30} />
    </A>
    <DieNumberBadge x={168} y={226} n={4} kf={kfStop1} />
    <DieNumberBadge x={270} y={198} n={2} kf={kfStop2} />
  </>
);

/**
 * The winner's radius of 20 is the die's 14 plus the gap of 6, which keeps the corners parallel.
 */
const styles = StyleSheet.create({
  lighter: { fontWeight: '700' },
  yellow: { color: YELLOW },
  counts: { ...rowStyle, justifyContent: 'flex-end', gap: 6 },
  home: {
    borderRadius: 6,
    borderWidth: 1.5,
    borderStyle: 'dashed',
    borderColor: YELLOW,
    backgroundColor: 'rgba(252, 211, 77, 0.2)',
  },
  theirHome: { textAlign: 'center' },
  comet: { backgroundColor: '#FFF3C4', boxShadow: '0 0 8px #FCD34D' },
  homeTag: {
    ...rowStyle,
    gap: 4,
    paddingHorizontal: 9,
    borderRadius: 11,
    borderWidth: 1,
    borderColor: YELLOW,
    backgroundColor: 'rgba(252, 211, 77, 0.22)',
  },
  tray: { borderRadius: 64, borderWidth: 1, borderColor: 'rgba(255, 220, 170, 0.18)' },
  rollTag: {
    ...rowStyle,
    justifyContent: 'center',
    gap: 6,
    borderRadius: 12,
    backgroundColor: 'rgba(255, 255, 255, 0.16)',
  },
  bigDie: {
    overflow: 'hidden',
    borderRadius: 14,
    boxShadow: '0 8px 14px rgba(20, 10, 2, 0.5), inset -2px -3px 0 rgba(0, 0, 0, 0.1)',
  },
  navyDie: { borderWidth: 1, borderColor: 'rgba(232, 93, 76, 0.55)' },
  winner: {
    borderRadius: 20,
    borderWidth: 3,
    borderColor: '#34D399',
    boxShadow: '0 0 16px rgba(52, 211, 153, 0.8), inset 0 0 10px rgba(52, 211, 153, 0.6)',
  },
  compare: { borderRadius: 12, backgroundColor: 'rgba(8, 4, 1, 0.6)' },
  starts: { ...rowStyle, justifyContent: 'center', gap: 7, borderRadius: 15 },
  double: {
    ...rowStyle,
    gap: 5,
    paddingLeft: 7,
    paddingRight: 11,
    borderRadius: 14,
    backgroundColor: 'rgba(8, 4, 1, 0.5)',
  },
});
