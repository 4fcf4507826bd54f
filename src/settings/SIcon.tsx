/*
 * Draws the line icons of the settings rows. A name picks one SVG path from a fixed table, and
 * LineIcon draws it at a set size and stroke width, so a caller chooses no more than the name and
 * the colour.
 */
import { LineIcon } from '../ui/LineIcon';
import { colors } from '../ui/theme';

/**
 * The points of these paths stay between 3.5 and 20.5 on both axes. A path drawn to another scale
 * would look too large or too small beside the others.
 */
const SHAPES = {
  edit: 'M4 20 L5 15.5 L16 4.5 A1.8 1.8 0 0 1 18.6 4.5 L19.5 5.4 A1.8 1.8 0 0 1 19.5 8 L8.5 19 L4 20 Z M14 6.5 L17.5 10',
  lock: 'M7.5 10.5 H16.5 A2 2 0 0 1 18.5 12.5 V18 A2 2 0 0 1 16.5 20 H7.5 A2 2 0 0 1 5.5 18 V12.5 A2 2 0 0 1 7.5 10.5 Z M8.5 10.5 V7.5 A3.5 3.5 0 0 1 15.5 7.5 V10.5',
  block: 'M12 3.5 A8.5 8.5 0 1 0 12 20.5 A8.5 8.5 0 1 0 12 3.5 Z M6 6 L18 18',
  shop: 'M12 3.5 A8.5 8.5 0 1 0 12 20.5 A8.5 8.5 0 1 0 12 3.5 Z M12 8 V16',
  gift: 'M4.5 9.5 H19.5 V19 A1 1 0 0 1 18.5 20 H5.5 A1 1 0 0 1 4.5 19 Z M12 5.5 V20',
  bell: 'M6.5 10 A5.5 5.5 0 0 1 17.5 10 C17.5 13.5 18.2 15 19.5 16.5 H4.5 C5.8 15 6.5 13.5 6.5 10 Z M10 19.5 A2.2 2.2 0 0 0 14 19.5',
  globe:
    'M12 3.5 A8.5 8.5 0 1 0 12 20.5 A8.5 8.5 0 1 0 12 3.5 Z M3.5 12 H20.5 M12 3.5 C8 8 8 16 12 20.5 M12 3.5 C16 8 16 16 12 20.5',
  doc: 'M6 4.5 A1 1 0 0 1 7 3.5 H14 L18 7.5 V19.5 A1 1 0 0 1 17 20.5 H7 A1 1 0 0 1 6 19.5 Z M14 3.5 V7.5 H18',
  chat: 'M6.5 4.5 H17.5 A2.5 2.5 0 0 1 20 7 V13.5 A2.5 2.5 0 0 1 17.5 16 H10 L5 20 V15.5 A2.5 2.5 0 0 1 4 13.5 V7 A2.5 2.5 0 0 1 6.5 4.5 Z',
};

/**
 * Derived from the table, so a new entry is at once a valid name.
 */
export type SettingsIconName = keyof typeof SHAPES;

/** An icon of the settings pages. */
export const SIcon = ({ name, color = colors.primaryDark }: { name: SettingsIconName; color?: string }) => (
  <LineIcon d={SHAPES[name]} size={18} strokeWidth={1.7} color={color} />
);
