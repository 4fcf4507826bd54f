const { getDefaultConfig } = require('expo/metro-config');

const config = getDefaultConfig(__dirname);
// Music loops without a gap only as Ogg Vorbis, an ending the bundler does not know by itself.
config.resolver.assetExts.push('ogg');

module.exports = config;
