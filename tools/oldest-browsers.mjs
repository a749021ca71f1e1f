// What ".browserslistrc" means for the builds that don't read it themselves.
import autoprefixer from 'autoprefixer';
import browserslist from 'browserslist';
import postcss from 'postcss';

/** The oldest version of each browser, by its name in the browserslist. */
export const OLDEST_BROWSERS = {};
for (const browser of browserslist()) {
  const [name, version] = browser.split(' ');
  OLDEST_BROWSERS[name] = Math.min(OLDEST_BROWSERS[name] ?? Infinity, parseFloat(version));
}

/** The same for esbuild. */
export const SCRIPT_TARGETS = Object.entries(OLDEST_BROWSERS).map(
  ([name, version]) => `${name === 'ios_saf' ? 'ios' : name}${version}`,
);

// Prefixes that stand in a sheet have their reasons.
const prefixer = postcss([autoprefixer({ remove: false })]);

/** Adds what the browsers know only by a name of their own: on an iPhone, `user-select` alone does nothing. */
export const addPrefixes = async (css, file) => (await prefixer.process(css, { from: file, map: false })).css;
