/** Returns the colour `share` of the way from one colour to another, all as "#RRGGBB". */
export function mix(from: string, to: string, share: number): string {
  const parts = (colour: string) => [1, 3, 5].map((at) => Number.parseInt(colour.slice(at, at + 2), 16));
  const [a, b] = [parts(from), parts(to)];
  return `#${a
    .map((part, i) =>
      Math.round(part + (b[i] - part) * share)
        .toString(16)
        .padStart(2, '0'),
    )
    .join('')}`;
}
export const lighter = (colour: string, share: number) => mix(colour, '#FFFFFF', share);
export const darker = (colour: string, share: number) => mix(colour, '#20100C', share);
