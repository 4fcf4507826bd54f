import { useMemo } from 'react';
import { StyleSheet, View } from 'react-native';
import { useGameSession } from '../../core/service/gameSession';
import { GAME_THEME } from '../../table/gameLooks';
import { GameFrame } from '../../table/match/GameFrame';
import { useGameExit } from '../../table/match/gameExit';
import { MatchEndCard, type MatchEndRow } from '../../table/match/MatchEndCard';
import { useTableSounds } from '../../table/match/tableSounds';
import { Text } from '../../table/match/tableText';
import { CizIcon } from './CizIcon';
import { BackdropView, CizTable } from './CizTable';
import { isCizView } from './canvasStore';
import { INK, look } from './look';
import { useSeatNames } from './names';
import { rankPlayers } from './rules/ranking';
import { RULES } from './rules/rulesText';
import type { CizView } from './rules/view';
import { CIZ_SOUNDS } from './sounds';

export function CizBilScreen() {
  const view = useGameSession((session) => session.view);
  const stake = useGameSession((session) => session.stake);
  const { minimize, leave, close, backToLobby, leaving } = useGameExit();
  useTableSounds(CIZ_SOUNDS);
  const ciz = isCizView(view) ? view : null;
  const nameOf = useSeatNames(ciz ?? NOBODY);
  const end = useMemo(() => (ciz ? endOf(ciz, nameOf) : undefined), [ciz, nameOf]);

  if (leaving) return <View style={styles.fill} />;
  return (
    <GameFrame
      game="ciz"
      dark={false}
      rules={RULES}
      background={<BackdropView />}
      right={ciz ? <RoundPill round={ciz.round} total={ciz.totalRounds} /> : null}
      onMinimize={minimize}
      onLeave={leave}
      pot={ciz ? stake * ciz.players.length : undefined}
    >
      {ciz ? <CizTable view={ciz} /> : <View style={styles.fill} />}
      <MatchEndCard {...end} accent={GAME_THEME.ciz.main} onLobby={backToLobby} onClose={close} />
    </GameFrame>
  );
}

const NOBODY = { players: [], me: -1 };

export function endOf(view: CizView, nameOf: (seat: number) => string): { rows: MatchEndRow[]; subtitle?: string } {
  const winners = view.winners ?? [];
  const names = winners.map(nameOf).join(', ');
  return {
    rows: (view.ranking ?? rankPlayers(view.players)).map(({ seat, score, left }) => ({
      name: nameOf(seat),
      value: left ? 'ayrıldı' : `${score} puan`,
      win: winners.includes(seat),
      me: seat === view.me,
    })),
    subtitle: names ? `${winners.length > 1 ? 'Kazananlar' : 'Kazanan'}: ${names}` : undefined,
  };
}

const RoundPill = ({ round, total }: { round: number; total: number }) => (
  <View accessible accessibilityLabel={`Tur ${round} / ${total}`} style={[look.row, styles.round]}>
    <CizIcon name="trophy" size={14} color={INK.deep} />
    <Text size={11.5} style={[look.digits, styles.roundText]}>
      Tur {Math.min(round, total)}/{total}
    </Text>
  </View>
);

const styles = StyleSheet.create({
  fill: { flex: 1 },
  round: { height: 28, gap: 4, paddingHorizontal: 9, borderRadius: 14, backgroundColor: INK.pale },
  roundText: { color: INK.deep },
});
