/** Replaces `import()`, which lazily loaded screens use, with `require`, because Jest's modules don't support it. */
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
