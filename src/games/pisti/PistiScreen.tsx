/*
 * Plugs the pişti table into the shared match screen, together with its rules text, sounds and
 * backdrop. The match component reads the current view from the session, draws the table from it
 * and derives the rows of the end card.
 */
import { useMemo } from 'react';
import { useGameSession } from '../../core/service/gameSession';
import { GAME_THEME } from '../../table/gameLooks';
import { MatchEndCard } from '../../table/match/MatchEndCard';
import { type MatchEndExits, MatchScreen, useMatchView } from '../../table/match/MatchScreen';
import { scoreRows } from '../../table/match/scoreRows';
import { PistiBackdrop } from './Felt';
import { PistiTableView } from './PistiTable';
import { RULES } from './rules/rulesText';
import type { PistiView } from './rules/view';
import { PISTI_SOUNDS } from './sounds';

export const PistiScreen = () => (
  <MatchScreen game="pisti" rules={RULES} sounds={PISTI_SOUNDS} background={<PistiBackdrop />} Match={Match} />
);

function Match(exits: MatchEndExits) {
  const view = useMatchView<PistiView>('pisti');
  const roster = useGameSession((session) => session.roster);
  const end = useGameSession((session) => session.end);
  // Without a view there is no table, and the end card gets undefined rows. The check sits inside
  // the memo because hooks must run on every render.
  const rows = useMemo(() => (view ? scoreRows(view, roster, end) : undefined), [view, roster, end]);
  return (
    <>
      {view ? <PistiTableView view={view} roster={roster} /> : null}
      <MatchEndCard
        rows={rows}
        subtitle={view ? `${view.target} puana kadar oynandı` : undefined}
        accent={GAME_THEME.pisti.main}
        {...exits}
      />
    </>
  );
}
