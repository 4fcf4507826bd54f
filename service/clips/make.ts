/**
 * Draws the short videos in the profiles of some residents, and encodes them with ffmpeg.
 *   npx tsx service/clips/make.ts cay bogaz
 */
import { spawnSync } from 'node:child_process';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { blurFilter, linearGradient, radialGradient, svg } from '../../scripts/art/paint';
import { drawTilePicture } from '../../scripts/art/slidePieces';
import { launchBrowser } from '../../scripts/browser';

/**
 * The scenes place their shapes with literal numbers for a picture of 360 by 640, so changing the
 * size here doesn't rescale them. Both values must stay even, because `pack` encodes as yuv420p,
 * which halves the colour resolution.
 */
const WIDTH = 360;
const HEIGHT = 640;
/**
 * With 5 seconds this makes 100 pictures per video, so `t` advances by 0.01 from one to the next.
 */
const RATE = 20;
const SECONDS = 5;
const MUSIC = join(__dirname, '../../src/assets/sounds/music.ogg');

/**
 * Returns the picture at a moment from 0, the start of the video, to 1, its end. The last picture leads back to the
 * first, so that the video can repeat.
 */
type Scene = (t: number) => string;

const TURN = 2 * Math.PI;
/**
 * Swings between -1 and 1. `from` shifts the start by a fraction of a turn: `wave(0, 1, 0.25)` is
 * 1. `times` must be a whole number, or the value at 1 wouldn't match the one at 0 and the video
 * would jump when it repeats.
 */
const wave = (t: number, times = 1, from = 0) => Math.sin(TURN * (t * times + from));
/** Returns the progress, from 0 to 1, as `t` goes from `start` to `end`. */
const during = (t: number, start: number, end: number) => Math.min(1, Math.max(0, (t - start) / (end - start)));
/**
 * Eases a fraction in and out: 0, 0.5 and 1 stay as they are, but 0.25 becomes about 0.16, so a
 * movement starts and stops gently.
 */
const soft = (fraction: number) => fraction * fraction * (3 - 2 * fraction);
const list = <Item>(count: number, make: (index: number) => Item) => Array.from({ length: count }, (_, i) => make(i));

/** A glass of tea on an evening table. */
const tea: Scene = (t) => {
  // Positions are scattered by arithmetic on the index rather than at random. Each picture is
  // computed separately, so random positions would make the lights flicker.
  const lights = list(9, (i) => {
    const x = 30 + ((i * 97) % 320) + 10 * wave(t, 1, i / 9);
    const y = 60 + ((i * 61) % 250) + 8 * wave(t, 1, i / 5);
    return `<circle cx="${x}" cy="${y}" r="${16 + (i % 4) * 9}" fill="${i % 2 ? '#FFC46B' : '#FF8F6B'}" opacity="${0.16 + 0.07 * wave(t, 1, i / 3)}"/>`;
  }).join('');
  // The sway is multiplied by `step / 8`, which keeps the foot of each plume fixed at y 268 and
  // moves its top the most. The negative time makes the waves travel upwards.
  const steam = list(3, (i) => {
    const x = 156 + i * 24;
    const points = list(9, (step) => `${x + 13 * wave(-t, 1, step / 7 + i / 3) * (step / 8)} ${268 - step * 19}`);
    return `<polyline points="${points.join(' ')}" fill="none" stroke="#FFFFFF" stroke-width="${11 - i}" stroke-linecap="round" stroke-linejoin="round" opacity="${0.2 + 0.08 * wave(t, 1, i / 3)}" filter="url(#mist)"/>`;
  }).join('');
  // The sugar falls from 1.5 s to 2.1 s. Squaring `fall` makes it accelerate from y 120 to 310,
  // just below the surface of the tea at 304. The ripple starts at the very moment the fall ends.
  const fall = during(t, 0.3, 0.42);
  const ring = during(t, 0.42, 0.62);
  const sugar =
    fall > 0 && fall < 1
      ? `<rect x="170" y="${120 + 190 * fall * fall}" width="20" height="17" rx="3" fill="#FFF8EC" transform="rotate(${70 * fall} 180 ${130 + 190 * fall * fall})"/>`
      : '';
  const ripple =
    ring > 0 && ring < 1
      ? `<ellipse cx="180" cy="304" rx="${10 + 38 * ring}" ry="${3 + 6 * ring}" fill="none" stroke="#FFD9A0" stroke-width="2.5" opacity="${1 - ring}"/>`
      : '';
  // Later shapes cover earlier ones, so the sugar and the ripple come after the tea but before the
  // glass, and the steam is last. The ids in `defs` must match the `url(#...)` references.
  return `<defs>
    ${linearGradient('room', [
      [0, '#2B1B3D'],
      [0.6, '#5B2E3F'],
      [1, '#331D2C'],
    ])}
    ${linearGradient('tea', [
      [0, '#D9541E'],
      [0.55, '#A72A10'],
      [1, '#6E1509'],
    ])}
    ${linearGradient(
      'glass',
      [
        [0, '#FFFFFF', 0.55],
        [0.3, '#FFFFFF', 0.08],
        [0.8, '#FFFFFF', 0.05],
        [1, '#FFFFFF', 0.4],
      ],
      [0, 0, 1, 0],
    )}
    ${radialGradient('plate', [
      [0, '#FFFFFF'],
      [0.7, '#F3E4DA'],
      [1, '#D9B9A8'],
    ])}
    ${blurFilter('mist', 5)}</defs>
    <rect width="360" height="640" fill="url(#room)"/>${lights}
    <rect y="452" width="360" height="188" fill="#4A2A20"/><rect y="452" width="360" height="5" fill="#7B4A35"/>
    <ellipse cx="180" cy="512" rx="126" ry="29" fill="#000000" opacity="0.3"/>
    <ellipse cx="180" cy="500" rx="118" ry="27" fill="url(#plate)"/><ellipse cx="180" cy="496" rx="72" ry="15" fill="#C9382C" opacity="0.8"/><ellipse cx="180" cy="496" rx="63" ry="12" fill="#FBF1EA"/>
    <path d="M125 304 C132 352 146 362 146 392 C146 428 128 440 132 474 C134 496 226 496 228 474 C232 440 214 428 214 392 C214 362 228 352 235 304 Z" fill="url(#tea)"/>
    <ellipse cx="180" cy="304" rx="55" ry="11" fill="#E96B2B"/>${ripple}${sugar}
    <path d="M119 262 C124 340 146 358 146 392 C146 428 126 440 130 476 C132 502 228 502 230 476 C234 440 214 428 214 392 C214 358 236 340 241 262 Z" fill="url(#glass)"/>
    <ellipse cx="180" cy="262" rx="61" ry="12" fill="none" stroke="#FFFFFF" stroke-width="2.5" opacity="0.7"/>
    ${steam}`;
};

/** Four tiles drop into a row one after the other, followed by a burst of coloured dots. */
const tiles: Scene = (t) => {
  // At the end the row slides down from y 260 to 720, below the picture. As no tile is drawn at 0
  // either, the repeat doesn't show.
  const gone = soft(during(t, 0.88, 1));
  const row = [10, 11, 12, 13].map((number, i) => {
    const came = during(t, 0.06 + i * 0.1, 0.2 + i * 0.1);
    // Slows the tile down as it lands, without overshooting. Halfway through its time, it has
    // covered 0.75 of the way: -150 + 410 * 0.75 = 157.5.
    const bounce = came < 1 ? 1 - (1 - came) ** 2 : 1;
    // Each tile hops once by 16, shortly after its left neighbour. The last hop ends at 0.845,
    // before the row starts to leave at 0.88.
    const hop = 16 * Math.max(0, Math.sin(Math.PI * during(t, 0.62 + i * 0.035, 0.74 + i * 0.035)));
    const y = -150 + 410 * bounce - hop + 460 * gone;
    return came > 0 ? drawTilePicture([22 + i * 81, y, 73, 102], (1 - bounce) * (i % 2 ? 50 : -50), 'red', number) : '';
  });
  // The burst begins after the last tile has landed at 0.5. The dots are transparent at both ends
  // of this span, so they neither pop up nor vanish abruptly.
  const shine = during(t, 0.58, 0.8);
  const stars = list(12, (i) => {
    const far = 70 + 190 * soft(shine);
    const angle = (TURN * i) / 12;
    return `<circle cx="${180 + far * Math.cos(angle)}" cy="${310 + far * Math.sin(angle)}" r="${5 + (i % 3) * 2}" fill="${['#F5C542', '#FF8A7A', '#FFFFFF'][i % 3]}" opacity="${shine > 0 ? 1 - shine : 0}"/>`;
  }).join('');
  return `<defs>${radialGradient(
    'felt',
    [
      [0, '#2F6E8F'],
      [1, '#12304A'],
    ],
    [0.5, 0.45, 0.75],
  )}${linearGradient('wood', [
    [0, '#C98B4E'],
    [1, '#7A4A22'],
  ])}</defs>
    <rect width="360" height="640" fill="url(#felt)"/>
    <rect x="8" y="352" width="344" height="42" rx="12" fill="url(#wood)"/>${stars}${row.join('')}
    <rect x="8" y="366" width="344" height="34" rx="10" fill="url(#wood)"/><rect x="14" y="369" width="332" height="3" rx="1.5" fill="#FFFFFF" opacity="0.3"/>`;
};

/** The evening ferry. */
const ferry: Scene = (t) => {
  const glints = list(26, (i) => {
    const y = 392 + i * 9;
    // Stays positive, because the smallest base width of 14 exceeds the swing of 12.
    const width = 14 + ((i * 37) % 40) + 12 * wave(t, 2, i / 7);
    return `<rect x="${180 - width / 2 + 22 * wave(t, 1, i / 4)}" y="${y}" width="${width}" height="3" rx="1.5" fill="#FFE3A6" opacity="${0.75 - i * 0.022}"/>`;
  }).join('');
  const gulls = list(4, (i) => {
    // Runs from -50 to 410, so a gull wraps around while it's outside the picture.
    const x = ((t + i * 0.27) % 1) * 460 - 50;
    const y = 120 + i * 34 + 12 * wave(t, 1, i / 4);
    const wing = 8 * wave(t, 6 + i, i / 3);
    return `<path d="M${x - 15} ${y - wing} Q${x - 6} ${y - 7} ${x} ${y} Q${x + 6} ${y - 7} ${x + 15} ${y - wing}" fill="none" stroke="#3B2140" stroke-width="3" stroke-linecap="round"/>`;
  }).join('');
  const smoke = list(5, (i) => {
    // Each puff lives three times per video. It has faded out completely by the time it starts
    // again at the funnel.
    const age = (t * 3 + i / 5) % 1;
    return `<circle cx="${62 - 60 * age}" cy="${-40 - 26 * age}" r="${4 + 11 * age}" fill="#4A2E4E" opacity="${0.4 * (1 - age)}"/>`;
  }).join('');
  const windows = list(
    9,
    (i) => `<rect x="${-62 + i * 14}" y="-13" width="8" height="7" rx="1.5" fill="#FFD98A"/>`,
  ).join('');
  // The ferry's parts have coordinates relative to its own origin, and the group moves them
  // together. That origin goes from x -110 to 470, which puts the ferry outside the picture at
  // both ends.
  return `<defs>
    ${linearGradient('sky', [
      [0, '#4B2A6B'],
      [0.45, '#D9566B'],
      [0.8, '#FFB25E'],
      [1, '#FFE09A'],
    ])}
    ${linearGradient('sea', [
      [0, '#E58A63'],
      [0.35, '#8B4A74'],
      [1, '#2C1E4A'],
    ])}</defs>
    <rect width="360" height="390" fill="url(#sky)"/><circle cx="180" cy="352" r="52" fill="#FFF0BF"/>
    <path d="M0 390 V352 Q50 326 104 350 L112 350 V318 L116 300 L120 318 V350 H150 L190 372 Q260 342 300 350 L360 334 V390 Z" fill="#6B3560"/>
    <rect y="388" width="360" height="252" fill="url(#sea)"/>${glints}${gulls}
    <g transform="translate(${-110 + 580 * t} ${452 + 3 * wave(t, 3)}) rotate(${1.2 * wave(t, 3, 0.2)})">
      ${smoke}<path d="M-92 0 H96 L80 24 H-78 Z" fill="#F7EFE6"/><path d="M-84 12 H88 L80 24 H-78 Z" fill="#B5302A"/>
      <rect x="-70" y="-19" width="138" height="19" rx="3" fill="#FFFFFF"/>${windows}<rect x="-50" y="-32" width="92" height="13" rx="3" fill="#F2E6DA"/>
      <rect x="54" y="-42" width="15" height="24" rx="2" fill="#E5A52E"/>
      <ellipse cx="0" cy="28" rx="100" ry="5" fill="#FFFFFF" opacity="0.35"/></g>`;
};

/** By file name: the scene, and the second at which its part of the music starts. */
const CLIPS: Record<string, [scene: Scene, music: number]> = { cay: [tea, 0], taslar: [tiles, 12], bogaz: [ferry, 24] };

async function draw(page: Page, scene: Scene): Promise<Buffer> {
  const frames: Buffer[] = [];
  // Stops at 0.99 rather than 1, because a picture at 1 would repeat the first one and make the
  // loop stutter.
  for (let frame = 0; frame < RATE * SECONDS; frame++) {
    const source = svg(WIDTH, HEIGHT, scene(frame / (RATE * SECONDS)));
    // This function runs in the browser and can't see the variables of this module, so it gets
    // them as an argument. It returns base64 text because the result has to be serialized on its
    // way back.
    const data = await page.evaluate(
      async ([text, width, height]) => {
        const image = new Image(width, height);
        image.src = URL.createObjectURL(new Blob([text], { type: 'image/svg+xml' }));
        // Without waiting for this, the canvas could be drawn before the picture is ready.
        await image.decode();
        const canvas = document.createElement('canvas');
        Object.assign(canvas, { width, height });
        canvas.getContext('2d')!.drawImage(image, 0, 0, width, height);
        URL.revokeObjectURL(image.src);
        // Drops the prefix of the data URL, which ends at the comma.
        return canvas.toDataURL('image/png').split(',')[1];
      },
      [source.replace('<svg ', `<svg width="${WIDTH}" height="${HEIGHT}" `), WIDTH, HEIGHT] as const,
    );
    frames.push(Buffer.from(data, 'base64'));
  }
  // The PNG files follow each other without separators. `image2pipe` in `pack` finds where each
  // one starts.
  return Buffer.concat(frames);
}

function pack(name: string, frames: Buffer, music: number) {
  const end = String(SECONDS);
  const pictures = ['-f', 'image2pipe', '-framerate', String(RATE), '-i', 'pipe:0'];
  // Options before `-i` apply to that input only, so this cuts the music to the length of the
  // video. The fade times count from the start of the cut: the fade-out begins at 4.5 s.
  const sound = [
    '-ss',
    String(music),
    '-t',
    end,
    '-i',
    MUSIC,
    '-af',
    `afade=d=0.3,afade=t=out:st=${SECONDS - 0.5}:d=0.5`,
  ];
  // For VP9, a bit rate of 0 together with `-crf` means constant quality.
  const video = ['-c:v', 'libvpx-vp9', '-pix_fmt', 'yuv420p', '-b:v', '0', '-crf', '40', '-row-mt', '1'];
  // Leaves out metadata and details that depend on the ffmpeg build, so that they don't change the
  // file.
  const plain = ['-c:a', 'libopus', '-b:a', '32k', '-ac', '1', '-map_metadata', '-1', '-fflags', '+bitexact'];
  const file = join(__dirname, `${name}.webm`);
  const done = spawnSync('ffmpeg', ['-v', 'error', '-y', ...pictures, ...sound, ...video, ...plain, '-t', end, file], {
    input: frames,
    encoding: 'utf8',
  });
  // If ffmpeg can't be started at all, `status` is null and there's no error output, hence the
  // question.
  if (done.status !== 0) throw new Error(`ffmpeg could not pack ${name}: ${done.stderr || 'is it installed?'}`);
}

/**
 * Without names, draws every clip. Names that aren't in `CLIPS` are ignored.
 */
async function main(wanted: string[]) {
  const browser = await launchBrowser();
  const page = await browser.newPage();
  for (const [name, [scene, music]] of Object.entries(CLIPS)) {
    if (wanted.length > 0 && !wanted.includes(name)) continue;
    pack(name, await draw(page, scene), music);
    console.log(name);
  }
  await browser.close();
}

void main(process.argv.slice(2));
