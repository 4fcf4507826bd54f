import type { GameKey } from '../src/core/catalog';
import { type CasusView, legalFromView as casusLegal } from '../src/games/casus/rules/view';
import type { CizStroke } from '../src/games/ciz/rules/match';
import { type CizView, legalFromView as cizLegal } from '../src/games/ciz/rules/view';
import { EASY_WORDS, HARD_WORDS } from '../src/games/ciz/rules/words';
import type { SeatView } from '../src/games/engine';
import { type GeceView, legalFromView } from '../src/games/gece/rules/view';
import { HOSTED_GAMES } from '../src/games/hosts';
import type { GameHost } from './gameHost';
import type { Service } from './service';

/** How likely somebody is to act within a second of the evening. */
const QUICKNESS = 0.12;

/** What a seat could do now, one of which is done by chance; an entry without an action is a moment of doubt. */
type Choices = readonly unknown[];

/** The games that people play by talking have no bots. So that one person can try them, the evening's players join in. */
const CHOICES: Partial<Record<GameKey, (view: SeatView) => Choices>> = {
  gece: (view) => geceChoices(view as GeceView),
  ciz: (view) => cizChoices(view as CizView),
  casus: (view) => casusChoices(view as CasusView),
};

function geceChoices(view: GeceView): Choices {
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
  return hasChosen ? [] : choose(legal.seats);
}

/** A resident's drawing is no work of art. */
const MOST_LINES = 14;
const LONG_DOUBT = 24;

function cizChoices(view: CizView): Choices {
  const { pick, stroke, guess } = cizLegal(view);
  if (pick) return view.choices!.map((_, index) => ({ type: 'pick', index }));
  if (stroke) return view.strokes.length < MOST_LINES ? [{ type: 'stroke', s: plainLine() }] : [];
  // Before there is a line only a long word could be told, by its length.
  if (!guess || view.strokes.length === 0) return [];
  const fits = (word: string) =>
    word.length === view.mask.length &&
    view.mask.every((char, at) => char === word[at] || (char === '_' && word[at] !== ' '));
  const guesses = [...EASY_WORDS, ...HARD_WORDS].filter(fits).map((text) => ({ type: 'guess', text }));
  // People who know every word still leave the others their time.
  return [...guesses, ...new Array(Math.max(LONG_DOUBT, guesses.length)).fill(null)];
}

/** From one place to another with a bend. */
function plainLine(): CizStroke {
  const p = Array.from({ length: 6 }, () => 150 + Math.floor(700 * Math.random()));
  return { c: Math.floor(8 * Math.random()), w: 1, e: false, p };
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
      for (const [seat, playerId] of (choicesOf && table.match?.playerIds.entries()) ?? []) {
        if (!state.accounts.get(playerId)?.resident || Math.random() > QUICKNESS) continue;
        const choices = choicesOf!(HOSTED_GAMES[table.gameType].engine.viewFor(table.match!.state, seat));
        const action = choices[Math.floor(Math.random() * choices.length)];
        if (action) host.actFor(table, playerId, action);
      }
    }
  };
  const beat = setInterval(pass, 1000 / settings.pace);
  return () => clearInterval(beat);
}
