import { linear, type Picture, radial, svg } from './paint';

interface Face {
  skin: Skin;
  hair: string;
  /** Behind the head, then over the forehead; both drawn in the hair's colour. */
  back?: string;
  front: string;
  shirt: string;
  ground: [string, string];
  extra?: string;
  lips?: string;
  brows?: string;
  lashes?: boolean;
}
const SKINS = {
  fair: ['#FFE0C7', '#F2BE9B', '#E59A7A'],
  warm: ['#F8CFA8', '#E3A679', '#D08A62'],
  tan: ['#E9B486', '#CC8B5C', '#B37047'],
  deep: ['#C98D60', '#A0673F', '#84502F'],
} as const;
type Skin = keyof typeof SKINS;

const HAIR = {
  short:
    'M-47 -12 C-56 -66 -20 -84 8 -80 C44 -78 58 -44 47 -10 C44 -26 40 -38 30 -44 C8 -36 -22 -38 -34 -44 C-42 -34 -45 -24 -47 -12 Z',
  swept:
    'M-47 -8 C-58 -52 -36 -86 6 -84 C46 -84 60 -42 47 -8 C46 -24 42 -36 32 -46 C14 -52 -2 -58 -8 -64 C-14 -48 -34 -40 -42 -32 C-46 -24 -46 -16 -47 -8 Z',
  long: 'M-50 -16 C-56 -70 -22 -90 4 -88 C40 -88 58 -60 50 -14 C48 -34 38 -52 12 -62 C-2 -46 -30 -38 -42 -34 C-48 -28 -48 -22 -50 -16 Z',
  bangs:
    'M-49 -8 C-56 -66 -26 -88 0 -88 C28 -88 56 -66 49 -8 C48 -24 46 -28 42 -32 C22 -26 -22 -26 -42 -32 C-46 -28 -48 -24 -49 -8 Z',
};
const BACK = {
  long: 'M-58 -20 C-64 -76 -30 -98 0 -98 C32 -98 64 -76 58 -20 C56 20 72 48 66 84 C40 100 -40 100 -66 84 C-72 48 -56 20 -58 -20 Z',
  bob: 'M-58 -20 C-64 -76 -30 -96 0 -96 C32 -96 64 -76 58 -20 C58 10 64 28 56 42 C30 52 -30 52 -56 42 C-64 28 -58 10 -58 -20 Z',
};

const FACES: Record<string, Face> = {
  'default-f': {
    skin: 'fair',
    hair: '#5A3524',
    back: BACK.long,
    front: HAIR.long,
    shirt: '#E85D4C',
    ground: ['#FFE3D3', '#FFC2AC'],
    lashes: true,
  },
  'default-m': { skin: 'warm', hair: '#33241C', front: HAIR.short, shirt: '#2F5FA8', ground: ['#D9E8FB', '#A9C7EE'] },
  f0: {
    skin: 'warm',
    hair: '#4A2A1C',
    back: BACK.long,
    front: HAIR.long,
    shirt: '#24AFA9',
    ground: ['#D8F5EE', '#A5E3D6'],
    lashes: true,
  },
  m0: { skin: 'tan', hair: '#2A1D18', front: HAIR.swept, shirt: '#E85D4C', ground: ['#FFE9C9', '#FFD08C'] },
};

/** Which face stands for which look. */
export const SEAT_FACES = {
  beanie: 'm0',
  redhead: 'f0',
  blue: 'f0',
  party: 'm0',
  man: 'm0',
  manV2: 'm0',
  glasses: 'm0',
  glassesV2: 'm0',
  brunette: 'f0',
  sunglasses: 'm0',
} as const;

function bust(face: Face): string {
  const [light, mid, dark] = SKINS[face.skin];
  return `<defs>${radial(
    'ground',
    [
      [0, face.ground[0]],
      [1, face.ground[1]],
    ],
    [0.5, 0.35, 0.75],
  )}
    ${linear('skin', [
      [0, light],
      [1, mid],
    ])}${linear('shirt', [
      [0, face.shirt],
      [1, face.shirt, 0.8],
    ])}</defs>
    <rect x="-100" y="-100" width="200" height="200" fill="url(#ground)"/>
    <g transform="translate(0 8)">
    ${face.back ? `<path d="${face.back}" fill="${face.hair}"/>` : ''}
    <path d="M-78 100 C-76 66 -40 58 0 58 C40 58 76 66 78 100 Z" fill="url(#shirt)"/>
    <path d="M-18 30 H18 V58 C18 74 -18 74 -18 58 Z" fill="${mid}"/>
    <ellipse cx="-48" cy="2" rx="9" ry="12" fill="${mid}"/><ellipse cx="48" cy="2" rx="9" ry="12" fill="${mid}"/>
    <path d="M-47 -14 C-47 -56 47 -56 47 -14 C47 26 26 50 0 50 C-26 50 -47 26 -47 -14 Z" fill="url(#skin)"/>
    <circle cx="-28" cy="18" r="9" fill="${dark}" opacity="0.3"/><circle cx="28" cy="18" r="9" fill="${dark}" opacity="0.3"/>
    <circle cx="-19" cy="-2" r="5.5" fill="#2B1B17"/><circle cx="19" cy="-2" r="5.5" fill="#2B1B17"/>
    <circle cx="-17" cy="-4" r="1.8" fill="#FFF"/><circle cx="21" cy="-4" r="1.8" fill="#FFF"/>
    <path d="M-28 -16 Q-19 -21 -10 -16 M10 -16 Q19 -21 28 -16" stroke="${face.hair}" stroke-width="4" fill="none" stroke-linecap="round"/>
    <path d="M-3 10 Q0 14 4 10" stroke="${dark}" stroke-width="3" fill="none" stroke-linecap="round"/>
    <path d="M-14 23 Q0 38 14 23 Z" fill="#FFF" stroke="${dark}" stroke-width="3" stroke-linejoin="round"/>
    <path d="${face.front}" fill="${face.hair}"/></g>`;
}

export const facePictures = (): Picture[] =>
  Object.entries(FACES).map(([name, face]) => ({
    file: `avatars/${name}.webp`,
    width: 256,
    height: 256,
    svg: svg(200, 200, bust(face), -100, -100),
  }));
