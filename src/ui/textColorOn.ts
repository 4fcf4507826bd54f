/** White text on a brighter background is hard to read outdoors. */
const MAX_BRIGHTNESS = 0.27;

/** Returns how bright a colour appears, from 0 to 1. */
function brightness(color: string): number {
  const [red, green, blue] = [1, 3, 5].map((at) => (Number.parseInt(color.slice(at, at + 2), 16) / 255) ** 2.2);
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue;
}

/** Returns the text colour for a background, which is given as "#RRGGBB": white, or navy on a bright background. */
export const textColorOn = (ground: string): string => (brightness(ground) > MAX_BRIGHTNESS ? '#1B2A4A' : '#FFFFFF');
