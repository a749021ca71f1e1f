import { FireEvents, PAGE_MESSAGES } from '@shell/common/constants';

/** What the drawer and the footer do first, once the shell is ready. */
export function followShell(page: Window, sender: string): void {
  const { UTIL, subscribe } = page.LumenoCommon;
  subscribe(page, sender, PAGE_MESSAGES).catch(() => undefined);
  // Another user may have signed in, whose menu and tabs are different.
  UTIL.listenToZUVEvent(({ detail }) => {
    if (detail?.action === FireEvents.AUTH_FLOW_DONE) page.location.reload();
  });
}
