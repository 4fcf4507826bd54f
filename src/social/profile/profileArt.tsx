/*
 * Draws the profile's icons and achievement medals as SVG. Both components use the same paths,
 * drawn in a square of 24 units, and treat the star separately because it is filled while the
 * others are stroked. A medal is stacked from back to front, with the wreath first, then the two
 * shields and the icon, so the order of its elements matters.
 */
import { useId } from 'react';
import Svg, { Circle, Defs, G, LinearGradient, Path, Stop } from 'react-native-svg';
import { LineIcon } from '../../ui/LineIcon';
import { colors } from '../../ui/theme';

const STAR = 'M12 2.6 L14.9 8.7 L21.6 9.6 L16.7 14.2 L17.9 20.9 L12 17.7 L6.1 20.9 L7.3 14.2 L2.4 9.6 L9.1 8.7 Z';

/**
 * The keys also form the icon name type, so a new entry here can be used by both components at
 * once.
 */
const LINES = {
  trophy:
    'M7 4 H17 V9.5 A5 5 0 0 1 7 9.5 Z M7 6 H4 C4 9.4 5.2 11 7.6 11.3 M17 6 H20 C20 9.4 18.8 11 16.4 11.3 M12 14.5 V18 M8 20.5 H16 M9.5 20.5 C9.5 18.8 10.4 18 12 18 C13.6 18 14.5 18.8 14.5 20.5',
  chat: 'M4 6.5 A2.5 2.5 0 0 1 6.5 4 H17.5 A2.5 2.5 0 0 1 20 6.5 V13.5 A2.5 2.5 0 0 1 17.5 16 H10 L5.5 20 V16 A2.5 2.5 0 0 1 4 13.5 Z M8.5 8.8 H15.5 M8.5 11.8 H13',
  up: 'M12 20 V5 M5.5 11.5 L12 5 L18.5 11.5',
  camera:
    'M4 8.5 A2 2 0 0 1 6 6.5 H8 L9.6 4.5 H14.4 L16 6.5 H18 A2 2 0 0 1 20 8.5 V17 A2 2 0 0 1 18 19 H6 A2 2 0 0 1 4 17 Z M12 9.3 A3.3 3.3 0 1 0 12 15.9 A3.3 3.3 0 1 0 12 9.3',
  plus: 'M12 5 V19 M5 12 H19',
  pin: 'M12 21 C7.5 16.4 5.5 13.2 5.5 10 A6.5 6.5 0 0 1 18.5 10 C18.5 13.2 16.5 16.4 12 21 Z M12 7.7 A2.3 2.3 0 1 0 12 12.3 A2.3 2.3 0 1 0 12 7.7',
  edit: 'M4.5 19.5 L5.3 15.6 L15.8 5.1 A2.1 2.1 0 0 1 18.9 8.2 L8.4 18.7 Z M13.8 7.1 L16.9 10.2',
  link: 'M10 14 A4 4 0 0 0 15.7 14 L18.8 10.9 A4 4 0 0 0 13.1 5.2 L11.9 6.4 M14 10 A4 4 0 0 0 8.3 10 L5.2 13.1 A4 4 0 0 0 10.9 18.8 L12.1 17.6',
  logout: 'M10 4.5 H6.5 A2 2 0 0 0 4.5 6.5 V17.5 A2 2 0 0 0 6.5 19.5 H10 M15 8 L19 12 L15 16 M19 12 H9.5',
  chevron: 'M9.5 6 L15.5 12 L9.5 18',
};

export type ProfileIconName = 'star' | keyof typeof LINES;

interface PIconProps {
  name: ProfileIconName;
  color?: string;
  size?: number;
  strokeWidth?: number;
}

/** One of the icons on the player's own profile. */
export function PIcon({ name, color = colors.primaryDark, size = 18, strokeWidth = 1.8 }: PIconProps) {
  // Past this check only the star is left. Inside it, TypeScript knows that `name` is a key of
  // `LINES`.
  if (name !== 'star') return <LineIcon size={size} color={color} strokeWidth={strokeWidth} d={LINES[name]} />;
  return (
    <Svg width={size} height={size} viewBox="0 0 24 24">
      <Path d={STAR} fill={color} stroke={color} strokeWidth={1} strokeLinejoin="round" />
    </Svg>
  );
}

/**
 * Both shields use the medal's 100-unit box. The inner one is smaller on all sides, which leaves a
 * metal rim around it.
 */
const SHIELD = 'M50 17 L75 26 V49 C75 65 64 76 50 83 C36 76 25 65 25 49 V26 Z';
const INNER_SHIELD = 'M50 25 L68 31.5 V49 C68 61 60 69 50 74.5 C40 69 32 61 32 49 V31.5 Z';
/** Position and rotation of each leaf in one half of the wreath, from the bottom up. */
const LEAVES = Array.from({ length: 6 }, (_, leaf) => {
  // Runs from 112 to 222 degrees in steps of 22, converted to radians.
  const angle = (Math.PI * (112 + 22 * leaf)) / 180;
  // SVG's y axis points down, so 112 degrees lies to the left of the bottom. The first leaf lands
  // at 33.9, 90.0 with a rotation of 174.
  const x = 50 + 43 * Math.cos(angle);
  const y = 52 + 41 * Math.sin(angle);
  return `translate(${x.toFixed(1)} ${y.toFixed(1)}) rotate(${(112 + 22 * leaf + 62).toFixed(0)})`;
});
/**
 * Centred on the origin, so each leaf turns around its own middle before it is moved into place.
 */
const LEAF = 'M0 -8.5 C5.2 -4.5 5.2 4.5 0 8.5 C-5.2 4.5 -5.2 -4.5 0 -8.5 Z';

/**
 * Light, middle and dark, in the order the medal unpacks them.
 */
const GOLD = ['#FFF3B4', '#E7B347', '#AB701B'];
const GREY = ['#F3F6FC', '#AAB7CC', '#64748B'];

interface ProfileMedalProps {
  icon: ProfileIconName;
  size?: number;
  /** Whether the achievement hasn't been earned yet. */
  muted?: boolean;
}

/** The medal for an achievement: a shield in a wreath. */
export function ProfileMedal({ icon, size = 52, muted = false }: ProfileMedalProps) {
  // Several medals can be on screen together, so each needs its own gradient id; with a shared
  // one, a grey medal could pick up the gold gradient.
  const id = useId();
  const [light, mid, dark] = muted ? GREY : GOLD;
  const metal = `url(#${id})`;
  // Used twice: as it is for the left half, and mirrored for the right. The matrix maps x to 100 -
  // x, so a leaf at 33.9 reappears at 66.1.
  const wreath = LEAVES.map((transform) => <Path key={transform} d={LEAF} transform={transform} fill={metal} />);
  // The icon is drawn in a square of 24 units. Scaled by 1.583, it takes up 38 of this SVG's 100 units.
  return (
    <Svg width={size} height={size} viewBox="0 0 100 100">
      <Defs>
        <LinearGradient id={id} x1="0" y1="0" x2="1" y2="1">
          <Stop offset={0} stopColor={light} />
          <Stop offset={0.5} stopColor={mid} />
          <Stop offset={1} stopColor={dark} />
        </LinearGradient>
      </Defs>
      {wreath}
      <G transform="matrix(-1 0 0 1 100 0)">{wreath}</G>
      <Circle cx={50} cy={94} r={3.4} fill={mid} />
      <Path d={SHIELD} fill={metal} />
      <Path d={INNER_SHIELD} fill={dark} stroke={light} strokeWidth={1.6} strokeLinejoin="round" />
      <G transform="translate(31 30) scale(1.583)">
        {icon === 'star' ? (
          <Path d={STAR} fill={light} />
        ) : (
          <Path
            d={LINES[icon]}
            fill="none"
            stroke={light}
            strokeWidth={2}
            strokeLinecap="round"
            strokeLinejoin="round"
          />
        )}
      </G>
    </Svg>
  );
}
