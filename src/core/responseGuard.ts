/**
 * Detects outdated responses to a request that is sent repeatedly, perhaps by several parts of the app. A response is
 * outdated if that to a later request has already been applied, or if the player has changed something on this phone
 * since the request.
 */
export class ResponseGuard {
  /** Number of the last request. */
  private asked = 0;
  /** Responses to requests with a lower number are outdated. */
  private taken = 0;

  /**
   * Call this when sending a request. Once the response is here, the returned function tells whether it may be applied.
   */
  ask(): () => boolean {
    this.asked += 1;
    const requestNumber = this.asked;
    return () => {
      if (requestNumber < this.taken) return false;
      this.taken = requestNumber;
      return true;
    };
  }

  /** Outdates all requests sent so far, because the player has changed something on this phone. */
  changedHere(): void {
    this.asked += 1;
    this.taken = this.asked;
  }
}
