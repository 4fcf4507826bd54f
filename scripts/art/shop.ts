/*
 * Builds one SVG of 300 by 200 that holds the six drawings side by side. Each drawing is a
 * function without arguments that returns markup in its own square from 0 to 100, and
 * drawShopAtlas calls them, places the results in a grid and adds the gradients. The drawings name
 * gradients by id, such as url(#gold), so their markup needs those definitions in the same
 * document. Within a drawing, later markup covers earlier markup, so the order of the pieces
 * decides what lies in front.
 */
import { COIN_DEFS, drawCoinHeap, drawCoinStack, drawFlatCoin, drawLeaningCoin } from './coins';
import { linearGradient, radialGradient, svg } from './paint';

// Six drawings for the packages in the chip store, each in a square of 100.

const shadow = (width: number, y = 89) =>
  `<ellipse cx="50" cy="${y}" rx="${width}" ry="${width * 0.13}" fill="#1B2A4A" opacity="0.16"/>`;
/**
 * The star is drawn around 0, 0 and reaches 10 units each way, so a size of 0.7 gives a spark 14
 * units wide. The move stands before the scale, which keeps x and y in units of the cell.
 */
const spark = (x: number, y: number, size: number) =>
  `<path transform="translate(${x} ${y}) scale(${size})" d="M0 -10 C1 -2.4 2.4 -1 10 0 C2.4 1 1 2.4 0 10 C-1 2.4 -2.4 1 -10 0 C-2.4 -1 -1 -2.4 0 -10 Z" fill="#FFFBE6"/>`;

const stack = () => `${shadow(30)}
  ${drawCoinStack(44, 86, 21, 7, 4)}${drawLeaningCoin(74, 74, 14, 14)}${spark(60, 24, 0.7)}${spark(24, 38, 0.4)}`;

/**
 * The shadow comes first so that it lies beneath the coins. Of the three stacks, a later one
 * covers an earlier one where they meet.
 */
const stackLarge = () => `${shadow(42)}
  ${drawCoinStack(62, 72, 16, 10, 8)}${drawCoinStack(30, 77, 16, 7, 2)}${drawCoinStack(50, 89, 17, 5, 6)}${drawLeaningCoin(79, 79, 11, 18)}${spark(66, 14, 0.7)}${spark(20, 34, 0.45)}`;

/**
 * The coins are painted between the back of the neck and its front fold, which hides their lower
 * parts and makes them stick out of the bag. The neck ends at y 30 and the body starts at y 32;
 * the gold band from 27 to 34.5 covers that gap.
 */
const bag = () => `${shadow(36)}
  <path d="M37 30 C28 20 30 10 37 12 C42 8 46 13 50 10 C54 13 58 8 63 12 C70 10 72 20 63 30 Z" fill="url(#cloth)" stroke="#7E2A22" stroke-width="0.8"/>
  ${drawFlatCoin(43, 16, 7)}${drawFlatCoin(56, 15, 7)}${drawLeaningCoin(50, 13, 7, -8)}
  <path d="M37 30 C32 24 34 17 39 19 C43 22 46 19 50 21 C54 19 57 22 61 19 C66 17 68 24 63 30 Z" fill="#D95545"/>
  <path d="M38 32 C18 42 10 62 16 78 C20 90 80 90 84 78 C90 62 82 42 62 32 Z" fill="url(#cloth)" stroke="#7E2A22" stroke-width="0.8"/>
  <path d="M28 48 C20 58 18 68 21 76" fill="none" stroke="#FFFFFF" stroke-width="3" stroke-linecap="round" opacity="0.28"/>
  <path d="M44 38 C40 44 39 48 39 52 M57 38 C61 44 62 48 62 52" fill="none" stroke="#8E3026" stroke-width="1.6" stroke-linecap="round" opacity="0.6"/>
  <rect x="34" y="27" width="32" height="7.5" rx="3.7" fill="url(#gold)" stroke="#8A5209" stroke-width="0.7"/>
  ${drawLeaningCoin(50, 63, 15, 0)}${drawCoinStack(82, 91, 10, 2, 3)}${drawLeaningCoin(18, 83, 8, -18)}${spark(72, 46, 0.6)}`;

/**
 * The feet start at y 83 but the body reaches down to 85, so it has to be painted after them to
 * hide their upper ends. The three spokes of the wheel cross at 45, 49, each 12 long to either
 * side: the slanted ones end 10.4 across and 6 up or down, which puts them 60 degrees apart.
 */
const safe = () => `${shadow(40)}
  <rect x="20" y="83" width="10" height="6" rx="2" fill="#26344F"/><rect x="60" y="83" width="10" height="6" rx="2" fill="#26344F"/>
  <rect x="12" y="16" width="66" height="69" rx="9" fill="url(#steel)" stroke="#26344F" stroke-width="1"/>
  <rect x="19" y="23" width="52" height="55" rx="5.5" fill="url(#door)" stroke="#31436A" stroke-width="1.4"/>
  <path d="M23 27 H62" stroke="#FFFFFF" stroke-width="2" stroke-linecap="round" opacity="0.4"/>
  <rect x="14.5" y="31" width="5" height="11" rx="2" fill="url(#gold)"/><rect x="14.5" y="59" width="5" height="11" rx="2" fill="url(#gold)"/>
  <circle cx="45" cy="50" r="16" fill="#2A3B60"/><circle cx="45" cy="49" r="14.5" fill="url(#gold)" stroke="#8A5209" stroke-width="0.7"/>
  <path d="M45 37 V61 M34.6 43 L55.4 55 M34.6 55 L55.4 43" stroke="#A9640A" stroke-width="3.4" stroke-linecap="round"/><circle cx="45" cy="49" r="5" fill="#FFF0B0" stroke="#A9640A"/>
  ${drawCoinStack(82, 80, 11, 5, 5)}${drawCoinStack(70, 91, 11, 2, 9)}${drawLeaningCoin(89, 84, 7.5, 20)}${spark(66, 30, 0.6)}`;

/**
 * The heap of coins is painted after the open lid and before the front boards, so the boards hide
 * its lower part. The gold rail comes later still and covers the upper edge of the boards at y 48.
 */
const chest = () => `${shadow(42)}
  <path d="M12 44 C11 22 22 12 36 11 H64 C78 12 89 22 88 44 Z" fill="url(#lid)" stroke="#4E240C" stroke-width="1"/>
  <path d="M19 44 C19 28 27 20 38 19 H62 C73 20 81 28 81 44 Z" fill="#3B1A0A"/>
  <path d="M30 12.5 C24 18 21 28 21 44 M70 12.5 C76 18 79 28 79 44" fill="none" stroke="url(#gold)" stroke-width="5"/>
  ${drawCoinHeap(17, 83, 51, 24, 9, 12)}
  <path d="M10 48 H90 L86 82 C85.600 86 84 87 81 87 H19 C16 87 14.400 86 14 82 Z" fill="url(#planks)" stroke="#4E240C" stroke-width="1"/>
  <path d="M12.500 60 H87.500 M14 73 H86" stroke="#5E2D10" stroke-width="1.400" opacity="0.7"/>
  <path d="M25 48 H33 L34 87 H27 Z M67 48 H75 L73 87 H66 Z" fill="url(#gold)" stroke="#8A5209" stroke-width="0.6"/>
  <rect x="8" y="45" width="84" height="7.500" rx="3" fill="url(#gold)" stroke="#8A5209" stroke-width="0.7"/>
  <path d="M42 47 H58 V61 C58 67 54 70 50 71 C46 70 42 67 42 61 Z" fill="url(#gold)" stroke="#8A5209" stroke-width="0.8"/><circle cx="50" cy="57" r="3" fill="#5A3205"/><path d="M50 57 V64" stroke="#5A3205" stroke-width="2.600" stroke-linecap="round"/>
  ${drawLeaningCoin(17, 87, 6.5, -16)}${spark(60, 26, 0.8)}${spark(34, 33, 0.5)}`;

/**
 * The point x, y is the middle of the edge between the top face and the front. The bar reaches 10
 * to each side, 7 up and 6 down.
 */
const ingot = (x: number, y: number) =>
  `<g transform="translate(${x} ${y})"><path d="M-10 0 L-7 -7 H7 L10 0 Z" fill="#FFEFA8"/><path d="M-10 0 H10 L8.500 6 H-8.500 Z" fill="url(#gold)" stroke="#8A5209" stroke-width="0.5"/></g>`;

/**
 * The eight bolts sit on a circle of radius 35.5 around 46, 49, just outside the opening of radius
 * 33. The half step keeps them off the vertical and horizontal axes: bolt 0 lands at 59.6, 81.8.
 * The door is painted over the first heap of coins, and the second heap over the door.
 */
const vault = () => `${shadow(44)}
  <path d="M8 88 V40 C8 20 24 8 46 8 C68 8 84 20 84 40 V88 Z" fill="url(#steel)" stroke="#26344F" stroke-width="1"/>
  <circle cx="46" cy="49" r="33" fill="#2A3B60"/><circle cx="46" cy="49" r="29.500" fill="url(#glow)"/>
  <g>${[0, 1, 2, 3, 4, 5, 6, 7].map((i) => `<circle cx="${(46 + 35.5 * Math.sin((i + 0.5) * 0.7854)).toFixed(1)}" cy="${(49 + 35.5 * Math.cos((i + 0.5) * 0.7854)).toFixed(1)}" r="2" fill="#C8D5EC" stroke="#31436A" stroke-width="0.6"/>`).join('')}</g>
  ${ingot(46, 46)}${ingot(36, 54)}${ingot(56, 54)}${drawCoinHeap(18, 74, 76, 15, 8, 21)}
  <ellipse cx="85" cy="50" rx="9" ry="35" fill="#26344F"/><ellipse cx="82" cy="50" rx="9" ry="35" fill="url(#steel)" stroke="#31436A" stroke-width="1"/>
  <ellipse cx="81" cy="50" rx="5.500" ry="22" fill="url(#door)" stroke="#31436A" stroke-width="0.8"/><ellipse cx="80.500" cy="50" rx="2.800" ry="9" fill="url(#gold)" stroke="#8A5209" stroke-width="0.6"/>
  ${drawCoinHeap(12, 66, 89, 10, 7.5, 33)}${spark(34, 30, 0.8)}${spark(62, 38, 0.5)}`;

/** Puts all six drawings into one picture, three to a row. */
export function drawShopAtlas(): string {
  // The position in this list decides the cell, so reordering it moves drawings within the
  // picture.
  const cells = [stack, stackLarge, bag, safe, chest, vault].map((draw, i) => {
    // Index 4, the chest, gets x 100 and y 100: the middle of the second row.
    const [x, y] = [(i % 3) * 100, Math.floor(i / 3) * 100];
    // The nested svg gives each drawing its own coordinates and by default cuts off what leaves
    // the cell.
    return `<svg x="${x}" y="${y}" width="100" height="100" viewBox="0 0 100 100">${draw()}</svg>`;
  });
  // The size fits three columns and two rows, so a seventh drawing would need a taller picture.
  // Ids count for the whole document, which is why one set of gradients serves all cells.
  return svg(
    300,
    200,
    `<defs>${COIN_DEFS}
    ${linearGradient('gold', [
      [0, '#FFEFA6'],
      [0.45, '#F4BE3A'],
      [1, '#BC770D'],
    ])}
    ${linearGradient(
      'cloth',
      [
        [0, '#EE7261'],
        [0.5, '#D24E3F'],
        [1, '#9A342A'],
      ],
      [0.2, 0, 0.8, 1],
    )}
    ${linearGradient(
      'steel',
      [
        [0, '#A9BBDC'],
        [0.45, '#6E85B2'],
        [1, '#465B87'],
      ],
      [0.1, 0, 0.9, 1],
    )}
    ${linearGradient(
      'door',
      [
        [0, '#8EA3CB'],
        [1, '#556B99'],
      ],
      [0, 0, 1, 1],
    )}
    ${linearGradient('lid', [
      [0, '#B56A32'],
      [1, '#7A4019'],
    ])}${linearGradient('planks', [
      [0, '#A75E2B'],
      [1, '#74390F'],
    ])}
    ${radialGradient('glow', [
      [0, '#FFE79A'],
      [0.6, '#D9962C'],
      [1, '#6A3D10'],
    ])}</defs>${cells.join('')}`,
  );
}
