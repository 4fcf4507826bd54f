/*
 * Draws the icons as vector shapes whose size and colour come from props. Each icon except
 * `PlayIcon` hands its path to `LineIcon` as strokes, and some add circles or a second path as
 * children. `PlayIcon` builds its own `Svg`, because its shape is filled. The coordinates belong
 * to a fixed drawing grid, so `size` scales an icon without changes to its path.
 */
import { memo } from 'react';
import { View } from 'react-native';
import Svg, { Circle, Path } from 'react-native-svg';
import { LineIcon } from '../../ui/LineIcon';

interface IconProps {
  size?: number;
  color?: string;
}

/**
 * Makes `color` required for icons without a default, so leaving it out is a type error.
 */
interface ColoredIconProps extends IconProps {
  color: string;
}

const SLATE = '#64748B';
const NAVY = '#1B2A4A';

export const BackIcon = ({ size = 22, color = NAVY }: IconProps) => (
  <LineIcon d="M15 5L8 12L15 19" size={size} color={color} strokeWidth={2.4} />
);

/**
 * The large arc of radius 6 is the glass, and the two short lines below it are the base.
 */
const BULB = 'M9.5 16v-1.6A6 6 0 1 1 14.5 14.4V16ZM9 18h6M10 21h4';
export const BulbIcon = ({ size = 16, color }: ColoredIconProps) => <LineIcon d={BULB} size={size} color={color} />;

/**
 * One downward path serves both states. When `open` is true, half a turn makes it point up.
 */
export const ChevronIcon = ({ size = 16, color = SLATE, open = false }: IconProps & { open?: boolean }) => (
  <View style={{ transform: [{ rotate: open ? '180deg' : '0deg' }] }}>
    <LineIcon d="M6 9L12 15L18 9" size={size} color={color} strokeWidth={2.4} />
  </View>
);

/**
 * The path is only the two hands, which meet at the circle's centre, (12, 12).
 */
export const ClockIcon = ({ size = 14, color = SLATE }: IconProps) => (
  <LineIcon d="M12 7.5V12L15 14" size={size} color={color}>
    <Circle cx={12} cy={12} r={8.5} />
  </LineIcon>
);

export const CloseIcon = ({ size = 16, color = NAVY }: IconProps) => (
  <LineIcon d="M6 6L18 18M18 6L6 18" size={size} color={color} strokeWidth={2.4} />
);

/**
 * The shackle starts and ends at y = 10.5, the top edge of the body, so the two outlines join.
 */
const LOCK =
  'M6.5 10.5H17.5A1.5 1.5 0 0 1 19 12V19A1.5 1.5 0 0 1 17.5 20.5H6.5A1.5 1.5 0 0 1 5 19V12A1.5 1.5 0 0 1 6.5 10.5ZM8.5 10.5V8A3.5 3.5 0 0 1 15.5 8V10.5';
export const LockIcon = ({ size = 16, color = '#FFFFFF' }: IconProps) => (
  <LineIcon d={LOCK} size={size} color={color} strokeWidth={2.2} />
);

/**
 * The arc under the capsule has a radius of 7 and starts at y = 11, so its lowest point is 18,
 * where the stem begins.
 */
const MIC = 'M12 3A3 3 0 0 1 15 6V12A3 3 0 0 1 9 12V6A3 3 0 0 1 12 3ZM19 11A7 7 0 0 1 5 11M12 18V21';
export const MicIcon = ({ size = 12, color = '#047857' }: IconProps) => (
  <LineIcon d={MIC} size={size} color={color} strokeWidth={2.4} />
);

export const NextIcon = ({ size = 18, color = '#FFFFFF' }: IconProps) => (
  <LineIcon d="M5 12H18M13 6L19 12L13 18" size={size} color={color} strokeWidth={2.4} />
);

/**
 * The path holds the front person's shoulders and the visible edge of the person behind. The front
 * head is the circle.
 */
const PEOPLE = 'M3 19A6 5 0 0 1 15 19M16 5.2A3 3 0 0 1 16 10.8M18 14.4C19.8 15.2 20.9 16.8 21 19';
export const PeopleIcon = ({ size = 14, color = SLATE }: IconProps) => (
  <LineIcon d={PEOPLE} size={size} color={color}>
    <Circle cx={9} cy={8} r={3.2} />
  </LineIcon>
);

/**
 * `memo` skips a render while `size` and `color` stay the same.
 */
export const PlayIcon = memo(function PlayIcon({ size = 20, color = '#FFFFFF' }: IconProps) {
  return (
    <Svg width={size} height={size} viewBox="0 0 24 24">
      <Path
        d="M8 6.5V17.5A1 1 0 0 0 9.55 18.34L18.7 12.84A1 1 0 0 0 18.7 11.16L9.55 5.66A1 1 0 0 0 8 6.5Z"
        fill={color}
      />
    </Svg>
  );
});

export const PlusIcon = ({ size = 16, color }: ColoredIconProps) => (
  <LineIcon d="M12 5V19M5 12H19" size={size} color={color} strokeWidth={2.6} />
);

/**
 * The dot is filled and has no stroke, so it keeps its exact radius instead of growing by the
 * line's width.
 */
export const QuestionIcon = ({ size = 18, color }: ColoredIconProps) => (
  <LineIcon d="M9.4 9.3A2.7 2.7 0 1 1 14.6 10.3C14.1 11.7 12 12 12 14.3" size={size} color={color} strokeWidth={2.2}>
    <Circle cx={12} cy={12} r={9.5} />
    <Circle cx={12} cy={17.4} r={1.3} fill={color} stroke="none" />
  </LineIcon>
);

/**
 * The bowl ends at y = 9 + 5 = 14, where the stem starts.
 */
const TROPHY = 'M7 4H17V9A5 5 0 0 1 7 9ZM7 5H4C4 8 5 9.8 7 10M17 5H20C20 8 19 9.8 17 10M12 14V21M8 21H16';
export const TrophyIcon = ({ size = 20, color }: ColoredIconProps) => <LineIcon d={TROPHY} size={size} color={color} />;

/**
 * Shared by the outline and the dot of `WarnIcon`, which takes no colour from its caller.
 */
const AMBER = '#D97706';
export const WarnIcon = ({ size = 20 }: { size?: number }) => (
  <LineIcon d="M12 3.5L2.8 19.5H21.2Z" size={size} color={AMBER}>
    <Path d="M12 10V14.5" strokeWidth={2.2} />
    <Circle cx={12} cy={17} r={1.2} fill={AMBER} stroke="none" />
  </LineIcon>
);
