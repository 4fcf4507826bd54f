/**
 * Detects outdated responses to a request that is sent repeatedly, perhaps by several parts of the app. A response is
 * outdated if the response to a later request has already been applied, or if the player has changed something on this
 * phone since the request was sent.
 */
export class OutdatedResponseGuard {
  /** Number of the last request or change. */
  private lastRequest = 0;
  /** Responses to requests with a lower number are outdated. */
  private lastApplied = 0;

  /**
   * Call this when sending a request. When the response arrives, call the returned function, and apply the response
   * only if it returns true. Responses to earlier requests are outdated from then on.
   */
  ask(): () => boolean {
    this.lastRequest += 1;
    const requestNumber = this.lastRequest;
    return () => {
      if (requestNumber < this.lastApplied) return false;
      this.lastApplied = requestNumber;
      return true;
    };
  }

  /**
   * Call this when the player has changed something on this phone. Responses to all earlier requests are then outdated.
   */
  changedHere(): void {
    this.lastRequest += 1;
    this.lastApplied = this.lastRequest;
  }
}
