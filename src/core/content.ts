import { create } from 'zustand';
import { unencryptedStore } from '../platform/unencryptedStore';
import { type AppContent, CONTENT_DEFAULTS, parseContent } from './contentDefaults';
import {
  CONTENT_I18N_DEFAULTS,
  type ContentTranslations,
  localizeContent,
  parseContentI18n,
} from './contentTranslations';
import { applyLevelAndLeagueRules } from './progression';

const STORAGE_KEY = 'app:content:v1';

/** Source of the current content: the build, a response stored by an earlier run, or a response of this run. */
export type AppContentSource = 'bundled' | 'cache' | 'server';
export type AppContentWithSource = AppContent & { source: AppContentSource };

interface ContentState {
  /** Validated content with its Turkish texts. */
  base: AppContent;
  i18n: ContentTranslations;
  locale: string;
  source: AppContentSource;
}

let current: ContentState = {
  base: CONTENT_DEFAULTS,
  i18n: CONTENT_I18N_DEFAULTS,
  locale: 'tr',
  source: 'bundled',
};

const buildContent = (): AppContentWithSource => ({
  ...localizeContent(current.base, current.i18n, current.locale),
  source: current.source,
});

export const useAppContent = create<AppContentWithSource>()(buildContent);
export const getContent = (): AppContentWithSource => useAppContent.getState();
export const contentLocale = (): string => current.locale;

export function publish(change: Partial<ContentState>): void {
  current = { ...current, ...change };
  applyLevelAndLeagueRules(current.base.progress);
  useAppContent.setState(buildContent(), true);
}

/**
 * Applies the content of a configuration response. Returns false if there is none. Sections that are missing from the
 * response go back to their built-in version, even if an earlier response contained them.
 */
export function applyServerContent(raw: unknown): boolean {
  if (typeof raw !== 'object' || raw === null) return false;
  const base = parseContent(raw);
  publish({ base, i18n: parseContentI18n(raw, base), source: 'server' });
  void unencryptedStore.set(STORAGE_KEY, JSON.stringify(raw));
  return true;
}

/** Loads the content stored by an earlier run, unless the service has already sent some in this one. */
export async function hydrateAppContent(): Promise<void> {
  const raw = await unencryptedStore
    .get(STORAGE_KEY)
    .then((text): unknown => (text ? JSON.parse(text) : null))
    .catch(() => null);
  if (!raw || current.source === 'server') return;
  const base = parseContent(raw);
  publish({ base, i18n: parseContentI18n(raw, base), source: 'cache' });
}
