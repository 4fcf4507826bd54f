/*
 * Draws three animated scenes: playing a matching card, the cards that change the turn, and
 * choosing a colour. Each scene is a flat list of absolutely placed layers in which later siblings
 * cover earlier ones, so the order of the JSX matters. The layers don't signal each other. They
 * stay in step because their keyframes run over the same LOOP_MS, and a cause such as a landing
 * card is given a lower percentage than its effect. Moving one keyframe therefore means checking
 * the others of that scene.
 */
import { StyleSheet, View } from 'react-native';
import Svg, { Circle, Path } from 'react-native-svg';
import { RENK_ORDER, RENK_PALETTE } from '../../games/renk/palette';
import { COLOR_NAMES, type RenkColor } from '../../games/renk/rules/cards';
import { ColorShapeIcon } from '../../games/renk/signs';
import { DecorativeText } from '../../ui/FixedSizeText';
import { keyframes, kfHalo, kfTap } from '../frame/keyframes';
import { A } from '../frame/Layer';
import { Face } from '../kit/Face';
import { RenkBack, RenkCard } from '../kit/playingCards';
import { at, bg, center, circle, fill, getHeavyTextStyle, rowStyle, tiltStyle } from '../kit/sceneStyles';
import {
  Cross,
  DRAWS_FOUR_PLAYER_NAME,
  DRAWS_TWO_PLAYER_NAME,
  GreenGlow,
  LOOP_MS,
  MatchLabel,
  MiniBack,
  RED_BADGE_STYLE,
  Row,
  Seat,
  SKIPPED_PLAYER_NAME,
  Tag,
} from './parts';

const DEEP = '0 14px 22px rgba(0, 0, 0, 0.5)';

// ---- 1: the same colour or the same number

const kfTapRing = keyframes({
  '0%': { opacity: 0, transform: [{ scale: 0.6 }] },
  '4%': { opacity: 0.95, transform: [{ scale: 0.75 }] },
  '32%, 100%': { opacity: 0, transform: [{ scale: 1.7 }] },
});
/**
 * The card leaves the hand at 14% (420 ms), rests on the pile from 42% to 74% and fades out there
 * by 86%. The jump back to the hand happens between 86% and 87%, while opacity is 0, and the card
 * then fades in again to match the 0% frame. Its scale of 1.1 makes the 56-wide card 61.6 wide,
 * close to the 62 of the pile card it covers.
 */
const kfPlay = keyframes({
  '0%, 14%, 100%': { opacity: 1, transform: [{ translateY: 0 }, { rotate: '0deg' }, { scale: 1 }] },
  '42%, 74%': { opacity: 1, transform: [{ translateY: -144 }, { rotate: '8deg' }, { scale: 1.1 }] },
  '86%': { opacity: 0, transform: [{ translateY: -144 }, { rotate: '8deg' }, { scale: 1.1 }] },
  '87%': { opacity: 0, transform: [{ scale: 0.85 }] },
});
/**
 * Starts after 40% and is brightest at 46%, just after the card of kfPlay has landed at 42%.
 */
const kfPileRing = keyframes({
  '0%, 40%': { opacity: 0, transform: [{ scale: 0.6 }] },
  '46%': { opacity: 0.95, transform: [{ scale: 0.9 }] },
  '74%, 100%': { opacity: 0, transform: [{ scale: 1.35 }] },
});
/**
 * Waits until 52%, so the refusal is seen after the good card has been played. The swings shrink
 * from 6 to 4 and end at 0, which lets the loop restart without a jump.
 */
const kfShake = keyframes({
  '0%, 52%, 84%, 100%': { transform: [{ translateX: 0 }] },
  '58%': { transform: [{ translateX: -6 }] },
  '64%': { transform: [{ translateX: 6 }] },
  '70%': { transform: [{ translateX: -5 }] },
  '76%': { transform: [{ translateX: 4 }] },
});
/**
 * Pops up past full size, settles at 1 and is gone by 96%, before the loop starts again. It is
 * drawn inside the shaking layer, so it moves with its card.
 */
const kfCross = keyframes({
  '0%, 50%': { opacity: 0, transform: [{ scale: 0 }] },
  '58%': { opacity: 1, transform: [{ scale: 1.25 }] },
  '66%, 88%': { opacity: 1, transform: [{ scale: 1 }] },
  '96%, 100%': { opacity: 0, transform: [{ scale: 0.6 }] },
});

/**
 * With closest-side the glow fades to nothing at the edge of its box. In the 160-unit square at
 * (99, 22) it is a circle of radius 80 around (179, 102), behind the top card of the pile.
 */
const RED_GLOW = 'radial-gradient(closest-side, rgba(226, 70, 58, 0.55) 0%, rgba(226, 70, 58, 0) 100%)';

/**
 * The top card is R7, and the hand shows the three cases against it: B7 shares the number, R3
 * shares the colour and Y2 shares neither. The two edge boxes step 2.5 units right and 3 down to
 * give the draw pile its thickness, the deepest one first. R3 comes after the pile and the labels
 * because it travels over them, and the pile ring (119 + 60, 42 + 60) is centred where it lands.
 */
export const Scene1 = () => (
  <>
    <View style={[at(63, 78, 50, 72), styles.edge]} />
    <View style={[at(60.5, 75, 50, 72), styles.edge]} />
    <RenkBack w={50} style={at(58, 72)} />
    <Row top={158} left={43} width={80}>
      <Tag h={18} size={9.5} color="#F5C542" border="rgba(245, 197, 66, 0.6)">
        ÇEK
      </Tag>
    </Row>
    <View style={[at(99, 22, 160, 160), bg(RED_GLOW)]} />
    <RenkCard face="B2" w={62} dim style={[at(150, 60), tiltStyle(-16)]} />
    <RenkCard face="R7" w={62} shadow={DEEP} style={at(148, 58)} />
    <Row top={160} left={119} width={120}>
      <Tag h={24} size={10.5} border="rgba(248, 113, 113, 0.6)">
        <ColorShapeIcon shape={RENK_PALETTE.R.shape} size={12} fill="#F87171" />
        KIRMIZI
      </Tag>
    </Row>
    <View style={[at(68, 212, 56, 81), tiltStyle(-8)]}>
      <RenkCard face="B7" />
      <GreenGlow w={56} h={81} />
    </View>
    <View style={[at(234, 212, 56, 81), tiltStyle(8)]}>
      <A kf={kfShake} dur={LOOP_MS} style={fill}>
        <RenkCard face="Y2" dim />
        <A
          kf={kfCross}
          dur={LOOP_MS}
          ease="ease-out"
          still={false}
          style={[at(42, -9), circle(24), styles.badge, RED_BADGE_STYLE]}
        >
          <Cross size={11} />
        </A>
      </A>
    </View>
    <MatchLabel x={46} label="Aynı sayı" ok />
    <MatchLabel x={129} label="Aynı renk" ok />
    <MatchLabel x={212} label="Uymaz" ok={false} />
    <A
      kf={kfPlay}
      dur={LOOP_MS}
      ease="ease-out"
      still={{ transform: [{ translateY: -8 }] }}
      style={at(151, 206, 56, 81)}
    >
      <RenkCard face="R3" />
      <GreenGlow w={56} h={81} />
    </A>
    <A
      kf={kfPileRing}
      dur={LOOP_MS}
      ease="ease-out"
      still={false}
      style={[at(119, 42), circle(120), styles.pileRing]}
    />
    <A kf={kfTapRing} dur={LOOP_MS} ease="ease-out" still={false} style={[at(157, 224), circle(44), styles.tapRing]} />
  </>
);

// ---- 2: three cards that change the turn

const kfColumn = keyframes({ '0%, 40%, 100%': { opacity: 0 }, '6%, 30%': { opacity: 1 } });
/**
 * Peaks at 9%, while the column is lit, and is back at rest by 26%.
 */
const kfHop = keyframes({
  '0%, 26%, 100%': { transform: [{ translateY: 0 }, { scale: 1 }] },
  '9%': { transform: [{ translateY: -12 }, { scale: 1.1 }] },
});
/**
 * Darkens the skipped player only after the card has hopped, and clears again by 44%.
 */
const kfShade = keyframes({ '0%, 8%, 44%, 100%': { opacity: 0 }, '18%, 34%': { opacity: 0.55 } });
/**
 * Overshoots to 1.25 before settling at 1, so the sign seems to be stamped on. It runs with no
 * delay, like the first column that it belongs to.
 */
const kfNoEntry = keyframes({
  '0%, 8%': { opacity: 0, transform: [{ scale: 0 }] },
  '16%': { opacity: 1, transform: [{ scale: 1.25 }] },
  '22%, 32%': { opacity: 1, transform: [{ scale: 1 }] },
  '42%, 100%': { opacity: 0, transform: [{ scale: 0.6 }] },
});
/**
 * The arrows stay at -180 degrees to the end and then jump to 0. That jump can't be seen, because
 * TURNING looks the same after half a turn.
 */
const kfTurnBack = keyframes({
  '0%, 6%': { transform: [{ rotate: '0deg' }] },
  '32%, 100%': { transform: [{ rotate: '-180deg' }] },
});
/**
 * Shrinks from 0.9 to 0.55 on the way down, so the card seems to drop towards the seat. It arrives
 * at 22% and is gone by 26%.
 */
const kfFall = keyframes({
  '0%': { opacity: 0, transform: [{ translateY: -56 }, { rotate: '-10deg' }, { scale: 0.9 }] },
  '5%': { opacity: 1, transform: [{ translateY: -46 }, { rotate: '-7deg' }, { scale: 0.84 }] },
  '22%': { opacity: 1, transform: [{ translateY: 0 }, { rotate: '8deg' }, { scale: 0.55 }] },
  '26%, 100%': { opacity: 0, transform: [{ scale: 0.4 }] },
});
/**
 * Becomes fully visible at 22%, the moment the first card lands, and then floats up 26 units as it
 * fades.
 */
const kfPlusTwo = keyframes({
  '0%, 14%': { opacity: 0, transform: [{ translateY: 4 }] },
  '22%': { opacity: 1, transform: [{ translateY: 0 }] },
  '42%, 100%': { opacity: 0, transform: [{ translateY: -26 }] },
});

const LIT = 'linear-gradient(180deg, rgba(232, 121, 249, 0.3) 0%, rgba(232, 121, 249, 0) 100%)';

interface ColumnProps {
  x: number;
  /**
   * Zero or negative milliseconds; the layers that show this column's effect must use the same
   * value or they drift away from its highlight.
   */
  delay: number;
  face: 'skipB' | 'revY' | 'plus2R';
  title: string;
  sub: string;
}

/**
 * A negative delay starts the loop part of the way through. With 0, -2000 and -1000 from left to
 * right, the columns reach their 0% frame at 0, 1000 and 2000 ms, so the highlight moves across in
 * reading order. The card is 60 wide and starts 25 in, which centres it in the 110 units of the
 * column.
 */
const Column = ({ x, delay, face, title, sub }: ColumnProps) => (
  <>
    <View style={[at(x, 46, 110, 270), styles.column]} />
    <A kf={kfColumn} dur={LOOP_MS} delay={delay} still={false} style={[at(x, 46, 110, 270), styles.lit, bg(LIT)]} />
    <A kf={kfHop} dur={LOOP_MS} delay={delay} ease="ease-out" style={at(x + 25, 62, 60, 86)}>
      <RenkCard face={face} w={60} />
    </A>
    <View style={[at(x, 250, 110), styles.columnText]}>
      <DecorativeText style={getHeavyTextStyle(14, 18, '#FFFFFF')}>{title}</DecorativeText>
      <DecorativeText style={[getHeavyTextStyle(11, 14, '#F5D0FE'), styles.lighter]}>{sub}</DecorativeText>
    </View>
  </>
);

/**
 * Two arcs with arrow heads, each the other turned by 180 degrees about (33, 33): the start (12,
 * 33) becomes (54, 33) and the tip (46, 16.5) becomes (20, 49.5). Keep this symmetry and the
 * 66-unit box when editing, since the restart of kfTurnBack relies on both.
 */
const TURNING = 'M12 33A21 21 0 0 1 46 16.5M46 8V17H37M54 33A21 21 0 0 1 20 49.5M20 58V49H29';

const FallingCard = ({ x, y, delay }: { x: number; y: number; delay: number }) => (
  <A kf={kfFall} dur={LOOP_MS} delay={delay} ease="ease-in" still={false} style={at(x, y, 20, 28)}>
    <View style={[fill, styles.smallBack, bg('linear-gradient(160deg, #2A4170 0%, #121C33 100%)')]}>
      <View style={styles.smallFrame} />
    </View>
  </A>
);

/**
 * Seats and arrows sit on the middle of their columns, 55 units from the left edge: 8 + 55 equals
 * 37 + 26. The shade has the same box as the first seat and must follow it to cover it. The second
 * falling card has a delay of -820 instead of -1000, so it comes 180 ms after the first.
 */
export const Scene2 = () => (
  <>
    <Column x={8} delay={0} face="skipB" title="Atla" sub="Sırası geçer" />
    <Column x={124} delay={-2000} face="revY" title="Ters" sub="Yön değişir" />
    <Column x={240} delay={-1000} face="plus2R" title="+2" sub="2 kart çeker" />
    <Seat name={SKIPPED_PLAYER_NAME} x={37} y={178} size={52} />
    <A kf={kfShade} dur={LOOP_MS} still={false} style={[at(37, 178), circle(52), styles.shade]} />
    <A
      kf={kfNoEntry}
      dur={LOOP_MS}
      ease="ease-out"
      still={false}
      style={[at(69, 170), circle(28), styles.badge, RED_BADGE_STYLE]}
    >
      <Svg width={14} height={14} viewBox="0 0 24 24" fill="none" stroke="#FFFFFF" strokeWidth={3.6}>
        <Circle cx={12} cy={12} r={9.5} />
        <Path d="M5.5 5.5L18.5 18.5" />
      </Svg>
    </A>
    <View style={[at(146, 171), circle(66), styles.dashed]} />
    <A kf={kfTurnBack} dur={LOOP_MS} delay={-2000} style={at(146, 171, 66, 66)}>
      <Svg width={66} height={66} viewBox="0 0 66 66" fill="none">
        <Path d={TURNING} stroke="#F0ABFC" strokeWidth={4} strokeLinecap="round" strokeLinejoin="round" />
      </Svg>
    </A>
    <Seat name={DRAWS_TWO_PLAYER_NAME} x={269} y={178} size={52} />
    <FallingCard x={285} y={190} delay={-1000} />
    <FallingCard x={289} y={192} delay={-820} />
    <A kf={kfPlusTwo} dur={LOOP_MS} delay={-1000} ease="ease-out" still={{ opacity: 1 }} style={at(306, 164)}>
      <DecorativeText style={[getHeavyTextStyle(20, 24, '#FFB4A8'), styles.redText]}>+2</DecorativeText>
    </A>
  </>
);

// ---- 3: the player chooses the colour

const kfPick = keyframes({
  '0%, 38%, 52%, 100%': { transform: [{ scale: 1 }] },
  '44%': { transform: [{ scale: 0.92 }] },
});
/**
 * Appears from 46%, just after the button is pressed at 44%, and holds until 92%, like the two
 * results below.
 */
const kfPicked = keyframes({
  '0%, 46%': { opacity: 0, transform: [{ scale: 0.92 }] },
  '54%': { opacity: 1, transform: [{ scale: 1.04 }] },
  '62%, 92%': { opacity: 1, transform: [{ scale: 1 }] },
  '100%': { opacity: 0, transform: [{ scale: 1 }] },
});
/**
 * This caption and the first result share one box, so it has to be gone by 60%, just as kfResult
 * starts to show at 58%.
 */
const kfCaption = keyframes({ '0%, 54%': { opacity: 1 }, '60%, 100%': { opacity: 0 } });
const kfResult = keyframes({
  '0%, 58%': { opacity: 0, transform: [{ translateY: 6 }] },
  '66%, 92%': { opacity: 1, transform: [{ translateY: 0 }] },
  '100%': { opacity: 0, transform: [{ translateY: 0 }] },
});

/** A colour button like those at the table. */
const Choice = ({ color }: { color: RenkColor }) => {
  // The edge colour is drawn 3 units lower than the face and shows as a lip under it. That makes
  // the button 46 + 3 = 49 high, the height of its slot in Scene3.
  const { body, edge, shape } = RENK_PALETTE[color];
  return (
    <>
      <View style={[at(0, 3, 76, 46), styles.choice, { backgroundColor: edge }]} />
      <View style={[at(0, 0, 76, 46), rowStyle, styles.choice, bg(`linear-gradient(160deg, ${body.join(', ')})`)]}>
        <ColorShapeIcon shape={shape} size={12} fill="#FFFFFF" />
        <DecorativeText style={getHeavyTextStyle(12.5, 16, '#FFFFFF')}>{COLOR_NAMES[color]}</DecorativeText>
      </View>
    </>
  );
};

const PINK_HALO = 'radial-gradient(closest-side, rgba(232, 121, 249, 0.6) 0%, rgba(232, 121, 249, 0) 100%)';

/**
 * The colours fill a grid of two columns and two rows: index 0 goes to (99, 94), 1 to (183, 94), 2
 * to (99, 152) and 3 to (183, 152). A fifth would land on the second row again. The ring at (179,
 * 90) and the tap are fixed around slot 1, so 'B' has to be second in RENK_ORDER, and the result
 * text names that same colour. The small backs are 12 wide and overlap by 5, so the fan of four
 * takes 33 units.
 */
export const Scene3 = () => (
  <>
    <View style={[at(22, 92), tiltStyle(-12), styles.behind]}>
      <RenkCard face="wild" w={50} />
    </View>
    <Row top={176} left={7} width={80}>
      <DecorativeText style={[getHeavyTextStyle(11, 14, '#FFFFFF'), styles.faint]}>Renk Seç</DecorativeText>
    </Row>
    <A kf={kfHalo} dur={2400} style={[at(262, 70, 98, 116), bg(PINK_HALO)]} />
    <View style={[at(286, 92), tiltStyle(12)]}>
      <RenkCard face="wild4" w={50} />
    </View>
    <Row top={176} left={271} width={80}>
      <DecorativeText style={getHeavyTextStyle(11, 14, '#FFFFFF')}>+4 Renk</DecorativeText>
    </Row>

    <View style={[at(90, 60, 178, 156), styles.question]}>
      <DecorativeText style={[getHeavyTextStyle(14, 18, '#1B2A4A'), styles.heading]}>Renk seç</DecorativeText>
    </View>
    {RENK_ORDER.map((color, i) => (
      <View key={color} style={at(i % 2 ? 183 : 99, i < 2 ? 94 : 152, 76, 49)}>
        {color === 'B' ? (
          <A kf={kfPick} dur={LOOP_MS} style={fill}>
            <Choice color={color} />
          </A>
        ) : (
          <Choice color={color} />
        )}
      </View>
    ))}
    <A
      kf={kfPicked}
      dur={LOOP_MS}
      ease="ease-out"
      still={{ opacity: 1 }}
      style={[at(179, 90, 84, 57), styles.picked]}
    />
    <A
      kf={kfTap(34, 60)}
      dur={LOOP_MS}
      ease="ease-out"
      still={false}
      style={[at(199, 96), circle(44), styles.tapRing]}
    />

    <A kf={kfCaption} dur={LOOP_MS} ease="ease" still={false} style={[at(0, 252, 358, 28), center]}>
      <Tag h={28} size={11.5} color="#F5D0FE" border="rgba(240, 171, 252, 0.5)">
        Yeni rengi sen seçersin
      </Tag>
    </A>
    <A kf={kfResult} dur={LOOP_MS} ease="ease" still={{ opacity: 1 }} style={[at(0, 252, 358, 28), center]}>
      <Tag h={28} border="rgba(96, 165, 250, 0.7)" style={styles.blueTag}>
        <DecorativeText style={getHeavyTextStyle(9.5, 12, '#BFDBFE', 1)}>YENİ RENK</DecorativeText>
        <ColorShapeIcon shape={RENK_PALETTE.B.shape} size={12} fill="#60A5FA" />
        <DecorativeText style={getHeavyTextStyle(12.5, 15, '#FFFFFF')}>MAVİ</DecorativeText>
      </Tag>
    </A>
    <A kf={kfResult} dur={LOOP_MS} ease="ease" still={{ opacity: 1 }} style={[at(0, 290, 358, 30), center]}>
      <Tag h={30} border="rgba(248, 113, 113, 0.5)" back="rgba(127, 29, 29, 0.72)" style={styles.drawTag}>
        <Face name={DRAWS_FOUR_PLAYER_NAME} size={22} />
        <DecorativeText
          style={getHeavyTextStyle(11.5, 14, '#FFFFFF')}
        >{`${DRAWS_FOUR_PLAYER_NAME} 4 kart çeker`}</DecorativeText>
        <View style={styles.fan}>
          {[-12, -4, 4, 12].map((rot, i) => (
            <MiniBack key={rot} rot={rot} ml={i > 0 ? -5 : 0} />
          ))}
        </View>
      </Tag>
    </A>
  </>
);

/**
 * The radius of picked is that of choice plus the 4 units by which the ring stands outside the
 * button (13 + 4 = 17), which keeps the corners parallel. In drawTag, paddingLeft wins over the
 * horizontal padding of Tag and brings the face close to the round end.
 */
const styles = StyleSheet.create({
  edge: { borderRadius: 8, borderWidth: 1, borderColor: '#CDB186', backgroundColor: '#F7EFDD' },
  badge: { borderWidth: 2, borderColor: '#FEE2E2' },
  pileRing: { borderWidth: 2, borderColor: '#34D399', boxShadow: '0 0 18px rgba(52, 211, 153, 0.8)' },
  tapRing: { borderWidth: 2, borderColor: '#FFFFFF' },
  column: {
    borderRadius: 20,
    borderWidth: 1,
    borderColor: 'rgba(255, 255, 255, 0.1)',
    backgroundColor: 'rgba(8, 14, 30, 0.28)',
  },
  lit: {
    borderRadius: 20,
    borderWidth: 1.5,
    borderColor: 'rgba(240, 171, 252, 0.8)',
    boxShadow: '0 0 18px rgba(192, 38, 211, 0.55)',
  },
  columnText: { alignItems: 'center', gap: 2 },
  lighter: { fontWeight: '700' },
  shade: { backgroundColor: '#050B18' },
  dashed: { borderWidth: 2, borderStyle: 'dashed', borderColor: 'rgba(240, 171, 252, 0.5)' },
  smallBack: { borderRadius: 4, borderWidth: 1.5, borderColor: '#F3EAD6' },
  smallFrame: { flex: 1, margin: 1.5, borderRadius: 2, borderWidth: 1, borderColor: 'rgba(245, 197, 66, 0.6)' },
  redText: { textShadowColor: 'rgba(239, 68, 68, 0.9)', textShadowRadius: 10 },
  behind: { opacity: 0.85 },
  faint: { opacity: 0.82 },
  question: { borderRadius: 18, backgroundColor: '#FFFFFF', boxShadow: '0 10px 22px rgba(0, 0, 0, 0.45)' },
  heading: { marginTop: 9, textAlign: 'center' },
  choice: { justifyContent: 'center', gap: 4, borderRadius: 13 },
  picked: { borderRadius: 17, borderWidth: 3, borderColor: '#60A5FA', boxShadow: '0 0 14px rgba(59, 130, 246, 0.9)' },
  blueTag: { boxShadow: '0 0 14px rgba(37, 99, 235, 0.6)' },
  drawTag: { paddingLeft: 4 },
  fan: { flexDirection: 'row', marginLeft: 2 },
});
