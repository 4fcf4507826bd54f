/** Replaces `import()` with `require`, because Jest's modules don't support it. Screens that load lazily use it. */
module.exports = ({ template }) => ({
  visitor: {
    CallExpression(path) {
      const {
        callee,
        arguments: [file],
      } = path.node;
      if (callee.type !== 'Import') return;
      path.replaceWith(template.expression.ast`Promise.resolve().then(() => require(${file}))`);
    },
  },
});
