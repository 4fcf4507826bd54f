const { createHash } = require('node:crypto');
const { transformSync, version } = require('esbuild');

/** Leaves modern syntax as it is: thousands of played matches run several times faster than through the app's Babel. */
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
