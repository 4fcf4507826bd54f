/*
 * Draws the last three animated scenes of the guide: chips flying into the pot, the player calling
 * the last card, and the winner collecting the prize. Each scene is a stateless stack of
 * absolutely placed layers, where later children cover earlier ones. No code sequences the events;
 * layers share one loop duration, and the percentages in their keyframes decide what happens
 * first, so timings have to be edited as a group. Positions are worked out for a stage 358 wide,
 * whose centre line is x 179.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { CanakPot } from '../../games/renk/CanakPot';
import { DecorativeText } from '../../ui/FixedSizeText';
import { type Keyframes, keyframes, keyframesFromRows, kfFloat, kfHalo, kfSpin } from '../frame/keyframes';
import { A } from '../frame/Layer';
import { Coin } from '../kit/cards';
import { BowlIcon, RenkCard } from '../kit/playingCards';
import { at, bg, center, circle, fill, getHeavyTextStyle, rowStyle, tiltStyle } from '../kit/sceneStyles';
import {
  Check,
  DRAWS_FOUR_PLAYER_NAME,
  DRAWS_TWO_PLAYER_NAME,
  LOOP_MS,
  MiniBack,
  NameTag,
  Row,
  Seat,
  SKIPPED_PLAYER_NAME,
  Tag,
} from './parts';

/**
 * Makes a soft glow from a bare "r, g, b" triple. Both stops use the same colour and only the
 * alpha falls to 0, so the tint doesn't shift on the way out, and closest-side ends the fade at
 * the box edge instead of cutting it off.
 */
const light = (rgb: string, alpha: number) =>
  bg(`radial-gradient(closest-side, rgba(${rgb}, ${alpha}) 0%, rgba(${rgb}, 0) 100%)`);
/**
 * The same gold as #F5C542, written as a triple because light() inserts it into rgba().
 */
const GOLD = '245, 197, 66';

// ---- 4: the pot

const kfRock = keyframes({
  '0%, 100%': { transform: [{ translateY: 0 }, { rotate: '-4deg' }] },
  '50%': { transform: [{ translateY: -6 }, { rotate: '4deg' }] },
});
/** Squashes the pot each time a coin falls in. */
const kfSquash = keyframes({
  '0%': { transform: [{ scaleX: 1.07 }, { scaleY: 0.93 }] },
  '30%, 100%': { transform: [{ scaleX: 1 }, { scaleY: 1 }] },
});
/**
 * Mirror image of kfAfter: the two opacities add up to 1 through the change, for example 0.5 each
 * at 54%. That holds only while both layers keep linear easing and the same duration.
 */
const kfBefore = keyframes({ '0%, 52%, 100%': { opacity: 1 }, '56%, 96%': { opacity: 0 } });
/**
 * Fades the new amount in over the old one. Both amounts sit in the same 34 × 16 box, so the tag
 * around them keeps its width when the number changes.
 */
const kfAfter = keyframes({ '0%, 52%, 100%': { opacity: 0 }, '56%, 96%': { opacity: 1 } });

/** Keyframes of a coin that flies from a seat into the pot. */
const coinFlight = (dx: number, middle: number, end: number) =>
  keyframes({
    '0%': { opacity: 0, transform: [{ translateX: 0 }, { translateY: 0 }, { scale: 0.6 }] },
    '4%': { opacity: 1, transform: [{ translateY: -6 }, { scale: 1 }] },
    '17%': { opacity: 1, transform: [{ translateX: dx / 2 }, { translateY: middle }, { scale: 0.95 }] },
    '30%': { opacity: 1, transform: [{ translateX: dx }, { translateY: end }, { scale: 0.7 }] },
    '34%, 100%': { opacity: 0, transform: [{ translateX: dx }, { translateY: end }, { scale: 0.5 }] },
  });

/**
 * Start x and y, delay and flight of each coin. Every start lies 11 points in from the corner of
 * its seat, and every flight ends at the same spot: 35 + 133 = 301 - 133 = 168 across, 77 + 52 =
 * 237 - 108 = 129 down. The middle height lies above the straight line, which bends the path into
 * an arc. Delays step by 750 ms to match the 750 ms squash of the pot; the spacing is even only
 * with a LOOP_MS of 4 × 750 = 3000. They must also stay distinct, since the delay is the React
 * key.
 */
const COINS: [x: number, y: number, delay: number, kf: Keyframes][] = [
  [35, 77, 0, coinFlight(133, -12, 52)],
  [301, 77, -2250, coinFlight(-133, -12, 52)],
  [35, 237, -1500, coinFlight(133, -72, -108)],
  [301, 237, -750, coinFlight(-133, -72, -108)],
];

/**
 * The card, its halo, the pot and the rows share the centre line, with the four seats in the
 * corners. The amounts follow the guide's example: one Çanak card at a 1K table brings 4 × 100 =
 * 400, a second makes 800. The coins come after the pot and the seats so that they fly over them.
 * Moving a seat means moving its name tag and its entry in COINS too.
 */
export const Scene4 = () => (
  <>
    <A kf={kfHalo} dur={2600} style={[at(134, 6, 90, 96), light('240, 171, 252', 0.6)]} />
    <A kf={kfRock} dur={2600} style={at(154, 18, 50, 72)}>
      <RenkCard face="canak" w={50} />
    </A>
    <View style={at(214, 42)}>
      <Tag size={9.5} border="rgba(240, 171, 252, 0.6)" back="#A21CAF" style={styles.potCardTag}>
        ÇANAK KARTI
      </Tag>
    </View>
    <View style={[at(79, 92, 200, 120), light(GOLD, 0.4)]} />
    <A kf={kfSquash} dur={750} delay={-600} ease="ease-out" style={[at(125, 106, 108, 84), styles.bowl]}>
      <CanakPot width={108} stands={false} />
    </A>
    <Row top={196}>
      <Tag h={24} border="rgba(245, 197, 66, 0.6)">
        <DecorativeText style={getHeavyTextStyle(9.5, 12, '#F5C542', 1)}>ÇANAK</DecorativeText>
        <Coin size={16} />
        <View style={styles.amount}>
          <A kf={kfBefore} dur={LOOP_MS} ease="linear" style={at(0, 0, 34, 16)}>
            <DecorativeText style={getHeavyTextStyle(13.5, 16, '#FFFFFF')}>400</DecorativeText>
          </A>
          <A kf={kfAfter} dur={LOOP_MS} ease="linear" still={false} style={at(0, 0, 34, 16)}>
            <DecorativeText style={getHeavyTextStyle(13.5, 16, '#FFE08A')}>800</DecorativeText>
          </A>
        </View>
      </Tag>
    </Row>
    <Seat name={DRAWS_FOUR_PLAYER_NAME} x={24} y={66} />
    <NameTag name={DRAWS_FOUR_PLAYER_NAME} x={6} y={114} />
    <Seat name={SKIPPED_PLAYER_NAME} x={290} y={66} />
    <NameTag name={SKIPPED_PLAYER_NAME} x={272} y={114} />
    <Seat name={DRAWS_TWO_PLAYER_NAME} x={24} y={226} />
    <NameTag name={DRAWS_TWO_PLAYER_NAME} x={6} y={274} />
    <Seat name="Sen" x={290} y={226} gold />
    <NameTag name="Sen" x={272} y={274} gold />
    {COINS.map(([x, y, delay, kf]) => (
      <A key={delay} kf={kf} dur={LOOP_MS} delay={delay} still={false} style={at(x, y, 22, 22)}>
        <Coin size={22} />
      </A>
    ))}
    <Row top={298}>
      <Tag h={24} size={11.5} color="#FFE08A" border="rgba(245, 197, 66, 0.5)" back="rgba(86, 62, 8, 0.72)">
        <Coin size={16} />
        Eli bitiren çanağı alır
      </Tag>
    </Row>
  </>
);

// ---- 5: the player announces the last card

const kfCalled = keyframes({
  '0%, 46%': { opacity: 0, transform: [{ translateY: -10 }] },
  '54%, 90%': { opacity: 1, transform: [{ translateY: 0 }] },
  '100%': { opacity: 0, transform: [{ translateY: -6 }] },
});
/**
 * The prompt to press is gone by 46%, just after the button reaches its lowest point at 45%.
 */
const kfHint = keyframes({
  '0%, 40%': { opacity: 1, transform: [{ translateY: 0 }] },
  '46%, 100%': { opacity: 0, transform: [{ translateY: -4 }] },
});
/**
 * Glow around the button that swells once, peaks at 20% and vanishes as the press happens. It
 * stays hidden until 96% and then rises back to the 0.35 it starts with, so the loop has no jump.
 */
const kfCall = keyframes({
  '0%, 100%': { opacity: 0.35, transform: [{ scale: 1 }] },
  '20%': { opacity: 1, transform: [{ scale: 1.04 }] },
  '40%': { opacity: 0.5, transform: [{ scale: 1 }] },
  '46%, 96%': { opacity: 0, transform: [{ scale: 1 }] },
});
/**
 * A dip of 4 points between 40% and 52%. It is applied to the parent layer, so the slab, the red
 * face and the "SÖYLENDİ" overlay move as one.
 */
const kfPress = keyframes({
  '0%, 40%, 52%, 100%': { transform: [{ translateY: 0 }] },
  '45%': { transform: [{ translateY: 4 }] },
});
/**
 * Shows the confirmed state from the moment the button is fully down. Its layer has an opaque
 * background and the same size as the red face, so it covers the face and nothing has to fade out
 * beneath it.
 */
const kfSaid = keyframes({ '0%, 45%, 100%': { opacity: 0 }, '50%, 92%': { opacity: 1 } });
/** Keyframes of the second card, which leaves the hand after the button has been pressed. */
const kfSecondCard = keyframesFromRows({ '0%, 56%, 100%': [1], '66%, 96%': [0, 0, -24] });
/**
 * The count changes between 58% and 64%, inside the 56% to 66% in which the second card leaves, so
 * label and hand agree. Both return to two cards between 96% and 100%.
 */
const kfTwoCards = keyframes({ '0%, 58%, 100%': { opacity: 1 }, '64%, 96%': { opacity: 0 } });
/**
 * Exact opposite of kfTwoCards on a label in the same place; different percentages would show both
 * labels at once or neither.
 */
const kfOneCard = keyframes({ '0%, 58%, 100%': { opacity: 0 }, '64%, 96%': { opacity: 1 } });
/**
 * Ripple of a tap: it appears quickly, then grows to 1.7 times its size while fading. With the
 * 44-point circle that is about 75 points across at the end.
 */
const kfTouch = keyframes({
  '0%': { opacity: 0, transform: [{ scale: 0.6 }] },
  '5%': { opacity: 0.95, transform: [{ scale: 0.75 }] },
  '34%, 100%': { opacity: 0, transform: [{ scale: 1.7 }] },
});

/**
 * Two stacked backgrounds, the first on top. The white sheen has two stops at 50%, which gives a
 * hard edge halfway down, at 23 of the 46 points, and makes the face look glossy.
 */
const RED_FACE =
  'linear-gradient(180deg, rgba(255, 255, 255, 0.34) 0%, rgba(255, 255, 255, 0.08) 50%, rgba(255, 255, 255, 0) 50%), linear-gradient(180deg, #FF8A6E 0%, #E0452F 100%)';

/**
 * The text is built as one template string, so Tag receives a single string child rather than
 * separate pieces of text and a number.
 */
const HandTag = ({ cards }: { cards: number }) => (
  <Tag size={10.5} color="#FFE9B0" border="rgba(245, 197, 66, 0.6)">
    {`Elinde ${cards} kart`}
  </Tag>
);

/**
 * Tells the rule in its required order: press first (45%), then the announcement (46% to 54%),
 * then the card leaves (56% to 66%). Shifting one of these alone could show the card going before
 * the call, which is the mistake the scene warns about. The touch circle is centred on the button
 * face: 214 + 22 = 150 + 86 = 236 across and 139 + 22 = 138 + 23 = 161 down.
 */
export const Scene5 = () => (
  <>
    <A kf={kfCalled} dur={LOOP_MS} ease="ease-out" still={{ opacity: 1 }} style={[at(0, 50, 358, 28), center]}>
      <Tag h={28} size={12} border="rgba(249, 168, 212, 0.7)" back="rgba(127, 29, 29, 0.78)">
        <DecorativeText style={getHeavyTextStyle(12, 15, '#FFFFFF')}>
          {'Herkese '}
          <DecorativeText style={styles.pink}>SON KART!</DecorativeText>
          {' dedin'}
        </DecorativeText>
      </Tag>
    </A>
    <A kf={kfHalo} dur={2400} style={[at(16, 84, 120, 148), light(GOLD, 0.5)]} />
    <A kf={kfSecondCard} dur={LOOP_MS} still={false} style={at(58, 100)}>
      <RenkCard face="Y8" w={72} style={tiltStyle(10)} />
    </A>
    <View style={[at(40, 104), tiltStyle(-6)]}>
      <A kf={kfFloat(7)} dur={2400}>
        <RenkCard face="G4" w={72} />
      </A>
    </View>
    <A kf={kfTwoCards} dur={LOOP_MS} still={false} style={[at(16, 226, 120), center]}>
      <HandTag cards={2} />
    </A>
    <A kf={kfOneCard} dur={LOOP_MS} still={{ opacity: 1 }} style={[at(16, 226, 120), center]}>
      <HandTag cards={1} />
    </A>
    <A kf={kfHint} dur={LOOP_MS} ease="ease" still={false} style={[at(200, 110, 72, 18), center]}>
      <Tag h={18} color="#5A3E08" border="#F5C542" back="#FFE9A8" style={styles.hint}>
        Şimdi bas!
      </Tag>
    </A>
    <A kf={kfCall} dur={LOOP_MS} still={false} style={[at(144, 132, 184, 62), styles.callGlow]} />
    <A kf={kfPress} dur={LOOP_MS} style={at(150, 138, 172, 52)}>
      <View style={[at(0, 5, 172, 46), styles.slab]} />
      <View style={[at(0, 0, 172, 46), styles.face, bg(RED_FACE)]}>
        <View style={[styles.lastCard, center, tiltStyle(-8)]}>
          <DecorativeText style={getHeavyTextStyle(12, 14, '#E0452F')}>1</DecorativeText>
        </View>
        <DecorativeText style={getHeavyTextStyle(16, 20, '#FFFFFF', 0.8)}>SON KART!</DecorativeText>
      </View>
      <A
        kf={kfSaid}
        dur={LOOP_MS}
        ease="ease"
        still={{ opacity: 1 }}
        style={[at(0, 0, 172, 46), styles.face, styles.said]}
      >
        <Check color="#FFD4CC" />
        <DecorativeText style={getHeavyTextStyle(14, 18, '#FFD4CC', 0.8)}>SÖYLENDİ</DecorativeText>
      </A>
    </A>
    <A kf={kfTouch} dur={LOOP_MS} ease="ease-out" still={false} style={[at(214, 139), circle(44), styles.touch]} />
    <Row top={270}>
      <Tag h={30} size={11.5} color="#FECACA" border="rgba(248, 113, 113, 0.5)" back="rgba(127, 29, 29, 0.72)">
        <View style={rowStyle}>
          <MiniBack w={13} h={18} rot={-8} />
          <MiniBack w={13} h={18} rot={8} ml={-5} />
        </View>
        Unutursan 2 kart çekersin
      </Tag>
    </Row>
  </>
);

// ---- 6: the winner takes everything

const WIN_LOOP = 3200;
/**
 * Shared by the rays and the banner so that they pop up together. It waits until 32%, about 1024
 * ms into the 3200 ms loop, because the last card lands at 34%, then overshoots to 1.12 before
 * settling at 1.
 */
const kfBurst = keyframes({
  '0%, 32%': { opacity: 0, transform: [{ scale: 0.4 }] },
  '40%': { opacity: 1, transform: [{ scale: 1.12 }] },
  '46%, 84%': { opacity: 1, transform: [{ scale: 1 }] },
  '92%, 100%': { opacity: 0, transform: [{ scale: 0.9 }] },
});
/**
 * Lifts the card by 192, from top 236 to 44, onto the pile at 40. The frames at 88% and 89% are
 * both invisible, which hides the jump back to the hand; without the 89% frame the card would be
 * seen sliding down again as it fades in.
 */
const kfLastCard = keyframes({
  '0%, 10%, 100%': { opacity: 1, transform: [{ translateY: 0 }, { rotate: '0deg' }, { scale: 1 }] },
  '34%, 80%': { opacity: 1, transform: [{ translateY: -192 }, { rotate: '-7deg' }, { scale: 1.1 }] },
  '88%': { opacity: 0, transform: [{ translateY: -192 }, { rotate: '-7deg' }, { scale: 1.1 }] },
  '89%': { opacity: 0, transform: [{ scale: 0.85 }] },
});
/**
 * Moves a coin straight up only. Each coin sits in a parent turned by 45° × i, so this one
 * animation sends eight coins outwards in eight directions; for i = 2 "up" becomes right.
 */
const kfBurstCoin = keyframes({
  '0%, 34%': { opacity: 0, transform: [{ translateY: 0 }, { scale: 0.4 }] },
  '40%': { opacity: 1, transform: [{ translateY: -14 }, { scale: 0.5 }] },
  '72%, 100%': { opacity: 0, transform: [{ translateY: -86 }, { scale: 1 }] },
});
/**
 * Starts at 44%, when the banner has almost settled, so the amounts come in after the win is
 * announced.
 */
const kfPrize = keyframes({
  '0%, 44%': { opacity: 0, transform: [{ translateY: 14 }] },
  '54%, 82%': { opacity: 1, transform: [{ translateY: 0 }] },
  '88%, 100%': { opacity: 0, transform: [{ translateY: -6 }] },
});

/**
 * Path data for 15 wedges in a 220 × 220 box, built once when the module loads. They start 24°
 * apart (360 / 15) and are 9° wide, leaving gaps of 15°. A different count needs a different step.
 */
const RAYS = Array.from({ length: 15 }, (_, i) => {
  // Point on the circle of radius 110 around 110,110, with 0° at the top and angles growing
  // clockwise.
  const edge = (degrees: number) => {
    const turn = (degrees * Math.PI) / 180;
    // Sine gives x and the subtracted cosine gives y, because y grows downwards in SVG. For 0°
    // this is "110.0 0.0" and for 9° it is "127.2 1.4".
    return `${(110 + 110 * Math.sin(turn)).toFixed(1)} ${(110 - 110 * Math.cos(turn)).toFixed(1)}`;
  };
  // Centre, first edge, second edge, then back to the centre. The outer side is a straight line
  // rather than an arc, which is hardly visible at 9°.
  return `M110 110L${edge(24 * i)}L${edge(24 * i + 9)}Z`;
}).join('');

interface PrizePillProps {
  /**
   * Left offset. Pills are 154 wide, so 20 and 184 leave a gap of 10 between them and margins of
   * 20 on a 358-wide stage.
   */
  x: number;
  /**
   * Offset into the loop in milliseconds. A negative value starts partway through: -2950 in a loop
   * of 3200 runs 250 ms behind the other pill.
   */
  delay?: number;
  label: string;
  value: string;
  /**
   * Colours the value only; the label keeps its fixed grey-blue.
   */
  color: string;
  border: string;
  icon: ReactNode;
}

/**
 * The border colour comes last in the style list and adds to the width set in styles.prize. The
 * light style also follows the heavy text style, so its weight of 700 wins for the label.
 */
const PrizePill = ({ x, delay, label, value, color, border, icon }: PrizePillProps) => (
  <A
    kf={kfPrize}
    dur={WIN_LOOP}
    delay={delay}
    ease="ease-out"
    still={{ opacity: 1 }}
    style={[at(x, 238, 154, 50), styles.prize, { borderColor: border }]}
  >
    {icon}
    <View>
      <DecorativeText style={[getHeavyTextStyle(10, 13, '#C7D2E5'), styles.light]}>{label}</DecorativeText>
      <DecorativeText style={getHeavyTextStyle(17, 20, color)}>{value}</DecorativeText>
    </View>
  </A>
);

/**
 * The rays, the coin burst and the banner share the centre 179,162 (69 + 110 and 52 + 110 for the
 * rays, 140 + 22 for the banner), so they have to move together. The spin has its own layer inside
 * the burst layer, which keeps the rotation apart from the scaling. The prizes repeat the guide's
 * example: 4 × 1K = 4K and a pot of 800.
 */
export const Scene6 = () => (
  <>
    <View style={[at(99, 4, 160, 160), light('226, 70, 58', 0.55)]} />
    <View style={[at(150, 42), tiltStyle(14)]}>
      <RenkCard face="B5" w={62} dim />
    </View>
    <RenkCard face="R5" w={62} style={at(148, 40)} />
    <A kf={kfLastCard} dur={WIN_LOOP} ease="ease-out" still={{ opacity: 0 }} style={at(151, 236, 56, 81)}>
      <RenkCard face="R9" />
    </A>
    <A kf={kfBurst} dur={WIN_LOOP} ease="ease-out" still={false} style={at(69, 52, 220, 220)}>
      <A kf={kfSpin} dur={9000} ease="linear" style={fill}>
        <Svg width={220} height={220} viewBox="0 0 220 220">
          <Path d={RAYS} fill="rgba(255, 224, 138, 0.34)" />
        </Svg>
      </A>
    </A>
    {Array.from({ length: 8 }, (_, i) => (
      <View key={i} style={[at(168, 151, 22, 22), tiltStyle(45 * i)]}>
        <A kf={kfBurstCoin} dur={WIN_LOOP} ease="ease-out" still={false}>
          <Coin size={22} />
        </A>
      </View>
    ))}
    <A kf={kfBurst} dur={WIN_LOOP} ease="ease-out" still={{ opacity: 1 }} style={[at(0, 140, 358, 44), center]}>
      <View style={[styles.win, bg('linear-gradient(180deg, #FFEBA6 0%, #F5C542 55%, #D99A1B 100%)')]}>
        <View style={[circle(34), center, styles.winIcon]}>
          <Coin size={24} />
        </View>
        <DecorativeText style={getHeavyTextStyle(16, 20, '#5A3E08', 0.8)}>ELİ BİTİRDİN!</DecorativeText>
      </View>
    </A>
    <PrizePill
      x={20}
      label="Masa ödülü"
      value="+4K"
      color="#FFE08A"
      border="rgba(245, 197, 66, 0.6)"
      icon={<Coin size={26} />}
    />
    <PrizePill
      x={184}
      delay={-2950}
      label="Çanak"
      value="+800"
      color="#F0ABFC"
      border="rgba(240, 171, 252, 0.6)"
      icon={<BowlIcon size={26} gold="#F5C542" stroke="#F0ABFC" />}
    />
  </>
);

/**
 * The spreads of rowStyle come first so that the keys after them win. The bowl's transform origin
 * at 80% of its height keeps the squash near the base, so the pot seems to give way under the coin
 * instead of shrinking around its middle.
 */
const styles = StyleSheet.create({
  potCardTag: { boxShadow: '0 0 12px rgba(192, 38, 211, 0.8)' },
  bowl: { transformOrigin: '50% 80%' },
  amount: { width: 34, height: 16 },
  pink: { color: '#FBCFE8' },
  hint: { paddingHorizontal: 6 },
  callGlow: {
    borderRadius: 20,
    borderWidth: 2,
    borderColor: '#FDA4AF',
    boxShadow: '0 0 18px rgba(239, 68, 68, 0.85)',
  },
  slab: { borderRadius: 15, backgroundColor: '#8F2418', boxShadow: '0 8px 16px rgba(0, 0, 0, 0.4)' },
  face: { ...rowStyle, justifyContent: 'center', gap: 8, borderRadius: 15 },
  lastCard: { width: 18, height: 24, borderRadius: 4, backgroundColor: '#FFF8EA' },
  said: { borderWidth: 1.5, borderColor: '#F87171', backgroundColor: '#1B2A4A' },
  touch: { borderWidth: 2, borderColor: '#FFFFFF' },
  prize: {
    ...rowStyle,
    gap: 10,
    paddingHorizontal: 14,
    borderRadius: 16,
    borderWidth: 1,
    backgroundColor: 'rgba(10, 18, 38, 0.78)',
    boxShadow: '0 8px 16px rgba(0, 0, 0, 0.35)',
  },
  light: { fontWeight: '700' },
  win: {
    ...rowStyle,
    height: 44,
    gap: 10,
    paddingLeft: 5,
    paddingRight: 18,
    borderRadius: 22,
    borderWidth: 1.5,
    borderColor: '#FFF8E1',
    boxShadow: '0 8px 20px rgba(217, 154, 27, 0.6)',
  },
  winIcon: { backgroundColor: '#FFFFFF' },
});
