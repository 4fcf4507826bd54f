// The rules text and the guide build their texts from these numbers. Two of the guide's scenes don't, so check them
// after a change: one shows "Soru 6/12", the other a vote with 25 seconds left.

/** Time for everybody to look at their card */
export const CASUS_CARD_MS = 10_000;
/** Time for the asker to choose a player. That player then has the same time to answer. */
export const CASUS_STEP_MS = 45_000;
export const CASUS_MAX_QUESTIONS = 12;
export const CASUS_VOTE_MS = 30_000;
/** Time for a caught spy's last guess */
export const CASUS_LAST_CHANCE_MS = 30_000;
