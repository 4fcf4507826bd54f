const { dirname } = require('node:path');
const { getDefaultConfig } = require('expo/metro-config');

const config = getDefaultConfig(__dirname);
// The kit and its packages lie in the app's own folder above this one.
config.watchFolders = [dirname(require.resolve('../../../package.json'))];
config.resolver.assetExts.push('ogg');

module.exports = config;
