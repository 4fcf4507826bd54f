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
   * The service's reason: a code such as "already_seated:t7", or a sentence for the player. Empty if the response gives
   * none, usually because something other than the service sent it.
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
 * Returns the error if the service refused the request, so that nothing has changed. Returns null if there was no
 * response, if the service failed without a reason, or if something on the way responded, such as a captive portal. In
 * those cases, the service may still have done what was requested.
 *
 * The service gives a reason for its refusals. Gateways can refuse a token without giving a reason. A 401 without a
 * reason therefore counts as a refusal too, unless the response is a web page.
 */
export const refusalOf = (error: unknown): ApiFailure | null =>
  error instanceof ApiFailure && (error.text !== '' || (error.status === 401 && !error.isPage)) ? error : null;

/** Whether the same request could succeed later. After most refusals, it can't. */
export function isRetryable(error: unknown): boolean {
  const refusal = refusalOf(error);
  return !refusal || refusal.status >= 500 || [401, 408, 429].includes(refusal.status);
}
