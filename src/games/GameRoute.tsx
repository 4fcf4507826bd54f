import type { NativeStackScreenProps } from '@react-navigation/native-stack';
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { GAME_KEYS, type GameKey, isNewGame } from '../core/catalog';
import type { RootStackParamList } from '../core/routes';
import { useGameSession } from '../core/service/gameSession';
import { useAppStore } from '../core/store';
import { resetToLobby } from '../table/match/gameExit';
import { MultiTouchContext } from '../ui/MultiTouchButton';
import { gameScreens } from './gameScreens';

type GameRouteProps = NativeStackScreenProps<RootStackParamList, 'Game'>;

/** The route for the tables of all games. */
export function GameRoute({ navigation }: GameRouteProps) {
  const running = useAppStore((state) => state.game?.gameType);
  const shown = useRef<string>('okey101');
  // Leaving clears the game just before this screen unmounts. Until then, keep showing the same table.
  if (running) shown.current = running;

  // The start was called off at the last moment, so the table is back in its lobby.
  const waits = useAppStore((state) => state.lobbyTable !== null);
  useEffect(() => {
    if (waits) resetToLobby(navigation);
  }, [waits, navigation]);

  const game = shown.current;
  if (isNewGame(game)) return <NewGameScreen gameType={game} />;
  return <GameTable game={game === 'okey' ? 'okey' : 'okey101'} />;
}

/** The table of a game that the service hosts. The session's game type takes precedence over the prop. */
export function NewGameScreen({ gameType }: { gameType: string }) {
  const played = useGameSession((state) => state.gameType) ?? gameType;
  const game = GAME_KEYS.find((key) => key === played);
  if (!game || !isNewGame(game)) return <View style={styles.table} />;
  return (
    <Arrival>
      <GameTable game={game} />
    </Arrival>
  );
}

/** Milliseconds that a player needs to notice that the match has begun. */
const ARRIVAL_MS = 500;
/**
 * `startedAt` of the last match that the player has noticed. Reopening its minimized table doesn't block taps again.
 */
let seen = 0;

/**
 * Ignores taps right after a match starts. They were meant for the lobby or for a call that has just been minimized,
 * and would play a card.
 */
function Arrival({ children }: { children: ReactNode }) {
  const dealt = useGameSession((state) => (state.view ? state.startedAt : null));
  const [heard, setHeard] = useState(seen);
  const isDeaf = dealt !== null && dealt !== heard;
  useEffect(() => {
    if (!isDeaf) return;
    const timer = setTimeout(() => {
      seen = dealt;
      setHeard(dealt);
    }, ARRIVAL_MS);
    return () => clearTimeout(timer);
  }, [isDeaf, dealt]);
  return (
    <View style={styles.table}>
      {/* Without `collapsable`, Android would add and remove this native view as the style changes, and re-attach
          the whole table each time. */}
      <View collapsable={false} style={[styles.table, isDeaf && styles.deaf]}>
        {children}
      </View>
      {/* In a browser, nested views can still receive taps despite `pointerEvents: 'none'`, so cover them. */}
      {isDeaf ? <View style={StyleSheet.absoluteFill} /> : null}
    </View>
  );
}

function GameTable({ game }: { game: GameKey }) {
  const Table = gameScreens[game];
  return (
    <MultiTouchContext value>
      <Table />
    </MultiTouchContext>
  );
}

const styles = StyleSheet.create({ table: { flex: 1 }, deaf: { pointerEvents: 'none' } });
