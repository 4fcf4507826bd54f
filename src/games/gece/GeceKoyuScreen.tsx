/*
 * Connects this game to the shared match screen. The outer component hands over rules, sounds and
 * pot, while the inner `Match` draws the table and the end card. Both read the same session view,
 * which can be null, so the table appears once a view exists.
 */
import { useMemo } from 'react';
import { useGameSession } from '../../core/service/gameSession';
import { GAME_THEME } from '../../table/gameLooks';
import { MatchEndCard, type MatchEndRowData } from '../../table/match/MatchEndCard';
import { type MatchEndExits, MatchScreen, useMatchView } from '../../table/match/MatchScreen';
import { GeceTable } from './GeceTable';
import { GECE_WINNER_NAMES, geceRoleName } from './rules/roles';
import { GECE_RULES } from './rules/rulesText';
import type { GeceView } from './rules/view';
import { GECE_SOUNDS } from './sounds';
import { nameOf } from './viewTexts';

export function GeceKoyuScreen() {
  // A player counts as out from their death until the match ends. With a stake of 50 and 8 seats
  // the pot is 400, and without a view it stays undefined.
  const view = useMatchView<GeceView>('gece');
  const stake = useGameSession((session) => session.stake);
  return (
    <MatchScreen
      game="gece"
      rules={GECE_RULES}
      sounds={GECE_SOUNDS}
      isOut={view !== null && !view.myAlive && !view.matchOver}
      pot={view ? stake * view.seats.length : undefined}
      Match={Match}
    />
  );
}

function Match(exits: MatchEndExits) {
  const view = useMatchView<GeceView>('gece');
  // The rows stay undefined until `matchOver` is set. After that, the sorted array is reused until
  // a new view object arrives.
  const rows = useMemo(() => (view?.matchOver ? endRows(view) : undefined), [view]);
  return (
    <>
      {view ? <GeceTable view={view} /> : null}
      <MatchEndCard
        rows={rows}
        subtitle={view?.winner ? GECE_WINNER_NAMES[view.winner] : undefined}
        accent={GAME_THEME.gece.main}
        sides
        {...exits}
      />
    </>
  );
}

/** Returns the rows of the end card: the winners first, each player with their role. */
const endRows = (view: GeceView): MatchEndRowData[] =>
  [...view.seats]
    .sort((a, b) => b.score - a.score)
    .map(({ seat, role, left, score }) => ({
      name: nameOf(view, seat),
      value: `${geceRoleName(role)}${left ? ' · ayrıldı' : ''}`,
      win: score > 0,
      me: seat === view.mySeat,
      seats: [seat],
    }));
