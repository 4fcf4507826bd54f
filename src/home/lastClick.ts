import { type Ref, useCallback, useImperativeHandle, useRef, useState } from 'react';
import { AppAlert } from '../core/alert';
import { getContent } from '../core/content';
import { isRecord, textOf } from '../core/lookup';
import { ResponseGuard } from '../core/responseGuard';
import { api, type LastClickAnswer } from '../core/service/api';
import { lowPriority } from '../core/service/lowPriority';
import { type Polling, poll } from '../core/service/polling';
import { refusalOf } from '../core/service/refusal';
import { useAppStore } from '../core/store';
import { mapUser } from '../core/store/records';
import { refreshOwnUser, sessionGuard } from '../core/store/staleResponses';
import type { Reward } from '../economy/RewardCelebration';
import { coinFx } from '../ui/coinFx';
import { useRequireAuth } from '../ui/requireAuth';
import { useWhileFocused } from '../ui/useScreenFocus';
import type { Refreshable } from './Wheel';

const POLL_MS = 3000;

export interface Clicker {
  id: string;
  name: string;
  avatarUrl: string;
  gender: string;
}

/** The current round. Its times are on the clock of `performance.now()`, so they don't change as time passes. */
export interface ClickRound {
  /** The service's id for the round; empty if it sent none. */
  id: string;
  endsAt: number;
  seconds: number;
  prize: number;
  holder: Clicker | null;
  lastWinner: Clicker | null;
  /** When the player may touch again; 0 without a cooldown. */
  readyAt: number;
}

const clickerOf = (record: unknown): Clicker | null => {
  if (!isRecord(record) || !textOf(record.id)) return null;
  const { id, name, avatarUrl, gender } = mapUser(record);
  return { id, name, avatarUrl, gender };
};

/** Converts a response that arrived at `now`. */
function readRound(answer: LastClickAnswer, now: number): ClickRound {
  const standard = getContent().lastClick;
  const seconds = Number(answer.roundSecs ?? standard.roundSecs);
  const rest = Number(answer.cooldownLeft ?? 0);
  return {
    id: textOf(answer.endsAt),
    endsAt: now + Number(answer.secsLeft ?? standard.roundSecs) * 1000,
    seconds,
    prize: Number(answer.prizeChips ?? standard.prize),
    holder: clickerOf(answer.holder),
    lastWinner: clickerOf(answer.lastWinner),
    readyAt: rest > 0 ? now + rest * 1000 : 0,
  };
}

/**
 * The service counts in whole seconds. `steady` ignores smaller differences than this, so the card doesn't re-render.
 */
const ROUGHLY_MS = 1500;
const steady = (held: number, fresh: number) => (Math.abs(fresh - held) < ROUGHLY_MS ? held : fresh);

const sameClicker = (held: Clicker | null, fresh: Clicker | null) =>
  held?.id === fresh?.id && held?.name === fresh?.name && held?.avatarUrl === fresh?.avatarUrl;

/** Returns the round to show after a response: `held` itself if nothing has changed. */
export function nextRound(held: ClickRound, fresh: ClickRound): ClickRound {
  const isSame = held.id === fresh.id;
  const endsAt = isSame ? steady(held.endsAt, fresh.endsAt) : fresh.endsAt;
  const readyAt = steady(held.readyAt, fresh.readyAt);
  const isUnchanged =
    isSame &&
    endsAt === held.endsAt &&
    readyAt === held.readyAt &&
    fresh.prize === held.prize &&
    fresh.seconds === held.seconds &&
    sameClicker(held.holder, fresh.holder) &&
    sameClicker(held.lastWinner, fresh.lastWinner);
  return isUnchanged ? held : { ...fresh, endsAt, readyAt };
}

export interface LastClickProps {
  navigation: { navigate(route: 'LoginSheet'): void };
  onWin: (reward: Reward) => void;
  ref?: Ref<Refreshable>;
}

/** Polls the round that all players share, and sends the player's touches. */
export function useLastClick({ navigation, onWin, ref }: LastClickProps) {
  const [round, setRound] = useState(() => readRound({}, performance.now()));
  /** Whether the service responds. Otherwise nobody knows who touched last. */
  const [isLive, setLive] = useState(false);
  const [answers] = useState(() => new ResponseGuard());
  const polling = useRef<Polling | null>(null);
  /** Id of the latest round since the screen was focused. Rounds that ended before that aren't announced. */
  const seen = useRef('');
  const touching = useRef(false);
  const requireAuth = useRequireAuth(navigation);

  const take = useCallback(
    (answer: LastClickAnswer) => {
      const fresh = readRound(answer, performance.now());
      setRound((held) => nextRound(held, fresh));
      setLive(true);
      if (!fresh.id || seen.current === fresh.id) return;
      const isNews = seen.current !== '';
      seen.current = fresh.id;
      if (fresh.lastWinner?.id !== useAppStore.getState().user.id) return;
      // A round that was won while the player was elsewhere isn't announced, but its chips are in the balance.
      if (isNews) coinFx.hold();
      refreshOwnUser(useAppStore);
      if (isNews) onWin({ title: 'Son dokunuş senindi!', amount: fresh.prize || getContent().lastClick.prize });
    },
    [onWin],
  );

  useWhileFocused(() => {
    seen.current = '';
    const loop = poll(async (isWanted) => {
      const isNewest = answers.ask();
      const answer = await lowPriority(api.lastClickStatus).catch(() => null);
      if (!isWanted() || !isNewest()) return;
      if (answer) take(answer);
      else setLive(false);
    }, POLL_MS);
    polling.current = loop;
    return () => {
      loop.stop();
      polling.current = null;
    };
  }, [answers, take]);
  useImperativeHandle(ref, () => ({ refresh: async () => polling.current?.now() }), []);

  const send = async () => {
    const isStillSignedIn = sessionGuard();
    try {
      const answer = await api.lastClickClaim();
      answers.changedHere();
      take(answer);
    } catch (error) {
      // A touch whose response was lost may have counted. If so, its cooldown is running.
      const isNewest = answers.ask();
      const status = await api.lastClickStatus().catch(() => null);
      if (!isStillSignedIn()) return;
      if (status && isNewest()) take(status);
      if (refusalOf(error) || !status?.cooldownLeft) {
        AppAlert.alert('Bekle', 'Dokunuş kaydedilemedi veya bekleme süresindesin. Birazdan tekrar dene.');
      }
    }
  };
  const touch = () => {
    if (touching.current || round.readyAt > performance.now()) return;
    requireAuth(async () => {
      touching.current = true;
      await send();
      touching.current = false;
    });
  };
  return { round, isLive, touch };
}
