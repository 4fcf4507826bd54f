import { useMemo } from 'react';
import { StyleSheet, View } from 'react-native';
import { type GameSessionState, useGameSession } from '../../core/service/gameSession';
import { GAME_THEME } from '../../table/gameLooks';
import { GameFrame } from '../../table/match/GameFrame';
import { useGameExit } from '../../table/match/gameExit';
import { MatchEndCard } from '../../table/match/MatchEndCard';
import { useTableSounds } from '../../table/match/tableSounds';
import { BatakTableView } from './BatakTable';
import { BatakBackdrop } from './Felt';
import { RULES } from './rules/rulesText';
import type { BatakView } from './rules/view';
import { BATAK_SOUNDS } from './sounds';
import { matchEnd } from './tableTexts';

const isBatak = (view: GameSessionState['view']): view is BatakView => view?.gameType === 'batak';

export function BatakScreen() {
  const view = useGameSession((session) => session.view);
  const roster = useGameSession((session) => session.roster);
  const end = useGameSession((session) => session.end);
  const { minimize, leave, close, backToLobby, leaving } = useGameExit();
  useTableSounds(BATAK_SOUNDS);
  const result = useMemo(() => (isBatak(view) ? matchEnd(view, roster, end) : undefined), [view, roster, end]);

  if (leaving) return <View style={styles.fill} />;
  return (
    <GameFrame game="batak" rules={RULES} onMinimize={minimize} onLeave={leave} background={<BatakBackdrop />}>
      {isBatak(view) ? <BatakTableView view={view} roster={roster} /> : <View style={styles.fill} />}
      <MatchEndCard {...result} accent={GAME_THEME.batak.main} onLobby={backToLobby} onClose={close} />
    </GameFrame>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
