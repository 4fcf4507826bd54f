import { createElement } from 'react';

// Makes it possible to render the drawings of the gifts in Node. Replaces the tags that they use from react-native-svg
// with the SVG tags of browsers, whose names differ only in the lower-case first letter. Import this file before any
// drawing.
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
