import type { SameAnswerEvent } from '../core/service/socialApi';
import { fromServiceClock } from '../core/store/dailyStatus';

const WEEKDAYS = ['Paz', 'Pzt', 'Sal', 'Çar', 'Per', 'Cum', 'Cmt'];

/**
 * Returns the opening time by the phone's clock, such as "bugün 21:30" or "Cum 21:30". `nextStart` is in the service's
 * time, such as "2025-03-07 21:30:00". If it can't be parsed, the text is empty.
 */
export function formatDailyQuestionOpeningTime(nextStart: string | undefined, now: Date): string {
  // Parsed by hand, because JavaScript engines disagree on dates without a time zone.
  const parts = /^(\d{4})-(\d\d)-(\d\d)[ T](\d\d):(\d\d)/.exec(nextStart ?? '');
  if (!parts) return '';
  const [year, month, day, hours, minutes] = parts.slice(1).map(Number);
  const date = fromServiceClock(year, month - 1, day, hours, minutes);
  const isToday = date.toDateString() === now.toDateString();
  return `${isToday ? 'bugün' : WEEKDAYS[date.getDay()]} ${date.toTimeString().slice(0, 5)}`;
}

/** Returns the percentage of players who gave each answer. */
export function answerPercentages({ question, totals }: Pick<SameAnswerEvent, 'question' | 'totals'>): number[] {
  const counts = totals ?? [];
  const sum = counts.reduce((all, count) => all + Number(count), 0) || 1;
  return (question?.options ?? []).map((_, option) => Math.round(((counts[option] ?? 0) * 100) / sum));
}

/** Returns a first message to somebody who gave the same answer. The player can change it before sending. */
export const greetingForSameAnswer = (answer: string): string =>
  answer
    ? `Merhaba! Günün sorusuna ikimiz de “${answer}” dedik, aynı cevabı verdiğimiz için eşleştik 😊`
    : 'Merhaba! Günün sorusuna aynı cevabı verdiğimiz için eşleştik 😊';
