/*
 * Draws the last three looping illustrations of the 'ciz' guide: guesses arriving in a chat,
 * points earned against a time bar, and a podium with its winner. Small factories such as `rises`,
 * `scorePop`, `fills`, `grows` and `drops` turn a start percentage into complete keyframes, which
 * are built once at module load. The scenes then attach them to `A` layers that mostly share
 * LOOP_MS, so cause and effect are linked by matching percentages and not by state or callbacks.
 * Most sequences hold until about 90% and are cleared before 100%, ready for the loop to start
 * again.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { ChatIcon, ClockIcon, MicIcon, SendIcon } from '../../games/social/icons';
import { DecorativeText } from '../../ui/FixedSizeText';
import { LineIcon } from '../../ui/LineIcon';
import { type Keyframes, keyframes, keyframesFromRows } from '../frame/keyframes';
import { A } from '../frame/Layer';
import { Coin, Crown } from '../kit/cards';
import { Face, SAMPLE_PLAYER_NAMES } from '../kit/Face';
import { at, bg, center, circle, fill, getHeavyTextStyle, rowStyle } from '../kit/sceneStyles';
import {
  CheckIcon,
  Confetti,
  CupIcon,
  KeyboardIcon,
  kfPopAt,
  kfPulseRing,
  LOOP_MS,
  PenIcon,
} from '../kit/socialMotion';
import { CornerPill } from '../kit/socialParts';
import {
  BLUE,
  BROWN,
  CORAL,
  createTimeBarGuesserMark,
  createTypewriterText,
  DEEP_GRAD,
  DEEP_TEAL,
  GOLD_GRAD,
  GoldPill,
  GREEN,
  GuessAvatar,
  MINT,
  NAVY,
  Podium,
  SLATE,
  TEAL,
  YELLOW,
} from './parts';

/**
 * The two empty slots skip the fifth and sixth names, so the drawer in Scene5 is the seventh entry
 * and the list must hold at least seven.
 */
const [ONE, TWO, THREE, FOUR, , , SEVEN] = SAMPLE_PLAYER_NAMES;

// ---- 4: wrong, near and right guesses

const WrongGuess = createTypewriterText('Kemer', '#475569', 8, 20, 52);
/**
 * The 31 and 42 fall between the bubble's pop at 28% and the start of the amber verdict at 45%, so
 * the word is there before it is judged. Like WrongGuess it has five letters, matching the five
 * slots in the corner. The component is created at module level because creating it during render
 * would give React a new type each time and remount it.
 */
const NearGuess = createTypewriterText('Kopru', '#92400E', 31, 42, 44);
/**
 * The 0.1% step turns what would be a fade into a hard blink. Scene4 plays it over 900 ms, so the
 * caret is on for about 450 ms and off for as long, independent of the main loop.
 */
const kfCaret = keyframes({ '0%, 50%': { opacity: 1 }, '50.1%, 100%': { opacity: 0 } });
/**
 * Starts at 45% and leaves between 90% and 96%, the same bounds as kfNear, so the tinted bubble
 * and the "Çok yakın!" badge belong to one event.
 */
const kfAmber = keyframes({ '0%, 45%, 96%, 100%': { opacity: 0 }, '49%, 90%': { opacity: 1 } });
/**
 * Pops in and then wobbles through -6, 5 and -3 degrees before coming to rest at 57%. Each stop
 * lists scale and then rotate, even at neutral values, so that like is blended with like between
 * stops. It fades out at full size instead of shrinking back.
 */
const kfNear = keyframes({
  '0%, 45%': { opacity: 0, transform: [{ scale: 0.5 }, { rotate: '0deg' }] },
  '48%': { opacity: 1, transform: [{ scale: 1.15 }, { rotate: '-6deg' }] },
  '51%': { opacity: 1, transform: [{ scale: 1.05 }, { rotate: '5deg' }] },
  '54%': { opacity: 1, transform: [{ scale: 1 }, { rotate: '-3deg' }] },
  '57%, 90%': { opacity: 1, transform: [{ scale: 1 }, { rotate: '0deg' }] },
  '96%, 100%': { opacity: 0, transform: [{ scale: 1 }, { rotate: '0deg' }] },
});
/**
 * Begins and ends at 0, so it repeats without a visible seam on its own 1600 ms cycle.
 */
const kfHalo = keyframes({ '0%, 100%': { opacity: 0 }, '50%': { opacity: 1 } });

/** Keyframes of a gain that rises into place and stays until the loop is nearly over. */
const rises = (from: number, y: number, scale: number, top: number) =>
  keyframesFromRows({
    [`0%, ${from}%`]: [0, 0, y, 0, 0.8],
    [`${from + 4}%`]: [1, 0, -4, 0, scale],
    [`${from + 9}%, 90%`]: [1, 0, top],
    '96%, 100%': [0, 0, top],
  });
/**
 * Hidden and 6 low until 63%, visible at 67% with scale 1.1, at rest 6 above its place from 72% to
 * 90%, and gone by 96%. The start comes 3% after the correct guess pops at 60%. Any start passed
 * to `rises` has to stay at 81 or below, because its third stop is from + 9 and must not pass 90.
 */
const kfGuessPoints = rises(63, 6, 1.1, -6);

/**
 * The same path as TARGET in guide.tsx, where it illustrates the rule about near guesses. Edit
 * both to keep the two icons alike.
 */
const TARGET = 'M12 3.5A8.5 8.5 0 1 0 12 20.5A8.5 8.5 0 1 0 12 3.5M12 8.5A3.5 3.5 0 1 0 12 15.5A3.5 3.5 0 1 0 12 8.5';

/**
 * Hangs over the lower right of an avatar. The two players whose text is typed out wear it; the
 * one who guessed right gets a check mark that pops in with the bubble.
 */
const TypingBadge = () => (
  <View style={[at(27, 27), circle(20), center, styles.typing]}>
    <KeyboardIcon size={12} strokeWidth={2.2} />
  </View>
);

interface BubbleProps {
  /**
   * Must equal the y of the matching GuessAvatar. Rows are 64 apart and bubbles 44 high, leaving a
   * 20-point gap that holds the note at 104 under the first row.
   */
  y: number;
  /**
   * Percentage of the loop at which the bubble pops in.
   */
  appearsAt: number;
  name: string;
  /**
   * Name colour, navy unless given. The correct guess passes a pale mint because its bubble is
   * covered with a dark gradient.
   */
  color?: string;
  /** Shown on the bubble, behind its text. */
  back?: ReactNode;
  children: ReactNode;
}

/**
 * `back` is rendered before the text row, so it paints underneath, and its layers are stretched
 * with `fill` so they do not influence the bubble's size. Width is null to let the content decide
 * it. The inner row is 42 high: the 44 of the bubble minus a 1-point border at top and bottom.
 */
const Bubble = ({ y, appearsAt, name, color = NAVY, back, children }: BubbleProps) => (
  <A
    kf={kfPopAt(appearsAt)}
    dur={LOOP_MS}
    ease="ease-out"
    still={{ opacity: 1 }}
    style={[at(78, y, null, 44), styles.bubble]}
  >
    {back}
    <View style={styles.said}>
      <DecorativeText style={getHeavyTextStyle(12, 15, color)}>{name}</DecorativeText>
      {children}
    </View>
  </A>
);

/**
 * Three guesses play in order: the wrong one at 4% with its note at 22%, the near one at 28% with
 * its verdict from 45%, and the right one at 60% with its points from 63%. The correct bubble says
 * "bildi!" instead of the word, in line with the guide's rule that a right guess stays hidden. The
 * input bar at the bottom is a drawing, with no handlers attached.
 */
export const Scene4 = () => (
  <>
    <CornerPill border={MINT} gap={4}>
      <DecorativeText style={getHeavyTextStyle(9, 12, DEEP_TEAL, 0.6)}>GİZLİ KELİME</DecorativeText>
      {[1, 2, 3, 4, 5].map((letter) => (
        <View key={letter} style={styles.slot} />
      ))}
    </CornerPill>
    <GuessAvatar name={THREE} y={58} badge={<TypingBadge />} />
    <Bubble y={58} appearsAt={4} name={THREE}>
      <KeyboardIcon />
      <WrongGuess />
    </Bubble>
    <A kf={kfPopAt(22)} dur={LOOP_MS} ease="ease-out" still={{ opacity: 1 }} style={[at(86, 104), styles.note]}>
      <ChatIcon size={11} color={TEAL} strokeWidth={2.4} />
      <DecorativeText style={getHeavyTextStyle(10, 13, DEEP_TEAL)}>Yanlış tahmin sohbette görünür</DecorativeText>
    </A>
    <GuessAvatar name={FOUR} y={122} badge={<TypingBadge />} />
    <Bubble
      y={122}
      appearsAt={28}
      name={FOUR}
      back={<A kf={kfAmber} dur={LOOP_MS} still={{ opacity: 1 }} style={[fill, styles.amber]} />}
    >
      <KeyboardIcon />
      <View style={rowStyle}>
        <NearGuess />
        <A kf={kfCaret} dur={900} ease="linear" style={styles.caret} />
      </View>
    </Bubble>
    <A kf={kfNear} dur={LOOP_MS} ease="ease-out" still={{ opacity: 1 }} style={[at(212, 132), styles.near]}>
      <LineIcon d={TARGET} size={13} color={BROWN} strokeWidth={2.6} />
      <DecorativeText style={getHeavyTextStyle(11, 14, BROWN)}>Çok yakın!</DecorativeText>
    </A>
    <GuessAvatar
      name={ONE}
      y={186}
      badge={
        <A
          kf={kfPopAt(60)}
          dur={LOOP_MS}
          ease="ease-out"
          still={{ opacity: 1 }}
          style={[at(29, -5), circle(20), center, styles.right]}
        >
          <CheckIcon />
        </A>
      }
    />
    <Bubble
      y={186}
      appearsAt={60}
      name={ONE}
      color="#CCFBF1"
      back={
        <>
          <A kf={kfHalo} dur={1600} still={false} style={[fill, styles.corners, styles.halo]} />
          <View style={[fill, styles.corners, styles.known]} />
        </>
      }
    >
      <KeyboardIcon size={13} color="#ECFDF5" strokeWidth={2.2} />
      <DecorativeText style={getHeavyTextStyle(14, 18, '#FFFFFF')}>bildi!</DecorativeText>
      <View style={[circle(18), center, styles.green]}>
        <CheckIcon />
      </View>
    </Bubble>
    <A kf={kfGuessPoints} dur={LOOP_MS} ease="ease-out" still={{ opacity: 1 }} style={at(244, 195)}>
      <GoldPill big text="+100" />
    </A>
    <View style={at(18, 254, 322, 52)}>
      <A kf={kfPulseRing} dur={1600} ease="ease-out" still={false} style={[at(2, 2), circle(48), styles.micRing]} />
      <View style={[at(2, 2), circle(48), center, styles.mic]}>
        <MicIcon size={22} color="#0B2A18" strokeWidth={2.2} />
      </View>
      <View style={[at(60, 3, 262, 46), styles.field]}>
        <DecorativeText numberOfLines={1} style={[getHeavyTextStyle(13.5, 17, '#94A3B8'), styles.lighter, styles.grow]}>
          Tahminini yaz…
        </DecorativeText>
        <View style={[circle(36), center, styles.send]}>
          <SendIcon size={17} color="#FFFFFF" />
        </View>
      </View>
    </View>
  </>
);

// ---- 5: quick guesses earn more

const scorePop = (from: number, until: number) =>
  keyframesFromRows({
    [`0%, ${from}%`]: [0, 0, 0, 0, 0.6],
    [`${from + 3}%`]: [1, 0, 0, 0, 1.25],
    [`${from + 6}%, ${until}%`]: [1],
    [`${until + 2}%, 100%`]: [0],
  });
/**
 * Leaves as the first score comes in at 32% and returns after the last one has gone: +75
 * disappears by 92% and zero fades back from 94% to 100%.
 */
const kfZero = keyframes({ '0%, 32%, 100%': { opacity: 1 }, '34%, 94%': { opacity: 0 } });
/**
 * Each entry ends where the next begins, so the old number fades over 2% while the new one grows
 * in. The steps are the drawer's 25 points for each of three guessers. Their starts of 32, 50 and
 * 68 come 8% after the second appearsAt value of the marks below (24, 42 and 60), leaving time for
 * the points to fly.
 */
const SCORES = [
  { text: '+25', kf: scorePop(32, 50) },
  { text: '+50', kf: scorePop(50, 68) },
  { text: '+75', kf: scorePop(68, 90) },
];
/**
 * Builds a complete pose so that every stop of kfTime states both opacity and width; leaving one
 * out would let it blend across neighbouring stops.
 */
const bar = (opacity: number, scaleX: number) => ({ opacity, transform: [{ scaleX }] });
/**
 * The bar fills from 6% to 80%, holds, and fades by 98%. At 98.1% it is reset to zero width while
 * invisible, and only then made opaque again, so nobody sees it run backwards. Played linearly,
 * its width at p% is (p - 6) / 74: at 60% that is about 0.73, close to the 0.72 used as the still
 * pose.
 */
const kfTime = keyframes({
  '0%, 6%': bar(1, 0),
  '80%, 92%': bar(1, 1),
  '98%': bar(0, 1),
  '98.1%': bar(0, 0),
  '100%': bar(1, 0),
});

/**
 * Placed where the bar's edge is at 24%: 18 / 74 of 298 is about 72, plus the track's left edge of
 * 30 gives 102, roughly 27 to the right of x. `fly` is chosen so that x + fly is 278.
 */
const First = createTimeBarGuesserMark({ x: 75, name: ONE, place: 1, pts: '+100', appearsAt: [22, 24], fly: 203 });
/**
 * The same sums at 42%: the edge is near 175 and 148 + 130 is again 278. Changing the timing of a
 * mark therefore means recomputing x, fly and the matching score.
 */
const Second = createTimeBarGuesserMark({ x: 148, name: TWO, place: 2, pts: '+80', appearsAt: [40, 42], fly: 130 });
/**
 * At 60% the edge is near 247, and 220 + 58 lands on 278 too. Its points lead to the +75 that
 * starts at 68%.
 */
const Third = createTimeBarGuesserMark({ x: 220, name: FOUR, place: 3, pts: '+60', appearsAt: [58, 60], fly: 58 });

/**
 * Labels the start of the track. The numbers run from "80 sn" on the left to "0 sn" on the right,
 * so the filled part of the bar stands for time already used.
 */
const Moment = ({ x, text }: { x: number; text: string }) => (
  <View style={[at(x, 230), styles.moment]}>
    <ClockIcon size={11} color={SLATE} strokeWidth={2.4} />
    <DecorativeText style={getHeavyTextStyle(10.5, 13, SLATE)}>{text}</DecorativeText>
  </View>
);

/**
 * The score box stacks zero and the three totals in one clipped area and lets their keyframes
 * decide which one shows. Their `still` values follow the same idea: all but +75 are false, which
 * leaves a single number, the final one. The marks come after the track in order to be drawn over
 * it.
 */
export const Scene5 = () => (
  <>
    <View style={[at(18, 48, 322, 62), styles.drawer]}>
      <View style={[circle(42), center, styles.drawerRing]}>
        <Face name={SEVEN} size={38} />
        <View style={[at(27, 27), circle(17), center, styles.penBadge]}>
          <PenIcon size={8} color="#FFFFFF" strokeWidth={3.6} />
        </View>
      </View>
      <View style={styles.grow}>
        <DecorativeText style={getHeavyTextStyle(13.5, 17, NAVY)}>{`${SEVEN} çiziyor`}</DecorativeText>
        <DecorativeText style={[getHeavyTextStyle(11, 14, DEEP_TEAL), styles.lighter]}>
          Her bilen için +25 puan
        </DecorativeText>
      </View>
      <View style={styles.score}>
        <A kf={kfZero} dur={LOOP_MS} still={false} style={[fill, center]}>
          <DecorativeText style={getHeavyTextStyle(16, 20, '#CCFBF1')}>0</DecorativeText>
        </A>
        {SCORES.map(({ text, kf }) => (
          <A
            key={text}
            kf={kf}
            dur={LOOP_MS}
            ease="ease-out"
            still={text === '+75' ? undefined : false}
            style={[fill, center]}
          >
            <DecorativeText style={getHeavyTextStyle(16, 20, '#FFFFFF')}>{text}</DecorativeText>
          </A>
        ))}
      </View>
    </View>
    <View style={[at(30, 212, 298, 10), styles.track]}>
      <A
        kf={kfTime}
        dur={LOOP_MS}
        ease="linear"
        still={{ transform: [{ scaleX: 0.72 }] }}
        style={[at(0, 0, 298, 10), styles.timeBar]}
      />
    </View>
    <Moment x={30} text="80 sn" />
    <View style={at(300, 230)}>
      <DecorativeText style={getHeavyTextStyle(10.5, 13, SLATE)}>0 sn</DecorativeText>
    </View>
    <First />
    <Second />
    <Third />
    <View style={[at(18, 264, 322, 42), center, styles.hint]}>
      <LineIcon d="M13 2.5L5 13.5H11L10 21.5L19 10H12.5Z" size={16} color="#D97706" strokeWidth={2.2} />
      <DecorativeText style={getHeavyTextStyle(13, 17, NAVY)}>Ne kadar önce, o kadar çok puan</DecorativeText>
    </View>
  </>
);

// ---- 6: the winner

const fills = (from: number) => {
  // States opacity and width together for each stop. The played chip scales from its left edge, so
  // it appears to fill from left to right.
  const pose = (opacity: number, scaleX: number) => ({ opacity, transform: [{ scaleX }] });
  // For a start of 4 the chip is hidden until 4%, full from 8% to 90%, then fades at full width.
  // It does not shrink back on the way out.
  return keyframes({
    [`0%, ${from}%`]: pose(0, 0.2),
    [`${from + 4}%, 90%`]: pose(1, 1),
    '96%, 100%': pose(0, 1),
  });
};
/**
 * The chips are full at 8%, 14% and 20%, so all three rounds are ticked off before the first
 * podium block starts to rise at 22%.
 */
const TURNS = [4, 10, 16].map((from, i) => ({ label: `${i + 1}. tur`, kf: fills(from) }));

const grows = (from: number, grown: number) => {
  // Here the scale is vertical. Blocks start opaque at zero height, so they grow into view without
  // a fade, and end by fading at full height.
  const pose = (opacity: number, scaleY: number) => ({ opacity, transform: [{ scaleY }] });
  // `grown` must lie between `from` and 90 to keep the stops in order.
  return keyframes({
    [`0%, ${from}%`]: pose(1, 0),
    [`${grown}%, 90%`]: pose(1, 1),
    '96%, 100%': pose(0, 1),
  });
};
/**
 * A face starts 24 above its place, dips 3 below it after 4% and is settled after 7%. With a start
 * of 38 the stops are 38, 42 and 45, so the start may not exceed 83 if it is to settle before 90%.
 */
const drops = (from: number) =>
  keyframesFromRows({
    [`0%, ${from}%`]: [0, 0, -24],
    [`${from + 4}%`]: [1, 0, 3],
    [`${from + 7}%, 90%`]: [1],
    '96%, 100%': [0],
  });
/**
 * The crown starts falling at 54%, just as the winner's face settles at 55%. It lands 3 low with a
 * slight tilt, then rests at -8 degrees. The last row repeats that angle so that the crown fades
 * without turning.
 */
const kfCrown = keyframesFromRows({
  '0%, 54%': [0, 0, -30, -20],
  '58%': [1, 0, 3, 4],
  '61%, 90%': [1, 0, 0, -8],
  '96%, 100%': [0, 0, 0, -8],
});
/**
 * Starts at 61%, when the crown has come to rest, and is fully settled by 70%.
 */
const kfPrize = rises(61, 8, 1.08, -8);

/**
 * `grad` holds stops without the gradient function. The stops are shared between a podium block
 * and the ring behind the same player's face, so the two match.
 */
const SILVER = { grad: '#F8FAFC 0%, #CBD5E1 50%, #94A3B8 100%', ink: '#1E293B', sub: '#334155' };
const GOLDEN = { grad: '#FFE08A 0%, #F5C542 50%, #D4A84A 100%', ink: BROWN, sub: '#5C3D00' };
const BRONZE = { grad: '#F3C29B 0%, #CD8A55 50%, #B87333 100%', ink: '#2B1300', sub: '#4A2508' };
/**
 * y + h is 306 for every block (222 + 84, 194 + 112, 242 + 64), which puts them all on one ground
 * line; change both values together when altering a height. Growth runs from third to first place,
 * each block starting when the previous one is done: 22 to 30, 30 to 38, 38 to 48.
 */
const BLOCKS = [
  { ...SILVER, x: 51, y: 222, h: 84, place: '2', name: 'Sen', pts: '365', kf: grows(30, 38) },
  { ...GOLDEN, x: 139, y: 194, h: 112, place: '1', name: ONE, pts: '420', kf: grows(38, 48) },
  { ...BRONZE, x: 227, y: 242, h: 64, place: '3', name: THREE, pts: '280', kf: grows(22, 30) },
];
/**
 * Each face is 44 high and sits on its block: y is the block's y minus 44, as in 194 - 44 = 150,
 * and x is the block's x plus 18. The drop starts at the percentage where that block is fully
 * grown, so a face does not land on a podium that is still rising.
 */
const FACES: { name: string; x: number; y: number; grad: string; kf: Keyframes }[] = [
  { name: 'Sen', x: 69, y: 178, grad: SILVER.grad, kf: drops(38) },
  { name: ONE, x: 157, y: 150, grad: GOLDEN.grad, kf: drops(48) },
  { name: THREE, x: 245, y: 198, grad: BRONZE.grad, kf: drops(30) },
];
/**
 * Confetti colours, repeating the game's drawing palette.
 */
const PAPER = [CORAL, YELLOW, '#14B8A6', BLUE, GREEN];

/**
 * Runs from the ticked rounds through the podium and faces to the crown, the winner pill at 58%
 * and the prize. The plain round label stays under its filled copy, which covers it exactly: 70 by
 * 24 inside a 72 by 26 chip with a 1-point border. The glow depends on the name being ONE, so a
 * different winner has to be changed there as well as in BLOCKS, FACES and the pill. The crown is
 * centred on x 179 like the winner's face and overlaps its top by 2.
 */
export const Scene6 = () => (
  <>
    <View style={[at(63, 50), styles.turns]}>
      {TURNS.map(({ label, kf }) => (
        <View key={label} style={[center, styles.turn]}>
          <DecorativeText style={getHeavyTextStyle(11, 14, DEEP_TEAL)}>{label}</DecorativeText>
          <A kf={kf} dur={LOOP_MS} ease="ease-out" style={[at(0, 0, 70, 24), center, styles.played]}>
            <CheckIcon />
            <DecorativeText style={getHeavyTextStyle(11, 14, '#FFFFFF')}>{label}</DecorativeText>
          </A>
        </View>
      ))}
    </View>
    <View style={[at(39, 294, 280, 22), styles.ground]} />
    {BLOCKS.map((block) => (
      <Podium key={block.place} {...block} />
    ))}
    {FACES.map(({ name, x, y, grad, kf }) => (
      <A
        key={name}
        kf={kf}
        dur={LOOP_MS}
        ease="ease-out"
        style={[at(x, y), circle(44), center, name === ONE && styles.winner, bg(`linear-gradient(145deg, ${grad})`)]}
      >
        <Face name={name} size={40} />
      </A>
    ))}
    <A
      kf={kfCrown}
      dur={LOOP_MS}
      ease="ease-out"
      still={{ transform: [{ rotate: '-8deg' }] }}
      style={[at(164, 128, 30, 24), styles.crown]}
    >
      <Crown width={30} height={24} />
      <View style={[at(12.7, 14), circle(4.6), styles.jewel]} />
      <View style={[at(7, 14.7), circle(3), styles.pearl]} />
      <View style={[at(20, 14.7), circle(3), styles.pearl]} />
    </A>
    <A kf={kfPrize} dur={LOOP_MS} ease="ease-out" still={{ opacity: 1 }} style={[at(206, 156), styles.prize]}>
      <Coin size={18} />
      <DecorativeText style={getHeavyTextStyle(12, 15, BROWN)}>+12K</DecorativeText>
    </A>
    <A kf={kfPopAt(58)} dur={LOOP_MS} ease="ease-out" still={{ opacity: 1 }} style={[at(0, 88, 358), center]}>
      <View style={styles.winnerPill}>
        <CupIcon size={15} color={BROWN} />
        <DecorativeText style={getHeavyTextStyle(13, 17, BROWN)}>{`Kazanan: ${ONE}`}</DecorativeText>
      </View>
    </A>
    <Confetti colors={PAPER} />
  </>
);

/**
 * One corner shape for the bubble and the layers laid over it. If they differed, the amber or
 * green background would show a mismatched edge.
 */
const BUBBLE = { borderRadius: 16, borderBottomLeftRadius: 4 };
/**
 * The margin of -1 on `amber`, `known` and `halo` stretches those layers over the bubble's own
 * 1-point border, which would otherwise show around them. `transformOrigin` matters wherever scale
 * or rotation is animated: `left` makes `timeBar` and `played` fill from the left instead of from
 * the middle, and `bottom` lets the crown tilt around its base. The hidden overflow on `score`,
 * `track` and `turn` cuts content to the rounded corners.
 */
const styles = StyleSheet.create({
  lighter: { fontWeight: '700' },
  grow: { flex: 1 },
  slot: { width: 9, height: 11, borderBottomWidth: 2, borderBottomColor: '#14B8A6', backgroundColor: '#E6FAF6' },
  typing: { borderWidth: 1, borderColor: '#CBD5E1', backgroundColor: '#FFFFFF' },
  said: { ...rowStyle, height: 42, gap: 8, paddingHorizontal: 12 },
  bubble: {
    ...BUBBLE,
    borderWidth: 1,
    borderColor: '#CCFBF1',
    backgroundColor: '#FFFFFF',
    boxShadow: '0 4px 12px rgba(27, 42, 74, 0.09)',
  },
  corners: BUBBLE,
  note: { ...rowStyle, gap: 4 },
  amber: { ...BUBBLE, margin: -1, borderWidth: 1, borderColor: '#FCD34D', backgroundColor: '#FFFBEB' },
  caret: { width: 2, height: 16, backgroundColor: TEAL },
  near: {
    ...rowStyle,
    height: 24,
    gap: 4,
    paddingHorizontal: 9,
    borderRadius: 12,
    backgroundColor: '#F59E0B',
    boxShadow: '0 4px 10px rgba(245, 158, 11, 0.4)',
  },
  right: { borderWidth: 2, borderColor: '#FFFFFF', backgroundColor: GREEN },
  green: { backgroundColor: GREEN },
  known: { margin: -1, borderWidth: 1, borderColor: 'rgba(16, 185, 129, 0.5)', ...bg(DEEP_GRAD) },
  halo: { margin: -1, boxShadow: '0 0 0 4px rgba(16, 185, 129, 0.22)' },
  micRing: { borderWidth: 2, borderColor: '#3DDC84' },
  mic: bg('radial-gradient(circle at 38% 30%, #7EF5B4 0%, #3DDC84 50%, #1E9E5A 100%)'),
  field: {
    ...rowStyle,
    paddingLeft: 16,
    paddingRight: 4,
    borderRadius: 23,
    borderWidth: 1,
    borderColor: MINT,
    backgroundColor: '#FFFFFF',
  },
  send: { backgroundColor: TEAL },
  drawer: {
    ...rowStyle,
    gap: 10,
    paddingHorizontal: 10,
    borderRadius: 18,
    borderWidth: 1,
    borderColor: MINT,
    backgroundColor: 'rgba(255, 255, 255, 0.95)',
  },
  drawerRing: bg('linear-gradient(145deg, #5EEAD4 0%, #0D9488 100%)'),
  penBadge: { borderWidth: 1.5, borderColor: '#FFFFFF', backgroundColor: TEAL },
  score: {
    width: 64,
    height: 38,
    overflow: 'hidden',
    borderRadius: 12,
    ...bg('linear-gradient(145deg, #14B8A6 0%, #0F766E 100%)'),
  },
  track: { overflow: 'hidden', borderRadius: 5, backgroundColor: '#CCFBF1' },
  timeBar: {
    transformOrigin: 'left',
    ...bg('linear-gradient(90deg, #2DD4BF 0%, #F5C542 60%, #E85D4C 100%)'),
  },
  moment: { ...rowStyle, gap: 3 },
  hint: {
    ...rowStyle,
    gap: 6,
    borderRadius: 21,
    borderWidth: 1,
    borderColor: MINT,
    backgroundColor: 'rgba(255, 255, 255, 0.92)',
  },
  turns: { ...rowStyle, gap: 8 },
  turn: {
    width: 72,
    height: 26,
    overflow: 'hidden',
    borderRadius: 13,
    borderWidth: 1,
    borderColor: MINT,
    backgroundColor: 'rgba(255, 255, 255, 0.92)',
  },
  played: {
    ...rowStyle,
    gap: 4,
    transformOrigin: 'left',
    ...bg('linear-gradient(90deg, #14B8A6 0%, #0F766E 100%)'),
  },
  ground: bg('radial-gradient(closest-side, rgba(15, 118, 110, 0.3) 0%, rgba(15, 118, 110, 0) 100%)'),
  winner: { boxShadow: '0 0 16px rgba(245, 197, 66, 0.85)' },
  crown: { transformOrigin: 'bottom' },
  jewel: { backgroundColor: '#DC2626' },
  pearl: { backgroundColor: '#FFFFFF' },
  prize: {
    ...rowStyle,
    height: 24,
    gap: 4,
    paddingHorizontal: 8,
    borderRadius: 12,
    borderWidth: 1,
    borderColor: '#F3DE9E',
    backgroundColor: '#FFF9E8',
    boxShadow: '0 4px 10px rgba(27, 42, 74, 0.15)',
  },
  winnerPill: {
    ...rowStyle,
    height: 30,
    gap: 6,
    paddingHorizontal: 14,
    borderRadius: 15,
    boxShadow: '0 4px 12px rgba(245, 197, 66, 0.5)',
    ...bg(GOLD_GRAD),
  },
});
