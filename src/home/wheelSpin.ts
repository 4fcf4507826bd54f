import type { WheelSliceContent } from '../core/contentDefaults';
import { dateKey } from '../core/dailyStreak';
import { parseNumber } from '../core/lookup';
import { api } from '../core/service/api';
import { refusalOf } from '../core/service/refusal';
import { useAppStore } from '../core/store';
import { balanceResponseReceiver, refreshOwnUser, stillSignedInGuard } from '../core/store/staleResponses';
import { coinFx } from '../ui/coinFx';
import { formatChips } from '../ui/format';

export interface WheelPrize {
  prizeChips: number;
  /** Index of the slice that the service chose. */
  prizeIndex?: unknown;
}

export type WheelStatus = Awaited<ReturnType<typeof api.wheelStatus>>;

/** Returns the prize in a response as a number, even if the service sent a string; `NaN` if there is none. */
export const wheelPrizeFromResponse = (answer: WheelStatus | null): number => parseNumber(answer?.prizeChips);

/** Returns a key for this player and today's date. What is stored under it lasts only until the app ends. */
export const wheelDayKey = (): string => `${useAppStore.getState().user.id}:${dateKey()}`;

/** Days on which a spin got no usable response. The service may still have added its prize to the balance. */
const daysWithLostResponse = new Set<string>();

/**
 * Uses today's free spin. Returns the prize, "used" if there was no spin left, "failed" if there may still be one, or
 * "left" if the player has signed out in the meantime.
 */
export async function requestSpin(): Promise<WheelPrize | 'used' | 'failed' | 'left'> {
  const day = wheelDayKey();
  const isStillSignedIn = stillSignedInGuard();
  const applyBalance = balanceResponseReceiver(useAppStore);
  try {
    const answer = await api.wheelSpin();
    if (!isStillSignedIn()) return 'left';
    const prizeChips = wheelPrizeFromResponse(answer);
    if (Number.isNaN(prizeChips)) throw new Error('no prize in the response');
    daysWithLostResponse.delete(day);
    coinFx.hold();
    applyBalance(answer.chips);
    return { prizeChips, prizeIndex: answer.prizeIndex };
  } catch (error) {
    const refusal = refusalOf(error);
    const isUsed = refusal !== null && (refusal.status === 409 || refusal.says('already'));
    if (!refusal) daysWithLostResponse.add(day);
    const status = daysWithLostResponse.has(day) ? await api.wheelStatus().catch(() => null) : null;
    if (!isStillSignedIn()) return 'left';
    const prize = takeRecoveredWheelPrize(status, day);
    // The spin was used, for example on another phone, but its prize is unknown here. Fetch the balance, which includes
    // it.
    if (isUsed && !prize) void refreshOwnUser(useAppStore);
    return prize ?? (isUsed ? 'used' : 'failed');
  }
}

/** Returns the prize of a spin whose response was lost, if the status contains it. Returns each prize only once. */
export function takeRecoveredWheelPrize(status: WheelStatus | null, day = wheelDayKey()): WheelPrize | null {
  const prizeChips = wheelPrizeFromResponse(status);
  if (!status?.spunToday || Number.isNaN(prizeChips) || !daysWithLostResponse.delete(day)) return null;
  coinFx.hold();
  refreshOwnUser(useAppStore);
  return { prizeChips };
}

/**
 * Finds the slice at which the wheel stops. If no slice has the prize, the last one is replaced by a slice that does.
 */
export function ensurePrizeSlice(slices: readonly WheelSliceContent[], { prizeChips, prizeIndex }: WheelPrize) {
  const namedIndex = typeof prizeIndex === 'number' || typeof prizeIndex === 'string' ? Number(prizeIndex) : -1;
  const index =
    slices[namedIndex]?.chips === prizeChips ? namedIndex : slices.findIndex((slice) => slice.chips === prizeChips);
  if (index >= 0) return { index, prizes: slices };
  const prizeSlice = { chips: prizeChips, label: formatChips(prizeChips) };
  return { index: slices.length - 1, prizes: [...slices.slice(0, -1), prizeSlice] };
}

/**
 * Returns when slice borders pass the pointer if the wheel turns from 0 to `target` degrees, in milliseconds from the
 * start of the spin.
 */
export function wheelTickTimes(
  easing: (t: number) => number,
  target: number,
  count: number,
  duration: number,
): number[] {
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
