const { getDefaultConfig } = require('expo/metro-config');

const config = getDefaultConfig(__dirname);
// Only Ogg Vorbis loops music without a gap, and Metro doesn't know this extension.
config.resolver.assetExts.push('ogg');

// Parts of libraries that nothing here uses: entering animations, which a browser would prepare anyway, and a check
// that package versions match, which only development builds need.
const UNUSED = new RegExp(
  [
    '/web_hammer/',
    '/animation/(Bounce|Flip|Lightspeed|Pinwheel|Roll|Rotate|Stretch)\\.web\\.js$',
    '/validate-worklets-version$',
  ].join('|'),
);
// `.env.local` contains the service's address for phones, and development bundles include it as a file. Web pages have
// their own address.
const isPhoneSetting = (name, platform) => platform === 'web' && name.endsWith('.local');

config.resolver.resolveRequest = (context, name, platform) =>
  (!context.dev && UNUSED.test(name)) || isPhoneSetting(name, platform)
    ? { type: 'empty' }
    : context.resolveRequest(context, name, platform);

// Runs each module when one of its exports is first used, not at startup, because the first screen needs only some of
// them. Modules that must run earlier are imported without names (`import './it'`).
const { getTransformOptions } = config.transformer;
config.transformer.getTransformOptions = async (...args) => {
  const options = await getTransformOptions(...args);
  return { ...options, transform: { ...options.transform, inlineRequires: true } };
};
config.transformer.asyncRequireModulePath = require.resolve('./src/platform/asyncRequire.js');

// Metro writes these settings into the modules that read them, so modules cached from a build with other settings would
// be wrong.
const settings = Object.entries(process.env).filter(([name]) => name.startsWith('EXPO_PUBLIC_'));
config.cacheVersion = JSON.stringify([config.cacheVersion, settings.sort()]);

module.exports = config;
