export interface DailyTask {
  id: string;
  title: string;
  /** In chips. */
  reward: number;
  /**
   * Whether the app shows the task as completed. In `DAILY_TASKS` the value is fixed, because the app doesn't track
   * tasks. Only the service knows whether a player has really completed the task that is marked as done here (see
   * `service/notices.ts`).
   */
  done: boolean;
  icon: string;
}

export const DAILY_TASKS: readonly DailyTask[] = [
  { id: 't1', title: '1 masaya otur', reward: 2000, done: false, icon: '🪑' },
  { id: 't2', title: '3 kişiye mesaj at', reward: 1500, done: true, icon: '💬' },
  { id: 't3', title: 'Günlük giriş ödülünü al', reward: 10_000, done: false, icon: '🎁' },
  { id: 't4', title: '1 el kazan', reward: 5000, done: false, icon: '🏆' },
  { id: 't5', title: "Keşfet'ten birini takip et", reward: 1000, done: false, icon: '👤' },
];

export function taskProgress(tasks: readonly DailyTask[]) {
  const done = tasks.filter((task) => task.done).length;
  return { done, total: tasks.length, pct: tasks.length > 0 ? done / tasks.length : 0 };
}
