import { useMemo } from 'react';
import { StyleSheet, View } from 'react-native';
import { type GameSessionState, useGameSession } from '../../core/gameSession';
import { GameFrame } from '../../table/GameFrame';
import { useGameExit } from '../../table/gameExit';
import { GAME_THEME } from '../../table/gameLooks';
import { MatchEndCard } from '../../table/MatchEndCard';
import { useTableSounds } from '../../table/tableSounds';
import { PistiBackdrop } from './Felt';
import { PistiTableView } from './PistiTable';
import { RULES } from './rules/rulesText';
import type { PistiView } from './rules/view';
import { PISTI_SOUNDS } from './sounds';
import { type Roster, seatName } from './tableTexts';

const isPisti = (view: GameSessionState['view']): view is PistiView => view?.gameType === 'pisti';

export function PistiScreen() {
  const view = useGameSession((session) => session.view);
  const roster = useGameSession((session) => session.roster);
  const end = useGameSession((session) => session.end);
  const { minimize, leave, close, backToLobby, leaving } = useGameExit();
  useTableSounds(PISTI_SOUNDS);
  const rows = useMemo(() => (isPisti(view) ? endRows(view, roster, end) : undefined), [view, roster, end]);

  if (leaving) return <View style={styles.fill} />;
  return (
    <GameFrame game="pisti" rules={RULES} onMinimize={minimize} onLeave={leave} background={<PistiBackdrop />}>
      {isPisti(view) ? <PistiTableView view={view} roster={roster} /> : <View style={styles.fill} />}
      <MatchEndCard
        rows={rows}
        subtitle={isPisti(view) ? `${view.target} puana kadar oynandı` : undefined}
        accent={GAME_THEME.pisti.main}
        onLobby={backToLobby}
        onClose={close}
      />
    </GameFrame>
  );
}

/** The seats by score. Who has won is what the service says; without a word from it, whoever has most. */
export function endRows(view: PistiView, roster: Roster, end: GameSessionState['end']) {
  const told = end?.summary?.players;
  const outcomes = Array.isArray(told) ? (told as { seat?: number; outcome?: string }[]) : [];
  const top = Math.max(...view.players.map((player) => player.score));
  return view.players
    .map(({ score }, seat) => {
      const outcome = outcomes.find((entry) => entry?.seat === seat)?.outcome;
      return {
        name: seatName(view, roster, seat),
        value: `${score} puan`,
        score,
        me: seat === view.mySeat,
        win: outcome ? outcome === 'win' : score === top,
      };
    })
    .sort((a, b) => b.score - a.score);
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
