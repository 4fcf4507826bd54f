import { foldSearch } from '../../../src/core/turkish';
import { type CasusView, legalFromView } from '../../../src/games/casus/rules/view';
import type { Rng } from '../../../src/games/random';
import { type Move, pick, type Said, type Talk } from '../talk';
import { AGREED, DENIED, EVASIVE, OTHER_TOPICS, placesOf, REASONS, TOPICS, type Verdict } from './lines';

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
/** So many answers a spy puts together. */
const SPY_HEARS = 2;
/** How likely a spy is to agree when another one is blamed, rather than to find fault with an answer. */
const AGREES = 0.6;
/** How likely somebody who is blamed says that it isn't so, rather than to blame another one. */
const DENIES = 0.5;
/** How likely somebody still knows what speaks against another one. Whoever names them brings it back. */
const REMEMBERS = 0.2;
/** What the worst of it weighs in a vote, beside each line against them, each vote that they have, and a feeling. */
const DOUBTS: Readonly<Record<Verdict, number>> = { odd: 4, fits: 3, vague: 2, unclear: 2, silent: 2 };
const NAMED = 1;
const VOTED = 0.5;
const FEELING = 3;

const ANSWERED = [...TOPICS, ...OTHER_TOPICS];

/** Where each line can be said; everywhere when it tells nothing. */
const MEANINGS = new Map(
  ANSWERED.flatMap(({ vague, answers }) => [
    ...vague.map((line) => [foldSearch(line), null] as const),
    ...answers.flatMap((answer) => answer.lines.map((line) => [foldSearch(line), placesOf(answer)] as const)),
  ]),
);
const UNANSWERED = new Set(EVASIVE.map(foldSearch));

const firstName = ({ name }: { name: string }) => name.split(' ')[0];

/** What somebody does who sees this. */
export function casusMove(view: CasusView, talk: Talk, rng: Rng): Move | null {
  const legal = legalFromView(view);
  const can = (type: string) => legal.some((action) => action.type === type);
  if (view.phase === 'vote') {
    if (!can('vote') || view.myVote !== null) return null;
    if (talk.lasted < ARGUING) return argue(view, talk, rng);
    return { action: { type: 'vote', seat: suspectOf(view, talk, rng) }, isAwaited: talk.lasted > HURRY };
  }
  // A wrong guess would end the game for everybody, so only a caught spy dares one.
  if (view.phase === 'lastChance') {
    return can('guess') ? { action: { type: 'guess', place: pick(likelyPlaces(view, talk), rng) } } : null;
  }
  if (can('ask')) {
    const times = (seat: number) => talk.asked.filter((one) => one.seat === seat).length;
    const seats = legal.flatMap((action) => (action.type === 'ask' ? [action.seat] : []));
    const fewest = Math.min(...seats.map(times));
    const seat = pick(
      seats.filter((one) => times(one) === fewest),
      rng,
    )!;
    return {
      action: { type: 'ask', seat },
      say: `${firstName(view.players[seat])}, ${questionOf(talk, rng)}`,
      isAwaited: true,
    };
  }
  if (can('answered')) {
    const question = askedIn(talk.said, view.asker!, talk.step);
    if (!question && talk.lasted < ASKING) return null;
    return { action: { type: 'answered' }, say: answerTo(question, view, talk, rng), isAwaited: true };
  }
  const denial = isSuspected(view, talk) && talk.newLine(DENIED, rng);
  if (denial) return { say: denial, isAwaited: true };
  // Nobody calls a vote that no person has asked for.
  const joins = view.voteRequests > 0 && !view.myVoteRequest && rng() < JOINS;
  return joins && can('callVote') ? { action: { type: 'callVote', on: true } } : null;
}

export const topicOf = (question: string) => ANSWERED.find(({ heard }) => heard.test(foldSearch(question)));

/** One that was not asked yet, if there is any left. */
function questionOf({ said }: Talk, rng: Rng) {
  const asked = said.map(({ text }) => text.includes('?') && topicOf(text));
  const fresh = TOPICS.filter((topic) => !asked.includes(topic));
  return pick(pick(fresh.length > 0 ? fresh : TOPICS, rng)!.questions, rng);
}

/** What the asker has written for the question of this step, before or after choosing whom to ask; nothing when they speak. */
const askedIn = (said: readonly Said[], asker: number, step: number) =>
  said
    .filter((line) => line.seat === asker && (line.step === step || line.step === step - 1))
    .map(({ text }) => text)
    .join(' ');

/** Whoever has put the question in words of their own is heard; others read out what the table suggests. */
function answerTo(question: string, view: CasusView, talk: Talk, rng: Rng) {
  const topic = question ? topicOf(question) : TOPICS[view.questions % TOPICS.length];
  if (!topic) return talk.newLine(EVASIVE, rng);
  const places = likelyPlaces(view, talk);
  const place = places.length < view.places.length && rng() > SHY ? pick(places, rng) : undefined;
  const fitting = topic.answers.filter((answer) => place && placesOf(answer).has(place));
  return (
    talk.newLine(pick(fitting, rng)?.lines ?? [], rng) ?? talk.newLine(topic.vague, rng) ?? talk.newLine(EVASIVE, rng)
  );
}

/** Where somebody holds the place to be: a spy goes by what others have told last. */
function likelyPlaces(view: CasusView, talk: Talk): string[] {
  if (view.place) return [view.place.id];
  const all = view.places.map(({ id }) => id);
  const hints = answersIn(talk).flatMap((answer) => (answer.seat !== view.mySeat && meantBy(answer)) || []);
  return hints.slice(-SPY_HEARS).reduceRight((places, hint) => {
    const left = places.filter((place) => hint.has(place));
    return left.length > 0 ? left : places;
  }, all);
}

interface Answered {
  seat: number;
  step: number;
  text: string;
  question: string;
}

/**
 * What each one has said when they were asked, the longest line of it; nothing for whoever was silent. Nobody is blamed
 * for their answer to a question that can't be answered.
 */
const answersIn = ({ asked, said }: Talk): Answered[] =>
  asked.flatMap(({ asker, seat, step }) => {
    const lines = said.filter((line) => line.seat === seat && line.step === step);
    const text = lines.reduce((longest, line) => (line.text.length > longest.length ? line.text : longest), '');
    return UNANSWERED.has(foldSearch(text)) ? [] : [{ seat, step, text, question: askedIn(said, asker, step) }];
  });

/** Where somebody could say this, as far as anybody here understands it; nothing when it fits everywhere. */
function meantBy({ text, question }: Answered): ReadonlySet<string> | null | undefined {
  const line = foldSearch(text);
  if (MEANINGS.has(line)) return MEANINGS.get(line);
  const alike = topicOf(question)?.answers.filter(({ heard }) => heard.test(line)) ?? [];
  return alike.length > 0 ? new Set(alike.flatMap((answer) => [...placesOf(answer)])) : undefined;
}

/** To a spy, who doesn't know the place, nothing fits. */
function verdictOn({ place }: CasusView, answer: Answered): Verdict {
  if (!answer.text) return 'silent';
  const places = meantBy(answer);
  if (places === null) return 'vague';
  if (place && places?.has(place.id)) return 'fits';
  // Words of their own only ever speak for somebody.
  return MEANINGS.has(foldSearch(answer.text)) ? 'odd' : 'unclear';
}

/** So much of an answer is quoted that the reason can still be read. */
const quoteOf = (text: string) => (text.length > 45 ? `${[...text].slice(0, 40).join('')}…` : text);

/** What follows a name that isn't blamed: "Elif değil, Kaan", "Elif bence temiz". */
const CLEARED = /^((casus|bence) )?(degil|temiz|masum)/;

/** Whether somebody is named in this line, its quotes aside, and not cleared. */
function isAgainst(one: { name: string }, line: string) {
  const words = foldSearch(line.replace(/“.*”/, '')).split(/[^a-z0-9]+/);
  const at = words.indexOf(foldSearch(firstName(one)));
  return at >= 0 && !CLEARED.test(words.slice(at + 1).join(' '));
}

/** Whether somebody was called a spy during the questions, and has said nothing since. */
function isSuspected({ mySeat, asker, players }: CasusView, { said, step }: Talk) {
  const since = said.slice(said.findLastIndex(({ seat }) => seat === mySeat) + 1);
  const lately = since.filter((line) => line.step >= step - 1 && /casus|suphe/.test(foldSearch(line.text)));
  // Whoever asks would be taken at their word: it would be the question.
  return mySeat !== asker && !players[mySeat].out && lately.some(({ text }) => isAgainst(players[mySeat], text));
}

/** What was said in this vote, by whoever names somebody, and the answer that they quote. */
interface Reason {
  by: number;
  against: number;
  quoted: string;
}

function reasonsIn({ players }: CasusView, talk: Talk): Reason[] {
  const answers = answersIn(talk).map(({ text }) => text);
  return talk.said.flatMap(({ seat: by, text: line, step }) => {
    if (step !== talk.step) return [];
    const against = players.findIndex((one, seat) => seat !== by && isAgainst(one, line));
    const quoted = answers.find((text) => line.includes(`“${quoteOf(text)}”`)) ?? '';
    return against < 0 ? [] : [{ by, against, quoted }];
  });
}

/** What speaks against somebody: an answer of theirs, or that they find fault with one that fits. */
interface Doubt {
  seat: number;
  verdict: Verdict;
  answer: Answered;
}

export function doubtsIn(view: CasusView, talk: Talk): Doubt[] {
  const { mySeat, players } = view;
  // Where somebody has called the vote, it may have broken in on a question.
  const isCutOff = ({ text, step }: Answered) => !text && !view.finalVote && step === talk.step - 1;
  const heard = answersIn(talk).filter((answer) => !isCutOff(answer));
  const answers = heard.map((answer) => ({ seat: answer.seat, verdict: verdictOn(view, answer), answer }));
  const fitting = answers.filter(({ verdict }) => verdict === 'fits');
  const faults = reasonsIn(view, talk).flatMap(({ by, against, quoted }) => {
    const wronged = fitting.find(({ seat, answer }) => seat === against && answer.text === quoted);
    return wronged ? [{ ...wronged, seat: by }] : [];
  });
  // Whoever has been understood once knows the place, in whatever words they go on.
  const isForgiven = ({ seat, verdict }: Doubt) =>
    verdict === 'fits' || (verdict === 'unclear' && fitting.some((one) => one.seat === seat));
  return [...answers.filter((one) => !isForgiven(one)), ...faults].filter(
    ({ seat }) => seat !== mySeat && !players[seat].out && !players[seat].left,
  );
}

/** Each one speaks at most once in a vote. */
function argue(view: CasusView, talk: Talk, rng: Rng): Move | null {
  const { mySeat, place, players } = view;
  if (talk.said.some(({ seat, step }) => seat === mySeat && step === talk.step)) return null;
  const reasons = reasonsIn(view, talk);
  const blame = (lines: readonly string[], seat: number, words = ''): Move | null => {
    const line = pick(
      lines.filter((one) => !isHeard(one, talk)),
      rng,
    );
    const say = line?.replace('{who}', firstName(players[seat])).replace('{words}', words);
    return say ? { say, isAwaited: true } : null;
  };
  if (reasons.some(({ against }) => against === mySeat) && rng() < DENIES) return blame(DENIED, mySeat);
  const blamed = reasons.find(({ against }) => against !== mySeat);
  if (blamed && !place && rng() < AGREES) return blame(AGREED, blamed.against);

  const known = doubtsIn(view, talk).filter(() => rng() < REMEMBERS);
  const most = Math.max(...known.map(({ verdict }) => DOUBTS[verdict]));
  const worst = known.filter(({ verdict }) => DOUBTS[verdict] === most);
  const doubt = pick(worst, rng);
  if (!doubt) return null;
  const { seat, verdict, answer } = doubt;
  const isSaid = reasons.some(({ against, quoted }) => against === seat && quoted === answer.text);
  return blame(isSaid ? AGREED : REASONS[verdict], seat, quoteOf(answer.text));
}

/** Whoever repeats another one's turn of phrase sounds like a parrot. */
const isHeard = (line: string, { said }: Talk) =>
  said.some(({ text }) => line.split(/{who}|{words}/).every((part) => text.includes(part)));

/** Whom somebody votes for: what was said, what they remember, and a feeling. */
function suspectOf(view: CasusView, talk: Talk, rng: Rng): number {
  const named = reasonsIn(view, talk).map(({ against }) => against);
  const known = doubtsIn(view, talk).filter(({ seat }) => named.includes(seat) || rng() < REMEMBERS);
  const suspicion = view.players.map(({ votes }, seat) => {
    const doubts = known.filter((one) => one.seat === seat).map(({ verdict }) => DOUBTS[verdict]);
    const lines = named.filter((one) => one === seat).length;
    return Math.max(0, ...doubts) + NAMED * lines + VOTED * votes + FEELING * rng();
  });
  const seats = legalFromView(view).flatMap((action) => (action.type === 'vote' ? [action.seat] : []));
  return seats.reduce((worst, seat) => (suspicion[seat] > suspicion[worst] ? seat : worst));
}
