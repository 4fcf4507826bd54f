import { create } from 'zustand';
import { AppAlert } from '../core/alert';
import { api } from '../core/service/api';
import { useAppStore } from '../core/store';
import { isFromToday } from '../core/store/dailyStatus';
import type { Notice } from '../core/store/records';
import { sessionGuard } from '../core/store/staleResponses';
import { plainStore } from '../platform/plainStore';
import { useAsTimePasses } from '../ui/useAsTimePasses';
import { DAILY_TASKS, type DailyTask } from './dailyTasks';
import { useToday } from './midnight';

// The service reports a completed task with a notice that opens the tasks screen. It pays once, when that notice is
// marked as read or deleted.

const STORAGE_KEY = 'tasks:collected:v1';
const MOST_KEPT = 20;

/**
 * Rewards collected on this phone, newest last. Only those without a notice are stored. After a restart, a notice shows
 * whether it was read, and thus paid: the app may have been closed before the request reached the service.
 */
const useCollected = create<{ rewards: readonly string[] }>()(() => ({ rewards: [] }));
plainStore
  .get(STORAGE_KEY)
  .then((text) => {
    const kept: unknown = JSON.parse(text ?? '[]');
    if (Array.isArray(kept)) useCollected.setState(({ rewards }) => ({ rewards: [...kept.map(String), ...rewards] }));
  })
  .catch(() => undefined);

/** Returns today's tasks, whether their rewards are collected, and a function that collects one. */
export function useTaskRewards() {
  const playerId = useAppStore((state) => state.user.id);
  const notifications = useAppStore((state) => state.notifications);
  const notices = notifications.filter(({ screen }) => screen === 'DailyTasks');
  const today = useToday();
  // Tasks reset each night, even while the screen is open. Without a notice they count as today's: a push message can
  // open the screen before its notice has loaded.
  const isOld = useAsTimePasses(
    () => notices.length > 0 && !notices.some(({ createdAt = '' }) => isFromToday(createdAt)),
  );
  const rewards = useCollected((state) => state.rewards);

  const keyOf = ({ id }: DailyTask, notice?: Notice) => `${playerId}:${notice?.id ?? today}:${id}`;
  // The notice may have been read along with all others, or on another phone.
  const isPaid = (task: DailyTask, notice?: Notice) => notice?.read === true || rewards.includes(keyOf(task, notice));
  // Prefer a notice that hasn't paid yet: each day has its own, and the player may not have collected an earlier one.
  const noticeOf = (task: DailyTask) => notices.find((notice) => !isPaid(task, notice)) ?? notices[0];
  const isTaken = (task: DailyTask) => isPaid(task, noticeOf(task));
  return {
    // Yesterday's reward can still be collected. After that, the row shows today's task, which isn't done yet.
    tasks: DAILY_TASKS.map((task) => (isOld && isTaken(task) ? { ...task, done: false } : task)),
    isCollected: (task: DailyTask) => task.done && isTaken(task),
    /**
     * Resolves to false if the reward was collected before, if the request fails (an alert says so), or if the player
     * has signed out.
     */
    async collect(task: DailyTask): Promise<boolean> {
      const notice = noticeOf(task);
      const key = keyOf(task, notice);
      const held = () => useCollected.getState().rewards;
      // A second tap can arrive before the first one is rendered.
      if (held().includes(key)) return false;
      useCollected.setState({ rewards: [...held(), key].slice(-MOST_KEPT) });
      if (!notice) {
        void plainStore.set(STORAGE_KEY, JSON.stringify(held()));
        return true;
      }
      const isStillSignedIn = sessionGuard();
      try {
        // The service pays when this request marks the notice as read, so the reward counts only if it succeeds.
        await api.markNotificationsRead([notice.id]);
        return isStillSignedIn();
      } catch {
        useCollected.setState({ rewards: held().filter((one) => one !== key) });
        if (isStillSignedIn()) AppAlert.alert('Ödül alınamadı', 'Bağlantını kontrol edip tekrar dene.');
        return false;
      }
    },
  };
}
