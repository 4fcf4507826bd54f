/** Number of drawn faces for players without a photo, for women and men each. */
const DRAWN_FACES = 8;

function faceOf(id: string): number {
  let sum = 0;
  for (let i = 0; i < id.length; i++) sum = (31 * sum + id.charCodeAt(i)) % 9973;
  return sum % DRAWN_FACES;
}

/**
 * Returns the path of a default picture. Its fragment selects the face, so not all players without a photo look alike.
 */
export function defaultAvatarPath(id: string, isMan: boolean): string {
  const face = faceOf(id);
  return `/uploads/avatars/default-${isMan ? 'm' : 'f'}.png${face > 0 ? `#face${face}` : ''}`;
}
