/*
 * Draws one icon by name, taking it from one of three places: dedicated components for the eye and
 * the people, the shared game icons, or the line paths below. The order of the checks matters to
 * the types, because each one narrows the name until only keys of the path table remain.
 */
import { memo } from 'react';
import { GameIcon } from '../../ui/GameIcon';
import { LineIcon, type LineIconProps } from '../../ui/LineIcon';
import { EyeIcon, PeopleIcon } from '../social/icons';
import { CIZ_TABLE_COLORS } from './look';

/** Line paths in a 24 × 24 view box */
const PATHS = {
  pencil: 'M4 20l1-4.5L16.5 4a2.1 2.1 0 0 1 3 0l.5.5a2.1 2.1 0 0 1 0 3L8.5 19ZM14 6.5l3.5 3.5',
  lock: 'M6 10.5h12V20H6ZM8.5 10.5V8a3.5 3.5 0 0 1 7 0v2.5',
  eraser:
    'M8.5 19.5l-4.6-4.6a1.6 1.6 0 0 1 0-2.3l8.7-8.7a1.6 1.6 0 0 1 2.3 0l5.2 5.2a1.6 1.6 0 0 1 0 2.3l-8.1 8.1ZM8.3 8.2l7.5 7.5M8.5 19.5H20',
  trash: 'M4.5 7h15M9.5 7V4.5h5V7M6.5 7l.9 13h9.2l.9-13M10.3 10.5v6M13.7 10.5v6',
  bulb: 'M9 17.5c0-2-3-3.3-3-7a6 6 0 0 1 12 0c0 3.7-3 5-3 7ZM9.5 20.5h5',
  keyboard: 'M3 6.5h18v11H3ZM6.5 10h.01M10.2 10h.01M13.8 10h.01M17.5 10h.01M8 14h8',
  noSign: 'M12 3.5a8.5 8.5 0 1 0 0 17 8.5 8.5 0 0 0 0-17ZM6 6l12 12',
};

const SHARED_ICONS = ['check', 'undo', 'mic', 'micOff', 'send', 'trophy'] as const;

/**
 * Derived from both lists, so a new path or shared name is accepted as soon as it is added there.
 */
export type CizIconName = keyof typeof PATHS | (typeof SHARED_ICONS)[number] | 'eye' | 'users';

interface CizIconProps extends LineIconProps {
  name: CizIconName;
}

/**
 * The cast widens the tuple, whose own `includes` would accept only shared names as its argument.
 */
const isSharedIcon = (name: CizIconName): name is (typeof SHARED_ICONS)[number] =>
  (SHARED_ICONS as readonly CizIconName[]).includes(name);

export const CizIcon = memo(function CizIcon({
  name,
  size = 16,
  color = CIZ_TABLE_COLORS.navy,
  strokeWidth = 2,
}: CizIconProps) {
  const line = { size, color, strokeWidth };
  if (name === 'eye') return <EyeIcon {...line} />;
  if (name === 'users') return <PeopleIcon {...line} />;
  if (isSharedIcon(name)) return <GameIcon name={name} {...line} />;
  // A new name in the union without its own branch above would fail to compile at this lookup.
  return <LineIcon d={PATHS[name]} {...line} />;
});
