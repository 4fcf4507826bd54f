/*
 * Connects the game to the shared match screen and its end card. The outer component passes the
 * rules, the sounds, the pot and whether the player is out, and `MatchScreen` receives `Match` for
 * the game itself. Both components read the view themselves, and it can be null, so the values
 * taken from it have fallbacks.
 */
import { useMemo } from 'react';
import { useGameSession } from '../../core/service/gameSession';
import { GAME_THEME } from '../../table/gameLooks';
import { MatchEndCard, type MatchEndRowData } from '../../table/match/MatchEndCard';
import { type MatchEndExits, MatchScreen, useMatchView } from '../../table/match/MatchScreen';
import { CasusTable } from './CasusTable';
import { CASUS_RULES } from './rules/rulesText';
import { type CasusView, casusResultText } from './rules/view';
import { CASUS_SOUNDS } from './sounds';
import { isActiveSeat } from './viewTexts';

export function CasusKimScreen() {
  const view = useMatchView<CasusView>('casus');
  const stake = useGameSession((session) => session.stake);
  return (
    <MatchScreen
      game="casus"
      rules={CASUS_RULES}
      sounds={CASUS_SOUNDS}
      dark={false}
      isOut={view !== null && !view.matchOver && !isActiveSeat(view, view.mySeat)}
      pot={view ? stake * view.players.length : undefined}
      Match={Match}
    />
  );
}

function Match(exits: MatchEndExits) {
  const view = useMatchView<CasusView>('casus');
  // Sorted again only when the view changes, not when just the exits do.
  const rows = useMemo(() => (view ? endRows(view) : undefined), [view]);
  return (
    <>
      {view ? <CasusTable view={view} /> : null}
      <MatchEndCard
        rows={rows}
        subtitle={view?.result ? casusResultText(view) : undefined}
        accent={GAME_THEME.casus.main}
        sides
        {...exits}
      />
    </>
  );
}

/** Returns the rows of the end card: the winners first, each player with their role. */
function endRows({ result, players, mySeat }: CasusView): MatchEndRowData[] | undefined {
  // Without a result there are no rows, and the end card gets undefined.
  if (!result) return undefined;
  // A seat is an index in `players`, so the rows must be built before they are sorted. The sort is
  // stable: if seats 1 and 3 of four win, the order is 1, 3, 0, 2.
  return players
    .map(({ name, left, score }, seat) => ({
      name,
      value: `${result.spies.includes(seat) ? 'Casus' : 'Oyuncu'}${left ? ' · ayrıldı' : ''}`,
      win: score > 0,
      me: seat === mySeat,
      seats: [seat],
    }))
    .sort((a, b) => Number(b.win) - Number(a.win));
}
