// Converts ".browserslistrc" for the builds that don't read it themselves.
import autoprefixer from 'autoprefixer';
import browserslist from 'browserslist';
import postcss from 'postcss';

/** The oldest supported version of each browser, by its browserslist name. */
export const OLDEST_BROWSERS = {};
for (const browser of browserslist()) {
  const [name, version] = browser.split(' ');
  OLDEST_BROWSERS[name] = Math.min(OLDEST_BROWSERS[name] ?? Infinity, parseFloat(version));
}

/** The same as targets for esbuild. */
export const SCRIPT_TARGETS = Object.entries(OLDEST_BROWSERS).map(
  ([name, version]) => `${name === 'ios_saf' ? 'ios' : name}${version}`,
);

// Keeps prefixes that are already in a style sheet.
const prefixer = postcss([autoprefixer({ remove: false })]);

/** Adds vendor prefixes: on an iPhone, `user-select` works only with one. */
export const addPrefixes = async (css, file) => (await prefixer.process(css, { from: file, map: false })).css;
