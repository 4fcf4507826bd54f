import type { FastifyInstance } from 'fastify';
import { GAME_KEYS } from '../src/core/catalog';
import { CONTENT_DEFAULTS, LEAGUES } from '../src/core/contentDefaults';
import { BUILT_IN_RANKS, LEAGUE_COLORS } from '../src/ui/rankTones';
import type { Service } from './service';

/** When this changes, phones ask for consent again. */
export const TERMS_VERSION = '1';

/**
 * `message` and `image` are in chips. The penalty for abandoning a running match is at most `leaveMultiplier` times the
 * stake. Phones that haven't loaded this configuration show the same costs, and the guide of Gece Köyü includes the
 * penalty in its example.
 */
export const CHAT_AND_LEAVE_FEES = { message: 1000, image: 3000, leaveMultiplier: 2 };

/** Suggested stake for a new table of 101 or Okey. Without it, phones would suggest half of a newcomer's chips. */
const DEFAULT_STAKE = 5000;

const FEATURES = [
  'app.onboarding',
  'discover.enabled',
  'home_daily_banner',
  'home_wheel',
  'chat_enabled',
  'chat.gifts',
  'calls.voice',
  'calls.video',
];

export const CALL_CONFIG = {
  vipOnly: false,
  voicePerMin: 500,
  videoPerMin: 1000,
  maxMinutes: 60,
  ringSeconds: 45,
  beatSeconds: 15,
  /**
   * Project id for the voice engine. Calls between browsers need none. But without a valid one, the app shows no camera
   * preview before a video call connects.
   */
  appId: '0'.repeat(32),
};
export const TABLE_VOICE_CONFIG = { speakers: 'all', perMin: 0, autoListen: true };

export function configRoutes(app: FastifyInstance, service: Service) {
  const { settings } = service;
  const { okey101, okey } = CONTENT_DEFAULTS.stakes;

  app.get('/v1/health', () => ({ ok: true }));

  app.get('/v1/config', () => ({
    games: GAME_KEYS,
    gameStates: Object.fromEntries(GAME_KEYS.map((key) => [key, 'on'])),
    features: FEATURES.map((code) => ({ code, enabled: true, minLevel: 0, minRank: '' })),
    ranks: LEAGUES.map((code, sort) => ({
      code,
      label: BUILT_IN_RANKS[code].label,
      color: LEAGUE_COLORS[code],
      sort,
      imageUrl: '',
    })),
    calls: {
      ready: settings.calls,
      ...CALL_CONFIG,
      table: { ready: settings.tableVoice, ...TABLE_VOICE_CONFIG },
    },
    content: {
      stakes: { okey101: { ...okey101, default: DEFAULT_STAKE }, okey: { ...okey, default: DEFAULT_STAKE } },
    },
    settings: {
      maintenance_mode: '0',
      online_engine: settings.onlineEngine,
      bot_level: 'medium',
      onboarding_version: '1',
      welcome_bonus_chips: settings.welcomeChips,
      chip_fee_message: CHAT_AND_LEAVE_FEES.message,
      chip_fee_image: CHAT_AND_LEAVE_FEES.image,
      leave_penalty_mode: 'stake',
      leave_penalty_fixed: 0,
      leave_penalty_multiplier: CHAT_AND_LEAVE_FEES.leaveMultiplier,
    },
  }));
}
