const { dirname } = require('node:path');
const { getDefaultConfig } = require('expo/metro-config');

const config = getDefaultConfig(__dirname);
// The packages lie in the app's own folder above this one.
config.watchFolders = [dirname(require.resolve('../../../package.json'))];

module.exports = config;
