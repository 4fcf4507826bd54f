/*
 * Offers a saved match to the player, who can resume it, give it up or decide later. One value,
 * enter, runs from 0 to 1 after mounting and moves the veil, the sheet and the three tiles
 * together. The busy flag covers the time that onResume takes and blocks the other ways out until
 * it settles. The sheet has no closing animation and relies on its parent to remove it.
 */
import { useEffect, useState } from 'react';
import { ActivityIndicator, Image, type ImageSourcePropType, StyleSheet, Text, View } from 'react-native';
import Animated, { type SharedValue, useAnimatedStyle, useSharedValue } from 'react-native-reanimated';
import { agoText } from '../../core/agoText';
import { GAMES } from '../../core/catalog';
import type { SavedGameInfo } from '../../core/store/currentGame';
import { AppGradient } from '../../ui/AppGradient';
import { AppModal } from '../../ui/AppModal';
import { notTabbable } from '../../ui/aria';
import { ScalePress } from '../../ui/Buttons';
import { formatChips } from '../../ui/format';
import { useAppSafeArea } from '../../ui/insets';
import { Pressable } from '../../ui/Pressable';
import { withSpring } from '../../ui/spring';
import { useTimeDependentValue } from '../../ui/useTimeDependentValue';

/**
 * The name serves only as the React key. The order matters, because Tile turns the position into
 * an angle that assumes three entries with the middle one upright.
 */
const TILES: [name: string, source: ImageSourcePropType][] = [
  ['red', require('../../assets/tiles/red_7.webp')],
  ['joker', require('../../assets/tiles/joker.webp')],
  ['blue', require('../../assets/tiles/blue_9.webp')],
];

interface ResumeGameSheetProps {
  meta: SavedGameInfo;
  /**
   * The returned promise has to settle when the attempt is over, since the buttons stay disabled
   * until then.
   */
  onResume: () => Promise<void>;
  /** Gives up the match and its stake. */
  onDiscard: () => void;
  /** Closes the sheet without giving up the match. */
  onLater: () => void;
}

/**
 * Rounds the age to whole minutes, or to whole hours from 60 minutes on, and passes it to agoText
 * in seconds. 20 seconds rounds to 0 and is raised to 1 minute, so 60; 59 minutes gives 3540; 90
 * minutes rounds to 2 hours, so 7200. A savedAt in the future also gives 1 minute.
 */
export function savedAgoText(savedAt: number, now = Date.now()): string {
  const minutes = Math.max(1, Math.round((now - savedAt) / 60_000));
  return `${agoText(minutes < 60 ? 60 * minutes : 3600 * Math.round(minutes / 60))} kaydedildi`;
}

export function ResumeGameSheet({ meta, onResume, onDiscard, onLater }: ResumeGameSheetProps) {
  const [busy, setBusy] = useState(false);
  const { bottom } = useAppSafeArea();
  // Starts at 0, so the first frame has the sheet lowered and the tiles unrotated.
  const enter = useSharedValue(0);
  useEffect(() => {
    enter.value = withSpring(1, { damping: 16, stiffness: 150 });
  }, [enter]);
  // The veil is already visible at the start, at 0.35, and darkens to 0.75 as the sheet arrives.
  const veil = useAnimatedStyle(() => ({ opacity: 0.35 + 0.4 * enter.value }));
  // Begins 320 points below its place and is halfway, at 160, when enter is 0.5.
  const slide = useAnimatedStyle(() => ({ transform: [{ translateY: (1 - enter.value) * 320 }] }));

  // Used by the veil and the back action. It is ignored while resuming, so the sheet cannot
  // disappear in the middle of the attempt.
  const postpone = () => {
    if (!busy) onLater();
  };
  // Success does not close the sheet here; that is up to the caller. finally enables the buttons
  // again after a failure as well, so the player can retry.
  const resume = () => {
    setBusy(true);
    void onResume().finally(() => setBusy(false));
  };
  // An empty tableName is replaced by the game's name, and a stake of 0 leaves out the chips part
  // of the line.
  const { tableName, round, maxRounds, stake, savedAt } = meta;
  // The text depends on the current time, so the hook gets a function to compute it rather than a
  // finished string.
  const saved = useTimeDependentValue(() => savedAgoText(savedAt));
  return (
    <AppModal isUnexpected onBack={postpone}>
      <Animated.View style={[StyleSheet.absoluteFill, styles.veil, veil]}>
        <Pressable accessibilityLabel="Kapat" {...notTabbable} onPress={postpone} style={StyleSheet.absoluteFill} />
      </Animated.View>
      <Animated.View accessibilityViewIsModal style={[styles.place, slide]}>
        <AppGradient colors={['#1F3460', '#14223F']} style={[styles.sheet, { paddingBottom: bottom + 18 }]}>
          <View style={styles.handle} />
          <View style={styles.tiles}>
            {TILES.map(([name, source], index) => (
              <Tile key={name} source={source} index={index} enter={enter} />
            ))}
          </View>
          <Text style={styles.kicker}>YARIM KALAN OYUN</Text>
          <Text accessibilityRole="header" style={styles.title}>
            Kaldığın yerden devam mı?
          </Text>
          <Text numberOfLines={2} style={styles.line}>
            {tableName || GAMES.okey101.name} · El {round}/{maxRounds}
            {stake ? ` · ${formatChips(stake)} çip` : ''}
          </Text>
          <Text style={styles.saved}>{saved}</Text>
          <ScalePress
            activeScale={0.96}
            accessibilityLabel="Devam Et"
            aria-busy={busy}
            disabled={busy}
            onPress={resume}
            style={styles.resume}
          >
            <AppGradient colors={['#FF6A5C', '#E8453A']} end={{ x: 1, y: 1 }} style={styles.resumeFace}>
              {busy ? <ActivityIndicator color="#FFFFFF" /> : <Text style={styles.resumeText}>Devam Et</Text>}
            </AppGradient>
          </ScalePress>
          <ScalePress activeScale={0.97} disabled={busy} onPress={onDiscard} style={styles.discard}>
            <Text style={[styles.discardText, busy && styles.off]}>Vazgeç, yeni oyun</Text>
          </ScalePress>
        </AppGradient>
      </Animated.View>
    </AppModal>
  );
}

/**
 * enter is the sheet's own shared value, not a copy, which keeps the tiles in step with the slide.
 */
interface TileProps {
  source: ImageSourcePropType;
  index: number;
  enter: SharedValue<number>;
}

/** One of the three tiles that rise and fan out. */
function Tile({ source, index, enter }: TileProps) {
  // Tiles further right start lower, by 40, 58 and 76 points, and so rise by different amounts.
  // The angle grows with enter from 0 to -14, 0 and 14 degrees, which opens the fan.
  const fan = useAnimatedStyle(() => ({
    transform: [
      { translateY: (1 - enter.value) * (40 + 18 * index) },
      { rotate: `${(index - 1) * 14 * enter.value}deg` },
    ],
  }));
  return (
    <Animated.View style={[styles.tile, fan]}>
      <Image source={source} resizeMode="contain" style={styles.face} />
    </Animated.View>
  );
}

/**
 * The veil colour is opaque because its opacity comes from the animated style. The automatic top
 * margin of place pushes the sheet to the bottom edge, and the width limit of 560 keeps it centred
 * in a wide window.
 */
const styles = StyleSheet.create({
  veil: { backgroundColor: '#050B18' },
  place: { alignSelf: 'center', width: '100%', maxWidth: 560, marginTop: 'auto' },
  sheet: {
    alignItems: 'center',
    paddingTop: 10,
    paddingHorizontal: 22,
    borderTopLeftRadius: 28,
    borderTopRightRadius: 28,
  },
  handle: { width: 42, height: 5, borderRadius: 3, backgroundColor: 'rgba(255,255,255,0.24)' },
  tiles: { flexDirection: 'row', gap: 4, marginTop: 22, marginBottom: 18 },
  tile: {
    shadowColor: '#000000',
    shadowOffset: { width: 0, height: 6 },
    shadowOpacity: 0.35,
    shadowRadius: 8,
  },
  face: { width: 46, height: 65 },
  kicker: { color: '#FF8A7A', fontSize: 11, fontWeight: '800', letterSpacing: 1.6 },
  title: { marginTop: 6, color: '#FFFFFF', fontSize: 21, fontWeight: '800', textAlign: 'center' },
  line: { marginTop: 8, color: '#D5DEEF', fontSize: 14, fontWeight: '600', textAlign: 'center' },
  saved: { marginTop: 3, color: '#93A4C3', fontSize: 12.5 },
  resume: { alignSelf: 'stretch', marginTop: 18 },
  resumeFace: { height: 54, alignItems: 'center', justifyContent: 'center', borderRadius: 18 },
  resumeText: { color: '#FFFFFF', fontSize: 16.5, fontWeight: '800' },
  discard: { minHeight: 48, justifyContent: 'center', paddingHorizontal: 20, marginTop: 4 },
  discardText: { color: '#B6C3DC', fontSize: 14, fontWeight: '700' },
  off: { opacity: 0.5 },
});
