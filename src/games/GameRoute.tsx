import type { NativeStackScreenProps } from '@react-navigation/native-stack';
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { GAME_KEYS, type GameKey, isNewGame } from '../core/catalog';
import type { RootStackParamList } from '../core/routes';
import { useGameSession } from '../core/service/gameSession';
import { useAppStore } from '../core/store';
import { resetToLobby } from '../table/match/gameExit';
import { ThumbsRest } from '../ui/OtherThumb';
import { gameScreens } from './gameScreens';

type GameRouteProps = NativeStackScreenProps<RootStackParamList, 'Game'>;

/** Every game is played under this one route. */
export function GameRoute({ navigation }: GameRouteProps) {
  const running = useAppStore((state) => state.game?.gameType);
  const shown = useRef<string>('okey101');
  // Leaving clears the game a moment before the screen is gone; until then the same table stays.
  if (running) shown.current = running;

  // The start was withdrawn at its last moment.
  const waits = useAppStore((state) => state.lobbyTable !== null);
  useEffect(() => {
    if (waits) resetToLobby(navigation);
  }, [waits, navigation]);

  const game = shown.current;
  if (isNewGame(game)) return <NewGameScreen gameType={game} />;
  return <GameTable game={game === 'okey' ? 'okey' : 'okey101'} />;
}

/** A game that the service plays. What its session says counts. */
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

/** What a player needs to see that the match has begun. */
const ARRIVAL_MS = 500;
/** The start of the last match that a player has seen so. Made small and opened again, its table hears at once. */
let seen = 0;

/** Taps that were meant for the lobby, or for a call that has just become small, would play a card of the new match. */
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
      {/* A view that Android had left out would come in and go again, and with it the table would be hung anew, twice. */}
      <View collapsable={false} style={[styles.table, isDeaf && styles.deaf]}>
        {children}
      </View>
      {/* In a browser what lies deep in a deaf view may still hear. */}
      {isDeaf ? <View style={StyleSheet.absoluteFill} /> : null}
    </View>
  );
}

function GameTable({ game }: { game: GameKey }) {
  const Table = gameScreens[game];
  return (
    <ThumbsRest value>
      <Table />
    </ThumbsRest>
  );
}

const styles = StyleSheet.create({ table: { flex: 1 }, deaf: { pointerEvents: 'none' } });
