/** What the bar of a table says. */
export interface BarTexts {
  title: string;
  sub?: string;
  /** What is read out of it. "2/5 kişi oy verdi" changes with each vote, and would drown the talk. */
  told?: string;
  /** What is read out by itself, and not again when only the title changes. */
  toldBelow?: string;
}

const spoken = (text: string) => text.replace(/ →/g, ':');

/** All of it is read out, but for an arrow. */
export const allTold = (title: string, sub: string) => ({ title, sub, told: `${title}. ${spoken(sub)}` });

/** The same, where the title follows each choice of the player. */
export const eachTold = (title: string, sub: string) => ({ title, sub, told: title, toldBelow: spoken(sub) });
