import type { ComponentProps } from 'react';
import { TableText } from '../../table/match/tableText';

type LineTextProps = ComponentProps<typeof TableText> & { size: number };

/** Text whose lines are high enough for the dots of Ö and İ. By default, it is a single line. */
export const LineText = ({ size, style, ...props }: LineTextProps) => (
  <TableText size={size} numberOfLines={1} {...props} style={[{ lineHeight: Math.ceil(1.32 * size) }, style]} />
);
