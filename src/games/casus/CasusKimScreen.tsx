import { useMemo } from 'react';
import { StyleSheet, View } from 'react-native';
import { type GameSessionState, useGameSession } from '../../core/service/gameSession';
import { GAME_THEME } from '../../table/gameLooks';
import { GameFrame } from '../../table/match/GameFrame';
import { useGameExit } from '../../table/match/gameExit';
import { MatchEndCard, type MatchEndRow } from '../../table/match/MatchEndCard';
import { useTableSounds } from '../../table/match/tableSounds';
import { CasusTable } from './CasusTable';
import { CASUS_RULES } from './rules/rulesText';
import { type CasusView, casusResultText } from './rules/view';
import { CASUS_SOUNDS } from './sounds';
import { isActiveSeat } from './viewTexts';

const isCasus = (view: GameSessionState['view']): view is CasusView => view?.gameType === 'casus';

export function CasusKimScreen() {
  const view = useGameSession((session) => session.view);
  const stake = useGameSession((session) => session.stake);
  const { minimize, leave, close, backToLobby, leaving } = useGameExit();
  useTableSounds(CASUS_SOUNDS);
  const casus = isCasus(view) ? view : null;
  const rows = useMemo(() => (casus ? endRows(casus) : undefined), [casus]);

  if (leaving) return <View style={styles.fill} />;
  return (
    <GameFrame
      game="casus"
      rules={CASUS_RULES}
      dark={false}
      onMinimize={minimize}
      onLeave={leave}
      isOut={casus ? !casus.matchOver && !isActiveSeat(casus, casus.mySeat) : false}
      pot={casus ? stake * casus.players.length : undefined}
    >
      {casus ? <CasusTable view={casus} /> : <View style={styles.fill} />}
      <MatchEndCard
        rows={rows}
        subtitle={casus?.result ? casusResultText(casus) : undefined}
        accent={GAME_THEME.casus.main}
        onLobby={backToLobby}
        onClose={close}
      />
    </GameFrame>
  );
}

/** The winners first, and who the spies were. */
function endRows({ result, players, mySeat }: CasusView): MatchEndRow[] | undefined {
  if (!result) return undefined;
  return players
    .map(({ name, left, score }, seat) => ({
      name,
      value: `${result.spies.includes(seat) ? 'Casus' : 'Oyuncu'}${left ? ' · ayrıldı' : ''}`,
      win: score > 0,
      me: seat === mySeat,
    }))
    .sort((a, b) => Number(b.win) - Number(a.win));
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
