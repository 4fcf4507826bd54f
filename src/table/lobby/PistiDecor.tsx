/*
 * Draws a fixed still life of cards on the felt: a closed deck on the left, a fanned pile in the
 * middle and a swaying bonus badge on the right. The cards and their captions are constant; the
 * props change just the match goal, the seat count and the felt's colours. The order of the
 * elements is the order of painting, so the glows come before the things they light up. Positions
 * are fixed numbers in the felt's own units, some in the styles and some inline, and have to be
 * moved together.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppGradient } from '../../ui/AppGradient';
import { DecorativeText } from '../../ui/FixedSizeText';
import {
  CardBack,
  DeckEdges,
  FELT_GOLD_COLOR,
  FillPill,
  GlowOval,
  LobbySceneCaption,
  LobbySceneTag,
  MatchGoalBadge,
  OvalRing,
  RED_SUIT_COLOR,
  Sparkles,
  SUIT_SIGNS,
} from './feltParts';
import { abs, type LobbyFelt } from './lobbyLooks';
import { Bob, Pulse } from './lobbyMotion';

/**
 * Shared by the deck and the closed cards of the pile, so that they look like parts of one pack.
 */
const GREEN_GLOW = 'rgba(16,185,129,0.5)';

interface PistiDecorProps {
  felt: LobbyFelt;
  /**
   * The points that end the match. It goes in front of a fixed suffix, so 151 is shown as “151'E
   * KADAR”.
   */
  target: number;
  filled: number;
  n: number;
}

/**
 * With `memo`, a lobby update that changes none of these four props doesn't redraw the cards.
 * `felt` is compared by reference.
 */
export const PistiDecor = memo(function PistiDecor({ felt, target, filled, n }: PistiDecorProps) {
  // The closed cards are turned by -24, -10 and 4 degrees, and the open one by 18, so the fan
  // opens in even steps of 14. The open card comes last to lie on top, as the spoken label says.
  // The angles double as React keys and must stay different. The green glow, 160 wide from 103, is
  // centred on 183 like the pile, which is 52 wide from 157.
  return (
    <>
      <OvalRing
        rx={146}
        ry={76}
        fill="rgba(2,32,21,0.28)"
        edge={felt.line}
        band="rgba(255,211,94,0.07)"
        dots="rgba(255,211,94,0.5)"
      />
      <MatchGoalBadge felt={felt} text={`${target}'E KADAR`} />

      <View accessible accessibilityLabel="Kapalı deste" style={styles.deck}>
        <View style={styles.deckCards}>
          <DeckEdges w={58} h={82} />
          <CardBack w={58} h={82} logo={34} glow={GREEN_GLOW} />
        </View>
        <LobbySceneTag text="DESTE" color={FELT_GOLD_COLOR} background={felt.shade} style={styles.deckTag} />
      </View>

      <Pulse duration={2600} style={abs(103, 84)}>
        <GlowOval w={160} h={140} color="rgba(52,211,153,0.45)" mid="rgba(52,211,153,0.16)" />
      </Pulse>
      <View accessible accessibilityLabel="Yere açılan 4 kart: 3 kapalı, en üstte açık" style={styles.pile}>
        {[-24, -10, 4].map((turn) => (
          <CardBack
            key={turn}
            w={52}
            h={74}
            logo={28}
            glow={GREEN_GLOW}
            style={[styles.fanned, { transform: [{ rotate: `${turn}deg` }] }]}
          />
        ))}
        <OpenTen />
      </View>
      <View style={styles.pileTag}>
        <LobbySceneTag text="3 KAPALI · 1 AÇIK" color="#A7F3D0" background={felt.shade} style={styles.centred} />
      </View>

      <Pulse duration={2200} style={abs(249, 104)}>
        <GlowOval w={110} h={90} color="rgba(255,197,66,0.42)" mid="rgba(255,197,66,0.12)" />
      </Pulse>
      <Bob style={styles.pisti}>
        <AppGradient colors={['#FFE9A8', '#F5B93E', '#C88A28']} style={styles.pistiBadge}>
          <DecorativeText style={styles.pistiText}>PİŞTİ</DecorativeText>
        </AppGradient>
        <View style={styles.ten}>
          <DecorativeText style={styles.tenText}>+10</DecorativeText>
        </View>
      </Bob>
      <View style={styles.captionRow}>
        <LobbySceneCaption text="Vale piştisi +20" color="#D1FAE5" background={felt.shade} />
      </View>
      <Sparkles
        pale="#A7F3D0"
        at={[
          [249, 116],
          [346, 164],
          [306, 106],
        ]}
      />
      <FillPill felt={felt} filled={filled} n={n} edge="rgba(52,211,153,0.4)" />
    </>
  );
});

/**
 * The face-up card that completes the fan. It shares `fanned` with the closed cards, so it turns
 * around the same point, but its angle is in `open` and not inline.
 */
function OpenTen() {
  // One element is used for both corners, so they can't differ. The lower one is turned by 180
  // degrees, as on a real card.
  const corner = (
    <>
      <DecorativeText style={styles.value}>10</DecorativeText>
      <DecorativeText style={styles.smallSuit}>{SUIT_SIGNS.diamond}</DecorativeText>
    </>
  );
  // The corners are positioned absolutely, which leaves the large suit sign as the only child in
  // the layout and keeps it centred.
  return (
    <View style={[styles.fanned, styles.open]}>
      <View style={styles.upper}>{corner}</View>
      <DecorativeText style={styles.bigSuit}>{SUIT_SIGNS.diamond}</DecorativeText>
      <View style={styles.lower}>{corner}</View>
    </View>
  );
}

/**
 * The origin in `fanned` lies below the card, at 115% of its height, so the cards spread at the
 * top and stay close at the bottom. The badge (84 wide from 262) and its caption row (120 wide
 * from 244) are both centred on 304, as is the golden glow placed inline. Moving one means moving
 * all three.
 */
const styles = StyleSheet.create({
  deck: { ...abs(26, 112, 62), alignItems: 'center', transform: [{ rotate: '-4deg' }] },
  deckCards: { width: 58, height: 86 },
  deckTag: { alignSelf: 'center', height: 16, marginTop: 5, paddingHorizontal: 7 },
  pile: abs(157, 112, 52, 74),
  fanned: { position: 'absolute', transformOrigin: '50% 115%' },
  open: {
    width: 52,
    height: 74,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 7,
    borderWidth: 1,
    borderColor: '#F5C542',
    backgroundColor: '#FFFFFF',
    boxShadow: '0 0 12px rgba(245,197,66,0.75)',
    transform: [{ rotate: '18deg' }],
  },
  upper: { position: 'absolute', left: 4, top: 3, alignItems: 'center' },
  lower: { position: 'absolute', right: 4, bottom: 3, alignItems: 'center', transform: [{ rotate: '180deg' }] },
  value: { color: RED_SUIT_COLOR, fontSize: 11, lineHeight: 12, fontWeight: '900' },
  smallSuit: { color: RED_SUIT_COLOR, fontSize: 9, lineHeight: 10 },
  bigSuit: { color: RED_SUIT_COLOR, fontSize: 30, lineHeight: 36 },
  pileTag: abs(103, 214, 160),
  centred: { alignSelf: 'center' },
  pisti: abs(262, 132, 84, 34),
  pistiBadge: {
    height: 30,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 9,
    borderWidth: 1,
    borderColor: '#FFF4C7',
    transform: [{ rotate: '-8deg' }],
  },
  pistiText: { color: '#4A2A05', fontSize: 17, fontWeight: '900', letterSpacing: 1 },
  ten: {
    position: 'absolute',
    right: -6,
    top: -12,
    paddingHorizontal: 5,
    paddingVertical: 2,
    borderRadius: 8,
    backgroundColor: '#10B981',
    transform: [{ rotate: '-8deg' }],
  },
  tenText: { color: '#FFFFFF', fontSize: 9.5, fontWeight: '900' },
  captionRow: { ...abs(244, 176, 120), alignItems: 'center' },
});
