import { mkdirSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import type { Page } from 'playwright-core';

const FOLDER = join(__dirname, '../../src/assets');

export interface GeneratedPicture {
  /** Path relative to src/assets. The extension determines the format. */
  file: string;
  width: number;
  height: number;
  /** An SVG document with a `viewBox`. It is stretched to the size above. */
  svg: string;
  /** From 0 to 1, only for WebP. */
  quality?: number;
}

/** Renders a drawing in the browser, saves it, and returns the size of the file in bytes. */
export async function save(
  page: Page,
  { file, width, height, svg, quality = 0.86 }: GeneratedPicture,
): Promise<number> {
  const type = file.endsWith('.png') ? 'image/png' : 'image/webp';
  const sized = svg.replace('<svg ', `<svg width="${width}" height="${height}" preserveAspectRatio="none" `);
  const data = await page.evaluate(
    async ([source, w, h, format, grade]) => {
      const image = new Image();
      image.src = URL.createObjectURL(new Blob([source], { type: 'image/svg+xml' }));
      await image.decode();
      const canvas = document.createElement('canvas');
      canvas.width = w;
      canvas.height = h;
      canvas.getContext('2d')!.drawImage(image, 0, 0, w, h);
      return canvas.toDataURL(format, grade).split(',')[1];
    },
    [sized, width, height, type, quality] as const,
  );
  const bytes = Buffer.from(data, 'base64');
  const target = join(FOLDER, file);
  mkdirSync(dirname(target), { recursive: true });
  writeFileSync(target, bytes);
  return bytes.length;
}

export const svg = (width: number, height: number, body: string, x = 0, y = 0) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="${x} ${y} ${width} ${height}">${body}</svg>`;

type Stop = [offset: number, color: string, opacity?: number];
const stops = (list: Stop[]) =>
  list
    .map(([offset, color, opacity = 1]) => `<stop offset="${offset}" stop-color="${color}" stop-opacity="${opacity}"/>`)
    .join('');

/** A gradient, from top to bottom by default. */
export const linearGradient = (id: string, list: Stop[], [x1, y1, x2, y2] = [0, 0, 0, 1]) =>
  `<linearGradient id="${id}" x1="${x1}" y1="${y1}" x2="${x2}" y2="${y2}">${stops(list)}</linearGradient>`;

export const radialGradient = (id: string, list: Stop[], [cx, cy, r] = [0.5, 0.5, 0.5]) =>
  `<radialGradient id="${id}" cx="${cx}" cy="${cy}" r="${r}">${stops(list)}</radialGradient>`;

export const blurFilter = (id: string, deviation: number) =>
  `<filter id="${id}" x="-50%" y="-50%" width="200%" height="200%"><feGaussianBlur stdDeviation="${deviation}"/></filter>`;
