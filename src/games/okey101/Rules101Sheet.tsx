/*
 * Shows the shared rules sheet with the title and the rule sections of 101 Okey.
 */
import { RulesSheet } from '../tilekit/RulesSheet';
import { RULES_101 } from './rulesText';

interface Rules101SheetProps {
  visible: boolean;
  onClose: () => void;
}

export const Rules101Sheet = (props: Rules101SheetProps) => (
  <RulesSheet title="101 Okey Kuralları" sections={RULES_101} {...props} />
);
