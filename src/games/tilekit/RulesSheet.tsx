import type { Tile, TileColor } from '../okey101/rules/tiles';

export interface RuleExample {
  caption: string;
  groups: Tile[][];
}
export interface RulesSection {
  title: string;
  lines: string[];
  examples?: RuleExample[];
}
export interface RulesSheetProps {
  visible: boolean;
  title: string;
  sections: readonly RulesSection[];
  onClose: () => void;
}

let made = 0;

/** A tile of an example. */
export const ruleTile = (color: TileColor, value: number, extra: Partial<Tile> = {}): Tile => ({
  id: `kural-${color}-${value}-${made++}`,
  color,
  value,
  ...extra,
});

export function RulesSheet(_: RulesSheetProps) {
  return null;
}
