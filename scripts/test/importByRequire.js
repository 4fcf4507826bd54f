/** Replaces `import()` with `require`. Screens that load lazily use `import()`, which Jest's modules don't support. */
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
