import type { GameKey } from '../core/catalog';

/** A game to select on the stage. */
export interface StageIntent {
  game: GameKey;
  /** Whether to act as if the player had tapped the play button, and not just select the game. */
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
