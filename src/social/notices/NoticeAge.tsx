import { Text, type TextProps } from 'react-native';
import { useAsTimePasses } from '../../ui/useAsTimePasses';
import { whenLabel } from './whenLabel';

/** How old a notice is, as time passes. */
export const NoticeAge = ({ time, style }: { time?: string; style: TextProps['style'] }) => (
  <Text style={style}>{useAsTimePasses(() => whenLabel(time))}</Text>
);
