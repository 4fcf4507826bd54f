import type { NativeStackScreenProps } from '@react-navigation/native-stack';
import { useRef } from 'react';
import { View } from 'react-native';
import { GAME_KEYS, type GameKey, isNewGame } from '../core/catalog';
import { useGameSession } from '../core/gameSession';
import { useAppStore } from '../core/store';
import { LaterScreen } from '../ui/LaterScreen';
import type { RootStackParamList } from '../ui/routes';
import { gameScreens } from './gameScreens';

type GameRouteProps = NativeStackScreenProps<RootStackParamList, 'Game'>;

/** Every game is played under this one route. */
export function GameRoute(props: GameRouteProps) {
  const running = useAppStore((state) => state.game?.gameType);
  const shown = useRef<string>('okey101');
  // Leaving clears the game a moment before the screen is gone; until then the same table stays.
  if (running) shown.current = running;

  const game = shown.current;
  if (isNewGame(game)) return <NewGameScreen gameType={game} {...props} />;
  return <GameTable game={game === 'okey' ? 'okey' : 'okey101'} {...props} />;
}

/** A game that the service plays. What its session says counts. */
export function NewGameScreen({ gameType, ...props }: GameRouteProps & { gameType: string }) {
  const played = useGameSession((state) => state.gameType) ?? gameType;
  const game = GAME_KEYS.find((key) => key === played);
  return game && isNewGame(game) ? <GameTable game={game} {...props} /> : <View style={{ flex: 1 }} />;
}

function GameTable({ game, ...props }: GameRouteProps & { game: GameKey }) {
  const Table = gameScreens[game] ?? LaterScreen;
  return <Table {...props} />;
}
