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
  // Children that a screen adds or removes later must get into the right slot of an element without a shadow root.
  // The tokens reach into shadow trees as custom properties; the style sheet itself is for pages.
  extras: { experimentalSlotFixes: true, addGlobalStyleToComponents: false },
  plugins: [sass()],
  // Everything that an overlay needs is in one bundle, so that nothing is still loading when it opens.
  bundles: [
    {
      components: [
        'zuv-dialog',
        'zuv-dialog-footer',
        'zuv-dialog-header',
        'zuv-dialog-text',
        'zuv-modal',
        'zuv-interactive-popover',
        'zuv-popover',
      ],
    },
    { components: ['zuv-drawer', 'zuv-drawer-container', 'zuv-task-drawer', 'zuv-task-drawer-container'] },
    { components: ['zuv-progress-circular', 'zuv-progress-linear', 'zuv-progress-minimal'] },
    // Many elements use these: left to the compiler, each would bring along whatever else the same elements use.
    { components: ['zuv-backdrop'] },
    // The group too: without its file, a dialog would ask a question and hide the answers.
    { components: ['zuv-badge', 'zuv-button', 'zuv-button-group', 'zuv-icon'] },
    { components: ['zuv-tooltip'] },
    { components: ['zuv-divider'] },
    {
      components: [
        'zuv-input',
        'zuv-input-container',
        'zuv-input-group',
        'zuv-item',
        'zuv-label',
        'zuv-assistive-message',
      ],
    },
    { components: ['zuv-live-region'] },
    { components: ['zuv-searchbar'] },
    { components: ['zuv-menu', 'zuv-menu-container', 'zuv-menu-item'] },
    { components: ['zuv-date-input-text'] },
    { components: ['zuv-date-range-picker'] },
    {
      components: [
        'zuv-date-picker',
        'zuv-calendar',
        'zuv-calendar-day',
        'zuv-calendar-grid',
        'zuv-calendar-grid-cell',
      ],
    },
    { components: ['zuv-autocomplete'] },
    { components: ['zuv-dropzone', 'zuv-upload-file'] },
    { components: ['zuv-carousel', 'zuv-slide'] },
    {
      components: [
        'zuv-card',
        'zuv-card-header',
        'zuv-card-content',
        'zuv-card-footer',
        'zuv-card-title',
        'zuv-card-subtitle',
      ],
    },
    { components: ['zuv-expansion-content', 'zuv-expansion-panel', 'zuv-expansion-trigger'] },
    { components: ['zuv-accordion'] },
    { components: ['zuv-accordion-panel'] },
    { components: ['zuv-tab', 'zuv-tab-bar'] },
    {
      components: ['zuv-process', 'zuv-process-item', 'zuv-process-menu', 'zuv-step', 'zuv-step-button', 'zuv-stepper'],
    },
    // Without the toolbar: the shell's pages load that one, and have no use for a table.
    { components: ['zuv-data-table', 'zuv-data-table-container', 'zuv-data-table-header', 'zuv-paginator'] },
    { components: ['zuv-toolbar'] },
    { components: ['zuv-th'] },
    // The shell's pages load entries and groups, and have no use for the menu or its drawer.
    { components: ['zuv-nav-menu'] },
    { components: ['zuv-nav-drawer'] },
    { components: ['zuv-side-nav'] },
    { components: ['zuv-column-order-group'] },
    { components: ['zuv-column-order-item'] },
    { components: ['zuv-avatar', 'zuv-avatar-group'] },
    { components: ['zuv-list', 'zuv-list-item', 'zuv-list-section'] },
    {
      components: ['zuv-tree', 'zuv-tree-item', 'zuv-tree-branch', 'zuv-radio-icon', 'zuv-tree-menu-container'],
    },
  ],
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
