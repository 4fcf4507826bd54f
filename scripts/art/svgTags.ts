import { createElement } from 'react';

// Renders the app's drawings without a phone: their react-native-svg tags become the browser's own, whose names differ
// only in the lower-case first letter. Import this file before any drawing.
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
