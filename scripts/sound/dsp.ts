import { seededRng } from '../../src/games/random';

/** Samples per second. */
export const SAMPLE_RATE = 48000;
export type SoundSamples = Float32Array;

const rng = seededRng(2101);
export const random = (low = 0, high = 1) => low + (high - low) * rng();

export const createSilentSound = (seconds: number): SoundSamples => new Float32Array(Math.ceil(seconds * SAMPLE_RATE));

/** Computes a sound sample by sample. `t` is in seconds. */
export function computeSound(seconds: number, at: (t: number) => number): SoundSamples {
  const sound = createSilentSound(seconds);
  for (let i = 0; i < sound.length; i++) sound[i] = at(i / SAMPLE_RATE);
  return sound;
}

export interface MixPart {
  sound: SoundSamples;
  /** Seconds from the start. */
  at?: number;
  gain?: number;
}

/** Mixes sounds. The result lasts until the last of them ends. */
export function mixSounds(...parts: MixPart[]): SoundSamples {
  const end = Math.max(...parts.map(({ sound, at = 0 }) => Math.round(at * SAMPLE_RATE) + sound.length));
  const whole = new Float32Array(end);
  for (const part of parts) mixSoundInto(whole, part);
  return whole;
}

export function mixSoundInto(whole: SoundSamples, { sound, at = 0, gain = 1 }: MixPart) {
  const from = Math.round(at * SAMPLE_RATE);
  const length = Math.min(sound.length, whole.length - from);
  for (let i = 0; i < length; i++) whole[from + i] += sound[i] * gain;
}

/**
 * Returns the volume of a tone at time `t`. It rises for `attack` seconds, which prevents a click at the start, and has
 * fallen to a thousandth after `decay` seconds.
 */
export const volumeAt = (t: number, decay: number, attack = 0.001) =>
  Math.min(1, t / attack) * Math.exp((-6.9 * t) / decay);

type Kind = 'low' | 'band' | 'high';

/** Filters a sound. The corner frequency can change over time. */
export function filterSound(
  sound: SoundSamples,
  kind: Kind,
  frequency: number | ((t: number) => number),
  resonance = 0.7,
): SoundSamples {
  const out = new Float32Array(sound.length);
  const corner = typeof frequency === 'number' ? () => frequency : frequency;
  let low = 0;
  let band = 0;
  let g = 0;
  const k = 1 / resonance;
  for (let i = 0; i < sound.length; i++) {
    // The corner frequency changes slowly, so it is enough to update this value at every 16th sample.
    if (i % 16 === 0) g = Math.tan((Math.PI * Math.min(corner(i / SAMPLE_RATE), SAMPLE_RATE * 0.45)) / SAMPLE_RATE);
    const high = (sound[i] - (k + g) * band - low) / (1 + g * (g + k));
    const nextBand = g * high + band;
    const nextLow = g * nextBand + low;
    band = g * high + nextBand;
    low = g * nextBand + nextLow;
    out[i] = kind === 'low' ? nextLow : kind === 'band' ? nextBand * k : high;
  }
  return out;
}

export const noise = (seconds: number, envelope: (t: number) => number) =>
  computeSound(seconds, (t) => random(-1, 1) * envelope(t));

/** Adds the reverb of a small, warm room. A `size` of 1 is a living room, and `volume` is the volume of the reverb. */
export function addReverb(dry: SoundSamples, volume = 0.18, size = 1, tail = 0.6): SoundSamples {
  const input = new Float32Array(dry.length + Math.round(tail * SAMPLE_RATE));
  input.set(dry);
  const wet = new Float32Array(input.length);
  for (const length of [1423, 1619, 1777, 1907, 2053, 2179]) comb(input, wet, Math.round(length * size), 0.74);
  const spread = allPass(allPass(wet, 241), 577);
  const out = new Float32Array(input.length);
  for (let i = 0; i < out.length; i++) out[i] = input[i] + (spread[i] * volume) / 3;
  return out;
}

function comb(input: SoundSamples, out: SoundSamples, length: number, feedback: number) {
  const delayLine = new Float32Array(length);
  let damped = 0;
  for (let i = 0; i < input.length; i++) {
    const index = i % length;
    const delayed = delayLine[index];
    damped = delayed * 0.62 + damped * 0.38;
    delayLine[index] = input[i] + damped * feedback;
    out[i] += delayed;
  }
}

function allPass(input: SoundSamples, length: number): SoundSamples {
  const delayLine = new Float32Array(length);
  const out = new Float32Array(input.length);
  for (let i = 0; i < input.length; i++) {
    const index = i % length;
    const delayed = delayLine[index];
    out[i] = delayed - 0.5 * input[i];
    delayLine[index] = input[i] + 0.5 * out[i];
  }
  return out;
}

/** Cuts off the silence at the end and whatever comes after `maxSeconds`, and fades out the new end. */
export function trimSound(sound: SoundSamples, maxSeconds = Number.POSITIVE_INFINITY): SoundSamples {
  const peak = peakOf(sound);
  let end = sound.length;
  while (end > 0 && Math.abs(sound[end - 1]) < peak * 0.0015) end--;
  end = Math.min(end, Math.round(maxSeconds * SAMPLE_RATE));
  const cut = sound.slice(0, end);
  const fade = Math.min(cut.length, Math.round(Math.min(0.25, end / SAMPLE_RATE / 4) * SAMPLE_RATE));
  for (let i = 0; i < fade; i++) cut[cut.length - 1 - i] *= i / fade;
  return cut;
}

export const peakOf = (sound: SoundSamples) => sound.reduce((peak, sample) => Math.max(peak, Math.abs(sample)), 0);

/**
 * Returns the loudness, in dB, of the loudest tenth of a second as heard from a phone. It is weighted as in broadcast
 * meters, without the deep tones that a small speaker can't play.
 */
export function loudness(full: SoundSamples): number {
  const sound = filterSound(full, 'high', 260);
  const shelf = biquad(
    sound,
    [1.53512485958697, -2.69169618940638, 1.19839281085285],
    [-1.69065929318241, 0.73248077421585],
  );
  const weighted = biquad(shelf, [1, -2, 1], [-1.99004745483398, 0.99007225036621]);
  const windowLength = Math.round(0.1 * SAMPLE_RATE);
  let sum = 0;
  let loudest = 1e-12;
  for (let i = 0; i < weighted.length; i++) {
    sum += weighted[i] ** 2 - (i >= windowLength ? weighted[i - windowLength] ** 2 : 0);
    loudest = Math.max(loudest, sum / windowLength);
  }
  return 10 * Math.log10(loudest) - 0.691;
}

function biquad(input: SoundSamples, [b0, b1, b2]: number[], [a1, a2]: number[]): SoundSamples {
  const out = new Float32Array(input.length);
  let [x1, x2, y1, y2] = [0, 0, 0, 0];
  for (let i = 0; i < input.length; i++) {
    const y = b0 * input[i] + b1 * x1 + b2 * x2 - a1 * y1 - a2 * y2;
    [x2, x1, y2, y1] = [x1, input[i], y1, y];
    out[i] = y;
  }
  return out;
}

/**
 * Brings a sound to the target loudness, or as close to it as its peaks allow. Peaks near the ceiling are rounded off
 * instead of clipped.
 */
export function normalizeLoudness(sound: SoundSamples, target: number, ceiling = 0.89): SoundSamples {
  const gain = 10 ** ((target - loudness(sound)) / 20);
  // Limit the gain of sounds with high peaks. A click can't be as loud as a chord without distortion.
  const maxGain = (ceiling * 1.6) / peakOf(sound);
  const usedGain = Math.min(gain, maxGain);
  return sound.map((sample) => softClip(sample * usedGain, ceiling));
}

function softClip(sample: number, ceiling: number): number {
  const knee = ceiling * 0.7;
  const size = Math.abs(sample);
  if (size <= knee) return sample;
  const headroom = ceiling - knee;
  return Math.sign(sample) * (knee + headroom * Math.tanh((size - knee) / headroom));
}
