const { createHash } = require('node:crypto');
const { transformSync, version } = require('esbuild');

/**
 * Keeps modern syntax, so tests that play thousands of matches run several times faster than with the app's Babel
 * config.
 */
module.exports = {
  process(source, file) {
    const { code } = transformSync(source, {
      sourcefile: file,
      loader: file.endsWith('x') ? 'tsx' : 'ts',
      format: 'cjs',
      target: 'node20',
      sourcemap: 'inline',
    });
    return { code };
  },
  getCacheKey: (source, file) => createHash('sha1').update(version).update(file).update(source).digest('hex'),
};
