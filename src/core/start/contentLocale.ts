import { contentLocale, publish } from '../content';
import { CONTENT_DEFAULTS } from '../contentDefaults';
import { CONTENT_I18N_DEFAULTS } from '../contentTranslations';
import { useAppStore } from '../store';

/** Shows the content's texts in another language. */
export function setContentLocale(code: string | undefined): void {
  const locale = code || 'tr';
  if (locale !== contentLocale()) publish({ locale });
}

/** Keeps the content's language in line with the player's, starting with the stored preference. */
export function installContentLocale(): void {
  useAppStore.subscribe(({ prefs }) => setContentLocale(prefs.locale));
}

export function resetAppContent(locale = 'tr'): void {
  publish({ base: CONTENT_DEFAULTS, i18n: CONTENT_I18N_DEFAULTS, locale, source: 'bundled' });
}
