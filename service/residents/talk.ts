import type { MatchState } from '../../src/games/engine';
import type { Rng } from '../../src/games/random';
import { RecentLines } from './recentLines';

/** What a player does in one second: an action of the game, a chat line, or both. */
export interface ResidentMove<Means = unknown> {
  action?: { type: string; [detail: string]: unknown };
  say?: string;
  /** The line from the lists that the resident says, before its placeholders are filled in. */
  line?: string;
  /** What the line means to the game, so that nobody has to parse it. */
  means?: Means;
  /**
   * Whether residents make this move sooner than other moves, for example because the whole table is waiting for it.
   */
  isAwaited?: boolean;
}

/** A line said in a match. Lines by people have no `means` until `mindOf` parses them. */
export interface TalkLine<Means = unknown> extends Pick<ResidentMove<Means>, 'line' | 'means'> {
  seat: number;
  text: string;
  /** In Gece Köyü, the round in which it was said: a night and the day after it. */
  round: number;
  /** The value of `MatchTalk.step` when it was said. */
  step: number;
}

/** What has been said in a match, and how much time has passed, in simulated seconds. */
export class MatchTalk<Means = unknown> {
  said: TalkLine<Means>[] = [];
  /** Time since a resident last spoke. Lines by people don't reset it, so nobody can keep residents from speaking. */
  silence = 0;
  /** Time since anybody last spoke. */
  pause = 0;
  /**
   * Number of the current step. A new one starts with each phase, each player's turn to ask or answer, and each letter
   * of a drawing's word that opens to everybody.
   */
  step = 0;
  /** Time since this step began. */
  lasted = 0;
  /** In Casus Kim: who asked whom, and the step in which the answer is due. */
  asked: { asker: number; seat: number; step: number }[] = [];
  /** The lines from the lists that residents have already used in this match. */
  private readonly lines = new Set<string>();
  private round = 0;
  private standing?: string;

  /** `guests` are the seats of people. `recentLines` holds what residents have said, at other tables too. */
  constructor(
    readonly guests: readonly number[] = [],
    readonly recentLines = new RecentLines(),
  ) {}

  /**
   * Records a line. Call this before `pass` and `see`, because these may start a new step, and the line belongs to the
   * step in which it was written.
   */
  hear(seat: number, text: string, { line, means }: Pick<ResidentMove<Means>, 'line' | 'means'> = {}) {
    this.said.push({ seat, text, line, means, round: this.round, step: this.step });
    this.pause = 0;
    if (!this.guests.includes(seat)) this.silence = 0;
  }

  /**
   * Marks one of the residents' prewritten lines as used, whether a resident said it in the chat or sent it as a move.
   */
  use(line: string) {
    this.lines.add(line);
    this.recentLines.add(line);
  }

  /** Returns one of these lines that is new to this match and wasn't said lately elsewhere, if there is one. */
  newLine = (lines: readonly string[], rng: Rng): string | undefined =>
    this.recentLines.next(lines, rng, [...this.recentLines.latest(), ...this.lines]);

  /** Advances by one second. */
  pass(state: MatchState) {
    this.silence++;
    this.pause++;
    this.lasted++;
    this.see(state);
  }

  /** Starts a new step if the match has moved on. */
  see(state: MatchState) {
    const { phase, round, deadline, asker, target } = state as MatchState &
      Partial<Record<'round' | 'deadline' | 'asker' | 'target', number | null>>;
    this.round = round ?? 0;
    // In Casus Kim, the last turns all end when the time for questions runs out. They have the same deadline, and
    // differ only in who asks whom.
    const standing = [phase, deadline, asker, target].join();
    if (standing === this.standing) return;
    this.standing = standing;
    this.step++;
    this.lasted = 0;
    if (typeof target === 'number') this.asked.push({ asker: asker!, seat: target, step: this.step });
  }
}

export const pick = <Value>(list: readonly Value[], rng: Rng): Value | undefined =>
  list[Math.floor(rng() * list.length)];

/** Returns a random item, with a probability proportional to its weight; undefined if all weights are 0. */
export function weightedPick<Value>(list: readonly Value[], weightOf: (one: Value) => number, rng: Rng) {
  const weights = list.map(weightOf);
  let left = rng() * weights.reduce((sum, weight) => sum + weight, 0);
  return list.find((_, i) => {
    left -= weights[i];
    return left < 0;
  });
}
