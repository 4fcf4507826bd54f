import type { VoiceLevel } from '../platform/voiceEngine';

export type UserIdSet = Readonly<Record<string, true>>;

/**
 * Players count as speaking from these volumes on. For the player's own microphone, the engine on phones also reports
 * whether it picks up a voice.
 */
const REMOTE_SPEAK_VOLUME = 28;
const SELF_SPEAK_VOLUME = 18;

/**
 * Returns who counts as speaking after a volume report. The engine reports the player's own voice separately from all
 * others. While nobody starts or stops speaking, the result is the same object, so the caller can skip the update.
 */
export function speakingFromVolumes(
  speaking: UserIdSet,
  levels: readonly VoiceLevel[],
  idByUid: ReadonlyMap<number, string>,
  ownId: string,
): UserIdSet {
  const speakers = new Set<string>();
  const [first] = levels;
  if (levels.length === 1 && !first.uid) {
    for (const id of Object.keys(speaking)) if (id !== ownId) speakers.add(id);
    if (ownId && (first.volume ?? 0) >= SELF_SPEAK_VOLUME && first.vad !== 0) speakers.add(ownId);
  } else {
    if (ownId && speaking[ownId]) speakers.add(ownId);
    for (const { uid, volume = 0 } of levels) {
      const id = idByUid.get(uid ?? 0);
      if (id && volume >= REMOTE_SPEAK_VOLUME) speakers.add(id);
    }
  }
  const previousIds = Object.keys(speaking);
  const isSame = previousIds.length === speakers.size && previousIds.every((id) => speakers.has(id));
  return isSame ? speaking : Object.fromEntries([...speakers].map((id) => [id, true as const]));
}
