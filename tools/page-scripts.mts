/** The classic scripts of the plain pages, by their address, each with the file it is bundled from. */
export const PAGE_SCRIPTS: Record<string, string> = {
  'dev/elements/elements.js': 'dev/elements/elements.ts',
  'plugins/plugins.js': 'plugins/page.ts',
  'shell/common/lumeno-common.js': 'shell/common/page.ts',
  'stand-ins/phone/bridge.js': 'stand-ins/phone/bridge.ts',
  'stand-ins/phone/phone.js': 'stand-ins/phone/phone.ts',
};
