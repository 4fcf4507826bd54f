/*
 * Hands language changes and resets to `publish`, which gets only the fields that change; no state
 * is kept here.
 */
import { contentLocale, publish } from './content';
import { CONTENT_DEFAULTS } from './contentDefaults';
import { CONTENT_I18N_DEFAULTS } from './contentTranslations';

export { CONTENT_I18N_DEFAULTS, CONTENT_LANGS, localizeContent, parseContentI18n } from './contentTranslations';

/** Shows the content's texts in another language. */
export function setContentLocale(code: string | undefined): void {
  // An empty string counts as missing too, and both mean Turkish.
  const locale = code || 'tr';
  if (locale !== contentLocale()) publish({ locale });
}

export function resetAppContent(locale = 'tr'): void {
  publish({ base: CONTENT_DEFAULTS, i18n: CONTENT_I18N_DEFAULTS, locale, source: 'bundled' });
}
