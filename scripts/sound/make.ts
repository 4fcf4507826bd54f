import { spawnSync } from 'node:child_process';
import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { level, loudness, peakOf, RATE, type Sound, trim } from './dsp';
import { EFFECTS } from './effects';
import { composeMusic } from './music';

const FOLDER = join(__dirname, '../../src/assets/sounds');

/** Loudness of all effects in dB. The app sets the volume for each use. */
const TARGET = -15;
/** The app plays the phrases of the welcome slides at a twentieth of the volume. */
const LOUDER: Record<string, number> = { ob1: -12, ob2: -12, ob3: -12, ob4: -12 };

/** The app plays the music very softly, so this lowers its plucked peaks and raises the rest. */
const GLUE =
  'acompressor=threshold=0.12:ratio=3:attack=6:release=180:knee=4:makeup=2.4,alimiter=limit=0.66:level=false';

/** Saves a sound as Opus. Unlike MP3 and M4A, it starts without a pause, and a click takes only one kilobyte. */
function pack(file: string, channels: Sound[], bitrate: string, more: string[] = []) {
  const samples = new Float32Array(channels[0].length * channels.length);
  for (let i = 0; i < samples.length; i++) samples[i] = channels[i % channels.length][Math.floor(i / channels.length)];
  const input = ['-f', 'f32le', '-ar', String(RATE), '-ac', String(channels.length), '-i', 'pipe:0'];
  const plain = ['-map_metadata', '-1', '-fflags', '+bitexact', '-flags:a', '+bitexact'];
  const done = spawnSync(
    'ffmpeg',
    ['-v', 'error', '-y', ...input, ...plain, ...more, '-c:a', 'libopus', '-b:a', bitrate, join(FOLDER, file)],
    { input: Buffer.from(samples.buffer), encoding: 'utf8' },
  );
  if (done.status !== 0) throw new Error(`ffmpeg could not pack ${file}: ${done.stderr || 'is it installed?'}`);
}

function writeIndex() {
  const names = Object.keys(EFFECTS).sort();
  writeFileSync(
    join(FOLDER, 'index.ts'),
    `// Written by scripts/sound/make.ts: the bundler finds a file only by its literal name.

const files = {
${names.map((name) => `  ${name}: require('./${name}.ogg'),\n`).join('')}};

/** The app's sounds by name; of noises that are heard often there are several, numbered from 0. */
export const soundFiles: Record<string, number> = files;
export type SoundFile = keyof typeof files;

export const musicFile: number = require('./music.ogg');
`,
  );
}

/**
 * Generates the sounds in src/assets/sounds again: all of them, or only the named ones.
 *   npx tsx scripts/sound/make.ts tap coin music
 */
function main(wanted: string[]) {
  mkdirSync(FOLDER, { recursive: true });
  for (const [name, make] of Object.entries(EFFECTS)) {
    if (wanted.length > 0 && !wanted.includes(name)) continue;
    const sound = level(trim(make()), LOUDER[name] ?? TARGET);
    pack(`${name}.ogg`, [sound], '56k');
    console.log(
      `${name.padEnd(15)} ${(sound.length / RATE).toFixed(2)} s  ${loudness(sound).toFixed(1)} dB  peak ${peakOf(sound).toFixed(2)}`,
    );
  }
  if (wanted.length === 0 || wanted.includes('music')) pack('music.ogg', composeMusic(), '32k', ['-af', GLUE]);
  writeIndex();
}

main(process.argv.slice(2));
