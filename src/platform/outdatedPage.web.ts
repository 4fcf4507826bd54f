import { storageKeyFor } from './browserWindows';
import { secretStore } from './secretStore';
import { unencryptedStore } from './unencryptedStore';

/** Returns the address of a page's main script, which changes with the app's code. */
const entryScriptOf = (page: Document) => page.querySelector('script[src*="/index-"]')?.getAttribute('src');

/**
 * Reloads the page if the server has a newer build and no longer has this one. Otherwise, screens whose scripts haven't
 * been loaded yet could never open. Never rejects.
 *
 * The page reloads only once per build, because servers with the old and the new build may take turns during a rolling
 * update. It doesn't reload while the browser can't store everything, for example on a full disk: a guest whose session
 * exists only in this page would lose the account.
 */
export async function reloadOutdatedPage(): Promise<void> {
  try {
    const startPage = await fetch('/', { cache: 'no-store' });
    const newestScript = entryScriptOf(new DOMParser().parseFromString(await startPage.text(), 'text/html'));
    const ownScript = entryScriptOf(document);
    const reloadedKey = storageKeyFor(`reloaded:${ownScript}`);
    if (!ownScript || !newestScript || newestScript === ownScript || sessionStorage.getItem(reloadedKey)) return;
    // Scripts can also fail to load because of a short loss of connection. Reload only if the server no longer has
    // them.
    const { status } = await fetch(ownScript, { method: 'HEAD', cache: 'no-store' });
    if (status !== 404 || !unencryptedStore.isUpToDate() || !secretStore.isUpToDate()) return;
    sessionStorage.setItem(reloadedKey, 'yes');
    location.reload();
  } catch {
    // Without a connection, the caller retries loading anyway.
  }
}
