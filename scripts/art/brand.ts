import { drawCoinFace } from './coins';
import { wordSvgPath } from './letters';
import { blurFilter, type GeneratedPicture, linearGradient, svg } from './paint';
import { drawShopAtlas } from './shop';
import { drawEmbeddedTile } from './tiles';

/** Draws three tiles held like a hand of cards, in a box of 512 by 320. */
const tileFan = () => `<defs>${blurFilter('dim', 9)}</defs>
    <g transform="translate(62 52) rotate(-15 93 124) scale(1.55)">${drawEmbeddedTile('red', 1, 'a')}</g>
    <g transform="translate(264 52) rotate(15 93 124) scale(1.55)">${drawEmbeddedTile('blue', 13, 'b')}</g>
    <rect x="164" y="16" width="184" height="250" rx="26" fill="#121C33" opacity="0.4" filter="url(#dim)"/>
    <g transform="translate(157 6) scale(1.65)">${drawEmbeddedTile('yellow', 0, 'c')}</g>`;

/** Draws the logo, three tiles behind the name, in a box of 512 by 505. It must work on dark and light backgrounds. */
function logo(): string {
  const name = wordSvgPath('PAVRA', 104, 34);
  const game = wordSvgPath('OKEY', 42, 27);
  const line = (d: string, x: number, y: number, attributes: string) =>
    `<path d="${d}" transform="translate(${x} ${y})" fill="none" stroke-linecap="round" stroke-linejoin="round" ${attributes}/>`;
  const nameAt = [256 - name.width / 2, 276] as const;
  const gameAt = [256 - game.width / 2, 433] as const;
  return `<defs>
      ${linearGradient('ribbon', [
        [0, '#FF7F68'],
        [1, '#D9473A'],
      ])}
      <linearGradient id="name" gradientUnits="userSpaceOnUse" x1="0" y1="-14" x2="0" y2="118">
        <stop offset="0" stop-color="#FFFFFF"/><stop offset="0.5" stop-color="#FFF4D6"/><stop offset="1" stop-color="#FFC95C"/></linearGradient></defs>
    ${tileFan()}
    <rect x="134" y="404" width="244" height="96" rx="48" fill="#121C33"/>
    ${line(name.d, ...nameAt, 'stroke="#121C33" stroke-width="55"')}
    <rect x="143" y="411" width="226" height="80" rx="40" fill="url(#ribbon)"/>
    ${line(name.d, nameAt[0], nameAt[1] + 6, 'stroke="#C77A16" stroke-width="27.5"')}
    ${line(name.d, ...nameAt, 'stroke="url(#name)" stroke-width="27.5"')}
    ${line(game.d, ...gameAt, 'stroke="#FFFFFF" stroke-width="13.5"')}`;
}

/** Draws the icon's background. Its rays are flat, because a soft gradient would make the file much larger. */
function iconGround(): string {
  const rays = Array.from({ length: 12 }, (_, i) => `<path d="M0 0 L-66 -500 H66 Z" transform="rotate(${i * 30})"/>`);
  return `<rect width="512" height="512" fill="#21365F"/><g transform="translate(256 256)" fill="#2C4679">${rays.join('')}</g>`;
}

export const drawBrandPictures = (): GeneratedPicture[] => [
  { file: 'brand/logo.webp', width: 512, height: 505, svg: svg(512, 505, logo()) },
  // The app's opening screen continues Android's launch screen. The launch screen shows only a circle in the middle of
  // the picture. The circle is two thirds as wide as the picture.
  { file: 'brand/splash_logo.webp', width: 576, height: 576, svg: svg(860, 860, logo(), -174, -177) },
  // This file is in public/, where its address never changes. The web page shows the picture before it has loaded the
  // app.
  { file: '../../public/splash_logo.webp', width: 576, height: 576, svg: svg(860, 860, logo(), -174, -177) },
  { file: 'brand/splash_logo.png', width: 864, height: 864, svg: svg(860, 860, logo(), -174, -177) },
  // Launchers cut their own shape out of the foreground, so everything important is in the middle.
  { file: 'brand/icon_foreground.png', width: 864, height: 864, svg: svg(730, 730, tileFan(), -109, -214) },
  {
    file: 'brand/icon.png',
    width: 1024,
    height: 1024,
    svg: svg(512, 512, `${iconGround()}<g transform="translate(-8 98) scale(1.03)">${tileFan()}</g>`),
  },
  { file: 'brand/favicon.png', width: 48, height: 48, svg: svg(470, 470, tileFan(), 21, -85) },
  { file: 'brand/coin.webp', width: 192, height: 192, svg: svg(100, 100, drawCoinFace()) },
  {
    file: 'brand/chip-products.webp',
    width: 900,
    height: 600,
    svg: drawShopAtlas(),
  },
];
