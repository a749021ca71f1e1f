import { FireEvents, Products, Webviews } from '@shell/common/constants';

/** How long to wait for the home page at most, in milliseconds. */
const LONGEST_WAIT = 15_000;
const RETRY_DELAY = 5000;

/**
 * Loads the scripts in the page's `<template id="after-home">` once the main product shows its first page. All web views
 * start at once, and on a slow phone the home page would take several times as long beside them.
 */
export async function loadAfterHome(page: Window, sender: string): Promise<void> {
  await homeShown(page, sender);
  const { content } = document.querySelector<HTMLTemplateElement>('#after-home')!;
  for (const script of content.querySelectorAll('script')) loadModule(script.getAttribute('src')!);
}

function homeShown(page: Window, sender: string): Promise<unknown> {
  const { UTIL, DATA, WEBVIEW_READY } = page.LumenoCommon;
  return new Promise(resolve => {
    setTimeout(resolve, LONGEST_WAIT);
    UTIL.listenToZUVEvent(({ detail }) => {
      const { webview } = (detail?.data ?? {}) as { webview?: string };
      if (detail?.action === FireEvents.I_AM_READY && webview === Webviews.CONTENT) resolve(detail);
      if (detail?.action === FireEvents.NAV_COMPLETE || detail?.action === FireEvents.TOGGLE_NAV) resolve(detail);
    });
    // It may have been shown before this page has loaded.
    WEBVIEW_READY.content(page, sender).catch(() => undefined);
    // The pages of other products don't tell when they are shown.
    DATA.getCurrentTenant(page, sender).then(
      ({ data }) => data.value?.products.includes(Products.TOV) || resolve(data),
      resolve,
    );
  });
}

function loadModule(src: string): void {
  const script = document.createElement('script');
  script.type = 'module';
  script.src = src;
  script.addEventListener('error', () => {
    script.remove();
    setTimeout(() => loadModule(src), RETRY_DELAY);
  });
  document.head.append(script);
}
