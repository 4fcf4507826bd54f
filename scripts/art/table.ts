import { linear, type Picture, radial, svg } from './paint';

const wood = () => `<defs>${linear('wood', [
  [0, '#B5743B'],
  [0.5, '#9A5B2A'],
  [1, '#7A431C'],
])}
  <filter id="grain" x="0" y="0" width="100%" height="100%"><feTurbulence type="fractalNoise" baseFrequency="0.006 0.16" numOctaves="4" seed="7"/>
  <feColorMatrix values="0 0 0 0 0.24  0 0 0 0 0.11  0 0 0 0 0.03  1.5 0 0 0 -0.5"/></filter></defs>
  <rect width="1024" height="256" fill="url(#wood)"/><rect width="1024" height="256" filter="url(#grain)" opacity="0.7"/>`;

const felt = () => `<defs>${radial(
  'felt',
  [
    [0, '#2F9E6B'],
    [1, '#12593D'],
  ],
  [0.5, 0.4, 0.7],
)}${linear('rail', [
  [0, '#B5743B'],
  [1, '#6B3A17'],
])}</defs>
  <rect x="4" y="4" width="158" height="84" rx="30" fill="url(#rail)"/><rect x="11" y="11" width="144" height="70" rx="24" fill="url(#felt)"/>`;

export const tablePictures = (): Picture[] => [
  { file: 'table/rack_wood.webp', width: 1024, height: 256, svg: svg(1024, 256, wood()), quality: 0.7 },
  { file: 'table/card-table.webp', width: 498, height: 276, svg: svg(166, 92, felt()) },
  { file: 'table/banner-table.webp', width: 480, height: 266, svg: svg(166, 92, felt()) },
  {
    file: 'table/trophy.webp',
    width: 256,
    height: 256,
    svg: svg(100, 100, '<circle cx="50" cy="50" r="44" fill="#F5C542"/>'),
  },
];
