/** Node's modules in a test know no import(): screens that load when they are opened are required instead. */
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
