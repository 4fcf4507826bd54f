/*
 * Gathers the game's rule functions in one object with the interface of a phase engine, so a
 * caller can create, advance, check and show a match through `ENGINE`.
 */
import type { PhaseEngine } from '../../engine';
import { checkCizState } from './check';
import type { CizMatch } from './match';
import { matchOutcome } from './ranking';
import { applyAction, type CizAction, type CizEvent, isAction, leave, newMatch, tick } from './steps';
import { type CizView, viewFor } from './view';

export const ENGINE: PhaseEngine<CizMatch, CizAction, CizView, CizEvent> = {
  kind: 'phase',
  gameType: 'ciz',
  newMatch,
  applyAction,
  tick,
  leave,
  checkState: checkCizState,
  viewFor,
  matchOutcome,
  isAction,
};
