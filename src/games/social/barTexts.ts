/** What a table's action bar says */
export interface BarTexts {
  title: string;
  sub?: string;
  /**
   * What a screen reader says. Leaves out counts such as "2/5 kişi oy verdi": they change with each vote, and reading
   * them out each time would drown out the conversation.
   */
  spokenText?: string;
  /**
   * What a screen reader says about `sub`. If this were part of `spokenText`, it would be repeated whenever the title
   * changes.
   */
  spokenTextBelow?: string;
}

const withoutArrows = (text: string) => text.replace(/ →/g, ':');

/** Returns the bar's texts. A screen reader reads out both together, with a colon instead of an arrow. */
export const barTexts = (title: string, sub: string) => ({
  title,
  sub,
  spokenText: `${title}. ${withoutArrows(sub)}`,
});

/**
 * Like `barTexts`, for a title that changes with each choice of the player. A screen reader then repeats only the
 * title, not the line below it.
 */
export const barTextsSpokenSeparately = (title: string, sub: string) => ({
  title,
  sub,
  spokenText: title,
  spokenTextBelow: withoutArrows(sub),
});
