import { type Ref, useCallback, useEffect, useImperativeHandle, useRef, useState } from 'react';
import { cancelAnimation, Easing, useSharedValue, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { AppAlert } from '../core/alert';
import { useAppContent } from '../core/content';
import type { WheelSliceContent } from '../core/contentDefaults';
import { OutdatedResponseGuard } from '../core/responseGuard';
import { api } from '../core/service/api';
import { poll } from '../core/service/polling';
import { sendLowPriority } from '../core/service/sendLowPriority';
import { playUiSfx } from '../core/sounds';
import { useAppStore } from '../core/store';
import { refreshOwnUser } from '../core/store/staleResponses';
import { LuckyWheelCard, wheelStopAngle } from '../economy/LuckyWheelCard';
import { useToday } from '../economy/midnight';
import type { Reward } from '../economy/RewardCelebration';
import { DAILY_STATUS_POLL_MS } from '../economy/useDailyStatus';
import { formatChips } from '../ui/format';
import { useSystemReducedMotion } from '../ui/reducedMotion';
import { useRequireAuth } from '../ui/requireAuth';
import { useWhileFocused } from '../ui/screenFocus';
import {
  ensurePrizeSlice,
  requestSpin,
  takeRecoveredWheelPrize,
  type WheelPrize,
  type WheelStatus,
  wheelDayKey,
  wheelPrizeFromResponse,
  wheelTickTimes,
} from './wheelSpin';

const SPIN_MS = 5200;
/** Degrees that the wheel is pulled back before a spin. */
const DRAW_BACK_DEGREES = 16;
const EASING = Easing.bezierFn(0.12, 0.72, 0.12, 1);

/**
 * Whether the daily spin has been used, by `wheelDayKey`. Kept outside the component, so the card knows at once when it
 * mounts again.
 */
const isUsedByDay = new Map<string, boolean>();

/** A handle for refreshing a component that fetches its own data. */
export interface RefreshHandle {
  refresh: () => Promise<void>;
}

interface WheelProps {
  navigation: { navigate(route: 'LoginSheet'): void };
  /** Whether the screen reaches down to the animated part of the feed. */
  near: boolean;
  onWin: (reward: Reward) => void;
  ref?: Ref<RefreshHandle>;
}

/** The daily lucky wheel. The service draws the prize before the wheel spins. */
export function Wheel({ navigation, near, onWin, ref }: WheelProps) {
  const slices = useAppContent((content) => content.wheel.slices);
  const [used, setUsed] = useState(() => isUsedByDay.get(wheelDayKey()));
  const [spinning, setSpinning] = useState(false);
  const [lastPrize, setLastPrize] = useState('');
  const [drawn, setDrawn] = useState<{ slices: WheelSliceContent[]; prizes: readonly WheelSliceContent[] }>({
    slices,
    prizes: slices,
  });
  // If the service changes the slices during a spin, keep the old ones until the wheel stops.
  if (drawn.slices !== slices && !spinning) setDrawn({ slices, prizes: slices });
  const requireAuth = useRequireAuth(navigation);
  const [statusGuard] = useState(() => new OutdatedResponseGuard());
  const isBusy = useRef(false);
  const isFocused = useRef(false);
  const today = useToday();

  const saveUsed = useCallback((isUsed: boolean) => {
    isUsedByDay.set(wheelDayKey(), isUsed);
    setUsed(isUsed);
  }, []);
  const { rotation, drawBack, letGo, turn } = useTurn((isComplete, prizeChips) => {
    isBusy.current = false;
    setSpinning(false);
    if (isComplete) onWin({ title: 'Şans senden yana!', amount: prizeChips, subtitle: PRIZE_TEXT });
  });
  const showPrize = (prize: WheelPrize) => {
    const { index, prizes } = ensurePrizeSlice(drawn.prizes, prize);
    statusGuard.changedHere();
    isBusy.current = true;
    setSpinning(true);
    setDrawn({ slices: drawn.slices, prizes });
    setLastPrize(formatChips(prize.prizeChips));
    saveUsed(true);
    turn(index, prizes.length, prize.prizeChips);
  };

  const spin = () => {
    if (isBusy.current || used !== false) return;
    requireAuth(async () => {
      isBusy.current = true;
      setSpinning(true);
      drawBack();
      const outcome = await requestSpin();
      if (typeof outcome === 'object') return showPrize(outcome);
      letGo();
      const status = outcome === 'used' ? await api.wheelStatus().catch(() => null) : null;
      isBusy.current = false;
      setSpinning(false);
      if (status) latest.current.take(status);
      if (outcome === 'used') saveUsed(true);
      if (!isFocused.current || outcome === 'left') return;
      const prize = status?.prizeChips ? ` ve ${formatChips(status.prizeChips)} çip kazandın` : '';
      if (outcome === 'used') AppAlert.alert('Şanslı Çark', `Bugün zaten çevirdin${prize}. Yarın tekrar!`);
      else AppAlert.alert('Hata', 'Çark çevrilemedi. Bağlantını kontrol et.');
    });
  };
  const take = (status: WheelStatus) => {
    // Ignore the status during a spin, because it may be from before the spin.
    if (isBusy.current) return;
    const prize = takeRecoveredWheelPrize(status);
    if (prize) return showPrize(prize);
    // The card didn't know that the spin was used, for example on another phone. Fetch the balance, which includes the
    // prize.
    if (status.spunToday && used === false) void refreshOwnUser(useAppStore);
    saveUsed(Boolean(status.spunToday));
    const prizeChips = wheelPrizeFromResponse(status);
    if (!Number.isNaN(prizeChips)) setLastPrize(formatChips(prizeChips));
    else if (status.prizeLabel) setLastPrize(status.prizeLabel);
  };
  const latest = useRef({ spin, take });
  useEffect(() => {
    latest.current = { spin, take };
  });

  // biome-ignore lint/correctness/useExhaustiveDependencies: each day brings a new spin
  useWhileFocused(() => {
    const polling = poll(async (isWanted) => {
      const isNewest = statusGuard.ask();
      const status = await sendLowPriority(api.wheelStatus, { isFirst: true }).catch(() => null);
      if (!isWanted()) return;
      if (status && isNewest()) latest.current.take(status);
      // If it is still unknown whether the spin was used, allow one. The service refuses a second one anyway.
      else setUsed((known) => known ?? false);
    }, DAILY_STATUS_POLL_MS);
    isFocused.current = true;
    return () => {
      isFocused.current = false;
      polling.stop();
    };
  }, [today, statusGuard]);
  useImperativeHandle(ref, () => ({
    refresh: () => api.wheelStatus().then((status) => latest.current.take(status)),
  }));
  const onSpin = useCallback(() => latest.current.spin(), []);

  return (
    <LuckyWheelCard
      inSight={near}
      rotation={rotation}
      spinning={spinning}
      used={used === true}
      loading={used === undefined}
      lastPrize={lastPrize}
      prizes={drawn.prizes}
      onSpin={onSpin}
    />
  );
}

const PRIZE_TEXT = 'Çark durdu, ödülün belli oldu. Kazandığın çipler bakiyene eklendi!';

/** Animates the wheel, with a ticking sound while slice borders pass the pointer. */
function useTurn(onEnd: (isComplete: boolean, prizeChips: number) => void) {
  const reduced = useSystemReducedMotion();
  const rotation = useSharedValue(0);
  const ticks = useRef<ReturnType<typeof setTimeout>[]>([]);
  const latest = useRef(onEnd);
  useEffect(() => {
    latest.current = onEnd;
  });
  useEffect(
    () => () => {
      cancelAnimation(rotation);
      for (const tick of ticks.current) clearTimeout(tick);
    },
    [rotation],
  );

  // Pulls the wheel back, as if for a throw, while the service draws the prize.
  const drawBack = () => {
    if (reduced) return;
    // After an earlier spin, subtract full turns, so that the angle is below 0 but the wheel looks the same. The next
    // spin ends at a positive angle and therefore turns the wheel forwards.
    const from = rotation.value > 0 ? (rotation.value % 360) - 360 : 0;
    rotation.value = from;
    rotation.value = withTiming(from - DRAW_BACK_DEGREES, { duration: 900, easing: Easing.out(Easing.cubic) });
  };
  const letGo = () => {
    if (!reduced) rotation.value = withTiming(0, { duration: 400, easing: Easing.out(Easing.cubic) });
  };
  const turn = (index: number, count: number, prizeChips: number) => {
    const finish = (isComplete: boolean) => latest.current(isComplete, prizeChips);
    const target = wheelStopAngle(index, count);
    if (reduced) {
      rotation.value = target;
      finish(true);
      return;
    }
    ticks.current = wheelTickTimes(EASING, target, count, SPIN_MS).map((at) =>
      setTimeout(() => playUiSfx('tick', { vary: true }), at),
    );
    if (rotation.value > 0) rotation.value = 0;
    rotation.value = withTiming(target, { duration: SPIN_MS, easing: EASING }, (finished) => {
      scheduleOnRN(finish, finished === true);
    });
  };
  return { rotation, drawBack, letGo, turn };
}
