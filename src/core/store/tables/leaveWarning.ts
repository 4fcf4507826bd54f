import { groupDigits } from '../../turkish';
import type { AppState } from '../storeTypes';

type Settings = AppState['appSettings'];

/** A setting is a number or its text. */
function wholeSetting(value: string | number | undefined, standard: number): number {
  if (value === undefined || value === null || String(value).trim() === '') return standard;
  const number = Number(value);
  return Number.isFinite(number) ? Math.max(0, Math.trunc(number)) : standard;
}

const wholeStake = (stake: number | undefined) => Math.max(0, Math.floor(stake || 0));

/** The chips that leaving a running match costs besides the stake. */
export function leavePenalty(settings: Settings, stake: number): number {
  switch (settings.leave_penalty_mode) {
    case 'none':
      return 0;
    case 'fixed':
      return wholeSetting(settings.leave_penalty_fixed, 50_000);
    default:
      return wholeStake(stake) * wholeSetting(settings.leave_penalty_multiplier, 2);
  }
}

const BOT_PLAYS_ON = 'Oyun bitmeden ayrılırsan yerin hemen bir botla dolar.';
/** Nobody plays on for somebody who was to talk. */
const OUT_FOR_GOOD = 'Oyun bitmeden ayrılırsan oyundan çıkarsın ve ödül alamazsın.';

/** What the player is told before leaving. A match that runs on this phone alone costs nothing. */
export function leaveWarning(settings: Settings, stake: number, online = true, byVoice = false): string {
  const warning = byVoice ? OUT_FOR_GOOD : BOT_PLAYS_ON;
  if (!online) return warning;

  const lost = wholeStake(stake);
  const penalty = leavePenalty(settings, lost);
  const losing = `Masaya koyduğun ${groupDigits(lost)} çip geri verilmez`;
  const paying = `${groupDigits(penalty)} çip ceza kesilir. Çipin yetmezse bakiyen 0 olur.`;
  if (lost > 0 && penalty > 0) return `${warning}\n${losing}, ayrıca ${paying}`;
  if (penalty > 0) return `${warning}\n${paying}`;
  return lost > 0 ? `${warning}\n${losing}.` : warning;
}
