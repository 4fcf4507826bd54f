/*
 * React drawings of the app's gifts become static SVG text here, one picture per gift id, ready
 * for `save` to paint. The ids come from the looks, so a gift without a look gets no picture.
 */
import './svgTags';
import { type ComponentType, createElement, type ReactElement } from 'react';
import { CAFE_GIFT_DRAWINGS, DATE_GIFT_DRAWINGS, TINTED_GIFT_DRAWINGS } from '../../src/table/gifts/giftArt/drawings';
import { CLASSIC_GIFT_LOOKS, DATE_GIFT_LOOKS } from '../../src/table/gifts/giftArt/looks';
import type { GeneratedPicture } from './paint';

// react-dom comes without types.
const { renderToStaticMarkup }: { renderToStaticMarkup(drawing: ReactElement): string } = require('react-dom/server');

const looks = { ...CLASSIC_GIFT_LOOKS, ...DATE_GIFT_LOOKS };
export const GIFT_IDS = Object.keys(looks);

/** The gifts as they appear at tables, rendered with the app's own components. */
export const drawGiftPictures = (): GeneratedPicture[] =>
  GIFT_IDS.map((id) => {
    // The first table that has the id wins. An id in none of them gets past the cast as undefined
    // and fails when rendered.
    const Drawing = (CAFE_GIFT_DRAWINGS[id] ?? DATE_GIFT_DRAWINGS[id] ?? TINTED_GIFT_DRAWINGS[id]) as ComponentType<{
      size: number;
      color: string;
    }>;
    // Size 1 gives the opening tag a known text for `replace` to find. Those attributes must go,
    // because `save` adds its own width and height, and XML rejects a repeated attribute.
    const markup = renderToStaticMarkup(createElement(Drawing, { size: 1, color: looks[id].tone }));
    return {
      file: `gifts/${id}.webp`,
      width: 288,
      height: 288,
      quality: 0.9,
      svg: markup.replace('<svg width="1" height="1"', '<svg xmlns="http://www.w3.org/2000/svg"'),
    };
  });
