/*
 * Supplies small icons as components that put default sizes, colours and strokes in front of two
 * shared drawing components. `GameIcon` gets a picture by name, and `LineIcon` gets a path. In the
 * one-shape icons, the caller's props are spread last, so whatever the caller passes replaces the
 * default. Icons made of several shapes take `size` and `color` apart instead, because the same
 * colour also has to reach a shape inside. Paths are drawn on a grid of 24 × 24, whatever the
 * final size.
 */
import Svg, { Circle, Path } from 'react-native-svg';
import { GameIcon } from '../../ui/GameIcon';
import { LineIcon, type LineIconProps } from '../../ui/LineIcon';

interface SwitchIconProps extends LineIconProps {
  /** Whether to draw the icon for "off" */
  off?: boolean;
}

export const ChatIcon = (props: LineIconProps) => <GameIcon name="tableChat" size={18} {...props} />;
export const CheckIcon = (props: LineIconProps) => (
  <GameIcon name="check" size={13} color="#2B1A00" strokeWidth={3} {...props} />
);
export const CloseIcon = (props: LineIconProps) => <GameIcon name="close" size={14} strokeWidth={2.4} {...props} />;
export const SendIcon = (props: LineIconProps) => <GameIcon name="send" size={18} strokeWidth={2.2} {...props} />;
/**
 * `off` is taken out of the props here, so it chooses the picture and isn't passed on to
 * `GameIcon`.
 */
export const MicIcon = ({ off = false, ...props }: SwitchIconProps) => (
  <GameIcon name={off ? 'micOff' : 'mic'} size={18} strokeWidth={2.2} {...props} />
);
export const SpeakerIcon = ({ off = false, ...props }: SwitchIconProps) => (
  <GameIcon name={off ? 'soundOff' : 'sound'} size={18} {...props} />
);

export const ArrowRightIcon = (props: LineIconProps) => (
  <LineIcon d="M4 12h15M13 6l6 6-6 6" size={12} color="#6366F1" strokeWidth={2.6} {...props} />
);

/**
 * The face is a circle of radius 8 around (12, 13), one unit below the middle of the grid, which
 * leaves space for the button at y = 2.
 */
const CLOCK = 'M12 5a8 8 0 1 0 0 16 8 8 0 0 0 0-16ZM12 9v4l2.8 2M9.5 2h5';
export const ClockIcon = (props: LineIconProps) => (
  <LineIcon d={CLOCK} size={15} color="#4F46E5" strokeWidth={2.2} {...props} />
);

const PEOPLE =
  'M9 4.8a3.2 3.2 0 1 0 0 6.4 3.2 3.2 0 0 0 0-6.4ZM3 20a6 6 0 0 1 12 0M15.6 5a3.2 3.2 0 0 1 0 6M17.6 14.5A6 6 0 0 1 21 20';
export const PeopleIcon = (props: LineIconProps) => (
  <LineIcon d={PEOPLE} size={12} color="#E2E8F0" strokeWidth={2.2} {...props} />
);

/**
 * The second arrow is the first one turned by half a circle around (12, 12): (20, 10.5) becomes
 * (4, 13.5). A change to one half needs the same change in the other.
 */
const REFRESH =
  'M20 10.5A8.2 8.2 0 0 0 5.6 7L3.5 9.4M3.5 4.2v5.2h5.2M4 13.5A8.2 8.2 0 0 0 18.4 17l2.1-2.4M20.5 19.8v-5.2h-5.2';
export const RefreshIcon = (props: LineIconProps) => (
  <LineIcon d={REFRESH} size={11} color="#4F46E5" strokeWidth={2.6} {...props} />
);

const TOMB = 'M6.5 20V10a5.5 5.5 0 0 1 11 0v10M3.5 20.5h17M12 8.5v7M9.6 11h4.8';
export const TombIcon = (props: LineIconProps) => (
  <LineIcon d={TOMB} size={13} color="#CBD5E1" strokeWidth={2.2} {...props} />
);

const EYE = 'M2.5 12S6 5.5 12 5.5 21.5 12 21.5 12 18 18.5 12 18.5 2.5 12 2.5 12Z';
/**
 * `EYE` ends with a closed outline, so what is appended has to start with its own `M`.
 */
const OPEN_EYE = `${EYE}M12 9a3 3 0 1 0 0 6 3 3 0 0 0 0-6Z`;
const CLOSED_EYE = `${EYE}M4.5 4l15 16`;
export const EyeIcon = ({ off = false, ...props }: SwitchIconProps) => (
  <LineIcon d={off ? CLOSED_EYE : OPEN_EYE} size={17} color="#FFFFFF" strokeWidth={2} {...props} />
);

const BALLOT = 'M4 13.5h16V20H4ZM2.8 13.5h18.4M7.5 13.5V4h9v9.5';
/**
 * The tick stays within the paper, which spans 7.5 to 16.5 across and 4 to 13.5 down.
 */
const MARKED_BALLOT = `${BALLOT}M9.8 8.6l1.6 1.6 2.9-3`;
export const VoteIcon = ({ check = true, ...props }: LineIconProps & { check?: boolean }) => (
  <LineIcon d={check ? MARKED_BALLOT : BALLOT} size={18} color="#FFFFFF" strokeWidth={2.2} {...props} />
);

export const MoonIcon = ({ size = 14, color = '#FDA4AF' }: Omit<LineIconProps, 'strokeWidth'>) => (
  <Svg width={size} height={size} viewBox="0 0 24 24">
    <Path d="M20.5 14.6A8.8 8.8 0 1 1 9.4 3.5a7.2 7.2 0 0 0 11.1 11.1Z" fill={color} />
  </Svg>
);

/**
 * The rays start 7.6 from the centre, which leaves a gap around the disc of radius 4.8.
 */
const RAYS =
  'M12 2v2.4M12 19.6V22M2 12h2.4M19.6 12H22M4.9 4.9l1.7 1.7M17.4 17.4l1.7 1.7M4.9 19.1l1.7-1.7M17.4 6.6l1.7-1.7';
export const SunIcon = ({ size = 14, color = '#FDBA74', strokeWidth = 2 }: LineIconProps) => (
  <LineIcon d={RAYS} size={size} color={color} strokeWidth={strokeWidth}>
    <Circle cx={12} cy={12} r={4.8} fill={color} stroke="none" />
  </LineIcon>
);

/**
 * The round head is centred on (12, 9.9), where `PinIcon` puts its dot. With a `fill`, `color`
 * paints that dot instead of the outline.
 */
const PIN = 'M12 21.5s7-6.2 7-11.6a7 7 0 0 0-14 0c0 5.4 7 11.6 7 11.6Z';
/** Has no outline if it has a `fill`. */
export const PinIcon = ({
  size = 13,
  color = '#4F46E5',
  strokeWidth = 2.4,
  fill,
}: LineIconProps & { fill?: string }) => (
  <LineIcon size={size} color={fill ? 'none' : color} strokeWidth={strokeWidth}>
    <Path d={PIN} fill={fill ?? 'none'} />
    <Circle cx={12} cy={9.9} r={2.6} fill={fill ? color : 'none'} />
  </LineIcon>
);

const BUBBLE = 'M20 11.5a7.5 7.5 0 0 1-7.5 7.5H9l-4.5 2.5 1-4.6A7.5 7.5 0 0 1 12.5 4 7.5 7.5 0 0 1 20 11.5Z';
export const QuestionIcon = ({ size = 18, color = '#FFFFFF' }: Omit<LineIconProps, 'strokeWidth'>) => (
  <LineIcon d={BUBBLE} size={size} color={color} strokeWidth={2}>
    <Path d="M10.3 9.6a2.3 2.3 0 1 1 3.4 2c-.8.4-1.2.9-1.2 1.6" strokeWidth={1.9} />
    <Circle cx={12.5} cy={15.6} r={1.1} fill={color} stroke="none" />
  </LineIcon>
);

interface SearchIconProps extends LineIconProps {
  /** The handle's colour, if it differs */
  handle?: string;
}

/**
 * `handle` has to come after `color`, since its default reads it.
 */
export const SearchIcon = ({ size = 16, color = '#FFFFFF', strokeWidth = 2.4, handle = color }: SearchIconProps) => (
  <LineIcon size={size} color={color} strokeWidth={strokeWidth}>
    <Circle cx={10.5} cy={10.5} r={6.5} />
    <Path d="M15.4 15.4L21 21" stroke={handle} />
  </LineIcon>
);
