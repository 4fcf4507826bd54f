import { createElement } from 'react';

// The app's drawings are made of React Native's drawing tags, which are a browser's own with a capital. Whoever imports
// this file first can draw them without a phone.
const tag = (name: string) => (props: object) => createElement(name, props);
const file = require.resolve('react-native-svg');
require.cache[file] = Object.assign(new (require('node:module'))(file), {
  loaded: true,
  exports: {
    __esModule: true,
    default: tag('svg'),
    ...Object.fromEntries(
      'Circle ClipPath Defs Ellipse G LinearGradient Path RadialGradient Rect Stop'
        .split(' ')
        .map((name) => [name, tag(name[0].toLowerCase() + name.slice(1))]),
    ),
  },
});
