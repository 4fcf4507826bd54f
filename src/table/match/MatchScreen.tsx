import { type ComponentType, memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { useGameSession } from '../../core/service/gameSession';
import type { SeatView } from '../../games/engine';
import { GameFrame, type GameFrameProps } from './GameFrame';
import { useGameExit } from './gameExit';
import { type TableSoundSet, useTableSounds } from './tableSounds';

/** Returns the match as the player's seat sees it, or null if there is none or it is another game's. */
export function useMatchView<View extends SeatView>(game: View['gameType']): View | null {
  return useGameSession(({ view }) => (view?.gameType === game ? (view as View) : null));
}

/** The ways to leave the end card. */
export interface MatchEndExits {
  onLobby: () => void;
  onClose: () => void;
}

interface MatchScreenProps extends Omit<GameFrameProps, 'onMinimize' | 'onLeave' | 'onBack' | 'children'> {
  sounds: TableSoundSet;
  /** Renders the table and the end card. It re-renders with every move, but the frame around it doesn't. */
  Match: ComponentType<MatchEndExits>;
}

/** The screen of a game that runs only on the service: its frame, its sounds and the ways to leave the table. */
export const MatchScreen = memo(function MatchScreen({ sounds, Match, ...frame }: MatchScreenProps) {
  const { minimize, leave, close, backToLobby, backToTable, leaving } = useGameExit();
  useTableSounds(sounds);
  if (leaving) return <View style={styles.fill} />;
  return (
    <GameFrame {...frame} onMinimize={minimize} onLeave={leave} onBack={backToTable}>
      <Match onLobby={backToLobby} onClose={close} />
    </GameFrame>
  );
});

const styles = StyleSheet.create({ fill: { flex: 1 } });
