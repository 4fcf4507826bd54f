import type { ReactNode } from 'react';
import { Text } from 'react-native';
import { AppAlert } from '../core/alert';
import { LEGAL_URLS } from '../core/buildConfig';
import { openWebPage } from '../platform/links';
import { useSingleTap } from '../ui/doubleTap';
import { gateStyles } from './gateStyles';

export type LegalPageName = keyof typeof LEGAL_URLS;

/** Opens a legal page in the browser, or shows its address if that fails. */
export async function openLegalPage(page: LegalPageName): Promise<void> {
  await openWebPage(LEGAL_URLS[page]).catch(() => AppAlert.alert('Sayfa açılamadı', LEGAL_URLS[page]));
}

/** A link within running text. */
export function LegalLink({ page, color, children }: { page: LegalPageName; color?: string; children: ReactNode }) {
  const press = useSingleTap(() => void openLegalPage(page), {});
  return (
    <Text accessibilityRole="link" style={[gateStyles.link, color ? { color } : null]} onPress={press}>
      {children}
    </Text>
  );
}
