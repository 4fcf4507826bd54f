import type { GameKey } from '../../src/core/catalog';
import type { CasusView } from '../../src/games/casus/rules/view';
import type { CizMatch } from '../../src/games/ciz/rules/match';
import type { CizView } from '../../src/games/ciz/rules/view';
import type { MatchState, SeatView } from '../../src/games/engine';
import type { GeceView } from '../../src/games/gece/rules/view';
import { HOSTED_GAME_DEFINITIONS } from '../../src/games/hosts';
import type { Rng } from '../../src/games/random';
import { chooseCasusMove } from './casus/moves';
import type { ParsedLine as CasusMeans } from './casus/parseLine';
import { chooseCizMove } from './ciz/moves';
import { chooseGeceMove } from './gece/moves';
import type { ParsedLine as GeceMeans } from './gece/parseLine';
import type { MatchTalk, ResidentMove } from './talk';

/** Probability that a resident with something to do acts within a second. */
const MOVE_CHANCE = 0.12;
/** Probability that a resident makes a move with `isAwaited` within a second. */
const AWAITED_MOVE_CHANCE = 0.3;
/** Seconds that everybody gets to read a resident's line before the next one. */
const READING_S = 3;

/** How residents play the games that have no bots. Without residents, nobody could try these games alone. */
const MOVES: Partial<
  Record<GameKey, (view: SeatView, talk: MatchTalk, rng: Rng, state: MatchState) => ResidentMove | null>
> = {
  gece: (view, talk, rng) => chooseGeceMove(view as GeceView, talk as MatchTalk<GeceMeans>, rng),
  // Residents can't see a drawing. Instead, `chooseCizMove` gets the state with the word. It estimates how clear the
  // drawing is, and chance decides who understands it first.
  ciz: (view, talk, rng, state) => chooseCizMove(view as CizView, state as CizMatch, talk, rng),
  casus: (view, talk, rng) => chooseCasusMove(view as CasusView, talk as MatchTalk<CasusMeans>, rng),
};

/** Returns what a resident at this seat does in one second of a match, if anything. */
export function chooseResidentMove(
  game: GameKey,
  state: MatchState,
  seat: number,
  talk: MatchTalk,
  rng: Rng,
): ResidentMove | null {
  const { engine } = HOSTED_GAME_DEFINITIONS[game];
  const hesitation = rng();
  if (engine.kind !== 'phase' || hesitation > AWAITED_MOVE_CHANCE) return null;
  const move = MOVES[game]?.(engine.viewFor(state, seat), talk, rng, state);
  if (!move || hesitation > (move.isAwaited ? AWAITED_MOVE_CHANCE : MOVE_CHANCE)) return null;
  // A move with a chat line waits until everybody has had time to read the last line by a resident.
  return move.say && talk.silence < READING_S ? null : move;
}
