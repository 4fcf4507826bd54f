import { askTargets, isActive } from '../../../src/games/casus/rules/match';
import { type CasusView, legalFromView } from '../../../src/games/casus/rules/view';
import { type Rng, shuffleWith } from '../../../src/games/random';
import { isDistress, smallTalkAnswersTo } from '../smallTalk';
import { type MatchTalk, pick, type ResidentMove } from '../talk';
import { DOUBT_WEIGHTS, type Doubt, doubtsOf, type Mind, mindOf, possibleCasusPlaces, questionBy } from './doubts';
import {
  ACCUSATION_LINES,
  AGREEING_ACCUSATION_LINES,
  CASUS_QUESTION_TOPICS,
  type CasusQuestionTopic,
  EVASIVE_ANSWERS,
  placesFittingAnswer,
  SUSPICION_REPLIES,
} from './lines';
import type { Line, ParsedLine } from './parseLine';

/** Seconds that an asker gets to type the question after choosing whom to ask. */
const TYPING_S = 10;
/** Seconds at the start of a vote in which residents only talk, before the first of them votes. */
const ARGUING_S = 16;
/**
 * Seconds at the start of a vote in which residents who owe a person an answer don't vote before they have given it.
 */
const REPLYING_S = 25;
/** Probability that a resident joins a request to vote when they get to act and have nothing else to do. */
const JOIN_CHANCE = 0.1;
/** Probability that a resident says something that fits everywhere, though they have a place in mind. */
const VAGUE_CHANCE = 0.1;
/**
 * Probability that a resident remembers a reason to suspect somebody whom nobody has accused yet in the current step.
 */
const RECALL_CHANCE = 0.12;
/** The most that a gut feeling weighs, on the scale of `DOUBT_WEIGHTS`. */
const MAX_FEELING = 2;

/** Returns what a resident with this view does in one second, if anything. */
export function chooseCasusMove(
  view: CasusView,
  talk: MatchTalk<ParsedLine>,
  rng: Rng,
): ResidentMove<ParsedLine> | null {
  const me = mindOf(view, talk, rng);
  const legal = legalFromView(view);
  const can = (type: string) => legal.some((action) => action.type === type);
  // Residents guess the place only after they were caught as a spy. Before that, a wrong guess would lose the match.
  if (view.phase === 'lastChance') {
    return can('guess') ? { action: { type: 'guess', place: pick(possibleCasusPlaces(me), rng) } } : null;
  }
  if (legal.length === 0) return null;
  if (can('ask')) return askPlayer(me);
  if (can('answered')) return answerAsker(me);
  const hasToVote = can('vote') && view.myVote === null;
  const replied = replyToLine(me);
  const isOwed = replied && !replied.means?.answers?.line;
  if (hasToVote && talk.lasted >= (isOwed ? REPLYING_S : ARGUING_S)) {
    return { action: { type: 'vote', seat: suspectOf(me).seat }, isAwaited: true };
  }
  const speech = replied ?? (hasToVote ? argue(me) : null);
  if (speech) return speech;
  // Residents call a vote only if a person has asked for one.
  const isJoining = can('callVote') && view.voteRequests > 0 && !view.myVoteRequest && rng() < JOIN_CHANCE;
  return isJoining ? { action: { type: 'callVote', on: true } } : null;
}

const firstName = ({ view }: Mind, seat: number) => view.players[seat].name.split(' ')[0];

/** Returns a move that says one of these lines, chosen by `newLine`; null if there is none left. */
function sayLine(me: Mind, lines: readonly string[], means: ParsedLine = {}, who = me.view.mySeat, quote = '') {
  const line = me.talk.newLine(lines, me.rng);
  const text = line?.replace('{who}', firstName(me, who)).replace('{words}', () => quote);
  return text === undefined ? null : { say: text, line, means, isAwaited: true };
}

/**
 * Asks whoever was asked least often, of the players who can be asked now. Chooses a new topic as long as there is one.
 */
function askPlayer(me: Mind): ResidentMove<ParsedLine> {
  const { view, talk, rng, said } = me;
  const timesAsked = (seat: number) => talk.asked.filter((one) => one.seat === seat).length;
  const [seat] = shuffleWith(askTargets(view, view.mySeat), rng).sort(
    (one, other) => timesAsked(one) - timesAsked(other),
  );
  const askedTopics = talk.asked.map((one) => questionBy(said, one)?.means.topic);
  const newTopics = CASUS_QUESTION_TOPICS.filter((topic) => !askedTopics.includes(topic));
  const topic = pick(newTopics.length > 0 ? newTopics : CASUS_QUESTION_TOPICS, rng)!;
  const line = talk.newLine(topic.questions, rng) ?? topic.questions[0];
  const action = { type: 'ask', seat };
  return { action, say: `${firstName(me, seat)}, ${line}`, line, means: { topic }, isAwaited: true };
}

function answerAsker(me: Mind): ResidentMove<ParsedLine> | null {
  const { view, talk, said } = me;
  const question = questionBy(said, { asker: view.asker!, step: talk.step });
  const { topic, reply: replyKind, by } = question?.means ?? {};
  // Whether the question speaks of the spy, as in "Sence kim casus?", and isn't for somebody else.
  const isAboutSpy = replyKind && (by?.includes(view.mySeat) ?? true);
  if (!topic && !isAboutSpy && talk.lasted < TYPING_S) return null;
  // Without a written question, the asker has probably read out the one that the table suggests.
  const askedTopic = question ? topic : CASUS_QUESTION_TOPICS[view.questions % CASUS_QUESTION_TOPICS.length];
  const speech = isAboutSpy ? replyTo(me, question!) : askedTopic && describePlace(me, askedTopic);
  const fallback = question && isDistress(question.text) ? smallTalkAnswersTo(question.text, 'here') : EVASIVE_ANSWERS;
  return { ...(speech ?? sayLine(me, fallback)), action: { type: 'answered' }, isAwaited: true };
}

/**
 * Answers a question about the place. If the resident has a place in mind, the answer fits that place. Otherwise, it
 * fits every place.
 */
function describePlace(me: Mind, { answers, vague }: CasusQuestionTopic): ResidentMove<ParsedLine> | null {
  const { view, rng } = me;
  const places = possibleCasusPlaces(me);
  const place = places.length < view.places.length && rng() > VAGUE_CHANCE ? pick(places, rng) : undefined;
  const fitting = answers.filter((one) => place && placesFittingAnswer(one).has(place));
  const answer = pick(fitting, rng);
  return (
    (answer && sayLine(me, answer.lines, { places: placesFittingAnswer(answer) })) ??
    sayLine(me, vague, { places: new Set() })
  );
}

/**
 * Replies to a line that addresses or accuses this resident. During a vote, also replies to a line that is for nobody
 * in particular, if it has no reply yet.
 */
function replyToLine(me: Mind): ResidentMove<ParsedLine> | null {
  const { view, talk, said } = me;
  const { mySeat, asker, phase } = view;
  // The asker doesn't reply to other lines, because `questionBy` could mistake the reply for the question.
  if (mySeat === asker) return null;
  // Replies to people first, and to the latest lines before older ones.
  for (const line of [...said].reverse().sort((one, other) => Number(!!one.line) - Number(!!other.line))) {
    const { reply: replyKind, by } = line.means;
    const isForMe = by ? by.includes(mySeat) : phase === 'vote' && line.step === talk.step;
    if (!replyKind || !isForMe || line.seat === mySeat) continue;
    // One reply covers everything that the same player has said before it.
    const answers = said.slice(said.indexOf(line)).filter(({ means }) => means.answers?.seat === line.seat);
    const speech = answers.some(({ seat }) => seat === mySeat || !by) ? null : replyTo(me, line);
    if (speech) return speech;
  }
  return null;
}

function replyTo(me: Mind, line: Line): ResidentMove<ParsedLine> | null {
  const { reply: replyKind = 'denied', about, topic } = line.means;
  if (replyKind === 'told') {
    const description = describePlace(me, topic!);
    return description && { ...description, means: { answers: line } };
  }
  if (replyKind !== 'suspected' && replyKind !== 'cleared')
    return sayLine(me, SUSPICION_REPLIES[replyKind], { answers: line });
  if (about === me.view.mySeat) return sayLine(me, SUSPICION_REPLIES.denied, { answers: line });
  const suspect =
    about === undefined ? suspectOf(me) : { seat: about, doubts: doubtsOf(me).filter(({ seat }) => seat === about) };
  if (suspect.doubts.length > 0) return blame(me, suspect, line);
  const against = replyKind === 'suspected' ? [suspect.seat] : [];
  return sayLine(me, SUSPICION_REPLIES[replyKind], { answers: line, against }, suspect.seat);
}

/** Accuses the main suspect if there is a reason, unless this resident has already accused somebody in this vote. */
function argue(me: Mind): ResidentMove<ParsedLine> | null {
  const hasSpoken = accusationsIn(me).some(({ seat }) => seat === me.view.mySeat);
  const suspect = suspectOf(me);
  return hasSpoken || suspect.doubts.length === 0 ? null : blame(me, suspect);
}

/**
 * Accuses the suspect for a reason that seems new in the current step. If there is none, repeats the strongest one when
 * replying to a line, and otherwise agrees with the others.
 */
function blame(me: Mind, { seat, doubts }: Suspect, answers?: Line): ResidentMove<ParsedLine> | null {
  const against = accusationsIn(me).filter(({ means }) => means.against!.includes(seat));
  const isNew = ({ answer }: Doubt) => against.every(({ means }) => means.over !== answer);
  const doubt = doubts.find(isNew) ?? (answers && doubts[0]);
  if (!doubt) return sayLine(me, AGREEING_ACCUSATION_LINES, { against: [seat] }, seat);
  const { verdict, answer: over } = doubt;
  const reply = verdict === 'fits' ? 'denied' : 'explained';
  const means: ParsedLine = { against: [seat], over, reply, by: [seat], answers };
  const quote = over?.text ?? '';
  // Long answers are cut, so that the reason stays readable.
  return sayLine(
    me,
    ACCUSATION_LINES[verdict],
    means,
    seat,
    quote.length > 45 ? `${[...quote].slice(0, 40).join('')}…` : quote,
  );
}

/** Returns the accusations in the current step, such as a vote. */
const accusationsIn = ({ talk, said }: Mind) =>
  said.filter(({ step, means }) => step === talk.step && means.against?.length);

interface Suspect {
  seat: number;
  doubts: readonly Doubt[];
}

/**
 * Returns the player whom a resident suspects most. This depends on the reasons that the resident remembers, and on
 * chance.
 */
function suspectOf(me: Mind): Suspect {
  const { view, rng } = me;
  const accused = accusationsIn(me).flatMap(({ means }) => means.against!);
  const remembered = doubtsOf(me).filter(({ seat }) => accused.includes(seat) || rng() < RECALL_CHANCE);
  const suspects = view.players.flatMap((player, seat) => {
    if (seat === view.mySeat || !isActive(player)) return [];
    const doubts = remembered.filter((one) => one.seat === seat);
    return { seat, doubts, weight: (doubts.length > 0 ? DOUBT_WEIGHTS[doubts[0].verdict] : 0) + MAX_FEELING * rng() };
  });
  return suspects.reduce((worst, one) => (one.weight > worst.weight ? one : worst));
}
