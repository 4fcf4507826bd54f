import { storedKey } from './browserWindows';
import { plainStore } from './plainStore';
import { secretStore } from './secretStore';

/** The first script of a page. Each build of the app names it differently. */
const entryScriptOf = (page: Document) => page.querySelector('script[src*="/index-"]')?.getAttribute('src');

/**
 * Reloads the page if the server has a newer build and no longer has this one, whose missing scripts can never load.
 * Never rejects.
 *
 * Reloads only once per build, because servers with the old and the new build may take turns during a rolling update.
 * Doesn't reload while the browser can't store everything, as on a full disk: a guest whose session exists only in this
 * page would lose the account.
 */
export async function reloadOutdatedPage(): Promise<void> {
  try {
    const startPage = await fetch('/', { cache: 'no-store' });
    const newestScript = entryScriptOf(new DOMParser().parseFromString(await startPage.text(), 'text/html'));
    const ownScript = entryScriptOf(document);
    const reloadedKey = storedKey(`reloaded:${ownScript}`);
    if (!ownScript || !newestScript || newestScript === ownScript || sessionStorage.getItem(reloadedKey)) return;
    // After a short loss of connection, the scripts may still be there.
    const { status } = await fetch(ownScript, { method: 'HEAD', cache: 'no-store' });
    if (status !== 404 || !plainStore.isUpToDate() || !secretStore.isUpToDate()) return;
    sessionStorage.setItem(reloadedKey, 'yes');
    location.reload();
  } catch {
    // Without a connection, the caller retries loading anyway.
  }
}
