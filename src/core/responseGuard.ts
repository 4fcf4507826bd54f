/**
 * Detects outdated responses to a repeated request, whichever part of the app sent it and in whatever order the
 * responses arrive. A change that the player makes here outdates all requests sent before it.
 */
export class ResponseGuard {
  private asked = 0;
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
