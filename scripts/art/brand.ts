import { word } from './letters';
import { linear, type Picture, radial, svg } from './paint';
import { tileWith } from './tiles';

/** The brand's mark in a box of 512 by 505: two tiles behind the name. */
export function mark(): string {
  const name = (text: string, y: number, height: number, pen: number, gap: number) => {
    const { d, width } = word(text, height, gap);
    const at = `transform="translate(${256 - width / 2} ${y})" fill="none" stroke-linecap="round" stroke-linejoin="round"`;
    return [
      `<path d="${d}" ${at} stroke="#121C33" stroke-width="${pen + 22}"/>`,
      `<path d="${d}" ${at} stroke="url(#name)" stroke-width="${pen}"/>`,
    ];
  };
  const [pavraEdge, pavra] = name('PAVRA', 306, 74, 21, 32);
  const [okeyEdge, okey] = name('OKEY', 418, 46, 14, 30);
  return `<defs><linearGradient id="name" gradientUnits="userSpaceOnUse" x1="0" y1="-10" x2="0" y2="84">
      <stop offset="0" stop-color="#FFFFFF"/><stop offset="1" stop-color="#FFD98A"/></linearGradient></defs>
    <g transform="translate(118 30) rotate(-12 90 120) scale(1.55)">${tileWith('red', 1, 'a')}</g>
    <g transform="translate(226 22) rotate(11 90 120) scale(1.55)">${tileWith('blue', 0, 'b')}</g>
    ${pavraEdge}${okeyEdge}${pavra}${okey}`;
}

const coin = () => `<defs>
    ${linear('edge', [
      [0, '#FFE08A'],
      [0.5, '#E9A823'],
      [1, '#A8660B'],
    ])}
    ${radial(
      'plate',
      [
        [0, '#FFE9A0'],
        [0.7, '#F7C33C'],
        [1, '#E9A823'],
      ],
      [0.4, 0.32, 0.75],
    )}</defs>
    <circle cx="50" cy="50" r="48" fill="url(#edge)" stroke="#8A5209" stroke-width="1.5"/>
    <circle cx="50" cy="50" r="38" fill="url(#plate)" stroke="#B97812" stroke-width="2"/>
    <path d="${word('P', 34, 0).d}" transform="translate(42 33)" fill="none" stroke="#9A5E0A" stroke-width="9" stroke-linecap="round" stroke-linejoin="round"/>`;

export const brandPictures = (): Picture[] => [
  { file: 'brand/logo.webp', width: 512, height: 505, svg: svg(512, 505, mark()) },
  // The launch screen of a phone shows only the circle in the middle two thirds.
  { file: 'brand/splash_logo.webp', width: 576, height: 576, svg: svg(820, 820, mark(), -154, -157) },
  { file: 'brand/splash_logo.png', width: 864, height: 864, svg: svg(820, 820, mark(), -154, -157) },
  { file: 'brand/icon_foreground.png', width: 1024, height: 1024, svg: svg(880, 880, mark(), -184, -187) },
  {
    file: 'brand/icon.png',
    width: 1024,
    height: 1024,
    svg: svg(620, 620, `<rect x="-54" y="-57" width="620" height="620" fill="#1B2A4A"/>${mark()}`, -54, -57),
  },
  { file: 'brand/favicon.png', width: 48, height: 48, svg: svg(620, 620, mark(), -54, -57) },
  { file: 'brand/coin.webp', width: 192, height: 192, svg: svg(100, 100, coin()) },
  {
    file: 'brand/chip-products.webp',
    width: 900,
    height: 600,
    svg: svg(
      300,
      200,
      [0, 1, 2, 3, 4, 5]
        .map(
          (i) =>
            `<g transform="translate(${(i % 3) * 100 + 20} ${Math.floor(i / 3) * 100 + 20}) scale(0.6)">${coin()}</g>`,
        )
        .join(''),
    ),
  },
];
