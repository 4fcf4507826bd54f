import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { gamePodiumPictures, gameSlidePictures } from '../assets/stage';
import type { GameKey } from '../core/catalog';
import { ownPropertyOf } from '../core/lookup';
import { Picture } from '../ui/Picture';
import { IconLock } from '../ui/stageKit';
import { SLIDE_ART_LAYOUT, SLIDE_W } from './slideBox';

interface SlideArtProps {
  game: GameKey;
  /** Whether the game can't be played yet. */
  locked?: boolean;
}

/** A game's artwork, positioned within a box as wide as a slide. */
export const SlideArt = memo(function SlideArt({ game, locked = false }: SlideArtProps) {
  const source = ownPropertyOf(gameSlidePictures, game);
  if (!source) return null;
  return (
    <>
      <Picture source={source} style={styles.art} />
      {/* Of all locked games, only this one has a lock on its artwork. */}
      {locked && game === 'tavla' ? (
        <View style={styles.lock}>
          <IconLock size={18} color="#FCD34D" width={2.2} />
        </View>
      ) : null}
    </>
  );
});

/** The podium under a game's artwork, lit in the game's colour. */
export const Podium = memo(function Podium({ game }: { game: GameKey }) {
  return <Picture source={gamePodiumPictures[game]} style={styles.podium} />;
});

const styles = StyleSheet.create({
  art: { position: 'absolute', left: 0, width: SLIDE_W, ...SLIDE_ART_LAYOUT.drawing },
  podium: { position: 'absolute', left: 0, width: SLIDE_W, ...SLIDE_ART_LAYOUT.podium },
  lock: {
    position: 'absolute',
    left: 194,
    top: 40,
    width: 34,
    height: 34,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 17,
    borderWidth: 1,
    borderColor: 'rgba(252, 211, 77, 0.6)',
    backgroundColor: 'rgba(18, 28, 51, 0.72)',
  },
});
