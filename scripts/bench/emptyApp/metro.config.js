const { dirname } = require('node:path');
const { getDefaultConfig } = require('expo/metro-config');

const config = getDefaultConfig(__dirname);
// The packages are in the project's root, outside this folder.
config.watchFolders = [dirname(require.resolve('../../../package.json'))];

module.exports = config;
