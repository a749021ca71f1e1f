/**
 * Decides by the type of the object that is read, not by its name, so it needs a parser with type
 * information.
 */
const MESSAGE =
  "Read the page's query with injectQuery('name') of @frame/navigation: it follows the address, which can change while the page is open.";

/** Refuses to read the query from an `ActivatedRoute` or its snapshot. */
export const pageQuery = {
  meta: { type: 'problem', schema: [] },
  create(context) {
    const { getTypeAtLocation } = context.sourceCode.parserServices;
    // Without `undefined` and `null`, an optional route counts too; the prefix also covers
    // `ActivatedRouteSnapshot`.
    const isRoute = node => getTypeAtLocation(node).getNonNullableType().symbol?.name.startsWith('ActivatedRoute');
    return {
      'MemberExpression[property.name=/^queryParam(s|Map)$/]'(node) {
        if (isRoute(node.object)) context.report({ node: node.property, message: MESSAGE });
      },
      'VariableDeclarator > ObjectPattern > Property[key.name=/^queryParam(s|Map)$/]'(node) {
        // From the property up through the pattern to its declaration, as in `const { queryParams
        // } = route`. A `for...of` declaration has no `init`.
        const { init } = node.parent.parent;
        if (init && isRoute(init)) context.report({ node, message: MESSAGE });
      },
    };
  },
};
