/*
 * Draws three looping scenes for a card game guide: cards leaving the deck, an auction that climbs
 * to 7, and the choice of spades as trump. Each scene places its pieces at fixed coordinates and
 * hands keyframes to A, so there is no state or timer here. In the second and third scenes the
 * pieces share one loop length and their percentages are tuned to each other, so moving one step
 * usually means moving its partners. Where a still pose is given it shows the outcome, such as the
 * bid of 7 or the lit spade, while passing pieces have still={false}.
 */
import { StyleSheet, View } from 'react-native';
import Svg, { Path, Rect } from 'react-native-svg';
import { MAX_BID, MIN_BID } from '../../games/batak/rules/cards';
import { SuitGlyph } from '../../games/cards/suits';
import { DecorativeText } from '../../ui/FixedSizeText';
import { type Keyframes, keyframes, keyframesFromRows, kfFloat } from '../frame/keyframes';
import { A } from '../frame/Layer';
import { Face } from '../kit/Face';
import { at, bg, center, circle, fill, getHeavyTextStyle, rowStyle } from '../kit/sceneStyles';
import {
  BatakBack,
  GOLD_GRAD,
  kfPopFrom,
  Pill,
  Players,
  SPADE,
  TableOval,
  TOP_OPPONENT_NAME,
  VIOLET_GRAD,
} from './parts';

// ---- 1: the deal

const flight = (x: number, y: number, turn: number) =>
  keyframesFromRows({
    '0%': [0, 0, 0, 0, 0.9],
    '8%': [1, 0, 0, 0, 0.9],
    '50%': [1, x, y, turn, 0.7],
    '62%, 100%': [0, x, y, turn, 0.7],
  });
/** One card flies to each player in turn, counterclockwise from the one on the right. */
const FLIGHTS: [delay: number, kf: Keyframes][] = [
  [0, flight(128, 0, 90)],
  [400, flight(0, -100, 180)],
  [800, flight(-128, 0, -90)],
  [1200, flight(0, 92, 0)],
];

/**
 * The 13 is fixed text, an even share of the 52 on the deck pill (52 / 4), so it doesn't count up
 * as cards land. Only the height is set, and the width follows the content. The style for me comes
 * last so that its gold colours replace the violet ones.
 */
const CountBadge = ({ x, y, me = false }: { x: number; y: number; me?: boolean }) => (
  <View style={[at(x, y, null, 18), styles.count, me && styles.myCount]}>
    <View style={styles.countCard} />
    <DecorativeText style={getHeavyTextStyle(10, 12, '#FFFFFF')}>13</DecorativeText>
  </View>
);

/**
 * The deck and the flying cards share the centre (179, 170): 156 + 46 / 2 and 161 + 36 / 2 both
 * give 179. A card therefore seems to leave the middle of the deck, and moving one means moving
 * the other. The flights are drawn last, above the deck and its label. Each one's delay is also
 * its React key, so two flights can't have the same delay.
 */
export const Scene1 = () => (
  <>
    <TableOval />
    <Players />
    <CountBadge x={205} y={27} />
    <CountBadge x={16} y={208} />
    <CountBadge x={306} y={208} />
    <CountBadge x={205} y={273} me />
    <A kf={kfFloat(4)} dur={3000} style={at(156, 137, 46, 66)}>
      <View style={[at(4, 4, 46, 66), styles.edge, styles.lowest]} />
      <View style={[at(2, 2, 46, 66), styles.edge]} />
      <BatakBack w={46} />
    </A>
    <Pill x={144} y={214} w={70} style={styles.deck}>
      <DecorativeText style={getHeavyTextStyle(10, 12, '#FDE68A')}>52 kart</DecorativeText>
    </Pill>
    {FLIGHTS.map(([delay, kf]) => (
      <A key={delay} kf={kf} dur={1600} delay={delay} still={false} style={[at(161, 144, 36, 52), styles.hidden]}>
        <BatakBack w={36} shadow="0 6px 10px rgba(10, 4, 24, 0.5)" />
      </A>
    ))}
  </>
);

// ---- 2: the bidding

const BID_LOOP = 5000;
/**
 * Times one bid from its starting percentage p. For p = 18 the steps are 18, 23 and 27, and the
 * closing pair 90 and 96 is the same for each bid, so they leave the table together. Keep p below
 * 81, or p + 9 would no longer come before 90.
 */
const bubble = (p: number) => kfPopFrom(p, [0.6, 1.12], [p + 5, p + 9], [90, 96]);
const kfFive = bubble(0);
const kfPass = bubble(18);
const kfSix = bubble(36);
/**
 * Written out instead of using bubble because the winning bid has a larger second scale, 1.22
 * against 1.12. Its 61 matches the step where the 7 on the chip is at its largest.
 */
const kfSeven = kfPopFrom(56, [0.6, 1.22], [61, 66], [90, 96]);

/**
 * A row reads opacity, x, y, turn, scale, with trailing values left out. The 5 rises in from 12
 * below and leaves 12 above. It holds through the pass at 18%, which doesn't change the highest
 * bid, and goes only when the bid of 6 arrives.
 */
const kfChip5 = keyframesFromRows({ '0%': [0, 0, 12], '5%, 37%': [1], '41%, 100%': [0, 0, -12] });
/**
 * Fades in from 37% to 41%, exactly while the 5 fades out, so the chip is never left blank between
 * them. In a loop of 5000 ms that is 1850 to 2050 ms. The handover to the 7 works the same way
 * from 57% to 61%.
 */
const kfChip6 = keyframesFromRows({ '0%, 37%': [0, 0, 12], '41%, 57%': [1], '61%, 100%': [0, 0, -12] });
const kfChip7 = keyframesFromRows({
  '0%, 57%': [0, 0, 12, 0, 0.8],
  '61%': [1, 0, 0, 0, 1.25],
  '67%, 90%': [1],
  '96%, 100%': [0],
});
/**
 * The rule and the result use the same place at y 218, so they take turns: the rule is gone by 60%
 * and the result begins at 62%. On the way back they cross briefly between 94% and 96%. The rule
 * ends at full opacity, as it began, so the loop restarts without a jump.
 */
const kfRule = keyframes({ '0%, 56%, 100%': { opacity: 1 }, '60%, 94%': { opacity: 0 } });
/**
 * The gavel waits raised at 28deg, swings past its rest to -10deg at 60% and settles at 0deg by
 * 64%. From 90% it lifts back to its starting angle to close the loop.
 */
const kfGavel = keyframes({
  '0%, 54%, 100%': { transform: [{ rotate: '28deg' }] },
  '60%': { transform: [{ rotate: '-10deg' }] },
  '64%, 90%': { transform: [{ rotate: '0deg' }] },
});
/**
 * Starts at 59%, just before the gavel reaches its lowest angle at 60%, so the ring reads as the
 * effect of the blow. It then grows to 1.6 while fading out by 80%.
 */
const kfBurst = keyframesFromRows({ '0%, 59%': [0, 0, 0, 0, 0.8], '62%': [0.95], '80%, 100%': [0, 0, 0, 0, 1.6] });
const kfSeatRing = keyframes({ '0%, 60%, 96%, 100%': { opacity: 0 }, '66%, 90%': { opacity: 1 } });
const kfResult = keyframesFromRows({ '0%, 62%': [0, 0, 6], '68%, 90%': [1], '96%, 100%': [0] });

interface BidProps {
  x: number;
  y: number;
  label: string;
  /**
   * Must be timed for BID_LOOP, since Bid always plays it at that length.
   */
  kf: Keyframes;
  /**
   * Without a look the bubble is cream with violet text. A pass is grey with smaller text, 14
   * instead of 16.
   */
  look?: 'gold' | 'pas';
  /** Puts the bubble's tail at the lower right. */
  right?: boolean;
}

/**
 * The tail side sets both the sharp corner and the transform origin, so the bubble grows out of
 * its tail and not from its middle. The look styles come after the base style because they
 * override its background and shadow. The base opacity is 0, which the keyframes or the still pose
 * raise.
 */
const Bid = ({ x, y, label, kf, look, right = false }: BidProps) => (
  <A
    kf={kf}
    dur={BID_LOOP}
    still={{ opacity: 1 }}
    style={[
      at(x, y, null, 30),
      center,
      styles.bid,
      styles.hidden,
      right ? styles.tailRight : styles.tailLeft,
      look === 'pas' && styles.pas,
      look === 'gold' && [styles.goldBid, bg(GOLD_GRAD)],
    ]}
  >
    <DecorativeText
      style={getHeavyTextStyle(
        look === 'pas' ? 14 : 16,
        20,
        look === 'pas' ? '#475569' : look === 'gold' ? '#4A2E05' : '#5B21B6',
      )}
    >
      {label}
    </DecorativeText>
  </A>
);

/** Eight stripes on the rim of a chip that is 92 wide. */
const STRIPES = Array.from({ length: 8 }, (_, i) => {
  // Gives a point on a circle around (46, 46), the centre of the chip, as SVG path text. Zero
  // degrees is at the top and angles grow clockwise, which is why x uses the sine and y subtracts
  // the cosine. For example, edge(7, 46) gives "51.6 0.3".
  const edge = (degrees: number, r: number) => {
    const turn = (degrees * Math.PI) / 180;
    return `${(46 + r * Math.sin(turn)).toFixed(1)} ${(46 - r * Math.cos(turn)).toFixed(1)}`;
  };
  // Each stripe is 14 degrees wide and centred on a multiple of 45. The first runs from -7 to 7,
  // across the top of the chip.
  const [from, to] = [45 * i - 7, 45 * i + 7];
  // Follows the rim clockwise, steps inward to radius 36 and closes. The white face has radius 38
  // and is drawn over the stripes, so their inner ends are tucked 2 under it and no gap shows. As
  // each stripe starts with M and ends with Z, all eight can be joined into one path.
  return `M${edge(from, 46)}A46 46 0 0 1 ${edge(to, 46)}L${edge(to, 36)}L${edge(from, 36)}Z`;
}).join('');

/**
 * The three numbers lie in the same box, so just one may have a still pose or they would be
 * printed over each other. The ?? is needed here: it keeps an explicit false, where || would turn
 * it into the visible pose.
 */
const ChipNumber = ({ kf, still, text, color }: { kf: Keyframes; still?: false; text: string; color: string }) => (
  <A kf={kf} dur={BID_LOOP} still={still ?? { opacity: 1 }} style={[at(0, 34, 92, 42), center, styles.hidden]}>
    <DecorativeText style={getHeavyTextStyle(34, 40, color)}>{text}</DecorativeText>
  </A>
);

/**
 * Layer order matters: stripes first, then the face that covers their inner ends, then the label
 * and the numbers. The Svg is positioned absolutely so that it takes no room in the layout.
 */
const BidChip = () => (
  <View style={[at(133, 114), circle(92), styles.chip]}>
    <Svg width={92} height={92} style={styles.over}>
      <Path d={STRIPES} fill="#EDE9FE" />
    </Svg>
    <View style={[at(8, 8), circle(76), styles.chipFace]} />
    <View style={[at(0, 20, 92), center]}>
      <DecorativeText style={getHeavyTextStyle(9, 12, '#7C3AED', 1)}>İHALE</DecorativeText>
    </View>
    <ChipNumber kf={kfChip5} still={false} text="5" color="#5B21B6" />
    <ChipNumber kf={kfChip6} still={false} text="6" color="#5B21B6" />
    <ChipNumber kf={kfChip7} text="7" color="#D97706" />
  </View>
);

/**
 * The bids go round the table counterclockwise: 5 on the left, a pass at the bottom, 6 on the
 * right and 7 at the top. The seat ring comes before Players and the burst before BidChip, so both
 * glow from behind what they mark. The burst must keep the chip's position and size, at(133, 114)
 * and 92, to spread evenly around it.
 */
export const Scene2 = () => (
  <>
    <TableOval />
    <A
      kf={kfSeatRing}
      dur={BID_LOOP}
      still={{ opacity: 1 }}
      style={[at(154, 11), circle(50), styles.seatRing, styles.hidden]}
    />
    <Players />
    <Bid x={56} y={116} label="5" kf={kfFive} />
    <Bid x={205} y={252} label="Pas" kf={kfPass} look="pas" />
    <Bid x={264} y={116} label="6" kf={kfSix} right />
    <Bid x={206} y={14} label="7" kf={kfSeven} look="gold" />
    <A kf={kfBurst} dur={BID_LOOP} still={false} style={[at(133, 114), circle(92), styles.burst, styles.hidden]} />
    <BidChip />
    <A kf={kfGavel} dur={BID_LOOP} style={[at(214, 70, 56, 56), styles.gavel]}>
      <Svg width={56} height={56} fill="none">
        <Path d="M24 24L48 48" stroke="#7C4A1E" strokeWidth={6} strokeLinecap="round" />
        <Rect
          x={7}
          y={11}
          width={26}
          height={13}
          rx={3.5}
          fill="#F5C542"
          stroke="#B7791F"
          strokeWidth={2}
          transform="rotate(-45 20 17.5)"
        />
        <Path d="M11.5 19.5L18 26M22 9L28.5 15.5" stroke="#B7791F" strokeWidth={2} />
      </Svg>
    </A>
    <A kf={kfRule} dur={BID_LOOP} still={false} style={fill}>
      <Pill y={218} style={styles.tall}>
        <DecorativeText
          style={getHeavyTextStyle(11, 14, '#DDD6FE')}
        >{`${MIN_BID} ile ${MAX_BID} arası ya da pas`}</DecorativeText>
      </Pill>
    </A>
    <A kf={kfResult} dur={BID_LOOP} still={{ opacity: 1 }} style={[fill, styles.hidden]}>
      <Pill y={218} style={[styles.tall, styles.result, bg(GOLD_GRAD)]}>
        <DecorativeText
          style={getHeavyTextStyle(12, 15, '#4A2E05')}
        >{`İhale ${TOP_OPPONENT_NAME}’ta · 7 el`}</DecorativeText>
      </Pill>
    </A>
  </>
);

// ---- 3: the trump

const TRUMP_LOOP = 4400;
/**
 * Each step is 62, the distance between two suit buttons, so 186 is three steps and lands on the
 * fourth. The frame fades out there at 92% and goes back to the first button while invisible, so
 * no backward slide is seen.
 */
const kfSelector = keyframesFromRows({
  '0%, 6%': [1],
  '11%': [1, 62],
  '16%': [1, 124],
  '22%, 88%': [1, 186],
  '92%': [0, 186],
  '96%': [0],
  '100%': [1],
});
/**
 * The two sides of the card flip by narrowing to nothing. The back closes from 22% to 30% and the
 * face opens from 30% to 38%; on the return they meet again at 93%. Both are at zero width at the
 * meeting points, so the two sides never show together. Change 30 and 93 in both sets.
 */
const kfCardBack = keyframes({
  '0%, 22%, 100%': { transform: [{ scaleX: 1 }] },
  '30%, 93%': { transform: [{ scaleX: 0 }] },
});
const kfTrumpFace = keyframes({
  '0%, 30%, 93%, 100%': { transform: [{ scaleX: 0 }] },
  '38%, 86%': { transform: [{ scaleX: 1 }] },
});
/**
 * Begins at 24%, just after the selector arrives at 22%. It swells to 1.22 and then rests at 1.12,
 * which is also the still pose.
 */
const kfLitSpade = keyframesFromRows({
  '0%, 24%': [0, 0, 0, 0, 0.9],
  '32%': [1, 0, 0, 0, 1.22],
  '38%, 86%': [1, 0, 0, 0, 1.12],
  '92%, 100%': [0, 0, 0, 0, 0.9],
});
const kfCardGlow = keyframes({ '0%, 30%, 92%, 100%': { opacity: 0 }, '40%, 84%': { opacity: 1 } });
const kfSpark = keyframesFromRows({
  '0%, 34%': [0, 0, 0, 0, 0.3],
  '42%': [1, 0, 0, 45, 1.2],
  '60%, 100%': [0, 0, 0, 90, 0.5],
});

/**
 * x is used as the React key, so the four values must differ. The delays spread the sparks over
 * 250 ms, under 6% of the loop, so they still follow the opening of the card.
 */
const SPARKS = [
  { x: 112, y: 58, size: 16, color: '#FDE68A', delay: 0 },
  { x: 236, y: 72, size: 12, color: '#FFFFFF', delay: 150 },
  { x: 116, y: 156, size: 12, color: '#FFFFFF', delay: 250 },
  { x: 232, y: 146, size: 16, color: '#FDE68A', delay: 100 },
];
/**
 * Spades must stay last: the selector's final shift of 186 and the lit button at x 248 (62 + 62 *
 * 3) both rely on the fourth place.
 */
const BUTTONS = ['H', 'D', 'C', 'S'] as const;
/**
 * Ends in the same violet at zero alpha, so the glow fades out at the sides of its box without a
 * hard edge.
 */
const LILAC = 'radial-gradient(closest-side, rgba(167, 139, 250, 0.75) 0%, rgba(167, 139, 250, 0) 100%)';
/**
 * The first gradient listed is painted on top, so the transparent end of the pale glow lets the
 * violet one show through.
 */
const TRUMP_FACE = `radial-gradient(circle at 50% 50%, rgba(196, 181, 253, 0.7) 0%, rgba(196, 181, 253, 0) 60%), ${VIOLET_GRAD}`;

/**
 * The lit spade lies exactly over the plain spade button and hides it when it fades in, so the
 * button itself needs no animation. The selector box is 4 larger on each side than a 48 button,
 * hence 58 and 202 against 62 and 206.
 */
export const Scene3 = () => (
  <>
    <View style={[at(168, 14, null, 30), styles.chooser]}>
      <Face name={TOP_OPPONENT_NAME} size={22} />
      <DecorativeText
        style={[getHeavyTextStyle(12, 15, '#FFFFFF'), styles.lighter]}
      >{`${TOP_OPPONENT_NAME} kozu seçiyor`}</DecorativeText>
    </View>
    <A
      kf={kfCardGlow}
      dur={TRUMP_LOOP}
      still={{ opacity: 1 }}
      style={[at(89, 30, 180, 176), styles.hidden, bg(LILAC)]}
    />
    {SPARKS.map(({ x, y, size, color, delay }) => (
      <A
        key={x}
        kf={kfSpark}
        dur={TRUMP_LOOP}
        delay={delay}
        still={false}
        style={[at(x, y, size, size), styles.hidden]}
      >
        <Svg width={size} height={size} viewBox="0 0 24 24">
          <Path d="M12 0Q13.5 10.5 24 12Q13.5 13.5 12 24Q10.5 13.5 0 12Q10.5 10.5 12 0Z" fill={color} />
        </Svg>
      </A>
    ))}
    <A kf={kfCardBack} dur={TRUMP_LOOP} still={false} style={at(137, 56, 84, 121)}>
      <BatakBack w={84} shadow="0 10px 18px rgba(10, 4, 24, 0.55)" />
    </A>
    <A
      kf={kfTrumpFace}
      dur={TRUMP_LOOP}
      still={{ transform: [{ scaleX: 1 }] }}
      style={[at(137, 56, 84, 121), styles.trump, bg(TRUMP_FACE)]}
    >
      <View style={styles.trumpFrame} />
      <DecorativeText style={getHeavyTextStyle(14, 18, '#FDE68A', 1.2)}>KOZ</DecorativeText>
      <Svg width={44} height={44} viewBox="0 0 24 24">
        <Path d={SPADE} fill="#FFFFFF" />
      </Svg>
      <DecorativeText style={getHeavyTextStyle(12, 16, '#FFFFFF', 1)}>MAÇA</DecorativeText>
    </A>
    {BUTTONS.map((suit, i) => (
      <View key={suit} style={[at(62 + 62 * i, 206, 48, 48), center, styles.suit]}>
        <SuitGlyph suit={suit} size={26} />
      </View>
    ))}
    <A
      kf={kfLitSpade}
      dur={TRUMP_LOOP}
      still={{ opacity: 1, transform: [{ scale: 1.12 }] }}
      style={[at(248, 206, 48, 48), center, styles.suit, styles.litSuit, styles.hidden, bg(VIOLET_GRAD)]}
    >
      <SuitGlyph suit="S" size={26} color="#FFFFFF" />
    </A>
    <A
      kf={kfSelector}
      dur={TRUMP_LOOP}
      still={{ transform: [{ translateX: 186 }] }}
      style={[at(58, 202, 56, 56), styles.selector]}
    />
    <Pill y={280} style={styles.tall}>
      <SuitGlyph suit="S" size={13} color="#C4B5FD" />
      <DecorativeText style={getHeavyTextStyle(11.5, 14, '#EDE9FE')}>Koz, diğer bütün renkleri keser</DecorativeText>
    </Pill>
  </>
);

/**
 * The transform origins belong to the animations. The tails put them in the bubble's bottom
 * corners, and the gavel's 48px 48px is the end of its handle in the drawing, so it swings as if
 * held there. If that path changes, the origin must follow.
 */
const styles = StyleSheet.create({
  hidden: { opacity: 0 },
  over: { position: 'absolute' },
  lighter: { fontWeight: '700' },
  count: {
    ...rowStyle,
    gap: 4,
    paddingHorizontal: 6,
    borderRadius: 9,
    borderWidth: 1,
    borderColor: 'rgba(196, 181, 253, 0.5)',
    backgroundColor: 'rgba(20, 8, 44, 0.78)',
  },
  myCount: { borderColor: '#F5C542', backgroundColor: 'rgba(120, 84, 10, 0.78)' },
  countCard: {
    width: 8,
    height: 11,
    borderRadius: 2,
    borderWidth: 1,
    borderColor: '#FFFDF7',
    backgroundColor: '#1B2A4A',
  },
  edge: { borderRadius: 6, borderWidth: 1, borderColor: '#D9C7A0', backgroundColor: '#FFFDF7' },
  lowest: { boxShadow: '0 8px 12px rgba(10, 4, 24, 0.55)' },
  deck: { height: 18, borderRadius: 9, borderColor: '#F5C542' },
  bid: {
    minWidth: 36,
    paddingHorizontal: 10,
    borderRadius: 14,
    backgroundColor: '#FFFDF7',
    boxShadow: '0 5px 10px rgba(10, 4, 24, 0.45)',
  },
  tailLeft: { borderBottomLeftRadius: 3, transformOrigin: '0% 100%' },
  tailRight: { borderBottomRightRadius: 3, transformOrigin: '100% 100%' },
  pas: { backgroundColor: '#CBD5E1' },
  goldBid: { boxShadow: '0 0 16px rgba(245, 197, 66, 0.9)' },
  chip: { backgroundColor: '#6D28D9', boxShadow: '0 8px 18px rgba(10, 4, 24, 0.55)' },
  chipFace: { borderWidth: 2, borderColor: '#F5C542', backgroundColor: '#FFFFFF' },
  seatRing: { borderWidth: 2, borderColor: '#FDE68A', boxShadow: '0 0 16px rgba(245, 197, 66, 0.9)' },
  burst: { borderWidth: 3, borderColor: '#FDE68A' },
  gavel: { transformOrigin: '48px 48px' },
  tall: { height: 24 },
  result: { borderColor: '#FFF7D6', boxShadow: '0 0 14px rgba(245, 197, 66, 0.7)' },
  chooser: {
    ...rowStyle,
    gap: 7,
    paddingLeft: 4,
    paddingRight: 12,
    borderRadius: 15,
    borderWidth: 1,
    borderColor: '#F5C542',
    backgroundColor: 'rgba(20, 8, 44, 0.72)',
  },
  trump: {
    alignItems: 'center',
    justifyContent: 'space-between',
    paddingVertical: 9,
    borderRadius: 11,
    borderWidth: 2.5,
    borderColor: '#FFFDF7',
    boxShadow: '0 0 22px rgba(167, 139, 250, 0.9)',
  },
  trumpFrame: {
    ...StyleSheet.absoluteFill,
    margin: 4,
    borderRadius: 7,
    borderWidth: 1,
    borderColor: 'rgba(253, 230, 138, 0.8)',
  },
  suit: {
    borderRadius: 14,
    borderWidth: 1,
    borderColor: '#E9D8B4',
    backgroundColor: '#FFFDF7',
    boxShadow: '0 5px 10px rgba(10, 4, 24, 0.45)',
  },
  litSuit: { borderWidth: 2, borderColor: '#FDE68A', boxShadow: '0 0 18px rgba(167, 139, 250, 0.95)' },
  selector: {
    borderRadius: 18,
    borderWidth: 3,
    borderColor: '#FDE68A',
    boxShadow: '0 0 14px rgba(245, 197, 66, 0.8)',
  },
});
