const { getDefaultConfig } = require('expo/metro-config');

const config = getDefaultConfig(__dirname);
// The sounds are Ogg files, because MP3 and M4A start with a pause. Metro doesn't know this extension.
config.resolver.assetExts.push('ogg');

// Modules that production bundles leave out: an outdated implementation of gestures, entering animations that the app
// doesn't use but browsers would prepare anyway, and a check that package versions match, which only development builds
// need.
const UNUSED = new RegExp(
  [
    '/web_hammer/',
    '/animation/(Bounce|Flip|Lightspeed|Pinwheel|Roll|Rotate|Stretch)\\.web\\.js$',
    '/validate-worklets-version$',
  ].join('|'),
);
// Whether a module is `.env.local`, which contains the service's address for phones. Development bundles include this
// file, but web pages have another address.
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

// Makes Metro's cache depend on these settings. Metro writes their values into the modules that read them, so modules
// from a build with other settings would be wrong.
const settings = Object.entries(process.env).filter(([name]) => name.startsWith('EXPO_PUBLIC_'));
config.cacheVersion = JSON.stringify([config.cacheVersion, settings.sort()]);

module.exports = config;
