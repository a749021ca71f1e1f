// Generates Sass from the design tokens: variables and mixins for the elements' styles, and the library's CSS classes.
import { mkdir, writeFile } from 'node:fs/promises';
import { fileURLToPath } from 'node:url';
import { build } from 'esbuild';

const folder = new URL('../web-components/tembra/foundation/tokens/', import.meta.url);

export async function buildTokens() {
  // Bundles in memory, because a module loaded from a data: URL can't resolve relative imports.
  const { outputFiles } = await build({
    entryPoints: [fileURLToPath(new URL('stylesheet.ts', folder))],
    bundle: true,
    format: 'esm',
    write: false,
  });
  const code = Buffer.from(outputFiles[0].contents).toString('base64');
  const { tokensScss, propertiesScss, classesScss } = await import(`data:text/javascript;base64,${code}`);

  // The hash of the elements' sources skips folders named "generated", so writing here doesn't
  // make them look changed. The leading underscores mark Sass partials, which are loaded by other
  // stylesheets instead of being compiled alone.
  const generated = new URL('generated/', folder);
  await mkdir(generated, { recursive: true });
  await writeFile(new URL('_tokens.scss', generated), tokensScss());
  await writeFile(new URL('_properties.scss', generated), propertiesScss());
  await writeFile(new URL('_classes.scss', generated), classesScss());
}

if (process.argv[1] === fileURLToPath(import.meta.url)) await buildTokens();
