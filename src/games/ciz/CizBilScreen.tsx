/*
 * Puts the drawing game into the common match screen and turns its view into the rows of the end
 * card. The outer component hands `MatchScreen` the fixed parts, the pot and `Match`, which gets
 * the ways out as its props. The outer component, the match and the round pill read the view
 * through `useMatchView` instead of passing it down. Until there is a view, they leave out the
 * pot, the table and the round.
 */
import { useMemo } from 'react';
import { StyleSheet, View } from 'react-native';
import { useGameSession } from '../../core/service/gameSession';
import { GAME_THEME } from '../../table/gameLooks';
import { MatchEndCard, type MatchEndRowData } from '../../table/match/MatchEndCard';
import { type MatchEndExits, MatchScreen, useMatchView } from '../../table/match/MatchScreen';
import { TableText } from '../../table/match/tableText';
import { CizIcon } from './CizIcon';
import { BackdropView, CizTable } from './CizTable';
import { CIZ_TABLE_COLORS, cizTableStyles } from './look';
import { useSeatNameLookup } from './names';
import { rankPlayers } from './rules/ranking';
import { RULES } from './rules/rulesText';
import type { CizView } from './rules/view';
import { CIZ_SOUNDS } from './sounds';

export function CizBilScreen() {
  const view = useMatchView<CizView>('ciz');
  const stake = useGameSession((session) => session.stake);
  return (
    <MatchScreen
      game="ciz"
      rules={RULES}
      sounds={CIZ_SOUNDS}
      dark={false}
      background={BACKDROP}
      right={ROUND_PILL}
      pot={view ? stake * view.players.length : undefined}
      Match={Match}
    />
  );
}

function Match(exits: MatchEndExits) {
  const view = useMatchView<CizView>('ciz');
  // Hooks must run in the same order on every render, so the lookup gets `NOBODY` while there is
  // no view, instead of being skipped.
  const nameOf = useSeatNameLookup(view ?? NOBODY);
  const end = useMemo(() => (view ? getEndCardContent(view, nameOf) : undefined), [view, nameOf]);
  return (
    <>
      {view ? <CizTable view={view} /> : null}
      <MatchEndCard {...end} accent={GAME_THEME.ciz.main} {...exits} />
    </>
  );
}

/**
 * Created once, so that its identity stays the same between renders. No seat has the index -1.
 */
const NOBODY = { players: [], me: -1 };

export function getEndCardContent(
  view: CizView,
  nameOf: (seat: number) => string,
): { rows: MatchEndRowData[]; subtitle?: string } {
  // Without winners, no row is marked as won, `names` is empty and the subtitle is left out.
  // Winners 2 and 0 give "Kazananlar: " and both names in that order.
  const winners = view.winners ?? [];
  const names = winners.map(nameOf).join(', ');
  return {
    rows: (view.ranking ?? rankPlayers(view.players)).map(({ seat, score, left }) => ({
      name: nameOf(seat),
      value: left ? 'ayrıldı' : `${score} puan`,
      win: winners.includes(seat),
      me: seat === view.me,
      seats: [seat],
    })),
    subtitle: names ? `${winners.length > 1 ? 'Kazananlar' : 'Kazanan'}: ${names}` : undefined,
  };
}

/**
 * Reads the view itself, because its one lasting element gets no props that could bring a new
 * round.
 */
function RoundPill() {
  const view = useMatchView<CizView>('ciz');
  if (!view) return null;
  const { round, totalRounds } = view;
  return (
    <View accessible accessibilityLabel={`Tur ${round} / ${totalRounds}`} style={[cizTableStyles.row, styles.round]}>
      <CizIcon name="trophy" size={14} color={CIZ_TABLE_COLORS.deep} />
      <TableText size={11.5} style={[cizTableStyles.digits, styles.roundText]}>
        Tur {Math.min(round, totalRounds)}/{totalRounds}
      </TableText>
    </View>
  );
}

// These elements are created only once. If each render created new ones, every guess would re-render the whole match
// screen.
const BACKDROP = <BackdropView />;
const ROUND_PILL = <RoundPill />;

const styles = StyleSheet.create({
  round: { height: 28, gap: 4, paddingHorizontal: 9, borderRadius: 14, backgroundColor: CIZ_TABLE_COLORS.pale },
  roundText: { color: CIZ_TABLE_COLORS.deep },
});
