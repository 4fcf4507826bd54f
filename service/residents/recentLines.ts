import type { Rng } from '../../src/games/random';

/** A line can be repeated after this many others. */
const LATELY = 12;

/** Every line that residents have said this evening, at any table, the latest one last. */
export class RecentLines {
  private readonly lines = new Set<string>();

  add(line: string) {
    this.lines.delete(line);
    this.lines.add(line);
  }

  /** Returns the `LATELY` latest lines, which are too fresh to repeat. */
  latest = () => [...this.lines].slice(-LATELY);

  /** Returns a random line that nobody has said yet, or else the one said longest ago. Leaves out those in `said`. */
  next(lines: readonly string[], rng: Rng, said: readonly string[] = []): string | undefined {
    const left = lines.filter((line) => !said.includes(line));
    const fresh = left.filter((line) => !this.lines.has(line));
    if (fresh.length > 0) return fresh[Math.floor(rng() * fresh.length)];
    return [...this.lines].find((line) => left.includes(line));
  }
}
