import type { SceneProps } from './CardTableScene';

export function VoiceRoom(_props: SceneProps) {
  return null;
}
