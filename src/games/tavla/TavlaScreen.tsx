import { useMemo } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { type GameSessionState, useGameSession } from '../../core/service/gameSession';
import { GAME_THEME } from '../../table/gameLooks';
import { GameFrame } from '../../table/match/GameFrame';
import { useGameExit } from '../../table/match/gameExit';
import { MatchEndCard } from '../../table/match/MatchEndCard';
import { scoreRows } from '../../table/match/scoreRows';
import { useTableSounds } from '../../table/match/tableSounds';
import { TAVLA_RULES } from './rules/rulesText';
import type { TavlaView } from './rules/view';
import { TavlaBackdrop } from './StatusWidgets';
import { TAVLA_SOUNDS } from './sounds';
import { TavlaTable } from './TavlaTable';

const isTavla = (view: GameSessionState['view']): view is TavlaView => view?.gameType === 'tavla';

export function TavlaScreen() {
  const { minimize, leave, close, backToLobby, leaving } = useGameExit();
  useTableSounds(TAVLA_SOUNDS);

  if (leaving) return <View style={styles.fill} />;
  return (
    <GameFrame game="tavla" rules={TAVLA_RULES} onMinimize={minimize} onLeave={leave} background={<TavlaBackdrop />}>
      <Match onLobby={backToLobby} onClose={close} />
    </GameFrame>
  );
}

/** What changes with every move, apart from the frame, which stays as it is. */
function Match(exits: { onLobby: () => void; onClose: () => void }) {
  const view = useGameSession((session) => session.view);
  const roster = useGameSession((session) => session.roster);
  const end = useGameSession((session) => session.end);
  const { width, height } = useWindowDimensions();
  const rows = useMemo(
    () => (isTavla(view) ? scoreRows(view, roster, end, (score) => score >= view.target) : undefined),
    [view, roster, end],
  );
  return (
    <>
      {isTavla(view) ? (
        <TavlaTable view={view} roster={roster} landscape={width > height} />
      ) : (
        <View style={styles.fill} />
      )}
      <MatchEndCard
        rows={rows}
        subtitle={isTavla(view) ? scoreLine(view) : undefined}
        accent={GAME_THEME.tavla.main}
        {...exits}
      />
    </>
  );
}

function scoreLine({ players, mySeat, target }: TavlaView) {
  const score = (seat: number) => players[seat]?.score ?? 0;
  return `Skor ${score(mySeat)} – ${score(1 - mySeat)} · Maç ${target} puana`;
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
