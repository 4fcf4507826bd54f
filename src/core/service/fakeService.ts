/** How the service, or the network, handles a request in a test. */
export type FakeAnswer =
  | { status?: number; json?: unknown; text?: string; afterMs?: number; after?: Promise<unknown> }
  /** No connection. */
  | 'offline'
  /** Accepts the request but never responds. */
  | 'silent'
  /** Responds with 200, but the connection breaks off during the body. */
  | 'cut off';

export interface SentServiceRequest {
  /** Method and path, such as "GET /v1/me". */
  call: string;
  headers: Record<string, string>;
  body: unknown;
}

/**
 * Responds to the app's requests in a test. `answers` has a response for each call, or a list of responses, whose last
 * one is repeated. All other calls fail as they do without a network. Returns a list to which each request is added as
 * it arrives.
 */
export function installFakeService(answers: Record<string, FakeAnswer | FakeAnswer[]>): SentServiceRequest[] {
  const sent: SentServiceRequest[] = [];
  const remainingAnswers = new Map(Object.entries(answers).map(([call, answer]) => [call, [answer].flat()]));

  globalThis.fetch = (async (address: string, { method = 'GET', headers, body, signal }: RequestInit) => {
    const call = `${method} ${address.replace(/^https?:\/\/[^/]+/, '')}`;
    sent.push({
      call,
      headers: headers as Record<string, string>,
      body: typeof body === 'string' ? JSON.parse(body) : body,
    });
    const queue = remainingAnswers.get(call) ?? [];
    const answer = (queue.length > 1 ? queue.shift() : queue[0]) ?? 'offline';
    const aborted = new Promise<never>((_resolve, reject) => {
      const abort = () => reject(new Error('Aborted'));
      if (signal?.aborted) abort();
      signal?.addEventListener('abort', abort);
    });
    // Otherwise, aborting a request after its response would count as an unhandled rejection.
    aborted.catch(() => {});
    if (answer === 'offline') throw new TypeError('Network request failed');
    if (answer === 'silent') return aborted;
    if (answer === 'cut off') {
      return { ok: true, status: 200, text: () => Promise.reject(new TypeError('Network request failed')) };
    }
    const { status = 200, json, text = json === undefined ? '' : JSON.stringify(json), afterMs, after } = answer;
    if (afterMs) await Promise.race([new Promise((resolve) => setTimeout(resolve, afterMs)), aborted]);
    if (after) await Promise.race([after, aborted]);
    return { ok: status >= 200 && status < 300, status, text: async () => text };
  }) as unknown as typeof fetch;
  return sent;
}
