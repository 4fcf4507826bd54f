/*
 * Draws the decoration in the middle of the felt for a Renk Atak lobby: a dotted ring with
 * direction arrows, a closed deck on the left, and either a pot of coins or a fan of open cards on
 * the right. The `canak` prop picks between the last two and also sets how far left the deck sits.
 * Everything is placed by fixed coordinates on the felt, so the parts line up only while their
 * numbers are changed together. The component keeps no state; the seat counts pass straight
 * through to the pill.
 */
import { memo } from 'react';
import { Image, StyleSheet, View } from 'react-native';
import Svg, { Ellipse, Path } from 'react-native-svg';
import { AppGradient } from '../../ui/AppGradient';
import { COIN_IMAGE } from '../../ui/Coin';
import { DecorativeText } from '../../ui/FixedSizeText';
import { dot } from '../gameGlyphs';
import { DeckEdges, FELT_GOLD_COLOR, FELT_H, FELT_W, GlowOval, OvalRing, PlayerCountPill, Sparkles } from './feltParts';
import { abs, type LobbyFelt, round } from './lobbyLooks';
import { Pulse } from './lobbyMotion';
import { HideInSmallLobbyScene, SceneText } from './sceneParts';

/**
 * These four colours make up the row of dots on the card back, and the first three also colour the
 * open cards. The dots use the colour as their React key, so two entries must not become equal.
 */
const RED = '#E2463A';
const BLUE = '#2563EB';
const YELLOW = '#F2A900';
const WHITE = '#F4F7FC';

/**
 * The bundler resolves this `require` at build time, so the path must stay a literal string.
 */
const LOGO = require('../../assets/brand/logo.webp');

/**
 * Shared by the ring and by `Chevrons`, so that changing the radii moves the arrows along with the
 * ring.
 */
const RING = { rx: 132, ry: 70 };

/**
 * `felt` and the counts are used just by `PlayerCountPill`; the rest of the drawing depends on
 * `canak` alone.
 */
interface RenkDecorProps {
  felt: LobbyFelt;
  /** Whether the deck contains pot cards, which add to what the winner gets. */
  canak: boolean;
  filled: number;
  n: number;
  ready: number;
}

/**
 * `memo` compares props by identity, so a caller that builds a new `felt` object on each render
 * makes the whole drawing render again.
 */
export const RenkDecor = memo(function RenkDecor({ felt, canak, filled, n, ready }: RenkDecorProps) {
  return (
    <>
      <OvalRing
        {...RING}
        fill="rgba(192,38,211,0.1)"
        edge="rgba(240,171,252,0.25)"
        band="rgba(240,171,252,0.08)"
        dots="rgba(240,171,252,0.7)"
        duration={1600}
        reverse
      />
      <Chevrons />
      <View accessible accessibilityLabel="Kapalı deste" style={[styles.deck, { left: canak ? 104 : 90 }]}>
        <DeckEdges w={62} h={89} />
        <RenkCardBack />
      </View>
      {canak ? <Pot /> : <OpenFan />}
      <PlayerCountPill felt={felt} filled={filled} n={n} ready={ready} edge="rgba(240,171,252,0.35)" />
    </>
  );
});

/** Arrows on the ring's diagonals that point counter-clockwise. */
function Chevrons() {
  // Takes the 45° point of an ellipse 8 points larger than the ring: x is 140 × 0.707, about 99,
  // and y is 78 × 0.707, about 55. The four sign combinations then give one arrow per diagonal.
  const x = (RING.rx + 8) * Math.SQRT1_2;
  const y = (RING.ry + 8) * Math.SQRT1_2;
  // Each entry is an offset from the felt's centre and a clockwise turn in degrees, with negative
  // y upwards. The unrotated arrow points right, so 208 at the top right aims it left and slightly
  // up, along the ring. The tilt of 28 follows the ellipse's slope there, atan(78 / 140), about
  // 29°. The turn is also the React key and must stay unique.
  const marks = [
    [x, -y, 208],
    [-x, -y, 152],
    [-x, y, 28],
    [x, y, -28],
  ];
  return (
    <Svg width={FELT_W} height={FELT_H} style={StyleSheet.absoluteFill}>
      {marks.map(([dx, dy, turn]) => (
        <Path
          key={turn}
          d="M-3-5L3 0-3 5"
          transform={`translate(${FELT_W / 2 + dx} ${FELT_H / 2 + dy}) rotate(${turn})`}
          fill="none"
          stroke="#F0ABFC"
          strokeWidth={2.4}
          strokeLinecap="round"
          strokeLinejoin="round"
        />
      ))}
    </Svg>
  );
}

/**
 * The nested boxes shrink by their padding: the 62-point card leaves a 56-point face inside its
 * cream edge. The glow is 62 wide and starts at -3, which puts its middle at 28, the middle of
 * that face.
 */
const RenkCardBack = () => (
  <View style={styles.back}>
    <AppGradient colors={['#1C2C52', '#0B1428']} style={styles.backFace}>
      <GlowOval w={62} h={70} color="rgba(192,38,211,0.75)" style={abs(-3, 4)} />
      <View style={styles.backFrame}>
        <Image source={LOGO} resizeMode="contain" style={styles.logo} />
        <DecorativeText style={styles.brand}>RENK ATAK</DecorativeText>
        <View style={styles.dots}>
          {[RED, BLUE, YELLOW, WHITE].map((color) => (
            <View key={color} style={[round(5), { backgroundColor: color }]} />
          ))}
        </View>
      </View>
    </AppGradient>
  </View>
);

/**
 * `accessible` makes the drawing one element for screen readers, so the label is spoken in place
 * of the texts inside and doesn't depend on the caption being shown. The glow is 126 wide and
 * starts at -8, so its middle is at 55, half of the 110-point `focus` box. A new glow width needs
 * a new offset.
 */
const Pot = () => (
  <View accessible accessibilityLabel="Çanak: eli ilk bitiren alır" style={styles.focus}>
    <Pulse duration={2600} style={abs(-8, -14)}>
      <GlowOval w={126} h={112} color="rgba(255,197,66,0.5)" mid="rgba(255,197,66,0.16)" />
    </Pulse>
    <Canak />
    <Sparkles
      pale="#F0ABFC"
      at={[
        [88, 4],
        [10, 12],
        [94, 46],
      ]}
    />
    <View style={styles.potTag}>
      <Image source={COIN_IMAGE} style={styles.coin} />
      <SceneText style={styles.potTitle}>ÇANAK</SceneText>
    </View>
    <HideInSmallLobbyScene>
      <SceneText style={styles.caption}>Eli ilk bitiren alır</SceneText>
    </HideInSmallLobbyScene>
  </View>
);

/**
 * Centres of the coins in the 80 × 68 drawing of `Canak`. Later coins cover earlier ones, so the
 * lower row comes first and the upper row after it. The coordinates form the React key, so no pair
 * may repeat.
 */
const COINS = [
  [24, 22],
  [40, 23],
  [56, 22],
  [31, 16],
  [48, 16],
  [40, 17],
];

/**
 * The shapes rely on their drawing order: foot, bowl, shaded side, dark mouth, coins, then the
 * front of the rim. The mouth has to cover the flat top of the bowl before the coins go on it. The
 * rim's curve runs from x 5 to 75 and dips from y 27 to 35, which is the lower half of the mouth's
 * ellipse, so the two must change together.
 */
const Canak = () => (
  <Svg width={80} height={68}>
    <Path d="M28 58h24l4 7H24Z" fill="#C88A28" stroke="#FFE08A" strokeWidth={0.8} />
    <Path d="M5 27h70c0 20-14 33-35 33S5 47 5 27Z" fill="#A21CAF" />
    <Path d="M40 60c21 0 35-13 35-33H62c0 18-9 29-22 33Z" fill="#701A75" />
    <Ellipse cx={40} cy={27} rx={35} ry={8} fill="#2A0B33" />
    {COINS.map(([x, y]) => (
      <Path key={`${x},${y}`} d={dot(x, y, 8)} fill="#F5B93E" stroke="#A85E12" strokeWidth={1} />
    ))}
    <Path d={dot(40, 9, 8)} fill="#FFE08A" stroke="#B8781F" strokeWidth={1} />
    <Path d="M5 27c0 4.4 15.7 8 35 8s35-3.6 35-8" fill="none" stroke="#F5C542" strokeWidth={3} strokeLinecap="round" />
    <Path
      d="M12 37c2 7 6 12 11 15"
      fill="none"
      stroke="#FFFFFF"
      strokeOpacity={0.5}
      strokeWidth={3}
      strokeLinecap="round"
    />
  </Svg>
);

/**
 * From left to right, and also from back to front, since later cards are drawn over earlier ones.
 * Values may repeat, but `turn` is the React key as well as the angle, so it may not.
 */
const FAN = [
  { color: RED, value: '7', turn: -14 },
  { color: YELLOW, value: '7', turn: 0 },
  { color: BLUE, value: '+2', turn: 14 },
];

/**
 * Used for both the spoken label and the visible caption, so that they can't differ.
 */
const MATCH_TEXT = 'Rengi ya da sayıyı eşleştir';

/**
 * The cards all have the same position and differ just in rotation; the fan shape comes from the
 * far pivot in `styles.open`.
 */
const OpenFan = () => (
  <View accessible accessibilityLabel={MATCH_TEXT} style={styles.focus}>
    <Pulse duration={2600} style={abs(-10, -14)}>
      <GlowOval w={130} h={116} color="rgba(232,121,249,0.45)" mid="rgba(232,121,249,0.15)" />
    </Pulse>
    <View style={styles.fan}>
      {FAN.map(({ color, value, turn }) => (
        <View key={turn} style={[styles.open, { transform: [{ rotate: `${turn}deg` }] }]}>
          <View style={[styles.openFace, { backgroundColor: color }]}>
            <View style={styles.oval} />
            <DecorativeText style={[styles.value, { color }]}>{value}</DecorativeText>
          </View>
        </View>
      ))}
    </View>
    <HideInSmallLobbyScene>
      <SceneText style={styles.caption}>{MATCH_TEXT}</SceneText>
    </HideInSmallLobbyScene>
  </View>
);

/**
 * `deck.left` is overridden where the deck is rendered. The pivot of `open` lies at 230% of the
 * card's 68 points, about 156 below its top, so a turn of 14° moves the card's centre about 30
 * points sideways and 4 down. The lowest corner then reaches about 80, within the fan's height of
 * 84 and clear of the caption.
 */
const styles = StyleSheet.create({
  deck: { ...abs(104, 116, 62, 89), transform: [{ rotate: '-6deg' }] },
  back: {
    width: 62,
    height: 89,
    padding: 3,
    borderRadius: 9,
    backgroundColor: '#FFF8EA',
    boxShadow: '0 4px 8px rgba(0,0,0,0.4)',
  },
  backFace: { flex: 1, padding: 3, borderRadius: 7 },
  backFrame: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 5,
    borderWidth: 0.8,
    borderColor: 'rgba(245,197,66,0.8)',
  },
  logo: { width: 32, height: 32 },
  brand: { marginTop: 5, color: FELT_GOLD_COLOR, fontSize: 6, fontWeight: '900', letterSpacing: 0.4 },
  dots: { flexDirection: 'row', gap: 3, marginTop: 5 },
  focus: { ...abs(176, 110, 110), alignItems: 'center' },
  potTag: {
    height: 19,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    marginTop: 3,
    paddingLeft: 4,
    paddingRight: 8,
    borderRadius: 10,
    backgroundColor: 'rgba(9,18,36,0.86)',
  },
  coin: { width: 14, height: 14 },
  potTitle: { color: FELT_GOLD_COLOR, fontSize: 9.5, fontWeight: '900', letterSpacing: 0.6 },
  caption: { marginTop: 2, color: '#FAE8FF', fontSize: 8.5, fontWeight: '700', textAlign: 'center' },
  fan: { width: 47, height: 84 },
  open: {
    ...abs(0, 4, 47, 68),
    padding: 3,
    borderRadius: 8,
    backgroundColor: '#FFF8EA',
    boxShadow: '0 3px 6px rgba(0,0,0,0.35)',
    transformOrigin: '50% 230%',
  },
  openFace: { flex: 1, alignItems: 'center', justifyContent: 'center', borderRadius: 5 },
  oval: {
    position: 'absolute',
    width: 30,
    height: 46,
    borderRadius: 23,
    backgroundColor: '#FFFFFF',
    transform: [{ rotate: '20deg' }],
  },
  value: { fontSize: 22, lineHeight: 26, fontWeight: '900' },
});
