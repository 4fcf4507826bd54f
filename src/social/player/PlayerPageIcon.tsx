/*
 * Draws a named outline icon by looking up its SVG path and handing it, with the caller's size,
 * colour and stroke, to `LineIcon`.
 */
import { LineIcon, type LineIconProps } from '../../ui/LineIcon';

/**
 * The body of the padlock without its shackle. `unlock` appends an open shackle to it.
 */
const LOCK =
  'M6.5 10.5h11a1.5 1.5 0 0 1 1.5 1.5v6.5a1.5 1.5 0 0 1-1.5 1.5h-11A1.5 1.5 0 0 1 5 18.5V12a1.5 1.5 0 0 1 1.5-1.5Z';

/**
 * Each dot of `more` is a line just 0.01 long, so its visible size depends on the stroke width.
 */
const PATHS = {
  crown: 'M5 18.5h14l1.8-10.2-4.9 3.9L12 5.5l-3.9 6.7-4.9-3.9Z',
  more: 'M12 5v.01M12 12v.01M12 19v.01',
  pin: 'M12 21c-4.5-4.6-6.5-7.8-6.5-11a6.5 6.5 0 0 1 13 0c0 3.2-2 6.4-6.5 11ZM12 7.7a2.3 2.3 0 1 0 0 4.6 2.3 2.3 0 0 0 0-4.6',
  share: 'M12 15V4M7.5 8 12 3.5 16.5 8M5 12.5V19a1.5 1.5 0 0 0 1.5 1.5h11A1.5 1.5 0 0 0 19 19v-6.5',
  flag: 'M6 21V4M6 5c4-2.4 7 2.2 12 0v9c-5 2.2-8-2.4-12 0',
  block: 'M12 3.5a8.5 8.5 0 1 0 0 17 8.5 8.5 0 0 0 0-17M6 6l12 12',
  unlock: `${LOCK}M8 10.5V8a4 4 0 0 1 7.6-1.7`,
} as const;

export type PlayerPageIconName = keyof typeof PATHS;

/** The icons that only a player's profile uses. */
export const PlayerPageIcon = ({ name, ...look }: LineIconProps & { name: PlayerPageIconName }) => (
  <LineIcon {...look} d={PATHS[name]} />
);
