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

/** The classic scripts of the plain pages, by URL, each with the entry file of its bundle. */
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
  'stand-ins/form-engine/public/client.js': 'stand-ins/form-engine/client.ts',
  'stand-ins/form-engine/public/dom.js': 'stand-ins/form-engine/dom.ts',
  'stand-ins/form-engine/public/toolkit.js': 'stand-ins/form-engine/toolkit.ts',
  'stand-ins/phone/bridge.js': 'stand-ins/phone/bridge.ts',
  'stand-ins/phone/phone.js': 'stand-ins/phone/phone.ts',
  'withholding-form-iframe/iframe/iframe.js': 'tovira/pay/tax/iframe/iframe.ts',
  'withholding-form-iframe/iframe/resize.js': 'tovira/pay/tax/iframe/resize.ts',
};

/** Files of the simulated phone and the developer pages, which must not be public. */
export const isForDevelopers = (file: string) => /^(dev\/|stand-ins\/|handlers\/example)/.test(file);
