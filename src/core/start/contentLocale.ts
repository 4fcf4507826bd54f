import { contentLocale, publish } from '../content';
import { CONTENT_DEFAULTS } from '../contentDefaults';
import { CONTENT_I18N_DEFAULTS } from '../contentTranslations';
import { useAppStore } from '../store';

/** Shows the content's texts in another language. */
export function setContentLocale(code: string | undefined): void {
  const locale = code || 'tr';
  if (locale !== contentLocale()) publish({ locale });
}

/** The content's texts follow the player's language from the first stored choice on. */
export function installContentLocale(): void {
  useAppStore.subscribe(({ prefs }) => setContentLocale(prefs.locale));
}

export function resetAppContent(locale = 'tr'): void {
  publish({ base: CONTENT_DEFAULTS, i18n: CONTENT_I18N_DEFAULTS, locale, source: 'bundled' });
}
