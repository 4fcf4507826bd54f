/*
 * Shows the rules of the game in a sheet, with tile examples attached to the sections that have
 * them. If the format of a table is known, a section about that table comes first; the general
 * sections follow unchanged.
 */
import { useMemo } from 'react';
import type { OkeyFormat } from '../../core/catalog';
import { type RuleExample, type RulesSection, RulesSheet, ruleTile } from '../tilekit/RulesSheet';
import { OKEY_RULES } from './rules/rulesText';

interface OkeyRulesSheetProps {
  visible: boolean;
  onClose: () => void;
  /** Format of the current table. */
  format?: OkeyFormat;
  /**
   * Matters only at a points table; if it is missing or 0, the heading leaves the number out.
   */
  startScore?: number;
}

/**
 * Each entry is one tile, which the example below doubles: seven entries make 14 tiles.
 */
const PAIRS = [
  ['red', 3],
  ['black', 5],
  ['blue', 8],
  ['yellow', 2],
  ['red', 11],
  ['black', 1],
  ['blue', 13],
] as const;

/**
 * The keys must match the section titles in `OKEY_RULES` exactly. After renaming a title there,
 * its examples would disappear without an error.
 */
const EXAMPLES: Record<string, RuleExample[]> = {
  Dağıtım: [
    {
      caption: 'Gösterge siyah 13 ise okey siyah 1’dir.',
      groups: [[ruleTile('black', 13)], [ruleTile('black', 1, { isOkey: true })]],
    },
  ],
  Bitirmek: [
    {
      caption: 'Seri: 12-13-1 olur. Per: aynı sayı, farklı renk.',
      groups: [
        [11, 12, 13, 1].map((value) => ruleTile('blue', value)),
        [ruleTile('red', 7), ruleTile('black', 7), ruleTile('yellow', 7)],
      ],
    },
    {
      caption: 'Çifte bitmek: 7 çift',
      groups: PAIRS.map(([color, value]) => [ruleTile(color, value), ruleTile(color, value)]),
    },
  ],
};

const SECTIONS: RulesSection[] = OKEY_RULES.map((section) => ({ ...section, examples: EXAMPLES[section.title] }));

/**
 * Each format other than 'tek' is described as a points table.
 */
function currentTableSection(format: OkeyFormat, startScore?: number): RulesSection {
  if (format === 'tek') {
    const line = 'Tek el oynanır. Eli bitiren masayı kazanır; istif biterse masa ücretleri iade edilir.';
    return { title: 'Bu masa: Tekli', lines: [line] };
  }
  const points = startScore ? ` · ${startScore} puan` : '';
  const line = 'El el oynanır. Birinin puanı 0’a inince en yüksek puanlı kazanır.';
  return { title: `Bu masa: Puanlı${points}`, lines: [line] };
}

export function OkeyRulesSheet({ visible, onClose, format, startScore }: OkeyRulesSheetProps) {
  // Keeps the same array while the sheet opens and closes, so a new one is built only for another
  // format or start score.
  const sections = useMemo(
    () => (format ? [currentTableSection(format, startScore), ...SECTIONS] : SECTIONS),
    [format, startScore],
  );
  return <RulesSheet title="Normal Okey Kuralları" sections={sections} visible={visible} onClose={onClose} />;
}
