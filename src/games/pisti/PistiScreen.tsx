import { useMemo } from 'react';
import { StyleSheet, View } from 'react-native';
import { type GameSessionState, useGameSession } from '../../core/service/gameSession';
import { GAME_THEME } from '../../table/gameLooks';
import { GameFrame } from '../../table/match/GameFrame';
import { useGameExit } from '../../table/match/gameExit';
import { MatchEndCard } from '../../table/match/MatchEndCard';
import { scoreRows } from '../../table/match/scoreRows';
import { useTableSounds } from '../../table/match/tableSounds';
import { PistiBackdrop } from './Felt';
import { PistiTableView } from './PistiTable';
import { RULES } from './rules/rulesText';
import type { PistiView } from './rules/view';
import { PISTI_SOUNDS } from './sounds';

const isPisti = (view: GameSessionState['view']): view is PistiView => view?.gameType === 'pisti';

export function PistiScreen() {
  const { minimize, leave, close, backToLobby, leaving } = useGameExit();
  useTableSounds(PISTI_SOUNDS);

  if (leaving) return <View style={styles.fill} />;
  return (
    <GameFrame game="pisti" rules={RULES} onMinimize={minimize} onLeave={leave} background={<PistiBackdrop />}>
      <Match onLobby={backToLobby} onClose={close} />
    </GameFrame>
  );
}

/** What changes with every move, apart from the frame, which stays as it is. */
function Match(exits: { onLobby: () => void; onClose: () => void }) {
  const view = useGameSession((session) => session.view);
  const roster = useGameSession((session) => session.roster);
  const end = useGameSession((session) => session.end);
  const rows = useMemo(() => (isPisti(view) ? scoreRows(view, roster, end) : undefined), [view, roster, end]);
  return (
    <>
      {isPisti(view) ? <PistiTableView view={view} roster={roster} /> : <View style={styles.fill} />}
      <MatchEndCard
        rows={rows}
        subtitle={isPisti(view) ? `${view.target} puana kadar oynandı` : undefined}
        accent={GAME_THEME.pisti.main}
        {...exits}
      />
    </>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
