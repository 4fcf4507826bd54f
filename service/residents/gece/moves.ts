import { foldSearch, lowerTr } from '../../../src/core/turkish';
import type { SeerEntry } from '../../../src/games/gece/rules/match';
import { GECE_ROLE_NAMES } from '../../../src/games/gece/rules/roles';
import { type GeceView, geceSeatRole, geceVoteLeaders, legalFromView } from '../../../src/games/gece/rules/view';
import type { Rng } from '../../../src/games/random';
import { answersTo } from '../smallTalk';
import { type Move, pick, type Said, type Talk, weighedPick } from '../talk';
import {
  AS_KNOWN,
  blameOf,
  CLAIMS,
  EXCUSES,
  hasSaved,
  isAccusation,
  isBare,
  isGuess,
  isProven,
  isSaved,
  isTrusted,
  LATE,
  lastAccusationBy,
  lieOf,
  likelySeats,
  OF_SLEEP,
  oddHabitsOf,
  othersAlive,
  type Reason,
  reasonsAgainst,
  suspectedBy,
  suspectOf,
  suspectsOf,
  TOLD,
  voiceOf,
  worthOfClaim,
} from './blame';
import { CLAIM, isSmallTalk, KNOWN, type Known, nameOf, read } from './hearing';
import { GECE_LINES, type GeceLine } from './lines';

/** How likely somebody is to tell what they know, or to contradict who has found them out, while there is time. */
const TELLS = 0.1;
/** How likely a vampire is to lie outright. The next death proves it, so the last one doesn't dare. */
const LIES = 0.05;
/** How likely one who is about to be sent away plays the seer or the doctor. */
const BLUFFS = 0.5;
/** How likely somebody believes another one who says who they are, or pretends to. */
const BELIEVES = 0.4;
/** How likely somebody is to give a reason, to tell of the night, and to follow others. */
const NOTICES = 0.4;
const TELLS_OF_NIGHT = 0.6;
const FOLLOWS = 0.4;
/** How likely somebody who tells of the night forgets to have slept, by how many were awake together. */
const SLIPS = [0, 0, 0.65, 1];

/** How much likelier than others somebody who seems to know something is chosen at night, and somebody who was accused. */
const KNOWS = 3;
const ACCUSED = 0.2;
/** In the first night vampires leave people alone: nobody has come to watch. */
const JUST_CAME = 0.001;

/** So many seconds without a word are enough for whoever was named to answer, and so many when others want to vote. */
const QUIET = 15;
const QUIET_ENOUGH = 7;
/** So many seconds everybody sees that it is night. */
const NIGHTFALL = 3;
/** For so many seconds the next word belongs to whoever was asked something. Whatever people write, it isn't held up for longer. */
const ANSWERS_WITHIN = 9;
const HELD_UP = 18;
/** So long after another resident, those who have something left to say go on. */
const STILL = 6;
/**
 * This share of all votes is a danger. For so many seconds of a vote whoever is in it is heard out, and for so many after each
 * word nobody votes.
 */
const IN_DANGER = 0.3;
const HEARD_OUT = 16;
const LAST_WORD = 22;
const SINKS_IN = 4;
/** So long vampires watch where the votes go. */
const WATCHES = 14;
/** After so many lines nobody comes back to small talk. */
const STILL_FRESH = 4;

/** What somebody does who sees this. */
export function geceMove(seen: GeceView, talk: Talk, rng: Rng): Move | null {
  const legal = legalFromView(seen);
  if (!legal) return null;
  const view = legal.type === 'target' ? seen : asPlayed(seen, talk);
  if (legal.type === 'ready') {
    const say = dayLine(view, talk, rng);
    const isDue = isAsked(view, talk);
    if (say && (isDue || !waitsForAnswer(view, talk))) return { say, isAwaited: isDue };
    const isAwaited = view.ready!.count > 0;
    const hasAgreed = talk.said.some(
      (said) => said.seat === view.mySeat && said.round === view.round && read(view, said).kind === 'hurried',
    );
    const isQuiet = Math.min(talk.pause, talk.lasted) >= (isAwaited ? QUIET_ENOUGH : QUIET);
    return legal.on && (isQuiet || hasAgreed) ? { action: { type: 'ready', on: true }, isAwaited } : null;
  }
  if (legal.type === 'target' && talk.lasted < NIGHTFALL) return null;
  // Those who sleep wait for the others, and in the end everybody does for the last votes.
  const isAwaited = !view.vote || view.vote.voted > view.vote.voters / 2;
  const choose = (seat?: number) => ({ action: { type: legal.type, seat }, isAwaited });
  // The night waits for vampires who disagree, so the first one who has chosen leads.
  const leader = view.pack?.find(({ target }) => target !== null);
  if (leader && leader.seat !== view.mySeat && leader.target !== view.myTarget) return choose(leader.target!);
  const lastWord = view.vote && lastWordOf(view, talk, rng);
  if (lastWord) return { say: lastWord, isAwaited: true };
  const vote = view.vote?.mine ?? null;
  if (view.myTarget !== null || (vote !== null && suspectsOf(view, talk).includes(vote))) return null;
  // The last vote ends the poll at once, and somebody may just have come to the top.
  if (inDanger(view, talk).length > 0 && talk.lasted < (votesLast(view) ? LAST_WORD : HEARD_OUT)) return null;
  if (view.pack && !isAwaited && talk.lasted < WATCHES) return null;
  // What was just said is read first.
  if (view.vote && talk.pause < SINKS_IN && talk.lasted < HEARD_OUT) return null;
  if (legal.type !== 'target') return choose(suspectOf(view, talk, rng));
  const interest = (seat: number) => {
    if (view.pack && view.round === 1 && talk.guests.includes(seat)) return JUST_CAME;
    if (seemsToKnow(view, talk, seat)) return KNOWS;
    return view.pack && wasAccused(view, talk, seat) ? ACCUSED : 1;
  };
  return choose(weighedPick(likelySeats(view, legal), interest, rng));
}

/** Whoever vouches for others or says who they are: the vampires want them gone, the doctor alive, and the seer to look at. */
const seemsToKnow = (view: GeceView, talk: Talk, speaker: number) =>
  talk.said.some((said) => {
    const { kind, against, claims } = read(view, said);
    const vouches = kind !== 'trusted' && against.some((weight) => weight < 0);
    return said.seat === speaker && (claims !== undefined || vouches);
  });

/** Vampires leave to the village whom it may send away itself. */
const wasAccused = (view: GeceView, talk: Talk, seat: number) =>
  talk.said.some((said) => said.round === view.round - 1 && read(view, said).against[seat] > 0);

const votesLast = ({ vote }: GeceView) => vote !== null && vote.voted === vote.voters - 1;

/** What is answered to what; whoever is accused of anything else denies it. */
const ANSWERS: Partial<Record<GeceLine, GeceLine>> = {
  caught: 'excused',
  wrong: 'regretted',
  silent: 'present',
  undecided: 'unsure',
  baseless: 'explained',
  followed: 'explained',
  dodged: 'slept',
  fabled: 'swore',
  ...EXCUSES,
};
/** Who tells of the night may also do so unasked. */
const REPLIES = new Set<GeceLine | undefined>([
  'denied',
  'countered',
  'excused',
  'regretted',
  'present',
  'unsure',
  'explained',
  'shrugged',
  'insisted',
  'swore',
  ...Object.values(EXCUSES),
]);
/** What is said to somebody who has told who they are. */
const OPINIONS = new Set<GeceLine | undefined>(['trusted', 'doubted', 'believed', 'proven']);
const OPENINGS = new Set<GeceLine | undefined>(['mourned', 'spared']);
/** What the living have said today since somebody last spoke. */
const newsFor = ({ mySeat, round, seats }: GeceView, talk: Talk) =>
  talk.said
    .slice(talk.said.findLastIndex(({ seat }) => seat === mySeat) + 1)
    .filter((said) => said.round === round && seats[said.seat].alive);

/** Who asks without a name means whoever has accused the one it is about, or else whoever has spoken last. */
function askedBy(view: GeceView, talk: Talk, said: Said): number | undefined {
  const { asked, answer, about, called, among = [] } = read(view, said);
  if (asked !== undefined) return asked;
  // Whoever is called by name answers also to talk beside the game.
  if (!answer) return talk.guests.includes(said.seat) && isSmallTalk(view, said) ? called : undefined;
  const isMeant = (seat: number) =>
    seat !== said.seat && !among.includes(seat) && !(answer === 'wavering' && hasClaimed(view, talk, seat));
  const before = talk.said
    .slice(0, talk.said.indexOf(said))
    .filter(({ seat, round }) => isMeant(seat) && round === said.round && view.seats[seat].alive);
  const accuses = (one: Said, seat: number) => read(view, one).against[seat] > 0;
  const accuser =
    answer === 'explained'
      ? (before.findLast((one) => accuses(one, about!)) ?? before.findLast((one) => isAccusation(view, one)))
      : undefined;
  const anybody = view.seats.find(({ alive, seat }) => alive && isMeant(seat) && !talk.guests.includes(seat));
  return (accuser ?? before.at(-1))?.seat ?? anybody?.seat;
}
const questionIn = (view: GeceView, talk: Talk) =>
  newsFor(view, talk).findLast((said) => askedBy(view, talk, said) === view.mySeat);

/** Whether somebody has said who they are, or what only a seer or doctor can know. */
const hasClaimed = (view: GeceView, talk: Talk, speaker: number) =>
  talk.said.some((said) => said.seat === speaker && CLAIMS.has(read(view, said).kind));

/** How a seer tells of a vampire: for the first time, as another one, or once more. */
function newsOf(view: GeceView, talk: Talk, suspect: number): GeceLine {
  const told = talk.said.filter(({ seat }) => seat === view.mySeat).map((said) => read(view, said));
  // Who has called somebody a liar has not told yet what they have seen of them.
  const isTold = told.some(({ kind, against }) => kind !== 'countered' && CLAIMS.has(kind) && against[suspect] > 0);
  if (isTold) return 'foundStill';
  return hasClaimed(view, talk, view.mySeat) ? 'foundNext' : 'found';
}

/** What somebody has found out at night, and of whom. */
function findingsOf(view: GeceView, talk: Talk, suspect: number): [GeceLine, number][] {
  const { mySeat, lastProtect, seerLog, seats } = view;
  const findings: [GeceLine, number][] = [];
  if (geceSeatRole(view, suspect) === 'vampire') findings.push([newsOf(view, talk, suspect), suspect]);
  const seen = seerLog?.at(-1)?.seat;
  if (seen !== undefined && seats[seen].alive && geceSeatRole(view, seen) !== 'vampire')
    findings.push(['cleared', seen]);
  if (lastProtect !== null && lastProtect !== mySeat && isSaved(view, lastProtect))
    findings.push(['saved', lastProtect]);
  return findings;
}

/** Others let a resident who was asked speak first. */
const waitsForAnswer = (view: GeceView, talk: Talk) =>
  talk.pause < ANSWERS_WITHIN &&
  talk.silence < HELD_UP &&
  talk.said.some((said, at) => {
    const asked = said.round === view.round ? askedBy(view, talk, said) : undefined;
    if (asked === undefined || talk.guests.includes(asked) || !view.seats[asked].alive) return false;
    return talk.said.slice(at).every(({ seat }) => seat !== asked);
  });

/** One wrong vote and one more night, and the vampires may have won: nobody keeps anything back any longer. */
function mayBeLast({ aliveCount, vampires, seats }: GeceView): boolean {
  const left = vampires - seats.filter(({ dead, role }) => dead && role === 'vampire').length;
  return aliveCount - 2 <= 2 * left;
}

/** The only one who has neither said anything in this match nor been asked. */
function silentOne(view: GeceView, talk: Talk): number | undefined {
  const silent = othersAlive(view).filter((seat) =>
    talk.said.every((said) => said.seat !== seat && read(view, said).asked !== seat),
  );
  return silent.length === 1 ? silent[0] : undefined;
}

/** Nobody says what anybody has said in this match, not even of somebody else. */
const speakerFor =
  (view: GeceView, talk: Talk, rng: Rng) =>
  (kind: GeceLine, who = view.mySeat, { line = '', dead = who, role = 'seer' }: Partial<Reason> = {}) => {
    const used = new Set(talk.said.map((said) => read(view, said).template));
    const left = GECE_LINES[kind].filter((template) => !used.has(template));
    const facts = {
      '{who}': nameOf(view, who),
      '{line}': line,
      '{dead}': nameOf(view, dead),
      '{role}': lowerTr(GECE_ROLE_NAMES[role]),
    };
    const template = talk.heard.next(left, rng, []);
    return template?.replace(/\{\w+\}/g, (fact) => facts[fact as keyof typeof facts]);
  };

const speaksInVote = (talk: Talk, speaker: number) =>
  talk.said.some(({ seat, step }) => seat === speaker && step === talk.step);

/** Who is about to be sent away and has not said anything to it. */
function inDanger(view: GeceView, talk: Talk): number[] {
  const { seats, votes } = geceVoteLeaders(view);
  const isClose = votes > 0 && votes >= IN_DANGER * (view.vote?.voters ?? 0);
  return isClose ? seats.filter((seat) => !speaksInVote(talk, seat)) : [];
}

/** Whether somebody asks for this role, and not somebody else for it. */
const isCalled = (view: GeceView, news: readonly Said[], role: Known) =>
  news.some((said) => {
    const { calls, asked = view.mySeat } = read(view, said);
    return calls === role && asked === view.mySeat;
  });

const ownRole = ({ myRole }: GeceView) => KNOWN.find((role) => role === myRole);

function isAsked(view: GeceView, talk: Talk): boolean {
  const role = ownRole(view);
  const news = newsFor(view, talk);
  const isNamed = news.some((said) => talk.guests.includes(said.seat) && read(view, said).against[view.mySeat] > 0);
  return isNamed || questionIn(view, talk) !== undefined || (role !== undefined && isCalled(view, news, role));
}

/** Says who they are, and what it has taught them. */
function ownUp(view: GeceView, talk: Talk, rng: Rng, role: Known) {
  const say = speakerFor(view, talk, rng);
  const isKnown = talk.said.some((said) => said.seat === view.mySeat && read(view, said).claims);
  const [finding] = findingsOf(view, talk, suspectOf(view, talk, rng));
  if (!finding) return say(isKnown ? 'repeated' : 'admitted', view.mySeat, { role });
  return say(finding[0] === 'cleared' && !isKnown ? 'revealed' : finding[0], finding[1]);
}

/** No seer or doctor lets another one pass for them, and in the end no vampire lets a real one win. */
function contradict(view: GeceView, talk: Talk, rng: Rng): string | undefined {
  const { mySeat, seats } = view;
  const role = ownRole(view);
  const isRival = (said: Said) => {
    const { claims } = read(view, said);
    const isMine = claims && (claims === role || (mayBeLast(view) && mayPlay(view, talk, claims)));
    return isMine && said.seat !== mySeat && seats[said.seat].alive;
  };
  const rival = talk.said.findLast(isRival);
  const hasCountered = talk.said.some((said) => said.seat === mySeat && read(view, said).kind === 'countered');
  if (!rival || hasCountered) return;
  return speakerFor(view, talk, rng)('countered', rival.seat, { role: read(view, rival).claims });
}

/** Whoever is believed to be awake at night is asked what they did. */
function nightOf(view: GeceView, talk: Talk, rng: Rng, among: readonly number[]) {
  const say = speakerFor(view, talk, rng);
  const { lastProtect, mySeat, seerLog } = view;
  const [finding] = findingsOf(view, talk, suspectOf(view, talk, rng));
  const seen = seerLog?.findLast(({ seat }) => among.length === 0 || among.includes(seat));
  if (seerLog && !seen && among.length > 0) return say('unseen');
  if (seen && (among.length > 0 || !finding))
    return say(seen.role === 'vampire' ? newsOf(view, talk, seen.seat) : 'checked', seen.seat);
  if (finding) return say(...finding);
  if (lastProtect === mySeat) return say('guarded');
  return (lastProtect !== null && say('covered', lastProtect)) || say('insisted');
}

/** One word, and only one, is due to somebody who has just said who they are. */
function replyToClaim(view: GeceView, talk: Talk, rng: Rng, heard: readonly Said[]): string | undefined {
  const { mySeat, seats } = view;
  const at = heard.findLastIndex((said) => read(view, said).claims && seats[said.seat].alive && said.seat !== mySeat);
  // What was said a while ago is no news any more.
  const since = heard.slice(at);
  if (at < 0 || since.length > 2 * STILL_FRESH || since.some((said) => OPINIONS.has(read(view, said).kind))) return;
  const claimant = heard[at].seat;
  const { claims, against } = read(view, heard[at]);
  if (ownRole(view) === claims || worthOfClaim(view, talk, claimant, new Set([claims!])).weight !== AS_KNOWN) return;
  const accused = against.findIndex((weight) => weight > 0);
  // In a vote anybody would point at somebody else.
  const isLikely = accused < 0 || (!view.vote && suspectsOf(view, talk).includes(accused));
  const say = speakerFor(view, talk, rng);
  if (hasSaved(view, heard[at]) && isProven(view, talk, claimant)) return say('proven', claimant);
  // Nobody believes whom they have just voted for.
  if (!isLikely || view.vote?.mine === claimant || rng() >= BELIEVES) return say('doubted', claimant, { role: claims });
  return accused < 0 ? say('trusted', claimant, { role: claims }) : say('believed', accused, { dead: claimant });
}

const knowsVampire = (view: GeceView) =>
  !view.pack && othersAlive(view).some((seat) => geceSeatRole(view, seat) === 'vampire');

/** One of those whom it doesn't concern says something to a suspicion of a person, so that it doesn't fade away. */
function replyToSuspicion(view: GeceView, talk: Talk, rng: Rng, heard: readonly Said[]): string | undefined {
  const { mySeat, seats } = view;
  const accuses = (said: Said) => read(view, said).against.findIndex((weight, seat) => weight > 0 && seats[seat].alive);
  const at = heard.findLastIndex((said) => talk.guests.includes(said.seat));
  if (at < 0 || accuses(heard[at]) < 0 || read(view, heard[at]).claims) return;
  const suspect = accuses(heard[at]);
  const isTaken = heard.slice(at + 1).some(({ seat }) => seat !== suspect && seat !== heard[at].seat);
  // Whoever has said so before has nothing to add.
  if (isTaken || suspect === mySeat || suspectedBy(view, talk, mySeat, view.round).includes(suspect)) return;
  const say = speakerFor(view, talk, rng);
  if (isTrusted(view, talk, suspect)) return say('sheltered', suspect);
  const isLiar = lieOf(view, talk, heard[at].seat) !== undefined;
  if (!isLiar && suspectsOf(view, talk).includes(suspect) && rng() < FOLLOWS)
    return say(isBare(heard[at].text) ? 'agreed' : 'convinced', suspect);
  // Who knows a vampire has no doubts about others.
  return knowsVampire(view) ? undefined : say('hesitated', suspect);
}

/** Whoever pleads in a vote hears from one of those who have voted for them. */
function replyToPlea(view: GeceView, talk: Talk, rng: Rng, heard: readonly Said[]): string | undefined {
  const vote = view.vote?.mine ?? null;
  const isAnswered = heard.some((said) => read(view, said).kind === 'unmoved');
  if (vote === null || isAnswered || !heard.some(({ seat }) => seat === vote)) return;
  // Whoever has been convinced says nothing, and votes for somebody else.
  const isUnmoved = geceVoteLeaders(view).seats.includes(vote) && suspectsOf(view, talk).includes(vote);
  return isUnmoved ? speakerFor(view, talk, rng)('unmoved', vote) : undefined;
}

/** What is said to a person who wants to vote, and to one who denies it. */
const REMARKS: readonly [RegExp, GeceLine][] = [
  [/\b(oylayalim|oylamaya|oylama baslasin|gecelim)\b/, 'hurried'],
  [/degilim\b|\bben degil|\b(koylu|masum)(yum|um)\b|\biftira|\balakam yok/, 'wavering'],
];
const NODS = new Set<GeceLine | undefined>(['hurried', 'delayed', 'wavering']);

/** Somebody takes up what a person has just said and asks for no other answer. By that the others see that it is done. */
function takeUp(view: GeceView, talk: Talk, rng: Rng): string | undefined {
  const isRemark = (said: Said) => isSmallTalk(view, said) || NODS.has(read(view, said).kind);
  const fresh = talk.said.slice(-STILL_FRESH);
  const last = fresh.findLast((said) => talk.guests.includes(said.seat) || isRemark(said));
  // Whoever has gone on to something else waits for no answer, and whoever writes without pause gets none.
  if (!last || !talk.guests.includes(last.seat) || last.round !== view.round) return;
  if (fresh.filter(({ seat }) => seat === last.seat).length > STILL_FRESH / 2) return;
  const { kind, against, claims, calls, called, answer } = read(view, last);
  if (called !== undefined || kind || claims || calls || answer || against.some((weight) => weight !== 0)) return;
  return remarkTo(last.text, view, talk, rng);
}

function remarkTo(text: string, view: GeceView, talk: Talk, rng: Rng): string | undefined {
  const remark = REMARKS.find(([words]) => words.test(foldSearch(text)));
  if (!remark) return talk.newLine(answersTo(text, 'playing'), rng);
  return speakerFor(view, talk, rng)(remark[1] === 'hurried' && isAccused(view, talk) ? 'delayed' : remark[1]);
}

/** Whose card has been seen can't be played by anybody else. */
const canPlay = ({ seats }: GeceView, role: Known) => seats.every((seat) => seat.role !== role);

/** One vampire who plays a role is enough. */
const mayPlay = (view: GeceView, talk: Talk, role: Known) =>
  canPlay(view, role) && view.pack?.every(({ seat }) => !hasClaimed(view, talk, seat));

function bluff(view: GeceView, talk: Talk, rng: Rng) {
  const say = speakerFor(view, talk, rng);
  const role = pick(
    KNOWN.filter((one) => mayPlay(view, talk, one)),
    rng,
  );
  if (role === 'doctor') return say('admitted', view.mySeat, { role });
  const suspect = suspectOf(view, talk, rng);
  // Nobody believes a seer who clears whom they have accused.
  const hasAccused = talk.said.some((said) => said.seat === view.mySeat && read(view, said).against[suspect] > 0);
  return role && say(hasAccused || rng() < 0.5 ? 'found' : 'revealed', suspect);
}

/**
 * A vampire who has said to be the seer or the doctor sees the village as if it were so, and goes on like a real one: with what
 * they have told of their nights, and with something new each morning.
 */
function asPlayed(view: GeceView, talk: Talk): GeceView {
  const { mySeat, round, seats, pack } = view;
  const mine = talk.said.filter(({ seat }) => seat === mySeat);
  const role = pack && mine.map((said) => read(view, said).claims).findLast((claims) => claims);
  if (!role || !canPlay(view, role)) return view;
  const friends = pack.map(({ seat }) => seat);
  const nights = mine.flatMap((said): SeerEntry[] => {
    const { kind, against } = read(view, said);
    const about = kind !== 'countered' && CLAIMS.has(kind) ? seats.filter(({ seat }) => against[seat] !== 0) : [];
    return about.map(({ seat }) => ({ round: said.round, seat, role: against[seat] > 0 ? 'vampire' : 'villager' }));
  });
  const isTold = (seat: number) => nights.some((entry) => entry.seat === seat);
  if (nights.at(-1)?.round !== round) {
    const strangers = othersAlive(view).filter((seat) => !friends.includes(seat) && !isTold(seat));
    const seat = strangers[round % strangers.length];
    if (seat !== undefined)
      nights.push({ round, seat, role: role === 'seer' && wasAccused(view, talk, seat) ? 'vampire' : 'villager' });
  }
  const roleOf = (seat: number) => {
    if (seat === mySeat) return role;
    const known = role === 'seer' ? nights.findLast((entry) => entry.seat === seat)?.role : undefined;
    // Nobody turns against a friend.
    return known ?? (friends.includes(seat) ? 'villager' : null);
  };
  return {
    ...view,
    myRole: role,
    pack: null,
    seats: seats.map((one) => (one.dead ? one : { ...one, role: roleOf(one.seat) })),
    seerLog: role === 'seer' ? nights : null,
    lastProtect: role === 'doctor' ? (nights.at(-1)?.seat ?? null) : null,
  };
}

const isHeldAgainst = (view: GeceView, talk: Talk, suspect: number, kind?: GeceLine) =>
  talk.said.some((said) => {
    const reading = read(view, said);
    return said.round === view.round && reading.kind === kind && reading.against[suspect] > 0;
  });

/** What is odd about somebody, unless it has been said today or is true of whoever would say it. */
function wonderAt(view: GeceView, talk: Talk, rng: Rng, suspect: number): string | undefined {
  const own = oddHabitsOf(view, talk, view.mySeat);
  const habits = oddHabitsOf(view, talk, suspect).filter(
    (one) => !own.includes(one) && !isHeldAgainst(view, talk, suspect, one),
  );
  const habit = pick(habits, rng);
  return habit && speakerFor(view, talk, rng)(habit, suspect, { dead: view.lastNight?.victim ?? undefined });
}

/** Why somebody suspects this one. To ask them for a reason is none. */
function reasonFor(view: GeceView, talk: Talk, rng: Rng, suspect: number): string | undefined {
  const held = holdAgainst(view, talk, rng, [suspect], 'baseless');
  const odd = wonderAt(view, talk, rng, suspect);
  return rng() < 0.5 ? (held ?? odd) : (odd ?? held);
}

/** What can be held against one of these and hasn't been today. */
function holdAgainst(
  view: GeceView,
  talk: Talk,
  rng: Rng,
  suspects: readonly number[],
  except?: GeceLine,
): string | undefined {
  const own = reasonsAgainst(view, talk, view.mySeat);
  const isSaid = ({ seat, kind, line }: Reason & { seat: number }) =>
    isHeldAgainst(view, talk, seat, kind) ||
    (line && talk.said.some((said) => read(view, said).quote === foldSearch(line)));
  // Nobody blames another one for a mistake of their own.
  const isShared = ({ kind, dead }: Reason) =>
    dead !== undefined && own.some((one) => one.kind === kind && one.dead === dead);
  const reasons = suspects
    .filter((seat) => !isTrusted(view, talk, seat))
    .flatMap((seat) => reasonsAgainst(view, talk, seat).map((reason) => ({ seat, ...reason })))
    .filter((reason) => reason.kind && reason.kind !== except && !isSaid(reason) && !isShared(reason));
  const reason = weighedPick(reasons, ({ weight }) => 1 + weight, rng);
  return reason && speakerFor(view, talk, rng)(reason.kind!, reason.seat, reason);
}

/** What somebody says who is asked about these. */
function judge(view: GeceView, talk: Talk, rng: Rng, among: readonly number[]): string | undefined {
  const say = speakerFor(view, talk, rng);
  const likely = suspectsOf(view, talk);
  const suspects = knowsVampire(view) ? likely : likely.filter((seat) => among.includes(seat));
  const suspect = weighedPick(suspects, (seat) => Math.max(0.5, 1 + blameOf(view, talk, seat)), rng);
  const hasSaid = suspectedBy(view, talk, view.mySeat, view.round).includes(suspect!);
  if (suspect === undefined || (among.length === 1 && !hasSaid && !knowsVampire(view) && rng() >= FOLLOWS)) {
    const other = among.find((seat) => seat !== view.mySeat);
    return say(other !== undefined && isTrusted(view, talk, other) ? 'sheltered' : 'hesitated', other);
  }
  return reasonFor(view, talk, rng, suspect) ?? say(hasSaid ? 'steadfast' : 'agreed', suspect);
}

/** What somebody says to a question. */
function answerTo(question: Said, view: GeceView, talk: Talk, rng: Rng): string | undefined {
  const { mySeat, round } = view;
  const { answer, among = [] } = read(view, question);
  if (!answer) return remarkTo(question.text, view, talk, rng);
  const mine = talk.said.filter(({ seat }) => seat === mySeat);
  if (answer === 'present') {
    // Who is told to say something may still owe an answer.
    const isOwed = (said: Said) =>
      said.seat === question.seat &&
      said.round === round &&
      read(view, said).asked === mySeat &&
      read(view, said).answer !== 'present';
    const owed = talk.said.findLast(isOwed);
    if (owed) return answerTo(owed, view, talk, rng);
  }
  const say = speakerFor(view, talk, rng);
  const suspect = suspectOf(view, talk, rng);
  const accused = among.filter((seat) => mine.some((said) => read(view, said).against[seat] > 0));
  if (accused.some((seat) => view.seats[seat].dead && view.seats[seat].role !== 'vampire')) return say('regretted');
  const isKnown = hasClaimed(view, talk, mySeat);
  const role = ownRole(view);
  const hasFound = findingsOf(view, talk, suspect).some(([, seat]) => geceSeatRole(view, seat) === 'vampire');
  if (answer === 'suspected' && role && hasFound && mayBeLast(view)) return ownUp(view, talk, rng, role);
  if (answer === 'suspected' && among.some((seat) => view.seats[seat].alive)) return judge(view, talk, rng, among);
  if (answer === 'slept' && isKnown) return nightOf(view, talk, rng, among);
  if (answer === 'introduced' && role && (isKnown || mayBeLast(view))) return ownUp(view, talk, rng, role);
  const hasTold = mine.some((said) => said.round === round && OF_SLEEP.has(read(view, said).kind));
  if (answer === 'slept' && hasTold) return say('sleptStill');
  if (isKnown && answer === 'denied') return say('insisted');
  if (answer === 'secretive') {
    // People vote as they have spoken.
    const voted = view.vote?.mine ?? suspectedBy(view, talk, mySeat, round - 1).at(-1);
    return voted === undefined ? say('secretive') : say('voted', voted);
  }
  if (answer === 'suspected') return reasonFor(view, talk, rng, suspect) ?? say('suspected', suspect);
  if (answer === 'hurried' && isAccused(view, talk)) return say('delayed');
  return answer === 'explained' ? explain(view, talk, rng, question) : say(answer!, suspect);
}

const isAccused = (view: GeceView, talk: Talk) =>
  othersAlive(view).some((seat) => voiceOf(view, talk, seat, view.mySeat) > 0);

/** "Niye ben?" and "Neden öyle dedin?" are about a suspicion. People also ask "Kapıyı niye iki kere kilitledin?" */
const OF_SUSPICION =
  /\b(ben|bana|beni|on[ua]|de(di|yo|mis)|suphe|vampir|oy|sebe|kanit|isi?m|sucl|atti|sec|inan|degil)|^\S+( \S+)?$/;

/** Why somebody suspects whom they have named: whoever is meant, or the last one. */
function explain(view: GeceView, talk: Talk, rng: Rng, question?: Said): string | undefined {
  const say = speakerFor(view, talk, rng);
  const { about = -1, among = [] } = question ? read(view, question) : {};
  if (question && about < 0 && among.length === 0 && !OF_SUSPICION.test(foldSearch(question.text)))
    return talk.newLine(answersTo(question.text, 'playing'), rng);
  const isKnown = hasClaimed(view, talk, view.mySeat);
  const suspects = suspectedBy(view, talk, view.mySeat, view.round);
  const last = lastAccusationBy(view, talk, view.mySeat);
  const named =
    suspects.find((seat) => seat === about || among.includes(seat)) ??
    suspects.find((seat) => read(view, last!).against[seat] > 0);
  if (named === undefined) {
    const hasVoted = view.vote !== null && view.vote.mine !== null;
    return say(isKnown ? 'insisted' : isAccused(view, talk) ? 'denied' : hasVoted ? 'explained' : 'unaccusing');
  }
  return reasonFor(view, talk, rng, named) ?? say(read(view, last!).against[named] >= CLAIM ? 'insisted' : 'explained');
}

/** What somebody says in a vote. Whoever is about to be sent away has nothing to hide any more. */
function lastWordOf(view: GeceView, talk: Talk, rng: Rng): string | undefined {
  const { mySeat } = view;
  if (speaksInVote(talk, mySeat)) return;
  const say = speakerFor(view, talk, rng);
  const role = ownRole(view);
  const heard = talk.said.filter(({ step }) => step === talk.step);
  if (!(role && isCalled(view, heard, role)) && !inDanger(view, talk).includes(mySeat)) {
    const question = questionIn(view, talk);
    if (question) return answerTo(question, view, talk, rng);
    return contradict(view, talk, rng) ?? replyToClaim(view, talk, rng, heard) ?? replyToPlea(view, talk, rng, heard);
  }
  if (role) return ownUp(view, talk, rng, role);
  return (rng() < BLUFFS && bluff(view, talk, rng)) || say('begged');
}

/** What somebody who sees this says by day: first what they are asked or accused of asks for, then what they think. */
function dayLine(view: GeceView, talk: Talk, rng: Rng): string | undefined {
  const { mySeat, myRole, round, lastNight, seats, pack } = view;
  const chance = (share: number) => rng() < share;
  const say = speakerFor(view, talk, rng);
  const tells = mayBeLast(view) ? 1 : TELLS;

  const heard = talk.said.filter((said) => said.round === round);
  if (lastNight && heard.length === 0) {
    const { victim } = lastNight;
    // No doctor praises the doctor.
    const opening = victim !== null ? say('mourned', victim) : myRole === 'doctor' ? undefined : say('spared');
    if (opening) return opening;
  }
  const mine = talk.said.filter(({ seat }) => seat === mySeat);
  const isOfGame = (said: Said) => !OPENINGS.has(read(view, said).kind) && !isSmallTalk(view, said);
  const today = mine.filter((said) => said.round === round && isOfGame(said));
  const isKnown = hasClaimed(view, talk, mySeat);
  const suspect = suspectOf(view, talk, rng);
  const findings = findingsOf(view, talk, suspect);
  const news = newsFor(view, talk);
  const question = questionIn(view, talk);
  const role = ownRole(view);
  if (role && !isKnown && isCalled(view, news, role)) return ownUp(view, talk, rng, role);
  if (question) return answerTo(question, view, talk, rng);

  const contradiction = contradict(view, talk, rng);
  if (contradiction) return contradiction;
  const attack = news.findLast((said) => read(view, said).against[mySeat] > 0);
  const replies = today.flatMap((said) => read(view, said).kind ?? []).filter((kind) => REPLIES.has(kind));
  if (attack) {
    const { kind, claims, excuse } = read(view, attack);
    const reply = (kind ? ANSWERS[kind] : claims ? undefined : excuse) ?? 'denied';
    // Who has said to be the doctor is no villager any more, and has not slept.
    const answer = isKnown && ['denied', 'slept', 'shrugged'].includes(reply) ? 'insisted' : reply;
    // A bare name is answered once, a reason each time that there is something else to say.
    if (replies.length === 0 || (answer !== 'denied' && !replies.includes(answer))) {
      if (claims && mayPlay(view, talk, claims) && chance(BLUFFS))
        return say('countered', attack.seat, { role: claims });
      return answer === 'explained' ? explain(view, talk, rng) : say(answer);
    }
  }
  const opinion =
    replyToClaim(view, talk, rng, heard) ?? replyToSuspicion(view, talk, rng, heard) ?? takeUp(view, talk, rng);
  if (opinion) return opinion;

  const open = likelySeats(view, { type: 'vote', seats: othersAlive(view) });
  const isNamed = seats.some(({ seat }) => seat !== mySeat && voiceOf(view, talk, seat, suspect) > 0);
  // A seer has seen them, or somebody who may still be one. What a seer has thought counts as well, once their card is known.
  const hasSeen = (said: Said) => {
    const weight = said.seat === mySeat ? 0 : read(view, said).against[suspect];
    return (
      weight >= CLAIM ||
      (weight > 0 &&
        seats[said.seat].role === 'seer' &&
        !isGuess(view, talk, said, suspect) &&
        lastAccusationBy(view, talk, said.seat) === said)
    );
  };
  const witness = talk.said.findLast(
    (said) =>
      hasSeen(said) && (seats[said.seat].alive || seats[said.seat].role === 'seer') && !lieOf(view, talk, said.seat),
  )?.seat;
  const suspicion = () => {
    if (witness === undefined) {
      const thought = isNamed && chance(FOLLOWS) ? 'agreed' : view.aliveCount > 3 ? 'suspected' : 'cornered';
      return reasonFor(view, talk, rng, suspect) ?? say(thought, suspect);
    }
    return (
      say(seats[witness].role === 'seer' ? 'recalled' : 'believed', suspect, { dead: witness }) ??
      say('agreed', suspect)
    );
  };
  const lines = today.length - replies.length;
  // Whoever is known has nothing to hide any more: each morning they tell what is new, and what still has to be done.
  const isNew = ([, who]: [GeceLine, number]) =>
    (geceSeatRole(view, who) === 'vampire' ? today : mine).every(
      (said) => !CLAIMS.has(read(view, said).kind) || read(view, said).against[who] === 0,
    );
  const speaksUp = isKnown || (lines > 0 ? mayBeLast(view) : chance(tells));
  const finding = speaksUp && findings.find(isNew);
  if (finding) return say(...finding);
  if (lines > 0) {
    // Who wants to vote has no more to say.
    if (talk.lasted < LATE || talk.silence < STILL || view.ready!.count > 0) return;
    // Nobody should be voted out before anybody has talked to them.
    const silent = silentOne(view, talk);
    if (silent !== undefined) return say('asked', silent);
    if (lines > 2) return;
    return suspectedBy(view, talk, mySeat, round).length === 0 ? suspicion() : holdAgainst(view, talk, rng, open);
  }

  if (pack && pack.length > 1 && mayPlay(view, talk, 'seer') && chance(LIES)) return say('found', suspect);
  // There is no greater news.
  if (witness !== undefined) return suspicion();
  const seer = seats.find(({ dead, role }) => dead && role === 'seer');
  const isClear = (seat: number) =>
    talk.said.some((said) => said.seat === seer?.seat && read(view, said).against[seat] < 0);
  const clear = othersAlive(view).find(isClear);
  const isRemembered = talk.said.some((said) => read(view, said).kind === 'vouched');
  if (seer && clear !== undefined && !isRemembered) return say('vouched', clear, { dead: seer.seat });
  const reason = chance(NOTICES) && holdAgainst(view, talk, rng, open);
  if (reason) return reason;
  // One after the other, or all of them, they would bore the village to sleep.
  const told = heard.map((said) => OF_SLEEP.has(read(view, said).kind));
  const isTold = told.at(-1) || told.filter(Boolean).length > view.aliveCount / 3;
  if (
    !isTold &&
    talk.lasted < LATE &&
    chance(TELLS_OF_NIGHT) &&
    !mine.some((said) => TOLD.has(read(view, said).kind))
  ) {
    const awake = pack?.length ?? Number(view.nightAction !== null);
    return say(chance(SLIPS[awake]) ? 'awake' : 'slept');
  }
  return suspicion();
}
