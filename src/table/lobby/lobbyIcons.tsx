/*
 * Draws the small vector icons of the lobby with react-native-svg. Most exports hand path data to
 * `Line`, which strokes it, or to `Filled`, which fills it, and both put the result into `Frame`,
 * a square drawing 24 units wide. Icons that need several layers or fixed colours build their
 * paths inside `Frame` themselves, while the plain crown and the die face bring their own view
 * boxes. An icon's defaults come before the spread props, so a caller can replace size and stroke
 * width. Nothing here keeps state.
 */
import type { ReactNode } from 'react';
import Svg, { Circle, G, Path } from 'react-native-svg';
import { dot } from '../gameGlyphs';
import { NAVY } from './lobbyLooks';

interface IconProps {
  size?: number;
  /**
   * Required, because the paths take their colour from this prop alone. `SendIcon` loosens this
   * and falls back to white.
   */
  color: string;
}

interface LineIconProps extends IconProps {
  /** Stroke width, in a drawing 24 units wide. */
  width?: number;
}

interface FrameProps {
  size: number;
  children: ReactNode;
}

/** Stops browsers from shrinking the icon when a long text is beside it. */
const NO_SHRINK = { flexShrink: 0 };

/**
 * `fill="none"` is inherited by the paths and circles inside. Without it, SVG's default black fill
 * would cover outlines that set only a stroke.
 */
const Frame = ({ size, children }: FrameProps) => (
  <Svg width={size} height={size} viewBox="0 0 24 24" fill="none" style={NO_SHRINK}>
    {children}
  </Svg>
);

interface LineProps extends LineIconProps {
  d: string;
}

/**
 * These defaults also apply when a caller passes `undefined` explicitly, since the spread then
 * overwrites the icon's own default. For example, `CheckIcon` with `size={undefined}` is drawn at
 * 18, not at 12.
 */
const Line = ({ d, size = 18, color, width = 2.3 }: LineProps) => (
  <Frame size={size}>
    <Path d={d} stroke={color} strokeWidth={width} strokeLinecap="round" strokeLinejoin="round" />
  </Frame>
);

const Filled = ({ d, size = 18, color }: IconProps & { d: string }) => (
  <Frame size={size}>
    {/* A thin stroke of the same colour rounds the corners. */}
    <Path d={d} fill={color} stroke={color} strokeWidth={1} strokeLinejoin="round" />
  </Frame>
);

/**
 * Starts with its own move command, so it can be appended to a circle's path. The last piece is a
 * stroke only 0.1 units long, which the round line caps turn into the dot of the question mark.
 */
const QUESTION = 'M9.2 9.5a2.9 2.9 0 1 1 4.3 2.6c-1 .6-1.5 1.1-1.5 2.1M12 17.4v.1';

/** The corners of one gear tooth: distance from the centre, and angle from the tooth's middle in 32nds of a turn. */
const TOOTH = [
  [7.3, -1.3],
  [9.9, -0.8],
  [9.9, 0.8],
  [7.3, 1.3],
];
/**
 * Outline of the gear as 8 teeth with 4 corners each, 32 points joined by line commands. It has
 * neither the opening `M` nor the closing `Z`, so `GearIcon` adds both. From one tooth's last
 * corner at 1.3 to the next tooth's first at 4 - 1.3 = 2.7, the line runs along the gear's body.
 */
const COG = Array.from({ length: 8 }, (_, tooth) =>
  TOOTH.map(([distance, aside]) => {
    // Teeth are 4/32 of a turn apart, and `aside` shifts a corner from the middle of its tooth.
    // Dividing by 16 and multiplying by π equals 32nds of a full turn of 2π.
    const radians = ((4 * tooth + aside) / 16) * Math.PI;
    // Sine goes to x and minus cosine to y, so angle 0 points up and the teeth follow clockwise.
    // The first corner, 7.3 and -1.3, becomes "10.16 4.94".
    return `${(12 + distance * Math.sin(radians)).toFixed(2)} ${(12 - distance * Math.cos(radians)).toFixed(2)}`;
  }).join('L'),
).join('L');

export const BackIcon = (props: LineIconProps) => <Line d="M15 4.5L7.5 12l7.5 7.5" size={18} width={2.8} {...props} />;
export const CheckIcon = (props: LineIconProps) => <Line d="M4.5 12.8l5 5L19.5 7" size={12} width={3.4} {...props} />;
export const ClockIcon = (props: LineIconProps) => (
  <Line d={`${dot(12, 12, 9)}M12 7v5.3l3.4 2.1`} size={12} width={2.4} {...props} />
);
export const EyeOffIcon = (props: LineIconProps) => (
  <Line
    d={`M2.5 12C4.4 8.2 7.9 6 12 6s7.6 2.2 9.5 6c-1.9 3.8-5.4 6-9.5 6s-7.6-2.2-9.5-6Z${dot(12, 12, 2.7)}M4.5 20.5l15-17`}
    size={12}
    {...props}
  />
);
export const FlagIcon = (props: LineIconProps) => (
  <Line d="M5.5 21.5v-19M5.5 4h13l-3.4 4.8 3.4 4.8h-13" size={12} width={2.6} {...props} />
);
export const GearIcon = (props: LineIconProps) => (
  <Line d={`M${COG}Z${dot(12, 12, 3.2)}`} size={20} width={2} {...props} />
);
export const HelpIcon = (props: LineIconProps) => (
  <Line d={`${dot(12, 12, 9)}${QUESTION}`} size={18} width={2.2} {...props} />
);
export const InviteIcon = (props: LineIconProps) => (
  <Line d={`${dot(9.5, 7.8, 3.9)}M2.5 20.5c.3-4.2 3-6.5 7-6.5s6.7 2.3 7 6.5M19 6.5v6M16 9.5h6`} size={20} {...props} />
);
export const InviteIcon2 = (props: LineIconProps) => (
  <Line
    d={`${dot(10, 7.5, 4)}M15 14.3c-1.4-.8-3-1.3-5-1.3-4.4 0-7.5 2.6-7.5 7.5H13M18.5 14.5v6.5M15.2 17.8h6.6`}
    size={18}
    {...props}
  />
);
export const LensIcon = (props: LineIconProps) => (
  <Line d={`${dot(10.3, 10.3, 6.8)}M15.4 15.4l5.6 5.6`} size={11} width={3} {...props} />
);
export const MinimizeIcon = (props: LineIconProps) => (
  <Line d="M14 3.5V10h6.5M21 3l-7 7M10 20.5V14H3.5M3 21l7-7" size={16} width={2.5} {...props} />
);
export const PencilIcon = (props: LineIconProps) => (
  <Line
    d="M3.8 20.2l1-5L15.9 4.1a2.2 2.2 0 0 1 3.1 0l.9.9a2.2 2.2 0 0 1 0 3.1L8.8 19.2ZM13.6 6.4l4 4"
    size={11}
    width={2.6}
    {...props}
  />
);
export const PeopleIcon = (props: LineIconProps) => (
  <Line
    d={`${dot(9, 8, 3.8)}M2 20.3c.3-4 3-6.3 7-6.3s6.7 2.3 7 6.3M15.6 4.4a3.8 3.8 0 0 1 0 7.2M18.6 14.6c2 .9 3.2 2.8 3.4 5.7`}
    size={13}
    width={2.2}
    {...props}
  />
);
export const PlusIcon = (props: LineIconProps) => <Line d="M12 4.5v15M4.5 12h15" size={20} width={2.6} {...props} />;
export const QuestionIcon = (props: LineIconProps) => (
  <Line d="M7.5 8.2a4.6 4.6 0 1 1 7 3.9c-1.7 1-2.5 1.9-2.5 3.6M12 20.4v.1" size={17} width={2.8} {...props} />
);
export const RulesIcon = (props: LineIconProps) => (
  <Line d={`${dot(12, 12, 10)}${QUESTION}`} size={18} width={2} {...props} />
);
/**
 * Each track has a gap around its hollow knob, so the line doesn't show through. In the top row
 * the knob covers 11.9 to 17.1, and the track stops at 11.5 and resumes at 17.5. When a knob
 * moves, its gap must move too.
 */
export const SlidersIcon = (props: LineIconProps) => (
  <Line
    d={`M3 6h8.5M17.5 6H21M3 12h2.5M11.5 12H21M3 18h10.5M19.5 18H21${dot(14.5, 6, 2.6)}${dot(8.5, 12, 2.6)}${dot(16.5, 18, 2.6)}`}
    size={18}
    width={2.1}
    {...props}
  />
);
export const UsersIcon = (props: LineIconProps) => (
  <Line
    d={`${dot(7.8, 8.2, 3.3)}${dot(17, 9.2, 2.7)}M1.8 19.5c0-3.7 2.4-5.8 6-5.8s6 2.1 6 5.8ZM16.8 14.8c3.2 0 5.4 1.6 5.4 4.7h-4.4`}
    size={13}
    width={2.2}
    {...props}
  />
);

export const MenuDotsIcon = (props: IconProps) => (
  <Filled d={`${dot(12, 5, 1.7)}${dot(12, 12, 1.7)}${dot(12, 19, 1.7)}`} size={18} {...props} />
);
/**
 * One large arc of radius 9.2 draws the outer edge, and an arc of radius 7.3 returns to the
 * starting point and cuts out the crescent.
 */
export const MoonIcon = (props: IconProps) => (
  <Filled d="M20.5 14.8A9.2 9.2 0 1 1 9.2 3.5a7.3 7.3 0 0 0 11.3 11.3Z" size={11} {...props} />
);
export const PlayIcon = (props: IconProps) => <Filled d="M7 4.5v15l12.5-7.5Z" size={14} {...props} />;
export const SparkIcon = (props: IconProps) => (
  <Filled
    d="M12 1.5c.9 6.7 3.8 9.6 10.5 10.5-6.7.9-9.6 3.8-10.5 10.5C11.1 15.8 8.2 12.9 1.5 12c6.7-.9 9.6-3.8 10.5-10.5Z"
    size={12}
    {...props}
  />
);

/**
 * White is set by destructuring, so an explicit `undefined` still gives white. The size falls
 * through to the default of `Filled`.
 */
export const SendIcon = ({ color = '#FFFFFF', ...props }: Partial<IconProps>) => (
  <Filled d="M3.6 4l17.4 8-17.4 8 2.3-6.7L14 12 5.9 10.7Z" color={color} {...props} />
);

/**
 * Head and handle are separate paths because only the head is filled and the handle needs a much
 * thicker stroke.
 */
export const GavelIcon = ({ size = 12, color }: IconProps) => (
  <Frame size={size}>
    <Path d="M11.2 1.2l8.6 8.6-4.2 4.2L7 5.4Z" fill={color} stroke={color} strokeLinejoin="round" />
    <Path d="M10.8 10.2L3 18M10.5 21.5h11" stroke={color} strokeWidth={3} strokeLinecap="round" />
  </Frame>
);

interface SwitchedIconProps extends LineIconProps {
  /** Marks the icon as off with a slash or a cross. */
  off?: boolean;
}

/**
 * The slash is added to the same path, so it shares the stroke of the microphone and needs no
 * second element.
 */
export const MicIcon = ({ size = 11, color, width = 2.6, off = false }: SwitchedIconProps) => (
  <Frame size={size}>
    <Path
      d={`M12 2.5a3.4 3.4 0 0 1 3.4 3.4v5.2a3.4 3.4 0 0 1-6.8 0V5.9A3.4 3.4 0 0 1 12 2.5ZM5 11a7 7 0 0 0 14 0M12 18v3.5${off ? 'M3.5 3l17 18' : ''}`}
      stroke={color}
      strokeWidth={width}
      strokeLinecap="round"
      strokeLinejoin="round"
    />
  </Frame>
);

/**
 * The body is drawn twice: filled by the first path, then outlined together with the waves or the
 * cross. The waves can't join the first path, as its fill would close the arcs into solid shapes.
 */
export const SpeakerIcon = ({ size = 20, color, width = 2.2, off = false }: SwitchedIconProps) => (
  <Frame size={size}>
    <Path d="M11 4.5L6.5 8.5H3v7h3.5l4.5 4Z" fill={color} />
    <Path
      d={`M11 4.5L6.5 8.5H3v7h3.5l4.5 4Z${off ? 'M15.5 9.5l5 5M20.5 9.5l-5 5' : 'M15 9a4.3 4.3 0 0 1 0 6M18 6a8.5 8.5 0 0 1 0 12'}`}
      stroke={color}
      strokeWidth={width}
      strokeLinecap="round"
      strokeLinejoin="round"
    />
  </Frame>
);

/**
 * Drawn in a box of 24 by 14 units. `CrownIcon` uses that box directly, so a width of 12 gives a
 * height of 7. `HostCrown` centres it in a square by moving it down (24 - 14) / 2 = 5 units.
 */
const CROWN = 'M3.2 13L1.5 3.2 7.2 7 12 1.2 16.8 7l5.7-3.8L20.8 13Z';

/** The crown is wider than it is tall, so its size is given as a width. */
export const CrownIcon = ({ width = 12, color }: { width?: number; color: string }) => (
  <Svg width={width} height={(width * 14) / 24} viewBox="0 0 24 14">
    <Path d={CROWN} fill={color} stroke={color} strokeWidth={1.6} strokeLinejoin="round" />
  </Svg>
);

export const HostCrown = ({ size = 11 }: { size?: number }) => (
  <Frame size={size}>
    <G transform="translate(0 5)">
      <Path d={CROWN} fill="#F5C542" stroke="#A16207" strokeWidth={1.8} strokeLinejoin="round" />
    </G>
  </Frame>
);

export const ReadyCircleIcon = ({ size = 22 }: { size?: number }) => (
  <Frame size={size}>
    <Circle cx={12} cy={12} r={9.5} stroke="#FFFFFF" strokeWidth={2.3} />
    <Path
      d="M7.5 12.4l3.2 3.2 6-6.4"
      stroke="#FFFFFF"
      strokeOpacity={0.55}
      strokeWidth={2.3}
      strokeLinecap="round"
      strokeLinejoin="round"
    />
  </Frame>
);

export const ReadyTickIcon = ({ size = 22 }: { size?: number }) => (
  <Frame size={size}>
    <Circle cx={12} cy={12} r={11} fill="#FFFFFF" fillOpacity={0.26} />
    <Path d="M6.8 12.5l3.6 3.6 7-7.6" stroke="#FFFFFF" strokeWidth={2.8} strokeLinecap="round" strokeLinejoin="round" />
  </Frame>
);

/**
 * Centres of the three columns and of the three rows, in a drawing 30 units wide. Grid cells count
 * from 0 at the top left, row by row: cell 5 is column 2 and row 1, so its pip sits at 22, 15. A
 * value without an entry in `PIPS`, such as 0 or 7, is drawn as a 1.
 */
const PIP_OFFSETS = [8, 15, 22];
/** Positions of the pips on each face, in a 3×3 grid. */
const PIPS: Record<number, readonly number[]> = {
  1: [4],
  2: [0, 8],
  3: [0, 4, 8],
  4: [0, 2, 6, 8],
  5: [0, 2, 4, 6, 8],
  6: [0, 2, 3, 5, 6, 8],
};

/** Draws only the pips. The caller draws the die. */
export const DieFace = ({ size = 30, value }: { size?: number; value: number }) => (
  <Svg width={size} height={size} viewBox="0 0 30 30">
    <Path
      d={(PIPS[value] ?? PIPS[1]).map((at) => dot(PIP_OFFSETS[at % 3], PIP_OFFSETS[Math.floor(at / 3)], 2.7)).join('')}
      fill={NAVY}
    />
  </Svg>
);
