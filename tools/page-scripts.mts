const DEVELOPER_SCRIPTS = [
  'confirmationDialog',
  'customToolbar',
  'eventBusTester',
  'innerNavTarget',
  'inPageModal',
  'launch',
  'LumenoCommonLibTester',
  'modal',
  'nonProdEventBus',
  'pluginRunner',
  'serverEntry',
  'slideout',
  'spaExample',
  'testFrame',
  'unsavedData',
  'webLocalPlugins',
];

/** The classic scripts of the plain pages, by their address, each with the file it is bundled from. */
export const PAGE_SCRIPTS: Record<string, string> = {
  ...Object.fromEntries(DEVELOPER_SCRIPTS.map(name => [`dev/${name}.js`, `dev/${name}.ts`])),
  'dev/elements/elements.js': 'dev/elements/elements.ts',
  'handlers/example-handler.js': 'handlers/example/page.ts',
  'handlers/handler-array.js': 'handlers/handler-array.ts',
  'handlers/handlers.js': 'handlers/page.ts',
  'plugins/plugins.js': 'plugins/page.ts',
  'shell/chrome/footer.js': 'shell/chrome/footer.ts',
  'shell/chrome/navbar.js': 'shell/chrome/navbar.ts',
  'shell/common/lumeno-common.js': 'shell/common/page.ts',
  'stand-ins/phone/bridge.js': 'stand-ins/phone/bridge.ts',
  'stand-ins/phone/phone.js': 'stand-ins/phone/phone.ts',
};
