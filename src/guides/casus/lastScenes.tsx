/*
 * Draws three animated steps of the Casus guide: the spy crosses off places and picks one, seven
 * votes gather, and the caught suspect guesses wrongly before the players' win is announced. The
 * scenes take no props and hold no state; they place their pieces by fixed coordinates and hand
 * keyframes to A. Timings are percentages of one loop of LOOP_MS, so pieces are tied together by
 * their numbers alone: moving one moment means moving those that answer it. The suspect, the
 * secret place and the vote rows come from the parts module, which keeps names and colours the
 * same from scene to scene.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { BazaarIcon, SpyIcon } from '../../games/casus/art';
import { PeopleIcon, PinIcon, VoteIcon } from '../../games/social/icons';
import { DecorativeText } from '../../ui/FixedSizeText';
import { LineIcon } from '../../ui/LineIcon';
import { keyframes, keyframesFromRows, kfTap } from '../frame/keyframes';
import { A } from '../frame/Layer';
import { Face, SAMPLE_PLAYER_NAMES } from '../kit/Face';
import { at, bg, center, circle, fill, getHeavyTextStyle, rowStyle, tiltStyle } from '../kit/sceneStyles';
import { CheckIcon, Confetti, CupIcon, flipKf, kfPopAt, LOOP_MS, Wave } from '../kit/socialMotion';
import { CornerPill, FlipCard } from '../kit/socialParts';
import {
  DARK_INDIGO,
  DEEP_INDIGO,
  GlowRing,
  INDIGO,
  INDIGO_STOPS,
  kfBar,
  LIGHT_PINK,
  NAVY,
  PALE_INDIGO,
  PINK,
  SAMPLE_SECRET_PLACE,
  SAMPLE_SUSPECT_NAME,
  SPY_DISC_GRAD,
  SuspectBack,
  SuspectFront,
  TimerIcon,
  VoteRow,
} from './parts';

/**
 * The strokes span 6 to 18 across and 3 to 21 down, with both funnels meeting at 12,12, so the
 * drawing stays centred whatever size LineIcon is given.
 */
export const HOURGLASS_PATH = 'M6 3H18M6 21H18M7.5 3V6.5L12 12L16.5 6.5V3M7.5 21V17.5L12 12L16.5 17.5V21';

// ---- 4: the spy listens and guesses

const wipes = (from: number) => {
  // Only the width is scaled. The veil style sets its transform origin to the left, so the line is
  // drawn from left to right instead of spreading from the middle.
  const wide = (scaleX: number) => ({ transform: [{ scaleX }] });
  // With from = 8 the veil has no width until 8%, covers the chip from 12% to 90%, and is folded
  // away again by 96%, ready for the next loop. Keep from below 86, or the growth would end after
  // the 90% mark where the hold ends.
  return keyframes({ [`0%, ${from}%, 96%, 100%`]: wide(0), [`${from + 4}%, 90%`]: wide(1) });
};

/**
 * Has to stay uncrossed in PLACES, because the suspect offers it as a last guess in Scene6. The
 * Turkish question particle "mı" is fixed there, so another name needs a matching last vowel.
 */
const WRONG_PLACE = 'Balat';
/**
 * A place without crossed survives. The start moments run 8, 14, 20 up to 50 in steps of 6,
 * scattered over the grid instead of following list order. Eight of twelve are crossed, which
 * leaves the four that the fixed labels "12 yer" and "4 kaldı" speak of; change the list and the
 * labels together. The secret place must stay first, since the second tap in Scene4 is aimed at
 * the first cell. Names also serve as React keys, so they must be unique.
 */
const PLACES: { name: string; crossed?: ReturnType<typeof wipes> }[] = [
  { name: SAMPLE_SECRET_PLACE },
  { name: 'Vapur' },
  { name: 'Metrobüs', crossed: wipes(8) },
  { name: 'Büyükada', crossed: wipes(14) },
  { name: 'Ayasofya', crossed: wipes(26) },
  { name: 'Marmaray', crossed: wipes(44) },
  { name: 'Kadıköy', crossed: wipes(20) },
  { name: 'Ortaköy', crossed: wipes(32) },
  { name: WRONG_PLACE },
  { name: 'Eminönü' },
  { name: 'Kız Kulesi', crossed: wipes(38) },
  { name: 'Sultanahmet', crossed: wipes(50) },
];
/**
 * The old count fades between 52% and 56%, just as the last crossing, wipes(50), completes at 54%.
 * It returns only after 94%, when the veils are nearly folded away.
 */
const kfAll = keyframes({ '0%, 52%, 100%': { opacity: 1 }, '56%, 94%': { opacity: 0 } });

/** Keyframes of a piece that appears, grows slightly too large, shrinks to its final size, and later disappears. */
const arrives = (from: number, small: number, large: number, settled: number) =>
  keyframesFromRows({
    [`0%, ${from}%`]: [0, 0, 0, 0, small],
    [`${from + 4}%`]: [1, 0, 0, 0, large],
    [`${settled}%, 90%`]: [1],
    '96%, 100%': [0],
  });
/**
 * Hidden until 54%, 1.15 times its size at 58%, at rest from 61% to 90%, gone at 96%. It starts
 * while kfAll is still fading, so one count replaces the other without an empty gap. The jump back
 * to the small scale at the loop's start is unseen, because opacity is 0 at both ends.
 */
const kfLeft = arrives(54, 0.7, 1.15, 61);
/**
 * The button dips to 95% of its size at 61%, inside the 56 to 68 span given to the first tap, so
 * it seems to yield to the finger.
 */
const kfPress = keyframesFromRows({ '0%, 58%, 64%, 100%': [1], '61%': [1, 0, 0, 0, 0.95] });

/**
 * The tap circles are placed by hand over their targets. The first has its centre at 157 + 22 =
 * 179 and 281 + 22 = 303, the middle of the guess button (18 + 161, 286 + 17). The second, at
 * 76,161, lies on the first chip of the grid, where the secret place lights up at 74% after that
 * tap begins at 70. Moving the button, the card or the grid means recomputing them. Both counts
 * sit in a slot of fixed width, so swapping them does not shift the heading.
 */
export const Scene4 = () => (
  <>
    <View style={[at(18, 48, 322, 54), styles.role]}>
      <View style={[styles.roleTile, center]}>
        <SpyIcon size={24} />
      </View>
      <View style={styles.grow}>
        <DecorativeText style={getHeavyTextStyle(9, 12, LIGHT_PINK, 1)}>ROLÜN</DecorativeText>
        <DecorativeText style={getHeavyTextStyle(16, 20, '#FFFFFF')}>Sen CASUSSUN</DecorativeText>
      </View>
      <View style={styles.listens}>
        <Wave color="#FFFFFF" h={10} w={2.4} />
        <DecorativeText style={getHeavyTextStyle(10.5, 13, '#FFFFFF')}>dinliyor</DecorativeText>
      </View>
    </View>
    <View style={[at(18, 110, 322, 166), styles.places]}>
      <View style={[at(10, 10, 300, 20), styles.placesHead]}>
        <PinIcon />
        <DecorativeText style={getHeavyTextStyle(12, 15, NAVY)}>Olası yerler</DecorativeText>
        <DecorativeText numberOfLines={1} style={[getHeavyTextStyle(10.5, 13, '#64748B'), styles.bold, styles.grow]}>
          Olmayanların üstünü çiz
        </DecorativeText>
        <View style={styles.slot}>
          <A kf={kfAll} dur={LOOP_MS} still={false} style={[styles.count, styles.allPlaces]}>
            <DecorativeText style={getHeavyTextStyle(10.5, 13, DARK_INDIGO)}>12 yer</DecorativeText>
          </A>
          <A kf={kfLeft} dur={LOOP_MS} ease="ease-out" still={{ opacity: 1 }} style={[styles.count, styles.fewPlaces]}>
            <DecorativeText style={getHeavyTextStyle(10.5, 13, '#BE185D')}>4 kaldı</DecorativeText>
          </A>
        </View>
      </View>
      <View style={[at(10, 38, 302), styles.grid]}>
        {PLACES.map(({ name, crossed }) => (
          <View key={name} style={[styles.chip, center]}>
            <DecorativeText numberOfLines={1} style={[getHeavyTextStyle(11, 14, '#334155'), styles.bold]}>
              {name}
            </DecorativeText>
            {crossed ? (
              <A kf={crossed} dur={LOOP_MS} style={[fill, styles.veil]}>
                <View style={styles.cross} />
              </A>
            ) : null}
            {name === SAMPLE_SECRET_PLACE ? (
              <A kf={kfPopAt(74)} dur={LOOP_MS} ease="ease-out" still={false} style={[fill, center, styles.target]}>
                <PinIcon size={10} color="#FFFFFF" strokeWidth={2.6} />
                <DecorativeText style={getHeavyTextStyle(11, 14, '#FFFFFF')}>{name}</DecorativeText>
              </A>
            ) : null}
          </View>
        ))}
      </View>
    </View>
    <A kf={kfPress} dur={LOOP_MS} style={[at(18, 286, 322, 34), center, styles.guess]}>
      <PinIcon size={14} color="#BE185D" />
      <DecorativeText style={getHeavyTextStyle(13, 17, '#9D174D')}>Yeri tahmin et</DecorativeText>
    </A>
    <A kf={kfTap(56, 68)} dur={LOOP_MS} ease="ease-out" still={false} style={[at(157, 281), circle(44), styles.tap]} />
    <A kf={kfTap(70, 82)} dur={LOOP_MS} ease="ease-out" still={false} style={[at(54, 139), circle(44), styles.tap]} />
  </>
);

// ---- 5: seven votes

const [ONE, TWO, , FOUR, FIVE, SIX, SEVEN] = SAMPLE_PLAYER_NAMES;
/**
 * Seven votes fall 4, 2 and 1, and the last row gets none, hence no kf. The widths allow about
 * 18.5 per vote: 4 × 18.5 = 74, 2 × 18.5 = 37, and 19 for one. Each growth starts at the moment of
 * a vote in VOTERS and takes 3%: the suspect's bar grows from 10, 18, 32 and 54, the second from
 * 24 and 46, the third from 38. The names are unpacked above with a gap at index 2, because that
 * player is the suspect and already has the first row.
 */
const ROWS = [
  {
    name: SAMPLE_SUSPECT_NAME,
    y: 52,
    w: 74,
    kf: kfBar([
      ['0%, 10%', 0],
      ['13%, 18%', 0.25],
      ['21%, 32%', 0.5],
      ['35%, 54%', 0.75],
      ['57%, 90%', 1],
    ]),
    lead: true,
  },
  {
    name: ONE,
    y: 92,
    w: 37,
    kf: kfBar([
      ['0%, 24%', 0],
      ['27%, 46%', 0.5],
      ['49%, 90%', 1],
    ]),
  },
  {
    name: TWO,
    y: 132,
    w: 19,
    kf: kfBar([
      ['0%, 38%', 0],
      ['41%, 90%', 1],
    ]),
  },
  { name: FOUR, y: 172, w: 0 },
];
/**
 * Here votes is the moment in the loop, in percent, at which the voter's check mark pops up, not a
 * number of votes. Each value must equal the start of one bar growth in ROWS: at 24 this voter's
 * mark appears and the second row's bar begins to move, reaching half at 27%. The 18 of "Sen" is
 * also written into VoteRow, as the moment of the reader's own check mark on the suspect.
 */
const VOTERS = [
  { name: FOUR, votes: 10 },
  { name: 'Sen', votes: 18 },
  { name: TWO, votes: 24 },
  { name: FIVE, votes: 32 },
  { name: SIX, votes: 38 },
  { name: SEVEN, votes: 46 },
  { name: ONE, votes: 54 },
];

/**
 * The reader is recognised by the literal name "Sen". That face is drawn at 25 inside a disc of
 * 28, which leaves a gold rim of 1.5 around it; the other faces fill their disc. The clock text is
 * fixed and does not count down.
 */
export const Scene5 = () => (
  <>
    <CornerPill gap={5} border={PALE_INDIGO}>
      <VoteIcon size={12} color={INDIGO} strokeWidth={2.4} />
      <DecorativeText style={getHeavyTextStyle(10.5, 13, DEEP_INDIGO, 0.8)}>OYLAMA</DecorativeText>
    </CornerPill>
    <View style={[at(18, 48, 322, 216), styles.voteCard]}>
      <View style={[at(12, 12, 298, 30), styles.voteHead]}>
        <View style={[circle(30), center, styles.ballot]}>
          <VoteIcon size={16} />
        </View>
        <View style={styles.grow}>
          <DecorativeText style={getHeavyTextStyle(14, 17, NAVY)}>Casus kim?</DecorativeText>
          <DecorativeText style={[getHeavyTextStyle(10.5, 13, '#64748B'), styles.bold]}>
            Herkes bir kişiyi seçer
          </DecorativeText>
        </View>
        <View style={styles.timer}>
          <GlowRing r={10} />
          <TimerIcon size={13} strokeWidth={2.2} />
          <DecorativeText style={getHeavyTextStyle(15, 18, DEEP_INDIGO)}>00:25</DecorativeText>
        </View>
      </View>
      {ROWS.map((one) => (
        <VoteRow key={one.name} {...one} />
      ))}
    </View>
    <View style={[at(18, 274, 322, 44), center, styles.voters]}>
      {VOTERS.map(({ name, votes }) => (
        <View key={name} style={[circle(28), center, name === 'Sen' && styles.me]}>
          <Face name={name} size={name === 'Sen' ? 25 : 28} />
          <A
            kf={kfPopAt(votes)}
            dur={LOOP_MS}
            ease="ease-out"
            still={{ opacity: 1 }}
            style={[at(18, -4), circle(14), center, styles.voted]}
          >
            <CheckIcon size={7} />
          </A>
        </View>
      ))}
    </View>
  </>
);

// ---- 6: one last chance

const suspectFlip = flipKf(8, 18, 88, 96);
/**
 * The cross drops in from 1.8 times its size, lands too small at 40%, rebounds at 42% and rests at
 * a tilt of -8 from 44%. The fade-out repeats -8 so that it does not turn while vanishing, and the
 * still pose in Scene6 uses the same angle.
 */
const kfStamp = keyframesFromRows({
  '0%, 37%': [0, 0, 0, -20, 1.8],
  '40%': [1, 0, 0, 6, 0.9],
  '42%': [1, 0, 0, -4, 1.05],
  '44%, 90%': [1, 0, 0, -8],
  '96%, 100%': [0, 0, 0, -8],
});
/**
 * The guess is jolted sideways by shrinking amounts, 5, 5, 4, 3, starting as the stamp lands at
 * 40%. Outside 39% to 44% it lies at rest.
 */
const kfShake = keyframesFromRows({
  '0%, 39%, 44%, 100%': [1],
  '40%': [1, -5],
  '41%': [1, 5],
  '42%': [1, -4],
  '43%': [1, 3],
});
/**
 * Starts at 52%, after the true place has begun to appear at 44%, and rests from 59%.
 */
const kfBanner = arrives(52, 0.6, 1.08, 59);
/**
 * The strip is 60 wide, so -120 puts it wholly left of the banner and 380 wholly beyond its width
 * of 322. The return to the start is therefore hidden by the banner's clipping. It sets off at
 * 58%, when the banner has nearly settled.
 */
const kfSheen = keyframesFromRows({ '0%, 58%': [1, -120], '74%, 100%': [1, 380] });
const PAPER = [
  '#6366F1',
  '#F5C542',
  '#EC4899',
  '#10B981',
  '#818CF8',
  '#E85D4C',
  '#F5C542',
  '#6366F1',
  '#10B981',
  '#EC4899',
];

interface OutcomeProps {
  title: string;
  text: string;
  /**
   * Colours the explanation only; the title is NAVY in both boxes.
   */
  color: string;
  /**
   * A complete CSS gradient, since it goes straight to bg; bare stops such as INDIGO_STOPS would
   * not do.
   */
  grad: string;
  border: string;
  icon: ReactNode;
}
/**
 * The boxes have no width of their own. With flex 1 the two share the row of 322 less the gap of
 * 8, so each gets 157.
 */
const Outcome = ({ title, text, color, grad, border, icon }: OutcomeProps) => (
  <View style={[styles.outcome, { borderColor: border }, bg(grad)]}>
    <View style={styles.outcomeHead}>
      {icon}
      <DecorativeText style={getHeavyTextStyle(11, 14, NAVY)}>{title}</DecorativeText>
    </View>
    <DecorativeText style={[getHeavyTextStyle(10, 13, color), styles.bold]}>{text}</DecorativeText>
  </View>
);

/**
 * The story runs by its start moments: card flip 8, last chance 22, guess 26, stamp 37, true place
 * 44, banner 52. The guess is wrapped in two A layers because it pops in and shakes with different
 * keyframes and easings; on one layer the two movements would compete for the same transform. The
 * sheen is split likewise: the outer layer slides and the inner view is tilted, so the path stays
 * level. The FlipCard size must match the 104 by 130 built into both suspect faces.
 */
export const Scene6 = () => (
  <>
    <View style={at(26, 50)}>
      <FlipCard w={104} h={130} flip={suspectFlip} back={<SuspectBack />} front={<SuspectFront />} />
    </View>
    <A kf={kfPopAt(22)} dur={LOOP_MS} ease="ease-out" still={{ opacity: 1 }} style={[at(148, 54), styles.chance]}>
      <LineIcon d={HOURGLASS_PATH} size={12} color="#BE185D" strokeWidth={2.4} />
      <DecorativeText style={getHeavyTextStyle(10, 13, '#BE185D', 0.8)}>SON ŞANS</DecorativeText>
    </A>
    <A kf={kfPopAt(26)} dur={LOOP_MS} ease="ease-out" still={{ opacity: 1 }} style={at(148, 74)}>
      <A kf={kfShake} dur={LOOP_MS} ease="linear" style={styles.lastGuess}>
        <Face name={SAMPLE_SUSPECT_NAME} size={24} />
        <PinIcon size={13} color={PINK} />
        <DecorativeText style={getHeavyTextStyle(13, 17, '#9D174D')}>{`“${WRONG_PLACE} mı?”`}</DecorativeText>
      </A>
    </A>
    <A
      kf={kfStamp}
      dur={LOOP_MS}
      ease="ease-out"
      still={tiltStyle(-8)}
      style={[at(298, 64), circle(30), center, styles.stamp]}
    >
      <LineIcon d="M6 6L18 18M18 6L6 18" size={14} color="#FFFFFF" strokeWidth={4} />
    </A>
    <A kf={kfPopAt(44)} dur={LOOP_MS} ease="ease-out" still={{ opacity: 1 }} style={[at(148, 126), styles.rightPlace]}>
      <View style={[styles.rightTile, center]}>
        <BazaarIcon width={22} strokeWidth={3.4} />
      </View>
      <View>
        <DecorativeText style={getHeavyTextStyle(9, 12, INDIGO, 0.8)}>DOĞRU YER</DecorativeText>
        <DecorativeText style={getHeavyTextStyle(13, 16, NAVY)}>{SAMPLE_SECRET_PLACE}</DecorativeText>
      </View>
    </A>
    <A kf={kfBanner} dur={LOOP_MS} ease="ease-out" still={{ opacity: 1 }} style={[at(18, 190, 322, 48), styles.banner]}>
      <A kf={kfSheen} dur={LOOP_MS} still={false} style={at(0, -10, 60, 70)}>
        <View style={[fill, styles.sheen]} />
      </A>
      <View style={[fill, center, styles.bannerText]}>
        <CupIcon size={20} color="#FFFFFF" />
        <DecorativeText style={getHeavyTextStyle(17, 21, '#FFFFFF')}>Oyuncular kazandı!</DecorativeText>
      </View>
    </A>
    <View style={[at(18, 248, 322), styles.outcomes]}>
      <Outcome
        title="Oyuncular kazanır"
        text="Casus yakalanır ve yeri bilemez"
        color="#3730A3"
        grad="linear-gradient(180deg, #EEF2FF 0%, #FFFFFF 100%)"
        border={PALE_INDIGO}
        icon={
          <View style={[circle(22), center, bg(`linear-gradient(145deg, ${INDIGO_STOPS})`)]}>
            <PeopleIcon color="#FFFFFF" />
          </View>
        }
      />
      <Outcome
        title="Casus kazanır"
        text="Yanlış kişi gider ya da casus yeri bilir"
        color="#9D174D"
        grad="linear-gradient(180deg, #FDF2F8 0%, #FFFFFF 100%)"
        border="#FBCFE8"
        icon={
          <View style={[circle(22), center, bg(SPY_DISC_GRAD)]}>
            <SpyIcon size={13} strokeWidth={3.6} />
          </View>
        }
      />
    </View>
    <Confetti colors={PAPER} />
  </>
);

/**
 * Declared below the scenes, which works because they read it only when rendered; a constant
 * computed at load above this point could not use it. Three chips of 96.6 and two gaps of 6 take
 * 301.8 of the grid's 302, so a slightly wider chip would break the rows of three. The target's
 * margin of -1 lets it cover the chip's border. Both counts hang from the right edge, so they
 * overlap despite their different widths.
 */
const styles = StyleSheet.create({
  bold: { fontWeight: '700' },
  grow: { flex: 1 },
  role: {
    ...rowStyle,
    gap: 10,
    paddingHorizontal: 9,
    borderRadius: 16,
    boxShadow: '0 6px 16px rgba(124, 58, 237, 0.35)',
    ...bg('linear-gradient(120deg, #DB2777 0%, #7C3AED 55%, #4F46E5 100%)'),
  },
  roleTile: {
    width: 38,
    height: 38,
    borderRadius: 12,
    borderWidth: 1,
    borderColor: 'rgba(255, 255, 255, 0.7)',
    backgroundColor: 'rgba(255, 255, 255, 0.18)',
  },
  listens: {
    ...rowStyle,
    height: 24,
    gap: 5,
    paddingHorizontal: 9,
    borderRadius: 12,
    backgroundColor: 'rgba(255, 255, 255, 0.2)',
  },
  places: {
    borderRadius: 16,
    borderWidth: 1,
    borderColor: '#E2E8F0',
    backgroundColor: '#FFFFFF',
    boxShadow: '0 6px 16px rgba(49, 46, 129, 0.08)',
  },
  placesHead: { ...rowStyle, gap: 5 },
  slot: { width: 54, height: 18 },
  count: {
    position: 'absolute',
    right: 0,
    height: 18,
    justifyContent: 'center',
    paddingHorizontal: 7,
    borderRadius: 9,
  },
  allPlaces: { backgroundColor: '#EEF2FF' },
  fewPlaces: { backgroundColor: LIGHT_PINK },
  grid: { flexDirection: 'row', flexWrap: 'wrap', gap: 6 },
  chip: {
    width: 96.6,
    height: 25,
    borderRadius: 9,
    borderWidth: 1,
    borderColor: '#E2E8F0',
    backgroundColor: '#F8FAFC',
  },
  veil: { borderRadius: 8, transformOrigin: 'left', backgroundColor: 'rgba(248, 250, 252, 0.82)' },
  cross: { position: 'absolute', top: 11, left: 10, right: 10, height: 1.5, backgroundColor: '#64748B' },
  target: {
    ...rowStyle,
    justifyContent: 'center',
    gap: 3,
    margin: -1,
    borderRadius: 9,
    boxShadow: '0 0 0 2px rgba(99, 102, 241, 0.25), 0 3px 10px rgba(67, 56, 202, 0.4)',
    ...bg('linear-gradient(145deg, #6366F1 0%, #4338CA 100%)'),
  },
  guess: {
    ...rowStyle,
    justifyContent: 'center',
    gap: 6,
    borderRadius: 17,
    borderWidth: 1,
    borderColor: '#FBCFE8',
    backgroundColor: '#FFFFFF',
  },
  tap: { borderWidth: 2, borderColor: '#FFFFFF', boxShadow: '0 0 10px 2px rgba(219, 39, 119, 0.7)' },
  voteCard: {
    borderRadius: 18,
    borderWidth: 1,
    borderColor: PALE_INDIGO,
    backgroundColor: '#FFFFFF',
    boxShadow: '0 6px 16px rgba(49, 46, 129, 0.1)',
  },
  voteHead: { ...rowStyle, gap: 9 },
  ballot: bg('linear-gradient(145deg, #818CF8 0%, #4338CA 100%)'),
  timer: {
    ...rowStyle,
    height: 28,
    gap: 5,
    paddingHorizontal: 9,
    borderRadius: 10,
    borderWidth: 1,
    borderColor: PALE_INDIGO,
    backgroundColor: '#EEF2FF',
  },
  voters: {
    ...rowStyle,
    justifyContent: 'center',
    gap: 10,
    borderRadius: 22,
    borderWidth: 1,
    borderColor: PALE_INDIGO,
    backgroundColor: 'rgba(255, 255, 255, 0.85)',
  },
  me: bg('linear-gradient(145deg, #FFE9A8 0%, #F5B93E 50%, #A85E12 100%)'),
  voted: { borderWidth: 1.5, borderColor: '#FFFFFF', backgroundColor: INDIGO },
  chance: { ...rowStyle, gap: 4 },
  lastGuess: {
    ...rowStyle,
    height: 40,
    gap: 6,
    paddingLeft: 8,
    paddingRight: 22,
    borderRadius: 14,
    borderBottomLeftRadius: 3,
    borderWidth: 1.5,
    borderColor: '#F9A8D4',
    backgroundColor: '#FFFFFF',
    boxShadow: '0 4px 12px rgba(219, 39, 119, 0.2)',
  },
  stamp: {
    borderWidth: 2,
    borderColor: '#FFFFFF',
    backgroundColor: '#EF4444',
    boxShadow: '0 3px 10px rgba(239, 68, 68, 0.5)',
  },
  rightPlace: {
    ...rowStyle,
    height: 40,
    gap: 8,
    paddingLeft: 6,
    paddingRight: 12,
    borderRadius: 12,
    borderWidth: 1,
    borderColor: PALE_INDIGO,
    backgroundColor: 'rgba(255, 255, 255, 0.88)',
  },
  rightTile: { width: 28, height: 28, borderRadius: 9, ...bg(`linear-gradient(145deg, ${INDIGO_STOPS})`) },
  banner: {
    overflow: 'hidden',
    borderRadius: 16,
    boxShadow: '0 6px 18px rgba(67, 56, 202, 0.4)',
    ...bg('linear-gradient(120deg, #818CF8 0%, #4F46E5 50%, #4338CA 100%)'),
  },
  bannerText: { ...rowStyle, justifyContent: 'center', gap: 8 },
  sheen: {
    transform: [{ rotate: '18deg' }],
    ...bg(
      'linear-gradient(90deg, rgba(255, 255, 255, 0) 0%, rgba(255, 255, 255, 0.45) 50%, rgba(255, 255, 255, 0) 100%)',
    ),
  },
  outcomes: { flexDirection: 'row', gap: 8 },
  outcome: {
    flex: 1,
    height: 70,
    justifyContent: 'center',
    gap: 4,
    paddingHorizontal: 10,
    borderRadius: 14,
    borderWidth: 1,
  },
  outcomeHead: { ...rowStyle, gap: 6 },
});
