import compatData from '@mdn/browser-compat-data' with { type: 'json' };
import { OLDEST_BROWSERS } from './oldest-browsers.mjs';

/** The supported browsers, by their names in the compatibility data. */
const oldest = { safari_ios: OLDEST_BROWSERS.ios_saf, webview_android: OLDEST_BROWSERS.chrome };

const numberOf = version => parseFloat(version.replace('≤', ''));

/** The name and version of a browser that lacks a feature, or undefined if all have it. */
function lackingBrowser({ support }) {
  const lacking = Object.keys(oldest).find(
    browser =>
      ![support[browser]]
        .flat()
        .some(
          ({ version_added: added, version_removed: removed, flags, prefix, alternative_name: otherName }) =>
            added &&
            !flags &&
            !prefix &&
            !otherName &&
            !(numberOf(added) > oldest[browser]) &&
            !(removed && numberOf(removed) <= oldest[browser]),
        ),
  );
  return lacking && `${compatData.browsers[lacking].name} ${oldest[lacking]}`;
}

/**
 * Features that are too new, as "Interface.member", "Interface.member_static" or "Interface", with the browser that
 * lacks them.
 */
const tooNew = new Map();
const newMembers = new Set();
for (const [api, { __compat: own, ...members }] of Object.entries(compatData.api)) {
  const lacking = own && lackingBrowser(own);
  if (lacking) {
    // Its members need no separate check: code that has such an object also has its members.
    tooNew.set(api, lacking);
    continue;
  }
  for (const [member, { __compat: data }] of Object.entries(members)) {
    const lacking = data && lackingBrowser(data);
    if (!lacking) continue;
    tooNew.set(`${api}.${member}`, lacking);
    newMembers.add(member.replace('_static', ''));
  }
}

/** The names of a type and of all that it extends. */
const namesOf = type =>
  type.types
    ? type.types.flatMap(namesOf)
    : [type.symbol?.name, ...(type.isClassOrInterface() ? (type.getBaseTypes() ?? []) : []).flatMap(namesOf)];

/**
 * ESLint rule: shipped code may use only features that the oldest browsers in ".browserslistrc" support, unless it
 * checks for them with "?.".
 */
export const browserSupport = {
  meta: { type: 'problem', schema: [] },
  create(context) {
    const { program, getSymbolAtLocation, getTypeAtLocation } = context.sourceCode.parserServices;
    if (!program) return {};
    const isOfBrowser = node =>
      getSymbolAtLocation(node)?.declarations?.some(one => program.isSourceFileDefaultLibrary(one.getSourceFile()));
    const check = (node, names) => {
      const name = names.find(name => tooNew.has(name));
      if (!name || !isOfBrowser(node)) return;
      const message = `${tooNew.get(name)} has no ${name.replace('_static', '')}: use something older, or "?." with a fallback.`;
      context.report({ node, message });
    };
    return {
      'MemberExpression[computed=false][optional=false]'(node) {
        const { object, property, parent } = node;
        const isTested = parent.optional && (parent.callee ?? parent.object) === node;
        if (!newMembers.has(property.name) || isTested) return;
        const names = namesOf(getTypeAtLocation(object)).map(name => `${name}.${property.name}`);
        check(property, [`${object.name}.${property.name}_static`, ...names]);
      },
      ':matches(CallExpression, NewExpression) > Identifier.callee, MemberExpression[optional=false] > Identifier.object'(
        node,
      ) {
        check(node, [node.name, `Window.${node.name}`]);
      },
    };
  },
};
