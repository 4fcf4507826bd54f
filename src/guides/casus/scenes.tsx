/*
 * Draws three looping illustrations on a 358-wide canvas: a ring of seated players, a pair of
 * flipping cards, and a question answered across the table. Pieces are placed by hand-set
 * coordinates, and the ones that move are wrapped in `A` layers fed by module-level keyframes.
 * Nothing passes between layers at run time. Their order comes from percentages of the shared
 * LOOP_MS, so shifting one step means shifting the percentages that follow it. Short ambient
 * motions, such as the floating cards and the pulsing ring, run on their own durations.
 */
import { StyleSheet, View } from 'react-native';
import Svg, { Ellipse, Path } from 'react-native-svg';
import { BazaarIcon } from '../../games/casus/art';
import { EyeIcon, MicIcon, RefreshIcon } from '../../games/social/icons';
import { DecorativeText } from '../../ui/FixedSizeText';
import { keyframes, keyframesFromRows, kfFloat } from '../frame/keyframes';
import { A } from '../frame/Layer';
import { SAMPLE_PLAYER_NAMES } from '../kit/Face';
import { at, bg, center, circle, getHeavyTextStyle, rowStyle } from '../kit/sceneStyles';
import { flipKf, kfPopAt, kfPulseRing, LOOP_MS, TalkRing, Wave } from '../kit/socialMotion';
import { CornerPill, FlipCard } from '../kit/socialParts';
import {
  CardBack,
  DARK_INDIGO,
  DEEP_INDIGO,
  GlowRing,
  INDIGO,
  Lens,
  NAVY,
  NameTag,
  PALE_INDIGO,
  PINK,
  PlaceFront,
  Player,
  RingedFace,
  SAMPLE_SECRET_PLACE,
  SPY_DISC_GRAD,
  SpyFront,
  TimerIcon,
} from './parts';

/**
 * Names are taken by position, so reordering the sample list changes who sits where in all three
 * scenes. They also serve as React keys for the seats, which requires six different names.
 */
const [ONE, TWO, THREE, FOUR, FIVE, SIX] = SAMPLE_PLAYER_NAMES;

// ---- 1: all but one know the place

const SEATS = [
  { name: ONE, x: 157, y: 68, pinAt: 2 },
  { name: TWO, x: 270, y: 114, pinAt: 12 },
  { name: THREE, x: 270, y: 206, pinAt: 22 },
  { name: FOUR, x: 157, y: 252, pinAt: 32 },
  { name: FIVE, x: 44, y: 206, pinAt: 42 },
  { name: SIX, x: 44, y: 114 },
];
/**
 * Each row holds opacity, x and y. Every stop is a seat's position minus 2 on both axes: seat TWO
 * at 270,114 gives 268,112. The lens rests at TWO from 10% to 15%, around that seat's pinAt of 12,
 * and the other pins fall inside their own rests in the same way. It stays longest at SIX, which
 * has no pin, then is back at the first seat by 94%, so the loop restarts without a jump.
 */
const kfLens = keyframesFromRows({
  '0%, 5%, 94%, 100%': [1, 155, 66],
  '10%, 15%': [1, 268, 112],
  '20%, 25%': [1, 268, 204],
  '30%, 35%': [1, 155, 250],
  '40%, 45%': [1, 42, 204],
  '51%, 86%': [1, 42, 112],
});
/**
 * Fourth and fifth values are rotation and scale. The mark waits until 52%, just after the lens
 * reaches SIX at 51%, overshoots to 1.12 at 56% and settles by 60%. It starts to fade at 86%, the
 * moment the lens leaves.
 */
const kfMarked = keyframesFromRows({
  '0%, 52%': [0, 0, 0, 0, 0.7],
  '56%': [1, 0, 0, 0, 1.12],
  '60%, 86%': [1],
  '92%, 100%': [0],
});

/**
 * Everything is laid out around the point 179,182, the centre of both the ellipse and the place
 * card. A seat's centre is its x and y plus 22, so ONE at 157,68 is reached by the dashed line
 * ending at 179,90. Five such lines are drawn and none goes to SIX at 66,136, the point on which
 * the 60-wide suspicion mark is centred. The lens comes last so that it passes over players and
 * mark alike; moving a seat means updating the path, the lens stops and, for SIX, the mark.
 */
export const Scene1 = () => (
  <>
    <View style={at(0, 0, 358, 330)}>
      <Svg width={358} height={330} fill="none" stroke={INDIGO}>
        <Ellipse
          cx={179}
          cy={182}
          rx={130}
          ry={92}
          fill="#FFFFFF"
          fillOpacity={0.55}
          strokeOpacity={0.6}
          strokeWidth={2}
          strokeDasharray={[3, 7]}
        />
        <Path
          d="M179 182L179 90M179 182L292 136M179 182L292 228M179 182L179 274M179 182L66 228"
          strokeOpacity={0.45}
          strokeWidth={2}
          strokeDasharray={[3, 5]}
        />
      </Svg>
    </View>
    <A kf={kfFloat(5)} dur={3000} style={[at(143, 136, 72, 92), styles.place]}>
      <View style={[styles.placeHead, center]}>
        <DecorativeText style={getHeavyTextStyle(7.5, 10, '#E0E7FF', 0.8)}>GİZLİ YER</DecorativeText>
      </View>
      <View style={styles.bazaar}>
        <BazaarIcon width={46} color={DARK_INDIGO} strokeWidth={2.6} />
      </View>
      <DecorativeText style={getHeavyTextStyle(9.5, 12, NAVY)}>{SAMPLE_SECRET_PLACE}</DecorativeText>
    </A>
    {SEATS.map((seat) => (
      <Player key={seat.name} {...seat} />
    ))}
    <A kf={kfMarked} dur={LOOP_MS} ease="ease-out" still={{ opacity: 1 }} style={at(36, 106, 60, 72)}>
      <A kf={kfPulseRing} dur={1300} ease="ease-out" still={false} style={[at(0, 0), circle(60), styles.suspicion]} />
      <View style={[at(0, 0), circle(60), styles.marked]} />
      <View style={[at(-10, 54, 80), center]}>
        <View style={styles.spyTag}>
          <DecorativeText style={getHeavyTextStyle(10, 13, '#FFFFFF')}>Casus?</DecorativeText>
        </View>
      </View>
      <View style={[at(42, -4), circle(22), center, styles.question, bg(SPY_DISC_GRAD)]}>
        <DecorativeText style={getHeavyTextStyle(13, 16, '#FFFFFF')}>?</DecorativeText>
      </View>
    </A>
    <A
      kf={kfLens}
      dur={LOOP_MS}
      still={{ transform: [{ translateX: 42 }, { translateY: 112 }] }}
      style={at(0, 0, 64, 64)}
    >
      <Lens />
    </A>
  </>
);

// ---- 2: two cards

const leftFlip = flipKf(8, 18, 88, 96);
/**
 * The 30 matches the end of kfRightTap and the 40 matches the right caption's appearsAt, just as 8
 * and 18 do on the left. Change these numbers together or the tap, flip and caption drift apart.
 * Both cards share 88 and 96, which ends the two sides of the scene together.
 */
const rightFlip = flipKf(30, 40, 88, 96);
const taps = (from: number, until: number) =>
  keyframesFromRows({
    [from > 0 ? `0%, ${from}%` : '0%']: [0, 0, 0, 0, 0.6],
    [`${from + 2}%`]: [1, 0, 0, 0, 0.85],
    [`${until}%, 100%`]: [0, 0, 0, 0, 1.6],
  });
/**
 * With `from` at 0 the first key is plain '0%', which avoids naming the same stop twice. The ring
 * is fully visible at 2% with scale 0.85, then widens to 1.6 while fading out by 8%.
 */
const kfLeftTap = taps(0, 8);
/**
 * Hidden until 22%, visible at 24% and gone at 30%. It therefore starts after the left caption has
 * been triggered at 18%.
 */
const kfRightTap = taps(22, 30);

interface CaptionProps {
  x: number;
  /**
   * Percentage of the loop, not milliseconds.
   */
  appearsAt: number;
  title: string;
  text: string;
  color: string;
}
/**
 * The 136 width equals the card width, so giving a caption its card's x centres the text beneath
 * that card. The top of 242 leaves 10 below a card that starts at 52 and is 180 high.
 */
const Caption = ({ x, appearsAt, title, text, color }: CaptionProps) => (
  <A kf={kfPopAt(appearsAt)} dur={LOOP_MS} ease="ease-out" still={{ opacity: 1 }} style={[at(x, 242, 136), center]}>
    <DecorativeText style={getHeavyTextStyle(13, 17, NAVY)}>{title}</DecorativeText>
    <DecorativeText style={[getHeavyTextStyle(11, 14, color), styles.bold]}>{text}</DecorativeText>
  </A>
);

/**
 * Tap rings are drawn after the cards so that they show on top, and are centred on them: the left
 * card's centre is 34 + 68 = 102 and 52 + 90 = 142, which a 44-wide ring at 80,120 shares. Moving
 * a card means moving its ring and caption as well.
 */
export const Scene2 = () => (
  <>
    <View style={at(34, 52)}>
      <FlipCard w={136} h={180} flip={leftFlip} back={<CardBack w={136} h={180} />} front={<PlaceFront />} />
    </View>
    <View style={at(188, 52)}>
      <FlipCard w={136} h={180} flip={rightFlip} back={<CardBack w={136} h={180} />} front={<SpyFront />} />
    </View>
    <A kf={kfLeftTap} dur={LOOP_MS} ease="ease-out" still={false} style={[at(80, 120), circle(44), styles.tap]} />
    <A kf={kfRightTap} dur={LOOP_MS} ease="ease-out" still={false} style={[at(234, 120), circle(44), styles.tap]} />
    <Caption x={34} appearsAt={18} title="Oyuncuysan" text="Gizli yeri görürsün" color={DARK_INDIGO} />
    <Caption x={188} appearsAt={40} title="Casussan" text="Yeri göremezsin" color="#BE185D" />
    <View style={[at(0, 288, 358), center]}>
      <View style={styles.hint}>
        <EyeIcon off size={14} color={INDIGO} strokeWidth={2.2} />
        <DecorativeText style={getHeavyTextStyle(12, 15, DEEP_INDIGO)}>Kartını kimseye gösterme</DecorativeText>
      </View>
    </View>
  </>
);

// ---- 3: a question, an answer

const kfAsks = keyframes({ '0%, 46%, 100%': { opacity: 1 }, '50%, 94%': { opacity: 0 } });
/**
 * Paired with kfAsks to hand the turn over. Asking fades out from 46% to 50% while answering fades
 * in from 48% to 52%; near the end answering leaves from 90% to 96% and asking returns from 94% to
 * 100%. The short overlaps keep the change from leaving a blank gap.
 */
const kfAnswers = keyframes({ '0%, 48%, 96%, 100%': { opacity: 0 }, '52%, 90%': { opacity: 1 } });
const GREEN = '#16A34A';

/**
 * Returns a fragment with no box of its own, so the parent has to supply the row and the gap. Both
 * callers do that through `styles.status`.
 */
const Speaking = ({ text }: { text: string }) => (
  <>
    <Wave h={10} w={2.4} n={3} />
    <DecorativeText style={getHeavyTextStyle(9.5, 12, GREEN)}>{text}</DecorativeText>
  </>
);

/**
 * FOUR asks and SIX answers. kfAsks drives both sides of the first half: FOUR's talk ring and
 * status, and SIX's turn ring and waiting label. That label shares one box with the answering
 * status, so the two must not be opaque together; their `still` values, false and opacity 1, keep
 * the same rule. The answer bubble pops at 52%, when kfAnswers reaches full opacity. The curved
 * arrow is stroked twice, a wide faint line under a dashed one, and both copies need the same
 * path.
 */
export const Scene3 = () => (
  <>
    <CornerPill gap={5} border={PALE_INDIGO}>
      <GlowRing />
      <TimerIcon />
      <DecorativeText style={getHeavyTextStyle(12, 15, DEEP_INDIGO)}>03:12</DecorativeText>
      <View style={styles.divider} />
      <DecorativeText style={[getHeavyTextStyle(10.5, 13, INDIGO), styles.bold]}>Soru 6/12</DecorativeText>
    </CornerPill>
    <View style={at(0, 0, 358, 330)}>
      <Svg width={358} height={330} fill="none" stroke="#6366F1" strokeLinecap="round">
        <Path d="M112 126Q200 130 248 188" strokeOpacity={0.18} strokeWidth={8} />
        <Path d="M112 126Q200 130 248 188" strokeWidth={2.4} strokeDasharray={[6, 6]} />
        <Path d="M252 193L241.5 186L249.5 180Z" fill="#6366F1" strokeWidth={1.5} strokeLinejoin="round" />
      </Svg>
    </View>
    <View style={at(48, 82, 60, 60)}>
      <A kf={kfAsks} dur={LOOP_MS} style={at(-7, -7, 74, 74)}>
        <TalkRing size={74} />
      </A>
      <RingedFace name={FOUR} size={60} />
      <View style={[at(-6, -4), circle(20), center, styles.mic]}>
        <MicIcon size={12} color="#0B2A18" strokeWidth={2.6} />
      </View>
    </View>
    <View style={[at(38, 148, 80), center]}>
      <NameTag name={FOUR} big />
    </View>
    <A kf={kfAsks} dur={LOOP_MS} style={[at(40, 169, 76, 12), center, styles.status]}>
      <Speaking text="soruyor" />
    </A>
    <View style={at(252, 176, 60, 60)}>
      <A kf={kfAsks} dur={LOOP_MS} still={false} style={[at(-5, -5), circle(70), styles.turn]} />
      <A kf={kfAnswers} dur={LOOP_MS} still={false} style={at(-7, -7, 74, 74)}>
        <TalkRing size={74} />
      </A>
      <RingedFace name={SIX} size={60} />
    </View>
    <View style={[at(242, 242, 80), center]}>
      <NameTag name={SIX} big />
    </View>
    <A kf={kfAsks} dur={LOOP_MS} still={false} style={[at(242, 263, 80, 12), center]}>
      <DecorativeText style={getHeavyTextStyle(9.5, 12, INDIGO)}>cevap sırası</DecorativeText>
    </A>
    <A kf={kfAnswers} dur={LOOP_MS} still={{ opacity: 1 }} style={[at(242, 263, 80, 12), center, styles.status]}>
      <Speaking text="cevaplıyor" />
    </A>
    <A kf={kfPopAt(6)} dur={LOOP_MS} ease="ease-out" still={{ opacity: 1 }} style={[at(118, 52), styles.asked]}>
      <MicIcon size={13} color={INDIGO} strokeWidth={2.6} />
      <DecorativeText style={[getHeavyTextStyle(12.5, 16, DEEP_INDIGO), styles.bold]}>
        “Buraya kimlerle gelinir?”
      </DecorativeText>
    </A>
    <A kf={kfPopAt(52)} dur={LOOP_MS} ease="ease-out" still={{ opacity: 1 }} style={styles.answered}>
      <DecorativeText style={[getHeavyTextStyle(12.5, 16, '#FFFFFF'), styles.bold]}>
        Herkesle, hep kalabalık!
      </DecorativeText>
    </A>
    <A kf={kfFloat(5)} dur={3200} style={[at(18, 204, 150), styles.idea]}>
      <View style={styles.ideaHead}>
        <DecorativeText style={getHeavyTextStyle(8.5, 11, INDIGO, 0.8)}>SORU ÖNERİSİ</DecorativeText>
        <View style={[circle(20), center, styles.another]}>
          <RefreshIcon color={INDIGO} />
        </View>
      </View>
      <DecorativeText style={[getHeavyTextStyle(11.5, 15, '#111827'), styles.bold, styles.italic]}>
        “Burada ne giyilir?”
      </DecorativeText>
    </A>
  </>
);

/**
 * Declared after the scenes, which works because they read it while rendering, once the module has
 * finished loading; a module-level constant above could not use it. `answered` is pinned by its
 * right edge, so longer text grows to the left. The 3-point corners on `asked` and `answered` turn
 * each bubble towards its speaker.
 */
const styles = StyleSheet.create({
  bold: { fontWeight: '700' },
  italic: { fontStyle: 'italic' },
  place: {
    alignItems: 'center',
    overflow: 'hidden',
    borderRadius: 12,
    backgroundColor: '#FFFDF7',
    boxShadow: '0 0 0 3px rgba(99, 102, 241, 0.14), 0 8px 18px rgba(49, 46, 129, 0.24)',
  },
  placeHead: { width: '100%', height: 18, ...bg('linear-gradient(90deg, #6366F1 0%, #4338CA 100%)') },
  bazaar: { marginTop: 9, marginBottom: 6 },
  suspicion: { borderWidth: 2, borderColor: '#F472B6' },
  marked: { borderWidth: 2.5, borderColor: PINK, boxShadow: '0 0 14px rgba(219, 39, 119, 0.45)' },
  spyTag: {
    height: 18,
    justifyContent: 'center',
    paddingHorizontal: 9,
    borderRadius: 9,
    ...bg('linear-gradient(90deg, #DB2777 0%, #7C3AED 100%)'),
  },
  question: { borderWidth: 2, borderColor: '#FFFFFF' },
  tap: { borderWidth: 2, borderColor: '#FFFFFF', boxShadow: '0 0 10px rgba(99, 102, 241, 0.8)' },
  hint: {
    ...rowStyle,
    height: 28,
    gap: 6,
    paddingHorizontal: 12,
    borderRadius: 14,
    borderWidth: 1,
    borderColor: PALE_INDIGO,
    backgroundColor: 'rgba(255, 255, 255, 0.85)',
  },
  divider: { width: 1, height: 12, backgroundColor: PALE_INDIGO },
  mic: { borderWidth: 1.5, borderColor: '#1E9E5A', backgroundColor: '#3DDC84' },
  status: { ...rowStyle, justifyContent: 'center', gap: 4 },
  turn: { borderWidth: 2.5, borderColor: '#6366F1' },
  asked: {
    ...rowStyle,
    height: 36,
    gap: 6,
    paddingHorizontal: 12,
    borderRadius: 14,
    borderBottomLeftRadius: 3,
    borderWidth: 1,
    borderColor: PALE_INDIGO,
    backgroundColor: '#FFFFFF',
    boxShadow: '0 4px 12px rgba(49, 46, 129, 0.12)',
  },
  answered: {
    position: 'absolute',
    top: 284,
    right: 50,
    height: 34,
    justifyContent: 'center',
    paddingHorizontal: 13,
    borderRadius: 14,
    borderTopRightRadius: 3,
    backgroundColor: DARK_INDIGO,
    boxShadow: '0 4px 12px rgba(67, 56, 202, 0.3)',
  },
  idea: {
    gap: 2,
    paddingVertical: 8,
    paddingHorizontal: 11,
    borderRadius: 14,
    borderWidth: 1,
    borderColor: PALE_INDIGO,
    backgroundColor: 'rgba(255, 255, 255, 0.88)',
    boxShadow: '0 4px 12px rgba(49, 46, 129, 0.1)',
  },
  ideaHead: { ...rowStyle, justifyContent: 'space-between' },
  another: { backgroundColor: '#E0E7FF' },
});
