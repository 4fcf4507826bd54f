/*
 * Shows the end of a hand as one loop: the last tile flies from the rack to the dashed discard
 * place, a ring bursts around it, the score pops up beside it, and four result cards are animated
 * with shared beats. The local keyframes are tuned to each other by percentage, so they rely on
 * the same duration.
 */
import { StyleSheet, View } from 'react-native';
import { DecorativeText } from '../../ui/FixedSizeText';
import { type Keyframes, keyframes } from '../frame/keyframes';
import { A } from '../frame/Layer';
import { Crown } from '../kit/cards';
import { Face, SAMPLE_PLAYER_NAMES } from '../kit/Face';
import { kfReady, kfS3, kfS4, kfS5, kfTapA, LOOP_MS } from '../kit/okeyBeats';
import { Tap } from '../kit/okeyKit';
import { Rack, s as shared } from '../kit/okeyTable';
import { T, Tile } from '../kit/okeyTiles';
import { at, center, circle, getHeavyTextStyle } from '../kit/sceneStyles';

/**
 * The shift comes before the scale, so distances stay in plain pixels. In the other order, -192 at
 * scale 1.12 would travel about -215.
 */
const up = (opacity: number, translateY: number, scale = 1) => ({ opacity, transform: [{ translateY }, { scale }] });

/**
 * 240 - 184 puts the tile at y = 56, 6 below the top of the discard place at 50, after
 * overshooting by 8. It returns to the rack between 95 and 96 percent, while it is transparent.
 */
const kfLastTile = keyframes({
  '0%, 6%': up(1, 0),
  '20%': up(1, -192, 1.12),
  '24%, 90%': up(1, -184),
  '95%': up(0, -184),
  '96%': up(0, 0),
  '100%': up(1, 0),
});

/**
 * Waits until 22 percent, just after the tile arrives. Its centre, 144 + 35 and 46 + 35, equals
 * that of the discard place, so it grows evenly around it.
 */
const kfFinishRing = keyframes({
  '0%, 22%': { opacity: 0, transform: [{ scale: 0.6 }] },
  '26%': { opacity: 1, transform: [{ scale: 1.1 }] },
  '40%, 100%': { opacity: 0, transform: [{ scale: 1.7 }] },
});

/**
 * The scene's still pose repeats the resting shift of -8, so change both together.
 */
const kfFinishScore = keyframes({
  '0%, 24%': up(0, 8, 0.7),
  '30%': up(1, -4, 1.12),
  '34%, 84%': up(1, -8),
  '92%, 100%': up(0, -16),
});

/**
 * The keys double as the allowed kinds of a card. Low scores are good here, so -101 is green and
 * 202 red.
 */
const KINDS = {
  win: {
    card: {
      borderColor: 'rgba(110, 231, 183, 0.6)',
      backgroundColor: 'rgba(52, 211, 153, 0.14)',
      boxShadow: '0 0 14px rgba(52, 211, 153, 0.35)',
    },
    pill: 'rgba(52, 211, 153, 0.22)',
    value: '#6EE7B7',
  },
  bad: {
    card: { borderColor: 'rgba(252, 165, 165, 0.45)', backgroundColor: 'rgba(239, 68, 68, 0.12)' },
    pill: 'rgba(239, 68, 68, 0.24)',
    value: '#FCA5A5',
  },
  plain: {
    card: { borderColor: 'rgba(255, 255, 255, 0.12)', backgroundColor: 'rgba(255, 255, 255, 0.08)' },
    pill: 'rgba(255, 255, 255, 0.12)',
    value: '#FFFFFF',
  },
};

interface PenaltyProps {
  x: number;
  y: number;
  name: string;
  note: string;
  /**
   * Text rather than a number, so the caller writes the minus sign itself.
   */
  value: string;
  kf: Keyframes;
  kind: keyof typeof KINDS;
}

/** A player's points at the end of a hand. */
function Penalty({ x, y, name, note, value, kf, kind }: PenaltyProps) {
  const look = KINDS[kind];
  // At 156 by 44 the cards form two columns, at 18 and 184, with a gap of 10. The win kind also
  // adds a ring and a crown, beyond the colours in the table.
  return (
    <A kf={kf} dur={LOOP_MS} ease="ease-out" style={[at(x, y, 156, 44), s.penalty, look.card]}>
      <View>
        <Face name={name} size={34} ring={kind === 'win' ? '#6EE7B7' : undefined} />
        {kind === 'win' ? (
          <View style={at(9, -10)}>
            <Crown width={16} height={14} />
          </View>
        ) : null}
      </View>
      <View style={s.texts}>
        <DecorativeText numberOfLines={1} style={getHeavyTextStyle(12.5, 16, '#FFFFFF')}>
          {name}
        </DecorativeText>
        <DecorativeText style={s.note}>{note}</DecorativeText>
      </View>
      <View style={[s.penaltyPill, { backgroundColor: look.pill }]}>
        <DecorativeText style={getHeavyTextStyle(13, 16, look.value)}>{value}</DecorativeText>
      </View>
    </A>
  );
}

/** The last tile ends the hand, and every player's points are written down. */
export const FinishScene = () => (
  <>
    <View style={[at(155, 50, 48, 62), shared.discard, s.finish]} />
    <A kf={kfFinishRing} dur={LOOP_MS} ease="ease-out" still={false} style={[at(144, 46), circle(70), s.ring]} />
    <A kf={kfFinishScore} dur={LOOP_MS} ease="ease-out" still={{ transform: [{ translateY: -8 }] }} style={at(208, 52)}>
      <DecorativeText style={s.minus}>−101</DecorativeText>
    </A>
    <Penalty x={18} y={128} name="Sen" note="Bitirdi" value="−101" kf={kfS3} kind="win" />
    <Penalty x={184} y={128} name={SAMPLE_PLAYER_NAMES[0]} note="Açtı" value="34" kf={kfS4} kind="plain" />
    <Penalty x={18} y={180} name={SAMPLE_PLAYER_NAMES[2]} note="Açtı" value="21" kf={kfS5} kind="plain" />
    <Penalty x={184} y={180} name={SAMPLE_PLAYER_NAMES[3]} note="Açmadı" value="202" kf={kfReady} kind="bad" />
    <Rack y={240}>
      <A
        kf={kfLastTile}
        dur={LOOP_MS}
        ease="ease-out"
        still={{ transform: [{ translateY: -184 }] }}
        style={at(161, 240)}
      >
        <Tile t={T('r5')} glow="gold" shadow="0 8px 10px rgba(0, 0, 0, 0.45)" />
      </A>
    </Rack>
    <Tap x={155} y={241} size={48} kf={kfTapA} />
  </>
);

/**
 * The texts take the width left over and the name is cut to one line, which keeps the pill inside
 * the card.
 */
const s = StyleSheet.create({
  finish: { borderStyle: 'dashed', borderColor: 'rgba(245, 197, 66, 0.55)' },
  ring: { borderWidth: 3, borderColor: '#F5C542', boxShadow: '0 0 16px rgba(245, 197, 66, 0.8)' },
  minus: {
    ...getHeavyTextStyle(28, 34, '#6EE7B7', -0.5),
    textShadowColor: 'rgba(52, 211, 153, 0.7)',
    textShadowRadius: 12,
  },
  penalty: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 7,
    paddingHorizontal: 5,
    borderRadius: 22,
    borderWidth: 1,
  },
  texts: { flex: 1 },
  note: { color: 'rgba(255, 255, 255, 0.62)', fontSize: 10, lineHeight: 13, fontWeight: '700' },
  penaltyPill: { height: 26, ...center, paddingHorizontal: 9, borderRadius: 13 },
});
