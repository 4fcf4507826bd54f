/** Returns the colour `fraction` of the way from one colour to another, all as "#RRGGBB". */
export function mix(from: string, to: string, fraction: number): string {
  const channels = (colour: string) => [1, 3, 5].map((at) => Number.parseInt(colour.slice(at, at + 2), 16));
  const [a, b] = [channels(from), channels(to)];
  return `#${a
    .map((channel, i) =>
      Math.round(channel + (b[i] - channel) * fraction)
        .toString(16)
        .padStart(2, '0'),
    )
    .join('')}`;
}
export const lighter = (colour: string, fraction: number) => mix(colour, '#FFFFFF', fraction);
export const darker = (colour: string, fraction: number) => mix(colour, '#20100C', fraction);
