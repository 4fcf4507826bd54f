/*
 * Shows this game inside the shared match screen: the table once a view exists, and the end card
 * filled from that view, the roster and the session's result.
 */
import { useGameSession } from '../../core/service/gameSession';
import { GAME_THEME } from '../../table/gameLooks';
import { MatchEndCard } from '../../table/match/MatchEndCard';
import { type MatchEndExits, MatchScreen, useMatchView } from '../../table/match/MatchScreen';
import { getEndCardContent } from './endCardContent';
import { RenkTable } from './RenkTable';
import { RULES } from './rules/rulesText';
import type { RenkView } from './rules/view';
import { RENK_SOUNDS } from './sounds';

export const RenkAtakScreen = () => <MatchScreen game="renk" rules={RULES} sounds={RENK_SOUNDS} Match={Match} />;

function Match(exits: MatchEndExits) {
  const view = useMatchView<RenkView>('renk');
  const roster = useGameSession((session) => session.roster);
  const extra = useGameSession((session) => session.result?.table?.extra);
  // Spreading a null view adds no props. `accent` and `exits` come last and win over the content's
  // own props.
  return (
    <>
      {view ? <RenkTable view={view} roster={roster} /> : null}
      <MatchEndCard {...(view && getEndCardContent(view, roster, extra))} accent={GAME_THEME.renk.main} {...exits} />
    </>
  );
}
