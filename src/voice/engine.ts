import { createVoiceEngine, type VoiceChatKind, type VoiceEngine, type VoiceEvents } from '../platform/voiceEngine';

interface OwnedEngine {
  engine: VoiceEngine;
  appId: string;
  owner: VoiceChatKind;
}

let current: OwnedEngine | null = null;
let isReservedForCall = false;

/**
 * Returns for whom the only voice engine is reserved; null if it is free. A call reserves it as soon as it is dialled
 * or rings. Otherwise, a table's voice chat could start while the call rings.
 */
export const engineOwner = (): VoiceChatKind | null => (isReservedForCall ? 'call' : (current?.owner ?? null));

export function setEngineReservedForCall(on: boolean): void {
  isReservedForCall = on;
}

/** Hands the engine over to `owner`. Creates a new one if there is none or if it was created for another app id. */
export function acquireEngine(owner: VoiceChatKind, appId: string, events: VoiceEvents): VoiceEngine {
  if (current && current.appId !== appId) releaseEngine();
  if (current) {
    // From here on the new owner is responsible for the engine, even if one of the next steps fails.
    current.owner = owner;
    current.engine.setUse(owner);
  } else {
    current = { engine: createVoiceEngine(appId, owner), appId, owner };
  }
  current.engine.setEvents(events);
  return current.engine;
}

export const currentEngine = (owner: VoiceChatKind): VoiceEngine | null =>
  current?.owner === owner ? current.engine : null;

/**
 * Closes the microphone and releases the engine. If `owner` is given, does so only if the engine belongs to that owner.
 */
export function releaseEngine(owner?: VoiceChatKind): void {
  if (!current || (owner && current.owner !== owner)) return;
  const { engine } = current;
  current = null;
  // A failing step must not keep the others from closing the microphone.
  for (const step of [() => engine.setEvents(null), () => engine.leave(), () => engine.release()]) {
    try {
      step();
    } catch {}
  }
}
