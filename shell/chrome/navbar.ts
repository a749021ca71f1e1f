/*
 * Waits for the shell's bridge, then connects the page to the shell and starts the drawer in the
 * page's menu container.
 */
import { Webviews } from '@shell/common/constants';
import { loadAfterHome } from './after-home';
import { Drawer } from './drawer';
import { followShell } from './follow-shell';
import { Logger } from './logger';
import { windowRef } from './window-ref';

windowRef.LumenoCommon.zuvReady(windowRef).then(
  () => {
    // Runs only once the bridge exists: before that, `getProvider` throws.
    followShell(windowRef, Webviews.NAVBAR);
    void loadAfterHome(windowRef, Webviews.NAVBAR);
    const container = document.querySelector<HTMLElement>('.dynamicMenuContainer')!;
    const closeButton = document.querySelector<HTMLElement>('[data="toggleNav"]')!;
    return new Drawer(windowRef, container).start(closeButton);
  },
  () => Logger.error('ZUV Ready failed to fire within the Navbar.'),
);
