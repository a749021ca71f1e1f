import { HashLocationStrategy, type LocationChangeListener } from '@angular/common';
import { Injectable, inject } from '@angular/core';
import { pageWindow, runningInLumeno } from '@frame/contracts';
import { PageOverlays } from './page-overlays';

/**
 * In a plain browser its Back does what the phone's back key does: it closes what lies on top of the page. An address
 * that the user enters opens once everything there has closed. The router and the page stack hear of neither step.
 * A browser without the Navigation API changes the page.
 */
@Injectable()
export class PageKeepingLocationStrategy extends HashLocationStrategy {
  private readonly page = inject(pageWindow);
  private readonly overlays = inject(PageOverlays);
  private readonly runningInLumeno = inject(runningInLumeno);

  override onPopState(changePage: LocationChangeListener): void {
    const { navigation } = this.page as Partial<Window>;
    if (this.runningInLumeno || !navigation) return super.onPopState(changePage);

    /** The user's step away from the page, until the browser is back there. */
    let step: { from: NavigationHistoryEntry; isNewAddress: boolean } | undefined;
    // Steps of the app itself are not the user's: they go on.
    navigation.addEventListener('navigate', ({ userInitiated, destination, navigationType }) => {
      const from = navigation.currentEntry;
      if (step || !from || !userInitiated || !destination.sameDocument || !this.overlays.open().length) return;
      step = { from, isNewAddress: navigationType === 'push' };
    });
    super.onPopState(event => {
      if (!step || event.type !== 'popstate') return changePage(event);
      const { from, isNewAddress } = step;
      if (navigation.currentEntry?.key !== from.key) return void navigation.traverseTo(from.key);
      // Only now: what closes may open another page.
      step = undefined;
      if (isNewAddress) void this.overlays.closeAll().then(haveClosed => haveClosed && this.page.history.forward());
      else this.overlays.closeTop();
    });
  }
}
