/**
 * Tells the newest answer to one question from older ones, wherever it was asked and however the answers overtake each
 * other. What the player changes meanwhile is the newest answer of all.
 */
export class NewestAnswer {
  private asked = 0;
  private taken = 0;

  /** Call it as the question goes out. The result tells, once the answer is here, whether it may still be taken. */
  ask(): () => boolean {
    this.asked += 1;
    const question = this.asked;
    return () => {
      if (question < this.taken) return false;
      this.taken = question;
      return true;
    };
  }

  /** Whatever was asked before knows less than this phone. */
  changedHere(): void {
    this.asked += 1;
    this.taken = this.asked;
  }
}
