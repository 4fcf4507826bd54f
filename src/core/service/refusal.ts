import { ApiFailure } from './http';

/** Why the service turned a request down. */
export interface Refusal {
  status: number;
  /** A name such as "already_seated:t7", or a sentence for the player; empty when something on the way answered. */
  text: string;
  /** The name of the reason when the text is a sentence. */
  code: string;
  /** Whether one of these names stands in the text or is the code. */
  says(...names: string[]): boolean;
}

/** Null for a request that got no answer at all. */
export function refusalOf(error: unknown): Refusal | null {
  if (!(error instanceof ApiFailure)) return null;
  const text = String(error.payload.error ?? '');
  const code = String(error.payload.code ?? '');
  return {
    status: error.status,
    text,
    code,
    says: (...names) => names.some((name) => name === code || text.includes(name)),
  };
}

/** What could go through at the next attempt, unlike a refusal. */
export const mayPassLater = (error: unknown) =>
  !(error instanceof ApiFailure) || error.status >= 500 || [401, 408, 429].includes(error.status);
