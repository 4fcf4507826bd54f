import type { GameKey } from '../core/catalog';

/** A game that another screen wants selected on the stage. */
export interface StageIntent {
  game: GameKey;
  /** Whether to start the game, not just select it. */
  play: boolean;
}

let pending: StageIntent | undefined;

export function requestStage(intent: StageIntent): void {
  pending = intent;
}

export function takeStageIntent(): StageIntent | undefined {
  const intent = pending;
  pending = undefined;
  return intent;
}
