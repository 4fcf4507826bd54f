/*
 * Draws the six animated pictures of the guide, from the target score through the deal, the two
 * ways of taking a pile and the pişti to the final count. A scene takes no props and keeps no
 * state; it stacks absolutely placed layers, and a later layer covers an earlier one. The story is
 * told by timing: layers that must meet share one loop length, and their percentages are tuned to
 * each other across separate keyframe sets. Changing a landing or sweep time therefore means
 * adjusting the effects that follow it as well.
 */
import { StyleSheet, View } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { DecorativeText } from '../../ui/FixedSizeText';
import { LineIcon } from '../../ui/LineIcon';
import { keyframes, keyframesFromRows, kfFloat } from '../frame/keyframes';
import { A } from '../frame/Layer';
import { type CardCode, PlayingCard } from '../kit/playingCards';
import { at, bg, center, fill, getHeavyTextStyle, tiltStyle } from '../kit/sceneStyles';
import {
  Back,
  Burst,
  GainPill,
  GOLD_GRAD,
  GREEN_GRAD,
  HandSides,
  HitRing,
  LOOP_MS,
  NameTag,
  PILE_POSITION_STYLE,
  RIVAL_NAME,
  ScoreRow,
  Taken,
  Tap,
  Tiny,
  Trophy,
  Twinkle,
} from './parts';

// ---- 1: first to the target score

const GOAL_LOOP = 3200;
/**
 * Brightens between 58% and 66%, as the player's bar in ScoreRow arrives at 62%.
 */
const kfGoal = keyframes({ '0%, 58%, 100%': { opacity: 0.45 }, '66%, 90%': { opacity: 1 } });
/**
 * Pops in just after the goal line lights up, overshoots to 1.25 at 68% and settles by 74%. It
 * fades out by 100%, when the bars have shrunk back too.
 */
const kfCrown = keyframesFromRows({
  '0%, 60%': [0, 0, 6, 0, 0.4],
  '68%': [1, 0, 0, 0, 1.25],
  '74%, 90%': [1],
  '100%': [0],
});

/**
 * Also appended to the gold ring of the ace, so the middle card keeps the same depth as its
 * neighbours.
 */
const FAN_SHADOW = '0 8px 14px rgba(0, 0, 0, 0.35)';
/**
 * closest-side ends the fade at the edges of the box, so the 180 by 150 view shows no visible
 * border.
 */
const LIGHT = 'radial-gradient(closest-side, rgba(245, 197, 66, 0.42) 0%, rgba(245, 197, 66, 0) 100%)';

/**
 * Several positions depend on ScoreRow. The goal line at x 285 is the right end of the tracks, and
 * its height from 142 to 238 crosses both rows. The rival's bar stops at about 74 + 0.64 * 211 =
 * 209. The flag pole is drawn at 280 + 6 = 286, the middle of the 2 wide line, and the crown is
 * centred on x 42 and ends at y 146, right above the player's ring.
 */
export const Scene1 = () => (
  <>
    <View style={[at(89, 0, 180, 150), bg(LIGHT)]} />
    <A kf={kfFloat(6)} dur={3000} style={at(147, 26, 64, 64)}>
      <Trophy />
    </A>
    <Twinkle x={120} y={30} size={12} color="#FFE08A" dur={2200} />
    <Twinkle x={228} y={52} size={9} color="#FFFFFF" dur={2600} delay={-800} />
    <Twinkle x={214} y={20} size={10} color="#A7F3D0" dur={1900} delay={-1300} />
    <View style={[at(133, 98, 92, 24), center, styles.goal, bg(GOLD_GRAD)]}>
      <DecorativeText style={getHeavyTextStyle(12, 14, '#3B2A06', 0.6)}>101 PUAN</DecorativeText>
    </View>
    <ScoreRow y={146} value="101" mine />
    <ScoreRow y={198} value="64" />
    <A kf={kfGoal} dur={GOAL_LOOP} still={{ opacity: 1 }} style={at(285, 142, 2, 96)}>
      <Svg width={2} height={96}>
        <Path d="M1 0V96" stroke="#F5C542" strokeWidth={2} strokeDasharray="5 4" />
      </Svg>
    </A>
    <View style={at(280, 126, 16, 16)}>
      <Svg width={16} height={16}>
        <Path d="M6 16V2H15L12 6L15 10H6" stroke="#F5C542" strokeWidth={1.8} fill="rgba(245, 197, 66, 0.35)" />
      </Svg>
    </View>
    <A kf={kfCrown} dur={GOAL_LOOP} ease="ease-out" still={{ opacity: 1 }} style={at(30, 132, 24, 14)}>
      <Svg width={24} height={14}>
        <Path
          d="M2.5 12.5L3.8 3.2L8.8 7.8L12 1.2L15.2 7.8L20.2 3.2L21.5 12.5Z"
          fill="#F5C542"
          stroke="#B7791F"
          strokeLinejoin="round"
        />
      </Svg>
    </A>
    <A kf={kfFloat(6)} dur={3600} delay={-1000} style={fill}>
      <PlayingCard card="JH" both={false} shadow={FAN_SHADOW} style={[at(94, 262), tiltStyle(-14)]} />
      <PlayingCard card="10D" both={false} shadow={FAN_SHADOW} style={[at(206, 262), tiltStyle(14)]} />
      <PlayingCard
        card="AS"
        both={false}
        shadow={`0 0 0 1.5px rgba(245, 197, 66, 0.8), 0 0 18px rgba(245, 197, 66, 0.45), ${FAN_SHADOW}`}
        style={at(150, 254)}
      />
    </A>
  </>
);

// ---- 2: the deal

const DEAL_LOOP = 4000;

/** Keyframes that move several cards at once from the deck to their places. */
const dealKeyframes = (x: number, y: number, size: number, turn: number, startsAt: number, landsAt: number) =>
  keyframesFromRows({
    [startsAt > 0 ? `0%, ${startsAt}%` : '0%']: [0, x, y, turn, size],
    [`${startsAt + 5}%`]: [
      1,
      x * (1 - 5 / (landsAt - startsAt)),
      y * (1 - 5 / (landsAt - startsAt)),
      turn * 0.7,
      size + 0.1,
    ],
    [`${landsAt}%, 90%`]: [1],
    '100%': [0],
  });
/**
 * The offset puts the group on the deck at the start: its centre is 179,67, and adding -130,93
 * gives 49,160, the centre of the deck's top card. At 5% the cards are opaque and have covered
 * 5/22 of the way, so x is about -100.5 and y about 71.9. If a group moves in Scene2, its offset
 * has to be worked out again.
 */
const kfRival = dealKeyframes(-130, 93, 0.5, -16, 0, 22);
/**
 * Starts at 18%, before the rival's cards land at 22%, so the two deals overlap by 160 ms. The
 * centre 179,278 plus -130,-118 is again 49,160.
 */
const kfMine = dealKeyframes(-130, -118, 0.5, 16, 18, 40);
/**
 * Lands at 52%, which has to stay before the card flip that begins at 56%.
 */
const kfMiddle = dealKeyframes(-132, -3, 0.6, 0, 36, 52);
/**
 * First half of the flip: the back narrows to nothing by 61%. A change of width stands in for a
 * real turn in depth.
 */
const kfBackTurns = keyframes({
  '0%, 56%': { transform: [{ scaleX: 1 }] },
  '61%, 100%': { transform: [{ scaleX: 0 }] },
});
/**
 * Second half of the flip. It opens from 61%, exactly when the back has vanished, so the two sides
 * are not seen together.
 */
const kfFaceTurns = keyframes({
  '0%, 61%': { transform: [{ scaleX: 0 }] },
  '67%, 100%': { transform: [{ scaleX: 1 }] },
});

/**
 * Four different cards: the codes serve as React keys, and Scene2 has four tilt angles to pick
 * from by index. At steps of 40 with cards 50 wide, the hand fills 3 * 40 + 50 = 170, the width of
 * its layer.
 */
const MY_HAND: CardCode[] = ['AH', '7C', '10D', 'JS'];
/**
 * Colours the two shifted sheets under the top card, which make the deck look thick.
 */
const EDGES = 'linear-gradient(180deg, #FFFDF7 0%, #E6D5B3 100%)';

/**
 * The numbers shown agree with the cards drawn: four for the rival, four for the player and four
 * in the middle leave 52 - 12 = 40 in the deck. The middle group has three plain backs and a
 * fourth card with back and face in the same place, flipped by kfBackTurns and kfFaceTurns. That
 * flip is nested in the moving group, so it stays on the pile wherever the group is.
 */
export const Scene2 = () => (
  <>
    <View style={at(22, 122, 64, 110)}>
      <View style={[at(4, 6, 54, 76), styles.edge, styles.lowest, bg(EDGES)]} />
      <View style={[at(2, 3, 54, 76), styles.edge, bg(EDGES)]} />
      <Back w={54} h={76} pad={3} r={8} logo={30} />
      <View style={[at(34, -8, null, 20), styles.count, center]}>
        <DecorativeText style={getHeavyTextStyle(10.5, 12, '#121C33')}>40</DecorativeText>
      </View>
      <View style={[at(0, 88, 58), center]}>
        <DecorativeText style={getHeavyTextStyle(9.5, 12, '#F5C542', 1)}>DESTE</DecorativeText>
      </View>
    </View>
    <A kf={kfRival} dur={DEAL_LOOP} ease="ease-out" style={at(124, 34, 110, 66)}>
      {[-8, -3, 3, 8].map((turn, k) => (
        <View key={turn} style={[at(22 * k, 2), tiltStyle(turn), styles.fromAbove]}>
          <Back w={44} h={62} logo={24} />
        </View>
      ))}
    </A>
    <NameTag x={248} y={54} name={RIVAL_NAME} label={`${RIVAL_NAME} · 4`} />
    <A kf={kfMiddle} dur={DEAL_LOOP} ease="ease-out" style={at(152, 120, 58, 84)}>
      {[
        [6, 6, 11],
        [-4, 4, -10],
        [3, 3, 4],
      ].map(([x, y, turn]) => (
        <View key={x} style={[at(x, y), tiltStyle(turn)]}>
          <Back w={54} h={76} pad={3} r={8} glow={false} />
        </View>
      ))}
      <View style={[at(2, 2, 54, 76), tiltStyle(-3)]}>
        <A kf={kfBackTurns} dur={DEAL_LOOP} still={false} style={fill}>
          <Back w={54} h={76} pad={3} r={8} logo={30} />
        </A>
        <A kf={kfFaceTurns} dur={DEAL_LOOP} style={fill}>
          <PlayingCard
            card="8S"
            w={54}
            shadow="0 0 0 1.5px rgba(255, 236, 170, 0.85), 0 0 18px rgba(245, 197, 66, 0.5), 0 8px 14px rgba(0, 0, 0, 0.4)"
          />
        </A>
      </View>
    </A>
    <View style={[at(124, 214, 114, 20), center, styles.middleNote]}>
      <DecorativeText style={getHeavyTextStyle(10, 12, '#FDE68A')}>3 kapalı · 1 açık</DecorativeText>
    </View>
    <A kf={kfMine} dur={DEAL_LOOP} ease="ease-out" style={at(94, 240, 170, 76)}>
      {MY_HAND.map((card, k) => (
        <View key={card} style={[at(40 * k, 4), tiltStyle([-9, -3, 3, 9][k]), styles.fromBelow]}>
          <PlayingCard card={card} w={50} both={false} shadow="0 6px 12px rgba(0, 0, 0, 0.35)" />
        </View>
      ))}
    </A>
    <NameTag x={276} y={272} name="Sen" label="Sen · 4" mine />
  </>
);

// ---- 3 and 4: taking the pile

const kfTag = keyframesFromRows({ '0%, 34%': [0, 0, 8, 0, 0.8], '40%, 56%': [1], '62%, 100%': [0, 0, -6] });

/**
 * One card of a pile, placed relative to the corner of the pile's layer rather than the scene.
 */
interface PileCard {
  card: CardCode;
  x: number;
  y: number;
  /**
   * Tilt in degrees.
   */
  turn: number;
}

/**
 * Paints cards in array order and then top, so the last entries lie higher and top covers them.
 * The codes are used as keys and must not repeat within cards. The pile has no movement of its
 * own; the layer around it sweeps it as a whole.
 */
const Pile = ({ cards, top }: { cards: readonly PileCard[]; top: PileCard }) => (
  <>
    {cards.map(({ card, x, y, turn }) => (
      <PlayingCard
        key={card}
        card={card}
        both={false}
        shadow="0 4px 8px rgba(0, 0, 0, 0.35)"
        style={[at(x, y), tiltStyle(turn)]}
      />
    ))}
    <PlayingCard card={top.card} style={[at(top.x, top.y), tiltStyle(top.turn)]} />
  </>
);

/**
 * The pile rests until 58%, then shrinks and fades towards the won cards: its centre 179,141 plus
 * 118,150 is 297,291, inside the box of Taken. It returns to its place by 92% while still
 * invisible and fades in there, ready for the next loop. Without the 92% row the pile would be
 * seen flying back.
 */
const kfSweep3 = keyframesFromRows({
  '0%, 58%, 100%': [1],
  '76%': [0, 118, 150, 24, 0.4],
  '92%': [0],
});
/**
 * The card waits 136 below the pile, in the gap between the HandSides cards, where scale 0.93
 * makes the 58 wide layer about 54, their width. It swings out to the left and lands at 34%. From
 * 58% to 76% it uses the times and target of kfSweep3, so it leaves together with the pile. The
 * jump back to the hand is hidden, because opacity is 0 at both ends of the loop.
 */
const kfThrow3 = keyframesFromRows({
  '0%': [0, 0, 143, 0, 0.93],
  '6%, 14%': [1, 0, 136, 0, 0.93],
  '24%': [1, -34, 62, -14, 1.1],
  '34%, 58%': [1, 0, 0, 8],
  '76%, 100%': [0, 118, 150, 30, 0.4],
});

/**
 * Two cards below the 7H. With the 7H and the thrown 7C that makes four, the number on the "+4
 * kart" pill.
 */
const SAME: PileCard[] = [
  { card: '3S', x: -14, y: 8, turn: -16 },
  { card: 'QD', x: 12, y: 4, turn: 13 },
];

/**
 * The thrown 7C comes after the pile and the side cards, so it passes over them, and the tap ring
 * is painted last. The still pose turns the card by 8 degrees, the angle at which kfThrow3 lands
 * it; keep the two equal.
 */
export const Scene3 = () => (
  <>
    <HitRing color="#6EE7B7" glow="rgba(52, 211, 153, 0.7)" />
    <A kf={kfSweep3} dur={LOOP_MS} style={PILE_POSITION_STYLE}>
      <Pile cards={SAME} top={{ card: '7H', x: 0, y: 0, turn: -4 }} />
    </A>
    <A
      kf={kfTag}
      dur={LOOP_MS}
      ease="ease-out"
      still={{ opacity: 1 }}
      style={[at(124, 58, 110, 24), center, styles.takes, bg(GREEN_GRAD)]}
    >
      <DecorativeText style={getHeavyTextStyle(11, 13, '#FFFFFF', 0.5)}>7 = 7 · ALIR</DecorativeText>
    </A>
    <HandSides left="KS" right="4D" />
    <Taken />
    <GainPill label="+4 kart" />
    <A kf={kfThrow3} dur={LOOP_MS} still={{ transform: [{ rotate: '8deg' }] }} style={PILE_POSITION_STYLE}>
      <PlayingCard
        card="7C"
        shadow="0 0 0 2px #6EE7B7, 0 0 20px rgba(52, 211, 153, 0.75), 0 10px 16px rgba(0, 0, 0, 0.45)"
      />
    </A>
    <Tap />
  </>
);

/**
 * The trails show from 64% to 80%, the part of kfSweep4 in which the pile flies away.
 */
const kfTrails = keyframes({ '0%, 60%, 90%, 100%': { opacity: 0 }, '64%, 80%': { opacity: 1 } });
/**
 * At 64% the pile pulls back a little to the upper left before it shoots off to the won cards,
 * which gives the larger capture more force. As in kfSweep3, it resets while invisible.
 */
const kfSweep4 = keyframesFromRows({
  '0%, 58%, 100%': [1],
  '64%': [1, -10, -4, -3],
  '80%': [0, 130, 150, 28, 0.35],
  '92%': [0],
});
/**
 * Works like kfThrow3 with a harder landing: the card is still enlarged to 1.1 at 32% and hits at
 * 36%. Its offsets at 64% and 80% repeat those of kfSweep4, so that the jack moves with the pile;
 * edit both sets together.
 */
const kfThrow4 = keyframesFromRows({
  '0%': [0, 0, 143, 0, 0.93],
  '6%, 14%': [1, 0, 136, 0, 0.93],
  '24%': [1, -30, 60, -16, 1.12],
  '32%': [1, 0, -6, 6, 1.1],
  '36%, 58%': [1, 0, 0, 4],
  '64%': [1, -10, -4, 1],
  '80%, 100%': [0, 130, 150, 30, 0.35],
});

/**
 * Four cards spread to both sides so that they stay visible around the king. With the KH and the
 * thrown JS this makes the six of "+6 kart".
 */
const CROWDED: PileCard[] = [
  { card: '3S', x: -48, y: 14, turn: -24 },
  { card: '9C', x: -26, y: -2, turn: -11 },
  { card: '5H', x: 48, y: 14, turn: 26 },
  { card: 'QD', x: 26, y: -4, turn: 14 },
];
/**
 * Gold ring, glow and drop shadow for the card that decides the trick: the jack in Scene4 and the
 * 9D in Scene5.
 */
const GOLDEN = '0 0 0 2px #FDE68A, 0 0 22px rgba(245, 197, 66, 0.8), 0 10px 16px rgba(0, 0, 0, 0.45)';

/**
 * The trails are drawn in scene coordinates on a 358 by 330 canvas and end inside the box of
 * Taken, so they have to be redrawn if that box moves. They come before the pile, which therefore
 * flies over them. The label uses kfTag and is readable from 40% to 56%, between the landing at
 * 36% and the start of the sweep at 58%.
 */
export const Scene4 = () => (
  <>
    <HitRing color="#FDE68A" glow="rgba(245, 197, 66, 0.75)" />
    <A kf={kfTrails} dur={LOOP_MS} still={false} style={fill}>
      <Svg width={358} height={330} fill="none" strokeLinecap="round">
        <Path d="M150 132C214 112 286 160 306 268" stroke="#6EE7B7" strokeWidth={5} />
        <Path d="M168 152C222 142 272 182 288 262" stroke="#FFFFFF" strokeOpacity={0.55} strokeWidth={2.5} />
      </Svg>
    </A>
    <A kf={kfSweep4} dur={LOOP_MS} style={PILE_POSITION_STYLE}>
      <Pile cards={CROWDED} top={{ card: 'KH', x: 0, y: 2, turn: -2 }} />
    </A>
    <A
      kf={kfTag}
      dur={LOOP_MS}
      ease="ease-out"
      still={{ opacity: 1 }}
      style={[
        at(104, 52, 150, 24),
        center,
        styles.takes,
        styles.takesAll,
        bg('linear-gradient(180deg, #FFE08A 0%, #F5A524 100%)'),
      ]}
    >
      <DecorativeText style={getHeavyTextStyle(11, 13, '#3B2A06', 0.5)}>VALE HEPSİNİ ALIR</DecorativeText>
    </A>
    <HandSides left="2H" right="6C" />
    <Taken />
    <GainPill label="+6 kart" />
    <A kf={kfThrow4} dur={LOOP_MS} still={{ transform: [{ rotate: '4deg' }] }} style={PILE_POSITION_STYLE}>
      <PlayingCard card="JS" shadow={GOLDEN} />
    </A>
    <Tap />
  </>
);

// ---- 5: the pişti

const kfFloor = keyframes({ '0%, 96%, 100%': { opacity: 0 }, '6%, 88%': { opacity: 1 } });
/**
 * Unlike the other throws, this card lands at 38% and stays until 88%, leaving time for the word
 * and the points. It then fades out on the spot, and the jump back to the hand happens at opacity
 * 0.
 */
const kfThrow5 = keyframesFromRows({
  '0%': [0, 0, 143, 0, 0.93],
  '6%, 14%': [1, 0, 136, 0, 0.93],
  '26%': [1, 30, 60, 20, 1.12],
  '34%': [1, 4, -4, 14, 1.08],
  '38%, 88%': [1, 0, 0, 12],
  '96%, 100%': [0, 0, 0, 12, 0.9],
});
/**
 * The rays appear as the card lands and keep turning slowly, from 12 to 48 degrees, while they are
 * visible.
 */
const kfRays = keyframesFromRows({
  '0%, 34%': [0, 0, 0, 0, 0.3],
  '42%': [1, 0, 0, 12],
  '82%': [0.85, 0, 0, 48, 1.06],
  '92%, 100%': [0, 0, 0, 56, 1.1],
});
/**
 * A short flash that peaks at 39%, one percent after the landing in kfThrow5, and grows as it
 * fades.
 */
const kfFlash = keyframesFromRows({ '0%, 35%': [0, 0, 0, 0, 0.4], '39%': [1], '62%, 100%': [0, 0, 0, 0, 1.5] });
/**
 * The word springs in: it overshoots to 1.22, dips to 0.94 and rests from 55% to 86%. The rows
 * keep the tilt of -4 degrees from 44% on, so just the size bounces.
 */
const kfWord = keyframesFromRows({
  '0%, 36%': [0, 0, 0, -8, 0.2],
  '44%': [1, 0, 0, -4, 1.22],
  '50%': [1, 0, 0, -4, 0.94],
  '55%, 86%': [1, 0, 0, -4],
  '94%, 100%': [0, 0, 0, -4],
});
/**
 * The points pop up beside the card, wait until 56% and then fly to the score at the top right.
 * Moving by 84,-82 from 196,124 brings the corner to 280,42, at the lower edge of the score box.
 * The arrival from 78% to 84% sets the times of the score change below.
 */
const kfPoints = keyframesFromRows({
  '0%, 44%': [0, 0, 10, 0, 0.6],
  '50%': [1, 0, 0, 0, 1.2],
  '56%': [1, 0, -4],
  '78%': [1, 78, -76, 0, 0.75],
  '84%, 100%': [0, 84, -82, 0, 0.6],
});
/**
 * The old score rises and fades from 78% to 84%, as the points arrive.
 */
const kfOldScore = keyframesFromRows({ '0%, 78%': [1], '84%, 100%': [0, 0, -8] });
/**
 * The new score begins at 80%, so the two numbers cross briefly instead of leaving the box empty.
 * It peaks at 86%, together with the outline.
 */
const kfNewScore = keyframesFromRows({ '0%, 80%': [0, 0, 8, 0, 0.8], '86%': [1, 0, 0, 0, 1.25], '92%, 100%': [1] });
const kfOutline = keyframes({ '0%, 78%, 100%': { opacity: 0 }, '86%': { opacity: 1 } });

/**
 * In its 160 by 160 box closest-side gives a round flash of radius 80 that is transparent at the
 * edge.
 */
const WHITE_FLASH =
  'radial-gradient(closest-side, rgba(255, 255, 255, 0.85) 0%, rgba(167, 243, 208, 0.45) 40%, rgba(167, 243, 208, 0) 100%)';

/**
 * Rays and flash are centred on the pile, 49 + 130 and 99 + 80 both giving 179 across, and come
 * before the cards so that they shine from behind. The old and new score fill the same box, whose
 * hidden overflow clips them as they slide. The numbers have to agree: 24 plus the 10 points is
 * 34.
 */
export const Scene5 = () => (
  <>
    <View style={[at(232, 14, 112, 30), styles.score]}>
      <A kf={kfOutline} dur={LOOP_MS} still={false} style={[fill, styles.outline]} />
      <DecorativeText style={getHeavyTextStyle(11, 13, '#D1FAE5')}>Sen</DecorativeText>
      <View style={[styles.number, bg(GREEN_GRAD)]}>
        <A kf={kfOldScore} dur={LOOP_MS} still={false} style={[fill, center]}>
          <DecorativeText style={getHeavyTextStyle(14, 16, '#FFFFFF')}>24</DecorativeText>
        </A>
        <A kf={kfNewScore} dur={LOOP_MS} still={{ opacity: 1 }} style={[fill, center]}>
          <DecorativeText style={getHeavyTextStyle(14, 16, '#FFFFFF')}>34</DecorativeText>
        </A>
      </View>
    </View>
    <A kf={kfRays} dur={LOOP_MS} ease="ease-out" still={false} style={at(49, 11, 260, 260)}>
      <Burst size={260} />
    </A>
    <A kf={kfFlash} dur={LOOP_MS} ease="ease-out" still={false} style={[at(99, 61, 160, 160), bg(WHITE_FLASH)]} />
    <A kf={kfFloor} dur={LOOP_MS} style={at(148, 102, 58, 82)}>
      <PlayingCard card="9S" style={tiltStyle(-8)} />
    </A>
    <HandSides left="3H" right="5C" />
    <A kf={kfThrow5} dur={LOOP_MS} still={{ transform: [{ rotate: '12deg' }] }} style={PILE_POSITION_STYLE}>
      <PlayingCard card="9D" shadow={GOLDEN} />
    </A>
    <A
      kf={kfWord}
      dur={LOOP_MS}
      ease="ease-out"
      still={{ transform: [{ rotate: '-4deg' }] }}
      style={[at(0, 44, 358, 50), center]}
    >
      <DecorativeText style={[getHeavyTextStyle(40, 50, '#F5C542', 1), styles.word]}>PİŞTİ!</DecorativeText>
    </A>
    <A
      kf={kfPoints}
      dur={LOOP_MS}
      ease="ease-out"
      still={{ opacity: 1 }}
      style={[at(196, 124, null, 30), center, styles.points, bg(GREEN_GRAD)]}
    >
      <DecorativeText style={getHeavyTextStyle(17, 20, '#FFFFFF')}>+10</DecorativeText>
    </A>
    <Twinkle x={82} y={92} size={14} color="#FFE08A" dur={1600} />
    <Twinkle x={266} y={112} size={10} color="#FFFFFF" dur={1900} delay={-600} />
    <Twinkle x={100} y={196} size={12} color="#A7F3D0" dur={2200} delay={-1100} />
    <Twinkle x={252} y={204} size={9} color="#FFE08A" dur={1700} delay={-300} />
    <Tap />
  </>
);

// ---- 6: the count

const COUNT_LOOP = 4200;
/**
 * The order matters, because Scene6 pairs a row with KF_ROWS and ICONS by index. The first row
 * adds cards rather than points and is left out of the sum: 3 + 2 + 3 + 2 + 3 = 13, the total
 * shown at the bottom.
 */
const ROWS = [
  { label: 'Son alan kalanları alır', value: '+3 kart', isCards: true },
  { label: 'En çok kart · 28', value: '+3' },
  { label: 'Sinek ikilisi', value: '+2' },
  { label: 'Karo onlusu', value: '+3' },
  { label: 'As × 2', value: '+2' },
  { label: 'Vale × 3', value: '+3' },
];
/**
 * Builds one keyframe set per row, so that the rows enter one after the other from the left and
 * leave together after 92%.
 */
const KF_ROWS = ROWS.map((_, i) => {
  // Rows start 11% apart, or 462 ms. The sixth starts at 4 + 55 = 59% and is in place at 65%,
  // before the total appears from 70%; a seventh row would start at 70% and collide with it.
  const start = 4 + 11 * i;
  return keyframesFromRows({ [`0%, ${start}%`]: [0, -14], [`${start + 6}%, 92%`]: [1], '100%': [0] });
});
/**
 * One icon per entry of ROWS, in the same order. A row inserted there needs its icon at the same
 * index here, or the pictures below it shift.
 */
const ICONS = [
  <View key="tray" style={[fill, center]}>
    <LineIcon d="M4 14V19H20V14M12 3V13M8 9.5L12 13.5L16 9.5" size={22} color="#6EE7B7" strokeWidth={2.2} />
  </View>,
  <View key="deck" style={fill}>
    <View style={[at(6, 3), tiltStyle(10)]}>
      <Back w={20} h={27} pad={1.5} r={4} glow={false} />
    </View>
    <View style={at(1, 1)}>
      <Back w={20} h={27} pad={1.5} r={4} />
    </View>
  </View>,
  <Tiny key="2" card="2C" />,
  <Tiny key="10" card="10D" />,
  <View key="aces" style={fill}>
    <Tiny card="AS" x={0} rot={-8} />
    <Tiny card="AH" x={6} y={1} rot={8} />
  </View>,
  <Tiny key="jack" card="JC" />,
];
/**
 * Waits for the last row, then pops to 1.08 and settles. It holds until 92% like the rows, so the
 * whole count disappears at once.
 */
const kfTotal = keyframesFromRows({
  '0%, 70%': [0, 0, 0, 0, 0.7],
  '76%': [1, 0, 0, 0, 1.08],
  '82%, 92%': [1],
  '100%': [0],
});

/**
 * Rows are 34 apart and 30 high, so the sixth ends at 8 + 170 + 30 = 208 and leaves the same
 * margin of 8 in the panel of 216 as at the top. The total and the "+13" are fixed text and are
 * not calculated from ROWS.
 */
export const Scene6 = () => (
  <>
    <View style={[at(190, 21, 152), styles.right]}>
      <DecorativeText style={getHeavyTextStyle(10, 12, '#A7F3D0', 1)}>EL SONU SAYIMI</DecorativeText>
    </View>
    <View style={[at(20, 50, 318, 216), styles.panel]}>
      {ROWS.map(({ label, value, isCards }, i) => (
        <A
          key={label}
          kf={KF_ROWS[i]}
          dur={COUNT_LOOP}
          ease="ease-out"
          style={[at(10, 8 + 34 * i, 298, 30), styles.countRow]}
        >
          <View style={styles.slot}>{ICONS[i]}</View>
          <DecorativeText numberOfLines={1} style={[getHeavyTextStyle(13, 16, '#F4FBF7'), styles.label]}>
            {label}
          </DecorativeText>
          <View style={[styles.value, isCards && styles.plainValue]}>
            <DecorativeText style={getHeavyTextStyle(12, 14, isCards ? '#FFFFFF' : '#A7F3D0')}>{value}</DecorativeText>
          </View>
        </A>
      ))}
    </View>
    <A
      kf={kfTotal}
      dur={COUNT_LOOP}
      ease="ease-out"
      still={{ opacity: 1 }}
      style={[
        at(64, 278, 230, 40),
        styles.total,
        bg('linear-gradient(180deg, rgba(245, 197, 66, 0.26) 0%, rgba(245, 197, 66, 0.1) 100%)'),
      ]}
    >
      <DecorativeText style={getHeavyTextStyle(11, 13, '#FDE68A', 1)}>EL PUANI</DecorativeText>
      <View style={[styles.sum, center, bg(GREEN_GRAD)]}>
        <DecorativeText style={getHeavyTextStyle(18, 20, '#FFFFFF')}>+13</DecorativeText>
      </View>
    </A>
    <Twinkle x={44} y={284} size={12} color="#FFE08A" dur={1800} />
    <Twinkle x={304} y={290} size={10} color="#FFFFFF" dur={2100} delay={-700} />
  </>
);

/**
 * Spread into score, countRow and total. The const assertion keeps the literal types that React
 * Native's style types require; plain strings would be rejected.
 */
const line = { flexDirection: 'row', alignItems: 'center' } as const;

/**
 * The origins of fromAbove and fromBelow lie below the card's lower edge, so the tilts spread the
 * cards like a held fan. The flexible label pushes the value in a count row to the right edge. The
 * negative margin of outline lets it reach over the 1 wide border of the score box.
 */
const styles = StyleSheet.create({
  goal: { borderRadius: 12, boxShadow: '0 6px 12px rgba(0, 0, 0, 0.3), inset 0 1px 0 rgba(255, 255, 255, 0.6)' },
  edge: { borderRadius: 8, boxShadow: '0 2px 0 #A3845A' },
  lowest: { boxShadow: '0 2px 0 #A3845A, 0 8px 12px rgba(0, 0, 0, 0.45)' },
  count: {
    minWidth: 24,
    paddingHorizontal: 4,
    borderRadius: 10,
    borderWidth: 1.5,
    borderColor: '#FFF1C2',
    backgroundColor: '#F5C542',
    boxShadow: '0 2px 4px rgba(0, 0, 0, 0.4)',
  },
  fromAbove: { transformOrigin: '50% 120%' },
  fromBelow: { transformOrigin: '50% 130%' },
  middleNote: {
    borderRadius: 10,
    borderWidth: 1,
    borderColor: 'rgba(245, 197, 66, 0.4)',
    backgroundColor: 'rgba(2, 26, 18, 0.6)',
  },
  takes: {
    borderRadius: 12,
    borderWidth: 1,
    borderColor: 'rgba(236, 253, 245, 0.75)',
    boxShadow: '0 6px 14px rgba(0, 0, 0, 0.35), 0 0 14px rgba(52, 211, 153, 0.6)',
  },
  takesAll: { borderColor: '#FFF7D6' },
  score: {
    ...line,
    justifyContent: 'space-between',
    paddingLeft: 12,
    paddingRight: 3,
    borderRadius: 15,
    borderWidth: 1,
    borderColor: 'rgba(245, 197, 66, 0.55)',
    backgroundColor: 'rgba(2, 26, 18, 0.66)',
    boxShadow: '0 4px 10px rgba(0, 0, 0, 0.3)',
  },
  outline: {
    margin: -1,
    borderRadius: 15,
    borderWidth: 2,
    borderColor: 'rgba(245, 197, 66, 0.7)',
    boxShadow: '0 0 24px rgba(245, 197, 66, 0.8)',
  },
  number: { width: 44, height: 22, overflow: 'hidden', borderRadius: 11 },
  word: { textShadowColor: '#7A4F00', textShadowOffset: { width: 0, height: 3 }, textShadowRadius: 1 },
  points: {
    paddingHorizontal: 11,
    borderRadius: 15,
    borderWidth: 1.5,
    borderColor: '#ECFDF5',
    boxShadow: '0 6px 14px rgba(0, 0, 0, 0.35), 0 0 18px rgba(52, 211, 153, 0.75)',
  },
  right: { alignItems: 'flex-end' },
  panel: {
    borderRadius: 18,
    borderWidth: 1,
    borderColor: 'rgba(167, 243, 208, 0.18)',
    backgroundColor: 'rgba(2, 28, 19, 0.45)',
  },
  countRow: { ...line, gap: 10 },
  slot: { width: 26, height: 30 },
  label: { flex: 1, fontWeight: '700' },
  value: {
    height: 22,
    justifyContent: 'center',
    paddingHorizontal: 9,
    borderRadius: 11,
    borderWidth: 1,
    borderColor: 'rgba(110, 231, 183, 0.55)',
    backgroundColor: 'rgba(52, 211, 153, 0.22)',
  },
  plainValue: { borderColor: 'rgba(255, 255, 255, 0.22)', backgroundColor: 'rgba(255, 255, 255, 0.1)' },
  total: {
    ...line,
    justifyContent: 'space-between',
    paddingLeft: 18,
    paddingRight: 4,
    borderRadius: 20,
    borderWidth: 1.5,
    borderColor: 'rgba(245, 197, 66, 0.75)',
    boxShadow: '0 0 22px rgba(245, 197, 66, 0.35)',
  },
  sum: { height: 30, paddingHorizontal: 14, borderRadius: 15, boxShadow: '0 0 12px rgba(52, 211, 153, 0.7)' },
});
