import { createHash, randomBytes, timingSafeEqual } from 'node:crypto';

/** A credential for a client to keep. The service itself keeps only its hash. */
export const newSecret = () => randomBytes(32).toString('base64url');

/** Secrets of 256 random bits need no slow hash: there is nothing to guess. */
export const hashOf = (secret: string) => createHash('sha256').update(secret).digest('base64url');

export const newId = (prefix: string) => prefix + randomBytes(8).toString('hex');

export function sameText(a: string, b: string): boolean {
  const [left, right] = [a, b].map((text) => createHash('sha256').update(text).digest());
  return timingSafeEqual(left, right);
}
