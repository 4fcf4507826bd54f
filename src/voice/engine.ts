import { createVoiceEngine, type VoiceEngine, type VoiceEvents, type VoiceUse } from '../platform/voiceEngine';

interface Held {
  engine: VoiceEngine;
  appId: string;
  owner: VoiceUse;
}

let held: Held | null = null;
let awaitedByCall = false;

/**
 * Returns who owns the only voice engine. A call owns it from the first ring. Otherwise a table's voice chat could take
 * it while the call rings, and the call would connect without sound.
 */
export const engineOwner = (): VoiceUse | null => (awaitedByCall ? 'call' : (held?.owner ?? null));

export function reserveForCall(on: boolean): void {
  awaitedByCall = on;
}

/** Hands the engine over to `owner`, and replaces it if it was created for another app id. */
export function acquireEngine(owner: VoiceUse, appId: string, events: VoiceEvents): VoiceEngine {
  if (held && held.appId !== appId) releaseEngine();
  if (held) {
    // From here on the new owner is responsible for the engine, even if one of the next steps fails.
    held.owner = owner;
    held.engine.setUse(owner);
  } else {
    held = { engine: createVoiceEngine(appId, owner), appId, owner };
  }
  held.engine.setEvents(events);
  return held.engine;
}

export const currentEngine = (owner: VoiceUse): VoiceEngine | null => (held?.owner === owner ? held.engine : null);

/** Closes the microphone and releases the engine. With `owner`, only if that one has the engine. */
export function releaseEngine(owner?: VoiceUse): void {
  if (!held || (owner && held.owner !== owner)) return;
  const { engine } = held;
  held = null;
  // A failing step must not keep the others from closing the microphone.
  for (const step of [() => engine.setEvents(null), () => engine.leave(), () => engine.release()]) {
    try {
      step();
    } catch {}
  }
}
