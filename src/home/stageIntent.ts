import type { GameKey } from '../core/catalog';

/** What the list of all games asks of the stage. */
export interface StageIntent {
  game: GameKey;
  /** Start the game too, not only turn to it. */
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
