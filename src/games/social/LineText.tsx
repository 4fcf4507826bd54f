import type { ComponentProps } from 'react';
import { TableText } from '../../table/match/tableText';

type LineTextProps = ComponentProps<typeof TableText> & { size: number };

/** A single line of text, high enough for the dots of Ö and İ */
export const LineText = ({ size, style, ...props }: LineTextProps) => (
  <TableText size={size} numberOfLines={1} {...props} style={[{ lineHeight: Math.ceil(1.32 * size) }, style]} />
);
