import { groupDigits } from '../../turkish';
import type { StoreState } from '../storeTypes';

type Settings = StoreState['appSettings'];

/** Returns a setting as a whole number of at least 0. The service may send it as text. */
function wholeSetting(value: string | number | undefined, standard: number): number {
  if (value === undefined || value === null || String(value).trim() === '') return standard;
  const number = Number(value);
  return Number.isFinite(number) ? Math.max(0, Math.trunc(number)) : standard;
}

const wholeStake = (stake: number | undefined) => Math.max(0, Math.floor(stake || 0));

/** Returns the penalty for leaving a running match, in addition to the lost stake. */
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
/** For voice games, where no bot can take over the seat. */
const OUT_FOR_GOOD = 'Oyun bitmeden ayrılırsan oyundan çıkarsın ve ödül alamazsın.';

/** Returns the text that the player reads before leaving. If `online` is false, it mentions no costs. */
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
