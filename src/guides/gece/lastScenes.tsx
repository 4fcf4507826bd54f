/*
 * Draws the last three animated pictures of the guide: a vote filling up, a role being revealed,
 * and the two ways to win. Each scene has one loop length, and its layers stay in step because
 * their keyframes are percentages of that same loop. Numbers that seem to count are really several
 * texts stacked in one spot and faded in turn. The still props of these layers describe the
 * finished picture: false for passing layers, a style for those that belong to the end state.
 * Positions are fixed pixels on a stage 358 wide, so 179 is the middle.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { BatIcon } from '../../games/gece/RoleArt';
import { MoonIcon, SunIcon, TombIcon, VoteIcon } from '../../games/social/icons';
import { DecorativeText } from '../../ui/FixedSizeText';
import { LineIcon } from '../../ui/LineIcon';
import { type Keyframes, keyframes, keyframesFromRows, kfSpin } from '../frame/keyframes';
import { A } from '../frame/Layer';
import { Face, SAMPLE_PLAYER_NAMES } from '../kit/Face';
import { at, bg, center, circle, fill, getHeavyTextStyle, rowStyle } from '../kit/sceneStyles';
import {
  COUNT_TEXT_STYLE,
  GLASS_GRAD,
  KICKER_TEXT_STYLE,
  NameTag,
  PALE_PINK,
  PINK,
  RoleDot,
  Seat,
  Stripes,
  TAG_TEXT_STYLE,
  TopTag,
  Trophy,
  VoteBadge,
  VoteRow,
} from './parts';
import { kfTapSeat } from './scenes';

/** Players in the scenes. The village votes `SUSPECT` out. */
const [FIRST, SECOND, FOURTH, , , SUSPECT] = SAMPLE_PLAYER_NAMES;

// ---- 4: the vote

const VOTE_LOOP = 3000;
/**
 * This and the next three form a relay for the figures 0 to 3. At 22%, 47% and 72% one goes out as
 * the next comes in, each change taking 1% of the loop, or 30 ms, so two figures barely overlap.
 * Moving one change means editing both neighbours.
 */
const kfZero = keyframes({ '0%, 21%, 100%': { opacity: 1 }, '22%, 97%': { opacity: 0 } });
/**
 * Shown from 22% to 46%, which is 660 to 1380 ms of the 3000 ms loop. The seat badge and the tally
 * row both use it, so the two counts can't drift apart.
 */
const kfOne = keyframes({ '0%, 21%, 47%, 100%': { opacity: 0 }, '22%, 46%': { opacity: 1 } });
/**
 * Takes over at 47%, as the second ballot lands.
 */
const kfTwo = keyframes({ '0%, 46%, 72%, 100%': { opacity: 0 }, '47%, 71%': { opacity: 1 } });
/**
 * Stays until 97% and then fades while the 0 returns, so the loop starts again from an empty
 * count.
 */
const kfThree = keyframes({ '0%, 71%, 100%': { opacity: 0 }, '72%, 97%': { opacity: 1 } });
/**
 * Three votes fill the bar, so each adds a third. A step starts just as its figure changes and
 * takes 3% of the loop, for example 21% to 24%. The bar grows rightwards because the growing style
 * puts the transform origin at the left edge.
 */
const kfBar = keyframes({
  '0%, 21%, 100%': { transform: [{ scaleX: 0 }] },
  '24%, 46%': { transform: [{ scaleX: 0.333 }] },
  '49%, 71%': { transform: [{ scaleX: 0.667 }] },
  '74%, 97%': { transform: [{ scaleX: 1 }] },
});
/**
 * The badge has no size until the first vote, then overshoots to 1.25 and settles at 1. That is
 * why the badge has no figure 0, unlike the tally row.
 */
const kfBadge = keyframes({
  '0%, 21%, 100%': { transform: [{ scale: 0 }] },
  '25%': { transform: [{ scale: 1.25 }] },
  '29%, 97%': { transform: [{ scale: 1 }] },
});
/**
 * Lights the ring round the suspect and the suspect's row together, around the arrival of the
 * third vote at 72%.
 */
const kfChosen = keyframes({ '0%, 70%, 100%': { opacity: 0 }, '78%, 97%': { opacity: 1 } });
/**
 * Fades the waiting pill from 72% to 78%. The verdict pill lies in the same place and starts to
 * appear at 74%, so the two cross over briefly.
 */
const kfWaiting = keyframes({ '0%, 72%, 100%': { opacity: 1 }, '78%, 97%': { opacity: 0 } });
/**
 * In these rows the first number is the opacity and the next two are shifts in x and y, so the
 * pill rises 6 pixels as it appears. The shorter row [1] brings it to its resting place.
 */
const kfVerdict = keyframesFromRows({ '0%, 74%': [0, 0, 6], '80%, 97%': [1], '100%': [0] });
/**
 * A ballot flies from the bottom middle to the suspect's badge and lands at 22%, or 660 ms. It
 * starts centred on x 168 + 11 = 179 and moves 69 right to 248, just inside the badge that begins
 * at x 233. It has faded out by 26% and stays hidden for the rest of the loop.
 */
const kfBallot = keyframesFromRows({
  '0%': [0, 0, 0, 0, 0.6],
  '6%': [1, 0, -6],
  '22%': [1, 69, -238, 0, 0.7],
  '26%, 100%': [0, 69, -238, 0, 0.4],
});

/**
 * One figure of the stack in the tally row. With still set, the expression gives a style that
 * keeps the figure visible; otherwise it gives false. Set it on the last figure alone, or two
 * would lie on top of each other.
 */
const Count = ({ kf, text, color, still = false }: { kf: Keyframes; text: string; color: string; still?: boolean }) => (
  <A kf={kf} dur={VOTE_LOOP} ease="linear" still={still && { opacity: 1 }} style={[fill, styles.count]}>
    <DecorativeText style={getHeavyTextStyle(13, 16, color)}>{text}</DecorativeText>
  </A>
);

/**
 * The same relay in the small badge text. The figures are stacked and don't size their parent, so
 * they need the fixed 8 by 13 box of badgeCount around them.
 */
const BadgeCount = ({ kf, text, still = false }: { kf: Keyframes; text: string; still?: boolean }) => (
  <A kf={kf} dur={VOTE_LOOP} ease="linear" still={still && { opacity: 1 }} style={fill}>
    <DecorativeText style={COUNT_TEXT_STYLE}>{text}</DecorativeText>
  </A>
);

/**
 * A door frame open on the right with an arrow pointing left into it.
 */
const EXIT = 'M13 4H5V20H13M20 12H9M12.5 8L8.5 12L12.5 16';
const OTHER_BAR = { backgroundColor: 'rgba(253, 164, 175, 0.6)' };

/**
 * A row whose count doesn't move. The part must use the same scale as the suspect's bar, where
 * three votes are full width: 2 votes are 66.7% and 1 vote is 33.3%.
 */
const Tally = ({ name, value, part }: { name: string; value: string; part: `${number}%` }) => (
  <VoteRow
    name={name}
    value={<DecorativeText style={[getHeavyTextStyle(13, 16, '#FFFFFF'), styles.toRight]}>{value}</DecorativeText>}
  >
    <View style={[styles.bar, OTHER_BAR, { width: part }]} />
  </VoteRow>
);

/**
 * Seats stand 78 apart from x 38, which puts the suspect, third in the list, at 38 + 2 × 78 = 194.
 * The ring, tap circle, badge and spinning dashes are typed in for that spot: the dashes are
 * centred at 185 + 35 = 220, as is the seat at 194 + 26. Reordering the names means moving them
 * all. The ballots share one flight, shifted in time: starting 2250 ms into the loop, the second
 * lands at 3000 − 2250 + 660 = 1410 ms, or 47%, and the third at 2160 ms, or 72%, just when the
 * figures change.
 */
export const Scene4 = () => (
  <>
    <TopTag back="rgba(159, 18, 57, 0.4)" border="rgba(253, 164, 175, 0.5)">
      <VoteIcon size={12} color={PALE_PINK} strokeWidth={2.4} />
      <DecorativeText style={KICKER_TEXT_STYLE}>OYLAMA</DecorativeText>
      <DecorativeText style={[TAG_TEXT_STYLE, styles.heavy]}>· 00:28</DecorativeText>
    </TopTag>
    <A kf={kfSpin} dur={9000} ease="linear" style={at(185, 47, 70, 70)}>
      <Svg width={70} height={70} fill="none">
        <Path d="M35 2A33 33 0 1 1 34.9 2" stroke="#FB7185" strokeWidth={2} strokeDasharray="5 5" />
      </Svg>
    </A>
    {[FIRST, SECOND, SUSPECT, FOURTH].map((name, i) => (
      <View key={name} style={fill}>
        <Seat name={name} x={38 + 78 * i} y={56} size={52} />
        <NameTag name={name} x={24 + 78 * i} y={114} h={18} size={10.5} />
      </View>
    ))}
    <A
      kf={kfChosen}
      dur={VOTE_LOOP}
      ease="ease-out"
      still={{ opacity: 1 }}
      style={[at(194, 56), circle(52), styles.target]}
    />
    <VoteBadge x={77}>
      <DecorativeText style={COUNT_TEXT_STYLE}>2</DecorativeText>
    </VoteBadge>
    <VoteBadge x={155}>
      <DecorativeText style={COUNT_TEXT_STYLE}>1</DecorativeText>
    </VoteBadge>
    <VoteBadge x={233} kf={kfBadge}>
      <View style={styles.badgeCount}>
        <BadgeCount kf={kfOne} text="1" />
        <BadgeCount kf={kfTwo} text="2" />
        <BadgeCount kf={kfThree} text="3" still />
      </View>
    </VoteBadge>
    <A kf={kfTapSeat} dur={VOTE_LOOP} ease="ease-out" still={false} style={[at(198, 60), circle(44), styles.tap]} />
    <View style={[at(16, 146, 326), styles.tally]}>
      <View style={styles.tallyHead}>
        <DecorativeText style={getHeavyTextStyle(10, 13, PINK, 1.2)}>OYLAR</DecorativeText>
        <DecorativeText style={[getHeavyTextStyle(10, 13, 'rgba(244, 247, 252, 0.6)'), styles.lighter]}>
          En çok oy alan çıkar
        </DecorativeText>
      </View>
      <View>
        <A
          kf={kfChosen}
          dur={VOTE_LOOP}
          ease="ease"
          still={{ opacity: 1 }}
          style={[at(-6, -2, 314, 30), styles.rowLit]}
        />
        <VoteRow
          name={SUSPECT}
          value={
            <>
              <Count kf={kfZero} text="0" color="#FFFFFF" />
              <Count kf={kfOne} text="1" color="#FFFFFF" />
              <Count kf={kfTwo} text="2" color="#FFFFFF" />
              <Count kf={kfThree} text="3" color={PINK} still />
            </>
          }
        >
          <A
            kf={kfBar}
            dur={VOTE_LOOP}
            ease="ease-out"
            style={[styles.bar, styles.growing, bg('linear-gradient(90deg, #FDA4AF 0%, #E11D48 100%)')]}
          />
        </VoteRow>
      </View>
      <Tally name={FIRST} value="2" part="66.7%" />
      <Tally name={SECOND} value="1" part="33.3%" />
    </View>
    <A kf={kfWaiting} dur={VOTE_LOOP} ease="ease" still={false} style={[at(0, 288, 358, 28), center]}>
      <View style={[styles.pill, styles.waiting]}>
        <View style={rowStyle}>
          {[FIRST, 'Sen', SECOND].map((name, i) => (
            <Face key={name} name={name} size={18} style={[styles.voter, i > 0 && styles.overlap]} />
          ))}
        </View>
        <DecorativeText style={getHeavyTextStyle(11.5, 14, '#FFFFFF')}>Oylar geliyor</DecorativeText>
        <DecorativeText style={[getHeavyTextStyle(11, 14, PINK), styles.lighter]}>· 6/7 oy verdi</DecorativeText>
      </View>
    </A>
    <A kf={kfVerdict} dur={VOTE_LOOP} ease="ease" still={{ opacity: 1 }} style={[at(0, 288, 358, 28), center]}>
      <View style={[styles.pill, styles.verdict, bg('linear-gradient(180deg, #F43F5E 0%, #BE123C 60%, #9F1239 100%)')]}>
        <LineIcon d={EXIT} size={14} strokeWidth={2.4} />
        <DecorativeText style={getHeavyTextStyle(11.5, 14, '#FFFFFF')}>{`${SUSPECT} köyden çıkıyor`}</DecorativeText>
      </View>
    </A>
    {[0, -2250, -1500].map((delay) => (
      <A
        key={delay}
        kf={kfBallot}
        dur={VOTE_LOOP}
        delay={delay}
        still={false}
        style={[
          at(168, 288),
          circle(22),
          center,
          styles.ballot,
          bg('linear-gradient(180deg, #FB7185 0%, #E11D48 100%)'),
        ]}
      >
        <VoteIcon check={false} size={9} color="#FFFFFF" strokeWidth={3} />
      </A>
    ))}
  </>
);

// ---- 5: the role is shown, and the game goes on

const CYCLE_LOOP = 3400;
/**
 * Darkens the portrait before the role card turns, so the player is seen to be out first. It stops
 * at 0.55 to keep the face recognisable.
 */
const kfShade = keyframes({ '0%, 18%, 100%': { opacity: 0 }, '34%, 90%': { opacity: 0.55 } });
/**
 * The gravestone pops in while the shade is settling, with a brief overshoot at 38% before it
 * rests at 44%.
 */
const kfTomb = keyframesFromRows({
  '0%, 30%, 96%, 100%': [0, 0, 0, 0, 0],
  '38%': [1, 0, 0, 0, 1.25],
  '44%, 90%': [1],
});
/**
 * The count of remaining vampires drops between 52% and 56%, as the role card comes to lie flat at
 * 54%. Earlier, the number would give the answer away.
 */
const kfLeft2 = keyframes({ '0%, 52%, 100%': { opacity: 1 }, '56%, 94%': { opacity: 0 } });
/**
 * Mirror image of the line above; both need the same percentages or the counter would show two
 * figures or none.
 */
const kfLeft1 = keyframes({ '0%, 52%, 100%': { opacity: 0 }, '56%, 94%': { opacity: 1 } });

/**
 * One pose of a flipping card. perspective comes before the rotation because a transform list is
 * applied in order, and the depth has to be in place for the turn to look three-dimensional.
 */
const turned = (opacity: number, degrees: number) => ({
  opacity,
  transform: [{ perspective: 600 }, { rotateX: `${degrees}deg` }],
});
/**
 * The back lies flat until 40%, is edge-on at 47% and is hidden by 47.5%. While invisible it jumps
 * from 90 to −90 degrees between 94.5% and 94.6%, so that it comes back from the other side and
 * the card seems to keep turning one way instead of rewinding.
 */
const kfRoleBack = keyframes({
  '0%, 40%': turned(1, 0),
  '47%': turned(1, 90),
  '47.5%, 94.5%': turned(0, 90),
  '94.6%': turned(0, -90),
  '95%': turned(1, -90),
  '100%': turned(1, 0),
});
/**
 * The front waits unseen at −88 degrees and is switched on as the back goes off, when both are
 * almost edge-on. That swap takes 0.5% of 3400 ms, or 17 ms, so it isn't noticed. It leaves at 88
 * degrees, and the jump back to −88 falls at the loop's seam, where its opacity is 0.
 */
const kfRoleFace = keyframes({
  '0%, 47%': turned(0, -88),
  '47.5%': turned(1, -88),
  '54%, 90%': turned(1, 0),
  '94.5%': turned(1, 88),
  '95%, 100%': turned(0, 88),
});
/**
 * The ring rests on each station for 22% of the loop and moves on in steps of 110, the distance
 * between stations. From 88% it slides back to the first one.
 */
const kfMarker = keyframesFromRows({ '0%, 22%, 100%': [1], '33%, 55%': [1, 110], '66%, 88%': [1, 220] });

/**
 * The order sets the position from left to right and must follow the course of a round, as the
 * ring visits them in turn. A fourth entry would also need a stop in kfMarker and a longer dashed
 * line, which now ends at 69 + 220 = 289.
 */
const STATIONS: { label: string; icon: ReactNode; back: string; border: string }[] = [
  { label: 'Gece', icon: <MoonIcon size={18} color="#C7D2FE" />, back: '#1E1B4B', border: '#A5B4FC' },
  { label: 'Gündüz', icon: <SunIcon size={19} />, back: '#4A1D0B', border: '#FDBA74' },
  { label: 'Oylama', icon: <VoteIcon size={18} color={PALE_PINK} strokeWidth={2.2} />, back: '#4C0519', border: PINK },
];

/**
 * Works like Count, but on this scene's loop. It relies on the 8 by 14 leftCount box, because the
 * two figures lie on top of each other and give the tag no width.
 */
const LeftCount = ({
  kf,
  text,
  color,
  still = false,
}: {
  kf: Keyframes;
  text: string;
  color: string;
  still?: boolean;
}) => (
  <A kf={kf} dur={CYCLE_LOOP} ease="linear" still={still && { opacity: 1 }} style={fill}>
    <DecorativeText style={getHeavyTextStyle(12, 14, color)}>{text}</DecorativeText>
  </A>
);

/**
 * The two sides of the role card must keep the same rectangle, or the flip would seem to jump. The
 * ring is placed before the stations, so it shows as a halo behind them; both are centred on x 69,
 * from 45 + 24 and 49 + 20. The shade covers the face exactly: 70 wide inside a frame of 76, hence
 * the offset of 3.
 */
export const Scene5 = () => (
  <>
    <TopTag back="rgba(159, 18, 57, 0.35)" border="rgba(253, 164, 175, 0.4)">
      <BatIcon width={16} color={PALE_PINK} />
      <DecorativeText style={[getHeavyTextStyle(10.5, 13, PALE_PINK), styles.lighter]}>Kalan vampir</DecorativeText>
      <View style={styles.leftCount}>
        <LeftCount kf={kfLeft2} text="2" color="#FFFFFF" />
        <LeftCount kf={kfLeft1} text="1" color={PINK} still />
      </View>
    </TopTag>
    <View style={[at(141, 46), circle(76), center, styles.portrait, bg(GLASS_GRAD)]}>
      <Face name={SUSPECT} size={70} />
      <A kf={kfShade} dur={CYCLE_LOOP} still={{ opacity: 0.55 }} style={[at(3, 3), circle(70), styles.shade]} />
    </View>
    <A
      kf={kfTomb}
      dur={CYCLE_LOOP}
      ease="ease-out"
      still={{ opacity: 1 }}
      style={[at(193, 96), circle(28), center, styles.tomb]}
    >
      <TombIcon size={15} color="#CBD5E1" />
    </A>
    <NameTag name={SUSPECT} x={139} y={128} h={18} size={11} />
    <A kf={kfRoleBack} dur={CYCLE_LOOP} still={false} style={[at(99, 158, 160, 52), styles.roleCard]}>
      <Stripes w={160} h={52} />
      <View>
        <MoonIcon size={16} />
      </View>
      <DecorativeText style={getHeavyTextStyle(11, 14, PALE_PINK, 0.8)}>ROLÜ AÇILIYOR</DecorativeText>
    </A>
    <A
      kf={kfRoleFace}
      dur={CYCLE_LOOP}
      still={{ opacity: 1 }}
      style={[
        at(99, 158, 160, 52),
        styles.roleCard,
        styles.roleFace,
        bg('linear-gradient(145deg, #F43F5E 0%, #BE123C 55%, #881337 100%)'),
      ]}
    >
      <View style={[circle(32), center, styles.roleSign]}>
        <BatIcon width={20} color="#FFF1F2" />
      </View>
      <View>
        <DecorativeText style={getHeavyTextStyle(9, 11, PALE_PINK, 1.2)}>ROLÜ</DecorativeText>
        <DecorativeText style={getHeavyTextStyle(17, 21, '#FFFFFF')}>Vampir’di!</DecorativeText>
      </View>
    </A>
    <Svg width={358} height={20} fill="none" style={at(0, 251)}>
      <Path d="M69 10H289" stroke={PINK} strokeOpacity={0.35} strokeWidth={2} strokeDasharray="5 5" />
      <Path
        d="M121 5L127 10L121 15M231 5L237 10L231 15"
        stroke={PINK}
        strokeWidth={2.4}
        strokeLinecap="round"
        strokeLinejoin="round"
      />
    </Svg>
    <A kf={kfMarker} dur={CYCLE_LOOP} still={false} style={[at(45, 237), circle(48), styles.marker]} />
    {STATIONS.map(({ label, icon, back, border }, i) => (
      <View key={label} style={fill}>
        <View
          style={[
            at(49 + 110 * i, 241),
            circle(40),
            center,
            styles.station,
            { backgroundColor: back, borderColor: border },
          ]}
        >
          {icon}
        </View>
        <View style={[at(29 + 110 * i, 286, 80), center]}>
          <DecorativeText style={getHeavyTextStyle(11, 14, '#F4F7FC')}>{label}</DecorativeText>
        </View>
      </View>
    ))}
    <View style={[at(0, 306, 358), center]}>
      <DecorativeText style={[getHeavyTextStyle(11, 14, 'rgba(244, 247, 252, 0.66)'), styles.lighter]}>
        Bir taraf kazanana kadar sürer
      </DecorativeText>
    </View>
  </>
);

// ---- 6: who wins

const WIN_LOOP = 3400;
/**
 * Builds the pair of animations that strike out one vampire at s percent. With s = 12 the disc
 * dims from 12% to 18%, while the cross shrinks into place from 10% to 16%, so it leads slightly.
 * s has to lie between 2 and 84, or the computed percentages fall below 0 or run past the fixed
 * 90%.
 */
const struck = (s: number) => ({
  disc: keyframes({ [`0%, ${s}%, 100%`]: { opacity: 1 }, [`${s + 6}%, 90%`]: { opacity: 0.35 } }),
  cross: keyframesFromRows({
    [`0%, ${s - 2}%`]: [0, 0, 0, 0, 2],
    [`${s + 4}%, 90%`]: [1],
    '98%, 100%': [0],
  }),
});
/**
 * A cup that rises and swells slightly past full size before resting. With s = 38 it appears from
 * 38%, peaks at 46% and rests from 52% to 90%. s + 14 must not pass 90, so s may be at most 76.
 */
const trophyAt = (s: number) =>
  keyframesFromRows({
    [`0%, ${s}%`]: [0, 0, 10, 0, 0.5],
    [`${s + 8}%`]: [1, 0, 0, 0, 1.12],
    [`${s + 14}%, 90%`]: [1],
    '98%, 100%': [0],
  });
/**
 * Made once when the module loads, so a render doesn't build new keyframes. The second strike
 * starts 14% after the first, about 476 ms, so they read as two events. x is both position and
 * React key.
 */
const STRUCK = [
  { x: 32, ...struck(12) },
  { x: 86, ...struck(26) },
];
/**
 * Starts at 38%, once the second vampire is fully struck out at 32%.
 */
const kfVillageCup = trophyAt(38);
/**
 * Starts at 48%, after the comparison sign has settled at 44%, so each panel shows its reason
 * before its cup.
 */
const kfVampireCup = trophyAt(48);
/**
 * The counter goes from 2 straight to 0 during the second strike, from 28% to 32%; no 1 is shown
 * after the first.
 */
const kfTwoLeft = keyframes({ '0%, 28%, 100%': { opacity: 1 }, '32%, 94%': { opacity: 0 } });
/**
 * Counterpart of the line above, with the same percentages, so one figure replaces the other.
 */
const kfNoneLeft = keyframes({ '0%, 28%, 100%': { opacity: 0 }, '32%, 94%': { opacity: 1 } });
/**
 * The sign stays dim while the condition isn't met. It lights up after 30%, once the third
 * villager has gone at 26%.
 */
const kfEquals = keyframesFromRows({
  '0%, 30%, 100%': [0.35],
  '38%': [1, 0, 0, 0, 1.25],
  '44%, 90%': [1],
});
/**
 * Takes the third villager away between 16% and 26%, sinking 10 pixels. Before that 2 vampires
 * face 3 villagers and the rule doesn't hold; afterwards it is 2 against 2, which is enough
 * because equal numbers count as a vampire win.
 */
const kfThird = keyframesFromRows({ '0%, 16%, 100%': [1], '26%, 90%': [0, 0, 10] });

/**
 * Also written out as rgba(252, 211, 77, ...) in the village panel's gradient, glow and borders,
 * so a change here has to be repeated there.
 */
const GOLD = '#FCD34D';

interface PanelProps {
  x: number;
  title: string;
  color: string;
  caption: string;
  /**
   * Applied after the base panel style, so these entries win; used for the border colour and
   * background of each side.
   */
  look: object[];
  children: ReactNode;
}

/**
 * The panel is 159 wide with a border of 1, which leaves 157 inside. Children are placed from the
 * inner corner, so rows meant to be centred use 157, and the caption has 10 on either side of its
 * 137. Overflow is hidden, so anything reaching past the rounded edge is cut off.
 */
const Panel = ({ x, title, color, caption, look, children }: PanelProps) => (
  <View style={[at(x, 46, 159, 272), styles.panel, look]}>
    <View style={[at(0, 14, 157), center]}>
      <DecorativeText style={getHeavyTextStyle(11, 14, color, 1)}>{title}</DecorativeText>
    </View>
    {children}
    <View style={[at(10, 224, 137), center]}>
      <DecorativeText style={[getHeavyTextStyle(12, 16, '#F4F7FC'), styles.lighter, styles.middle]}>
        {caption}
      </DecorativeText>
    </View>
  </View>
);

/**
 * The panels span 12 to 171 and 187 to 346, leaving 12 at both sides of the 358 stage and 16
 * between. The round "YA DA" sign is centred in that gap at 164 + 15 = 179, and halfway down the
 * panels at 167 + 15 = 182. It comes last so that it lies over both edges.
 */
export const Scene6 = () => (
  <>
    <Panel
      x={12}
      title="KÖY KAZANIR"
      color={GOLD}
      caption="Bütün vampirler bulununca"
      look={[
        styles.goldPanel,
        bg('linear-gradient(180deg, rgba(252, 211, 77, 0.2) 0%, rgba(252, 211, 77, 0.04) 100%)'),
      ]}
    >
      {STRUCK.map(({ x, disc, cross }) => (
        <View key={x} style={at(x, 38, 40, 40)}>
          <A kf={disc} dur={WIN_LOOP} ease="ease" still={{ opacity: 0.35 }}>
            <RoleDot role="vampire" size={40} sign={24} style={styles.vampire} />
          </A>
          <A kf={cross} dur={WIN_LOOP} ease="ease-out" still={{ opacity: 1 }} style={at(-2, -2, 44, 44)}>
            <Svg width={44} height={44}>
              <Path d="M9 9L35 35M35 9L9 35" stroke={GOLD} strokeWidth={2.6} strokeLinecap="round" />
            </Svg>
          </A>
        </View>
      ))}
      <View style={[at(0, 88, 157), center]}>
        <View style={styles.remaining}>
          <DecorativeText style={[getHeavyTextStyle(10, 12, '#F4F7FC'), styles.lighter]}>Vampir</DecorativeText>
          <View style={styles.remainingCount}>
            <A kf={kfTwoLeft} dur={WIN_LOOP} ease="linear" still={false} style={fill}>
              <DecorativeText style={getHeavyTextStyle(10, 12, '#FFFFFF')}>2</DecorativeText>
            </A>
            <A kf={kfNoneLeft} dur={WIN_LOOP} ease="linear" still={{ opacity: 1 }} style={fill}>
              <DecorativeText style={getHeavyTextStyle(10, 12, GOLD)}>0</DecorativeText>
            </A>
          </View>
        </View>
      </View>
      <Trophy kf={kfVillageCup} top={142} glow="rgba(252, 211, 77, 0.38)" />
    </Panel>
    <Panel
      x={187}
      title="VAMPİRLER KAZANIR"
      color={PINK}
      caption="Vampir olmayanlar kadar kalınca"
      look={[styles.redPanel, bg('linear-gradient(180deg, rgba(225, 29, 72, 0.26) 0%, rgba(225, 29, 72, 0.05) 100%)')]}
    >
      <Trophy kf={kfVampireCup} top={146} glow="rgba(253, 164, 175, 0.38)" />
      <RoleDot role="vampire" size={30} sign={18} style={[at(45, 36), styles.vampire]} />
      <RoleDot role="vampire" size={30} sign={18} style={[at(82, 36), styles.vampire]} />
      <A
        kf={kfEquals}
        dur={WIN_LOOP}
        ease="ease-out"
        still={{ opacity: 1 }}
        style={[at(67, 72), circle(24), center, styles.equals]}
      >
        <DecorativeText style={getHeavyTextStyle(15, 18, '#FFFFFF')}>=</DecorativeText>
      </A>
      <RoleDot role="villager" size={30} sign={16} style={[at(27, 102), styles.villager]} />
      <RoleDot role="villager" size={30} sign={16} style={[at(64, 102), styles.villager]} />
      <A kf={kfThird} dur={WIN_LOOP} still={false} style={at(101, 102, 30, 30)}>
        <RoleDot role="villager" size={30} sign={16} style={styles.villager} />
      </A>
    </Panel>
    <View style={[at(164, 167), circle(30), center, styles.or]}>
      <DecorativeText style={getHeavyTextStyle(7.5, 10, '#FFFFFF', 0.3)}>YA DA</DecorativeText>
    </View>
  </>
);

/**
 * lighter and heavy adjust the weight set by getHeavyTextStyle, which works because they stand
 * later in the style lists. The boxes 8 wide, badgeCount, leftCount and remainingCount, hold
 * stacked figures and fit a single digit.
 */
const styles = StyleSheet.create({
  lighter: { fontWeight: '700' },
  heavy: { fontWeight: '900' },
  middle: { textAlign: 'center' },
  toRight: { textAlign: 'right' },
  count: { alignItems: 'flex-end' },
  badgeCount: { width: 8, height: 13 },
  target: { borderWidth: 3, borderColor: 'rgba(225, 29, 72, 0.45)', boxShadow: '0 0 18px rgba(225, 29, 72, 0.9)' },
  tap: { borderWidth: 2, borderColor: '#FFFFFF' },
  tally: {
    gap: 7,
    paddingVertical: 10,
    paddingHorizontal: 12,
    borderRadius: 18,
    borderWidth: 1,
    borderColor: 'rgba(253, 164, 175, 0.22)',
    backgroundColor: 'rgba(18, 12, 30, 0.62)',
  },
  tallyHead: { ...rowStyle, justifyContent: 'space-between' },
  rowLit: {
    borderRadius: 10,
    backgroundColor: 'rgba(225, 29, 72, 0.2)',
    boxShadow: 'inset 0 0 0 1px rgba(251, 113, 133, 0.5)',
  },
  bar: { height: 8, borderRadius: 4 },
  growing: { width: '100%', transformOrigin: '0% 50%' },
  pill: { ...rowStyle, height: 28, gap: 7, paddingHorizontal: 12, borderRadius: 14 },
  waiting: {
    borderWidth: 1,
    borderColor: 'rgba(253, 164, 175, 0.25)',
    backgroundColor: 'rgba(8, 10, 24, 0.72)',
  },
  voter: { borderWidth: 1.5, borderColor: '#121C33' },
  overlap: { marginLeft: -7 },
  verdict: { boxShadow: '0 6px 14px rgba(190, 18, 60, 0.6), inset 0 1px 0 rgba(255, 255, 255, 0.35)' },
  ballot: { borderWidth: 1.5, borderColor: PALE_PINK, boxShadow: '0 0 12px rgba(225, 29, 72, 0.8)' },
  leftCount: { width: 8, height: 14 },
  portrait: { boxShadow: '0 0 0 3px rgba(225, 29, 72, 0.75), 0 0 22px rgba(225, 29, 72, 0.7)' },
  shade: { backgroundColor: '#0A1124' },
  tomb: { borderWidth: 2, borderColor: '#0A1124', backgroundColor: '#334155' },
  roleCard: {
    ...rowStyle,
    justifyContent: 'center',
    gap: 7,
    overflow: 'hidden',
    borderRadius: 14,
    borderWidth: 1.5,
    borderColor: PINK,
  },
  roleFace: { gap: 10, boxShadow: '0 0 22px rgba(225, 29, 72, 0.75)' },
  roleSign: { borderWidth: 1, borderColor: PALE_PINK, backgroundColor: 'rgba(255, 255, 255, 0.18)' },
  marker: {
    borderWidth: 2,
    borderColor: PINK,
    boxShadow: '0 0 14px rgba(225, 29, 72, 0.8), inset 0 0 10px rgba(225, 29, 72, 0.5)',
  },
  station: { borderWidth: 1.5 },
  panel: { overflow: 'hidden', borderRadius: 20, borderWidth: 1 },
  goldPanel: { borderColor: 'rgba(252, 211, 77, 0.38)' },
  redPanel: { borderColor: 'rgba(253, 164, 175, 0.4)' },
  vampire: { boxShadow: '0 4px 10px rgba(159, 18, 57, 0.6)' },
  villager: { boxShadow: '0 4px 10px rgba(180, 83, 9, 0.6)' },
  remaining: {
    ...rowStyle,
    height: 20,
    gap: 5,
    paddingHorizontal: 9,
    borderRadius: 10,
    borderWidth: 1,
    borderColor: 'rgba(252, 211, 77, 0.35)',
    backgroundColor: 'rgba(8, 10, 24, 0.55)',
  },
  remainingCount: { width: 8, height: 12 },
  equals: { borderWidth: 1, borderColor: 'rgba(255, 255, 255, 0.3)', backgroundColor: 'rgba(255, 255, 255, 0.14)' },
  or: {
    borderWidth: 1,
    borderColor: 'rgba(255, 255, 255, 0.25)',
    backgroundColor: '#1B1030',
    boxShadow: '0 4px 10px rgba(0, 0, 0, 0.5)',
  },
});
