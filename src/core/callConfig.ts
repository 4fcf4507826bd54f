/*
 * Turns the service's unchecked call settings into a complete `CallConfig` and decides whether a
 * player may call. `applyCallConfig` parses the settings into a store that starts as `CALLS_OFF`.
 * `callGate` doesn't read that store: it takes a config as an argument and names the first
 * obstacle. Missing or malformed fields get standard values, so readers needn't check them again.
 */
import { create } from 'zustand';
import { isRecord, type UncheckedRecord } from './lookup';

/**
 * The service's settings for calls and table voice chat, including prices. `service/config.ts` sets the prices of the
 * local service.
 */
export interface CallConfig {
  ready: boolean;
  vipOnly: boolean;
  voicePerMin: number;
  videoPerMin: number;
  maxMinutes: number;
  ringSeconds: number;
  beatSeconds: number;
  /** The voice engine's app id. */
  appId: string;
  table: { ready: boolean; speakers: 'all' | 'vip'; perMin: number; autoListen: boolean };
}

export type CallKind = 'voice' | 'video';

/**
 * Rounds down and also takes numeric strings: "7.9" gives 7, while "abc", true and null give
 * `standard`. Blank strings are excluded first because `Number('')` is 0.
 */
const toInteger = (value: unknown, standard: number): number => {
  const isNumeric = typeof value === 'number' || (typeof value === 'string' && value.trim() !== '');
  const number = isNumeric ? Math.floor(Number(value)) : Number.NaN;
  return Number.isFinite(number) ? number : standard;
};
const price = (value: unknown): number => Math.max(0, toInteger(value, 0));
/**
 * A number below `min` gives `standard`, not `min`: with 5 and 45, 3 becomes 45.
 */
const atLeast = (value: unknown, min: number, standard: number): number => {
  const number = toInteger(value, standard);
  return number < min ? standard : number;
};

function parseRecord(from: UncheckedRecord): CallConfig {
  const table = isRecord(from.table) ? from.table : {};
  const ready = from.ready === true;
  return {
    ready,
    vipOnly: from.vipOnly !== false,
    voicePerMin: price(from.voicePerMin),
    videoPerMin: price(from.videoPerMin),
    maxMinutes: atLeast(from.maxMinutes, 1, 60),
    ringSeconds: atLeast(from.ringSeconds, 5, 45),
    beatSeconds: Math.min(30, atLeast(from.beatSeconds, 5, 15)),
    appId: ready && typeof from.appId === 'string' && /^[0-9a-f]{32}$/i.test(from.appId) ? from.appId : '',
    table: {
      ready: table.ready === true,
      speakers: table.speakers === 'vip' ? 'vip' : 'all',
      perMin: price(table.perMin),
      autoListen: table.ready === true && table.autoListen === true,
    },
  };
}

export const CALLS_OFF: CallConfig = parseRecord({});

export const parseCallConfig = (value: unknown): CallConfig => (isRecord(value) ? parseRecord(value) : CALLS_OFF);

export const useCallConfig = create<CallConfig>()(() => CALLS_OFF);

/** Replaces the call settings. A configuration without calls turns them off again. */
export function applyCallConfig(value: unknown): void {
  // With `true` the new state replaces the old one instead of being merged into it.
  useCallConfig.setState(parseCallConfig(value), true);
}

export type CallGateResult = 'soon' | 'off' | 'guest' | 'vip' | 'chips' | 'ok';

export const pricePerMin = (config: CallConfig, kind: CallKind): number =>
  kind === 'video' ? config.videoPerMin : config.voicePerMin;

/** Returns "ok" if neither the settings nor the player's own account rule out a call, otherwise the reason. */
export function callGate(
  config: CallConfig,
  kind: CallKind,
  isGuest: boolean,
  isVip: boolean,
  chips: number,
  kindEnabled: boolean,
): CallGateResult {
  // The order decides which reason is given: a guest without VIP gets "guest".
  if (!config.ready) return 'soon';
  if (!kindEnabled) return 'off';
  if (isGuest) return 'guest';
  if (config.vipOnly && !isVip) return 'vip';
  // The chips must cover one minute: at a price of 20, 19 give "chips" and 20 give "ok".
  return chips < pricePerMin(config, kind) ? 'chips' : 'ok';
}
