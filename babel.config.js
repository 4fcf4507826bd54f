module.exports = (api) => {
  const isWeb = api.caller((caller) => caller?.platform === 'web');
  if (!isWeb) return { presets: ['babel-preset-expo'] };
  // A phone runs worklets in an engine of their own, which needs them as texts; a browser has only one engine.
  const worklets = ['react-native-worklets/plugin', { omitNativeOnlyData: true, substituteWebPlatformChecks: true }];
  return { presets: [['babel-preset-expo', { reanimated: false }]], plugins: [worklets] };
};
