import { StyleSheet } from 'react-native';
import { colors, radii, spacing } from '../ui/theme';

/** Styles shared by the sign-in sheet, the age and profile gates, and the forms in the settings. */
export const gateStyles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: colors.bg },
  content: { flexGrow: 1, justifyContent: 'center', padding: spacing.xxl, gap: spacing.lg },
  column: { width: '100%', maxWidth: 420, alignSelf: 'center', gap: spacing.lg },
  logo: { alignSelf: 'center' },
  title: { color: colors.text, fontSize: 26, fontWeight: '800', textAlign: 'center' },
  lead: { color: colors.textMuted, fontSize: 15, lineHeight: 22, textAlign: 'center' },
  strong: { color: colors.text, fontWeight: '700' },
  label: { color: colors.text, fontSize: 14, fontWeight: '700' },
  field: {
    minHeight: 50,
    borderRadius: radii.md,
    borderWidth: 1,
    borderColor: colors.border,
    backgroundColor: colors.surface,
    paddingHorizontal: spacing.lg,
    color: colors.text,
    fontSize: 17,
  },
  hint: { color: colors.textMuted, fontSize: 13, lineHeight: 18 },
  error: { color: colors.danger, fontSize: 14, fontWeight: '600', textAlign: 'center' },
  errorLine: { marginVertical: -spacing.sm },
  link: { color: colors.primary, fontWeight: '700' },
  button: {
    minHeight: 52,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radii.lg,
    backgroundColor: colors.primary,
  },
  unready: { opacity: 0.55 },
  saving: { opacity: 0.7 },
  buttonText: { color: '#FFFFFF', fontSize: 17, fontWeight: '800' },
  otherAccount: { alignSelf: 'center', padding: spacing.sm },
});
