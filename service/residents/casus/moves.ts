import { askTargets, isActive } from '../../../src/games/casus/rules/match';
import { type CasusView, legalFromView } from '../../../src/games/casus/rules/view';
import { type Rng, shuffleWith } from '../../../src/games/random';
import { answersTo, isGrave } from '../smallTalk';
import { type Move, pick, type Talk } from '../talk';
import { DOUBTS, type Doubt, doubtsIn, type Mind, mindOf, placesLeft, questionOf } from './doubts';
import type { Line, Means } from './hearing';
import { AGREED, EVASIVE, placesOf, REASONS, REPLIES, TOPICS, type Topic } from './lines';

/** From the touch that chooses whom one asks to the end of the question, in seconds. */
const ASKING = 10;
/** So many seconds of a vote belong to reasons, before the first resident votes. */
const ARGUING = 16;
/** Until a vote has lasted so long, whoever owes a person an answer gives it before voting. */
const ANSWERING = 25;
/** How likely somebody is within a second to join those who want to vote. */
const JOINS = 0.1;
/** How often somebody says something that fits everywhere, though they hold a place to be the one. */
const SHY = 0.1;
/** How likely somebody still knows what speaks against another one. Whoever names them brings it back. */
const REMEMBERS = 0.12;
/** What a mere feeling weighs at most, beside what speaks against somebody. */
const FEELING = 2;

/** What somebody does who sees this. */
export function casusMove(view: CasusView, talk: Talk<Means>, rng: Rng): Move<Means> | null {
  const me = mindOf(view, talk, rng);
  const legal = legalFromView(view);
  const can = (type: string) => legal.some((action) => action.type === type);
  // A wrong guess would end the game for everybody, so only a caught spy dares one.
  if (view.phase === 'lastChance') {
    return can('guess') ? { action: { type: 'guess', place: pick(placesLeft(me), rng) } } : null;
  }
  if (legal.length === 0) return null;
  if (can('ask')) return ask(me);
  if (can('answered')) return answer(me);
  const hasToVote = can('vote') && view.myVote === null;
  const replied = reply(me);
  const isOwed = replied && !replied.means?.answers?.line;
  if (hasToVote && talk.lasted >= (isOwed ? ANSWERING : ARGUING)) {
    return { action: { type: 'vote', seat: suspectOf(me).seat }, isAwaited: true };
  }
  const words = replied ?? (hasToVote ? argue(me) : null);
  if (words) return words;
  // Nobody calls a vote that no person has asked for.
  const joins = can('callVote') && view.voteRequests > 0 && !view.myVoteRequest && rng() < JOINS;
  return joins ? { action: { type: 'callVote', on: true } } : null;
}

const firstName = ({ view }: Mind, seat: number) => view.players[seat].name.split(' ')[0];

/** One of these lines that was not heard lately. */
function say(me: Mind, lines: readonly string[], means: Means = {}, who = me.view.mySeat, words = '') {
  const line = me.talk.newLine(lines, me.rng);
  const text = line?.replace('{who}', firstName(me, who)).replace('{words}', () => words);
  return text === undefined ? null : { say: text, line, means, isAwaited: true };
}

/** Everybody is asked once before anybody is asked twice, and nothing twice as long as there is anything else. */
function ask(me: Mind): Move<Means> {
  const { view, talk, rng, said } = me;
  const times = (seat: number) => talk.asked.filter((one) => one.seat === seat).length;
  const [seat] = shuffleWith(askTargets(view, view.mySeat), rng).sort((one, other) => times(one) - times(other));
  const asked = talk.asked.map((one) => questionOf(said, one)?.means.topic);
  const fresh = TOPICS.filter((topic) => !asked.includes(topic));
  const topic = pick(fresh.length > 0 ? fresh : TOPICS, rng)!;
  const line = talk.newLine(topic.questions, rng) ?? topic.questions[0];
  const action = { type: 'ask', seat };
  return { action, say: `${firstName(me, seat)}, ${line}`, line, means: { topic }, isAwaited: true };
}

function answer(me: Mind): Move<Means> | null {
  const { view, talk, said } = me;
  const question = questionOf(said, { asker: view.asker!, step: talk.step });
  const { topic, reply: wanted, by } = question?.means ?? {};
  // "Sence kim casus?"
  const isOfSpies = wanted && (by?.includes(view.mySeat) ?? true);
  if (!topic && !isOfSpies && talk.lasted < ASKING) return null;
  // Whoever speaks reads out what the table suggests.
  const asked = question ? topic : TOPICS[view.questions % TOPICS.length];
  const words = isOfSpies ? replyTo(me, question!) : asked && tell(me, asked);
  const otherwise = question && isGrave(question.text) ? answersTo(question.text, 'here') : EVASIVE;
  return { ...(words ?? say(me, otherwise)), action: { type: 'answered' }, isAwaited: true };
}

/** Something that fits the place, or every place. */
function tell(me: Mind, { answers, vague }: Topic): Move<Means> | null {
  const { view, rng } = me;
  const places = placesLeft(me);
  const place = places.length < view.places.length && rng() > SHY ? pick(places, rng) : undefined;
  const fitting = answers.filter((one) => place && placesOf(one).has(place));
  const told = pick(fitting, rng);
  return (told && say(me, told.lines, { places: placesOf(told) })) ?? say(me, vague, { places: new Set() });
}

/** What somebody says who is asked or blamed, or when everybody is asked and nobody has answered yet. */
function reply(me: Mind): Move<Means> | null {
  const { view, talk, said } = me;
  const { mySeat, asker, phase } = view;
  // The table would take it for the question.
  if (mySeat === asker) return null;
  // People first.
  for (const line of [...said].reverse().sort((one, other) => Number(!!one.line) - Number(!!other.line))) {
    const { reply: wanted, by } = line.means;
    const isForMe = by ? by.includes(mySeat) : phase === 'vote' && line.step === talk.step;
    if (!wanted || !isForMe || line.seat === mySeat) continue;
    // One answer is enough for all that somebody has said before it.
    const answers = said.slice(said.indexOf(line)).filter(({ means }) => means.answers?.seat === line.seat);
    const words = answers.some(({ seat }) => seat === mySeat || !by) ? null : replyTo(me, line);
    if (words) return words;
  }
  return null;
}

function replyTo(me: Mind, line: Line): Move<Means> | null {
  const { reply: wanted = 'denied', about, topic } = line.means;
  if (wanted === 'told') {
    const told = tell(me, topic!);
    return told && { ...told, means: { answers: line } };
  }
  if (wanted !== 'suspected' && wanted !== 'cleared') return say(me, REPLIES[wanted], { answers: line });
  if (about === me.view.mySeat) return say(me, REPLIES.denied, { answers: line });
  const suspect =
    about === undefined ? suspectOf(me) : { seat: about, doubts: doubtsIn(me).filter(({ seat }) => seat === about) };
  if (suspect.doubts.length > 0) return blame(me, suspect, line);
  const against = wanted === 'suspected' ? [suspect.seat] : [];
  return say(me, REPLIES[wanted], { answers: line, against }, suspect.seat);
}

/** Each one finds fault with somebody once in a vote. */
function argue(me: Mind): Move<Means> | null {
  const hasSpoken = reasonsIn(me).some(({ seat }) => seat === me.view.mySeat);
  const suspect = suspectOf(me);
  return hasSpoken || suspect.doubts.length === 0 ? null : blame(me, suspect);
}

/** Quotes an answer that nobody has held against them yet, or else agrees; but whoever is asked has to say why. */
function blame(me: Mind, { seat, doubts }: Suspect, answers?: Line): Move<Means> | null {
  const against = reasonsIn(me).filter(({ means }) => means.against!.includes(seat));
  const isNew = ({ answer }: Doubt) => against.every(({ means }) => means.over !== answer);
  const doubt = doubts.find(isNew) ?? (answers && doubts[0]);
  if (!doubt) return say(me, AGREED, { against: [seat] }, seat);
  const { verdict, answer: over } = doubt;
  const reply = verdict === 'fits' ? 'denied' : 'explained';
  const means: Means = { against: [seat], over, reply, by: [seat], answers };
  const words = over?.text ?? '';
  // So much of an answer is quoted that the reason can still be read.
  return say(me, REASONS[verdict], means, seat, words.length > 45 ? `${[...words].slice(0, 40).join('')}…` : words);
}

/** What was said against anybody in this vote. */
const reasonsIn = ({ talk, said }: Mind) =>
  said.filter(({ step, means }) => step === talk.step && means.against?.length);

interface Suspect {
  seat: number;
  doubts: readonly Doubt[];
}

/** Whom somebody holds for the spy, by what they remember and a feeling. */
function suspectOf(me: Mind): Suspect {
  const { view, rng } = me;
  const named = reasonsIn(me).flatMap(({ means }) => means.against!);
  const known = doubtsIn(me).filter(({ seat }) => named.includes(seat) || rng() < REMEMBERS);
  const suspects = view.players.flatMap((player, seat) => {
    if (seat === view.mySeat || !isActive(player)) return [];
    const doubts = known.filter((one) => one.seat === seat);
    return { seat, doubts, weight: (doubts.length > 0 ? DOUBTS[doubts[0].verdict] : 0) + FEELING * rng() };
  });
  return suspects.reduce((worst, one) => (one.weight > worst.weight ? one : worst));
}
