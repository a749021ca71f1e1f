const PIXELS = '2|4|8|16|24|32|40|48|56|64';
const PLAIN_SPACE = new RegExp(
  String.raw`(?<![\w-])(?:--)?(?:padding|margin|gap|row-gap|column-gap)[\w-]*:[^;{}]*?(?<![\w.])(${PIXELS})px`,
  'g',
);

/** ESLint rule: spacing in a component's styles must use a token if there is one of that size. */
export const spaceTokens = {
  meta: { type: 'suggestion', schema: [] },
  create: context => ({
    'Property[key.name="styles"] :matches(TemplateElement, Literal)'(node) {
      const { sourceCode } = context;
      for (const { 0: declaration, 1: pixels, index } of sourceCode.getText(node).matchAll(PLAIN_SPACE)) {
        const end = sourceCode.getLocFromIndex(node.range[0] + index + declaration.length);
        const token = `var(--zuv_ref_spacing_${pixels.padStart(2, '0')})`;
        const message = `Write ${pixels}px as ${token}${pixels === '16' ? ', or as var(--pla-gap) beside cards' : ''}.`;
        context.report({ loc: end, message });
      }
    },
  }),
};

/** Lets ESLint check a style sheet like a component's styles, with the same line numbers. */
export const styleSheets = {
  meta: { name: 'style-sheets' },
  preprocess: css => [{ text: `void { styles: String.raw\`${css.replaceAll('`', ' ')}\` };`, filename: 'styles.js' }],
  postprocess: messages => messages.flat(),
};
