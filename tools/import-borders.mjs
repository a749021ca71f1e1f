import { dirname, join, relative, sep } from 'node:path';

/** What each top-level folder may import, besides itself and packages. */
const ALLOWED = {
  shell: ['plugins'],
  plugins: ['shell/common'],
  handlers: ['shell', 'plugins'],
  // The drawer lists the product app's pages without loading their code.
  'handlers/tov': ['handlers', 'shell', 'plugins', 'frame', 'session', 'tovira/pages', 'tovira/core/menu/page-menu'],
  frame: ['shell/common', 'plugins', 'web-components/bindings'],
  session: ['frame', 'shell/common', 'plugins', 'web-components/bindings'],
  'auth-flow': ['session', 'frame', 'shell/common', 'plugins', 'web-components/bindings'],
  tovira: ['auth-flow', 'session', 'frame', 'shell/common', 'plugins', 'web-components/bindings'],
  'web-components/tembra': [],
  'web-components/bindings': ['web-components/tembra'],
  dev: null,
  'stand-ins': null,
  journeys: null,
  tools: null,
};
const ALIASES = {
  '@shell/': 'shell/',
  '@plugins/': 'plugins/',
  '@handlers/': 'handlers/',
  '@frame/': 'frame/',
  '@session/': 'session/',
  '@auth-flow/': 'auth-flow/',
  '@tovira/': 'tovira/',
  '@bindings/': 'web-components/bindings/',
  '@stand-ins/': 'stand-ins/',
};
/** The shared parts of the product app; its other folders are areas. */
const SHARED_PARTS = ['core', 'ui'];
/**
 * Further entry points besides an area's "index.ts": what the time products share with their screens in other areas.
 */
const PRODUCT_DOORS = ['time/pta', 'time/ptm', 'time/vaq'];

const within = (path, folder) => path === folder || path.startsWith(folder + '/');
const homeOf = path =>
  Object.keys(ALLOWED)
    .filter(folder => within(path, folder))
    .sort((a, b) => b.length - a.length)[0];

/** Why a file may not import another one, or undefined if it may. Both are paths from the top-level folder. */
function borderCrossed(from, to) {
  const home = homeOf(from);
  const target = homeOf(to);
  if (!home || !target || ALLOWED[home] === null) return undefined;
  if (home !== target && !ALLOWED[home].some(folder => within(to, folder))) return `${home} must not import ${target}.`;
  const [, fromPart, inFolder] = from.split('/');
  if (home === 'tovira' && target === 'auth-flow' && inFolder) {
    return `${fromPart} must not import auth-flow: what the sign-in app shares is in session.`;
  }
  if (home !== 'tovira' || target !== 'tovira') return undefined;
  const [, toPart, ...rest] = to.split('/');
  if (fromPart === toPart || !inFolder) return undefined; // main.ts and its like put the app together
  if (SHARED_PARTS.includes(toPart)) {
    return fromPart === 'ui' && toPart === 'core' ? 'ui must not import core.' : undefined;
  }
  if (SHARED_PARTS.includes(fromPart)) return `${fromPart} must not import the area ${toPart}.`;
  // An area that shows parts of another area also provides their texts.
  if (rest.join('/') === 'texts.en.json') return undefined;
  const inside = rest.join('/').replace(/(\/?index)?(\.ts)?$/, '');
  if (!inside || PRODUCT_DOORS.includes(`${toPart}/${inside}`)) return undefined;
  return `Import the area ${toPart} through its index.ts.`;
}

export const importBorders = {
  meta: { type: 'problem', schema: [] },
  create(context) {
    const from = relative(context.cwd, context.filename).split(sep).join('/');
    if (/\.(spec|routes)\.ts$|^tovira\/(.+\/)?testing\//.test(from)) return {};
    const check = node => {
      const specifier = node.source?.value;
      if (typeof specifier !== 'string') return;
      const alias = Object.keys(ALIASES).find(prefix => specifier.startsWith(prefix));
      const to = alias
        ? ALIASES[alias] + specifier.slice(alias.length)
        : specifier.startsWith('.')
          ? join(dirname(from), specifier).split(sep).join('/')
          : undefined;
      const reason = to && borderCrossed(from, to);
      if (reason) context.report({ node: node.source, message: reason });
    };
    return {
      ImportDeclaration: check,
      ExportNamedDeclaration: check,
      ExportAllDeclaration: check,
      ImportExpression: check,
    };
  },
};
