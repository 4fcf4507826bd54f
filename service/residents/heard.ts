import type { Rng } from '../../src/games/random';

/** After so many others a line may come back. */
const LATELY = 12;

/** Every line that the service's own people have said this evening, at whichever table, the last one at its end. */
export class Heard {
  private readonly lines = new Set<string>();

  add(line: string) {
    this.lines.delete(line);
    this.lines.add(line);
  }

  /** What nobody wants to hear again yet. */
  latest = () => [...this.lines].slice(-LATELY);

  /** One of these that nobody has heard, or else the one that was said longest ago; none that was just `said`. */
  next(lines: readonly string[], rng: Rng, said: readonly string[] = []): string | undefined {
    const left = lines.filter((line) => !said.includes(line));
    const fresh = left.filter((line) => !this.lines.has(line));
    if (fresh.length > 0) return fresh[Math.floor(rng() * fresh.length)];
    return [...this.lines].find((line) => left.includes(line));
  }
}
