/*
 * Draws the middle of a waiting table where trumps are either spades or chosen by the highest
 * bidder. BatakDecor stacks an oval ring, a glow, four closed cards and a seal with the four suits
 * around one centre, then adds a bar of bids and the player count. The trump rule goes only to
 * TrumpBadge, while the numbers of players go unchanged to PlayerCountBox. The module keeps no
 * state: apart from the animations, the drawing follows from the props. The parts wrapped in
 * HideInSmallLobbyScene are details that a small drawing can do without.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import Svg, { Circle } from 'react-native-svg';
import { DecorativeText } from '../../ui/FixedSizeText';
import { Spin } from '../../ui/loops';
import {
  CardBack,
  DARK_SUIT_COLOR,
  FELT_GOLD_COLOR,
  GlowOval,
  OvalRing,
  PlayerCountBox,
  RED_SUIT_COLOR,
  SUIT_SIGNS,
} from './feltParts';
import { GavelIcon } from './lobbyIcons';
import { abs, type LobbyFelt, round } from './lobbyLooks';
import { Pulse, Shine } from './lobbyMotion';
import { HideInSmallLobbyScene, SceneText } from './sceneParts';

/** Positions of the four cards around the middle. */
const CARD_POSITIONS = [
  { x: 116, y: 124, turn: 93 },
  { x: 210, y: 124, turn: 87 },
  { x: 163, y: 77, turn: -3 },
  { x: 163, y: 171, turn: 4 },
];
/**
 * The order matters, because the seal wraps these signs into two rows. Its inner width is 44 - 2 *
 * 2 = 40 and each sign is 15 wide, so two fit and a third would need 45. Spade and heart land on
 * top, diamond and club below, which puts equal colours on the diagonals.
 */
const FOUR_SUITS = [
  { suit: SUIT_SIGNS.spade, color: DARK_SUIT_COLOR },
  { suit: SUIT_SIGNS.heart, color: RED_SUIT_COLOR },
  { suit: SUIT_SIGNS.diamond, color: RED_SUIT_COLOR },
  { suit: SUIT_SIGNS.club, color: DARK_SUIT_COLOR },
];
/**
 * The bids drawn as ordinary discs. 13 is left out because BidBar adds it separately with its own
 * highlight. bidColor counts its opacity from 5 and from 9, so a bid below 5 would come out
 * fainter than intended for the violet range.
 */
const BIDS = [5, 6, 7, 8, 9, 10, 11, 12];

interface BatakDecorProps {
  felt: LobbyFelt;
  /** Whether spades are always trumps. Otherwise the highest bidder chooses. */
  kozMaca: boolean;
  filled: number;
  n: number;
  ready: number;
}

/**
 * Siblings paint in order, so the glow lies under the cards and the seal covers their inner
 * corners and the turning dashed circle. The cards use their angle as key, so two cards must not
 * share the same `turn`. The accessible view around cards and seal makes a screen reader speak one
 * label instead of eight separate pieces. `memo` compares props shallowly, so a new `felt` object
 * on each render would defeat it.
 */
export const BatakDecor = memo(function BatakDecor({ felt, kozMaca, filled, n, ready }: BatakDecorProps) {
  return (
    <>
      <OvalRing
        rx={94}
        ry={88}
        fill="rgba(12,5,32,0.30)"
        edge="rgba(196,181,253,0.28)"
        band="rgba(167,139,250,0.10)"
        dots="rgba(196,181,253,0.65)"
      />
      <TrumpBadge always={kozMaca} />

      <Pulse duration={2600} style={abs(98, 72)}>
        <GlowOval w={170} h={160} color="rgba(139,92,246,0.6)" mid="rgba(139,92,246,0.2)" />
      </Pulse>
      <View accessible accessibilityLabel="Ortada dört kapalı kart ve dört renk" style={StyleSheet.absoluteFill}>
        {CARD_POSITIONS.map(({ x, y, turn }) => (
          <CardBack
            key={turn}
            w={40}
            h={56}
            logo={22}
            glow="rgba(139,92,246,0.6)"
            style={[abs(x, y), { transform: [{ rotate: `${turn}deg` }] }]}
          />
        ))}
        <Spin duration={18_000} style={abs(154, 123)}>
          <Svg width={58} height={58}>
            <Circle
              cx={29}
              cy={29}
              r={27}
              fill="rgba(18,8,42,0.55)"
              stroke="#F5C542"
              strokeWidth={1.6}
              strokeDasharray={[4, 5]}
            />
          </Svg>
        </Spin>
        <View style={styles.seal}>
          {FOUR_SUITS.map(({ suit, color }) => (
            <DecorativeText key={suit} style={[styles.suit, { color }]}>
              {suit}
            </DecorativeText>
          ))}
        </View>
      </View>
      <HideInSmallLobbyScene>
        <BidBar />
      </HideInSmallLobbyScene>
      <PlayerCountBox felt={felt} filled={filled} n={n} ready={ready} edge="rgba(167,139,250,0.45)" />
    </>
  );
});

/**
 * Shows the trump rule as a title, a line of text and a coin with a spade or a question mark. Only
 * the line of text is inside HideInSmallLobbyScene, so the coin still tells the two rules apart
 * without it. The accessibility label is on the outer view and states the full rule in both cases,
 * so keep it in step with the visible text.
 */
const TrumpBadge = ({ always }: { always: boolean }) => (
  <View accessible accessibilityLabel={always ? 'Koz hep maça' : 'Koz ihaleyle seçilir'} style={styles.trump}>
    <View>
      <SceneText style={styles.trumpTitle}>Koz</SceneText>
      <HideInSmallLobbyScene>
        <SceneText style={styles.trumpText}>{always ? 'hep maça' : 'ihaleyle seçilir'}</SceneText>
      </HideInSmallLobbyScene>
    </View>
    <View style={styles.coin}>
      <SceneText style={[styles.coinText, { color: always ? DARK_SUIT_COLOR : '#6D28D9' }]}>
        {always ? SUIT_SIGNS.spade : '?'}
      </SceneText>
    </View>
  </View>
);

/** Returns the colour of a bid's disc: violet up to 8, gold from 9. Within each colour, higher bids are more opaque. */
const bidColor = (bid: number) =>
  bid <= 8 ? `rgba(139,92,246,${0.35 + 0.15 * (bid - 5)})` : `rgba(245,185,62,${0.3 + 0.14 * (bid - 9)})`;

/**
 * The discs, the icon and the title share one row. Of the 234 units, 16 go to padding and 2 to the
 * border, which leaves 216. Nine discs of 17 and the icon of 13 take 166, so 50 remain for the
 * title and all gaps; larger discs would soon crowd the bar. Shine comes last so that it passes
 * over the discs, and the bar's hidden overflow cuts it off at the rounded ends.
 */
const BidBar = () => (
  <View accessible accessibilityLabel="İhale 5 ile 13 arası söylenir" style={styles.bids}>
    <GavelIcon size={13} color={FELT_GOLD_COLOR} />
    <SceneText style={styles.bidTitle}>İHALE</SceneText>
    {BIDS.map((bid) => (
      <View key={bid} style={[styles.bid, { backgroundColor: bidColor(bid) }]}>
        <SceneText style={styles.bidText}>{bid}</SceneText>
      </View>
    ))}
    <View style={[styles.bid, styles.highest]}>
      <SceneText style={[styles.bidText, styles.highestText]}>13</SceneText>
    </View>
    <Shine height={26} width={36} travel={300} duration={3800} />
  </View>
);

/**
 * The absolute positions share the centre (183, 152) with those in BatakDecor. The seal starts at
 * (161, 130) and is 44 across, so its middle is 161 + 22 = 183 and 130 + 22 = 152; the dashed
 * circle gets there from (154, 123) with half of 58. The bid bar is centred on the same x: 66 +
 * 234 / 2 = 183. Resizing one of these parts means moving its corner by half the difference.
 */
const styles = StyleSheet.create({
  trump: {
    position: 'absolute',
    top: 12,
    right: 12,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 7,
    paddingVertical: 5,
    paddingLeft: 10,
    paddingRight: 5,
    borderRadius: 12,
    borderWidth: 1,
    borderColor: 'rgba(245,197,66,0.6)',
    backgroundColor: '#4C2A91',
    boxShadow: '0 0 14px rgba(139,92,246,0.7)',
  },
  trumpTitle: { color: FELT_GOLD_COLOR, fontSize: 11, lineHeight: 13, fontWeight: '900' },
  trumpText: { color: '#EDE9FE', fontSize: 9, lineHeight: 11, fontWeight: '700' },
  coin: {
    ...round(26),
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 2,
    borderColor: '#F5C542',
    backgroundColor: '#FFF8EA',
  },
  coinText: { fontSize: 15, lineHeight: 19, fontWeight: '900' },
  seal: {
    ...abs(161, 130),
    ...round(44),
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignContent: 'center',
    justifyContent: 'center',
    borderWidth: 2,
    borderColor: '#F5C542',
    backgroundColor: '#FFF8EA',
  },
  suit: { width: 15, fontSize: 13, lineHeight: 15, textAlign: 'center' },
  bids: {
    ...abs(66, 233, 234, 26),
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    paddingHorizontal: 8,
    overflow: 'hidden',
    borderRadius: 13,
    borderWidth: 1,
    borderColor: 'rgba(245,197,66,0.55)',
    backgroundColor: 'rgba(14,6,34,0.88)',
  },
  bidTitle: { color: FELT_GOLD_COLOR, fontSize: 9, fontWeight: '900', letterSpacing: 0.5 },
  bid: { ...round(17), alignItems: 'center', justifyContent: 'center' },
  bidText: { color: '#FFFFFF', fontSize: 9, fontWeight: '900' },
  highest: { backgroundColor: '#F5C542', boxShadow: '0 0 8px rgba(245,197,66,0.9)' },
  highestText: { color: '#3B1D00' },
});
