import type { SameAnswerEvent } from '../core/service/socialApi';
import { momentAtService } from '../core/store/dailyStatus';

const WEEKDAYS = ['Paz', 'Pzt', 'Sal', 'Çar', 'Per', 'Cum', 'Cmt'];

/**
 * "bugün 21:30" or "Cum 21:30" by the phone's clock, from a time by the service's such as "2025-03-07 21:30:00"; nothing when it
 * can't be read.
 */
export function startText(nextStart: string | undefined, now: Date): string {
  // Read by hand: what a script engine makes of a date without a zone differs.
  const parts = /^(\d{4})-(\d\d)-(\d\d)[ T](\d\d):(\d\d)/.exec(nextStart ?? '');
  if (!parts) return '';
  const [year, month, day, hours, minutes] = parts.slice(1).map(Number);
  const date = momentAtService(year, month - 1, day, hours, minutes);
  const isToday = date.toDateString() === now.toDateString();
  return `${isToday ? 'bugün' : WEEKDAYS[date.getDay()]} ${date.toTimeString().slice(0, 5)}`;
}

/** How many percent gave each answer. */
export function dayShares({ question, totals }: Pick<SameAnswerEvent, 'question' | 'totals'>): number[] {
  const counts = totals ?? [];
  const sum = counts.reduce((all, count) => all + Number(count), 0) || 1;
  return (question?.options ?? []).map((_, option) => Math.round(((counts[option] ?? 0) * 100) / sum));
}

/** The first words for somebody who gave the same answer; the player sends them, or others. */
export const chatDraft = (answer: string): string =>
  answer
    ? `Merhaba! Günün sorusuna ikimiz de “${answer}” dedik, aynı cevabı verdiğimiz için eşleştik 😊`
    : 'Merhaba! Günün sorusuna aynı cevabı verdiğimiz için eşleştik 😊';
