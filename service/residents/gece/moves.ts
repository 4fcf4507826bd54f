import { lowerTr } from '../../../src/core/turkish';
import type { SeerEntry } from '../../../src/games/gece/rules/match';
import { GECE_ROLE_NAMES } from '../../../src/games/gece/rules/roles';
import {
  type GeceView,
  geceSeatRole,
  geceVampiresLeft,
  geceVoteLeaders,
  legalFromView,
} from '../../../src/games/gece/rules/view';
import type { Rng } from '../../../src/games/random';
import { answersTo } from '../smallTalk';
import { type Move, pick, type Talk, weighedPick } from '../talk';
import { callNames } from '../thoughts';
import {
  accuses,
  claimOf,
  hasRival,
  hasSaved,
  isAccusation,
  isBelieved,
  isSaved,
  isTrusted,
  type Line,
  lieOf,
  linesOf,
  type Mind,
  mindOf,
  othersAlive,
  suspectedBy,
  suspectOf,
  suspectsOf,
  weightOn,
} from './beliefs';
import { isBare, type Means, meaningOf } from './hearing';
import { GECE_LINES, type GeceLine, type Known, MEANINGS, SEEN } from './lines';
import { type Facts, LATE, reasonsAgainst } from './reasons';

/** Words, and what they mean; nothing when somebody has nothing to say to it. */
type Speech = Move<Means> | undefined;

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
const SLIPS = [0, 0, 0.65, 1];

/** How much likelier than others somebody who seems to know something is chosen at night, and somebody who was accused. */
const KNOWS = 3;
const ACCUSED = 0.2;
/** In the first night vampires leave people alone: nobody has come to watch. */
const JUST_CAME = 0.001;

/** So many seconds everybody sees that it is night. */
const NIGHTFALL = 3;
/** So many seconds without a word are enough to vote, and so many when others want to. */
const QUIET = 15;
const QUIET_ENOUGH = 7;
/** For so many seconds the next word belongs to whoever was asked something. Whatever people write, it isn't held up for longer. */
const ANSWERS_WITHIN = 9;
const HELD_UP = 18;
/** So long after another resident, those who have something left to say go on. */
const STILL = 6;
/** After so many lines nobody comes back to what was said. */
const STILL_FRESH = 4;
/**
 * This share of all votes is a danger. For so many seconds of a vote whoever is in it is heard out, and for so many after each
 * word nobody votes.
 */
const IN_DANGER = 0.3;
const HEARD_OUT = 16;
const LAST_WORD = 22;
const SINKS_IN = 4;

/** What somebody does who sees this. */
export function geceMove(view: GeceView, talk: Talk<Means>, rng: Rng): Move<Means> | null {
  const legal = legalFromView(view);
  if (!legal) return null;
  const me = mindOf(view, talk, rng);
  if (legal.type === 'target') return atNight(me, legal.seats);
  if (legal.type === 'ready') return byDay(asPlayed(me), legal.on);
  if (legal.type === 'hunt') return { action: { type: 'hunt', seat: suspectOf(me) } };
  return inVote(asPlayed(me));
}

/** The vampires want those gone who seem to know something, the doctor wants them alive, and the seer looks at them. */
function atNight(me: Mind, seats: readonly number[]): Move<Means> | null {
  const { view, talk, rng } = me;
  if (talk.lasted < NIGHTFALL) return null;
  const choose = (seat?: number) => ({ action: { type: 'target', seat }, isAwaited: true });
  // The night waits for vampires who disagree, so the first one who has chosen leads.
  const leader = view.pack?.find(({ target }) => target !== null);
  if (leader && leader.seat !== view.mySeat && leader.target !== view.myTarget) return choose(leader.target!);
  if (view.myTarget !== null) return null;
  const interest = (seat: number) => {
    if (view.pack && view.round === 1 && talk.guests.includes(seat)) return JUST_CAME;
    if (claimOf(me, seat) || linesOf(me, seat).some(({ means }) => means.kind === 'cleared')) return KNOWS;
    // The village may send them away itself.
    const isAccused = me.said.some((line) => line.round === view.round - 1 && accuses(line, seat));
    return view.pack && isAccused ? ACCUSED : 1;
  };
  const strangers = seats.filter((seat) => view.nightAction === 'protect' || geceSeatRole(view, seat) === null);
  return choose(weighedPick(strangers.length > 0 ? strangers : seats, interest, rng));
}

/** Talks until nobody has anything left to say, and then wants to vote. */
function byDay(me: Mind, canBeReady: boolean): Move<Means> | null {
  const { view, talk } = me;
  const due = firstOf(DUE, me);
  if (due) return { ...due, isAwaited: true };
  const thought = waitsForAnswer(me) ? undefined : think(me);
  if (thought) return thought;
  const isAwaited = view.ready!.count > 0;
  const hasAgreed = linesOf(me, view.mySeat, view.round).some(({ means }) => means.kind === 'hurried');
  const isQuiet = Math.min(talk.pause, talk.lasted) >= (isAwaited ? QUIET_ENOUGH : QUIET);
  return canBeReady && (isQuiet || hasAgreed) ? { action: { type: 'ready', on: true }, isAwaited } : null;
}

/** Hears out who is in danger, and votes by what was said. */
function inVote(me: Mind): Move<Means> | null {
  const { view, talk } = me;
  const { voted, voters, mine } = view.vote!;
  const isAwaited = voted > voters / 2;
  const word = speaksInVote(me, view.mySeat) ? undefined : firstOf(isInDanger(me, view.mySeat) ? [plead] : IN_VOTE, me);
  if (word) return { ...word, isAwaited: true };
  if (mine !== null && suspectsOf(me).includes(mine)) return null;
  // The last vote ends the poll at once, and somebody may just have come to the top.
  const isAnybody = view.seats.some(({ seat }) => isInDanger(me, seat));
  if (isAnybody && talk.lasted < (voted === voters - 1 ? LAST_WORD : HEARD_OUT)) return null;
  // What was just said is read first.
  if (talk.pause < SINKS_IN && talk.lasted < HEARD_OUT) return null;
  return { action: { type: 'vote', seat: suspectOf(me) }, isAwaited };
}

const speaksInVote = ({ said, talk }: Mind, speaker: number) =>
  said.some(({ seat, step }) => seat === speaker && step === talk.step);

/** Who is about to be sent away and has not said anything to it. */
function isInDanger(me: Mind, seat: number): boolean {
  const { seats, votes } = geceVoteLeaders(me.view);
  return votes > 0 && votes >= IN_DANGER * me.view.vote!.voters && seats.includes(seat) && !speaksInVote(me, seat);
}

type Says = (me: Mind) => Speech;

function firstOf(speeches: readonly Says[], me: Mind): Speech {
  for (const speech of speeches) {
    const words = speech(me);
    if (words) return words;
  }
}

/** One of these lines with what it means; nothing when all have been said in this match. */
function say(
  me: Mind,
  kind: GeceLine,
  who = me.view.mySeat,
  { line = '', dead = who, role = 'seer' }: Facts = {},
): Speech {
  const { view, talk, rng } = me;
  const template = talk.newLine(GECE_LINES[kind], rng);
  if (!template) return;
  const names = callNames(view.seats);
  const facts = {
    '{who}': names[who],
    '{line}': line,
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

// What others wait for.

/** The first word of a day belongs to whoever has died, or to whoever nobody has to mourn. */
const greetTheDay: Says = (me) => {
  const { lastNight, round, myRole } = me.view;
  if (!lastNight || me.said.some((line) => line.round === round)) return;
  if (lastNight.victim !== null) return say(me, 'mourned', lastNight.victim);
  // No doctor praises the doctor.
  return myRole === 'doctor' ? undefined : say(me, 'spared');
};

/** What the living have said today since somebody last spoke. */
function newsFor({ said, view: { mySeat, round, seats } }: Mind): readonly Line[] {
  const since = said.slice(said.findLastIndex(({ seat }) => seat === mySeat) + 1);
  return since.filter((line) => line.round === round && seats[line.seat].alive);
}

const ownRole = ({ view }: Mind): Known | undefined =>
  view.myRole === 'seer' || view.myRole === 'doctor' ? view.myRole : undefined;

/** A seer or doctor who is called for comes forward. */
const comeForward: Says = (me) => {
  const isCalled = ({ means }: Line) => means.calls === ownRole(me) && (means.to ?? me.view.mySeat) === me.view.mySeat;
  return ownRole(me) && !claimOf(me, me.view.mySeat) && newsFor(me).some(isCalled) ? ownUp(me) : undefined;
};

/** No seer or doctor lets another one pass for them, and in the end no vampire lets a real one win. */
const contradict: Says = (me) => {
  const { mySeat } = me.view;
  if (linesOf(me, mySeat).some(({ means }) => means.kind === 'countered')) return;
  const isMine = (role?: Known) => role && (role === ownRole(me) || (mayBeLast(me) && mayPlay(me, role)));
  const rival = othersAlive(me).find((seat) => isMine(claimOf(me, seat)));
  return rival === undefined ? undefined : say(me, 'countered', rival, { role: claimOf(me, rival) });
};

/** Whoever is accused answers to the reason, and denies a bare suspicion once a day. */
const answerAccusation: Says = (me) => {
  const { mySeat, round } = me.view;
  const attack = newsFor(me).findLast((line) => accuses(line, mySeat));
  if (!attack) return;
  const { answer = 'denied', claims } = attack.means;
  if (claims && mayPlay(me, claims) && chance(me, BLUFFS)) return say(me, 'countered', attack.seat, { role: claims });
  // Who has said to be the doctor is no villager any more, and has not slept.
  const isKnown = claimOf(me, mySeat) && ['denied', 'slept', 'shrugged'].includes(answer);
  const reply = isKnown ? 'insisted' : answer;
  const replies = linesOf(me, mySeat, round).map(({ means }) => means.kind);
  if (
    replies.includes(reply) ||
    (reply === 'denied' && replies.some((kind) => kind && IS_REPLY.has(kind) && !MEANINGS[kind]?.weight))
  )
    return;
  return reply === 'explained' ? explain(me) : say(me, reply);
};
const IS_REPLY = new Set(Object.values(MEANINGS).flatMap(({ answer }) => answer ?? []));

/** Who is asked, called by name, or meant without a name: whoever has accused the one it is about, or else spoke last. */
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
const waitsForAnswer = (me: Mind) =>
  me.talk.pause < ANSWERS_WITHIN &&
  me.talk.silence < HELD_UP &&
  me.said.some((line, at) => {
    const asked = line.round === me.view.round ? askedBy(me, line) : undefined;
    if (asked === undefined || me.talk.guests.includes(asked) || !me.view.seats[asked].alive) return false;
    return me.said.slice(at).every(({ seat }) => seat !== asked);
  });

const answerQuestion: Says = (me) => {
  const question = newsFor(me).findLast((line) => askedBy(me, line) === me.view.mySeat);
  return question && answerTo(me, question);
};

function answerTo(me: Mind, question: Line): Speech {
  const { mySeat, round, lastNight, vote } = me.view;
  const { answer, about = [] } = question.means;
  const role = ownRole(me);
  const isKnown = claimOf(me, mySeat) !== undefined;
  switch (answer) {
    case undefined:
      return chat(me, question.text);
    case 'suspected':
      return judge(me, about);
    case 'explained':
      return explain(me, about[0] ?? question.seat);
    case 'slept':
      if (isKnown) return tellNight(me, about);
      return say(me, linesOf(me, mySeat, round).some(tellsOfNight) ? 'sleptStill' : 'slept');
    case 'introduced':
      return role && (isKnown || mayBeLast(me)) ? ownUp(me) : say(me, isKnown ? 'insisted' : 'introduced');
    case 'denied':
      return say(me, isKnown ? 'insisted' : 'denied');
    case 'hurried':
      return say(me, me.said.some((line) => line.round === round && accuses(line, mySeat)) ? 'delayed' : 'hurried');
    case 'secretive': {
      // People vote as they have spoken.
      const voted = vote?.mine ?? suspectedBy(me, mySeat, round - 1).at(-1);
      return voted === undefined ? say(me, 'secretive') : say(me, 'voted', voted);
    }
    case 'present': {
      // Who is told to say something may still owe an answer.
      const isOwed = (line: Line) => line.seat === question.seat && line.round === round && line.means.to === mySeat;
      const owed = me.said.findLast((line) => line !== question && isOwed(line) && line.means.answer !== 'present');
      return owed ? answerTo(me, owed) : say(me, 'present');
    }
    case 'missed':
    case 'guessed':
      return lastNight && lastNight.victim !== null
        ? say(me, answer, mySeat, { dead: lastNight.victim })
        : say(me, 'calm');
    default:
      return say(me, answer);
  }
}

/** Whom somebody suspects who is asked, perhaps about these. */
function judge(me: Mind, among: readonly number[]): Speech {
  const { mySeat } = me.view;
  const suspects = suspectsOf(me).filter((seat) => among.length === 0 || among.includes(seat));
  const own = suspects.find((seat) => suspectedBy(me, mySeat).includes(seat));
  const suspect = own ?? weighedPick(suspects, (seat) => Math.max(0.5, 1 + reasonsAgainst(me, seat).length), me.rng);
  const isSure = own !== undefined || among.length !== 1 || knowsVampire(me) || chance(me, FOLLOWS);
  if (suspect !== undefined && isSure) return accuse(me, suspect, own === undefined ? 'suspected' : 'steadfast');
  const other = among.find((seat) => seat !== mySeat);
  return other === undefined ? say(me, 'unsure') : say(me, isTrusted(me, other) ? 'sheltered' : 'hesitated', other);
}

/** Why somebody suspects whom they have named: the one who is meant, or the last one. */
function explain(me: Mind, about?: number): Speech {
  const { mySeat, vote } = me.view;
  const named = suspectedBy(me, mySeat);
  const suspect = named.find((seat) => seat === about) ?? named.at(-1);
  if (suspect !== undefined) return accuse(me, suspect, claimOf(me, mySeat) ? 'insisted' : 'explained');
  return say(me, claimOf(me, mySeat) ? 'insisted' : vote?.mine == null ? 'unaccusing' : 'explained');
}

/** Whoever is believed to be awake at night tells what they did. */
function tellNight(me: Mind, among: readonly number[]): Speech {
  const { lastProtect, mySeat, seerLog } = me.view;
  const seen = seerLog?.findLast(({ seat }) => among.length === 0 || among.includes(seat));
  if (seen) return say(me, seen.role === 'vampire' ? newsOf(me, seen.seat) : 'checked', seen.seat);
  if (seerLog) return say(me, among.length > 0 ? 'unseen' : 'insisted');
  if (lastProtect === null) return say(me, 'insisted');
  return lastProtect === mySeat
    ? say(me, 'guarded')
    : say(me, isSaved(me, lastProtect) ? 'saved' : 'covered', lastProtect);
}

// What somebody knows.

/** One wrong vote and one more night, and the vampires may have won: nobody keeps anything back any longer. */
const mayBeLast = ({ view }: Mind) => view.aliveCount - 2 <= 2 * geceVampiresLeft(view);

const knowsVampire = (me: Mind) =>
  !me.view.pack && othersAlive(me).some((seat) => geceSeatRole(me.view, seat) === 'vampire');

/** How a seer tells of a vampire: for the first time, as another one, or once more. */
function newsOf(me: Mind, vampire: number): GeceLine {
  if (linesOf(me, me.view.mySeat).some((line) => weightOn(line, vampire) === SEEN)) return 'foundStill';
  return claimOf(me, me.view.mySeat) ? 'foundNext' : 'found';
}

/** What somebody has found out at night, and of whom: the best first. */
function findingsOf(me: Mind): [GeceLine, number][] {
  const { mySeat, lastProtect, seerLog = [] } = me.view;
  const seen = (seerLog ?? []).filter(({ seat }) => me.view.seats[seat].alive).reverse();
  const vampires = seen
    .filter(({ role }) => role === 'vampire')
    .map(({ seat }): [GeceLine, number] => [newsOf(me, seat), seat]);
  const clear = seen.filter(({ role }) => role !== 'vampire').map(({ seat }): [GeceLine, number] => ['cleared', seat]);
  const hasSavedOther = lastProtect !== null && lastProtect !== mySeat && isSaved(me, lastProtect);
  return [...vampires, ...clear.slice(0, 1), ...(hasSavedOther ? [['saved', lastProtect] as [GeceLine, number]] : [])];
}

/** Says who they are, and what it has taught them. */
function ownUp(me: Mind): Speech {
  const isKnown = claimOf(me, me.view.mySeat);
  const [finding] = findingsOf(me);
  if (!finding) return say(me, isKnown ? 'repeated' : 'admitted', me.view.mySeat, { role: ownRole(me) });
  return say(me, finding[0] === 'cleared' && !isKnown ? 'revealed' : finding[0], finding[1]);
}

/** One vampire who plays a role is enough, and nobody can play whose card has been seen. */
const mayPlay = (me: Mind, role: Known) =>
  me.view.pack?.every(({ seat }) => !claimOf(me, seat)) && me.view.seats.every((seat) => seat.role !== role);

/** The last words of somebody who is about to be sent away, and has nothing to hide any more. */
const plead: Says = (me) => {
  if (ownRole(me)) return ownUp(me);
  const role =
    chance(me, BLUFFS) &&
    pick(
      (['seer', 'doctor'] as const).filter((one) => mayPlay(me, one)),
      me.rng,
    );
  if (role === 'doctor') return say(me, 'admitted', me.view.mySeat, { role });
  return role ? say(me, chance(me, 0.5) ? 'found' : 'revealed', suspectOf(me)) : say(me, 'begged');
};

/**
 * A vampire who has said to be the seer or the doctor sees the village as if it were so, and goes on like a real one: with what
 * they have told of their nights, and with something new each morning.
 */
function asPlayed(me: Mind): Mind {
  const { mySeat, round, seats, pack } = me.view;
  const role = pack && claimOf(me, mySeat);
  if (!role || seats.some((one) => one.dead && one.role === role)) return me;
  const nights = linesOf(me, mySeat).flatMap((line): SeerEntry[] =>
    line.means.kind === 'countered'
      ? []
      : Object.entries(line.means.against ?? {}).map(([seat, weight]) => {
          return { round: line.round, seat: Number(seat), role: weight === SEEN ? 'vampire' : 'villager' };
        }),
  );
  const strangers = othersAlive(me).filter((seat) => !pack.some((one) => one.seat === seat));
  const unseen = strangers.filter((seat) => nights.every((night) => night.seat !== seat));
  const next = unseen[round % unseen.length];
  if (nights.at(-1)?.round !== round && next !== undefined) nights.push({ round, seat: next, role: 'villager' });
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

// What somebody thinks of the others' words.

/** One word, and only one, is due to somebody who has just said who they are. */
const replyToClaim: Says = (me) => {
  const { mySeat, round, vote } = me.view;
  const today = me.said.filter((line) => (vote ? line.step === me.talk.step : line.round === round));
  const at = today.findLastIndex(({ seat, means }) => means.claims && seat !== mySeat && me.view.seats[seat].alive);
  const since = today.slice(at + 1);
  const isOpinion = ({ means }: Line) =>
    means.kind && ['trusted', 'doubted', 'believed', 'proven'].includes(means.kind);
  if (at < 0 || since.length > 2 * STILL_FRESH || since.some(isOpinion)) return;
  const { seat: claimant, means } = today[at];
  const role = means.claims!;
  if (ownRole(me) === role || lieOf(me, claimant) || hasRival(me, claimant)) return;
  if (hasSaved(me, today[at]) && isBelieved(me, claimant)) return say(me, 'proven', claimant);
  const accused = othersAlive(me).find((seat) => accuses(today[at], seat));
  const isLikely = accused === undefined || (!vote && suspectsOf(me).includes(accused));
  // Nobody believes whom they have just voted for.
  if (!isLikely || vote?.mine === claimant || !chance(me, BELIEVES)) return say(me, 'doubted', claimant, { role });
  return accused === undefined
    ? say(me, 'trusted', claimant, { role })
    : say(me, 'believed', accused, { dead: claimant });
};

/** One of those whom it doesn't concern says something to a suspicion of a person, so that it doesn't fade away. */
const replyToSuspicion: Says = (me) => {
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
};

/** Somebody takes up what a person has just said beside the game; whoever writes without pause gets no answer. */
const replyToRemark: Says = (me) => {
  const fresh = me.said.slice(-STILL_FRESH);
  const last = fresh.at(-1);
  if (!last || !me.talk.guests.includes(last.seat) || last.round !== me.view.round) return;
  if (fresh.filter(({ seat }) => seat === last.seat).length > STILL_FRESH / 2) return;
  const { to, about, against, claims, calls } = last.means;
  return to !== undefined || about || against || claims || calls ? undefined : chat(me, last.text);
};

/** Whoever pleads in a vote hears from one of those who have voted for them. */
const stayUnmoved: Says = (me) => {
  const { vote } = me.view;
  const heard = me.said.filter(({ step }) => step === me.talk.step);
  const hasPleaded = vote?.mine != null && heard.some(({ seat }) => seat === vote.mine);
  if (!hasPleaded || heard.some(({ means }) => means.kind === 'unmoved')) return;
  // Whoever has been convinced says nothing, and votes for somebody else.
  return suspectsOf(me).includes(vote!.mine!) ? say(me, 'unmoved', vote!.mine!) : undefined;
};

// What somebody says by themselves.

const tellsOfNight = ({ means }: Line) =>
  means.kind !== undefined && ['slept', 'sleptStill', 'awake'].includes(means.kind);

/** Accuses somebody with a reason, if there is any, or else in such words. */
function accuse(me: Mind, suspect: number, otherwise: GeceLine): Speech {
  const reason = weighedPick(reasonsAgainst(me, suspect), ({ kind }) => MEANINGS[kind]?.weight ?? 1, me.rng);
  return (reason && say(me, reason.kind, suspect, reason)) ?? say(me, otherwise, suspect);
}

/** What is new of the night, from whoever is known by now or can't keep it back any longer. */
const tellFinding: Says = (me) => {
  const { mySeat, round } = me.view;
  if (!claimOf(me, mySeat) && !chance(me, mayBeLast(me) ? 1 : TELLS)) return;
  const isTold = ([kind, seat]: [GeceLine, number]) =>
    linesOf(me, mySeat, kind.startsWith('found') ? round : undefined).some((line) => weightOn(line, seat) !== 0);
  const finding = findingsOf(me).find((one) => !isTold(one));
  return finding && say(me, ...finding);
};

/** A vampire lies outright. The next death proves it, so the last one doesn't dare. */
const lie: Says = (me) =>
  me.view.pack && me.view.pack.length > 1 && mayPlay(me, 'seer') && chance(me, LIES)
    ? say(me, 'found', suspectOf(me))
    : undefined;

/** What a seer has seen who has died since, or may still be lying. */
const followSeer: Says = (me) => {
  const { seats } = me.view;
  const suspects = suspectsOf(me);
  const isWitness = (line: Line) =>
    line.seat !== me.view.mySeat && !lieOf(me, line.seat) && suspects.some((seat) => weightOn(line, seat) === SEEN);
  const told = me.said.findLast(isWitness);
  const suspect = told && suspects.find((seat) => accuses(told, seat))!;
  if (suspect !== undefined && !suspectedBy(me, me.view.mySeat).includes(suspect))
    return (
      say(me, seats[told!.seat].role === 'seer' ? 'recalled' : 'believed', suspect, { dead: told!.seat }) ??
      say(me, 'agreed', suspect)
    );
  const seer = seats.find(({ dead, role }) => dead && role === 'seer')?.seat;
  const clear = othersAlive(me).find(
    (seat) => seer !== undefined && linesOf(me, seer).some((line) => weightOn(line, seat) < 0),
  );
  const isRemembered = me.said.some(({ means }) => means.kind === 'vouched');
  return clear === undefined || isRemembered ? undefined : say(me, 'vouched', clear, { dead: seer });
};

/** One after the other, or all of them, they would bore the village to sleep. */
const tellOfNight: Says = (me) => {
  const { round, aliveCount, mySeat, pack, nightAction } = me.view;
  const told = me.said.filter((line) => line.round === round).map(tellsOfNight);
  const isTold = told.at(-1) || told.filter(Boolean).length > aliveCount / 3;
  const hasTold = claimOf(me, mySeat) || linesOf(me, mySeat).some(tellsOfNight);
  if (isTold || hasTold || me.talk.lasted >= LATE || !chance(me, TELLS_OF_NIGHT)) return;
  return say(me, chance(me, SLIPS[pack?.length ?? Number(nightAction !== null)]) ? 'awake' : 'slept');
};

const suspect: Says = (me) => {
  const who = suspectOf(me);
  const isNamed = me.said.some((line) => line.round === me.view.round && accuses(line, who));
  const thought = isNamed && chance(me, FOLLOWS) ? 'agreed' : me.view.aliveCount > 3 ? 'suspected' : 'cornered';
  return chance(me, NOTICES) ? accuse(me, who, thought) : say(me, thought, who);
};

/** Nobody should be voted out before anybody has talked to them. */
const askSilentOne: Says = (me) => {
  const silent = othersAlive(me).filter((seat) =>
    me.said.every((line) => line.seat !== seat && line.means.to !== seat),
  );
  return silent.length === 1 ? say(me, 'asked', silent[0]) : undefined;
};

/** What somebody says whom others wait for: the first of these that comes to anything. */
const DUE: readonly Says[] = [greetTheDay, comeForward, answerQuestion, contradict, answerAccusation];
/** What they think of what others have said, and then what they say by themselves. */
const OPINIONS: readonly Says[] = [replyToClaim, replyToSuspicion, replyToRemark, tellFinding];
const THOUGHTS: readonly Says[] = [lie, followSeer, tellOfNight, suspect];
const IN_VOTE: readonly Says[] = [comeForward, answerQuestion, contradict, replyToClaim, stayUnmoved];

function think(me: Mind): Speech {
  const { view, talk } = me;
  const opinion = firstOf(OPINIONS, me);
  if (opinion) return opinion;
  const isThought = (line: Line) => isAccusation(line) || tellsOfNight(line) || line.means.claims;
  const thoughts = linesOf(me, view.mySeat, view.round).filter(isThought).length;
  if (thoughts === 0) return firstOf(THOUGHTS, me);
  // Whoever has spoken goes on when it has become quiet. Who wants to vote has no more to say.
  if (talk.lasted < LATE || talk.silence < STILL || view.ready!.count > 0) return;
  return firstOf(thoughts > 2 ? [askSilentOne] : [askSilentOne, suspect], me);
}
