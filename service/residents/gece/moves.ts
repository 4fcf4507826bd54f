import { type GeceView, geceSeatRole, geceVoteLeaders, legalFromView } from '../../../src/games/gece/rules/view';
import type { Rng } from '../../../src/games/random';
import { type MatchTalk, type ResidentMove, weightedPick } from '../talk';
import { accuses, claimedRole, linesBy, type Mind, mindOf, pickSuspect, suspectsOf } from './beliefs';
import type { ParsedLine } from './parseLine';
import { chooseDaySpeech, chooseVoteSpeech, pretendedMind } from './speech';

/**
 * Relative odds of choosing a player at night if that player seems to know something. For most players, the odds are 1.
 */
const KNOWING_ODDS = 3;
/** Relative odds that vampires choose a player who was accused the day before. */
const ACCUSED_ODDS = 0.2;
/**
 * Relative odds that a vampire chooses a person on the first night. They are tiny, because somebody who dies then
 * misses nearly the whole match.
 */
const NEWCOMER_ODDS = 0.001;
/** Seconds at the start of a night in which residents choose nobody, so that everybody can see that it is night. */
const NIGHTFALL_S = 3;

/** Seconds of silence after which a resident wants to vote. */
const QUIET_S = 15;
/** Seconds of silence after which a resident joins others who want to vote. */
const AGREED_QUIET_S = 7;

/** A player with the most votes is in danger if at least this fraction of all voters has voted for them. */
const DANGER_FRACTION = 0.3;
/** At the start of a vote, residents wait up to this many seconds for a player in danger to speak. */
const DEFENCE_S = 16;
/** Like `DEFENCE_S`, but for a resident who votes last. It's longer, because the last vote ends the poll at once. */
const LAST_VOTER_S = 22;
/**
 * Seconds for which residents don't vote after a line, so that everybody can read it. This applies only until the vote
 * has lasted for `DEFENCE_S`.
 */
const READING_S = 4;

/** Returns what a resident with this view does in one second, if anything. */
export function chooseGeceMove(view: GeceView, talk: MatchTalk<ParsedLine>, rng: Rng): ResidentMove<ParsedLine> | null {
  const legal = legalFromView(view);
  if (!legal) return null;
  const me = mindOf(view, talk, rng);
  switch (legal.type) {
    case 'target':
      return atNight(me, legal.seats);
    case 'ready':
      return byDay(pretendedMind(me), legal.on);
    case 'vote':
      return inVote(pretendedMind(me));
    case 'hunt':
      return { action: { type: 'hunt', seat: pickSuspect(me) } };
  }
}

/** Chooses a player for the night. Vampires, the doctor and the seer all prefer players who seem to know something. */
function atNight(me: Mind, seats: readonly number[]): ResidentMove<ParsedLine> | null {
  const { view, talk, rng } = me;
  if (talk.lasted < NIGHTFALL_S) return null;
  const choose = (seat?: number) => ({ action: { type: 'target', seat }, isAwaited: true });
  // The night can end early only if the vampires agree, so they follow the first one in the list who has chosen.
  const leader = view.pack?.find(({ target }) => target !== null);
  if (leader && leader.seat !== view.mySeat && leader.target !== view.myTarget) return choose(leader.target!);
  if (view.myTarget !== null) return null;
  const oddsOf = (seat: number) => {
    if (view.pack && view.round === 1 && talk.guests.includes(seat)) return NEWCOMER_ODDS;
    if (claimedRole(me, seat) || linesBy(me, seat).some(({ means }) => means.kind === 'cleared')) return KNOWING_ODDS;
    // Vampires mostly spare players who were accused, because the village may vote them out anyway.
    const isAccused = me.said.some((line) => line.round === view.round - 1 && accuses(line, seat));
    return view.pack && isAccused ? ACCUSED_ODDS : 1;
  };
  const unknown = seats.filter((seat) => view.nightAction === 'protect' || geceSeatRole(view, seat) === null);
  return choose(weightedPick(unknown.length > 0 ? unknown : seats, oddsOf, rng));
}

/** Talks until there is nothing left to say, and then asks for the vote. */
function byDay(me: Mind, canBeReady: boolean): ResidentMove<ParsedLine> | null {
  const { view, talk } = me;
  const speech = chooseDaySpeech(me);
  if (speech) return speech;
  const isAwaited = view.ready!.count > 0;
  const hasAgreed = linesBy(me, view.mySeat, view.round).some(({ means }) => means.kind === 'hurried');
  const isQuiet = Math.min(talk.pause, talk.lasted) >= (isAwaited ? AGREED_QUIET_S : QUIET_S);
  return canBeReady && (isQuiet || hasAgreed) ? { action: { type: 'ready', on: true }, isAwaited } : null;
}

/** Answers or pleads if necessary, lets players in danger speak, and then votes. */
function inVote(me: Mind): ResidentMove<ParsedLine> | null {
  const { view, talk, said } = me;
  const { voted, voters, mine } = view.vote!;
  const hasSpoken = (speaker: number) => said.some(({ seat, step }) => seat === speaker && step === talk.step);
  const { seats, votes } = geceVoteLeaders(view);
  const inDanger = votes >= DANGER_FRACTION * voters ? seats.filter((seat) => !hasSpoken(seat)) : [];
  const speech = hasSpoken(view.mySeat) ? undefined : chooseVoteSpeech(me, inDanger.includes(view.mySeat));
  if (speech) return speech;
  if (mine !== null && suspectsOf(me).includes(mine)) return null;
  // Wait for a player in danger who hasn't spoken in this vote yet. Wait longer when only one vote is missing, because
  // the last vote ends the poll at once.
  if (inDanger.length > 0 && talk.lasted < (voted === voters - 1 ? LAST_VOTER_S : DEFENCE_S)) return null;
  // Leaves time to read what was just said.
  if (talk.pause < READING_S && talk.lasted < DEFENCE_S) return null;
  return { action: { type: 'vote', seat: pickSuspect(me) }, isAwaited: voted > voters / 2 };
}
