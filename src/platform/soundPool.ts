/** A native audio player that can load another sound. */
export interface PooledAudioPlayer {
  load(name: string): void;
  start(volume: number, rate: number): void;
}

interface Slot {
  name: string;
  startedAt: number;
  player: PooledAudioPlayer;
}

/** The number of audio players is limited, because each one uses one of the phone's decoders. */
const MAX_PLAYERS = 10;
/** A sound that is repeated sooner than this overlaps the first one instead of cutting it off. */
const OVERLAP_MS = 350;

/**
 * Shares a few audio players among all sounds. Each keeps its last sound loaded, so a repeated sound usually starts at
 * once. If no audio player with the sound is free, the sound gets a new one or, if there are already `MAX_PLAYERS`, the
 * one that was started longest ago.
 */
export function createSoundPool(makePlayer: (name: string) => PooledAudioPlayer, now: () => number = Date.now) {
  const slots: Slot[] = [];
  const longestUnused = (among: Slot[]) => among.reduce((a, b) => (b.startedAt < a.startedAt ? b : a));

  function addSlot(name: string): Slot {
    const slot = { name, startedAt: 0, player: makePlayer(name) };
    slots.push(slot);
    return slot;
  }

  function slotFor(name: string): Slot {
    const loadedSlots = slots.filter((slot) => slot.name === name);
    if (loadedSlots.length > 0) {
      const slot = longestUnused(loadedSlots);
      if (Math.abs(now() - slot.startedAt) >= OVERLAP_MS) return slot;
    }
    if (slots.length < MAX_PLAYERS) return addSlot(name);
    const slot = longestUnused(slots);
    if (slot.name !== name) {
      slot.name = name;
      slot.player.load(name);
    }
    return slot;
  }

  return {
    play(name: string, volume: number, rate: number) {
      const slot = slotFor(name);
      slot.startedAt = now();
      slot.player.start(volume, rate);
    },
    /** Creates audio players for these sounds in advance, which lets them start without a delay the first time. */
    prepare(names: readonly string[]) {
      for (const name of names) {
        if (slots.length >= MAX_PLAYERS) return;
        if (!slots.some((slot) => slot.name === name)) addSlot(name);
      }
    },
  };
}
