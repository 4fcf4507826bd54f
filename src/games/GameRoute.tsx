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
  const currentGame = useAppStore((state) => state.game?.gameType);
  const shownGame = useRef<string>('okey101');
  // The game can be cleared while this screen is still mounted, for example when the player leaves or loses the seat.
  // Don't switch to another game's screen then.
  if (currentGame) shownGame.current = currentGame;

  // The table can return to its lobby, for example if the start is called off at the last moment. Take the player there
  // too.
  const isInLobby = useAppStore((state) => state.lobbyTable !== null);
  useEffect(() => {
    if (isInLobby) resetToLobby(navigation);
  }, [isInLobby, navigation]);

  const game = shownGame.current;
  if (isNewGame(game)) return <NewGameScreen gameType={game} />;
  return <GameTable game={game === 'okey' ? 'okey' : 'okey101'} />;
}

/** The table of a game that only runs on the service. The session's game type takes precedence over the prop. */
export function NewGameScreen({ gameType }: { gameType: string }) {
  const playedGame = useGameSession((state) => state.gameType) ?? gameType;
  const game = GAME_KEYS.find((key) => key === playedGame);
  if (!game || !isNewGame(game)) return <View style={styles.table} />;
  return (
    <EarlyTapGuard>
      <GameTable game={game} />
    </EarlyTapGuard>
  );
}

/** Milliseconds that a player needs to notice that the match has begun. */
const IGNORE_TAPS_MS = 500;
/**
 * `startedAt` of the last match that the player has noticed. It outlives the screen, so reopening a minimized table
 * doesn't block taps again.
 */
let noticedStart = 0;

/**
 * Ignores taps right after a match has opened. They were probably meant for the lobby, or for a call that has just been
 * minimized, but on the table they could play a card.
 */
function EarlyTapGuard({ children }: { children: ReactNode }) {
  const startedAt = useGameSession((state) => (state.view ? state.startedAt : null));
  const [noticed, setNoticed] = useState(noticedStart);
  const ignoresTaps = startedAt !== null && startedAt !== noticed;
  useEffect(() => {
    if (!ignoresTaps) return;
    const timer = setTimeout(() => {
      noticedStart = startedAt;
      setNoticed(startedAt);
    }, IGNORE_TAPS_MS);
    return () => clearTimeout(timer);
  }, [ignoresTaps, startedAt]);
  return (
    <View style={styles.table}>
      {/* If this view were collapsable, Android would add and remove it whenever the style changes, and re-attach the
          whole table each time. */}
      <View collapsable={false} style={[styles.table, ignoresTaps && styles.deaf]}>
        {children}
      </View>
      {/* In a browser, nested views can still receive taps despite `pointerEvents: 'none'`, so cover them. */}
      {ignoresTaps ? <View style={StyleSheet.absoluteFill} /> : null}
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
