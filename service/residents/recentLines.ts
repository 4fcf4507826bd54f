import type { Rng } from '../../src/games/random';

/** Number of latest lines that are too fresh to repeat in a match. */
const RECENT_COUNT = 12;

/** The lines that residents have said, the latest one last. */
export class RecentLines {
  private readonly lines = new Set<string>();

  add(line: string) {
    this.lines.delete(line);
    this.lines.add(line);
  }

  /** Returns the `RECENT_COUNT` latest lines. */
  latest = () => [...this.lines].slice(-RECENT_COUNT);

  /**
   * Returns a random one of `lines` that hasn't been added yet, or else the one added longest ago; never one of
   * `excluded`.
   */
  next(lines: readonly string[], rng: Rng, excluded: readonly string[] = []): string | undefined {
    const remaining = lines.filter((line) => !excluded.includes(line));
    const newLines = remaining.filter((line) => !this.lines.has(line));
    if (newLines.length > 0) return newLines[Math.floor(rng() * newLines.length)];
    return [...this.lines].find((line) => remaining.includes(line));
  }
}
