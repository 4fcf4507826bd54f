const load = require('expo/internal/async-require-module');

/**
 * Stands behind every `import()`. In the browser, code that several lazy screens share lies in a file of its own. The page
 * only names it, and it comes with the first of those screens: the app's first screen must not wait for it.
 */
const sharedCode = globalThis.document?.querySelector('meta[name=shared-code]')?.content;

/** A file that takes longer may be on a line that has gone silent, where a download never ends. */
const SILENT_MS = 20_000;

/** Asks for such a file again beside the first download. The browser makes another one only for another address. */
function askAgain(download) {
  return (path) => {
    let timer;
    const again = new Promise((resolve) => {
      let times = 1;
      timer = setInterval(() => {
        times += 1;
        download(`${path}?${times}`).then(resolve, () => undefined);
      }, SILENT_MS);
    });
    return Promise.race([download(path), again]).finally(() => clearInterval(timer));
  };
}
if (sharedCode) globalThis.__loadBundleAsync = askAgain(globalThis.__loadBundleAsync);

function importModule(id, paths, name) {
  if (!sharedCode) return load(id, paths, name);
  load.prefetch(id, paths);
  return globalThis.__loadBundleAsync(sharedCode).then(() => load(id, paths, name));
}

module.exports = Object.assign(importModule, load);
