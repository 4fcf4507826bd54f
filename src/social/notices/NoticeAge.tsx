import { Text, type TextProps } from 'react-native';
import { useAsTimePasses } from '../../ui/useAsTimePasses';
import { whenLabel } from './whenLabel';

/** The age of a notice, updated as time passes. */
export const NoticeAge = ({ time, style }: { time?: string; style: TextProps['style'] }) => (
  <Text style={style}>{useAsTimePasses(() => whenLabel(time))}</Text>
);
