/*
 * Lets a page show, hide and colour the phone's status bar. Calls pass neither callback, so the
 * page learns nothing of their outcome.
 */
import type { PluginPage, PluginService } from './plug-in';

const SERVICE = 'StatusBar';

export function installStatusBar({ window, exec }: PluginPage): void {
  const bar = {
    isVisible: true,
    show: () => setVisible(true),
    hide: () => setVisible(false),
    backgroundColorByHexString: (colour: string) => exec(null, null, SERVICE, 'colour', [colour]),
    styleDefault: () => exec(null, null, SERVICE, 'signs', ['dark']),
    styleLightContent: () => exec(null, null, SERVICE, 'signs', ['light']),
  };
  // Updates the flag before the call, so the page can read the new `isVisible` at once without
  // waiting for the phone.
  const setVisible = (isVisible: boolean) => {
    bar.isVisible = isVisible;
    exec(null, null, SERVICE, 'visible', [isVisible]);
  };
  window.StatusBar = bar;
}

export const statusBar: PluginService = {
  // Only a real `true` shows the bar.
  visible: ([isVisible], { phone }) => phone.screen.showStatusBar(isVisible === true),
  colour: ([colour], { phone }) => phone.screen.styleStatusBar('background', String(colour)),
  signs: ([signs], { phone }) => phone.screen.styleStatusBar('color', signs === 'light' ? '#ffffff' : '#1b1b1b'),
};
