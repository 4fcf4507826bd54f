/*
 * Draws three looping picture stories for a guide: a secret card that turns over, a night in which
 * doctor, seer and vampire act in turn, and a sunrise after which the players talk. The main beats
 * are percentages of one period per story, so separate elements stay in step without knowing of
 * each other. Coordinates are absolute in a drawing 358 wide, and later siblings paint over
 * earlier ones. Without animation, `still` supplies an element's fixed style, or drops the element
 * when it is false, which leaves one readable picture.
 */
import { StyleSheet, View } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { BatIcon } from '../../games/gece/RoleArt';
import { EyeIcon, MicIcon, MoonIcon, SunIcon } from '../../games/social/icons';
import { DecorativeText } from '../../ui/FixedSizeText';
import { keyframes, keyframesFromRows, kfFloat, kfSpin } from '../frame/keyframes';
import { A } from '../frame/Layer';
import { SAMPLE_PLAYER_NAMES } from '../kit/Face';
import { at, bg, center, circle, fill, getHeavyTextStyle, rowStyle, tiltStyle } from '../kit/sceneStyles';
import {
  Craters,
  KICKER_TEXT_STYLE,
  MOON_GRAD,
  NameTag,
  PALE_PINK,
  PINK,
  Rays,
  RoleChip,
  RoleDot,
  Seat,
  SecretCard,
  TAG_TEXT_STYLE,
  TALK_COLOR,
  TalkRing,
  TopTag,
  Village,
} from './parts';

/**
 * Period of scenes 1 and 2 in milliseconds, so 1% of a keyframe is 32 ms. Parts that must meet on
 * a beat need this same duration. The second side card's delay of -1600 is half of it and has to
 * change with it, or the two cards stop bobbing in opposite phase.
 */
const LOOP = 3200;

/** A light that fades out towards its edge. */
const glow = (rgb: string, strength: number) =>
  bg(`radial-gradient(closest-side, rgba(${rgb}, ${strength}) 0%, rgba(${rgb}, 0) 100%)`);

/**
 * The ring swells from 0.6 to 1.7 and has faded by 30%; on a 3200 ms loop it is brightest at 160
 * ms and gone at 960 ms. It then rests invisible, which hides the jump back to the small scale at
 * the restart. In scene 1 it is brightest before the card starts to turn at 16%.
 */
export const kfTapSeat = keyframes({
  '0%': { opacity: 0, transform: [{ scale: 0.6 }] },
  '5%': { opacity: 0.95, transform: [{ scale: 0.7 }] },
  '30%, 100%': { opacity: 0, transform: [{ scale: 1.7 }] },
});

// ---- 1: a secret role

const faceAt = (opacity: number, degrees: number) => ({
  opacity,
  transform: [{ perspective: 800 }, { rotateY: `${degrees}deg` }],
});
/**
 * The back is edge-on at 26% and hidden at 26.5%, just as the face appears, so the swap happens
 * while both are too thin to notice. The jump from 90 to -90 degrees between 86.5% and 86.6% must
 * stay at opacity 0; it lets the back return from the other side and continue the turn in the same
 * direction.
 */
const kfCardBack = keyframes({
  '0%, 16%': faceAt(1, 0),
  '26%': faceAt(1, 90),
  '26.5%, 86.5%': faceAt(0, 90),
  '86.6%': faceAt(0, -90),
  '87%': faceAt(1, -90),
  '96%, 100%': faceAt(1, 0),
});
/**
 * Starts at -88 degrees and rises through 0 to 88, so that back and face read as one turning card.
 * Each handover lasts 0.5% of the loop, 16 ms, and its percentages must match those of
 * `kfCardBack`. The face lies flat from 36% to 78%, which leaves 1344 ms for reading.
 */
const kfCardFace = keyframes({
  '0%, 26%': faceAt(0, -88),
  '26.5%': faceAt(1, -88),
  '36%, 78%': faceAt(1, 0),
  '86.5%': faceAt(1, 88),
  '87%, 100%': faceAt(0, 88),
});
/**
 * Starts only after the face has appeared and is full at 40%, when the card already lies flat. It
 * dims from 76%, just before the card turns away at 78%.
 */
const kfHalo = keyframes({ '0%, 28%, 90%, 100%': { opacity: 0 }, '40%, 76%': { opacity: 1 } });

/**
 * Spread into both side cards. The 72 by 104 size repeats the box of their floating wrappers, so
 * the two have to change together.
 */
const SIDE = { w: 72, h: 104, icon: 26, label: 'GİZLİ', font: 8 };
const MY_CARD = 'linear-gradient(165deg, #12463D 0%, #0B2733 62%, #0A1A2A 100%)';

/**
 * Halo, card and tap ring share the centre 179, 126: 99 + 160 / 2, 127 + 104 / 2 and 157 + 44 / 2
 * each give 179, half of the width. Back and face are two layers in the same box because their
 * opacities switch separately. The inner frame is 89 by 133 since the card's border of 1.5 leaves
 * 101 by 145, less 6 on each side. Without animation the back and the tap ring drop out, and the
 * open role remains.
 */
export const Scene1 = () => (
  <>
    <A kf={kfFloat(7)} dur={LOOP} style={at(40, 86, 72, 104)}>
      <View style={[styles.sideCard, tiltStyle(-14)]}>
        <SecretCard {...SIDE} />
      </View>
    </A>
    <A kf={kfFloat(7)} dur={LOOP} delay={-1600} style={at(246, 86, 72, 104)}>
      <View style={[styles.sideCard, tiltStyle(14)]}>
        <SecretCard {...SIDE} />
      </View>
    </A>
    <A kf={kfHalo} dur={LOOP} still={{ opacity: 1 }} style={[at(99, 46, 160, 160), glow('52, 211, 153', 0.45)]} />
    <A kf={kfCardBack} dur={LOOP} still={false} style={[at(127, 52, 104, 148), styles.bigCard]}>
      <SecretCard w={104} h={148} icon={38} label="GİZLİ ROL" font={10} />
    </A>
    <A kf={kfCardFace} dur={LOOP} still={{ opacity: 1 }} style={[at(127, 52, 104, 148), styles.myCard, bg(MY_CARD)]}>
      <View style={[at(6, 6, 89, 133), styles.myFrame]} />
      <View style={styles.myRole}>
        <DecorativeText style={getHeavyTextStyle(8.5, 11, '#A7F3D0', 1.4)}>ROLÜN</DecorativeText>
        <EyeIcon off size={11} color="#A7F3D0" strokeWidth={2.4} />
      </View>
      <RoleDot role="doctor" size={44} sign={23} style={styles.myDot} />
      <DecorativeText style={[getHeavyTextStyle(17, 21, '#FFFFFF'), styles.myName]}>Doktor</DecorativeText>
      <DecorativeText style={[getHeavyTextStyle(9, 12, '#A7F3D0'), styles.lighter]}>Bu gece birini koru</DecorativeText>
    </A>
    <A kf={kfTapSeat} dur={LOOP} ease="ease-out" still={false} style={[at(157, 104), circle(44), styles.tap]} />
    <View style={[at(0, 216, 358), center]}>
      <View style={styles.hint}>
        <EyeIcon off size={14} color={PINK} strokeWidth={2.4} />
        <DecorativeText style={getHeavyTextStyle(11.5, 14, PALE_PINK)}>Rolünü kimseye söyleme</DecorativeText>
      </View>
    </View>
    <View style={[at(18, 258, 322, 54), styles.chips]}>
      <RoleChip role="vampire" label="Vampir" />
      <RoleChip role="villager" label="Köylü" />
      <RoleChip role="doctor" label="Doktor" on />
      <RoleChip role="seer" label="Gözcü" />
    </View>
  </>
);

// ---- 2: the night

const kfMoonGlow = keyframesFromRows({ '0%, 100%': [0.7], '50%': [1, 0, 0, 0, 1.07] });
/**
 * The windows dim between 18% and 28% and light up again between 86% and 96%, so they are dark
 * while the roles act. They keep an opacity of 0.1 rather than vanish.
 */
const kfWindow = keyframes({ '0%, 18%, 96%, 100%': { opacity: 1 }, '28%, 86%': { opacity: 0.1 } });
/**
 * Builds a pop-in that holds and then fades: invisible at scale 0.6 until `from`, full from
 * `shown` to `until`, then shrinking to 0.8 as it fades out by `gone`. The four percentages must
 * rise in this order. With 14, 24, 84 and 94 on the 3200 ms loop, it comes in from 448 to 768 ms
 * and leaves from 2688 to 3008 ms.
 */
const appears = (from: number, shown: number, until: number, gone: number) =>
  keyframesFromRows({
    [`0%, ${from}%`]: [0, 0, 0, 0, 0.6],
    [`${shown}%, ${until}%`]: [1],
    [`${gone}%, 100%`]: [0, 0, 0, 0, 0.8],
  });
const kfDoctor = appears(14, 24, 84, 94);
/**
 * Begins ten points after the doctor is fully shown at 24%, so the roles are read one after the
 * other; the strike follows from 56%.
 */
const kfSeer = appears(34, 44, 86, 96);
/**
 * Peaks at 64%, when the bat is at the bottom of its dive, and then settles to 0.85, which is also
 * the glow's static opacity. The red glow and the vampire's tag both use it and so pop up
 * together.
 */
const kfStrike = keyframesFromRows({
  '0%, 56%': [0, 0, 0, 0, 0.6],
  '64%': [1, 0, 0, 0, 1.1],
  '86%': [0.85],
  '96%, 100%': [0],
});
/**
 * Rows start with opacity, x and y, and the fifth value is the scale. The bat is 44 wide, so x -50
 * puts it beyond the left edge at first. The static picture repeats the 30% point, 60 and 34, and
 * should follow if that row moves.
 */
const kfBat = keyframesFromRows({
  '0%': [0, -50, 60, 0, 0.9],
  '8%': [1, -21, 53, 0, 0.93],
  '30%': [1, 60, 34],
  '52%': [1, 128, 120, 0, 0.95],
  '64%': [1, 156, 190, 0, 0.7],
  '72%, 100%': [0, 158, 200, 0, 0.3],
});
/**
 * Runs on an element nested in the flying one, because a single transform cannot follow two sets
 * of keyframes with different periods. At 320 ms the wings beat ten times per flight.
 */
const kfFlap = keyframes({ '0%, 100%': { transform: [{ scaleY: 1 }] }, '50%': { transform: [{ scaleY: 0.35 }] } });
/**
 * Opacity is 0 at both ends, which hides the leap from 10, -34 back to the start. The second "z"
 * is shifted by 1200 ms, half of the 2400 ms period, so the two letters alternate.
 */
const kfSnore = keyframesFromRows({
  '0%': [0, 0, 0, 0, 0.6],
  '20%': [0.9, 2, -7, 0, 0.7],
  '100%': [0, 10, -34, 0, 1.1],
});

/**
 * Position and size inside the village box, then a head start in milliseconds that becomes a
 * negative delay. A window with 0 starts to dim at 576 ms, one with 500 already at 76 ms, so they
 * go out one by one. The x value doubles as the React key and must stay unique.
 */
const WINDOWS = [
  [44, 82, 10, 10, 0],
  [106, 56, 8, 9, 250],
  [160, 80, 9, 10, 400],
  [183, 80, 9, 10, 100],
  [240, 92, 8, 8, 500],
  [290, 80, 9, 10, 300],
  [309, 80, 9, 10, 150],
];

/**
 * The keys define which roles `NightTag` accepts. `NIGHT_TEXTS` is indexed by the same role and
 * needs the same keys.
 */
const NIGHT_TAGS = {
  doctor: { backgroundColor: 'rgba(4, 120, 87, 0.4)', borderColor: 'rgba(52, 211, 153, 0.7)' },
  seer: { backgroundColor: 'rgba(3, 105, 161, 0.4)', borderColor: 'rgba(125, 211, 252, 0.7)' },
  vampire: { backgroundColor: 'rgba(159, 18, 57, 0.55)', borderColor: 'rgba(253, 164, 175, 0.7)' },
};
const NIGHT_TEXTS = { doctor: '#D1FAE5', seer: '#E0F2FE', vampire: PALE_PINK };

const NightTag = ({ role, text }: { role: keyof typeof NIGHT_TAGS; text: string }) => (
  <View style={[styles.nightTag, NIGHT_TAGS[role]]}>
    <DecorativeText numberOfLines={1} style={getHeavyTextStyle(10, 12, NIGHT_TEXTS[role])}>
      {text}
    </DecorativeText>
  </View>
);

/**
 * What belongs to one role shares a centre line: the doctor's group and shield at x 50 (0 + 100 /
 * 2 and 12 + 76 / 2), the red glow and the vampire's tag at x 176. The windows come after the
 * village so that they paint on top of it.
 */
export const Scene2 = () => (
  <>
    <TopTag>
      <MoonIcon size={12} />
      <DecorativeText style={KICKER_TEXT_STYLE}>GECE</DecorativeText>
      <DecorativeText style={TAG_TEXT_STYLE}>· Köy uyuyor</DecorativeText>
    </TopTag>
    <A kf={kfMoonGlow} dur={LOOP} still={{ opacity: 1 }} style={[at(190, 0, 150, 150), glow('253, 164, 175', 0.38)]} />
    <View style={[at(237, 47), circle(56), styles.moon, bg(MOON_GRAD)]}>
      <Craters />
    </View>
    <View style={at(0, 196, 358, 134)}>
      <Village />
      {WINDOWS.map(([x, y, w, h, begun]) => (
        <A
          key={x}
          kf={kfWindow}
          dur={LOOP}
          delay={-begun}
          still={{ opacity: 0.4 }}
          style={[at(x, y, w, h), styles.window]}
        />
      ))}
    </View>
    <A kf={kfDoctor} dur={LOOP} ease="ease-out" still={{ opacity: 1 }} style={[at(12, 228, 76, 94), styles.shield]} />
    <A kf={kfDoctor} dur={LOOP} ease="ease-out" still={{ opacity: 1 }} style={[at(0, 164, 100), styles.group]}>
      <NightTag role="doctor" text="Doktor korur" />
      <RoleDot role="doctor" size={30} sign={16} style={styles.greenDot} />
    </A>
    <A kf={kfSeer} dur={LOOP} ease="ease-out" still={{ opacity: 1 }} style={[at(254, 162, 100), styles.group]}>
      <NightTag role="seer" text="Gözcü bakar" />
      <RoleDot role="seer" size={30} sign={16} style={styles.blueDot} />
    </A>
    <A
      kf={kfStrike}
      dur={LOOP}
      ease="ease-out"
      still={{ opacity: 0.85 }}
      style={[at(136, 212, 80, 60), glow('225, 29, 72', 0.7)]}
    />
    <A kf={kfStrike} dur={LOOP} ease="ease-out" still={{ opacity: 1 }} style={[at(126, 150, 100), styles.group]}>
      <NightTag role="vampire" text="Vampir avlanır" />
    </A>
    <A kf={kfBat} dur={LOOP} still={{ transform: [{ translateX: 60 }, { translateY: 34 }] }} style={at(0, 0, 44, 22)}>
      <A kf={kfFlap} dur={320}>
        <BatIcon width={44} color="#FB7185" />
      </A>
    </A>
    <A kf={kfSnore} dur={2400} ease="ease-out" still={false} style={at(248, 250)}>
      <DecorativeText style={getHeavyTextStyle(12, 14, '#C7D2FE')}>z</DecorativeText>
    </A>
    <A kf={kfSnore} dur={2400} delay={-1200} ease="ease-out" still={false} style={at(254, 246)}>
      <DecorativeText style={getHeavyTextStyle(10, 12, '#C7D2FE')}>z</DecorativeText>
    </A>
  </>
);

// ---- 3: the day

const DAY_LOOP = 3600;
/**
 * Drives both the sky and the warm light on the floor, so they brighten as one, from 288 to 1440
 * ms of the 3600 ms loop.
 */
const kfDawn = keyframes({ '0%, 8%, 100%': { opacity: 0 }, '40%, 86%': { opacity: 1 } });
const kfMoonSets = keyframesFromRows({ '0%, 8%, 100%': [1], '36%, 90%': [0, 0, 40] });
/**
 * The sun starts 70 lower, with its box top at 134 instead of 64. The ground from y 160 is painted
 * later and covers its lower part, so it seems to rise from behind the village.
 */
const kfSunRises = keyframesFromRows({ '0%, 8%, 100%': [0, 0, 70], '40%, 86%': [1] });
/**
 * Mirror image of `kfDayTag`, with the same turning points at 22%, 32% and 92%. Both tags sit in
 * the same place, so a change to only one would show them together or leave a gap.
 */
const kfNightTag = keyframes({ '0%, 22%, 100%': { opacity: 1 }, '32%, 92%': { opacity: 0 } });
const kfDayTag = keyframes({ '0%, 22%, 100%': { opacity: 0 }, '32%, 92%': { opacity: 1 } });
const kfCover = keyframes({ '0%, 30%, 100%': { opacity: 0.55 }, '42%, 90%': { opacity: 0 } });
/**
 * The first ring holds from 42% to 64% and the second from 70% to 92%. Their fades overlap only
 * between 66% and 68%, so the talk passes from one player to the next.
 */
const kfTalks1 = keyframes({ '0%, 38%, 68%, 100%': { opacity: 0 }, '42%, 64%': { opacity: 1 } });
const kfTalks2 = keyframes({ '0%, 66%, 96%, 100%': { opacity: 0 }, '70%, 92%': { opacity: 1 } });

const DAWN =
  'radial-gradient(90% 85% at 50% 100%, rgba(253, 186, 116, 0.85) 0%, rgba(249, 115, 22, 0.45) 40%, rgba(249, 115, 22, 0) 75%), linear-gradient(180deg, rgba(244, 114, 182, 0) 0%, rgba(244, 114, 182, 0.22) 100%)';
const WARM =
  'radial-gradient(closest-side, rgba(249, 115, 22, 0.24) 0%, rgba(190, 18, 60, 0.08) 60%, rgba(190, 18, 60, 0) 100%)';
const SUN = 'radial-gradient(circle at 36% 30%, #FFF7D6 0%, #FDE68A 40%, #F59E0B 100%)';
/**
 * The path is as wide as the scene and 48 high. Placed at y 116 it reaches 164, 4 past the top of
 * the ground at 160, and both have the same colour there, so no seam shows.
 */
const ROOFS =
  'M0 48V20L18 8L36 20V26H52L66 12L80 26V18H96V10H108V18H116L134 4L152 18V26H176L190 14L204 26H214V16H226V26H236L256 2L276 26V22H296L310 10L324 22H334V14H344V22H358V48Z';

const [ONE, TWO, THREE, FOUR] = SAMPLE_PLAYER_NAMES;
/**
 * Seats are 66 apart and 50 wide: the row runs from 22 to 336 and leaves 22 free on either side.
 * The names serve as React keys and have to differ. The rings in `Scene3` use x 73 and 205, which
 * is 15 left of the second and third seat, so they must move along with those seats.
 */
const SEATS = [
  { name: ONE, x: 22, y: 197 },
  { name: TWO, x: 88, y: 179 },
  { name: 'Sen', x: 154, y: 171 },
  { name: THREE, x: 220, y: 179 },
  { name: FOUR, x: 286, y: 197 },
];

/**
 * The order of the layers matters. Roofs and ground come after the sun to hide its start, and the
 * shade comes after the seats but before microphones and names, which therefore stay bright. The
 * rays spin on an inner element with a linear period of 10 seconds, independent of the rise of the
 * outer one.
 */
export const Scene3 = () => (
  <>
    <A kf={kfDawn} dur={DAY_LOOP} still={{ opacity: 1 }} style={[at(0, 0, 358, 170), bg(DAWN)]} />
    <A kf={kfMoonSets} dur={DAY_LOOP} still={false} style={[at(276, 44), circle(40), styles.moon, bg(MOON_GRAD)]} />
    <A kf={kfSunRises} dur={DAY_LOOP} ease="ease-out" still={{ opacity: 1 }} style={at(141, 64, 76, 76)}>
      <A kf={kfSpin} dur={10000} ease="linear" style={[fill, styles.sunRays]}>
        <Rays size={76} color="rgba(253, 230, 138, 0.5)" />
      </A>
      <View style={[at(14, 14), circle(48), styles.sun, bg(SUN)]} />
    </A>
    <View style={[at(0, 160, 358, 170), bg('linear-gradient(180deg, #160B22 0%, #1E0F2C 40%, #2C0A1D 100%)')]} />
    <Svg width={358} height={48} style={at(0, 116)}>
      <Path d={ROOFS} fill="#160B22" />
    </Svg>
    <A kf={kfDawn} dur={DAY_LOOP} still={{ opacity: 1 }} style={[at(39, 190, 280, 96), bg(WARM)]} />
    <A kf={kfNightTag} dur={DAY_LOOP} ease="ease" still={false} style={fill}>
      <TopTag>
        <MoonIcon size={12} />
        <DecorativeText style={KICKER_TEXT_STYLE}>GECE</DecorativeText>
      </TopTag>
    </A>
    <A kf={kfDayTag} dur={DAY_LOOP} ease="ease" still={{ opacity: 1 }} style={fill}>
      <TopTag back="rgba(124, 45, 18, 0.5)" border="rgba(253, 186, 116, 0.55)">
        <SunIcon size={13} />
        <DecorativeText style={[KICKER_TEXT_STYLE, styles.orange]}>GÜNDÜZ</DecorativeText>
        <DecorativeText style={TAG_TEXT_STYLE}>· Tartışma</DecorativeText>
      </TopTag>
    </A>
    {SEATS.map(({ name, x, y }) => (
      <Seat key={name} name={name} x={x} y={y} gold={name === 'Sen'} />
    ))}
    {/* A single shade over all five seats, so it lifts from all of them together. */}
    <A kf={kfCover} dur={DAY_LOOP} still={false} style={fill}>
      {SEATS.map(({ name, x, y }) => (
        <View key={name} style={[at(x, y), circle(50), styles.cover]} />
      ))}
    </A>
    {SEATS.map(({ name, x, y }) => {
      // Only the fourth sample player is muted, so that both microphone states can be seen. The
      // wrapper fills the scene, which keeps the seat's coordinates valid: for x 286 the
      // microphone lands at 281.
      const muted = name === FOUR;
      return (
        <View key={name} style={fill}>
          <View style={[at(x - 5, y - 4), circle(18), center, styles.mic, muted && styles.muted]}>
            <MicIcon off={muted} size={11} color={muted ? PINK : '#F4F7FC'} strokeWidth={2.6} />
          </View>
          <NameTag name={name} x={x - 15} y={y + 54} gold={name === 'Sen'} />
        </View>
      );
    })}
    <TalkRing x={73} kf={kfTalks1} />
    <TalkRing x={205} kf={kfTalks2} />
    <View style={[at(0, 284, 358), center]}>
      <View style={styles.micPill}>
        <View
          style={[
            circle(26),
            center,
            styles.micDisc,
            bg('radial-gradient(circle at 38% 30%, #7EF5B4 0%, #3DDC84 50%, #1E9E5A 100%)'),
          ]}
        >
          <MicIcon size={14} color="#0B2A18" strokeWidth={2.4} />
        </View>
        <DecorativeText style={getHeavyTextStyle(11.5, 14, '#FFFFFF')}>Mikrofonun açık</DecorativeText>
        <DecorativeText style={[getHeavyTextStyle(11, 14, 'rgba(244, 247, 252, 0.7)'), styles.lighter]}>
          · şüpheni söyle
        </DecorativeText>
      </View>
    </View>
  </>
);

/**
 * Entries such as `lighter` and `orange` override part of a text style and work only when they
 * come later in the style array. The shield's upper radii of 38 are half of its width of 76, which
 * rounds its top into a full arch.
 */
const styles = StyleSheet.create({
  lighter: { fontWeight: '700' },
  orange: { color: '#FDBA74' },
  sideCard: { borderRadius: 12, boxShadow: '0 12px 20px rgba(0, 0, 0, 0.5)' },
  bigCard: { borderRadius: 16, boxShadow: '0 14px 24px rgba(0, 0, 0, 0.55)' },
  myCard: {
    alignItems: 'center',
    overflow: 'hidden',
    paddingTop: 10,
    borderRadius: 16,
    borderWidth: 1.5,
    borderColor: 'rgba(110, 231, 183, 0.65)',
    boxShadow: '0 0 22px rgba(52, 211, 153, 0.5), 0 14px 24px rgba(0, 0, 0, 0.55)',
  },
  myFrame: { borderRadius: 11, borderWidth: 1, borderColor: 'rgba(110, 231, 183, 0.25)' },
  myRole: { ...rowStyle, gap: 4 },
  myDot: { marginTop: 9, boxShadow: '0 0 0 5px rgba(52, 211, 153, 0.18)' },
  myName: { marginTop: 7, marginBottom: 2 },
  tap: { borderWidth: 2, borderColor: '#FFFFFF' },
  hint: {
    ...rowStyle,
    height: 28,
    gap: 6,
    paddingHorizontal: 12,
    borderRadius: 14,
    borderWidth: 1,
    borderColor: 'rgba(253, 164, 175, 0.3)',
    backgroundColor: 'rgba(8, 10, 24, 0.62)',
  },
  chips: { flexDirection: 'row', gap: 6 },
  moon: { boxShadow: '0 0 22px rgba(253, 164, 175, 0.6)' },
  window: { borderRadius: 1, backgroundColor: '#FDE68A' },
  shield: {
    borderTopLeftRadius: 38,
    borderTopRightRadius: 38,
    borderBottomLeftRadius: 6,
    borderBottomRightRadius: 6,
    borderWidth: 1.5,
    borderColor: '#34D399',
    backgroundColor: 'rgba(52, 211, 153, 0.12)',
    boxShadow: '0 0 16px rgba(52, 211, 153, 0.5), inset 0 0 14px rgba(52, 211, 153, 0.35)',
  },
  group: { alignItems: 'center', gap: 4 },
  nightTag: { height: 18, justifyContent: 'center', paddingHorizontal: 8, borderRadius: 9, borderWidth: 1 },
  greenDot: { boxShadow: '0 0 14px rgba(52, 211, 153, 0.8)' },
  blueDot: { boxShadow: '0 0 14px rgba(56, 189, 248, 0.8)' },
  sunRays: { overflow: 'hidden', borderRadius: 38, opacity: 0.8 },
  sun: { boxShadow: '0 0 22px rgba(251, 146, 60, 0.85)' },
  cover: { backgroundColor: '#05070F' },
  mic: { borderWidth: 1, borderColor: 'rgba(255, 255, 255, 0.4)', backgroundColor: '#121C33' },
  muted: { borderColor: '#FB7185', backgroundColor: '#4C0519' },
  micPill: {
    ...rowStyle,
    height: 34,
    gap: 7,
    paddingLeft: 4,
    paddingRight: 14,
    borderRadius: 17,
    borderWidth: 1,
    borderColor: 'rgba(61, 220, 132, 0.35)',
    backgroundColor: 'rgba(8, 10, 24, 0.62)',
  },
  micDisc: { boxShadow: `0 0 12px ${TALK_COLOR}` },
});
