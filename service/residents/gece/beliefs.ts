import { type GeceView, geceSeatRole } from '../../../src/games/gece/rules/view';
import type { Rng } from '../../../src/games/random';
import { type MatchTalk, type TalkLine, weightedPick } from '../talk';
import { type ClaimableRole, SEER_WORD_WEIGHT } from './lines';
import { type ParsedLine, parseLine } from './parseLine';

export type Line = TalkLine<ParsedLine> & { means: ParsedLine };

/** What a resident knows: their view of the match, and what players have written. */
export interface Mind {
  view: GeceView;
  talk: MatchTalk<ParsedLine>;
  rng: Rng;
  said: readonly Line[];
}

/** Collects what a resident knows. People's lines come without a meaning, so each is parsed here once. */
export function mindOf(view: GeceView, talk: MatchTalk<ParsedLine>, rng: Rng): Mind {
  for (const said of talk.said) said.means ??= parseLine(view, said);
  return { view, talk, rng, said: talk.said as Line[] };
}

export const accusationWeight = ({ means }: Line, seat: number) => means.against?.[seat] ?? 0;
export const accuses = (line: Line, seat: number) => accusationWeight(line, seat) > 0;
export const isAccusation = ({ means }: Line) => Object.values(means.against ?? {}).some((weight) => weight > 0);

export const otherLivingSeats = ({ view: { seats, mySeat } }: Mind) =>
  seats.filter(({ alive, seat }) => alive && seat !== mySeat).map(({ seat }) => seat);

export const linesBy = ({ said }: Mind, speaker: number, day?: number) =>
  said.filter(({ seat, round }) => seat === speaker && (day === undefined || round === day));

/** Returns the seats that a player has accused on this day, in the order of the seats. */
export const seatsAccusedBy = (me: Mind, speaker: number, day = me.view.round) =>
  me.view.seats.map(({ seat }) => seat).filter((seat) => linesBy(me, speaker, day).some((line) => accuses(line, seat)));

/** Returns the role that a player has claimed last. Only claims to be the seer or the doctor count. */
export const claimedRole = (me: Mind, speaker: number): ClaimableRole | undefined =>
  linesBy(me, speaker).findLast(({ means }) => means.claims)?.means.claims;

/**
 * Returns proof that a player has lied about their role, if one of these is true: their death has revealed another
 * role, another player is known to have the claimed role, the speaker has claimed two different roles, or they claimed
 * to have found a vampire, but that player is known to be innocent.
 */
export function proofOfLie(me: Mind, speaker: number) {
  const { seats } = me.view;
  const { dead, role: card } = seats[speaker];
  const lines = linesBy(me, speaker);
  for (const line of lines) {
    const { claims: role } = line.means;
    if (role && dead && card !== role) return { line, role };
    const holder = role && seats.find((one) => one.role === role && one.seat !== speaker);
    if (holder) return { line, role, holder };
    const innocent = seats.find(
      (one) => one.role && one.role !== 'vampire' && accusationWeight(line, one.seat) === SEER_WORD_WEIGHT,
    );
    if (innocent) return { line, role, innocent };
  }
  const claims = lines.flatMap(({ means }) => means.claims ?? []);
  const change = lines.find(({ means }) => means.claims && means.claims !== claims[0]);
  return change && { line: change, role: claims[0] };
}

/** Whether this line is a claim to be the doctor, made today after a night in which nobody died. */
export const isDoctorClaimAfterDeathlessNight = ({ view }: Mind, { means, round }: Line) =>
  view.lastNight?.victim === null && round === view.round && means.claims === 'doctor';

/**
 * Whether this resident believes a player who claims to be the seer or the doctor. Vampires never do, unless they
 * pretend to be one themselves. The others believe the claim unless `proofOfLie` finds a lie or another living player
 * makes the same claim. They start to believe it in the next phase, or at once if the player claims to be the doctor
 * after a night without a death.
 */
export const isBelieved = (me: Mind, speaker: number) =>
  !me.view.pack &&
  linesBy(me, speaker).some(
    (line) => line.means.claims && (line.step < me.talk.step || isDoctorClaimAfterDeathlessNight(me, line)),
  ) &&
  !hasRivalRoleClaim(me, speaker) &&
  !proofOfLie(me, speaker);

/**
 * Whether another living player claims the same role as the speaker. This resident's own claims don't count. Call this
 * only for a speaker who has claimed a role.
 */
export const hasRivalRoleClaim = (me: Mind, speaker: number) =>
  otherLivingSeats(me).some((seat) => seat !== speaker && claimedRole(me, seat) === claimedRole(me, speaker));

/** Whether a player is known or believed to be the seer. */
const isSeer = (me: Mind, speaker: number) =>
  geceSeatRole(me.view, speaker) === 'seer' || (claimedRole(me, speaker) === 'seer' && isBelieved(me, speaker));

/**
 * Whether this resident protected the player last night and nobody died, which shows that the player would have died
 * otherwise.
 */
export const hasRescued = ({ view: { lastProtect, lastNight } }: Mind, seat: number) =>
  lastProtect === seat && lastNight?.victim === null;

/**
 * Whether this resident trusts a player. Residents trust players whom they saved last night or whose claim they
 * believe. If nothing exposes a player, it is enough that this resident or a seer has vouched for them.
 */
export function isTrustedByResident(me: Mind, seat: number): boolean {
  if (hasRescued(me, seat) || isBelieved(me, seat)) return true;
  const isExposed = proofOfLie(me, seat) || me.said.some((line) => accuses(line, seat) && isSeer(me, line.seat));
  const vouches = (line: Line) =>
    accusationWeight(line, seat) < 0 && line.seat !== seat && (line.seat === me.view.mySeat || isSeer(me, line.seat));
  return !isExposed && me.said.some(vouches);
}

/** Factor for a resident's own latest accusation: nobody likes to vote against their own words. */
const OWN_WORDS_FACTOR = 30;
const LIE_BLAME = 10;
/**
 * Blame for a player who claims to be the seer or the doctor. It is negative, because the village doesn't want to vote
 * out a real one.
 */
const CLAIM_BLAME = -6;
/** Blame for a player who makes the same claim as another living player, because at least one of them is lying. */
const RIVAL_BLAME = 4;
/** Vampires hardly ever accuse each other, so a player who has accused one is probably no vampire. */
const FOUND_VAMPIRE_BLAME = -8;

/**
 * Returns how much a player's latest line about a suspect speaks against that suspect. Lines by proven liars don't
 * count. A line from an earlier day counts only if it is by a seer and isn't a plain accusation, which has a weight of
 * 1.
 */
function voiceAgainst(me: Mind, speaker: number, suspect: number): number {
  if (speaker === suspect || proofOfLie(me, speaker)) return 0;
  const lines = linesBy(me, speaker).filter((line) => accusationWeight(line, suspect) !== 0);
  const last = lines.findLast(
    (line) => line.round === me.view.round || (accusationWeight(line, suspect) !== 1 && isSeer(me, speaker)),
  );
  if (!last) return 0;
  const isOwn = speaker === me.view.mySeat && last === linesBy(me, speaker).findLast(isAccusation);
  // A resident may change their mind if the suspect has claimed a role since.
  const hasAnswered = me.said.slice(me.said.indexOf(last)).some(({ seat, means }) => seat === suspect && means.claims);
  return accusationWeight(last, suspect) * (isOwn && !hasAnswered ? OWN_WORDS_FACTOR : 1);
}

/** Returns how much speaks against a player from this resident's view: what was said, and what the cards have shown. */
export function blameOfSuspect(me: Mind, suspect: number): number {
  const { seats } = me.view;
  const claimBlame = claimedRole(me, suspect) && (hasRivalRoleClaim(me, suspect) ? RIVAL_BLAME : CLAIM_BLAME);
  const hasFound = seats.some(
    ({ dead, role, seat }) => dead && role === 'vampire' && linesBy(me, suspect).some((line) => accuses(line, seat)),
  );
  return seats.reduce(
    (sum, { seat }) => sum + voiceAgainst(me, seat, suspect),
    (proofOfLie(me, suspect) ? LIE_BLAME : (claimBlame ?? 0)) + (hasFound ? FOUND_VAMPIRE_BLAME : 0),
  );
}

/**
 * Returns the players whom a resident can suspect. A seer who has found living vampires suspects only those. All other
 * residents suspect the players whose role they don't know or, if there are none, anybody.
 */
function likelySuspects(me: Mind): readonly number[] {
  const others = otherLivingSeats(me);
  const knownVampires = others.filter((seat) => geceSeatRole(me.view, seat) === 'vampire');
  if (!me.view.pack && knownVampires.length > 0) return knownVampires;
  const unknown = others.filter((seat) => geceSeatRole(me.view, seat) === null);
  return unknown.length > 0 ? unknown : others;
}

/**
 * Whether this player can still get more votes than anybody else if the others don't change theirs. If not, a vote for
 * them is wasted, because even a tie wouldn't vote them out.
 */
function canBeVotedOut({ vote }: GeceView, seat: number): boolean {
  if (!vote) return true;
  const { tally, voted, voters, mine } = vote;
  const others = tally.map((votes, at) => votes - Number(at === mine));
  const left = voters - voted + Number(mine !== null);
  return others[seat] + left > Math.max(...others);
}

/**
 * Returns the players for whom a resident may vote: likely suspects whom they don't trust and who can still be voted
 * out. If there are none, it is enough that the resident doesn't trust them. A resident who trusts all likely suspects
 * can vote for any of them.
 */
export function suspectsOf(me: Mind): readonly number[] {
  const likely = likelySuspects(me);
  const untrusted = likely.filter((seat) => !isTrustedByResident(me, seat));
  const inReach = untrusted.filter((seat) => canBeVotedOut(me.view, seat));
  return [inReach, untrusted].find(({ length }) => length > 0) ?? likely;
}

/**
 * Weight that each vote gives to its target when the last vampire decides how to vote. Without fellow vampires, it is
 * safest to vote like the others. A vampire who pretends to be the seer or the doctor votes like one instead.
 */
const CROWD_WEIGHT = 20;

/** Returns a random suspect. The more speaks against a player, the more likely they are to be picked. */
export function pickSuspect(me: Mind): number {
  const crowd = (me.view.pack?.length === 1 && me.view.vote?.tally) || [];
  const suspicion = (seat: number) =>
    Math.max(0.5, 1 + blameOfSuspect(me, seat) + CROWD_WEIGHT * (crowd[seat] ?? 0)) ** 2;
  return weightedPick(suspectsOf(me), suspicion, me.rng)!;
}
