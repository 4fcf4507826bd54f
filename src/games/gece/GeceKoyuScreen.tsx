import { useMemo } from 'react';
import { StyleSheet, View } from 'react-native';
import { type GameSessionState, useGameSession } from '../../core/service/gameSession';
import { GAME_THEME } from '../../table/gameLooks';
import { GameFrame } from '../../table/match/GameFrame';
import { useGameExit } from '../../table/match/gameExit';
import { MatchEndCard, type MatchEndRow } from '../../table/match/MatchEndCard';
import { useTableSounds } from '../../table/match/tableSounds';
import { GeceTable } from './GeceTable';
import { GECE_WINNER_NAMES, geceRoleName } from './rules/roles';
import { GECE_RULES } from './rules/rulesText';
import type { GeceView } from './rules/view';
import { GECE_SOUNDS } from './sounds';
import { nameOf } from './viewTexts';

const isGece = (view: GameSessionState['view']): view is GeceView => view?.gameType === 'gece';

export function GeceKoyuScreen() {
  const view = useGameSession((session) => session.view);
  const stake = useGameSession((session) => session.stake);
  const { minimize, leave, close, backToLobby, leaving } = useGameExit();
  useTableSounds(GECE_SOUNDS);
  const gece = isGece(view) ? view : null;
  const rows = useMemo(() => (gece?.matchOver ? endRows(gece) : undefined), [gece]);

  if (leaving) return <View style={styles.fill} />;
  return (
    <GameFrame
      game="gece"
      rules={GECE_RULES}
      onMinimize={minimize}
      onLeave={leave}
      isOut={gece ? !gece.myAlive && !gece.matchOver : false}
      pot={gece ? stake * gece.seats.length : undefined}
    >
      {gece ? <GeceTable view={gece} /> : <View style={styles.fill} />}
      <MatchEndCard
        rows={rows}
        subtitle={gece?.winner ? GECE_WINNER_NAMES[gece.winner] : undefined}
        accent={GAME_THEME.gece.main}
        onLobby={backToLobby}
        onClose={close}
      />
    </GameFrame>
  );
}

/** The winners first, everybody with the role that they had. */
const endRows = (view: GeceView): MatchEndRow[] =>
  [...view.seats]
    .sort((a, b) => b.score - a.score)
    .map(({ seat, role, left, score }) => ({
      name: nameOf(view, seat),
      value: `${geceRoleName(role)}${left ? ' · ayrıldı' : ''}`,
      win: score > 0,
      me: seat === view.mySeat,
    }));

const styles = StyleSheet.create({ fill: { flex: 1 } });
