import { type Ref, useCallback, useImperativeHandle, useRef, useState } from 'react';
import { AppAlert } from '../core/alert';
import { getContent } from '../core/content';
import { isRecord, toStringOrDefault } from '../core/lookup';
import { OutdatedResponseGuard } from '../core/responseGuard';
import { api, type LastClickGameStatus } from '../core/service/api';
import { type Polling, poll } from '../core/service/polling';
import { refusalOf } from '../core/service/refusal';
import { sendLowPriority } from '../core/service/sendLowPriority';
import { useAppStore } from '../core/store';
import { mapUser } from '../core/store/records';
import { refreshOwnUser, stillSignedInGuard } from '../core/store/staleResponses';
import type { Reward } from '../economy/RewardCelebration';
import { coinFx } from '../ui/coinFx';
import { useRequireAuth } from '../ui/requireAuth';
import { useWhileFocused } from '../ui/screenFocus';
import type { RefreshHandle } from './Wheel';

const POLL_MS = 3000;

export interface LastClickGamePlayer {
  id: string;
  name: string;
  avatarUrl: string;
  gender: string;
}

/**
 * The current round. Its times are values of `performance.now()`. Remaining seconds would change with every response,
 * and the card would re-render each time.
 */
export interface LastClickGameRound {
  /** The end of the round as the service wrote it, which identifies the round. Empty if the service sent none. */
  id: string;
  endsAt: number;
  seconds: number;
  prize: number;
  holder: LastClickGamePlayer | null;
  lastWinner: LastClickGamePlayer | null;
  /** When the player may touch again; 0 without a cooldown. */
  readyAt: number;
}

const clickerOf = (record: unknown): LastClickGamePlayer | null => {
  if (!isRecord(record) || !toStringOrDefault(record.id)) return null;
  const { id, name, avatarUrl, gender } = mapUser(record);
  return { id, name, avatarUrl, gender };
};

/** Converts a response that arrived at `now`. */
function readRound(answer: LastClickGameStatus, now: number): LastClickGameRound {
  const defaults = getContent().lastClick;
  const seconds = Number(answer.roundSecs ?? defaults.roundSecs);
  const cooldownSecs = Number(answer.cooldownLeft ?? 0);
  return {
    id: toStringOrDefault(answer.endsAt),
    endsAt: now + Number(answer.secsLeft ?? defaults.roundSecs) * 1000,
    seconds,
    prize: Number(answer.prizeChips ?? defaults.prize),
    holder: clickerOf(answer.holder),
    lastWinner: clickerOf(answer.lastWinner),
    readyAt: cooldownSecs > 0 ? now + cooldownSecs * 1000 : 0,
  };
}

/**
 * Smaller differences don't count as a change. The service sends whole seconds, so its times vary a little between
 * responses, and the card would re-render each time.
 */
const MIN_CHANGE_MS = 1500;
const ignoreSmallChange = (current: number, received: number) =>
  Math.abs(received - current) < MIN_CHANGE_MS ? current : received;

const sameClicker = (current: LastClickGamePlayer | null, received: LastClickGamePlayer | null) =>
  current?.id === received?.id && current?.name === received?.name && current?.avatarUrl === received?.avatarUrl;

/** Returns the round to show after a response: `current` itself if nothing has changed. */
export function mergeLastClickGameRound(current: LastClickGameRound, received: LastClickGameRound): LastClickGameRound {
  const isSame = current.id === received.id;
  const endsAt = isSame ? ignoreSmallChange(current.endsAt, received.endsAt) : received.endsAt;
  const readyAt = ignoreSmallChange(current.readyAt, received.readyAt);
  const isUnchanged =
    isSame &&
    endsAt === current.endsAt &&
    readyAt === current.readyAt &&
    received.prize === current.prize &&
    received.seconds === current.seconds &&
    sameClicker(current.holder, received.holder) &&
    sameClicker(current.lastWinner, received.lastWinner);
  return isUnchanged ? current : { ...received, endsAt, readyAt };
}

export interface LastClickGameProps {
  navigation: { navigate(route: 'LoginSheet'): void };
  onWin: (reward: Reward) => void;
  ref?: Ref<RefreshHandle>;
}

/** Polls the round that all players share, and sends the player's touches. */
export function useLastClickGameRound({ navigation, onWin, ref }: LastClickGameProps) {
  const [round, setRound] = useState(() => readRound({}, performance.now()));
  /** False until the round has arrived, and after a failed poll: the app then doesn't know who touched last. */
  const [isLive, setLive] = useState(false);
  const [statusGuard] = useState(() => new OutdatedResponseGuard());
  const polling = useRef<Polling | null>(null);
  /** Id of the latest round since the screen was focused; empty before the first response. */
  const latestRoundId = useRef('');
  const isSending = useRef(false);
  const requireAuth = useRequireAuth(navigation);

  const applyResponse = useCallback(
    (answer: LastClickGameStatus) => {
      const received = readRound(answer, performance.now());
      setRound((current) => mergeLastClickGameRound(current, received));
      setLive(true);
      if (!received.id || latestRoundId.current === received.id) return;
      const hasSeenRoundEnd = latestRoundId.current !== '';
      latestRoundId.current = received.id;
      if (received.lastWinner?.id !== useAppStore.getState().user.id) return;
      // The player has won the last round. Refresh the balance, which includes the prize. But don't announce the win if
      // this is the first response since the screen was focused, because that round may have ended long ago.
      if (hasSeenRoundEnd) coinFx.hold();
      refreshOwnUser(useAppStore);
      if (hasSeenRoundEnd)
        onWin({ title: 'Son dokunuş senindi!', amount: received.prize || getContent().lastClick.prize });
    },
    [onWin],
  );

  useWhileFocused(() => {
    latestRoundId.current = '';
    const newPolling = poll(async (isWanted) => {
      const isNewest = statusGuard.ask();
      const answer = await sendLowPriority(api.lastClickStatus).catch(() => null);
      if (!isWanted() || !isNewest()) return;
      if (answer) applyResponse(answer);
      else setLive(false);
    }, POLL_MS);
    polling.current = newPolling;
    return () => {
      newPolling.stop();
      polling.current = null;
    };
  }, [statusGuard, applyResponse]);
  useImperativeHandle(ref, () => ({ refresh: async () => polling.current?.now() }), []);

  const sendTouch = async () => {
    const isStillSignedIn = stillSignedInGuard();
    try {
      const answer = await api.lastClickClaim();
      statusGuard.changedHere();
      applyResponse(answer);
    } catch (error) {
      // The touch may have counted although its response was lost. If so, its cooldown is running.
      const isNewest = statusGuard.ask();
      const status = await api.lastClickStatus().catch(() => null);
      if (!isStillSignedIn()) return;
      if (status && isNewest()) applyResponse(status);
      if (refusalOf(error) || !status?.cooldownLeft) {
        AppAlert.alert('Bekle', 'Dokunuş kaydedilemedi veya bekleme süresindesin. Birazdan tekrar dene.');
      }
    }
  };
  const touch = () => {
    if (isSending.current || round.readyAt > performance.now()) return;
    requireAuth(async () => {
      isSending.current = true;
      await sendTouch();
      isSending.current = false;
    });
  };
  return { round, isLive, touch };
}
