import { foldSearch } from '../../../src/core/turkish';
import { type GeceLegal, type GeceView, geceSeatRole } from '../../../src/games/gece/rules/view';
import type { Rng } from '../../../src/games/random';
import { type Said, type Talk, weighedPick } from '../talk';
import { CLAIM, type Known, nameOf, read } from './hearing';
import type { GeceLine } from './lines';

/** How much speaks against somebody. */
const WAS_AWAKE = 10;
const LIED = 10;
const WAS_WRONG = 0.2;
const NAMES_NOBODY = 4;
const FOUND_ONE = -8;
/** Nobody likes to vote against their own words. */
const OWN = 30;
/** Nobody likes to send away a seer or doctor, unless two say that they are it or another one has died. */
export const AS_KNOWN = -6;
const RIVAL = 4;
/** A vampire is glad of a crowd: how much each vote draws theirs to the same seat. */
const CROWD = 5;
/** After so many seconds of a day one can say who is silent. */
export const LATE = 30;
/** Who names more than so many on a day names nobody. */
const MOST_NAMES = 2;
const LONGEST_QUOTE = 40;
export const OF_SLEEP = new Set<GeceLine | undefined>(['slept', 'sleptStill', 'awake']);
/** Who has said such a thing has not slept, and stands by it. */
export const CLAIMS = new Set<GeceLine | undefined>([
  'found',
  'foundNext',
  'foundStill',
  'revealed',
  'admitted',
  'repeated',
  'cleared',
  'saved',
  'checked',
  'covered',
  'guarded',
  'countered',
]);
export const TOLD = new Set([...CLAIMS, ...OF_SLEEP]);

export const othersAlive = ({ seats, mySeat }: GeceView) =>
  seats.filter(({ alive, seat }) => alive && seat !== mySeat).map(({ seat }) => seat);

/** Whom a vote may hit: nobody who is trusted, and of the others those whom it can still send away, as long as there are any. */
export function suspectsOf(view: GeceView, talk: Talk): readonly number[] {
  const likely = likelySeats(view, { type: 'vote', seats: othersAlive(view) });
  const open = likely.filter((seat) => !isTrusted(view, talk, seat));
  const close = open.filter((seat) => hasChance(view, seat));
  return [close, open].find(({ length }) => length > 0) ?? likely;
}

/** One of them, the likelier the more speaks against them. */
export function suspectOf(view: GeceView, talk: Talk, rng: Rng): number {
  const crowd = (view.myRole === 'vampire' && view.vote?.tally) || [];
  const suspicion = (seat: number) => Math.max(0.5, 1 + blameOf(view, talk, seat) + CROWD * (crowd[seat] ?? 0)) ** 2;
  return weighedPick(suspectsOf(view, talk), suspicion, rng)!;
}

/** Nobody goes when the village can't agree: a vote is wasted on somebody whom those that are left can't bring to the top. */
function hasChance({ vote }: GeceView, seat: number): boolean {
  if (!vote) return true;
  const { tally, voted, voters, mine } = vote;
  const others = tally.map((votes, at) => votes - Number(at === mine));
  const left = voters - voted + Number(mine !== null);
  return others[seat] + left > Math.max(...others);
}

/** What somebody has learned of the others counts: no vampire votes for a friend, and no seer spares one or looks twice. */
export function likelySeats(view: GeceView, { type, seats }: GeceLegal): readonly number[] {
  if (view.nightAction === 'protect' && type === 'target') return seats;
  const caught = seats.filter((seat) => geceSeatRole(view, seat) === 'vampire');
  if (type !== 'target' && view.myRole !== 'vampire' && caught.length > 0) return caught;
  const strangers = seats.filter((seat) => geceSeatRole(view, seat) === null);
  return strangers.length > 0 ? strangers : seats;
}

/** Whom the doctor covered in a night without a victim was meant to be it. */
export const isSaved = ({ lastProtect, lastNight }: GeceView, seat: number) =>
  lastProtect === seat && lastNight?.victim === null;

/** Nobody has died in the night, and somebody says today to be the doctor. */
export const hasSaved = (view: GeceView, said: Said) =>
  view.lastNight?.victim === null && said.round === view.round && read(view, said).claims === 'doctor';

/** Who says to be the seer or the doctor is it when that shows, or when the real one has had the time to contradict them. */
export const isProven = (view: GeceView, talk: Talk, seat: number) =>
  !view.pack &&
  talk.said.some(
    (said) => said.seat === seat && read(view, said).claims && (said.step < talk.step || hasSaved(view, said)),
  ) &&
  reasonsAgainst(view, talk, seat).every(({ weight }) => weight < RIVAL);

/** Their claim is a lie, or a seer whose card is known has seen them. */
const isExposed = (view: GeceView, talk: Talk, seat: number) =>
  lieOf(view, talk, seat) !== undefined ||
  talk.said.some((said) => geceSeatRole(view, said.seat) === 'seer' && read(view, said).against[seat] >= CLAIM);

/**
 * Nobody turns against somebody whom they have vouched for, nor against a seer or doctor who has vouched for them, nor against
 * anybody whom a seer has cleared, before the truth is out.
 */
export const isTrusted = (view: GeceView, talk: Talk, seat: number) =>
  isSaved(view, seat) ||
  isProven(view, talk, seat) ||
  (!isExposed(view, talk, seat) &&
    talk.said.some((said) => {
      const { against, claims } = read(view, said);
      if (said.seat === seat) return claims && against[view.mySeat] < 0;
      const isSeers =
        geceSeatRole(view, said.seat) === 'seer' || (claims === 'seer' && isProven(view, talk, said.seat));
      return against[seat] < 0 && (said.seat === view.mySeat || isSeers);
    }));

/** Who says such a thing, or anything in their own words, means that somebody is a vampire. */
const ACCUSATIONS = new Set<GeceLine | undefined>([
  'found',
  'foundNext',
  'foundStill',
  'suspected',
  'agreed',
  undefined,
]);
/** A person who says no more than this gives no reason. */
const BARE_WORDS = 4;
export const isBare = (text: string) => text.split(' ').length <= BARE_WORDS;

/** Something that speaks against somebody, and how one says it. */
export interface Reason {
  weight: number;
  kind?: GeceLine;
  /** The suspect's own words, and whose card proves them wrong. */
  line?: string;
  dead?: number;
  role?: Known;
}

/** Of a long line people quote the part that is about somebody, or else its beginning. */
function quoteOf(text: string, about = ''): string {
  if (text.length <= LONGEST_QUOTE) return text;
  const parts = text.split(/[,.?!:]/).map((part) => part.trim());
  return parts.find((part) => foldSearch(part).includes(foldSearch(about)))!;
}

/** What proves that somebody is not who they say they are: another one's card, or another role of their own. */
export function lieOf(view: GeceView, talk: Talk, speaker: number): Reason | undefined {
  const claims = talk.said.flatMap((said) => {
    const role = said.seat === speaker && read(view, said).claims;
    return role ? [{ role, line: said.text }] : [];
  });
  for (const claim of claims) {
    const holder = view.seats.find(({ seat, role }) => role === claim.role && seat !== speaker);
    if (holder) return { ...claim, weight: LIED, kind: holder.dead ? 'exposed' : undefined, dead: holder.seat };
  }
  return claims.some(({ role }) => role !== claims[0].role) ? { weight: LIED, kind: 'changed' } : undefined;
}

/** What it is worth that somebody says who they are. */
export function worthOfClaim(view: GeceView, talk: Talk, speaker: number, roles: ReadonlySet<Known>): Reason {
  const isRival = (said: Said) => {
    const { claims } = read(view, said);
    return said.seat !== speaker && view.seats[said.seat].alive && claims !== undefined && roles.has(claims);
  };
  return lieOf(view, talk, speaker) ?? { weight: talk.said.some(isRival) ? RIVAL : AS_KNOWN };
}

/** What everybody could hold against somebody who has listened. */
export function reasonsAgainst(view: GeceView, talk: Talk, suspect: number): Reason[] {
  const reasons: Reason[] = [];
  const judged = new Set<number>();
  const claimed = new Set<Known>();
  for (const said of talk.said) {
    const { kind, against, claims } = read(view, said);
    if (said.seat !== suspect) {
      // No vampire accuses another one.
      const speaker = view.seats[said.seat];
      if (speaker.dead && speaker.role === 'vampire' && against[suspect] > 0) reasons.push({ weight: FOUND_ONE });
      continue;
    }
    const line = quoteOf(said.text);
    if (claims) claimed.add(claims);
    if (kind === 'awake') reasons.push({ weight: WAS_AWAKE, kind: 'caught', line });
    for (const { seat, death, role } of view.seats) {
      if (!death || against[seat] <= 0 || judged.has(seat)) continue;
      judged.add(seat);
      if (role === 'vampire') reasons.push({ weight: FOUND_ONE });
      else {
        const weight = against[seat] === CLAIM ? LIED : WAS_WRONG;
        const quote = quoteOf(said.text, nameOf(view, seat));
        const isQuotable = ACCUSATIONS.has(kind) && quote.length <= LONGEST_QUOTE;
        reasons.push({ weight, kind: isQuotable ? 'wrong' : undefined, line: quote, dead: seat });
      }
    }
  }
  if (claimed.size > 0) return [...reasons, worthOfClaim(view, talk, suspect, claimed)];
  // On the first day one may still listen.
  if (view.round === 1) return [...reasons, ...impressionsOf(view, talk, suspect)];
  if (view.phase !== 'vote' && talk.lasted < LATE) return reasons;
  const named = Array.from({ length: view.round - 1 }, (_, day) => suspectedBy(view, talk, suspect, day + 2).length);
  const today = named.at(-1);
  if (today === 0 || today! > MOST_NAMES) {
    const lines = talk.said.filter(({ seat, round }) => seat === suspect && round === view.round).length;
    const kind = today ? 'scattered' : lines === 0 ? 'silent' : lines > 1 ? 'undecided' : undefined;
    const days = named.filter((count) => count === 0 || count > MOST_NAMES).length;
    reasons.push({ weight: NAMES_NOBODY * days, kind });
  }
  return reasons;
}

/** What can be held against somebody's words before any card is known. It proves nothing, but it asks for an answer. */
function impressionsOf(view: GeceView, talk: Talk, suspect: number): Reason[] {
  const mine = talk.said.filter(({ seat }) => seat === suspect);
  const hasTold = mine.some((said) => TOLD.has(read(view, said).kind));
  return mine.flatMap((said): Reason[] => {
    const { kind, against } = read(view, said);
    const line = quoteOf(said.text);
    if (kind === 'denied' && !hasTold) return [{ weight: 0, kind: 'dodged', line }];
    if (kind === 'agreed') return [{ weight: 0, kind: 'followed', line }];
    if (kind === 'slept') return [{ weight: 0, kind: 'fabled', line }];
    const isBaseless = kind === 'suspected' || (!kind && isBare(line));
    return isBaseless && against.some((weight) => weight > 0) ? [{ weight: 0, kind: 'baseless', line }] : [];
  });
}

/** What anybody may notice about somebody, and what they say to it. */
export const EXCUSES = {
  silenced: 'framed',
  neighbouring: 'unheard',
  wavered: 'reconsidered',
  vengeful: 'provoked',
  overlooked: 'unnoticed',
  hasty: 'begun',
  unasked: 'volunteered',
  tearful: 'grieving',
  brief: 'thrifty',
} satisfies Partial<Record<GeceLine, GeceLine>>;
type Habit = keyof typeof EXCUSES;
const HABITS = Object.keys(EXCUSES) as Habit[];

/**
 * What anybody may notice about how somebody behaves, and wonder at. It proves nothing, but it is so, and one can talk about it
 * before any card is known.
 */
export function oddHabitsOf(view: GeceView, talk: Talk, suspect: number): Habit[] {
  const { round, lastNight, ready } = view;
  const today = talk.said.filter((said) => said.round === round);
  const accuses = (said: Said, seat: number) => read(view, said).against[seat] > 0;
  const accusers = today.filter((said) => isAccusation(view, said));
  const mine = today.filter(({ seat }) => seat === suspect);
  const strikesBack = (said: Said, at: number) =>
    ACCUSATIONS.has(read(view, said).kind) &&
    today.slice(0, at).some((one) => accuses(one, suspect) && accuses(said, one.seat));
  const wasAsked = today.some((said) => read(view, said).answer === 'slept' || read(view, said).kind === 'dodged');
  const [before, now] = [round - 1, round].map((day) => suspectedBy(view, talk, suspect, day));
  const victim = lastNight?.victim ?? null;
  const othersSay = (lines: number) =>
    othersAlive(view).every((one) => one === suspect || today.filter(({ seat }) => seat === one).length >= lines);
  const habits: Record<Habit, boolean> = {
    silenced: victim !== null && suspectedBy(view, talk, victim, round - 1).includes(suspect),
    neighbouring: victim !== null && [1, view.seats.length - 1].includes(Math.abs(victim - suspect)),
    wavered: before.length === 1 && now.length === 1 && before[0] !== now[0] && view.seats[before[0]].alive,
    vengeful: today.some((said, at) => said.seat === suspect && strikesBack(said, at)),
    hasty: accusers.length > 1 && accusers[0].seat === suspect,
    tearful: today[0]?.seat === suspect && read(view, today[0]).kind === 'mourned',
    brief: ready !== null && talk.lasted >= LATE && mine.length === 1 && othersSay(2),
    unasked: !wasAsked && mine.some((said) => read(view, said).kind === 'slept'),
    overlooked:
      ready !== null && talk.lasted >= LATE && accusers.length > 2 && !accusers.some((said) => accuses(said, suspect)),
  };
  return HABITS.filter((habit) => habits[habit]);
}

/** Whom somebody has suspected on a day. */
export function suspectedBy(view: GeceView, talk: Talk, speaker: number, day: number): number[] {
  const lines = talk.said.filter(({ seat, round }) => seat === speaker && round === day);
  const isMeant = (seat: number) => lines.some((said) => read(view, said).against[seat] > 0);
  return view.seats.map(({ seat }) => seat).filter(isMeant);
}

const sum = (weights: readonly number[]) => weights.reduce((all, weight) => all + weight, 0);

/** How much speaks against somebody, for whoever sees this. */
export function blameOf(view: GeceView, talk: Talk, suspect: number): number {
  const reasons = reasonsAgainst(view, talk, suspect);
  const voices = sum(view.seats.map(({ seat }) => voiceOf(view, talk, seat, suspect)));
  // Few have listened: what somebody has let slip counts once anybody speaks against them.
  const slips = sum(reasons.filter(({ kind }) => kind === 'caught').map(({ weight }) => weight));
  const open = sum(reasons.filter(({ kind }) => kind !== 'caught').map(({ weight }) => weight));
  return open + voices * (voices > 0 ? 1 + slips : 1);
}

/** Whether a line speaks against anybody at all. */
export const isAccusation = (view: GeceView, said: Said) => read(view, said).against.some((weight) => weight > 0);

export const lastAccusationBy = (view: GeceView, talk: Talk, speaker: number) =>
  talk.said.findLast((said) => said.seat === speaker && isAccusation(view, said));

/** Whose card is known, or who is believed. */
const isSeer = (view: GeceView, talk: Talk, speaker: number) =>
  geceSeatRole(view, speaker) === 'seer' ||
  (talk.said.some((said) => said.seat === speaker && read(view, said).claims === 'seer') &&
    isTrusted(view, talk, speaker));

/** A seer who has told that they had looked at somebody else that night only guesses. */
export function isGuess(view: GeceView, talk: Talk, { seat, round }: Said, suspect: number): boolean {
  const told = talk.said
    .filter((said) => said.seat === seat && said.round === round && CLAIMS.has(read(view, said).kind))
    .map((said) => read(view, said).against)
    .filter((against) => against.some((weight) => weight !== 0));
  return told.length > 0 && told.every((against) => against[suspect] === 0);
}

/** How much somebody's last word on a suspect counts: today's, or whatever a seer has said. */
export function voiceOf(view: GeceView, talk: Talk, speaker: number, suspect: number): number {
  if (speaker === suspect) return 0;
  const knows = isSeer(view, talk, speaker);
  const last = talk.said.findLast(
    (said) =>
      said.seat === speaker &&
      read(view, said).against[suspect] !== 0 &&
      (said.round === view.round || (knows && !isGuess(view, talk, said, suspect))),
  );
  if (!last || lieOf(view, talk, speaker)) return 0;
  const isSeers = knows && !isGuess(view, talk, last, suspect);
  if (!isSeers && suspectedBy(view, talk, speaker, view.round).length > MOST_NAMES) return 0;
  // Who has learned since then who somebody is may change their mind.
  const hasAnswered = talk.said
    .slice(talk.said.indexOf(last))
    .some((said) => said.seat === suspect && read(view, said).claims);
  const isOwnLast = speaker === view.mySeat && !hasAnswered && last === lastAccusationBy(view, talk, view.mySeat);
  return read(view, last).against[suspect] * (isSeers ? 4 : isOwnLast ? OWN : 1);
}
