/*
 * Connects the tavla match to the shared match screen. The session store supplies the view, roster
 * and end; until a view exists, only the end card is rendered, without rows or subtitle. The exits
 * that Match receives as props go straight on to that card.
 */
import { useMemo } from 'react';
import { useWindowDimensions } from 'react-native';
import { useGameSession } from '../../core/service/gameSession';
import { GAME_THEME } from '../../table/gameLooks';
import { MatchEndCard } from '../../table/match/MatchEndCard';
import { type MatchEndExits, MatchScreen, useMatchView } from '../../table/match/MatchScreen';
import { scoreRows } from '../../table/match/scoreRows';
import { hasTwoColumns } from '../../ui/column';
import { TAVLA_RULES } from './rules/rulesText';
import type { TavlaView } from './rules/view';
import { TavlaBackdrop } from './StatusWidgets';
import { TAVLA_SOUNDS } from './sounds';
import { TavlaTable } from './TavlaTable';

export const TavlaScreen = () => (
  <MatchScreen game="tavla" rules={TAVLA_RULES} sounds={TAVLA_SOUNDS} background={<TavlaBackdrop />} Match={Match} />
);

function Match(exits: MatchEndExits) {
  const view = useMatchView<TavlaView>('tavla');
  const roster = useGameSession((session) => session.roster);
  const end = useGameSession((session) => session.end);
  const window = useWindowDimensions();
  // The callback also holds for a score that exactly equals the target: with a target of 5, both 5
  // and 6 pass, and 4 doesn't.
  const rows = useMemo(
    () => (view ? scoreRows(view, roster, end, (score) => score >= view.target) : undefined),
    [view, roster, end],
  );
  return (
    <>
      {view ? <TavlaTable view={view} roster={roster} landscape={hasTwoColumns(window)} /> : null}
      <MatchEndCard
        rows={rows}
        subtitle={view ? scoreLine(view) : undefined}
        accent={GAME_THEME.tavla.main}
        {...exits}
      />
    </>
  );
}

/**
 * Puts the player's own score first, whichever seat that is. With mySeat 1, scores of 2 and 3 for
 * seats 0 and 1 and a target of 5, it gives "Skor 3 – 2 · Maç 5 puana". A seat without a player
 * entry counts as 0.
 */
function scoreLine({ players, mySeat, target }: TavlaView) {
  const score = (seat: number) => players[seat]?.score ?? 0;
  return `Skor ${score(mySeat)} – ${score(1 - mySeat)} · Maç ${target} puana`;
}
