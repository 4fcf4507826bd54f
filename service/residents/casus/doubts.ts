import { isActive } from '../../../src/games/casus/rules/match';
import type { CasusView } from '../../../src/games/casus/rules/view';
import type { Rng } from '../../../src/games/random';
import type { MatchTalk } from '../talk';
import type { CasusAnswerVerdict } from './lines';
import { type Line, type ParsedLine, parseLine } from './parseLine';

/** How many answers a spy uses to work out the place: the latest ones that give a hint. */
const SPY_HINTS = 2;
/** How much each verdict speaks against a player. "fits" speaks against somebody who has objected to such an answer. */
export const DOUBT_WEIGHTS: Readonly<Record<CasusAnswerVerdict, number>> = {
  odd: 4,
  fits: 3,
  vague: 2,
  unclear: 2,
  silent: 2,
};

/** What a resident knows: their view of the match, and what players have written. */
export interface Mind {
  view: CasusView;
  talk: MatchTalk<ParsedLine>;
  rng: Rng;
  said: readonly Line[];
}

/** Collects what a resident knows. People's lines come without a meaning, so each is parsed here once. */
export function mindOf(view: CasusView, talk: MatchTalk<ParsedLine>, rng: Rng): Mind {
  const said = talk.said as Line[];
  const topicFor = (line: Line) => {
    const question = talk.asked.find(({ seat, step }) => seat === line.seat && step === line.step);
    return question && questionBy(said, question)?.means.topic;
  };
  for (const line of said) line.means ??= parseLine(line, view, topicFor(line));
  return { view, talk, rng, said };
}

/**
 * Returns the line in which the asker has probably written the question, in this step or just before choosing whom to
 * ask. Returns undefined if they wrote nothing during that time.
 */
export function questionBy(said: readonly Line[], { asker, step }: { asker: number; step: number }) {
  const lines = said.filter((line) => line.seat === asker && (line.step === step || line.step === step - 1));
  return lines.findLast(({ means }) => means?.topic ?? means?.reply) ?? lines.at(-1);
}

/**
 * Returns the places that a resident thinks possible. An agent knows the place. A spy goes by the others' latest hints.
 */
export function possibleCasusPlaces({ view, said }: Mind): string[] {
  if (view.place) return [view.place.id];
  const hints = said.flatMap(({ seat, means }) => (seat !== view.mySeat && means.places?.size ? means.places : []));
  const countHints = (id: string) => hints.slice(-SPY_HINTS).filter((places) => places.has(id)).length;
  const places = view.places.map(({ id }) => id);
  const max = Math.max(...places.map(countHints));
  return places.filter((id) => countHints(id) === max);
}

/** A reason to suspect a player: an answer, a silence, or an objection to an answer that fits. */
export interface Doubt {
  seat: number;
  verdict: CasusAnswerVerdict;
  answer?: Line;
}

/** Returns how an answer sounds. To a spy, who doesn't know the place, none fits. */
function verdictOn({ place }: CasusView, { line, means: { places } }: Line): CasusAnswerVerdict | undefined {
  // Nobody is blamed for their answer to a question that residents don't understand.
  if (!places) return undefined;
  if (place && places.has(place.id)) return 'fits';
  // Residents may misread a person's own words, so such an answer never counts as odd.
  return !line ? 'unclear' : places.size > 0 ? 'odd' : 'vague';
}

/** Returns the reasons to suspect the others, strongest first. */
export function doubtsOf({ view, talk, said }: Mind): Doubt[] {
  const answers = talk.asked.flatMap(({ seat, step }): Doubt[] => {
    const lines = said.filter((line) => line.seat === seat && line.step === step);
    const [answer] = lines.sort((one, other) => other.text.length - one.text.length);
    // Players can call a vote before the last question is answered. In that vote, the missing answer doesn't count.
    if (!answer) return view.finalVote || step < talk.step - 1 ? [{ seat, verdict: 'silent' }] : [];
    const verdict = verdictOn(view, answer);
    return verdict ? [{ seat, verdict, answer }] : [];
  });
  const wrongObjections = said.flatMap(({ seat, step, means: { against, over } }): Doubt[] => {
    const isObjection = over && against?.includes(over.seat) && step === talk.step;
    return isObjection && verdictOn(view, over) === 'fits' ? [{ seat, verdict: 'fits', answer: over }] : [];
  });
  // A player whose answer has fitted once probably knows the place, so their unclear answers don't count.
  const isUnderstood = (seat: number) => answers.some((one) => one.seat === seat && one.verdict === 'fits');
  const suspicious = answers.filter(
    ({ seat, verdict }) => verdict !== 'fits' && !(verdict === 'unclear' && isUnderstood(seat)),
  );
  return [...suspicious, ...wrongObjections]
    .filter(({ seat }) => seat !== view.mySeat && isActive(view.players[seat]))
    .sort((one, other) => DOUBT_WEIGHTS[other.verdict] - DOUBT_WEIGHTS[one.verdict]);
}
