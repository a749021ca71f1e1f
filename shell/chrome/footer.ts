/*
 * Starts the footer once the shell reports that it is ready, and logs an error if it never does.
 * The tabs and the company's colour load independently, so a failed colour costs only a warning.
 */
import { loadAfterHome } from './after-home';
import { followShell } from './follow-shell';
import { FOOTER, FooterBar } from './footer-bar';
import { FooterTabProperties } from './footer-tabs';
import { Logger } from './logger';
import { windowRef } from './window-ref';

windowRef.LumenoCommon.zuvReady(windowRef).then(
  () => {
    followShell(windowRef, FOOTER);
    const bar = new FooterBar(windowRef, document.querySelector<HTMLElement>(FooterTabProperties.parentClass)!);
    // Not awaited, so the tabs needn't wait for it.
    loadAfterHome(windowRef, FOOTER)
      .then(() => bar.showCompanyColor())
      .catch(error => Logger.warn('Footer - the company’s colour is not known.', error));
    return bar.start();
  },
  () => Logger.error('ZUV Ready failed to fire within the Footer.'),
);
