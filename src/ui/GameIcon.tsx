/*
 * Draws a named icon by looking up its path and handing it to `LineIcon`, which supplies the view
 * box and the stroke settings. Circles and dots that aren't in the path are added as children for
 * two of the names.
 */
import { memo } from 'react';
import { Circle } from 'react-native-svg';
import { LineIcon, type LineIconProps } from './LineIcon';

/**
 * The shared shapes are whole path strings. Each addition to them begins with an absolute `M`, so
 * it starts a new stroke wherever the shape ended.
 */
const SPEAKER = 'M4 9.5v5h3.5L12 18.5v-13L7.5 9.5Z';
const BUBBLE = 'M20 11.5a7.5 7.5 0 0 1-7.5 7.5H9l-4.5 2.5 1-4.6A7.5 7.5 0 0 1 12.5 4 7.5 7.5 0 0 1 20 11.5Z';
const MIC = 'M12 3.5a3 3 0 0 1 3 3v5a3 3 0 0 1-6 0v-5a3 3 0 0 1 3-3ZM6 11.5a6 6 0 0 0 12 0M12 17.5V21M9.5 21h5';

/** Strokes in a view box of 24 by 24 units. */
const PATHS = {
  back: 'M15 5l-7 7 7 7',
  info: 'M12 11v5.5',
  minimize: 'M20 4l-6 6M14 5.5V10h4.5M4 20l6-6M10 18.5V14H5.5',
  trophy: 'M7.5 4h9v6a4.5 4.5 0 0 1-9 0ZM7.5 6H4.5a3.5 3.5 0 0 0 3.6 4M16.5 6h3a3.5 3.5 0 0 1-3.6 4M12 14.5V19M8 20h8',
  plus: 'M12 5v14M5 12h14',
  sound: `${SPEAKER}M15.5 9.5a3.6 3.6 0 0 1 0 5M18 7a7 7 0 0 1 0 10`,
  soundOff: `${SPEAKER}M16 9.5l5 5M21 9.5l-5 5`,
  mic: MIC,
  micOff: `${MIC}M4 4l16 16`,
  emoji: 'M8.3 14a4.2 4.2 0 0 0 7.4 0',
  chat: BUBBLE,
  tableChat: `${BUBBLE}M9 10h7M9 13.5h4`,
  gift: 'M4 8.5h16v4H4ZM5.5 12.5V20h13v-7.5M12 8.5V20M12 8.5C9 8.5 6.8 7.4 7.4 5.5 8 3.6 11 4.5 12 8.5c1-4 4-4.9 4.6-3C17.2 7.4 15 8.5 12 8.5',
  send: 'M21 3.5L3 10.5l7 3.5 3.5 7ZM10 14l11-10.5',
  sortSeries: 'M5 19v-4M10 19v-7M15 19V9M20 19V5',
  sortPairs: 'M5 5h5v5H5ZM14 5h5v5h-5ZM5 14h5v5H5ZM14 14h5v5h-5Z',
  undo: 'M9 5L4 10l5 5M4 10h10.5a5 5 0 0 1 0 10H11',
  check: 'M5 12.5l4.5 4.5L19 7.5',
  returnTile: 'M11 6l-6 6 6 6M5 12h14',
  openSeries: 'M3 7h4.5v10H3ZM9.75 7h4.5v10h-4.5ZM16.5 7H21v10h-4.5Z',
  openPairs: 'M5.5 6.5h5.5v11H5.5ZM13 6.5h5.5v11H13Z',
  close: 'M6 6l12 12M18 6L6 18',
  arrowUp: 'M12 19V5M6 11l6-6 6 6',
  arrowDown: 'M12 5v14M6 13l6 6 6-6',
} as const;

/**
 * Derived from the keys, so a new entry in `PATHS` is a valid name at once, and a name without a
 * path doesn't compile.
 */
export type GameIconName = keyof typeof PATHS;

interface GameIconProps extends LineIconProps {
  name: GameIconName;
}

/** A stroke icon, for the game tables and some other screens. */
export const GameIcon = memo(function GameIcon({ name, color = '#FFFFFF', ...line }: GameIconProps) {
  // The color is needed here as well as in `LineIcon`: outlines inherit the stroke from the
  // surrounding `Svg`, but the dots are filled, and they turn the stroke off so that it doesn't
  // make them larger.
  return (
    <LineIcon d={PATHS[name]} color={color} {...line}>
      {name === 'info' || name === 'emoji' ? <Circle cx={12} cy={12} r={9} /> : null}
      {name === 'info' ? <Circle cx={12} cy={7.6} r={1.4} fill={color} stroke="none" /> : null}
      {name === 'emoji' ? (
        <>
          <Circle cx={9} cy={10} r={1.3} fill={color} stroke="none" />
          <Circle cx={15} cy={10} r={1.3} fill={color} stroke="none" />
        </>
      ) : null}
    </LineIcon>
  );
});
