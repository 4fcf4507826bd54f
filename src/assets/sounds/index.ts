/**
 * Holds no sounds yet, so looking one up gives undefined.
 */
export const soundFiles: Record<string, number> = {};

export const musicFile = 0;
