import {
  computeSound,
  createSilentSound,
  filterSound,
  mixSounds,
  noise,
  random,
  SAMPLE_RATE,
  type SoundSamples,
  volumeAt,
} from './dsp';

const SEMITONES: Record<string, number> = { C: -9, D: -7, E: -5, F: -4, G: -2, A: 0, B: 2 };

/**
 * Returns the frequency of a note such as "D5", "F#4" or "Bb3". "Ed4" is a quarter tone below E4, as in Turkish makams.
 */
export function noteFrequency(name: string): number {
  const [, letter, sign, octave] = /^([A-G])([#bd]?)(\d)$/.exec(name)!;
  const bend = { '#': 1, b: -1, d: -0.5, '': 0 }[sign]!;
  return 440 * 2 ** ((SEMITONES[letter] + bend) / 12 + Number(octave) - 4);
}

/** One of the tones of a struck object: its frequency, the seconds until it has faded, and its strength. */
type Mode = readonly [frequency: number, decay: number, gain: number];

/** Returns the sound of an object that rings when struck: wood, a tile, a coin or a bell. */
export function struckSound(modes: readonly Mode[], attack = 0.0006): SoundSamples {
  const seconds = Math.max(...modes.map(([, decay]) => decay)) * 1.15;
  const tones = modes.map(([frequency, decay, gain]) => ({
    turn: 2 * Math.PI * frequency,
    decay,
    gain,
    phase: random(0, 0.6),
  }));
  return computeSound(seconds, (t) =>
    tones.reduce(
      (sum, { turn, decay, gain, phase }) => sum + gain * Math.sin(turn * t + phase) * volumeAt(t, decay, attack),
      0,
    ),
  );
}

/** The dry noise at the start of a hit. */
export const hitNoise = (frequency: number, seconds: number) =>
  filterSound(
    filterSound(
      noise(seconds * 4, (t) => volumeAt(t, seconds, 0.0002)),
      'band',
      frequency,
      0.8,
    ),
    'high',
    200,
  );

/** A mallet on a tuned bar. A `bright` of 0 is a wooden marimba, 1 a metal vibraphone. */
export function marimbaSound(note: string | number, seconds = 0.8, bright = 0.3): SoundSamples {
  const f = typeof note === 'number' ? note : noteFrequency(note);
  return struckSound(
    [
      [f, seconds, 1],
      [f * 2.002, seconds * 0.55, 0.16 + 0.12 * bright],
      [f * 3.98, seconds * 0.3, 0.12 + 0.2 * bright],
      [f * 9.4, 0.05, 0.05 + 0.05 * bright],
    ],
    0.0015,
  );
}

export function bellSound(note: string | number, seconds = 1.2): SoundSamples {
  const f = typeof note === 'number' ? note : noteFrequency(note);
  return struckSound(
    [
      [f, seconds, 0.8],
      [f * 1.003, seconds * 0.9, 0.35],
      [f * 2.76, seconds * 0.45, 0.3],
      [f * 5.4, seconds * 0.2, 0.14],
      [f * 8.93, 0.09, 0.07],
    ],
    0.001,
  );
}

export interface PluckOptions {
  seconds?: number;
  /** From 0 (dull, like a thumb) to 1 (bright, like a plectrum). */
  bright?: number;
  /** Where the string is plucked, as a fraction of its length. */
  place?: number;
}

/**
 * A plucked string (Karplus–Strong): a burst of noise that circulates in a delay line and loses its high frequencies.
 */
export function pluckedStringSound(
  frequency: number,
  { seconds = 1.5, bright = 0.5, place = 0.18 }: PluckOptions = {},
): SoundSamples {
  const out = createSilentSound(seconds);
  const period = SAMPLE_RATE / frequency;
  const length = Math.floor(period - 0.5);
  const fraction = period - 0.5 - length;
  const delayLine = new Float32Array(length + 2);
  let smooth = 0;
  for (let i = 0; i < length; i++) {
    smooth += (random(-1, 1) - smooth) * (0.25 + 0.7 * bright);
    delayLine[i] = smooth;
  }
  const shift = Math.max(1, Math.round(length * place));
  const burst = delayLine.slice(0, length);
  for (let i = 0; i < length; i++) delayLine[i] = burst[i] - burst[(i + shift) % length];
  const loss = 10 ** (-3 / (frequency * seconds));
  let index = 0;
  let previous = 0;
  const tuning = (1 - fraction) / (1 + fraction);
  let passIn = 0;
  let passOut = 0;
  for (let i = 0; i < out.length; i++) {
    const sample = delayLine[index];
    out[i] = sample;
    const averaged = (sample + previous) * 0.5 * loss;
    previous = sample;
    // The delay line can only have a whole number of samples. This all-pass filter adds the missing fraction of one.
    passOut = tuning * averaged + passIn - tuning * passOut;
    passIn = averaged;
    delayLine[index] = passOut;
    index = (index + 1) % length;
  }
  const fade = Math.round(0.02 * SAMPLE_RATE);
  for (let i = 0; i < fade; i++) out[out.length - 1 - i] *= i / fade;
  return out;
}

/** A zither with three strings per note, like the kanun. */
export function zitherSound(note: string | number, options: PluckOptions = {}): SoundSamples {
  const f = typeof note === 'number' ? note : noteFrequency(note);
  const courses = [-1.6, 0, 1.9].map((cents, i) => ({
    sound: pluckedStringSound(f * 2 ** (cents / 1200), { bright: 0.75, place: 0.13, ...options }),
    at: i * 0.0012,
    gain: 0.4,
  }));
  return filterSound(mixSounds(...courses, { sound: hitNoise(2600, 0.006), gain: 0.12 }), 'high', f * 0.7);
}

/** A goblet drum: "dum" in the middle of the skin, "tek" at its edge. */
export const drum = {
  dum: () =>
    mixSounds(
      {
        sound: computeSound(
          0.4,
          (t) => Math.sin(2 * Math.PI * (92 * t - 1.1 * Math.exp(-t * 34))) * volumeAt(t, 0.36, 0.002),
        ),
      },
      // Phone speakers don't play the deep tone above. The next tones make the stroke audible there.
      {
        sound: struckSound([
          [187, 0.2, 0.5],
          [342, 0.12, 0.35],
          [505, 0.07, 0.2],
        ]),
      },
      { sound: hitNoise(700, 0.02), gain: 0.25 },
    ),
  tek: () =>
    mixSounds(
      {
        sound: struckSound([
          [410, 0.1, 0.5],
          [830, 0.07, 0.5],
          [1370, 0.05, 0.35],
          [2150, 0.035, 0.25],
        ]),
      },
      { sound: hitNoise(3200, 0.014), gain: 0.5 },
    ),
};
