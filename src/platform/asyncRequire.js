const load = require('expo/internal/async-require-module');

/**
 * Stands behind every `import()`. In the browser, code that several lazy screens share lies in a file of its own. The page
 * only names it, and it comes with the first of those screens: the app's first screen must not wait for it.
 */
const sharedCode = globalThis.document?.querySelector('meta[name=shared-code]')?.content;

function importModule(id, paths, name) {
  if (!sharedCode) return load(id, paths, name);
  load.prefetch(id, paths);
  return globalThis.__loadBundleAsync(sharedCode).then(() => load(id, paths, name));
}

module.exports = Object.assign(importModule, load);
