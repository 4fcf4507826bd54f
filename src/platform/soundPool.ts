/** One player of the phone, which can be given another sound. */
export interface PooledPlayer {
  load(name: string): void;
  start(volume: number, rate: number): void;
}

interface Slot {
  name: string;
  startedAt: number;
  player: PooledPlayer;
}

/** Each costs the phone a decoder of its own. */
const MOST_PLAYERS = 10;
/** The same noise again sooner than this is heard over the first rather than cutting it off. */
const OVERLAP_MS = 350;

/**
 * Shares a few players among all sounds. A sound that was heard lately still lies in its player and starts at once;
 * otherwise the player that has been quiet for longest takes it.
 */
export function createSoundPool(makePlayer: (name: string) => PooledPlayer, now: () => number = Date.now) {
  const slots: Slot[] = [];
  const longestQuiet = (among: Slot[]) => among.reduce((a, b) => (b.startedAt < a.startedAt ? b : a));

  function add(name: string): Slot {
    const slot = { name, startedAt: 0, player: makePlayer(name) };
    slots.push(slot);
    return slot;
  }

  function slotFor(name: string): Slot {
    const holding = slots.filter((slot) => slot.name === name);
    if (holding.length > 0) {
      const slot = longestQuiet(holding);
      if (Math.abs(now() - slot.startedAt) >= OVERLAP_MS) return slot;
    }
    if (slots.length < MOST_PLAYERS) return add(name);
    const slot = longestQuiet(slots);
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
    /** Fills free players with these sounds, so that their first start is not late. */
    prepare(names: readonly string[]) {
      for (const name of names) {
        if (slots.length >= MOST_PLAYERS) return;
        if (!slots.some((slot) => slot.name === name)) add(name);
      }
    },
  };
}
