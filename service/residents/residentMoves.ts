import type { GameKey } from '../../src/core/catalog';
import { type CasusView, legalFromView as casusLegal } from '../../src/games/casus/rules/view';
import type { CizMatch } from '../../src/games/ciz/rules/match';
import type { CizView } from '../../src/games/ciz/rules/view';
import type { SeatView } from '../../src/games/engine';
import { type GeceLegal, type GeceView, geceSeatRole, legalFromView } from '../../src/games/gece/rules/view';
import { HOSTED_GAMES } from '../../src/games/hosts';
import type { GameHost } from '../gameHost';
import type { Service } from '../service';
import type { HostedState } from '../state';
import { drawingMove, guessOf, HAND_MS, withDrawableWord } from './cizMoves';

/** How likely somebody is to act within a second of the evening. */
const QUICKNESS = 0.12;

/** What a seat could do now, one of which is done by chance; an entry without an action is a moment of doubt. */
type Choices = readonly unknown[];

/** The games that people play by talking have no bots. So that one person can try them, the evening's players join in. */
const CHOICES: Record<GameKey, ((view: SeatView, state: HostedState) => Choices) | null> = {
  // Bots play these.
  okey101: null,
  okey: null,
  renk: null,
  pisti: null,
  batak: null,
  tavla: null,
  gece: (view) => geceChoices(view as GeceView),
  ciz: (view, state) => [guessOf(view as CizView, (state as unknown as CizMatch).word)],
  casus: (view) => casusChoices(view as CasusView),
};

export function geceChoices(view: GeceView): Choices {
  const legal = legalFromView(view);
  if (!legal) return [];
  if (legal.type === 'ready') {
    const ask = { type: 'ready', on: true };
    if (!legal.on) return [];
    // Nobody hurries those who talk, unless somebody else has had enough.
    return view.ready?.count ? [ask] : [ask, ...new Array(9).fill(null)];
  }
  const choose = (seats: readonly number[]) => seats.map((seat) => ({ type: legal.type, seat }));
  // The night waits for vampires who disagree, so the first one who has chosen leads.
  const leader = view.pack?.find(({ target }) => target !== null);
  if (leader && leader.seat !== view.mySeat && leader.target !== view.myTarget) return choose([leader.target!]);
  const hasChosen = view.myTarget !== null || (view.vote?.mine ?? null) !== null;
  if (hasChosen) return [];
  // Residents can't be talked into a vote, so they go by those that lie there already.
  const votesFor = (seat: number) => view.vote?.tally[seat] ?? 0;
  return choose(likelySeats(view, legal).flatMap((seat) => new Array<number>(1 + 2 * votesFor(seat)).fill(seat)));
}

/** What somebody has learned of the others counts: no vampire votes for a friend, and no seer spares one or looks twice. */
function likelySeats(view: GeceView, { type, seats }: GeceLegal): readonly number[] {
  if (view.nightAction === 'protect' && type === 'target') return seats;
  const caught = seats.filter((seat) => geceSeatRole(view, seat) === 'vampire');
  if (type !== 'target' && view.myRole !== 'vampire' && caught.length > 0) return caught;
  const strangers = seats.filter((seat) => geceSeatRole(view, seat) === null);
  return strangers.length > 0 ? strangers : seats;
}

function casusChoices(view: CasusView): Choices {
  const legal = casusLegal(view);
  const all = (type: (typeof legal)[number]['type']) => legal.filter((action) => action.type === type);
  if (view.phase === 'vote') return view.myVote === null ? all('vote') : [];
  // A wrong guess would end the game for everybody, so only a caught spy dares one.
  if (view.phase === 'lastChance') return all('guess');
  const turn = [...all('ask'), ...all('answered')];
  if (turn.length > 0) return turn;
  // Nobody calls a vote that no person has asked for.
  return view.voteRequests > 0 && !view.myVoteRequest ? [...all('callVote'), ...new Array(9).fill(null)] : [];
}

/** Lets the residents at hosted tables play; gives what ends that. */
export function residentMoves({ settings, state }: Service, host: GameHost): () => void {
  if (settings.residents === 0 || settings.pace === 0) return () => {};
  const pass = () => {
    for (const table of state.tables.values()) {
      const choicesOf = CHOICES[table.gameType];
      // A match that is over may be one of another game: its table can have changed since.
      if (!choicesOf || !table.match || table.match.settled) continue;
      for (const [seat, playerId] of table.match.playerIds.entries()) {
        if (!state.accounts.get(playerId)?.resident || Math.random() > QUICKNESS) continue;
        const match = table.match.state;
        const choices = choicesOf(HOSTED_GAMES[table.gameType].engine.viewFor(match, seat), match);
        const action = choices[Math.floor(Math.random() * choices.length)];
        if (action) host.actFor(table, playerId, action);
      }
    }
  };
  const draw = () => {
    for (const table of state.tables.values()) {
      const match = table.gameType === 'ciz' && table.match;
      if (!match || match.settled) continue;
      const drawing = withDrawableWord(match.state as unknown as CizMatch);
      const playerId = match.playerIds[drawing.drawer];
      if (!state.accounts.get(playerId)?.resident) continue;
      match.state = drawing as unknown as HostedState;
      const action = drawingMove(drawing);
      if (action) host.actFor(table, playerId, action);
    }
  };
  const beats = [setInterval(pass, 1000 / settings.pace), setInterval(draw, HAND_MS / settings.pace)];
  return () => {
    for (const beat of beats) clearInterval(beat);
  };
}
