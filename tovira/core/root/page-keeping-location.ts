import { HashLocationStrategy, type LocationChangeEvent, type LocationChangeListener } from '@angular/common';
import { Injectable, inject } from '@angular/core';
import { closeAllOverlays, closeTopOverlay, openOverlays } from '@bindings/open-overlays';
import { pageWindow, runningInLumeno } from '@frame/contracts';

/**
 * In a plain browser its Back does what the phone's back key does: it closes what lies on top of the page. An address
 * that the user enters opens once everything there has closed.
 *
 * A page can't refuse the browser's step, so the strategy undoes it: the router and the page stack hear of neither
 * step. For that it numbers the app's entries in the history.
 */
@Injectable()
export class PageKeepingLocationStrategy extends HashLocationStrategy {
  private readonly history = inject(pageWindow).history;
  private readonly runningInLumeno = inject(runningInLumeno);
  /** The number of the entry that the router shows. */
  private shown = numberOf(this.getState()) ?? 0;
  /** The step that comes next is the app's own, not the user's. */
  private isOwnStep = false;
  /** The user's step that is being undone. */
  private undone?: { isNewAddress: boolean };

  override pushState(state: unknown, title: string, url: string, queryParams: string): void {
    this.isOwnStep = false;
    super.pushState({ ...(state as object), entry: ++this.shown }, title, url, queryParams);
  }

  override replaceState(state: unknown, title: string, url: string, queryParams: string): void {
    super.replaceState({ ...(state as object), entry: this.shown }, title, url, queryParams);
  }

  override back(): void {
    this.isOwnStep = true;
    super.back();
  }

  override forward(): void {
    this.isOwnStep = true;
    super.forward();
  }

  override historyGo(steps?: number): void {
    this.isOwnStep = true;
    super.historyGo(steps);
  }

  override onPopState(changePage: LocationChangeListener): void {
    super.onPopState(event => {
      if (event.type === 'popstate' && !this.runningInLumeno && this.undoes(event)) {
        // The overlays listen, too, and would close with the top one.
        (event as PopStateEvent).stopImmediatePropagation();
      } else {
        changePage(event);
      }
    });
  }

  /** Undoes the user's step when something lies on top, and closes that once the browser is back at the page. */
  private undoes({ state }: LocationChangeEvent): boolean {
    // An entry without a number is new: the user has entered an address.
    const number = numberOf(state);
    const arrivedAt = number ?? this.shown + 1;
    if (!this.undone) {
      const isRefused = !this.isOwnStep && openOverlays().length > 0;
      this.isOwnStep = false;
      if (!isRefused) {
        this.shown = arrivedAt;
        return false;
      }
      this.undone = { isNewAddress: number === undefined };
    }
    if (arrivedAt !== this.shown) {
      this.history.go(this.shown - arrivedAt);
      return true;
    }
    const { isNewAddress } = this.undone;
    this.undone = undefined;
    // Only now: what closes may open another page.
    if (isNewAddress) void closeAllOverlays().then(haveClosed => haveClosed && this.forward());
    else closeTopOverlay();
    return true;
  }
}

const numberOf = (state: unknown) => (state as { entry?: number } | null)?.entry;
