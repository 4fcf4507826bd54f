import type { WheelSlice } from '../core/contentDefaults';
import { dateKey } from '../core/dailyStreak';
import { numberOf } from '../core/lookup';
import { api } from '../core/service/api';
import { refusalOf } from '../core/service/refusal';
import { useAppStore } from '../core/store';
import { expectBalance, refreshOwnRecord, stillPlaying } from '../core/store/lateAnswers';
import { coinFx } from '../ui/coinFx';
import { formatChips } from '../ui/format';

export interface Prize {
  prizeChips: number;
  /** The slice that the service meant. */
  prizeIndex?: unknown;
}

export type WheelStatus = Awaited<ReturnType<typeof api.wheelStatus>>;

/** The chips that an answer tells of, also as a text; none is no number. */
export const prizeIn = (answer: WheelStatus | null): number => numberOf(answer?.prizeChips);

/** A player's day. The memories here live as long as the app runs. */
export const wheelDay = (): string => `${useAppStore.getState().user.id}:${dateKey()}`;

/** Days on which a spin went out and no answer came back. The service may have booked a prize all the same. */
const unanswered = new Set<string>();

/**
 * Takes today's free spin. Gives the prize, "used" when there was none left, "failed" when the spin is still there, or
 * "left" when the player has signed out meanwhile.
 */
export async function spinOnce(): Promise<Prize | 'used' | 'failed' | 'left'> {
  const day = wheelDay();
  const isHere = stillPlaying();
  const takeBalance = expectBalance(useAppStore);
  try {
    const answer = await api.wheelSpin();
    if (!isHere()) return 'left';
    const prizeChips = prizeIn(answer);
    if (Number.isNaN(prizeChips)) throw new Error('no prize in the answer');
    unanswered.delete(day);
    coinFx.hold();
    takeBalance(answer.chips);
    return { prizeChips, prizeIndex: answer.prizeIndex };
  } catch (error) {
    const refusal = refusalOf(error);
    const isUsed = refusal !== null && (refusal.status === 409 || refusal.says('already'));
    if (!refusal) unanswered.add(day);
    const status = unanswered.has(day) ? await api.wheelStatus().catch(() => null) : null;
    if (!isHere()) return 'left';
    const prize = lostPrize(status, day);
    // It was turned on another phone, or before the app ended, and the prize is part of the balance.
    if (isUsed && !prize) void refreshOwnRecord(useAppStore);
    return prize ?? (isUsed ? 'used' : 'failed');
  }
}

/** The prize of a spin whose answer got lost on its way, once the service tells of it. It is shown once. */
export function lostPrize(status: WheelStatus | null, day = wheelDay()): Prize | null {
  const prizeChips = prizeIn(status);
  if (!status?.spunToday || Number.isNaN(prizeChips) || !unanswered.delete(day)) return null;
  coinFx.hold();
  refreshOwnRecord(useAppStore);
  return { prizeChips };
}

/** The slice to stop at. A prize that stands on none takes the place of the last. */
export function sliceFor(slices: readonly WheelSlice[], { prizeChips, prizeIndex }: Prize) {
  const meant = typeof prizeIndex === 'number' || typeof prizeIndex === 'string' ? Number(prizeIndex) : -1;
  const index = slices[meant]?.chips === prizeChips ? meant : slices.findIndex((slice) => slice.chips === prizeChips);
  if (index >= 0) return { index, prizes: slices };
  const last = { chips: prizeChips, label: formatChips(prizeChips) };
  return { index: slices.length - 1, prizes: [...slices.slice(0, -1), last] };
}

/** When the borders of the slices pass the pointer, in milliseconds from the start of the turn. */
export function wheelTicks(easing: (t: number) => number, target: number, count: number, duration: number): number[] {
  const SAMPLES = 800;
  const ticks: number[] = [];
  let passed = 0;
  for (let sample = 1; sample <= SAMPLES; sample += 1) {
    const t = sample / SAMPLES;
    const borders = Math.floor((easing(t) * target * count) / 360);
    if (borders > passed) ticks.push(Math.round(t * duration));
    passed = Math.max(passed, borders);
  }
  return ticks;
}
