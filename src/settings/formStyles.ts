import { StyleSheet } from 'react-native';
import { gateStyles } from '../account/gateStyles';
import { colors } from '../ui/theme';

/** Styles of labelled fields on the settings pages. */
export const formStyles = StyleSheet.create({
  label: gateStyles.label,
  hint: gateStyles.hint,
  field: { ...gateStyles.field, fontSize: 16 },
  locked: { color: colors.textMuted, backgroundColor: '#EAEEF5' },
});
