import { swell } from '../ui/cycle';

/** The middles of the lamps along the band on the front of the podium, from right to left. */
export const LAMPS = [
  [274.5, 211.9],
  [263.5, 215.3],
  [249.4, 218.1],
  [232.8, 220.2],
  [214.3, 221.6],
  [195, 222],
  [175.7, 221.6],
  [157.2, 220.2],
  [140.6, 218.1],
  [126.5, 215.3],
  [115.5, 211.9],
] as const;

/** The part of the ring's box that they light up. */
export const LAMP_BOX = { left: 103, top: 200, width: 184, height: 34 };

// A light runs along the lamps, though none of them moves: three pictures of the whole row, each strongest at other
// lamps, swell one after another. Eleven lamps of their own would cost every frame four times as much.

export const LAMP_PICTURES = 3;
const PERIOD = 1500;
/** How much later the light reaches the next lamp. */
const NEXT_LAMP = 140;

/** How strongly a lamp is drawn in one of the pictures. */
export const lampShare = (picture: number, lamp: number): number =>
  swell((lamp * NEXT_LAMP) / PERIOD - picture / LAMP_PICTURES + 0.5);

export const lampLoop = (picture: number) => ({
  period: PERIOD,
  delay: PERIOD * (0.05 + picture / LAMP_PICTURES),
});

/** The strength of a whole picture. */
export const lampPose = (p: number) => {
  'worklet';
  return { opacity: swell(p) };
};
