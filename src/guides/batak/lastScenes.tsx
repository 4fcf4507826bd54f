/*
 * Draws three looping, hand-timed scenes of a card game guide: a trump taking a trick, a hand that
 * must follow suit and go higher, and the scoring of a failed bid. The keyframes are built once at
 * module load, and every animated piece in a scene gets the same loop length, so percentages can
 * be compared directly between tracks. Nothing coordinates the pieces at run time: the story holds
 * only because the percentages and coordinates agree. Moving one card or shifting one step
 * therefore means adjusting the tracks that meet it. The `still` values of each scene describe its
 * closing picture, with `false` on the pieces that do not belong to it.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { SuitGlyph } from '../../games/cards/suits';
import { DecorativeText } from '../../ui/FixedSizeText';
import { type Keyframes, keyframes, keyframesFromRows } from '../frame/keyframes';
import { A } from '../frame/Layer';
import { Face } from '../kit/Face';
import { at, bg, center, circle, fill, getHeavyTextStyle, rowStyle, tiltStyle } from '../kit/sceneStyles';
import {
  BCard,
  GavelIcon,
  GOLD_GRAD,
  KozTag,
  kfPopFrom,
  LEFT_OPPONENT_NAME,
  Mark,
  Pill,
  Players,
  RIGHT_OPPONENT_NAME,
  TableOval,
  TOP_OPPONENT_NAME,
  TRUMP_BORDER_COLOR,
  VIOLET_GRAD,
} from './parts';

/**
 * An offset from the place where a card rests on the table, not a position in the scene. `trick`
 * uses it both for where a card comes from and for where it is swept to.
 */
type Shift = readonly [x: number, y: number];

// ---- 4: a trump wins the trick

const TRICK_LOOP = 5200;

/** Keyframes of a card that slides in from a seat, stays, and is swept to the seat that wins the trick. */
const trick = (from: Shift, hideUntil: number, appear: number, arrive: number, sweepTo: Shift, winner = false) =>
  keyframesFromRows({
    [hideUntil > 0 ? `0%, ${hideUntil}%` : '0%']: [0, ...from],
    [`${appear}%`]: [
      1,
      ...(from.map((distance) => distance * (1 - (appear - hideUntil) / (arrive - hideUntil))) as [number, number]),
    ],
    [`${arrive}%`]: [1, 0, 0, 0, winner ? 1.14 : 1],
    ...(winner && { '60%': [1] as const }),
    '76%': [1],
    '88%, 100%': [0, ...sweepTo, 0, 0.35],
  });

/**
 * The fade-in ends on the straight line of the slide, so the card keeps an even speed: at 4% of a
 * slide from 0% to 10%, 1 - 4/10 = 0.6 of the way is left, which puts this card at y = -48. The
 * last offset leads to the seat of the winner: the card rests at (154, 86), and adding (145, 48)
 * gives (299, 134). A card of 50 by 72 there is centred on (324, 170), the middle of the right
 * opponent's face.
 */
const kfFirst = trick([0, -80], 0, 4, 10, [145, 48]);
/**
 * Starts 2% after the first card has arrived. It rests at (112, 122), so it needs (187, 12) to
 * reach the same point (299, 134). Changing a card's position in `Scene4` requires a new sweep
 * offset here.
 */
const kfSecond = trick([-100, 0], 12, 16, 22, [187, 12]);
/**
 * Comes from below, where the player sits, and has to move up by 16 at the end because it rests at
 * y = 150, lower than the common target of 134.
 */
const kfThird = trick([0, 90], 24, 28, 34, [145, -16]);
/**
 * The long pause from 34% to 46% leaves time to see the ace leading before the trump falls. As the
 * winner it lands at scale 1.14 on 56% and settles by 60%, the extra row that the other cards do
 * not get.
 */
const kfTrump = trick([100, 0], 46, 50, 56, [103, 12], true);
/**
 * Glow behind the third card while it is the best one. It starts when that card lands at 34% and
 * is gone at 54%, just before the trump lands at 56% and gets its own glow.
 */
const kfBest = keyframes({ '0%, 34%, 54%, 100%': { opacity: 0 }, '38%, 48%': { opacity: 1 } });
/**
 * Holds until 76%, the moment the sweep begins, and fades during the first part of it.
 */
const kfTrumpGlow = kfPopFrom(55, [0.9, 1.12], [60, 64], [76, 80]);
const kfRuffed = kfPopFrom(54, [0.4, 1.25], [58, 62], [72, 78]);
/**
 * Rises from 8 below to 26 above its place. It becomes fully visible at 88%, when the swept cards
 * have vanished at the winner's seat.
 */
const kfPlusOne = keyframesFromRows({ '0%, 84%': [0, 0, 8], '88%': [1], '100%': [0, 0, -26] });
/**
 * Counterpart of `kfOneTrick`: both labels lie on the same spot and swap between 85% and 88%, when
 * the trick reaches the winner. Near the end the new count fades out by 100% while the old one
 * returns, so the loop restarts at zero without a jump.
 */
const kfNoTrick = keyframes({ '0%, 85%, 100%': { opacity: 1 }, '88%, 99%': { opacity: 0 } });
const kfOneTrick = keyframes({ '0%, 85%, 100%': { opacity: 0 }, '88%, 97%': { opacity: 1 } });

/**
 * Position, tilt and motion of one card on the table.
 */
interface PlayedProps {
  x: number;
  y: number;
  rot: number;
  /**
   * Expected to be timed for `TRICK_LOOP`, which `Played` passes on as the duration.
   */
  kf: Keyframes;
  /**
   * Drawn before the card and inside the same tilted box, so it lies behind the card and moves,
   * turns and fades with it.
   */
  glow?: ReactNode;
  children: ReactNode;
}

/**
 * The animation sits on the outer box and the tilt on the inner one. Both are transforms, and in a
 * single style one would replace the other, so the slide would lose the tilt or the tilt the
 * slide.
 */
const Played = ({ x, y, rot, kf, glow, children }: PlayedProps) => (
  <A kf={kf} dur={TRICK_LOOP} still={{ opacity: 1 }} style={[at(x, y, 50, 72), styles.hidden]}>
    <View style={[fill, tiltStyle(rot)]}>
      {glow}
      {children}
    </View>
  </A>
);

/**
 * Soft halo that fades out towards the edge of its box. The outer colour is passed with zero
 * alpha, so no hard rim shows; callers make the box larger than the card, for example 78 by 100
 * around 50 by 72.
 */
const glowOf = (inner: string, outer: string) => bg(`radial-gradient(closest-side, ${inner} 0%, ${outer} 100%)`);

/**
 * Hearts are led with the ten, then beaten by the queen and the ace, until a three of spades wins
 * because spades are trump. The cards are listed in the order of play, so each later card is
 * painted over the earlier ones. The counter stands at y = 208, right under the name of the
 * highlighted player on the right.
 */
export const Scene4 = () => (
  <>
    <TableOval />
    <Pill x={14} y={46}>
      <View style={[circle(15), center, styles.suitDisc]}>
        <SuitGlyph suit="H" size={10} />
      </View>
      <DecorativeText style={getHeavyTextStyle(11, 14, '#EDE9FE')}>Kupa açıldı</DecorativeText>
    </Pill>
    <KozTag />
    <Players hl={RIGHT_OPPONENT_NAME} />
    <View style={[at(304, 208, 40, 18), styles.counter]}>
      <A kf={kfNoTrick} dur={TRICK_LOOP} still={false} style={[fill, center]}>
        <DecorativeText style={getHeavyTextStyle(10, 12, '#FFFFFF')}>0 el</DecorativeText>
      </A>
      <A kf={kfOneTrick} dur={TRICK_LOOP} still={{ opacity: 1 }} style={[fill, center]}>
        <DecorativeText style={getHeavyTextStyle(10, 12, '#FDE68A')}>1 el</DecorativeText>
      </A>
    </View>
    <Played x={154} y={86} rot={-4} kf={kfFirst}>
      <BCard card="10H" />
    </Played>
    <Played x={112} y={122} rot={-12} kf={kfSecond}>
      <BCard card="QH" />
    </Played>
    <Played
      x={154}
      y={150}
      rot={3}
      kf={kfThird}
      glow={
        <A
          kf={kfBest}
          dur={TRICK_LOOP}
          still={false}
          style={[at(-14, -14, 78, 100), glowOf('rgba(253, 230, 138, 0.95)', 'rgba(253, 230, 138, 0)')]}
        />
      }
    >
      <BCard card="AH" />
    </Played>
    <Played
      x={196}
      y={122}
      rot={10}
      kf={kfTrump}
      glow={
        <A
          kf={kfTrumpGlow}
          dur={TRICK_LOOP}
          still={{ opacity: 1 }}
          style={[at(-16, -16, 82, 104), styles.hidden, glowOf('rgba(196, 181, 253, 1)', 'rgba(253, 230, 138, 0)')]}
        />
      }
    >
      <BCard card="3S" ring={TRUMP_BORDER_COLOR} />
    </Played>
    <A
      kf={kfRuffed}
      dur={TRICK_LOOP}
      still={{ opacity: 1 }}
      style={[at(238, 100, null, 22), center, styles.ruffed, bg(VIOLET_GRAD)]}
    >
      <DecorativeText style={getHeavyTextStyle(11, 14, '#FFFFFF', 0.6)}>KOZ ÇAKTI!</DecorativeText>
    </A>
    <A
      kf={kfPlusOne}
      dur={TRICK_LOOP}
      still={false}
      style={[at(296, 122, null, 22), center, styles.plusOne, bg(GOLD_GRAD)]}
    >
      <DecorativeText style={getHeavyTextStyle(11, 14, '#4A2E05')}>+1 el</DecorativeText>
    </A>
  </>
);

// ---- 5: following suit, and going higher

const SUIT_LOOP = 5000;
/**
 * The neutral hint steps aside twice, in the gaps filled by the red hint (13% to 34%) and the
 * green one (66% to 92%). All three share one place, so their fades must keep overlapping in this
 * way or the texts would cover each other.
 */
const kfNeutral = keyframes({
  '0%, 9%, 40%, 60%, 100%': { opacity: 1 },
  '12%, 36%, 64%, 96%': { opacity: 0 },
});
const kfWrongHint = keyframesFromRows({ '0%, 10%': [0, 0, 4], '13%, 34%': [1], '38%, 100%': [0] });
const kfRightHint = keyframesFromRows({ '0%, 62%': [0, 0, 4], '66%, 92%': [1], '96%, 100%': [0] });
/**
 * The card is lifted to (36, -34), shaken 8 to either side and put back by 38%. The grouped rows
 * interleave in time: x is 28 at 12%, 44 at 15%, 28 at 18% and 44 at 21%, before it settles on 36
 * again at 24%.
 */
const kfWrongCard = keyframesFromRows({
  '0%, 38%, 100%': [1],
  '9%': [1, 36, -34],
  '12%, 18%': [1, 28, -34],
  '15%, 21%': [1, 44, -34],
  '24%, 30%': [1, 36, -34],
});
/**
 * Appears as the lifted card begins to shake and is gone at 36%, before the card is back in the
 * hand. The last argument makes it shrink to 0.6 while it fades.
 */
const kfWrongMark = kfPopFrom(10, [0.4, 1.25], [13, 16], [30, 36], 0.6);
/**
 * Ends exactly on the dashed slot: the centre of the card at (155, 245.5) moves by (74, -162) to
 * (229, 83.5), and 56 times 0.9 is about 50, the width of the slot. After 92% it fades out in
 * place; the row at 97% brings it home while invisible, so it reappears in the hand instead of
 * sliding back in view.
 */
const kfRightCard = keyframesFromRows({
  '0%, 54%, 100%': [1],
  '64%, 92%': [1, 74, -162, 0, 0.9],
  '95%': [0, 74, -162, 0, 0.9],
  '97%': [0],
});
/**
 * Starts at 62%, shortly before the card lands at 64%, and is gone at 94%, ahead of the card
 * itself at 95%.
 */
const kfRightMark = kfPopFrom(62, [0.7, 1.15], [66, 70], [90, 94]);
const ripple = (p: number) =>
  keyframesFromRows({
    [`0%, ${p}%`]: [0, 0, 0, 0, 0.55],
    [`${p + 4}%`]: [1, 0, 0, 0, 0.8],
    [`${p + (p === 40 ? 14 : 13)}%, 100%`]: [0, 0, 0, 0, 1.5],
  });
/**
 * A tap on the king: the ring grows from 0.55 to 1.5 and ends at 54%, the moment `kfRightCard`
 * starts to move. That is why a start of 40 gets 14% instead of 13%.
 */
const kfRipple1 = ripple(40);
/**
 * Follows the first ring by 5%, running from 45% to 58%, so its end overlaps the start of the
 * card's flight.
 */
const kfRipple2 = ripple(45);

/**
 * The hints of the second scene differ only in timing, colour and text; their place is fixed in
 * `Hint`.
 */
interface HintProps {
  kf: Keyframes;
  still: false | { opacity: number };
  /**
   * Also the key of a style in `styles` and of a colour in `HINT_TEXT`, so a new tone needs an
   * entry in both. Without a tone, the text takes the `plain` colour and the box keeps its basic
   * look.
   */
  tone?: 'red' | 'green';
  text: string;
}

const HINT_TEXT = { red: '#FECACA', green: '#BBF7D0', plain: '#EDE9FE' };

/**
 * The animated strip spans a width of 358 and centres the box in it, so texts of different lengths
 * share one middle. The tone style comes last in order to override the border and background of
 * `styles.hint`.
 */
const Hint = ({ kf, still, tone, text }: HintProps) => (
  <A kf={kf} dur={SUIT_LOOP} still={still} style={[at(0, 136, 358, 26), center]}>
    <View style={[styles.hint, tone && styles[tone]]}>
      <DecorativeText style={getHeavyTextStyle(11.5, 15, HINT_TEXT[tone ?? 'plain'])}>{text}</DecorativeText>
    </View>
  </A>
);

/**
 * The queen of hearts leads, and the player holds two hearts, so the three of spades and the nine
 * of clubs are dimmed as not playable. The seven is refused because the king could beat the queen.
 * The king is drawn after the rest of the hand and the table cards, so it passes over them on its
 * way to the slot. Its `still` transform repeats the landing row of `kfRightCard` and has to
 * change with it.
 */
export const Scene5 = () => (
  <>
    <KozTag />
    <View style={[at(92, 36, 174, 92), glowOf('rgba(139, 92, 246, 0.6)', 'rgba(139, 92, 246, 0)')]} />
    <View style={[at(112, 48), tiltStyle(-6)]}>
      <BCard card="10H" />
    </View>
    <View style={[at(158, 44), tiltStyle(4)]}>
      <BCard card="QH" ring="#FDE68A" />
    </View>
    <View style={[at(204, 48, 50, 72), styles.slot, tiltStyle(6)]} />
    <Hint kf={kfNeutral} still={false} text="Kupa açıldı · ortadaki en büyük: kız" />
    <Hint kf={kfWrongHint} still={false} tone="red" text="Büyüğün var: yükseltmek zorunlu" />
    <Hint kf={kfRightHint} still={{ opacity: 1 }} tone="green" text="Doğru! Papazla yükselttin" />
    <View style={[at(181, 206), tiltStyle(3)]}>
      <BCard card="3S" w={56} ring={TRUMP_BORDER_COLOR} dim={0.45} />
    </View>
    <View style={[at(235, 214), tiltStyle(9)]}>
      <BCard card="9C" w={56} dim={0.45} />
    </View>
    <A kf={kfWrongCard} dur={SUIT_LOOP} style={at(73, 214, 56, 79)}>
      <View style={[fill, tiltStyle(-9)]}>
        <BCard card="7H" w={56} />
        <A kf={kfWrongMark} dur={SUIT_LOOP} still={false} style={[fill, styles.hidden]}>
          <View style={[at(-2, -2, 60, 83), styles.cardRing, styles.wrongRing]} />
          <Mark />
        </A>
      </View>
    </A>
    <A kf={kfRipple1} dur={SUIT_LOOP} still={false} style={[at(133, 224), circle(44), styles.ripple]} />
    <A kf={kfRipple2} dur={SUIT_LOOP} still={false} style={[at(133, 224), circle(44), styles.ripple]} />
    <A
      kf={kfRightCard}
      dur={SUIT_LOOP}
      still={{ transform: [{ translateX: 74 }, { translateY: -162 }, { scale: 0.9 }] }}
      style={at(127, 206, 56, 79)}
    >
      <View style={[fill, tiltStyle(-3)]}>
        <BCard
          card="KH"
          w={56}
          shadow="0 0 0 3px #FDE68A, 0 0 20px rgba(196, 181, 253, 0.9), 0 8px 14px rgba(10, 4, 24, 0.5)"
        />
        <A kf={kfRightMark} dur={SUIT_LOOP} still={{ opacity: 1 }} style={[fill, styles.hidden]}>
          <View style={[at(-3, -3, 62, 85), styles.cardRing, styles.rightRing]} />
          <Mark ok />
        </A>
      </View>
    </A>
  </>
);

// ---- 6: the score of the deal

const SCORE_LOOP = 5500;
/**
 * Pop of one score: it peaks 4% after `p` and settles 3% later, so `value(6)` peaks at 10% and
 * rests at 13%. All scores share the same exit from 92% to 97%.
 */
const value = (p: number) => kfPopFrom(p, [0.5, 1.25], [p + 4, p + 7], [92, 97]);
/**
 * The stamp drops from 2.4 times its size, is pressed to 0.92 on impact at 52%, and springs back
 * through 1.05 to its normal size.
 */
const kfStamp = keyframesFromRows({
  '0%, 46%': [0, 0, 0, 0, 2.4],
  '52%': [1, 0, 0, 0, 0.92],
  '56%': [1, 0, 0, 0, 1.05],
  '60%, 92%': [1],
  '97%, 100%': [0],
});
/**
 * The jolt starts at 51%, just before the stamp hits, and dies out through -5, 5, -3 and 2 by 61%.
 */
const kfShake = keyframes({
  '0%, 51%, 61%, 100%': { transform: [{ translateX: 0 }] },
  '53%': { transform: [{ translateX: -5 }] },
  '55%': { transform: [{ translateX: 5 }] },
  '57%': { transform: [{ translateX: -3 }] },
  '59%': { transform: [{ translateX: 2 }] },
});
/**
 * Reaches full strength at 52% together with the impact of the stamp.
 */
const kfTint = keyframes({ '0%, 46%, 97%, 100%': { opacity: 0 }, '52%, 92%': { opacity: 1 } });
/**
 * Fades out the calm note of the bidder while `kfAlarm` fades in the alarming one. The swap is
 * over at 46%, when the stamp begins to fall.
 */
const kfCalm = keyframes({ '0%, 40%, 100%': { opacity: 1 }, '46%, 92%': { opacity: 0 } });
const kfAlarm = keyframes({ '0%, 40%, 100%': { opacity: 0 }, '46%, 92%': { opacity: 1 } });
/**
 * Follows the stamp: it drops from 18 above after 56%, lands at 62% and swells briefly to 1.18 at
 * 66%.
 */
const kfMinus = keyframesFromRows({
  '0%, 56%': [0, 0, -18, 0, 1.4],
  '62%': [1],
  '66%': [1, 0, 0, 0, 1.18],
  '70%, 92%': [1],
  '97%, 100%': [0],
});
/**
 * The rule in words comes last, once the minus score has landed at 62%.
 */
const kfMoral = keyframesFromRows({ '0%, 62%': [0, 0, 6], '68%, 90%': [1], '96%, 100%': [0] });

/**
 * One row for a player other than the bidder.
 */
interface ScoreRowProps {
  /**
   * Measured inside the board, not the scene. Rows are 42 high and placed 48 apart, which leaves a
   * gap of 6.
   */
  top: number;
  name: string;
  sub: string;
  value: string;
  kf: Keyframes;
  /**
   * Marks the row of the player with a gold name, border and background.
   */
  me?: boolean;
}

/**
 * The `value` prop is renamed to `points`, which keeps it apart from the keyframe helper `value`
 * of this module.
 */
const ScoreRow = ({ top, name, sub, value: points, kf, me = false }: ScoreRowProps) => (
  <View style={[at(10, top, 264, 42), styles.scoreRow, me && styles.myRow]}>
    <Face name={name} size={28} style={at(9, 7)} />
    <DecorativeText style={[at(44, 6), getHeavyTextStyle(13.5, 17, me ? '#FDE68A' : '#FFFFFF')]}>{name}</DecorativeText>
    <DecorativeText style={[at(44, 23), getHeavyTextStyle(10.5, 13, '#C4B5FD'), styles.lighter]}>{sub}</DecorativeText>
    <A kf={kf} dur={SCORE_LOOP} still={{ opacity: 1 }} style={[at(218, 7, 40, 28), styles.value, styles.hidden]}>
      <DecorativeText style={getHeavyTextStyle(21, 28, '#4ADE80')}>{points}</DecorativeText>
    </A>
  </View>
);

/**
 * The three scores appear from top to bottom, 8% apart. Each pop takes 7%, so one has settled
 * before the next begins: 6% to 13%, 14% to 21%, 22% to 29%.
 */
const kfLeft = value(6);
const kfRight = value(14);
const kfMine = value(22);
const RED_TINT = 'linear-gradient(90deg, rgba(239, 68, 68, 0.32) 0%, rgba(239, 68, 68, 0.12) 100%)';

/**
 * Rendered twice at the same spot in two colours. The change of colour is a crossfade of the two
 * copies, so both need the same text and position.
 */
const BidderNote = ({ kf, still, color }: { kf: Keyframes; still: false | { opacity: number }; color: string }) => (
  <A kf={kf} dur={SCORE_LOOP} still={still} style={at(44, 23, 160, 14)}>
    <DecorativeText style={[getHeavyTextStyle(10.5, 13, color), styles.lighter]}>Söyledi 7 · aldı 5</DecorativeText>
  </A>
);

/**
 * The tricks add up to 13: 5 for the bidder, then 3, 2 and 3. The others score what they took,
 * while the bidder, who said 7 and took 5, loses the 7 that were bid. The bidder's row clips its
 * tint to the round corners, so the score and the stamp, which start enlarged, are children of the
 * board instead. The score at (228, 53) is the row's (10, 46) plus the (218, 7) used in
 * `ScoreRow`, which keeps the column straight. Only the moral stays outside the shaking board.
 */
export const Scene6 = () => (
  <>
    <A kf={kfShake} dur={SCORE_LOOP} style={[at(37, 46, 284, 246), styles.board]}>
      <View style={[at(16, 14, 252), styles.header]}>
        <DecorativeText style={getHeavyTextStyle(11, 14, '#C4B5FD', 1.4)}>EL SONU</DecorativeText>
        <View style={styles.contract}>
          <GavelIcon />
          <DecorativeText style={getHeavyTextStyle(11, 14, '#FFFFFF')}>
            {'İhale: '}
            <DecorativeText style={styles.gold}>{`${TOP_OPPONENT_NAME} 7`}</DecorativeText>
          </DecorativeText>
        </View>
      </View>
      <View style={[at(10, 46, 264, 42), styles.scoreRow, styles.clipped]}>
        <A kf={kfTint} dur={SCORE_LOOP} still={{ opacity: 1 }} style={[fill, bg(RED_TINT)]} />
        <Face name={TOP_OPPONENT_NAME} size={28} style={at(9, 7)} />
        <DecorativeText style={[at(44, 6), getHeavyTextStyle(13.5, 17, '#FFFFFF')]}>{TOP_OPPONENT_NAME}</DecorativeText>
        <BidderNote kf={kfCalm} still={false} color="#C4B5FD" />
        <BidderNote kf={kfAlarm} still={{ opacity: 1 }} color="#FDA4AF" />
      </View>
      <ScoreRow top={94} name={LEFT_OPPONENT_NAME} sub="Aldı 3 el" value="+3" kf={kfLeft} />
      <ScoreRow top={142} name={RIGHT_OPPONENT_NAME} sub="Aldı 2 el" value="+2" kf={kfRight} />
      <ScoreRow top={190} name="Sen" sub="Aldın 3 el" value="+3" kf={kfMine} me />
      <A
        kf={kfMinus}
        dur={SCORE_LOOP}
        still={{ opacity: 1 }}
        style={[at(228, 53, 40, 28), styles.value, styles.hidden]}
      >
        <DecorativeText style={[getHeavyTextStyle(21, 28, '#F87171'), styles.minus]}>−7</DecorativeText>
      </A>
      <A kf={kfStamp} dur={SCORE_LOOP} still={{ opacity: 1 }} style={[at(140, 52), styles.hidden]}>
        <View style={[styles.stamp, tiltStyle(-12)]}>
          <DecorativeText style={getHeavyTextStyle(15, 18, '#DC2626', 1.4)}>BATAK!</DecorativeText>
        </View>
      </A>
    </A>
    <A kf={kfMoral} dur={SCORE_LOOP} still={{ opacity: 1 }} style={[fill, styles.hidden]}>
      <Pill y={300} style={styles.moral}>
        <DecorativeText style={getHeavyTextStyle(11, 14, '#DC2626')}>
          7 söyledi, 5 aldı → söylediği kadar eksi
        </DecorativeText>
      </Pill>
    </A>
  </>
);

/**
 * `hidden` is the base of pieces whose keyframes begin at opacity 0, and their `still` value sets
 * the opacity back to 1. `red` and `green` are looked up by the `tone` of a hint, so renaming them
 * breaks that lookup. The ring styles carry no size of their own: each use gives a box slightly
 * larger than the card.
 */
const styles = StyleSheet.create({
  hidden: { opacity: 0 },
  lighter: { fontWeight: '700' },
  gold: { color: '#F5C542' },
  suitDisc: { backgroundColor: '#FFFDF7' },
  counter: {
    borderRadius: 9,
    borderWidth: 1,
    borderColor: 'rgba(196, 181, 253, 0.5)',
    backgroundColor: 'rgba(20, 8, 44, 0.8)',
  },
  ruffed: {
    paddingHorizontal: 9,
    borderRadius: 11,
    borderWidth: 1.5,
    borderColor: '#FDE68A',
    boxShadow: '0 0 16px rgba(167, 139, 250, 0.95)',
  },
  plusOne: { paddingHorizontal: 8, borderRadius: 11 },
  slot: {
    borderRadius: 8,
    borderWidth: 2,
    borderStyle: 'dashed',
    borderColor: '#FDE68A',
    backgroundColor: 'rgba(245, 197, 66, 0.12)',
  },
  hint: {
    height: 26,
    justifyContent: 'center',
    paddingHorizontal: 12,
    borderRadius: 13,
    borderWidth: 1,
    borderColor: 'rgba(196, 181, 253, 0.4)',
    backgroundColor: 'rgba(20, 8, 44, 0.78)',
  },
  red: {
    borderColor: '#F87171',
    backgroundColor: 'rgba(127, 29, 29, 0.88)',
    boxShadow: '0 0 14px rgba(239, 68, 68, 0.6)',
  },
  green: {
    borderColor: '#4ADE80',
    backgroundColor: 'rgba(6, 78, 59, 0.88)',
    boxShadow: '0 0 14px rgba(34, 197, 94, 0.6)',
  },
  cardRing: { borderRadius: 10, borderWidth: 3 },
  wrongRing: { borderColor: '#EF4444', boxShadow: '0 0 14px rgba(239, 68, 68, 0.9)' },
  rightRing: { borderColor: '#22C55E', boxShadow: '0 0 14px rgba(34, 197, 94, 0.9)' },
  ripple: { borderWidth: 2, borderColor: '#FFFFFF' },
  board: {
    borderRadius: 20,
    borderWidth: 1,
    borderColor: 'rgba(221, 214, 254, 0.25)',
    backgroundColor: 'rgba(255, 255, 255, 0.07)',
    boxShadow: '0 14px 30px rgba(10, 4, 24, 0.5)',
  },
  header: { ...rowStyle, justifyContent: 'space-between' },
  contract: {
    ...rowStyle,
    height: 22,
    gap: 5,
    paddingHorizontal: 9,
    borderRadius: 11,
    borderWidth: 1,
    borderColor: 'rgba(245, 197, 66, 0.7)',
    backgroundColor: 'rgba(20, 8, 44, 0.72)',
  },
  scoreRow: { borderRadius: 12, backgroundColor: 'rgba(20, 8, 44, 0.55)' },
  myRow: { borderWidth: 1, borderColor: 'rgba(245, 197, 66, 0.7)', backgroundColor: 'rgba(120, 84, 10, 0.42)' },
  clipped: { overflow: 'hidden' },
  value: { alignItems: 'flex-end', justifyContent: 'center' },
  minus: { textShadowColor: 'rgba(239, 68, 68, 0.9)', textShadowRadius: 10 },
  stamp: {
    paddingVertical: 2,
    paddingHorizontal: 8,
    borderRadius: 7,
    borderWidth: 2.5,
    borderColor: '#DC2626',
    backgroundColor: '#FEE2E2',
  },
  moral: { height: 24, borderColor: '#F87171', backgroundColor: '#FEE2E2' },
});
