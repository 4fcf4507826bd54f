/** What a table's action bar says */
export interface BarTexts {
  title: string;
  sub?: string;
  /**
   * What a screen reader says. "2/5 kişi oy verdi" isn't part of it: it changes with each vote and would drown out the
   * conversation.
   */
  spokenText?: string;
  /** Read out separately, and not repeated when only the title changes */
  spokenTextBelow?: string;
}

const withoutArrows = (text: string) => text.replace(/ →/g, ':');

/** Returns texts that are read out completely, except for an arrow. */
export const spokenTogether = (title: string, sub: string) => ({
  title,
  sub,
  spokenText: `${title}. ${withoutArrows(sub)}`,
});

/**
 * Like `spokenTogether`, for a title that changes with each choice of the player. The line below it isn't repeated
 * then.
 */
export const spokenSeparately = (title: string, sub: string) => ({
  title,
  sub,
  spokenText: title,
  spokenTextBelow: withoutArrows(sub),
});
