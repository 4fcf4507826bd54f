/** What the bar of a table says. */
export interface BarTexts {
  title: string;
  sub?: string;
  /** What is read out of it. "2/5 kişi oy verdi" changes with each vote, and would drown the talk. */
  told?: string;
}

/** All of it is read out, but for an arrow. */
export const allTold = (title: string, sub: string) => ({ title, sub, told: `${title}. ${sub.replace(/ →/g, ':')}` });
