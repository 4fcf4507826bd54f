/*
 * Holds two galleries for tile games: one opens a full table in a modal and draws a rack below the
 * button, the other draws the parts of a result page from fixed numbers. Each keeps a single state
 * value of its own. In the first it opens and closes the modal, in the second it restarts the
 * result page.
 */
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import type { EarnedProgress } from '../../core/progression';
import { DevOkey101TableGallery, DevOkeyRackGallery } from '../../games/okey101/DevOkey101TableGallery';
import { MatchProgressCard } from '../../games/tilekit/MatchProgress';
import { StampIn, WinFireworks, WinnerOrbit, WinRays } from '../../games/tilekit/resultFit';
import { AppModal } from '../../ui/AppModal';
import { Avatar } from '../../ui/Avatar';
import { PrimaryButton } from '../../ui/Buttons';

/** A tile table to try out, and the smaller rack of classic Okey. */
export function DevTileGallery() {
  // Both the modal's back action and the table's own `onLeave` reset this, so either way out leads
  // back to the gallery.
  const [open, setOpen] = useState(false);
  return (
    <>
      <PrimaryButton title="open the tile table" onPress={() => setOpen(true)} />
      <AppModal visible={open} transparent={false} onBack={() => setOpen(false)}>
        <GestureHandlerRootView style={styles.screen}>
          <DevOkey101TableGallery onLeave={() => setOpen(false)} />
        </GestureHandlerRootView>
      </AppModal>
      <DevOkeyRackGallery />
    </>
  );
}

/**
 * Both gains cross a threshold, so the cards have to show a step up. The XP goes from 920 to 920 +
 * 120 = 1040, past 1000, which makes level 4 into 5 with a new span of 1000 to 1500. The league
 * points go from 480 to 480 + 35 = 515, past 500. When changing a number, keep `after` equal to
 * `before` plus `gain`, and the floors in line with it.
 */
const GAINS: EarnedProgress = {
  xp: {
    before: 920,
    after: 1040,
    gain: 120,
    levelBefore: 4,
    levelAfter: 5,
    floorBefore: 600,
    nextBefore: 1000,
    floor: 1000,
    next: 1500,
  },
  league: {
    before: 480,
    after: 515,
    gain: 35,
    rankBefore: 'BRONZ',
    rankAfter: 'GUMUS',
    floorBefore: 0,
    nextBefore: 500,
    floor: 500,
    next: 1500,
  },
};

/** Parts of a tile game's result page. */
export function DevResultGallery() {
  // This counter is the `key` of the results view. A new key makes React unmount the whole view
  // and mount it again, so effects that run on mounting start over.
  const [shown, setShown] = useState(0);
  return (
    <>
      <PrimaryButton title="again" onPress={() => setShown(shown + 1)} />
      <View key={shown} style={styles.results}>
        <View style={styles.winner}>
          <WinRays />
          <WinnerOrbit />
          <Avatar size={96} />
        </View>
        <StampIn>
          <Text style={styles.title}>KAZANDIN</Text>
        </StampIn>
        <MatchProgressCard progress={{ data: GAINS, table: { stake: 500, pot: 2000, payout: 2000 } }} />
        <MatchProgressCard compact progress={{ data: GAINS, table: { stake: 500, pot: 2000, payout: 0 } }} />
        <MatchProgressCard progress={{ data: null }} />
        <WinFireworks />
      </View>
    </>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  results: { width: 340, gap: 12, padding: 16, borderRadius: 20, backgroundColor: '#0F1C36' },
  winner: { alignItems: 'center', justifyContent: 'center', height: 250 },
  title: { color: '#FFE08A', fontSize: 30, fontWeight: '900', textAlign: 'center' },
});
