const load = require('expo/internal/async-require-module');

/**
 * Address of a bundle with code that several lazy screens share. This bundle is loaded with the first of those screens,
 * because the app's first screen must not wait for it. Undefined on a phone.
 */
const sharedCode = globalThis.document?.querySelector('meta[name=shared-code]')?.content;

/** Milliseconds between attempts. A download that takes longer may be on a dead connection, where it never ends. */
const RETRY_MS = 20_000;

/**
 * Wraps `download` so that it requests a slow bundle again while the first download is still running. Each attempt has
 * a different address, because the browser wouldn't start a second download from the same one.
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

/** Implements every `import()`. In the browser, this also loads the shared bundle. */
function importModule(id, paths, name) {
  if (!sharedCode) return load(id, paths, name);
  load.prefetch(id, paths);
  return globalThis.__loadBundleAsync(sharedCode).then(() => load(id, paths, name));
}

module.exports = Object.assign(importModule, load);
