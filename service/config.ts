import type { FastifyInstance } from 'fastify';
import { GAME_KEYS } from '../src/core/catalog';
import { CONTENT_DEFAULTS, LEAGUES } from '../src/core/contentDefaults';
import { BUILT_IN_RANKS, RANK_COLORS } from '../src/ui/rankTones';
import type { Service } from './service';

/** Phones ask for a new consent when this changes. */
export const TERMS_VERSION = '1';

/**
 * In chips; leaving a running match costs the stake, and so many times as much besides. A phone without a configuration warns
 * of the same, and the guide of Gece Köyü has it in its example.
 */
export const FEES = { message: 1000, image: 3000, leaveMultiplier: 2 };

/** What a new table of the two tile games costs at first. A phone would else take half of what a newcomer has. */
const USUAL_STAKE = 5000;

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

export const CALLS = {
  vipOnly: false,
  voicePerMin: 500,
  videoPerMin: 1000,
  maxMinutes: 60,
  ringSeconds: 45,
  beatSeconds: 15,
  /** The voice engine's project. Calls of the browser need none, but the app counts calls as off without a valid one. */
  appId: '0'.repeat(32),
};
export const TABLE_VOICE = { speakers: 'all', perMin: 0, autoListen: true };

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
      color: RANK_COLORS[code],
      sort,
      imageUrl: '',
    })),
    calls: {
      ready: settings.calls,
      ...CALLS,
      table: { ready: settings.tableVoice, ...TABLE_VOICE },
    },
    content: {
      stakes: { okey101: { ...okey101, default: USUAL_STAKE }, okey: { ...okey, default: USUAL_STAKE } },
    },
    settings: {
      maintenance_mode: '0',
      online_engine: settings.onlineEngine,
      bot_level: 'medium',
      onboarding_version: '1',
      welcome_bonus_chips: settings.welcomeChips,
      chip_fee_message: FEES.message,
      chip_fee_image: FEES.image,
      leave_penalty_mode: 'stake',
      leave_penalty_fixed: 0,
      leave_penalty_multiplier: FEES.leaveMultiplier,
    },
  }));
}
