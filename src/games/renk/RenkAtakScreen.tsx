import { StyleSheet, View } from 'react-native';
import { type GameSessionState, useGameSession } from '../../core/service/gameSession';
import { GAME_THEME } from '../../table/gameLooks';
import { GameFrame } from '../../table/match/GameFrame';
import { useGameExit } from '../../table/match/gameExit';
import { MatchEndCard } from '../../table/match/MatchEndCard';
import { useTableSounds } from '../../table/match/tableSounds';
import { endFacts } from './endFacts';
import { RenkTable } from './RenkTable';
import { RULES } from './rules/rulesText';
import type { RenkView } from './rules/view';
import { RENK_SOUNDS } from './sounds';

const isRenk = (view: GameSessionState['view']): view is RenkView => view?.gameType === 'renk';

export function RenkAtakScreen() {
  const { minimize, leave, close, backToLobby, leaving } = useGameExit();
  useTableSounds(RENK_SOUNDS);

  if (leaving) return <View style={styles.fill} />;
  return (
    <GameFrame game="renk" rules={RULES} onMinimize={minimize} onLeave={leave}>
      <Match onLobby={backToLobby} onClose={close} />
    </GameFrame>
  );
}

/** What changes with every move, apart from the frame, which stays as it is. */
function Match(exits: { onLobby: () => void; onClose: () => void }) {
  const view = useGameSession((session) => session.view);
  const roster = useGameSession((session) => session.roster);
  return (
    <>
      {isRenk(view) ? <RenkTable view={view} roster={roster} /> : <View style={styles.fill} />}
      <MatchEndCard {...(isRenk(view) && endFacts(view, roster))} accent={GAME_THEME.renk.main} {...exits} />
    </>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
