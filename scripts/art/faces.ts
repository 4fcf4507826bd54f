/*
 * Draws the avatar pictures as layered SVG portraits. Each face is a record of colours and of keys
 * into the tables of hairstyles, clothes, mouths and hats. Some records are written by hand, and a
 * loop adds invented ones to the same table while the module loads. The drawing code then turns
 * every record into a bust, deriving shadows, lips and brows from the few colours given. Layers
 * are painted from back to front, so the order of the markup decides what covers what.
 */
import { darker, lighter, mix } from './colours';
import { type GeneratedPicture, linearGradient, radialGradient, svg } from './paint';

// Every face is drawn in a square from -100 to 100. Round frames in the app cut off its corners.

type Style = keyof typeof HAIR;

/**
 * A face needs only its colours and a hairstyle. Whatever is left out falls back to a plain form:
 * a round neck, a smile, and no beard, glasses, earrings or hat.
 */
interface Face {
  skin: string;
  /**
   * Also colours the beard, and the brows unless the hair is covered by a scarf.
   */
  hair: string;
  style: Style;
  background: string;
  clothes: string;
  cut?: keyof typeof CLOTHES;
  mouth?: keyof typeof MOUTHS;
  /**
   * Changes lips, cheeks, brows and lashes only. The hairstyle and clothes are chosen separately.
   */
  woman?: boolean;
  beard?: 'full' | 'stubble' | 'moustache';
  glasses?: 'round' | 'square' | 'dark';
  /**
   * The colour of the earrings, not their kind.
   */
  earrings?: string;
  /**
   * A hat also makes the whole figure smaller and lower, to leave room above the head.
   */
  hat?: 'beanie' | 'party' | 'cap';
  /** Whether the face has wrinkles. */
  lines?: boolean;
}

/**
 * The skin tones that handmade and invented faces share. Neck, ears, nose and lips are mixed from
 * them, so changing one tone recolours all of these.
 */
const FAIR = '#FAD7BC';
const WARM = '#F3C39C';
const TAN = '#DFA878';
const DEEP = '#B97F55';

/** The outline of the head. Most hairstyles cover its upper edge. */
const HEAD = 'M-45 -10 C-47 -76 47 -76 45 -10 C45 22 28 50 0 50 C-28 50 -45 22 -45 -10 Z';

/**
 * Writes each circle as two half arcs, since a path has no circle command: [0, -76, 19] starts at
 * -19, goes 38 to the right and 38 back. The result can be joined to another outline and share its
 * gradient. All arcs turn the same way, so overlapping curls stay filled under the nonzero rule.
 */
const curls = (places: readonly (readonly [x: number, y: number, r: number])[]) =>
  places.map(([x, y, r]) => `M${x - r} ${y} a${r} ${r} 0 1 1 ${2 * r} 0 a${r} ${r} 0 1 1 ${-2 * r} 0`).join(' ');

/** `back` is drawn behind the head, and `front` over it. `shine` is the highlight. */
const HAIR = {
  short: {
    front:
      'M-47 0 C-58 -50 -42 -82 4 -81 C46 -80 58 -48 47 0 C46 -16 43 -28 36 -36 C14 -31 -14 -33 -33 -41 C-42 -30 -45 -16 -47 0 Z',
    shine: 'M-30 -64 C-14 -75 12 -75 28 -64',
  },
  quiff: {
    front:
      'M-47 0 C-55 -30 -53 -58 -36 -70 C-20 -92 44 -94 52 -62 C58 -40 51 -16 47 0 C46 -18 44 -30 38 -40 C16 -36 -12 -38 -27 -47 C-38 -36 -44 -20 -47 0 Z',
    shine: 'M-18 -72 C-2 -82 26 -82 38 -70',
  },
  curly: {
    front: `M-47 -4 C-54 -40 -40 -66 0 -66 C40 -66 54 -40 47 -4 C45 -20 41 -32 34 -38 C12 -32 -12 -32 -34 -38 C-41 -32 -45 -20 -47 -4 Z ${curls(
      [
        [-42, -40, 14],
        [-32, -59, 16],
        [-12, -70, 17],
        [12, -70, 17],
        [32, -59, 16],
        [42, -40, 14],
        [-18, -46, 13],
        [4, -49, 14],
        [22, -44, 12],
      ],
    )}`,
    shine: 'M-20 -74 C-10 -80 2 -80 10 -76',
  },
  thin: {
    front: 'M-45 8 C-53 -12 -52 -36 -41 -48 C-37 -34 -39 -14 -41 0 Z M45 8 C53 -12 52 -36 41 -48 C37 -34 39 -14 41 0 Z',
    shine: '',
  },
  none: { front: '', shine: '' },
  grey: {
    front:
      'M-47 2 C-57 -40 -46 -76 -6 -79 C40 -82 57 -46 47 2 C46 -16 44 -32 34 -44 C16 -56 -8 -58 -20 -54 C-36 -46 -44 -24 -47 2 Z',
    shine: 'M-26 -66 C-10 -74 14 -73 28 -62',
  },
  long: {
    back: 'M-54 -24 C-58 -76 -30 -92 0 -92 C32 -92 58 -76 54 -24 C55 12 68 42 66 78 C44 92 -44 92 -66 78 C-68 42 -55 12 -54 -24 Z',
    front:
      'M-49 10 C-62 -56 -36 -90 0 -90 C38 -90 62 -56 49 10 C47 -14 44 -34 14 -62 C-2 -44 -34 -34 -42 -22 C-47 -12 -47 -2 -49 10 Z',
    shine: 'M-32 -62 C-20 -78 4 -82 20 -76',
  },
  parted: {
    back: 'M-56 -20 C-62 -74 -32 -92 0 -92 C32 -92 62 -74 56 -20 C54 10 74 30 64 74 C40 90 -40 90 -64 74 C-74 30 -54 10 -56 -20 Z',
    front: 'M0 -88 C40 -90 62 -54 50 14 C48 -16 38 -42 0 -66 C-38 -42 -48 -16 -50 14 C-62 -54 -40 -90 0 -88 Z',
    shine: 'M12 -78 C28 -74 40 -60 44 -44',
  },
  bob: {
    back: 'M-54 -26 C-60 -76 -30 -92 0 -92 C30 -92 60 -76 54 -26 C56 2 66 22 58 42 C34 54 -34 54 -58 42 C-66 22 -56 2 -54 -26 Z',
    front:
      'M-51 16 C-62 -56 -34 -89 0 -89 C34 -89 62 -56 51 16 C48 -4 47 -18 45 -28 C24 -20 -24 -20 -45 -28 C-47 -18 -48 -4 -51 16 Z',
    shine: 'M-34 -52 C-22 -66 16 -68 32 -56',
  },
  bun: {
    back: `${curls([[0, -76, 19]])}`,
    front: 'M-48 4 C-58 -46 -38 -82 0 -82 C38 -82 58 -46 48 4 C46 -20 38 -44 0 -50 C-38 -44 -46 -20 -48 4 Z',
    shine: 'M-28 -62 C-16 -72 10 -73 24 -66',
  },
  ponytail: {
    back: 'M28 -70 C74 -84 90 -40 74 4 C68 28 74 42 64 56 C50 44 46 18 48 -10 Z',
    front:
      'M-48 6 C-58 -48 -38 -84 0 -84 C42 -84 60 -46 48 6 C46 -22 36 -46 8 -58 C-12 -42 -36 -38 -42 -24 C-46 -14 -47 -4 -48 6 Z',
    shine: 'M-30 -60 C-18 -74 10 -76 26 -68',
  },
  curlyLong: {
    back: curls([
      [-46, -46, 24],
      [46, -46, 24],
      [-26, -68, 23],
      [26, -68, 23],
      [0, -74, 21],
      [-58, -14, 24],
      [58, -14, 24],
      [-60, 20, 24],
      [60, 20, 24],
      [-54, 50, 22],
      [54, 50, 22],
      [-34, 30, 26],
      [34, 30, 26],
    ]),
    front: `M-47 0 C-56 -44 -40 -74 0 -74 C40 -74 56 -44 47 0 C45 -20 36 -40 10 -54 C-8 -44 -34 -38 -42 -24 C-45 -16 -46 -8 -47 0 Z ${curls(
      [
        [-34, -56, 14],
        [-12, -66, 15],
        [12, -66, 15],
        [34, -54, 14],
        [-46, -34, 10],
        [46, -34, 10],
      ],
    )}`,
    shine: 'M-18 -74 C-6 -80 8 -80 16 -75',
  },
  /** A headscarf, in the colour given for the hair. */
  scarf: {
    back: 'M-56 -16 C-62 -74 -34 -90 0 -90 C34 -90 62 -74 56 -16 C54 14 60 44 74 74 C40 100 -40 100 -74 74 C-60 44 -54 14 -56 -16 Z',
    front:
      'M0 -90 C40 -90 62 -58 56 -8 C54 28 34 66 0 70 C-34 66 -54 28 -56 -8 C-62 -58 -40 -90 0 -90 Z M0 -52 C-32 -52 -42 -28 -41 -4 C-40 24 -24 46 0 47 C24 46 40 24 41 -4 C42 -28 32 -52 0 -52 Z',
    shine: 'M-36 -54 C-24 -72 6 -80 24 -74',
  },
} as const;

/**
 * What is painted over the plain torso. Each entry is called with the colour of the clothes and a
 * slightly shaded skin tone, and must return markup, even if empty.
 */
const CLOTHES = {
  // The torso already has a round neck, so there is nothing to add.
  round: () => '',
  collar: (colour: string) =>
    `<path d="M-24 56 L0 78 L24 56 L38 66 L14 96 L0 80 L-14 96 L-38 66 Z" fill="${lighter(colour, 0.85)}"/>`,
  hood: (colour: string) =>
    `<path d="M-46 62 C-40 88 40 88 46 62 C54 66 58 76 54 84 C30 104 -30 104 -54 84 C-58 76 -54 66 -46 62 Z" fill="${darker(colour, 0.18)}"/>
     <path d="M-15 88 V104 M15 88 V104" stroke="${lighter(colour, 0.8)}" stroke-width="4" stroke-linecap="round"/>`,
  // Bares the skin below the throat. This patch also covers the neck, which is why `bust` paints
  // the neck once more for this cut.
  neckline: (_colour: string, skin: string) => `<path d="M-27 55 C-22 84 22 84 27 55 Z" fill="${skin}"/>`,
  // The shirt comes first, and the darker lapels then cover its slanted edges.
  jacket: (colour: string) =>
    `<path d="M-26 56 L0 104 L26 56 Z" fill="#FFFDF6"/><path d="M-27 55 L0 104 L-30 104 L-44 70 Z M27 55 L0 104 L30 104 L44 70 Z" fill="${darker(colour, 0.22)}"/>`,
};

/**
 * Each mouth takes the colour of the lips, which `bust` mixes from the skin.
 */
const MOUTHS = {
  smile: (lips: string) =>
    `<path d="M-14 24 Q0 37 14 24" stroke="${lips}" stroke-width="4.4" fill="none" stroke-linecap="round"/>`,
  // Dark inside, then teeth, then the lips as an outline that hides the edges of both.
  laugh: (lips: string) =>
    `<path d="M-16 21 Q0 25 16 21 C15 35 7 40 0 40 C-7 40 -15 35 -16 21 Z" fill="#8C2F32"/><path d="M-14.5 22 Q0 25.5 14.5 22 L13 28 Q0 30 -13 28 Z" fill="#FFF"/><path d="M-16 21 Q0 25 16 21 C15 35 7 40 0 40 C-7 40 -15 35 -16 21 Z" fill="none" stroke="${lips}" stroke-width="2.6" stroke-linejoin="round"/>`,
  half: (lips: string) =>
    `<path d="M-11 27 Q4 34 15 22" stroke="${lips}" stroke-width="4.4" fill="none" stroke-linecap="round"/>`,
};

/**
 * The keys become file names, so renaming one renames its picture. The entries written here are
 * the two defaults and numbers 0 to 7 for each sex. The loop further down adds the rest.
 */
const FACES: Record<string, Face> = {
  'default-f': {
    skin: FAIR,
    hair: '#5B3524',
    style: 'long',
    background: '#FFC9B3',
    clothes: '#E85D4C',
    cut: 'neckline',
    woman: true,
  },
  'default-m': {
    skin: WARM,
    hair: '#3A281F',
    style: 'short',
    background: '#B5CFF2',
    clothes: '#2C5AA0',
    mouth: 'smile',
  },

  f0: {
    skin: WARM,
    hair: '#4B2A1D',
    style: 'parted',
    background: '#A9E5D8',
    clothes: '#F5A524',
    cut: 'neckline',
    woman: true,
    mouth: 'laugh',
    earrings: '#F5C542',
  },
  f1: {
    skin: FAIR,
    hair: '#C4512B',
    style: 'long',
    background: '#BFE0B8',
    clothes: '#2E7D64',
    woman: true,
    mouth: 'laugh',
  },
  f2: { skin: FAIR, hair: '#3C7CC9', style: 'scarf', background: '#FFE0A3', clothes: '#27406F', woman: true },
  f3: {
    skin: TAN,
    hair: '#2B1C18',
    style: 'bun',
    background: '#D9C8F5',
    clothes: '#7A4FC9',
    cut: 'collar',
    woman: true,
    glasses: 'round',
    mouth: 'smile',
  },
  f4: {
    skin: DEEP,
    hair: '#2A1915',
    style: 'curlyLong',
    background: '#FFD0E0',
    clothes: '#24AFA9',
    woman: true,
    mouth: 'laugh',
    hat: 'party',
  },
  f5: {
    skin: FAIR,
    hair: '#B9B4B4',
    style: 'bob',
    background: '#F9CFC2',
    clothes: '#8C3B5C',
    cut: 'collar',
    woman: true,
    glasses: 'square',
    lines: true,
    earrings: '#FFFFFF',
  },
  f6: {
    skin: FAIR,
    hair: '#E0B062',
    style: 'ponytail',
    background: '#B4DDF4',
    clothes: '#E85D4C',
    cut: 'hood',
    woman: true,
    mouth: 'half',
  },
  f7: {
    skin: WARM,
    hair: '#1E1A22',
    style: 'bob',
    background: '#FFD9A0',
    clothes: '#3B4F7A',
    cut: 'neckline',
    woman: true,
    mouth: 'smile',
    earrings: '#E85D4C',
  },

  m0: {
    skin: TAN,
    hair: '#241A17',
    style: 'short',
    background: '#FFD9A0',
    clothes: '#2E7D64',
    beard: 'stubble',
    mouth: 'laugh',
  },
  m1: {
    skin: WARM,
    hair: '#4A3A33',
    style: 'grey',
    background: '#BFE0D4',
    clothes: '#8A5A34',
    cut: 'collar',
    beard: 'moustache',
    lines: true,
  },
  m2: {
    skin: FAIR,
    hair: '#7A4526',
    style: 'none',
    background: '#F7C6B4',
    clothes: '#41557F',
    cut: 'hood',
    beard: 'full',
    hat: 'beanie',
    mouth: 'smile',
  },
  m3: {
    skin: TAN,
    hair: '#2B1D16',
    style: 'quiff',
    background: '#A8DDF0',
    clothes: '#F4F1EA',
    cut: 'round',
    glasses: 'dark',
    mouth: 'half',
  },
  m4: {
    skin: DEEP,
    hair: '#1F1512',
    style: 'curly',
    background: '#D2E6A8',
    clothes: '#E58A1F',
    cut: 'hood',
    mouth: 'laugh',
  },
  m5: {
    skin: FAIR,
    hair: '#C9C6C4',
    style: 'grey',
    background: '#FFE3A8',
    clothes: '#4E6E9E',
    cut: 'collar',
    glasses: 'square',
    beard: 'moustache',
    lines: true,
  },
  m6: {
    skin: WARM,
    hair: '#3B2A22',
    style: 'thin',
    background: '#CFCBF4',
    clothes: '#24324F',
    cut: 'jacket',
    beard: 'full',
    mouth: 'smile',
  },
  m7: {
    skin: WARM,
    hair: '#33231C',
    style: 'short',
    background: '#FFC9C0',
    clothes: '#24AFA9',
    hat: 'cap',
    mouth: 'laugh',
  },
};

/**
 * Number of faces for each sex, besides the default one. Simulated players use most of them as photos. The others stand
 * in for missing photos.
 */
const FACES_PER_SEX = 24;

/**
 * Invented faces pick from these lists by position. Reordering a list or changing its length
 * changes pictures that already exist.
 */
const HAIR_COLOURS = ['#2A1B17', '#4B2C1D', '#8A5630', '#1F1A20', '#6B3A22', '#B9803F', '#3A241B'];
/**
 * Used in place of a hair colour when the style is a scarf.
 */
const SCARF_COLOURS = ['#D9694F', '#2E8B7A', '#8A5FB8', '#D8A33A'];
/**
 * Eleven colours, walked in steps of 3 for women and 5 for men. Neither step shares a divisor with
 * 11, so every colour can come up.
 */
const CLOTHES_COLOURS = [
  '#E85D4C',
  '#2C5AA0',
  '#2E7D64',
  '#F5A524',
  '#7A4FC9',
  '#27406F',
  '#24AFA9',
  '#B5476E',
  '#5C6F8F',
  '#F4F1EA',
  '#8A5A34',
];
/**
 * Nine colours, walked in steps of 2 or 4. A step of 3 would reach only three of them.
 */
const BACKGROUND_COLOURS = [
  '#FFC9B3',
  '#B5CFF2',
  '#A9E5D8',
  '#FFD9A0',
  '#D9C8F5',
  '#FFD0E0',
  '#BFE0B8',
  '#B4DDF4',
  '#E4DCC4',
];
const WOMENS_STYLES: Style[] = ['parted', 'bob', 'ponytail', 'long', 'scarf', 'curlyLong', 'bun'];
/**
 * The style `none` is missing here on purpose of the result: invented men get no hats, and without
 * one its bare head would show.
 */
const MENS_STYLES: Style[] = ['quiff', 'short', 'grey', 'curly', 'thin'];
/**
 * Three of the seven entries are undefined, which leaves those men clean-shaven.
 */
const BEARDS = [undefined, 'stubble', 'full', undefined, 'moustache', 'stubble', undefined] as const;

/**
 * Invents a face. Many of the lists have lengths without a common divisor, so they repeat at different intervals and no
 * two faces are the same.
 */
function inventFace(number: number, isWoman: boolean): Face {
  // Walks round a list. Woman 10 gets style 10 % 7 = 3, `long`, and with a step of 3 the hair
  // colour 30 % 7 = 2, the third one. The step keeps lists of equal length, such as women's styles
  // and hair colours, from moving together.
  const cycle = <Value>(list: readonly Value[], step = 1): Value => list[(number * step) % list.length];
  const style = cycle(isWoman ? WOMENS_STYLES : MENS_STYLES);
  // Among the invented numbers this holds for 11, 17 and 23. They get wrinkles, glasses and grey
  // hair, but woman 11 wears a scarf, and its colour takes precedence over the grey.
  const isOld = number % 6 === 5;
  // Spreading `false` adds nothing, so a face that fails a condition simply lacks that key.
  return {
    woman: isWoman,
    style,
    skin: cycle([FAIR, WARM, TAN, WARM, FAIR, WARM, TAN, DEEP, WARM]),
    hair: style === 'scarf' ? cycle(SCARF_COLOURS) : isOld ? '#BDB7B4' : cycle(HAIR_COLOURS, 3),
    background: cycle(BACKGROUND_COLOURS, isWoman ? 2 : 4),
    clothes: cycle(CLOTHES_COLOURS, isWoman ? 3 : 5),
    cut: cycle(
      isWoman
        ? (['neckline', 'collar', 'round', 'hood'] as const)
        : (['round', 'collar', 'hood', 'jacket', 'round'] as const),
    ),
    mouth: cycle(['laugh', 'smile', 'half', 'smile', 'laugh'] as const),
    lines: isOld,
    ...(isWoman && style !== 'scarf' && number % 3 === 1 && { earrings: cycle(['#F5C542', '#FFFFFF', '#E85D4C']) }),
    ...(!isWoman && { beard: cycle(BEARDS) }),
    ...((isOld || number % 5 === 3) && { glasses: cycle(['round', 'square'] as const) }),
  };
}

// Starts after the handmade numbers, which it would otherwise overwrite, and adds 16 faces for
// each sex. It has to stay below the lists above, because constants cannot be read before their
// declaration has run.
for (let number = 8; number < FACES_PER_SEX; number++) {
  FACES[`f${number}`] = inventFace(number, true);
  FACES[`m${number}`] = inventFace(number, false);
}

/** The faces in `avatarsByLook`: each look's file name, without the extension. */
export const SEAT_FACE_FILES = {
  beanie: 'm2',
  redhead: 'f1',
  blue: 'f2',
  party: 'f4',
  man: 'm0',
  manV2: 'm1',
  glasses: 'f3',
  glassesV2: 'm5',
  brunette: 'f0',
  sunglasses: 'm3',
} as const;

/**
 * Paints one face from back to front: background, back hair, neck, clothes, ears, head, cheeks and
 * beard, eyes, nose, moustache, mouth, front hair, glasses, hat. Moving a layer changes what it
 * hides. The front hair, for example, has to follow the head to form the hairline, and the glasses
 * have to follow the hair.
 */
function bust(face: Face): string {
  const { skin, hair, clothes, woman = false } = face;
  // The wider type is needed because only some hairstyles have a `back`. Without it, reading that
  // key would not compile.
  const style: { back?: string; front: string; shine: string } = HAIR[face.style];
  // The skin a third of the way to a reddish brown, for shadows and lines. For `FAIR`, #FAD7BC,
  // this gives #dea78c. Most places mix it back into the skin for a softer tone.
  const shade = mix(skin, '#A8492F', 0.34);
  const lips = woman ? mix(skin, '#C2313F', 0.72) : mix(skin, '#7A2E22', 0.62);
  // With a scarf, `hair` is the colour of the cloth, so the brows get a fixed brown instead.
  const brow = face.style === 'scarf' ? '#4A3026' : face.style === 'none' ? hair : darker(hair, 0.25);
  const line = (d: string, width: number, colour: string, more = '') =>
    `<path d="${d}" fill="none" stroke="${colour}" stroke-width="${width}" stroke-linecap="round" ${more}/>`;

  // The ids of the gradients and the clip path are the same for every face, so two busts in one
  // SVG would take each other's colours. The clip path keeps cheeks and beard inside the head. The
  // scarf's outline contains a second one for the face, which only the even-odd rule leaves open.
  return `<defs>
    ${radialGradient(
      'ground',
      [
        [0, lighter(face.background, 0.55)],
        [1, face.background],
      ],
      [0.5, 0.36, 0.7],
    )}
    ${linearGradient(
      'skin',
      [
        [0, lighter(skin, 0.18)],
        [0.6, skin],
        [1, mix(skin, shade, 0.45)],
      ],
      [0.3, 0, 0.7, 1],
    )}
    ${linearGradient('hair', [
      [0, lighter(hair, 0.2)],
      [0.55, hair],
      [1, darker(hair, 0.25)],
    ])}
    ${linearGradient('clothes', [
      [0, lighter(clothes, 0.12)],
      [1, darker(clothes, 0.12)],
    ])}
    <clipPath id="head"><path d="${HEAD}"/></clipPath></defs>
    <rect x="-100" y="-100" width="200" height="200" fill="url(#ground)"/>
    <g transform="translate(0 ${face.hat ? 20 : 13}) scale(${face.hat ? 1.04 : 1.12})">
    ${style.back ? `<path d="${style.back}" fill="${darker(hair, face.style === 'scarf' ? 0.2 : 0.3)}"/>` : ''}
    <path d="M-19 30 H19 V66 C10 78 -10 78 -19 66 Z" fill="${mix(skin, shade, 0.55)}"/>
    <path d="M-88 112 C-88 72 -58 64 -20 57 C-12 70 12 70 20 57 C58 64 88 72 88 112 Z" fill="url(#clothes)"/>
    ${CLOTHES[face.cut ?? 'round'](clothes, mix(skin, shade, 0.2))}
    ${face.cut === 'neckline' ? `<path d="M-19 40 H19 V60 C10 72 -10 72 -19 60 Z" fill="${mix(skin, shade, 0.55)}"/>` : ''}
    ${face.style === 'scarf' ? '' : `<ellipse cx="-45" cy="2" rx="8" ry="11" fill="${mix(skin, shade, 0.4)}"/><ellipse cx="45" cy="2" rx="8" ry="11" fill="${mix(skin, shade, 0.4)}"/>`}
    ${face.earrings ? `<circle cx="-46" cy="18" r="4.5" fill="${face.earrings}"/><circle cx="46" cy="18" r="4.5" fill="${face.earrings}"/>` : ''}
    <path d="${HEAD}" fill="url(#skin)"/>
    <g clip-path="url(#head)">
      <ellipse cx="-27" cy="16" rx="11" ry="8" fill="#F0715C" opacity="${woman ? 0.3 : 0.18}"/>
      <ellipse cx="27" cy="16" rx="11" ry="8" fill="#F0715C" opacity="${woman ? 0.3 : 0.18}"/>
      ${beard(face)}
    </g>
    ${face.lines ? line('M-35 6 L-41 2 M-35 10 L-41 10 M35 6 L41 2 M35 10 L41 10 M-21 21 Q-24 27 -22 32 M21 21 Q24 27 22 32', 1.8, shade, 'opacity="0.7"') : ''}
    ${eyes(woman, brow)}
    ${line('M-4 11 Q0 15.5 5 11', 3.4, shade)}
    ${face.beard === 'moustache' || face.beard === 'full' ? `<path d="M0 17 C-6 13 -18 16 -21 25 C-14 25 -6 24 0 21 C6 24 14 25 21 25 C18 16 6 13 0 17 Z" fill="${hair}"/>` : ''}
    ${MOUTHS[face.mouth ?? 'smile'](lips)}
    <path d="${style.front}" fill="url(#hair)" fill-rule="${face.style === 'scarf' ? 'evenodd' : 'nonzero'}"/>
    ${style.shine ? line(style.shine, 5, '#FFFFFF', 'opacity="0.16"') : ''}
    ${face.glasses ? glasses(face.glasses) : ''}
    ${face.hat ? HATS[face.hat] : ''}</g>`;
}

/**
 * Draws the eye on the right and mirrors it for the left. The glints are added outside the
 * mirrored groups: both lie 2 to the right of their eye's centre, at 20.5 and -16.5, so the light
 * seems to come from one side.
 */
function eyes(woman: boolean, brow: string): string {
  // A `side` of -1 flips the eye across the middle of the face.
  const eye = (side: number) => `<g transform="scale(${side} 1)">
    <ellipse cx="18.5" cy="-3" rx="6.6" ry="7.2" fill="#FFF"/>
    <circle cx="18.5" cy="-2.4" r="5.3" fill="#33211B"/>
    <path d="M11 -6 Q18 -13 26.5 -5.5" fill="none" stroke="#33211B" stroke-width="${woman ? 3.4 : 2.2}" stroke-linecap="round"/>
    ${woman ? '<path d="M25.5 -6.5 L30 -10" stroke="#33211B" stroke-width="2.6" stroke-linecap="round"/>' : ''}
    <path d="M9.5 ${woman ? -20 : -18} Q19 ${woman ? -26 : -23} 29 -17.5" fill="none" stroke="${brow}" stroke-width="${woman ? 3.4 : 5}" stroke-linecap="round"/></g>`;
  return `${eye(1)}${eye(-1)}<circle cx="20.5" cy="-4.6" r="1.9" fill="#FFF"/><circle cx="-16.5" cy="-4.6" r="1.9" fill="#FFF"/>`;
}

/**
 * Returns the part of the beard that lies on the cheeks and chin. The shape is wider and longer
 * than the head, so it must be drawn inside the clip path.
 */
function beard({ beard, hair, skin }: Face): string {
  const shape = 'M-50 -4 C-40 6 -36 14 -24 15 C-12 14 12 14 24 15 C36 14 40 6 50 -4 V60 H-50 Z';
  // The patch of skin around the mouth keeps the lips visible against the hair.
  if (beard === 'full')
    return `<path d="${shape}" fill="${hair}"/><ellipse cx="0" cy="28" rx="17" ry="8" fill="${mix(skin, '#A8492F', 0.2)}"/>`;
  // Stubble is the full beard at a fifth of its opacity. A moustache gets nothing here, because
  // `bust` paints it later, over the nose line.
  return beard === 'stubble' ? `<path d="${shape}" fill="${hair}" opacity="0.2"/>` : '';
}

function glasses(kind: 'round' | 'square' | 'dark'): string {
  // The tag is left open on purpose, so that colours and outline can be appended. `half` closes
  // it. Dark glasses share the square lens.
  const lens =
    kind === 'round' ? '<circle cx="19" cy="-2" r="14.5"' : '<rect x="4.5" y="-14" width="30" height="24" rx="9"';
  const attributes = kind === 'dark' ? 'fill="#1A2030"' : 'fill="#FFFFFF" fill-opacity="0.22"';
  // One lens with its arm, which reaches to the ear at 45. As with the eyes, the other side is a
  // mirror image.
  const half = (
    side: number,
  ) => `<g transform="scale(${side} 1)">${lens} ${attributes} stroke="#2A2320" stroke-width="3.2"/>
    ${kind === 'dark' ? '<path d="M10 -9 L19 -9 L11 2 Z" fill="#FFF" opacity="0.28"/>' : ''}<path d="M34 -6 L45 -5" stroke="#2A2320" stroke-width="3.2"/></g>`;
  // The bridge crosses the middle, so it is drawn once and not mirrored.
  return `${half(1)}${half(-1)}<path d="M-5 -4 Q0 -8 5 -4" fill="none" stroke="#2A2320" stroke-width="3.2"/>`;
}

/**
 * Hats are drawn last, in the coordinates of the head. The beanie's bobble reaches up to -106. At
 * the usual scale it would end at -106 * 1.12 + 13, about -106, outside the picture. With the
 * figure's smaller scale for hats it ends at -106 * 1.04 + 20, about -90.
 */
const HATS = {
  beanie: `<path d="M-50 -24 C-52 -74 -26 -92 0 -92 C26 -92 52 -74 50 -24 Z" fill="#E5A12B"/>
    <path d="M-26 -86 C-32 -66 -32 -44 -30 -30 M0 -92 V-30 M26 -86 C32 -66 32 -44 30 -30" stroke="#C07F14" stroke-width="3" fill="none" opacity="0.6"/>
    <rect x="-54" y="-42" width="108" height="22" rx="10" fill="#F6C765"/><circle cx="0" cy="-95" r="11" fill="#F6C765"/>`,
  party: `<g transform="translate(15 -62) rotate(12) scale(0.86)"><path d="M-23 10 L0 -42 L23 10 Q0 20 -23 10 Z" fill="#F5C542"/>
    <path d="M-15 -8 L15 -2 L19 6 L-19 0 Z M-7 -26 L9 -22 L12 -15 L-10 -19 Z" fill="#E85D4C"/><circle cx="0" cy="-43" r="7" fill="#FFFFFF"/></g>`,
  cap: `<path d="M-49 -26 C-52 -74 -26 -88 0 -88 C26 -88 52 -74 49 -26 C20 -38 -20 -38 -49 -26 Z" fill="#E85D4C"/>
    <path d="M-52 -25 C-22 -46 22 -46 52 -25 C58 -16 44 -14 36 -18 C14 -27 -14 -27 -36 -18 C-44 -14 -58 -16 -52 -25 Z" fill="#B93D31"/><circle cx="0" cy="-87" r="4" fill="#B93D31"/>`,
};

/**
 * Must run after the loop that fills `FACES`, which holds for any caller, since the loop runs on
 * import. That makes 50 pictures: 2 defaults and 24 for each sex. The offsets of -100 put the
 * middle of the face in the middle of the picture.
 */
export const drawFacePictures = (): GeneratedPicture[] =>
  Object.entries(FACES).map(([name, face]) => ({
    file: `avatars/${name}.webp`,
    width: 256,
    height: 256,
    svg: svg(200, 200, bust(face), -100, -100),
    quality: 0.82,
  }));
