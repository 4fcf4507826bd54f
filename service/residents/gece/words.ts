import { lowerTr } from '../../../src/core/turkish';
import type { SeerEntry } from '../../../src/games/gece/rules/match';
import { GECE_ROLE_NAMES } from '../../../src/games/gece/rules/roles';
import { type GeceView, geceSeatRole, geceVampiresLeft } from '../../../src/games/gece/rules/view';
import { answersTo } from '../smallTalk';
import { type Move, pick, weighedPick } from '../talk';
import { callNames } from '../thoughts';
import {
  accuses,
  claimOf,
  drawSuspect,
  hasRival,
  isAccusation,
  isBelieved,
  isSaved,
  isTrusted,
  type Line,
  lieOf,
  linesOf,
  type Mind,
  othersAlive,
  saysToHaveSaved,
  suspectedBy,
  suspectsOf,
  weightOn,
} from './beliefs';
import { isBare, type Means, meaningOf } from './hearing';
import { GECE_LINES, type GeceLine, type Known, MEANINGS, SEEN } from './lines';
import { type Facts, LATE, reasonsAgainst } from './reasons';

/** Words, and what they mean; nothing from somebody who has nothing to say there. */
type Speech = Move<Means> | undefined;
type Says = (me: Mind) => Speech;

/** What others wait for by day. Of each of these lists somebody says the first that comes to anything. */
const DUE: readonly Says[] = [greetTheDay, comeForward, answerQuestion, contradict, answerAccusation];
/** What somebody thinks of the others' words, and tells of the night. */
const OPINIONS: readonly Says[] = [replyToClaim, replyToSuspicion, replyToRemark, tellFinding];
/** The first thing that they say by themselves, and what they add late in the day. */
const THOUGHTS: readonly Says[] = [lie, followSeer, mentionSleep, suspect];
const AFTERTHOUGHTS: readonly Says[] = [askSilentOne, suspect];
const IN_VOTE: readonly Says[] = [comeForward, answerQuestion, contradict, replyToClaim, stayUnmoved];

/** How likely somebody tells what they know while there is time, and a vampire lies outright. */
const TELLS = 0.1;
const LIES = 0.05;
/** How likely a vampire who is in trouble plays the seer or the doctor. */
const BLUFFS = 0.5;
/** How likely somebody believes another one who says who they are, and joins a suspicion. */
const BELIEVES = 0.2;
const FOLLOWS = 0.4;
/** How likely somebody gives a reason, and tells of the night. */
const NOTICES = 0.7;
const TELLS_OF_NIGHT = 0.6;
/** How likely somebody who tells of the night forgets to have slept, by how many were awake together. */
const SLIPS = [0, 0, 1, 1];

/** For so many seconds the next word belongs to whoever was asked. Whatever people write, it isn't held up for longer. */
const ANSWERS_WITHIN = 9;
const HELD_UP = 18;
/** So long after another resident, those who have something left to say go on; and so many thoughts a day are enough. */
const STILL = 6;
const MOST_THOUGHTS = 2;
/** After so many lines nobody comes back to what was said. */
const STILL_FRESH = 4;

function firstOf(speeches: readonly Says[], me: Mind): Speech {
  for (const speech of speeches) {
    const words = speech(me);
    if (words) return words;
  }
}

export function wordsByDay(me: Mind): Speech {
  if (waitsForAnswer(me)) return;
  const due = firstOf(DUE, me);
  if (due) return { ...due, isAwaited: true };
  const opinion = firstOf(OPINIONS, me);
  if (opinion) return opinion;
  const isThought = (line: Line) => isAccusation(line) || tellsOfNight(line) || line.means.claims;
  const thoughts = linesOf(me, me.view.mySeat, me.view.round).filter(isThought).length;
  if (thoughts === 0) return firstOf(THOUGHTS, me);
  // Who wants to vote has no more to say.
  const isQuiet = me.talk.lasted >= LATE && me.talk.silence >= STILL && me.view.ready!.count === 0;
  return isQuiet && thoughts <= MOST_THOUGHTS ? firstOf(AFTERTHOUGHTS, me) : undefined;
}

/** One word a vote is enough: a plea from whoever is about to be sent away, and from others what is asked of them. */
export function wordsInVote(me: Mind, isInDanger: boolean): Speech {
  const words = isInDanger ? plead(me) : firstOf(IN_VOTE, me);
  return words && { ...words, isAwaited: true };
}

/** One of these lines with what it means; nothing when all have been said in this match. */
function say(me: Mind, kind: GeceLine, who = me.view.mySeat, about: Facts = {}): Speech {
  const { view, talk, rng } = me;
  const { quoted = '', dead = who, role = 'seer' } = about;
  const template = talk.newLine(GECE_LINES[kind], rng);
  if (!template) return;
  const names = callNames(view.seats);
  const facts = {
    '{who}': names[who],
    '{line}': quoted,
    '{dead}': names[dead],
    '{role}': lowerTr(GECE_ROLE_NAMES[role]),
    '{count}': String(geceVampiresLeft(view)),
  };
  return {
    say: template.replace(/\{\w+\}/g, (fact) => facts[fact as keyof typeof facts]),
    line: template,
    means: meaningOf(kind, who, role),
  };
}

/** Talk beside the game. */
function chat({ talk, rng }: Mind, text: string): Speech {
  const line = talk.newLine(answersTo(text, 'playing'), rng);
  return line ? { say: line, line, means: {} } : undefined;
}

const chance = ({ rng }: Mind, share: number) => rng() < share;

/** The first word of a day belongs to whoever has died, or to whoever nobody has to mourn. */
function greetTheDay(me: Mind): Speech {
  const { lastNight, round, myRole } = me.view;
  if (!lastNight || me.said.some((line) => line.round === round)) return;
  if (lastNight.victim !== null) return say(me, 'mourned', lastNight.victim);
  // No doctor praises the doctor.
  return myRole === 'doctor' ? undefined : say(me, 'spared');
}

/** What the living have said today since somebody last spoke. */
function newsFor({ said, view: { mySeat, round, seats } }: Mind): readonly Line[] {
  const since = said.slice(said.findLastIndex(({ seat }) => seat === mySeat) + 1);
  return since.filter((line) => line.round === round && seats[line.seat].alive);
}

const ownRole = ({ view: { myRole } }: Mind): Known | undefined =>
  myRole === 'seer' || myRole === 'doctor' ? myRole : undefined;

/** Who somebody has said to be themselves. */
const ownClaim = (me: Mind) => claimOf(me, me.view.mySeat);

/**
 * One wrong vote and one more night, and the vampires may have won: four are left with one of them, or six with two. Nobody
 * keeps anything back any longer.
 */
const mayBeLast = ({ view }: Mind) => view.aliveCount - 2 <= 2 * geceVampiresLeft(view);

/** One vampire who plays a role is enough, and nobody can play whose card has been seen. */
const mayPlay = (me: Mind, role: Known) =>
  me.view.pack?.every(({ seat }) => !claimOf(me, seat)) && me.view.seats.every((seat) => seat.role !== role);

/** A seer or doctor who is called for says so. */
function comeForward(me: Mind): Speech {
  const { mySeat } = me.view;
  const isCalled = ({ means: { calls, to = mySeat } }: Line) => calls === ownRole(me) && to === mySeat;
  return ownRole(me) && !ownClaim(me) && newsFor(me).some(isCalled) ? ownUp(me) : undefined;
}

/** No seer or doctor lets another one pass for them, and in the end no vampire lets a real one win. */
function contradict(me: Mind): Speech {
  if (linesOf(me, me.view.mySeat).some(({ means }) => means.kind === 'countered')) return;
  const isMine = (role?: Known) => role && (role === ownRole(me) || (mayBeLast(me) && mayPlay(me, role)));
  const rival = othersAlive(me).find((seat) => isMine(claimOf(me, seat)));
  return rival === undefined ? undefined : say(me, 'countered', rival, { role: claimOf(me, rival) });
}

/** What is said to accusations. To have slept is also said unasked. */
const REPLIES = new Set<GeceLine>(
  Object.values(MEANINGS).flatMap(({ weight, answer }) => (weight && answer && answer !== 'slept' ? answer : [])),
);

/** Whoever is accused answers to the reason, each time to another one, and denies a bare suspicion once a day. */
function answerAccusation(me: Mind): Speech {
  const { mySeat, round } = me.view;
  const attack = newsFor(me).findLast((line) => accuses(line, mySeat));
  if (!attack) return;
  const { answer = 'denied', claims } = attack.means;
  if (claims && mayPlay(me, claims)) return say(me, 'countered', attack.seat, { role: claims });
  // Who has said to be the doctor is no villager any more, and has not slept.
  const reply = ownClaim(me) && ['denied', 'slept', 'shrugged'].includes(answer) ? 'insisted' : answer;
  const said = linesOf(me, mySeat, round).flatMap(({ means }) => means.kind ?? []);
  if (said.includes(reply) || (reply === 'denied' && said.some((kind) => REPLIES.has(kind)))) return;
  return reply === 'explained' ? explain(me) : say(me, reply);
}
/** Who is asked or called by name; or without one whoever has accused the one it is about, or else spoke last. */
function askedBy({ said, talk, view }: Mind, line: Line): number | undefined {
  const { to, about, answer, against, claims, calls } = line.means;
  // Residents leave talk beside the game to people.
  const isChat = talk.guests.includes(line.seat) && !against && !claims && !calls;
  if (to !== undefined) return about || isChat ? to : undefined;
  if (!about) return;
  const canAnswer = (seat: number) =>
    seat !== line.seat && view.seats[seat].alive && !about.includes(seat) && !talk.guests.includes(seat);
  const before = said.slice(0, said.indexOf(line)).filter(({ seat, round }) => round === line.round && canAnswer(seat));
  const accuser =
    answer === 'explained'
      ? (before.findLast((one) => accuses(one, about[0] ?? line.seat)) ?? before.findLast(isAccusation))
      : undefined;
  return (accuser ?? before.at(-1))?.seat ?? view.seats.find(({ seat }) => canAnswer(seat))?.seat;
}

/** Others let a resident who was asked speak first. */
function waitsForAnswer({ talk, view, said, ...me }: Mind): boolean {
  if (talk.pause >= ANSWERS_WITHIN || talk.silence >= HELD_UP) return false;
  const open = said.flatMap((line, at) => {
    const asked = line.round === view.round ? askedBy({ talk, view, said, ...me }, line) : undefined;
    const isOpen = asked !== undefined && view.seats[asked].alive && !talk.guests.includes(asked);
    return isOpen && said.slice(at).every(({ seat }) => seat !== asked) ? asked : [];
  });
  return open.length > 0 && !open.includes(view.mySeat);
}

function answerQuestion(me: Mind): Speech {
  const question = newsFor(me).findLast((line) => askedBy(me, line) === me.view.mySeat);
  return question && answerTo(me, question);
}

/** Most questions are answered by lines of their own. */
function answerTo(me: Mind, question: Line): Speech {
  const { mySeat, round, lastNight, vote } = me.view;
  const { answer, about = [] } = question.means;
  switch (answer) {
    case undefined:
      return chat(me, question.text);
    case 'suspected':
      return judge(me, about);
    case 'explained':
      return explain(me, about[0] ?? question.seat);
    case 'slept':
      if (ownClaim(me)) return reportNight(me, about);
      return say(me, linesOf(me, mySeat, round).some(tellsOfNight) ? 'sleptStill' : 'slept');
    case 'covered':
      return ownClaim(me) ? reportNight(me, about) : say(me, 'introduced');
    case 'introduced':
      if (ownRole(me) && (ownClaim(me) || mayBeLast(me))) return ownUp(me);
      return say(me, ownClaim(me) ? 'insisted' : 'introduced');
    case 'denied':
      return say(me, ownClaim(me) ? 'insisted' : 'denied');
    case 'hurried':
      return say(me, me.said.some((line) => line.round === round && accuses(line, mySeat)) ? 'delayed' : 'hurried');
    case 'secretive': {
      // People vote as they have spoken.
      const voted = vote?.mine ?? suspectedBy(me, mySeat, round - 1).at(-1);
      return voted === undefined ? say(me, 'secretive') : say(me, 'voted', voted);
    }
    case 'present': {
      // Who is told to say something may still owe an answer.
      const isOwed = ({ seat, means }: Line) =>
        seat === question.seat && means.to === mySeat && means.answer !== 'present';
      const owed = newsFor(me).findLast(isOwed);
      return owed ? answerTo(me, owed) : say(me, 'present');
    }
    case 'missed':
    case 'guessed': {
      const dead = lastNight?.victim ?? undefined;
      return dead === undefined ? say(me, 'calm') : say(me, answer, mySeat, { dead });
    }
    default:
      return say(me, answer);
  }
}

/** Whom somebody suspects who is asked, perhaps about these. */
function judge(me: Mind, among: readonly number[]): Speech {
  const { mySeat } = me.view;
  const suspects = suspectsOf(me).filter((seat) => among.length === 0 || among.includes(seat));
  const own = suspects.find((seat) => suspectedBy(me, mySeat).includes(seat));
  const suspect = own ?? weighedPick(suspects, (seat) => 1 + reasonsAgainst(me, seat).length, me.rng);
  const isSure = own !== undefined || among.length !== 1 || knowsVampire(me) || chance(me, FOLLOWS);
  if (suspect !== undefined && isSure) return accuse(me, suspect, own === undefined ? 'suspected' : 'steadfast');
  const other = among.find((seat) => seat !== mySeat);
  return other === undefined ? say(me, 'unsure') : say(me, isTrusted(me, other) ? 'sheltered' : 'hesitated', other);
}

/** Why somebody suspects whom they have named: the one who is meant, or the last one. */
function explain(me: Mind, about?: number): Speech {
  const named = suspectedBy(me, me.view.mySeat);
  const suspect = named.find((seat) => seat === about) ?? named.at(-1);
  const otherwise = ownClaim(me) ? 'insisted' : 'explained';
  if (suspect !== undefined) return accuse(me, suspect, otherwise);
  const { seats, mySeat, vote } = me.view;
  const isWrong = ({ dead, role, seat }: (typeof seats)[number]) =>
    dead && role !== 'vampire' && linesOf(me, mySeat).some((line) => accuses(line, seat));
  if (seats.some(isWrong)) return say(me, 'regretted');
  const hasVoted = typeof vote?.mine === 'number';
  return say(me, hasVoted || ownClaim(me) ? otherwise : 'unaccusing');
}

/** Whoever is believed to be awake at night tells what they did. */
function reportNight(me: Mind, among: readonly number[]): Speech {
  const { lastProtect, mySeat, seerLog } = me.view;
  const seen = seerLog?.findLast(({ seat }) => among.length === 0 || among.includes(seat));
  if (seen) return say(me, seen.role === 'vampire' ? newsOf(me, seen.seat) : 'checked', seen.seat);
  if (seerLog) return say(me, among.length > 0 ? 'unseen' : 'insisted');
  if (lastProtect === null) return say(me, 'insisted');
  if (lastProtect === mySeat) return say(me, 'guarded');
  return say(me, isSaved(me, lastProtect) ? 'saved' : 'covered', lastProtect);
}

const knowsVampire = (me: Mind) =>
  !me.view.pack && othersAlive(me).some((seat) => geceSeatRole(me.view, seat) === 'vampire');

/** How a seer tells of a vampire: for the first time, as another one, or once more. */
function newsOf(me: Mind, vampire: number): GeceLine {
  if (linesOf(me, me.view.mySeat).some((line) => weightOn(line, vampire) === SEEN)) return 'foundStill';
  return ownClaim(me) ? 'foundNext' : 'found';
}

/** What somebody has found out at night, and of whom: the greatest news first. */
function findingsOf(me: Mind): { kind: GeceLine; who: number }[] {
  const { mySeat, lastProtect, seerLog, seats } = me.view;
  const seen = (seerLog ?? []).filter(({ seat }) => seats[seat].alive).reverse();
  const vampires = seen
    .filter(({ role }) => role === 'vampire')
    .map(({ seat }) => ({ kind: newsOf(me, seat), who: seat }));
  const clear = seen.find(({ role }) => role !== 'vampire');
  const hasSavedOther = lastProtect !== null && lastProtect !== mySeat && isSaved(me, lastProtect);
  return [
    ...vampires,
    ...(clear ? [{ kind: 'cleared' as const, who: clear.seat }] : []),
    ...(hasSavedOther ? [{ kind: 'saved' as const, who: lastProtect }] : []),
  ];
}

/** Says who they are, and what it has taught them. */
function ownUp(me: Mind): Speech {
  const [finding] = findingsOf(me);
  if (!finding) return say(me, ownClaim(me) ? 'repeated' : 'admitted', me.view.mySeat, { role: ownRole(me) });
  return say(me, finding.kind === 'cleared' && !ownClaim(me) ? 'revealed' : finding.kind, finding.who);
}

/** The last words of somebody who is about to be sent away, and has nothing to hide any more. */
function plead(me: Mind): Speech {
  if (ownRole(me)) return ownUp(me);
  const open = (['seer', 'doctor'] as const).filter((role) => mayPlay(me, role));
  const role = chance(me, BLUFFS) ? pick(open, me.rng) : undefined;
  if (role === 'doctor') return say(me, 'admitted', me.view.mySeat, { role });
  return role ? say(me, chance(me, 0.5) ? 'found' : 'revealed', drawSuspect(me)) : say(me, 'begged');
}

/**
 * A vampire who has said to be the seer or the doctor sees the village as if it were so, and goes on like a real one: with what
 * they have told of their nights, and with something new each morning.
 */
export function asPlayed(me: Mind): Mind {
  const { mySeat, round, seats, pack } = me.view;
  const role = pack && ownClaim(me);
  if (!role || seats.some((one) => one.dead && one.role === role)) return me;
  const told = linesOf(me, mySeat).filter(({ means }) => means.claims || means.kind === 'cleared');
  const nights = told.flatMap(({ round: night, means }) =>
    Object.entries(means.against ?? {}).map(
      ([seat, weight]): SeerEntry => ({ round: night, seat: Number(seat), role: weight > 0 ? 'vampire' : 'villager' }),
    ),
  );
  const strangers = othersAlive(me).filter((seat) => !pack.some((one) => one.seat === seat));
  const unseen = strangers.filter((seat) => nights.every((night) => night.seat !== seat));
  if (nights.at(-1)?.round !== round && unseen.length > 0)
    nights.push({ round, seat: unseen[round % unseen.length], role: 'villager' });
  // Nobody turns against a friend.
  const roleOf = (seat: number) =>
    nights.findLast((night) => night.seat === seat)?.role ?? (strangers.includes(seat) ? null : 'villager');
  const view: GeceView = {
    ...me.view,
    myRole: role,
    pack: null,
    seats: seats.map((one) => (one.dead ? one : { ...one, role: one.seat === mySeat ? role : roleOf(one.seat) })),
    seerLog: role === 'seer' ? nights : null,
    lastProtect: role === 'doctor' ? (nights.at(-1)?.seat ?? null) : null,
  };
  return { ...me, view };
}

/** One word, and only one, is due to somebody who has just said who they are. */
function replyToClaim(me: Mind): Speech {
  const { mySeat, round, seats, vote } = me.view;
  const heard = me.said.filter((line) => (vote ? line.step === me.talk.step : line.round === round));
  const at = heard.findLastIndex(({ seat, means }) => means.claims && seat !== mySeat && seats[seat].alive);
  if (at < 0) return;
  const { seat: claimant, means } = heard[at];
  const role = means.claims!;
  const since = heard.slice(at + 1);
  const isOpinion = (line: Line) =>
    accuses(line, claimant) || ['trusted', 'believed', 'proven'].includes(line.means.kind ?? '');
  if (since.length > 2 * STILL_FRESH || since.some(isOpinion)) return;
  if (lieOf(me, claimant)) return suspectsOf(me).includes(claimant) ? accuse(me, claimant, 'suspected') : undefined;
  if (ownRole(me) === role || hasRival(me, claimant)) return;
  if (saysToHaveSaved(me, heard[at]) && isBelieved(me, claimant)) return say(me, 'proven', claimant);
  // Whoever was cleared by them leaves the doubts to others.
  if (linesOf(me, claimant).some((line) => weightOn(line, mySeat) < 0)) return;
  const accused = othersAlive(me).find((seat) => accuses(heard[at], seat));
  // In a vote anybody would point at somebody else, and nobody believes whom they have just voted for.
  const isLikely = accused === undefined || (!vote && suspectsOf(me).includes(accused));
  if (!isLikely || vote?.mine === claimant || !chance(me, BELIEVES)) return say(me, 'doubted', claimant, { role });
  return accused === undefined
    ? say(me, 'trusted', claimant, { role })
    : say(me, 'believed', accused, { dead: claimant });
}

/** One of those whom it doesn't concern says something to a suspicion of a person, so that it doesn't fade away. */
function replyToSuspicion(me: Mind): Speech {
  const { mySeat, round } = me.view;
  const today = me.said.filter((line) => line.round === round);
  const at = today.findLastIndex(({ seat }) => me.talk.guests.includes(seat));
  const suspect = at < 0 ? undefined : othersAlive(me).find((seat) => accuses(today[at], seat));
  if (suspect === undefined || today[at].means.claims || suspectedBy(me, mySeat).includes(suspect)) return;
  if (today.slice(at + 1).some(({ seat }) => seat !== suspect && seat !== today[at].seat)) return;
  if (isTrusted(me, suspect)) return say(me, 'sheltered', suspect);
  if (suspectsOf(me).includes(suspect) && !lieOf(me, today[at].seat) && chance(me, FOLLOWS))
    return say(me, isBare(today[at].text) ? 'agreed' : 'convinced', suspect);
  // Who knows a vampire has no doubts about others.
  return knowsVampire(me) ? undefined : say(me, 'hesitated', suspect);
}

/** Somebody takes up what a person has just said beside the game; whoever writes without pause gets no answer. */
function replyToRemark(me: Mind): Speech {
  const fresh = me.said.slice(-STILL_FRESH);
  // What belongs to the game may come first.
  const last = fresh.findLast(({ means }) => !means.kind);
  if (!last || !me.talk.guests.includes(last.seat) || last.round !== me.view.round) return;
  if (fresh.filter(({ seat }) => seat === last.seat).length > STILL_FRESH / 2) return;
  const { to, about, against, claims, calls } = last.means;
  return to !== undefined || about || against || claims || calls ? undefined : chat(me, last.text);
}

/** Whoever pleads in a vote hears from one of those who have voted for them. */
function stayUnmoved(me: Mind): Speech {
  const mine = me.view.vote?.mine ?? undefined;
  const heard = me.said.filter(({ step }) => step === me.talk.step);
  const hasPleaded = heard.some(({ seat }) => seat === mine);
  if (mine === undefined || !hasPleaded || heard.some(({ means }) => means.kind === 'unmoved')) return;
  // Whoever has been convinced says nothing, and votes for somebody else.
  return suspectsOf(me).includes(mine) ? say(me, 'unmoved', mine) : undefined;
}

/** What is new of the night, from whoever is known by now or can't keep it back any longer. */
function tellFinding(me: Mind): Speech {
  const { mySeat, round } = me.view;
  if (!ownClaim(me) && !chance(me, mayBeLast(me) ? 1 : TELLS)) return;
  // Of a vampire they tell each day.
  const linesFor = (kind: GeceLine) => linesOf(me, mySeat, kind.startsWith('found') ? round : undefined);
  const finding = findingsOf(me).find(({ kind, who }) => linesFor(kind).every((line) => weightOn(line, who) === 0));
  return finding && say(me, finding.kind, finding.who);
}

/** A vampire lies outright. The next death proves it, so the last one doesn't dare. */
function lie(me: Mind): Speech {
  const dares = me.view.pack && me.view.pack.length > 1 && mayPlay(me, 'seer') && chance(me, LIES);
  return dares ? say(me, 'found', drawSuspect(me)) : undefined;
}

/** What a seer has seen who has died since, or may still be lying. */
function followSeer(me: Mind): Speech {
  const { mySeat, seats } = me.view;
  const isDead = (seat: number) => seats[seat].dead && seats[seat].role === 'seer';
  const suspects = suspectsOf(me).filter((seat) => !suspectedBy(me, mySeat).includes(seat));
  const told = me.said.findLast(
    (line) => line.seat !== mySeat && !lieOf(me, line.seat) && suspects.some((seat) => weightOn(line, seat) === SEEN),
  );
  const vampire = suspects.find((seat) => told && accuses(told, seat));
  if (told && vampire !== undefined)
    return (
      say(me, isDead(told.seat) ? 'recalled' : 'believed', vampire, { dead: told.seat }) ?? say(me, 'agreed', vampire)
    );
  const cleared = me.said.find((line) => isDead(line.seat) && othersAlive(me).some((seat) => weightOn(line, seat) < 0));
  const clear = othersAlive(me).find((seat) => cleared && weightOn(cleared, seat) < 0);
  if (!cleared || clear === undefined || me.said.some(({ means }) => means.kind === 'vouched')) return;
  return say(me, 'vouched', clear, { dead: cleared.seat });
}

const tellsOfNight = ({ means: { kind } }: Line) => kind === 'slept' || kind === 'sleptStill' || kind === 'awake';

/** One after the other, or all of them, they would bore the village to sleep. */
function mentionSleep(me: Mind): Speech {
  const { round, aliveCount, mySeat, pack, nightAction } = me.view;
  const told = me.said.filter((line) => line.round === round).map(tellsOfNight);
  const isTold = told.at(-1) || told.filter(Boolean).length > aliveCount / 3;
  const hasTold = ownClaim(me) || linesOf(me, mySeat).some(tellsOfNight);
  if (isTold || hasTold || me.talk.lasted >= LATE || !chance(me, TELLS_OF_NIGHT)) return;
  return say(me, chance(me, SLIPS[pack?.length ?? Number(nightAction !== null)]) ? 'awake' : 'slept');
}

/** Accuses somebody with a reason, if there is any, or else in such words. */
function accuse(me: Mind, who: number, otherwise: GeceLine): Speech {
  const reason = weighedPick(reasonsAgainst(me, who), ({ kind }) => MEANINGS[kind]?.weight ?? 1, me.rng);
  return (reason && say(me, reason.kind, who, reason)) ?? say(me, otherwise, who);
}

function suspect(me: Mind): Speech {
  const who = drawSuspect(me);
  const { round, mySeat, aliveCount } = me.view;
  const isNamed = me.said.some((line) => line.round === round && line.seat !== mySeat && accuses(line, who));
  const thought = isNamed && chance(me, FOLLOWS) ? 'agreed' : aliveCount > 3 ? 'suspected' : 'cornered';
  return chance(me, NOTICES) ? accuse(me, who, thought) : say(me, thought, who);
}

/** Nobody should be voted out before anybody has talked to them. */
function askSilentOne(me: Mind): Speech {
  const silent = othersAlive(me).filter((seat) =>
    me.said.every((line) => line.seat !== seat && line.means.to !== seat),
  );
  return silent.length === 1 ? say(me, 'asked', silent[0]) : undefined;
}
