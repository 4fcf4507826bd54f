/*
 * Plugs the rules text, sounds, backdrop and match component of Batak into the shared match
 * screen. The match component reads the view, the roster and the match's end from the session,
 * then draws the table and, after it, the end card.
 */
import { useMemo } from 'react';
import { useGameSession } from '../../core/service/gameSession';
import { GAME_THEME } from '../../table/gameLooks';
import { MatchEndCard } from '../../table/match/MatchEndCard';
import { type MatchEndExits, MatchScreen, useMatchView } from '../../table/match/MatchScreen';
import { BatakTableView } from './BatakTable';
import { BatakBackdrop } from './Felt';
import { RULES } from './rules/rulesText';
import type { BatakView } from './rules/view';
import { BATAK_SOUNDS } from './sounds';
import { getEndCardContent } from './tableTexts';

export const BatakScreen = () => (
  <MatchScreen game="batak" rules={RULES} sounds={BATAK_SOUNDS} background={<BatakBackdrop />} Match={Match} />
);

function Match(exits: MatchEndExits) {
  const view = useMatchView<BatakView>('batak');
  const roster = useGameSession((session) => session.roster);
  const end = useGameSession((session) => session.end);
  // Stays undefined until the first view arrives. Spreading undefined into the end card simply
  // adds no props.
  const result = useMemo(() => (view ? getEndCardContent(view, roster, end) : undefined), [view, roster, end]);
  return (
    <>
      {view ? <BatakTableView view={view} roster={roster} /> : null}
      <MatchEndCard {...result} accent={GAME_THEME.batak.main} {...exits} />
    </>
  );
}
