/*
 * Synthesizes the app's sound effects from struck tones, shaped noise and short scores of notes.
 * Small recipes build the layers, `mixSounds` adds them up at their start times, and many effects
 * then pass through `addReverb`, which lengthens them by 0.6 seconds. The exported table holds
 * functions, so an effect is computed only when its function is called. The random numbers come
 * from one seeded generator in `dsp` that all recipes share, so the samples of an effect depend on
 * the draws made before it. Nothing here limits the sum of the layers, so samples may exceed 1.
 */
import {
  addReverb,
  computeSound,
  filterSound,
  type MixPart,
  mixSounds,
  noise,
  random,
  type SoundSamples,
  volumeAt,
} from './dsp';
import { bellSound, drum, hitNoise, marimbaSound, noteFrequency, struckSound, zitherSound } from './instruments';

/** Notes in order, each with its start in seconds, its name and its strength. */
type Score = readonly (readonly [at: number, note: string, gain?: number])[];
/**
 * Renders each note separately and leaves the mixing to the caller, who spreads the result into
 * `mixSounds`. Notes are not cut when the next one starts, so they ring over each other, and equal
 * start times form a chord.
 */
const play = (instrument: (note: string) => SoundSamples, score: Score): MixPart[] =>
  score.map(([at, note, gain = 1]) => ({ sound: instrument(note), at, gain }));

/**
 * `play` passes only the note name, so these three voices fix the other settings. Effects that
 * need different settings, such as `lose`, call the instrument directly.
 */
const pluck = (note: string) => zitherSound(note, { seconds: 1.1 });
const softBar = (note: string) => marimbaSound(note, 0.45, 0.1);
const softBell = (note: string) => bellSound(note, 0.9);

// ---- Tiles, wood and table ----

const vary = (deviation: number) => random(1 - deviation, 1 + deviation);

/** Two tiles touching: hard, high and short. */
function tileClick(): SoundSamples {
  // `vary(0.09)` gives a factor from 0.91 to 1.09, so the pitch lies between about 2139 and 2562
  // Hz. It is drawn once per click, so that both contacts below sound like the same pair of tiles.
  const f = 2350 * vary(0.09);
  // `gain` scales the tone and the noise together. With 0.35, the tone gets 0.35 and the noise
  // 0.245, so the balance stays the same.
  const hit = (gain: number): SoundSamples =>
    mixSounds(
      {
        sound: struckSound([
          [f, 0.035, 1],
          [f * 1.52, 0.026, 0.7],
          [f * 2.17, 0.018, 0.4],
          [f * 0.46, 0.03, 0.35],
        ]),
        gain,
      },
      { sound: hitNoise(4200, 0.004), gain: gain * 0.7 },
    );
  // The tiles bounce: a weaker second contact follows after 11 to 20 milliseconds, close enough to
  // be heard as part of one click.
  return mixSounds({ sound: hit(1) }, { sound: hit(0.35), at: random(0.011, 0.02) });
}

/** A tile set down on the rack, whose wood resonates. */
function tileOnWood(): SoundSamples {
  // The other partials are multiples of `f`, so a new pitch moves the whole sound and keeps its
  // character. The quiet `tileClick` on top adds the tile's own hardness to the wood.
  const f = 560 * vary(0.08);
  return mixSounds(
    {
      sound: struckSound([
        [f, 0.085, 1],
        [f * 1.83, 0.06, 0.75],
        [f * 2.91, 0.04, 0.5],
        [f * 4.6, 0.024, 0.35],
      ]),
    },
    { sound: hitNoise(2600, 0.006), gain: 0.55 },
    { sound: tileClick(), gain: 0.12, at: 0.002 },
  );
}

/** A tile thrown onto the felt: a dull sound from the table, and a hard one from the tile's edge. */
function tileOnTable(): SoundSamples {
  // Tuned well below `tileOnWood`, at about 191 to 219 Hz, and with longer decays, which makes the
  // table sound larger and duller than the rack.
  const f = 205 * vary(0.07);
  return mixSounds(
    {
      sound: struckSound([
        [f, 0.13, 1],
        [f * 2.2, 0.09, 0.8],
        [f * 3.7, 0.06, 0.6],
        [f * 6.4, 0.035, 0.4],
      ]),
    },
    { sound: hitNoise(1900, 0.009), gain: 0.8 },
    { sound: tileClick(), gain: 0.16, at: 0.003 },
  );
}

/** Hands mixing all the tiles on the table. */
function tileShuffle(seconds: number): SoundSamples {
  // The number of hits grows with the length: 1.25 seconds give 55, and 0.6 seconds give 26. A hit
  // may start just before `seconds` and ring on, so the result can last longer than that.
  const hits = Array.from({ length: Math.round(seconds * 44) }, () => {
    const at = random(0, seconds);
    // The offsets keep the angle strictly between 0 and π. A negative sine raised to 0.8 would be
    // NaN and spoil the mix. They also make the edges quiet but not silent: in a shuffle of 1.25
    // seconds, a hit at 0 still gets about a third of its gain.
    const swell = Math.sin((Math.PI * (at + 0.12)) / (seconds + 0.2)) ** 0.8;
    return { sound: random() < 0.62 ? tileClick() : tileOnWood(), at, gain: random(0.15, 0.7) * swell };
  });
  // The tiles' rubbing on the table, which swells once over the whole length. The second factor
  // moves between 0.2 and 1 about three times a second, like hands going back and forth.
  const drag = noise(seconds, (t) => Math.sin((Math.PI * t) / seconds) * (0.6 + 0.4 * Math.sin(t * 19)));
  return mixSounds(...hits, { sound: filterSound(drag, 'band', 900, 0.5), gain: 0.1 });
}

// ---- Cards ----

/** A card sliding over cloth: noise that ripples because the paper is grained. */
function cardSlide(seconds = random(0.13, 0.17)): SoundSamples {
  // Drawn once per slide, before the noise, so these stay constant within a slide but differ
  // between slides. The default length is also drawn anew at each call without an argument.
  const top = random(3300, 4300);
  const grain = random(190, 240);
  // The volume rises for 20 milliseconds to avoid a click, then falls to zero at the end.
  // `computeSound` keeps `t` below `seconds`, so the base of the power can't become negative.
  const rub = noise(seconds, (t) => {
    const rise = Math.min(1, t / 0.02);
    return rise * (1 - t / seconds) ** 1.6 * (0.75 + 0.25 * Math.sin(2 * Math.PI * grain * t));
  });
  // The centre of the band climbs from 0.65 to 1.15 times `top` during the slide: with a `top` of
  // 4000, from 2600 to 4600 Hz. The high-pass filter then removes the rumble that the band filter
  // leaves.
  return filterSound(
    filterSound(rub, 'band', (t) => top * (0.65 + (0.5 * t) / seconds), 0.7),
    'high',
    700,
  );
}

/**
 * A card landing: a low thud, the slap of the paper, and a very short slide under both. The flip,
 * the collecting and the shuffle end with it.
 */
function cardPlace(): SoundSamples {
  const f = 240 * vary(0.1);
  return mixSounds(
    {
      sound: struckSound([
        [f, 0.07, 0.8],
        [f * 2.3, 0.045, 0.4],
      ]),
    },
    { sound: hitNoise(1500 * vary(0.1), 0.016), gain: 1 },
    { sound: cardSlide(0.05), gain: 0.35 },
  );
}

/**
 * The three stages overlap: the card lifts, snaps at 55 milliseconds while the slide still sounds,
 * and lands at 85.
 */
function cardFlip(): SoundSamples {
  return mixSounds(
    { sound: cardSlide(0.07), gain: 0.7 },
    { sound: hitNoise(2700 * vary(0.1), 0.012), at: 0.055, gain: 0.9 },
    { sound: cardPlace(), at: 0.085, gain: 0.55 },
  );
}

/**
 * Four cards swept together and put down as a pile. The first slide always starts at 0, because
 * its offset is multiplied, not added to. The gains fall from 0.75 to 0.51, so the landing at 0.24
 * seconds stands out.
 */
function cardCollect(): SoundSamples {
  const slides = [0, 0.05, 0.095, 0.135].map((at, i) => ({
    sound: cardSlide(0.13),
    at: at * vary(0.1),
    gain: 0.75 - 0.08 * i,
  }));
  return mixSounds(...slides, { sound: cardPlace(), at: 0.24, gain: 0.9 });
}

/** Two halves of a deck riffled together, faster and faster, and then squared. */
function cardShuffle(): SoundSamples {
  // The exponent below 1 makes the clicks speed up: before the random shift, the first gap is
  // about 32 milliseconds and the last about 9. The last click starts before 0.59 seconds, so the
  // squaring slide at 0.62 follows the riffle.
  const riffle = Array.from({ length: 46 }, (_, i) => {
    const fraction = i / 46;
    return {
      sound: hitNoise(2300 * vary(0.3), 0.008),
      at: 0.02 + 0.56 * fraction ** 0.75 + random(0, 0.014),
      gain: (0.3 + 0.5 * Math.sin(Math.PI * fraction)) * vary(0.5),
    };
  });
  const paper = noise(0.62, (t) => Math.sin((Math.PI * t) / 0.62));
  return mixSounds(
    ...riffle,
    { sound: filterSound(filterSound(paper, 'band', 2600, 0.6), 'high', 800), gain: 0.16 },
    { sound: cardSlide(0.16), at: 0.62, gain: 0.6 },
    { sound: cardPlace(), at: 0.76, gain: 0.9 },
  );
}

// ---- Coins ----

function coinHit(): SoundSamples {
  // The ratios are not whole numbers, so the partials don't merge into one musical note, and the
  // hit sounds like metal.
  const f = 2900 * vary(0.1);
  return mixSounds(
    {
      sound: struckSound([
        [f, 0.24, 0.55],
        [f * 1.48, 0.2, 0.5],
        [f * 2.09, 0.13, 0.35],
        [f * 2.83, 0.08, 0.2],
        [f * 0.52, 0.05, 0.25],
      ]),
    },
    { sound: hitNoise(5200, 0.003), gain: 0.25 },
  );
}
/**
 * Each call of `coinHit` draws its own pitch, so the two hits sound like different coins.
 */
const coinPair = () => mixSounds({ sound: coinHit(), gain: 0.7 }, { sound: coinHit(), at: 0.045 });

/** Coins falling onto each other, fewer and fewer. */
function coinRain(seconds: number, count: number): SoundSamples {
  // The exponent above 1 widens the gaps. With 16 coins in 0.75 seconds, they grow from about 23
  // to about 57 milliseconds before the random shift. `count` must be at least 1, because
  // `mixSounds` can't determine a length without parts.
  const hits = Array.from({ length: count }, (_, i) => ({
    sound: coinHit(),
    at: seconds * (i / count) ** 1.25 + random(0, 0.02),
    gain: (1 - (0.55 * i) / count) * vary(0.3),
  }));
  // This sound already has its own reverb. Effects that mix it in and add reverb again give the
  // coins a second one, and they use it at a low gain.
  return addReverb(mixSounds(...hits), 0.1);
}

// ---- Air and bubbles ----

function rush(seconds: number, low: number, high: number, peak = 0.45): SoundSamples {
  // A triangle from 0 up to 1 at the fraction `peak` of the length, and back to 0. It drives both
  // volume and pitch, so the rush is loudest where it is highest: `whoosh` reaches 1900 Hz after
  // about 0.17 seconds.
  const shape = (t: number) => (t < peak * seconds ? t / (peak * seconds) : (seconds - t) / ((1 - peak) * seconds));
  const air = noise(seconds, (t) => shape(t) ** 1.7);
  return filterSound(
    filterSound(air, 'band', (t) => low + (high - low) * shape(t), 1.1),
    'high',
    180,
  );
}

/**
 * A tone that glides from one frequency to another within `seconds`, fast at first, and then holds
 * the last one while it fades. For `pop`, the glide takes 0.09 seconds of 0.144.
 */
const bubble = (from: number, to: number, seconds = 0.09) => {
  let phase = 0;
  return computeSound(seconds * 1.6, (t) => {
    // Adds up the phase sample by sample, because multiplying a changing frequency by `t` would
    // give wrong pitches. This relies on `computeSound` calling in order, once per sample, and on
    // 48000 being equal to `SAMPLE_RATE`.
    phase += (2 * Math.PI * (from + (to - from) * Math.min(1, t / seconds) ** 0.6)) / 48000;
    return Math.sin(phase) * volumeAt(t, seconds * 1.5, 0.004);
  });
};

// ---- Night and day ----

function cricket(): SoundSamples {
  return computeSound(0.34, (t) => {
    // Only the positive halves of a 24 Hz wave pass, so the tone pulses: about 21 milliseconds on,
    // then as long off, eight times within the 0.34 seconds.
    const chirp = Math.max(0, Math.sin(2 * Math.PI * 24 * t)) ** 2;
    return Math.sin(2 * Math.PI * 4150 * t) * chirp * Math.sin((Math.PI * t) / 0.34);
  });
}

/**
 * A chirp whose pitch rises, dips and rises again. With a base of 2900, it climbs to about 3890
 * Hz, falls to about 2270 and ends near 3830. The phase is accumulated as in `bubble`.
 */
function bird(base: number): SoundSamples {
  let phase = 0;
  return computeSound(0.16, (t) => {
    phase += (2 * Math.PI * (base + 900 * Math.sin(Math.PI * 2.2 * (t / 0.16)) + 400 * (t / 0.16))) / 48000;
    return Math.sin(phase) * Math.sin((Math.PI * t) / 0.16) ** 1.5;
  });
}

/** Held notes that swell and fade softly. */
const pad = (notes: string[], seconds: number) =>
  filterSound(
    computeSound(seconds, (t) => {
      // Zero at both ends, so a pad needs no further fade.
      const swell = Math.sin((Math.PI * t) / seconds) ** 1.2;
      // The notes are added without scaling. Each can reach 1.6, so three notes can reach 4.8
      // before the filter, which is why the effects mix pads at gains of 0.3 or less. Adding `i`
      // starts the notes at different phases, and the factor 2.003 lets the overtone drift slowly
      // against its note.
      return (
        notes.reduce((sum, note, i) => {
          const f = noteFrequency(note);
          return (
            sum +
            Math.sin(2 * Math.PI * f * t + i) +
            0.4 * Math.sin(2 * Math.PI * f * 2.003 * t) +
            0.2 * Math.sin(2 * Math.PI * f * 3 * t)
          );
        }, 0) * swell
      );
    }),
    'low',
    1400,
  );

/**
 * Returns entries such as `click0` to `click4`, which all hold the same function. They differ only
 * because each call draws new random numbers, so `make` must use some.
 */
function variants(name: string, count: number, make: () => SoundSamples): Record<string, () => SoundSamples> {
  return Object.fromEntries(Array.from({ length: count }, (_, i) => [`${name}${i}`, make]));
}

/** All sound effects of the app, by name. */
export const SOUND_EFFECTS: Record<string, () => SoundSamples> = {
  ...variants('click', 5, tileClick),
  ...variants('wood', 5, tileOnWood),
  ...variants('table', 5, tileOnTable),
  ...variants('cardSlide', 5, () => cardSlide()),
  ...variants('cardPlace', 5, cardPlace),
  ...variants('cardFlip', 3, cardFlip),
  ...variants('cardCollect', 3, cardCollect),

  // Fixed pitches, unlike the tiles and cards.
  tap: () =>
    mixSounds(
      {
        sound: struckSound(
          [
            [740, 0.05, 1],
            [1260, 0.035, 0.5],
            [2050, 0.02, 0.25],
          ],
          0.001,
        ),
      },
      { sound: hitNoise(2400, 0.004), gain: 0.2 },
    ),
  pop: () => bubble(330, 760),
  tick: () =>
    struckSound([
      [1750, 0.03, 1],
      [2900, 0.018, 0.5],
      [860, 0.03, 0.4],
    ]),
  coin: coinPair,
  coins: () => coinRain(0.75, 16),
  swipe: () => rush(0.17, 700, 2600, 0.4),
  whoosh: () => rush(0.38, 320, 1900),
  // Falls from E to C, while `join` and `ready` rise.
  error: () =>
    mixSounds(
      ...play(softBar, [
        [0, 'E4'],
        [0.13, 'C4', 0.95],
      ]),
    ),
  notify: () =>
    addReverb(
      mixSounds(
        ...play(softBell, [
          [0, 'A5', 0.8],
          [0.12, 'D6'],
        ]),
      ),
      0.2,
    ),
  ding: () => addReverb(bellSound('B5', 1), 0.2),
  gift: () =>
    addReverb(
      mixSounds(
        ...play(pluck, [
          [0, 'D5', 0.7],
          [0.07, 'F#5', 0.75],
          [0.14, 'A5', 0.8],
        ]),
        ...play(softBell, [
          [0.22, 'D6', 0.7],
          [0.34, 'F#6', 0.5],
        ]),
      ),
      0.25,
    ),
  // The coins start at 0.4 seconds, just as the run of plucked notes reaches its top and the bell
  // enters.
  reward: () =>
    addReverb(
      mixSounds(
        ...play(pluck, [
          [0, 'D4', 0.7],
          [0.06, 'F#4', 0.7],
          [0.12, 'A4', 0.75],
          [0.18, 'B4', 0.8],
          [0.24, 'D5', 0.85],
          [0.3, 'F#5', 0.9],
          [0.36, 'A5'],
        ]),
        ...play(softBell, [[0.42, 'D6', 0.5]]),
        { sound: coinRain(0.4, 7), at: 0.4, gain: 0.22 },
      ),
      0.25,
    ),
  // Drums and plucked notes share a grid of 0.08 seconds, so a new tempo means changing both
  // lists. Only the last bell note, at 0.74, lies off the grid.
  celebrate: () =>
    addReverb(
      mixSounds(
        { sound: drum.dum(), gain: 0.8 },
        { sound: drum.tek(), at: 0.16, gain: 0.4 },
        { sound: drum.tek(), at: 0.24, gain: 0.5 },
        { sound: drum.dum(), at: 0.32, gain: 0.8 },
        ...play(pluck, [
          [0, 'D4'],
          [0, 'A4'],
          [0.16, 'E5', 0.8],
          [0.24, 'F#5', 0.85],
          [0.32, 'A5'],
          [0.32, 'D5', 0.7],
          [0.48, 'B5', 0.85],
          [0.56, 'A5', 0.85],
          [0.64, 'D6'],
          [0.64, 'F#5', 0.8],
          [0.64, 'A4', 0.7],
        ]),
        ...play(softBell, [
          [0.64, 'D6', 0.5],
          [0.74, 'A6', 0.25],
        ]),
      ),
      0.25,
    ),

  // One short phrase for each welcome slide.
  ob1: () =>
    addReverb(
      mixSounds(
        { sound: tileOnTable(), gain: 0.5 },
        ...play(pluck, [
          [0.1, 'D4'],
          [0.1, 'A4', 0.7],
          [0.34, 'F#5'],
          [0.46, 'E5', 0.8],
          [0.58, 'D5'],
          [0.82, 'A5'],
        ]),
      ),
      0.3,
    ),
  // The coins fall together with the last note, so their `at` must move with it. The bubble in
  // `ob3` is tied to its last note in the same way.
  ob2: () =>
    addReverb(
      mixSounds(
        ...play(pluck, [
          [0, 'G4'],
          [0, 'D5', 0.7],
          [0.12, 'B5', 0.9],
          [0.24, 'A5', 0.8],
          [0.36, 'B5'],
          [0.6, 'D6'],
        ]),
        { sound: coinRain(0.6, 10), at: 0.6, gain: 0.2 },
      ),
      0.3,
    ),
  ob3: () =>
    addReverb(
      mixSounds(
        ...play(pluck, [
          [0, 'B3'],
          [0, 'F#4', 0.7],
          [0.18, 'D5'],
          [0.36, 'C#5', 0.8],
          [0.48, 'B4'],
          [0.72, 'F#5'],
        ]),
        { sound: bubble(420, 880), at: 0.72, gain: 0.25 },
      ),
      0.3,
    ),
  ob4: () =>
    addReverb(
      mixSounds(
        ...play(pluck, [
          [0, 'D4'],
          [0, 'A4'],
          [0.16, 'D5'],
          [0.32, 'F#5'],
          [0.48, 'A5'],
          [0.72, 'D6'],
          [0.72, 'F#5', 0.8],
        ]),
        ...play(softBell, [[0.74, 'A6', 0.3]]),
      ),
      0.3,
    ),

  shuffle: () => tileShuffle(1.25),
  // The notes start at 0.5 seconds, while the shuffle of 0.6 seconds is fading.
  start: () =>
    addReverb(
      mixSounds(
        { sound: tileShuffle(0.6), gain: 0.5 },
        ...play(pluck, [
          [0.5, 'D4'],
          [0.5, 'A4', 0.8],
          [0.68, 'D5'],
          [0.86, 'F#5'],
          [1.04, 'A5'],
        ]),
      ),
      0.22,
    ),
  okey: () =>
    addReverb(
      mixSounds(
        { sound: tileOnTable(), gain: 0.7 },
        ...play(pluck, [
          [0.05, 'A4'],
          [0.13, 'D5'],
          [0.21, 'F#5'],
          [0.29, 'A5'],
          [0.45, 'D6'],
          [0.45, 'A5', 0.7],
        ]),
        ...play(softBell, [[0.45, 'F#6', 0.35]]),
      ),
      0.25,
    ),
  // The drums beat every 0.27 seconds, and the final chord falls where the next beat would be, at
  // 0.81. The melody moves in thirds of a beat, 0.09 seconds.
  win: () =>
    addReverb(
      mixSounds(
        { sound: drum.dum(), gain: 0.8 },
        { sound: drum.tek(), at: 0.27, gain: 0.5 },
        { sound: drum.dum(), at: 0.54, gain: 0.8 },
        ...play(pluck, [
          [0, 'D4'],
          [0, 'F#4', 0.8],
          [0, 'A4', 0.8],
          [0.18, 'A5'],
          [0.27, 'B5', 0.8],
          [0.36, 'A5', 0.8],
          [0.45, 'F#5', 0.8],
          [0.54, 'A5'],
          [0.54, 'E5', 0.7],
          [0.54, 'A4', 0.7],
          [0.81, 'D6'],
          [0.81, 'A5', 0.8],
          [0.81, 'F#5', 0.8],
          [0.81, 'D4', 0.9],
        ]),
        ...play(softBell, [
          [0.82, 'D6', 0.4],
          [0.92, 'F#6', 0.3],
          [1.02, 'A6', 0.25],
        ]),
      ),
      0.28,
    ),
  // Descends in D minor, with F instead of the F sharp of the winning sounds.
  lose: () =>
    addReverb(
      mixSounds(
        ...play(
          (note) => zitherSound(note, { seconds: 1.3, bright: 0.4 }),
          [
            [0, 'A4'],
            [0.24, 'G4', 0.9],
            [0.48, 'F4', 0.9],
            [0.8, 'D4'],
            [0.8, 'A3', 0.7],
          ],
        ),
      ),
      0.28,
    ),
  countdown: () => mixSounds({ sound: tileOnWood(), gain: 0.35 }, { sound: marimbaSound('A4', 0.22, 0.1) }),
  // An octave above `countdown`, with a fifth below it and some reverb, so the last count stands
  // out.
  countdownFinal: () =>
    addReverb(
      mixSounds({ sound: marimbaSound('A5', 0.5, 0.4) }, { sound: marimbaSound('D5', 0.5, 0.2), gain: 0.7 }),
      0.15,
    ),
  join: () =>
    mixSounds(
      { sound: tileOnWood(), gain: 0.45 },
      ...play(softBar, [
        [0.02, 'G4', 0.8],
        [0.12, 'D5'],
      ]),
    ),
  ready: () =>
    addReverb(
      mixSounds(
        ...play(softBar, [
          [0, 'D5', 0.8],
          [0.09, 'A5'],
        ]),
      ),
      0.18,
    ),

  cardShuffle,
  // The first chord, at 0.72 seconds, falls between the shuffle's closing slide at 0.62 and its
  // landing at 0.76. If the timing in `cardShuffle` changes, these starts must follow.
  cardStart: () =>
    addReverb(
      mixSounds(
        { sound: cardShuffle(), gain: 1.1 },
        ...play(pluck, [
          [0.72, 'G4'],
          [0.72, 'D5', 0.8],
          [0.88, 'G5'],
          [1.04, 'B5'],
        ]),
      ),
      0.2,
    ),
  startChime: () =>
    addReverb(
      mixSounds(
        ...play(softBell, [
          [0, 'G5', 0.8],
          [0.2, 'B5', 0.85],
          [0.4, 'D6'],
        ]),
        { sound: pad(['G4', 'D4'], 1.2), gain: 0.08 },
      ),
      0.3,
    ),
  pisti: () =>
    addReverb(
      mixSounds(
        { sound: cardPlace(), gain: 0.6 },
        { sound: drum.dum(), gain: 0.7 },
        ...play(pluck, [
          [0.02, 'D5'],
          [0.08, 'F#5'],
          [0.14, 'A5'],
          [0.2, 'D6'],
          [0.36, 'F#6'],
          [0.36, 'D6', 0.7],
        ]),
        ...play(softBell, [[0.37, 'A6', 0.35]]),
      ),
      0.25,
    ),
  cardSkip: () =>
    mixSounds(
      { sound: rush(0.16, 900, 2400), gain: 0.4 },
      ...play(softBar, [
        [0.04, 'A5', 0.9],
        [0.13, 'E5'],
      ]),
    ),
  cardReverse: () =>
    mixSounds(
      { sound: rush(0.3, 500, 2200), gain: 0.45 },
      ...play(softBar, [
        [0.02, 'D5', 0.8],
        [0.1, 'G5', 0.9],
        [0.18, 'D5'],
      ]),
    ),
  cardPlus: () =>
    mixSounds(
      { sound: drum.dum(), gain: 0.5 },
      ...play(softBar, [
        [0.02, 'C5', 0.85],
        [0.1, 'E5', 0.9],
        [0.18, 'G5'],
      ]),
    ),
  cardWild: () =>
    addReverb(
      mixSounds(
        ...play(pluck, [
          [0, 'D5', 0.7],
          [0.05, 'E5', 0.75],
          [0.1, 'F#5', 0.8],
          [0.15, 'A5', 0.9],
          [0.2, 'B5'],
        ]),
        { sound: rush(0.3, 1200, 4200), gain: 0.2 },
      ),
      0.2,
    ),

  // A D minor chord, against G major in `day`. The second cricket is quieter and starts after the
  // first has ended.
  night: () =>
    addReverb(
      mixSounds(
        { sound: pad(['D3', 'A3', 'F4'], 1.9), gain: 0.3 },
        { sound: bellSound('A4', 1.3), at: 0.25, gain: 0.35 },
        { sound: cricket(), at: 0.5, gain: 0.1 },
        { sound: cricket(), at: 1.05, gain: 0.08 },
      ),
      0.35,
    ),
  // Each bird lasts 0.16 seconds, so with these starts the three calls answer each other without
  // overlapping.
  day: () =>
    addReverb(
      mixSounds(
        { sound: pad(['G3', 'D4', 'B4'], 1.6), gain: 0.26 },
        ...play(pluck, [
          [0.2, 'G4', 0.7],
          [0.36, 'B4', 0.7],
          [0.52, 'D5', 0.8],
        ]),
        { sound: bird(2900), at: 0.6, gain: 0.2 },
        { sound: bird(3300), at: 0.82, gain: 0.2 },
        { sound: bird(3000), at: 1.0, gain: 0.14 },
      ),
      0.3,
    ),
  gavel: () => {
    // Called once per blow, so each is rendered separately. The second is the louder one.
    const knock = () =>
      mixSounds(
        {
          sound: struckSound([
            [290, 0.14, 1],
            [610, 0.1, 0.8],
            [1020, 0.07, 0.6],
            [1750, 0.04, 0.4],
          ]),
        },
        { sound: hitNoise(1800, 0.01), gain: 0.8 },
      );
    return addReverb(mixSounds({ sound: knock(), gain: 0.85 }, { sound: knock(), at: 0.2 }), 0.3);
  },
  // The late peak of 0.85 makes the rush swell until 0.34 seconds, and the bells strike right
  // after it, at 0.36.
  reveal: () =>
    addReverb(
      mixSounds(
        { sound: rush(0.4, 500, 2600, 0.85), gain: 0.35 },
        ...play(softBell, [
          [0.36, 'E5', 0.8],
          [0.36, 'B5', 0.7],
          [0.46, 'E6', 0.5],
        ]),
      ),
      0.3,
    ),
  // 528 Hz is 1.2 times 440, the minor third that is typical of large bells. 882 is slightly more
  // than twice 440, which makes the two beat faintly instead of merging.
  toll: () =>
    addReverb(
      struckSound(
        [
          [220, 1.5, 0.5],
          [440, 1.8, 0.8],
          [528, 1.4, 0.5],
          [660, 1.2, 0.4],
          [882, 1, 0.45],
          [1180, 0.7, 0.2],
          [1760, 0.4, 0.15],
        ],
        0.003,
      ),
      0.3,
    ),
};
