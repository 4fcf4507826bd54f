// The rules and the guide build these numbers into their words. Only the guide's films draw theirs.

/** Everybody looks at their card. */
export const CASUS_CARD_MS = 10_000;
/** The asker's time to choose somebody, and then, afresh, the other's time to answer. */
export const CASUS_STEP_MS = 45_000;
export const CASUS_MAX_QUESTIONS = 12;
export const CASUS_VOTE_MS = 30_000;
/** A caught spy's time for the last guess. */
export const CASUS_LAST_CHANCE_MS = 30_000;
