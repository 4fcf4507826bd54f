import { createVoiceEngine, type VoiceEngine, type VoiceEvents, type VoiceUse } from '../platform/voiceEngine';

interface Held {
  engine: VoiceEngine;
  appId: string;
  owner: VoiceUse;
}

let held: Held | null = null;
let awaitedByCall = false;

/**
 * Who has the one voice engine. A call owns it from the first ring: else a table's voice would take it while the call
 * rings, and the call would connect without sound.
 */
export const engineOwner = (): VoiceUse | null => (awaitedByCall ? 'call' : (held?.owner ?? null));

export function reserveForCall(on: boolean): void {
  awaitedByCall = on;
}

/** Hands the engine over, made anew when it belongs to another project of the vendor's. */
export function acquireEngine(owner: VoiceUse, appId: string, events: VoiceEvents): VoiceEngine {
  if (held && held.appId !== appId) releaseEngine();
  if (held) {
    // The new owner answers for it from here on, also when one of the next steps fails.
    held.owner = owner;
    held.engine.setUse(owner);
  } else {
    held = { engine: createVoiceEngine(appId, owner), appId, owner };
  }
  held.engine.setEvents(events);
  return held.engine;
}

export const currentEngine = (owner: VoiceUse): VoiceEngine | null => (held?.owner === owner ? held.engine : null);

/** Closes the microphone for good; with an owner only when that one has the engine. */
export function releaseEngine(owner?: VoiceUse): void {
  if (!held || (owner && held.owner !== owner)) return;
  const { engine } = held;
  held = null;
  // A step that fails must not keep the next ones from closing the microphone.
  for (const step of [() => engine.setEvents(null), () => engine.leave(), () => engine.release()]) {
    try {
      step();
    } catch {}
  }
}
