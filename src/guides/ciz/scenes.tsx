/*
 * Shows three looping scenes of the guide: the round of drawing, guessing and winning, the choice
 * of one word out of three, and the drawing of that word. None of them holds state or handles
 * input: what looks like a tap, a choice or a pencil stroke is a set of separate animations whose
 * percentages have been matched by hand. The first scene is built on a 3600 ms round and the other
 * two on `LOOP_MS`. Moving one moment therefore means moving the matching stops in the
 * neighbouring tables as well.
 */
import { StyleSheet, View } from 'react-native';
import Svg, { Circle, Path } from 'react-native-svg';
import { EyeIcon, PeopleIcon } from '../../games/social/icons';
import { DecorativeText } from '../../ui/FixedSizeText';
import { LineIcon } from '../../ui/LineIcon';
import { keyframes, keyframesFromRows, kfFloat, kfSpin } from '../frame/keyframes';
import { A } from '../frame/Layer';
import { PatternedPaper } from '../kit/BrightSceneBackground';
import { Face } from '../kit/Face';
import { at, center, circle, fill, getHeavyTextStyle, rowStyle, tiltStyle } from '../kit/sceneStyles';
import { CheckIcon, CupIcon, DrawPath, flipKf, KeyboardIcon, kfPopAt, LOOP_MS, PenIcon } from '../kit/socialMotion';
import { CornerPill } from '../kit/socialParts';
import {
  BLUE,
  CatDots,
  CatDrawing,
  CORAL,
  DEEP_TEAL,
  GoldPill,
  GREEN,
  MINT,
  NAVY,
  PENCIL_TIP,
  Pencil,
  SLATE,
  Star,
  Station,
  TEAL,
  WordCard,
  YELLOW,
} from './parts';

// ---- 1: one draws, the others guess, the quick ones win

const ROUND_LOOP = 3600;
/**
 * Played in 1200 ms, so the pencil rocks exactly three times in a 3600 ms round and is back at
 * rest when the round restarts.
 */
const kfRock = keyframesFromRows({ '0%, 100%': [1], '50%': [1, 0, 0, -7] });
/**
 * Times the "+100" to the third station. The pill is hidden until 64% of the round (2304 ms),
 * overshoots at 70% (2520 ms), drifts upwards and has faded by 94%. The comet reaches "Kazan" in
 * between, at 2400 ms.
 */
const kfWon = keyframesFromRows({
  '0%, 64%': [0, 0, 8, 0, 0.8],
  '70%': [1, 0, -4, 0, 1.08],
  '84%': [1, 0, -14],
  '94%, 100%': [0, 0, -24],
});

/**
 * The ring is centred on 179, 178 with a radius of 120, and the three circles sit on it a third of
 * a turn apart: "Çiz" at 179, 58, "Tahmin et" at 283, 238 and "Kazan" at 75, 238. The comet starts
 * at the top and needs 1200 ms for each third. Delays of -2400 and -1200, taken as head starts,
 * bring the second and third stations to their brightest phase at 1200 and 2400 ms, as the comet
 * arrives. `Station` and `CatDots` have 3600 built in, so changing `ROUND_LOOP` alone would break
 * this.
 */
export const Scene1 = () => (
  <>
    <View style={at(51, 50, 256, 256)}>
      <Svg width={256} height={256}>
        <Circle cx={128} cy={128} r={104} fill="#FFFFFF" fillOpacity={0.45} />
        <Circle cx={128} cy={128} r={120} fill="none" stroke={TEAL} strokeOpacity={0.12} strokeWidth={12} />
      </Svg>
    </View>
    <A kf={kfSpin} dur={14000} ease="linear" style={at(51, 50, 256, 256)}>
      <Svg width={256} height={256}>
        <Circle
          cx={128}
          cy={128}
          r={120}
          fill="none"
          stroke={TEAL}
          strokeOpacity={0.6}
          strokeWidth={2}
          strokeDasharray={[4, 8]}
        />
      </Svg>
    </A>
    <A kf={kfSpin} dur={ROUND_LOOP} ease="linear" style={at(51, 50, 256, 256)}>
      <Svg width={256} height={256}>
        <Path
          d="M61.9 27.9A120 120 0 0 1 128 8"
          fill="none"
          stroke="#2DD4BF"
          strokeOpacity={0.85}
          strokeWidth={4}
          strokeLinecap="round"
        />
      </Svg>
      <View style={[at(121, 1), circle(14), styles.comet]} />
    </A>
    <A kf={kfFloat(5)} dur={ROUND_LOOP} style={at(104, 115, 150, 126)}>
      <View style={[fill, styles.paper, tiltStyle(-4)]}>
        <CatDrawing />
        <CatDots />
      </View>
    </A>
    <Station x={153} y={32} label="Çiz" icon={<PenIcon />} />
    <Station
      x={257}
      y={212}
      label="Tahmin et"
      icon={<KeyboardIcon size={24} color={DEEP_TEAL} strokeWidth={2.2} />}
      delay={-2400}
    />
    <Station x={49} y={212} label="Kazan" icon={<CupIcon />} delay={-1200} />
    <A kf={kfRock} dur={1200} style={[at(228 - PENCIL_TIP.x, 226 - PENCIL_TIP.y, 80, 60), styles.aboutPoint]}>
      <Pencil w={80} />
    </A>
    <A kf={kfWon} dur={ROUND_LOOP} ease="ease-out" still={false} style={at(52, 186)}>
      <GoldPill text="+100" />
    </A>
    <Star x={304} y={74} size={14} />
    <Star x={34} y={122} size={12} delay={-800} />
    <Star x={172} y={306} size={12} delay={-1600} />
  </>
);

// ---- 2: one of three words

const leftFlip = flipKf(6, 16, 90, 98);
/**
 * The cards start to turn 4% apart, at 6, 10 and 14%, from left to right. The last one is done at
 * 24%, just as the finger sets out, and all three share 90 and 98 so that they finish the loop
 * together.
 */
const middleFlip = flipKf(10, 20, 90, 98);
const rightFlip = flipKf(14, 24, 90, 98);
/**
 * Dims the two outer cards between 40 and 46%, the same span in which `kfLift` raises the middle
 * one, and restores them by 96%.
 */
const kfSide = keyframes({ '0%, 40%, 96%, 100%': { opacity: 1 }, '46%, 88%': { opacity: 0.45 } });
/**
 * Lifts the chosen card slightly too far at 46%, then lets it settle at 10 up and 1.07 times its
 * size. The `still` transform in `Scene2` repeats that settled pose and has to follow any change
 * to it.
 */
const kfLift = keyframesFromRows({
  '0%, 40%, 96%, 100%': [1],
  '46%': [1, 0, -14, 0, 1.1],
  '50%, 88%': [1, 0, -10, 0, 1.07],
});
/**
 * Lives inside the lifted card, so it needs no movement of its own, only a fade and a slight
 * growth as the second tap ends.
 */
const kfRing = keyframesFromRows({ '0%, 42%': [0, 0, 0, 0, 0.9], '48%, 88%': [1], '96%, 100%': [0] });
/**
 * The finger comes in from 16 right and 22 below, rests on the card from 30 to 42% while both taps
 * play, and fades by 48%.
 */
const kfFinger = keyframesFromRows({ '0%, 24%': [0, 16, 22], '30%, 42%': [0.95], '48%, 100%': [0] });
/**
 * Two ripples made with one view. Each grows from 0.6 to 1.6 while it brightens and fades, the
 * first from 26 to 35% and the second from 35.5 to 43%. Between 35 and 35.5% the scale drops back
 * to 0.6 at zero opacity, so the reset can't be seen. Without that extra stop the ring would
 * visibly shrink between the taps.
 */
const kfTwoTaps = keyframesFromRows({
  '0%, 26%': [0, 0, 0, 0, 0.6],
  '29%': [1, 0, 0, 0, 0.85],
  '35%': [0, 0, 0, 0, 1.6],
  '35.5%': [0, 0, 0, 0, 0.6],
  '37%': [1, 0, 0, 0, 0.85],
  '43%, 100%': [0, 0, 0, 0, 1.6],
});
/**
 * The waiting message is gone by 44%, before the letter slots pop in at 46%. Both occupy the same
 * strip of the panel, so these stops must not overlap.
 */
const kfWaits = keyframes({ '0%, 44%, 100%': { opacity: 0 }, '4%, 40%': { opacity: 1 } });
/**
 * Runs in 900 ms with delays of 0, -600 and -300. Taken as head starts, these put the brightest
 * moments at 450, 750 and 1050 ms, so the light travels from left to right.
 */
const kfBlink = keyframes({ '0%, 100%': { opacity: 0.2 }, '50%': { opacity: 1 } });

/**
 * The middle card comes after the outer ones so that it is painted over them: only one unit
 * separates the cards, and at 1.1 times its size it reaches about 4 further on each side. Ripple
 * and finger follow later still and share the centre 179, 118 with that card. The five slots and
 * the "(5 harf)" text are written out by hand and have to match the length of "Köprü".
 */
export const Scene2 = () => (
  <>
    <A kf={kfSide} dur={LOOP_MS} style={at(52, 72)}>
      <View style={tiltStyle(-10)}>
        <WordCard flip={leftFlip} word="Kedi" />
      </View>
    </A>
    <A kf={kfSide} dur={LOOP_MS} style={at(222, 72)}>
      <View style={tiltStyle(10)}>
        <WordCard flip={rightFlip} word="Şemsiye" />
      </View>
    </A>
    <A
      kf={kfLift}
      dur={LOOP_MS}
      ease="ease-out"
      still={{ transform: [{ translateY: -10 }, { scale: 1.07 }] }}
      style={at(137, 62, 84, 112)}
    >
      <A
        kf={kfRing}
        dur={LOOP_MS}
        ease="ease-out"
        still={{ opacity: 1 }}
        style={[at(-7, -7, 98, 126), styles.chosen]}
      />
      <WordCard flip={middleFlip} word="Köprü" />
      <A
        kf={kfPopAt(46)}
        dur={LOOP_MS}
        ease="ease-out"
        still={{ opacity: 1 }}
        style={[at(69, -11), circle(26), center, styles.check]}
      >
        <CheckIcon size={13} strokeWidth={3.4} />
      </A>
    </A>
    <A kf={kfTwoTaps} dur={LOOP_MS} ease="ease-out" still={false} style={[at(157, 96), circle(44), styles.tap]} />
    <A kf={kfFinger} dur={LOOP_MS} still={false} style={[at(170, 109), circle(18), styles.finger]} />
    <A kf={kfPopAt(46)} dur={LOOP_MS} ease="ease-out" still={{ opacity: 1 }} style={[styles.corner, styles.secretPill]}>
      <EyeIcon size={13} strokeWidth={2.4} />
      <DecorativeText style={getHeavyTextStyle(11, 14, '#FFFFFF')}>Yalnız sen görürsün</DecorativeText>
    </A>
    <View style={[at(47, 214, 264, 82), styles.others]}>
      <View style={styles.othersHead}>
        <PeopleIcon color={DEEP_TEAL} />
        <DecorativeText style={getHeavyTextStyle(9.5, 12, DEEP_TEAL, 0.8)}>DİĞERLERİ BÖYLE GÖRÜR</DecorativeText>
      </View>
      <A kf={kfWaits} dur={LOOP_MS} still={false} style={[at(0, 36, 262, 32), center, styles.waiting]}>
        <DecorativeText style={[getHeavyTextStyle(13, 16, SLATE), styles.lighter]}>Kelime seçiliyor</DecorativeText>
        {[0, -600, -300].map((delay) => (
          <A key={delay} kf={kfBlink} dur={900} delay={delay} style={[circle(5), styles.dot]} />
        ))}
      </A>
      <A
        kf={kfPopAt(46)}
        dur={LOOP_MS}
        ease="ease-out"
        still={{ opacity: 1 }}
        style={[at(0, 34, 262, 34), styles.slots]}
      >
        {[1, 2, 3, 4, 5].map((letter) => (
          <View key={letter} style={styles.slot} />
        ))}
        <DecorativeText style={[getHeavyTextStyle(11.5, 15, SLATE), styles.lighter]}>(5 harf)</DecorativeText>
      </A>
    </View>
  </>
);

// ---- 3: the word becomes a drawing

const STROKES = [
  { d: 'M20 122H294', stroke: NAVY, width: 5, len: 280, from: 2, to: 12 },
  { d: 'M48 150Q157 50 266 150', stroke: CORAL, width: 5, len: 290, from: 16, to: 36 },
  {
    d: 'M102 113V122M130 103V122M157 100V122M184 103V122M212 113V122',
    stroke: CORAL,
    width: 3.5,
    len: 75,
    from: 37,
    to: 44,
  },
  {
    d: 'M30 164Q42 156 54 164T78 164T102 164T126 164T150 164T174 164T198 164T222 164T246 164T270 164T294 164',
    stroke: BLUE,
    width: 4,
    len: 300,
    from: 46,
    to: 60,
  },
  { d: 'M236 43A15 15 0 0 1 236 73A15 15 0 0 1 236 43', stroke: YELLOW, width: 5, len: 100, from: 64, to: 76 },
];

/** Percentages of the loop, and the position of the pencil's tip at each. */
const PENCIL_PATH: [at: string, x: number, y: number, opacity?: number][] = [
  ['0%', 20, 122, 0],
  ['2%', 20, 122],
  ['12%', 294, 122],
  ['16%', 48, 150],
  ['18%', 70, 132],
  ['20%', 92, 118],
  ['22%', 113, 108],
  ['24%', 135, 102],
  ['26%', 157, 100],
  ['28%', 179, 102],
  ['30%', 201, 108],
  ['32%', 222, 118],
  ['34%', 244, 132],
  ['36%, 37%', 266, 150],
  ['44%, 46%', 30, 164],
  ['60%', 294, 164],
  ['64%', 236, 43],
  ['67%', 251, 58],
  ['70%', 236, 73],
  ['73%', 221, 58],
  ['76%', 236, 43],
  ['80%, 90%', 268, 78],
  ['97%, 100%', 268, 78, 0],
];
/**
 * Turns positions of the tip into shifts of the whole pencil by subtracting where the tip lies in
 * its drawing: 294, 122 at 12% becomes 280, 66. A row without a fourth value is fully visible. The
 * stops follow the `from` and `to` of `STROKES`, and the arch is sampled every 2% because movement
 * between stops is straight: at 22% the curve is 30% done, which gives 113, 108. If a stroke
 * changes its shape or timing, its rows in `PENCIL_PATH` must change too.
 */
const kfPencil = keyframesFromRows(
  Object.fromEntries(
    PENCIL_PATH.map(([key, x, y, opacity = 1]) => [key, [opacity, x - PENCIL_TIP.x, y - PENCIL_TIP.y]]),
  ),
);
/**
 * Moves the ring along the swatches, which are 26 apart (18 wide plus a gap of 8): navy at 0,
 * coral at 26, yellow at 52 and blue at 78. It reaches each colour just before its first stroke,
 * for example blue at 45% for the waves that start at 46%. The order is that of the strokes, so
 * blue comes before yellow.
 */
const kfColor = keyframesFromRows({
  '0%, 13%': [1],
  '15%, 43%': [1, 26],
  '45%, 61%': [1, 78],
  '63%, 100%': [1, 52],
});

/**
 * The circle is made of two half arcs, because an SVG arc that ends where it starts draws nothing.
 * The sun in `STROKES` is split for the same reason.
 */
const BAN = 'M12 3A9 9 0 1 0 12 21A9 9 0 1 0 12 3M5.8 5.8L18.2 18.2';
/**
 * Each path also serves as the React key of its icon, so no two entries may be the same.
 */
const TOOLS = [
  'M8 19L3.5 14.5L13.5 4.5L20 11L12 19ZM8.5 9.5L15 16M8 19H20',
  'M9 5L4 10L9 15M4 10H14.5A5 5 0 0 1 14.5 20H11',
  'M4 6.5H20M9 6.5V4H15V6.5M6.5 6.5L7.5 20H16.5L17.5 6.5M10.5 10.5V16M13.5 10.5V16',
];

/**
 * The pencil is placed outside the canvas view, which clips its content: at the right end of the
 * ground line it reaches beyond the canvas edge at 340. Its origin 22, 54 is the canvas position
 * 18, 48 plus the drawing's inset 4, 6, so `PENCIL_PATH` and `STROKES` share one coordinate
 * system. Its easing must stay linear, or the tip would speed up and slow down between stops. The
 * strokes get 90 and 97 as their last two numbers, the same span in which the pencil fades.
 */
export const Scene3 = () => (
  <>
    <CornerPill border={MINT} gap={5}>
      <DecorativeText style={[getHeavyTextStyle(10.5, 13, SLATE), styles.lighter]}>Kelimen:</DecorativeText>
      <DecorativeText style={getHeavyTextStyle(12, 15, DEEP_TEAL)}>Köprü</DecorativeText>
    </CornerPill>
    <View style={[at(18, 48, 322, 206), styles.canvas]}>
      <PatternedPaper width={322} height={206} step={16} color={NAVY} opacity={0.08} />
      <View style={at(4, 6, 314, 200)}>
        <Svg width={314} height={200}>
          {STROKES.map(({ from, to, ...stroke }) => (
            <DrawPath key={from} {...stroke} kf={[from, to, 90, 97]} dur={LOOP_MS} />
          ))}
        </Svg>
      </View>
      <View style={[styles.overCanvas, styles.drawer]}>
        <View>
          <Face name="Sen" size={20} />
          <View style={[at(12, 11), circle(11), center, styles.teal]}>
            <PenIcon size={6} color="#FFFFFF" strokeWidth={3.5} />
          </View>
        </View>
        <DecorativeText style={getHeavyTextStyle(11, 14, NAVY)}>Sen çiziyorsun</DecorativeText>
      </View>
      <View style={[styles.overCanvas, styles.time]}>
        <Svg width={18} height={18} fill="none" strokeWidth={3}>
          <Circle cx={9} cy={9} r={7.5} stroke="#E2E8F0" />
          <Path d="M9 1.5A7.5 7.5 0 1 1 1.64 10.4" stroke={TEAL} strokeLinecap="round" />
        </Svg>
        <DecorativeText style={getHeavyTextStyle(11, 14, NAVY)}>80 sn</DecorativeText>
      </View>
      <View style={[styles.overCanvas, styles.rule]}>
        <LineIcon d={BAN} size={12} color="#DC2626" strokeWidth={2.6} />
        <DecorativeText style={getHeavyTextStyle(10.5, 13, '#991B1B')}>Harf, rakam yok</DecorativeText>
      </View>
    </View>
    <A
      kf={kfPencil}
      dur={LOOP_MS}
      ease="linear"
      still={{ transform: [{ translateX: 268 - PENCIL_TIP.x }, { translateY: 78 - PENCIL_TIP.y }] }}
      style={at(22, 54, 80, 60)}
    >
      <Pencil w={80} />
    </A>
    <View style={[at(18, 266, 322, 46), styles.toolbar]}>
      {[NAVY, CORAL, YELLOW, BLUE, GREEN].map((color) => (
        <View key={color} style={[circle(18), { backgroundColor: color }]} />
      ))}
      <View style={[circle(18), styles.white]} />
      <View style={styles.divider} />
      {[4, 7, 10].map((size) => (
        <View key={size} style={[circle(size), { backgroundColor: size === 10 ? NAVY : SLATE }]} />
      ))}
      <View style={styles.divider} />
      {TOOLS.map((d) => (
        <LineIcon key={d} d={d} size={17} color={SLATE} />
      ))}
      <A kf={kfColor} dur={LOOP_MS} ease="ease-out" style={[at(8, 9), circle(26), styles.colorRing]} />
    </View>
  </>
);

/**
 * `aboutPoint` puts the pivot on the pencil's tip, so the tip stays put while the pencil rocks;
 * this too relies on the width of 80. The labels over the canvas list `overCanvas` first, since
 * `drawer` and `rule` override its left padding and background.
 */
const styles = StyleSheet.create({
  lighter: { fontWeight: '700' },
  corner: { position: 'absolute', top: 14, right: 14 },
  comet: { backgroundColor: '#FFFFFF', boxShadow: '0 0 12px 4px rgba(45, 212, 191, 0.8)' },
  paper: {
    borderRadius: 12,
    borderWidth: 1,
    borderColor: '#E7E1D3',
    backgroundColor: '#FFFDF7',
    boxShadow: '0 10px 22px rgba(19, 78, 74, 0.2)',
  },
  aboutPoint: { transformOrigin: [PENCIL_TIP.x, PENCIL_TIP.y, 0] },
  chosen: {
    borderRadius: 17,
    borderWidth: 2.5,
    borderColor: TEAL,
    boxShadow: '0 0 18px 3px rgba(45, 212, 191, 0.55)',
  },
  check: { borderWidth: 2, borderColor: '#FFFFFF', backgroundColor: GREEN },
  tap: { borderWidth: 2, borderColor: '#FFFFFF', boxShadow: '0 0 8px rgba(13, 148, 136, 0.6)' },
  finger: { borderWidth: 2, borderColor: TEAL, backgroundColor: '#FFFFFF' },
  secretPill: {
    ...rowStyle,
    height: 24,
    gap: 5,
    paddingHorizontal: 10,
    borderRadius: 12,
    backgroundColor: DEEP_TEAL,
  },
  others: {
    borderRadius: 18,
    borderWidth: 1,
    borderColor: MINT,
    backgroundColor: '#FFFFFF',
    boxShadow: '0 6px 16px rgba(27, 42, 74, 0.08)',
  },
  othersHead: { ...rowStyle, justifyContent: 'center', gap: 5, marginTop: 12 },
  waiting: { ...rowStyle, gap: 4 },
  dot: { backgroundColor: TEAL },
  slots: { ...rowStyle, justifyContent: 'center', gap: 6 },
  slot: {
    width: 24,
    height: 28,
    borderTopLeftRadius: 6,
    borderTopRightRadius: 6,
    borderBottomWidth: 3,
    borderBottomColor: '#14B8A6',
    backgroundColor: '#E6FAF6',
  },
  canvas: {
    overflow: 'hidden',
    borderRadius: 18,
    backgroundColor: '#FFFFFF',
    boxShadow: '0 0 0 2px rgba(153, 246, 228, 0.7), 0 8px 20px rgba(15, 118, 110, 0.14)',
  },
  overCanvas: {
    ...rowStyle,
    position: 'absolute',
    height: 24,
    gap: 5,
    paddingHorizontal: 8,
    borderRadius: 12,
    backgroundColor: 'rgba(255, 255, 255, 0.94)',
    boxShadow: '0 2px 8px rgba(27, 42, 74, 0.12)',
  },
  drawer: { top: 8, left: 8, paddingLeft: 2 },
  time: { top: 8, right: 8 },
  rule: { right: 8, bottom: 6, backgroundColor: '#FEF2F2' },
  teal: { backgroundColor: TEAL },
  toolbar: {
    ...rowStyle,
    gap: 8,
    paddingHorizontal: 11,
    borderRadius: 14,
    borderWidth: 1,
    borderColor: MINT,
    backgroundColor: '#FFFFFF',
  },
  white: { borderWidth: 1.5, borderColor: '#CBD5E1', backgroundColor: '#FFFFFF' },
  divider: { width: 1, height: 22, backgroundColor: '#E2E8F0' },
  colorRing: { borderWidth: 2.5, borderColor: TEAL, boxShadow: '0 0 0 2px rgba(45, 212, 191, 0.25)' },
});
