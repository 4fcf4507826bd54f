import type { Loose } from '../lookup';

/**
 * Frameworks and gateways write these by themselves, as while the service is being renewed. Its own names begin with a small
 * letter: "forbidden" is a reason.
 */
const STATUS_NAMES =
  /^(bad request|unauthorized|payment required|forbidden|not found|method not allowed|not acceptable|request time-?out|conflict|gone|(payload|content|request entity) too large|unprocessable (entity|content)|too many requests|internal server error|not implemented|bad gateway|service (temporarily )?unavailable|gateway time-?out)$/i;

const isReason = (error: unknown): error is string =>
  typeof error === 'string' && !(/^[A-Z]/.test(error) && STATUS_NAMES.test(error));

/** An answer that is no success. A request without an answer fails with the platform's own error. */
export class ApiFailure extends Error {
  /** A name such as "already_seated:t7", or a sentence for the player; empty when something on the way answered. */
  readonly text: string;
  /** The name of the reason when the text is a sentence. */
  readonly code: string;

  constructor(
    readonly status: number,
    { error, code }: Loose,
    /** Captive portals and proxies respond with web pages, the service never does. */
    readonly isPage = false,
  ) {
    // A gateway turns away a large upload by itself, and the service never sees it.
    const text = isReason(error) ? error : status === 413 ? 'file_too_large' : '';
    super(text || `http_${status}`);
    this.name = 'ApiFailure';
    this.text = text;
    this.code = String(code ?? '');
  }

  /** Whether one of these names stands in the text or is the code. */
  says(...names: string[]): boolean {
    return names.some((name) => name === this.code || this.text.includes(name));
  }
}

/**
 * Returns the error if the service refused the request, which then changed nothing. Returns null if no response came, or only
 * one from something on the way, such as a captive portal: the request may have worked all the same. The service always gives a
 * reason, except for a refused token. Gateways refuse those too, so any 401 counts unless it is a web page.
 */
export const refusalOf = (error: unknown): ApiFailure | null =>
  error instanceof ApiFailure && (error.text !== '' || (error.status === 401 && !error.isPage)) ? error : null;

/** What could go through at the next attempt, unlike most refusals. */
export function mayPassLater(error: unknown): boolean {
  const refusal = refusalOf(error);
  return !refusal || refusal.status >= 500 || [401, 408, 429].includes(refusal.status);
}
