import type { MatchState } from '../../src/games/engine';
import type { Rng } from '../../src/games/random';
import { Heard } from './heard';

/** What somebody does in a second: an action of the game, words, or an action with the words that go with it. */
export interface Move<Means = unknown> {
  action?: { type: string; [detail: string]: unknown };
  say?: string;
  /** How it stands in the lists, before any name was put in. */
  line?: string;
  /** What the game makes of it, so that nobody has to read it back. */
  means?: Means;
  /** The whole table waits for it, so nobody takes long. */
  isAwaited?: boolean;
}

/** A line that was said in a match. People's come without a meaning: the game reads them. */
export interface Said<Means = unknown> extends Pick<Move<Means>, 'line' | 'means'> {
  seat: number;
  text: string;
  /** In Gece Köyü, on which day. */
  round: number;
  /** How many steps of the match were over by then. */
  step: number;
}

/** What has been said in a match, and how much time there was for it, in seconds of the evening. */
export class Talk<Means = unknown> {
  said: Said<Means>[] = [];
  /** Since one of the service's own people has said something. Whatever others write, they hold nobody up. */
  silence = 0;
  /** Since anybody has. */
  pause = 0;
  /** Each step has a deadline of its own: a phase, or somebody's turn to ask or to answer. */
  step = 0;
  /** How long this step has lasted. No clock is read, so a stop of the service takes nobody's time to type. */
  lasted = 0;
  /** In Casus Kim, who has been asked by whom, and in which step. */
  asked: { asker: number; seat: number; step: number }[] = [];
  /** The lines of this match, as they stand in the lists. */
  private readonly lines = new Set<string>();
  private round = 0;
  private standing?: string;

  /** `guests` are the seats of people, and `heard` is what was said this evening before. */
  constructor(
    readonly guests: readonly number[] = [],
    readonly heard = new Heard(),
  ) {}

  /** Whoever speaks and then ends the step has spoken in it: so lines are heard before the second is over. */
  hear(seat: number, text: string, { line, means }: Pick<Move<Means>, 'line' | 'means'> = {}) {
    this.said.push({ seat, text, line, means, round: this.round, step: this.step });
    this.pause = 0;
    if (!this.guests.includes(seat)) this.silence = 0;
  }

  /** A resident's line has been said, or sent as a move of the game. */
  use(line: string) {
    this.lines.add(line);
    this.heard.add(line);
  }

  /** One of these lines, and none that was said in this match. */
  newLine = (lines: readonly string[], rng: Rng): string | undefined =>
    this.heard.next(lines, rng, [...this.heard.latest(), ...this.lines]);

  /** Another second is over. */
  pass(state: MatchState) {
    this.silence++;
    this.pause++;
    this.lasted++;
    this.see(state);
  }

  /** How the match stands now. */
  see(state: MatchState) {
    const { phase, round, deadline, asker, target } = state as MatchState &
      Partial<Record<'round' | 'deadline' | 'asker' | 'target', number | null>>;
    this.round = round ?? 0;
    // Where the time for all questions is nearly up, the last ones share its deadline.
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

/** One of these, the likelier the more it weighs; nothing when none weighs anything. */
export function weighedPick<Value>(list: readonly Value[], weightOf: (one: Value) => number, rng: Rng) {
  const weights = list.map(weightOf);
  let left = rng() * weights.reduce((sum, weight) => sum + weight, 0);
  return list.find((_, i) => {
    left -= weights[i];
    return left < 0;
  });
}
