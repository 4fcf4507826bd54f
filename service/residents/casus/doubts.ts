import { isActive } from '../../../src/games/casus/rules/match';
import type { CasusView } from '../../../src/games/casus/rules/view';
import type { Rng } from '../../../src/games/random';
import type { Talk } from '../talk';
import { hear, type Line, type Means } from './hearing';
import type { Verdict } from './lines';

/** So many answers a spy puts together. */
const SPY_HEARS = 2;
/** What each of them weighs against somebody. */
export const DOUBTS: Readonly<Record<Verdict, number>> = { odd: 4, fits: 3, vague: 2, unclear: 2, silent: 2 };

/** What somebody at the table sees, and everything that was said there. */
export interface Mind {
  view: CasusView;
  talk: Talk<Means>;
  rng: Rng;
  said: readonly Line[];
}

/** People's lines come without a meaning, and are read once. */
export function mindOf(view: CasusView, talk: Talk<Means>, rng: Rng): Mind {
  const said = talk.said as Line[];
  const topicFor = (line: Line) => {
    const asked = talk.asked.find(({ seat, step }) => seat === line.seat && step === line.step);
    return asked && questionOf(said, asked.asker, asked.step)?.means.topic;
  };
  for (const line of said) line.means ??= hear(line, view, topicFor(line));
  return { view, talk, rng, said };
}

/** What the asker has written for the question of this step, before or after choosing whom to ask; nothing when they speak. */
export function questionOf(said: readonly Line[], asker: number, step: number): Line | undefined {
  const lines = said.filter((line) => line.seat === asker && (line.step === step || line.step === step - 1));
  return lines.findLast(({ means }) => means?.topic ?? means?.reply) ?? lines.at(-1);
}

/** Where somebody holds the place to be: a spy goes by what others have told last. */
export function placesLeft({ view, said }: Mind): string[] {
  if (view.place) return [view.place.id];
  const hints = said.flatMap(({ seat, means: { places } }) => (seat !== view.mySeat && places?.size ? places : []));
  return hints.slice(-SPY_HEARS).reduceRight(
    (places, hint) => {
      const left = places.filter((place) => hint.has(place));
      return left.length > 0 ? left : places;
    },
    view.places.map(({ id }) => id),
  );
}

/** What speaks against somebody: their answer, their silence, or that they find fault with an answer that fits. */
export interface Doubt {
  seat: number;
  verdict: Verdict;
  answer?: Line;
}

/** How each answer sounds; to a spy, who doesn't know the place, nothing fits. */
function answersIn({ view, talk, said }: Mind): Doubt[] {
  return talk.asked.flatMap(({ seat, step }): Doubt | Doubt[] => {
    const lines = said.filter((line) => line.seat === seat && line.step === step);
    // Where somebody has called the vote, it may have broken in on a question.
    if (lines.length === 0) return view.finalVote || step < talk.step - 1 ? { seat, verdict: 'silent' } : [];
    const answer = lines.reduce((longest, line) => (line.text.length > longest.text.length ? line : longest));
    const { places } = answer.means;
    // Nobody is blamed for their answer to a question that can't be answered.
    if (!places) return [];
    if (view.place && places.has(view.place.id)) return { seat, verdict: 'fits', answer };
    // Words of their own only ever speak for somebody.
    return { seat, verdict: answer.line ? (places.size > 0 ? 'odd' : 'vague') : 'unclear', answer };
  });
}

/** The worst first. */
export function doubtsIn(me: Mind): Doubt[] {
  const { mySeat, players } = me.view;
  const answers = answersIn(me);
  const fitting = answers.filter(({ verdict }) => verdict === 'fits');
  const faults = me.said.flatMap(({ seat, step, means: { against, over } }): Doubt | [] => {
    const isWrong = fitting.some(({ answer }) => answer === over && against?.includes(answer!.seat));
    return isWrong && step === me.talk.step ? { seat, verdict: 'fits', answer: over } : [];
  });
  // Whoever has been understood once knows the place, in whatever words they go on.
  const isForgiven = ({ seat, verdict }: Doubt) =>
    verdict === 'fits' || (verdict === 'unclear' && fitting.some((one) => one.seat === seat));
  return [...answers.filter((one) => !isForgiven(one)), ...faults]
    .filter(({ seat }) => seat !== mySeat && isActive(players[seat]))
    .sort((one, other) => DOUBTS[other.verdict] - DOUBTS[one.verdict]);
}
