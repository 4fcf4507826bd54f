/*
 * Lays out each game's podium and locked slide art in a wrapping row.
 */
import { StyleSheet, View } from 'react-native';
import { GAME_KEYS } from '../../core/catalog';
import { Podium, SlideArt } from '../../home/SlideArt';
import { SLIDE_H, SLIDE_W } from '../../home/slideBox';

/** The nine slides of the stage on one sheet, to compare them. */
export const DevHomeSlideGallery = () => (
  <View style={styles.sheet}>
    {GAME_KEYS.map((game) => (
      <View key={game} style={styles.slide}>
        <Podium game={game} />
        <SlideArt game={game} locked />
      </View>
    ))}
  </View>
);

/**
 * Each slide gets the stage's own box size, so the art is seen at the dimensions it is laid out
 * for.
 */
const styles = StyleSheet.create({
  sheet: { width: '100%', flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', gap: 16 },
  slide: { width: SLIDE_W, height: SLIDE_H },
});
