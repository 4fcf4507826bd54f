import type { NativeStackScreenProps } from '@react-navigation/native-stack';
import { useEffect, useRef } from 'react';
import { View } from 'react-native';
import { GAME_KEYS, type GameKey, isNewGame } from '../core/catalog';
import type { RootStackParamList } from '../core/routes';
import { useGameSession } from '../core/service/gameSession';
import { useAppStore } from '../core/store';
import { resetToLobby } from '../table/match/gameExit';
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
  return game && isNewGame(game) ? <GameTable game={game} /> : <View style={{ flex: 1 }} />;
}

function GameTable({ game }: { game: GameKey }) {
  const Table = gameScreens[game];
  return <Table />;
}
