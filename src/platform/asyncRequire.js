const load = require('expo/internal/async-require-module');

/**
 * Implements every `import()`. In the browser, code that several lazy screens share is in a bundle of its own. The page
 * only names that bundle and loads it with the first of those screens, because the app's first screen must not wait for
 * it.
 */
const sharedCode = globalThis.document?.querySelector('meta[name=shared-code]')?.content;

/** A download that takes longer may be on a dead connection, where it never ends. */
const RETRY_MS = 20_000;

/**
 * Requests a slow bundle again while the first download is still running. The browser starts another download only for
 * a different address.
 */
function withRetries(download) {
  return (path) => {
    let timer;
    const retries = new Promise((resolve) => {
      let attempt = 1;
      timer = setInterval(() => {
        attempt += 1;
        download(`${path}?${attempt}`).then(resolve, () => undefined);
      }, RETRY_MS);
    });
    return Promise.race([download(path), retries]).finally(() => clearInterval(timer));
  };
}
if (sharedCode) globalThis.__loadBundleAsync = withRetries(globalThis.__loadBundleAsync);

function importModule(id, paths, name) {
  if (!sharedCode) return load(id, paths, name);
  load.prefetch(id, paths);
  return globalThis.__loadBundleAsync(sharedCode).then(() => load(id, paths, name));
}

module.exports = Object.assign(importModule, load);
