import { createHash, randomBytes, timingSafeEqual } from 'node:crypto';

/** Returns a secret that can't be guessed. The service stores only its hash. */
export const newSecret = () => randomBytes(32).toString('base64url');

/**
 * Hashes a secret. The 256 random bits of `newSecret` can't be guessed, so they don't need a slow hash. Passwords of
 * tables are weaker, but only protect a table.
 */
export const hashOf = (secret: string) => createHash('sha256').update(secret).digest('base64url');

export const newId = (prefix: string) => prefix + randomBytes(8).toString('hex');

export function equalSecrets(a: string, b: string): boolean {
  const [left, right] = [a, b].map((text) => createHash('sha256').update(text).digest());
  return timingSafeEqual(left, right);
}
