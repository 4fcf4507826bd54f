import { type GeceView, geceSeatRole } from '../../../src/games/gece/rules/view';
import type { Rng } from '../../../src/games/random';
import { type Said, type Talk, weighedPick } from '../talk';
import { hear, type Means } from './hearing';
import { type Known, SEEN } from './lines';

export type Line = Said<Means> & { means: Means };

/** What somebody in the village sees, and everything that was said there. */
export interface Mind {
  view: GeceView;
  talk: Talk<Means>;
  rng: Rng;
  said: readonly Line[];
}

/** People's lines come without a meaning, and are read once. */
export function mindOf(view: GeceView, talk: Talk<Means>, rng: Rng): Mind {
  for (const said of talk.said) said.means ??= hear(view, said);
  return { view, talk, rng, said: talk.said as Line[] };
}

export const weightOn = ({ means }: Line, seat: number) => means.against?.[seat] ?? 0;
export const accuses = (line: Line, seat: number) => weightOn(line, seat) > 0;
export const isAccusation = ({ means }: Line) => Object.values(means.against ?? {}).some((weight) => weight > 0);

export const othersAlive = ({ view: { seats, mySeat } }: Mind) =>
  seats.filter(({ alive, seat }) => alive && seat !== mySeat).map(({ seat }) => seat);

export const linesOf = ({ said }: Mind, speaker: number, day?: number) =>
  said.filter(({ seat, round }) => seat === speaker && (day === undefined || round === day));

/** Whom somebody has suspected on a day. */
export const suspectedBy = (me: Mind, speaker: number, day = me.view.round) =>
  me.view.seats.map(({ seat }) => seat).filter((seat) => linesOf(me, speaker, day).some((line) => accuses(line, seat)));

/** Who somebody has said to be, if anybody of weight. */
export const claimOf = (me: Mind, speaker: number): Known | undefined =>
  linesOf(me, speaker).findLast(({ means }) => means.claims)?.means.claims;

/** What shows that somebody is not who they say they are: another one's card, another role of their own, or an innocent one. */
export function lieOf(me: Mind, speaker: number) {
  const { seats } = me.view;
  const lines = linesOf(me, speaker);
  for (const line of lines) {
    const { claims: role } = line.means;
    const holder = role && seats.find((one) => one.role === role && one.seat !== speaker);
    if (holder) return { line, role, holder };
    const innocent = seats.find((one) => one.dead && one.role !== 'vampire' && weightOn(line, one.seat) === SEEN);
    if (innocent) return { line, role, innocent };
  }
  const claims = lines.flatMap(({ means }) => means.claims ?? []);
  const change = lines.find(({ means }) => means.claims && means.claims !== claims[0]);
  return change && { line: change, role: claims[0] };
}

/** Nobody has died in the night, and somebody says today to be the doctor. */
export const saysToHaveSaved = ({ view }: Mind, { means, round }: Line) =>
  view.lastNight?.victim === null && round === view.round && means.claims === 'doctor';

/** Who says to be the seer or the doctor is believed when nothing speaks against it, and nobody else has said so in time. */
export const isBelieved = (me: Mind, speaker: number) =>
  !me.view.pack &&
  linesOf(me, speaker).some((line) => line.means.claims && (line.step < me.talk.step || saysToHaveSaved(me, line))) &&
  !hasRival(me, speaker) &&
  !lieOf(me, speaker);

/** Whether somebody else who is alive says to be the same. */
export const hasRival = (me: Mind, speaker: number) =>
  othersAlive(me).some((seat) => seat !== speaker && claimOf(me, seat) === claimOf(me, speaker));

/** Whose card is known, or who is believed. */
const isSeer = (me: Mind, speaker: number) =>
  geceSeatRole(me.view, speaker) === 'seer' || (claimOf(me, speaker) === 'seer' && isBelieved(me, speaker));

/** Whom the doctor has covered in a night without a death was meant to die. */
export const isSaved = ({ view: { lastProtect, lastNight } }: Mind, seat: number) =>
  lastProtect === seat && lastNight?.victim === null;

/**
 * Nobody turns against a seer or doctor whom they believe, against whom that seer has cleared, or against somebody whom they
 * have vouched for themselves, before the truth is out.
 */
export function isTrusted(me: Mind, seat: number): boolean {
  if (isSaved(me, seat) || isBelieved(me, seat)) return true;
  const isExposed = lieOf(me, seat) || me.said.some((line) => accuses(line, seat) && isSeer(me, line.seat));
  const vouches = (line: Line) =>
    weightOn(line, seat) < 0 && line.seat !== seat && (line.seat === me.view.mySeat || isSeer(me, line.seat));
  return !isExposed && me.said.some(vouches);
}

/** Nobody likes to vote against their own words. */
const OWN = 30;
const LIED = 10;
/** Nobody likes to send away a seer or doctor, unless two say that they are it. */
const CLAIMS = -6;
const RIVAL = 4;
/** No vampire accuses another one. */
const FOUND_ONE = -8;

/** How much somebody's last word on another one counts: today's, or what a seer has seen. */
function voiceOf(me: Mind, speaker: number, suspect: number): number {
  if (speaker === suspect || lieOf(me, speaker)) return 0;
  const lines = linesOf(me, speaker).filter((line) => weightOn(line, suspect) !== 0);
  const last = lines.findLast(
    (line) => line.round === me.view.round || (weightOn(line, suspect) !== 1 && isSeer(me, speaker)),
  );
  if (!last) return 0;
  const isOwn = speaker === me.view.mySeat && last === linesOf(me, speaker).findLast(isAccusation);
  // Who has learned since then who somebody is may change their mind.
  const hasAnswered = me.said.slice(me.said.indexOf(last)).some(({ seat, means }) => seat === suspect && means.claims);
  return weightOn(last, suspect) * (isOwn && !hasAnswered ? OWN : 1);
}

/** How much speaks against somebody, for whoever sees this: what was said of them, and what the cards have shown. */
export function blameOf(me: Mind, suspect: number): number {
  const { seats } = me.view;
  const claim = claimOf(me, suspect) && (hasRival(me, suspect) ? RIVAL : CLAIMS);
  const hasFound = seats.some(
    ({ dead, role, seat }) => dead && role === 'vampire' && linesOf(me, suspect).some((line) => accuses(line, seat)),
  );
  return seats.reduce(
    (sum, { seat }) => sum + voiceOf(me, seat, suspect),
    (lieOf(me, suspect) ? LIED : (claim ?? 0)) + (hasFound ? FOUND_ONE : 0),
  );
}

/** What somebody has learned of the others counts: no vampire votes for a friend, and no seer spares one. */
function likelySuspects(me: Mind): readonly number[] {
  const others = othersAlive(me);
  const caught = others.filter((seat) => geceSeatRole(me.view, seat) === 'vampire');
  if (!me.view.pack && caught.length > 0) return caught;
  const strangers = others.filter((seat) => geceSeatRole(me.view, seat) === null);
  return strangers.length > 0 ? strangers : others;
}

/** Nobody goes when the village can't agree: a vote is wasted on somebody whom those that are left can't bring to the top. */
function hasChance({ vote }: GeceView, seat: number): boolean {
  if (!vote) return true;
  const { tally, voted, voters, mine } = vote;
  const others = tally.map((votes, at) => votes - Number(at === mine));
  const left = voters - voted + Number(mine !== null);
  return others[seat] + left > Math.max(...others);
}

/** Whom a vote may hit: nobody who is trusted, and of the others those whom it can still send away, as long as there are any. */
export function suspectsOf(me: Mind): readonly number[] {
  const likely = likelySuspects(me);
  const open = likely.filter((seat) => !isTrusted(me, seat));
  const close = open.filter((seat) => hasChance(me.view, seat));
  return [close, open].find(({ length }) => length > 0) ?? likely;
}

/** A vampire who is alone is glad of a crowd: how much each vote draws theirs to the same seat. */
const CROWD = 20;

/** One of them, the likelier the more speaks against them. */
export function drawSuspect(me: Mind): number {
  const crowd = (me.view.pack?.length === 1 && me.view.vote?.tally) || [];
  const suspicion = (seat: number) => Math.max(0.5, 1 + blameOf(me, seat) + CROWD * (crowd[seat] ?? 0)) ** 2;
  return weighedPick(suspectsOf(me), suspicion, me.rng)!;
}
