import { lowerTr } from '../../../src/core/turkish';
import type { SeerEntry } from '../../../src/games/gece/rules/match';
import { GECE_ROLE_NAMES } from '../../../src/games/gece/rules/roles';
import { type GeceView, geceSeatRole, geceVampiresLeft } from '../../../src/games/gece/rules/view';
import { shortNames } from '../clauses';
import { smallTalkAnswersTo } from '../smallTalk';
import { pick, type ResidentMove, weightedPick } from '../talk';
import {
  accusationWeight,
  accuses,
  claimedRole,
  hasRescued,
  hasRivalRoleClaim,
  isAccusation,
  isBelieved,
  isDoctorClaimAfterDeathlessNight,
  isTrustedByResident,
  type Line,
  linesBy,
  type Mind,
  otherLivingSeats,
  pickSuspect,
  proofOfLie,
  seatsAccusedBy,
  suspectsOf,
} from './beliefs';
import { type ClaimableRole, GECE_LINES, type GeceLineKind, MEANINGS_BY_LINE_KIND, SEER_WORD_WEIGHT } from './lines';
import { isShortLine, meaningOfLineKind, type ParsedLine } from './parseLine';
import { DAY_IS_LATE_AFTER_S, type GeceLineDetails, reasonsAgainst } from './reasons';

/** A line and its meaning; undefined if the resident has nothing to say. */
type Speech = ResidentMove<ParsedLine> | undefined;
type LineSource = (me: Mind) => Speech;

/**
 * What a resident says first by day, because others are waiting for it. In this list and in those below, the first
 * function that returns a line decides what the resident says.
 */
const DUE: readonly LineSource[] = [greetTheDay, comeForward, answerQuestion, contradict, answerAccusation];
/** Comments on what others have said, and news from the night. */
const OPINIONS: readonly LineSource[] = [replyToClaim, replyToSuspicion, replyToRemark, tellFinding];
/** What residents say unasked: their first thought of the day, and what they add late in the day. */
const THOUGHTS: readonly LineSource[] = [lie, followSeer, mentionSleep, suspect];
const AFTERTHOUGHTS: readonly LineSource[] = [askSilentOne, suspect];
const IN_VOTE: readonly LineSource[] = [comeForward, answerQuestion, contradict, replyToClaim, stayUnmoved];

/** Probability that a seer or doctor gives away what they know before they have to, each time that they could speak. */
const TELL_CHANCE = 0.1;
/** Probability that a vampire pretends to be the seer in their first thought of the day, if `lie` allows it. */
const LIE_CHANCE = 0.05;
/** Probability that a vampire in danger claims to be the seer or the doctor, if they can. */
const BLUFF_CHANCE = 0.5;
/**
 * If another player's claim is plausible but unproven, residents say with this probability that they believe it.
 * Otherwise they say that they doubt it.
 */
const BELIEVE_CHANCE = 0.2;
/** How readily residents join another player's suspicion, as a probability. */
const AGREE_CHANCE = 0.4;
/** Probability that a resident gives a reason for the suspicion in `suspect()`, if there is a reason. */
const REASON_CHANCE = 0.7;
/** Probability that a resident mentions the night unasked, if nothing speaks against it. */
const NIGHT_CHANCE = 0.6;
/**
 * Probability that a resident who mentions the night unasked slips up and shows that they were awake. The index is the
 * number of living vampires for a vampire, 1 for the seer and the doctor, and 0 for the others.
 */
const SLIP_CHANCES = [0, 0, 1, 1];

/**
 * By day, residents let another one who owes an answer speak first. They stop waiting once nobody has written for
 * `ANSWER_S` seconds. People could prevent that by writing all the time, so the residents also stop waiting
 * `MAX_WAIT_S` seconds after the last line by one of them.
 */
const ANSWER_S = 9;
const MAX_WAIT_S = 18;
/**
 * Residents who have already spoken their mind that day add an afterthought only if no resident has spoken for this
 * many seconds.
 */
const SILENCE_S = 6;
/** Residents who have spoken their mind more often than this on one day add no afterthoughts. */
const MAX_THOUGHTS = 2;
/**
 * Number of latest lines among which residents look for small talk that is addressed to nobody in particular. They can
 * still comment on a claim if up to twice as many lines have followed it.
 */
const RECENT_COUNT = 4;

function firstOf(sources: readonly LineSource[], me: Mind): Speech {
  for (const source of sources) {
    const speech = source(me);
    if (speech) return speech;
  }
}

export function chooseDaySpeech(me: Mind): Speech {
  if (waitsForAnswer(me)) return;
  const due = firstOf(DUE, me);
  if (due) return { ...due, isAwaited: true };
  const opinion = firstOf(OPINIONS, me);
  if (opinion) return opinion;
  const isThought = (line: Line) => isAccusation(line) || tellsOfNight(line) || line.means.claims;
  const thoughts = linesBy(me, me.view.mySeat, me.view.round).filter(isThought).length;
  if (thoughts === 0) return firstOf(THOUGHTS, me);
  // While somebody wants to vote, residents add no afterthoughts.
  const isQuiet = me.talk.lasted >= DAY_IS_LATE_AFTER_S && me.talk.silence >= SILENCE_S && me.view.ready!.count === 0;
  return isQuiet && thoughts <= MAX_THOUGHTS ? firstOf(AFTERTHOUGHTS, me) : undefined;
}

/**
 * Returns what a resident says in a vote, where one line is enough: a plea if they are in danger of being voted out,
 * and otherwise a reaction to what others have said.
 */
export function chooseVoteSpeech(me: Mind, isInDanger: boolean): Speech {
  const speech = isInDanger ? plead(me) : firstOf(IN_VOTE, me);
  return speech && { ...speech, isAwaited: true };
}

/**
 * Returns a line of this kind with its meaning. Returns undefined if all of them were used in this match or said
 * recently elsewhere.
 */
function say(me: Mind, kind: GeceLineKind, who = me.view.mySeat, about: GeceLineDetails = {}): Speech {
  const { view, talk, rng } = me;
  const { quoted = '', dead = who, role = 'seer' } = about;
  const template = talk.newLine(GECE_LINES[kind], rng);
  if (!template) return;
  const names = shortNames(view.seats);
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
    means: meaningOfLineKind(kind, who, role),
  };
}

/** Returns small talk that answers this text. */
function chat({ talk, rng }: Mind, text: string): Speech {
  const line = talk.newLine(smallTalkAnswersTo(text, 'playing'), rng);
  return line ? { say: line, line, means: {} } : undefined;
}

const chance = ({ rng }: Mind, probability: number) => rng() < probability;

/** Opens the day with a line about last night's victim, or about the fact that nobody has died. */
function greetTheDay(me: Mind): Speech {
  const { lastNight, round, myRole } = me.view;
  if (!lastNight || me.said.some((line) => line.round === round)) return;
  if (lastNight.victim !== null) return say(me, 'mourned', lastNight.victim);
  // Some lines of the kind `spared` praise the doctor, so the doctor doesn't say them.
  return myRole === 'doctor' ? undefined : say(me, 'spared');
}

/** Returns what living players have said today since this resident last spoke. */
function linesSinceOwn({ said, view: { mySeat, round, seats } }: Mind): readonly Line[] {
  const since = said.slice(said.findLastIndex(({ seat }) => seat === mySeat) + 1);
  return since.filter((line) => line.round === round && seats[line.seat].alive);
}

const ownRole = ({ view: { myRole } }: Mind): ClaimableRole | undefined =>
  myRole === 'seer' || myRole === 'doctor' ? myRole : undefined;

/** The role that this resident has claimed. */
const ownClaim = (me: Mind) => claimedRole(me, me.view.mySeat);

/**
 * Whether the vampires may win after one wrong vote and one more night, as with four players and one vampire, or with
 * six players and two vampires. Then residents hold back less.
 */
const isCritical = ({ view }: Mind) => view.aliveCount - 2 <= 2 * geceVampiresLeft(view);

/**
 * Whether this resident is a vampire who can claim this role: no living vampire has claimed any role, and no dead
 * player's card has shown this role.
 */
const canClaim = (me: Mind, role: ClaimableRole) =>
  me.view.pack?.every(({ seat }) => !claimedRole(me, seat)) && me.view.seats.every((seat) => seat.role !== role);

/** Reveals the role of a seer or doctor whom somebody has asked to come forward. */
function comeForward(me: Mind): Speech {
  const { mySeat } = me.view;
  const isCalled = ({ means: { calls, to = mySeat } }: Line) => calls === ownRole(me) && to === mySeat;
  return ownRole(me) && !ownClaim(me) && linesSinceOwn(me).some(isCalled) ? ownUp(me) : undefined;
}

/**
 * Contradicts a player who claims this resident's role. When one wrong vote could decide the match, a vampire can also
 * contradict others who claim to be the seer or the doctor.
 */
function contradict(me: Mind): Speech {
  if (linesBy(me, me.view.mySeat).some(({ means }) => means.kind === 'countered')) return;
  const isMine = (role?: ClaimableRole) => role && (role === ownRole(me) || (isCritical(me) && canClaim(me, role)));
  const rival = otherLivingSeats(me).find((seat) => isMine(claimedRole(me, seat)));
  return rival === undefined ? undefined : say(me, 'countered', rival, { role: claimedRole(me, rival) });
}

/**
 * The kinds of lines that answer the reason which a resident gives for an accusation. Leaves out `slept`, because
 * residents also say that unasked.
 */
const REPLIES = new Set<GeceLineKind>(
  Object.values(MEANINGS_BY_LINE_KIND).flatMap(({ weight, answer }) =>
    weight && answer && answer !== 'slept' ? answer : [],
  ),
);

/**
 * Answers the latest accusation against this resident since they last spoke, unless they have already said a line of
 * the fitting kind today. A plain denial is also left out if they have given one of the `REPLIES` today.
 */
function answerAccusation(me: Mind): Speech {
  const { mySeat, round } = me.view;
  const accusation = linesSinceOwn(me).findLast((line) => accuses(line, mySeat));
  if (!accusation) return;
  const { answer = 'denied', claims } = accusation.means;
  if (claims && canClaim(me, claims)) return say(me, 'countered', accusation.seat, { role: claims });
  // After claiming a role, a player can't say that they are a villager or have slept.
  const reply = ownClaim(me) && ['denied', 'slept', 'shrugged'].includes(answer) ? 'insisted' : answer;
  const said = linesBy(me, mySeat, round).flatMap(({ means }) => means.kind ?? []);
  if (said.includes(reply) || (reply === 'denied' && said.some((kind) => REPLIES.has(kind)))) return;
  return reply === 'explained' ? explain(me) : say(me, reply);
}

/**
 * Returns the player who should answer a question or a person's small talk: the one whom it calls by name. If a
 * question calls nobody by name, a resident whom it isn't about should answer, preferably the one who spoke last. If it
 * asks why a player was accused, the resident who last accused that player comes first, and then the one who last
 * accused anybody.
 */
function addresseeOf({ said, talk, view }: Mind, line: Line): number | undefined {
  const { to, about, answer, against, claims, calls } = line.means;
  // Only people get answers to small talk.
  const isChat = talk.guests.includes(line.seat) && !against && !claims && !calls;
  if (to !== undefined) return about || isChat ? to : undefined;
  if (!about) return;
  const canAnswer = (seat: number) =>
    seat !== line.seat && view.seats[seat].alive && !about.includes(seat) && !talk.guests.includes(seat);
  const speakers = said
    .slice(0, said.indexOf(line))
    .filter(({ seat, round }) => round === line.round && canAnswer(seat));
  const accuser =
    answer === 'explained'
      ? (speakers.findLast((one) => accuses(one, about[0] ?? line.seat)) ?? speakers.findLast(isAccusation))
      : undefined;
  return (accuser ?? speakers.at(-1))?.seat ?? view.seats.find(({ seat }) => canAnswer(seat))?.seat;
}

/** Whether another resident owes an answer and should speak first. */
function waitsForAnswer({ talk, view, said, ...me }: Mind): boolean {
  if (talk.pause >= ANSWER_S || talk.silence >= MAX_WAIT_S) return false;
  const owing = said.flatMap((line, at) => {
    const addressee = line.round === view.round ? addresseeOf({ talk, view, said, ...me }, line) : undefined;
    const isOpen = addressee !== undefined && view.seats[addressee].alive && !talk.guests.includes(addressee);
    return isOpen && said.slice(at).every(({ seat }) => seat !== addressee) ? addressee : [];
  });
  return owing.length > 0 && !owing.includes(view.mySeat);
}

function answerQuestion(me: Mind): Speech {
  const question = linesSinceOwn(me).findLast((line) => addresseeOf(me, line) === me.view.mySeat);
  return question && answerTo(me, question);
}

/** Answers a question, or small talk. Some kinds of question simply have a list of answers. */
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
      return say(me, linesBy(me, mySeat, round).some(tellsOfNight) ? 'sleptStill' : 'slept');
    case 'covered':
      return ownClaim(me) ? reportNight(me, about) : say(me, 'introduced');
    case 'introduced':
      if (ownRole(me) && (ownClaim(me) || isCritical(me))) return ownUp(me);
      return say(me, ownClaim(me) ? 'insisted' : 'introduced');
    case 'denied':
      return say(me, ownClaim(me) ? 'insisted' : 'denied');
    case 'hurried':
      return say(me, me.said.some((line) => line.round === round && accuses(line, mySeat)) ? 'delayed' : 'hurried');
    case 'secretive': {
      // By day, the view no longer shows how this resident voted the day before. They probably voted for a player whom
      // they accused then.
      const voted = vote?.mine ?? seatsAccusedBy(me, mySeat, round - 1).at(-1);
      return voted === undefined ? say(me, 'secretive') : say(me, 'voted', voted);
    }
    case 'present': {
      // A player who is told to speak up may still owe an answer.
      const isOwed = ({ seat, means }: Line) =>
        seat === question.seat && means.to === mySeat && means.answer !== 'present';
      const owed = linesSinceOwn(me).findLast(isOwed);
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

/**
 * Says whether this resident suspects one of the players in `among`, whom the question is about. If `among` is empty,
 * names any suspect.
 */
function judge(me: Mind, among: readonly number[]): Speech {
  const { mySeat } = me.view;
  const suspects = suspectsOf(me).filter((seat) => among.length === 0 || among.includes(seat));
  const namedSuspect = suspects.find((seat) => seatsAccusedBy(me, mySeat).includes(seat));
  const suspect = namedSuspect ?? weightedPick(suspects, (seat) => 1 + reasonsAgainst(me, seat).length, me.rng);
  const isSure = namedSuspect !== undefined || among.length !== 1 || knowsVampire(me) || chance(me, AGREE_CHANCE);
  if (suspect !== undefined && isSure)
    return accuse(me, suspect, namedSuspect === undefined ? 'suspected' : 'steadfast');
  const other = among.find((seat) => seat !== mySeat);
  return other === undefined
    ? say(me, 'unsure')
    : say(me, isTrustedByResident(me, other) ? 'sheltered' : 'hesitated', other);
}

/**
 * Answers a player who asks for reasons. A resident who has named suspects today speaks about the one in question, or
 * else about another one.
 */
function explain(me: Mind, about?: number): Speech {
  const namedSuspects = seatsAccusedBy(me, me.view.mySeat);
  const suspect = namedSuspects.find((seat) => seat === about) ?? namedSuspects.at(-1);
  const fallback = ownClaim(me) ? 'insisted' : 'explained';
  if (suspect !== undefined) return accuse(me, suspect, fallback);
  const { seats, mySeat, vote } = me.view;
  const isWrong = ({ dead, role, seat }: (typeof seats)[number]) =>
    dead && role !== 'vampire' && linesBy(me, mySeat).some((line) => accuses(line, seat));
  if (seats.some(isWrong)) return say(me, 'regretted');
  const hasVoted = typeof vote?.mine === 'number';
  return say(me, hasVoted || ownClaim(me) ? fallback : 'unaccusing');
}

/** Answers a question about what this resident has done at night as the seer or doctor. */
function reportNight(me: Mind, among: readonly number[]): Speech {
  const { lastProtect, mySeat, seerLog } = me.view;
  const lastChecked = seerLog?.findLast(({ seat }) => among.length === 0 || among.includes(seat));
  if (lastChecked)
    return say(me, lastChecked.role === 'vampire' ? foundKindOf(me, lastChecked.seat) : 'checked', lastChecked.seat);
  if (seerLog) return say(me, among.length > 0 ? 'unseen' : 'insisted');
  if (lastProtect === null) return say(me, 'insisted');
  if (lastProtect === mySeat) return say(me, 'guarded');
  return say(me, hasRescued(me, lastProtect) ? 'saved' : 'covered', lastProtect);
}

const knowsVampire = (me: Mind) =>
  !me.view.pack && otherLivingSeats(me).some((seat) => geceSeatRole(me.view, seat) === 'vampire');

/**
 * Returns the kind of line with which a seer names a vampire. It depends on whether they have named this one before,
 * and whether they have already claimed their role.
 */
function foundKindOf(me: Mind, vampire: number): GeceLineKind {
  if (linesBy(me, me.view.mySeat).some((line) => accusationWeight(line, vampire) === SEER_WORD_WEIGHT))
    return 'foundStill';
  return ownClaim(me) ? 'foundNext' : 'found';
}

/** Returns what this resident has found out at night and about whom, the most important news first. */
function findingsOf(me: Mind): { kind: GeceLineKind; who: number }[] {
  const { mySeat, lastProtect, seerLog, seats } = me.view;
  const checked = (seerLog ?? []).filter(({ seat }) => seats[seat].alive).reverse();
  const vampires = checked
    .filter(({ role }) => role === 'vampire')
    .map(({ seat }) => ({ kind: foundKindOf(me, seat), who: seat }));
  const clear = checked.find(({ role }) => role !== 'vampire');
  const hasSavedOther = lastProtect !== null && lastProtect !== mySeat && hasRescued(me, lastProtect);
  return [
    ...vampires,
    ...(clear ? [{ kind: 'cleared' as const, who: clear.seat }] : []),
    ...(hasSavedOther ? [{ kind: 'saved' as const, who: lastProtect }] : []),
  ];
}

/** Reveals this resident's role, what they have learned from it, or both. */
function ownUp(me: Mind): Speech {
  const [finding] = findingsOf(me);
  if (!finding) return say(me, ownClaim(me) ? 'repeated' : 'admitted', me.view.mySeat, { role: ownRole(me) });
  return say(me, finding.kind === 'cleared' && !ownClaim(me) ? 'revealed' : finding.kind, finding.who);
}

/**
 * Returns the plea of a player who is in danger of being voted out. The seer and the doctor reveal their role or what
 * they have learned from it. Vampires may make up a role.
 */
function plead(me: Mind): Speech {
  if (ownRole(me)) return ownUp(me);
  const claimableRoles = (['seer', 'doctor'] as const).filter((role) => canClaim(me, role));
  const role = chance(me, BLUFF_CHANCE) ? pick(claimableRoles, me.rng) : undefined;
  if (role === 'doctor') return say(me, 'admitted', me.view.mySeat, { role });
  return role ? say(me, chance(me, 0.5) ? 'found' : 'revealed', pickSuspect(me)) : say(me, 'begged');
}

/**
 * Returns what a vampire would know if they really had the role that they have claimed. With this knowledge, they can
 * speak like a real seer or doctor: they remember the nights they have talked about, and can make up another one.
 * Returns `me` unchanged for everybody else, and once a dead player's card has shown the claimed role.
 */
export function pretendedMind(me: Mind): Mind {
  const { mySeat, round, seats, pack } = me.view;
  const role = pack && ownClaim(me);
  if (!role || seats.some((one) => one.dead && one.role === role)) return me;
  const claims = linesBy(me, mySeat).filter(({ means }) => means.claims || means.kind === 'cleared');
  const nights = claims.flatMap(({ round: night, means }) =>
    Object.entries(means.against ?? {}).map(
      ([seat, weight]): SeerEntry => ({ round: night, seat: Number(seat), role: weight > 0 ? 'vampire' : 'villager' }),
    ),
  );
  const unknown = otherLivingSeats(me).filter((seat) => !pack.some((one) => one.seat === seat));
  const unseen = unknown.filter((seat) => nights.every((night) => night.seat !== seat));
  if (nights.at(-1)?.round !== round && unseen.length > 0)
    nights.push({ round, seat: unseen[round % unseen.length], role: 'villager' });
  // By default, fellow vampires are villagers in this view, so that this vampire doesn't suspect them.
  const roleOf = (seat: number) =>
    nights.findLast((night) => night.seat === seat)?.role ?? (unknown.includes(seat) ? null : 'villager');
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

/** Comments on the latest claim by another player. One resident's comment is enough. */
function replyToClaim(me: Mind): Speech {
  const { mySeat, round, seats, vote } = me.view;
  const lines = me.said.filter((line) => (vote ? line.step === me.talk.step : line.round === round));
  const at = lines.findLastIndex(({ seat, means }) => means.claims && seat !== mySeat && seats[seat].alive);
  if (at < 0) return;
  const { seat: claimant, means } = lines[at];
  const role = means.claims!;
  const since = lines.slice(at + 1);
  const isOpinion = (line: Line) =>
    accuses(line, claimant) || ['trusted', 'believed', 'proven'].includes(line.means.kind ?? '');
  if (since.length > 2 * RECENT_COUNT || since.some(isOpinion)) return;
  if (proofOfLie(me, claimant))
    return suspectsOf(me).includes(claimant) ? accuse(me, claimant, 'suspected') : undefined;
  if (ownRole(me) === role || hasRivalRoleClaim(me, claimant)) return;
  // A resident whom the claimant has defended or accused leaves the comment to others.
  if (linesBy(me, claimant).some((line) => accusationWeight(line, mySeat) !== 0)) return;
  if (isDoctorClaimAfterDeathlessNight(me, lines[at]) && isBelieved(me, claimant)) return say(me, 'proven', claimant);
  const accused = otherLivingSeats(me).find((seat) => accuses(lines[at], seat));
  // In a vote, anybody would accuse somebody else to save themselves, so residents doubt a claim that comes with an
  // accusation against a third player. They also doubt a player against whom they have just voted.
  const isLikely = accused === undefined || (!vote && suspectsOf(me).includes(accused));
  if (!isLikely || vote?.mine === claimant || !chance(me, BELIEVE_CHANCE))
    return say(me, 'doubted', claimant, { role });
  return accused === undefined
    ? say(me, 'trusted', claimant, { role })
    : say(me, 'believed', accused, { dead: claimant });
}

/**
 * Comments on a person's suspicion, so that it doesn't go unanswered. Says nothing if a player who isn't involved has
 * already written something since.
 */
function replyToSuspicion(me: Mind): Speech {
  const { mySeat, round } = me.view;
  const today = me.said.filter((line) => line.round === round);
  const at = today.findLastIndex(({ seat }) => me.talk.guests.includes(seat));
  const suspect = at < 0 ? undefined : otherLivingSeats(me).find((seat) => accuses(today[at], seat));
  if (suspect === undefined || today[at].means.claims || seatsAccusedBy(me, mySeat).includes(suspect)) return;
  if (today.slice(at + 1).some(({ seat }) => seat !== suspect && seat !== today[at].seat)) return;
  if (isTrustedByResident(me, suspect)) return say(me, 'sheltered', suspect);
  if (suspectsOf(me).includes(suspect) && !proofOfLie(me, today[at].seat) && chance(me, AGREE_CHANCE))
    return say(me, isShortLine(today[at].text) ? 'agreed' : 'convinced', suspect);
  // A resident who knows a vampire has nothing to wonder about.
  return knowsVampire(me) ? undefined : say(me, 'hesitated', suspect);
}

/** Answers a person's small talk, unless they have written more than half of the last `RECENT_COUNT` lines. */
function replyToRemark(me: Mind): Speech {
  const recentLines = me.said.slice(-RECENT_COUNT);
  // Residents' lines about the game may have come in between.
  const last = recentLines.findLast(({ means }) => !means.kind);
  if (!last || !me.talk.guests.includes(last.seat) || last.round !== me.view.round) return;
  if (recentLines.filter(({ seat }) => seat === last.seat).length > RECENT_COUNT / 2) return;
  const { to, about, against, claims, calls } = last.means;
  return to !== undefined || about || against || claims || calls ? undefined : chat(me, last.text);
}

/**
 * Answers a player who has spoken in the vote, if this resident has already voted for them: their words have changed
 * nothing. One such answer is enough in a vote.
 */
function stayUnmoved(me: Mind): Speech {
  const mine = me.view.vote?.mine ?? undefined;
  const voteLines = me.said.filter(({ step }) => step === me.talk.step);
  const hasPleaded = voteLines.some(({ seat }) => seat === mine);
  if (mine === undefined || !hasPleaded || voteLines.some(({ means }) => means.kind === 'unmoved')) return;
  // A resident who would no longer vote for this player says nothing, and changes their vote.
  return suspectsOf(me).includes(mine) ? say(me, 'unmoved', mine) : undefined;
}

/**
 * Shares news from the night: always if this resident has claimed their role or one wrong vote could decide the match,
 * and otherwise now and then.
 */
function tellFinding(me: Mind): Speech {
  const { mySeat, round } = me.view;
  if (!ownClaim(me) && !chance(me, isCritical(me) ? 1 : TELL_CHANCE)) return;
  // A vampire is named again each day.
  const linesFor = (kind: GeceLineKind) => linesBy(me, mySeat, kind.startsWith('found') ? round : undefined);
  const finding = findingsOf(me).find(({ kind, who }) =>
    linesFor(kind).every((line) => accusationWeight(line, who) === 0),
  );
  return finding && say(me, finding.kind, finding.who);
}

/**
 * Lets a vampire pretend to be the seer and to have found a vampire. The next death may expose the lie, so the last
 * vampire doesn't take this risk without need.
 */
function lie(me: Mind): Speech {
  const dares = me.view.pack && me.view.pack.length > 1 && canClaim(me, 'seer') && chance(me, LIE_CHANCE);
  return dares ? say(me, 'found', pickSuspect(me)) : undefined;
}

/**
 * Accuses a suspect if another player claims to have seen that the suspect is a vampire, and `proofOfLie` finds no lie
 * by that player. If there is no such suspect, reminds the village, once in a match, of somebody whom a dead seer has
 * defended.
 */
function followSeer(me: Mind): Speech {
  const { mySeat, seats } = me.view;
  const isDead = (seat: number) => seats[seat].dead && seats[seat].role === 'seer';
  const suspects = suspectsOf(me).filter((seat) => !seatsAccusedBy(me, mySeat).includes(seat));
  const finding = me.said.findLast(
    (line) =>
      line.seat !== mySeat &&
      !proofOfLie(me, line.seat) &&
      suspects.some((seat) => accusationWeight(line, seat) === SEER_WORD_WEIGHT),
  );
  const vampire = suspects.find((seat) => finding && accuses(finding, seat));
  if (finding && vampire !== undefined)
    return (
      say(me, isDead(finding.seat) ? 'recalled' : 'believed', vampire, { dead: finding.seat }) ??
      say(me, 'agreed', vampire)
    );
  const cleared = me.said.find(
    (line) => isDead(line.seat) && otherLivingSeats(me).some((seat) => accusationWeight(line, seat) < 0),
  );
  const clear = otherLivingSeats(me).find((seat) => cleared && accusationWeight(cleared, seat) < 0);
  if (!cleared || clear === undefined || me.said.some(({ means }) => means.kind === 'vouched')) return;
  return say(me, 'vouched', clear, { dead: cleared.seat });
}

const tellsOfNight = ({ means: { kind } }: Line) => kind === 'slept' || kind === 'sleptStill' || kind === 'awake';

/**
 * Mentions the night. Says nothing right after another resident has mentioned it, or if there have already been many
 * mentions that day, because that would get boring.
 */
function mentionSleep(me: Mind): Speech {
  const { round, aliveCount, mySeat, pack, nightAction } = me.view;
  const areMentions = me.said.filter((line) => line.round === round).map(tellsOfNight);
  const isCommon = areMentions.at(-1) || areMentions.filter(Boolean).length > aliveCount / 3;
  const hasMentioned = ownClaim(me) || linesBy(me, mySeat).some(tellsOfNight);
  if (isCommon || hasMentioned || me.talk.lasted >= DAY_IS_LATE_AFTER_S || !chance(me, NIGHT_CHANCE)) return;
  return say(me, chance(me, SLIP_CHANCES[pack?.length ?? Number(nightAction !== null)]) ? 'awake' : 'slept');
}

/** Gives a reason to suspect a player, if there is one, or else says a line of the given kind. */
function accuse(me: Mind, who: number, fallback: GeceLineKind): Speech {
  const reason = weightedPick(reasonsAgainst(me, who), ({ kind }) => MEANINGS_BY_LINE_KIND[kind]?.weight ?? 1, me.rng);
  return (reason && say(me, reason.kind, who, reason)) ?? say(me, fallback, who);
}

function suspect(me: Mind): Speech {
  const who = pickSuspect(me);
  const { round, mySeat, aliveCount } = me.view;
  const isNamed = me.said.some((line) => line.round === round && line.seat !== mySeat && accuses(line, who));
  const thought = isNamed && chance(me, AGREE_CHANCE) ? 'agreed' : aliveCount > 3 ? 'suspected' : 'cornered';
  return chance(me, REASON_CHANCE) ? accuse(me, who, thought) : say(me, thought, who);
}

/**
 * If exactly one player has neither written anything nor been addressed so far, asks for their opinion, so that they
 * can speak before the vote.
 */
function askSilentOne(me: Mind): Speech {
  const silent = otherLivingSeats(me).filter((seat) =>
    me.said.every((line) => line.seat !== seat && line.means.to !== seat),
  );
  return silent.length === 1 ? say(me, 'asked', silent[0]) : undefined;
}
