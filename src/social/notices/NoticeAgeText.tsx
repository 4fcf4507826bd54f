import { Text, type TextProps } from 'react-native';
import { useTimeDependentValue } from '../../ui/useTimeDependentValue';
import { whenLabel } from './whenLabel';

/** The age of a notice, updated as time passes. */
export const NoticeAgeText = ({ time, style }: { time?: string; style: TextProps['style'] }) => (
  <Text style={style}>{useTimeDependentValue(() => whenLabel(time))}</Text>
);
