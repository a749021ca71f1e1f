import { angularOutputTarget } from '@stencil/angular-output-target';
import type { Config } from '@stencil/core';
import { sass } from '../sass-plugin.mjs';

export const config: Config = {
  namespace: 'tembra',
  globalStyle: 'foundation/tokens/tembra.scss',
  srcDir: '.',
  tsconfig: 'tsconfig.build.json',
  cacheDir: '../../.cache/stencil',
  enableCache: true,
  // Children that a screen adds or takes away later must land in the right slot of an element without a shadow root.
  // The tokens reach into shadow trees as custom properties; the style sheet itself is for pages.
  extras: { experimentalSlotFixes: true, addGlobalStyleToComponents: false },
  plugins: [sass()],
  outputTargets: [
    { type: 'dist', dir: '../dist', esmLoaderPath: 'loader', collectionDir: null },
    angularOutputTarget({
      componentCorePackage: 'tembra',
      outputType: 'component',
      inlineProperties: true,
      booleanAttributes: true,
      directivesProxyFile: '../bindings/generated/elements.ts',
    }),
  ],
};
