import type { LobbyControls } from './lobbyControls';
import type { LobbyLook } from './lobbyLooks';

export interface SceneProps {
  c: LobbyControls;
  look: LobbyLook;
  width: number;
  /** The scale of the drawing. */
  k: number;
}

export function CardTable(_props: SceneProps) {
  return null;
}
