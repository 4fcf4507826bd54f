import { create } from 'zustand';
import { AppAlert } from '../core/alert';
import { api } from '../core/service/api';
import { useAppStore } from '../core/store';
import { isFromToday } from '../core/store/dailyStatus';
import { stillPlaying } from '../core/store/lateAnswers';
import { plainStore } from '../platform/plainStore';
import { useAsTimePasses } from '../ui/useAsTimePasses';
import { DAILY_TASKS, type DailyTask } from './dailyTasks';
import { useToday } from './midnight';

// The service pays for a task once, and tells of it with a notice that leads to the tasks.

const STORAGE_KEY = 'tasks:collected:v1';
const MOST_KEPT = 20;

/** What was collected on this phone, newest last. It outlives the app: the notice does too. */
const useCollected = create<{ rewards: readonly string[] }>()(() => ({ rewards: [] }));
plainStore
  .get(STORAGE_KEY)
  .then((text) => {
    const kept: unknown = JSON.parse(text ?? '[]');
    if (Array.isArray(kept)) useCollected.setState(({ rewards }) => ({ rewards: [...kept.map(String), ...rewards] }));
  })
  .catch(() => undefined);

function keep(rewards: readonly string[]): void {
  useCollected.setState({ rewards });
  void plainStore.set(STORAGE_KEY, JSON.stringify(rewards));
}

/** The tasks as they stand today, and the player's rewards. */
export function useTaskRewards() {
  const playerId = useAppStore((state) => state.user.id);
  const notice = useAppStore(({ notifications }) => notifications.find(({ screen }) => screen === 'DailyTasks'));
  const today = useToday();
  // Tasks begin anew each night, also under the eyes of the player. A push message may be quicker than its notice.
  const isOld = useAsTimePasses(() => notice?.createdAt !== undefined && !isFromToday(notice.createdAt));
  const rewards = useCollected((state) => state.rewards);

  const keyOf = ({ id }: DailyTask) => `${playerId}:${notice?.id ?? today}:${id}`;
  // All notices may have been read at once, or this one on another phone.
  const isTaken = (task: DailyTask) => notice?.read === true || rewards.includes(keyOf(task));
  return {
    // What was earned yesterday can still be collected. After that, today's task is still to be done.
    tasks: DAILY_TASKS.map((task) => (isOld && isTaken(task) ? { ...task, done: false } : task)),
    isCollected: (task: DailyTask) => !isOld && isTaken(task),
    /** False when it was collected before, or can't be now, which the player is told. */
    async collect(task: DailyTask): Promise<boolean> {
      const key = keyOf(task);
      const held = () => useCollected.getState().rewards;
      // A second tap may come before the first one has been drawn.
      if (held().includes(key)) return false;
      keep([...held(), key].slice(-MOST_KEPT));
      if (!notice) return true;
      const isHere = stillPlaying();
      try {
        // The service pays as the notice is read, and may not have heard that it was.
        await api.markNotificationsRead([notice.id]);
        return isHere();
      } catch {
        keep(held().filter((one) => one !== key));
        if (isHere()) AppAlert.alert('Ödül alınamadı', 'Bağlantını kontrol edip tekrar dene.');
        return false;
      }
    },
  };
}
