import { askTargets, isActive } from '../../../src/games/casus/rules/match';
import { type CasusView, legalFromView } from '../../../src/games/casus/rules/view';
import type { Rng } from '../../../src/games/random';
import { type Move, pick, type Talk } from '../talk';
import { DOUBTS, type Doubt, doubtsIn, type Mind, mindOf, placesLeft, questionOf } from './doubts';
import type { Line, Means } from './hearing';
import { AGREED, EVASIVE, placesOf, REASONS, REPLIES, TOPICS, type Topic } from './lines';

/** From the touch that chooses whom one asks to the end of the question, in seconds. */
const ASKING = 10;
/** So many seconds of a vote belong to reasons, before the first resident votes. */
const ARGUING = 12;
/** After so many nobody takes their time any more. */
const HURRY = 23;
/** How likely somebody is within a second to join those who want to vote. */
const JOINS = 0.1;
/** How often somebody says something that fits everywhere, though they hold a place to be the one. */
const SHY = 0.1;
/** How likely a spy is to agree when another one is blamed, rather than to find fault with an answer. */
const AGREES = 0.6;
/** How likely somebody still knows what speaks against another one. Whoever names them brings it back. */
const REMEMBERS = 0.25;
/** What else weighs in a vote: each line against somebody, each vote that they have, and a feeling. */
const NAMED = 1;
const VOTED = 0.5;
const FEELING = 3;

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
  const isLate = talk.lasted > HURRY;
  const words = (!hasToVote || !isLate) && reply(me);
  if (words) return words;
  if (hasToVote) {
    return talk.lasted < ARGUING
      ? argue(me)
      : { action: { type: 'vote', seat: suspectOf(me).seat }, isAwaited: isLate };
  }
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
  const seats = askTargets(view, view.mySeat);
  const fewest = Math.min(...seats.map(times));
  const rarely = seats.filter((seat) => times(seat) === fewest);
  const fresh = TOPICS.filter((topic) => said.every(({ means }) => means.topic !== topic));
  const seat = pick(rarely, rng)!;
  const topic = pick(fresh.length > 0 ? fresh : TOPICS, rng)!;
  const line = talk.newLine(topic.questions, rng) ?? topic.questions[0];
  const action = { type: 'ask', seat };
  return { action, say: `${firstName(me, seat)}, ${line}`, line, means: { topic }, isAwaited: true };
}

/** Whoever has put the question in words of their own is heard; others read out what the table suggests. */
function answer(me: Mind): Move<Means> | null {
  const { view, talk, said } = me;
  const question = questionOf(said, view.asker!, talk.step);
  const { topic, reply: wanted, by = [view.mySeat] } = question?.means ?? {};
  const isPersonal = wanted !== undefined && by.includes(view.mySeat);
  if (!topic && !isPersonal && talk.lasted < ASKING) return null;
  const words = isPersonal
    ? replyTo(me, question!)
    : tell(me, question ? topic : TOPICS[view.questions % TOPICS.length]);
  return { ...(words ?? say(me, EVASIVE)), action: { type: 'answered' }, isAwaited: true };
}

/** Something that fits the place, or every place. */
function tell(me: Mind, topic?: Topic) {
  if (!topic) return null;
  const { view, rng } = me;
  const places = placesLeft(me);
  const place = places.length < view.places.length && rng() > SHY ? pick(places, rng) : undefined;
  const fitting = pick(
    topic.answers.filter((one) => place && placesOf(one).has(place)),
    rng,
  );
  return (
    (fitting && say(me, fitting.lines, { places: placesOf(fitting) })) ?? say(me, topic.vague, { places: new Set() })
  );
}

/** What somebody says who is asked or blamed, or when everybody is asked and nobody has answered yet. */
function reply(me: Mind): Move<Means> | null {
  const { view, talk, said } = me;
  const { mySeat, asker, phase } = view;
  // The table would take it for the question.
  if (mySeat === asker) return null;
  const line = said.findLast(
    ({ seat, step, means: { reply: wanted, by } }) =>
      wanted && seat !== mySeat && step >= talk.step - 1 && (by?.includes(mySeat) ?? phase === 'vote'),
  );
  const isDone = said.some(({ seat, means }) => means.to === line && (seat === mySeat || !line?.means.by));
  return line && !isDone ? replyTo(me, line) : null;
}

function replyTo(me: Mind, to: Line): Move<Means> | null {
  const { reply: wanted = 'denied', about } = to.means;
  if (wanted !== 'suspected' && wanted !== 'cleared') return say(me, REPLIES[wanted], { to });
  if (about === me.view.mySeat) return say(me, REPLIES.denied, { to });
  const { seat, doubts } = about === undefined ? suspectOf(me) : { seat: about, doubts: doubtsOf(me, about) };
  if (doubts.length > 0) return blame(me, doubts[0], to);
  return say(me, REPLIES[wanted], { to, against: wanted === 'suspected' ? [seat] : [] }, seat);
}

/** Each one finds fault with somebody once in a vote. */
function argue(me: Mind): Move<Means> | null {
  const { view, talk, rng, said } = me;
  const reasons = said.filter(({ step, means }) => step === talk.step && means.against?.length);
  if (reasons.some(({ seat }) => seat === view.mySeat)) return null;
  const agree = (seat: number) => say(me, AGREED, { against: [seat] }, seat);
  const blamed = reasons.flatMap(({ means }) => means.against!).find((seat) => seat !== view.mySeat);
  if (blamed !== undefined && !view.place && rng() < AGREES) return agree(blamed);
  const { seat, doubts } = suspectOf(me);
  const fresh = doubts.find(({ answer }) => reasons.every(({ means }) => means.over !== answer));
  return fresh ? blame(me, fresh) : doubts.length > 0 ? agree(seat) : null;
}

/** So much of an answer is quoted that the reason can still be read. */
const quoteOf = (text = '') => (text.length > 45 ? `${[...text].slice(0, 40).join('')}…` : text);

function blame(me: Mind, { seat, verdict, answer: over }: Doubt, to?: Line) {
  const means: Means = { against: [seat], over, reply: verdict === 'fits' ? 'denied' : 'explained', by: [seat], to };
  return say(me, REASONS[verdict], means, seat, quoteOf(over?.text));
}

const doubtsOf = (me: Mind, seat: number) => doubtsIn(me).filter((one) => one.seat === seat);

/** Whom somebody holds for the spy, by what was said, what they remember and a feeling; and what speaks against them. */
function suspectOf(me: Mind): { seat: number; doubts: Doubt[] } {
  const { view, talk, rng, said } = me;
  const named = said.flatMap(({ step, means }) => (step === talk.step && means.against) || []);
  const known = doubtsIn(me).filter(({ seat }) => named.includes(seat) || rng() < REMEMBERS);
  const suspects = view.players.flatMap((player, seat) => {
    if (seat === view.mySeat || !isActive(player)) return [];
    const doubts = known.filter((one) => one.seat === seat);
    const worst = doubts.length > 0 ? DOUBTS[doubts[0].verdict] : 0;
    const lines = named.filter((one) => one === seat).length;
    return { seat, doubts, weight: worst + NAMED * lines + VOTED * player.votes + FEELING * rng() };
  });
  return suspects.reduce((worst, one) => (one.weight > worst.weight ? one : worst));
}
