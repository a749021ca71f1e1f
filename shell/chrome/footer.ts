import { loadAfterHome } from './after-home';
import { followShell } from './follow-shell';
import { FOOTER, FooterBar } from './footer-bar';
import { FooterTabProperties } from './footer-tabs';
import { Logger } from './logger';
import { windowRef } from './window-ref';

windowRef.LumenoCommon.zuvReady(windowRef).then(
  () => {
    followShell(windowRef, FOOTER);
    void loadAfterHome(windowRef, FOOTER);
    return new FooterBar(windowRef, document.querySelector<HTMLElement>(FooterTabProperties.parentClass)!).start();
  },
  () => Logger.error('ZUV Ready failed to fire within the Footer.'),
);
