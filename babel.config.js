module.exports = (api) => {
  const isWeb = api.caller((caller) => caller?.platform === 'web');
  if (!isWeb) return { presets: ['babel-preset-expo'] };
  // Phones run worklets in a separate JS engine, which needs their source as strings. Browsers have only one engine.
  const worklets = ['react-native-worklets/plugin', { omitNativeOnlyData: true, substituteWebPlatformChecks: true }];
  return { presets: [['babel-preset-expo', { reanimated: false }]], plugins: [worklets] };
};
