/*
 * Shows one step of a game's guide as a row of frames, each stopped at a given percentage of the
 * loop, with a still frame first. Address parameters give the starting game and step, and local
 * state takes over from there. The chosen step resolves to a scene, to the intro's image or to
 * neither, and in the last case the guide's points are drawn instead. Two contexts around each
 * frame tell the drawing whether to stay still and where to stop.
 */
import { useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { GAME_KEYS, GAMES, normalizeGameKey } from '../../core/catalog';
import { SCENE_H, SCENE_W } from '../../guides/frame/Canvas';
import { FrozenLoopPercentContext, StillContext } from '../../guides/frame/Layer';
import { GUIDES } from '../../guides/guides';
import { Pressable } from '../../ui/Pressable';
import { devGalleryParams } from './galleryAddress';

/** Percentages of the loop to show if the address has none. */
const MOMENTS = [0, 10, 20, 30, 40, 50, 60, 70, 80, 90];

/**
 * A scene of a guide, frozen at several points of its loop, with its static version first. The address can select the
 * game, the step (0 for the image on the intro sheet, "puan" for the points), the percentages and the scale:
 * /#gallery&game=renk&step=2&at=12,40&scale=0.5
 */
export function DevGuideGallery() {
  const [game, setGame] = useState(normalizeGameKey(devGalleryParams.game));
  // Kept as a string because it also holds 'puan'. It isn't reset when the game changes.
  const [step, setStep] = useState(devGalleryParams.step ?? '1');
  const { howto, intro } = GUIDES[game];
  // "12,40" becomes [12, 40]. The numbers also serve as React keys, so they should differ from one
  // another.
  const moments = devGalleryParams.at?.split(',').map(Number) ?? MOMENTS;
  const scale = Number(devGalleryParams.scale ?? 1);
  // A guide with three steps and an intro gives 1, 2, 3, 0, puan; without an intro the 0 is left
  // out.
  const steps = [...howto.steps.map((_, i) => `${i + 1}`), ...(intro ? ['0'] : []), 'puan'];
  const Hero = intro?.Hero;
  // Step "1" reads index 0. "0" gives index -1 and "puan" gives NaN, so both find no scene and
  // fall through to the next line, as does a number past the last step.
  const Scene = howto.steps[Number(step) - 1]?.Scene;
  const drawing = Scene ? <Scene /> : Hero && step === '0' ? <Hero /> : null;
  // A transform doesn't change the space a view takes in the layout, so the outer box of each
  // frame is multiplied by the scale itself: at 0.5 it is 195 wide.
  return (
    <ScrollView>
      <View testID="guide-sheet" style={styles.page}>
        {devGalleryParams.game ? null : (
          <View style={styles.row}>
            {GAME_KEYS.map((key) => (
              <Choice key={key} label={GAMES[key].name} on={key === game} onPress={() => setGame(key)} />
            ))}
            {steps.map((key) => (
              <Choice key={key} label={key} on={key === step} onPress={() => setStep(key)} />
            ))}
          </View>
        )}
        {drawing ? (
          <View style={styles.row}>
            {['still' as const, ...moments].map((moment) => (
              <View key={moment} style={{ width: 390 * scale, height: (SCENE_H + 20) * scale }}>
                <Text style={styles.note}>{moment === 'still' ? 'still' : `${moment} %`}</Text>
                <View style={[styles.scene, !Scene && styles.hero, { transform: [{ scale }] }]}>
                  <StillContext value={moment === 'still'}>
                    <FrozenLoopPercentContext value={moment === 'still' ? null : moment}>
                      {Scene ? <howto.StageBg /> : null}
                      <View style={styles.fill}>{drawing}</View>
                    </FrozenLoopPercentContext>
                  </StillContext>
                </View>
              </View>
            ))}
          </View>
        ) : (
          <View style={styles.points}>
            <howto.Points />
          </View>
        )}
      </View>
    </ScrollView>
  );
}

const Choice = ({ label, on, onPress }: { label: string; on: boolean; onPress: () => void }) => (
  <Pressable onPress={onPress} style={[styles.choice, on && styles.on]}>
    <Text>{label}</Text>
  </Pressable>
);

/**
 * The transform's origin at the top left keeps a scaled scene in the corner of its box; scaling
 * about the centre would shift it.
 */
const styles = StyleSheet.create({
  page: { gap: 12, padding: 8, backgroundColor: '#C9D2DF' },
  row: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  choice: { padding: 8, borderRadius: 8, backgroundColor: '#FFFFFF' },
  on: { backgroundColor: '#FDE68A' },
  note: { height: 16, fontSize: 11, fontWeight: '700' },
  scene: {
    width: SCENE_W,
    height: SCENE_H,
    overflow: 'hidden',
    borderRadius: 28,
    backgroundColor: '#FFFFFF',
    transformOrigin: '0% 0%',
  },
  hero: { width: 390 },
  fill: StyleSheet.absoluteFill,
  points: { width: 390, gap: 12, paddingVertical: 16, paddingHorizontal: 16, backgroundColor: '#F3F5F9' },
});
