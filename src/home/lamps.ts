import { riseAndFall } from '../ui/cycle';

/** Centres of the lamps along the front of the podium, from right to left, each as x and y. */
export const PODIUM_LAMP_CENTRES = [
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

/** The area of the carousel that the lamps light up. */
export const LAMP_ROW_BOX = { left: 103, top: 200, width: 184, height: 34 };

// A light seems to run along the lamps, though nothing moves. Three pictures of the whole row fade in and out in turn,
// and each shows other lamps at their brightest. That way, only three views are animated instead of eleven.

export const LAMP_PICTURE_COUNT = 3;
const PERIOD = 1500;
/** Milliseconds until the light reaches the next lamp. */
const NEXT_LAMP = 140;

/** Opacity of a lamp in one of the pictures. */
export const lampOpacity = (picture: number, lamp: number): number =>
  riseAndFall((lamp * NEXT_LAMP) / PERIOD - picture / LAMP_PICTURE_COUNT + 0.5);

export const getLampPictureTiming = (picture: number) => ({
  period: PERIOD,
  delay: PERIOD * (0.05 + picture / LAMP_PICTURE_COUNT),
});

/** Opacity of a whole picture. `p` is the progress through its period, from 0 to 1. */
export const lampFadePose = (p: number) => {
  'worklet';
  return { opacity: riseAndFall(p) };
};
