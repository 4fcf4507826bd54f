/*
 * Draws the call screen's icons as single SVG paths on a grid of 24 by 24 units, scaled to the
 * requested size and painted in one colour.
 */
import Svg, { Path } from 'react-native-svg';

const HANDSET =
  'M6.6 3.5h3l1.6 4.2-2 1.5a13 13 0 0 0 5.6 5.6l1.5-2 4.2 1.6v3a2 2 0 0 1-2.2 2A17 17 0 0 1 4.6 5.7a2 2 0 0 1 2-2.2Z';
/**
 * Shared by the plain and the crossed-out icon. The latter appends `M4 4l16 16`, which lifts the
 * pen and draws a separate diagonal from (4, 4) to (20, 20).
 */
const MIC = 'M12 3.5a3 3 0 0 1 3 3v5a3 3 0 0 1-6 0v-5a3 3 0 0 1 3-3ZM6 11.5a6 6 0 0 0 12 0M12 17.5V21';
const SPEAKER = 'M4 9.5v5h3.5L12 18.5v-13L7.5 9.5Z';
const CAMERA =
  'M4.5 6.5h9a1.5 1.5 0 0 1 1.5 1.5v8a1.5 1.5 0 0 1-1.5 1.5h-9A1.5 1.5 0 0 1 3 16V8a1.5 1.5 0 0 1 1.5-1.5ZM15 11l6-3.5v9L15 13';

const PATHS = {
  phone: HANDSET,
  hangup:
    'M12 9c4.2 0 7.4 1.2 9.2 3 .8.8.7 2-.2 2.8l-1.6 1.3c-.7.6-1.7.6-2.4 0l-1.7-1.4c-.5-.4-.7-1-.6-1.6l.1-.9a13 13 0 0 0-5.6 0l.1.9c.1.6-.1 1.2-.6 1.6L7 16.1c-.7.6-1.7.6-2.4 0L3 14.8c-.9-.8-1-2-.2-2.8C4.6 10.2 7.8 9 12 9Z',
  mic: MIC,
  micOff: `${MIC}M4 4l16 16`,
  speaker: `${SPEAKER}M15.5 9.5a3.6 3.6 0 0 1 0 5M18 7a7 7 0 0 1 0 10`,
  speakerOff: `${SPEAKER}M16 9.5l5 5M21 9.5l-5 5`,
  cam: CAMERA,
  camOff: `${CAMERA}M4 4l16 16`,
  flip: 'M4 11a8 8 0 0 1 14-4.5L20 9M20 4v5h-5M20 13a8 8 0 0 1-14 4.5L4 15M4 20v-5h5',
  down: 'M6 9.5l6 6 6-6',
} as const;

/**
 * Derived from the keys above, so a new path becomes a valid name without a change here.
 */
export type CallIconName = keyof typeof PATHS;

export function CallIcon({
  name,
  size = 26,
  color = '#FFFFFF',
}: {
  name: CallIconName;
  size?: number;
  color?: string;
}) {
  // The hang-up shape is a solid outline, so it is filled and gets a thinner stroke. The others
  // are line drawings that a fill would turn into blobs. Stroke widths are in grid units: at size
  // 48, 1.9 becomes 3.8.
  const filled = name === 'hangup';
  return (
    <Svg width={size} height={size} viewBox="0 0 24 24">
      <Path
        d={PATHS[name]}
        fill={filled ? color : 'none'}
        stroke={color}
        strokeWidth={filled ? 1.2 : 1.9}
        strokeLinecap="round"
        strokeLinejoin="round"
      />
    </Svg>
  );
}
