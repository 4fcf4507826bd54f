/** How many drawn faces stand for players without a photo, of women and of men. */
const DRAWN_FACES = 8;

function faceOf(id: string): number {
  let sum = 0;
  for (let i = 0; i < id.length; i++) sum = (31 * sum + id.charCodeAt(i)) % 9973;
  return sum % DRAWN_FACES;
}

/** What stands in place of a photo's path: which default picture, and behind it which face, so that not all look alike. */
export function drawnFacePath(id: string, isMan: boolean): string {
  const face = faceOf(id);
  return `/uploads/avatars/default-${isMan ? 'm' : 'f'}.png${face > 0 ? `#face${face}` : ''}`;
}
