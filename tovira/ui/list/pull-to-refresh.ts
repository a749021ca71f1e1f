import { DestroyRef, ElementRef, afterEveryRender, inject } from '@angular/core';
import type { RefresherCustomEvent } from '@ionic/core/components';
import { defineCustomElement as defineRefresherContent } from '@ionic/core/components/ion-refresher-content.js';
import { defineCustomElement as defineRefresher } from '@ionic/core/components/ion-refresher.js';

/**
 * Adds a refresher to the `ion-content` around a component, and removes it with the component. It can't be part of the
 * component's template because it must be a direct child of `ion-content`. Call this in an injection context.
 */
export function pullToRefresh(isWanted: () => boolean, onPull: (event: RefresherCustomEvent) => void): void {
  const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  let refresher: HTMLIonRefresherElement | undefined;

  // A projected component may be added to the page later than it is created.
  const waiting = afterEveryRender(() => {
    if (!host.isConnected) return;
    waiting.destroy();
    const content = host.closest('ion-content');
    if (!content || !isWanted()) return;
    defineRefresher();
    defineRefresherContent();
    const spinner = host.ownerDocument.createElement('ion-refresher-content');
    spinner.refreshingSpinner = 'crescent';
    refresher = host.ownerDocument.createElement('ion-refresher');
    refresher.slot = 'fixed';
    refresher.pullMax = 200;
    refresher.append(spinner);
    refresher.addEventListener('ionRefresh', event => onPull(event as RefresherCustomEvent));
    content.append(refresher);
  });
  inject(DestroyRef).onDestroy(() => refresher?.remove());
}
