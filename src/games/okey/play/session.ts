import type { onlineAuth } from '../../../core/onlineConnection';
import type { User } from '../../../core/records';

export type OkeyFormat = 'tek' | 'puan';

export interface OkeyStart {
  tableId: string;
  tableName: string;
  stake: number;
  /** Points that every player starts with. */
  startScore: number;
  format: OkeyFormat;
  /** In turn order, the player of this phone first. */
  roster: User[];
  online: boolean;
  url: string;
  auth: typeof onlineAuth;
}

const whole = (rounds: unknown): number => Math.trunc(Number(rounds)) || 0;

/** A table's rounds say how it is played: this is a single hand, anything else the points that everyone starts with. */
export const OKEY_TEK_ROUNDS = 1;

export const okeyFormatOf = (rounds: unknown): OkeyFormat => (whole(rounds) === OKEY_TEK_ROUNDS ? 'tek' : 'puan');

export function okeyStartOf(rounds: unknown): number {
  const points = whole(rounds);
  return points <= 1 ? 20 : Math.min(40, Math.max(3, points));
}

/** The classic game puts its functions here as it loads. The lobby can start and leave it without bringing it along. */
export const classicOkey = {
  start: (_game: OkeyStart): void => {},
  leave: (): void => {},
};

export const startOkeyGame = (game: OkeyStart): void => classicOkey.start(game);
export const leaveOkeyGame = (): void => classicOkey.leave();
