/*
 * Lays out sample cards, backs and pots on one wrapping surface, to compare their looks side by
 * side. The sample cards appear twice: large with both corner marks, then smaller, cycling through
 * playable, dimmed and lite by index.
 */
import { StyleSheet, View } from 'react-native';
import { CanakPot } from './CanakPot';
import { MiniBack, RenkCardBack, RenkCardFace } from './CardArt';
import { buildDeck } from './rules/cards';

const SHOWN = ['R5a', 'Y0', 'G9a', 'B6b', 'RAa', 'YTa', 'BPa', 'GTa', 'Wa', 'W4a', 'C1'];
/**
 * Keeps the order of `buildDeck`, not that of `SHOWN`. An id that the deck lacks is dropped
 * silently.
 */
const cards = buildDeck(true).filter((card) => SHOWN.includes(card.id));

/** Shows cards and the pot of Renk Atak in several sizes and states. */
export const DevRenkGallery = () => (
  <View style={styles.table}>
    {cards.map((card) => (
      <RenkCardFace key={card.id} card={card} width={84} full />
    ))}
    <RenkCardBack width={84} />
    {cards.map((card, i) => (
      <RenkCardFace key={card.id} card={card} width={66} playable={i % 3 === 0} dim={i % 3 === 1} lite={i % 3 === 2} />
    ))}
    <RenkCardBack width={62} lite />
    <MiniBack />
    <MiniBack glow />
    <MiniBack width={28} />
    {[0, 3, 5, 7].map((coins) => (
      <CanakPot key={coins} width={72} coins={coins} />
    ))}
  </View>
);

const styles = StyleSheet.create({
  table: { flexDirection: 'row', flexWrap: 'wrap', gap: 14, padding: 14, backgroundColor: '#2A1238', width: 340 },
});
