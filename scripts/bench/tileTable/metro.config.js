const { dirname } = require('node:path');
const { getDefaultConfig } = require('expo/metro-config');

const config = getDefaultConfig(__dirname);
// The tables and their packages are in the project's root, outside this folder.
config.watchFolders = [dirname(require.resolve('../../../package.json'))];
config.resolver.assetExts.push('ogg');

module.exports = config;
