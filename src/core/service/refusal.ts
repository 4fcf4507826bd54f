import type { UncheckedRecord } from '../lookup';

/**
 * Names of HTTP statuses. Frameworks and gateways send them as the error if they respond themselves, as during a
 * deployment. The service's own codes begin with a small letter, so "forbidden" is a reason, but "Forbidden" isn't.
 */
const STATUS_NAMES =
  /^(bad request|unauthorized|payment required|forbidden|not found|method not allowed|not acceptable|request time-?out|conflict|gone|(payload|content|request entity) too large|unprocessable (entity|content)|too many requests|internal server error|not implemented|bad gateway|service (temporarily )?unavailable|gateway time-?out)$/i;

const isReason = (error: unknown): error is string =>
  typeof error === 'string' && !(/^[A-Z]/.test(error) && STATUS_NAMES.test(error));

/**
 * An unsuccessful response, whoever sent it. A request that fails in any other way rejects with another kind of error.
 */
export class ApiFailure extends Error {
  /**
   * The service's reason: a code such as "already_seated:t7", or a sentence for the player. If the response gives none,
   * this is "file_too_large" for status 413, and otherwise empty.
   */
  readonly text: string;
  /** A short code that the service sends in addition to some reasons. Empty if there is none. */
  readonly code: string;

  constructor(
    readonly status: number,
    { error, code }: UncheckedRecord,
    /** Whether the response is a web page, which comes from a captive portal or proxy, not from the service. */
    readonly isPage = false,
  ) {
    // Gateways reject large uploads themselves, before the service sees them.
    const text = isReason(error) ? error : status === 413 ? 'file_too_large' : '';
    super(text || `http_${status}`);
    this.name = 'ApiFailure';
    this.text = text;
    this.code = String(code ?? '');
  }

  /** Whether the text contains one of these codes, or `code` is one of them. */
  says(...codes: string[]): boolean {
    return codes.some((name) => name === this.code || this.text.includes(name));
  }
}

/**
 * Returns the error if the request was refused, and therefore not carried out. Returns null if there was no response or
 * if it gives no reason, for example because a captive portal sent it. In those cases, the service may still have done
 * what was requested.
 *
 * Two statuses count as refusals even without a reason, because gateways refuse requests themselves: 413, and 401
 * unless the response is a web page.
 */
export const refusalOf = (error: unknown): ApiFailure | null =>
  error instanceof ApiFailure && (error.text !== '' || (error.status === 401 && !error.isPage)) ? error : null;

/** Whether an automatic retry makes sense. After most refusals, it doesn't. */
export function isRetryable(error: unknown): boolean {
  const refusal = refusalOf(error);
  return !refusal || refusal.status >= 500 || [401, 408, 429].includes(refusal.status);
}
