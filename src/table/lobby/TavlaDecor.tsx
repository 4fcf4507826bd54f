/*
 * Draws the decoration for a Tavla lobby: two stacks of checkers on the left, a small board in the
 * middle and a pair of dice on the right, with tags that state the rules. The board's shapes are
 * SVG path strings built once, when the module loads, from a few shared measurements. The
 * component just places the parts at fixed felt coordinates and passes the goal and the seat
 * counts to the badge and the pill. Later elements cover earlier ones, so each glow comes before
 * the object it lights.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import Svg, { Ellipse, Path, Rect } from 'react-native-svg';
import { dot } from '../gameGlyphs';
import {
  FELT_GOLD_COLOR,
  FillPill,
  GlowOval,
  LobbySceneCaption,
  LobbySceneTag,
  MatchGoalBadge,
  OvalRing,
  Sparkles,
} from './feltParts';
import { DieFace } from './lobbyIcons';
import { abs, type LobbyFelt } from './lobbyLooks';
import { Bob, Pulse } from './lobbyMotion';

/**
 * `top` fills a checker's face, `edge` outlines it and `side` colours its thickness.
 * `CheckerStack` takes its type from `IVORY`, so `NIGHT` needs the same keys.
 */
const IVORY = { top: '#FBF3E0', edge: '#D9C6A0', side: '#B79E70' };
const NIGHT = { top: '#2B3F68', edge: '#4E6799', side: '#141F38' };

interface TavlaDecorProps {
  felt: LobbyFelt;
  /**
   * Put into the badge as it is: 5 gives "5 PUANA KADAR".
   */
  target: number;
  filled: number;
  n: number;
}

export const TavlaDecor = memo(function TavlaDecor({ felt, target, filled, n }: TavlaDecorProps) {
  return (
    <>
      <OvalRing
        rx={146}
        ry={78}
        fill="rgba(38,18,4,0.30)"
        edge={felt.line}
        band="rgba(252,211,77,0.07)"
        dots="rgba(252,211,77,0.5)"
      />
      <MatchGoalBadge felt={felt} text={`${target} PUANA KADAR`} />

      <View accessible accessibilityLabel="Taşlar: 15 fildişi, 15 lacivert" style={styles.checkers}>
        <View style={styles.stacks}>
          <CheckerStack count={5} look={IVORY} />
          <CheckerStack count={5} look={NIGHT} />
        </View>
        <LobbySceneTag text="15 TAŞ" color={FELT_GOLD_COLOR} background={felt.shade} style={styles.centredTag} />
      </View>

      <Pulse duration={2600} style={abs(88, 92)}>
        <GlowOval w={190} h={150} color="rgba(245,158,11,0.48)" mid="rgba(245,158,11,0.16)" />
      </Pulse>
      <View accessible accessibilityLabel="Tavla tahtası" style={styles.board}>
        <MiniBoard />
      </View>
      <View style={styles.boardTag}>
        <LobbySceneTag text="24 HANE · KATLAMA YOK" color="#FDE68A" background={felt.shade} style={styles.centred} />
      </View>

      <Pulse duration={2200} style={abs(252, 106)}>
        <GlowOval w={106} h={90} color="rgba(255,197,66,0.42)" mid="rgba(255,197,66,0.12)" />
      </Pulse>
      <Bob style={styles.dice}>
        <View style={[styles.die, { transform: [{ rotate: '-10deg' }] }]}>
          <DieFace value={6} />
        </View>
        <View style={[styles.die, styles.second, { transform: [{ rotate: '8deg' }] }]}>
          <DieFace value={5} />
        </View>
      </Bob>
      <View style={styles.captionRow}>
        <LobbySceneCaption text="Büyük atan başlar" color="#FDE9C8" background={felt.shade} />
      </View>
      <Sparkles
        pale="#FCD34D"
        at={[
          [251, 122],
          [346, 160],
          [310, 110],
        ]}
      />
      <FillPill felt={felt} filled={filled} n={n} edge="rgba(252,211,77,0.4)" />
    </>
  );
});

interface CheckerStackProps {
  count: number;
  look: typeof IVORY;
}

/**
 * Vertical distance between neighbouring checkers in a stack. It also sets the height of the
 * drawing, so a larger step isn't cut off.
 */
const CHECKER_STEP = 6;

/** A stack of checkers seen from slightly above. The top one is drawn last. */
const CheckerStack = ({ count, look }: CheckerStackProps) => (
  <Svg width={32} height={24 + CHECKER_STEP * count}>
    {Array.from({ length: count }, (_, index) => {
      // Counts from the bottom up: in a stack of 5, index 0 is at 36 and index 4 at 12. The top
      // checker is at 12 for any count, which is why the ring after the loop can use a fixed
      // position.
      const cy = 12 + CHECKER_STEP * (count - 1 - index);
      // The side is the same ellipse 5 points lower and must come first, so that the face covers
      // all but its lower edge. For the lowest of 5 checkers it ends at 36 + 5 + 9.5 = 50.5,
      // inside the height of 54.
      return [
        <Ellipse key={`side${cy}`} cx={16} cy={cy + 5} rx={15} ry={9.5} fill={look.side} />,
        <Ellipse key={`top${cy}`} cx={16} cy={cy} rx={15} ry={9.5} fill={look.top} stroke={look.edge} />,
      ];
    })}
    <Ellipse cx={16} cy={12} rx={9} ry={5.4} fill="none" stroke={look.edge} />
  </Svg>
);

/**
 * The halves span x 8 to 60 and 70 to 122, and y 8 to 88. That leaves a border of 8 on all sides
 * and a bar of 10 in the middle, so changing one size means adjusting the others.
 */
const BOARD_W = 130;
const BOARD_H = 96;
const HALF = { y: 8, width: 52, height: 80 };
const LEFT_HALF_X = 8;
const RIGHT_HALF_X = 70;
/**
 * Six points fill a half, so each is about 8.67 wide.
 */
const POINT_W = HALF.width / 6;
const COPPER = '#C2702C';
const NAVY_POINT = '#2B3F68';

/** SVG path of every other point in one half of the board, along its top or bottom edge. */
const points = (x: number, top: boolean, first: number) =>
  [0, 2, 4]
    .map((index) => {
      // `first` is 0 or 1 and shifts the triangles by one point. In the left half with `first` 1,
      // they start at about 16.7, 34 and 51.3. The tips reach 31 inwards, to y 39 from the top and
      // y 57 from the bottom, so facing points don't touch.
      const left = x + (index + first) * POINT_W;
      const base = top ? HALF.y : HALF.y + HALF.height;
      return `M${left} ${base}h${POINT_W}l${-POINT_W / 2} ${top ? 31 : -31}Z`;
    })
    .join('');

/**
 * The bottom edge uses the opposite offset, so points that face each other differ in colour. Each
 * call gives 12 triangles, and the calls with 0 and 1 together cover all 24 points without
 * overlap.
 */
const allPoints = (first: number) =>
  [LEFT_HALF_X, RIGHT_HALF_X].map((x) => points(x, true, first) + points(x, false, 1 - first)).join('');

/** SVG path of `count` checkers on a point, stacked from the board's edge. */
const checkers = (halfX: number, index: number, top: boolean, count: number) =>
  Array.from({ length: count }, (_, row) => {
    // The first checker sits 4.6 from the edge and the next ones 8.4 further in, so a stack of 3
    // at the top has its centres at y 12.6, 21 and 29.4. At the bottom the distance is subtracted
    // from 88 instead.
    const distance = 4.6 + 8.4 * row;
    return dot(halfX + (index + 0.5) * POINT_W, top ? HALF.y + distance : HALF.y + HALF.height - distance, 4.1);
  }).join('');

/**
 * Five checkers of each colour. No two calls here share a half, an index and an edge; if they did,
 * their stacks would be drawn over each other.
 */
const IVORY_CHECKERS =
  checkers(LEFT_HALF_X, 0, false, 2) + checkers(RIGHT_HALF_X, 3, false, 1) + checkers(RIGHT_HALF_X, 5, true, 2);
const NAVY_CHECKERS = checkers(LEFT_HALF_X, 5, true, 3) + checkers(RIGHT_HALF_X, 1, false, 2);

/**
 * Painted from back to front: wooden frame, inner field, the two halves, points, then checkers.
 */
const MiniBoard = () => (
  <Svg width={BOARD_W} height={BOARD_H}>
    <Rect width={BOARD_W} height={BOARD_H} rx={9} fill="#5B3516" />
    <Rect x={1.5} y={1.5} width={BOARD_W - 3} height={BOARD_H - 3} rx={8} fill="none" stroke="#8F5A2A" />
    <Rect
      x={5}
      y={5}
      width={BOARD_W - 10}
      height={BOARD_H - 10}
      rx={5}
      fill="#2E1A0B"
      stroke="#F5C542"
      strokeWidth={0.8}
    />
    <Rect x={LEFT_HALF_X} {...HALF} rx={2} fill="#F0DDB8" />
    <Rect x={RIGHT_HALF_X} {...HALF} rx={2} fill="#F0DDB8" />
    <Path d={allPoints(0)} fill={COPPER} />
    <Path d={allPoints(1)} fill={NAVY_POINT} />
    <Path d={IVORY_CHECKERS} fill={IVORY.top} stroke={IVORY.side} strokeWidth={0.9} />
    <Path d={NAVY_CHECKERS} fill="#1B2A4A" stroke="#6F88BA" strokeWidth={0.9} />
  </Svg>
);

/**
 * The board, its tag and its glow are centred on x 183, for example 118 + 130 / 2, and the dice
 * and their caption on 304. Moving one of a group means moving the others, including the glow
 * offsets set in the component. The dice take 34 + 5 + 34 = 73 of the row's 76 points.
 */
const styles = StyleSheet.create({
  checkers: { ...abs(20, 124, 72), alignItems: 'center' },
  stacks: { flexDirection: 'row', gap: 3 },
  centredTag: { alignSelf: 'center', height: 16, marginTop: 3, paddingHorizontal: 7 },
  board: { ...abs(118, 112, BOARD_W, BOARD_H), borderRadius: 9, boxShadow: '0 8px 16px rgba(0,0,0,0.5)' },
  boardTag: abs(93, 216, 180),
  centred: { alignSelf: 'center' },
  dice: { ...abs(266, 130, 76, 40), flexDirection: 'row' },
  die: {
    width: 34,
    height: 34,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 8,
    borderBottomWidth: 2,
    borderColor: '#D9C6A0',
    backgroundColor: '#FFF8EA',
    boxShadow: '0 4px 7px rgba(0,0,0,0.4)',
  },
  second: { marginLeft: 5, marginTop: 5 },
  captionRow: { ...abs(244, 180, 120), alignItems: 'center' },
});
