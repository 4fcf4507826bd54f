const { getDefaultConfig } = require('expo/metro-config');

const config = getDefaultConfig(__dirname);
// Music loops without a gap only as Ogg Vorbis, an ending the bundler does not know by itself.
config.resolver.assetExts.push('ogg');

// Parts of libraries that nothing here runs: entrances that no screen makes, which a browser would prepare all the same, and
// a check whether the packages fit together, which only a developer's build needs.
const UNUSED = new RegExp(
  [
    '/web_hammer/',
    '/animation/(Bounce|Flip|Lightspeed|Pinwheel|Roll|Rotate|Stretch)\\.web\\.js$',
    '/validate-worklets-version$',
    // Widgets that the index of the gesture library runs at the start, and lists of a second library for motion.
    '^\\./components/(DrawerLayout|Pressable|Swipeable|gestureHandlerRootHOC)$',
    '^\\./handlers/createNativeWrapper$',
    '^\\./components/Animated(FlatList|SectionList)$',
  ].join('|'),
);
// Phones find their service by `.env.local`, which a development bundle holds as a file. A page has its own.
const isPhoneSetting = (name, platform) => platform === 'web' && name.endsWith('.local');

config.resolver.resolveRequest = (context, name, platform) =>
  (!context.dev && UNUSED.test(name)) || isPhoneSetting(name, platform)
    ? { type: 'empty' }
    : context.resolveRequest(context, name, platform);

// A module runs when one of its names is first used, not when the app starts: the first screen needs only a part of all
// that is loaded. What has to run before is imported without names (`import './it'`).
const { getTransformOptions } = config.transformer;
config.transformer.getTransformOptions = async (...args) => {
  const options = await getTransformOptions(...args);
  return { ...options, transform: { ...options.transform, inlineRequires: true } };
};
config.transformer.asyncRequireModulePath = require.resolve('./src/platform/asyncRequire.js');

// These settings are written into the modules that read them, so a module kept from a build with others is a wrong one.
const settings = Object.entries(process.env).filter(([name]) => name.startsWith('EXPO_PUBLIC_'));
config.cacheVersion = JSON.stringify([config.cacheVersion, settings.sort()]);

module.exports = config;
