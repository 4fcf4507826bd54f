/*
 * Composes the background music as left and right sample arrays from melodies, chords and patterns
 * written as text. It walks the sections in order, one chord per bar, and lays accompaniment,
 * optional pad, rhythm and melody onto two shared dry channels. Plucked and percussive sounds are
 * synthesised on first use and reused from a cache, while flute and pad sounds are computed for
 * each use. Only after the last section are reverb, a common level and the closing fade applied,
 * because they need the finished mix.
 */
import {
  addReverb,
  computeSound,
  createSilentSound,
  filterSound,
  mixSoundInto,
  noise,
  peakOf,
  random,
  SAMPLE_RATE,
  type SoundSamples,
} from './dsp';
import { drum, noteFrequency, pluckedStringSound, zitherSound } from './instruments';

/** Length of an eighth note in seconds, for a slow walking pace. */
const EIGHTH_SECONDS = 0.352;
/**
 * PICKING and DUYEK hold one entry per eighth, so their rows must change along with this number. A
 * bar lasts 8 × 0.352 = 2.816 seconds.
 */
const EIGHTHS_PER_BAR = 8;

/** Melodies. Each note is followed by its length in eighths, "-" is a rest, and "|" separates bars. */
const SONG = {
  // The theme descends in steps and returns to its root through a hicaz phrase (Bb, C#).
  theme: `-2 A4 1 D5 1 E5 1 F5 1 E5 1 D5 1 | D5 3 Bb4 1 G4 4 | -2 G4 1 C5 1 D5 1 E5 1 D5 1 C5 1 | C5 3 A4 1 F4 4 |
    -2 D5 1 F5 1 G5 1 F5 1 D5 1 Bb4 1 | Bb4 2 A4 1 G4 1 A4 2 Bb4 2 | C#5 2 Bb4 1 A4 1 G4 2 Bb4 1 C#5 1 | D5 6 -2`,
  answer: `-1 D5 1 F5 2 E5 1 D5 1 C5 1 A4 1 | Bb4 2 C5 1 D5 1 G4 4 | -1 C5 1 E5 2 D5 1 C5 1 Bb4 1 G4 1 | A4 2 Bb4 1 C5 1 F4 4 |
    D5 1 Eb5 1 F5 2 D5 1 C5 1 Bb4 2 | G4 1 A4 1 Bb4 2 D5 2 C5 1 Bb4 1 | A4 2 C#5 1 E5 1 G5 1 F5 1 E5 1 C#5 1 | D5 5 -3`,
  song: `F5 3 G5 1 F5 2 D5 2 | C5 3 D5 1 C5 2 A4 2 | E5 3 F5 1 G5 2 E5 2 | F5 2 E5 1 D5 1 D5 4 |
    Bb5 3 A5 1 G5 2 F5 2 | A5 3 G5 1 F5 2 D5 2 | E5 2 F5 1 E5 1 C#5 2 Bb4 2 | A4 6 -2`,
  dance: `A4 1 Bb4 1 C#5 1 D5 1 E5 2 D5 1 C#5 1 | D5 2 C5 1 Bb4 1 Bb4 2 D5 2 | C#5 1 D5 1 E5 1 F5 1 E5 2 C#5 2 | D5 2 Bb4 1 G4 1 Bb4 4 |
    E5 1 F5 1 G5 1 F5 1 E5 2 D5 1 C#5 1 | D5 1 F5 1 E5 1 D5 1 C5 2 Bb4 2 | Bb4 2 A4 1 G4 1 A4 1 Bb4 1 C#5 1 E5 1 | D5 6 -2`,
  rest: `-8 | -8 | -8 | -8`,
  farewell: `-4 F5 2 E5 2 | D5 4 Bb4 2 A4 2 | G4 2 Bb4 2 A4 2 C#5 2 | D5 8`,
};

/**
 * Each chord needs five strings, since PICKING uses indexes 0 to 4. The first one also gives the
 * bass note and is left out of the pad.
 */
const CHORDS: Record<string, readonly string[]> = {
  Dm: ['D3', 'A3', 'D4', 'F4', 'A4'],
  Gm: ['G2', 'D3', 'Bb3', 'D4', 'G4'],
  C: ['C3', 'G3', 'C4', 'E4', 'G4'],
  F: ['F2', 'C3', 'A3', 'C4', 'F4'],
  Bb: ['Bb2', 'F3', 'Bb3', 'D4', 'F4'],
  A: ['A2', 'E3', 'A3', 'C#4', 'E4'],
};

interface Section {
  melody: keyof typeof SONG;
  /**
   * Keys of CHORDS, one per bar, separated by single spaces. Their count sets the section's
   * length, so the melody must fill the same number of bars.
   */
  chords: string;
  voice: 'zither' | 'reed' | 'lute';
  /** 0 is none, 1 a shaker and the "dum" strokes, 2 the "tek" strokes too. */
  rhythm: 0 | 1 | 2;
  pad?: boolean;
}

const VERSE = 'Dm Gm C F Bb Gm A Dm';
const FORM: Section[] = [
  { melody: 'rest', chords: 'Dm Gm Dm A', voice: 'zither', rhythm: 0 },
  { melody: 'theme', chords: VERSE, voice: 'zither', rhythm: 1 },
  { melody: 'answer', chords: VERSE, voice: 'lute', rhythm: 2 },
  { melody: 'song', chords: 'Bb F C Dm Gm Dm A A', voice: 'reed', rhythm: 1, pad: true },
  { melody: 'dance', chords: 'A Bb A Gm A Bb Gm Dm', voice: 'zither', rhythm: 2 },
  { melody: 'theme', chords: VERSE, voice: 'reed', rhythm: 2, pad: true },
  { melody: 'farewell', chords: 'Bb Gm A Dm', voice: 'zither', rhythm: 0, pad: true },
];

/** Patterns for the accompaniment: the string of the chord that sounds on each eighth. */
const PICKING = [
  [0, 2, 3, 4, 1, 3, 4, 3],
  [0, 3, 4, 3, 1, 4, 3, 2],
  [0, 2, 4, 3, 2, 3, 4, 2],
];
/** Düyek, the rhythm of many urban songs: dum tek – tek dum – tek –. */
const DUYEK = ['dum', 'tek', '', 'tek', 'dum', '', 'tek', ''] as const;

export function composeMusic(): [left: SoundSamples, right: SoundSamples] {
  // The form has 48 bars, about 135.2 seconds. The extra 1.4 seconds leave room for the last notes
  // to ring.
  const bars = FORM.reduce((sum, { chords }) => sum + chords.split(' ').length, 0);
  const seconds = bars * EIGHTHS_PER_BAR * EIGHTH_SECONDS + 1.4;
  const dry = [createSilentSound(seconds), createSilentSound(seconds)];
  const versionsByKey = new Map<string, SoundSamples[]>();

  /** Mixes a sound into the music. `side` ranges from -1 (left) to 1 (right). */
  function addSound(sound: SoundSamples, at: number, gain: number, side: number) {
    // Equal-power panning: the squares of both gains add up to 1, so a sound keeps its strength
    // wherever it is placed. A side of 0.35 gives about 0.49 left and 0.87 right.
    const angle = ((side + 1) * Math.PI) / 4;
    mixSoundInto(dry[0], { sound, at, gain: gain * Math.cos(angle) });
    mixSoundInto(dry[1], { sound, at, gain: gain * Math.sin(angle) });
  }
  /** Returns one of three versions of a sound, because no two strokes by hand sound the same. */
  function versionOf(key: string, make: () => SoundSamples) {
    // `make` runs three times on the first use of a key and is ignored afterwards, so the key must
    // name everything that shapes the sound. The returned samples are shared between strokes and
    // must not be modified.
    const versions = versionsByKey.get(key) ?? Array.from({ length: 3 }, make);
    versionsByKey.set(key, versions);
    return versions[Math.floor(random(0, 3))];
  }
  // Up to 7 ms early or late. The 10 ms that callers add keeps an early stroke from falling before
  // its beat.
  const jitter = () => random(-0.007, 0.007);

  function accompany(chord: readonly string[], at: number, isLast: boolean) {
    // The final chord is strummed once from the lowest string up, with 0.44 seconds between
    // strings, instead of being picked for a whole bar.
    const pattern = isLast ? [0, 1, 2, 3, 4] : PICKING[Math.floor(random(0, PICKING.length))];
    pattern.forEach((stringIndex, step) => {
      const note = chord[stringIndex];
      const sound = versionOf(`low ${note}`, () =>
        pluckedStringSound(noteFrequency(note), { seconds: 2.2, bright: 0.22, place: 0.3 }),
      );
      addSound(
        sound,
        at + step * EIGHTH_SECONDS * (isLast ? 1.25 : 1) + jitter() + 0.01,
        (step === 0 ? 0.3 : 0.2) * random(0.75, 1.05),
        0.35,
      );
    });
    // The bass sounds on the first and fifth eighth, where the "dum" strokes also fall. The final
    // bar has one stronger note that is left to ring.
    for (const [step, gain] of isLast
      ? [[0, 0.8]]
      : [
          [0, 0.6],
          [4, 0.4],
        ]) {
      const sound = versionOf(`bass ${chord[0]}`, () => bass(chord[0]));
      addSound(sound, at + step * EIGHTH_SECONDS + jitter() + 0.01, gain, 0);
    }
  }

  function playRhythm(at: number, hasAllStrokes: boolean, hasFill: boolean) {
    DUYEK.forEach((stroke, step) => {
      if (stroke === 'dum')
        addSound(versionOf('dum', drum.dum), at + step * EIGHTH_SECONDS + jitter() + 0.01, 0.3, -0.1);
      if (stroke === 'tek' && hasAllStrokes)
        addSound(
          versionOf('tek', drum.tek),
          at + step * EIGHTH_SECONDS + jitter() + 0.01,
          0.34 * random(0.7, 1.1),
          -0.25,
        );
      // The shaker takes the off-beats, steps 1, 3, 5 and 7, whatever the drum does there.
      if (step % 2 === 1)
        addSound(
          versionOf('shake', shake),
          at + step * EIGHTH_SECONDS + jitter() + 0.01,
          0.055 * random(0.6, 1.1),
          0.5,
        );
    });
    // Two quick strokes, 176 ms apart, fill the last eighth, which DUYEK leaves empty, and lead
    // into the next bar.
    if (hasFill && hasAllStrokes) {
      for (const step of [7, 7.5])
        addSound(versionOf('tek', drum.tek), at + step * EIGHTH_SECONDS + jitter(), 0.22, -0.25);
    }
  }

  function playMelody(melody: string, from: number, voice: Section['voice']) {
    let step = 0;
    // Bar lines are skipped and nothing checks that bars are full, so a wrong length shifts all
    // later notes of the section. In "D5 3 Bb4 1 G4 4" the notes start at steps 0, 3 and 4.
    // Lengths are a single digit, and the quarter-tone sign "d" is not matched here.
    for (const [, note, length] of melody.matchAll(/(-|[A-G][#b]?\d )\s*(\d)/g)) {
      const eighths = Number(length);
      const at = from + step * EIGHTH_SECONDS + 0.01;
      step += eighths;
      if (note !== '-') VOICES[voice](note.trim(), eighths * EIGHTH_SECONDS, at);
    }
  }

  // `playMelody` picks a voice from this table by name, so it must be initialised before the loop
  // over FORM runs.
  const VOICES = {
    zither(note: string, heldSeconds: number, at: number) {
      // The string rings for its own 1.9 seconds; the held length only decides whether the note is
      // sustained below. Each call may pick another version, so the repeat can differ from the
      // first stroke.
      const sound = () => versionOf(`zither ${note}`, () => zitherSound(note, { seconds: 1.9, bright: 0.6 }));
      addSound(sound(), at + jitter(), 0.85 * random(0.85, 1.05), -0.3);
      // The instrument can't hold long notes, so an octave and a soft repeat sustain them.
      if (heldSeconds > EIGHTH_SECONDS * 2.5) {
        addSound(
          versionOf(`octave ${note}`, () => zitherSound(noteFrequency(note) / 2, { seconds: 2 })),
          at + EIGHTH_SECONDS + jitter(),
          0.17,
          -0.3,
        );
        addSound(sound(), at + EIGHTH_SECONDS * 2 + jitter(), 0.34, -0.3);
      }
    },
    lute(note: string, heldSeconds: number, at: number) {
      const sound = versionOf(`lute ${note}`, () =>
        pluckedStringSound(noteFrequency(note) / 2, { seconds: 1.7, bright: 0.5, place: 0.22 }),
      );
      addSound(sound, at + jitter(), 0.55 * random(0.85, 1.05), -0.15);
      // Notes of three eighths or more get a soft second stroke after 0.53 seconds, using the same
      // version as the first.
      if (heldSeconds > EIGHTH_SECONDS * 2.5) addSound(sound, at + EIGHTH_SECONDS * 1.5, 0.2, -0.15);
    },
    reed(note: string, heldSeconds: number, at: number) {
      // Not cached, because the sound depends on the held length as well as the note.
      addSound(reed(noteFrequency(note), heldSeconds + 0.08), at, 0.11, -0.1);
    },
  };

  // This short lead-in keeps even the earliest jittered stroke after time zero.
  let start = 0.05;
  for (const { melody, chords, voice, rhythm, pad } of FORM) {
    const names = chords.split(' ');
    names.forEach((name, bar) => {
      const at = start + bar * EIGHTHS_PER_BAR * EIGHTH_SECONDS;
      // The ending is recognised by the melody's name, not by its place in FORM, so a farewell
      // used elsewhere would also end on a strummed chord.
      const isLast = melody === 'farewell' && bar === names.length - 1;
      accompany(CHORDS[name], at, isLast);
      // The pad lasts 15% longer than its bar, so its fade-out overlaps the next chord's slow
      // rise. The gain is tiny because eight voices with overtones can add up to 12.8.
      if (pad) addSound(strokeChord(CHORDS[name].slice(1), EIGHTHS_PER_BAR * EIGHTH_SECONDS * 1.15), at, 0.016, -0.2);
      if (rhythm > 0) playRhythm(at, rhythm === 2, bar % 4 === 3);
    });
    playMelody(SONG[melody], start, voice);
    start += names.length * EIGHTHS_PER_BAR * EIGHTH_SECONDS;
  }

  const wet = [addReverb(dry[0], 0.3, 1.35, 0), addReverb(dry[1], 0.3, 1.47, 0)] as [SoundSamples, SoundSamples];
  // Both channels are scaled by the same peak; scaling each by its own would shift the stereo
  // balance.
  const loudest = Math.max(peakOf(wet[0]), peakOf(wet[1]));
  for (const channel of wet) {
    for (let i = 0; i < channel.length; i++) channel[i] *= 0.95 / loudest;
    // Fade out the last chord, so that no seam can be heard when the music starts again.
    const fade = Math.round(1.8 * SAMPLE_RATE);
    // Runs backwards from the end: the very last sample becomes 0, and halfway through the fade
    // the gain is about 0.35.
    for (let i = 0; i < fade; i++) channel[channel.length - 1 - i] *= (i / fade) ** 1.5;
  }
  return wet;
}

/**
 * Notes above 110 Hz drop an octave, so D3 (147 Hz) sounds at 73 Hz, while A2, at exactly 110 Hz,
 * stays.
 */
const bass = (note: string) =>
  filterSound(
    pluckedStringSound(noteFrequency(note) / (noteFrequency(note) > 110 ? 2 : 1), {
      seconds: 1.6,
      bright: 0.2,
      place: 0.3,
    }),
    'low',
    1100,
  );

/**
 * The squared sine starts and ends at zero, which gives a soft swish without a click.
 */
const shake = () =>
  filterSound(
    noise(0.09, (t) => Math.sin((Math.PI * t) / 0.09) ** 2),
    'high',
    5200,
  );

/** A soft reed flute: first breath, then the tone, then a slow vibrato. */
function reed(frequency: number, seconds: number): SoundSamples {
  // The phase is summed sample by sample because the pitch keeps changing; computing it from `t`
  // would make the wave jump. The callback must therefore run once per sample, in order.
  let phase = 0;
  const tone = computeSound(seconds + 0.12, (t) => {
    // The fade starts 0.02 seconds before `seconds` and ends 0.12 after it, so successive notes
    // overlap and sound tied.
    const swell = Math.min(1, t / 0.09) * Math.min(1, Math.max(0, (seconds + 0.12 - t) / 0.14));
    const tremble = 0.005 * Math.sin(2 * Math.PI * 4.7 * t) * Math.min(1, Math.max(0, t - 0.25) / 0.4);
    // The tone starts 1.8% flat and slides up within about a tenth of a second. Vibrato sets in
    // after 0.25 seconds and is full at 0.65.
    phase += (2 * Math.PI * frequency * (1 + tremble - 0.018 * Math.exp(-t * 28))) / SAMPLE_RATE;
    return (
      swell *
      (Math.sin(phase) + 0.32 * Math.sin(2 * phase + 0.4) + 0.14 * Math.sin(3 * phase) + 0.05 * Math.sin(4 * phase))
    );
  });
  const breath = filterSound(
    noise(seconds + 0.12, (t) => 0.35 * Math.exp(-t * 9) + 0.06 * Math.sin((Math.PI * t) / (seconds + 0.12))),
    'band',
    frequency * 2,
    2,
  );
  for (let i = 0; i < tone.length; i++) tone[i] += breath[i] ?? 0;
  return tone;
}

/** Bowed strings, far away. */
function strokeChord(notes: readonly string[], seconds: number): SoundSamples {
  // Each note becomes two voices, 4 cents below and 3 above. At A4 they beat about 1.8 times a
  // second, like several players together.
  const turns = notes.flatMap((note) =>
    [-4, 3].map((cents) => 2 * Math.PI * noteFrequency(note) * 2 ** (cents / 1200)),
  );
  const raw = computeSound(seconds, (t) => {
    const swell = Math.min(1, t / 0.9) * Math.min(1, (seconds - t) / 0.7);
    return (
      swell *
      turns.reduce(
        (sum, turn) => sum + Math.sin(turn * t) + 0.4 * Math.sin(2 * turn * t) + 0.2 * Math.sin(3 * turn * t),
        0,
      )
    );
  });
  return filterSound(raw, 'low', 1100);
}
