/** Tables on their own, for measuring drags. They need no match on the service and have the same pieces each time. */
import { registerRootComponent } from 'expo';
import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { useGameSession } from '../../../src/core/service/gameSession';
import { CizTable } from '../../../src/games/ciz/CizTable';
import type { CizStroke } from '../../../src/games/ciz/rules/match';
import { applyAction, newMatch } from '../../../src/games/ciz/rules/steps';
import { viewFor } from '../../../src/games/ciz/rules/view';
import type { GameEvent } from '../../../src/games/engine';
import { DevOkey101TableGallery } from '../../../src/games/okey101/DevOkey101TableGallery';
import { seededRng } from '../../../src/games/random';
import { newTavlaMatch } from '../../../src/games/tavla/rules/match';
import { tavlaViewFor } from '../../../src/games/tavla/rules/view';
import { TavlaTable } from '../../../src/games/tavla/TavlaTable';

/**
 * Both matches use these two seats. Each view is taken from index 0, so "Sen" is the player at the
 * screen.
 */
const seats = ['Sen', 'Rakip'].map((name) => ({
  id: name,
  name,
  avatarUrl: null,
  isBot: true,
  level: 1,
  isVip: false,
}));
/**
 * The fixed seed and starter give the same match on each load.
 */
const match = newTavlaMatch({ seats, options: {}, starter: 0, tableId: '', tableName: '', stake: 0 }, seededRng(1));
const tavla = tavlaViewFor(match, 0);

/** Returns a view with a drawing of 500 pieces, and adds new pieces as often as a moving finger sends them. */
function cizView() {
  const rng = seededRng(1);
  // A piece starts between 100 and 900 on both axes and runs 81 to the right. `p` is a flat list
  // of x and y in turn, so ten points make 20 numbers. Keep the order of the `rng` calls, or the
  // drawing changes.
  const piece = (): CizStroke => {
    const [x, y] = [100 + 800 * rng(), 100 + 800 * rng()];
    // A finger draws about ten points in the time between two pieces.
    const p = Array.from({ length: 10 }, (_, i) => [x + 9 * i, y + 150 * Math.sin(2 * i)]).flat();
    return { c: Math.floor(8 * rng()), w: 2, e: false, p: p.map(Math.round) };
  };
  const setup = { seats, options: {}, starter: 0, tableId: '', tableName: '', stake: 0 };
  const picked = applyAction(newMatch(setup, rng, Date.now()), 0, { type: 'pick', index: 0 }, Date.now());
  if (!picked.ok) throw new Error(picked.reason);
  // The first tick comes after the 500 pieces below are made, so these stay the same on each load.
  // Each tick replaces the list with one new piece and raises `seq` by one. A drag of 5 seconds
  // gets about 33 pieces.
  setInterval(() => {
    const { seq } = useGameSession.getState().events;
    useGameSession.setState({
      events: { seq: seq + 1, list: [{ kind: 'stroke', s: piece() } as GameEvent], light: true },
    });
  }, 150);
  return viewFor({ ...picked.state, strokes: Array.from({ length: 500 }, piece) }, 0);
}

/**
 * These are functions because `ciz` gets its value only after this object is created.
 */
const TABLES: Record<string, () => ReactNode> = {
  '#tavla': () => <TavlaTable view={tavla} roster={{}} landscape={false} />,
  '#ciz': () => <CizTable view={ciz!} />,
};
/**
 * Built only for its own address, because `cizView` starts a timer that would add work to the
 * other tables.
 */
const ciz = window.location.hash === '#ciz' ? cizView() : null;

/**
 * Any other hash, or none, shows the gallery.
 */
const Table = () => (
  <GestureHandlerRootView style={styles.screen}>
    <SafeAreaProvider>{(TABLES[window.location.hash] ?? (() => <DevOkey101TableGallery />))()}</SafeAreaProvider>
  </GestureHandlerRootView>
);

const styles = StyleSheet.create({ screen: { flex: 1 } });

registerRootComponent(Table);
