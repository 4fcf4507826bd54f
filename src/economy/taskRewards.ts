import { create } from 'zustand';
import { AppAlert } from '../core/alert';
import { api } from '../core/service/api';
import { useAppStore } from '../core/store';
import { isFromToday } from '../core/store/dailyStatus';
import type { Notice } from '../core/store/records';
import { stillSignedInGuard } from '../core/store/staleResponses';
import { unencryptedStore } from '../platform/unencryptedStore';
import { useTimeDependentValue } from '../ui/useTimeDependentValue';
import { DAILY_TASKS, type DailyTask } from './dailyTasks';
import { useToday } from './midnight';

// The service reports a completed task with a notice that opens the tasks screen. It pays the reward once, as soon as
// the notice is marked as read or deleted.

const STORAGE_KEY = 'tasks:collected:v1';
const MAX_STORED_REWARDS = 20;

/**
 * Keys of the rewards collected on this phone, newest last. The list is saved only when the player collects a reward
 * that has no notice. If a reward has a notice, the notice shows after a restart whether the service has paid. A saved
 * key could be wrong, because the app may have been closed before its request reached the service.
 */
const useCollected = create<{ rewards: readonly string[] }>()(() => ({ rewards: [] }));
unencryptedStore
  .get(STORAGE_KEY)
  .then((text) => {
    const storedRewards: unknown = JSON.parse(text ?? '[]');
    if (Array.isArray(storedRewards))
      useCollected.setState(({ rewards }) => ({ rewards: [...storedRewards.map(String), ...rewards] }));
  })
  .catch(() => undefined);

/** Returns today's tasks, whether their rewards are collected, and a function that collects one. */
export function useTaskRewards() {
  const playerId = useAppStore((state) => state.user.id);
  const notifications = useAppStore((state) => state.notifications);
  const notices = notifications.filter(({ screen }) => screen === 'DailyTasks');
  const today = useToday();
  // Whether all notices about tasks are from earlier days. Tasks reset each night, even while the screen is open.
  // Without any notice, the tasks count as today's, because a push message can open the screen before its notice has
  // loaded.
  const hasOnlyOldNotices = useTimeDependentValue(
    () => notices.length > 0 && !notices.some(({ createdAt = '' }) => isFromToday(createdAt)),
  );
  const collectedKeys = useCollected((state) => state.rewards);

  const keyOf = ({ id }: DailyTask, notice?: Notice) => `${playerId}:${notice?.id ?? today}:${id}`;
  // Whether the reward has been collected. Marking the notice as read also collects the reward, even on another phone
  // or together with all other notices.
  const isPaid = (task: DailyTask, notice?: Notice) =>
    notice?.read === true || collectedKeys.includes(keyOf(task, notice));
  // Returns the first notice whose reward hasn't been collected, or else the first one of all, if there is any. A
  // reward from an earlier day has its own notice, and the player may not have collected it yet.
  const noticeOf = (task: DailyTask) => notices.find((notice) => !isPaid(task, notice)) ?? notices[0];
  const isTaskPaid = (task: DailyTask) => isPaid(task, noticeOf(task));
  return {
    // A reward from an earlier day can still be collected. After that, the row shows today's task, which counts as done
    // only once its notice arrives.
    tasks: DAILY_TASKS.map((task) => (hasOnlyOldNotices && isTaskPaid(task) ? { ...task, done: false } : task)),
    isCollected: (task: DailyTask) => task.done && isTaskPaid(task),
    /**
     * Collects a task's reward. Resolves to false if this phone is collecting or has collected it already, if the
     * request fails, or if the player signs out meanwhile.
     */
    async collect(task: DailyTask): Promise<boolean> {
      const notice = noticeOf(task);
      const key = keyOf(task, notice);
      const currentKeys = () => useCollected.getState().rewards;
      // A second tap can arrive before the first one is rendered.
      if (currentKeys().includes(key)) return false;
      useCollected.setState({ rewards: [...currentKeys(), key].slice(-MAX_STORED_REWARDS) });
      if (!notice) {
        void unencryptedStore.set(STORAGE_KEY, JSON.stringify(currentKeys()));
        return true;
      }
      const isStillSignedIn = stillSignedInGuard();
      try {
        // The service pays when this request marks the notice as read, so the reward counts only if the request
        // succeeds.
        await api.markNotificationsRead([notice.id]);
        return isStillSignedIn();
      } catch {
        useCollected.setState({ rewards: currentKeys().filter((collected) => collected !== key) });
        if (isStillSignedIn()) AppAlert.alert('Ödül alınamadı', 'Bağlantını kontrol edip tekrar dene.');
        return false;
      }
    },
  };
}
