import type { Loose } from '../lookup';

/** An answer that is no success. A request without an answer fails with the platform's own error. */
export class ApiFailure extends Error {
  /** A name such as "already_seated:t7", or a sentence for the player; empty when something on the way answered. */
  readonly text: string;
  /** The name of the reason when the text is a sentence. */
  readonly code: string;

  constructor(
    readonly status: number,
    { error, code }: Loose,
  ) {
    super(error ? String(error) : `http_${status}`);
    this.name = 'ApiFailure';
    this.text = String(error ?? '');
    this.code = String(code ?? '');
  }

  /** Whether one of these names stands in the text or is the code. */
  says(...names: string[]): boolean {
    return names.some((name) => name === this.code || this.text.includes(name));
  }
}

/**
 * Why the service turned a request down. Null when the request may have worked all the same: no answer came, or a gateway
 * gave one in the service's place.
 */
export const refusalOf = (error: unknown): ApiFailure | null =>
  error instanceof ApiFailure && (error.status < 500 || error.text !== '') ? error : null;

/** What could go through at the next attempt, unlike a refusal. */
export const mayPassLater = (error: unknown): boolean =>
  !(error instanceof ApiFailure) || error.status >= 500 || [401, 408, 429].includes(error.status);
