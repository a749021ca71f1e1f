import type { KnipConfig } from 'knip';
import { PAGE_SCRIPTS } from './tools/page-scripts.mts';

/**
 * Knip finds files and exports that nobody uses, and files that import each other in a circle. What only code outside
 * this repository uses has the tag `@public`.
 */
export default {
  entry: [
    '{tovira,auth-flow,handlers/tov}/main.ts',
    ...Object.values(PAGE_SCRIPTS),
    'stand-ins/servers/main.ts',
    'web-components/tembra/{index,stencil.config,foundation/tokens/stylesheet}.ts',
    'web-components/tembra/**/zuv-*.tsx',
    'tools/shared-document.ts',
    'vitest-apps.config.mts',
    // `npm run dev` builds it in place of the areas that were not chosen.
    'dev/tovira/left-out.area.ts',
    // Code outside this repository may use these files, too, and all that they export.
    'web-components/tembra/{utils,overlays/manager}/index.ts',
    'tovira/**/*.module{,s}.ts',
    'tovira/core/{http/error-dialog.service,root/app-gesture.config}.ts',
    'tovira/ui/formats/format-with-own-offset.ts',
  ],
  project: ['**/*.{ts,tsx,mts,mjs}', '!**/{dist,generated}/**'],
  include: ['files', 'exports', 'types', 'cycles'],
  rules: { cycles: 'error' },
  ignoreExportsUsedInFile: true,
  // A form that is only imported when it opens counts, too.
  cycles: { dynamicImports: true },
  compilers: {
    // Knip looks for the tags right before `export`, but a comment on a decorated class is before the decorator.
    ts: text => text.replace(/(?<=@public \*\/\n)(@\w+\([^;]*?\)\n)(?=export )/g, '$1/** @public */ '),
  },
} satisfies KnipConfig;
