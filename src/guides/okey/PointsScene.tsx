/*
 * Shows what a normal finish costs: the player's card stays at 20 points while each of the three
 * rivals drops from 20 to 18, and a panel lists the price of each kind of finish. Within a rival's
 * card, three animations share one loop and one delay: the badge with the loss appears first, then
 * the old score gives way to the new one. The highlighted first cell of the panel is the finish
 * being played, so its −2 has to agree with the badge and the scores.
 */
import { StyleSheet, View } from 'react-native';
import { DecorativeText } from '../../ui/FixedSizeText';
import { keyframesFromRows } from '../frame/keyframes';
import { A } from '../frame/Layer';
import { Crown } from '../kit/cards';
import { Face, SAMPLE_PLAYER_NAMES } from '../kit/Face';
import { kfGlow, LOOP_MS } from '../kit/okeyBeats';
import { OkeyGuideBottomPanel } from '../kit/okeyKit';
import { at, bg, center, fill, getHeavyTextStyle, rowStyle } from '../kit/sceneStyles';

/**
 * The counterpart of `kfNew`: both change between 30% and 36% and swap back between 92% and 97%,
 * so the two scores cross-fade in the same spot. Their percentages have to change together, or the
 * card would show both scores or neither.
 */
const kfOld = keyframesFromRows({ '0%, 30%': [1], '36%, 92%': [0, 0, -10], '97%, 100%': [1] });
const kfNew = keyframesFromRows({ '0%, 30%': [0, 0, 10], '36%, 92%': [1], '97%, 100%': [0] });
/**
 * Fully visible at 30%, just as the scores start to change, and slightly enlarged at that point.
 * It then sinks and is gone by 68%.
 */
const kfLoss = keyframesFromRows({
  '0%, 24%': [0, 0, -6, 0, 0.7],
  '30%': [1, 0, 0, 0, 1.15],
  '56%': [1, 0, 12],
  '68%, 100%': [0, 0, 22],
});

/**
 * Fades to transparent at 70% of the radius. The view that shows it extends 10 beyond the player's
 * card on every side.
 */
const HALO = bg('radial-gradient(ellipse at center, rgba(59, 130, 246, 0.45) 0%, rgba(59, 130, 246, 0) 70%)');

interface RivalProps {
  name: string;
  x: number;
  y: number;
  /**
   * Shifts all three animations of the card by the same amount, so they stay in step with each
   * other while the rivals lose their points one after another.
   */
  delay: number;
}

// A piece shows its own style until its delay is over, so pieces that appear later have the style `hidden`.
const Rival = ({ name, x, y, delay }: RivalProps) => (
  <View style={[at(x, y, 156, 70), s.card, s.rival]}>
    <Face name={name} size={38} />
    <View style={s.texts}>
      <DecorativeText numberOfLines={1} style={getHeavyTextStyle(13, 17, '#FFFFFF')}>
        {name}
      </DecorativeText>
      <DecorativeText style={s.caption}>Puan</DecorativeText>
    </View>
    <View style={s.score}>
      <A kf={kfOld} dur={LOOP_MS} delay={delay} still={false} style={[fill, center]}>
        <DecorativeText style={s.points}>20</DecorativeText>
      </A>
      <A kf={kfNew} dur={LOOP_MS} delay={delay} still={{ opacity: 1 }} style={[fill, center, s.hidden]}>
        <DecorativeText style={[s.points, s.fewer]}>18</DecorativeText>
      </A>
    </View>
    <A kf={kfLoss} dur={LOOP_MS} delay={delay} ease="ease-out" still={false} style={[s.loss, s.hidden]}>
      <DecorativeText style={getHeavyTextStyle(12, 15, '#FFFFFF')}>−2</DecorativeText>
    </A>
  </View>
);

/** Points that each kind of finish costs every opponent. */
const FINISHES = [
  ['−2', 'Normal'],
  ['−4', 'Okey atarak'],
  ['−4', 'Çifte'],
  ['−8', 'Çifte okey'],
] as const;

/** A finish costs every opponent points. */
export const PointsScene = () => (
  <>
    <A kf={kfGlow} dur={2200} style={[at(8, 46, 176, 90), s.halo, HALO]} />
    <View style={[at(18, 56, 156, 70), s.card, s.own]}>
      <View>
        <Face name="Sen" size={38} ring="#7DB4FF" />
        <View style={at(10, -11)}>
          <Crown width={18} height={16} />
        </View>
      </View>
      <View style={s.texts}>
        <DecorativeText style={getHeavyTextStyle(13, 17, '#FFFFFF')}>Sen</DecorativeText>
        <DecorativeText style={[s.caption, s.light]}>Eli bitirdi</DecorativeText>
      </View>
      <View style={[s.score, center]}>
        <DecorativeText style={s.points}>20</DecorativeText>
      </View>
    </View>
    <Rival name={SAMPLE_PLAYER_NAMES[0]} x={184} y={56} delay={0} />
    <Rival name={SAMPLE_PLAYER_NAMES[2]} x={18} y={136} delay={120} />
    <Rival name={SAMPLE_PLAYER_NAMES[1]} x={184} y={136} delay={240} />
    <OkeyGuideBottomPanel y={222} h={86} title="HER RAKİPTEN DÜŞEN PUAN">
      <View style={[at(10, 30, 298, 46), s.cells]}>
        {FINISHES.map(([points, finish], i) => (
          <View key={finish} style={[s.cell, center, i === 0 && s.thisOne]}>
            <DecorativeText style={getHeavyTextStyle(16, 20, i === 3 ? '#FDE68A' : '#FFFFFF')}>{points}</DecorativeText>
            <DecorativeText numberOfLines={1} style={[s.way, i === 0 && s.light]}>
              {finish}
            </DecorativeText>
          </View>
        ))}
      </View>
    </OkeyGuideBottomPanel>
  </>
);

/**
 * `score` needs a fixed size, because a rival's two scores fill it absolutely and give it none.
 * `fewer` has to follow `points` in a style array to change the colour, and `hidden` is what the
 * `still` opacity of 1 overrides for the new score. `loss` sits outside the row's layout, so the
 * badge can stick out above the card without pushing the texts.
 */
const s = StyleSheet.create({
  halo: { borderRadius: 45 },
  card: { ...rowStyle, gap: 9, paddingHorizontal: 12, borderRadius: 18, borderWidth: 1 },
  own: {
    borderColor: 'rgba(125, 180, 255, 0.7)',
    backgroundColor: 'rgba(59, 130, 246, 0.22)',
    boxShadow: '0 0 14px rgba(59, 130, 246, 0.45)',
  },
  rival: { borderColor: 'rgba(255, 255, 255, 0.12)', backgroundColor: 'rgba(255, 255, 255, 0.08)' },
  texts: { flex: 1 },
  caption: { color: 'rgba(255, 255, 255, 0.6)', fontSize: 10, lineHeight: 13, fontWeight: '700' },
  light: { color: '#BFDBFE' },
  score: { width: 30, height: 28 },
  points: getHeavyTextStyle(22, 28, '#FFFFFF'),
  fewer: { color: '#FCA5A5' },
  hidden: { opacity: 0 },
  loss: {
    position: 'absolute',
    right: 6,
    top: -10,
    height: 22,
    ...center,
    paddingHorizontal: 8,
    borderRadius: 11,
    backgroundColor: '#EF4444',
    boxShadow: '0 0 12px rgba(239, 68, 68, 0.7)',
  },
  cells: { flexDirection: 'row', gap: 6 },
  cell: {
    flex: 1,
    borderRadius: 12,
    borderWidth: 1,
    borderColor: 'rgba(255, 255, 255, 0.1)',
    backgroundColor: 'rgba(255, 255, 255, 0.06)',
  },
  thisOne: {
    borderColor: '#7DB4FF',
    backgroundColor: 'rgba(59, 130, 246, 0.28)',
    boxShadow: '0 0 10px rgba(59, 130, 246, 0.45)',
  },
  way: { color: 'rgba(255, 255, 255, 0.6)', fontSize: 9.5, lineHeight: 12, fontWeight: '700' },
});
