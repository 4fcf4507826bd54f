import { LinearGradient, type LinearGradientProps } from 'expo-linear-gradient';
import { View, type ViewStyle } from 'react-native';

const TOP = { x: 0, y: 0 };
const BOTTOM = { x: 0, y: 1 };

/**
 * Draws horizontal and vertical gradients in plain CSS, and leaves diagonal ones to `LinearGradient`. Their angle
 * depends on the size of the box, which has to be measured first.
 */
export function GradientFill(props: LinearGradientProps) {
  const { colors, locations, style, children } = props;
  const start = (props.start ?? TOP) as typeof TOP;
  const end = (props.end ?? BOTTOM) as typeof TOP;
  if (start.x !== end.x && start.y !== end.y) return <LinearGradient {...props} />;
  const stops = colors.map((color, i) => `${String(color)}${locations ? ` ${100 * locations[i]}%` : ''}`);
  const direction = start.x === end.x ? (end.y > start.y ? 180 : 0) : end.x > start.x ? 90 : 270;
  const backgroundImage = `linear-gradient(${direction}deg, ${stops.join(', ')})`;
  return <View style={[style, { backgroundImage } as ViewStyle]}>{children}</View>;
}
