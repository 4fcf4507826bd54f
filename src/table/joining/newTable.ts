import { OKEY_MODE_ENABLED } from '../../core/buildConfig';
import {
  GAMES,
  type GameKey,
  gameStateOf,
  isNewGame,
  seatCount,
  type TableOptions,
  visibleGames,
} from '../../core/catalog';
import type { GameStakesContent, StakesContentByGame } from '../../core/contentDefaults';
import type { StoreState } from '../../core/store/storeTypes';
import { groupDigits } from '../../core/turkish';
import { pickStake } from './okeyModes';
import { defaultStake } from './quickPlay';

type Settings = StoreState['appSettings'];

/** Returns 101 Okey, and also Okey if both the service and this build of the app offer it. */
export function serverGames(settings: Settings): GameKey[] {
  // Compare whole names, as "okey101" contains "okey" too.
  const offered = String(settings.game_types || 'okey101').split(',');
  const classicOkey = OKEY_MODE_ENABLED && offered.some((game) => game.trim() === 'okey');
  return classicOkey ? ['okey101', 'okey'] : ['okey101'];
}

export interface PickableGame {
  key: GameKey;
  locked: boolean;
}

/** Returns the games to choose from for a new table. Games that aren't open yet come last. */
export function pickableGames(settings: Settings): PickableGame[] {
  const games = visibleGames(settings).map((key) => {
    const missing = key === 'okey' && !serverGames(settings).includes('okey');
    return { key, locked: missing || gameStateOf(settings, key) !== 'on' };
  });
  return [...games.filter((game) => !game.locked), ...games.filter((game) => game.locked)];
}

/** Returns the initial stake of a new table: the default, or a lower one if the player can't pay it. */
export function initialStake(game: GameKey, chips: number, stakes: StakesContentByGame): number {
  const { stakes: steps, default: preferred }: GameStakesContent = stakes[game];
  return isNewGame(game)
    ? defaultStake(game, chips, steps, preferred || undefined)
    : pickStake(chips, steps, preferred)!;
}

/** Returns the index of the highest stake that isn't above `chips`, or 0 if all of them are. */
export const topPayableStakeIndex = (steps: readonly number[], chips: number): number =>
  steps.findLastIndex((step) => step <= Math.max(chips, steps[0]));

/**
 * Returns the index of the step nearest to a stake, or of the lower one in a tie. It never exceeds
 * `topPayableStakeIndex`.
 */
export function nearestStakeIndex(stake: number, steps: readonly number[], chips: number): number {
  let nearest = 0;
  steps.forEach((step, index) => {
    if (Math.abs(step - stake) < Math.abs(steps[nearest] - stake)) nearest = index;
  });
  return Math.min(nearest, topPayableStakeIndex(steps, chips));
}

/** Describes what the winner gets, in the words of each game. */
export function prizeLine(game: GameKey, stake: number, options: TableOptions): string {
  const pot = groupDigits(stake * (isNewGame(game) ? seatCount(game, options) : GAMES[game].seats));
  switch (game) {
    case 'renk':
      return `Kazanan ${pot} alır${options.canak ? ' + çanaktaki çipler' : ''}`;
    case 'gece':
    case 'casus':
      return `Kazanan taraf havuzu paylaşır: en çok ${pot}`;
    case 'ciz':
      return `Birinci havuzu alır: en çok ${pot}`;
    case 'batak':
      return options.pairs ? `Kazanan takım ödülü paylaşır: ${pot}` : `Kazanan masanın ödülünü alır: ${pot}`;
    case 'okey101':
    case 'okey':
    case 'pisti':
    case 'tavla':
      return `Kazanan masanın ödülünü alır: ${pot}`;
  }
}
